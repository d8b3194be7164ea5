// The exchange shops, and the conversion of one item into another.

#include "data/records/gift.h"
#include "sandbox/server/deeds.h"
#include "sandbox/server/endpoint.h"
#include "sandbox/server/stages.h"
#include "sandbox/server/stories.h"
#include "sandbox/server/view_modes.h"

namespace sandbox {
namespace {

using Const::RewardType;

/// When an offer's limit begins anew.
enum class Reset { Never, Daily, Weekly, Monthly };

// clang-format off

struct OfferRow {
    RECORD_FIELDS(
        (int, id, "id")
        (RewardRow, reward, "reward")  // any kind but friend points
        (RefList<R::ResponseItem>, price, "price")
        (int, limit, "limit")  // 0 for none; an outfit or a room item is offered until it is owned
        (Reset, reset, "reset")
    )
};

struct ShopRow {
    RECORD_FIELDS(
        (int, id, "id")  // its schedule
        (std::string, title, "title")
        (int, banner, "banner")
        (bool, endsWeekly, "ends_weekly")  // like the event, which then opens again
        (RefList<OfferRow>, offers, "offers")
    )
};

struct Taken {
    RECORD_FIELDS(
        (std::int64_t, period, "period")
        (int, count, "count")
    )
};

// Keys join both ids, so offer 12 of shop 3 is "3-12". Renumbering a shop or an offer in the data
// file would detach players from their counts, or give them those of another offer.
struct TakenOffers {
    static constexpr const char* kTopic = "exchanges";
    RECORD_FIELDS(
        (TextMap<Taken>, offers, "offers")  // by shop and offer
    )
};

// clang-format on

constexpr const char* kNoEnd = "0000-00-00 00:00:00";

const DataFile<RefList<ShopRow>> Shops{"exchange_shops"};

// Refuses the request when no shop has that id, so callers can use the reference without a check.
// The row belongs to the loaded data file, shared by all players, and must not be changed.
const ShopRow& AskedShop(const Call& call) {
    const auto shop = ById(Shops(), call.Int("id"));
    Require(shop, "その交換所は開いていません。");
    return *shop;
}

std::string EndOf(const ShopRow& shop, const Player& player) {
    return shop.endsWeekly ? ShownDate(RenewalEnd(player)) : kNoEnd;
}

// Numbers the current period, so that a different number means the limit has begun anew. `Never`
// stays at 0, days and weeks come from the player's day, and March 2024 is 2024 * 12 + 3 = 24291.
// The array follows the order of `Reset`.
std::int64_t PeriodOf(Reset reset, const Player& player) {
    const auto today = *engine::DateTime::Parse(DateText(player.now));
    const std::array<std::int64_t, 4> periods{0, player.Day(), player.Day() / 7, today.year * 12 + today.month};
    return periods.at(int(reset));
}

// Returns the count inside the player's state, so that callers can add to it. A stored period
// other than the current one is replaced with a count of 0 first, which means that merely looking
// at an offer can already reset it.
int& TimesTaken(Player& player, const ShopRow& shop, const OfferRow& offer) {
    Taken& taken = player.State<TakenOffers>().offers[Format("{0}-{1}", shop.id, offer.id)];
    if (const auto period = PeriodOf(offer.reset, player); taken.period != period) taken = {period};
    return taken.count;
}

/// Nothing for an offer without a limit.
std::optional<int> Remaining(Player& player, const ShopRow& shop, const OfferRow& offer) {
    const RewardRow& reward = offer.reward;
    // Outfits and room items can be owned just once, so ownership decides here and the row's
    // `limit` is not consulted.
    if (reward.type == RewardType::Model) return player.outfits.contains(reward.id) ? 0 : 1;
    if (reward.type == kRoomItemReward) return OwnedRoomItems(player).contains(reward.id) ? 0 : 1;
    if (offer.limit == 0) return std::nullopt;
    // Stays at 0 if the limit in the data file was lowered below what a player has already taken.
    return std::max(offer.limit - TimesTaken(player, shop, offer), 0);
}

Ref<R::ExchangeItemData> DescribeOffer(Player& player, const ShopRow& shop, const OfferRow& offer) {
    const RewardRow& reward = offer.reward;
    const auto remaining = Remaining(player, shop, offer);
    // Without a limit the remaining count is sent as 0, and `isUnlimited` tells this apart from an
    // offer that is used up.
    const auto shown = MakeRef<R::ExchangeItemData>();
    *shown = {.reset = int(offer.reset),
              .exchangeItemId = offer.id,
              .remainCount = remaining.value_or(0),
              .isUnlimited = !remaining,
              .endDate = EndOf(shop, player)};
    // The reward goes into the one field that fits its type; the others keep their defaults.
    if (reward.type == RewardType::Gem) shown->gem = reward.count;
    if (reward.type == RewardType::Gold) shown->gold = reward.count;
    if (reward.type == RewardType::Item) shown->item = DescribeItem(reward.id, reward.count);
    if (reward.type == RewardType::Costume) shown->costume = DescribeCostume(reward.id);
    if (reward.type == RewardType::Model) shown->modelCostume = DescribeOutfit(reward.id);
    if (reward.type == kRoomItemReward) shown->dioramaItem = DescribeRoomItem(reward.id);
    for (const auto& price : offer.price) shown->requireItems.push_back(DescribeItem(price->itemId, price->count));
    return shown;
}

void ListShops(Call& call) {
    for (const auto& shop : Shops())
        *call.reply.exchangeItemShops.AddNew() = {shop->id, shop->banner, Format("exchange_{0}", shop->banner),
                                                  EndOf(*shop, call.player), shop->title};
}
const Endpoint getItemExchangeShops{"/getItemExchangeShops", ListShops};

void ListOffers(Call& call) {
    const ShopRow& shop = AskedShop(call);
    const auto list = call.reply.eventItemExchangeList = MakeRef<R::ExchangeItemList>();
    *list = {.eventName = shop.title, .endDate = EndOf(shop, call.player)};
    // Several offers may ask for the same item, but the player's holdings are listed once for
    // each. Prices in items 5, 5 and 8 give two entries, 5 and 8.
    std::set<int> currencies;
    for (const auto& offer : shop.offers) {
        list->exchangeItems.push_back(DescribeOffer(call.player, shop, *offer));
        for (const auto& price : offer->price)
            if (currencies.insert(price->itemId).second)
                list->eventItems.push_back(DescribeItem(price->itemId, call.player.ItemCount(price->itemId)));
    }
}
const Endpoint getEventItemExchangeList{"/getEventItemExchangeList", ListOffers};

void TakeOffer(Call& call) {
    constexpr int kMostAtOnce = 999;
    Player& player = call.player;
    const ShopRow& shop = AskedShop(call);
    const auto offer = ById(shop.offers, call.Int("exchange_item_id"));
    const int count = call.Int("count");
    // A count of 0 or less must be refused before the price is worked out, since a negative one
    // would turn the payment into a gain.
    Require(offer && count > 0, "その交換はできません。");
    // With a limit of 5 and 3 taken, 2 remain and a count of 3 is refused. Offers without a limit
    // allow up to 999 at once, which also bounds the multiplications below.
    Require(count <= Remaining(player, shop, *offer).value_or(kMostAtOnce), "交換できる回数を超えています。");
    for (const auto& price : offer->price) player.AddItem(price->itemId, -price->count * count);
    TimesTaken(player, shop, *offer) += count;
    CountDeed(player, Deed::Exchange, count);

    // A copy, because the count is multiplied and the row itself serves later requests. A reward
    // of 10 taken 3 times becomes 30.
    RewardRow reward = offer->reward;
    reward.count *= count;
    const bool isCostume = reward.type == RewardType::Costume;
    // This may refuse after the price has been taken and the deed counted, because a refusal
    // discards all changes to the player.
    Require(!isCostume || reward.count <= player.BoxRoom(), "戦衣の所持数が上限を超えます。");
    const auto result = call.reply.exchangeEventItemResult = MakeRef<R::ExchangeEventItemResult>();
    // Must be asked before `Give`, after which the player would own a copy and no costume would
    // count as new.
    const bool isNewCostume = isCostume && player.CopiesOf(reward.id).empty();
    result->newCostumeScenario = isNewCostume && HasCostumeStory(reward.id);
    const Given given = Give(player, reward);
    // The client announces these.
    if (isNewCostume) result->costumes = given.costumes;
    result->getNewCharaId = !given.newMembers.empty();
}
const Endpoint exchangeEventItem{"/exchangeEventItem", TakeOffer};

// `count` is a number of conversions, not of items. Under a rule of 10 for 1, a count of 3 takes
// 30, gives 3 and counts as 3 deeds.
void Convert(Call& call) {
    const int count = call.Int("count");
    const auto row = Master::Get().itemExchanges.Find([&](const auto& rule) {
        return rule->srcItemId == call.Int("src_item_id") && rule->destItemId == call.Int("dest_item_id");
    });
    Require(row && count > 0, "その交換はできません。");
    // Multiplied in 64 bits, as a count of 2000000000 with a quantity of 2 would overflow an
    // `int`. Once this holds, the product is no more than the item count, so the `int`
    // multiplication for the payment fits.
    Require(std::int64_t{count} * row->srcQuantity <= call.player.ItemCount(row->srcItemId), "アイテムが足りません。");
    call.player.AddItem(row->srcItemId, -count * row->srcQuantity);
    call.player.AddItem(row->destItemId, count * row->destQuantity);
    CountDeed(call.player, Deed::Exchange, count);
}
const Endpoint exchangeItem{"/exchangeItem", Convert};

}  // namespace
}  // namespace sandbox
