#pragma once

#include "data/records/event.h"
#include "data/records/quest.h"
#include "net/request_chain.h"
#include "ui/popups/base_dialog.h"
#include "ui/widgets/infinite_scroll.h"

/// The boss of an extreme stage, a hint and the rewards.
class ExtremeStageInfoDialog : public Orsol::UI::BaseDialog {
public:
    static Handle<ExtremeStageInfoDialog> CreateDialog(const OrsolResponse::QuestStage& stage);

    void Bind(Fields& f) override;

private:
    void SetData(const OrsolResponse::Extreme& extreme);

    Handle<Image> enemyImage_;
    Handle<Text> enemyName_, hintText_;
    std::vector<Handle<Node>> clearRewardRoots_, clearRewardImages_;
};

namespace QuestEndSelect {

/// One link of the chain of stages. Its boss belongs to the script stage, and is kept over it as it scrolls.
class Stage : public Component {
public:
    using StageCallback = Callback<Ref<OrsolResponse::QuestStage>>;
    static constexpr float STAGE_SIZE_W = 200;

    /// `position` counts the panels from 0. Only a stage that has been reached reports taps.
    void SetData(int position, Ref<OrsolResponse::QuestStage> stage, StageCallback onStageClick);
    /// No road leads on from the last panel.
    void Last() { roadOut_->SetActive(false); }
    void OnStageClick() { onStageClick_(stage_); }

    void Bind(Fields& f) override;

protected:
    void OnLateUpdate() override;

private:
    Routine LoadModel();

    Handle<Image> groundImage_;
    /// Locked and open.
    std::vector<Ref<Sprite>> groundSprites_;
    Handle<Node> roadIn_, roadOut_, modelPosTf_, clearImage_, cursorImage_, newImage_;
    Handle<Text> stageName_;

    StageCallback onStageClick_;
    Ref<OrsolResponse::QuestStage> stage_;
    Handle<Node> model_;
};

/// The extreme quest's screen.
class MissionSelect : public Component {
public:
    /// Of the last reply; the ranking asks for it.
    static inline int ExtremeId = 0;

    void SetData(Ref<OrsolResponse::ExtremeTop> top, const RefList<OrsolResponse::QuestStage>& stages);

    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    Task<Reply> FetchStages();
    Routine GetQuestList();
    void StageClick(Ref<OrsolResponse::QuestStage> stage) { StartRoutine(CheckConditions(stage)); }
    Routine CheckConditions(Ref<OrsolResponse::QuestStage> stage);
    void OnClickRanking();
    void OnClickExchange();
    void OnClickHelp();

    Handle<Text> rankingText_, pointText_, dateText_;
    Ref<engine::Template> stagePanel_;
    Handle<ScrollRect> scrollRect_;

    Ref<OrsolResponse::ExtremeTop> extremeTop_;
    Ref<OrsolResponse::UnfinishedBattle> unfinishedSoloBattle_;
    /// The server's day. With the next one the list's plays are out of date.
    int listedOn_ = 0;
};

/// Beside an `InfiniteScroll`, for a chain of stages whose panels are recycled.
class PanelScrollController : public Component, public IInfiniteScrollSetup {
public:
    int StageCount = 0;

    void OnPostSetupItems() override;
    void OnUpdateItem(int itemCount, Handle<Node> item) override {
        item->SetActive(itemCount >= 0 && itemCount < StageCount);
    }

    void Bind(Fields& f) override { f("StageCount", StageCount); }
};

}  // namespace QuestEndSelect
