#include "screens/shop/shop_menu_buttons.h"

#include "ui/navigation/scene_links.h"

using Kp::SceneID;

ENGINE_COMPONENT(ShopMenuButtons);

namespace {

constexpr std::array kScenes{SceneID::SHOPGEMS, SceneID::SHOPAP, SceneID::SHOPBP, SceneID::SHOPCOSTUME,
                             SceneID::SHOPDECK};

}  // namespace

void ShopMenuButtons::Bind(Fields& f) {
    f("tabs", tabs_);
    f.Handler("OnClickTab", this, &ShopMenuButtons::OnClickTab);
}

void ShopMenuButtons::OnStart() {
    tabs_->Select(
        static_cast<int>(std::ranges::find(kScenes, SceneControlHelper::GetCurrentSceneID()) - kScenes.begin()));
}

void ShopMenuButtons::OnClickTab(int index) {
    PlayOk();
    PushFromHome(kScenes.at(index));
}

void ShopMenuButtons::OpenGemShop() {
    PlayOk();
    PushFromHome(SceneID::SHOPGEMS);
}
