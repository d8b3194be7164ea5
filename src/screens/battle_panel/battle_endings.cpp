// Victory, defeat, the offer to continue, and the ways of leaving.
#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "data/quest_util.h"
#include "data/user_data_util.h"
#include "kp/sound_manager.h"
#include "net/network_const.h"
#include "net/quest_endpoints.h"
#include "screens/battle_panel/battle_manager.h"
#include "ui/battle/battle_boxes.h"

namespace orsol::battle {
namespace {

using namespace Orsol::UI;

/// In real seconds, so that double speed does not cut the banners short.
constexpr float kWinSeconds = 1.6f, kLoseSeconds = 2.4f;
// Counted with Time::Delta, unlike the banner times above, which are waited out with RealSeconds.
constexpr float kMusicFadeSeconds = 1;

}  // namespace

void BattleManager::Win() { End(WinRoutine()); }
void BattleManager::Lose() { End(LoseRoutine()); }

void BattleManager::ReturnHome() { End(LeaveRoutine(true)); }

Routine BattleManager::WinRoutine() {
    // Started beside this routine and not awaited, so the music fades while the banner is up.
    StartRoutine(FadeOutBgmRoutine());
    SoundHelper::PlaySe(SoundHelper::SeID::BattleWin);
    ui_->ShowWin();
    co_await engine::RealSeconds(kWinSeconds);
    // Called directly once the time is up, so the player need not tap.
    OnWinClicked();
}

Routine BattleManager::LoseRoutine() {
    SoundHelper::PlaySe(SoundHelper::SeID::BattleLose);
    ui_->ChangeUIGroup(BattleUI::UIGroup::Simple);
    ui_->ShowLose();
    co_await engine::RealSeconds(kLoseSeconds);
    OnLoseClicked();
}

void BattleManager::OnWinClicked() { Leave(false); }
// Only a retreat goes home; an ordinary defeat leads on to the result, like a victory.
void BattleManager::OnLoseClicked() { Leave(isRetire_); }

Routine BattleManager::FadeOutBgmRoutine() {
    constexpr auto kMusic = Kp::SoundManager::Type::Bgm;
    const auto sound = Kp::SoundManager::Instance();
    for (float elapsed = 0; elapsed < kMusicFadeSeconds; elapsed += engine::Time::Delta()) {
        // Scales the volume the player has set: a quarter of the way through, 75% of it is left.
        sound->SetAudioSourceVolume(kMusic, sound->GetVolume(kMusic) * (1 - elapsed / kMusicFadeSeconds));
        co_await engine::NextFrame();
    }
    // The last pass of the loop usually stops a little above zero, so silence is set explicitly.
    sound->SetAudioSourceVolume(kMusic, 0);
}

void BattleManager::Leave(bool toHome) {
    // Only the first call starts the departure; later ones, such as a tap followed by the timeout,
    // do nothing.
    if (!std::exchange(isFinished_, true)) StartRoutine(LeaveRoutine(toHome));
}

Routine BattleManager::LeaveRoutine(bool toHome) {
    co_await ui_->CloseCurtain();
    SceneChange(toHome);
}

void BattleManager::SceneChange(bool toHome) {
    // The order matters: a tutorial returns to its control scene even if the player asked for
    // home, and a result is requested only if there is a battle id.
    if (isTutorial_)
        SceneControlHelper::SceneChange(Kp::SceneID::TUTORIALCONTROL);
    else if (toHome)
        GoHomeFromBattle();
    else if (!BattleId.empty())
        GoToBattleResult(BattleId);
    else
        // An encounter that was won before it began has no result to ask for; the board knows where things stand.
        SceneControlHelper::SceneChange(QuestUtil::PrepareResume(BattleId));
}

void BattleManager::ShowContinueDialog() { Proceed(ContinueRoutine()); }

Routine BattleManager::ContinueRoutine() {
    if (IsMulti) {
        // In a raid the veil is lifted, so that the fight stays visible behind the dialogs.
        ui_->HideVeil();
        multiContinue_->SetActive(true);
    }
    BeginAttack();
    if (HasContinueLimit && RemainingContinueCount == 0) {
        const auto notice = CreateNoContinueNotice();
        co_await notice->ShowAndWait();
        // With no continues left there was no choice to make, so `false` skips the question
        // whether the player is sure.
        co_await DeclineContinue(false);
        co_return;
    }

    const int gemCount = UserDataUtil::GetGemCount();
    const std::string limit =
        HasContinueLimit ? Format("\nコンティニュー可能回数：残り{0}回", RemainingContinueCount) : "";
    const auto offer = Sized(ConfirmDialog::CreateCancelOkDialog(
        "コンティニュー", Format("ジェム1個で、全チームHP満タンの状態で\n復活出来ます。\n"
                                 "コンティニューしますか？\n\n所持ジェム：{0}個{1}",
                                 gemCount, limit)));
    const DialogResult choice = co_await offer->ShowAndWait();
    if (!choice.IsPositive())
        co_await DeclineContinue(true);
    else if (gemCount < 1)
        co_await ShowGemShortageDialog();
    else
        co_await SendContinue();
}

/// A raid goes on without the player, who may stay and watch; any other battle is given up.
Routine BattleManager::DeclineContinue(bool hadChoice) {
    if (IsMulti) {
        const bool leaves = co_await AskToLeaveRaid();
        if (leaves) ReturnHome();
        // Staying leaves the controls locked and the notice up; a later reload with another
        // outcome takes the notice down through TakeOutcome.
        co_return;
    }
    if (hadChoice) {
        const auto question = Sized(ConfirmDialog::CreateNoYesDialog(
            "コンティニュー",
            "バトル中に獲得したアイテムやゴールドは\nGETできなくなります。\n\n本当によろしいですか？"));
        const DialogResult answer = co_await question->ShowAndWait();
        // A "no" goes back to the offer, so nothing is given up by a slip.
        if (!answer.IsPositive()) co_return ShowContinueDialog();
    }
    co_await Retire();
    // Retire returns without ending the battle if its request fails, and then the player is asked
    // again.
    ShowContinueDialog();
}

Routine BattleManager::SendContinue() {
    ui_->ShowVeil();
    multiContinue_->SetActive(false);
    Sender send = std::bind_front(NetworkAPI::BattleContinue, BattleId);
    const Reply reply = co_await Send(send, NetworkConst::ReturnCode::CODE_BATTLE_CONTINUE_COST_SHORTAGE);
    // A failed request repeats the offer, which also brings a raid's notice back. Any code other
    // than 0 is treated as too few gems.
    if (!reply) co_return ShowContinueDialog();
    if (reply.ReturnCode() != 0) co_return Proceed(ShowGemShortageDialog());

    const auto end = reply->battleCommand ? reply->battleCommand->end : nullptr;
    // Without an outcome the battle resumes at once. A win or defeat is taken as after a turn, and
    // anything else leads to choosing a team.
    if (!end)
        Resume(ReadyType::TeamChange);
    else if (end->result == Result::Win || end->result == Result::Lose)
        TakeOutcome(end);
    else
        Proceed(ShowTeamSelectWindow(end, true));
}

Routine BattleManager::ShowGemShortageDialog() {
    const auto box = Sized(ConfirmDialog::CreateOkDialog("ジェム不足", "ショップへ移動します"));
    co_await box->ShowAndWait();
    // The shop comes back to a new scene, which must not begin the encounter anew.
    GameData::battleArgument = {.Type = BattleBeginRequest::BattleType::Resume, .BattleId = BattleId};
    SceneControlHelper::PushScene(Kp::SceneID::SHOPGEMS);
}

Routine BattleManager::Retire() {
    ui_->ShowVeil();
    Sender send = std::bind_front(NetworkAPI::BattleRetire, BattleId, true);
    const Reply reply = co_await Send(send);
    // The battle is still on, so the caller decides what to show again.
    if (!reply) co_return;
    // Set before Lose, because OnLoseClicked reads it to choose home over the result.
    isRetire_ = true;
    Lose();
}

}  // namespace orsol::battle
