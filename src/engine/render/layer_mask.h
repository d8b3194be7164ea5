#pragma once

#include <string_view>

namespace engine {

/// A set of layers, one bit each. It converts to and from `int`.
struct LayerMask {
    static constexpr int kAll = -1;

    constexpr LayerMask(int mask = kAll) : bits(mask) {}
    constexpr operator int() const { return bits; }
    constexpr bool Has(int layer) const { return (static_cast<unsigned>(bits) >> layer) & 1; }

    int bits;
};

/// Layer numbers apart by spaces, "all" or "none"; "-5" takes a layer out, as in "all -5".
bool ParseField(std::string_view text, LayerMask& mask);

}  // namespace engine
