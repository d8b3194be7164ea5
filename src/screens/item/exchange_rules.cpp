/*
 * Turns a server's offer into what the screens show and check: goods, texts, and whether the stock
 * covers the price. `Offered` describes a single exchange and `Received` a finished one of any
 * count; both use the same helpers, which take a pointer to the member's short or full name. The
 * functions keep no state of their own, but names and usage texts follow what `CharaUtil` and
 * `GameData` hold at the time of the call.
 */
#include "screens/item/exchange_rules.h"

#include "data/chara_util.h"
#include "data/game_data.h"
#include "data/local_date_time.h"

namespace ExchangeRules {
namespace {

using Chara = OrsolResponse::UserChara;
using NameOf = std::string Chara::*;

constexpr int kGoldIcon = int(Const::ItemID::Gold), kGemIcon = int(Const::ItemID::Gem);

// A costume "Dress" for a member named "Mia" becomes "[Dress] Mia". If the member is not found,
// nothing follows the bracket and the space.
std::string WithMember(const std::string& name, int charaId, NameOf memberName) {
    const auto member = CharaUtil::GetUserChara(charaId);
    return Format("[{0}] {1}", name, member ? (*member).*memberName : "");
}

Goods Costume(const Ref<OrsolResponse::UserCostume>& costume, NameOf memberName, int count) {
    return {.name = WithMember(costume->name, costume->charaId, memberName),
            .amount = count,
            .costume = costume,
            .member = CharaUtil::GetUserChara(costume->charaId)};
}

Goods RoomItem(const OrsolResponse::ExchangeItemDioramaItem& item, NameOf memberName, int count) {
    using enum Const::DioramaItemCategory;
    // Poses and faces belong to one member, so her name is added; other room items go by their own
    // name.
    const bool personal = item.category == int(Pose) || item.category == int(Face);
    return {.name = personal ? WithMember(item.name, item.charaId, memberName) : item.name,
            .amount = count,
            .icon = item.icon};
}

Goods Outfit(const OrsolResponse::GiftModelCostume& outfit, NameOf memberName, int count) {
    return {.name = WithMember(outfit.name, outfit.charaId, memberName),
            .amount = count,
            .modelCostumeIcon = outfit.costumeIcon,
            .member = CharaUtil::GetUserChara(outfit.charaId)};
}

}  // namespace

std::string PeriodText(const std::string& endDate) { return Format("交換期間：{0}まで", endDate); }

// The first kind present wins, so an offer with both a costume and an item is shown as the
// costume. One exchange can give several of an item, gold or gems, hence their amounts come from
// the offer.
Goods Offered(const Offer& offer) {
    if (offer.costume) return Costume(offer.costume, &Chara::shortName, 1);
    if (offer.dioramaItem) return RoomItem(*offer.dioramaItem, &Chara::shortName, 1);
    if (offer.modelCostume) return Outfit(*offer.modelCostume, &Chara::shortName, 1);
    if (offer.item) return {.name = offer.item->name, .amount = offer.item->count, .icon = offer.item->icon};
    if (offer.gold > 0) return {.name = "ゴールド", .amount = offer.gold, .icon = kGoldIcon};
    if (offer.gem > 0) return {.name = "ジェム", .amount = offer.gem, .icon = kGemIcon};
    return {};
}

// The kinds are tried in another order than in `Offered`: an outfit comes before a costume, and
// gems before gold.
Goods Received(const Offer& offer, int count) {
    if (offer.modelCostume) return Outfit(*offer.modelCostume, &Chara::name, count);
    if (offer.dioramaItem) return RoomItem(*offer.dioramaItem, &Chara::name, count);
    if (offer.costume) return Costume(offer.costume, &Chara::name, count);
    // Items are multiplied out: 10 for each exchange, taken 3 times, gives 30. Gems and gold keep
    // the size in the name instead, so 10 gems taken 3 times is "10ジェム" with an amount of 3.
    if (offer.item) return {.name = offer.item->name, .amount = offer.item->count * count, .icon = offer.item->icon};
    if (offer.gem > 0) return {.name = Format("{0}ジェム", offer.gem), .amount = count, .icon = kGemIcon};
    if (offer.gold > 0) return {.name = Format("{0}ゴールド", offer.gold), .amount = count, .icon = kGoldIcon};
    return {.amount = 0};
}

std::string RemainingText(const Offer& offer) {
    constexpr std::array kPeriods{"本日", "今週", "今月", "今年"};
    constexpr int kUntilResetDate = 5;
    if (offer.isUnlimited) return "何回でも";
    // This value lies just past the table of periods and shows the reset date instead.
    if (offer.reset == kUntilResetDate)
        return Format("<color=lime>{0}で</color>{1}回", LocalDateTime::FormDateTimeFormatStr(offer.resetDate),
                      offer.remainCount);
    if (offer.reset < 1 || offer.reset > std::ssize(kPeriods)) return Format("あと{0}回", offer.remainCount);
    // `reset` counts from 1, so 2 picks "今週", and with 3 left the text reads "今週あと3回".
    return Format("<color=lime>{0}</color>あと{1}回", kPeriods[offer.reset - 1], offer.remainCount);
}

std::string UsageText(int stareNo) {
    constexpr std::array kPlaces{"【ヴェルナリウム】【着替え画面】", "【ヴェルナリウム】", "【着替え画面】"};
    const auto row = GameData::miruModeMaster.Find([=](const auto& entry) { return entry->no == stareNo; });
    // A missing row counts as 0, which names both places; a flag outside the table gives no text
    // at all.
    const int useFlag = row ? row->useFlag : 0;
    if (useFlag < 0 || useFlag >= std::ssize(kPlaces)) return "";
    return Format("※このアイテムは<color=#FF8400FF>{0}</color>で使用できます", kPlaces[useFlag]);
}

bool IsShortage(const Offer& offer, const Stock& stock, int count) {
    // A single price that cannot be met is enough. An item missing from the stock counts as 0
    // held, and an offer without prices is not short.
    return std::ranges::any_of(offer.requireItems, [&](const auto& price) {
        const auto held = stock.Find([&](const auto& item) { return item->itemId == price->itemId; });
        // Multiplied in 64 bits: 3,000,000 times 999 is 2,997,000,000, more than a 32-bit `int`
        // can hold.
        return (held ? held->count : 0) < std::int64_t{price->count} * count;
    });
}

}  // namespace ExchangeRules
