#pragma once

#include "sandbox/server/player.h"

/// What the battle's steps are made of.
namespace drive {

/// Also clears what comes before the stage.
void HandOverStage(sandbox::Player& player, int questId, int stageId);
/// Where to tap that combatant, or else the first standing enemy. Nothing unless the command board waits for it.
std::optional<Vec2> PointOnCombatant(std::optional<int> index);
void LeaveOneHp(sandbox::Player& player, bool enemies);

}  // namespace drive
