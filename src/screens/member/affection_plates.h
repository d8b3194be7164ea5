#pragma once

#include "data/records/player.h"
#include "engine/engine.h"
#include "engine/ui/ui.h"

/// A member's progress within her affection level, and the experience that the next one still takes.
class AffectionGauge : public Component {
public:
    void Show(int level, int maxLevel, int exp, int nextLevelExp);
    void Show(const OrsolResponse::UserChara& chara) {
        Show(chara.level, chara.maxLevel, chara.exp, chara.nextLevelExp);
    }
    void ShowRemaining(std::int64_t exp);
    void ShowBar(bool show) { expBar_->SetActive(show); }

    void Bind(Fields& f) override;

private:
    Handle<Text> expText_;
    Handle<Image> expBar_;
};

/// Shows the level that some more experience would bring.
class ReachedLevelPlate : public Component {
public:
    void Init(int currentLevel, int maxLevel, int currentLevelExp, int nextLevelExp);
    /// 0 returns the preview to the present level.
    void AddExp(int addExp);

    void Bind(Fields& f) override;

private:
    void ShowLevel(int reached);

    Handle<Text> levelText_;
    Handle<AffectionGauge> gauge_;
    Handle<Image> frontReachedExpBar_;
    int currentLevel_ = 1, maxLevel_ = 1, currentExp_ = 0;
};
