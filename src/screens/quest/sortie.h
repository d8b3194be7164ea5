#pragma once

#include "data/battle_arguments.h"
#include "data/records/quest.h"

/// The last steps before a battle or a map run.
namespace Sortie {

/// What becomes of the team window when the confirmation opens over it.
enum class TeamWindow { StaysOpen, Closes };

/// The stage to fight, and the battle's hand-over but for team and supporter.
struct Target {
    Ref<OrsolResponse::Quest> quest;
    Ref<OrsolResponse::QuestStage> stage;
    orsol::battle2::BattleArgument battle;
};

/// Opens the team window. Its OK hands the target over and leads to the supporter screen or, where supporters are
/// barred, to the confirmation.
void ChooseTeam(const Target& target, TeamWindow onConfirmation);
/// For the stage in `QuestArgments::selectStageData` and the battle or the map that was handed over with it. Opens the
/// confirmation, whose OK remembers the team and sets out. `element` is the tab that the supporter came from.
void Confirm(const OrsolResponse::Supporter& supporter, int element);

}  // namespace Sortie
