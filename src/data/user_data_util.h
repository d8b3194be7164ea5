#pragma once

#include <cstdint>

#include "data/records/reply.h"

namespace UserDataUtil {

/// Free and paid together.
int GetGemCount();

/// Each copies from a reply's user data, if it has any, what that reply promises. The rest may be blank there.
using UserDataRef = engine::Ref<OrsolResponse::UserData>;
void TakeGold(const UserDataRef& from);
void TakeGems(const UserDataRef& from);
/// Gold, gems and friend points.
void TakeCurrencies(const UserDataRef& from);

struct Stamina {
    int currentValue = 0;
    /// Seconds until the next point; 0 while none is coming.
    int remainTime = 0;
};

/// While a recovery runs, the value follows from the moment at which it is complete, and is at least the stored one.
Stamina Calc(std::int64_t recoveryCompleteTime, int recoveryTime, int value, int maxValue);

int GetCurrentAp();
int GetApRemainTime();
int GetCurrentBp();
int GetBpRemainTime();

}  // namespace UserDataUtil

namespace ShopUtil {

/// Whether a recovery can be offered.
enum class RecoveryCheck { Possible, AlreadyFull, NoGems };

RecoveryCheck CheckApRecoveryByItem();
RecoveryCheck CheckApRecoveryByGem();
RecoveryCheck CheckBpRecoveryByItem();
RecoveryCheck CheckBpRecoveryByGem();
/// The stamina that one gem gives a player with that maximum.
int ApPerGem(int maxAp);
/// The same for this player.
int GetApPerGem();

}  // namespace ShopUtil
