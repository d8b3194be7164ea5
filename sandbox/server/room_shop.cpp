// Room items for medals. An offer's id is its item's number.

#include "data/records/lottery.h"
#include "data/records/room.h"
#include "sandbox/server/deeds.h"
#include "sandbox/server/endpoint.h"
#include "sandbox/server/rewards.h"
#include "sandbox/server/view_modes.h"

namespace sandbox {
namespace {

// clang-format off
struct OfferRow {
    // A row with `eachMember` stands for one offer per member, all with the same price and end
    // date.
    RECORD_FIELDS(
        (int, no, "no")
        (int, medals, "medals")
        (int, days, "days")  // it is shown as ending so many days from today; 0 for never
        (bool, eachMember, "each_member")  // `no` is that of a row of member_views.json
    )
};

struct BundleRow {
    RECORD_FIELDS(
        (std::string, name, "name")
        (std::string, banner, "banner")
        (int, days, "days")
        (List<int>, ids, "ids")
    )
};

struct ShopFile {
    RECORD_FIELDS(
        (RefList<OfferRow>, offers, "offers")
        (RefList<BundleRow>, bundles, "bundles")
    )
};
// clang-format on

Ref<R::DioramaShop> DescribeShop(const Player& player);
// The check describes the whole shop for a default player, so an offer whose item is unknown
// throws there. The ids in bundles are not looked up. Rows and DescribeShop use each other, hence
// the declaration above.
const DataFile<ShopFile> Rows{"room_shop", [] { DescribeShop({}); }};

Ref<R::DioramaShop> DescribeShop(const Player& player) {
    const auto endDate = [&](int days) {
        // Only the part before the space is kept, which drops the time of day.
        return days == 0 ? "" : engine::Split(ShownDate(player.Midnight(days)), " ")[0];
    };
    const List<int> owned = OwnedRoomItems(player);
    const auto shop = MakeRef<R::DioramaShop>(R::DioramaShop{.medals = player.medals});
    // Id, itemId and stareNo are all the same number. Buy depends on this: it finds the offer by
    // id and gives the item by stareNo.
    const auto offer = [&](int no, const OfferRow& row) {
        const auto item = DescribeRoomItem(no);
        *shop->individual.AddNew() = {.id = no,
                                      .itemId = no,
                                      .category = item->category,
                                      .name = item->name,
                                      .icon = item->icon,
                                      .charaId = item->charaId,
                                      .requireMedals = row.medals,
                                      .endDate = endDate(row.days),
                                      .isPurchased = owned.contains(no),
                                      .stareNo = no};
    };
    for (const auto& row : Rows().offers) {
        if (!row->eachMember) offer(row->no, *row);
        // A member's own version of an item is numbered by member: member 12 and no 5 make 12005.
        if (row->eachMember)
            for (const auto& member : Master::Get().members) offer(member->id * 1000 + row->no, *row);
    }
    // A bundle has no price of its own; it only names ids, and Buy charges for each id it is sent.
    for (const auto& row : Rows().bundles)
        *shop->bundle.AddNew() = {row->name, row->banner, endDate(row->days), row->ids};
    return shop;
}

const Endpoint getShop{"/getDioramaShop", [](Call& call) { call.reply.dioramaShop = DescribeShop(call.player); }};

void Buy(Call& call) {
    const auto offers = DescribeShop(call.player)->individual;
    const auto& ids = call.params["ids"].AsArray();
    Require(!ids.empty(), "購入するアイテムがありません。");
    for (const auto& id : ids) {
        const auto offer = ById(offers, id.AsInt());
        Require(offer, "そのアイテムは販売されていません。");
        // Marking the offer as purchased also catches an id that occurs twice in one request,
        // since the list of offers is built once, before the loop.
        Require(!std::exchange(offer->isPurchased, 1), "そのアイテムは購入済みです。");
        call.player.AddItem(Player::kMedalItem, -offer->requireMedals);
        Give(call.player, {.type = kRoomItemReward, .id = offer->stareNo});
        // Counted per item, so a request for three items counts three times.
        CountDeed(call.player, Deed::BuyRoomItem);
    }
    // Read after the loop, so that the reply holds everything owned, the new items included.
    call.reply.userDioramastareNo = OwnedRoomItems(call.player);
}
const Endpoint buyItems{"/buyDioramaItems", Buy};

}  // namespace
}  // namespace sandbox
