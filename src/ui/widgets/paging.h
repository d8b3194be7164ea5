#pragma once

#include "ui/widgets/page_scroll_rect.h"

/// The page bar of list screens (the widget `PageBar`). Pages count from 0; setting the fields reports nothing.
class PageControl : public Component {
public:
    using OnClickDelegate = Callback<int>;

    int CurrentPageIndex = 0;
    int MaxPageNum = 0;
    OnClickDelegate onClickFirst, onClickPrev, onClickNext, onClickLast;

    /// Gives all four buttons the same report.
    void SetOnPageChanged(const OnClickDelegate& report);
    /// Sets the number of pages for so many items, and keeps the current page among them.
    void SetItemCount(int itemCount, int itemsPerPage);

    void OnClickFirstButton() { Turn(0, onClickFirst); }
    void OnClickPrevButton() { Turn(CurrentPageIndex - 1, onClickPrev); }
    void OnClickNextButton() { Turn(CurrentPageIndex + 1, onClickNext); }
    void OnClickLastButton() { Turn(MaxPageNum - 1, onClickLast); }
    void UpdatePageText();
    void UpdateButtonStat();

    void Bind(Fields& f) override;

protected:
    void OnLateUpdate() override;

private:
    void Turn(int pageIndex, const OnClickDelegate& report);

    Handle<Text> currentPageNoText_, maxPageNoText_;
    Handle<Node> separator_;
    Handle<Button> firstButton_, prevButton_, nextButton_, lastButton_;
    /// For the widget `CompactPageBar`: an arrow that leads nowhere is hidden, and no pages read as 0 of 0.
    bool compact_ = false;
    bool silent_ = false;
};

namespace Orsol::UI {

/// A row of page dots (the widget `PageDots`).
class Pager : public Component {
public:
    /// Replaces the earlier dots; none is lit.
    void CreatePages(int count);
    /// An index that names no dot lights none.
    void UpdateIndex(int index);
    void RemovePages();
    /// -1 while none is lit.
    int CurrentIndex() const { return currentIndex_; }

    void Bind(Fields& f) override;

private:
    Handle<Image> CreatePageObject(int index) const;

    Handle<Node> parentObject_;
    Ref<Sprite> pageOnMark_, pageOffMark_;
    int currentIndex_ = -1;
    std::vector<Handle<Image>> images_;
};

/// Shows the arrows that lead somewhere from a snapping scroll view's page.
class PageButton : public Component {
public:
    void Bind(Fields& f) override;

protected:
    void OnUpdate() override;

private:
    Handle<PageScrollRect> pageScrollRect_;
    Handle<Node> goPrevButton_, goNextButton_;
};

}  // namespace Orsol::UI

namespace Orsol::Util {

/// A page counter between arrows (the widget `ArrowPageBar`). Pages count from 1; 0 when there are none.
class ArrowPager : public Component {
public:
    Callback<int> ValueChanged;

    int CurrentPage() const { return currentPage_; }
    int MaxPage() const { return maxPage_; }
    /// Starts on page 1, which is reported twice; hides the pager when there are no pages.
    void Init(int maxPage);
    void SetMaxPage(int maxPage);
    /// Reports nothing.
    void SetCurrentPage(int page);

    void OnFirst() { Turn(1); }
    void OnPrev() { Press(currentPage_ - 1); }
    void OnNext() { Press(currentPage_ + 1); }
    void OnLast() { Press(maxPage_); }

    void Bind(Fields& f) override;

private:
    void Turn(int page);
    void Press(int page);

    Handle<Text> pageCurrent_, pageMax_;
    Handle<Node> prevArrows_, nextArrows_;
    int currentPage_ = 0, maxPage_ = 0;
};

}  // namespace Orsol::Util
