/*
 * Fades a button's graphics to a pressed tint and back, and hides images that have nothing to show
 * yet. ButtonColor collects its graphics and their tints once at the start, and the pointer
 * handlers then work from that list. The two image components check their image again in every
 * late update.
 */
#include "kp/widgets.h"

#include "engine/ui/tween.h"

namespace Kp::UI {

ENGINE_COMPONENT(ButtonColor);

void ButtonColor::Bind(Fields& f) {
    f("pressedColor", pressedColor);
    f("duration", duration);
    f("includeChilds", includeChilds);
}

Handle<engine::TweenColor> ButtonColor::Tween(Node& node, engine::Color from, engine::Color to) const {
    // A tween already on the node is reused, so repeated calls don't pile up components. Restart
    // comes last, after all the settings are in place.
    const auto tween = node.GetOrAdd<engine::TweenColor>();
    tween->from = from;
    tween->to = to;
    tween->duration = duration;
    tween->delay = 0;
    tween->Restart();
    return tween;
}

void ButtonColor::OnStart() {
    const auto graphics = includeChilds ? GetNode().GetAllInChildren<engine::Graphic>(engine::Inactive::Include)
                                        : GetNode().GetAll<engine::Graphic>();
    // The tints are read before any press, since one read later could be caught in the middle of a
    // fade. Graphics added after this are not tinted.
    for (const auto& graphic : graphics) graphics_.emplace_back(graphic, graphic->Tint());
}

void ButtonColor::OnPointerDown(const engine::PointerEvent&) {
    for (const auto& [graphic, tint] : graphics_)
        if (graphic) graphic->CrossFadeTint(pressedColor, duration);
}

void ButtonColor::Restore() {
    for (const auto& [graphic, tint] : graphics_)
        if (graphic) graphic->CrossFadeTint(tint, duration);
}

}  // namespace Kp::UI

ENGINE_COMPONENT(WaitLoadSprite);
ENGINE_COMPONENT(WaitLoadTexture);

void WaitLoadSprite::OnLateUpdate() {
    if (const auto image = GetComponent<engine::Image>()) image->SetEnabled(static_cast<bool>(image->sprite));
}

void WaitLoadTexture::OnLateUpdate() {
    const auto image = GetComponent<engine::RawImage>();
    if (!image) return;
    image->SetEnabled(static_cast<bool>(image->texture));
    // Repeated in each late update, so a texture that is swapped later also sets the size.
    if (image->texture && reSize) image->SetNativeSize();
}
