#pragma once

#include "tools/drive/driver.h"
#include "tools/drive/scratch_folder.h"

/// What the benchmarks of the whole client share.
namespace bench {

/// A client with empty folders, its server and an off-screen window, after the given steps.
struct Game {
    explicit Game(std::string_view steps = "");
    drive::ScratchFolder folder;
    drive::Driver driver{folder.Path()};
};

/// In milliseconds. `cpu` is the game thread's, which other work on the machine disturbs far less than `wall`.
struct Cost {
    double wall = 0, cpu = 0;
};

/// Since the latest frame began, so without the driver's wait for the server.
Cost FrameSoFar();
/// Waits until the renderer has drawn all that it was given.
void FinishDrawing();
/// Draws the scene as it stands, to the end.
void Draw();

/// Between them these journeys reach every area of the game.
using Journeys = std::vector<const char*>;
inline const Journeys kMainRoad = {"first_run", "quest", "battle_win", "team", "event", "story"};
inline const Journeys kAreas = {"member",        "bag_and_exchange", "map_clear", "panel_raid", "room_visit",
                                "room_post",     "room_shop",        "gacha",     "gifts",      "shop",
                                "friends",       "challenges",       "vote",      "power_up",   "limit_break",
                                "sell_and_store"};
/// These take photographs.
inline const Journeys kPhotographs = {"viewer", "room_edit"};
/// All of those, and then `further`.
Journeys AllJourneysAnd(const Journeys& further);

std::filesystem::path Journey(std::string_view name);

}  // namespace bench
