/*
 * Shows an endless list with a fixed set of copies. Initialize clones the prototype, lets the
 * setup components beside it fill each clone, and then tells them that all exist. From then on,
 * each update compares the content's position with the number of the first copy, moves copies from
 * one end to the other, and raises onUpdateItem so that listeners refill them.
 */
#include "ui/widgets/infinite_scroll.h"

namespace {

float RoundMagnitude(float value, int digits, double (*round)(double)) {
    const double factor = std::pow(10.0, digits);
    // The sign is set aside while rounding, so floor goes towards zero and ceil away from it:
    // -1.25 at one digit becomes -1.2 or -1.3.
    return static_cast<float>(std::copysign(round(std::abs(value) * factor) / factor, value));
}

}  // namespace

ENGINE_COMPONENT(InfiniteScroll);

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
        // The setups are called directly because they may not listen to onUpdateItem until
        // OnPostSetupItems.
        for (auto* setup : setups) setup->OnUpdateItem(i, item);
    }
    for (auto* setup : setups) setup->OnPostSetupItems();
}

void InfiniteScroll::OnUpdate() {
    // With a length of zero, recycling would not change the distance and the first loop could run
    // forever.
    if (itemList_.empty() || itemScale() <= 0) return;
    const auto pastFirstCopy = [&] { return -anchoredPosition() - itemScale() * static_cast<float>(currentItemNo_); };
    const auto recycle = [&](Handle<Node> item, int itemNo) {
        Place(*item, itemNo);
        onUpdateItem(itemNo, item);
    };
    // With five copies of length 100 and the content at -250, the distance is 250, so copy 0
    // becomes item 5 and the distance drops to 150. Scrolling back to -50 makes it -50, and that
    // copy becomes item 0 again. The slack between the two limits stops a copy from flipping back
    // and forth.
    while (pastFirstCopy() > 2 * itemScale()) {
        std::ranges::rotate(itemList_, itemList_.begin() + 1);
        recycle(itemList_.back(), static_cast<int>(itemList_.size()) + currentItemNo_++);
    }
    while (pastFirstCopy() < 0) {
        std::ranges::rotate(itemList_, itemList_.end() - 1);
        recycle(itemList_.front(), --currentItemNo_);
    }
}
