/*
 * Supplies a player's identity, either from the save record or from the hosting page's JSON
 * answer.
 */
#include "app/platform_services.h"

#include "app/local_save_data.h"

namespace orsol::service {

ENGINE_COMPONENT(QevBrowserBridge);

Routine DummyService::Init(Callback<bool> callback) {
    Id = LocalDataManager::Get<LocalSaveData>()->GUID;
    Name = "ヴェルゼルさん";
    callback(true);
    co_return;
}

void QevBrowserBridge::ProfileResult(std::string json) {
    std::string id, name;
    // Both values are read before anything is passed on, and the handler runs outside the `try`,
    // so its own errors are not reported as a bad profile.
    try {
        const auto profile = Kp::Json::Parse(json);
        if (!profile.Has("id") || !profile.Has("name")) throw Kp::DataError("a member is missing");
        id = profile["id"].AsString();
        name = profile["name"].AsString();
    } catch (const Kp::DataError& error) {
        return Log::Error("The page's profile cannot be read: {0}", error.what());
    }
    OnGetMyProfileFinished(id, name);
}

}  // namespace orsol::service
