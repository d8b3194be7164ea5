/*
 * Brings a sandbox player to a chosen stage and steers the battle there. The stage is prepared on
 * the server's side by recording clears, and on the client's side by filling the argument that
 * goes with the returned scene. During the fight, taps are aimed through the client's scene, while
 * hit points are changed in the server's own records.
 */
#include "tools/drive/battle.h"

#include "data/game_data.h"
#include "engine/render/camera.h"
#include "sandbox/server/panel_battle.h"
#include "screens/battle/battle_manager.h"
#include "screens/battle/input_board.h"

namespace drive {

using namespace orsol::battle2;
using ::BattleBeginRequest::BattleType;

void Unlock(sandbox::Player& player, int questId, int stageId) {
    const sandbox::QuestRow& quest = sandbox::FindQuest(questId);
    // Earlier quests come first, back to the one with nothing before it. INT32_MAX as the limit
    // clears their stages in full, while in the asked quest stage 3 would have 1 and 2 cleared and
    // stay open itself.
    if (quest.after != 0) Unlock(player, quest.after, INT32_MAX);
    for (const auto& stage : quest.stages)
        if (stage->id < stageId && !IsCleared(player, *stage)) RecordClear(player, *stage);
}

Kp::SceneID HandOverStage(sandbox::Player& player, int questId, int stageId) {
    Unlock(player, questId, stageId);
    if (sandbox::FindStage(questId, stageId).type == Const::StageType::Map) {
        GameData::mapArgument = {MapBeginRequest::RootType::Begin, questId, stageId, 1, 0};
        return Kp::SceneID::MAP;
    }
    GameData::battle2Argument = {.Type = BattleType::Begin, .QuestId = questId, .StageId = stageId, .DeckId = 1};
    return Kp::SceneID::BATTLE2;
}

std::optional<Vec2> PointOnCombatant(std::optional<int> index) {
    const auto board = engine::Scene::FindComponent<InputBoard>();
    const auto manager = engine::Scene::FindComponent<BattleManager>();
    // A named combatant can also be tapped during auto play; without an index the board must be
    // waiting. The manager is used unchecked, so a scene with a board must have one.
    if (!board || !(board->IsWaiting() || (index && manager->IsAuto()))) return std::nullopt;
    for (const auto& [key, actor] : manager->Actors()) {
        if (!actor->IsOnField() || (index ? key != *index : !actor->isEnemy)) continue;
        const Vec2 point(engine::Camera::Main()->WorldToScreenPoint(actor->Center()));
        // A point covered by UI would not reach the combatant. Without an index the search goes on
        // to the next enemy.
        if (!engine::Pointer::IsOverUi(point)) return point;
    }
    return std::nullopt;
}

void LeaveOneHp(sandbox::Player& player, bool enemies) {
    if (const auto battle = LatestPanelBattle(player); battle && battle->outcome == sandbox::Outcome::Running) {
        // The minimum keeps a fallen fighter at 0 instead of reviving it.
        for (const auto& fighter : enemies ? battle->fight.enemies : battle->fight.members)
            fighter->hp = std::min(fighter->hp, 1);
        if (enemies) return;
        // With three teams in turn, the party might otherwise still win.
        for (const auto& enemy : battle->fight.enemies) enemy->hp = enemy->maxHp;
        for (const auto& team : RunOf(player)->teams)
            for (const auto& member : team->members)
                if (member) member->hp = std::min(member->hp, 1);
        return;
    }
    // Without a running panel battle the player's newest ordinary battle is meant, so there must
    // be one.
    for (const auto& fighter : sandbox::BattlesOf(player).back()->fight.fighters)
        if (fighter->IsEnemy() == enemies) fighter->hp = std::min(fighter->hp, 1);
}

}  // namespace drive
