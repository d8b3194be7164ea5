#include "kp/device.h"

#include "engine/platform/files.h"
#include "engine/render/texture.h"
#include "kp/local_save.h"
#include "kp/plugin_manager.h"
#include "kp/push_manager.h"
#include "kp/settings.h"
#include "kp/uri.h"

namespace Kp {
namespace {

std::shared_ptr<Device> current;

const engine::OnReset reset{[] {
    current = nullptr;
    PluginManager::Instance() = {};
    PushManager::IsEnableLocalNotification = false;
}};

}  // namespace

Device& Device::Current() {
    if (!current) RecordingDevice::Install();
    return *current;
}

void Device::Use(std::shared_ptr<Device> device) { current = std::move(device); }

std::shared_ptr<RecordingDevice> RecordingDevice::Install() {
    auto device = std::make_shared<RecordingDevice>();
    Use(device);
    return device;
}

void RecordingDevice::PickPicture(Callback<std::string> answer) {
    engine::After(0, {answer.GetOwner(), [answer, picked = pickerAnswer] { answer(picked); }});
}

PluginManager& PluginManager::Instance() {
    static PluginManager instance;
    return instance;
}

void PluginManager::OpenGallery(ResultAction resultAction) {
    resultAction_ = std::move(resultAction);
    Device::Current().PickPicture(
        {engine::Owner::Forever(), [this](const std::string& answer) { ResultGallery(answer); }});
}

void PluginManager::ResultGallery(const std::string& param) {
    const auto report = std::exchange(resultAction_, nullptr);
    if (param == "error") return report(STATUS::ERROR, nullptr);
    if (param == "cancel") return report(STATUS::CANCEL, nullptr);
    std::error_code noFile;
    const auto size = std::filesystem::file_size(param, noFile);
    if (noFile) return report(STATUS::ERROR_PATH, nullptr);
    if (size > kMaxFileSize) return report(STATUS::ERROR_SIZE_OVER, nullptr);

    Ref<engine::Texture> picture;
    try {
        picture = Utility::LocalSave::ByteToTexture(engine::ReadFile(param).value_or(""));
    } catch (const engine::FileError& error) {
        Log::Warning("{0}", error.what());
    }
    report(picture ? STATUS::OK : STATUS::ERROR, picture);
}

void PluginManagerDummy::OpenGallery(ResultAction resultAction) {
    const auto picture = engine::BuiltIn().Load<engine::Texture>("Room/room0_Texture/1000");
    resultAction(STATUS::OK, MakeRef<engine::Texture>(picture->ReadPixels()));
}

namespace Utility {

void SocialUtility::OpenURL(const std::string& url) {
    const auto lower = engine::ToLower(url);
    const bool known = lower.starts_with("http://") || lower.starts_with("https://") || lower.starts_with("mailto:");
    if (known && std::ranges::none_of(url, [](unsigned char c) { return c < ' '; }))
        Device::Current().OpenUrl(url);
    else
        Log::Warning("An address that is neither a web page nor a mail link was not opened.");
}

void SocialUtility::OpenTwitter(std::string_view text) {
    OpenURL(Settings::Current().socialWebUrl + "/intent/tweet?text=" + EscapeURL(text));
}

void SocialUtility::OpenLine(std::string_view text) {
    OpenURL(Settings::Current().lineUrl + "/R/msg/text/?" + EscapeURL(text));
}

void SocialUtility::OpenMail(std::string_view body, std::string_view subject) { OpenMail("", subject, body); }

void SocialUtility::OpenMail(std::string_view mailAddress, std::string_view subject, std::string_view body) {
    OpenURL(Format("mailto:{0}?subject={1}&body={2}", mailAddress, MyEscapeURL(subject), MyEscapeURL(body)));
}

std::string SocialUtility::MyEscapeURL(std::string_view text) { return RFC3986Uri::EscapeDataString(text); }

}  // namespace Utility
}  // namespace Kp

std::string AndroidVersion::GetAppVersionName_Android() { return ORSOL_VERSION; }

void PushManager::SetStaminaRecoveryNotification(std::int64_t unixtime) {
    CancelStaminaRecoveryNotification();
    SetLocalNotification(StaminaRecoverNotificationID, unixtime);
}

void PushManager::CancelStaminaRecoveryNotification() {
    Kp::Device::Current().CancelNotification(StaminaRecoverNotificationID);
}

void PushManager::CancelAllNotification() { CancelStaminaRecoveryNotification(); }

void PushManager::SetLocalNotification(int id, std::int64_t unixtime) {
    if (unixtime == 0) return Kp::Device::Current().CancelNotification(id);
    if (!IsEnableLocalNotification || (id != StaminaRecoverNotificationID && id != TestNotificationID)) return;
    const char* message = id == TestNotificationID ? "テストメッセージ" : "スタミナが全回復しました！";
    Kp::Device::Current().ScheduleNotification(id, {unixtime * 1000, "ヴェルナｘゼルス", message, message});
}
