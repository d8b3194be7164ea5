#include "sandbox/server/map_boards.h"

#include "sandbox/server/endpoint.h"

namespace sandbox {
namespace {

using Cell = R::MapBegin::Cell;

// Declared early because the two need each other: the file takes the function, and the function
// reads the file through Maps().
void CheckBoards();
const DataFile<RefList<MapRow>> mapFile{"maps", CheckBoards};

/// A blank outside the drawing.
char MarkAt(const BoardRow& board, int line, int column) {
    // Callers look one mark beyond a cell without checking, so row 0 asks for line -1. Lines may
    // also differ in length.
    if (line < 0 || line >= board.drawing.size()) return ' ';
    return column >= 0 && column < std::ssize(board.drawing[line]) ? board.drawing[line][column] : ' ';
}

void CheckBoards() {
    for (const auto& quest : Quests())
        for (const auto& stage : quest->stages) {
            if (stage->type != Const::StageType::Map) continue;
            const auto map = MapIfAny(quest->id, stage->id);
            if (!map || map->boards.empty())
                throw engine::LoadError(Format("the map of stage {0}-{1} is missing", quest->id, stage->id));
            const auto isPaid = [](const auto& achievement) { return bool(achievement->reward); };
            // Judge dereferences these rewards when the goal is reached, so a missing one has to
            // be found here.
            if (!stage->firstClear || !std::ranges::all_of(map->achievements, isPaid))
                throw engine::LoadError(
                    Format("the map of stage {0}-{1} needs a reward for each achievement, and the "
                           "stage in quests.json a first_clear for having them all",
                           quest->id, stage->id));
        }
    for (const auto& map : Maps()) {
        for (const auto& board : map->boards) {
            for (const Place place : PlacesOf(*board)) {
                const auto cell = CellAt(*map, *board, place);
                if (!cell || (cell->encounter != 0 && !ById(map->encounters, cell->encounter)))
                    throw engine::LoadError(Format("the legend or the encounters of {0}-{1} lack \"{2}\"", map->questId,
                                                   map->stageId, MarkAt(*board, 2 * place.row, 2 * place.col)));
            }
            // Called for its throw alone, and after the loop above, since it dereferences the cell
            // of each place it passes.
            StartOf(*map, *board);
        }
        for (const auto& encounter : EncountersToMeet(*map))
            if (!HasEnemies(encounter->waves))
                throw engine::LoadError(Format("encounter {0} of {1}-{2} has no enemies, or none in one wave",
                                               encounter->id, map->questId, map->stageId));
    }
}

/// `marks` are those of the passage values 1 to 3.
template <class Passage>
Passage PassageOf(char mark, std::string_view marks) {
    // The position in `marks` plus one is the value: in "^v|" the "v" stands at 1 and gives 2.
    return marks.find(mark) == std::string_view::npos ? Passage::None : Passage(marks.find(mark) + 1);
}

}  // namespace

const RefList<MapRow>& Maps() { return mapFile(); }

Ref<MapRow> MapIfAny(int questId, int stageId) {
    return Maps().Find([=](const auto& row) { return row->questId == questId && row->stageId == stageId; });
}

const MapRow& FindMap(int questId, int stageId) {
    const auto map = MapIfAny(questId, stageId);
    if (!map) throw Refusal(kRefused, "このステージにマップはありません。");
    return *map;
}

std::vector<Place> PlacesOf(const BoardRow& board) {
    std::vector<Place> places;
    for (int line = 0; line < board.drawing.size(); line += 2)
        for (int column = 0; column < std::ssize(board.drawing[line]); column += 2)
            if (MarkAt(board, line, column) != ' ') places.push_back({line / 2, column / 2});
    return places;
}

Ref<CellRow> CellAt(const MapRow& map, const BoardRow& board, Place place) {
    const auto* row = map.legend.Find(std::string(1, MarkAt(board, 2 * place.row, 2 * place.col)));
    return row ? *row : nullptr;
}

std::vector<Ref<EncounterRow>> EncountersToMeet(const MapRow& map) {
    if (!StageIfAny(map.questId, map.stageId)) return {};
    std::set<int> ids;
    for (const auto& board : map.boards)
        for (const Place place : PlacesOf(*board))
            if (const auto cell = CellAt(map, *board, place)) ids.insert(cell->encounter);
    // The result keeps the order of the map's encounters, not that of the cells.
    return map.encounters.Where([&](const auto& encounter) { return ids.contains(encounter->id); });
}

Place StartOf(const MapRow& map, const BoardRow& board) {
    for (const Place place : PlacesOf(board))
        if (CellAt(map, board, place)->type == CellType::Start) return place;
    throw engine::LoadError("a board has no start");
}

std::optional<Place> Step(const BoardRow& board, Place from, MapMoveRequest::MoveType step) {
    struct Way {
        int down, right;
        std::string_view marks;
    };
    static constexpr std::array<Way, 4> kWays{{{-1, 0, "|^"}, {0, -1, "-<"}, {1, 0, "|v"}, {0, 1, "->"}}};
    // The steps are numbered 1 to 4 for up, left, down and right. A 0 wraps round to a huge
    // unsigned number, so the one comparison refuses it along with 5 and above.
    const auto index = static_cast<std::size_t>(step) - 1;
    if (index >= kWays.size()) return std::nullopt;
    const Way& way = kWays[index];
    const char mark = MarkAt(board, 2 * from.row + way.down, 2 * from.col + way.right);
    if (way.marks.find(mark) == std::string_view::npos) return std::nullopt;
    return Place{from.row + way.down, from.col + way.right};
}

Ref<Cell> DescribeCell(const MapRow& map, const BoardRow& board, Place place) {
    // The reply tells just the passages above and to the left; the other two belong to the cells
    // below and to the right.
    const CellRow& row = *CellAt(map, board, place);
    const auto cell = MakeRef<Cell>();
    *cell = {.type = row.type,
             .row = place.row,
             .col = place.col,
             .rootTop = PassageOf<Cell::VerticalRootType>(MarkAt(board, 2 * place.row - 1, 2 * place.col), "^v|"),
             .hasMessageTop = true,
             .rootLeft = PassageOf<Cell::HorizontalRootType>(MarkAt(board, 2 * place.row, 2 * place.col - 1), "<>-"),
             .hasMessageLeft = true};
    if (row.reward)
        cell->reward = MakeRef<Cell::Reward>(Cell::Reward{MapDropAmount(*row.reward), MapDropKind(*row.reward)});
    if (row.health != 0) cell->health = MakeRef<Cell::Health>(Cell::Health{row.health});
    return cell;
}

orsol::battle::DropItemType MapDropKind(const RewardRow& reward) {
    using enum orsol::battle::DropItemType;
    if (reward.type == Const::RewardType::Gold) return Gold;
    if (reward.type == Const::RewardType::Costume) return reward.rare ? SpecialBox : NormalBox;
    return reward.rare ? SpecialItem : NormalItem;
}

// Gold counts by its amount, anything else as one drop: 500 gold adds 500, a reward of 3 items
// adds 1.
int MapDropAmount(const RewardRow& reward) { return reward.type == Const::RewardType::Gold ? reward.count : 1; }

}  // namespace sandbox
