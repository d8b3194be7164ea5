#pragma once

#include "sandbox/server/player.h"

namespace sandbox {

/// The first few rivals are everybody's friends; the others never answer a request.
inline constexpr int kFriends = 3;
inline bool IsFriend(int rival) { return rival >= 0 && rival < kFriends; }
inline std::string LastPlayOf(int rival) { return Format("{0}分前", 3 + rival * 6); }
/// Friends and open requests together.
inline int FriendLimit(int rank) { return 10 + rank / 2; }

// clang-format off
struct FriendRequests {
    static constexpr const char* kTopic = "friend_requests";
    RECORD_FIELDS(
        (List<int>, rivals, "rivals", kEmptyList)  // whom the player has asked
    )
};
// clang-format on

}  // namespace sandbox
