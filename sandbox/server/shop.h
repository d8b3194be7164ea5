#pragma once

#include "sandbox/server/player.h"

namespace sandbox {

/// For each login: takes the gems of a player who has stayed away for too long, and renews those of any other. A clock
/// that was wrong once costs none.
void RenewGems(Player& player);

}  // namespace sandbox
