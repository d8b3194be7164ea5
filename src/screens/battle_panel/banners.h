#pragma once

#include "ui/battle/member_panel.h"

/// What the panel battle shows for a moment.
namespace orsol::battle {

/// Plays every tween on and below the node from its beginning.
void RestartTweens(const Node& node);

/// Starts hidden, and hides itself again after a time of the game's clock. Showing it anew restarts that time.
class TimedBanner : public Component {
public:
    void Hide() { SetActive(false); }
    bool IsShow() const { return GetNode().IsActiveSelf(); }

protected:
    void OnCreate() override { Hide(); }
    void ShowFor(float seconds);

private:
    engine::RoutineHandle hiding_;
};

class TurnWindow : public TimedBanner {
public:
    void Show(int turnCount);
    void Bind(Fields& f) override;

private:
    Handle<Text> turnCount_;
    Ref<engine::Template> effectTemplates_;
    Handle<Node> effect_;
};

class BossArrivalWindow : public TimedBanner {
public:
    void Show();
};

class SkillMessage : public TimedBanner {
public:
    void Show(const std::string& title, const std::string& message);
    void Bind(Fields& f) override;

private:
    Handle<Text> title_, message_;
};

using MessageWindow = SkillMessage;

class RaidPoint : public TimedBanner {
public:
    void Show(int point);
    void Bind(Fields& f) override { f("point", point_); }

private:
    Handle<Text> point_;
};

/// Shows the raid's log lines one after the other, and is hidden while there are none.
class RaidLogs : public Component {
public:
    void AddRange(const std::vector<std::string>& lines);
    void Hide() { SetActive(false); }

    void Bind(Fields& f) override { f("logText", logText_); }

private:
    void OnCreate() override { Hide(); }
    Routine Display();

    Handle<Text> logText_;
    std::deque<std::string> logs_;
    engine::RoutineHandle display_;
};

/// Covers the scene, with the team's line-up and a loading bar, while a battle, a wave or a team is prepared.
class Ready : public Component {
public:
    /// The bare cover.
    void Init();
    void ShowBattleBegin(const std::string& questName, const std::string& stageName, int teamIndex,
                         const MemberStatusList& members, Action finished = nullptr);
    void ShowNextWave(int waveCount, int waveTotal, int teamIndex, const MemberStatusList& members,
                      Action finished = nullptr);
    void ShowTeamChange(int teamIndex, const MemberStatusList& members, Action finished = nullptr);
    /// Closes the banner and runs `finished`, once for each showing.
    void Finish();

    bool IsLoading() const { return isLoading_; }
    float Loading() const { return loadingFillAmount_; }
    void SetLoading(float fill);
    void HideLoading() { progress_->SetActive(false); }

    void Bind(Fields& f) override;

private:
    void OnCreate() override { Init(); }
    void Show(Node& block, int teamIndex, const MemberStatusList& members, Action finished);

    Handle<Node> battleBegin_, nextWave_, teamChange_, team_, progress_;
    Handle<Text> questName_, stageName_, wave_, teamNo_;
    std::vector<Handle<Image>> loadingGauges_;
    Handle<MemberPanelList> memberPanels_;
    bool isLoading_ = false;
    float loadingFillAmount_ = 0;
    Action finished_;
};

/// A mark with an enemy's name, which springs up anew with each name.
class TargetCircle : public Component {
public:
    const std::string& EnemyName() const { return enemyName_->text; }
    void SetEnemyName(std::string name);

    void Bind(Fields& f) override { f("enemyName", enemyName_); }

private:
    Handle<Text> enemyName_;
};

}  // namespace orsol::battle
