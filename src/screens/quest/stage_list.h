#pragma once

#include "ui/costume/reward_icon.h"
#include "ui/widgets/button_effects.h"
#include "ui/widgets/paged_list.h"

using StageCallback = Callback<Ref<OrsolResponse::QuestStage>>;

/// One stage of a list. The parents of the play count, the required item and the lock text are hidden with them.
class StageListPlateBase : public Component {
public:
    StageCallback onTapped;

    /// Replaces all that it showed. An override calls it first.
    virtual void SetData(int questId, Ref<OrsolResponse::QuestStage> stage, int userRank, Const::QuestType questType);

    void Bind(Fields& f) override;

protected:
    bool Is(Const::StageType type) const { return Const::StageType(stageData->stageType) == type; }

    Handle<Text> useCost;
    Handle<Image> stagePanel;
    Ref<OrsolResponse::QuestStage> stageData;

private:
    void OnClicked() { onTapped(stageData); }

    Handle<Text> stageName_, playCount_, requireItem_, lockCoverText_;
    Handle<Image> stageIcon_;
    std::vector<Ref<Sprite>> swapStageIcons_;
    Handle<RewardIconView> rewardIcon_;
    Handle<Node> goLocked_;
};

/// The standard plate.
class StageListPlateA : public StageListPlateBase {
public:
    void SetData(int questId, Ref<OrsolResponse::QuestStage> stage, int userRank, Const::QuestType questType) override;
    /// Shows the teams with which others have cleared the stage.
    void OnInformationButton();

    void Bind(Fields& f) override;

private:
    Handle<Node> goNewMark_, goClearMark_, goGetMark_, informationButton_;
    std::vector<Handle<Node>> goMapAchievedMarks_;
    /// By stage type, from 1.
    std::vector<Ref<Sprite>> swapStagePanels_;
    int questId_ = 0;
};

/// The corridor's plate, with a door that closes and the key that opens it.
class StageListPlateB : public StageListPlateBase {
public:
    static std::string TimeForStringTemplate(std::int64_t finishTime);

    void SetData(int questId, Ref<OrsolResponse::QuestStage> stage, int userRank, Const::QuestType questType) override;

    void Bind(Fields& f) override;

protected:
    void OnUpdate() override;

private:
    Handle<ButtonSpriteSwap> doorIcons_;
    Handle<Text> timeText_, getItemText_, haveItemText_;
    std::int64_t doorFinishDate_ = 0;
};

class StageListContents : public Component {
public:
    StageCallback onTapped;

    /// Opens the page that holds `requestPageStageId`, or else the first.
    void SetData(int questId, Const::QuestType questType, RefList<OrsolResponse::QuestStage> stages,
                 int requestPageStageId);

    void Bind(Fields& f) override;

private:
    Handle<PagedList> list_;
    Ref<engine::Template> standardPlate_, corridorPlate_;
};
