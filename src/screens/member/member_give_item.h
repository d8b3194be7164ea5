#pragma once

#include "data/records/member.h"
#include "screens/member/affection_plates.h"
#include "screens/member/gift_plates.h"

/// The scene MEMBERGIVEITEM: gifts raise a member's affection.
class MemberGiveItem : public Component {
public:
    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    /// Keeps the selection while that gift lasts.
    void ShowGifts();
    void SetItem(int itemId);
    Routine GiveItem(std::string itemName, int itemCount);
    /// Absent when the gift was not given.
    Task<Ref<OrsolResponse::MemberGiftResult>> GiveItemConnections(int itemId, int itemCount);
    Routine ShowWindow(Ref<OrsolResponse::MemberGiftResult> result, Ref<OrsolResponse::UserChara> before);
    Routine GiveItemReaction(int reaction);

    Handle<MemberGiveItemList> giveItemList_;
    Handle<MemberGiveItemInputNumPlate> inputNumPlate_;
    Handle<ReachedLevelPlate> reachedLevelPlate_;
    /// What the reaction hides.
    std::vector<Handle<Node>> panels_;
};
