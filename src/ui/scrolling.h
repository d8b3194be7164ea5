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

namespace Orsol::UI {

/// A scroll view that comes to rest on whole pages.
class PageScrollRect : public ScrollRect {
public:
    int hIndex = 0, vIndex = 0;
    int horizontalPages = 3, verticalPages = 3;
    float smooth = 10;
    /// Set it to move to the page in `hIndex` and `vIndex`.
    bool forcePositionUpdate = false;
    /// When the view snaps onto its page, and when all motion has stopped there.
    Callback<int, int> OnValueChanged, OnEndScroll;

    /// Call it after changing the page counts.
    void Init() { adjust_ = false; }
    /// Eases to a horizontal page, or the nearest one that exists.
    void MoveToPage(int index);
    /// Shows a horizontal page at once, without a report.
    void JumpToPage(int index);
    Vec2 GetSnapPosition();
    void UpdateIndex();

    void Bind(Fields& f) override;
    void OnEndDrag(const PointerEvent& event) override;
    void OnWheel(const PointerEvent& event) override;

protected:
    void OnUpdate() override;
    void OnLateUpdate() override;

private:
    /// From the view to its target, in normalized units, on the axes that have pages to turn.
    Vec2 Remaining() const;
    bool IsOnTarget() const;

    Vec2 targetPosition_{0};
    bool adjust_ = false;
};

}  // namespace Orsol::UI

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

/// A gauge whose main bar eases to `Value` while its white bar shows `WhiteValue` at once. Both are fractions.
class WhiteScrollBar : public Component {
public:
    float Value = 0, WhiteValue = 0;
    Handle<Image> bgImage, whiteBar, barImage;

    /// Makes the image's width grow from its parent's left edge.
    static void FitRectTransform(Image& image);

    void Bind(Fields& f) override;

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    float barDrawValue_ = 0, barDrawCount_ = 0;
};
