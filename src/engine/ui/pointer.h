#pragma once

#include "engine/scene/component.h"

namespace engine {

class Graphic;

/// Positions are in screen units.
struct PointerEvent {
    Vec2 position{0};
    /// Since the frame before.
    Vec2 delta{0};
    Vec2 pressPosition{0};
    /// The node of the topmost graphic under the pointer, if any.
    Handle<Node> hit;
    /// Notches, positive away from the player.
    float wheel = 0;
    bool dragging = false;
};

/// Components implement these interfaces to hear from the pointer. An event goes to the enabled handlers on the node
/// that was hit, or else on its nearest ancestor that has any.
class PointerHandler {
public:
    virtual void OnPointerDown(const PointerEvent&) {}
    /// Follows every down: on release wherever the pointer is, or when another node takes the press over as a drag.
    virtual void OnPointerUp(const PointerEvent&) {}
    /// After the up, when the press began and ended over this node.
    virtual void OnPointerClick(const PointerEvent&) {}

protected:
    ~PointerHandler() = default;
};

/// Unlike the other events, these reach the node that was hit and all its ancestors.
class HoverHandler {
public:
    virtual void OnPointerEnter(const PointerEvent&) {}
    virtual void OnPointerExit(const PointerEvent&) {}

protected:
    ~HoverHandler() = default;
};

class DragHandler {
public:
    /// Asked at each press. Without anything to drag the node is passed over, and a click that slips stays a click.
    virtual bool CanDrag() const { return true; }
    /// A press that may become this node's drag.
    virtual void OnDragPossible(const PointerEvent&) {}
    /// The press has moved `Pointer::kDragThreshold`.
    virtual void OnBeginDrag(const PointerEvent&) {}
    virtual void OnDrag(const PointerEvent&) {}
    virtual void OnEndDrag(const PointerEvent&) {}

protected:
    ~DragHandler() = default;
};

class WheelHandler {
public:
    virtual void OnWheel(const PointerEvent&) = 0;

protected:
    ~WheelHandler() = default;
};

/// Hit tests on all canvases. Events are sent from `Input` at the start of each frame.
class Pointer {
public:
    static constexpr float kDragThreshold = 10;
    /// What desktops take for one double click.
    static constexpr float kDoubleClickSeconds = 0.4f;

    /// The graphics that take a touch at a screen point, topmost first.
    static std::vector<Handle<Graphic>> RaycastAll(Vec2 screen);
    /// The topmost of them, or empty.
    static Handle<Graphic> Raycast(Vec2 screen);
    static bool IsOverUi(Vec2 screen);
    /// Whether this frame's press is the second click of a double one, and not meant for what is there now.
    static bool IsStrayPress();
    /// For a widget, or the stage, that would do more at another click, such as closing the next notice too: then the
    /// second click of a double one is not for it either. A `Button` has a field for this.
    static void DropSecondClick();

    /// The node, from this one upward, whose `PointerHandler`s would get a press on it; empty when there is none.
    static Handle<Node> PressTarget(Handle<Node> hit);
    /// Gives a click to the node's own handlers; returns whether it has any.
    static bool SendClick(Handle<Node> node, const PointerEvent& event);

    /// While off, no events are sent.
    static void SetEnabled(bool enabled);
    static bool IsEnabled();
};

}  // namespace engine
