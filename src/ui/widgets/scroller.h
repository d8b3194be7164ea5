#pragma once

#include "engine/engine.h"
#include "engine/ui/ui.h"

/// A drag surface that passes clicks on to what lies beneath it: controls first, then the colliders of the 3D scene.
class Scroller : public Component, public engine::DragHandler, public engine::PointerHandler {
public:
    Action BeginDrag, EndDrag;
    /// Gets the offset from where the drag began.
    Callback<Vec2> Drag;

    bool IsDragging() const { return isDragging_; }

    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override { Drag(event.position - begin_); }
    void OnEndDrag(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;

private:
    Vec2 begin_{0};
    bool isDragging_ = false;
};
