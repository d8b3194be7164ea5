#include <benchmark/benchmark.h>

#include "engine/engine.h"
#include "engine/render/graphics.h"
#include "engine/ui/canvas_batch.h"

namespace {

Handle<engine::Canvas> Show500Widgets() {
    engine::ResetAll();
    const auto layout = engine::Template::Parse(R"(<Layout><Screen>
        <GridLayout anchor="fill" cellSize="56 25"><Repeat count="100" var="i">
          <SmallButton label="決定$i"/><CheckBox label="音"/><Gauge value="0.5"/><Label text="Lv.$i"/><Icon sprite="star"/>
        </Repeat></GridLayout></Screen></Layout>)",
                                                "bench.xml");
    return layout->Instantiate()->Get<engine::Canvas>();
}

/// The frame and the preparing of its batches, without the GL driver's share. Budget: 0.5 ms and 50 draw calls.
void StillFrameOf500Widgets(benchmark::State& state) {
    const auto canvas = Show500Widgets();
    engine::Graphics::Screenshot();
    state.counters["draw_calls"] = engine::Graphics::DrawCalls();
    for (auto _ : state) {
        engine::StepFrame();
        canvas->Batch().Prepare();
    }
    engine::ResetAll();
}
BENCHMARK(StillFrameOf500Widgets)->Unit(benchmark::kMillisecond);

/// The same when something changes in every frame, so that the vertices are made anew.
void ChangingFrameOf500Widgets(benchmark::State& state) {
    const auto canvas = Show500Widgets();
    const auto image = canvas->GetNode().GetInChildren<engine::Image>();
    for (auto _ : state) {
        image->color.r = 1 - image->color.r;
        engine::StepFrame();
        canvas->Batch().Prepare();
    }
    engine::ResetAll();
}
BENCHMARK(ChangingFrameOf500Widgets)->Unit(benchmark::kMillisecond);

}  // namespace
