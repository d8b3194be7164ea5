#pragma once

#include "ui/costume/costume_group.h"
#include "ui/costume/costume_list.h"
#include "ui/costume/costume_panels.h"
#include "ui/costume/deck_selector.h"
#include "ui/popups/base_dialog.h"

/// Picks a costume out of one of the player's teams.
class CostumeSelectFromDeckWindow2 : public Orsol::UI::BaseDialog {
public:
    static Handle<CostumeSelectFromDeckWindow2> CreateWindow();

    /// Gets the possession id.
    Callback<int> onCostumeSelected;

    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    void SetDeck(int deckId);
    void OnCostumeClicked(int index);

    Handle<DeckSelector> deckSelector_;
    Handle<Text> deckNameText_;
    std::vector<Handle<DeckMainCostumeGroup>> mainCosGroups_;
    Ref<OrsolResponse::UserDeck> selectDeckData_;
};

/// The scene COSTUMEPOWERUP: the choice of the costume to grow.
class CostumePowerup : public Component {
public:
    /// The costume that was under the cursor when the scene was last left.
    static int defaultPossessionId;

    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    void PointAt(const CostumeUtil::Costume& costume);
    void OpenAt(int possessionId);
    void ShowCostumeMaxLevelAlertDialog(int possessionId);
    static void ShowFullyGrownDialog(const CostumeUtil::Costume& costume);

    void OnPowerupButtonClicked();
    Routine OnLimitbreakButtonClicked();
    void OnSellButtonClicked();
    void OnSelectButtonClicked();

    Handle<CostumeInfoPanel2> costumeInfoPanel_;
    Handle<CostumeListContents> costumeListContents_;
    Handle<Button> limitbreakButton_, powerupButton_;
};
