#pragma once

#include "engine/ui/controls.h"

namespace engine {

ENGINE_ENUM(ScrollMovement, Unrestricted, Elastic, Clamped)

/// Moves its content inside a viewport by drag, wheel and scrollbar. An override of a hook calls its base.
class ScrollRect : public Component, public DragHandler, public WheelHandler {
public:
    Handle<RectTransform> content;
    /// Optional: by default its own rectangle.
    Handle<RectTransform> viewport;
    /// Optional. A bar is hidden while the content fits.
    Handle<Scrollbar> horizontalScrollbar, verticalScrollbar;
    bool horizontal = false;
    bool vertical = true;
    ScrollMovement movement = ScrollMovement::Elastic;
    /// About the seconds that it takes to spring back.
    float elasticity = 0.1f;
    bool inertia = true;
    /// The share of the speed that is left after a second.
    float decelerationRate = 0.135f;
    /// Units a notch.
    float wheelStep = 60;
    /// Units a second.
    Vec2 velocity{0};
    /// Raised with the normalized position, in the late update of a frame in which the content has moved.
    Event<Vec2> onValueChanged;

    /// (0, 0) shows the content's bottom-left corner and (1, 1) its top-right one.
    Vec2 NormalizedPosition() const;
    void SetHorizontalPosition(float position) { SetPositionOn(0, position); }
    void SetVerticalPosition(float position) { SetPositionOn(1, position); }
    /// Lays the content out and moves it just enough to show one of its descendants.
    void ScrollTo(Node& item);
    void StopMovement() { velocity = {}; }
    bool IsDragging() const { return dragging_; }

    void Bind(Fields& f) override;
    bool CanDrag() const override;
    void OnDragPossible(const PointerEvent& event) override;
    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;
    void OnWheel(const PointerEvent& event) override;

protected:
    void OnCreate() override;
    void OnLateUpdate() override;
    void OnDisable() override;

private:
    RectTransform& View() const { return viewport ? *viewport : GetRect(); }
    Rect BoundsInView(const RectTransform& rect) const;
    Rect ContentBounds() const;
    Vec2 Axes() const { return {horizontal, vertical}; }
    /// How much longer than the view the content is.
    Vec2 Hidden() const;
    Vec2 Correction(Vec2 move) const;
    void MoveContent(Vec2 move);
    void SetPositionOn(int axis, float position);
    void Coast(float seconds);
    void ShowBars();

    bool dragging_ = false;
    Vec2 dragStart_{0}, contentStart_{0}, lastPosition_{0}, requested_{0};
};

}  // namespace engine
