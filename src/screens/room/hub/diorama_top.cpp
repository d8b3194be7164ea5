/*
 * Runs the room hub, which has two views that exclude each other: the hub contents and the create
 * tab. One request made at the start supplies both, and its reply is kept in dioramaTopResponse_
 * for the list, the dialogs and the random visit. ShowContents switches between the views and
 * records the current one in DioramaTopArgments, which the back button reads to tell a step back
 * within the screen from leaving it.
 */
#include "screens/room/hub/diorama_top.h"

#include "app/asset_pack_resources.h"
#include "data/game_data.h"
#include "kp/device.h"
#include "kp/settings.h"
#include "kp/uri.h"
#include "screens/room/hub/diorama_create_top.h"
#include "screens/room/room_top.h"
#include "screens/room/visit_dialogs.h"
#include "ui/flows/popup_flows.h"
#include "ui/navigation/header_ui.h"
#include "ui/navigation/scene_links.h"
#include "ui/popups/confirm_dialog.h"
#include "ui/popups/tutorial_dialog.h"
#include "ui/widgets/animations.h"

using Kp::SceneID;
using orsol::SoundHelper;
using Orsol::UI::ConfirmDialog;

ENGINE_COMPONENT(DioramaTop);

namespace {

// The bound is inclusive, so a player exactly at the unlocking rank may create.
bool MayCreate() { return GameData::userData->rank >= Const::UnlockDioramaCreate; }

}  // namespace

void DioramaTop::Bind(Fields& f) {
    f("likeCount", likeCount_);
    f("followerCount", followerCount_);
    f("rankingTitle", rankingTitle_);
    f("list", list_);
    f("goDioramaTopContents", goDioramaTopContents_);
    f("goCreateLock", goCreateLock_);
    f("createTopContentsSpript", createTopContentsSpript_);
    f("createSpriteSwap", createSpriteSwap_);
    f("voteIcon", voteIcon_);
    f.Handler("OnClickChallengeButton", this, &DioramaTop::OnClickChallengeButton);
    f.Handler("OnClickRandomUserVisitButton", this, &DioramaTop::OnClickRandomUserVisitButton);
    f.Handler("OnClickDioramaPostButton", this, &DioramaTop::OnClickDioramaPostButton);
    f.Handler("OnClickTwitterSearchButton", this, &DioramaTop::OnClickTwitterSearchButton);
    f.Handler("OnClickRankingButton", this, &DioramaTop::OnClickRankingButton);
    f.Handler("OnClickMakingButton", this, &DioramaTop::OnClickMakingButton);
    f.Handler("OnClickShopButton", this, &DioramaTop::OnClickShopButton);
    f.Handler("OnClickFollowingButton", this, &DioramaTop::OnClickFollowingButton);
    f.Handler("OnClickRankingSwitchButton", this, &DioramaTop::OnClickRankingSwitchButton);
}

void DioramaTop::OnCreate() {
    // Both views stay hidden until the reply is there, since they are filled from it.
    goDioramaTopContents_->SetActive(false);
    createTopContentsSpript_->HideContents();
}

void DioramaTop::OnStart() {
    HeaderUI::GetComponent()->onClickBackButton = {this, &DioramaTop::OnClickBackButton};
    if (DioramaTopArgments::contentsType == ContentsType::DioramaTop)
        HelpPanel::ShowHelpPanel(HelpPanel::HelpID::DioramaTop);
    // This sets only the look of the button. A press still reaches OnClickMakingButton, which
    // tests the rank again and explains the lock.
    createSpriteSwap_->SetSwapped(!MayCreate());
    goCreateLock_->SetActive(!MayCreate());
    StartRoutine(GetDioramaTop());
}

Routine DioramaTop::GetDioramaTop() {
    const Reply reply = co_await FetchRoomTop();
    // On failure both views stay hidden and dioramaTopResponse_ stays null, a state that
    // OnClickBackButton allows for.
    if (!reply) co_return;

    // The reply and the ranking are stored before ShowContents, which reads both members.
    const auto top = dioramaTopResponse_ = reply->dioramaTop;
    dailyRanking_ = reply->dioramaRanking ? reply->dioramaRanking->daily : nullptr;
    ShowContents(DioramaTopArgments::contentsType);
    likeCount_->Set(top->totalIine);
    followerCount_->Set(top->followerCount);
    const auto& vote = GameData::voteArgment;
    if (vote.GetVoteId(VoteArgument::VoteType::Diorama) != 0)
        AssetPackResources::GetVoteIcon(Format("balloon_{0}", vote.GetGroupId()), voteIcon_);
    // Waited for last, so that the hub is already visible and filled meanwhile.
    co_await RefreshDioramaItems();
}

void DioramaTop::ShowContents(ContentsType type) {
    DioramaTopArgments::contentsType = type;
    goDioramaTopContents_->SetActive(type == ContentsType::DioramaTop);
    if (type == ContentsType::CreateTop) {
        createTopContentsSpript_->ShowContents();
        createTopContentsSpript_->Init(dioramaTopResponse_);
    } else {
        createTopContentsSpript_->HideContents();
        // Coming back from the create tab also passes here, so the list is rebuilt in the order
        // last chosen.
        SetListData(listViewType_);
        ShowDialogs();
    }
}

void DioramaTop::SetListData(ListViewType type) {
    listViewType_ = type;
    rankingTitle_->text = type == ListViewType::Popularity ? "イイネランキング" : "最新投稿作品";
    // The two orders come from different parts of the reply: the daily ranking for popularity, the
    // hub's own latest list otherwise.
    const PostedRooms rooms = type == ListViewType::Popularity ? dailyRanking_ : dioramaTopResponse_->latestList;
    FillWithRooms(*list_, rooms, true, VisitOffer());
    list_->Show(rooms.size());
}

void DioramaTop::ShowDialogs() {
    std::vector<Handle<Orsol::UI::BaseDialog>> dialogs;
    // The exchange takes the report out of the kept reply, so that returning from the create tab
    // does not show it again. The gain is worked out in 64 bits: with prev 100 and curr 120 the
    // text says 20 new likes and 120 in total.
    if (const auto likes = std::exchange(dioramaTopResponse_->iineDialog, nullptr))
        dialogs.push_back(ConfirmDialog::CreateOkDialog(
            "イイネ獲得", Format("イイネを<color=lime>{0}回</color>されました\n（Totalイイネ：{1}）",
                                 std::int64_t{likes->curr} - likes->prev, likes->curr)));
    if (const auto slots = std::exchange(dioramaTopResponse_->roomDialog, nullptr))
        dialogs.push_back(DioramaRoomStorageAdditonDialog::CreateWindow(slots->prev, slots->curr));
    StartRoutine(CharaUtil::ShowWindow(std::move(dialogs)));
}

void DioramaTop::OnClickChallengeButton() {
    PushWithOk(SceneID::CHALLENGE);
    ChallengeArgments::RequestChallengeType = ChallengeArgments::ChallengeType::Diorama;
}

void DioramaTop::OnClickRandomUserVisitButton() {
    const int first = dioramaTopResponse_->minDioramaRoomId;
    // A maximum below the minimum is raised to it, and the cap leaves room for the + 1 below. With
    // ids 5 to 9, Range gets 5 and 10, one past the last id.
    const int last = std::min(std::max(dioramaTopResponse_->maxDioramaRoomId, first), INT32_MAX - 1);
    StartRoutine(RoomSearch(engine::ToString(engine::Random::Range(first, last + 1))));
    PlayOk();
}

void DioramaTop::OnClickTwitterSearchButton() {
    PlayOk();
    Kp::Utility::SocialUtility::OpenURL(Kp::Settings::Current().socialWebUrl +
                                        RFC3986Uri::EscapeUriString("/hashtag/ヴェルナリウム") + "?src=hash");
}

void DioramaTop::OnClickMakingButton() {
    // Leaves before the help and the change of view, so a locked press only explains the
    // condition.
    if (!MayCreate())
        return ShowLocked("作成未解放", "作品を作成するには、以下の条件を満たすと解放されます",
                          Format("・RANK{0}以上", Const::UnlockDioramaCreate));
    HelpPanel::ShowHelpPanel(HelpPanel::HelpID::DioramaCreate);
    ShowContents(ContentsType::CreateTop);
    PlayOk();
}

void DioramaTop::OnClickDioramaPostButton() { PushWithOk(SceneID::DIORAMAPOST); }
void DioramaTop::OnClickRankingButton() { PushWithOk(SceneID::DIORAMARANKING); }
void DioramaTop::OnClickShopButton() { PushWithOk(SceneID::DIORAMASHOP); }
void DioramaTop::OnClickFollowingButton() { PushWithOk(SceneID::DIORAMAFOLLOW); }

void DioramaTop::OnClickRankingSwitchButton() {
    // Flips between the two orders and relies on their being numbered 0 and 1: from Newest, 1 - 1
    // gives Popularity. A third order would need another way of stepping.
    SetListData(ListViewType(1 - int(listViewType_)));
    PlayOk();
}

void DioramaTop::OnClickBackButton() {
    SoundHelper::PlaySe(SoundHelper::SeID::Back);
    // Without a reply there is no hub tab to go back to.
    if (dioramaTopResponse_ && DioramaTopArgments::contentsType == ContentsType::CreateTop)
        ShowContents(ContentsType::DioramaTop);
    else
        SceneControlHelper::PopScene();
}
