/*
 * Turns presses into taps, long presses, clicks on 3D objects and drags. `ColliderPointer` polls
 * the pointer, tests the colliders under it and calls the handlers on its own node, such as
 * `ObservableTapTrigger` and `MouseDownEvent`, which can equally be driven by a graphic. The last
 * two components only switch whether a graphic takes touches.
 */
#include "ui/widgets/triggers.h"

#include "kp/screen_utility.h"

using engine::Camera;
using engine::Input;
using engine::PointerHandler;
using engine::Time;

ENGINE_COMPONENT(ObservableTapTrigger);
ENGINE_COMPONENT(ColliderPointer);
ENGINE_COMPONENT(MouseDownEvent);
ENGINE_COMPONENT(MouseDrag);
ENGINE_COMPONENT(CheckRaycast);
ENGINE_COMPONENT(RaycastBlock);

void ObservableTapTrigger::Bind(Fields& f) {
    f("IntervalSecond", IntervalSecond);
    f("onTap", onTap_);
}

ObservableTapTrigger::Stream& ObservableTapTrigger::OnLongPointerDownAsObservable() {
    wantsLongPress_ = true;
    return onLongPointerDown_;
}

void ObservableTapTrigger::OnPointerDown(const PointerEvent& event) {
    cancelTap_ = false;
    // A press at 10.0 s with the default interval comes due at 10.4 s, unless a release or
    // disabling clears the time first.
    raiseTime_ = Time::UnscaledNow() + IntervalSecond;
    press_ = event;
}

void ObservableTapTrigger::OnUpdate() {
    if (!raiseTime_ || Time::UnscaledNow() < *raiseTime_) return;
    raiseTime_.reset();
    // Returns before the tap is canceled, so without a long press listener even a long hold ends
    // as a tap.
    if (!wantsLongPress_) return;
    cancelTap_ = true;
    onLongPointerDown_(press_);
}

void ObservableTapTrigger::OnPointerClick(const PointerEvent& event) {
    raiseTime_.reset();
    if (!cancelTap_) onTap_(event);
}

std::vector<Handle<Node>> ColliderPointer::RaycastAll(Vec2 screen) {
    std::vector<Handle<Node>> nodes;
    auto cameras = Camera::All();
    std::ranges::reverse(cameras);
    for (const auto& camera : cameras) {
        // Cameras that draw into a target are not on the screen, and one with a smaller view
        // counts only inside it.
        if (camera->target || !camera->ScreenRect().Contains(screen)) continue;
        const int layers = camera->cullingMask & engine::Physics::kDefaultLayers;
        for (const auto& hit : Kp::Utility::ScreenUtility::RaycastAll(*camera, screen, camera->farClip, layers))
            nodes.emplace_back(hit.collider->GetNode());
    }
    return nodes;
}

bool ColliderPointer::IsUnder(Vec2 screen) const {
    if (engine::Pointer::IsOverUi(screen)) return false;
    const auto hits = RaycastAll(screen);
    // Only the foremost collider counts, so another one in front keeps the press.
    return !hits.empty() && hits.front()->IsInside(GetNode());
}

void ColliderPointer::Send(void (PointerHandler::*handler)(const PointerEvent&), Vec2 position) const {
    const PointerEvent event{.position = position, .pressPosition = press_.value_or(position), .hit = GetNode()};
    // `PointerHandler` is no `Component`, so the cast picks out the listeners. Disabled ones get
    // nothing.
    for (const auto& component : GetNode().GetAll<Component>())
        if (auto* listener = dynamic_cast<PointerHandler*>(component.Get()); listener && component->IsEnabled())
            (listener->*handler)(event);
}

void ColliderPointer::OnUpdate() {
    const Vec2 position = Input::PointerPosition();
    const bool mayPress = engine::Pointer::IsEnabled() && !engine::Pointer::IsStrayPress();
    if (Input::WasPointerPressed() && mayPress && IsUnder(position)) {
        press_ = position;
        Send(&PointerHandler::OnPointerDown, position);
    } else if (press_ && !Input::IsPointerHeld()) {
        // The release is reported even when the pointer has left the object; the click needs it to
        // be still there. `press_` is cleared last because `Send` reads it for the press position.
        Send(&PointerHandler::OnPointerUp, position);
        if (!Input::WasPointerCanceled() && IsUnder(position)) Send(&PointerHandler::OnPointerClick, position);
        press_.reset();
    }
}

void MouseDownEvent::Bind(Fields& f) { f.Optional("collider", collider_); }

void MouseDownEvent::OnCreate() {
    if (!collider_) collider_ = GetComponent<engine::BoxCollider>();
}

void MouseDownEvent::OnStart() {
    // Without a collider nothing is added, and presses must come through the node's graphic.
    if (collider_) GetNode().GetOrAdd<ColliderPointer>();
}

void MouseDownEvent::OnPointerDown(const PointerEvent&) {
    if (takesPresses_) onMouseDown();
}

void MouseDownEvent::SetNativeSize() {
    if (collider_ && GetNode().HasRect()) collider_->size = Vec3(GetRect().Size(), 1);
}

void MouseDownEvent::SetActive(bool active) {
    // The flag is needed besides the collider, since a graphic would go on delivering presses.
    takesPresses_ = active;
    if (collider_) collider_->SetEnabled(active);
}

void MouseDrag::OnUpdate() {
    // Runs first, so that `IsPressed` already holds for this frame.
    ColliderPointer::OnUpdate();
    const auto camera = Camera::Main();
    if (!IsPressed() || !camera) return;
    const Vec3 here = GetNode().Position();
    // The pointer has no depth of its own, so it borrows the object's distance from the camera.
    const Vec3 there = camera->ScreenToWorldPoint(Vec3(Input::PointerPosition(), camera->WorldToScreenPoint(here).z));
    GetNode().SetPosition({there.x, there.y, here.z});
}

void CheckRaycast::OnUpdate() {
    if (graphic_) graphic_->raycastTarget = graphic_->color.a > 0;
}

void RaycastBlock::OnCreate() {
    // The base finds the graphic first; without one there is nothing to switch.
    CheckRaycast::OnCreate();
    if (!GetComponent<Graphic>()) RemoveComponent();
}
