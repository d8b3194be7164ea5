#pragma once

#include "data/records/gift.h"
#include "ui/popups/base_dialog.h"
#include "ui/widgets/paged_list.h"
#include "ui/widgets/tab_bar.h"

/// The gifts that wait, those received, and the operator's messages. The server decides what can be received.
class GiftBox : public Component {
public:
    ENGINE_MEMBER_ENUM(TabType, Gift, GiftHistory, Message)
    ENGINE_MEMBER_ENUM(GiftType, None, Gold, FriendPoint, Gem, Item, Costume, ModelCostume)

    /// What one press of a batch button receives: the first twenty gifts that are not of that type.
    static std::vector<int> GetReceiveGiftIds(const RefList<OrsolResponse::Gift>& gifts, GiftType exclusionType);
    /// The popups that tell of a receipt, unshown and in their order.
    static std::vector<Handle<Orsol::UI::BaseDialog>> Result(const OrsolResponse::GetGiftResult& result);

    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    Routine GetGiftBoxTop();
    void SetTabActive(TabType tab);
    void SetListData(bool keepsPage);
    void SetReceiveButtonInteractable();

    void OnClickTab(int index);
    void OnClickMultipleReceiveButton() { ReceiveAllBut(GiftType::None); }
    void OnClickExclusionGemReceiveButton() { ReceiveAllBut(GiftType::Gem); }
    void OnClickExclusionCostumeReceiveButton() { ReceiveAllBut(GiftType::Costume); }
    void ReceiveAllBut(GiftType exclusionType);
    void GetGiftConnections(std::vector<int> giftIds) { StartRoutine(GetGiftRoutine(std::move(giftIds))); }
    Routine GetGiftRoutine(std::vector<int> giftIds);
    Routine ReadMessage(Ref<OrsolResponse::Message> message);

    Handle<TabBar> tabs_;
    Handle<PagedList> giftList_, messageList_;
    Handle<Text> subTitleText_, noticeText_, noContentsText_;
    Handle<Node> goReceiveButtonParent_;
    Handle<Button> multipleReceiveButton_, exclusionGemReceiveButton_, exclusionCostumeReceiveButton_;

    Ref<OrsolResponse::GiftBox> box_ = MakeRef<OrsolResponse::GiftBox>();
    TabType currentTabType_ = TabType::Gift;
};
