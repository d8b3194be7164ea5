#include "screens/battle/result/battle_result_manager.h"

#include "app/now_loading.h"
#include "app/scene_control_helper.h"
#include "kp/sound_manager.h"
#include "net/request_chain.h"
#include "screens/battle/extreme_result_dialog.h"
#include "screens/battle/result/result_rules.h"
#include "screens/team/other_deck_dialog.h"
#include "stage/dvn/dvn.h"
#include "ui/popups/confirm_dialog.h"
#include "ui/popups/friend_invite_list_window.h"
#include "ui/popups/tutorial_dialog.h"

namespace orsol::battle::result {
namespace {

using Kp::SceneID;
using Orsol::UI::ConfirmDialog;
using Result = Ref<BattleResult>;
using SeID = SoundHelper::SeID;

constexpr int kFullGauge = 100;
constexpr float kSecondsPerGauge = 2, kGaugeSoundInterval = 1, kPauseAfterGauge = 0.5f, kPauseAfterTiles = 1;

float GaugeFill(int percent) { return static_cast<float>(percent) / kFullGauge; }

bool LeadsTo(const BattleResult& result, Const::QuestType type) {
    return result.redirect && result.redirect->questType == type;
}

Routine Open(Handle<Orsol::UI::BaseDialog> popup) { co_await popup->ShowAndWait(); }

Routine OpenReward(const char* title, const BattleResult::Reward& reward) {
    return Open(BattleRewardDialog::Create(title, reward));
}

Routine OpenBox(const std::string& title, const std::string& message, Vec2 size) {
    const auto box = ConfirmDialog::CreateOkDialog(title, message);
    box->SetSize(size.x, size.y);
    return Open(box);
}

/// The help of each key from `first` to `last`, then the teaser of the last one shown.
Routine ShowUnlocks(const std::map<int, HelpDialogDetail>* helps, int first, int last) {
    constexpr Vec2 kTeaserSize{530, 320};
    if (GameData::IsReview) co_return;
    std::string teaser;
    for (const auto& [key, help] : *helps) {
        if (key < first || key > last) continue;
        co_await Open(Orsol::UI::TutorialDialog::CreateOkDialog("ヘルプ", help.images));
        teaser = help.message;
    }
    if (!teaser.empty()) co_await OpenBox("新要素解放予告", teaser, kTeaserSize);
}

Routine ShowFirstQuestClear(Result result) {
    const int questId = result->firstClearQuestId;
    if (LeadsTo(*result, Const::QuestType::Main)) GameData::userData->maxQuestId = questId;
    co_await OpenReward("初ミッションクリア報酬獲得", *result->firstQuestClear);
    co_await ShowUnlocks(&ClearHelps(), questId, questId);
}

Routine ShowEventPoint(const BattleResult::EventPoint& point) {
    return OpenBox("獲得貢献度ポイント",
                   Format("獲得貢献度ポイント:<color=lime>{0}</color>ポイント\n\n現在の貢献度ポイント:{1}ポイント\n"
                          "次の報酬:{2}ポイント",
                          point.getPoint, point.totalPoint, point.nextReward),
                   {416, 280});
}

Routine ShowRankUp(Result result) {
    const auto before = result->before, after = result->after;
    if (before->rank >= after->rank) co_return;
    SoundHelper::PlaySe(SeID::PlayerRankUp);
    co_await Open(RankUpDialog::Create(*before, *after));
    for (const auto& reward : result->rankUpRewards) co_await OpenReward("ランクアップ報酬獲得", *reward);
    co_await ShowUnlocks(&RankHelps(), before->rank + 1, after->rank);
}

Routine OfferFriendship(Ref<BattleResult::Supporter> supporter) {
    const auto offer = SupporterDialog::Create(*supporter);
    const auto choice = co_await offer->ShowAndWait();
    if (choice.type == Orsol::UI::ButtonType::Other) co_await SendFriendRequest(supporter->invitationId);
}

Routine ShowCorridor(const BattleResult::Corridor& corridor) {
    return OpenReward("星片の回廊出現",
                      {.type = BattleResult::Reward::Type::Costume,
                       .iconId = corridor.costumeId,
                       .rarity = corridor.rarity,
                       .message = Format("「<color=red>{0}</color>」\nが出現しました！", corridor.stageName)});
}

bool ReturnToMap() {
    GameData::mapArgument = {.Type = MapBeginRequest::RootType::Resume, .IsFromBattle = true};
    return SceneControlHelper::PushScene(SceneID::MAP);
}

}  // namespace

ENGINE_COMPONENT(BattleResultManager);

void BattleResultManager::Bind(Fields& f) {
    f("questName", questName_);
    f("rank", rank_);
    f("getExp", getExp_);
    f("remainingExp", remainingExp_);
    f("itemList", itemList_);
    f("expGauge", expGauge_);
    f("rewardContents", rewardContents_);
    f("noRewardObject", noRewardObject_);
    f("okButton", okButton_);
    f("expSkip", expSkip_);
    f("newMemberInformation", newMemberInformation_);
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
    f.Handler("SkipGauge", this, &BattleResultManager::SkipGauge);
}

void BattleResultManager::OnCreate() {
    okButton_->SetActive(false);
    expSkip_->SetActive(false);
    newMemberInformation_->SetActive(false);
    fader_->SetActive(true);
}

void BattleResultManager::OnStart() {
    NowLoading::Instance()->Close();
    // The scene before may have left its models on the stage, or the stage's black fade over the screen.
    dvn::Scripts().AddStartScript("Init/init_common_scene");
    StartRoutine(Fetch());
}

Routine BattleResultManager::Fetch() {
    const BattleResultArgument asked = GameData::battleResultArgument;
    if (!asked.Check()) {
        const auto box =
            ConfirmDialog::CreateOkDialog("エラー", "予期せぬエラーが発生しました。\nタイトル画面に戻ります。");
        box->SetHeight(200);
        co_await box->ShowAndWait();
        SceneControlHelper::SceneChange(SceneID::TITLE);
        co_return;
    }
    GameData::battleResultArgument.Clear();
    redirectToUnidentifiedRaid_ = asked.RedirectToUnidentifiedRaid;

    const Reply reply = co_await Request(
        [&](auto done) { NetworkAPI::BattleResult(asked.Type, asked.BattleId, asked.QuestId, asked.StageId, done); });
    if (!reply) {
        if (!SceneControlHelper::IsLoading()) OfferWayOut();
    } else if (reply->battleResult->isMapBattle) {
        if (!ReturnToMap()) OfferWayOut();
    } else {
        result_ = reply->battleResult;
        SoundHelper::PlayBgm(SoundHelper::BgmID::Quest);
        fader_->Open();
        co_await Process();
    }
}

void BattleResultManager::OfferWayOut() {
    failureNotice_->SetActive(true);
    okButton_->SetActive(true);
    fader_->Open();
}

void BattleResultManager::Fill() {
    const BattleResult& result = *result_;
    questName_->text = Format("{0}  <size=20>{1}</size> ", result.questName, result.stageName);
    for (const auto& node : uiList_) node->SetActive(result.isExists);
    loseUI_->SetActive(!result.isWin);
    rewardList_->SetActive(result.isWin);
    otherDeckObject_->SetActive(result.stageType == int(Const::StageType::Battle) &&
                                !LeadsTo(result, Const::QuestType::Extream));
    if (result.isExists) {
        getExp_->text = std::to_string(result.getExp);
        for (int i = 0; i < result.dropItems.size() && i < std::ssize(itemList_); ++i)
            itemList_[i]->text = std::to_string(result.dropItems[i]);
        ShowStatus(*result.before);
    }
    noRewardObject_->SetActive(result.rewards.empty());
    for (const auto& reward : result.rewards) RewardUnit::Create(*reward)->GetNode().SetParent(rewardContents_);
}

void BattleResultManager::ShowStatus(const BattleResult::Status& status) {
    rank_->text = std::to_string(status.rank);
    remainingExp_->text = std::to_string(status.remainingExp);
    expGauge_->fillAmount = GaugeFill(std::clamp(status.expPercent, 0, kFullGauge));
}

Routine BattleResultManager::Process() {
    const Result result = result_;
    Fill();
    if (!result->rewards.empty()) co_await engine::Seconds(kPauseAfterTiles);

    if (result->entrantList && result->entrantList->count > 0)
        co_await Open(FriendInviteListWindow::CreateWindow(result->entrantList));
    if (result->extreme) co_await Open(battle2::ExtremeResultDialog::Create(*result->extreme));
    if (result->firstStageClear) co_await OpenReward("初ステージクリア報酬獲得", *result->firstStageClear);
    if (result->firstQuestClear) co_await ShowFirstQuestClear(result);
    for (const auto& parts : result->exchangedParts) co_await Open(ExchangePartsDialog::Create(*parts));
    if (!result->eventItems.empty()) co_await Open(EventItemDialog::Create(result->eventItems));
    if (result->eventPoint) co_await ShowEventPoint(*result->eventPoint);
    co_await ShowNewMembers();
    for (const auto& costume : result->getNewCostumes) co_await OpenReward("新戦衣獲得", *costume);
    if (result->getExp > 0) {
        co_await RunGauge();
        co_await ShowRankUp(result);
    }
    if (result->supporter && !result->supporter->isFriend) co_await OfferFriendship(result->supporter);
    if (result->corridor) co_await ShowCorridor(*result->corridor);
    okButton_->SetActive(true);
}

Routine BattleResultManager::ShowNewMembers() {
    const auto panel = newMemberInformation_;
    for (const auto& member : result_->getNewCharacters) {
        panel->Show(member->iconId, member->message, nullptr);
        while (panel->GetNode().IsActiveSelf()) co_await engine::NextFrame();
    }
}

Routine BattleResultManager::RunGauge() {
    const auto before = result_->before, after = result_->after;
    const int upExp = (after->rank - before->rank) * kFullGauge + after->expPercent - before->expPercent;
    const float duration = kSecondsPerGauge * GaugeFill(upExp);

    expSkip_->SetActive(true);
    const Action tick{this, [] { SoundHelper::PlaySe(SeID::GaugeUp); }};
    tick();
    auto ticking = engine::Every(kGaugeSoundInterval, tick);
    for (float elapsed = 0; !gaugeSkipped_ && elapsed < duration; elapsed += engine::Time::Delta()) {
        const int nowExp = before->expPercent + static_cast<int>(elapsed / duration * static_cast<float>(upExp));
        rank_->text = std::to_string(before->rank + nowExp / kFullGauge);
        expGauge_->fillAmount = GaugeFill(nowExp % kFullGauge);
        co_await engine::NextFrame();
    }
    ShowStatus(*after);
    expSkip_->SetActive(false);
    ticking.Stop();
    Kp::SoundManager::Instance()->Stop(Kp::SoundManager::Type::Se);
    co_await engine::Seconds(kPauseAfterGauge);
}

void BattleResultManager::OkButtonClicked() {
    PlayOk();
    GameData::changeSceneLoadingArgment.apiList = ChangedLists(*result_);
    PrepareNextScene(result_->redirect, redirectToUnidentifiedRaid_);
    SceneControlHelper::SceneChange(SceneID::CHANGESCENELOADING);
}

void BattleResultManager::TakeShortcut(SceneID scene) {
    PlayOk();
    PreparePush({SceneID::HOME}, scene);
    SceneControlHelper::SceneChange(SceneID::CHANGESCENELOADING);
}

void BattleResultManager::OtherDeckButtonClicked() {
    PlayOk();
    const auto title = Format("【{0}】クリア者チーム編成", result_->stageName);
    OtherDeckDialog::CreateDialog(title, result_->questId, result_->stageId)->Show();
}

}  // namespace orsol::battle::result
