#pragma once

#include "data/records/panel_battle.h"
#include "data/records/quest.h"
#include "sandbox/server/map_boards.h"

/// A player's run over the boards of a map stage. The board's endpoints walk it, and the panel battle fights its
/// encounters.
namespace sandbox {

// clang-format off

struct MapMember {
    RECORD_FIELDS(
        (Ref<R::UserCostume>, costume, "costume")  // with the values that count in a fight; its `hp` is her most
        (int, hp, "hp")
    )
};

struct MapTeam {
    static constexpr int kSlots = 4;
    RECORD_FIELDS(
        (RefList<MapMember>, members, "members")  // always `kSlots`; an empty slot is absent
    )
};

struct MapRun {
    RECORD_FIELDS(
        (int, questId, "quest_id")
        (int, stageId, "stage_id")
        (std::string, supporterId, "supporter_id")  // a rival's user id, or empty
        (int, board, "board")  // from 0
        (int, row, "row")
        (int, col, "col")
        (int, timing, "timing")  // changes with each confirmed move
        (List<std::string>, finished, "finished")  // the cells whose event is over
        (RefList<RewardRow>, drops, "drops")  // paid at the goal
        // The panel battle keeps the rest up to date.
        (RefList<MapTeam>, teams, "teams")  // always three
        (int, teamIndex, "team_index")  // the team that fought last
        (int, continues, "continues")  // used so far, of the stage's `continues`
        (bool, anyFell, "any_fell")
        (std::string, battleId, "battle_id")  // of the encounter that is being fought; empty on the board
        (Ref<MapRun>, setAside, "set_aside")  // see `RunOf`
    )
};

// clang-format on

/// Absent when the player is on no map. A run that the data files do not bear out is left out, as `BattlesOf` does. One
/// that is begun meanwhile sets it aside, and the end of that brings it back.
Ref<MapRun> RunOf(Player& player);
/// Refuses when the player is on no map.
MapRun& RequireRun(Player& player);
/// Pays for the stage and musters the teams.
MapRun& BeginRun(Player& player, const StageRow& stage, int deckId, const std::string& supporterId);
/// For the goal, a loss and a retire alike. A battle of the run is over with it.
void EndRun(Player& player);
/// The run as the quest screens list it, also in mid-battle; absent when there is none.
Ref<R::UnfinishedBattle> UnfinishedRun(Player& player);

const StageRow& StageOf(const MapRun& run);
const MapRow& MapOf(const MapRun& run);
const BoardRow& BoardOf(const MapRun& run);
bool IsFinished(const MapRun& run, int board, Place place);
/// Marks the token's cell.
void FinishCell(MapRun& run);

/// The encounter on the token's cell until it is won; absent otherwise.
Ref<EncounterRow> PendingEncounter(const MapRun& run);
/// Frees the board for the next step. Nothing is paid.
void WinEncounter(MapRun& run);

bool IsStanding(const MapTeam& team);
/// Up to the last team that has a member.
int TeamCount(const MapRun& run);
/// The team that fought last or, if that has fallen, the first that stands.
int NextTeam(const MapRun& run);
/// The five counters, by `MapDropKind`.
List<int> DropCounts(const MapRun& run);

/// As she is outside a fight: with every skill ready, and no conditions. Absent for an empty slot.
Ref<R::BattleMember> DescribeMapMember(const Ref<MapMember>& member);
RefList<R::BattleTeam> DescribeTeams(const MapRun& run);
/// The enemies' names, looks and elements.
RefList<R::BattleWave> DescribeWaves(const EncounterRow& encounter);

}  // namespace sandbox
