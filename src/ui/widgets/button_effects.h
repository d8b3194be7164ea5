#pragma once

#include "engine/engine.h"
#include "engine/ui/ui.h"

/// Switches its node's image between its first sprite and others: `<Add.ButtonSpriteSwap swapSprite="tab_on"/>`.
class ButtonSpriteSwap : public Component {
public:
    void Swap();
    /// An entry of `swapSprites`; an index outside it changes nothing.
    void Swap(int index);
    void Revert();
    void SetSwapped(bool swapped) { swapped ? Swap() : Revert(); }

    void Bind(Fields& f) override;

protected:
    void OnCreate() override { TakeImage(); }

private:
    bool TakeImage();

    Ref<Sprite> swapSprite_, baseSprite_;
    std::vector<Ref<Sprite>> swapSprites_;
    Handle<Image> image_;
};

/// Moves its node by `offset` while the pointer is over it.
class ButtonOffset : public Component, public engine::HoverHandler {
public:
    void Bind(Fields& f) override { f("offset", offset_); }
    void OnPointerEnter(const PointerEvent&) override { GetNode().SetLocalPosition(basePos_ + offset_); }
    void OnPointerExit(const PointerEvent&) override { GetNode().SetLocalPosition(basePos_); }

protected:
    void OnStart() override { basePos_ = GetNode().LocalPosition(); }

private:
    Vec3 offset_{0}, basePos_{0};
};
