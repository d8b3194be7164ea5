#pragma once

#include "data/records/quest.h"

/// The last steps before a battle or a map run, for the stage in `QuestArgments::selectStageData`. The caller has
/// prepared the battle's or the map's hand-over but for team and supporter.
namespace Sortie {

/// What becomes of the team window when the confirmation opens over it.
enum class TeamWindow { StaysOpen, Closes };

/// Opens the team window. Its OK leads to the supporter screen or, where supporters are barred, to the confirmation.
void ChooseTeam(TeamWindow onConfirmation);
/// Opens the confirmation, whose OK remembers the team and sets out. `element` is the tab that the supporter came from.
void Confirm(const OrsolResponse::Supporter& supporter, int element);

}  // namespace Sortie
