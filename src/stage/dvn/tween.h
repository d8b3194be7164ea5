#pragma once

#include "engine/core/enum.h"

namespace dvn {

/// Moves one number from a start to an end along an easing curve. Its owner steps it.
class Tween {
public:
    ENGINE_MEMBER_ENUM(LoopType, MOVE, PINPONG)
    ENGINE_MEMBER_ENUM(EaseType, easeInQuad, easeOutQuad, easeInOutQuad, easeInCubic, easeOutCubic, easeInOutCubic,
                       easeInQuart, easeOutQuart, easeInOutQuart, easeInQuint, easeOutQuint, easeInOutQuint, easeInSine,
                       easeOutSine, easeInOutSine, easeInExpo, easeOutExpo, easeInOutExpo, easeInCirc, easeOutCirc,
                       easeInOutCirc, linear)
    /// Takes the elapsed time, the start value, the change and the duration.
    using EasingFunction = float (*)(float t, float b, float c, float d);
    /// Null for a value that names no curve.
    static EasingFunction GetEasingFunction(EaseType type);

    Tween(float from = 0, float to = 1, float time = 1);

    /// Starts again; the curve and the loop settings stay.
    Tween& ReTarget(float from, float to, float time);
    Tween& AddType(LoopType type);
    Tween& AddLoop(bool loop);
    Tween& AddEaseType(EaseType type);
    Tween& SetDuration(float time);
    /// Back to the start value, finished and no longer looping.
    Tween& Stop();
    void Update(float deltaTime);

    /// A looping tween has `Finish` after its first round but stays active: wait on this one.
    bool IsActive() const { return loop_ || !finish_; }
    bool Finish() const { return finish_; }
    LoopType Type() const { return type_; }
    bool Loop() const { return loop_; }
    float To() const { return to_; }
    float Time() const { return time_; }
    float Now() const { return now_; }

private:
    LoopType type_ = LoopType::MOVE;
    bool loop_ = false, finish_ = false, reverse_ = false;
    float from_, to_, time_, nowTime_ = 0, now_;
    EasingFunction easing_;
};

/// Inertia: a factor that dies away when it is stepped with negative time.
class Accel {
public:
    /// The rate at which a drag's speed fades.
    static constexpr float kDragRate = 12.4f;
    /// A drag slower than this has come to rest.
    static constexpr float kRestSpeed = 0.001f;

    explicit Accel(float accel = kDragRate, float now = 1) : accel_(accel), now_(now) {}
    /// A long frame stops the motion; it never reverses it.
    void Update(float deltaTime);
    float Now() const { return now_; }

private:
    float accel_, now_;
};

/// Linear progress from 0 to 1 over a duration; negative time runs it back.
class Plus {
public:
    explicit Plus(float duration = 0) : duration_(duration) {}
    void Update(float deltaTime);

    float Now = 0;
    bool Finish = false;

private:
    float duration_, elapsed_ = 0;
};

namespace Extension {
/// Lowers `current` by `value` times the width of the range, within the range.
float ClampAdd(float value, float current, float min, float max);
}  // namespace Extension

}  // namespace dvn
