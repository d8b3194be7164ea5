/*
 * Measures the costume screens and the rules behind them with a box of 3,000 costumes. Each
 * benchmark builds its own session, which logs in, pads the player's global costume list with
 * copies and lays out a grid over it. The benchmarks then work on that grid, on whole scenes that
 * read the same global data, or on the selection rules alone.
 */
#include <benchmark/benchmark.h>

#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "data/screen_arguments.h"
#include "engine/ui/canvas_batch.h"
#include "screens/costume/powerup_rules.h"
#include "tools/drive/driver.h"
#include "tools/drive/scratch_folder.h"
#include "ui/costume/costume_list.h"

namespace {

/// A veteran's session whose grid, with all its marks on, lists 3,000 costumes.
class BigGrid {
public:
    // The division rounds down, so a last page that is only partly filled is not counted and never
    // turned to.
    static constexpr int kCostumes = 3000, kPages = kCostumes / CostumeListContents::MaxCountPerPage;

    BigGrid() {
        driver.Play("include include/veteran.steps");
        auto& owned = GameData::userCostumeList;
        // Costume i is copied to the end, so the loop soon copies its own copies: with 20 costumes
        // at the start, i = 20 copies the first copy. It needs at least one costume to start from.
        for (int i = 0; owned.size() < kCostumes; ++i) {
            owned.push_back(MakeRef<OrsolResponse::UserCostume>(*owned[i]));
            // Every copy gets an id of its own, from 10,000 up. The levels run from 1 to 59 and
            // start again, so i = 58 gives 59 and i = 59 gives 1, which leaves the sorting real
            // work to do.
            owned.back()->possessionId = 10'000 + i;
            owned.back()->level = 1 + i % 59;
        }
        const auto screen = engine::Template::Parse("<Layout><Screen><CostumeGrid/></Screen></Layout>", "bench.xml");
        canvas = screen->Instantiate()->Get<engine::Canvas>();
        grid = canvas->GetNode().GetInChildren<CostumeListContents>();
        using Flag = CostumeListContents::ShowMarkFlag;
        grid->ShowMarkFlags = Flag::Limitbreak | Flag::InDeck | Flag::Supporter | Flag::RareMedal;
        grid->ShowUnselectFlag = Flag::InDeck | Flag::Supporter | Flag::Locked;
        grid->Init(owned, {});
        // Lets the first page settle, so that its building does not fall into the timed loop.
        driver.Frames(60);
    }

    // The folder has to stand before the driver: members are built in this order and destroyed in
    // reverse, so the folder is there for as long as the driver uses it.
    drive::ScratchFolder folder;
    drive::Driver driver{folder.Path()};
    Handle<engine::Canvas> canvas;
    Handle<CostumeListContents> grid;
};

/// The turn, the frame after it and the preparing of that frame's batches. Budget: 5 ms.
void PageTurnOver3000Costumes(benchmark::State& state) {
    BigGrid session;
    for (int page = 0; [[maybe_unused]] auto _ : state) {
        // The numbers run 1, 2 and so on up to kPages - 1, then 0 again, so no two turns in a row
        // ask for the same page.
        session.grid->OnClickPageButton(++page % BigGrid::kPages);
        engine::StepFrame();
        session.canvas->Batch().Prepare();
    }
}
BENCHMARK(PageTurnOver3000Costumes)->Unit(benchmark::kMillisecond);

/// What closing the sort dialog costs.
void SortOf3000Costumes(benchmark::State& state) {
    BigGrid session;
    for (auto _ : state) session.grid->UpdateList();
}
BENCHMARK(SortOf3000Costumes)->Unit(benchmark::kMillisecond);

/// From the request for the scene until it has run for ten frames. Budget: 100 ms of CPU.
void GridSceneOf3000Costumes(benchmark::State& state, Kp::SceneID scene) {
    BigGrid session;
    // This argument is global and not part of the push, so it has to be set before the first scene
    // is requested.
    CostumePowerupArgments::powerupCostume = GameData::userCostumeList[0];
    for (auto _ : state) {
        SceneControlHelper::PushScene(scene);
        while (SceneControlHelper::IsLoading()) engine::StepFrame();
        session.driver.Frames(10);
    }
}
BENCHMARK_CAPTURE(GridSceneOf3000Costumes, target, Kp::SceneID::COSTUMEPOWERUP)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(GridSceneOf3000Costumes, materials, Kp::SceneID::COSTUMEPOWERUPMATERIALS)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(GridSceneOf3000Costumes, selling, Kp::SceneID::COSTUMESELL)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(GridSceneOf3000Costumes, storing, Kp::SceneID::WAREHOUSE)->Unit(benchmark::kMillisecond);

/// With conditions that every costume meets. Budget: 10 ms.
void RecommendationAmong3000Costumes(benchmark::State& state) {
    BigGrid session;
    auto& conditions = GameData::costumePowerupRecommendMaterialArgs;
    conditions.RarityFlag = Const::RarityConditionFlags::Unconditional;
    conditions.LevelFlag = Const::LevelConditionFlags::Unconditional;
    const auto& owned = GameData::userCostumeList;
    for (auto _ : state) benchmark::DoNotOptimize(Powerup::GetRecommendCostumes(owned[0], owned));
}
BENCHMARK(RecommendationAmong3000Costumes)->Unit(benchmark::kMillisecond);

/// With conditions that none meets, so that all are looked at. Budget: 10 ms.
void BulkSelectionAmong3000Costumes(benchmark::State& state) {
    BigGrid session;
    // The session leaves every 59th copy at level 1. One level for all keeps such a copy from
    // being picked for its level.
    for (const auto& costume : GameData::userCostumeList) costume->level = 2;
    for (auto _ : state) benchmark::DoNotOptimize(CostumeUtil::MultipleSellCostumeList(GameData::userCostumeList, {}));
}
BENCHMARK(BulkSelectionAmong3000Costumes)->Unit(benchmark::kMillisecond);

}  // namespace
