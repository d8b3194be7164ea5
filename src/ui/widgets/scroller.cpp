/*
 * Turns drags into offsets and hands clicks to the first taker below, trying interface graphics
 * before scene colliders. A click that comes during a drag is dropped.
 */
#include "ui/widgets/scroller.h"

#include "ui/widgets/triggers.h"

ENGINE_COMPONENT(Scroller);

void Scroller::OnBeginDrag(const PointerEvent& event) {
    isDragging_ = true;
    begin_ = event.position;
    BeginDrag();
}

void Scroller::OnEndDrag(const PointerEvent&) {
    isDragging_ = false;
    EndDrag();
}

void Scroller::OnPointerClick(const PointerEvent& event) {
    if (isDragging_) return;
    std::vector<Handle<Node>> hits;
    for (const auto& graphic : engine::Pointer::RaycastAll(event.position)) hits.emplace_back(graphic->GetNode());
    std::ranges::copy(ColliderPointer::RaycastAll(event.position), std::back_inserter(hits));
    for (const auto& hit : hits) {
        const auto target = engine::Pointer::PressTarget(hit);
        // Its own node is among the hits and must be skipped, or the click would come straight
        // back.
        if (target.Get() != &GetNode() && engine::Pointer::SendClick(target, event)) return;
    }
}
