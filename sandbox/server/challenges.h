#pragma once

#include "sandbox/server/player.h"

namespace sandbox {

/// Whether a task of any running schedule is done and its reward not yet received.
bool HasChallengeRewards(Player& player);
/// Until the last of their rewards has been received.
bool HasBeginnerChallenges(Player& player);

}  // namespace sandbox
