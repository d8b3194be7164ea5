#pragma once

#include "ui/navigation/scene_tabs.h"

/// The tabs that join the four friend screens.
class FriendMenuButtons : public SceneTabs {
public:
    /// The pending requests, as last heard. It outlasts the screens.
    static int requestCount;

    FriendMenuButtons();

    void SetFriendRequestCount(int count);
    void Bind(Fields& f) override;

protected:
    void OnCreate() override;

private:
    Handle<Text> friendRequetCount_;
};
