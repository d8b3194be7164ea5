/*
 * Draws one raid as a plate and, for a finished raid, as a popup with the plate at its head.
 * `RaidPlate::SetData` fills whatever the layout has bound and keeps the record, which a tap hands
 * to `Clicked`. `RaidDetail::Create` loads the popup, builds its buttons and then fills it from
 * the same record, cloning one `RewardUnit` tile for each reward.
 */
#include "screens/quest/raid_plate.h"

#include "app/asset_pack_resources.h"
#include "net/network_api.h"
#include "screens/quest/quest_widgets.h"
#include "ui/costume/icons.h"
#include "ui/costume/reward_icon.h"
#include "ui/popups/friend_invite_list_window.h"

namespace Orsol {
namespace {

// The two values of `cleared` that have an icon; with any other value both icons stay off.
constexpr int kWon = 1, kLost = 2;

void WriteIfBound(const Handle<Text>& label, std::string text) {
    if (label) label->text = std::move(text);
}

}  // namespace

ENGINE_COMPONENT(RaidPlate);
ENGINE_COMPONENT_AS(RewardUnit, "RaidRewardUnit");
ENGINE_COMPONENT(RaidDetail);

void RaidPlate::Bind(Fields& f) {
    f("bossIcon", bossIcon_);
    f("difficultyIcon", difficultyIcon_);
    f("difficultyIcons", difficultyIcons_);
    f("bossName", bossName_);
    f("hostName", hostName_);
    f.Optional("joinedIcon", joinedIcon_);
    f.Optional("hpGauge", hpGauge_);
    f.Optional("campaign", campaign_);
    f.Optional("number", number_);
    f.Optional("remainingTime", remainingTime_);
    f.Optional("requireBpList", requireBpList_);
    f.Optional("winIcon", winIcon_);
    f.Optional("loseIcon", loseIcon_);
    f.Optional("closeTime", closeTime_);
    f.Optional("questName", questName_);
    f.Handler("OnClicked", this, &RaidPlate::OnClicked);
}

// Marks are switched off as well as on, so a plate can be filled again with another raid and keep
// nothing of the last one.
void RaidPlate::SetData(Ref<RaidData> data) {
    data_ = data;
    AssetPackResources::GetRaidBossIcon(data->iconId, bossIcon_);
    ShowSpriteAt(difficultyIcon_, difficultyIcons_, int(data->difficulty));
    bossName_->text = data->bossName;
    hostName_->text = data->hostUserId == NetworkAPI::UserID ? "自分が発生させたレイドバトルです"
                                                             : Format("救援依頼主：{0}", data->hostUserName);
    // The ratio is a percentage: 45 fills 0.45 of the gauge. The cast keeps the division in
    // floating point.
    if (hpGauge_) hpGauge_->fillAmount = static_cast<float>(data->hpRatio) / 100;
    // Lights the first `requireBp` marks: a cost of 2 on a row of five lights marks 0 and 1. A
    // cost above the number of marks lights them all, and a layout without marks skips the loop.
    for (int i = 0; i < std::ssize(requireBpList_); ++i) requireBpList_[i]->SetActive(i < data->requireBp);
    ShowIfBound(joinedIcon_, data->isJoined);
    ShowIfBound(campaign_, data->isBpCampaign);
    ShowIfBound(winIcon_, data->cleared == kWon);
    ShowIfBound(loseIcon_, data->cleared == kLost);
    WriteIfBound(number_, engine::ToString(data->number));
    WriteIfBound(remainingTime_, data->remainingTime);
    WriteIfBound(closeTime_, Format(data->cleared == kWon ? "撃破日時：{0}" : "敗北日時：{0}", data->closeTime));
    WriteIfBound(questName_, data->questName);
}

void RewardUnit::Bind(Fields& f) {
    f("icon", icon_);
    f("quantity", quantity_);
}

void RewardUnit::Init(const RaidData::Detail::Reward& reward) {
    LoadRewardPicture(Const::RewardType(int(reward.type)), reward.iconId, icon_);
    quantity_->text = engine::ToString(reward.quantity);
}

void RaidDetail::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("plate", plate_);
    f("point", point_);
    f("damage", damage_);
    f("exp", exp_);
    f("gold", gold_);
    f("host", host_);
    f("mvp", mvp_);
    f("qmvp", qmvp_);
    f("rewards", rewards_);
    f("rewardUnit", rewardUnit_);
    f("emptyPlayer", emptyPlayer_);
    f("emptyReward", emptyReward_);
}

Handle<RaidDetail> RaidDetail::Create(Ref<RaidData> plateData) {
    const auto popup = LoadTemplate<RaidDetail>("Prefabs/RaidDetail");
    UI::ButtonList buttons;
    // The button is offered only when the record carries an entrant list. The lambda holds that
    // list itself and not the plate's record.
    if (const auto entrants = plateData->entrantList) {
        const Action list{popup, [entrants] { FriendInviteListWindow::CreateWindow(entrants)->Show(); }};
        buttons.push_back(UI::ButtonArgment::Of(UI::ButtonType::Other, list, "参加者一覧"));
    }
    buttons.push_back(UI::ButtonArgment::Close());
    // Qualified because the static `Create` of this class hides the one in the base.
    popup->BaseDialog::Create("", buttons);
    popup->Init(plateData);
    return popup;
}

void RaidDetail::Init(const Ref<RaidData>& plateData) {
    plate_->SetData(plateData);
    // A raid without detail is drawn from a default one, so the lines below need no null check and
    // the reward list is empty.
    const auto detail = plateData->detail ? *plateData->detail : RaidData::Detail();
    point_->text = engine::ToString(detail.point);
    damage_->text = engine::ToString(detail.damage);
    exp_->text = engine::ToString(detail.exp);
    gold_->text = engine::ToString(detail.gold);
    host_.Show(detail.host);
    mvp_.Show(detail.mvp);
    qmvp_.Show(detail.qmvp);
    // One player among host, MVP and QMVP is enough to hide the placeholder.
    emptyPlayer_->SetActive(!detail.host && !detail.mvp && !detail.qmvp);
    emptyReward_->SetActive(detail.rewards.empty());
    for (const auto& reward : detail.rewards) {
        // The template is left as it is. Each copy goes under `rewards_` and is switched on
        // explicitly, whatever the state of the template.
        const auto tile = rewardUnit_->Clone(rewards_);
        tile->SetActive(true);
        tile->Get<RewardUnit>()->Init(*reward);
    }
}

}  // namespace Orsol
