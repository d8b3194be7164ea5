/*
 * Gives screens a few shortcuts: the engine's screen size, a delayed action and a web view.
 */
#include "app/orsol_helper.h"

#include "app/init_game_setting.h"
#include "engine/platform/input.h"
#include "kp/web_views.h"

namespace orsol::helper {

Vec2 OrsolHelper::ScreenSize() { return engine::kScreenSize; }

Routine OrsolHelper::DelayAction(Action action, float delaySec) {
    co_await engine::Seconds(delaySec);
    action();
}

void OrsolHelper::OpenWebview(const std::string& url) {
    // The view may be inactive until it is opened, so the search includes inactive nodes.
    InitGameSetting::Instance()->GetNode().GetInChildren<MyWebView>(engine::Inactive::Include)->Open(url);
}

}  // namespace orsol::helper
