#pragma once

#include "engine/engine.h"
#include "engine/ui/ui.h"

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
