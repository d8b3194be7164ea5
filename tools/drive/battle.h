#pragma once

#include "data/scene_id.h"
#include "sandbox/server/player.h"

/// What the battle's steps are made of.
namespace drive {

/// Clears what comes before the stage.
void Unlock(sandbox::Player& player, int questId, int stageId);
/// Unlocks it too. Returns the scene that plays it.
Kp::SceneID HandOverStage(sandbox::Player& player, int questId, int stageId);
/// Where to tap that combatant, or else the first standing enemy. Nothing unless the command board waits for it.
std::optional<Vec2> PointOnCombatant(std::optional<int> index);
void LeaveOneHp(sandbox::Player& player, bool enemies);

}  // namespace drive
