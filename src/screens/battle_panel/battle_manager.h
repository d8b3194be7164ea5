#pragma once

#include "app/battle_setting_data.h"
#include "app/sound_helper.h"
#include "data/battle_arguments.h"
#include "net/request_chain.h"
#include "screens/battle_panel/battle_ui.h"
#include "screens/battle_panel/effects.h"
#include "screens/battle_panel/enemy_panel.h"
#include "screens/battle_panel/member_detail.h"
#include "ui/battle/catalogs.h"
#include "ui/battle/hud_controls.h"

namespace orsol::battle {

/// Runs one panel battle of the map board; docs/panel_battle.md describes its flow. The server decides everything.
class BattleManager : public Component {
public:
    using Command = OrsolResponse::BattleCommand;
    using Result = Command::End::Result;

    /// Empty outside the battle's scene.
    static Handle<BattleManager> Instance();

    std::string BattleId;
    Ref<BattleSettingData> SaveData;
    Ref<OrsolResponse::BattleRescue> RescueData;
    bool IsMulti = false;
    std::string MultiPassphrase, QuestName, StageName;
    int RaidSeconds = 0;
    bool HasContinueLimit = false;
    int RemainingContinueCount = 0;

    /// Whether the next move is the player's, with nothing under way.
    bool IsWaiting() const { return !flow_ && !isEnding_; }
    const MemberStatusList& Members() const { return memberStatusList_; }
    const std::vector<Ref<EnemyStatus>>& Enemies() const { return enemyStatusList_; }

    // Commands: battle_commands.cpp
    void OnAttackOrAutoAttackButtonClicked();
    void OnAttackButtonClicked();
    void UseSkill(int memberIndex, int skillIndex);
    void OnRushButtonClicked();
    void OnReloadButtonClicked();
    /// Sends the command that automatic play chooses, if that is on.
    void AutoAttack(bool cancel = false);
    bool IsAuto() const { return autoButton_->IsOn(); }
    bool IsAutoSkill() const { return IsAuto() && autoSkillButton_->IsOn(); }
    bool IsAutoRush() const { return IsAuto() && autoRushButton_->IsOn(); }

    // What the panels show: battle_playback.cpp. Records beyond the slots are ignored.
    void UpdateMembers(const RefList<OrsolResponse::BattleMember>& members);
    void UpdateEnemies(const RefList<OrsolResponse::BattleEnemy>& enemies);
    int GetRushGauge() const { return rushButton_->GaugeValue(); }
    void ChangeRushGauge(int next);
    void AddRushGauge(int value) { ChangeRushGauge(GetRushGauge() + value); }
    void ApplyMemberDamage(int index, int damage, DamageType damageType, ElementType elementType, Vec2 position);
    void ApplyMemberRecovery(int index, int recovery, Vec2 position);
    void ApplyEnemyDamage(int index, int damage, DamageType damageType, ElementType elementType, Vec2 position);
    void ApplyEnemyRecovery(int index, int recovery, Vec2 position);
    void ApplyMemberCondition(int index, const Command::Detail::Action::Condition& condition, bool isBuff,
                              Vec2 position);
    void ApplyEnemyCondition(const Command::Detail::Action::Condition& condition, bool isBuff, Vec2 position);
    void AddDropItems(const List<int>& dropItems);
    void SetSkillMessage(const std::string& title, const std::string& message);

    // Endings: battle_endings.cpp
    void ShowContinueDialog();
    void ReturnHome();
    void OnWinClicked();
    void OnLoseClicked();

    // Panels, switches and dialogs: battle_menu.cpp
    void OnEnemyTargetChanged(int enemyIndex) { enemyContainer_->ChangeTarget(enemyIndex); }
    void OnMemberPanelClicked(int memberIndex);
    void OnUseSkillButtonClicked(int memberIndex, int skillIndex);
    void ShowMemberConditionInfoDialog(int index);
    void ShowEnemyConditionInfoDialog(int index);
    void OnPauseButtonClicked();
    void OnAutoButtonClicked();
    void OnAutoRushButtonClicked();
    void OnAutoSkillButtonClicked();
    void OnSpeedChangeButtonClicked();
    void OnVolumeButtonClicked();
    void OnRescueButtonClicked();
    void OnEntrantButtonClicked();
    /// Also writes the record.
    void ChangeSetting(bool BattleSettingData::*setting, bool on);
    bool IsShowElementCorrelation() const { return elementCorrelation_->IsActiveInHierarchy(); }
    void SetShowElementCorrelation(bool show) { elementCorrelation_->SetActive(show); }

    void Bind(Fields& f) override;

private:
    enum class ReadyType { BattleBegin, NextWave, TeamChange };
    enum class CommandType { Attack, Skill, Rush };
    using Sender = std::function<void(ResponseCallback)>;
    using Details = std::vector<Ref<Command::Detail>>;

    // The flow and the opening: battle_manager.cpp
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;
    /// Makes that routine the battle's one flow, in place of the present one. Does nothing once the battle is being
    /// left, so a flow need not ask whether a failed request has led away.
    void Proceed(Routine flow);
    /// Nothing starts after this flow.
    void End(Routine ending);
    bool IsLeaving() const;
    /// Empty when the player has closed an error, and when the battle proves to be won already: the victory has then
    /// begun. The code `refusal` comes back without a dialog.
    Task<Reply> Send(Sender send, int refusal = 0);
    Routine Enter(::BattleArgument argument, ReadyType type);
    void Resume(ReadyType type);
    Routine BattleBegin(Ref<OrsolResponse::BattleBegin> response, ReadyType type, Ref<OrsolResponse::BattleRaid> raid);
    Routine BuildPanels(Ref<OrsolResponse::BattleBegin> response);
    void ApplySettings();
    Routine LoadModelRoutine();
    Routine ArrivalRoutine();
    Routine StartFirstTurn(int waveCount, ReadyType type);

    // battle_commands.cpp
    /// Greys the row and bars the attack and burst buttons, or lifts that.
    void BeginAttack();
    void EndAttack();
    void SendCommand(CommandType type, Sender send);
    Routine CommandRoutine(CommandType type, Sender send);
    /// Fetches the battle's state. Afterwards it lists the conditions of that enemy, if one is given.
    void Reload(std::optional<int> enemyToShow = std::nullopt);
    Routine ReloadRoutine(std::optional<int> enemyToShow);
    void TakeOutcome(Ref<Command::End> end);
    Routine ShowTeamSelectWindow(Ref<Command::End> end, bool mayChooseItself);

    // battle_playback.cpp
    Routine PlayTurn(Ref<Command> command, bool showsTurn);
    Routine Hook(Ref<Command> command);
    Routine PlayDetails(Details details, Ref<Command::End> end);
    void PlayDetail(const Command::Detail& detail);
    void PlayAction(const Command::Detail::Action& action);
    /// Empty for a slot that holds nobody.
    Handle<CombatantPanel> PanelOf(bool isEnemy, int index) const;
    Vec2 NextMarkPosition(const CombatantPanel& panel);

    // battle_endings.cpp
    void Win();
    void Lose();
    Routine WinRoutine();
    Routine LoseRoutine();
    Routine FadeOutBgmRoutine();
    void Leave(bool toHome);
    Routine LeaveRoutine(bool toHome);
    void SceneChange(bool toHome);
    Routine ContinueRoutine();
    Routine DeclineContinue(bool hadChoice);
    Routine SendContinue();
    Routine ShowGemShortageDialog();
    /// The defeat has begun when it ends, unless the server has refused.
    Routine Retire();

    // battle_menu.cpp
    void Flip(StateButton& button, StateButton& twin, bool BattleSettingData::*setting);
    void RefreshRaid(const Ref<OrsolResponse::BattleRaid>& raid);
    Routine RaidTimerRoutine();
    /// Also brings the raid's state up to date. It is not worth an error dialog: a failure gives nothing.
    Task<Ref<OrsolResponse::BattleEntrantList>> FetchEntrants();
    Routine ShowRescueDialog();
    Routine ShowEntrantDialog();
    /// Runs a routine that the settings dialog or a HUD button asks for, one at a time.
    void OpenRaidDialog(Routine dialog);
    Routine ShowBattleSettingDialog();
    Routine RetireFromSettings();
    Routine ConfirmSkill(int memberIndex, int skillIndex);

    Handle<BattleUI> ui_;
    Handle<BattleUISwitcher> uiSwitcher_;
    std::vector<Handle<SkillMessage>> skillMessages_;
    Handle<DropItemContainer> dropItemContainer_;
    Handle<WaveCountContainer> waveCountContainer_;
    Handle<AttackButton> attackButton_;
    Handle<RushButton> rushButton_;
    Handle<MemberContainer> memberContainer_;
    Handle<EnemyContainer> enemyContainer_;
    Handle<VolumeButton> volumeButton_;
    Handle<SpeedChangeButton> speedChangeButton_, speedChangeButtonSimple_;
    Handle<AutoButton> autoButton_, autoButtonSimple_;
    Handle<AutoRushButton> autoRushButton_, autoRushButtonSimple_;
    Handle<AutoSkillButton> autoSkillButton_, autoSkillButtonSimple_;
    Handle<Node> elementCorrelation_, rushCover_, pauseButton_, multiContinue_;
    Handle<Text> raidCount_, raidTimer_;
    Handle<RaidPoint> raidPoint_;
    Handle<RaidLogs> raidLogs_;
    Handle<Image> background_, plainBackground_;
    Handle<Button> attack_;
    std::vector<Vec2> lightEffectPositions_;

    MemberStatusList memberStatusList_;
    std::vector<Ref<EnemyStatus>> enemyStatusList_;
    Handle<ComboBurst> comboBurst_;
    engine::RoutineHandle flow_, raidCountdown_, raidDialog_;
    int teamCount_ = 0, marksShown_ = 0;
    bool isTutorial_ = false, isRetire_ = false;
    /// The first is set as an ending begins, the second once its banner has given way to the leaving.
    bool isEnding_ = false, isFinished_ = false;
};

}  // namespace orsol::battle
