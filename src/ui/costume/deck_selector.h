#pragma once

#include "ui/widgets/tab_bar.h"

/// The paged row of numbered team tabs; the layout "Parts/DeckSelector" (640 x 48). Teams count from 1.
class DeckSelector : public Component {
public:
    /// Gets the id of the team whose tab was pressed.
    Callback<int> OnSelectButtonClicked;

    /// Selects that team and opens its page, without reporting it.
    void Initialize(int initialDeckId, int deckCount);
    /// The selection and the page stay.
    void UpdateSelector(int deckCount);
    void UpdateInBattleFlag(std::vector<int> deckIds);
    void UpdateButtons();

    int GetPageIndex(int deckId) const { return (deckId - 1) / ButtonCount(); }
    int GetButtonIndex(int deckId) const { return (deckId - 1) % ButtonCount(); }

    void OnDeckSelectButtonClick(int index);
    void OnPrevButtonClick() { TurnPage(-1); }
    void OnNextButtonClick() { TurnPage(+1); }

    void Bind(Fields& f) override;

protected:
    /// No tab shows until `Initialize`.
    void OnCreate() override { UpdateButtons(); }

private:
    int ButtonCount() const { return tabs_->Count(); }
    int DeckIdAt(int index) const { return pageIdx_ * ButtonCount() + index + 1; }
    void TurnPage(int step);

    Handle<TabBar> tabs_;
    std::vector<Handle<Text>> labels_;
    Handle<Button> prevButton_, nextButton_;
    engine::Color onColor_, offColor_;

    std::vector<int> inBattleDeckIds_;
    int selectedDeckId_ = 0, deckCount_ = 0, pageIdx_ = 0;
};
