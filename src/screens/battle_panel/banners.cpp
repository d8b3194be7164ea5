/*
 * Drives the panel battle's passing displays. The timed banners set their texts and then go
 * through TimedBanner::ShowFor, which holds the one timer that hides them. RaidLogs works through
 * a queue with a routine of its own, and Ready has no timer at all: it stays up until Finish is
 * called.
 */
#include "screens/battle_panel/banners.h"

#include "app/sound_helper.h"

namespace orsol::battle {
namespace {

constexpr float kTurnSeconds = 0.7f, kBossSeconds = 2, kMessageSeconds = 1, kPointSeconds = 2, kLogSeconds = 2;
constexpr std::string_view kTeamLetters = "ABC";

}  // namespace

ENGINE_COMPONENT(TurnWindow);
ENGINE_COMPONENT(BossArrivalWindow);
ENGINE_COMPONENT(SkillMessage);
// The battle2 namespace has a RaidPoint and a RaidLogs too, so these are registered under names of
// their own.
ENGINE_COMPONENT_AS(RaidPoint, "PanelRaidPoint");
ENGINE_COMPONENT_AS(RaidLogs, "PanelRaidLogs");
ENGINE_COMPONENT_AS(Ready, "PanelReady");
ENGINE_COMPONENT(TargetCircle);

void RestartTweens(const Node& node) {
    for (const auto& tween : node.GetAllInChildren<engine::Tweener>()) tween->Restart();
}

void TimedBanner::ShowFor(float seconds) {
    // Without this an earlier timer would hide the new showing too soon: points shown again after
    // 1.5 seconds would vanish at 2 instead of 3.5.
    hiding_.Stop();
    SetActive(true);
    RestartTweens(GetNode());
    hiding_ = engine::After(seconds, {this, &TimedBanner::Hide});
}

void TurnWindow::Bind(Fields& f) {
    f("turnCount", turnCount_);
    f("effectTemplates", effectTemplates_);
}

void TurnWindow::Show(int turnCount) {
    SoundHelper::PlaySe(SoundHelper::SeID::BattleTurn);
    turnCount_->text = Format("ターン<size=100>{0}</size>", turnCount);
    // An effect left from the turn before is removed first, so that two never overlap.
    if (effect_) effect_->DestroyNow();
    ShowFor(kTurnSeconds);
    effect_ = effectTemplates_->Instantiate(GetNode());
}

void BossArrivalWindow::Show() {
    SoundHelper::PlaySe(SoundHelper::SeID::BattleBossArrival);
    ShowFor(kBossSeconds);
}

void SkillMessage::Bind(Fields& f) {
    f("title", title_);
    f("message", message_);
}

void SkillMessage::Show(const std::string& title, const std::string& message) {
    title_->text = title;
    message_->text = message;
    ShowFor(kMessageSeconds);
}

void RaidPoint::Show(int point) {
    point_->text = Format("貢献度 <color=lime>+{0}pt</color>", point);
    ShowFor(kPointSeconds);
}

void RaidLogs::AddRange(const std::vector<std::string>& lines) {
    logs_.insert(logs_.end(), lines.begin(), lines.end());
    // A running Display picks up the added lines by itself, since it checks the queue after each
    // pause. A second one would overwrite the text and pop lines it had not shown.
    if (!display_ && !logs_.empty()) display_ = engine::RoutineRunner::StartNow(this, Display());
}

Routine RaidLogs::Display() {
    SetActive(true);
    // A line leaves the queue only after its time is up, so lines added meanwhile wait behind it.
    // Three lines take six seconds in all.
    for (; !logs_.empty(); logs_.pop_front()) {
        logText_->text = logs_.front();
        co_await engine::Seconds(kLogSeconds);
    }
    Hide();
}

void Ready::Bind(Fields& f) {
    f("battleBegin", battleBegin_);
    f("questName", questName_);
    f("stageName", stageName_);
    f("nextWave", nextWave_);
    f("wave", wave_);
    f("teamChange", teamChange_);
    f("loadingGauges", loadingGauges_);
    f("team", team_);
    f("progress", progress_);
    f("teamNo", teamNo_);
    f("memberPanels", memberPanels_);
}

void Ready::Init() {
    SetActive(true);
    for (const auto& block : {battleBegin_, nextWave_, teamChange_, team_}) block->SetActive(false);
    SetLoading(0);
    // Makes Finish do nothing, so the bare cover stays up until one of the Show methods has run.
    isLoading_ = false;
}

void Ready::SetLoading(float fill) {
    // The clamped value is kept, so Loading() reports what the gauges show: 1.2 becomes 1.
    loadingFillAmount_ = engine::Clamp01(fill);
    for (const auto& gauge : loadingGauges_) gauge->fillAmount = loadingFillAmount_;
}

void Ready::ShowBattleBegin(const std::string& questName, const std::string& stageName, int teamIndex,
                            const MemberStatusList& members, Action finished) {
    questName_->text = questName;
    stageName_->text = stageName;
    Show(*battleBegin_, teamIndex, members, std::move(finished));
}

void Ready::ShowNextWave(int waveCount, int waveTotal, int teamIndex, const MemberStatusList& members,
                         Action finished) {
    wave_->text = Format("WAVE {0}<size=38>/{1}</size>", waveCount, waveTotal);
    Show(*nextWave_, teamIndex, members, std::move(finished));
}

void Ready::ShowTeamChange(int teamIndex, const MemberStatusList& members, Action finished) {
    Show(*teamChange_, teamIndex, members, std::move(finished));
}

void Ready::Show(Node& block, int teamIndex, const MemberStatusList& members, Action finished) {
    // Has to come first, as it hides all blocks and clears isLoading_, both of which are set up
    // again below.
    Init();
    isLoading_ = true;
    finished_ = std::move(finished);
    block.SetActive(true);
    team_->SetActive(true);
    // Index 1 gives "B". An index of 3 or more is cut to 3, where substr returns an empty text
    // instead of throwing; a negative one turns into a huge value and ends up the same.
    const auto letter = std::min(static_cast<std::size_t>(teamIndex), kTeamLetters.size());
    teamNo_->text = Format("チーム\n<size=24>{0}</size>", kTeamLetters.substr(letter, 1));
    memberPanels_->Show(members, teamIndex);
}

void Ready::Finish() {
    // Tests and clears the flag in one step, so a repeated call stops here.
    if (!std::exchange(isLoading_, false)) return;
    SetActive(false);
    finished_();
}

void TargetCircle::SetEnemyName(std::string name) {
    enemyName_->text = std::move(name);
    // Runs on every call, even when the name has not changed.
    RestartTweens(GetNode());
}

}  // namespace orsol::battle
