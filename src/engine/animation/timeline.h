#pragma once

#include "engine/scene/event.h"

namespace engine {

/// A stretch of a timeline in which `target` plays an animator state.
struct TimelineClip {
    Handle<Node> target;
    float start = 0, length = 1;
    std::string state;
    /// Another name for the motion, for players that do not go by animator states. May be empty.
    std::string motion;
    /// Seconds of cross-fade at its start; 0 cuts.
    float fade = 0;
    void Bind(Fields& f);
};

/// A sequence that moves, switches and animates nodes, on scaled time. See docs/assets.md. It can be subclassed.
class Timeline : public Component {
public:
    struct Key {
        float time = 0;
        Vec3 value{0};
        /// Shapes the way from the key before to this one; linear without keys.
        Curve ease;
        void Bind(Fields& f);
    };
    /// Local values; rotations are Euler degrees, so that a track can turn more than half a circle.
    struct TransformTrack {
        Handle<Node> target;
        std::vector<Key> position, rotation, scale;
        void Bind(Fields& f);
    };
    /// The target is active while the time is within any of its spans, and inactive otherwise.
    struct Activation {
        Handle<Node> target;
        float from = 0, to = 1e9f;
        void Bind(Fields& f);
    };

    /// Plays with its first frame.
    bool autoplay = false;
    bool loop = false;
    std::vector<TransformTrack> transforms;
    std::vector<Activation> activations;
    std::vector<TimelineClip> clips;
    /// When a run that does not loop reaches its end.
    Event<> onFinished;

    /// From the start, which is applied at once.
    void Play();
    /// Stops, and sets everything up for the start. No clip plays.
    void Rewind();
    bool IsPlaying() const { return playing_; }
    /// As given in the layout, or else up to the last key, span or clip.
    float Duration() const;
    float RunningTime() const { return time_; }
    /// Jumps and applies. A run that is sent to its end finishes with the next update.
    void SetRunningTime(float seconds);

    void Bind(Fields& f) override;

protected:
    /// Called when the time enters a clip or jumps into or past it. Plays the state on the first animator in the
    /// target's tree; `normalizedTime` is the fraction of the clip that has passed.
    virtual void PlayClip(const TimelineClip& clip, float time, float normalizedTime);
    void OnStart() override;
    void OnUpdate() override;

private:
    void Apply(std::optional<float> previousTime);

    float duration_ = 0, time_ = 0;
    bool playing_ = false;
};

}  // namespace engine
