/*
 * Lists the stages of the chosen quest and takes a tapped stage through its checks to a story, a
 * map or a battle. A tap first renews a list from an earlier day, then offers an unfinished
 * battle, tests lock and rank, shows special rules and checks the cost; each step can end the
 * path. Only `Route` stores the stage and starts it. The fetched list, the unfinished battles and
 * the date belong together and are renewed by one method.
 */
#include "screens/quest/quest_stage_select.h"

#include "app/now_loading.h"
#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "data/local_date_time.h"
#include "data/records/story.h"
#include "data/screen_arguments.h"
#include "net/quest_endpoints.h"
#include "net/request_chain.h"
#include "screens/quest/quest_rules.h"
#include "screens/quest/sortie.h"
#include "screens/quest/sortie_windows.h"
#include "ui/flows/costume_flows.h"
#include "ui/flows/shop_util.h"
#include "ui/flows/unfinished_battles.h"
#include "ui/navigation/header_ui.h"
#include "ui/popups/confirm_dialog.h"
#include "ui/popups/tutorial_dialog.h"

using Const::StageType;
using Kp::SceneID;

ENGINE_COMPONENT(QuestStageSelect);

void QuestStageSelect::Bind(Fields& f) {
    f("listContents", listContents_);
    f("questCp", questCp_);
    f("questExchange", questExchange_);
    f("questHelp", questHelp_);
    f.Handler("ApRecovery", this, &QuestStageSelect::ApRecovery);
}

void QuestStageSelect::OnCreate() {
    // Category and quest are copied into members, so later requests and checks keep to them even
    // if `QuestArgments` changes while the screen is open.
    questType_ = QuestArgments::questType;
    if (QuestArgments::selectQuestData) questId_ = QuestArgments::selectQuestData->questId;
    listContents_->onTapped = {this, &QuestStageSelect::OnStageTapped};
    questHelp_->Init(questType_);
    questExchange_->Init(questType_);
}

void QuestStageSelect::OnStart() {
    HeaderUI::GetComponent()->SetSceneTitle(QuestUtil::GetStageSceneTitle(questType_));
    StartRoutine(QuestConnections());
}

// The alert and the help panel belong to the opening alone. They stand here and not in
// `ListStages`, or a renewal after midnight would show them again.
Routine QuestStageSelect::QuestConnections() {
    NowLoading::Guard loading;
    const auto& chosen = QuestArgments::selectStageData;
    // A stage chosen earlier reopens the list at its page; 0 stands for none.
    const Reply reply = co_await ListStages(chosen ? chosen->stageId : 0);
    if (!reply) co_return;
    CostumeUtil::CheckAndShowCostumeOverAlertDialog();
    if (QuestHelp::HasHelp(questType_)) HelpPanel::ShowHelpPanel(HelpPanel::HelpID::Corridor);
}

// Serves both the opening and the renewal on a new day. A failed reply returns before any member
// changes, so the old date stays and the next tap tries again.
Task<Reply> QuestStageSelect::ListStages(int stageId) {
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::GetQuestStageList(questId_, done); });
    if (!reply) co_return reply;
    listContents_->SetData(questId_, questType_, reply->questStageList, stageId);
    unfinishedSoloBattle_ = reply->unfinishedBattle;
    unfinishedRaidBattle_ = reply->unfinishedRaidBattle;
    questCp_->Init(questType_);
    listedOn_ = LocalDateTime::Today();
    co_return reply;
}

Routine QuestStageSelect::OnStageTapped(Stage stage) {
    PlayOk();
    // The day's counts in the tapped record are out of date once the date has changed. A list
    // fetched on the 3rd and tapped on the 4th is fetched again, opened at the same stage.
    if (listedOn_ != LocalDateTime::Today()) {
        // Midnight has brought back the day's plays and tries.
        const Reply reply = co_await ListStages(stage->stageId);
        if (!reply) co_return;
        // The checks below must see the fresh record, so it replaces the tapped one by id. A stage
        // that is no longer listed ends the tap.
        stage = reply->questStageList.Find([&](const auto& listed) { return listed->stageId == stage->stageId; });
        if (!stage) co_return;
    }
    // An unfinished battle is offered before the lock is tested, so it can be resumed even from a
    // locked stage.
    if (OfferUnfinished(StageType(stage->stageType)) || stage->unlocked == 0) co_return;
    if (stage->conditions && GameData::userData->rank < stage->conditions->requireRank) co_return;
    co_await CheckConditions(stage);
}

// Raids have a record of their own, while battles and maps share the solo one. Other types, such
// as stories, return false and go on without an offer.
bool QuestStageSelect::OfferUnfinished(StageType stageType) {
    const bool isRaid = stageType == StageType::Raid;
    if (!isRaid && stageType != StageType::Battle && stageType != StageType::Map) return false;
    auto& unfinished = isRaid ? unfinishedRaidBattle_ : unfinishedSoloBattle_;
    // The callback holds a reference, which must name a member and not a local, since it may run
    // after this method has returned. It empties the record, so later taps no longer find that
    // battle.
    return QuestUtil::ShowBattleResumptionAlertDialog(unfinished, {this, [&unfinished] { unfinished = nullptr; }},
                                                      isRaid);
}

// Stories skip both the rules window and the cost. For the rest the window comes first, so a
// player who declines there is not asked about recovery.
Routine QuestStageSelect::CheckConditions(Stage stage) {
    const auto rules = stage->conditions;
    if (StageType(stage->stageType) != StageType::Story) {
        if (rules && (QuestRules::HasRules(*rules) || QuestRules::IsPlayedOut(*rules))) {
            const auto popup = StageInfoWindow::CreateWindow(*rules);
            const auto answer = co_await popup->ShowAndWait();
            if (!answer.IsPositive()) co_return;
        }
        if (!CanPay(stage)) co_return;
    }
    Route(stage);
}

// Returns true only if the player can pay now; otherwise it has already told them why. Arena is
// paid in CP, the rest in AP.
bool QuestStageSelect::CanPay(Stage stage) {
    if (questType_ == Const::QuestType::Arena) {
        if (GameData::userData->cp >= stage->useCp) return true;
        ShopUtil::ShowCannotCpRecoveryWarningDialog();
    } else if (GameData::userData->maxAp < stage->useAp) {
        const auto box = Orsol::UI::ConfirmDialog::CreateOkDialog(
            "確認",
            "ステージ挑戦に必要なスタミナ上限値が不足しています\n\n※スタミナ値はランクを上げることで上昇します");
        box->SetHeight(290).Show();
    } else if (UserDataUtil::GetCurrentAp() < stage->useAp) {
        // Starts the checks over instead of going straight to the stage, so the AP is measured
        // anew and the rules window can appear again.
        ShopUtil::ShowApRecoverySelectDialog({this, [this, stage] { StartRoutine(CheckConditions(stage)); }});
    } else {
        return true;
    }
    return false;
}

void QuestStageSelect::Route(Stage stage) {
    // Stored before any branch, because the next opening of this screen uses it to find the page.
    QuestArgments::selectStageData = stage;
    switch (StageType(stage->stageType)) {
        case StageType::Story:
            StartRoutine(ScenarioBegin(stage->stageId, stage->stageClar != 0));
            break;
        case StageType::Map:
            SceneControlHelper::PushScene(SceneID::QUESTSUPPORTERSELECT);
            GameData::mapArgument = {
                .Type = MapBeginRequest::RootType::Begin, .QuestId = questId_, .StageId = stage->stageId};
            // Preselects the team used last, or the first one if that no longer serves.
            QuestArgments::selectDeckId = DeckUtil::TeamOrFirst(QuestArgments::lastDeckId);
            break;
        // Takes every type besides stories and maps, raids included. The battle data travels in
        // the target instead of a global argument.
        default:
            Sortie::Target target{.quest = QuestArgments::selectQuestData, .stage = stage};
            target.battle = {
                .Type = BattleBeginRequest::BattleType::Begin, .QuestId = questId_, .StageId = stage->stageId};
            Sortie::ChooseTeam(target, Sortie::TeamWindow::StaysOpen);
    }
}

// Fetches the script and stores it before the playback scene is pushed. A stage already cleared
// plays without a result at the end.
Routine QuestStageSelect::ScenarioBegin(int stageId, bool isClear) {
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::ScenarioBegin(questId_, stageId, done); });
    if (!reply) co_return;
    CommunicationArgments::Init(reply->scenarioBegin->script);
    if (!isClear) {
        GameData::battleResultArgument = {
            .Type = BattleResultArgument::ResultType::Story, .QuestId = questId_, .StageId = stageId};
        // Leaving the playback then shows the result.
        SceneControlHelper::SetScenes({SceneID::BATTLERESULT});
    }
    SceneControlHelper::PushScene(SceneID::COMMUNICATION);
}

void QuestStageSelect::ApRecovery() { ShopUtil::ApRecovery(NetworkAPI::kRecoveryByGem, 0, nullptr); }
