/*
 * Give is the one way a reward reaches an account, either straight into the belongings or as a
 * saved gift that waits there until it is received. NameOf doubles as the check that a reward
 * exists: it throws for unknown ids, SendGift relies on that, and StillExists turns it into a yes
 * or no for the gift lists. The Describe functions build the client's records from the same data
 * rows.
 */
#include "sandbox/server/rewards.h"

#include <iostream>

#include "data/records/gift.h"
#include "data/records/lottery.h"
#include "data/reward_item.h"
#include "sandbox/server/view_modes.h"

namespace sandbox {
namespace {

using Const::RewardType;

/// Plus the category: the icons of room items that have none of their own.
constexpr int kRoomItemIcons = 1700;

void SendGift(Player& player, const RewardRow& reward, const GiftNote& note) {
    (void)NameOf(reward);  // throws before anything unknown lies in the account
    // Ids come from a counter saved beside the gifts, not from the list's length. With 7 days the
    // gift expires at now plus 7 * kDaySeconds; 0 days stores 0, which IsWaiting reads as never.
    auto& saved = player.State<SavedGifts>();
    *saved.gifts.AddNew() = {.id = ++saved.lastId,
                             .reward = reward,
                             .title = note.title,
                             .body = note.body,
                             .expiresAt = note.days > 0 ? player.now + note.days * kDaySeconds : 0};
}

// A new member shows only as growth of the member list, so the size is taken before the first copy
// is added. All copies share one costume id, so one member at most is reported.
Given GiveCostumes(Player& player, int costumeId, int count) {
    Given given;
    const int oldMembers = player.members.size();
    for (int i = 0; i < count; ++i) given.costumes.push_back(DescribeOwned(*player.AddCostume(costumeId)));
    if (player.members.size() > oldMembers) given.newMembers.push_back(player.members.back()->id);
    return given;
}

void AddOnce(List<int>& owned, int id) {
    if (!owned.contains(id)) owned.push_back(id);
}

}  // namespace

// A note decides before the type does, so a costume sent as a gift is not announced yet. Outfits
// and room items are looked up before they are added, which makes an unknown id throw before it is
// stored; their count is ignored.
Given Give(Player& player, const RewardRow& reward, const std::optional<GiftNote>& note) {
    if (note)
        SendGift(player, reward, *note);
    else if (reward.type == RewardType::Costume)
        return GiveCostumes(player, reward.id, reward.count);
    else if (reward.type == RewardType::Model)
        AddOnce(player.outfits, Master::Get().Outfit(reward.id).id);
    else if (reward.type == kRoomItemReward)
        AddOnce(player.roomItems, FindViewMode(reward.id).no);
    else
        player.AddItem(ItemIdOf(reward), reward.count);
    return {};
}

RefList<SavedGift> KnownGifts(Player& player) {
    return player.State<SavedGifts>().gifts.Where([](const auto& gift) { return StillExists(gift->reward); });
}

RefList<SavedGift> WaitingGifts(Player& player) {
    return KnownGifts(player).Where([&](const auto& gift) { return gift->IsWaiting(player.now); });
}

int ItemIdOf(const RewardRow& reward) {
    // An id of 0 means that no item stands for the reward.
    if (const int itemId = RewardItemId(reward.type, reward.id)) return itemId;
    throw engine::LoadError(Format("no item stands for a reward of type {0}", int(reward.type)));
}

bool StillExists(const RewardRow& reward) {
    try {
        (void)NameOf(reward);
        return true;
    } catch (const engine::LoadError& missing) {
        std::cerr << "sandbox: a reward is left out: " << missing.what() << std::endl;
        return false;
    }
}

std::string NameOf(const RewardRow& reward) {
    const Master& master = Master::Get();
    if (reward.type == RewardType::Costume) return master.Costume(reward.id).name;
    if (reward.type == RewardType::Model) return master.Outfit(reward.id).name;
    if (reward.type == kRoomItemReward) return FindViewMode(reward.id).name;
    return master.Item(ItemIdOf(reward)).name;
}

Ref<R::LotGiftItem> DescribeGiftItem(int itemId, int count) {
    const auto item = DescribeItem(itemId, count);
    return MakeRef<R::LotGiftItem>(R::LotGiftItem{itemId, count, item->name, item->icon});
}

Ref<R::GiftModelCostume> DescribeOutfit(int outfitId) {
    const OutfitRow& row = Master::Get().Outfit(outfitId);
    return MakeRef<R::GiftModelCostume>(R::GiftModelCostume{row.id, row.name, row.charaId});
}

Ref<R::ExchangeItemDioramaItem> DescribeRoomItem(int no) {
    const R::Stares& row = FindViewMode(no);
    // Categories up to Face belong to a member, and there the row's id is the member's.
    const bool isMembers = row.type <= int(Const::DioramaItemCategory::Face);
    return MakeRef<R::ExchangeItemDioramaItem>(
        R::ExchangeItemDioramaItem{.itemId = no,
                                   .count = 1,
                                   .name = row.name,
                                   .icon = row.iconId != 0 ? row.iconId : kRoomItemIcons + row.type,
                                   .charaId = isMembers ? row.id : 0,
                                   .category = row.type,
                                   .stareNo = no});
}

}  // namespace sandbox
