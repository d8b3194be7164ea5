#pragma once

#include "data/const.h"
#include "data/records/quest.h"
#include "data/scene_id.h"
#include "ui/navigation/scene_links.h"
#include "ui/staging/script_driver.h"
#include "ui/widgets/animations.h"
#include "ui/widgets/button_effects.h"

/// The small parts that several quest screens carry.

/// The full costume box, or else the unseen raid results of `top`, which may be absent.
void ShowQuestPrompts(const Ref<OrsolResponse::QuestTop>& top);
/// For a mark that some templates lack.
inline void ShowIfBound(const Handle<Node>& mark, bool shown) {
    if (mark) mark->SetActive(shown);
}
/// Icons 1 to 6 are the `elements`; a higher one is loaded, and 0 or less leaves the image as it is.
void ShowStageIcon(const Handle<Image>& image, const std::vector<Ref<Sprite>>& elements, int stageIcon);

/// The raid-boss shortcut.
class QuestMenuButtons : public Component {
public:
    /// As the quest top last reported.
    static inline bool isActiveRaidBoss = false;
    /// False while the quest top waits for its reply.
    static inline bool isActive = true;

    void SetActiveRaidBoss(bool active);
    void OnRaidBossButtonClicked();

    void Bind(Fields& f) override;

protected:
    void OnStart() override { raidBossButton_->SetSwapped(isActiveRaidBoss); }

private:
    Handle<ButtonSpriteSwap> raidBossButton_;
};

/// The player's arena tries. Invisible for any other category.
class QuestCp : public Component {
public:
    void Init(Const::QuestType questType);
    void Bind(Fields& f) override;

private:
    Handle<Text> cpText_;
    Handle<DrawCanvasGroupAlpha> canvasGroupAlpha_;
};

class QuestHelp : public Component {
public:
    static bool HasHelp(Const::QuestType questType);

    void Init(Const::QuestType questType) { SetActive(HasHelp(questType)); }
    void OnHelpButtonClicked();
    void Bind(Fields& f) override;
};

/// Leads to the arena's exchange.
class QuestExchange : public Component {
public:
    void Init(Const::QuestType questType) { SetActive(questType == Const::QuestType::Arena); }
    void Bind(Fields& f) override;

protected:
    void OnCreate() override { SetActive(false); }

private:
    void OnClicked();
};

/// Stages the member whose missions are listed, or else the home character.
class QuestModelEvent : public ScriptDriver {
protected:
    void OnStart() override;
};
