/*
 * Slides a bar between its resting position, taken at creation, and a place off the screen.
 */
#include "ui/widgets/sliding_bar.h"

#include "ui/widgets/animations.h"

void SlidingBar::OnCreate() { origin_ = GetRect().AnchoredPosition(); }

void SlidingBar::SlideOut(float direction) {
    // Marks and the bar's shadow stand out over its edge.
    constexpr float kOverhang = 32;
    // A bar 100 high goes to 132 or -132, whatever its origin.
    SlideTo({GetRect().AnchoredPosition().x, direction * (GetRect().Size().y + kOverhang)});
}

void SlidingBar::SlideOutRight() { SlideTo(origin_ + Vec2(GetRect().Size().x, 0)); }

void SlidingBar::SlideTo(Vec2 target) {
    constexpr float kSeconds = 0.5f;
    const auto step = [this, from = GetRect().AnchoredPosition(), target](float t) {
        GetRect().SetAnchoredPosition(engine::Lerp(from, target, t));
    };
    // Otherwise two slides would move the bar at once; the new one starts where it stands.
    slide_.Stop();
    slide_ = engine::Tween(kSeconds, {this, step}, {.ease = Orsol::UI::Easing(dvn::Tween::EaseType::easeOutExpo)});
}
