/*
 * Shows a long list through a fixed set of plates, one page at a time. Build makes the plates
 * once, and turning a page refills them through Fill. While isCreated_ is false, page taps are
 * refused.
 */
#include "screens/quest/paged_plate_list.h"

void PagedPlateList::Bind(Fields& f) {
    f("goNoContentsText", goNoContentsText_);
    f("pageControlScript", pageControlScript_);
    f("autoLayout", autoLayout_);
}

void PagedPlateList::Build(const engine::Template& plate, int countPerPage, int dataCount, int pageIndex) {
    constexpr float kPageControlWidth = 64;
    autoLayout_->GetNode().DestroyChildren();
    panels_.clear();
    // At least one plate is needed, since the layout takes its size from the first.
    for (int i = 0; i < countPerPage; ++i) panels_.push_back(plate.Instantiate(autoLayout_->GetNode()));
    const Vec2 size = panels_.front()->GetRect().Size();
    autoLayout_->TidyingVertical(countPerPage, size.x, size.y, kPageControlWidth);

    dataCount_ = dataCount;
    goNoContentsText_->SetActive(dataCount == 0);
    pageControlScript_->SetActive(dataCount > 0);
    pageControlScript_->CurrentPageIndex = pageIndex;
    pageControlScript_->SetItemCount(dataCount, countPerPage);
    pageControlScript_->SetOnPageChanged({this, &PagedPlateList::OnClickPageButton});
    StartRoutine(SetPanelData(pageIndex));
}

void PagedPlateList::OnClickPageButton(int pageIndex) {
    if (isCreated_) StartRoutine(SetPanelData(pageIndex));
    // Puts the control back on the page shown, also when the tap was refused.
    pageControlScript_->CurrentPageIndex = shownPage_;
}

Routine PagedPlateList::SetPanelData(int pageIndex) {
    isCreated_ = false;
    shownPage_ = pageIndex;
    // With 5 plates, page 2 starts at 10; of 12 entries two are filled and three plates hidden.
    int index = pageIndex * static_cast<int>(panels_.size());
    for (const auto& plate : panels_) {
        plate->SetActive(index < dataCount_);
        if (index < dataCount_) Fill(*plate, index++);
    }
    // Holds off further page changes until the next frame.
    co_await engine::NextFrame();
    isCreated_ = true;
}
