#pragma once

#include "sandbox/server/player.h"

namespace sandbox {

/// How many gifts wait. The first look at the box, from any screen, fills it with the welcome gifts.
int CountGifts(Player& player);

}  // namespace sandbox
