/*
 * Works out what a lottery draw costs, what the player holds to pay for it, and which badge its
 * button carries. The functions switch on the cost type, and a value outside the enum falls
 * through to zero or an empty text. Balances are read from the session at each call, so results
 * follow the latest reply.
 */
#include "data/gacha_util.h"

#include "data/game_data.h"
#include "data/item_util.h"
#include "data/user_data_util.h"

namespace GachaUtil {
namespace {

using enum GachaCostType;

// Positions in a condition's cost list: the price that applies now, and the usual one.
constexpr int kCurrentCost = 0, kNormalCost = 1;

// The amount with its unit, shared by the texts for what is held and what is spent. The ticket
// name is used for tickets only.
std::string AmountText(int costType, int amount, const std::string& ticketName) {
    switch (GachaCostType(costType)) {
        case Gold:
            return Format("ゴールド:{0}ゴールド", amount);
        case FriendPoint:
            return Format("トモダチメダル:{0}枚", amount);
        case FreeGem:
            return Format("ジェム:{0}個", amount);
        case PaidGem:
            return Format("有償ジェム:{0}個", amount);
        case Ticket:
            return Format("{0}:{1}枚", ticketName, amount);
    }
    return "";
}

}  // namespace

int GetPlayCount(const Ref<OrsolResponse::LotCondition>& condition, int costType, int ticketId) {
    const int price = condition->cost[kNormalCost];
    // This check also keeps a zero price out of the division below.
    if (price <= 0 || costType == int(FreeGem) || costType == int(PaidGem)) return 0;
    // Whole draws only: 1000 gold at a price of 300 gives 3.
    int draws = std::min(GetPossessionResourceCount(costType, ticketId) / price, Const::MaxVariablePlayGachaCount);
    // A maximum below 1 means no limit. With a maximum of 5 and 3 already drawn, at most 2 remain.
    if (condition->maxCount >= 1) draws = std::min(draws, condition->maxCount - condition->count);
    // The count may exceed the maximum, which would make the remainder negative.
    return std::max(draws, 0);
}

int GetPossessionResourceCount(int costType, int ticketId) {
    switch (GachaCostType(costType)) {
        case Gold:
            return GameData::userData->gold;
        case FriendPoint:
            return GameData::userData->friendPoint;
        case FreeGem:
            return UserDataUtil::GetGemCount();
        case PaidGem:
            return GameData::userData->paidGem;
        case Ticket:
            return ItemUtil::GetUserItemCount(ticketId);
    }
    return 0;
}

std::string GetPossessionResourceText(int costType, int ticketId, const std::string& ticketName) {
    return "所持" + AmountText(costType, GetPossessionResourceCount(costType, ticketId), ticketName);
}

std::string GetCostText(int costType, int costCount, const std::string& ticketName) {
    return "消費" + AmountText(costType, costCount, ticketName);
}

// Both kinds of gem share one name here, unlike in the amount texts, where paid gems are told
// apart.
std::string ConvertGachaTypeToText(int costType, const std::string& ticketName) {
    switch (GachaCostType(costType)) {
        case Gold:
            return "ゴールド";
        case FriendPoint:
            return "トモダチメダル";
        case FreeGem:
        case PaidGem:
            return "ジェム";
        case Ticket:
            return ticketName;
    }
    return "";
}

int GetBonusBadgeIndex(const Ref<OrsolResponse::LotCondition>& condition) {
    // The order is the result: each enumerator's value is the picture index that the caller
    // receives.
    enum Picture { kDailyReset, kFirstLimit, kFirstCount, kFirstFree, kDailyFree };
    const auto shownIf = [](bool shown, Picture picture) { return shown ? int(picture) : kNoBadge; };
    // Without a limit there is nothing left to count down, so the badges that depend on this stay
    // hidden.
    const bool drawsLeft = condition->maxCount >= 1 && condition->count < condition->maxCount;
    const bool first = condition->count == 0;
    const List<int>& cost = condition->cost;
    // The `Sp` types follow the same conditions and use the same pictures as their plain
    // counterparts.
    switch (BadgeType(condition->bonusBadge)) {
        case BadgeType::DailyReset:
        case BadgeType::DailyResetSp:
            return shownIf(drawsLeft, kDailyReset);
        case BadgeType::FirstLimit:
        case BadgeType::FirstLimitSp:
            return shownIf(drawsLeft, kFirstLimit);
        case BadgeType::FirstCount:
        case BadgeType::FirstCountSp:
            // Shown before the first draw only, and only if the current price differs from the
            // normal one, such as 150 against 300.
            return shownIf(first && cost[kCurrentCost] != cost[kNormalCost], kFirstCount);
        case BadgeType::FirstFree:
            return shownIf(first && cost[kCurrentCost] == 0, kFirstFree);
        case BadgeType::DailyFree:
            return shownIf(first && cost[kCurrentCost] == 0, kDailyFree);
    }
    return kNoBadge;
}

void RemoveAt(OrsolResponse::LotGroup& group, int position) {
    // Each list is checked against its own length, so a position past the end of one leaves that
    // one unchanged. The position must not be negative.
    for (List<int>* list : {&group.lotIds, &group.charaIds})
        if (position < list->size()) list->Edit().erase(list->Edit().begin() + position);
}

}  // namespace GachaUtil
