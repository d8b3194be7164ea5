#pragma once

#include "data/records/map.h"
#include "data/records/panel_battle.h"
#include "engine/engine.h"

namespace Orsol::Map {

using MapMoveRequest::MoveType;
using CellData = OrsolResponse::MapBegin::Cell;
using Teams = RefList<OrsolResponse::BattleTeam>;

inline constexpr std::array kDirections{MoveType::Top, MoveType::Left, MoveType::Bottom, MoveType::Right};

/// Rows grow downward and columns to the right.
struct Place {
    int row = 0, col = 0;

    Place After(MoveType step) const;
    auto operator<=>(const Place&) const = default;
};

inline Place PlaceOf(const CellData& cell) { return {cell.row, cell.col}; }
MoveType Opposite(MoveType direction);
/// Whether the passage between two neighbours lets the token step from the first in that direction.
bool Leads(const CellData& from, MoveType direction, const CellData& to);

/// What outlasts the map scene, so that a battle does not lose it: the board as a graph, the automatic walk, and the
/// progress that the server has not heard of yet.
class Map {
public:
    /// The automatic walk: its steps, how many have been taken, and its destination, which is -1 without one.
    static inline std::vector<MoveType> Route;
    static inline int Index = 0, Row = -1, Col = -1;
    /// The walk is a single step, and so shows neither marker nor indicator.
    static inline bool IsAdjacent = false;

    /// What the server last confirmed, and the steps walked since.
    static inline int MoveTiming = 0, BeginRow = 0, BeginCol = 0;
    static inline std::vector<MoveType> MoveRoutes;
    /// By `orsol::battle::DropItemType`.
    static inline std::vector<int> DropItems;
    /// Four entries a team.
    static inline std::vector<int> DeckHp;

    static bool IsRouteExists() { return Index < std::ssize(Route); }

    /// Throws, keeping the old graph, when two cells have one place.
    static void Build(const RefList<CellData>& cells);
    /// Arms a shortest walk that passes no goal or warp on its way. False, with no walk, when there is none.
    static bool Search(int beginRow, int beginCol, int endRow, int endCol);
    /// Ends the walk.
    static void Reset();
    static void ResetLocalMove();

    /// Takes over the server's position, counters and HP. If the local progress goes on from there, it is applied to
    /// the reply instead. Returns where the token stands.
    static Place Reconcile(OrsolResponse& beginReply);
    /// Applies a healing or damaging cell to the members and to `DeckHp`.
    static void ChangeHp(const Teams& teams, CellData::Type type, int value);
};

}  // namespace Orsol::Map
