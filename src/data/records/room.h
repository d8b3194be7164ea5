#pragma once

#include "data/records/reply.h"

// clang-format off

/// A bundle offer of the room shop.
struct OrsolResponse::DioramaShopBundleItem {
    RECORD_FIELDS(
        (std::string, name, "name")
        (std::string, banner, "banner")
        (std::string, endDate, "end_date")
        (List<int>, ids, "ids", kEmptyList)  // item ids of the bundle
    )
};

/// A single offer of the room shop.
struct OrsolResponse::DioramaShopIndividualItem {
    RECORD_FIELDS(
        (int, id, "id")
        (int, itemId, "item_id")
        (int, category, "category")  // `Const::DioramaItemCategory`
        (std::string, name, "name")
        (int, icon, "icon")
        (int, charaId, "chara_id")
        (int, requireMedals, "require_medals")
        (std::string, endDate, "end_date")
        (int, isPurchased, "is_purchased")  // 1 = already bought
        (int, stareNo, "stare_no")  // pose number given (pose items)
    )
};

/// The room-shop reply.
struct OrsolResponse::DioramaShop {
    RECORD_FIELDS(
        (int, medals, "medals")
        (RefList<DioramaShopBundleItem>, bundle, "bundle", kEmptyList)
        (RefList<DioramaShopIndividualItem>, individual, "individual", kEmptyList)
    )
};

/// One posted room picture.
struct OrsolResponse::DioramaRoomMetadata {
    RECORD_FIELDS(
        (int, rank, "rank")
        (int, id, "id")
        (std::string, texture, "texture")  // picture file name below the room-thumbnail location
        (std::string, name, "name")
        (int, iine, "iine")
        (std::string, date, "date")
        (std::string, userName, "user_name")
        (std::string, invitationId, "invitation_id")
        (int, charaId, "chara_id")
    )
};

/// A before-and-after pair shown in a room-top popup.
struct OrsolResponse::ValueChangeDialogData {
    RECORD_FIELDS(
        (int, prev, "prev")
        (int, curr, "curr")
    )
};

/// One followed or following player.
struct OrsolResponse::DioramaFollowUserData {
    RECORD_FIELDS(
        (std::string, texture, "texture")
        (std::string, invitationId, "invitation_id")
        (std::string, userName, "user_name")
        (int, totalIine, "total_iine")
        (int, followerCount, "follower_count")
        (std::string, lastUploadDate, "last_upload_date")
        (std::string, followDate, "follow_date")
    )
};

/// One saved room slot on the server.
struct OrsolResponse::DioramaRoomStoregeInfo {
    RECORD_FIELDS(
        (int, no, "no")
        (int, iine, "iine")
        (int, opened, "opened")
    )
};

/// The room-top reply.
struct OrsolResponse::DioramaTop {
    RECORD_FIELDS(
        (int, totalIine, "total_iine")
        (int, followerCount, "follower_count")
        (int, remainingUploadCount, "remaining_upload_count")
        (RefList<DioramaRoomMetadata>, latestList, "latest_list", kEmptyList)
        (Ref<ValueChangeDialogData>, iineDialog, "iine_dialog")  // likes before and after, for the popup
        (Ref<ValueChangeDialogData>, roomDialog, "room_dialog")
        (RefList<DioramaRoomStoregeInfo>, rooms, "rooms", kEmptyList)
        (Ref<DioramaRoomMetadata>, latest, "latest")
        (int, maxTweetTextLength, "max_tweet_text_length")
        (int, minDioramaRoomId, "min_diorama_room_id")
        (int, maxDioramaRoomId, "max_diorama_room_id")
        (int, voteDioramaId, "vote_diorama_id")
    )
};

/// The room-picture ranking.
struct OrsolResponse::DioramaRanking {
    RECORD_FIELDS(
        (int, maxCount, "max_count")
        (RefList<DioramaRoomMetadata>, daily, "daily", kEmptyList)
        (RefList<DioramaRoomMetadata>, weekly, "weekly", kEmptyList)
        (RefList<DioramaRoomMetadata>, monthly, "monthly", kEmptyList)
    )
};

/// The player's posted pictures.
struct OrsolResponse::DioramaPost {
    RECORD_FIELDS(
        (int, maxCount, "max_count")
        (RefList<DioramaRoomMetadata>, post, "post", kEmptyList)
    )
};

/// A follow or follower list.
struct OrsolResponse::DioramaFollow {
    RECORD_FIELDS(
        (int, max, "max")  // most players that can be followed
        (int, count, "count")
        (RefList<DioramaFollowUserData>, list, "list", kEmptyList)
    )
};

/// A player's room profile.
struct OrsolResponse::DioramaProfile {
    RECORD_FIELDS(
        (RefList<DioramaRoomMetadata>, list, "list", kEmptyList)
        (RefList<DioramaRoomStoregeInfo>, rooms, "rooms", kEmptyList)
    )
};

/// Another player's room page.
struct OrsolResponse::DioramaUser {
    RECORD_FIELDS(
        (int, iconId, "icon_id")
        (int, rarity, "rarity")
        (std::string, userName, "user_name")
        (int, totalIine, "total_iine")
        (int, followerCount, "follower_count")
        (std::string, lastUploadDate, "last_upload_date")
        (RefList<DioramaRoomMetadata>, iinetList, "iine_list", kEmptyList)
        (RefList<DioramaRoomMetadata>, latestList, "latest_list", kEmptyList)
        (int, isFollow, "is_follow")  // 1 = the player follows this user
    )
};

/// The room-editor top reply.
struct OrsolResponse::DioramaCreateTop {
    RECORD_FIELDS(
        (int, totalIine, "total_iine")
        (int, followerCount, "follower_count")
        (RefList<DioramaRoomStoregeInfo>, rooms, "rooms", kEmptyList)
        (Ref<DioramaRoomMetadata>, latest, "latest")
    )
};

/// Reply to saving a room.
struct OrsolResponse::SaveDiorama {
    RECORD_FIELDS(
        (int, remainingUploadCount, "remaining_upload_count")
    )
};

// clang-format on
