#pragma once

#include <map>

#include "engine/core/callback.h"
#include "engine/core/text.h"

namespace Kp {

/// What the game asks of the machine around it. After a reset it is a `RecordingDevice`, so that nothing reaches the
/// desktop unless the program has installed `MakeDesktopDevice()`.
class Device {
public:
    struct Notification {
        std::int64_t unixMilliseconds = 0;
        std::string title, message, tickerText;
    };

    virtual ~Device() = default;
    static Device& Current();
    static void Use(std::shared_ptr<Device> device);

    virtual void OpenUrl(const std::string& url) = 0;
    virtual void CopyText(const std::string& text) = 0;
    virtual void ScheduleNotification(int id, const Notification& notification) = 0;
    virtual void CancelNotification(int id) = 0;
    /// Answers in a later frame with a file's path, "cancel" or "error".
    virtual void PickPicture(engine::Callback<std::string> answer) = 0;
    virtual int SystemMemoryMegabytes() = 0;
    /// Stays the same from run to run.
    virtual std::string UniqueIdentifier() = 0;
};

/// Keeps what it is asked to do.
class RecordingDevice : public Device {
public:
    /// Makes a new one the current device.
    static std::shared_ptr<RecordingDevice> Install();

    std::vector<std::string> openedUrls;
    std::string clipboard;
    std::map<int, Notification> notifications;
    std::string pickerAnswer = "cancel";
    int memoryMegabytes = 4096;

    void OpenUrl(const std::string& url) override { openedUrls.push_back(url); }
    void CopyText(const std::string& text) override { clipboard = text; }
    void ScheduleNotification(int id, const Notification& notification) override { notifications[id] = notification; }
    void CancelNotification(int id) override { notifications.erase(id); }
    void PickPicture(engine::Callback<std::string> answer) override;
    int SystemMemoryMegabytes() override { return memoryMegabytes; }
    std::string UniqueIdentifier() override { return std::string(32, '0'); }
};

/// Uses xdg-open, notify-send and, to pick a picture, zenity, kdialog or yad. Notifications are shown only while the
/// game runs. `onNoPicker` runs when a picture is to be picked and none of the last three is installed.
std::shared_ptr<Device> MakeDesktopDevice(engine::Action onNoPicker = nullptr);

class Clipboard {
public:
    static void Copy(const std::string& text) { Device::Current().CopyText(text); }
};

namespace Utility {

class SocialUtility {
public:
    /// Only http, https and mailto addresses are opened.
    static void OpenURL(const std::string& url);
    static void OpenTwitter(std::string_view text);
    static void OpenLine(std::string_view text);
    static void OpenMail(std::string_view body, std::string_view subject);
    static void OpenMail(std::string_view mailAddress, std::string_view subject, std::string_view body);
    static std::string MyEscapeURL(std::string_view text);
};

class Platform {
public:
    /// The name that servers and scripts know this edition by.
    static std::string GetName() { return "Android"; }
};

}  // namespace Utility
}  // namespace Kp

class AndroidVersion {
public:
    /// The program's own version.
    static std::string GetAppVersionName_Android();
};
