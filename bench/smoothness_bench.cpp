// What a player feels as a wait or a stutter.

#include <benchmark/benchmark.h>

#include "bench/whole_client.h"
#include "engine/render/graphics.h"
#include "screens/battle/input_board.h"

namespace {

using namespace bench;
using Kp::SceneID;

/// From the scene change until the board takes a command, in the first battle after a start, of six against five.
/// Budget: 90 frames with the packs in the cache.
void FramesToFirstCommand(benchmark::State& state) {
    Game game("include include/veteran.steps");
    int frames = 0;
    game.driver.afterFrame = [&] { ++frames; };
    const auto countFrames = [&] {
        frames = 0;
        game.driver.Play("battle 3 4");
        const bool ready = game.driver.WaitUntil([] {
            const auto board = engine::Scene::FindComponent<orsol::battle2::InputBoard>();
            return board && board->IsWaiting();
        });
        if (!ready) state.SkipWithError("no command was asked for");
        return frames;
    };
    for (auto _ : state) {
        state.counters["downloading"] = countFrames();
        game.driver.Play("include include/veteran.steps");
        state.counters["cached"] = countFrames();
    }
}
BENCHMARK(FramesToFirstCommand)->Unit(benchmark::kSecond)->Iterations(1);

struct Frame {
    Cost cost;
    const char* journey;
    int number;
    SceneID scene;
};

void PlayDrawn(const char* journey, std::vector<Frame>& frames) {
    static bool started = false;
    Game game;
    int number = 0;
    game.driver.drawsFrames = true;
    game.driver.afterFrame = [&] {
        FinishDrawing();
        ++number;
        if (started) frames.push_back({FrameSoFar(), journey, number, drive::ActiveScene()});
        started |= engine::Graphics::DrawCalls() > 0;
    };
    game.driver.PlayFile(Journey(journey));
}

/// Adds the figures by one of the two clocks, and returns the worst frames by it as lines of text.
std::string Report(benchmark::State& state, std::vector<Frame> frames, const std::string& name, double Cost::*clock) {
    constexpr std::size_t kWorstShown = 8;
    const auto time = [clock](const Frame& frame) { return frame.cost.*clock; };
    std::ranges::sort(frames, std::greater(), time);
    state.counters[name + " median"] = time(frames[frames.size() / 2]);
    state.counters[name + " 99%"] = time(frames[frames.size() / 100]);
    for (const int limit : {33, 66})
        state.counters[Format("{0} over {1}", name, limit)] =
            static_cast<double>(std::ranges::count_if(frames, [&](const Frame& frame) { return time(frame) > limit; }));

    std::string lines = Format("\n  the worst by {0} time:", name);
    for (const Frame& frame : std::span(frames).first(kWorstShown))
        lines += Format("\n  {0,6:0.0} ms, {1,5:0.0} of CPU  {2}, frame {3} of {4}", frame.cost.wall, frame.cost.cpu,
                        frame.scene, frame.number, frame.journey);
    return lines;
}

/// Draws every frame of the journeys, each of which begins with an empty pack cache. The process's frames up to the
/// first that shows anything belong to its start. Budget: of the others, in wall time, at most 1 in 2,000 over 33 ms,
/// and none over 66 ms.
void DroppedFrames(benchmark::State& state, const Journeys& journeys) {
    std::vector<Frame> frames;
    for (auto _ : state)
        for (const char* journey : journeys) PlayDrawn(journey, frames);
    state.counters["frames"] = static_cast<double>(frames.size());
    state.SetLabel(Report(state, frames, "wall", &Cost::wall) + Report(state, frames, "cpu", &Cost::cpu));
}
BENCHMARK_CAPTURE(DroppedFrames, main_road, kMainRoad)->Unit(benchmark::kSecond)->Iterations(1);
BENCHMARK_CAPTURE(DroppedFrames, areas, kAreas)->Unit(benchmark::kSecond)->Iterations(1);
BENCHMARK_CAPTURE(DroppedFrames, photographs, kPhotographs)->Unit(benchmark::kSecond)->Iterations(1);

}  // namespace
