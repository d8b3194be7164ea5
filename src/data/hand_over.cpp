/*
 * Collects one keeper per hand-over value and turns them all into a single snapshot that can be
 * restored later.
 */
#include "data/hand_over.h"

#include <vector>

namespace HandOver {
namespace {

// A local static is built on first use, so static `Kept` objects in other files can register
// whatever the initialisation order.
std::vector<Restore (*)()>& Keepers() {
    static std::vector<Restore (*)()> keepers;
    return keepers;
}

}  // namespace

Kept::Kept(Restore (*keep)()) { Keepers().push_back(keep); }

Restore Keep() {
    std::vector<Restore> values;
    for (const auto keep : Keepers()) values.push_back(keep());
    // The closure owns the copied values, so it can run long after they have changed, and more
    // than once.
    return [values = std::move(values)] {
        for (const auto& restore : values) restore();
    };
}

}  // namespace HandOver
