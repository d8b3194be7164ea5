#pragma once

#include "net/request_chain.h"
#include "screens/quest/quest_widgets.h"
#include "screens/quest/stage_list.h"

/// The stages of the quest that `QuestArgments` names, and the checks between a tap and a sortie.
class QuestStageSelect : public Component {
public:
    void Bind(Fields& f) override;

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    using Stage = Ref<OrsolResponse::QuestStage>;

    Routine QuestConnections();
    /// Opens the list at the page of that stage, or else at the first. Empty when it has not come.
    Task<Reply> ListStages(int stageId);
    Routine OnStageTapped(Stage stage);
    /// True when the resume box has opened.
    bool OfferUnfinished(Const::StageType stageType);
    Routine CheckConditions(Stage stage);
    /// When it cannot, the player has been told, and a recovery starts the checks anew.
    bool CanPay(Stage stage);
    void Route(Stage stage);
    Routine ScenarioBegin(int stageId, bool isClear);
    /// Spends a gem at once.
    void ApRecovery();

    Handle<StageListContents> listContents_;
    Handle<QuestCp> questCp_;
    Handle<QuestExchange> questExchange_;
    Handle<QuestHelp> questHelp_;

    Const::QuestType questType_{};
    int questId_ = 0;
    /// The server's day. With the next one the list's plays are out of date.
    int listedOn_ = 0;
    Ref<OrsolResponse::UnfinishedBattle> unfinishedSoloBattle_, unfinishedRaidBattle_;
};
