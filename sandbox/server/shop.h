#pragma once

#include "sandbox/server/player.h"

namespace sandbox {

/// For each login: takes the gems of a player who has stayed away for too long, and renews those of any other. What
/// a clock that was ahead took too soon comes back.
void RenewGems(Player& player);

}  // namespace sandbox
