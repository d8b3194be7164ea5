/*
 * Turns the pointer's position, press and wheel into calls on the components under it, once per
 * input phase. Raycast finds the foremost graphic by walking the canvases from back to front and
 * reversing the hits. The one dispatcher compares that graphic's node with what it remembers from
 * earlier frames and runs hover, press or drag, and release, in this order. Presses, drags and
 * wheel turns climb from the hit node to the nearest one that handles them. Nodes and handlers are
 * kept as handles, because a handler may destroy them.
 */
#include "engine/ui/pointer.h"

#include "engine/core/frame.h"
#include "engine/core/reset.h"
#include "engine/platform/input.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/geometry.h"
#include "engine/ui/roles.h"

namespace engine {
namespace {

using ui::Role;

// True without an enabled group. A false answer shuts out the node and everything below it.
bool BlocksRaycasts(const Node& node) {
    const auto* group = ui::EnabledIn<CanvasGroup>(node, Role::Group);
    return !group || group->blocksRaycasts;
}

/// Adds the hits on and below `node` in drawing order.
void CollectHits(Node& node, const Canvas& canvas, const Ray& ray, std::vector<Handle<Graphic>>& hits) {
    const auto isUnderRay = [&] {
        const auto local = ui::RayToLocal(node, ray);
        return local && node.GetRect().LocalRect().Contains(*local);
    };
    const auto* own = ui::EnabledIn<Canvas>(node, Role::Canvas);
    // A nested canvas is left to its own turn in RaycastAll; walking it here as well would list
    // its graphics twice and out of order.
    if ((own && own != &canvas) || !BlocksRaycasts(node)) return;
    // Outside an enabled mask's rectangle nothing below can be hit, even where a child reaches
    // beyond it.
    if (ui::EnabledIn<Mask>(node, Role::Mask) && !isUnderRay()) return;
    for (int i = 0; i < node.ComponentCount(); ++i) {
        Component& component = node.ComponentAt(i);
        if (!component.IsEnabled() || ui::RoleOf(component) != Role::Graphic) continue;
        if (auto& graphic = static_cast<Graphic&>(component); graphic.raycastTarget && isUnderRay())
            hits.emplace_back(graphic);
    }
    // Children come after the node's own graphics and later siblings after earlier ones, so the
    // last hit is the foremost.
    for (int i = 0; i < node.ChildCount(); ++i)
        if (node.Child(i).IsActiveSelf()) CollectHits(node.Child(i), canvas, ray, hits);
}

std::optional<Ray> RayInto(const Canvas& canvas, Vec2 screen) {
    if (!canvas.takesInput) return std::nullopt;
    // CollectHits starts at the canvas, so groups above it have to be checked here.
    for (auto above = canvas.GetNode().Parent(); above; above = above->Parent())
        if (!BlocksRaycasts(*above)) return std::nullopt;
    const auto camera = canvas.ViewCamera();
    // Without a camera the screen point itself is the origin, and the ray runs straight ahead.
    if (!camera) return Ray{Vec3(screen, 0), kForward};
    // A canvas behind the camera takes no hits.
    const bool ahead = camera->WorldToScreenPoint(canvas.GetNode().Position()).z > 0;
    if (!ahead || !camera->IsActiveAndEnabled() || !camera->ScreenRect().Contains(screen)) return std::nullopt;
    return camera->ScreenPointToRay(screen);
}

template <class Handler>
std::vector<Handle<Component>> HandlersOn(const Handle<Node>& node) {
    std::vector<Handle<Component>> handlers;
    // The test of the node stands in the loop condition, so a null node gives an empty list.
    for (int i = 0; node && i < node->ComponentCount(); ++i)
        if (Component& component = node->ComponentAt(i);
            component.IsActiveAndEnabled() && dynamic_cast<Handler*>(&component))
            handlers.emplace_back(component);
    return handlers;
}

template <class Handler>
Handle<Node> NearestWith(Handle<Node> node) {
    while (node && HandlersOn<Handler>(node).empty()) node = node->Parent();
    return node;
}

/// The nearest node, from this one upward, with something to drag.
Handle<Node> DragTarget(Handle<Node> node) {
    // A handler with nothing to drag at the moment is passed over, so one further out can have the
    // gesture.
    const auto canDrag = [](const auto& handler) { return dynamic_cast<const DragHandler&>(*handler).CanDrag(); };
    while (node && std::ranges::none_of(HandlersOn<DragHandler>(node), canDrag)) node = node->Parent();
    return node;
}

template <class Handler>
bool Send(const Handle<Node>& node, void (Handler::*method)(const PointerEvent&), const PointerEvent& event) {
    // The list is fixed before the first call, and each handle is tested again, since an earlier
    // handler may have destroyed a later one. The result says whether there were handlers, not
    // what they did.
    const auto handlers = HandlersOn<Handler>(node);
    for (const auto& handler : handlers)
        if (handler) Guarded("a pointer event", [&] { (dynamic_cast<Handler&>(*handler).*method)(event); });
    return !handlers.empty();
}

class Dispatcher {
public:
    bool enabled = true;
    /// See `Pointer::IsStrayPress`.
    bool isStray = false;

    void DropSecond() {
        // Together these two make a second click stray wherever it lands: any widget differs from
        // a null first target, and the bare stage counts as having followed a widget.
        firstTarget_ = nullptr;
        wasOnWidget_ = true;
    }

    void Step() {
        isStray = false;
        // What the first click brings may hold a frame up, while the second one waits.
        constexpr float kLongestFrame = 0.1f;
        // A frame of 0.8 seconds counts as 0.1.
        sinceFirst_ += std::min(Time::UnscaledDelta(), kLongestFrame);
        if (!enabled) {
            // Switching off during a press still sends the up and the end of the drag, but no
            // click.
            if (pressed_) Release(false);
            return;
        }
        const Vec2 position = Input::PointerPosition();
        event_.delta = position - event_.position;
        event_.position = position;
        event_.wheel = Input::Wheel();
        const bool moved = event_.delta != Vec2(0);
        // An idle pointer casts no ray. Hover is therefore renewed by a movement, a press or the
        // wheel, or while the pointer is held.
        if (!moved && !pressed_ && !Input::WasPointerPressed() && event_.wheel == 0) return;

        const auto graphic = Pointer::Raycast(position);
        event_.hit = graphic ? &graphic->GetNode() : nullptr;
        Hover();
        if (Input::WasPointerPressed())
            Press();
        else if (pressed_ && moved)
            Drag();
        // Follows Press in the same step, so a tap that begins and ends within one frame is
        // complete. A canceled one gives no click.
        if (pressed_ && !Input::IsPointerHeld()) Release(!Input::WasPointerCanceled());
        // The wheel is used up only if some handler was found, and otherwise stays for whoever
        // reads it later.
        if (event_.wheel != 0 && Send(NearestWith<WheelHandler>(event_.hit), &WheelHandler::OnWheel, event_))
            Input::ConsumeWheel();
    }

private:
    void Hover() {
        std::vector<Handle<Node>> now;
        // The whole chain up to the root counts as hovered, so going from a parent onto its child
        // sends the parent no exit. Exits are sent before enters.
        for (auto node = event_.hit; node; node = node->Parent()) now.push_back(node);
        const auto before = std::exchange(hovered_, now);
        for (const auto& node : before)
            if (std::ranges::count(now, node) == 0) Send(node, &HoverHandler::OnPointerExit, event_);
        for (const auto& node : now)
            if (std::ranges::count(before, node) == 0) Send(node, &HoverHandler::OnPointerEnter, event_);
    }

    void Press() {
        pressed_ = true;
        pressTarget_ = TargetOfPress();
        event_.pressPosition = event_.position;
        // Sought apart from the press target, so a press can go to a button while a drag moves the
        // list around it.
        dragTarget_ = DragTarget(event_.hit);
        Send(pressTarget_, &PointerHandler::OnPointerDown, event_);
        Send(dragTarget_, &DragHandler::OnDragPossible, event_);
    }

    /// The second click of a double one was meant for the first one's target, and not for what has taken its place.
    Handle<Node> TargetOfPress() {
        const auto target = Pointer::PressTarget(event_.hit);
        // A mere picture, such as a popup that is still opening, takes no press. The stage behind the widgets does.
        if (!target && event_.hit) return nullptr;
        const bool isSecond = sinceFirst_ < Pointer::kDoubleClickSeconds &&
                              glm::distance(event_.position, firstPosition_) < Pointer::kDragThreshold;
        // If the first click on a button opens a popup, the second finds another target there and
        // is stray. On the bare stage it is stray if the first one was on a widget.
        isStray = isSecond && (target ? target != firstTarget_ : wasOnWidget_);
        if (isStray) return nullptr;
        // A stray press returns before this, so it leaves the first click and its running time in
        // place.
        firstTarget_ = target;
        firstPosition_ = event_.position;
        wasOnWidget_ = bool(target);
        sinceFirst_ = 0;
        return target;
    }

    void Drag() {
        if (!dragTarget_) return;
        if (!event_.dragging) {
            // Movement below the threshold still counts as a click.
            if (glm::distance(event_.position, event_.pressPosition) < Pointer::kDragThreshold) return;
            event_.dragging = true;
            // A drag that belongs to another node lets go of the pressed one, which then gets no
            // click. If both are the same node it stays pressed, and its click arrives with
            // `dragging` still set.
            if (pressTarget_ != dragTarget_)
                Send(std::exchange(pressTarget_, nullptr), &PointerHandler::OnPointerUp, event_);
            Send(dragTarget_, &DragHandler::OnBeginDrag, event_);
        }
        Send(dragTarget_, &DragHandler::OnDrag, event_);
    }

    void Release(bool mayClick) {
        pressed_ = false;
        // Decided before the up event, whose handlers may change what is under the pointer. A
        // release over another target is no click.
        const bool clicked = mayClick && pressTarget_ == Pointer::PressTarget(event_.hit);
        Send(pressTarget_, &PointerHandler::OnPointerUp, event_);
        if (clicked) Pointer::SendClick(pressTarget_, event_);
        if (event_.dragging) Send(dragTarget_, &DragHandler::OnEndDrag, event_);
        // Cleared last, so click and end-of-drag handlers can tell that there was a drag.
        event_.dragging = false;
    }

    PointerEvent event_;
    std::vector<Handle<Node>> hovered_;
    Handle<Node> pressTarget_, dragTarget_, firstTarget_;
    Vec2 firstPosition_{0};
    bool wasOnWidget_ = false;
    // Starts at the full interval, so the very first press cannot pass for a second click.
    float sinceFirst_ = Pointer::kDoubleClickSeconds;
    bool pressed_ = false;
};

Dispatcher dispatcher;
// A fresh dispatcher forgets held targets and hover, and is enabled again.
const OnReset reset{[] { dispatcher = {}; }};

constexpr int kAfterInputIsRead = 100;
const OnPhase dispatch{Phase::Input, [] { dispatcher.Step(); }, kAfterInputIsRead};

}  // namespace

std::vector<Handle<Graphic>> Pointer::RaycastAll(Vec2 screen) {
    std::vector<Handle<Graphic>> hits;
    for (const Canvas* canvas : Canvas::BackToFront())
        if (const auto ray = RayInto(*canvas, screen)) CollectHits(canvas->GetNode(), *canvas, *ray, hits);
    // Gathered from back to front, so reversing puts the foremost first, where Raycast takes it.
    std::ranges::reverse(hits);
    return hits;
}

Handle<Graphic> Pointer::Raycast(Vec2 screen) {
    const auto hits = RaycastAll(screen);
    return hits.empty() ? nullptr : hits.front();
}

bool Pointer::IsStrayPress() { return dispatcher.isStray; }
void Pointer::DropSecondClick() { dispatcher.DropSecond(); }

bool Pointer::IsOverUi(Vec2 screen) { return !RaycastAll(screen).empty(); }

Handle<Node> Pointer::PressTarget(Handle<Node> hit) { return NearestWith<PointerHandler>(std::move(hit)); }

bool Pointer::SendClick(Handle<Node> node, const PointerEvent& event) {
    // Goes to the given node alone, without climbing to its parents. False means that it has no
    // active handler.
    return Send(node, &PointerHandler::OnPointerClick, event);
}

// Takes effect at the next step, which then ends a press still held.
void Pointer::SetEnabled(bool enabled) { dispatcher.enabled = enabled; }
bool Pointer::IsEnabled() { return dispatcher.enabled; }

}  // namespace engine
