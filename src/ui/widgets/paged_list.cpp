/*
 * Lays a list out on plates, one page at a time. Each way of showing or clearing it goes through
 * `Open`, which settles the count, the page and the bar, and then through `FillPlates`. A press on
 * the bar comes back to `OnClickPageButton`, which asks `fetchPage` or turns the page here.
 */
#include "ui/widgets/paged_list.h"

#include "ui/widgets/auto_layout_group.h"

ENGINE_COMPONENT(PagedList);

void PagedList::Bind(Fields& f) {
    f.Optional("plates", plates_);
    f.Optional("plateRoot", plateRoot_);
    f.Optional("emptyNotice", emptyNotice_);
    f.Optional("pageBar", pageBar_);
    f("hidesIdleBar", hidesIdleBar_);
    f("showsAll", showsAll_);
}

void PagedList::OnCreate() {
    // The screen's own creation hook may have come first and shown a list.
    if (!filledInFrame_) FillPlates(0, 0);
}

void PagedList::MakePlates(const engine::Template& plate, int count) {
    constexpr float kPageBarWidth = 64;
    plateRoot_->DestroyChildren();
    plates_.clear();
    for (int i = 0; i < count; ++i) plates_.push_back(plate.Instantiate(*plateRoot_));
    if (const auto column = plateRoot_->Get<AutoLayoutGroup>()) {
        const Vec2 size = plates_.at(0)->GetRect().Size();
        column->TidyingVertical(count, size.x, size.y, kPageBarWidth);
    }
    FillPlates(0, 0);
}

void PagedList::Show(int count, int entry) {
    count_ = count;
    // Entry 7 on 5 plates opens page 1. With `showsAll_` the plates may still be too few here, but
    // `Open` then clamps the page to 0.
    ShowPage(entry / std::max(PageSize(), 1));
}

void PagedList::ShowPage(int page) {
    Open(page, count_);
    FillPlates(page_ * PageSize(), count_);
    onPageShown(page_);
}

void PagedList::ShowFetched(int page, int rows, int total) {
    Open(page, total);
    FillPlates(0, rows);
    onPageShown(page_);
}

void PagedList::Clear() {
    Open(0, 0);
    FillPlates(0, 0);
    if (emptyNotice_) emptyNotice_->SetActive(false);
}

void PagedList::OnClickPageButton(int page) {
    // The bar has already moved to the pressed page. It is put back first, so that an ignored
    // press or a pending fetch leaves it on the page shown.
    if (pageBar_) pageBar_->CurrentPageIndex = page_;
    if (filledInFrame_ == engine::Time::FrameCount()) return;
    fetchPage ? fetchPage(page) : ShowPage(page);
}

void PagedList::AddPlates(int count) {
    while (PageSize() < count) {
        const Node& last = *plates_.back();
        const auto copy = last.Clone(last.Parent());
        copy->SetSiblingIndex(last.SiblingIndex() + 1);
        plates_.push_back(copy);
    }
}

void PagedList::Open(int page, int count) {
    if (showsAll_) AddPlates(count);
    const int size = std::max(PageSize(), 1);
    count_ = std::max(count, 0);
    // Rounds up: 11 entries on 5 plates make 2 + 1 pages, 10 make 2.
    const int pages = count_ / size + (count_ % size != 0);
    // Without pages the upper bound is -1, so the lower bound comes last and gives 0.
    page_ = std::max(std::min(page, pages - 1), 0);
    filledInFrame_ = engine::Time::FrameCount();
    if (emptyNotice_) emptyNotice_->SetActive(count_ == 0);
    if (!pageBar_) return;
    // Here rather than at creation, so that the lists of several tabs can share one bar.
    pageBar_->SetOnPageChanged({this, &PagedList::OnClickPageButton});
    pageBar_->MaxPageNum = pages;
    pageBar_->CurrentPageIndex = page_;
    if (hidesIdleBar_) pageBar_->SetActive(count_ > 0);
}

void PagedList::FillPlates(int first, int end) {
    // Page 2 of 12 entries on 5 plates fills 10 and 11 and hides the other three.
    for (int index = first; const auto& plate : plates_) {
        plate->SetActive(index < end);
        if (index < end) fill_(plate, index++);
    }
}
