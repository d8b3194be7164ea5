#pragma once

#include "screens/battle/actor.h"
#include "screens/battle/battle_engine.h"

class BattleSettingData;

namespace engine {
class Camera;
}

namespace orsol::battle2 {

class ActionOrder;
class Entrant;
class InputBoard;
class RaidLogs;
class RaidPoint;
class Timer;

/// Runs the battle scene. The server decides everything; this sends the player's intents and plays the answers back.
///
/// The battle is always at one step of its flow (loading, a turn, playback, an offer, an ending), and each step starts
/// the next. What the player asks for meanwhile runs beside it. Once an ending has begun, nothing else starts.
class BattleManager : public Component {
public:
    static constexpr int UNLOCK_RANK_SPEED = 2, UNLOCK_RANK_AUTO = 8;
    static constexpr float SPEED_x1 = 1.25f, SPEED_x2 = 2.5f;

    const ActorTable& Actors() const { return actors_; }
    const std::string& BattleId() const { return battleId_; }
    bool IsAuto() const { return auto_->IsOn(); }
    bool IsAutoUseSkill() const { return IsAuto() && autoUseSkill_->IsOn(); }
    /// The ready skill in the highest slot, or else the normal attack. A revival counts only when somebody has fallen.
    static int ChooseSkill(const Actor& member, const ActorTable& actors);
    /// What automatic play does with a member's turn.
    int AutomaticChoice(const Actor& member) const { return IsAutoUseSkill() ? ChooseSkill(member, actors_) : 0; }

    // The steps of the flow
    /// Builds the wave that the reply opens.
    void Init(Ref<Battle> response);
    void NextTurn(Ref<Battle> response) { Proceed(NextTurnRoutine(std::move(response))); }
    /// `skillIndex` is the automatic choice, or `InputBoard::kManual`.
    void Input(Ref<Actor> actor, int skillIndex);
    void MemberAction(Ref<Actor> actor, int skillIndex, int targetIndex);
    void EnemyAction(Ref<Actor> actor);
    void EndAction(Ref<Battle> response);
    /// Plays the reply back and goes on as its result says.
    void Effect(Ref<Battle> response) { Proceed(EffectRoutine(std::move(response))); }
    void NextWave() { Proceed(NextWaveRoutine()); }
    void Continue();
    void AfterContinue(Ref<Battle> response) { Proceed(AfterContinueRoutine(std::move(response))); }
    void PrevWin(Ref<Battle> response) { End(PrevWinRoutine(std::move(response))); }
    void Win() { End(WinRoutine()); }
    void Lose() { End(LoseRoutine()); }

    // What the player may ask for at any step
    void OnMenuButtonClicked();
    void OnReloadButtonClicked();
    void OnCheerButtonClicked();
    void OnCheeredFinished();
    void Rescue();
    void Entrant();
    void Retire();
    void Home();

    // For a test panel; see battle_test_controls.cpp
    void OnClickArrival();
    void OnClickAttack() { Demonstrate(&Actor::Attack); }
    void OnClickHeal() { Demonstrate(&Actor::Heal); }
    void OnClickRevive() { Demonstrate(&Actor::Revive); }
    void OnClickBuff() { Demonstrate(&Actor::Buff); }
    void OnClickDebuff() { Demonstrate(&Actor::Debuff); }
    void OnClickDamaged() { Demonstrate(&Actor::Damaged); }
    void OnClickWin() { Demonstrate(&Actor::Win); }
    void OnClickFlyText();
    void OnClickPlayEffect();
    void OnClickChangeMode(ModeType mode);
    Routine OnClickWinEffect();

    void Bind(Fields& f) override;

private:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

    /// Makes the routine the current step, from the next pass on.
    void Proceed(Routine step);
    void End(Routine ending);

    // Set-up and waves
    void SetUpToggles();
    void Gate(ToggleButton& toggle, int rank, const Handle<Node>& notice, bool stored);
    Routine BeginRoutine(BattleEngine::Entry entry);
    void ShowWidgets();
    Routine LoadWave(Ref<Battle> response);
    void CreateActors(const Battle::Update& state);
    Task<bool> LoadModel();
    Routine Open(Ref<Battle> response);
    Routine NextWaveRoutine();
    /// Takes the wave down and asks the server for the battle as it stands.
    Routine Reenter();
    void HandOverToResume() const;

    // Turns
    Routine NextTurnRoutine(Ref<Battle> response);
    void Refresh(const Battle::Update& state);
    Routine AwaitAction(Ref<Actor> actor, BattleEngine::Answer request);
    Routine EffectRoutine(Ref<Battle> response);

    // Playback
    Routine PlayActions(Ref<Battle> response);
    Routine ActionRoutine(Ref<Battle::Action> action);
    /// For an answer that does not bring the counts. A coin does not say how much gold it is.
    void CountChests(const List<int>& drops);
    Routine PlayEffect(Ref<Battle::Action> action);
    Routine FireBullets(Ref<Battle::Action> action, Ref<Actor> shooter);
    Routine PlayArrivals(Ref<Battle::Action> action);
    engine::RoutineHandle Enter(Actor& actor, int place);
    /// Both start their script inside the call and give its object, if there is one.
    static Task<Handle<Node>> CreateBullet(int no, SkillType type, Const::Element element);
    static Task<Handle<Node>> CreateExtensive(int effectId);

    // Endings
    Routine PrevWinRoutine(Ref<Battle> response);
    Routine WinRoutine();
    Routine LoseRoutine();
    Routine PickItems();
    void HideStatuses();
    void SayVictory() const;
    Routine Celebrate();
    void LeaveDecided();
    Routine ContinueRoutine();
    Routine SendContinue();
    Routine AfterContinueRoutine(Ref<Battle> response);
    Routine ShowContinueConfirmDialog();
    Routine ShowRaidContinueConfirmDialog();
    Routine ShowGemShortageDialog();
    Routine RetireRoutine();
    Routine RetireOrOfferAgain();

    // Raids
    /// Takes the reply's raid state and shows it.
    void RaidUpdate(const Battle& response);
    Routine ApplyReload(Ref<Battle::Raid::Reload> change);
    /// False when there is no answer, or it ends the battle.
    bool TakeRaidAnswer(const Ref<Battle>& response);
    Routine RefreshRaid(BattleEngine::Answer request);
    Routine RescueRoutine();
    Routine EntrantRoutine();
    Routine HideCheered();

    // Test controls
    void BindTestControls(Fields& f);
    void Demonstrate(Actor::Running (Actor::*motion)());
    Ref<Actor> ChosenActor() const;

    Handle<BattleEngine> engine_;
    Handle<ToggleButton> volume_, speed_, auto_, autoUseSkill_, raidLogs_;
    Handle<Node> lockSpeed_, lockAuto_, lockAutoUseSkill_;
    Handle<ActionOrder> order_;
    Handle<InputBoard> input_;
    Handle<Ready> ready_;
    Handle<Node> controls_, wall_, win_, lose_;
    Handle<Wave> wave_;
    Handle<Timer> timer_;
    Handle<battle2::Entrant> entrant_;
    Handle<RaidLogs> logs_;
    Handle<RaidPoint> point_;
    Handle<Button> reload_;
    Handle<engine::Tweener> cheered_;
    Handle<Node> cheer_, continueButton_, hudContainer_;

    ActorTable actors_;
    Handle<engine::Camera> modelCamera_;
    std::string battleId_;
    Ref<Battle::Data> data_;
    /// Absent outside raids.
    Ref<Battle::Raid> raid_;
    Ref<BattlePosition> position_;
    /// Absent until the settings have been read.
    Ref<BattleSettingData> save_;
    engine::RoutineHandle step_, steppingForward_, hidingCheered_, hidingLock_;
    /// What the player has asked for and the server has yet to answer; asking again changes nothing.
    engine::RoutineHandle refreshing_, cheering_, calling_, listing_, retiring_;
    bool ending_ = false;
    /// Since the last one that led on.
    int turnsInVain_ = 0;
    int flyTextCount_ = 0;
};

}  // namespace orsol::battle2
