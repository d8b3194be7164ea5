// Victory, defeat, the offer to continue, and the ways of leaving.
#include "app/now_loading.h"
#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "data/user_data_util.h"
#include "engine/render/camera.h"
#include "kp/sound_manager.h"
#include "screens/battle/action_order.h"
#include "screens/battle/battle_manager.h"
#include "screens/battle/party_dialogs.h"
#include "screens/battle/raid_widgets.h"
#include "ui/battle/battle_boxes.h"

namespace orsol::battle2 {
namespace {

using namespace Orsol::UI;

constexpr float kCameraSeconds = 1, kWinBannerSeconds = 2, kLoseBannerSeconds = 4;
constexpr float kLookHeight = 0.5f;

/// Swings around the origin: the direction along the great circle, the distance evenly.
Vec3 Swing(Vec3 from, Vec3 to, float t) {
    // Slerp from the identity gives the part t of the turn between the two directions, and Lerp
    // gives the distance separately. Halfway between points 4 and 6 away from the origin and 90
    // degrees apart, the result is 45 degrees round at distance 5. Neither point may be the
    // origin, as a zero vector has no direction.
    const Quat turn = engine::Slerp(Quat(1, 0, 0, 0), engine::FromToRotation(from, to), t);
    return turn * engine::Normalize(from) * engine::Lerp(glm::length(from), glm::length(to), t);
}

}  // namespace

// Awaits WinRoutine directly instead of calling Win(): this already runs as the ending, and End
// returns at once when ending_ is set.
Routine BattleManager::PrevWinRoutine(Ref<Battle> response) {
    co_await PlayActions(response);
    co_await engine::NextFrame();
    co_await WinRoutine();
}

// Starts all the pickups before waiting for them, so they run together and the wait lasts as long
// as the longest one.
Routine BattleManager::PickItems() {
    std::vector<engine::RoutineHandle> picking;
    for (const auto& enemy : SideOf(actors_, true)) picking.push_back(enemy->PickItems());
    co_await AllOf(picking);
}

void BattleManager::HideStatuses() {
    Actor::ClearAutoTarget();
    for (const auto& [index, actor] : actors_) {
        actor->SetVisibleStatus(false);
        actor->HideTarget();
    }
}

Routine BattleManager::WinRoutine() {
    // A retire can find the battle won while a wave is loading; there is nothing to show then.
    if (ready_->GetNode().IsActiveSelf()) co_return LeaveDecided();
    logs_->Hide();
    HideStatuses();
    for (const auto& [index, actor] : actors_) actor->Inactive();
    co_await PickItems();

    Kp::SoundManager::Instance()->SetAudioSourceVolume(Kp::SoundManager::Type::Bgm, 0);
    SoundHelper::PlaySe(SoundHelper::SeID::BattleWin);
    // Brings a doubled speed of 2.5 back to 1.25, so the celebration runs at the same pace
    // whichever way speed_ is set.
    engine::Time::SetScale(SPEED_x1);
    controls_->SetActive(false);
    SayVictory();
    co_await Celebrate();
    win_->SetActive(true);
    co_await engine::Seconds(kWinBannerSeconds);
    LeaveDecided();
}

// The actor whose turn it was speaks. If that is an enemy or nobody, a random member with an
// ordinal below kFallenOrdinal does, and failing that, whoever has index 0. Without such an actor
// nothing is said.
void BattleManager::SayVictory() const {
    auto speaker = FindActor(actors_, order_->CurrentIndex());
    if (!speaker || speaker->isEnemy) {
        auto members = SideOf(actors_, false);
        std::erase_if(members, [](const auto& member) { return member->data.ordinal >= kFallenOrdinal; });
        speaker = members.empty() ? FindActor(actors_, 0) : members[engine::Random::Range(0, int(members.size()))];
    }
    if (!speaker) return;
    Kp::SoundManager::Instance()->PlayVoice(speaker->data.textureId,
                                            Format("battle_4_{0}", engine::Random::Range(0, 2)));
}

/// Brings the camera round to the party, which then cheers.
Routine BattleManager::Celebrate() {
    Vec3 party(0);
    // The mean is taken over the places and not over the members, so the camera aims at the same
    // spot however many are left.
    for (const auto& place : position_->members) party += place.position / float{BattlePosition::kMemberPlaces};
    party.y = kLookHeight;
    const Handle<Node> camera = modelCamera_->GetNode();
    const Vec3 start = camera->Position();
    const Quat facing = camera->Rotation();
    for (float elapsed = 0;; elapsed += engine::Time::Delta()) {
        const float t = elapsed / kCameraSeconds;
        // From t = 1 on the end position is taken as it stands, so a long last frame (say t =
        // 1.03) does not overshoot. The loop tests for the end after setting the pose, so the
        // camera comes to rest exactly on winCamera.
        camera->SetPosition(t < 1 ? Swing(start, position_->winCamera, t) : position_->winCamera);
        camera->LookAt(party);
        // LookAt has just set the full turn toward the party, and this blends into it from the
        // starting rotation at twice the pace of the move. At t = 0.25 the camera has turned
        // halfway; at t = 0.5 it faces the party.
        camera->SetRotation(engine::Slerp(facing, camera->Rotation(), 2 * t));
        if (t >= 1) break;
        co_await engine::NextFrame();
    }
    std::vector<engine::RoutineHandle> cheering;
    for (const auto& member : SideOf(actors_, false))
        if (member->IsOnField()) cheering.push_back(member->Win());
    co_await AllOf(cheering);
}

Routine BattleManager::LoseRoutine() {
    // A retire can come while a wave is loading.
    ready_->SetActive(false);
    HideStatuses();
    co_await engine::NextFrame();
    SoundHelper::PlaySe(SoundHelper::SeID::BattleLose);
    engine::Time::SetScale(SPEED_x1);
    controls_->SetActive(false);
    lose_->SetActive(true);
    co_await engine::Seconds(kLoseBannerSeconds);
    ::NowLoading::Instance()->IsDisabled = false;
    GoToBattleResult(battleId_);
}

// The app's loading overlay, which OnCreate disabled for this scene, has to be enabled again
// before the next scene loads.
void BattleManager::LeaveDecided() {
    ::NowLoading::Instance()->IsDisabled = false;
    if (data_->isTutorial)
        SceneControlHelper::SceneChange(Kp::SceneID::TUTORIALCONTROL);
    else
        GoToBattleResult(battleId_);
}

void BattleManager::Home() {
    GoHomeFromBattle();
    ::NowLoading::Instance()->IsDisabled = false;
    // The running step stops, and with ending_ set, Proceed turns away a step that a late answer
    // would start.
    step_.Stop();
    ending_ = true;
}

// Runs beside step_ rather than through Proceed, so the battle goes on until the server has
// answered. The answer can then stop step_ without stopping the retire itself.
void BattleManager::Retire() {
    if (!retiring_ && !ending_) retiring_ = StartRoutine(RetireRoutine());
}

Routine BattleManager::RetireRoutine() {
    const Ref<Battle> response = co_await engine_->BattleRetire(battleId_);
    // No answer leaves the battle where it was, and the player may ask again.
    if (!response) co_return;
    if (response->result == Battle::Result::Win)
        PrevWin(response);
    else
        Lose();
}

// Waits inside step_ for a routine outside it. When the retire succeeds, End stops step_ and this
// routine with it. The last line is for a request that came to nothing: the offer returns, unless
// a scene change is under way.
Routine BattleManager::RetireOrOfferAgain() {
    Retire();
    co_await retiring_;
    if (!SceneControlHelper::IsLoading()) Continue();
}

void BattleManager::Continue() {
    // One assignment serves both: reload becomes usable and the continue button appears.
    // SendContinue takes both back in the same way.
    if (raid_) continueButton_->SetActive(reload_->interactable = true);
    // It would be spent on nobody.
    cheer_->SetActive(false);
    Proceed(ContinueRoutine());
}

Routine BattleManager::ContinueRoutine() {
    // With no continues remaining the offer is not made at all: a raid asks whether to leave, any
    // other battle is retired.
    if (data_->hasContinueLimit && data_->remainingContinue <= 0) {
        const auto notice = CreateNoContinueNotice();
        co_await notice->ShowAndWait();
        if (raid_)
            co_await ShowRaidContinueConfirmDialog();
        else
            co_await RetireOrOfferAgain();
        co_return;
    }

    const int gems = UserDataUtil::GetGemCount();
    const std::string limit =
        data_->hasContinueLimit ? Format("\nコンティニュー可能回数：残り{0}回", data_->remainingContinue) : "";
    const auto offer = Sized(ConfirmDialog::CreateCancelOkDialog(
        "コンティニュー",
        Format("ジェム1個で、全メンバーの\nHPと行動ゲージが満タン、全スキル使用可能\nの状態で復活出来ます。\n"
               "コンティニューしますか？\n\n所持ジェム：{0}個{1}",
               gems, limit)));
    const DialogResult choice = co_await offer->ShowAndWait();

    // The choice is looked at before the gems, so the shortage dialog is for a player who accepted
    // with 0 gems, not for one who declined. With 1 gem the request goes out, and the server may
    // still answer that the cost is not covered.
    if (raid_ && !choice.IsPositive())
        co_await ShowRaidContinueConfirmDialog();
    else if (!choice.IsPositive())
        co_await ShowContinueConfirmDialog();
    else if (gems < 1)
        co_await ShowGemShortageDialog();
    else
        co_await SendContinue();
}

Routine BattleManager::SendContinue() {
    continueButton_->SetActive(reload_->interactable = false);
    const Ref<Battle> response = co_await engine_->BattleContinue(battleId_);
    if (!response) {
        if (!SceneControlHelper::IsLoading()) Continue();
    } else if (response->result == Battle::Result::Continue) {
        co_await ShowGemShortageDialog();
    } else if (response->result == Battle::Result::Win || response->result == Battle::Result::Lose) {
        // There is no ending routine to play, so End is not used. The flag keeps other answers
        // from starting a step while the scene changes.
        ending_ = true;
        LeaveDecided();
    } else {
        AfterContinue(response);
    }
}

Routine BattleManager::AfterContinueRoutine(Ref<Battle> response) {
    RaidUpdate(*response);
    // data_ dates from the start of the wave, and the next offer reads the count from it. An
    // answer without data leaves the old count standing.
    if (response->data) data_->remainingContinue = response->data->remainingContinue;
    co_await PlayActions(response);
    NextTurn(response);
}

Routine BattleManager::ShowContinueConfirmDialog() {
    const auto box = CreateRetireConfirmation(data_->isCorridor);
    const DialogResult choice = co_await box->ShowAndWait();
    if (choice.IsPositive())
        co_await RetireOrOfferAgain();
    else
        Continue();
}

Routine BattleManager::ShowRaidContinueConfirmDialog() {
    // Staying ends this step without a successor; the offer can be opened again through the
    // Continue handler.
    const bool leaves = co_await AskToLeaveRaid();
    if (leaves) Home();
}

Routine BattleManager::ShowGemShortageDialog() {
    const auto box = Sized(ConfirmDialog::CreateCancelOkDialog("ジェム不足", "ショップへ移動します"));
    const DialogResult choice = co_await box->ShowAndWait();
    // Done before either branch, so that the next BattleBegin resumes this battle instead of using
    // what the argument named before.
    HandOverToResume();
    if (choice.IsPositive())
        SceneControlHelper::PushScene(Kp::SceneID::SHOPGEMS);
    else
        Continue();
}

}  // namespace orsol::battle2
