/*
 * Works out the player's stamina and gem totals from the user data in `GameData`, and whether a
 * recovery can be offered. No counter ticks: each query recomputes stamina through `Calc` from the
 * stored completion time and the clock. The `Take` functions write a reply's values into the same
 * shared record, so later queries see them. That record must exist before a call that reads or
 * writes it.
 */
#include "data/user_data_util.h"

#include "data/game_data.h"
#include "data/local_date_time.h"

namespace UserDataUtil {
namespace {

Stamina Ap() {
    const auto& user = *GameData::userData;
    return Calc(user.apRecoveryTime, Const::ApRecoveryTime, user.ap, user.maxAp);
}

Stamina Bp() {
    const auto& user = *GameData::userData;
    return Calc(user.bpRecoveryTime, Const::BpRecoveryTime, user.bp, user.maxBp);
}

}  // namespace

int GetGemCount() {
    // Summed in 64 bits, since two large counts could overflow an int.
    const std::int64_t all = std::int64_t{GameData::userData->freeGem} + GameData::userData->paidGem;
    return static_cast<int>(std::clamp<std::int64_t>(all, INT32_MIN, INT32_MAX));
}

void TakeGold(const UserDataRef& from) {
    if (from) GameData::userData->gold = from->gold;
}

void TakeGems(const UserDataRef& from) {
    if (!from) return;
    GameData::userData->freeGem = from->freeGem;
    GameData::userData->paidGem = from->paidGem;
}

void TakeCurrencies(const UserDataRef& from) {
    TakeGold(from);
    TakeGems(from);
    if (from) GameData::userData->friendPoint = from->friendPoint;
}

Stamina Calc(std::int64_t recoveryCompleteTime, int recoveryTime, int value, int maxValue) {
    // No recovery is running, so the stored value stands, even above the maximum.
    if (recoveryCompleteTime <= 0) return {value};
    const std::int64_t left = recoveryCompleteTime - LocalDateTime::Unixtime();
    if (left <= 0) return {maxValue};
    // Rounds up, as a point begun is still missing. With a maximum of 10 and 300 seconds a point,
    // 301 seconds left mean 2 missing: the value is 8 and the next point is 1 second away. At 300
    // left it is 9, with 300 to wait.
    const std::int64_t missing = (left - 1) / recoveryTime + 1;
    return {int(std::max<std::int64_t>(maxValue - missing, value)), int((left - 1) % recoveryTime + 1)};
}

int GetCurrentAp() { return Ap().currentValue; }
int GetApRemainTime() { return Ap().remainTime; }
int GetCurrentBp() { return Bp().currentValue; }
int GetBpRemainTime() { return Bp().remainTime; }

}  // namespace UserDataUtil

namespace ShopUtil {
namespace {

using namespace UserDataUtil;

RecoveryCheck ByItem(bool full) { return full ? RecoveryCheck::AlreadyFull : RecoveryCheck::Possible; }

// Being full outranks having no gems.
RecoveryCheck ByGem(bool full) { return !full && GetGemCount() < 1 ? RecoveryCheck::NoGems : ByItem(full); }

}  // namespace

// Measured against the hard limit, not the player's maximum, and the item's whole value must still
// fit.
RecoveryCheck CheckApRecoveryByItem() { return ByItem(GetCurrentAp() > Const::LimitAp - Const::ApItemRecoveryValue); }
RecoveryCheck CheckApRecoveryByGem() { return ByGem(GetCurrentAp() >= GameData::userData->maxAp); }
RecoveryCheck CheckBpRecoveryByItem() { return ByItem(GetCurrentBp() >= Const::LimitBp); }
RecoveryCheck CheckBpRecoveryByGem() { return ByGem(GetCurrentBp() >= GameData::userData->maxBp); }

int ApPerGem(int maxAp) {
    constexpr int kLeast = 100;
    return std::max(kLeast, maxAp);
}

int GetApPerGem() { return ApPerGem(GameData::userData->maxAp); }

}  // namespace ShopUtil
