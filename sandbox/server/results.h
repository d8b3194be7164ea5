#pragma once

#include "data/records/battle_result.h"
#include "sandbox/server/stages.h"

namespace sandbox {

struct MapRun;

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

Ref<R::BattleResult::Reward> DescribeResultReward(const RewardRow& row);
/// Pays what the goal of a map brings. The result lists the drops, but not the achievements' `prizes`.
Ref<R::BattleResult> PayMapClear(Player& player, const MapRun& run, const RefList<RewardRow>& prizes);

}  // namespace sandbox
