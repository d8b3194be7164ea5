/*
 * Times the engine's own upkeep in a frame, with components that only count and routines that only
 * wait.
 */
#include <benchmark/benchmark.h>

#include "engine/engine.h"

namespace {

class Counter : public Component {
public:
    // A billion seconds, so that no routine ends during the run.
    Routine WaitLong() { co_await engine::Seconds(1e9f); }

private:
    void OnUpdate() override { ++frames_; }
    int frames_ = 0;
};

/// Budget: 1 ms.
void FrameOf10000ComponentsAnd1000Routines(benchmark::State& state) {
    engine::ResetAll();
    for (int i = 0; i < 10'000; ++i) {
        const auto counter = Node::Create()->Add<Counter>();
        // Every tenth component gets one, which makes 1,000.
        if (i % 10 == 0) counter->StartRoutine(counter->WaitLong());
    }
    for (auto _ : state) engine::StepFrame();
    engine::ResetAll();
}
BENCHMARK(FrameOf10000ComponentsAnd1000Routines)->Unit(benchmark::kMillisecond);

}  // namespace
