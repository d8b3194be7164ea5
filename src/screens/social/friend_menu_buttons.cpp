/*
 * Adds a badge with the number of pending requests to the friend tabs.
 */
#include "screens/social/friend_menu_buttons.h"

#include "data/resettable.h"
#include "screens/social/count_badge.h"

using enum Kp::SceneID;

ENGINE_COMPONENT(FriendMenuButtons);
DEFINE_RESETTABLE(FriendMenuButtons::requestCount);

FriendMenuButtons::FriendMenuButtons() : SceneTabs({FRIENDLIST, FRIENDREQUEST, FRIENDSEARCH, FRIENDINVITAION}) {}

void FriendMenuButtons::Bind(Fields& f) {
    SceneTabs::Bind(f);
    f("friendRequetCount", friendRequetCount_);
}

void FriendMenuButtons::OnCreate() {
    SceneTabs::OnCreate();
    ShowCountBadge(friendRequetCount_, requestCount);
}

// Stores the number as well as showing it, so that the tabs of the next screen start with it in
// `OnCreate`.
void FriendMenuButtons::SetFriendRequestCount(int count) { ShowCountBadge(friendRequetCount_, requestCount = count); }
