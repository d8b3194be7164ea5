/*
 * Fetches the home state, stores the player's data and then either leaves for a pending event
 * story or fills the screen. Decorating starts two routines side by side: the model event stages
 * the room and its members, while the notices wait for the loading page to go. The notices lead to
 * the queued popups, and the popups to the greeting, which itself waits until the staging is done.
 * Dates and sudden events start from a tap on a member's button, make their request and push the
 * communication scene.
 */
#include "screens/home/home.h"

#include "app/asset_pack_resources.h"
#include "app/local_save_data.h"
#include "app/now_loading.h"
#include "app/orsol_helper.h"
#include "app/scene_control_helper.h"
#include "data/chara_util.h"
#include "data/item_util.h"
#include "data/local_date_time.h"
#include "data/screen_arguments.h"
#include "data/user_data_util.h"
#include "net/account_endpoints.h"
#include "net/quest_endpoints.h"
#include "net/request_chain.h"
#include "screens/home/arrival_dialogs.h"
#include "screens/home/home_banner.h"
#include "screens/home/home_model_event.h"
#include "screens/home/home_widgets.h"
#include "stage/controller/base_controller.h"
#include "stage/dvn/dvn.h"
#include "ui/flows/popup_flows.h"
#include "ui/navigation/footer_button.h"
#include "ui/navigation/header_ui.h"
#include "ui/navigation/scene_links.h"
#include "ui/popups/tutorial_dialog.h"
#include "ui/widgets/animations.h"
#include "ui/widgets/button_effects.h"

using Kp::SceneID;

namespace {

constexpr int kMaxShownGifts = 99;

/// The notice of the lottery for new or returning players; empty for other players.
std::string LimitedLotteryNotice() {
    // Without login data the type falls back to 0, which gives an empty name, and the caller then
    // adds no notice.
    constexpr int kNewPlayer = 5, kReturningPlayer = 6;
    const int type = GameData::loginData ? GameData::loginData->gachaTimeLimitType : 0;
    return type == kNewPlayer ? "info_new" : type == kReturningPlayer ? "info_cameback" : "";
}

}  // namespace

ENGINE_COMPONENT(Home);

void Home::Bind(Fields& f) {
    f("giftCountText", giftCountText_);
    f("goRaidButton", goRaidButton_);
    f("goChallengeButtonBadge", goChallengeButtonBadge_);
    f("goInfoBannerButton", goInfoBannerButton_);
    f("noticeRoot", noticeRoot_);
    f("headerUI", headerUI_);
    f("footerButton", footerButton_);
    f("bannerUI", bannerUI_);
    f("challengeButtonSpriteSwap", challengeButtonSpriteSwap_);
    f("homeHappyChara", homeHappyChara_);
    f("homeBeginner", homeBeginner_);
    f("voteDrawGroup", voteDrawGroup_);
    f.Handler("OnClickPresentButton", this, &Home::OnClickPresentButton);
    f.Handler("OnClickNewsButton", this, &Home::OnClickNewsButton);
    f.Handler("OnClickRaidButton", this, &Home::OnClickRaidButton);
    f.Handler("OnClickInfoBannerButton", this, &Home::OnClickInfoBannerButton);
    f.Handler("OnClickChallengeButton", this, &Home::OnClickChallengeButton);
    f.Handler("OnClickVoteButton", this, &Home::OnClickVoteButton);
}

void Home::OnCreate() {
    // Stays hidden until ShowVoteEntry has received a picture.
    voteDrawGroup_->SetActive(false);
    modelEvent_ = GetComponent<HomeModelEvent>();
    StartRoutine(GetHome());
}

void Home::OnDestroy() {
    // The talk window outlasts the scene, and the player may leave in the middle of a line.
    const auto stage = dvn::DvnManager::Existing();
    // During teardown the stage or its object controller may be absent, and then there is no talk
    // window to reset.
    if (!stage || !stage->ObjectController()) return;
    if (const auto window = stage->ObjectController()->GetController(0, dvn::Type::Message)) window->Init();
}

// The player's data is taken before the story check, so it is up to date even when the story
// leaves the screen undecorated.
Routine Home::GetHome() {
    const Reply reply = co_await Request(NetworkAPI::GetHome);
    if (!reply) {
        // Nothing will be staged, but the header and the footer must still lead away.
        NowLoading::Instance()->Close();
        dvn::Scripts().AddStartScript("Common/FadeIn");
        co_return;
    }
    TakePlayer(*reply);
    const auto home = reply->homeData;
    if (!home->eventScripts.empty()) {
        // One story is begun per visit, the first in the list. If its request fails, the visit
        // goes on as an ordinary one.
        const auto story = home->eventScripts.front();
        const bool begun = co_await BeginEventStory(story->id, story->script);
        if (begun) co_return;
    }
    Decorate(*home);
}

void Home::TakePlayer(const OrsolResponse& reply) {
    // Another window may have stored another account since.
    if (const auto record = LocalDataManager::Load<LocalSaveData>(); record->UserID == NetworkAPI::UserID) {
        record->InivitationID = reply.userData->invitationId;
        record->Write();
    }
    // Must be stored before Decorate runs, because the medal popup reads its total from
    // GameData::userData.
    GameData::sgData = reply.sgData;
    GameData::userData = reply.userData;
    footerButton_->UpdateDioramaCondition();
    if (reply.extraData) LocalDateTime::SetTime(reply.extraData->serverTime);
}

// The order matters in three places. The members are chosen before LoadStart, whose routine stages
// GameData::homeChara. The dialogs are queued before ShowNotices, which ends by showing them. The
// vote data is set before ShowVoteEntry reads it.
void Home::Decorate(const OrsolResponse::HomeData& home) {
    ShowButtons(home);
    GameData::IsMemberCampaign = home.charaPresent != 0;
    // The chosen members are kept between visits and picked anew on request or when there are
    // none. The exchange stands first so that the flag is cleared on each pass; behind the empty
    // check it could be skipped, and would force another pick on the next visit.
    if (std::exchange(GameData::isUpdateHomeChara, false) || GameData::homeChara.empty())
        GameData::homeChara = GetHomeChara();
    homeHappyChara_->Init(home.happyCharaList, home.suddenEvent, {this, &Home::HomeTapEvent});
    modelEvent_->LoadStart(home.script, home.scriptOption);
    bannerUI_->Init(home.homebannerList);
    homeBeginner_->Init(home.receivedBeginnerStep);
    QueueDialogs();
    StartRoutine(ShowNotices(home.infoBanner));
    GameData::voteArgment.InitVoteHome(home.vote);
    ShowVoteEntry();
}

void Home::ShowButtons(const OrsolResponse::HomeData& home) {
    footerButton_->ShowGachaBadge(ShowFooterGachaBadge(home.lotGroupId));
    headerUI_->SetData();
    giftCountText_->GetNode().Parent()->SetActive(home.giftCount > 0);
    // 99 gifts show as 99, and 100 or more as 99+. With none, the line above hides the whole
    // parent, not just the text.
    giftCountText_->text = home.giftCount > kMaxShownGifts ? "99+" : engine::ToString(home.giftCount);
    goRaidButton_->SetActive(home.raidFlag == 1);
    // Kept because OnClickChallengeButton later picks the beginner or the daily list by it.
    receivedBeginnerChallengesRewards_ = home.receivedBeginnerStep != 0;
    challengeButtonSpriteSwap_->SetSwapped(receivedBeginnerChallengesRewards_);
    goChallengeButtonBadge_->SetActive(home.canReceiveChallengeRewards == 1);
}

void Home::ShowVoteEntry() {
    const VoteArgument& vote = GameData::voteArgment;
    // Outside the vote period the entry simply stays as OnCreate left it, hidden.
    if (!vote.IsVotePeriod()) return;
    // Runs when the picture is delivered. Without a picture the entry stays hidden rather than
    // appearing blank.
    const auto show = [this](Ref<Sprite> sprite) {
        if (!sprite) return;
        voteDrawGroup_->SetActive(true);
        voteDrawGroup_->GetComponent<Image>()->sprite = std::move(sprite);
        voteDrawGroup_->Draw();
    };
    const auto name = Format("home_{0}{1}", vote.GetGroupId(), vote.IsPublicationResult() ? "" : "_result");
    AssetPackResources::GetVoteIcon(name, {this, show});
}

// Draws without repetition from a filtered list of owned members. With five owned, one of them the
// partner, the partner comes first, then one of the remaining four, then one of the remaining
// three. With fewer than kMaxCharas owned, all of them are taken, and with none the result is
// empty.
RefList<HomeCharaData> Home::GetHomeChara() {
    auto pool = GameData::userCharaList.Where([](const auto& chara) { return chara->possessionFlag == 1; });
    RefList<HomeCharaData> chosen = kEmptyList;
    // Stores the member before erasing, since the erase invalidates the iterator. Erasing is what
    // keeps a member from being drawn twice.
    const auto take = [&](auto place) {
        chosen.AddNew()->homeChara = *place;
        pool.erase(place);
    };
    // Without a partner all places are filled at random.
    const auto partner = std::ranges::find_if(pool, [](const auto& chara) { return chara->favoriteFlag == 1; });
    if (partner != pool.end()) take(partner);
    while (!pool.empty() && chosen.size() < kMaxCharas)
        take(pool.begin() + engine::Random::Range(0, static_cast<int>(pool.size())));
    return chosen;
}

// The two lotteries for new and returning players do not count. With 7 and 8 on offer and 7 in the
// saved list, 8 turns the badge on; an empty offer leaves it off.
bool Home::ShowFooterGachaBadge(const std::vector<int>& lotGroupId) {
    const auto& seen = LocalDataManager::Load<LocalSaveData>()->HiddenGachaGroupIds;
    return std::ranges::any_of(lotGroupId, [&](int id) {
        return id != Const::GACHA_NEW && id != Const::GACHA_CAMEBACK && std::ranges::find(seen, id) == seen.end();
    });
}

void Home::QueueDialogs() {
    // The date's popups are made on the return from the communication scene, and only if it was
    // marked as cleared. This assignment replaces the queue, so it has to come before the lines
    // that append to it.
    if (CommunicationArgments::isClear && CommunicationArgments::happyGiftResult) {
        dialogs_ = ArrivalDialogs::HappyGiftResult(*CommunicationArgments::happyGiftResult,
                                                   *CommunicationArgments::charaBeforeHappyGift);
    }
    if (const auto& login = GameData::loginData; login && login->getFriendPoint > 0) {
        // The points are zeroed as they are read, because the login data outlives the visit and
        // the popup would otherwise return each time. The other two arguments read different
        // fields, so the order of evaluation does not matter.
        dialogs_.push_back(ArrivalDialogs::FriendPoints(std::exchange(login->getFriendPoint, 0),
                                                        GameData::userData->friendPoint, login->usedSupporterCount));
    }
    if (const auto help = HelpPanel::ShowHelpPanel(HelpPanel::HelpID::Home, false)) dialogs_.push_back(help);
}

// The names are taken by value because the routine suspends, and the reply they come from may be
// gone when it resumes.
Routine Home::ShowNotices(std::vector<std::string> names) {
    if (auto lottery = LimitedLotteryNotice(); !lottery.empty()) names.push_back(std::move(lottery));
    // The button depends on there being notices, not on their being due, so the player can reopen
    // them on later visits.
    goInfoBannerButton_->SetActive(!names.empty());
    // Reads and clears the request at once, so the notices open by themselves on one visit per
    // request.
    const bool isDue = std::exchange(GameData::isShowHomeInfoBanner, false);
    // Their pictures are fetched ahead, so that none opens empty.
    if (isDue)
        for (const auto& name : names) AssetPackResources::GetBanner(name, {this, [](const Ref<Sprite>&) {}});
    // Created even when nothing is due, because the notice button reuses this popup. SetData
    // leaves it hidden.
    infoBanner_ = engine::Instantiate<InfoBanner>("InfoBanner", noticeRoot_);
    infoBanner_->SetData(std::move(names));
    // Before the room stands, the loading page would come and go over them.
    co_await engine::Until([] { return NowLoading::Instance()->ShownMode() != NowLoading::Mode::Full; });
    // With no notices due the popups follow directly, so the greeting is reached either way.
    if (!isDue) co_return ShowDialogs();
    // Has to be set before Show, which finishes at once when there is nothing to show and would
    // then not lead on to the popups.
    infoBanner_->OnFinished = {this, &Home::ShowDialogs};
    infoBanner_->Show();
}

void Home::ShowDialogs() {
    // The queue is emptied as it is handed over, so the same popups are not shown a second time.
    StartRoutine(CharaUtil::ShowWindow(std::exchange(dialogs_, {}), {this, &Home::FinishArrival}));
}

// The date's result is kept until here, after its popups have been shown, and then cleared. The
// greeting may still have to wait for the last member to be staged.
void Home::FinishArrival() {
    CommunicationArgments::Init();
    modelEvent_->HomeStart();
}

void Home::InputKey(const dvn::TouchEventData& desc) {
    using Touch = dvn::TouchEventData;
    // Reacts to the start of a touch; moves and releases are ignored, so one touch gives one
    // reaction.
    if (desc.Desc.State != Touch::State::Began) return;
    Handle<orsol::controller::BaseController> chara;
    // Also fills in the touched member, whose bank tells the script who was tapped.
    const Touch::Pos pos = desc.GetClickPos(chara);
    if (pos != Touch::Pos::None && chara) modelEvent_->HomeTapEvent(chara->Bank, pos);
}

void Home::HomeTapEvent(Ref<HomeCharaData> chara) {
    // The handle covers the whole request, so a second tap meanwhile cannot start another date or
    // sudden event.
    if (event_.IsRunning()) return;
    const int charaId = chara->homeChara->charaId;
    if (chara->State == HomeCharaData::CharaState::Sudden) event_ = StartRoutine(BeginSuddenEvent(charaId));
    if (chara->State == HomeCharaData::CharaState::Happy) event_ = StartRoutine(GetHappiGiftConnections(charaId));
}

// The script is taken by value because it is used after the wait for the server. It is stored in
// the arguments before the scene is pushed.
Task<bool> Home::BeginEventStory(int id, std::string script) {
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::BeginEventStory(id, done); });
    if (!reply) co_return false;
    CommunicationArgments::Init(std::move(script));
    SceneControlHelper::PushScene(SceneID::COMMUNICATION);
    co_return true;
}

Routine Home::BeginSuddenEvent(int charaId) {
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::BeginSuddenEvent(charaId, done); });
    if (!reply) co_return;
    CommunicationArgments::Init(reply->suddenEventResult->script);
    SceneControlHelper::PushScene(SceneID::COMMUNICATION);
}

// Spends a date: takes over the currencies and items, refreshes the lists, then plays the scene
// with the result in its arguments. The member must be in the player's list, which holds for the
// ones HomeHappyChara offers. The guard keeps the loading display up until the routine ends.
Routine Home::GetHappiGiftConnections(int charaId) {
    const NowLoading::Guard loading;
    // A copy, not a reference: the list is refreshed below and overwritten on return, while the
    // popup needs the old level and experience.
    const auto before = MakeRef<OrsolResponse::UserChara>(*CharaUtil::GetUserChara(charaId));
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::GetHappyGift(charaId, done); });
    if (!reply) co_return;
    const auto result = reply->happyGiftResult;
    UserDataUtil::TakeCurrencies(reply->userData);
    if (result->gift) ItemUtil::GainItems(result->gift->items);
    if (result->levelupBonus) ItemUtil::GainItems(result->levelupBonus->items);
    co_await RefreshInTurn(RefreshCostumes, RefreshItems, RefreshCharas);
    // The date is spent whatever became of the lists, so it plays unless their error box has led to the title.
    if (SceneControlHelper::IsLoading()) co_return;
    CommunicationArgments::Init(result->script);
    // The result and the earlier state are stored after Init, so that its reset cannot undo them.
    // QueueDialogs picks both up on the return to this screen.
    CommunicationArgments::happyGiftResult = result;
    CommunicationArgments::charaBeforeHappyGift = before;
    SceneControlHelper::PushScene(SceneID::COMMUNICATION);
}

void Home::OnClickPresentButton() { PushWithOk(SceneID::GIFTBOX); }

void Home::OnClickNewsButton() {
    PlayOk();
    OrsolHelper::OpenWebview(NetworkConst::GetNewsURL());
}

void Home::OnClickRaidButton() {
    PushWithOk(SceneID::RAIDSELECT);
    RaidSelectArgments::selectedType = Orsol::RaidSelectType::Active;
}

void Home::OnClickInfoBannerButton() {
    if (!infoBanner_) return;
    // Detached so that closing the reopened notices does not run the arrival popups and the
    // greeting again.
    infoBanner_->OnFinished = nullptr;
    // Shows the hidden notices too. The toggle then stays off, so clicking through saves nothing.
    infoBanner_->IsShowToggle = false;
    infoBanner_->Show();
}

void Home::OnClickChallengeButton() {
    using enum ChallengeArgments::ChallengeType;
    PushWithOk(SceneID::CHALLENGE);
    ChallengeArgments::RequestChallengeType = receivedBeginnerChallengesRewards_ ? Beginner : Daily;
}

void Home::OnClickVoteButton() { SceneControlHelper::PushScene(SceneID::VOTETOP); }
