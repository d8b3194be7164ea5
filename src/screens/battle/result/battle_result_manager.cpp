/*
 * Runs the result scene from its opening until the player leaves it. OnStart launches Fetch, which
 * takes the hand-over argument, asks for the result and then returns to the map, offers a way out
 * after a failure, or stores the record in result_ and hands on to Process. Process fills the page
 * and awaits the popups in turn, so each opens only when the one before has finished. The button
 * handlers read result_ for the scene change; it is blank rather than null before the reply, so OK
 * also works after a failed request.
 */
#include "screens/battle/result/battle_result_manager.h"

#include "app/now_loading.h"
#include "app/scene_control_helper.h"
#include "data/screen_arguments.h"
#include "net/quest_endpoints.h"
#include "net/request_chain.h"
#include "screens/battle/result/extreme_result_dialog.h"
#include "stage/dvn/dvn.h"
#include "ui/battle/result_rules.h"
#include "ui/costume/other_deck_dialog.h"
#include "ui/flows/popup_flows.h"
#include "ui/popups/friend_invite_list_window.h"
#include "ui/popups/tutorial_dialog.h"

namespace orsol::battle::result {
namespace {

using Kp::SceneID;
using Result = Ref<BattleResult>;

constexpr float kPauseAfterTiles = 1;

// A result without a redirect leads to no quest type, so this is false for every type then.
bool LeadsTo(const BattleResult& result, Const::QuestType type) {
    return result.redirect && result.redirect->questType == type;
}

/// The help of each key from `first` to `last`, then the teaser of the last one shown.
Routine ShowUnlocks(const std::map<int, HelpDialogDetail>* helps, int first, int last) {
    constexpr Vec2 kTeaserSize{530, 320};
    if (GameData::IsReview) co_return;
    std::string teaser;
    for (const auto& [key, help] : *helps) {
        // Both ends are included: going from rank 4 to 6 asks for 5 to 6 and opens both. If
        // `first` exceeds `last`, nothing opens.
        if (key < first || key > last) continue;
        co_await ResultScreen::Open(Orsol::UI::TutorialDialog::CreateOkDialog("ヘルプ", help.images));
        // Each pass overwrites the teaser, and the map runs in key order, so the highest key shown
        // decides. If its message is empty, no teaser box opens, even when a lower key had one.
        teaser = help.message;
    }
    if (!teaser.empty()) co_await ResultScreen::OpenBox("新要素解放予告", teaser, kTeaserSize);
}

Routine ShowFirstQuestClear(Result result) {
    const int questId = result->firstClearQuestId;
    // Set before the first popup is awaited, so the local progress does not depend on the player
    // closing anything.
    if (LeadsTo(*result, Const::QuestType::Main)) GameData::userData->maxQuestId = questId;
    co_await ResultScreen::OpenReward("初ミッションクリア報酬獲得", *result->firstQuestClear);
    co_await ShowUnlocks(&ClearHelps(), questId, questId);
}

// Not a coroutine itself: it returns the routine from OpenReward, which the caller awaits.
Routine ShowCorridor(const BattleResult::Corridor& corridor) {
    return ResultScreen::OpenReward(
        "星片の回廊出現", {.type = BattleResult::Reward::Type::Costume,
                           .iconId = corridor.costumeId,
                           .rarity = corridor.rarity,
                           .message = Format("「<color=red>{0}</color>」\nが出現しました！", corridor.stageName)});
}

void ReturnToMap() {
    // The argument has to be in place before the scene is pushed.
    GameData::mapArgument = {.Type = MapBeginRequest::RootType::Resume, .IsFromBattle = true};
    SceneControlHelper::PushScene(SceneID::MAP);
}

}  // namespace

ENGINE_COMPONENT(BattleResultManager);

void BattleResultManager::Bind(Fields& f) {
    ResultScreen::Bind(f);
    f("questName", questName_);
    f("winText", winText_);
    f("itemList", itemList_);
    f("noRewardObject", noRewardObject_);
    f("loseUI", loseUI_);
    f("OtherDeckObject", otherDeckObject_);
    f("uiList", uiList_);
    f("rewardList", rewardList_);
    f("failureNotice", failureNotice_);
    f("fader", fader_);
    f.Handler("OkButtonClicked", this, &BattleResultManager::OkButtonClicked);
    f.Handler("DeckButtonClicked", this, &BattleResultManager::DeckButtonClicked);
    f.Handler("PowerUpButtonClicked", this, &BattleResultManager::PowerUpButtonClicked);
    f.Handler("GachaButtonClicked", this, &BattleResultManager::GachaButtonClicked);
    f.Handler("OtherDeckButtonClicked", this, &BattleResultManager::OtherDeckButtonClicked);
}

void BattleResultManager::OnCreate() {
    ResultScreen::OnCreate();
    // Within this class only a fetched result or OfferWayOut opens the fader again; the way back
    // to the map leaves it as it is.
    fader_->SetActive(true);
}

void BattleResultManager::OnStart() {
    NowLoading::Instance()->Close();
    // The scene before may have left its models on the stage, or the stage's black fade over the screen.
    dvn::Scripts().AddStartScript("Init/init_common_scene");
    StartRoutine(Fetch());
}

Routine BattleResultManager::Fetch() {
    // A copy, because the global is cleared below while the request still reads these values.
    const BattleResultArgument asked = GameData::battleResultArgument;
    if (!asked.Check()) {
        co_await LeaveBrokenHandOver();
        co_return;
    }
    // Cleared only once it has passed the check, so that one hand-over is used for one request.
    GameData::battleResultArgument.Clear();
    redirectToUnidentifiedRaid_ = asked.RedirectToUnidentifiedRaid;

    const Reply reply = co_await Request(
        [&](auto done) { NetworkAPI::BattleResult(asked.Type, asked.BattleId, asked.QuestId, asked.StageId, done); });
    if (!reply) {
        // When another scene change is already under way, it is left to finish and no way out is
        // offered.
        if (!SceneControlHelper::IsLoading()) OfferWayOut();
    } else if (reply->battleResult->isMapBattle) {
        ReturnToMap();
    } else {
        // Has to be stored before Process starts, since Process and Fill both read it.
        result_ = reply->battleResult;
        SoundHelper::PlayBgm(SoundHelper::BgmID::Quest);
        fader_->Open();
        co_await Process();
    }
}

void BattleResultManager::OfferWayOut() {
    failureNotice_->SetActive(true);
    okButton->SetActive(true);
    fader_->Open();
}

void BattleResultManager::Fill() {
    const BattleResult& result = *result_;
    questName_->text = Format("{0}  <size=20>{1}</size> ", result.questName, result.stageName);
    for (const auto& node : uiList_) node->SetActive(result.isExists);
    loseUI_->SetActive(!result.isWin);
    rewardList_->SetActive(result.isWin);
    // Without points it was only a trial, which clears nothing.
    if (LeadsTo(result, Const::QuestType::Extream) && !result.extreme) winText_->text = "テストバトル勝利";
    // The button is for ordinary battle stages only; a redirect to an extreme quest hides it as
    // well.
    otherDeckObject_->SetActive(result.stageType == int(Const::StageType::Battle) &&
                                !LeadsTo(result, Const::QuestType::Extream));
    if (result.isExists) {
        // The shorter of the two lists sets the limit: five drops with three labels fill three,
        // and one drop leaves the other labels untouched.
        for (int i = 0; i < result.dropItems.size() && i < std::ssize(itemList_); ++i)
            itemList_[i]->text = std::to_string(result.dropItems[i]);
        // Shows the state before the battle; Process later runs the gauge from there to the state
        // after it.
        ShowExp(result.getExp, *result.before);
    }
    noRewardObject_->SetActive(result.rewards.empty());
    AddRewards(result.rewards);
}

Routine BattleResultManager::Process() {
    // Holds its own reference for the whole routine, because the popups are handed parts of the
    // record across many waits.
    const Result result = result_;
    Fill();
    // Gives the player time to see the reward tiles before a popup covers them; without rewards
    // there is nothing to wait for.
    if (!result->rewards.empty()) co_await engine::Seconds(kPauseAfterTiles);

    if (result->entrantList && result->entrantList->count > 0)
        co_await Open(FriendInviteListWindow::CreateWindow(result->entrantList));
    if (result->extreme) co_await Open(battle2::ExtremeResultDialog::Create(*result->extreme));
    if (result->firstStageClear) co_await OpenReward("初ステージクリア報酬獲得", *result->firstStageClear);
    if (result->firstQuestClear) co_await ShowFirstQuestClear(result);
    for (const auto& parts : result->exchangedParts) co_await Open(ExchangePartsDialog::Create(*parts));
    co_await ShowEventGains(result->eventItems, result->eventPoint);
    co_await ShowNewcomers(result->getNewCharacters, result->getNewCostumes);
    // Gauge, rank-up and rank unlocks all hang on experience gained, so `before` and `after` are
    // compared only in here.
    if (result->getExp > 0) {
        co_await RunGauge(result->before, result->after);
        co_await ShowRankUp(result->before, result->after, result->rankUpRewards);
        // Adding one leaves out the rank the player already had. Without a rank-up from rank 7 the
        // range is 8 to 7, which is empty.
        co_await ShowUnlocks(&RankHelps(), result->before->rank + 1, result->after->rank);
    }
    if (result->supporter && !result->supporter->isFriend) co_await OfferFriendship(result->supporter);
    if (result->corridor) co_await ShowCorridor(*result->corridor);
    // Comes after every awaited popup, so OK cannot cut the sequence short.
    okButton->SetActive(true);
}

void BattleResultManager::OkButtonClicked() {
    PlayOk();
    // Both settings must be made before the scene change, which goes through the loading scene and
    // not straight to the target.
    GameData::changeSceneLoadingArgment.apiList = ChangedLists(*result_);
    PrepareNextScene(result_->redirect, redirectToUnidentifiedRaid_);
    SceneControlHelper::SceneChange(SceneID::CHANGESCENELOADING);
}

// Shared by the deck, power-up and lottery buttons. Unlike OK, it ignores the result's redirect
// and goes to the given scene, with HOME passed along as the scene beneath.
void BattleResultManager::TakeShortcut(SceneID scene) {
    PlayOk();
    // The lotteries open on their list, as they do from the footer.
    GachaTopArgments::Init();
    GameData::changeSceneLoadingArgment.apiList = ChangedLists(*result_);
    PreparePush({SceneID::HOME}, scene);
    SceneControlHelper::SceneChange(SceneID::CHANGESCENELOADING);
}

void BattleResultManager::OtherDeckButtonClicked() {
    PlayOk();
    const auto title = Format("【{0}】クリア者チーム編成", result_->stageName);
    OtherDeckDialog::CreateDialog(title, result_->questId, result_->stageId)->Show();
}

}  // namespace orsol::battle::result
