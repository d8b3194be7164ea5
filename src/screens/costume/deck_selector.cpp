/*
 * Lets the player pick one deck by number from a row of buttons shown page by page. The selected
 * deck and the page are kept apart, and each change to them, to the deck count or to the in-battle
 * list ends in UpdateButtons, which redraws the whole row. Only a tap on a deck button is reported
 * through OnSelectButtonClicked.
 */
#include "screens/costume/deck_selector.h"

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
    // With no decks the page index may fall below 0, and std::clamp needs an upper bound that is
    // not below its lower one.
    const int maxPageIdx = std::max(GetPageIndex(deckCount_), 0);
    pageIdx_ = std::clamp(pageIdx_, 0, maxPageIdx);
    for (int i = 0; i < ButtonCount(); ++i) {
        const int deckId = DeckIdAt(i);
        selectButtons_[i]->SetActive(deckId <= deckCount_);
        labels_.at(i)->text = std::to_string(deckId);
        inBattleMarks_.at(i)->SetActive(std::ranges::count(inBattleDeckIds_, deckId) > 0);
        SetButtonOn(i, deckId == selectedDeckId_);
    }
    prevButton_->SetActive(pageIdx_ > 0);
    nextButton_->SetActive(pageIdx_ < maxPageIdx);
}

void DeckSelector::SetButtonOn(int index, bool isOn) {
    selectButtons_[index]->GetComponent<ButtonSpriteSwap>()->SetSwapped(isOn);
    // The chosen deck's button cannot be pressed, so the same deck is not reported twice in a row.
    selectButtons_[index]->interactable = !isOn;
    labels_[index]->color = isOn ? onColor_ : offColor_;
}

void DeckSelector::OnDeckSelectButtonClick(int index) {
    selectedDeckId_ = DeckIdAt(index);
    UpdateButtons();
    OnSelectButtonClicked(selectedDeckId_);
}

void DeckSelector::TurnPage(int step) {
    // UpdateButtons brings a step past either end back into range. The selected deck stays
    // selected even when its page is left.
    pageIdx_ += step;
    UpdateButtons();
}

void DeckSelector::Bind(Fields& f) {
    f("selectButtons", selectButtons_);
    f("labels", labels_);
    f("inBattleMarks", inBattleMarks_);
    f("prevButton", prevButton_);
    f("nextButton", nextButton_);
    f("onColor", onColor_);
    f("offColor", offColor_);
    f.Handler("OnDeckSelectButtonClick", this, &DeckSelector::OnDeckSelectButtonClick);
    f.Handler("OnPrevButtonClick", this, &DeckSelector::OnPrevButtonClick);
    f.Handler("OnNextButtonClick", this, &DeckSelector::OnNextButtonClick);
}
