#pragma once

#include <array>

#include "engine/animation/clip.h"
#include "engine/scene/event.h"

namespace engine {

/// A humanoid rig is one whose bones have these names.
ENGINE_ENUM(HumanBone, Hips, Spine, Chest, UpperChest, Neck, Head, LeftEye, RightEye, Jaw, LeftShoulder, LeftUpperArm,
            LeftLowerArm, LeftHand, RightShoulder, RightUpperArm, RightLowerArm, RightHand, LeftUpperLeg, LeftLowerLeg,
            LeftFoot, LeftToes, RightUpperLeg, RightLowerLeg, RightFoot, RightToes)

ENGINE_ENUM(IkGoal, LeftFoot, RightFoot, LeftHand, RightHand)

class PoseMixer;

/// Plays clips on the nodes below its own, in the frame's Animation phase, seen or not. It has one layer of named
/// states: those it is given, and one for each animation of the model on its node. When it is first enabled it plays
/// `defaultState`, if that is set. `Play` and `CrossFade` change the state at once and the pose with the next advance.
class Animator : public Component {
public:
    struct State {
        std::string name;
        /// Without one, the state holds the rest pose and counts as one second long.
        Ref<AnimationClip> clip;
        /// Loops even if the clip does not.
        bool loop = false;
        void Bind(Fields& f);
    };
    struct StateInfo {
        /// Empty when there is no such state.
        std::string name;
        /// Rounds played: it goes on rising past 1, looping or not.
        float normalizedTime = 0;
        float length = 0;
    };
    /// In world space.
    struct IkTarget {
        Vec3 position{0};
        Quat rotation{1, 0, 0, 0};
        float positionWeight = 0, rotationWeight = 0;
    };

    Animator();
    ~Animator() override;

    std::string defaultState;
    float speed = 1;
    /// The state's name, each time the newest state reaches the end of a round.
    Event<const std::string&> onStateEnd;
    /// After the clips are applied and before the limbs are solved: the time to set `Ik` targets.
    Event<> onIk;

    bool HasState(std::string_view state) const;
    /// Overrides a state's clip, also while it plays; adds the state when it is new.
    void SetClip(std::string_view state, Ref<AnimationClip> clip);
    Ref<AnimationClip> GetClip(std::string_view state) const;

    /// For an unknown state these three log a warning and change nothing.
    void Play(std::string_view state, float normalizedTime = 0);
    /// A state can fade into itself. A fade that interrupts another starts from the pose reached.
    void CrossFade(std::string_view state, float seconds, float offsetSeconds = 0);
    /// The duration is a fraction of the current state's length, the offset one of the new state's.
    void CrossFadeNormalized(std::string_view state, float duration, float normalizedTime = 0);

    /// During a fade, the state being left and the one being entered.
    StateInfo CurrentState() const;
    StateInfo NextState() const;
    /// The state that was asked for last.
    StateInfo NewestState() const { return IsFading() ? NextState() : CurrentState(); }
    bool IsFading() const { return next_.state >= 0; }

    /// Moves time on by `seconds` times `speed` and applies the pose now, enabled or not.
    void Advance(float seconds);

    /// Empty when the rig lacks the bone, or has no "Hips".
    Handle<Node> GetBone(HumanBone bone) const;
    IkTarget& Ik(IkGoal goal) { return ik_.at(static_cast<std::size_t>(goal)); }

    void Bind(Fields& f) override;

protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    struct Playback {
        int state = -1;
        double normalizedTime = 0;
    };
    int FindState(std::string_view name) const;
    int RequireState(std::string_view name) const;
    float LengthOf(int state) const;
    float ClipTime(const Playback& playback) const;
    bool Loops(int state) const;
    StateInfo InfoOf(const Playback& playback) const;
    void StartFade(Playback next, float seconds);
    PoseMixer& Mixer();
    void MixPose();
    void SolveIk();
    void PlayByName(std::string state) { Play(state); }

    std::vector<State> states_;
    Playback current_, next_;
    float fadeLength_ = 0, fadeTime_ = 0;
    bool fadesFromHeldPose_ = false;
    std::array<IkTarget, 4> ik_;
    std::unique_ptr<PoseMixer> mixer_;
};

}  // namespace engine
