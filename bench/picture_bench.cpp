#include <benchmark/benchmark.h>

#include "engine/assets/picture.h"

namespace engine {
namespace {

/// As large as the screen, with smooth light, hard edges and fine grain, as a photograph of the game has them.
Picture MakePhotograph() {
    Random::Seed(1);
    Picture picture(1136, 639);
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) {
            const int edge = (x / 90 + y / 90) % 2 * 60, grain = Random::Range(0, 6);
            const int channels[] = {x * 190 / picture.width, y * 190 / picture.height, 120};
            for (int c = 0; c < 3; ++c) picture.At(x, y)[c] = static_cast<std::uint8_t>(channels[c] + edge + grain);
            picture.At(x, y)[3] = 255;
        }
    return picture;
}

void DecodeJpeg(benchmark::State& state) {
    const Bytes file = EncodeJpeg(MakePhotograph());
    for (auto _ : state) benchmark::DoNotOptimize(DecodePicture(file, "photo"));
}
BENCHMARK(DecodeJpeg)->Unit(benchmark::kMillisecond);

void DecodePng(benchmark::State& state) {
    const Bytes file = EncodePng(MakePhotograph());
    for (auto _ : state) benchmark::DoNotOptimize(DecodePicture(file, "photo"));
}
BENCHMARK(DecodePng)->Unit(benchmark::kMillisecond);

/// These run in the background.
void EncodePhotograph(benchmark::State& state) {
    const Picture picture = MakePhotograph();
    for (auto _ : state) benchmark::DoNotOptimize(state.range(0) ? EncodePng(picture) : EncodeJpeg(picture));
}
BENCHMARK(EncodePhotograph)->ArgName("png")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace engine
