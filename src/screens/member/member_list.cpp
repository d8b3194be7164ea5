/*
 * Shows the members as panels in groups and decides what a tap on one does. A group fills its
 * panels once, when it is first activated, while campaigns may arrive before or after that and are
 * passed on by UpdateData. A tap collects a waiting present and goes on to the communication
 * scene, or else opens the details of an owned member.
 */
#include "screens/member/member_list.h"

#include "app/asset_pack_resources.h"
#include "app/now_loading.h"
#include "app/scene_control_helper.h"
#include "app/sound_helper.h"
#include "data/game_data.h"
#include "data/item_util.h"
#include "data/screen_arguments.h"
#include "data/user_data_util.h"
#include "net/member_endpoints.h"
#include "net/request_chain.h"
#include "screens/member/member_details.h"

ENGINE_COMPONENT(MemberListPanel);
ENGINE_COMPONENT(MemberListGroup);

void MemberListPanel::Bind(Fields& f) {
    f("charaImage", charaImage_);
    f("nameGroupTransform", nameGroupTransform_);
    f("charaNameImage", charaNameImage_);
    f("levelText", levelText_);
    f("goRoomMatePlate", goRoomMatePlate_);
    f("presentIconImage", presentIconImage_);
    f("birthdayIconImage", birthdayIconImage_);
    f.Handler("OnTap", this, &MemberListPanel::OnTap);
}

void MemberListPanel::InitItem(const OrsolResponse::UserChara& member, int index) {
    constexpr float kOddNameY = -403.3f, kEvenNameY = -451.3f;
    charaId_ = member.charaId;
    isObtain_ = member.possessionFlag == 1;
    AssetPackResources::GetMemberPanel(charaId_, isObtain_, charaImage_);
    nameGroupTransform_->SetActive(isObtain_);
    // Names alternate in height: index 0 sits at -451.3, index 1 at -403.3.
    nameGroupTransform_->SetAnchoredPosition({0, index % 2 ? kOddNameY : kEvenNameY});
    if (isObtain_) AssetPackResources::GetMemberName(charaId_, charaNameImage_);
    levelText_->text = engine::ToString(member.level);
    goRoomMatePlate_->SetActive(member.favoriteFlag == 1);
    // Starts without campaigns; the group passes in the real ids once its panels are filled.
    UpdateItem(0, 0);
}

void MemberListPanel::UpdateItem(int presentCampaignId, int birthdayCampaignId) {
    presentCampaignId_ = presentCampaignId;
    birthdayCampaignId_ = birthdayCampaignId;
    presentIconImage_->SetActive(presentCampaignId > 0);
    birthdayIconImage_->SetActive(birthdayCampaignId > 0);
}

void MemberListPanel::OnTap() {
    // A birthday present goes first: with birthday campaign 7 and normal campaign 3, the tap asks
    // for 7.
    const int campaignId = birthdayCampaignId_ > 0 ? birthdayCampaignId_ : presentCampaignId_;
    // A member not yet owned has no details to open, but a present from her can still be
    // collected.
    if (campaignId <= 0 && !isObtain_) return;
    StartRoutine(campaignId > 0 ? GetMemberPresent(charaId_, campaignId) : GetMemberDetails(charaId_));
    PlayOk();
}

Routine MemberListPanel::GetMemberDetails(int charaId) {
    const auto details = co_await FetchMemberDetails(charaId);
    if (!details) co_return;
    SceneControlHelper::PushScene(Kp::SceneID::MEMBERDETAILS);
    GameData::charaDetailsCharaId = charaId;
    GameData::memberDetails = details;
}

Routine MemberListPanel::GetMemberPresent(int charaId, int campaignId) {
    const NowLoading::Guard loading;
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::GetMemberPresent(charaId, campaignId, done); });
    if (!reply) {
        // When a scene change is already under way, this list is about to go and needs no notice
        // of the refusal.
        if (!SceneControlHelper::IsLoading()) onPresentRefused();
        co_return;
    }
    const auto result = reply->getMemberPresentResut;
    UserDataUtil::TakeCurrencies(reply->userData);
    if (const auto gift = result->gift) {
        ItemUtil::GainItems(gift->items);
        const bool hasItems = !gift->items.empty(), hasCostumes = !gift->costumes.empty();
        // A null entry stands for a list that needs no refresh. New costumes call for the members
        // as well.
        co_await RefreshInTurn(hasItems ? RefreshItems : nullptr, hasCostumes ? RefreshCostumes : nullptr,
                               hasCostumes ? RefreshCharas : nullptr);
    }
    // The present is given whatever became of the lists, unless their error box has led to the title.
    if (SceneControlHelper::IsLoading()) co_return;
    // The arguments are in place before the scene that reads them is pushed.
    CommunicationArgments::Init(result->script);
    CommunicationArgments::getMemberPresentResult = result;
    SceneControlHelper::PushScene(Kp::SceneID::COMMUNICATION);
}

void MemberListGroup::PanelActive(bool active, const RefList<OrsolResponse::UserChara>& members) {
    // Later activations change nothing, even with another member list. The first one needs at
    // least one member, because the ordinal is read from the front.
    if (isInit_ || !active) return;
    isInit_ = true;
    ordinal_ = members.front()->ordinal;
    for (int i = 0; i < std::ssize(memberPanels_); ++i) {
        // Panels beyond the members are hidden: with 6 panels and 4 members, the last two.
        memberPanels_[i]->SetActive(i < members.size());
        if (i < members.size()) memberPanels_[i]->InitItem(*members[i], i);
    }
    UpdateData(campaiginList_);
}

void MemberListGroup::UpdateData(MemberCampaigns campaigns) {
    using Type = Const::MemberPresentCampaignType;
    // Kept even before the panels are filled, so that PanelActive can apply it then.
    campaiginList_ = campaigns;
    if (!isInit_) return;
    for (const auto& panel : memberPanels_) {
        const auto waiting = [&](Type type) {
            const auto campaign = campaigns.Find([&](const auto& other) {
                return other->type == int(type) && other->charaId.contains(panel->CharaId());
            });
            // Id 0 means that no campaign waits, and UpdateItem hides the icon for it.
            return campaign ? campaign->id : 0;
        };
        panel->UpdateItem(waiting(Type::Normal), waiting(Type::Birthday));
    }
}
