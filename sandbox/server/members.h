#pragma once

#include "sandbox/server/player.h"

namespace sandbox {

/// Whether a member has a present waiting for the player.
bool HasPresents(Player& player);

}  // namespace sandbox
