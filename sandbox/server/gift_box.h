#pragma once

#include "sandbox/server/player.h"

namespace sandbox {

/// How many gifts wait. The first look at the box, from any screen, fills it with the welcome gifts.
int CountGifts(Player& player);
/// Its first second; 0 for an account that has never been there.
std::int64_t FirstDayAtHome(Player& player);

}  // namespace sandbox
