/*
 * Sets up the shop's tabs and opens the gem scene for other screens.
 */
#include "screens/shop/shop_menu_buttons.h"

#include "ui/navigation/scene_links.h"

using enum Kp::SceneID;

ENGINE_COMPONENT(ShopMenuButtons);

ShopMenuButtons::ShopMenuButtons() : SceneTabs({SHOPGEMS, SHOPAP, SHOPBP, SHOPCOSTUME, SHOPDECK}) {}

// Plays the tap sound itself, so its callers don't.
void ShopMenuButtons::OpenGemShop() {
    PlayOk();
    PushFromHome(SHOPGEMS);
}
