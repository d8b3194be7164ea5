#pragma once

#include "kp/platform_service.h"

namespace orsol::service {

/// For runs without any platform: the device's GUID stands for the account.
class DummyService : public ServiceBase {
public:
    Routine Init(Callback<bool> callback) override;
};

/// Asks the page that hosts the browser edition for the player's profile.
class QevBrowserBridge : public Component {
public:
    /// Calls a function of the hosting page by name; unset where there is no such page.
    Callback<const std::string&> callPageScript;
    /// Gets the id and the name.
    Callback<const std::string&, const std::string&> OnGetMyProfileFinished;

    void GetMyProfile() { callPageScript("requestProfile"); }
    /// The page's answer. One that lacks "id" or "name" is logged and not passed on.
    void ProfileResult(std::string json);
    void Bind(Fields& f) override { f.Handler("ProfileResult", this, &QevBrowserBridge::ProfileResult); }
};

}  // namespace orsol::service
