/*
 * Times how long a fresh script object takes to load a text and run it in a single update, at two
 * sizes of text. The engine is reset before and after the timed loop.
 */
#include <benchmark/benchmark.h>

#include "stage/dvn/dvn.h"

namespace {

/// Loads and runs a script without waits, of as many lines as the argument says.
void ScriptWithoutWaits(benchmark::State& state) {
    constexpr std::string_view kTenLines =
        "$num0 = $num0 + 1\n"
        "$value1 = $num0 % 7\n"
        "#if $value1 < 3\n"
        "camera 0 pos $value1,a0.5,@\n"
        "#else\n"
        "bg 0 euler 0,$value1,0\n"
        "#endif\n"
        "light 0 color 1,1,1,1\n"
        "visible true\n"
        "\n";
    std::string text;
    // Ten lines go in per pass, the empty one included, so 10,000 takes 1,000 copies.
    for (int line = 0; line < state.range(0); line += 10) text += kTenLines;

    engine::ResetAll();
    for (auto _ : state) {
        const auto script = dvn::Scripts().CreateDvnMain();
        script->Init("Bench/script", text, {});
        script->Update();
        if (!script->IsFinish()) state.SkipWithError("the script did not finish in one step");
    }
    engine::ResetAll();
}
BENCHMARK(ScriptWithoutWaits)->Arg(10'000)->Arg(100'000)->Unit(benchmark::kMillisecond);

}  // namespace
