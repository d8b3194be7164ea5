/*
 * Keeps the selection, page, team count and teams in battle as plain state and redraws the whole
 * row from it in UpdateButtons after each change. Turning a page leaves the selection alone, so
 * the selected team may be off the page shown.
 */
#include "ui/costume/deck_selector.h"

ENGINE_COMPONENT(DeckSelector);

void DeckSelector::Initialize(int initialDeckId, int deckCount) {
    selectedDeckId_ = initialDeckId;
    pageIdx_ = GetPageIndex(initialDeckId);
    UpdateSelector(deckCount);
}

void DeckSelector::UpdateSelector(int deckCount) {
    deckCount_ = deckCount;
    UpdateButtons();
}

void DeckSelector::UpdateInBattleFlag(std::vector<int> deckIds) {
    inBattleDeckIds_ = std::move(deckIds);
    UpdateButtons();
}

void DeckSelector::UpdateButtons() {
    // With no teams and one tab a page, GetPageIndex(0) is -1, which clamp could not take as its
    // upper bound.
    const int maxPageIdx = std::max(GetPageIndex(deckCount_), 0);
    pageIdx_ = std::clamp(pageIdx_, 0, maxPageIdx);
    // With 5 tabs and 12 teams, page index 2 starts at team 11, so 12 - 11 + 1 = 2 tabs are asked
    // for.
    tabs_->ShowFirst(deckCount_ - DeckIdAt(0) + 1);
    // Falls outside the tab range when the selected team is on another page.
    tabs_->Select(selectedDeckId_ - DeckIdAt(0));
    for (int i = 0; i < ButtonCount(); ++i) {
        const bool isOn = i == tabs_->Selected();
        tabs_->Tab(i)->interactable = !isOn;
        tabs_->SetBadge(i, std::ranges::count(inBattleDeckIds_, DeckIdAt(i)) > 0);
        labels_.at(i)->text = std::to_string(DeckIdAt(i));
        labels_.at(i)->color = isOn ? onColor_ : offColor_;
    }
    prevButton_->SetActive(pageIdx_ > 0);
    nextButton_->SetActive(pageIdx_ < maxPageIdx);
}

void DeckSelector::OnDeckSelectButtonClick(int index) {
    selectedDeckId_ = DeckIdAt(index);
    UpdateButtons();
    OnSelectButtonClicked(selectedDeckId_);
}

void DeckSelector::TurnPage(int step) {
    // A step past either end is pulled back by the clamp in UpdateButtons.
    pageIdx_ += step;
    UpdateButtons();
}

void DeckSelector::Bind(Fields& f) {
    f("tabs", tabs_);
    f("labels", labels_);
    f("prevButton", prevButton_);
    f("nextButton", nextButton_);
    f("onColor", onColor_);
    f("offColor", offColor_);
    f.Handler("OnDeckSelectButtonClick", this, &DeckSelector::OnDeckSelectButtonClick);
    f.Handler("OnPrevButtonClick", this, &DeckSelector::OnPrevButtonClick);
    f.Handler("OnNextButtonClick", this, &DeckSelector::OnNextButtonClick);
}
