// The scene's start and end, its flow and requests, and the opening of each wave and team.
#include "screens/battle_panel/battle_manager.h"

#include "app/asset_pack_resources.h"
#include "app/option_util.h"
#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "kp/sound_manager.h"
#include "net/network_const.h"
#include "net/quest_endpoints.h"
#include "ui/battle/battle_boxes.h"
#include "ui/flows/popup_flows.h"
#include "ui/popups/tutorial_dialog.h"

namespace orsol::battle {
namespace {

using Begin = OrsolResponse::BattleBegin;

/// However quick the loading is, the banner stays until it can have been read.
constexpr float kReadingSeconds = 0.9f, kFullBarSeconds = 0.2f, kArrivalSeconds = 0.3f;
// Waves 1 and 2 of a tutorial battle have a help page each. StartFirstTurn builds the page's name
// from the wave number, so wave 2 asks for tutorial_battle02 and wave 3 shows nothing.
constexpr int kTutorialPages = 2;

Handle<BattleManager> instance;

}  // namespace

ENGINE_COMPONENT_AS(BattleManager, "PanelBattleManager");

Handle<BattleManager> BattleManager::Instance() { return instance; }

// OnCreate uses rushCover_, multiContinue_ and autoButton_ without a null test, so these fields
// must be bound before it runs.
void BattleManager::Bind(Fields& f) {
    f("ui", ui_);
    f("uiSwitcher", uiSwitcher_);
    f("skillMessages", skillMessages_);
    f("dropItemContainer", dropItemContainer_);
    f("waveCountContainer", waveCountContainer_);
    f("attackButton", attackButton_);
    f("rushButton", rushButton_);
    f("memberContainer", memberContainer_);
    f("enemyContainer", enemyContainer_);
    f("volumeButton", volumeButton_);
    f("speedChangeButton", speedChangeButton_);
    f("speedChangeButtonSimple", speedChangeButtonSimple_);
    f("autoButton", autoButton_);
    f("autoButtonSimple", autoButtonSimple_);
    f("autoRushButton", autoRushButton_);
    f("autoRushButtonSimple", autoRushButtonSimple_);
    f("autoSkillButton", autoSkillButton_);
    f("autoSkillButtonSimple", autoSkillButtonSimple_);
    f("elementCorrelation", elementCorrelation_);
    f("raidCount", raidCount_);
    f("raidTimer", raidTimer_);
    f("raidPoint", raidPoint_);
    f("raidLogs", raidLogs_);
    f("background", background_);
    f("plainBackground", plainBackground_);
    f("rushCover", rushCover_);
    f("attack", attack_);
    f("pauseButton", pauseButton_);
    f("lightEffectPositions", lightEffectPositions_);
    f("multiContinue", multiContinue_);
    f.Handler("OnAttackOrAutoAttackButtonClicked", this, &BattleManager::OnAttackOrAutoAttackButtonClicked);
    f.Handler("OnRushButtonClicked", this, &BattleManager::OnRushButtonClicked);
    f.Handler("OnReloadButtonClicked", this, &BattleManager::OnReloadButtonClicked);
    f.Handler("OnPauseButtonClicked", this, &BattleManager::OnPauseButtonClicked);
    f.Handler("OnAutoButtonClicked", this, &BattleManager::OnAutoButtonClicked);
    f.Handler("OnAutoRushButtonClicked", this, &BattleManager::OnAutoRushButtonClicked);
    f.Handler("OnAutoSkillButtonClicked", this, &BattleManager::OnAutoSkillButtonClicked);
    f.Handler("OnSpeedChangeButtonClicked", this, &BattleManager::OnSpeedChangeButtonClicked);
    f.Handler("OnVolumeButtonClicked", this, &BattleManager::OnVolumeButtonClicked);
    f.Handler("OnRescueButtonClicked", this, &BattleManager::OnRescueButtonClicked);
    f.Handler("OnEntrantButtonClicked", this, &BattleManager::OnEntrantButtonClicked);
    f.Handler("ShowContinueDialog", this, &BattleManager::ShowContinueDialog);
    f.Handler("ReturnHome", this, &BattleManager::ReturnHome);
    f.Handler("OnWinClicked", this, &BattleManager::OnWinClicked);
    f.Handler("OnLoseClicked", this, &BattleManager::OnLoseClicked);
}

void BattleManager::OnCreate() {
    instance = this;
    rushCover_->SetActive(false);
    multiContinue_->SetActive(false);
    PictureSlot::Clear(background_);
    // This listener carries the automatic switch on to its simple twin and to the attack button.
    // ApplySettings and OnAutoButtonClicked therefore set autoButton_ alone, while the other
    // switches have both twins set by hand.
    autoButton_->OnValueChanged = {this, [this](bool on) {
                                       autoButtonSimple_->SetIsOn(on);
                                       attackButton_->SetIsOn(on);
                                   }};
}

void BattleManager::OnStart() {
    ui_->ShowVeil();
    // Without a usable argument there is no battle to ask for, so the scene goes straight to its
    // ending and the opening does not start.
    if (!GameData::battleArgument.Check()) return End(LeaveBrokenHandOver());
    OptionUtil::Load();
    // A battle can prove to be won before any reply has named it.
    BattleId = GameData::battleArgument.BattleId;
    // From here the opening is one chain: Enter asks the server, BattleBegin lays out the panels
    // and shows the banner, and StartFirstTurn hands over the turn. Resume enters the same chain
    // again for a battle already under way.
    flow_ = StartRoutine(Enter(GameData::battleArgument, ReadyType::BattleBegin));
}

// Errors and the gem shop lead out of the scene too, so this is the one place that sees every way out.
void BattleManager::OnDestroy() {
    constexpr auto kMusic = Kp::SoundManager::Type::Bgm;
    // The time scale is global, so a changed one would otherwise go on into the next scene.
    engine::Time::SetScale(1);
    const auto sound = Kp::SoundManager::Existing();
    const auto music = sound ? sound->GetAudioSources(kMusic) : nullptr;
    if (!music) return;
    // What a victory has faded, even in part, must not be heard again.
    if (music->volume < sound->GetVolume(kMusic)) sound->Stop(kMusic);
    // The volume goes back after the stop, not before. With a setting of 0.8 and music faded to
    // 0.3, the test above sees 0.3 < 0.8 and stops the track, and then 0.8 is restored for the
    // next one. In the other order the test would fail and the faded track would jump back to
    // full.
    sound->SetAudioSourceVolume(kMusic, sound->GetVolume(kMusic));
}

// The scene is compared as well because some ways out do not pass through End and so leave
// isEnding_ unset.
bool BattleManager::IsLeaving() const {
    return isEnding_ || SceneControlHelper::GetCurrentSceneID() != Kp::SceneID::BATTLE2;
}

// The present flow is stopped before its successor starts, so flow_ stands for one routine at a
// time. A flow may call this as its own last step, as BattleBegin does with StartFirstTurn.
void BattleManager::Proceed(Routine flow) {
    if (IsLeaving()) return;
    flow_.Stop();
    flow_ = engine::RoutineRunner::Start(this, std::move(flow));
}

void BattleManager::End(Routine ending) {
    if (IsLeaving()) return;
    Proceed(std::move(ending));
    // This has to follow Proceed, which does nothing once IsLeaving() is true: set earlier, it
    // would keep the ending itself from starting. Set here, it turns every later Proceed and End
    // into a no-op.
    isEnding_ = true;
    // Raid dialogs run beside flow_, so Proceed has not stopped this one.
    raidDialog_.Stop();
    HidePopups();
    multiContinue_->SetActive(false);
    ui_->ShowVeil();
}

// Each request that can find the battle already cleared may go through here. That code starts the
// victory, and the empty reply then tells the caller to stop, just as after a closed error.
Task<Reply> BattleManager::Send(Sender send, int refusal) {
    using NetworkConst::ReturnCode::CODE_BATTLE_ALREADY_CLEARED;
    const Reply reply = co_await Request([&](auto done) { send(done); }, CODE_BATTLE_ALREADY_CLEARED, refusal);
    if (!reply || reply.ReturnCode() != CODE_BATTLE_ALREADY_CLEARED) co_return reply;
    Win();
    co_return Reply();
}

// The argument is taken by value because the coroutine outlives the call: Resume passes a
// temporary, and a reference to it would dangle after the first suspension. The lambda keeps its
// own copy for the same reason.
Routine BattleManager::Enter(::BattleArgument argument, ReadyType type) {
    Sender send = [argument](ResponseCallback done) { NetworkAPI::BattleBegin(argument, done); };
    const Reply reply = co_await Send(send);
    if (!reply) co_return ReturnHome();
    const auto response = reply->battleBegin;
    // The id in the reply replaces the one from the argument, and Resume and the raid requests use
    // it from now on.
    BattleId = response->battleId;
    isTutorial_ = response->isTutorial;
    // A battle that is not in progress gets no panels and goes on to the scene change at once.
    if (response->status != Begin::Status::InBattle) co_return SceneChange(false);
    co_await BattleBegin(response, type, reply->battleRaid);
}

// The type does not reach the server. It picks the banner in BattleBegin and the argument of
// AutoAttack in StartFirstTurn.
void BattleManager::Resume(ReadyType type) {
    Proceed(Enter({.Type = BattleBeginRequest::BattleType::Resume, .BattleId = BattleId}, type));
}

Routine BattleManager::BattleBegin(Ref<Begin> response, ReadyType type, Ref<OrsolResponse::BattleRaid> raid) {
    IsMulti = response->isMulti;
    HasContinueLimit = response->hasContinueLimit;
    RemainingContinueCount = response->remainingContinueCount;
    QuestName = response->questName;
    StageName = response->stageName;
    MultiPassphrase = response->passphrase;
    teamCount_ = response->teamCount;
    Kp::SoundManager::Instance()->PlayBgm(response->bgmName);
    uiSwitcher_->Switch(IsMulti ? BattleUISwitcher::Type::Multi : BattleUISwitcher::Type::Solo);
    multiContinue_->SetActive(false);
    pauseButton_->SetActive(!isTutorial_);

    // The banners below are given memberStatusList_, which BuildPanels fills, so the panels have
    // to be complete first.
    co_await BuildPanels(response);
    ApplySettings();
    RefreshRaid(raid);
    // RefreshRaid comes first because it sets the RaidSeconds that the countdown starts from. A
    // countdown still running from an earlier wave is kept: a second one would take two seconds
    // off for each that passes.
    if (IsMulti && raid && !raidCountdown_) raidCountdown_ = StartRoutine(RaidTimerRoutine());

    ui_->ChangeUIGroup(BattleUI::UIGroup::Simple);
    if (type == ReadyType::BattleBegin)
        ui_->ready->ShowBattleBegin(QuestName, StageName, response->teamIndex, memberStatusList_);
    else if (type == ReadyType::NextWave)
        ui_->ready->ShowNextWave(response->waveCount, response->waveTotal, response->teamIndex, memberStatusList_);
    else
        ui_->ready->ShowTeamChange(response->teamIndex, memberStatusList_);
    co_await LoadModelRoutine();
    co_await ArrivalRoutine();
    if (response->bossType != Begin::BossType::None) ui_->bossArrival->Show();
    while (ui_->bossArrival->IsShow()) co_await engine::NextFrame();
    ui_->ChangeUIGroup(BattleUI::UIGroup::Default);

    // A battle can be re-entered after a turn whose outcome still awaits an answer. Such an
    // outcome goes to TakeOutcome in place of a first turn. Without a record, or with another
    // result, the turn starts as usual.
    const Result pending = response->continued ? response->continued->result : Result::None;
    if (IsMulti && response->isFirst)
        co_await ShowRescueDialog();
    else if (pending == Result::NextWave || pending == Result::NextTeam || pending == Result::Continue)
        co_return TakeOutcome(response->continued);
    Proceed(StartFirstTurn(response->waveCount, type));
}

Routine BattleManager::BuildPanels(Ref<Begin> response) {
    if (!response->bgName.empty()) AssetPackResources::GetMapBg(response->bgName, background_);
    memberStatusList_ = BuildMemberStatuses(response->members);
    // All pictures are requested before the first wait, so they can load side by side and the wait
    // lasts about as long as the slowest.
    for (const auto& member : memberStatusList_) member->LoadSprite();
    for (const auto& member : memberStatusList_)
        while (!member->IsLoadSpriteFinished()) co_await engine::NextFrame();
    memberContainer_->Init(memberStatusList_, response->teamIndex);
    memberContainer_->HideMemberDetail();

    enemyStatusList_.clear();
    // The list gets kEnemySlots entries however many enemies the reply holds, because PanelOf
    // indexes it by slot and then asks IsExist.
    for (int slot = 0; slot < kEnemySlots; ++slot) {
        enemyStatusList_.emplace_back(MakeRef<EnemyStatus>())->InitFromResponse(RecordAt(response->enemies, slot));
        enemyContainer_->Init(slot, enemyStatusList_.back());
        enemyContainer_->UpdateStatus(slot);
    }
    enemyContainer_->ChangeTarget(EnemyContainer::kNoTarget);
    enemyContainer_->SetPosition();

    waveCountContainer_->Set(response->waveCount, response->waveTotal);
    dropItemContainer_->SetCounts(response->dropItems);
    ChangeRushGauge(response->rushGauge);
    EndAttack();
}

void BattleManager::ApplySettings() {
    // StartFirstTurn and ChangeSetting dereference SaveData, so this load must come before either.
    SaveData = LocalDataManager::Load<BattleSettingData>();
    volumeButton_->SetIsOn(OptionUtil::SoundFlag);
    autoButton_->SetIsOn(SaveData->IsAuto);
    for (const auto& button : {autoRushButton_, autoRushButtonSimple_}) button->SetIsOn(SaveData->IsAutoRush);
    for (const auto& button : {autoSkillButton_, autoSkillButtonSimple_}) button->SetIsOn(SaveData->IsAutoSkill);
    for (const auto& button : {speedChangeButton_, speedChangeButtonSimple_}) button->SetIsOn(SaveData->IsDouble);
    SetShowElementCorrelation(SaveData->IsShowElement);
}

Routine BattleManager::LoadModelRoutine() {
    constexpr float kBarWhileLoading = 0.9f;
    float elapsed = 0;
    // The bar follows the reading time, not the real progress of the loading. After 0.45 s it
    // stands at 0.5, at 0.81 s it reaches 0.9, and there it rests until the 0.9 s are over and
    // both loads are done.
    while (elapsed < kReadingSeconds || enemyContainer_->IsLoading() || PictureSlot::IsLoading(background_)) {
        ui_->ready->SetLoading(std::min(elapsed / kReadingSeconds, kBarWhileLoading));
        co_await engine::NextFrame();
        elapsed += engine::Time::Delta();
    }
    // Drawing one whole screen under another is dear on a software renderer.
    plainBackground_->SetActive(!background_->IsEnabled());
    ui_->ready->SetLoading(1);
    co_await engine::Seconds(kFullBarSeconds);
    ui_->ready->Finish();
}

Routine BattleManager::ArrivalRoutine() {
    for (int slot = 0; slot < kEnemySlots; ++slot) enemyContainer_->Panel(slot).PlayAction();
    co_await engine::Seconds(kArrivalSeconds);
}

Routine BattleManager::StartFirstTurn(int waveCount, ReadyType type) {
    ui_->HideVeil();
    if (isTutorial_ && waveCount >= 1 && waveCount <= kTutorialPages) {
        const auto help =
            Orsol::UI::TutorialDialog::CreateOkDialog("ヘルプ", {Format("tutorial_battle{0:D2}", waveCount)});
        co_await help->ShowAndWait();
    }
    // The argument is true just after the battle has begun, if it is a tutorial or
    // IsAutoStartMapBattle is off. After a change of wave or team it is false, so automatic play
    // carries on by itself.
    AutoAttack(type == ReadyType::BattleBegin && (isTutorial_ || !SaveData->IsAutoStartMapBattle));
}

}  // namespace orsol::battle
