/*
 * Turns scrolling and changing values into positions and sizes: a few recycled copies stand in for
 * an endless list, a scroll view settles on whole pages, a drag surface hands clicks to what lies
 * under it, and a gauge eases to its value. In the paged view, drags, wheel steps and page calls
 * choose an index, the index gives a target position, and updates ease towards it. The endless
 * list does nothing until Initialize has made its copies.
 */
#include "ui/scrolling.h"

#include "ui/triggers.h"

using engine::Time;
using Orsol::UI::PageScrollRect;

namespace {

/// The normalized distance between two pages.
float PageStep(int pages) { return pages < 2 ? 0 : 1 / static_cast<float>(pages - 1); }

// The lower bound is applied last, so a count of zero gives page 0 and not -1.
int ClampPage(int index, int pages) { return std::max(std::min(index, pages - 1), 0); }

int NearestPage(float position, int pages) {
    // Five pages lie 0.25 apart, so 0.4 / 0.25 = 1.6 rounds to page 2. Overscrolling to 1.2 gives
    // 5, which is clamped to 4. Fewer than two pages would divide by zero.
    return pages < 2 ? 0 : ClampPage(engine::RoundToInt(position / PageStep(pages)), pages);
}

float RoundMagnitude(float value, int digits, double (*round)(double)) {
    // Rounds the absolute value and restores the sign, so -1.27 with one digit becomes -1.2 with
    // floor and -1.3 with ceil.
    const double factor = std::pow(10.0, digits);
    return static_cast<float>(std::copysign(round(std::abs(value) * factor) / factor, value));
}

}  // namespace

ENGINE_COMPONENT(InfiniteScroll);
ENGINE_COMPONENT(PageScrollRect);
ENGINE_COMPONENT(Scroller);
ENGINE_COMPONENT(WhiteScrollBar);

void InfiniteScroll::Bind(Fields& f) {
    f("itemPrototype", itemPrototype);
    f("instantateItemCount", instantateItemCount);
    f("direction", direction);
    f.Handler("Initialize", this, &InfiniteScroll::Initialize);
}

float InfiniteScroll::ToRoundDown(float value, int digits) { return RoundMagnitude(value, digits, std::floor); }
float InfiniteScroll::ToRoundUp(float value, int digits) { return RoundMagnitude(value, digits, std::ceil); }

float InfiniteScroll::itemScale() const {
    return direction == Direction::Horizontal ? itemPrototype->Size().x : itemPrototype->Size().y;
}

float InfiniteScroll::anchoredPosition() const {
    const Vec2 position = GetRect().AnchoredPosition();
    // The vertical sign is turned so that both directions fall towards later items and OnUpdate
    // needs only one formula.
    return direction == Direction::Horizontal ? position.x : -position.y;
}

void InfiniteScroll::Place(Node& item, int itemNo) const {
    const float offset = itemScale() * static_cast<float>(itemNo);
    item.GetRect().SetAnchoredPosition(direction == Direction::Horizontal ? Vec2(offset, 0) : Vec2(0, -offset));
}

void InfiniteScroll::Initialize() {
    if (!itemList_.empty()) return;
    std::vector<IInfiniteScrollSetup*> setups;
    for (int i = 0; i < GetNode().ComponentCount(); ++i)
        if (auto* setup = dynamic_cast<IInfiniteScrollSetup*>(&GetNode().ComponentAt(i))) setups.push_back(setup);

    const auto view = GetNode().GetInParents<ScrollRect>();
    view->horizontal = direction == Direction::Horizontal;
    view->vertical = direction == Direction::Vertical;
    view->content = GetRect();
    itemPrototype->SetActive(false);
    for (int i = 0; i < instantateItemCount; ++i) {
        const auto item = itemList_.emplace_back(itemPrototype->GetNode().Clone(GetNode()));
        item->SetName(engine::ToString(i));
        Place(*item, i);
        item->SetActive(true);
        // Called directly because the setups start listening to onUpdateItem only in
        // OnPostSetupItems.
        for (auto* setup : setups) setup->OnUpdateItem(i, item);
    }
    for (auto* setup : setups) setup->OnPostSetupItems();
}

void InfiniteScroll::OnUpdate() {
    // An item length of zero would keep the first loop below from ever ending.
    if (itemList_.empty() || itemScale() <= 0) return;
    const auto pastFirstCopy = [&] { return -anchoredPosition() - itemScale() * static_cast<float>(currentItemNo_); };
    const auto recycle = [&](Handle<Node> item, int itemNo) {
        Place(*item, itemNo);
        onUpdateItem(itemNo, item);
    };
    // With five copies of length 100 and the content at -250, 250 > 200 moves the first copy to
    // the end as number 5 and currentItemNo_ becomes 1; the remaining 150 ends the loop. Looping
    // lets one long jump recycle several copies.
    while (pastFirstCopy() > 2 * itemScale()) {
        std::ranges::rotate(itemList_, itemList_.begin() + 1);
        recycle(itemList_.back(), static_cast<int>(itemList_.size()) + currentItemNo_++);
    }
    // Scrolling back to -50 with currentItemNo_ at 1 gives -50, so the last copy goes to the front
    // as number 0.
    while (pastFirstCopy() < 0) {
        std::ranges::rotate(itemList_, itemList_.end() - 1);
        recycle(itemList_.front(), --currentItemNo_);
    }
}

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
    // GetSnapPosition also clamps hIndex. Setting target and position together leaves nothing to
    // ease, hence no OnValueChanged.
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
    // Starts from the current position, so an axis that does not scroll keeps its value.
    Vec2 position = NormalizedPosition();
    if (horizontal && horizontalPages > 0) position.x = static_cast<float>(hIndex) * PageStep(horizontalPages);
    if (vertical && verticalPages > 0) position.y = static_cast<float>(vIndex) * PageStep(verticalPages);
    return position;
}

void PageScrollRect::OnEndDrag(const PointerEvent& event) {
    ScrollRect::OnEndDrag(event);
    // Must come before GetSnapPosition, which would otherwise return to the page shown before the
    // drag.
    UpdateIndex();
    targetPosition_ = GetSnapPosition();
}

void PageScrollRect::OnWheel(const PointerEvent& event) {
    // Wheel input is ignored until the view has reached its target, so a fast spin does not skip
    // pages.
    if (IsDragging() || !IsOnTarget()) return;
    const int towardsStart = event.wheel > 0 ? 1 : -1;
    if (horizontal)
        hIndex = ClampPage(hIndex - towardsStart, horizontalPages);
    else
        vIndex = ClampPage(vIndex + towardsStart, verticalPages);
    forcePositionUpdate = true;
}

Vec2 PageScrollRect::Remaining() const { return (targetPosition_ - NormalizedPosition()) * Vec2(horizontal, vertical); }

// An exact comparison, which is why the last easing step writes the target itself.
bool PageScrollRect::IsOnTarget() const { return Remaining() == Vec2(0); }

void PageScrollRect::OnUpdate() {
    constexpr float kSnapDistance = 0.009f;
    if (!IsDragging() && !IsOnTarget()) {
        // With smooth 10 and a frame of 0.02 s, 0.8 of the distance is left. A frame of 0.1 s or
        // more leaves none, so the clamp prevents overshooting.
        const Vec2 left = Remaining() * (1 - engine::Clamp01(smooth * Time::Delta()));
        const bool snaps = glm::length(left) < kSnapDistance;
        const Vec2 position = snaps ? targetPosition_ : targetPosition_ - left;
        if (horizontal) SetHorizontalPosition(position.x);
        if (vertical) SetVerticalPosition(position.y);
        if (snaps) OnValueChanged(hIndex, vIndex);
    }
    // Read after the easing, so a requested page starts to move on the next update.
    if (std::exchange(forcePositionUpdate, false)) targetPosition_ = GetSnapPosition();
}

void PageScrollRect::OnLateUpdate() {
    ScrollRect::OnLateUpdate();
    const bool atRest = velocity == Vec2(0) && IsOnTarget();
    // adjust_ remembers motion from the previous frame, so the end is reported once, on the first
    // frame at rest.
    if (std::exchange(adjust_, !atRest) && atRest) OnEndScroll(hIndex, vIndex);
}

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
        // Skipping its own node keeps the click from coming back here. The first target that
        // accepts it ends the search.
        if (target.Get() != &GetNode() && engine::Pointer::SendClick(target, event)) return;
    }
}

void WhiteScrollBar::Bind(Fields& f) {
    f.Optional("bgImage", bgImage);
    f("whiteBar", whiteBar);
    f("barImage", barImage);
}

void WhiteScrollBar::FitRectTransform(Image& image) {
    auto& rect = image.GetRect();
    // Both horizontal anchors and the pivot go to the left edge, while the vertical values are
    // kept.
    rect.SetAnchors({0, rect.AnchorMin().y}, {0, rect.AnchorMax().y});
    rect.SetPivot({0, rect.Pivot().y});
}

void WhiteScrollBar::OnCreate() {
    FitRectTransform(*barImage);
    FitRectTransform(*whiteBar);
}

void WhiteScrollBar::OnUpdate() {
    constexpr float kRestartGap = 0.05f, kRunsPerSecond = 2;
    const float width = GetRect().Size().x;
    // While the gap exceeds 0.05 this restarts every frame from the drawn width, so a 0.02 s frame
    // covers 4% of the rest. Within 0.05 the start stays fixed and the count carries the bar to
    // Value in half a second.
    if (std::abs(Value - barDrawValue_) > kRestartGap && width > 0) {
        barDrawCount_ = 0;
        barDrawValue_ = barImage->GetRect().Size().x / width;
    }
    barDrawCount_ += kRunsPerSecond * Time::Delta();
    barImage->GetRect().SetWidth(width * engine::Lerp(barDrawValue_, Value, barDrawCount_));
    whiteBar->GetRect().SetWidth(width * WhiteValue);
}
