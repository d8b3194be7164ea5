// The gem products, the lapse of gems, and the costume box's expansion.

#include "sandbox/server/shop.h"

#include "data/const.h"
#include "data/records/gift.h"
#include "sandbox/server/endpoint.h"
#include "sandbox/server/gift_box.h"

namespace sandbox {
namespace {

// clang-format off
struct ShopRows {
    RECORD_FIELDS(
        (int, gemDays, "gem_days")  // for which gems outlast the latest login
        (RefList<R::ItemPurchase>, products, "products")
    )
};

struct GemLife {
    static constexpr const char* kTopic = "gems";
    RECORD_FIELDS(
        (std::int64_t, validUntil, "valid_until")
        (RefList<R::UserGemsInfo>, lost, "lost")
    )
};
// clang-format on

const DataFile<ShopRows> Rows{"shop"};

/// The last second of those of a player who has last been there on that day, given by its first second.
std::int64_t EndOfGems(std::int64_t day) { return day + (Rows().gemDays + 1) * kDaySeconds - 1; }

/// Nothing for a player without gems.
void ListGems(Player& player, RefList<R::UserGemsInfo>& list) {
    const std::int64_t until = player.State<GemLife>().validUntil;
    if (until != 0 && player.AllGems() > 0) *list.AddNew() = {ShownDate(until), player.paidGems, player.gems};
}

const Endpoint getGems{"/getGems", [](Call& call) { call.reply.itemPurchases = Rows().products; }};

void GetGemLostInfo(Call& call) {
    const auto info = call.reply.gemLostInfo = MakeRef<R::GemLostInfo>();
    ListGems(call.player, info->loseSchedule);
    info->lostList = call.player.State<GemLife>().lost;
}
const Endpoint getGemLostInfo{"/getGemLostInfo", GetGemLostInfo};

void BuyCostumeBox(Call& call) {
    Player& player = call.player;
    const int count = call.Int("count");
    const int room = (Master::Get().rules.costumeBoxLimit - player.Capacity()) / Const::IncreaseCostumeBox;
    Require(call.Int("costume_ceiling") == player.Capacity() && count >= 1 && count <= room,
            "戦衣枠を拡張できません。");
    player.PayGems(count);
    player.boughtBoxSlots += count * Const::IncreaseCostumeBox;
    call.reply.userCostumeData = MakeRef<R::UserCostumeData>(R::UserCostumeData{player.Capacity()});
}
const Endpoint buyCostumeBox{"/buyCostumeBox", BuyCostumeBox};

}  // namespace

void RenewGems(Player& player) {
    auto& life = player.State<GemLife>();
    if (life.validUntil != 0 && player.now > life.validUntil) {
        ListGems(player, life.lost);
        player.gems = player.paidGems = 0;
    }
    // By a clock that was wrong, some have lapsed too soon: before it is time, or while the account was too young.
    const auto earliest = ShownDate(EndOfGems(FirstDayAtHome(player))), latest = ShownDate(player.now);
    life.lost.RemoveIf([&](const auto& gems) {
        if (earliest <= gems->date && gems->date <= latest) return false;
        player.gems += gems->freeGem;
        player.paidGems += gems->paidGem;
        return true;
    });
    // Nor may one that is behind bring the end forward.
    life.validUntil = std::max(life.validUntil, EndOfGems(player.Midnight()));
}

}  // namespace sandbox
