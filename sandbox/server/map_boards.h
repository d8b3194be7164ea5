#pragma once

#include "data/records/map.h"
#include "sandbox/server/stages.h"

/// The boards of the map stages, as maps.json draws them.
namespace sandbox {

using CellType = R::MapBegin::Cell::Type;
using AchievementType = R::MapMove::Result::Achievement::Type;

// clang-format off

/// The enemies of a battle cell.
struct EncounterRow {
    RECORD_FIELDS(
        (int, id, "id")  // its wave group id
        (std::string, name, "name")
        (bool, raid, "raid")  // it is fought as a raid, which no list shows
        (List<RefList<EnemyRow>>, waves, "waves")
    )
};

/// What a letter of a drawing stands for.
struct CellRow {
    RECORD_FIELDS(
        (CellType, type, "type")
        (Ref<RewardRow>, reward, "reward")
        (int, health, "health")  // the HP that it gives or takes
        (int, encounter, "encounter")
    )
};

struct AchievementRow {
    RECORD_FIELDS(
        (AchievementType, type, "type")
        (std::string, name, "name")
        (Ref<RewardRow>, reward, "reward")
    )
};

struct BoardRow {
    RECORD_FIELDS(
        (int, background, "background")
        // Letters are cells, at even places of even lines. Between them, "-" and "|" lead both ways, and "<", ">",
        // "^" and "v" one way, after a question.
        (List<std::string>, drawing, "drawing")
    )
};

/// The stage's own `firstClear` is the reward for having every achievement.
struct MapRow {
    RECORD_FIELDS(
        (int, questId, "quest_id")
        (int, stageId, "stage_id")
        (RefList<BoardRow>, boards, "boards")  // a warp leads to the start of the next
        (TextMap<Ref<CellRow>>, legend, "legend")
        (RefList<EncounterRow>, encounters, "encounters")
        (RefList<AchievementRow>, achievements, "achievements")
    )
};

// clang-format on

struct Place {
    int row = 0, col = 0;
    bool operator==(const Place&) const = default;
};

const RefList<MapRow>& Maps();
/// Absent for a stage that has none; `FindMap` refuses it.
Ref<MapRow> MapIfAny(int questId, int stageId);
const MapRow& FindMap(int questId, int stageId);
/// Row by row.
std::vector<Place> PlacesOf(const BoardRow& board);
/// Absent where the board has no cell.
Ref<CellRow> CellAt(const MapRow& map, const BoardRow& board, Place place);
/// Those that a cell of a board leads to. Others may still be unfinished, and so may all of a map without a stage.
std::vector<Ref<EncounterRow>> EncountersToMeet(const MapRow& map);
Place StartOf(const MapRow& map, const BoardRow& board);
/// Where the step leads; nothing when no passage goes that way.
std::optional<Place> Step(const BoardRow& board, Place from, MapMoveRequest::MoveType step);
/// The cell as it is before anybody has been there.
Ref<R::MapBegin::Cell> DescribeCell(const MapRow& map, const BoardRow& board, Place place);

/// The counter of the board and the panel battle that a drop raises, and by how much.
orsol::battle::DropItemType MapDropKind(const RewardRow& reward);
int MapDropAmount(const RewardRow& reward);

}  // namespace sandbox
