/*
 * Changes a node's image sprite on request, keeping the first sprite seen so that it can be
 * restored.
 */
#include "ui/widgets/button_effects.h"

ENGINE_COMPONENT(ButtonSpriteSwap);
ENGINE_COMPONENT(ButtonOffset);

void ButtonSpriteSwap::Bind(Fields& f) {
    f.Optional("swapSprite", swapSprite_);
    f.Optional("swapSprites", swapSprites_);
}

bool ButtonSpriteSwap::TakeImage() {
    // The base sprite is read only when the image is first found, so a later call cannot take a
    // swapped sprite for it.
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
