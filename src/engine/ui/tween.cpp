/*
 * Drives values over time, for code through `Tween` and for layouts through `Tweener` components.
 * Both wait out a delay and then add up frame times, scaled or unscaled. `Tween` runs as a routine
 * that hands each eased progress to a callback. A `Tweener` keeps its own progress, and
 * `SetProgress` sends it through the curve to `Apply`, where each subclass writes to its node or
 * graphic.
 */
#include "engine/ui/tween.h"

#include "engine/core/time.h"
#include "engine/scene/fields.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

namespace engine {
namespace {

/// Keeps a duration of a whole number of frames from lasting one more through rounding.
constexpr float kAlmostDone = 0.9999f;

float FrameSeconds(bool unscaled) { return unscaled ? Time::UnscaledDelta() : Time::Delta(); }

Routine RunTween(float seconds, Callback<float> step, TweenOptions options) {
    for (float waited = 0; waited < options.delay * kAlmostDone; waited += FrameSeconds(options.unscaledTime))
        co_await NextFrame();
    options.onStart();
    // The first step gets time 0. With no duration the loop is skipped, so nothing is divided by
    // zero.
    for (float time = 0; time < seconds * kAlmostDone; time += FrameSeconds(options.unscaledTime)) {
        step(options.ease ? options.ease(time / seconds) : time / seconds);
        co_await NextFrame();
    }
    // Bypasses the easing, so the end is exact whatever that function returns.
    step(1);
    options.onFinished();
}

}  // namespace

float EaseIn(float t) { return t * t * t; }
// `EaseIn` mirrored: at 0.5 it gives 1 - 0.125 = 0.875.
float EaseOut(float t) { return 1 - EaseIn(1 - t); }
float EaseInOut(float t) { return t * t * (3 - 2 * t); }

RoutineHandle Tween(float seconds, Callback<float> step, TweenOptions options) {
    // Read before `step` is moved into the routine.
    const Owner owner = step.GetOwner();
    return RoutineRunner::StartNow(owner, RunTween(seconds, std::move(step), std::move(options)));
}

void Tweener::Bind(Fields& f) {
    f("duration", duration);
    f("delay", delay);
    f("curve", curve);
    f("loop", loop);
    f("unscaledTime", unscaledTime);
    f("onFinished", onFinished);
    f.Handler("PlayForward", this, &Tweener::PlayForward);
    f.Handler("PlayReverse", this, &Tweener::PlayReverse);
    f.Handler("Restart", this, &Tweener::Restart);
}

void Tweener::Play(bool forward) {
    // Only a tween that was off waits for its delay again; turning one round while it plays does
    // not.
    if (!IsEnabled()) waited_ = 0;
    forward_ = forward;
    SetEnabled(true);
}

void Tweener::Restart() {
    waited_ = 0;
    SetProgress(0);
    Play(true);
}

void Tweener::SetProgress(float progress) {
    progress_ = Clamp01(progress);
    Apply(curve.Evaluate(progress_));
}

void Tweener::OnCreate() {
    if (IsEnabled()) SetProgress(progress_);
}

void Tweener::OnStart() { SetProgress(progress_); }

void Tweener::OnUpdate() {
    const float seconds = FrameSeconds(unscaledTime);
    // The frame that completes the delay also returns, so movement starts in the one after.
    if (waited_ < delay * kAlmostDone) {
        waited_ += seconds;
        return;
    }
    // Counted toward the end that it is heading for.
    float done = (forward_ ? progress_ : 1 - progress_) + (duration > 0 ? seconds / duration : 1);
    const bool arrived = done >= kAlmostDone;
    // A loop carries its surplus over: 1.25 goes on at 0.25. The lower bound keeps an arrival at
    // 0.99995 from wrapping back to almost 1.
    if (arrived) done = loop == TweenLoop::Once ? 1 : Repeat(std::max(done - 1, 0.f), 1);
    // Turned before the progress is set, so a surplus of 0.25 at the far end shows as 0.75.
    if (arrived && loop == TweenLoop::PingPong) forward_ = !forward_;
    SetProgress(forward_ ? done : 1 - done);
    if (!arrived || loop != TweenLoop::Once) return;
    // Comes before the event, so that a handler can start the tween again without having it
    // switched off afterwards.
    SetEnabled(false);
    onFinished();
}

ENGINE_COMPONENT(TweenPosition);
ENGINE_COMPONENT(TweenScale);
ENGINE_COMPONENT(TweenRotation);
ENGINE_COMPONENT(TweenAlpha);
ENGINE_COMPONENT(TweenColor);

void TweenPosition::Apply(float eased) {
    const Vec3 position = glm::mix(from, to, eased);
    if (GetNode().HasRect())
        GetRect().SetAnchoredPosition(position);
    else
        GetNode().SetLocalPosition(position);
}

void TweenScale::Apply(float eased) { GetNode().SetLocalScale(glm::mix(from, to, eased)); }
void TweenRotation::Apply(float eased) { GetNode().SetLocalEuler(glm::mix(from, to, eased)); }
void TweenColor::Apply(float eased) { GetComponent<Graphic>()->color = Lerp(from, to, eased); }

void TweenAlpha::Apply(float eased) {
    // A canvas group takes precedence over a graphic, so the graphic is looked up only where there
    // is no group.
    const auto graphic = GetComponent<CanvasGroup>() ? nullptr : GetComponent<Graphic>();
    (graphic ? graphic->color.a : GetNode().GetOrAdd<CanvasGroup>()->alpha) = Lerp(from, to, eased);
}

}  // namespace engine
