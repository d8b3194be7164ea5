/*
 * Implements small components that a layout attaches to its nodes: they swap a button's sprite,
 * space out a column of plates, report when an element comes into view, and hide a backing image
 * while its text is empty.
 */
#include "ui/button_helpers.h"

#include "kp/scene_object_utility.h"

ENGINE_COMPONENT(ButtonSpriteSwap);
ENGINE_COMPONENT(ButtonOffset);
ENGINE_COMPONENT(AutoLayoutGroup);
ENGINE_COMPONENT(ViewRectObserveComponent);
ENGINE_COMPONENT(WindowText);

void ButtonSpriteSwap::Bind(Fields& f) {
    f.Optional("swapSprite", swapSprite_);
    f.Optional("swapSprites", swapSprites_);
}

bool ButtonSpriteSwap::TakeImage() {
    // The first sprite is remembered when the image is found, before any swap can replace it. The
    // public methods come through here as well, so they also work ahead of OnCreate.
    if (!image_ && (image_ = GetComponent<Image>())) baseSprite_ = image_->sprite;
    return static_cast<bool>(image_);
}

void ButtonSpriteSwap::Swap() {
    if (TakeImage() && swapSprite_) image_->sprite = swapSprite_;
}

void ButtonSpriteSwap::Swap(int index) {
    if (TakeImage() && index >= 0 && index < std::ssize(swapSprites_)) image_->sprite = swapSprites_[index];
}

void ButtonSpriteSwap::Revert() {
    if (TakeImage()) image_->sprite = baseSprite_;
}

void AutoLayoutGroup::TidyingVertical(int num, float plateWidth, float plateHeight, float pageControlWidth) {
    constexpr float kMargin = 20;
    const auto count = static_cast<float>(num);
    // The plates leave one gap more than their number, counting those at top and bottom: 4 plates
    // of 100 in a height of 500 give (500 - 400) / 5 = 20.
    const float spacing = (window_->Size().y - count * plateHeight) / (count + 1);
    window_->SetWidth(plateWidth + pageControlWidth + 3 * kMargin);

    const auto grid = GetComponent<engine::GridLayout>();
    grid->cellSize = {plateWidth, plateHeight};
    grid->spacing = {0, spacing};
    grid->padding = {.left = kMargin, .top = std::trunc(spacing)};
    grid->SetEnabled(true);
}

void ViewRectObserveComponent::Initialize(engine::RectTransform& targetRect, Callback<bool> onEnteredViewRect,
                                          bool initialCall) {
    targetViewRect_ = UIRectExtension::GetWorldRect(targetRect);
    onEnteredViewRect_ = std::move(onEnteredViewRect);
    if (initialCall) onEnteredViewRect_(isInViewRect_ = IsInView());
}

bool ViewRectObserveComponent::IsInView() const {
    return UIRectExtension::IsVisibleFrom(visibleZone_ ? *visibleZone_ : GetRect(), targetViewRect_);
}

void ViewRectObserveComponent::OnLateUpdate() {
    // The stored state is flipped before the callback gets it. Without an initial call it starts
    // as false, so an element already in view is reported at the next late update.
    if (onEnteredViewRect_ && IsInView() != isInViewRect_) onEnteredViewRect_(isInViewRect_ = !isInViewRect_);
}

void WindowText::OnUpdate() { image_->color = text_->text.empty() ? engine::Color::Clear() : engine::Color::White(); }
