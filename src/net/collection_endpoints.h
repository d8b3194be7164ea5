/*
 * Declares the requests for costumes, warehouses, items, shops, recovery, lotteries and gifts.
 * Each takes its callback as the last argument and sends its values without checking them, except
 * for the type of a recovery. Some of them also update the player's AP, BP, gems or currencies
 * from the user data.
 */
#pragma once

#include "net/network_api.h"

namespace NetworkAPI {

// Costumes and warehouses
/// Store 0 is the costume box; the others are warehouses.
void GetCostumeList(int no, Finished finished);
void GetCostumeList(int no, int offset, int length, Finished finished);
// Locks and unlocks in one request; a list with nothing to change is passed empty.
void LockCostume(const std::vector<int>& lock, const std::vector<int>& unlock, Finished finished);
void SellCostumes(const std::vector<int>& costumes, Finished finished);
// Takes the same arguments as PowerupCostume, so a caller can confirm first and then repeat the
// call with the same values.
void ConfirmPowerupCostume(int target, int targetLevel, const std::vector<int>& materials, const ItemCounts& useItems,
                           Finished finished);
void PowerupCostume(int target, int targetLevel, const std::vector<int>& materials, const ItemCounts& useItems,
                    Finished finished);
void ConfirmLimitbreakCostume(int targetCostume, Finished finished);
void LimitbreakCostume(int targetCostume, Finished finished);
// Asks for a single costume, although the request itself carries a list of ids.
void GetMaxParamCostume(int costumeId, Finished finished);
void BuyCostumeBox(int count, int costumeCeiling, Finished finished);
void GetWarehouseTop(Finished finished);
void SetWarehouseName(int no, const std::string& name, Finished finished);
void MoveCostumes(int no, const std::vector<int>& costumes, Finished finished);
// Also updates the gem count.
void CreateWarehouse(int no, Finished finished);

// Items and shops
void GetItemList(int type, Finished finished);
// The source item comes before the destination item.
void ExchangeItem(int srcItemId, int destItemId, int count, Finished finished);
void GetItemExchangeShops(Finished finished);
void GetEventItemExchangeList(int scheduleId, Finished finished);
void ExchangeEventItem(int scheduleId, int exchangeItemId, int count, Finished finished);
// Sends no type, so the restriction on types below doesn't apply to it.
void ApRecovery(Finished finished);
/// For a type other than `kRecoveryByGem` and `kRecoveryByItem`, these two send nothing and never call back.
void ApRecovery(int type, int useItemCount, Finished finished);
// A count of 0 or less sends no items. ApRecovery ignores the count for kRecoveryByGem, but here
// it should then be 0.
void BpRecovery(int type, int useItemCount, Finished finished);
void GetGems(Finished finished);
void GetGemLostInfo(Finished finished);

// Lotteries and gifts
void GetGachaTop(Finished finished);
void GetGachaHistory(Finished finished);
void GetGachaContents(int gachaId, Finished finished);
void ResetBox(int gachaId, Finished finished);
// Mind the order of the four numbers: playCount and count are sent as different fields.
void PlayGacha(int use, int playCount, int count, int gachaId, Finished finished);
void GetGiftBox(Finished finished);
// Also updates the player's currencies.
void GetGift(const std::vector<int>& giftIds, Finished finished);
void ReadMessage(int messageId, Finished finished);
void GetSerialcodes(Finished finished);
void SendSerialcode(int id, const std::string& serialCode, Finished finished);

}  // namespace NetworkAPI
