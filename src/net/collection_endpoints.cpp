/*
 * Sends the requests for costumes, warehouses, items, shops, recovery, lotteries and gifts. Each
 * function packs its arguments under the server's keys, adds the common parameters and passes the
 * result to Send with the caller's callback. Requests that can change AP, BP, gems or other
 * currencies here also pass a step, which takes the new values from the user data. The typed
 * recovery calls share Recover, which may decide to send nothing.
 */
#include "net/collection_endpoints.h"

#include "data/api.h"
#include "data/const.h"
#include "data/records/player.h"
#include "net/endpoint.h"

namespace NetworkAPI {
namespace {

// Send accepts one step here, so this joins two: a recovery may be paid for in gems, and AP and
// gems then have to be updated together.
void TakeApRecovery(const UserDataRef& from) {
    TakeAp(from);
    UserDataUtil::TakeGems(from);
}

// The same pairing for BP, used by BpRecovery.
void TakeBpRecovery(const UserDataRef& from) {
    TakeBp(from);
    UserDataUtil::TakeGems(from);
}

// Shared by the confirming and the actual power-up, so that both send the same fields and the
// confirmation describes the very request that follows it. A field added here reaches both.
Params PowerupParams(int target, int level, const std::vector<int>& materials, const ItemCounts& items) {
    return BeforeCommon({{"target_costume", target},
                         {"costumes", Numbers(materials)},
                         {"use_items", UseItems(items)},
                         {"level", level}});
}

// The API value, the item and the step are what differs between AP and BP; the rest of a typed
// recovery is handled here. The type is checked before anything is built.
void Recover(API api, int type, Const::ItemID item, int itemCount, Finished finished, UserStep step) {
    if (type != kRecoveryByGem && type != kRecoveryByItem) return;
    Params params{{"type", type}};
    // A count of 3 adds use_items with one entry, the item's number paired with 3. With a count of
    // 0 or less the key is left out altogether, and the item argument has no effect.
    if (itemCount > 0) Add(params, {{"use_items", UseItems({{int(item), itemCount}})}});
    Send(api, BeforeCommon(params), finished, Shared(step));
}

}  // namespace

// Costumes and warehouses

void GetCostumeList(int no, Finished finished) { Send(API::GetCostumeList, AfterCommon({{"no", no}}), finished); }

void GetCostumeList(int no, int offset, int length, Finished finished) {
    // The shorter overload leaves offset and length out instead of sending zeros for them.
    Send(API::GetCostumeList, AfterCommon({{"no", no}, {"offset", offset}, {"length", length}}), finished);
}

void LockCostume(const std::vector<int>& lock, const std::vector<int>& unlock, Finished finished) {
    // Here the costumes key holds two named lists, unlike in SellCostumes, where it holds a single
    // one. Both names are sent even when a list is empty.
    const Params costumes{{"lock", Numbers(lock)}, {"unlock", Numbers(unlock)}};
    Send(API::LockCostume, BeforeCommon({{"costumes", costumes}}), finished);
}

void SellCostumes(const std::vector<int>& costumes, Finished finished) {
    Send(API::SellCostumes, BeforeCommon({{"costumes", Numbers(costumes)}}), finished);
}

void ConfirmPowerupCostume(int target, int targetLevel, const std::vector<int>& materials, const ItemCounts& useItems,
                           Finished finished) {
    Send(API::ConfirmPowerupCostume, PowerupParams(target, targetLevel, materials, useItems), finished);
}

void PowerupCostume(int target, int targetLevel, const std::vector<int>& materials, const ItemCounts& useItems,
                    Finished finished) {
    Send(API::PowerupCostume, PowerupParams(target, targetLevel, materials, useItems), finished);
}

void ConfirmLimitbreakCostume(int targetCostume, Finished finished) {
    Send(API::ConfirmLimitbreakCostume, BeforeCommon({{"target_costume", targetCostume}}), finished);
}

void LimitbreakCostume(int targetCostume, Finished finished) {
    // Sends the same single field as ConfirmLimitbreakCostume; the API value alone separates
    // asking from doing.
    Send(API::LimitbreakCostume, BeforeCommon({{"target_costume", targetCostume}}), finished);
}

void GetMaxParamCostume(int costumeId, Finished finished) {
    // The request takes a list, so the id is wrapped in one. The braces make a vector that holds
    // the id itself: for 5 it is one element with the value 5, not five elements.
    Send(API::GetMaxParamCostumes, BeforeCommon({{"ids", Numbers(std::vector{costumeId})}}), finished);
}

void BuyCostumeBox(int count, int costumeCeiling, Finished finished) {
    Send(API::BuyCostumeBox, BeforeCommon({{"count", count}, {"costume_ceiling", costumeCeiling}}), finished);
}

void GetWarehouseTop(Finished finished) { Send(API::GetWarehouseTop, GetCommonParam(), finished); }

void SetWarehouseName(int no, const std::string& name, Finished finished) {
    Send(API::SetWarehouseName, BeforeCommon({{"no", no}, {"name", name}}), finished);
}

void MoveCostumes(int no, const std::vector<int>& costumes, Finished finished) {
    Send(API::MoveCostumes, BeforeCommon({{"no", no}, {"costumes", Numbers(costumes)}}), finished);
}

void CreateWarehouse(int no, Finished finished) {
    // The one warehouse request with a step of its own: the gem count is taken over from the user
    // data, so that it doesn't stay at its value from before the creation.
    Send(API::CreateWarehouse, BeforeCommon({{"no", no}}), finished, Shared(UserDataUtil::TakeGems));
}

// Items and shops

void GetItemList(int type, Finished finished) { Send(API::GetItemList, BeforeCommon({{"type", type}}), finished); }

void ExchangeItem(int srcItemId, int destItemId, int count, Finished finished) {
    // The item given up comes first and the item received second; both are integers, so a swapped
    // call would still compile.
    Send(API::ExchangeItem, BeforeCommon({{"src_item_id", srcItemId}, {"dest_item_id", destItemId}, {"count", count}}),
         finished);
}

void GetItemExchangeShops(Finished finished) { Send(API::GetItemExchangeShops, GetCommonParam(), finished); }

void GetEventItemExchangeList(int scheduleId, Finished finished) {
    Send(API::GetEventItemExchangeList, BeforeCommon({{"id", scheduleId}}), finished);
}

void ExchangeEventItem(int scheduleId, int exchangeItemId, int count, Finished finished) {
    // The schedule goes out under the plain key id, as in GetEventItemExchangeList, and the item
    // under exchange_item_id.
    Send(API::ExchangeEventItem,
         BeforeCommon({{"count", count}, {"id", scheduleId}, {"exchange_item_id", exchangeItemId}}), finished);
}

// Sends no type and so doesn't pass through Recover and its check, but it updates AP and gems in
// the same way.
void ApRecovery(Finished finished) { Send(API::ApRecovery, GetCommonParam(), finished, Shared(TakeApRecovery)); }

void ApRecovery(int type, int useItemCount, Finished finished) {
    // Gems need no items, so the count is dropped for them: with kRecoveryByGem and a count of 5,
    // Recover gets 0 and sends the type alone.
    const int count = type == kRecoveryByItem ? useItemCount : 0;
    Recover(API::ApRecovery, type, Const::ItemID::APRecoveryItem, count, finished, TakeApRecovery);
}

void BpRecovery(int type, int useItemCount, Finished finished) {
    // The count is handed on as it is for either type, so pass 0 with kRecoveryByGem to keep
    // use_items out of the request.
    Recover(API::BpRecovery, type, Const::ItemID::BPRecoveryItem, useItemCount, finished, TakeBpRecovery);
}

void GetGems(Finished finished) { Send(API::GetGems, GetCommonParam(), finished); }

void GetGemLostInfo(Finished finished) { Send(API::GetGemLostInfo, GetCommonParam(), finished); }

// Lotteries and gifts

void GetGachaTop(Finished finished) { Send(API::LotTop, GetCommonParam(), finished); }

void GetGachaHistory(Finished finished) { Send(API::LotHistory, GetCommonParam(), finished); }

void GetGachaContents(int gachaId, Finished finished) {
    // In the lottery requests the gacha's id travels as lot_id.
    Send(API::LotContents, BeforeCommon({{"lot_id", gachaId}}), finished);
}

void ResetBox(int gachaId, Finished finished) { Send(API::ResetBox, BeforeCommon({{"lot_id", gachaId}}), finished); }

void PlayGacha(int use, int playCount, int count, int gachaId, Finished finished) {
    // play_count and count are separate fields. All four arguments are integers, so only their
    // order tells them apart.
    Send(API::PlayLot, BeforeCommon({{"use", use}, {"play_count", playCount}, {"count", count}, {"lot_id", gachaId}}),
         finished);
}

void GetGiftBox(Finished finished) { Send(API::GiftBox, GetCommonParam(), finished); }

void GetGift(const std::vector<int>& giftIds, Finished finished) {
    // Gifts can contain currencies, so the step takes the new amounts from the user data.
    Send(API::GetGift, BeforeCommon({{"ids", Numbers(giftIds)}}), finished, Shared(UserDataUtil::TakeCurrencies));
}

void ReadMessage(int messageId, Finished finished) {
    Send(API::ReadMessage, BeforeCommon({{"id", messageId}}), finished);
}

void GetSerialcodes(Finished finished) { Send(API::GetSerialcodes, GetCommonParam(), finished); }

void SendSerialcode(int id, const std::string& serialCode, Finished finished) {
    Send(API::SendSerialcode, BeforeCommon({{"id", id}, {"serial_code", serialCode}}), finished);
}

}  // namespace NetworkAPI
