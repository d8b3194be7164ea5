#include "engine/core/random.h"

#include <random>

#include "engine/core/reset.h"

namespace engine {
namespace {

std::mt19937 generator{std::random_device{}()};
const OnReset reset{[] { generator.seed(std::random_device{}()); }};

}  // namespace

// The standard distributions are left out because they differ between libraries, and seeded runs must not.
int Random::Range(int low, int high) {
    if (high <= low) return low;
    const auto span = static_cast<std::uint64_t>(std::int64_t{high} - low);
    return static_cast<int>(low + static_cast<std::int64_t>(generator() * span >> 32));
}

float Random::Range(float low, float high) { return low + (high - low) * Value(); }
float Random::Value() { return static_cast<float>(generator() >> 8) * 0x1p-24f; }
void Random::Seed(std::uint32_t seed) { generator.seed(seed); }

}  // namespace engine
