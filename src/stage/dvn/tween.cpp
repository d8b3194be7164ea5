/*
 * Steps numbers over time for owners that call Update with the elapsed seconds or a like unit. A
 * Tween keeps its time within the duration and hands it to an easing function, which turns it into
 * the current value. Accel scales a factor down, and Plus measures plain progress.
 */
#include "stage/dvn/tween.h"

#include "engine/engine.h"

namespace dvn {
namespace {

// Each shape rises from 0 to 1 as it eases in; its other two forms are mirror images.
float Quad(float u) { return u * u; }
float Cubic(float u) { return u * u * u; }
float Quart(float u) { return u * u * u * u; }
float Quint(float u) { return u * u * u * u * u; }
float Sine(float u) { return 1 - static_cast<float>(std::cos(u * (static_cast<double>(engine::kPi) / 2))); }
float Expo(float u) { return std::exp2(10 * (u - 1)); }
float Circ(float u) { return 1 - std::sqrt(1 - u * u); }

template <float (*Shape)(float)>
float In(float t, float b, float c, float d) {
    return c * Shape(t / d) + b;
}

// Quad from 0 to 10 at a quarter of the time gives 0.625 with In, 4.375 with Out and 1.25 with
// InOut.
template <float (*Shape)(float)>
float Out(float t, float b, float c, float d) {
    return c * (1 - Shape(1 - t / d)) + b;
}

template <float (*Shape)(float)>
float InOut(float t, float b, float c, float d) {
    const float v = 2 * (t / d);
    return c / 2 * (v < 1 ? Shape(v) : 2 - Shape(2 - v)) + b;
}

float Linear(float t, float b, float c, float d) { return c * t / d + b; }

// GetEasingFunction uses the EaseType as an index, so the order here must match that enum: seven
// shapes in three forms each, then Linear.
constexpr std::array<Tween::EasingFunction, 22> kCurves{
    In<Quad>,     Out<Quad>,   InOut<Quad>, In<Cubic>,    Out<Cubic>,  InOut<Cubic>, In<Quart>,   Out<Quart>,
    InOut<Quart>, In<Quint>,   Out<Quint>,  InOut<Quint>, In<Sine>,    Out<Sine>,    InOut<Sine>, In<Expo>,
    Out<Expo>,    InOut<Expo>, In<Circ>,    Out<Circ>,    InOut<Circ>, Linear};

}  // namespace

Tween::EasingFunction Tween::GetEasingFunction(EaseType type) {
    const auto index = static_cast<std::size_t>(type);
    return index < kCurves.size() ? kCurves[index] : nullptr;
}

Tween::Tween(float from, float to, float time) : from_(from), to_(to), time_(time), now_(from), easing_(Linear) {}

Tween& Tween::ReTarget(float from, float to, float time) {
    from_ = now_ = from;
    to_ = to;
    time_ = time;
    nowTime_ = 0;
    finish_ = reverse_ = false;
    return *this;
}

Tween& Tween::AddType(LoopType type) {
    type_ = type;
    return *this;
}

Tween& Tween::AddLoop(bool loop) {
    loop_ = loop;
    return *this;
}

Tween& Tween::AddEaseType(EaseType type) {
    // An unknown type keeps the present curve, so easing_ is never null in Update.
    if (const auto curve = GetEasingFunction(type)) easing_ = curve;
    return *this;
}

Tween& Tween::SetDuration(float time) {
    time_ = time;
    return *this;
}

Tween& Tween::Stop() {
    nowTime_ = 0;
    now_ = from_;
    reverse_ = loop_ = false;
    finish_ = true;
    return *this;
}

void Tween::Update(float deltaTime) {
    const float time = std::max(time_, 0.f);
    nowTime_ = engine::Clamp(nowTime_ + (reverse_ ? -deltaTime : deltaTime), 0.f, time);
    // A duration of zero or less jumps to the end and avoids a division by zero.
    now_ = time > 0 ? easing_(nowTime_, from_, to_ - from_, time) : to_;

    if (reverse_ ? nowTime_ > 0 : nowTime_ < time) return;
    if (type_ == LoopType::MOVE) {
        finish_ = true;
        // The end value stays visible until the next Update, which starts from time 0.
        if (loop_) nowTime_ = 0;
    } else if (!reverse_) {
        // PINPONG finishes on its return. With duration 1 and steps of 0.5 the time runs 0.5, 1,
        // 0.5, 0, so the fourth step sets finish_.
        reverse_ = true;
    } else {
        finish_ = true;
        if (loop_) reverse_ = false;
    }
}

// At the default rate a step of -0.05 leaves 0.38 of the factor; -0.1 would give -0.24 and is held
// at 0.
void Accel::Update(float deltaTime) { now_ *= std::max(0.f, 1 + accel_ * deltaTime); }

void Plus::Update(float deltaTime) {
    if (duration_ <= 0) {
        Now = 1;
        Finish = true;
        return;
    }
    elapsed_ += deltaTime;
    // The test for negative time keeps a zero step at the start from counting as finished.
    if (elapsed_ >= duration_ || (deltaTime < 0 && elapsed_ <= 0)) Finish = true;
    elapsed_ = engine::Clamp(elapsed_, 0.f, duration_);
    Now = elapsed_ / duration_;
}

float Extension::ClampAdd(float value, float current, float min, float max) {
    // In the range 10 to 50, a value of 0.25 lowers 30 to 20.
    return engine::Clamp(current - value * (max - min), min, max);
}

}  // namespace dvn
