#include "screens/social/friend_menu_buttons.h"

#include "data/resettable.h"
#include "screens/social/count_badge.h"
#include "ui/navigation/scene_links.h"

namespace {

using enum Kp::SceneID;

/// In the order of the layout's tabs.
constexpr std::array kScenes{FRIENDLIST, FRIENDREQUEST, FRIENDSEARCH, FRIENDINVITAION};

}  // namespace

ENGINE_COMPONENT(FriendMenuButtons);
DEFINE_RESETTABLE(FriendMenuButtons::requestCount);

void FriendMenuButtons::Bind(Fields& f) {
    f("tabs", tabs_);
    f("friendRequetCount", friendRequetCount_);
    f.Handler("OnTab", this, &FriendMenuButtons::OnTab);
}

void FriendMenuButtons::OnCreate() {
    tabs_->Select(
        static_cast<int>(std::ranges::find(kScenes, SceneControlHelper::GetCurrentSceneID()) - kScenes.begin()));
    ShowCountBadge(friendRequetCount_, requestCount);
}

void FriendMenuButtons::SetFriendRequestCount(int count) { ShowCountBadge(friendRequetCount_, requestCount = count); }

void FriendMenuButtons::OnTab(int index) {
    PlayOk();
    PushFromHome(kScenes.at(index));
}
