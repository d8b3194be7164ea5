#pragma once

#include "data/list_settings.h"
#include "data/records/friend.h"

namespace FriendUtil {

/// A new list, filtered by the element of each friend's lead costume and in a stable order.
RefList<OrsolResponse::Friend> SortFriendList(const RefList<OrsolResponse::Friend>& friends,
                                              const FriendSortArgments& settings);
/// An invitation id in groups of three.
std::string GetIDforDisplay(std::string_view id);

}  // namespace FriendUtil
