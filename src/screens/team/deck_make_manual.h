#pragma once

#include "engine/ui/ui.h"
#include "screens/team/team_rules.h"
#include "ui/costume/costume_icon.h"

class CostumeInfoPanel2;
class CostumeListContents;

/// The scene DECKMAKEMANUAL2: replaces the costume of the slot that `DeckMakeArgments` names.
class DeckMakeManual2 : public Component {
public:
    void OnOkButtonClicked();
    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    void SetUpList(bool isSupporter);
    void OnTapCostume(BaseCostumeIcon::Chara, CostumeUtil::Costume costume);
    void OnRemoveButtonClicked();
    void OnLockChanged();
    /// Also tells the player why not.
    bool IsExchangeable() const;
    Routine SetDeck(DeckUtil::Slots deck);

    Handle<CostumeInfoPanel2> costumeInfoPanel_;
    Handle<CostumeListContents> costumeListContents_;
    Handle<Button> okButton_;
    Handle<Image> supportElement_;
    std::vector<Ref<Sprite>> supportElements_;

    std::optional<DeckUtil::SlotEdit> edit_;
    /// The possession id of the choice; 0 for removing.
    int destCostumeId_ = 0;
};
