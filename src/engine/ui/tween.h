#pragma once

#include "engine/scene/fields.h"

namespace engine {

struct TweenOptions {
    float delay = 0;
    /// Maps even progress to eased progress; linear when unset.
    std::function<float(float)> ease = nullptr;
    bool unscaledTime = false;
    Action onStart = nullptr;
    Action onFinished = nullptr;
};

float EaseIn(float t);
float EaseOut(float t);
float EaseInOut(float t);

/// Calls `step` once a frame with the eased progress, from 0 to exactly 1. It ends with the owner of `step`.
/// Without a delay the first call is made at once.
///
///     Tween(0.3f, {this, [this](float t) { group->alpha = t; }}, {.ease = EaseOut});
RoutineHandle Tween(float seconds, Callback<float> step, TweenOptions options = {});

ENGINE_ENUM(TweenLoop, Once, Loop, PingPong)

/// Base of the tweens that layouts declare. One plays while it is enabled, and disables itself at its end; so a layout
/// gives `enabled="false"` to one that waits for code. Code that adds one sets its fields and then calls `Restart`.
class Tweener : public Component {
public:
    float duration = 1;
    float delay = 0;
    Curve curve = Curve::Linear();
    TweenLoop loop = TweenLoop::Once;
    bool unscaledTime = false;
    /// Raised at either end, unless it loops.
    Event<> onFinished;

    /// Both go on from where it stands.
    void PlayForward() { Play(true); }
    void PlayReverse() { Play(false); }
    /// Plays forward from the beginning.
    void Restart();
    void Stop() { SetEnabled(false); }
    bool IsPlaying() const { return IsEnabled(); }
    /// 0 at `from` and 1 at `to`, before the curve. Setting it shows that state at once.
    float Progress() const { return progress_; }
    void SetProgress(float progress);

    void Bind(Fields& f) override;

protected:
    virtual void Apply(float eased) = 0;
    /// Shows the first state, for what is made in the middle of a frame is drawn before it starts.
    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;

private:
    void Play(bool forward);

    float progress_ = 0, waited_ = 0;
    bool forward_ = true;
};

template <class T>
class TweenOf : public Tweener {
public:
    T from{}, to{};

    void Bind(Fields& f) override {
        Tweener::Bind(f);
        f("from", from);
        f("to", to);
    }
};

/// The anchored position of a node with a rectangle, else the local position.
class TweenPosition final : public TweenOf<Vec3> {
    void Apply(float eased) override;
};

class TweenScale final : public TweenOf<Vec3> {
public:
    TweenScale() { to = Vec3(1); }

private:
    void Apply(float eased) override;
};

/// Local Euler angles.
class TweenRotation final : public TweenOf<Vec3> {
    void Apply(float eased) override;
};

/// The node's canvas group, else its graphic; a node with neither gets a group.
class TweenAlpha final : public TweenOf<float> {
public:
    TweenAlpha() { to = 1; }

private:
    void Apply(float eased) override;
};

/// The node's graphic.
class TweenColor final : public TweenOf<Color> {
    void Apply(float eased) override;
};

}  // namespace engine
