#include "screens/title/change_scene_loading.h"

#include "app/scene_control_helper.h"
#include "data/api.h"
#include "net/request_chain.h"
#include "stage/dvn/dvn.h"

using NetworkConst::API;

namespace {

constexpr float kFadeSeconds = 0.3f;

Task<bool> Connection(API api) {
    return api == API::DvnCommonFile ? dvn::LoadCommonScripts() : RefreshSessionData(api);
}

}  // namespace

ENGINE_COMPONENT(ChangeSceneLoading);

void ChangeSceneLoading::OnCreate() {
    auto& shared = GameData::changeSceneLoadingArgment;
    argument_ = shared;
    shared.apiList.clear();
    shared.stackScenes.clear();
}

Routine ChangeSceneLoading::Run() {
    loading_.emplace(NowLoading::Mode::Full);
    const engine::Pending<> faded;
    dvn::Utility::FadeIn(faded.Signal(), kFadeSeconds);
    co_await faded.Get();

    for (const API api : argument_.apiList) {
        const bool fetched = co_await Connection(api);
        if (fetched) continue;
        // There is nothing to stay for, and no screen can do without the data.
        if (!SceneControlHelper::IsLoading()) SceneControlHelper::SceneChange(Kp::SceneID::TITLE);
        co_return;
    }
    NextScene();
}

void ChangeSceneLoading::NextScene() const {
    if (argument_.isPushScene) {
        SceneControlHelper::SetScenes(argument_.stackScenes);
        SceneControlHelper::PushScene(argument_.nextSceneId);
    } else {
        SceneControlHelper::SceneChange(argument_.nextSceneId);
    }
}
