/*
 * Keeps the board as a graph of places, finds walks on it, and holds progress in statics that
 * outlive a scene. `Build` fills the graph and `Search` reads it to arm `Route`, telling `Field`,
 * if there is one, to show the walk. `Reconcile` settles whether the server's reply or the locally
 * noted steps, drops and HP count, and brings both sides into line. `ChangeHp` then keeps the
 * members and `DeckHp` in step.
 */
#include "screens/map/map.h"

#include "screens/map/field.h"

namespace Orsol::Map {
namespace {

constexpr int kTeamSlots = 4;

// Keyed by place, so finding a neighbour is a lookup of `After`. The records are shared with the
// list given to `Build`.
std::map<Place, Ref<CellData>> cells;

const engine::OnReset reset{[] {
    cells.clear();
    Map::Reset();
    Map::ResetLocalMove();
}};

/// For each cell from which the destination can be reached, the first step there. Searches backward.
std::map<Place, MoveType> StepsToward(Place destination) {
    std::map<Place, MoveType> steps;
    for (std::deque<Place> queue{destination}; !queue.empty(); queue.pop_front()) {
        const CellData& cell = *cells.at(queue.front());
        const bool endsWalks = cell.type == CellData::Type::Goal || cell.type == CellData::Type::Warp;
        // A goal or warp still gets a step of its own, so a walk may start on it, but the search
        // does not go back through it unless it is the destination.
        if (endsWalks && queue.front() != destination) continue;
        for (const MoveType side : kDirections) {
            const auto from = cells.find(queue.front().After(side));
            // The destination gets no entry, so a search from a cell to itself finds no walk. The
            // passage is tested in the walking direction, from the outer cell to the queued one.
            if (from == cells.end() || from->first == destination || !Leads(*from->second, Opposite(side), cell))
                continue;
            // The queue spreads outward from the destination, so the first step noted for a cell
            // lies on a shortest walk. `emplace` refuses later ones, which also keeps a cell from
            // being queued twice.
            if (steps.emplace(from->first, Opposite(side)).second) queue.push_back(from->first);
        }
    }
    return steps;
}

/// Absent for an empty slot.
Ref<OrsolResponse::BattleMember> MemberAt(const Teams& teams, int entry) {
    // Entry 6 is slot 2 of team 1, as 6 / 4 = 1 and 6 % 4 = 2.
    const auto& team = teams[entry / kTeamSlots];
    return team && entry % kTeamSlots < team->members.size() ? team->members[entry % kTeamSlots] : nullptr;
}

void NoteHp(const Teams& teams) {
    Map::DeckHp.clear();
    for (int entry = 0; entry < teams.size() * kTeamSlots; ++entry) {
        const auto member = MemberAt(teams, entry);
        // An empty slot still takes an entry, so that an index means the same slot here and in the
        // teams.
        Map::DeckHp.push_back(member ? member->curHp : 0);
    }
}

}  // namespace

Place Place::After(MoveType step) const {
    return {row + (step == MoveType::Bottom) - (step == MoveType::Top),
            col + (step == MoveType::Right) - (step == MoveType::Left)};
}

// Relies on the directions counting from 1 in the order of `kDirections`: Top is 1 and (1 + 1) % 4
// = 2 picks Bottom; Right is 4 and 5 % 4 = 1 picks Left.
MoveType Opposite(MoveType direction) { return kDirections.at((int(direction) + 1) % kDirections.size()); }

bool Leads(const CellData& from, MoveType direction, const CellData& to) {
    using Vertical = CellData::VerticalRootType;
    using Horizontal = CellData::HorizontalRootType;
    // A cell stores its top and left passages, so a step up or left asks `from`, and a step down
    // or right asks `to`.
    switch (direction) {
        case MoveType::Top:
            return from.rootTop == Vertical::Bidirectional || from.rootTop == Vertical::OneWayTop;
        case MoveType::Left:
            return from.rootLeft == Horizontal::Bidirectional || from.rootLeft == Horizontal::OneWayLeft;
        case MoveType::Bottom:
            return to.rootTop == Vertical::Bidirectional || to.rootTop == Vertical::OneWayBottom;
        case MoveType::Right:
            return to.rootLeft == Horizontal::Bidirectional || to.rootLeft == Horizontal::OneWayRight;
    }
    return false;
}

void Map::Build(const RefList<CellData>& list) {
    // Filled apart and moved in at the end, so a throw leaves `cells` untouched.
    std::map<Place, Ref<CellData>> built;
    for (const auto& cell : list)
        if (!built.emplace(PlaceOf(*cell), cell).second)
            throw std::invalid_argument(Format("the board has two cells at {0}_{1}", cell->row, cell->col));
    cells = std::move(built);
}

bool Map::Search(int beginRow, int beginCol, int endRow, int endCol) {
    // Comes before the checks, so a search that fails ends the earlier walk too.
    Reset();
    const Place begin{beginRow, beginCol}, end{endRow, endCol};
    if (!cells.contains(end)) return false;
    const auto steps = StepsToward(end);
    if (!steps.contains(begin)) return false;
    // Each step brings the place one nearer to the end. From 2_1, Top and Right lead over 1_1 to
    // 1_2.
    for (Place place = begin; place != end; place = place.After(Route.back())) Route.push_back(steps.at(place));
    IsAdjacent = Route.size() == 1;
    Row = endRow;
    Col = endCol;
    if (Field::Instance) Field::Instance->ShowWalk(true);
    return true;
}

void Map::Reset() {
    if (Field::Instance) Field::Instance->ShowWalk(false);
    Route.clear();
    Index = 0;
    IsAdjacent = false;
    Row = Col = -1;
}

void Map::ResetLocalMove() {
    MoveTiming = BeginRow = BeginCol = 0;
    MoveRoutes.clear();
    DropItems.clear();
    DeckHp.clear();
}

Place Map::Reconcile(OrsolResponse& beginReply) {
    const OrsolResponse::MapBegin& board = *beginReply.mapBegin;
    Place token{board.currentRow, board.currentCol};
    // Local steps count only if they began in the very state that the server reports.
    if (board.isFirst || board.timing != MoveTiming || token != Place{BeginRow, BeginCol}) ResetLocalMove();
    MoveTiming = board.timing;
    BeginRow = token.row;
    BeginCol = token.col;

    // Replays the steps from the server's position: from 3_1, Top and Top mark 2_1 and 1_1, and
    // the token ends on 1_1. After a reset there are no steps and it stays put.
    for (const MoveType step : MoveRoutes) {
        token = token.After(step);
        if (const auto cell = board.cells.Find([&](const auto& other) { return PlaceOf(*other) == token; }))
            cell->isOpened = cell->isFinished = true;
    }

    // An empty list means that nothing is noted locally; otherwise the local counts replace the
    // reply's.
    if (DropItems.empty()) DropItems = beginReply.mapDropItems->counts.Items();
    beginReply.mapDropItems->counts = DropItems;

    // Members beyond the local list keep the server's HP.
    const Teams& teams = beginReply.mapTeams->teams;
    for (int entry = 0; entry < std::min<int>(std::ssize(DeckHp), teams.size() * kTeamSlots); ++entry)
        if (const auto member = MemberAt(teams, entry)) member->curHp = DeckHp[entry];
    // Makes `DeckHp` cover each slot again, even if it was empty or too short.
    NoteHp(teams);
    return token;
}

// Damage stops at 1, so 30 HP hit by 50 becomes 1, and healing stops at the maximum, so 80 plus 50
// out of 100 becomes 100. A member at 0 is passed over except by high healing, which can raise it.
void Map::ChangeHp(const Teams& teams, CellData::Type type, int value) {
    for (int entry = 0; entry < teams.size() * kTeamSlots; ++entry) {
        const auto member = MemberAt(teams, entry);
        if (!member || (member->curHp <= 0 && type != CellData::Type::HighHealing)) continue;
        // A server may give a damage either sign.
        member->curHp = type == CellData::Type::Damaging ? std::max(member->curHp - std::abs(value), 1)
                                                         : std::min(member->curHp + value, member->maxHp);
    }
    NoteHp(teams);
}

}  // namespace Orsol::Map
