/*
 * Carries a chosen stage through team, supporter and confirmation to the battle or the map. The
 * steps share no object: each leaves its result in `QuestArgments` and `GameData` for the next.
 * `ChooseTeam` must therefore have stored the target before `Confirm` runs, whether directly or
 * from the supporter screen.
 */
#include "screens/quest/sortie.h"

#include "app/option_util.h"
#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "data/screen_arguments.h"
#include "screens/quest/quest_rules.h"
#include "screens/quest/sortie_windows.h"

namespace Sortie {
namespace {

using Kp::SceneID;

void SetOut(const std::string& supporterId, int element) {
    const int deckId = QuestArgments::selectDeckId;
    OptionUtil::SelectedDeckId = QuestArgments::lastDeckId = deckId;
    OptionUtil::Save();
    // A map run takes the team index as well, and a battle takes the supporter's tab instead. The
    // other argument is left untouched.
    if (Const::StageType(QuestArgments::selectStageData->stageType) == Const::StageType::Map) {
        GameData::mapArgument.DeckId = deckId;
        GameData::mapArgument.TeamIndex = int(QuestArgments::selectSortieTeamId);
        GameData::mapArgument.SupporterId = supporterId;
        SceneControlHelper::PushScene(SceneID::MAP);
    } else {
        GameData::battle2Argument.DeckId = deckId;
        GameData::battle2Argument.SupporterId = supporterId;
        GameData::battle2Argument.SupporterNo = element;
        SceneControlHelper::PushScene(SceneID::BATTLE2, false, true);
    }
}

}  // namespace

void ChooseTeam(const Target& target, TeamWindow onConfirmation) {
    const auto& stage = target.stage;
    // Conditions may be absent, which leaves supporters allowed.
    const bool barred = stage->conditions && stage->conditions->disableHelper != 0;
    const auto window = BattleTeamSelectWindow::CreateWindow(stage->stageName, stage->stageIcon);
    const auto chosen = [=](int deckId) {
        if (!barred) SceneControlHelper::PushScene(SceneID::QUESTSUPPORTERSELECT);
        QuestArgments::selectDeckId = QuestArgments::lastDeckId = deckId;
        QuestArgments::selectQuestData = target.quest;
        QuestArgments::selectStageData = target.stage;
        GameData::battle2Argument = target.battle;
        if (!barred) return;
        if (onConfirmation == TeamWindow::Closes) window->Hide();
        // Comes after the assignments above, because `Confirm` reads the deck and the stage from
        // `QuestArgments`.
        Confirm(*QuestRules::OwnSupporter(deckId), int(Const::Element::Fire));
    };
    window->onOkButtonClicked = {window, chosen};
    window->Show();
}

void Confirm(const OrsolResponse::Supporter& supporter, int element) {
    const auto& stage = QuestArgments::selectStageData;
    const std::string supporterId = supporter.user->userId == GameData::userData->userId ? "" : supporter.user->userId;
    const auto dialog =
        ConfirmSortieDialog::CreateDialog(QuestArgments::selectDeckId, supporter, stage->stageName, stage->stageIcon);
    // The id and the element are captured as copies, since `supporter` is a reference that may be
    // gone by the time of the tap.
    dialog->onOkButtonClicked = {dialog, [=] { SetOut(supporterId, element); }};
    dialog->Show();
}

}  // namespace Sortie
