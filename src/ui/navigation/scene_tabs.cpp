/*
 * Marks the current scene's tab on creation, then lets a press open that tab's scene above Home.
 */
#include "ui/navigation/scene_tabs.h"

#include "ui/navigation/scene_links.h"

SceneTabs::SceneTabs(std::vector<Kp::SceneID> scenes) : scenes_(std::move(scenes)) { selectsOnPress_ = false; }

void SceneTabs::OnCreate() {
    TabBar::OnCreate();
    // A scene outside the list gives the index `scenes_.size()`.
    Select(static_cast<int>(std::ranges::find(scenes_, SceneControlHelper::GetCurrentSceneID()) - scenes_.begin()));
    onPressed.Add({this, [this](int index) {
                       PlayOk();
                       PushFromHome(scenes_.at(index));
                   }});
}
