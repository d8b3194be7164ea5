#pragma once

#include "ui/widgets/tab_bar.h"

/// The tabs that join the four friend screens.
class FriendMenuButtons : public Component {
public:
    /// The pending requests, as last heard. It outlasts the screens.
    static int requestCount;

    void SetFriendRequestCount(int count);
    void Bind(Fields& f) override;

protected:
    void OnCreate() override;

private:
    void OnTab(int index);

    Handle<TabBar> tabs_;
    Handle<Text> friendRequetCount_;
};
