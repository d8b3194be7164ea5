#pragma once

#include "data/records/lottery.h"

/// The ways to pay for a draw. A `FreeGem` price is paid from free and paid gems together.
ENGINE_ENUM(GachaCostType, Gold = 1, FriendPoint = 2, FreeGem = 3, PaidGem = 4, Ticket = 6)

/// A `costType` is a `GachaCostType` value; any other names no resource.
namespace GachaUtil {

ENGINE_ENUM(BadgeType, DailyReset = 1, FirstLimit, FirstCount, FirstFree, DailyFree, DailyResetSp = 101, FirstLimitSp,
            FirstCountSp)

inline constexpr int kNoBadge = -1;

/// How many draws the player can make at once at the normal cost; never any for gems.
int GetPlayCount(const Ref<OrsolResponse::LotCondition>& condition, int costType, int ticketId);
int GetPossessionResourceCount(int costType, int ticketId);
std::string GetPossessionResourceText(int costType, int ticketId, const std::string& ticketName);
std::string GetCostText(int costType, int costCount, const std::string& ticketName);
/// The resource's name.
std::string ConvertGachaTypeToText(int costType, const std::string& ticketName);
/// The index of the badge's picture, or `kNoBadge`.
int GetBonusBadgeIndex(const Ref<OrsolResponse::LotCondition>& condition);
/// Takes a lottery out of its group. Its member goes with it, for the two lists are parallel.
void RemoveAt(OrsolResponse::LotGroup& group, int position);

}  // namespace GachaUtil
