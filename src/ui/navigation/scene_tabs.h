#pragma once

#include "data/scene_id.h"
#include "ui/widgets/tab_bar.h"

/// A bar of tabs that joins several scenes: it marks the current one, and back from any of them leads home.
class SceneTabs : public TabBar {
protected:
    /// In the order of the layout's tabs.
    explicit SceneTabs(std::vector<Kp::SceneID> scenes);

    void OnCreate() override;

private:
    std::vector<Kp::SceneID> scenes_;
};
