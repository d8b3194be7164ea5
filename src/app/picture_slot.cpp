/*
 * Gives each image a component that remembers its latest picture request. `Request` and `Set` both
 * go through `Renewed`, which voids the earlier request, so a late picture cannot replace a newer
 * one.
 */
#include "app/picture_slot.h"

#include "engine/ui/graphic.h"

using engine::Image;
using engine::Sprite;

ENGINE_COMPONENT(PictureSlot);

namespace {

void Show(Image& image, Ref<Sprite> sprite) {
    // Without a sprite an image would be a plain rectangle.
    image.SetEnabled(static_cast<bool>(sprite));
    image.sprite = std::move(sprite);
}

}  // namespace

PictureSlot& PictureSlot::Renewed(Image& image) {
    auto& slot = *image.GetNode().GetOrAdd<PictureSlot>();
    // Renewing the scope cuts off callbacks that were bound to it before.
    slot.latest_.Renew();
    slot.waiting_.reset();
    return slot;
}

PictureCallback PictureSlot::Request(const Handle<Image>& image, PictureCallback then, Meanwhile meanwhile) {
    auto& slot = Renewed(*image);
    if (meanwhile == Meanwhile::Blank) Show(*image, nullptr);
    const auto waiting = std::make_shared<bool>(true);
    slot.waiting_ = waiting;
    // The callback holds the shared flag, while the slot only watches it.
    return {slot.latest_, [image, then, waiting](Ref<Sprite> sprite) {
                *waiting = false;
                // The image may have been destroyed during the load; then `then` does not run
                // either.
                if (!image) return;
                if (sprite) Show(*image, sprite);
                then(sprite);
            }};
}

void PictureSlot::Set(const Handle<Image>& image, Ref<Sprite> sprite) {
    Renewed(*image);
    Show(*image, std::move(sprite));
}

bool PictureSlot::IsLoading(const Handle<Image>& image) {
    const auto slot = image->GetComponent<PictureSlot>();
    const auto waiting = slot ? slot->waiting_.lock() : nullptr;
    return waiting && *waiting;
}
