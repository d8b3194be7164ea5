/*
 * Declares the requests for quests, map boards and battles. The functions return nothing and take
 * a `Finished` last, through which the outcome comes back. `BattleBegin` has three overloads, told
 * apart by what stands before that callback: nothing, a `BattleArgument` or a battle id. Calls
 * that act on a battle already begun name it by its `battleId`.
 */
#pragma once

#include "data/battle_arguments.h"
#include "net/network_api.h"

namespace NetworkAPI {

// Quests and stories
void GetQuestTop(Finished finished);
void GetQuestList(int questType, int charaId, Finished finished);
// Both numbers are plain ints, so a call with type and quest swapped still compiles; the type
// comes first, as in `GetQuestList`.
void GetQuestCostumeList(int questType, int questId, Finished finished);
void GetQuestStageList(int questId, Finished finished);
void GetQuestSupporterList(int offset, int length, Finished finished);
void GetBattleInfo(int questId, int stageId, Finished finished);
void GetStageClearInfo(int questId, int stageId, Finished finished);
void GetVozudEventInfo(int questId, Finished finished);
void GetExtremeTop(Finished finished);
void GetExtremeRanking(int extremeId, int offset, int length, Finished finished);
void RaidSelect(Orsol::RaidSelectType type, const std::string& passphrase, Finished finished);
void ScenarioBegin(int questId, int stageId, Finished finished);
void BeginEventStory(int id, Finished finished);
void GetScenarios(Finished finished);
void ReadScenario(int scenarioId, Finished finished);

// Map board
void MapBegin(MapBeginRequest::RootType type, int questId, int stageId, int deckId, int teamIndex,
              const std::string& supporterId, Finished finished);
void MapResume(Finished finished);
// Row comes before column, and the compiler cannot tell the two apart.
void MapMove(const std::vector<MapMoveRequest::MoveType>& steps, int row, int col, Finished finished);
void MapRetire(Finished finished);

// Battle
/// Starts what `GameData::battle2Argument` describes.
void BattleBegin(Finished finished);
void BattleReload(const std::string& battleId, Finished finished);
void BattleCheer(const std::string& battleId, Finished finished);
// The target is the last of the three indices here but the first in `BattleCommandUseSkill`. All
// are ints, so arguments copied from one call to the other compile in the wrong order.
void BattleMemberAction(const std::string& battleId, int index, int skillIndex, int targetIndex, Finished finished);
void BattleEnemyAction(const std::string& battleId, int index, Finished finished);
// The two flags are ints, unlike the `bool` of `BattleRetire`; a `bool` passed here converts to 0
// or 1.
void BattleRescue(const std::string& battleId, int isAll, int isFriend, Finished finished);
void BattleContinue(const std::string& battleId, Finished finished);
void BattleResult(BattleResultArgument::ResultType type, const std::string& battleId, int questId, int stageId,
                  Finished finished);
void BattleRetire(const std::string& battleId, bool inBattle, Finished finished);
void BattleEntrantList(const std::string& battleId, Finished finished);

// Panel battle
void BattleBegin(const BattleArgument& battle, Finished finished);
/// Resumes a running battle.
void BattleBegin(const std::string& battleId, Finished finished);
void BattleTeamChange(const std::string& battleId, int teamIndex, Finished finished);
void BattleCommandReload(const std::string& battleId, Finished finished);
void BattleCommandAttack(const std::string& battleId, int targetIndex, Finished finished);
void BattleCommandUseSkill(const std::string& battleId, int targetIndex, int memberIndex, int skillIndex,
                           Finished finished);
void BattleCommandRush(const std::string& battleId, Finished finished);

}  // namespace NetworkAPI
