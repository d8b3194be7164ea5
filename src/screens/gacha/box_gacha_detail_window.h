#pragma once

#include "data/records/lottery.h"
#include "ui/costume/costume_icon.h"
#include "ui/costume/icons.h"
#include "ui/popups/base_dialog.h"
#include "ui/widgets/paged_list.h"

/// One prize of a box. A layout leaves out the texts that its kind of prize does not need.
class BoxGachaRewardPlate : public Component {
public:
    ENGINE_MEMBER_ENUM(BoxRewardType, Normal, Special, Achievement)

    void SetData(const OrsolResponse::BoxLotReward& reward, BoxRewardType rewardType);
    void Bind(Fields& f) override;

private:
    Handle<ItemIcon> itemIcon_;
    Handle<CostumeIconA> costumeIcon_;
    Handle<Text> itemName_, quantity_, remainCount_, requirement_;
    Handle<Node> goAchivedBadge_;
};

/// What is left in the player's box, and the way on to the next one.
class BoxGachaDetailWindow : public Orsol::UI::BaseDialog {
public:
    /// The player has moved on to the next box. The window stays open.
    Action onBoxChanged;

    /// Returns it unshown.
    static Handle<BoxGachaDetailWindow> CreateWindow();
    void SetData(Ref<OrsolResponse::BoxLotContents> contents, int gachaId);
    void Bind(Fields& f) override;

private:
    Routine OnClickResetButton();

    Handle<Text> currentBoxText_, requireTicketName_, requireTicketText_;
    Handle<PagedList> specialRewards_, achievementRewards_, normalRewards_;
    Handle<Button> resetButton_;
    Ref<OrsolResponse::BoxLotContents> contents_;
    int gachaId_ = 0;
};
