#pragma once

#include <bitset>

#include "engine/core/math.h"

namespace engine {

struct Gamepad {
    /// The first gamepad as it is now; all at rest when there is none. The first call starts looking for one.
    static Gamepad Read();

    /// -1 to 1; x to the right, y up.
    Vec2 leftStick{0}, rightStick{0};
    /// Those held, by the device's own numbers.
    std::bitset<32> buttons;
};

}  // namespace engine
