/*
 * Keeps the one device that the whole program shares, and turns links, messages and mails into
 * addresses for it. `Current` puts a recording device in place when none is set, which is also the
 * state after an engine reset. The message and mail helpers only build an address and end in
 * `OpenURL`, which checks it before the device sees it.
 */
#include "kp/device.h"

#include "engine/ui/pointer.h"
#include "kp/settings.h"
#include "kp/uri.h"

namespace Kp {
namespace {

std::shared_ptr<Device> current;

const engine::OnReset reset{[] { current = nullptr; }};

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

// The answer is copied at the time of the request, so a later change of `pickerAnswer` affects
// only later requests.
void RecordingDevice::PickPicture(Callback<std::string> answer) {
    engine::After(0, {answer.GetOwner(), [answer, picked = pickerAnswer] { answer(picked); }});
}

namespace Utility {

void SocialUtility::OpenURL(const std::string& url) {
    // Whoever clicks twice wants one page.
    engine::Pointer::DropSecondClick();
    const auto lower = engine::ToLower(url);
    const bool known = lower.starts_with("http://") || lower.starts_with("https://") || lower.starts_with("mailto:");
    // As `unsigned char`, the bytes of UTF-8 text above 0x7F are not negative and so do not count
    // as control characters.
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

// The body comes first here but last in the overload with an address. All are string views, so a
// swap compiles unnoticed.
void SocialUtility::OpenMail(std::string_view body, std::string_view subject) { OpenMail("", subject, body); }

void SocialUtility::OpenMail(std::string_view mailAddress, std::string_view subject, std::string_view body) {
    OpenURL(Format("mailto:{0}?subject={1}&body={2}", mailAddress, MyEscapeURL(subject), MyEscapeURL(body)));
}

std::string SocialUtility::MyEscapeURL(std::string_view text) { return RFC3986Uri::EscapeDataString(text); }

}  // namespace Utility
}  // namespace Kp

std::string AndroidVersion::GetAppVersionName_Android() { return ORSOL_VERSION; }
