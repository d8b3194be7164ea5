/*
 * Measures what a client frame costs while a battle plays itself. Both benchmarks bring a whole
 * client in a scratch folder to a battle, raise the fighters' hit points, switch on automatic play
 * and then time one frame per iteration. The server's history, kept from just before the loop,
 * gives the number of turns that those frames held.
 */
#include <benchmark/benchmark.h>

#include "sandbox/server/panel_battle.h"
#include "tools/drive/driver.h"
#include "tools/drive/scratch_folder.h"

namespace {

/// Automatic play with skills, without drawing. The CPU column leaves out the server's threads. Budget: 4 ms.
void BattleFrameOfSixAgainstFive(benchmark::State& state) {
    const drive::ScratchFolder folder;
    drive::Driver driver(folder.Path());
    driver.Play("include include/veteran.steps\nbattle 3 4\nwait-text Skill0/Selected");
    driver.EditPlayer([](sandbox::Player& player) {
        for (const auto& fighter : sandbox::BattlesOf(player).back()->fight.fighters)
            fighter->hp = fighter->maxHp = 10'000'000;
    });
    driver.Play("tap auto\ntap autoUseSkill\naim 10");
    driver.Server().KeepHistory();
    for (auto _ : state) driver.Frames();
    // A count near zero would mean that the loop timed a standing battle, so read the frame time
    // together with this number.
    state.counters["turns"] = static_cast<double>(std::ranges::count(driver.Server().History(), "/battleAction"));
}
BENCHMARK(BattleFrameOfSixAgainstFive)->Unit(benchmark::kMillisecond)->Iterations(3000);

/// The same for a panel battle of three against three. Budget: 4 ms.
void PanelBattleFrame(benchmark::State& state) {
    const drive::ScratchFolder folder;
    drive::Driver driver(folder.Path());
    driver.Play("include include/veteran.steps\nbattle 14 1\ntap Cell_1_1\ninclude include/panel_begin.steps");
    driver.EditPlayer([](sandbox::Player& player) {
        const auto& fight = sandbox::LatestPanelBattle(player)->fight;
        // The braces copy the two lists, not the fighters: the copied entries still point at the
        // fighters of the battle, so the new hit points reach it.
        for (const auto& side : {fight.members, fight.enemies})
            for (const auto& fighter : side) fighter->hp = fighter->maxHp = 10'000'000;
    });
    driver.Play("tap autoButton\ntap autoSkillButton\ntap autoRushButton\ntap attackButton");
    driver.Server().KeepHistory();
    for (auto _ : state) driver.Frames();
    state.counters["turns"] =
        static_cast<double>(std::ranges::count(driver.Server().History(), "/battleCommandAttack"));
}
BENCHMARK(PanelBattleFrame)->Unit(benchmark::kMillisecond)->Iterations(3000);

}  // namespace
