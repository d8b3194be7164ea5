#pragma once

#include "data/records/battle_result.h"
#include "sandbox/server/player.h"

namespace sandbox {

// clang-format off
/// Asking for the same battle again gives this, and pays nothing.
struct LatestResult {
    static constexpr const char* kTopic = "result";
    RECORD_FIELDS(
        (std::string, battleId, "battle_id")
        (Ref<R::BattleResult>, result, "result")
    )
};
// clang-format on

}  // namespace sandbox
