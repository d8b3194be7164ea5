// The scene's start and end, its toggles, and the building of each wave.
#include "screens/battle/battle_manager.h"

#include <ranges>

#include "app/asset_pack_resources.h"
#include "app/battle_setting_data.h"
#include "app/now_loading.h"
#include "app/option_util.h"
#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "engine/render/camera.h"
#include "kp/sound_manager.h"
#include "screens/battle/action_order.h"
#include "screens/battle/input_board.h"
#include "screens/battle/raid_widgets.h"
#include "stage/controller/camera_controller.h"
#include "ui/battle/battle_boxes.h"
#include "ui/popups/tutorial_dialog.h"

namespace orsol::battle2 {
namespace {

constexpr float kLockNoticeSeconds = 1;
/// The loading bar's share for the background; the rest is the models'.
constexpr float kStageProgress = 0.1f;
constexpr int kTutorialPages = 2;

}  // namespace

ENGINE_COMPONENT(BattleManager);

void BattleManager::Bind(Fields& f) {
    f("engine", engine_);
    f("volume", volume_);
    f("speed", speed_);
    f("auto", auto_);
    f("autoUseSkill", autoUseSkill_);
    f("lockSpeed", lockSpeed_);
    f("lockAuto", lockAuto_);
    f("lockAutoUseSkill", lockAutoUseSkill_);
    f("order", order_);
    f("input", input_);
    f("ready", ready_);
    f("controls", controls_);
    f("wall", wall_);
    f("win", win_);
    f("lose", lose_);
    f("wave", wave_);
    f("timer", timer_);
    f("entrant", entrant_);
    f("logs", logs_);
    f("point", point_);
    f("raidLogs", raidLogs_);
    f("reload", reload_);
    f("cheered", cheered_);
    f("cheer", cheer_);
    f("continueButton", continueButton_);
    f("hudContainer", hudContainer_);
    f.Handler("OnMenuButtonClicked", this, &BattleManager::OnMenuButtonClicked);
    f.Handler("OnReloadButtonClicked", this, &BattleManager::OnReloadButtonClicked);
    f.Handler("OnCheerButtonClicked", this, &BattleManager::OnCheerButtonClicked);
    f.Handler("OnCheeredFinished", this, &BattleManager::OnCheeredFinished);
    f.Handler("Continue", this, &BattleManager::Continue);
    BindTestControls(f);
}

// The scene shows its own progress through ready_, so the app's overlay is closed and disabled
// until an exit path enables it again. The hidden pieces come back later: controls_ in Open, wall_
// in End, win_ and lose_ in their endings.
void BattleManager::OnCreate() {
    ::NowLoading::Instance()->Close();
    ::NowLoading::Instance()->IsDisabled = true;
    dvn::DvnManager::Instance()->Init();
    dvn::Stage().MainCamera()->SetClearFlags(engine::ClearFlags::SolidColor);
    ready_->SetLoading(0);
    ready_->Show();
    for (const auto& piece : {controls_, wall_, win_, lose_}) piece->SetActive(false);
}

void BattleManager::OnStart() {
    engine_->Init();
    // End is used so that nothing can start after the error. Returning before save_ is loaded also
    // keeps OnDestroy from writing out toggles that were never set up.
    if (!engine_->IsLocal() && !GameData::battle2Argument.Check())
        return End(BattleEngine::ShowUnexptectedErrorDialog());
    OptionUtil::Load();
    save_ = LocalDataManager::Load<BattleSettingData>();
    SetUpToggles();
    cheered_->SetActive(false);
    point_->Hide();
    Proceed(BeginRoutine(BattleEngine::Entry::First));
}

// Undoes what the scene changed outside itself, then stores the settings. The overlay and the
// stage may already be gone, so each is tested before use.
void BattleManager::OnDestroy() {
    if (const auto overlay = ::NowLoading::Existing()) overlay->IsDisabled = false;
    // The scale applies to the whole engine, and the battle leaves it at 1.25 or 2.5.
    engine::Time::SetScale(1);
    // The exchange empties actors_ before the first Dispose, so nothing called from there finds a
    // half-disposed table.
    for (const auto& [index, actor] : std::exchange(actors_, {})) actor->Dispose(true);
    if (const auto stage = dvn::DvnManager::Existing()) stage->Init();
    BattleCache::Clear();
    // Without loaded settings the toggles hold no choice of the player's, and writing them would
    // overwrite the stored ones.
    if (!save_) return;
    save_->IsAuto = auto_->IsOn();
    save_->IsAutoSkill = autoUseSkill_->IsOn();
    save_->IsDouble = speed_->IsOn();
    save_->IsShowRaidLog = raidLogs_->IsOn();
    save_->Write();
    OptionUtil::SoundFlag = volume_->IsOn();
    OptionUtil::Save();
}

// Stops the old step before starting the new one, so two steps do not run side by side. The caller
// is often the running step itself, so a call to this belongs at the end of its work.
void BattleManager::Proceed(Routine step) {
    if (ending_) return;
    step_.Stop();
    step_ = engine::RoutineRunner::Start(this, std::move(step));
}

void BattleManager::End(Routine ending) {
    if (ending_) return;
    Proceed(std::move(ending));
    // Set after Proceed, which would otherwise refuse the ending. The check at the top makes the
    // first ending win: a Lose that arrives during a victory is dropped.
    ending_ = true;
    if (controls_->IsActiveSelf()) input_->Hide();
    wall_->SetActive(true);
    HidePopups();
}

void BattleManager::SetUpToggles() {
    auto_->onValueChanged = {this, [this](bool on) {
                                 if (!on) return Actor::ClearAutoTarget();
                                 input_->TakeOver();
                             }};
    volume_->onValueChanged = {this, [](bool on) { Kp::SoundManager::Instance()->Mute(!on); }};
    speed_->onValueChanged = {this, [](bool on) { engine::Time::SetScale(on ? SPEED_x2 : SPEED_x1); }};
    raidLogs_->onValueChanged = {this, [this](bool on) { logs_->SetActive(on); }};

    // Needs OptionUtil and save_ to be loaded, which OnStart does just before. The callbacks are
    // attached first, so they are in place for any change from here on.
    volume_->SetIsOn(OptionUtil::SoundFlag);
    Gate(*auto_, UNLOCK_RANK_AUTO, lockAuto_, save_->IsAuto);
    Gate(*autoUseSkill_, UNLOCK_RANK_AUTO, lockAutoUseSkill_, save_->IsAutoSkill);
    Gate(*speed_, UNLOCK_RANK_SPEED, lockSpeed_, save_->IsDouble);
    raidLogs_->SetIsOn(save_->IsShowRaidLog);
}

// Locks a toggle below the given rank. At rank 5, speed (2) is open while automatic play and
// automatic skills (8) are locked. A locked toggle starts off whatever was stored, and pressing it
// shows the notice instead of switching. A local battle has everything open.
void BattleManager::Gate(ToggleButton& toggle, int rank, const Handle<Node>& notice, bool stored) {
    const bool unlocked = engine_->IsLocal() || GameData::userData->rank >= rank;
    notice->SetActive(false);
    toggle.SetIsOn(unlocked && stored);
    if (unlocked) return;
    toggle.onPrevToggle = {
        this, [this, notice](bool, ToggleButton::CancelEventArgs& args) {
            args.Cancel = true;
            // They share one place.
            for (const auto& one : {lockSpeed_, lockAuto_, lockAutoUseSkill_}) one->SetActive(one == notice);
            // Without this, pressing the same lock at 0 and 0.7 seconds would hide the notice at
            // 1.0, after 0.3 seconds, instead of at 1.7.
            hidingLock_.Stop();
            hidingLock_ = engine::After(kLockNoticeSeconds, {notice, [notice] { notice->SetActive(false); }});
        }};
}

Routine BattleManager::BeginRoutine(BattleEngine::Entry entry) {
    // From here on, a scene that loads is one that replaces this.
    while (SceneControlHelper::IsLoading()) co_await engine::NextFrame();
    const Ref<Battle> response = co_await engine_->BattleBegin(entry);
    // BattleBegin has already told the player why. If it also began a scene change there is
    // nothing left to do; otherwise this scene has no battle to show and must be left.
    if (!response) {
        if (SceneControlHelper::IsLoading()) co_return;
        // During the tutorial there is no home to go to.
        if (GameData::loginData)
            Home();
        else
            SceneControlHelper::SceneChange(Kp::SceneID::TITLE);
        co_return;
    }
    const Battle::Data& data = *response->data;
    if (entry == BattleEngine::Entry::First)
        ready_->ShowBegin(data.items, data.questName, data.stageName);
    else
        ready_->ShowNext(data.items, data.waveCount, data.waveTotal);
    // Init hands over to LoadWave through Proceed, which replaces this step, so nothing may follow
    // it here.
    Init(response);
}

// Runs for each wave, not just the first. data_ has to be set before ShowWidgets, which reads it,
// and the reply is moved from last.
void BattleManager::Init(Ref<Battle> response) {
    battleId_ = response->battleId;
    data_ = response->data;
    ShowWidgets();
    RaidUpdate(*response);
    order_->Init();
    Proceed(LoadWave(std::move(response)));
}

void BattleManager::ShowWidgets() {
    const bool isRaid = data_->isMulti;
    wave_->Show(data_->waveCount, data_->waveTotal);
    wave_->SetActive(!isRaid);
    entrant_->SetActive(isRaid);
    timer_->SetActive(isRaid);
    raidLogs_->SetActive(isRaid);
    // The raid log follows the player's toggle, which SetUpToggles has set by now.
    logs_->SetActive(isRaid && raidLogs_->IsOn());
    reload_->SetActive(isRaid);
    reload_->interactable = false;
    cheer_->SetActive(false);
    continueButton_->SetActive(false);
}

Routine BattleManager::LoadWave(Ref<Battle> response) {
    // The list can have empty slots. They are dropped so that the layout fits the real number: two
    // enemies and a gap ask for a field for 2, not 3.
    const auto enemies = response->next->enemies.Where([](const auto& enemy) { return static_cast<bool>(enemy); });
    const bool hasBoss = std::ranges::any_of(enemies, [](const auto& enemy) {
        return enemy->type == Actor::EnemyType::Boss || enemy->type == Actor::EnemyType::MidBoss;
    });
    // Turns the callback of GetBattlePosition into something that can be awaited.
    const engine::Pending<Ref<BattlePosition>> field;
    AssetPackResources::GetBattlePosition(data_->bgName, static_cast<int>(enemies.size()), hasBoss, field.Setter());
    position_ = co_await field.Get();
    if (!position_) co_return End(BattleEngine::ShowUnexptectedErrorDialog());

    // The actors take their home places from position_, and LoadModel then walks the table built
    // here, so the order of these three is fixed.
    CreateActors(*response->next);
    const bool loaded = co_await LoadModel();
    if (loaded) co_await Open(response);
}

void BattleManager::CreateActors(const Battle::Update& state) {
    // The table is keyed by data.index, so a member and an enemy must not share an index; the
    // later one would replace the earlier.
    actors_.clear();
    const auto add = [this](Actor::Data data, bool isEnemy, int bank, int place) {
        const auto actor = MakeRef<Actor>(std::move(data), isEnemy, bank, hudContainer_);
        actor->home = position_->Place(isEnemy, place);
        actor->LoadIcons();
        actors_[actor->data.index] = actor;
    };
    // Enemies that do not use the enemy model type share the members' banks and are numbered after
    // the highest member index. With members 0 to 4, the first such enemy gets bank 5 and the next
    // 6. The members therefore have to be added first.
    int lastCharaBank = 0;
    for (const auto& member : state.members) {
        if (!member) continue;
        add(Actor::Data(*member), false, member->index, member->ordinal);
        lastCharaBank = std::max(lastCharaBank, member->index);
    }
    for (const auto& enemy : state.enemies) {
        if (!enemy) continue;
        const int bank = enemy->modelType == Actor::ModelType::Enemy ? enemy->index : ++lastCharaBank;
        // Enemy indices start at kFirstEnemyIndex, while places count from 0.
        add(Actor::Data(*enemy), true, bank, enemy->index - kFirstEnemyIndex);
    }
}

// Loads music, stage, camera and then the actors one by one, giving up with false at the first
// part that fails. It needs position_ and a filled actors_, and leaves modelCamera_ set for
// Celebrate.
Task<bool> BattleManager::LoadModel() {
    Kp::SoundManager::Instance()->PlayBgm(data_->bgmName);
    auto script = dvn::Run("Battle2/Init");
    if (!co_await script) co_return false;
    script = dvn::Run("Battle2/Bg", dvn::Args(data_->bgName));
    if (!co_await script) co_return false;

    const auto camera = dvn::Stage().MainCamera();
    camera->SetTransform(position_->camera.position, position_->camera.rotation, Vec3(1));
    camera->SetFov(static_cast<float>(position_->fieldOfView));
    modelCamera_ = camera->Camera();
    ready_->SetLoading(kStageProgress);

    for (const auto& [index, actor] : actors_) {
        const bool loaded = co_await actor->LoadModel();
        if (!loaded) co_return false;
        actor->ClearPosition();
        actor->ClearAngle();
        actor->Wait();
        if (!actor->data.items.empty()) actor->DropItems(actor->data.items);
        // The actors share the remaining 0.9 equally: with 6 of them each adds 0.15, which brings
        // the bar from 0.1 to 1.
        ready_->SetLoading(ready_->Loading() + (1 - kStageProgress) / static_cast<float>(actors_.size()));
    }
    // A second pass, so that no status or actor is shown before all the models are there. It runs
    // from the last entry of the table to the first.
    for (const auto& [index, actor] : actors_ | std::views::reverse) {
        actor->CreateStatus();
        actor->SetVisible(actor->IsOnField());
    }
    co_return true;
}

Routine BattleManager::Open(Ref<Battle> response) {
    // However quick the loading was, the banner stays until it can have been read.
    while (ready_->IsBeingRead()) co_await engine::NextFrame();
    std::vector<engine::RoutineHandle> arrivals;
    // The arrivals start behind the banner and get one frame before it is hidden, so the members
    // are already on the move when the field appears.
    for (const auto& member : SideOf(actors_, false)) arrivals.push_back(member->Arrival());
    co_await engine::NextFrame();
    ready_->SetLoading(1);
    ready_->Hide();
    controls_->SetActive(true);
    co_await AllOf(arrivals);

    // Waves 1 and 2 of the tutorial have a help page, tutorial_battle01 and tutorial_battle02;
    // later waves open without one.
    if (data_->isTutorial && data_->waveCount >= 1 && data_->waveCount <= kTutorialPages) {
        const auto help =
            Orsol::UI::TutorialDialog::CreateOkDialog("ヘルプ", {Format("tutorial_battle{0:D2}", data_->waveCount)});
        co_await help->ShowAndWait();
    }
    // The menu has been within reach since the arrivals, so help can have been called for already.
    co_await calling_;
    // In a raid where help can still be asked of both everyone and friends, the request is brought
    // up unprompted, and the wave waits until it is dealt with.
    if (raid_ && raid_->rescue && raid_->rescue->sendableAll && raid_->rescue->sendableFriend) {
        Rescue();
        co_await calling_;
    }
    // The opening reply is handled like any other: its result decides the next step, which
    // replaces this one.
    Effect(response);
}

Routine BattleManager::NextWaveRoutine() {
    // The pickups belong to the enemies, so they have to finish before Reenter disposes of them.
    co_await PickItems();
    co_await Reenter();
}

Routine BattleManager::Reenter() {
    ready_->SetLoading(0);
    ready_->Show();
    // Gives the loading screen a frame to appear before the field behind it is taken apart.
    co_await engine::NextFrame();
    // Emptying the table first means that other routines running meanwhile find no actors rather
    // than disposed ones. The HUD, scripts and templates go next, so that the coming wave is built
    // on a bare stage.
    for (const auto& [index, actor] : std::exchange(actors_, {})) actor->Dispose(actor->isEnemy);
    hudContainer_->DestroyChildren();
    dvn::Scripts().Remove();
    dvn::Stage().GetManager(dvn::Type::Template)->AllClear();
    co_await engine::NextFrame();
    // BattleBegin reads this argument, so it has to be written before BeginRoutine. Entry::Again
    // then makes the banner show the wave count instead of the quest's names.
    HandOverToResume();
    co_await BeginRoutine(BattleEngine::Entry::Again);
}

void BattleManager::HandOverToResume() const {
    // Replaces the whole argument, so nothing of the original entry is left beside the type and
    // the id.
    GameData::battle2Argument = {.Type = BattleBeginRequest::BattleType::Resume, .BattleId = battleId_};
}

}  // namespace orsol::battle2
