#pragma once

#include "data/records/reply.h"

// clang-format off

/// Data of the login reply, stored as `GameData::loginData`.
struct OrsolResponse::LoginData {
    RECORD_FIELDS(
        (int, getFriendPoint, "get_friend_point")  // friend points gained at this login
        (int, usedSupporterCount, "used_supporter_count")  // how often the player's supporter was used
        // invitation id of another player that this player entered; empty = none entered yet
        (std::string, usedInvitationId, "used_invitation_id")
        (int, costumeLimitCount, "costume_limit_count")
        (int, gachaTimeLimitType, "gacha_time_limit_type")
        (std::int64_t, gachaTimeLimit, "gacha_time_limit")  // end of a time-limited lottery (unix time)
    )
};

/// The login-bonus reply.
struct OrsolResponse::LoginBonus {
    RECORD_FIELDS(
        (int, get, "get")  // 1 = nothing to show (the title goes straight to home)
        (RefList<LoginBonusData>, loginBonusDataList, "bonus", kEmptyList)
    )
};

/// One login-bonus calendar.
struct OrsolResponse::LoginBonusData {
    RECORD_FIELDS(
        (int, id, "id")
        (int, type, "type")
        (std::string, beginDate, "begin_date")
        (std::string, endDate, "end_date")
        (int, count, "count")
        (RefList<LoginBonusReward>, rewards, "rewards", kEmptyList)
    )
};

/// The reward of one login-bonus day.
struct OrsolResponse::LoginBonusReward {
    RECORD_FIELDS(
        (int, gold, "gold")
        (int, gem, "gem")
        (int, friendPoint, "friend_point")
        (Ref<LoginBonusRewardItem>, item, "item")
        (Ref<UserCostume>, costume, "costume")
    )
};

/// An item of a login-bonus day.
struct OrsolResponse::LoginBonusRewardItem {
    RECORD_FIELDS(
        (int, itemId, "item_id")
        (int, count, "count")
        (std::string, name, "name")
        (int, icon, "icon")
    )
};

/// A costume of a login-bonus day.
struct OrsolResponse::LoginBonusRewardCostume {
    RECORD_FIELDS(
        (int, costumeId, "costume_id")
        (int, elementId, "element_id")
        (int, rarity, "rarity")
        (std::string, costumeName, "costume_name")
        (std::string, charaName, "chara_name")
    )
};

// clang-format on
