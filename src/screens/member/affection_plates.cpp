/*
 * Shows progress within an affection level and previews what added experience would do to it.
 * ReachedLevelPlate draws on an AffectionGauge: Init sets the present state, and AddExp recomputes
 * the preview from that state on each call, so amounts do not pile up.
 */
#include "screens/member/affection_plates.h"

#include "data/chara_util.h"
#include "screens/member/member_rules.h"

using MemberRules::LevelStart;

ENGINE_COMPONENT(AffectionGauge);
ENGINE_COMPONENT(ReachedLevelPlate);

void AffectionGauge::Bind(Fields& f) {
    f("expText", expText_);
    f("expBar", expBar_);
}

void AffectionGauge::Show(int level, int maxLevel, int exp, int nextLevelExp) {
    // At the top level nothing remains and the bar is full. Below it, nextLevelExp is a total:
    // with 150 gained and 200 needed, the text says 50. A total below 1 leaves the bar empty.
    const bool atTop = level == maxLevel;
    ShowRemaining(atTop ? 0 : nextLevelExp - exp);
    expBar_->fillAmount = atTop ? 1 : nextLevelExp < 1 ? 0 : LevelProgress(exp, LevelStart(level), nextLevelExp);
}

void AffectionGauge::ShowRemaining(std::int64_t exp) {
    expText_->text = Format("<color=#003f56>あと {0}</color>", exp);
}

void ReachedLevelPlate::Bind(Fields& f) {
    f("levelText", levelText_);
    f("gauge", gauge_);
    f("frontReachedExpBar", frontReachedExpBar_);
}

void ReachedLevelPlate::Init(int currentLevel, int maxLevel, int currentLevelExp, int nextLevelExp) {
    currentLevel_ = currentLevel;
    maxLevel_ = maxLevel;
    currentExp_ = currentLevelExp;
    ShowLevel(currentLevel);
    gauge_->Show(currentLevel, maxLevel, currentLevelExp, nextLevelExp);
    frontReachedExpBar_->fillAmount = 0;
}

void ReachedLevelPlate::AddExp(int addExp) {
    const int reached = std::min(CharaUtil::ReachedLevel(currentExp_, addExp), maxLevel_);
    // At the top level there is no next one, so the level's own start is used, and the remainder
    // is then kept from going below 0.
    const int nextExp = LevelStart(std::min(reached + 1, maxLevel_));
    // Widened before adding, since two amounts of 2,000,000,000 would overflow an int.
    const std::int64_t exp = std::int64_t{currentExp_} + addExp;
    ShowLevel(reached);
    gauge_->ShowRemaining(std::max<std::int64_t>(nextExp - exp, 0));
    // The present bar is valid only for the present level. Once a higher one is reached it is
    // hidden, and the front bar alone shows the progress from that level's start.
    gauge_->ShowBar(reached == currentLevel_);
    frontReachedExpBar_->fillAmount = LevelProgress(exp, LevelStart(reached), nextExp);
}

void ReachedLevelPlate::ShowLevel(int reached) {
    levelText_->text = Format(reached == currentLevel_ ? "<color=#003f56>Lv.{0} → {1}/{2}</color>"
                                                       : "<color=#003f56>Lv.{0}</color> <color=green>→ {1}</color>/{2}",
                              currentLevel_, reached, maxLevel_);
}
