/*
 * Shows and turns pages in several styles. `PageControl` clamps a pressed page, stores it and
 * reports it, and its late update redraws from the public fields, so a caller may simply set them.
 * `ArrowPager` counts from 1 and redraws as soon as its page is set. `Pager` draws dots for the
 * index it is given, and `PageButton` reads its scroll view each frame to show or hide the arrows.
 */
#include "ui/widgets/paging.h"

#include "app/sound_helper.h"

using Orsol::Util::ArrowPager;
using namespace Orsol::UI;

ENGINE_COMPONENT(PageControl);
ENGINE_COMPONENT(Pager);
ENGINE_COMPONENT(PageButton);
ENGINE_COMPONENT(ArrowPager);

void PageControl::Bind(Fields& f) {
    f("currentPageNoText", currentPageNoText_);
    f("maxPageNoText", maxPageNoText_);
    f.Optional("separator", separator_);
    f("compact", compact_);
    f("silent", silent_);
    f.Optional("firstButton", firstButton_);
    f("prevButton", prevButton_);
    f("nextButton", nextButton_);
    f.Optional("lastButton", lastButton_);
    f.Handler("OnClickFirstButton", this, &PageControl::OnClickFirstButton);
    f.Handler("OnClickPrevButton", this, &PageControl::OnClickPrevButton);
    f.Handler("OnClickNextButton", this, &PageControl::OnClickNextButton);
    f.Handler("OnClickLastButton", this, &PageControl::OnClickLastButton);
}

void PageControl::SetOnPageChanged(const OnClickDelegate& report) {
    onClickFirst = onClickPrev = onClickNext = onClickLast = report;
}

void PageControl::SetItemCount(int itemCount, int itemsPerPage) {
    // Rounds up: 11 items at 5 a page give 15 / 5 = 3, and no items give 4 / 5 = 0. `itemsPerPage`
    // must not be 0.
    MaxPageNum = (itemCount + itemsPerPage - 1) / itemsPerPage;
    CurrentPageIndex = std::max(std::min(CurrentPageIndex, MaxPageNum - 1), 0);
}

void PageControl::Turn(int pageIndex, const OnClickDelegate& report) {
    // The field is set before the report, so a listener can still put it back, as `PagedList`
    // does. Next on the last of 3 pages clamps 3 to 2 and reports 2 again.
    CurrentPageIndex = std::max(std::min(pageIndex, MaxPageNum - 1), 0);
    report(CurrentPageIndex);
    if (!silent_) PlayOk();
}

void PageControl::OnLateUpdate() {
    UpdatePageText();
    UpdateButtonStat();
}

void PageControl::UpdatePageText() {
    const char* none = compact_ ? "0" : "";
    currentPageNoText_->text = MaxPageNum < 1 ? none : engine::ToString(CurrentPageIndex + 1);
    maxPageNoText_->text = MaxPageNum < 1 ? none : engine::ToString(MaxPageNum);
    // The text is empty only on a full bar without pages; a compact one keeps its separator
    // between the zeros.
    if (separator_) separator_->SetActive(!maxPageNoText_->text.empty());
}

void PageControl::UpdateButtonStat() {
    // Without pages both are false, even if the index was left above 0.
    const bool back = MaxPageNum > 0 && CurrentPageIndex > 0, on = CurrentPageIndex < MaxPageNum - 1;
    if (compact_) {
        prevButton_->SetActive(back);
        nextButton_->SetActive(on);
    } else {
        // The first and last buttons are optional in the layout, but a bar that is not compact
        // needs both.
        firstButton_->interactable = prevButton_->interactable = back;
        nextButton_->interactable = lastButton_->interactable = on;
    }
}

void Pager::Bind(Fields& f) {
    f.Optional("parentObject", parentObject_);
    f("pageOnMark", pageOnMark_);
    f("pageOffMark", pageOffMark_);
}

void Pager::CreatePages(int count) {
    if (!parentObject_) return;
    RemovePages();
    for (int i = 0; i < count; ++i) images_.push_back(CreatePageObject(i));
}

Handle<Image> Pager::CreatePageObject(int index) const {
    const auto dot = Node::Create(Format("Page{0}", index), parentObject_)->Add<Image>();
    dot->raycastTarget = false;
    dot->sprite = pageOffMark_;
    // The size comes from the sprite, so this follows its assignment. `UpdateIndex` swaps sprites
    // without sizing the dot again.
    dot->SetNativeSize();
    return dot;
}

void Pager::UpdateIndex(int index) {
    currentIndex_ = index >= 0 && index < std::ssize(images_) ? index : -1;
    for (int i = 0; i < std::ssize(images_); ++i) images_[i]->sprite = i == index ? pageOnMark_ : pageOffMark_;
}

void Pager::RemovePages() {
    // The list is emptied before the first dot is destroyed, so `images_` holds no dead dots
    // meanwhile.
    for (const auto& dot : std::exchange(images_, {})) dot->GetNode().DestroyNow();
    currentIndex_ = -1;
}

void PageButton::Bind(Fields& f) {
    f("pageScrollRect", pageScrollRect_);
    f("goPrevButton", goPrevButton_);
    f("goNextButton", goNextButton_);
}

void PageButton::OnUpdate() {
    goPrevButton_->SetActive(pageScrollRect_->hIndex > 0);
    goNextButton_->SetActive(pageScrollRect_->hIndex < pageScrollRect_->horizontalPages - 1);
}

void ArrowPager::Bind(Fields& f) {
    f("pageCurrent", pageCurrent_);
    f("pageMax", pageMax_);
    f("prevArrows", prevArrows_);
    f("nextArrows", nextArrows_);
    f.Handler("OnFirst", this, &ArrowPager::OnFirst);
    f.Handler("OnPrev", this, &ArrowPager::OnPrev);
    f.Handler("OnNext", this, &ArrowPager::OnNext);
    f.Handler("OnLast", this, &ArrowPager::OnLast);
}

void ArrowPager::Init(int maxPage) {
    SetActive(maxPage > 0);
    currentPage_ = 1;
    SetMaxPage(maxPage);
    ValueChanged(currentPage_);
}

void ArrowPager::SetMaxPage(int maxPage) {
    maxPage_ = std::max(maxPage, 0);
    SetCurrentPage(currentPage_);
    // Reports even when the page stays the same, unlike `Turn`.
    ValueChanged(currentPage_);
}

void ArrowPager::SetCurrentPage(int page) {
    // The upper bound comes last, so that a maximum of 0 gives page 0, where both arrows are
    // hidden.
    currentPage_ = std::min(std::max(page, 1), maxPage_);
    pageCurrent_->text = engine::ToString(currentPage_);
    pageMax_->text = engine::ToString(maxPage_);
    prevArrows_->SetActive(currentPage_ > 1);
    nextArrows_->SetActive(currentPage_ < maxPage_);
}

void ArrowPager::Turn(int page) {
    const int before = currentPage_;
    SetCurrentPage(page);
    if (currentPage_ != before) ValueChanged(currentPage_);
}

void ArrowPager::Press(int page) {
    // On the last page, next is clamped back and reports nothing, but the sound still plays.
    Turn(page);
    PlayOk();
}
