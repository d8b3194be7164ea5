#pragma once

#include <cstdint>

/// The reminder that stamina is full again. Times are Unix seconds; 0 cancels.
class PushManager {
public:
    static constexpr int StaminaRecoverNotificationID = 1;
    static constexpr int TestNotificationID = 9999;
    static inline bool IsEnableLocalNotification = false;

    static void SetStaminaRecoveryNotification(std::int64_t unixtime);
    static void CancelStaminaRecoveryNotification();
    static void CancelAllNotification();
    static void SetLocalNotification(int id, std::int64_t unixtime);
};
