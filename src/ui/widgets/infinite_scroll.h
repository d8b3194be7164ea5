#pragma once

#include "engine/engine.h"
#include "engine/ui/ui.h"

/// Implemented by the components beside an `InfiniteScroll` that fill its items.
class IInfiniteScrollSetup {
public:
    /// When a copy is first placed.
    virtual void OnUpdateItem(int itemCount, Handle<Node> item) = 0;
    /// Once all copies exist: the place to listen to `onUpdateItem` and to size the content.
    virtual void OnPostSetupItems() = 0;

protected:
    ~IInfiniteScrollSetup() = default;
};

/// On a scroll view's content: a few copies of one item, recycled as it scrolls. Item numbers have no bounds, so
/// listeners hide a copy whose number lies outside their data.
class InfiniteScroll : public Component {
public:
    ENGINE_MEMBER_ENUM(Direction, Vertical, Horizontal)

    Handle<engine::RectTransform> itemPrototype;
    int instantateItemCount = 5;
    Direction direction = Direction::Vertical;
    /// Raised when a copy takes a new number.
    engine::Event<int, Handle<Node>> onUpdateItem;

    /// Builds the copies; later calls do nothing.
    void Initialize();
    /// An item's length along the axis.
    float itemScale() const;
    /// The content's position along the axis; it falls towards later items.
    float anchoredPosition() const;
    /// The number of the first copy in `itemList`.
    int currentItemNo() const { return currentItemNo_; }
    const std::deque<Handle<Node>>& itemList() const { return itemList_; }

    /// Towards and away from zero.
    static float ToRoundDown(float value, int digits);
    static float ToRoundUp(float value, int digits);

    void Bind(Fields& f) override;

protected:
    void OnUpdate() override;

private:
    void Place(Node& item, int itemNo) const;

    int currentItemNo_ = 0;
    std::deque<Handle<Node>> itemList_;
};
