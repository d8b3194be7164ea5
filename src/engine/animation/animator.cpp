/*
 * Moves the playing states on in time, mixes their clips into a pose, writes it to the nodes and
 * then bends the limbs towards their IK targets. The Animation phase calls `Advance` on the
 * running animators with the frame's time. `Play` and both cross-fades end in `StartFade`, which
 * only changes the playbacks and the fade's timing, so the nodes move with the next `Advance`. A
 * playback refers to its state by index, which stays valid because `SetClip` only appends.
 */
#include "engine/animation/animator.h"

#include "engine/animation/ik.h"
#include "engine/animation/pose_mixer.h"
#include "engine/render/model.h"
#include "engine/render/roster.h"

namespace engine {
namespace {

/// Frame times are rounded, and a clip should not last a frame longer for that.
constexpr double kRounding = 1e-6;
/// A clip of one key has no length, but time is measured against it.
constexpr float kShortestClip = 1.f / 30;

struct Limb {
    HumanBone upper, lower, end;
    /// In the animator's space: knees bend forward, elbows back.
    Vec3 bend;
};
/// In the order of `IkGoal`.
constexpr std::array<Limb, 4> kLimbs{{
    {HumanBone::LeftUpperLeg, HumanBone::LeftLowerLeg, HumanBone::LeftFoot, {0, 0, 1}},
    {HumanBone::RightUpperLeg, HumanBone::RightLowerLeg, HumanBone::RightFoot, {0, 0, 1}},
    {HumanBone::LeftUpperArm, HumanBone::LeftLowerArm, HumanBone::LeftHand, {0, 0, -1}},
    {HumanBone::RightUpperArm, HumanBone::RightLowerArm, HumanBone::RightHand, {0, 0, -1}},
}};

Roster<Animator> animators;

const OnPhase animate{Phase::Animation, [] {
                          animators.ForEachRunning([](Animator& animator) {
                              Guarded("an animator", [&] { animator.Advance(Time::Delta()); });
                          });
                      }};

}  // namespace

ENGINE_COMPONENT(Animator);

Animator::Animator() = default;
Animator::~Animator() = default;

int Animator::FindState(std::string_view name) const {
    const auto found = std::ranges::find(states_, name, &State::name);
    return found == states_.end() ? -1 : static_cast<int>(found - states_.begin());
}

int Animator::RequireState(std::string_view name) const {
    const int state = FindState(name);
    if (state < 0) Log::Warning("The animator of {0} has no state \"{1}\"", GetNode().Path(), name);
    return state;
}

bool Animator::HasState(std::string_view state) const { return FindState(state) >= 0; }

void Animator::SetClip(std::string_view state, Ref<AnimationClip> clip) {
    if (!HasState(state)) states_.push_back({.name = std::string(state)});
    states_[FindState(state)].clip = std::move(clip);
}

Ref<AnimationClip> Animator::GetClip(std::string_view state) const {
    return HasState(state) ? states_[FindState(state)].clip : nullptr;
}

// Never 0, since callers divide by it. An unknown state counts as 1, because `CrossFade` divides
// before `StartFade` turns the bad index away.
float Animator::LengthOf(int state) const {
    return state >= 0 && states_[state].clip ? std::max(states_[state].clip->length, kShortestClip) : 1;
}

bool Animator::Loops(int state) const {
    return states_[state].loop || (states_[state].clip && states_[state].clip->loop);
}

float Animator::ClipTime(const Playback& playback) const {
    const double time = playback.normalizedTime;
    // On a 2 second loop, 2.25 rounds give 0.5 seconds. Without looping the time runs past the
    // end, where channels hold their last value.
    return static_cast<float>(Loops(playback.state) ? time - std::floor(time) : time) * LengthOf(playback.state);
}

Animator::StateInfo Animator::InfoOf(const Playback& playback) const {
    if (playback.state < 0) return {};
    return {states_[playback.state].name, static_cast<float>(playback.normalizedTime), LengthOf(playback.state)};
}

Animator::StateInfo Animator::CurrentState() const { return InfoOf(current_); }
Animator::StateInfo Animator::NextState() const { return InfoOf(next_); }

void Animator::Play(std::string_view state, float normalizedTime) {
    StartFade({RequireState(state), normalizedTime}, 0);
}

void Animator::CrossFade(std::string_view state, float seconds, float offsetSeconds) {
    const int index = RequireState(state);
    StartFade({index, offsetSeconds / LengthOf(index)}, seconds);
}

void Animator::CrossFadeNormalized(std::string_view state, float duration, float normalizedTime) {
    StartFade({RequireState(state), normalizedTime}, duration * LengthOf(current_.state));
}

void Animator::StartFade(Playback next, float seconds) {
    if (next.state < 0) return;
    // Written so that a NaN duration also switches at once. With nothing playing there is no pose
    // to fade from either.
    if (!(seconds > 0) || current_.state < 0) {
        current_ = next;
        next_ = {};
        return;
    }
    fadesFromHeldPose_ = IsFading();
    if (fadesFromHeldPose_) {
        // The mix reads `next_` and the fade's timing, so it must come before they are replaced
        // below.
        MixPose();
        Mixer().Hold();
        current_ = next_;
    }
    next_ = next;
    fadeLength_ = seconds;
    fadeTime_ = 0;
}

void Animator::Advance(float seconds) {
    // Without a state there is no pose to write, but `onIk` and the limbs are still served.
    if (current_.state < 0) return SolveIk();
    // Remembers the newest state before time moves: the fade may finish below and shift it from
    // `next_` to `current_`, yet its end is judged against this.
    const Playback before = IsFading() ? next_ : current_;
    for (Playback* playback : {&current_, &next_}) {
        if (playback->state < 0) continue;
        double& time = playback->normalizedTime;
        // Counted in rounds: 0.5 seconds at speed 2 add 0.25 to a 4 second state.
        time += static_cast<double>(seconds) * speed / LengthOf(playback->state);
        // Snaps to a whole round, so that 0.9999999 ends the clip in this frame and not in the
        // next.
        if (std::abs(time - std::round(time)) < kRounding) time = std::round(time);
    }
    // Absolute, so that a fade also completes while clips play backwards. At speed 0 it stands
    // still.
    fadeTime_ += std::abs(seconds * speed);
    if (IsFading() && fadeTime_ + kRounding >= fadeLength_) current_ = std::exchange(next_, {});

    const double after = (IsFading() ? next_ : current_).normalizedTime;
    // A loop ends a round when the whole part rises, as from 0.9 to 1.1, and reports once even if
    // a long step passes several rounds. Other states report only when they cross 1. Backward play
    // reports nothing.
    const bool ended = Loops(before.state) ? std::floor(after) > std::floor(before.normalizedTime)
                                           : before.normalizedTime < 1 && after >= 1;
    MixPose();
    Mixer().Write();
    SolveIk();
    // Comes last, so a handler that calls `Play` finds this frame's pose finished. The name is
    // copied, because a handler may add a state and so move the strings in `states_`.
    if (ended) onStateEnd(std::string(states_[before.state].name));
}

PoseMixer& Animator::Mixer() {
    if (mixer_) return *mixer_;
    mixer_ = std::make_unique<PoseMixer>(GetNode());
    // Looks and IK turn these after the clips do, and need a fresh start in every frame.
    for (HumanBone bone : EnumValues<HumanBone>())
        if (const auto node = GetBone(bone)) mixer_->Include(*node);
    return *mixer_;
}

void Animator::MixPose() {
    PoseMixer& mixer = Mixer();
    const auto sample = [&](const Playback& playback) {
        mixer.Sample(states_[playback.state].clip, ClipTime(playback));
    };
    if (!IsFading()) return sample(current_);
    // In an ordinary fade the state being left keeps moving, so its pose is sampled and held anew
    // each time. After an interruption the held pose stays fixed as the start.
    if (!fadesFromHeldPose_) {
        sample(current_);
        mixer.Hold();
    }
    sample(next_);
    // `StartFade` lets only positive lengths through to a fade, so this division is sound. A fade
    // of 0.4 seconds is at 0.25 after 0.1.
    mixer.FadeFromHeld(fadeTime_ / fadeLength_);
}

void Animator::SolveIk() {
    // Handlers set their targets first. Targets and weights are not reset here, so they last until
    // someone changes them.
    onIk();
    for (std::size_t goal = 0; goal < kLimbs.size(); ++goal) {
        const IkTarget& target = ik_[goal];
        if (target.positionWeight <= 0 && target.rotationWeight <= 0) continue;
        const Limb& limb = kLimbs[goal];
        const auto upper = GetBone(limb.upper), lower = GetBone(limb.lower), end = GetBone(limb.end);
        if (!upper || !lower || !end) continue;
        // Taken before the solve, which turns the parent joints and carries the end along.
        // Blending from it lets a rotation weight of 0 keep the orientation the clip gave.
        const Quat animated = end->Rotation();
        SolveTwoBoneIk(*upper, *lower, *end, Lerp(end->Position(), target.position, target.positionWeight),
                       GetNode().TransformDirection(limb.bend));
        end->SetRotation(Slerp(animated, target.rotation, target.rotationWeight));
    }
}

// Searches from the hips down, so that a namesake elsewhere below the animator is not taken for a
// bone.
Handle<Node> Animator::GetBone(HumanBone bone) const {
    const auto hips = GetNode().FindDeep(EnumName(HumanBone::Hips));
    return hips ? hips->FindDeep(EnumName(bone)) : nullptr;
}

void Animator::State::Bind(Fields& f) {
    f("name", name);
    f.Optional("clip", clip);
    f("loop", loop);
}

void Animator::Bind(Fields& f) {
    f.Optional("state", states_);
    f("defaultState", defaultState);
    f("speed", speed);
    f("onStateEnd", onStateEnd);
    f.Handler("Play", this, &Animator::PlayByName);
}

void Animator::OnCreate() {
    animators.Add(*this);
    const auto instance = GetComponent<ModelInstance>();
    if (!instance || !instance->model) return;
    // A state that already has a clip keeps it. One declared without a clip gets the model's
    // animation of the same name and keeps its own `loop` setting.
    for (const auto& clip : instance->model->clips)
        if (!GetClip(clip->name)) SetClip(clip->name, clip);
}

void Animator::OnEnable() {
    // Only when nothing has played yet, so enabling the animator again resumes where it stood.
    if (current_.state < 0 && !defaultState.empty()) Play(defaultState);
}

}  // namespace engine
