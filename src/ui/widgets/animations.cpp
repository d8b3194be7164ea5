/*
 * Animates interface nodes in two ways. Fades and slides started by a call run as engine tweens,
 * whose handle is kept so that a new call can stop the old run. The other components hold a
 * direction, a speed or a progress value that their update method advances each frame, so their
 * Show, Hide, Draw and Set calls only change that state and the visible result follows in the next
 * update.
 */
#include "ui/widgets/animations.h"

#include "app/orsol_helper.h"

using engine::Time;
using namespace Orsol::UI;

ENGINE_COMPONENT(Fade);
ENGINE_COMPONENT(SlideAnimation);
ENGINE_COMPONENT(HideCanvasGroup);
ENGINE_COMPONENT(HideUI);
ENGINE_COMPONENT(Rotation);
ENGINE_COMPONENT(DrawCanvasGroupAlpha);
ENGINE_COMPONENT(TextRepeat);
ENGINE_COMPONENT(NumCount);

std::function<float(float)> Orsol::UI::Easing(dvn::Tween::EaseType type) {
    const auto curve = dvn::Tween::GetEasingFunction(type);
    // A missing curve gives an empty function instead of a wrapper that would fail when the tween
    // calls it.
    if (!curve) return nullptr;
    return [curve](float t) { return curve(t, 0, 1, 1); };
}

void Fade::Init(bool state) {
    const auto image = GetComponent<Image>();
    image->color.a = state ? 0 : 1;
    // A clear cover lets touches through to what lies below, and an opaque one blocks them.
    image->raycastTarget = !state;
    GetRect().SetSize(OrsolHelper::ScreenSize());
}

void Fade::Play(float from, float to, float delay, Action Fade::*finished) {
    const auto image = GetComponent<Image>();
    const auto finish = [this, image, finished] {
        // Cleared before the callback, so that a fade begun by the callback does not lose the
        // touch blocking it sets up. The callback is read through the member pointer only now, so
        // one assigned during the fade still runs.
        image->raycastTarget = false;
        (this->*finished)();
    };
    // Two running tweens would both write the image's alpha.
    tween_.Stop();
    tween_ = engine::Tween(DurationTime, {this, [=](float t) { image->color.a = engine::Lerp(from, to, t); }},
                           {.delay = delay,
                            .ease = Easing(dvn::Tween::EaseType::easeOutExpo),
                            .onStart = {this, [image] { image->raycastTarget = true; }},
                            .onFinished = {this, finish}});
}

void SlideAnimation::MoveX(float fromX, float toX, dvn::Tween::EaseType easeType) {
    // The height is captured once, so a vertical move made by other code during the slide is
    // overwritten.
    const auto step = [this, fromX, toX, y = GetRect().AnchoredPosition().y](float t) {
        GetRect().SetAnchoredPosition({engine::Lerp(fromX, toX, t), y});
    };
    tween_.Stop();
    tween_ = engine::Tween(DurationTime, {this, step}, {.ease = Easing(easeType)});
}

void HideCanvasGroup::Bind(Fields& f) {
    f("time", time_);
    f.Handler("Show", this, &HideCanvasGroup::Show);
    f.Handler("Hide", this, &HideCanvasGroup::Hide);
}

void HideCanvasGroup::OnCreate() {
    group_ = GetNode().GetOrAdd<CanvasGroup>();
    range_ = dvn::Plus(time_);
    // Advancing by the whole duration puts the range at its far end, so the group starts shown
    // instead of fading in.
    range_.Update(time_);
}

void HideCanvasGroup::OnUpdate() {
    range_.Update(Time::SmoothDelta() * direction_);
    group_->alpha = range_.Now;
    group_->blocksRaycasts = range_.Now == 1;
}

void HideUI::Bind(Fields& f) {
    f("time", time_);
    f("amountMove", amountMove_);
    f.Handler("Show", this, &HideUI::Show);
    f.Handler("Hide", this, &HideUI::Hide);
}

void HideUI::OnStart() {
    range_ = dvn::Plus(time_);
    // The resting place is read once, and each update places the node relative to it. With
    // amountMove_ at (0, -200, 0) and the range at 0.5, the node sits 100 below it.
    nowPos_ = GetNode().LocalPosition();
}

void HideUI::OnUpdate() {
    range_.Update(Time::SmoothDelta() * direction_);
    GetNode().SetLocalPosition(nowPos_ + amountMove_ * range_.Now);
}

void Rotation::OnFixedUpdate() {
    // Multiplying on the right turns about the node's own axes. Normalizing keeps rounding errors
    // from building up in the quaternion over many steps.
    GetNode().SetLocalRotation(glm::normalize(GetNode().LocalRotation() * engine::Euler(Speed * Time::kFixedDelta)));
}

void DrawCanvasGroupAlpha::Bind(Fields& f) {
    f.Handler("Draw", this, &DrawCanvasGroupAlpha::Draw);
    f.Handler("Hide", this, &DrawCanvasGroupAlpha::Hide);
}

void DrawCanvasGroupAlpha::OnCreate() {
    canvasGroup_ = GetNode().GetOrAdd<CanvasGroup>();
    canvasGroup_->alpha = 0;
}

void DrawCanvasGroupAlpha::Draw() {
    // Drawing restarts from hidden even if the group is already visible, whereas Hide fades from
    // the current alpha.
    canvasGroup_->alpha = 0;
    direction_ = 1;
}

void DrawCanvasGroupAlpha::Hide() { direction_ = -1; }

void DrawCanvasGroupAlpha::OnUpdate() {
    constexpr float kFullFadeSeconds = 0.3f;
    if (direction_ == 0) return;
    float& alpha = canvasGroup_->alpha;
    alpha = engine::Clamp01(alpha + direction_ * Time::SmoothDelta() / kFullFadeSeconds);
    // The exact comparison works because Clamp01 yields exactly 0 or 1 at the ends. Once there,
    // the component stops writing alpha.
    if (alpha == (direction_ > 0 ? 1 : 0)) direction_ = 0;
}

void TextRepeat::Bind(Fields& f) {
    f.Optional("label", text_);
    f("texts", texts_);
    f.Handler("Next", this, &TextRepeat::Next);
    f.Handler("Back", this, &TextRepeat::Back);
}

void TextRepeat::Set(int no) {
    // Going back from 0 stays on the first text, while going forward wraps: with three texts,
    // number 3 shows the first again.
    no_ = std::max(no, 0);
    if (text_ && !texts_.empty()) text_->text = texts_[static_cast<std::size_t>(no_) % texts_.size()];
}

void NumCount::Bind(Fields& f) {
    f.Optional("label", text_);
    f("Format", Format);
}

void NumCount::OnCreate() {
    if (!text_) text_ = GetComponent<Text>();
}

void NumCount::Set(int no) {
    no_ = no;
    time_ = 0;
}

void NumCount::OnUpdate() {
    constexpr float kRunsPerSecond = 2;
    time_ = std::min(time_ + kRunsPerSecond * Time::Delta(), 1.f);
    // The product is taken in double because a float cannot hold every integer above 16777216.
    // Set(500) shows 250 after a quarter of a second. The engine:: prefix is needed since the
    // member Format hides the function.
    text_->text = engine::Format("{0:" + Format + "}", static_cast<double>(time_) * no_);
}
