/*
 * Decides elemental advantage by looking for the ordered pair of attack and defence in a fixed
 * table, where only light and darkness beat each other.
 */
#pragma once

#include <algorithm>
#include <utility>

#include "data/const.h"

/// Whether an attack is strong against that element.
constexpr bool Beats(Const::Element attack, Const::Element defence) {
    using enum Const::Element;
    constexpr std::pair<Const::Element, Const::Element> kPairs[]{{Fire, Wind},  {Wind, Earth},     {Earth, Water},
                                                                 {Water, Fire}, {Light, Darkness}, {Darkness, Light}};
    // Order matters: fire against wind is listed and gives true, while wind against fire is not
    // and gives false.
    return std::ranges::count(kPairs, std::pair(attack, defence)) > 0;
}
