#pragma once

#include "engine/engine.h"
#include "engine/ui/ui.h"
#include "stage/dvn/tween.h"

namespace Orsol::UI {

/// A curve of the script language as the `ease` of an `engine::Tween`.
std::function<float(float)> Easing(dvn::Tween::EaseType type);

/// Fades its node's full-screen image, which takes touches while it fades.
class Fade : public Component {
public:
    Action onFinishedFadeIn, onFinishedFadeOut;
    float DurationTime = 2;

    /// True for clear, false for opaque.
    void Init(bool state);
    /// In is from clear to opaque.
    void FadeIn(float delay = 0) { Play(0, 1, delay, &Fade::onFinishedFadeIn); }
    void FadeOut(float delay = 0) { Play(1, 0, delay, &Fade::onFinishedFadeOut); }

    void Bind(Fields& f) override { f("duration", DurationTime); }

private:
    void Play(float from, float to, float delay, Action Fade::*finished);

    engine::RoutineHandle tween_;
};

class SlideAnimation : public Component {
public:
    float DurationTime = 0.4f;

    void MoveX(float fromX, float toX, dvn::Tween::EaseType easeType);

    void Bind(Fields& f) override { f("duration", DurationTime); }

private:
    engine::RoutineHandle tween_;
};

/// Fades its node's canvas group, which starts shown and takes input only while it is fully so.
class HideCanvasGroup : public Component {
public:
    void Show() { direction_ = 1; }
    void Hide() { direction_ = -1; }

    void Bind(Fields& f) override;

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    float time_ = 0.5f, direction_ = 1;
    Handle<CanvasGroup> group_;
    dvn::Plus range_;
};

/// Slides its node away by `amountMove`, and back.
class HideUI : public Component {
public:
    virtual void Show() { direction_ = -1; }
    virtual void Hide() { direction_ = 1; }
    /// 0 in place and 1 away.
    const dvn::Plus& Range() const { return range_; }

    void Bind(Fields& f) override;

protected:
    void OnStart() override;
    void OnUpdate() override;
    /// To the far end at once.
    void JumpAway() { range_.Update(time_); }

private:
    float time_ = 0.5f, direction_ = -1;
    Vec3 amountMove_{0}, nowPos_{0};
    dvn::Plus range_;
};

class Rotation : public Component {
public:
    /// Degrees a second about the node's own axes.
    Vec3 Speed{0, 0, 1};

    void Bind(Fields& f) override { f("Speed", Speed); }

protected:
    void OnFixedUpdate() override;
};

}  // namespace Orsol::UI

/// Fades its node's canvas group, which starts hidden. The later call wins.
class DrawCanvasGroupAlpha : public Component {
public:
    void Draw();
    void Hide();

    void Bind(Fields& f) override;

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    Handle<CanvasGroup> canvasGroup_;
    float direction_ = 0;
};

/// Shows one of its texts, round and round.
class TextRepeat : public Component {
public:
    void Set(int no);
    void Next() { Set(no_ + 1); }
    void Back() { Set(no_ - 1); }

    void Bind(Fields& f) override;

protected:
    void OnCreate() override { Set(0); }

private:
    Handle<Text> text_;
    std::vector<std::string> texts_;
    int no_ = 0;
};

/// Counts its text up from 0 in half a second.
class NumCount : public Component {
public:
    std::string Format = "0";

    void Set(int no);

    void Bind(Fields& f) override;

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    Handle<Text> text_;
    int no_ = 0;
    float time_ = 0;
};
