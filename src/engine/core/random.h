#pragma once

#include <cstdint>

namespace engine {

/// The game's random source: unpredictable at first, repeatable after `Seed`. Not for secrets.
class Random {
public:
    /// `low` up to but not including `high`; `low` when the range is empty.
    static int Range(int low, int high);
    static float Range(float low, float high);
    /// In [0, 1).
    static float Value();
    static void Seed(std::uint32_t seed);
};

}  // namespace engine
