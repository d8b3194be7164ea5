/*
 * Checks the map rules without a scene: Build takes over a board, Search finds a walk on it,
 * Reconcile merges local progress into a begin reply and ChangeHp applies a cell's effect to the
 * teams. The results land in static members of Map that outlive a single case, so the tests set
 * what they rely on and also check that old values are gone. Boards are written as small drawings,
 * which keeps each case readable as a picture.
 */
#include <gmock/gmock.h>

#include "sandbox/server/map_boards.h"
#include "screens/map/map.h"
#include "tests/support/engine_test.h"

namespace {

using namespace Orsol::Map;
using enum MoveType;
using R = OrsolResponse;
using testing::ElementsAre;
using MapRules = EngineTest;

/// Drawn as in the sample content: "." is a plain cell, "G" a goal and "W" a warp.
RefList<CellData> Board(std::vector<std::string> drawing) {
    // Cells and passages alternate in both directions: ".-." is a row of two cells, and "| |"
    // holds the passages down from them. Arrow signs are passages that can be walked one way.
    const sandbox::BoardRow board{.drawing = std::move(drawing)};
    RefList<CellData> cells;
    for (const auto place : sandbox::PlacesOf(board))
        cells.push_back(DescribeCell(sandbox::FindMap(14, 1), board, place));
    return cells;
}

/// Members with these HP, of 100; a negative one is an empty slot.
Teams TeamsWith(const std::vector<std::vector<int>>& hp) {
    Teams teams;
    for (const auto& slots : hp) {
        auto& members = teams.AddNew()->members;
        for (const int left : slots)
            members.push_back(left < 0 ? nullptr
                                       : MakeRef<R::BattleMember>(R::BattleMember{.maxHp = 100, .curHp = left}));
    }
    return teams;
}

TEST_F(MapRules, AWalkIsShortestObeysOneWayPassagesAndPassesNoGoalOrWarp) {
    // An empty route means that the search must fail. Where two walks are equally short, the
    // sideways step comes first. With "^" on the left, the way from 0_0 to 1_0 takes Right,
    // Bottom, Left instead of one step down. A goal or warp blocks the way through, yet a walk may
    // end on a goal or start on a warp.
    const struct {
        std::vector<std::string> drawing;
        Place from, to;
        std::vector<MoveType> route;
    } cases[] = {
        {{".-.", "| |", ".-."}, {1, 1}, {0, 0}, {Left, Top}},
        {{".-.", "| |", ".-."}, {0, 0}, {1, 1}, {Right, Bottom}},
        {{".-.", "^ |", ".-."}, {1, 0}, {0, 0}, {Top}},
        {{".-.", "^ |", ".-."}, {0, 0}, {1, 0}, {Right, Bottom, Left}},
        {{".<.", "v", "."}, {0, 1}, {1, 0}, {Left, Bottom}},
        {{".>."}, {0, 1}, {0, 0}, {}},
        {{".-G-."}, {0, 0}, {0, 2}, {}},
        {{".-W-."}, {0, 0}, {0, 2}, {}},
        {{"W-.-G"}, {0, 0}, {0, 2}, {Right, Right}},
        {{".-."}, {0, 0}, {0, 0}, {}},
        {{".-."}, {0, 0}, {0, 5}, {}},
        {{".-."}, {3, 0}, {0, 0}, {}},
    };
    for (const auto& [drawing, from, to, route] : cases) {
        SCOPED_TRACE(testing::PrintToString(drawing));
        Map::Build(Board(drawing));
        EXPECT_EQ(Map::Search(from.row, from.col, to.row, to.col), !route.empty());
        // A failed search must also wipe the route and target that the case before left behind,
        // and Col then reads -1.
        EXPECT_EQ(Map::Route, route);
        EXPECT_EQ(Map::IsAdjacent, route.size() == 1);
        EXPECT_EQ(Map::Col, route.empty() ? -1 : to.col);
    }
}

TEST_F(MapRules, TwoCellsInOnePlaceLeaveTheOldBoard) {
    Map::Build(Board({".-."}));
    auto doubled = Board({"."});
    doubled.push_back(doubled.front());
    EXPECT_THROW(Map::Build(doubled), std::invalid_argument);
    // The one-cell board has no such walk, so finding it proves that the failed Build left the
    // first board in place.
    EXPECT_TRUE(Map::Search(0, 0, 0, 1));
}

TEST_F(MapRules, LocalProgressCountsOnlyWhileTheServerIsWhereItWas) {
    // Each of the last three cases differs from the first in one point, the first-time flag, the
    // timing or the column, and each alone is enough to discard the local progress.
    const struct {
        R::MapBegin server;
        bool inStep;
    } cases[] = {{{.timing = 7}, true},
                 {{.isFirst = true, .timing = 7}, false},
                 {{.timing = 8}, false},
                 {{.currentCol = 1, .timing = 7}, false}};
    for (const auto& [server, inStep] : cases) {
        Map::ResetLocalMove();
        Map::MoveTiming = 7;
        Map::MoveRoutes = {Right, Right};
        Map::DropItems = {0, 0, 0, 1, 600};
        Map::DeckHp = {10, 20, 0, 0};
        R reply;
        (reply.mapBegin = MakeRef<R::MapBegin>(server))->cells = Board({".-.-.-."});
        (reply.mapDropItems = MakeRef<R::MapDropItems>())->counts = {0, 0, 0, 0, 5};
        // One team more than the local list knows.
        const Teams teams = (reply.mapTeams = MakeRef<R::MapTeams>())->teams = TeamsWith({{90, 80, -1}, {-1, 70}});

        // In step, two moves right from column 0 lead to column 2, whose cell then counts as
        // finished. Otherwise the server's column stands.
        EXPECT_EQ(Map::Reconcile(reply).col, inStep ? 2 : server.currentCol);
        EXPECT_EQ(reply.mapBegin->cells[2]->isFinished, inStep);
        EXPECT_FALSE(reply.mapBegin->cells[3]->isOpened);
        EXPECT_EQ(Map::MoveRoutes.size(), inStep ? 2 : 0);
        EXPECT_EQ(reply.mapDropItems->counts.back(), inStep ? 600 : 5);
        EXPECT_EQ(teams[0]->members[1]->curHp, inStep ? 20 : 80);
        EXPECT_EQ(teams[1]->members[1]->curHp, 70);
        // Each team takes four places, with 0 for an empty or absent member. The second team is
        // unknown locally, so its 70 comes from the server in both outcomes.
        EXPECT_THAT(Map::DeckHp, ElementsAre(inStep ? 10 : 90, inStep ? 20 : 80, 0, 0, 0, 70, 0, 0));
    }
}

TEST_F(MapRules, OnlyAHighHealingRevivesAndNoDamageFells) {
    // The team has 0, 3, an empty slot and 95 HP of 100. Healing by 10 stops at 100 instead of
    // 105, and damage by 10 leaves the member with 3 at 1. The sign of a damage makes no
    // difference, and a fallen member stays at 0 unless the healing is high.
    const struct {
        CellData::Type type;
        int value;
        std::vector<int> after;
    } cases[] = {{CellData::Type::Healing, 10, {0, 13, 0, 100}},
                 {CellData::Type::HighHealing, 10, {10, 13, 0, 100}},
                 {CellData::Type::Damaging, 10, {0, 1, 0, 85}},
                 {CellData::Type::Damaging, -10, {0, 1, 0, 85}}};
    for (const auto& [type, value, after] : cases) {
        const Teams teams = TeamsWith({{0, 3, -1, 95}});
        Map::ChangeHp(teams, type, value);
        EXPECT_EQ(Map::DeckHp, after) << value;
        // The member's own record has to change along with the list in DeckHp.
        EXPECT_EQ(teams[0]->members[3]->curHp, after[3]);
    }
}

}  // namespace
