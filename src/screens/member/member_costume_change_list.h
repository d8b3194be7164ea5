#pragma once

#include "screens/member/member_view_item_list.h"
#include "ui/costume/costume_icon.h"
#include "ui/widgets/button_effects.h"

/// The viewer's outfits, and the switch for her accessories.
class MemberCostumeChangeList : public Component {
public:
    /// Opens at the worn outfit, which is selected.
    void SetData(RefList<OrsolResponse::MemberModelCostume> costumes, int wearingCostumeId);

    void Bind(Fields& f) override;

protected:
    void OnCreate() override;

private:
    Ref<OrsolResponse::MemberModelCostume> Find(int costumeId) const;
    void ShowSelection();
    void OnTapIcon(Handle<ModelCostumeIcon> icon);
    void OnClickChangeCostume();
    Routine SetModelCostume(Ref<OrsolResponse::MemberModelCostume> costume);
    /// Redresses her model, which keeps looking where it did.
    Routine SetCostume(int costumeId, int reactionId);
    Routine OnClickButtonAccessory();
    Routine SetAccessory(int flag);
    void SetButtonAccessory();

    Handle<PagedList> pages_;
    Handle<Text> costumeNameText_;
    Handle<Node> goSelectedMark_;
    Handle<ButtonSpriteSwap> goButtonAccessory_;
    Handle<MemberViewItemList> memberViewItemList_;
    Handle<MemberViewSpecialEvent> memberViewSpecialEvent_;

    RefList<OrsolResponse::MemberModelCostume> costumeList_;
    /// Absent while the list lacks the worn outfit and nothing has been tapped.
    Ref<OrsolResponse::MemberModelCostume> selectCostume_;
    int wearingCostumeId_ = 0;
    Ref<dvn::DvnMain> loadScript_;
};
