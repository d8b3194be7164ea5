#pragma once

#include "ui/navigation/scene_tabs.h"

/// The tabs that lead from one of the shop's five scenes to another.
class ShopMenuButtons : public SceneTabs {
public:
    ShopMenuButtons();

    /// The way there from the screens that have run out of gems.
    static void OpenGemShop();
};
