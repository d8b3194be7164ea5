// The four commands, automatic play, and what follows from a turn's outcome.
#include "net/network_const.h"
#include "net/quest_endpoints.h"
#include "screens/battle_panel/auto_play.h"
#include "screens/battle_panel/battle_manager.h"
#include "screens/battle_panel/dialogs.h"
#include "ui/battle/battle_boxes.h"
#include "ui/battle/team_select.h"

namespace orsol::battle {

using namespace NetworkConst::ReturnCode;
using Orsol::UI::ConfirmDialog;

void BattleManager::OnAttackOrAutoAttackButtonClicked() { IsAuto() ? AutoAttack() : OnAttackButtonClicked(); }

void BattleManager::OnAttackButtonClicked() {
    PlayOk();
    BeginAttack();
    // The target is copied when the button is pressed, so choosing another enemy while the request
    // runs does not redirect the attack.
    SendCommand(CommandType::Attack,
                std::bind_front(NetworkAPI::BattleCommandAttack, BattleId, enemyContainer_->CurrentTargetIndex));
}

void BattleManager::UseSkill(int memberIndex, int skillIndex) {
    SendCommand(CommandType::Skill, std::bind_front(NetworkAPI::BattleCommandUseSkill, BattleId,
                                                    enemyContainer_->CurrentTargetIndex, memberIndex, skillIndex));
}

void BattleManager::OnRushButtonClicked() {
    if (!rushButton_->CanInvoke()) return;
    PlayOk();
    SendCommand(CommandType::Rush, std::bind_front(NetworkAPI::BattleCommandRush, BattleId));
}

void BattleManager::OnReloadButtonClicked() {
    PlayOk();
    Reload();
}

void BattleManager::AutoAttack(bool cancel) {
    // This is called again after each turn, by which time the player or a failed request may have
    // switched automatic play off.
    if (cancel || !IsAuto()) return;
    // The order of preference is a useful skill, then a rush, then a plain attack. Returning here
    // keeps it to one command per turn.
    if (const auto choice = IsAutoSkill() ? ChooseAutoSkill(memberStatusList_) : std::nullopt)
        return UseSkill(choice->member, choice->skill);
    const bool anyCanAct = std::ranges::any_of(memberStatusList_, [](const auto& member) { return member->CanAct(); });
    // A rush also needs a member who can act; the plain attack has no such condition and is the
    // fallback even when nobody can.
    IsAutoRush() && rushButton_->CanInvoke() && anyCanAct ? OnRushButtonClicked() : OnAttackButtonClicked();
}

// Locks the controls for the length of a turn. EndAttack is the counterpart and must follow on
// every path that lets the battle go on.
void BattleManager::BeginAttack() {
    memberContainer_->InactiveAll();
    rushCover_->SetActive(true);
    if (comboBurst_) comboBurst_->SetActive(false);
    attack_->interactable = false;
}

void BattleManager::EndAttack() {
    rushCover_->SetActive(false);
    if (comboBurst_) comboBurst_->SetActive(true);
    attack_->interactable = true;
    // Redraws each slot from its current status, which also undoes InactiveAll from BeginAttack.
    for (int slot = 0; slot < kMemberSlots; ++slot) memberContainer_->UpdateStatus(slot);
}

void BattleManager::SendCommand(CommandType type, Sender send) {
    ui_->ShowVeil();
    // Any error ends automatic play, also one that Retry then gets over. The stored setting stays.
    const auto watched = [this, send](ResponseCallback done) {
        send({this, [this, done](const ResponseData& response) {
                  if (!response.IsOk()) autoButton_->SetIsOn(false);
                  done(response);
              }});
    };
    Proceed(CommandRoutine(type, watched));
}

Routine BattleManager::CommandRoutine(CommandType type, Sender send) {
    const bool isSkill = type == CommandType::Skill, isAttack = type == CommandType::Attack;
    // The second argument names the refusal that should come back as a reply, so that it can be
    // explained below. An attack has none and passes plain CODE_OK.
    const Reply reply = co_await Send(send, isAttack  ? CODE_OK
                                            : isSkill ? CODE_BATTLE_CANT_USE_SKILL
                                                      : CODE_BATTLE_CANT_USE_RUSH);
    // The scene may have begun to close during the wait; nothing on it is touched then.
    if (IsLeaving()) co_return;
    // Both kinds of failure unlock the controls. Without a reply that is all; a refusal also tells
    // the player that the conditions are not met.
    if (!reply || reply.ReturnCode() != CODE_OK) {
        EndAttack();
        ui_->HideVeil();
        if (!reply) co_return;
        const auto box = Sized(ConfirmDialog::CreateOkDialog(
            isSkill ? "スキル使用" : "ゼルスバースト",
            Format("{0}の使用条件を満たしていません", isSkill ? "スキル" : "ゼルスバースト")));
        co_await box->ShowAndWait();
        co_return;
    }

    if (isSkill) memberContainer_->HideMemberDetail();
    RefreshRaid(reply->battleRaid);
    co_await PlayTurn(reply->battleCommand, isAttack);
    // Shown after the turn has played out, and only if the reply carries raid data.
    if (IsMulti && reply->battleRaid) raidPoint_->Show(reply->battleRaid->addPoint);
    // Must run before TakeOutcome: the offer to continue locks the controls again through
    // BeginAttack, and a later EndAttack would undo that.
    EndAttack();
    const auto end = reply->battleCommand->end;
    TakeOutcome(end);
    // Only an undecided battle goes on by itself. AutoAttack sends the next command, whose routine
    // ends here again, which makes the cycle of automatic play.
    if (end->result == Result::None) AutoAttack();
}

void BattleManager::Reload(std::optional<int> enemyToShow) {
    ui_->ShowVeil();
    Proceed(ReloadRoutine(enemyToShow));
}

Routine BattleManager::ReloadRoutine(std::optional<int> enemyToShow) {
    Sender send = std::bind_front(NetworkAPI::BattleCommandReload, BattleId);
    const Reply reply = co_await Send(send);
    if (IsLeaving()) co_return;
    if (!reply) co_return ui_->HideVeil();
    RefreshRaid(reply->battleRaid);
    co_await Hook(reply->battleCommand);
    const auto end = reply->battleCommand->end;
    TakeOutcome(end);
    // The conditions are shown only if the battle simply goes on; otherwise TakeOutcome has
    // already started the next step. The enemy is looked up after the reload, not before.
    if (!enemyToShow || end->result != Result::None) co_return;
    const auto list = BattleConditionInfoDialog::Create(
        BattleConditionInfoDialog::Describe(enemyStatusList_.at(*enemyToShow)->Conditions, true));
    co_await list->ShowAndWait();
}

void BattleManager::TakeOutcome(Ref<Command::End> end) {
    // A reload can find the party of a raid up again.
    if (end->result != Result::Continue) multiContinue_->SetActive(false);
    switch (end->result) {
        case Result::NextWave:
        case Result::NextTeam:
            // `true` lets the settings choose the team on the first attempt.
            return Proceed(ShowTeamSelectWindow(end, true));
        case Result::Win:
            return Win();
        case Result::Lose:
            return Lose();
        case Result::Continue:
            return ShowContinueDialog();
        default:
            // An undecided battle hands control back to the player. A reload gets here without an
            // EndAttack of its own, so it is called for both.
            EndAttack();
            ui_->HideVeil();
    }
}

/// After a refusal the window opens whatever the settings say, or the same choice would be sent for ever.
Routine BattleManager::ShowTeamSelectWindow(Ref<Command::End> end, bool mayChooseItself) {
    constexpr int kRetire = -1;
    const bool isNextWave = end->result == Result::NextWave;
    // Each kind of change has its own setting. SendContinue can pass a result that is neither, and
    // then the window opens in any case.
    const bool isAutomatic = isNextWave ? SaveData->IsAutoTeamSelectNextWave
                                        : end->result == Result::NextTeam && SaveData->IsAutoTeamSelectNextTeam;
    int team = end->currentTeamIndex;
    // Takes the current team without asking only if this is the first attempt, automatic play is
    // on and the matching setting is on.
    if (!(mayChooseItself && IsAuto() && isAutomatic)) {
        const engine::Pending<int> choice;
        const auto window = TeamSelect::Create(team, end->teams, end->currentWaveIndex, end->waves, teamCount_, false);
        window->IsInBattle = true;
        window->IsTutorial = isTutorial_;
        window->IsRaid = IsMulti;
        window->onBattleBeginClicked = choice.Setter();
        // Retiring travels through the same pending value as a team, told apart by -1, so team
        // indexes must not be negative.
        window->onRetireButtonClicked = {this, [choice] { choice.Set(kRetire); }};
        window->onBackHomeButtonClicked = {this, &BattleManager::ReturnHome};
        window->Show();
        team = co_await choice.Get();
    }

    if (team == kRetire) {
        co_await Retire();
    } else {
        Sender send = std::bind_front(NetworkAPI::BattleTeamChange, BattleId, team);
        const Reply reply = co_await Send(send);
        // A reply ends the matter here by resuming the battle; without one, control falls through
        // to the window below.
        if (reply) co_return Resume(isNextWave ? ReadyType::NextWave : ReadyType::TeamChange);
    }
    Proceed(ShowTeamSelectWindow(end, false));
}

}  // namespace orsol::battle
