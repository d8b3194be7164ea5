/*
 * Times frames of a stage full of animated characters without any server. The order matters: the
 * engine is reset, folders and settings are chosen, the sample packs go into the cache, the common
 * data is handed to the stage, and only then does a script put the cast on. The stage is global,
 * so the closing reset keeps the cast out of the next benchmark.
 */
#include <benchmark/benchmark.h>

#include "kp/settings.h"
#include "stage/controller/chara_controller.h"
#include "stage/controller/model_load.h"
#include "stage/dvn/dvn.h"
#include "tools/drive/sample_packs.h"
#include "tools/drive/scratch_folder.h"

namespace {

/// One frame, without drawing, of every character bank running, talking, looking and swinging hair and cape.
void ElevenCharacters(benchmark::State& state) {
    const drive::ScratchFolder folder;
    engine::ResetAll();
    engine::Folders::UseRoot(folder.Path());
    Kp::Settings::Use(Kp::Settings::Sandbox("http://127.0.0.1:1"));
    drive::CacheSamplePacks({"Chara/Parts/Hair/hair2", "Chara/Parts/Face/face2", "Chara/Parts/Body/body101",
                             "Chara/Motion/m_norm_run.anim", "DvnScript/WebCommon"});
    {
        PackLoad common("DvnScript/WebCommon");
        while (!common.IsDone()) engine::StepFrame();
        dvn::Stage().SetCommonData(MakeRef<Kp::AssetPackManager::Result>(common.Result()));
    }
    const auto script = dvn::Scripts().AddStartScript("Bench/cast", R"(
        all Chara cset hair2 - face2 - body101 - t 2 i 2
        wait

        all Chara visible true
        shadow true
        fa smile macro LIPSYNC true
        hlook true $object(Camera,0)
        mo m_norm_run loop mWait
        screen wind Add 0.01,0,0)",
                                                      {}, nullptr);
    while (!script->IsFinish() && !script->IsFailed()) engine::StepFrame();
    // Bank 10 is the last of the eleven, counted from 0. Its motion and spring bones stand for the
    // whole cast; without this check a failed script would leave an emptier stage and a flattering
    // time.
    const auto last = dvn::Stage().GetComponent<orsol::controller::CharaController>(10, dvn::Type::Chara);
    if (!last->Motion() || last->SpringManager().SpringBones().empty()) state.SkipWithError("the cast did not load");

    for (auto _ : state) engine::StepFrame();
    engine::ResetAll();
}
BENCHMARK(ElevenCharacters)->Unit(benchmark::kMillisecond);

}  // namespace
