/*
 * Lists the periods of a vote and casts votes in them for one member. A tap on an open plate
 * raises `onClickPlate`, which opens the count window, and OK there starts `SendVote`. After a
 * successful reply the item stock is lowered, all plates show their new counts and a result popup
 * follows. The member is set by `SetContents`, which must run before a plate can be tapped.
 */
#include "screens/social/vote_select.h"

#include "app/asset_pack_resources.h"
#include "app/now_loading.h"
#include "data/chara_util.h"
#include "data/game_data.h"
#include "data/item_util.h"
#include "kp/sound_manager.h"
#include "net/request_chain.h"
#include "net/social_endpoints.h"
#include "screens/social/vote_dialogs.h"
#include "screens/social/vote_rules.h"
#include "ui/flows/popup_flows.h"

using VoteRules::PeriodState;

ENGINE_COMPONENT(VotePlate);
ENGINE_COMPONENT(VoteSelectContents);

void VotePlate::Bind(Fields& f) {
    f("arrowRoot", arrowRoot_);
    f("itemIcon", itemIcon_);
    f("bannerButton", bannerButton_);
    f("banner", banner_);
    f("dateBg", dateBg_);
    f("endDate", endDate_);
    f("dateBgs", dateBgs_);
    f.Handler("OnClickPlate", this, &VotePlate::OnClickPlate);
}

void VotePlate::SetData(Ref<OrsolResponse::VoteGroup> group) {
    voteGroup_ = group;
    AssetPackResources::GetBanner(group->bannerName, banner_);
    UpdateItemNum();

    const PeriodState state = VoteRules::StateOf(*group);
    endDate_->text = state == PeriodState::Open     ? Format("開催期間：{0}まで", group->publicityEndDate)
                     : state == PeriodState::Coming ? Format("開催準備中：{0}から", group->beginDate)
                                                    : "投票は終了しています";
    dateBg_->sprite = dateBgs_.at(int(state));
    arrowRoot_->SetActive(state != PeriodState::Closed);
    bannerButton_->interactable = state == PeriodState::Open;
}

void VotePlate::UpdateItemNum() {
    // `SendVote` updates all plates, including those that never received a period because there
    // were too few.
    if (voteGroup_) ShowOwnedItem(*itemIcon_, voteGroup_->itemId);
}

void VotePlate::OnClickPlate() {
    // The time is checked again on the tap, because the period may have ended since `SetData` set
    // up the button.
    if (VoteRules::HasPassed(voteGroup_->beginDate) && VoteRules::IsAhead(voteGroup_->publicityEndDate))
        onClickPlate(voteGroup_);
}

void VoteSelectContents::Bind(Fields& f) {
    f("plates", plates_);
    f("poster", poster_);
}

void VoteSelectContents::SetContents(const OrsolResponse::VoteTop& voteTop, int selectCharaId) {
    selectCharaId_ = selectCharaId;
    AssetPackResources::GetPoster(GameData::voteArgment.GetGroupId() + 1, selectCharaId, poster_);
    // The plates follow the sorted order, so when there are more periods than plates, the closed
    // ones are the first to be left out.
    const auto periods = VoteRules::SortedPeriods(voteTop.groupList);
    for (int i = 0; i < std::ssize(plates_); ++i) {
        plates_[i]->SetActive(i < periods.size());
        if (i >= periods.size()) continue;
        plates_[i]->onClickPlate = {this, &VoteSelectContents::OnClickVotePlate};
        plates_[i]->SetData(periods[i]);
    }
}

void VoteSelectContents::OnClickVotePlate(Ref<OrsolResponse::VoteGroup> group) {
    const auto window = VoteItemWindow::CreateWindow();
    window->SetData(group->title, selectCharaId_, group->itemId);
    // The lambda keeps the window's handle, so that the number is read when the player has
    // confirmed it and not when the window opens.
    ShowThen(window, {this, [this, group, window] { StartRoutine(SendVote(group, window->Count())); }});
}

Routine VoteSelectContents::SendVote(Ref<OrsolResponse::VoteGroup> group, int count) {
    // Kept apart from the field, which another `SetContents` could change during the waits below.
    // The request, the voice and the message must all name the same member.
    const int charaId = selectCharaId_;
    // Lives until the routine ends, so it covers the item refresh as well as the vote itself.
    NowLoading::Guard loading;
    const Reply reply =
        co_await Request([&](auto done) { NetworkAPI::SendVote(group->groupId, group->id, charaId, count, done); });
    // A failed request leaves the item stock untouched and shows no result.
    if (!reply) co_return;
    Kp::SoundManager::Instance()->PlayVoice(charaId, Format("member_7_{0}", engine::Random::Range(4, 6)), true);

    // The votes are cast, whether or not the player gives the refresh up.
    ItemUtil::DecreaseItem(group->itemId, count);
    co_await RefreshItems();
    // Several periods may use the same item, so every plate is updated and not just the one that
    // was tapped.
    for (const auto& plate : plates_) plate->UpdateItemNum();
    VoteResultDialog::CreateWindow(
        Format("【{0}】投票結果", group->title),
        Format("【{0}】に\n{1}票を投票しました", CharaUtil::GetUserChara(charaId)->shortName, count), charaId)
        ->Show();
}
