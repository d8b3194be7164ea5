#pragma once

#include "data/deck_util.h"
#include "engine/engine.h"
#include "engine/ui/ui.h"

class DeckMainCostumeGroup;
class DeckSelector;

/// Sends a team's whole slot list, and stores it in the session once the server has agreed.
Task<bool> SaveDeckSlots(int deckId, DeckUtil::Slots deck);

/// Base of the screens that show one team's groups and lead to the edit of a slot.
class TeamScreen : public Component {
public:
    /// `slotIndex` counts through the whole team.
    void OnCostumeClicked(int slotIndex);
    void Bind(Fields& f) override;

protected:
    /// An override calls it first.
    void OnStart() override;
    /// True when the shown team cannot be changed now; the player has then been told.
    virtual bool ShowCannotTeamEdit() { return false; }

    void ShowGroups();
    /// Saves the shown team, and redraws it.
    Routine SaveDeck(DeckUtil::Slots deck);
    /// The record in the session.
    Ref<OrsolResponse::UserDeck> ShownDeck() const { return DeckUtil::GetUserDeck(shownDeckId); }

    int shownDeckId = DeckUtil::kSupporterDeckId;

private:
    std::vector<Handle<DeckMainCostumeGroup>> mainCosGroups_;
};

/// The scene DECKMAKE2, where the player builds teams.
class DeckMake2 : public TeamScreen {
public:
    void SetDeck(int deckId);

    void OnDeckNameChangeButtonClicked();
    void OnDeckNameChanged(std::string text);
    void OnAutoDeckmakeButtonClicked();
    void OnTeamResetButtonClicked();
    void OnHelpgerSettingButtonClicked();
    void OnAddTeamButtonClicked();

    void Bind(Fields& f) override;

protected:
    void OnStart() override;
    bool ShowCannotTeamEdit() override;

private:
    Routine GetDeckList();
    Routine GetUsedDecks();
    Routine SaveDeckName(std::string name);
    Routine BuyDeck();

    void ShowCannotSetCostumeDialog();
    void ShowConfirmBattleRetireDialog();
    void BattleRetire();

    /// Hidden until the teams have arrived.
    Handle<Node> goTeamArea_;
    Handle<DeckSelector> deckSelector_;
    Handle<Text> deckNameText_;
    /// The battle named in the last refusal.
    std::string battleId_, battleName_;
};

/// The scene HELPERSETTING: the supporter team, with one group for each element.
class HelperSetting : public TeamScreen {
public:
    void OnAutoButtonClicked();
    void Bind(Fields& f) override;

protected:
    void OnStart() override;
};
