#pragma once

#include "data/costume_util.h"
#include "data/deck_util.h"
#include "engine/engine.h"

namespace CostumeUtil {

/// True when the costume box is over its capacity; the alert is then open, and the caller stops what it was doing.
bool CheckAndShowCostumeOverAlertDialog();
/// Asks which kind of material powers that costume up, and opens the materials screen.
void ShowSelectWindow(int possessionId);

}  // namespace CostumeUtil

namespace DeckUtil {

void ShowConfirmBattleStartTeam(Const::DeckTeamID teamId, Action okButtonAction);

}  // namespace DeckUtil
