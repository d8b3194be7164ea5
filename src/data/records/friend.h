#pragma once

#include "data/records/reply.h"

// clang-format off

/// A friend, applicant or search result.
struct OrsolResponse::Friend {
    RECORD_FIELDS(
        (std::string, userId, "user_id")
        (std::string, invitationId, "invitation_id")
        (std::string, name, "name")
        (int, rank, "rank")
        (int, friendFlag, "friend_flag")  // 1 = a friend
        (std::string, lastPlayTime, "last_play_time")
        (std::int64_t, lastPlayTimeInt, "last_play_time_int")  // last play time (unix seconds)
        (Ref<UserCostume>, userCostume, "user_costume")  // main costume of the friend
        (Ref<UserChara>, userChara, "user_chara")
    )
};

/// The friend-list reply.
struct OrsolResponse::FriendList {
    RECORD_FIELDS(
        (int, inviteCount, "invite_count")
        (int, maxInviteCount, "max_invite_count")
        (int, maxfriendCount, "max_friend_count")
        (int, getTweetBonus, "get_tweet_bonus")
        (RefList<Friend>, friends, "friends", kEmptyList)
        (RefList<Friend>, requests, "requests", kEmptyList)
    )
};

/// The friend-search reply.
struct OrsolResponse::FriendSearchResult {
    RECORD_FIELDS(
        (Ref<Friend>, user, "user")
    )
};

// clang-format on
