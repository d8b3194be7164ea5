// The whole client against the sandbox. CPU times are the game thread's, so the server's work is not in them.

#include <benchmark/benchmark.h>
#include <malloc.h>

#include "app/scene_control_helper.h"
#include "bench/whole_client.h"
#include "engine/platform/files.h"
#include "engine/platform/window.h"
#include "engine/render/graphics.h"

namespace {

using namespace bench;
using Kp::SceneID;

constexpr int kSettlingFrames = 30;

/// A line of the kernel's account of this process, such as "VmRSS".
double Megabytes(std::string_view key) {
    for (const auto& line : engine::Split(*engine::ReadFile("/proc/self/status"), "\n"))
        if (line.starts_with(key)) return std::stod(line.substr(key.size() + 1)) / 1024;
    return 0;
}

/// Changes scene, lets it fetch and stage what it shows, and draws it once.
void Visit(drive::Driver& driver, SceneID scene) {
    SceneControlHelper::SceneChange(scene);
    driver.WaitUntil([] { return !SceneControlHelper::IsLoading(); });
    driver.Frames(kSettlingFrames);
    Draw();
}

/// The scenes that need no hand-over.
constexpr SceneID kTour[] = {SceneID::QUESTSELECT,
                             SceneID::RAIDSELECT,
                             SceneID::QUESTENDSELECT,
                             SceneID::DECKMAKE2,
                             SceneID::HELPERSETTING,
                             SceneID::STORY,
                             SceneID::MENUOPTIONSOUND,
                             SceneID::MENUOPTIONOTHER,
                             SceneID::MENUPASSWORD,
                             SceneID::MEMBERTOP,
                             SceneID::ITEM,
                             SceneID::DIORAMATOP,
                             SceneID::DIORAMASHOP,
                             SceneID::GACHATOP,
                             SceneID::GIFTBOX,
                             SceneID::FRIENDLIST,
                             SceneID::CHALLENGE,
                             SceneID::VOTETOP,
                             SceneID::SHOPAP,
                             SceneID::HOME};

/// Budget: 400 MB at the peak, and 5 % of growth. Run it alone for a peak that is its own.
void MemoryOver200SceneChanges(benchmark::State& state) {
    Game game("include include/veteran.steps\nbattle 3 4\nwait-text Skill0/Selected");
    Draw();
    const auto tour = [&](int changes) {
        for (int i = 0; i < changes; ++i) Visit(game.driver, kTour[i % std::size(kTour)]);
    };
    tour(2 * std::size(kTour));
    const double before = Megabytes("VmRSS");
    for (auto _ : state) tour(200);
    state.counters["growth %"] = 100 * (Megabytes("VmRSS") - before) / before;
    state.counters["peak MB"] = Megabytes("VmHWM");
}
BENCHMARK(MemoryOver200SceneChanges)->Unit(benchmark::kSecond)->Iterations(1);

/// Budget: 400 MB, server included. Run it alone, like the one above.
void MemoryOverWholeJourneys(benchmark::State& state) {
    constexpr int kFramesPerDrawing = 20;
    for (auto _ : state)
        for (const char* name : AllJourneysAnd({"raid", "monkey_new", "campaign"})) {
            // Each journey starts the game anew, which for a player is a process without the last one's free memory.
            malloc_trim(0);
            Game game;
            game.driver.afterFrame = [] {
                if (engine::Time::FrameCount() % kFramesPerDrawing == 0) Draw();
            };
            game.driver.PlayFile(Journey(name));
        }
    state.counters["peak MB"] = Megabytes("VmHWM");
    state.counters["libraries MB"] = Megabytes("RssFile");
}
BENCHMARK(MemoryOverWholeJourneys)->Unit(benchmark::kSecond)->Iterations(1);

/// Budget: 1 s. The driver program stands in for the client, so this also holds a server's start.
void ProcessStartToDrawnTitle(benchmark::State& state) {
    const drive::ScratchFolder folder;
    engine::WriteFile(folder.Path() / "title", "wait-scene TITLE");
    const auto command = Format("cd '{0}' && '{1}/bin/orsol-drive' --draw title >/dev/null", folder.Path().native(),
                                engine::Folders::Install().native());
    for (auto _ : state)
        if (std::system(command.c_str()) != 0) state.SkipWithError("the title did not come");
}
BENCHMARK(ProcessStartToDrawnTitle)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);

/// Budget: 1 s, with the packs in the cache. Of all its frames only the last is drawn.
void TitleTapToHome(benchmark::State& state) {
    Game game("include include/veteran.steps");
    for (auto _ : state) {
        state.PauseTiming();
        game.driver.Play("restart\nwait-scene TITLE");
        state.ResumeTiming();
        game.driver.Play("include include/login.steps");
        Draw();
    }
}
BENCHMARK(TitleTapToHome)->Unit(benchmark::kMillisecond)->Iterations(5);

/// Plays a journey and notes, for each scene, the dearest change to it: all frames from the request until a second
/// after the scene is up, and one drawn frame.
void TimeSceneChanges(const std::filesystem::path& journey, std::map<SceneID, double>& dearest) {
    namespace fs = std::filesystem;
    const drive::ScratchFolder cold, warm;
    drive::Driver(cold.Path()).PlayFile(journey);
    fs::create_directories(warm.Path() / "device0");
    fs::rename(cold.Path() / "device0/cache", warm.Path() / "device0/cache");

    drive::Driver driver(warm.Path());
    double spent = 0;
    int framesLeft = 0;
    SceneID scene = SceneID::NON_SCENE;
    driver.afterFrame = [&] {
        if (engine::Scene::ActiveIndex() < static_cast<int>(SceneID::TITLE)) return;
        if (SceneControlHelper::IsLoading()) {
            if (scene != SceneControlHelper::GetCurrentSceneID() || framesLeft == 0) spent = 0;
            scene = SceneControlHelper::GetCurrentSceneID();
            framesLeft = kSettlingFrames;
        }
        if (framesLeft == 0) return;
        if (--framesLeft == 0) Draw();
        spent += FrameSoFar().cpu;
        dearest[scene] = std::max(dearest[scene], spent);
    };
    driver.PlayFile(journey);
}

/// Budget: 100 ms each, with the packs in the cache.
void SceneChanges(benchmark::State& state) {
    {
        // No player changes scene before the title has been drawn.
        Game game;
        game.driver.drawsFrames = true;
        game.driver.Play("wait-scene TITLE\nframes 30");
    }
    std::map<SceneID, double> dearest;
    for (auto _ : state)
        for (const char* name : AllJourneysAnd({"raid_list", "extreme", "options"}))
            TimeSceneChanges(Journey(name), dearest);
    for (const auto& [scene, cost] : dearest) state.counters[engine::EnumName(scene)] = cost;
}
BENCHMARK(SceneChanges)->Unit(benchmark::kSecond)->Iterations(1);

/// Budget: 33 ms of real time. The CPU column holds all of the renderer's threads.
void DrawnFrame(benchmark::State& state, const char* steps) {
    Game game(steps);
    Draw();
    for (auto _ : state) {
        game.driver.Frames();
        Draw();
    }
    state.counters["draw calls"] = engine::Graphics::DrawCalls();
}
BENCHMARK_CAPTURE(DrawnFrame, home, "include include/veteran.steps")
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime()
    ->MeasureProcessCPUTime()
    ->Iterations(150);
// The whole of a rare draw, from the gate to the reveal.
BENCHMARK_CAPTURE(DrawnFrame, gacha,
                  "include include/veteran.steps\ntap AreaGacha\ntap goDisplayGacha\ntap gachaButtons1\ntap \"OK\"\n"
                  "wait-scene GACHAANIM")
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime()
    ->MeasureProcessCPUTime()
    ->Iterations(270);
BENCHMARK_CAPTURE(DrawnFrame, panel_battle,
                  "include include/veteran.steps\nbattle 14 1\ntap Cell_1_1\ninclude include/panel_begin.steps\n"
                  "tap autoButton\ntap attackButton")
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime()
    ->MeasureProcessCPUTime()
    ->Iterations(150);
BENCHMARK_CAPTURE(DrawnFrame, map, "include include/veteran.steps\nbattle 14 1\ntap ArrowTop")
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime()
    ->MeasureProcessCPUTime()
    ->Iterations(150);
BENCHMARK_CAPTURE(DrawnFrame, viewer,
                  "include include/veteran.steps\ninclude include/open_members.steps\ntap 1/memberPanels1\n"
                  "tap \"着替え\"\nwait-text goWearingMark\nframes 30\ntap 400 400")
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime()
    ->MeasureProcessCPUTime()
    ->Iterations(110);  // Fewer than it takes for the controls to hide.
BENCHMARK_CAPTURE(DrawnFrame, battle, "include include/veteran.steps\nbattle 3 4\nwait-text Skill0/Selected\ntap auto")
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime()
    ->MeasureProcessCPUTime()
    ->Iterations(150);

}  // namespace
