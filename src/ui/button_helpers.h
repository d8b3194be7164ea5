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

/// Beside a grid layout: spreads list plates evenly down one column of a window.
class AutoLayoutGroup : public Component {
public:
    void TidyingVertical(int num, float plateWidth, float plateHeight, float pageControlWidth);

    void Bind(Fields& f) override { f("window", window_); }

private:
    Handle<engine::RectTransform> window_;
};

/// Reports when its element enters or leaves a rectangle.
class ViewRectObserveComponent : public Component {
public:
    /// Takes the rectangle as it stands now. With `initialCall` the present state is reported at once.
    void Initialize(engine::RectTransform& targetRect, Callback<bool> onEnteredViewRect, bool initialCall);

    void Bind(Fields& f) override { f.Optional("visibleZone", visibleZone_); }

protected:
    void OnLateUpdate() override;

private:
    bool IsInView() const;

    Handle<engine::RectTransform> visibleZone_;
    engine::Rect targetViewRect_;
    Callback<bool> onEnteredViewRect_;
    bool isInViewRect_ = false;
};

/// Shows its node's image only while `text` is not empty.
class WindowText : public Component {
public:
    void Bind(Fields& f) override { f("text", text_); }

protected:
    void OnCreate() override { image_ = GetComponent<Image>(); }
    void OnUpdate() override;

private:
    Handle<Image> image_;
    Handle<Text> text_;
};
