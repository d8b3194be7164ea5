/*
 * Posts the requests about quests, stories, the map board and battles, and picks for each what its
 * reply changes in the player's record. The quest lists take `cp` on success only. Requests that
 * begin, continue or finish a battle, or move on the map, take their values whatever the return
 * code, if the reply has user data, so the record also follows a refusal. The other requests made
 * during a battle take nothing and do not read the campaign flags, which leaves the reply entirely
 * to the callback.
 */
#include "net/quest_endpoints.h"

#include "data/api.h"
#include "data/game_data.h"
#include "net/endpoint.h"

namespace NetworkAPI {
namespace {

using BattleBeginRequest::BattleType;

void TakeCp(const UserDataRef& from) { GameData::userData->cp = from->cp; }

void TakeStamina(const UserDataRef& from) {
    TakeAp(from);
    TakeBp(from);
}

// Copies rank, experience, stamina, gold and gems in one go. TakeStamina runs through TakeAp, so
// this also sets the stamina reminder anew.
void TakeProgress(const UserDataRef& from) {
    auto& user = *GameData::userData;
    user.rank = from->rank;
    user.rankExp = from->rankExp;
    user.nextRankExp = from->nextRankExp;
    user.rankupExp = from->rankupExp;
    TakeStamina(from);
    UserDataUtil::TakeGold(from);
    UserDataUtil::TakeGems(from);
}

void TakeBattleResult(const UserDataRef& from) {
    TakeProgress(from);
    GameData::userData->friendPoint = from->friendPoint;
}

Params BeginParams(const orsol::battle2::BattleArgument& battle) {
    // `type` is sent for every kind of battle and the rest depends on it, so fields that `battle`
    // holds but its type does not use stay out of the request.
    Params params{{"type", int(battle.Type)}};
    const Params team{
        {"deck_id", battle.DeckId}, {"supporter_id", battle.SupporterId}, {"supporter_no", battle.SupporterNo}};
    switch (battle.Type) {
        case BattleType::Begin:
            Add(params, {{"quest_id", battle.QuestId}, {"stage_id", battle.StageId}});
            Add(params, team);
            Add(params, {{"extreme_id", battle.ExtremeId}, {"trial", battle.Trial}});
            break;
        case BattleType::Rescue:
            Add(params, {{"battle_id", battle.BattleId}});
            Add(params, team);
            break;
        case BattleType::Resume:
            // A resumed battle is named by its id alone, so no deck or supporter is sent.
            Add(params, {{"battle_id", battle.BattleId}});
            break;
        case BattleType::MapBegin:
            Add(params, {{"wave_group_id", battle.WaveGroupId}, {"wave_group_no", battle.WaveGroupNo}});
            break;
    }
    return params;
}

Params BeginParams(const BattleArgument& panel) {
    // Differs from the overload above in its fields: the team is given by `team_index` with no
    // `supporter_no`, Begin has neither `extreme_id` nor `trial`, and MapBegin sends a team index
    // too.
    Params params{{"type", int(panel.Type)}};
    if (panel.Type == BattleType::Begin) Add(params, {{"quest_id", panel.QuestId}, {"stage_id", panel.StageId}});
    if (panel.Type == BattleType::Rescue || panel.Type == BattleType::Resume)
        Add(params, {{"battle_id", panel.BattleId}});
    // The conditions overlap on purpose: Rescue matches the one above as well, and so sends
    // `type`, `battle_id` and then the three team fields.
    if (panel.Type == BattleType::Begin || panel.Type == BattleType::Rescue)
        Add(params, {{"deck_id", panel.DeckId}, {"team_index", panel.TeamIndex}, {"supporter_id", panel.SupporterId}});
    if (panel.Type == BattleType::MapBegin)
        Add(params, {{"wave_group_id", panel.WaveGroupId},
                     {"wave_group_no", panel.WaveGroupNo},
                     {"team_index", panel.TeamIndex}});
    return params;
}

}  // namespace

// Quests and stories

void GetQuestTop(Finished finished) { Send(API::GetQuestTop, GetCommonParam(), finished, Shared(TakeCp)); }

void GetQuestList(int questType, int charaId, Finished finished) {
    Send(API::GetQuestList, BeforeCommon({{"quest_type", questType}, {"chara_id", charaId}}), finished, Shared(TakeCp));
}

void GetQuestCostumeList(int questType, int questId, Finished finished) {
    Send(API::GetQuestCostume, BeforeCommon({{"quest_type", questType}, {"quest_id", questId}}), finished);
}

void GetQuestStageList(int questId, Finished finished) {
    Send(API::GetQuestStageList, BeforeCommon({{"quest_id", questId}}), finished, Shared(TakeCp));
}

void GetQuestSupporterList(int offset, int length, Finished finished) {
    Send(API::GetSupportList, AfterCommon({{"offset", offset}, {"length", length}}), finished);
}

void GetBattleInfo(int questId, int stageId, Finished finished) {
    Send(API::GetBattleInfo, BeforeCommon({{"quest_id", questId}, {"stage_id", stageId}}), finished);
}

void GetStageClearInfo(int questId, int stageId, Finished finished) {
    Send(API::GetStageClearInfo, AfterCommon({{"quest_id", questId}, {"stage_id", stageId}}), finished);
}

void GetVozudEventInfo(int questId, Finished finished) {
    Send(API::GetVozudEventInfo, BeforeCommon({{"quest_id", questId}}), finished);
}

void GetExtremeTop(Finished finished) { Send(API::GetExtremeTop, GetCommonParam(), finished); }

void GetExtremeRanking(int extremeId, int offset, int length, Finished finished) {
    Send(API::GetExtremeRanking, AfterCommon({{"extreme_id", extremeId}, {"offset", offset}, {"length", length}}),
         finished);
}

void RaidSelect(Orsol::RaidSelectType type, const std::string& passphrase, Finished finished) {
    Send(API::RaidSelect, BeforeCommon({{"type", int(type)}, {"passphrase", passphrase}}), finished);
}

void ScenarioBegin(int questId, int stageId, Finished finished) {
    Send(API::ScenarioBegin, BeforeCommon({{"quest_id", questId}, {"stage_id", stageId}}), finished);
}

void BeginEventStory(int id, Finished finished) { Send(API::BeginEventStory, BeforeCommon({{"id", id}}), finished); }

void GetScenarios(Finished finished) { Send(API::GetScenarios, GetCommonParam(), finished); }

void ReadScenario(int scenarioId, Finished finished) {
    Send(API::ReadScenario, BeforeCommon({{"id", scenarioId}}), finished);
}

// Map board

void MapBegin(MapBeginRequest::RootType type, int questId, int stageId, int deckId, int teamIndex,
              const std::string& supporterId, Finished finished) {
    Params params{{"type", int(type)}};
    // Only Begin sends the quest, stage and team; with another type these arguments are ignored
    // and `type` goes out alone with the common parameters.
    if (type == MapBeginRequest::RootType::Begin)
        Add(params, {{"quest_id", questId},
                     {"stage_id", stageId},
                     {"deck_id", deckId},
                     {"team_index", teamIndex},
                     {"supporter_id", supporterId}});
    Send(API::MapBegin, BeforeCommon(params), finished, Always(TakeStamina));
}

// The -1 values and the empty supporter id never reach the server, since MapBegin adds them only
// for Begin.
void MapResume(Finished finished) { MapBegin(MapBeginRequest::RootType::Resume, -1, -1, -1, -1, "", finished); }

void MapMove(const std::vector<MapMoveRequest::MoveType>& steps, int row, int col, Finished finished) {
    // `steps` goes out under `type` as an array of the moves' numeric values, in the order given.
    Send(API::MapMove, BeforeCommon({{"type", Numbers(steps)}, {"row", row}, {"col", col}}), finished,
         Always(TakeProgress));
}

void MapRetire(Finished finished) { Send(API::MapRetire, GetCommonParam(), finished, kNoSteps); }

// Battle

void BattleBegin(Finished finished) {
    // The parameters come from `GameData::battle2Argument` and not from the caller, so it must be
    // filled before this call. They are copied at once; later changes to it touch neither the
    // request nor a retry.
    Send(API::BattleBegin, BeforeCommon(BeginParams(GameData::battle2Argument)), finished, Always(TakeStamina));
}

void BattleReload(const std::string& battleId, Finished finished) {
    Send(API::BattleReload, BeforeCommon({{"battle_id", battleId}}), finished, kNoSteps);
}

void BattleCheer(const std::string& battleId, Finished finished) {
    Send(API::BattleCheer, BeforeCommon({{"battle_id", battleId}}), finished, kNoSteps);
}

void BattleMemberAction(const std::string& battleId, int index, int skillIndex, int targetIndex, Finished finished) {
    // The same endpoint serves BattleEnemyAction, which sends no `skill_index` and no
    // `target_index`, so merging the two with default values would change that request.
    Send(API::BattleAction,
         BeforeCommon(
             {{"battle_id", battleId}, {"index", index}, {"skill_index", skillIndex}, {"target_index", targetIndex}}),
         finished, kNoSteps);
}

void BattleEnemyAction(const std::string& battleId, int index, Finished finished) {
    Send(API::BattleAction, BeforeCommon({{"battle_id", battleId}, {"index", index}}), finished, kNoSteps);
}

void BattleRescue(const std::string& battleId, int isAll, int isFriend, Finished finished) {
    Send(API::BattleRescue, BeforeCommon({{"battle_id", battleId}, {"is_all", isAll}, {"is_friend", isFriend}}),
         finished, kNoSteps);
}

void BattleContinue(const std::string& battleId, Finished finished) {
    // The gems are taken also when the return code is an error, so a refused continue still brings
    // in the count that the server reports.
    Send(API::BattleContinue, BeforeCommon({{"battle_id", battleId}}), finished, Always(UserDataUtil::TakeGems));
}

void BattleResult(BattleResultArgument::ResultType type, const std::string& battleId, int questId, int stageId,
                  Finished finished) {
    using enum BattleResultArgument::ResultType;
    Params params{{"type", int(type)}};
    // Battle names the battle and Story names the quest and stage; another type sends neither, and
    // arguments that the type does not use are ignored.
    if (type == Battle) Add(params, {{"battle_id", battleId}});
    if (type == Story) Add(params, {{"quest_id", questId}, {"stage_id", stageId}});
    // The result is taken whatever the return code, but the campaign flags only on success, as
    // RunSteps stops in between.
    Send(API::BattleResult, BeforeCommon(params), finished, {.always = TakeBattleResult, .campaigns = true});
}

void BattleRetire(const std::string& battleId, bool inBattle, Finished finished) {
    // The bool is sent as 1 or 0, not as a JSON true or false.
    Send(API::BattleRetire, BeforeCommon({{"battle_id", battleId}, {"in_battle", int(inBattle)}}), finished, kNoSteps);
}

void BattleEntrantList(const std::string& battleId, Finished finished) {
    Send(API::BattleEntrantList, BeforeCommon({{"battle_id", battleId}}), finished, kNoSteps);
}

// Panel battle

void BattleBegin(const BattleArgument& battle, Finished finished) {
    Send(API::BattleBegin, BeforeCommon(BeginParams(battle)), finished, Always(TakeStamina));
}

void BattleBegin(const std::string& battleId, Finished finished) {
    // With this type BeginParams sends only `type` and `battle_id`, so the fields left at their
    // defaults stay out of the request. The stamina in the reply is taken as for any other
    // beginning.
    BattleBegin(BattleArgument{.Type = BattleType::Resume, .BattleId = battleId}, finished);
}

void BattleTeamChange(const std::string& battleId, int teamIndex, Finished finished) {
    // From here down, no reply changes the record or the campaign flags; what it says about the
    // battle is for the callback alone.
    Send(API::BattleTeamChange, BeforeCommon({{"battle_id", battleId}, {"team_index", teamIndex}}), finished, kNoSteps);
}

void BattleCommandReload(const std::string& battleId, Finished finished) {
    Send(API::BattleCommandReload, BeforeCommon({{"battle_id", battleId}}), finished, kNoSteps);
}

void BattleCommandAttack(const std::string& battleId, int targetIndex, Finished finished) {
    Send(API::BattleCommandAttack, BeforeCommon({{"battle_id", battleId}, {"target_index", targetIndex}}), finished,
         kNoSteps);
}

void BattleCommandUseSkill(const std::string& battleId, int targetIndex, int memberIndex, int skillIndex,
                           Finished finished) {
    // The three indexes have the same type, so swapped arguments would compile; the order is
    // target, member, skill.
    Send(API::BattleCommandUseSkill,
         BeforeCommon({{"battle_id", battleId},
                       {"target_index", targetIndex},
                       {"member_index", memberIndex},
                       {"skill_index", skillIndex}}),
         finished, kNoSteps);
}

void BattleCommandRush(const std::string& battleId, Finished finished) {
    Send(API::BattleCommandRush, BeforeCommon({{"battle_id", battleId}}), finished, kNoSteps);
}

}  // namespace NetworkAPI
