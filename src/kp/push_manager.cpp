/*
 * Schedules and cancels reminders on the device by fixed ids, so a new one needs no record of the
 * old.
 */
#include "kp/push_manager.h"

#include "engine/engine.h"
#include "kp/device.h"

namespace {

const engine::OnReset reset{[] { PushManager::IsEnableLocalNotification = false; }};

}  // namespace

void PushManager::SetStaminaRecoveryNotification(std::int64_t unixtime) {
    // Needed while reminders are disabled: the call below then returns without touching the
    // device, and an old reminder would stay.
    CancelStaminaRecoveryNotification();
    SetLocalNotification(StaminaRecoverNotificationID, unixtime);
}

void PushManager::CancelStaminaRecoveryNotification() {
    Kp::Device::Current().CancelNotification(StaminaRecoverNotificationID);
}

void PushManager::CancelAllNotification() { CancelStaminaRecoveryNotification(); }

void PushManager::SetLocalNotification(int id, std::int64_t unixtime) {
    // Comes before the switch is tested, so cancelling also works while reminders are disabled.
    if (unixtime == 0) return Kp::Device::Current().CancelNotification(id);
    if (!IsEnableLocalNotification || (id != StaminaRecoverNotificationID && id != TestNotificationID)) return;
    const char* message = id == TestNotificationID ? "テストメッセージ" : "スタミナが全回復しました！";
    // Seconds become milliseconds: 1,700,000,000 is passed as 1,700,000,000,000.
    Kp::Device::Current().ScheduleNotification(id, {unixtime * 1000, "ヴェルナｘゼルス", message, message});
}
