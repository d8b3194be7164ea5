/*
 * Makes a scroll view settle on whole pages. Drags, the wheel and MoveToPage choose a page index,
 * GetSnapPosition turns it into a normalized target, and OnUpdate glides there unless a drag is in
 * progress. OnValueChanged is raised when a glide arrives, and OnEndScroll once the view has come
 * to rest.
 */
#include "ui/widgets/page_scroll_rect.h"

using engine::Time;
using Orsol::UI::PageScrollRect;

namespace {

/// The normalized distance between two pages.
float PageStep(int pages) { return pages < 2 ? 0 : 1 / static_cast<float>(pages - 1); }

// The lower limit is applied last, so zero pages give index 0 and not -1.
int ClampPage(int index, int pages) { return std::max(std::min(index, pages - 1), 0); }

int NearestPage(float position, int pages) {
    // With five pages the step is 0.25, so position 0.6 gives 2.4 and page 2. The check for fewer
    // than two pages avoids dividing by a step of zero.
    return pages < 2 ? 0 : ClampPage(engine::RoundToInt(position / PageStep(pages)), pages);
}

}  // namespace

ENGINE_COMPONENT(PageScrollRect);

void PageScrollRect::Bind(Fields& f) {
    ScrollRect::Bind(f);
    f("horizontalPages", horizontalPages);
    f("verticalPages", verticalPages);
    f("smooth", smooth);
}

void PageScrollRect::MoveToPage(int index) {
    hIndex = ClampPage(index, horizontalPages);
    forcePositionUpdate = true;
}

void PageScrollRect::JumpToPage(int index) {
    hIndex = index;
    // GetSnapPosition also brings hIndex into range, so it must run before the position is set.
    targetPosition_ = GetSnapPosition();
    SetHorizontalPosition(targetPosition_.x);
}

void PageScrollRect::UpdateIndex() {
    const Vec2 position = NormalizedPosition();
    if (horizontal) hIndex = NearestPage(position.x, horizontalPages);
    if (vertical) vIndex = NearestPage(position.y, verticalPages);
}

Vec2 PageScrollRect::GetSnapPosition() {
    hIndex = ClampPage(hIndex, horizontalPages);
    vIndex = ClampPage(vIndex, verticalPages);
    // An axis that does not scroll keeps its current position.
    Vec2 position = NormalizedPosition();
    if (horizontal && horizontalPages > 0) position.x = static_cast<float>(hIndex) * PageStep(horizontalPages);
    if (vertical && verticalPages > 0) position.y = static_cast<float>(vIndex) * PageStep(verticalPages);
    return position;
}

void PageScrollRect::OnEndDrag(const PointerEvent& event) {
    ScrollRect::OnEndDrag(event);
    UpdateIndex();
    targetPosition_ = GetSnapPosition();
}

void PageScrollRect::OnWheel(const PointerEvent& event) {
    // The wheel is ignored during a glide, so a fast spin does not skip through pages before the
    // view settles.
    if (IsDragging() || !IsOnTarget()) return;
    const int towardsStart = event.wheel > 0 ? 1 : -1;
    if (horizontal)
        hIndex = ClampPage(hIndex - towardsStart, horizontalPages);
    else
        vIndex = ClampPage(vIndex + towardsStart, verticalPages);
    forcePositionUpdate = true;
}

Vec2 PageScrollRect::Remaining() const { return (targetPosition_ - NormalizedPosition()) * Vec2(horizontal, vertical); }

bool PageScrollRect::IsOnTarget() const { return Remaining() == Vec2(0); }

void PageScrollRect::OnUpdate() {
    constexpr float kSnapDistance = 0.009f;
    if (!IsDragging() && !IsOnTarget()) {
        // Each frame removes a share of the distance: with smooth at 10 and a frame of 0.02
        // seconds, 0.25 shrinks to 0.2. This alone would only creep closer, so the last stretch is
        // snapped to the exact target, which IsOnTarget needs.
        const Vec2 left = Remaining() * (1 - engine::Clamp01(smooth * Time::Delta()));
        const bool snaps = glm::length(left) < kSnapDistance;
        const Vec2 position = snaps ? targetPosition_ : targetPosition_ - left;
        if (horizontal) SetHorizontalPosition(position.x);
        if (vertical) SetVerticalPosition(position.y);
        if (snaps) OnValueChanged(hIndex, vIndex);
    }
    // Handled after the glide, so a page requested from OnValueChanged is taken up in the same
    // frame.
    if (std::exchange(forcePositionUpdate, false)) targetPosition_ = GetSnapPosition();
}

void PageScrollRect::OnLateUpdate() {
    ScrollRect::OnLateUpdate();
    const bool atRest = velocity == Vec2(0) && IsOnTarget();
    // The exchange must come first, as it has to record movement on every frame; the event then
    // fires once, on the change from moving to rest.
    if (std::exchange(adjust_, !atRest) && atRest) OnEndScroll(hIndex, vIndex);
}
