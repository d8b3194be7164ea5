// What the player can open or switch besides giving commands, and the raid's clock.
#include "app/option_util.h"
#include "net/quest_endpoints.h"
#include "screens/battle_panel/battle_manager.h"
#include "screens/battle_panel/dialogs.h"
#include "ui/battle/raid_dialogs.h"

namespace orsol::battle {

void BattleManager::OnMemberPanelClicked(int memberIndex) {
    PlayOk();
    memberContainer_->ShowMemberDetail(memberIndex);
}

void BattleManager::OnUseSkillButtonClicked(int memberIndex, int skillIndex) {
    // With confirmation on, the dialog opens even for a skill that cannot be used now, and is told
    // so. Without it, such a tap is dropped before any sound.
    if (SaveData->IsSkillConfirm) return Proceed(ConfirmSkill(memberIndex, skillIndex));
    if (!memberStatusList_.at(memberIndex)->CanInvokeSkill(skillIndex)) return;
    PlayOk();
    UseSkill(memberIndex, skillIndex);
}

Routine BattleManager::ConfirmSkill(int memberIndex, int skillIndex) {
    const auto member = memberStatusList_.at(memberIndex);
    // The icon arrives through a callback. Pending turns that into something the routine can
    // await, so the dialog is created with its picture at hand.
    const engine::Pending<Ref<Sprite>> picture;
    member->GetSkillLargeIcon(skillIndex, picture.Setter());
    const Ref<Sprite> icon = co_await picture.Get();
    PlayOk();
    const auto dialog =
        BattleUseSkillDialog::Create(icon, member->Skills.at(skillIndex).value(), member->CanInvokeSkill(skillIndex));
    const Orsol::UI::DialogResult choice = co_await dialog->ShowAndWait();
    if (choice.IsPositive()) UseSkill(memberIndex, skillIndex);
}

void BattleManager::ShowMemberConditionInfoDialog(int index) {
    PlayOk();
    const auto rows = BattleConditionInfoDialog::Describe(memberStatusList_.at(index)->Conditions, false);
    BattleConditionInfoDialog::Create(rows)->Show();
}

void BattleManager::ShowEnemyConditionInfoDialog(int index) {
    PlayOk();
    // A member's conditions are read from its local status, but an enemy's are listed after the
    // battle's state has been fetched afresh.
    Reload(index);
}

void BattleManager::OnPauseButtonClicked() {
    PlayOk();
    // As the battle's flow, the open dialog makes IsWaiting() false, which also holds back the
    // reload at the end of the raid's time.
    Proceed(ShowBattleSettingDialog());
}

Routine BattleManager::ShowBattleSettingDialog() {
    const auto dialog = BattleSettingDialog::Create();
    // The rescue and entrant dialogs open beside this one, in raidDialog_. Retiring goes through
    // Proceed instead, which stops this flow and its wait below.
    dialog->onRescueButtonClicked = {this, &BattleManager::OnRescueButtonClicked};
    dialog->onEntrantButtonClicked = {this, &BattleManager::OnEntrantButtonClicked};
    dialog->onRetireButtonClicked = {this, [this] { Proceed(RetireFromSettings()); }};
    dialog->onBackHomeButtonClicked = {this, &BattleManager::ReturnHome};
    co_await dialog->ShowAndWait();
}

Routine BattleManager::RetireFromSettings() {
    co_await Retire();
    // Still being here means that the server has refused, so the veil is lifted and the settings
    // come back.
    if (IsLeaving()) co_return;
    ui_->HideVeil();
    Proceed(ShowBattleSettingDialog());
}

void BattleManager::ChangeSetting(bool BattleSettingData::*setting, bool on) {
    (*SaveData).*setting = on;
    // Written at once, because ApplySettings loads the record again at each wave and team and
    // would otherwise put the switch back.
    SaveData->Write();
}

void BattleManager::OnAutoButtonClicked() {
    PlayOk();
    autoButton_->SetIsOn(!autoButton_->IsOn());
    ChangeSetting(&BattleSettingData::IsAuto, autoButton_->IsOn());
}

void BattleManager::OnAutoRushButtonClicked() {
    Flip(*autoRushButton_, *autoRushButtonSimple_, &BattleSettingData::IsAutoRush);
}

void BattleManager::OnAutoSkillButtonClicked() {
    Flip(*autoSkillButton_, *autoSkillButtonSimple_, &BattleSettingData::IsAutoSkill);
}

void BattleManager::OnSpeedChangeButtonClicked() {
    Flip(*speedChangeButton_, *speedChangeButtonSimple_, &BattleSettingData::IsDouble);
}

// The twin is given the first button's new state and is not flipped itself, so the two agree
// afterwards even if they differed before.
void BattleManager::Flip(StateButton& button, StateButton& twin, bool BattleSettingData::*setting) {
    PlayOk();
    button.SetIsOn(!button.IsOn());
    twin.SetIsOn(button.IsOn());
    ChangeSetting(setting, button.IsOn());
}

void BattleManager::OnVolumeButtonClicked() {
    PlayOk();
    volumeButton_->SetIsOn(OptionUtil::ToggleSound());
}

void BattleManager::RefreshRaid(const Ref<OrsolResponse::BattleRaid>& raid) {
    // Replies may come without raid data, and the last known state then stays.
    if (!IsMulti || !raid) return;
    RescueData = raid->rescue;
    // RaidTimerRoutine counts this same field down, so each reply that carries raid data sets the
    // clock right without restarting the routine.
    RaidSeconds = raid->seconds;
    raidCount_->text = Format("{0}/{1}", raid->count, raid->maxCount);
    raidLogs_->AddRange(raid->logs);
}

/// Once the time is up it asks the server how the raid has ended, but only between turns: an answer in mid-turn would
/// lift the veil. A reply that comes meanwhile may give it more time.
Routine BattleManager::RaidTimerRoutine() {
    // From 1 the clock shows and waits at 1 and at 0, and at -1 the time is up. It then looks once
    // a frame until no flow and no raid dialog is running.
    while (RaidSeconds >= 0 || !IsWaiting() || raidDialog_) {
        if (RaidSeconds < 0) {
            co_await engine::NextFrame();
            continue;
        }
        // Hours and minutes are shown, without seconds: 3725 gives 01:02.
        raidTimer_->text = Format("{0:D2}:{1:D2}", RaidSeconds / 3600, RaidSeconds / 60 % 60);
        co_await engine::RealSeconds(1);
        --RaidSeconds;
    }
    // With this routine over, the next BattleBegin that brings raid data can start a new
    // countdown.
    Reload();
}

void BattleManager::OnRescueButtonClicked() { OpenRaidDialog(ShowRescueDialog()); }
void BattleManager::OnEntrantButtonClicked() { OpenRaidDialog(ShowEntrantDialog()); }

void BattleManager::OpenRaidDialog(Routine dialog) {
    // The dialog runs outside flow_, so a turn can go on meanwhile. A second request is dropped
    // while one is open.
    if (!IsMulti || raidDialog_ || IsLeaving()) return;
    PlayOk();
    raidDialog_ = StartRoutine(std::move(dialog));
}

Task<Ref<OrsolResponse::BattleEntrantList>> BattleManager::FetchEntrants() {
    Sender send = std::bind_front(NetworkAPI::BattleEntrantList, BattleId);
    // kAnyReturnCode lets every refusal come back without a dialog, and the next line turns it
    // into an empty result.
    const Reply reply = co_await Send(send, kAnyReturnCode);
    if (!reply || reply.ReturnCode() != 0) co_return nullptr;
    RefreshRaid(reply->battleRaid);
    co_return reply->battleEntrant;
}

// BattleBegin awaits this inside the flow when a raid is first entered, while the button runs it
// in raidDialog_.
Routine BattleManager::ShowRescueDialog() {
    // A wait that was named earlier has gone on since.
    if (RescueData && (!RescueData->sendableAll || !RescueData->sendableFriend)) co_await FetchEntrants();
    // The fetch may have found the battle already won, and Send has then begun the victory, over
    // which no dialog should open.
    if (IsLeaving()) co_return;
    const RescueDialog::Raid raid{QuestName, StageName, MultiPassphrase};
    const auto dialog = RescueDialog::Create(raid, RescueData ? *RescueData : OrsolResponse::BattleRescue());
    const std::optional<RescueDialog::Audience> audience = co_await RescueDialog::Ask(dialog);
    if (!audience) co_return;
    Sender send = std::bind_front(NetworkAPI::BattleRescue, BattleId, audience->all, audience->friends);
    const Reply reply = co_await Send(send);
    if (!reply) co_return;
    RefreshRaid(reply->battleRaid);
    co_await RescueDialog::ShowCompleted();
}

Routine BattleManager::ShowEntrantDialog() {
    const Ref<OrsolResponse::BattleEntrantList> entrants = co_await FetchEntrants();
    if (entrants) EntrantDialog::Create(*entrants)->Show();
}

}  // namespace orsol::battle
