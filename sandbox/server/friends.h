#pragma once

#include "sandbox/server/player.h"

namespace sandbox {

// clang-format off
struct FriendRequests {
    static constexpr const char* kTopic = "friend_requests";
    RECORD_FIELDS(
        (List<int>, rivals, "rivals", kEmptyList)  // whom the player has asked; they accept overnight
        (std::int64_t, lastDay, "last_day")  // on which one was asked
    )
};
// clang-format on

/// The player's friends, who are all rivals: at first those of friends.json.
List<int> FriendsOf(Player& player);
inline bool IsFriend(Player& player, int rival) { return FriendsOf(player).contains(rival); }
/// Nobody is offered such a rival's friendship again.
inline bool IsFriendOrAsked(Player& player, int rival) {
    return IsFriend(player, rival) || player.State<FriendRequests>().rivals.contains(rival);
}
std::string LastPlayOf(int rival);
/// Friends and open requests together.
inline int FriendLimit(int rank) { return 20 + rank / 2; }

/// What the friends have done since an earlier day's login: requests are accepted, and each supporter that the player
/// borrowed has borrowed the player's in return, which is paid here and is `LoginNews`.
void CatchUpWithFriends(Player& player, R::LoginData& login);

}  // namespace sandbox
