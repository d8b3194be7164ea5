#pragma once

#include "data/const.h"
#include "sandbox/server/player.h"

namespace sandbox {

/// The one kind of reward that the client has no number for. Its `id` is the `no` of a row of `ViewModes()`.
inline constexpr Const::RewardType kRoomItemReward{8};

// clang-format off

/// In data files, "type" is 1 gold, 2 friend points, 3 free gems, 4 item, 5 costume, 6 outfit or 8 room item.
struct RewardRow {
    RECORD_FIELDS(
        (Const::RewardType, type, "type")
        (int, id, "id")  // of an item, a costume, an outfit or a room item
        (int, count, "count", 1)
        (int, chance, "chance", 100)  // percent; only drops are left to chance
        (bool, rare, "rare")
    )
};

/// What comes with a reward that is sent to the gift box.
struct GiftNote {
    RECORD_FIELDS(
        (std::string, title, "title")
        (std::string, body, "body")
        (int, days, "days")  // for which it waits; 0 for ever
    )
};

struct SavedGift {
    RECORD_FIELDS(
        (int, id, "id")
        (RewardRow, reward, "reward")
        (std::string, title, "title")
        (std::string, body, "body")
        (std::int64_t, expiresAt, "expires_at")  // 0 for never
        (std::int64_t, receivedAt, "received_at")  // 0 while it waits
    )

    bool IsWaiting(std::int64_t now) const { return receivedAt == 0 && (expiresAt == 0 || now <= expiresAt); }
};

struct SavedGifts {
    static constexpr const char* kTopic = "gifts";
    RECORD_FIELDS(
        (int, lastId, "last_id")
        (RefList<SavedGift>, gifts, "gifts")  // oldest first
    )
};

// clang-format on

/// What a reward has brought that the client announces.
struct Given {
    RefList<R::UserCostume> costumes = kEmptyList;
    List<int> newMembers = kEmptyList;
};

/// Puts a reward straight into the player's belongings or, with a note, into the gift box. A full costume box does not
/// stop it: where it should, ask `Player::BoxRoom` first. A second copy of an outfit or a room item changes nothing.
Given Give(Player& player, const RewardRow& reward, const std::optional<GiftNote>& note = std::nullopt);
/// All gifts but those whose thing is no longer in the data files. These stay in the account, should it come back.
RefList<SavedGift> KnownGifts(Player& player);
/// Those of them that are neither received nor expired, oldest first. To receive one, `Give` it and set `receivedAt`.
RefList<SavedGift> WaitingGifts(Player& player);

/// The item that stands for a currency or an item. Other rewards throw `LoadError`.
int ItemIdOf(const RewardRow& reward);
/// Without the count. Throws `LoadError` for what the data files do not have.
std::string NameOf(const RewardRow& reward);
/// For one that has been kept for the player. The server's log tells of what is gone.
bool StillExists(const RewardRow& reward);

/// The client's records for rewards, beside `DescribeItem` and `DescribeCostume`. An unknown id throws.
Ref<R::LotGiftItem> DescribeGiftItem(int itemId, int count);
Ref<R::GiftModelCostume> DescribeOutfit(int outfitId);
Ref<R::ExchangeItemDioramaItem> DescribeRoomItem(int no);

}  // namespace sandbox
