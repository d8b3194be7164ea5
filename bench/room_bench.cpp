// The fullest rooms that the cost allows, in the whole client.

#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/render/graphics.h"
#include "screens/room/editor/diorama_main.h"
#include "screens/room/editor/diorama_touch.h"
#include "tools/drive/room.h"
#include "tools/drive/scratch_folder.h"

namespace {

using namespace Diorama;
using enum StaresListType;

/// Five members, and as many of the cheapest things of that kind as the cost leaves room for.
struct FullRoom {
    // Writes the room to a file's bytes once and opens it, so the room is already loaded, and its
    // packs fetched, when a benchmark starts its own work.
    explicit FullRoom(StaresListType kind) {
        engine::Window::EnsureOpen();
        driver.Play("include include/veteran.steps");
        const int cost = kind == Object ? 50 : 200;
        std::vector<int> cheapest;
        for (const auto& entry : GameData::miruModeMaster)
            if (TypeOf(entry) == kind && entry->cost == cost) {
                // The thing is also added to the player's own list, so that the room holds nothing
                // that the player does not have.
                cheapest.push_back(entry->no);
                GameData::userDioramaStareNo.push_back(entry->no);
            }
        std::vector<StageData> items;
        for (int member = 1; member <= 5; ++member) items.push_back(StageData::Create(member, Chara, member));
        // A cost of 50 gives 68 things and a cost of 200 gives 17. They take the found entries in
        // turn, so the master data must have at least one entry of exactly that cost: the
        // remainder is taken by the list's size.
        for (int i = 0; i < 3400 / cost; ++i) {
            auto& item = items.emplace_back(StageData::Create(0, kind, cheapest[i % cheapest.size()]));
            // Rows of nine, 0.7 apart and centred across the room. Thing 10 stands at x = -2.1, z
            // = -2.3, and the last of 68 at x = 0, z = 1.9.
            item.Pos = {i % 9 * 0.7f - 2.8f, 0, i / 9 * 0.7f - 3};
        }
        file = drive::RoomOf(items).Write();
        Open();
    }

    // Looked up on each call, so it still holds after the room has been left and entered again.
    // The room's scene must be up, as the result is used without a check.
    Main& Editor() const { return *engine::Scene::FindComponent<Main>(); }
    /// Gives the frames that the first load took.
    std::int64_t Open() {
        drive::EnterRoom(driver, file, ViewerMode::Edit);
        // The count starts once EnterRoom has returned, so any frames it runs itself are not part
        // of the result.
        const auto start = engine::Time::FrameCount();
        driver.WaitUntil([&] { return Editor().IsComplete(); });
        return engine::Time::FrameCount() - start;
    }

    drive::ScratchFolder folder;
    drive::Driver driver{folder.Path()};
    Bytes file;
};

/// Budget: 33 ms of real time.
void RoomFrameWhileDragging(benchmark::State& state, StaresListType kind) {
    FullRoom room(kind);
    const auto touch = room.Editor().Touch;
    touch->SetActiveController(room.Editor().TargetData()[1]->BaseController);
    // The handles belong to the controller just made active; these frames let them take their
    // places before the grip is looked up.
    room.driver.Frames(2);
    const Vec3 grip = engine::Scene::Find("MoveX")->Find("Grip")->Position();
    // The touch has to begin exactly on the grip, so its place in the room is turned into a point
    // on the screen.
    touch->TouchBegan({.TouchPoint = Vec2(engine::Camera::Main()->WorldToScreenPoint(grip))});
    int frame = 0;
    const auto step = [&] {
        // Pulls by 8 to one side for 30 calls and then by 8 to the other, so after 60 calls the
        // pulls cancel out and the thing does not wander off during the run.
        touch->TouchMoved({.MovePoint = {frame++ / 30 % 2 ? -8 : 8, 0}});
        room.driver.Frames();
        engine::DrawFrame();
        std::array<std::uint8_t, 4> pixel;
        glReadPixels(0, 0, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel.data());
    };
    // A copy, not a reference, since the comparison needs the place from before the step. A touch
    // beside the grip would move nothing, and the loop would then time a room at rest.
    const Vec3 before = room.Editor().GetTarget()->Pos;
    step();
    if (room.Editor().GetTarget()->Pos == before) state.SkipWithError("the handle was missed");
    for (auto _ : state) step();
    state.counters["draw calls"] = engine::Graphics::DrawCalls();
}
BENCHMARK_CAPTURE(RoomFrameWhileDragging, props, Object)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(150);
BENCHMARK_CAPTURE(RoomFrameWhileDragging, monsters, Unique)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime()
    ->Iterations(150);

/// Budget: 150 frames, with the packs in the cache.
void RoomOpening(benchmark::State& state, StaresListType kind) {
    FullRoom room(kind);
    // The constructor has already opened the room, so it is left first and the client gets time to
    // settle at home.
    SceneControlHelper::PopScene();
    room.driver.Play("wait-scene HOME\nframes 60");
    for (auto _ : state) state.counters["frames"] = static_cast<double>(room.Open());
}
// One iteration only: the loop ends with the room open, and a second would not start from home.
BENCHMARK_CAPTURE(RoomOpening, props, Object)->Unit(benchmark::kMillisecond)->Iterations(1);
BENCHMARK_CAPTURE(RoomOpening, monsters, Unique)->Unit(benchmark::kMillisecond)->Iterations(1);

/// Budget: what a drawn frame leaves of 33 ms, the sync to the disk included.
void RoomAutomaticSave(benchmark::State& state) {
    FullRoom room(Object);
    for (auto _ : state) {
        // Each iteration changes the view by a thousandth, so that there is something new to save.
        room.Editor().Touch->TouchTarget.x += 0.001f;
        if (!room.Editor().Save(true)) state.SkipWithError("nothing was saved");
    }
}
BENCHMARK(RoomAutomaticSave)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(20);

}  // namespace
