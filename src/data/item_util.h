#pragma once

#include "data/records/item.h"

/// Keeps `GameData::userItemList` in step with replies and the item master.
namespace ItemUtil {

/// A reply's counts are totals. Both return whether a new item was added.
bool UpdateItems(const RefList<OrsolResponse::UserItem>& items);
bool UpdateItem(const Ref<OrsolResponse::UserItem>& item);
/// Both return false when the player does not hold the item.
bool UpdateItem(int itemId, int count);
bool DecreaseItem(int itemId, int count);
/// Also of an item that is new.
void IncreaseItem(int itemId, int count);
/// Adds what a member has handed over, which then stands even if no refresh follows.
void GainItems(const RefList<OrsolResponse::LotGiftItem>& items);

Ref<OrsolResponse::UserItem> GetUserItem(int itemId);
/// An item as the master has it, with a count of 0.
Ref<OrsolResponse::UserItem> DescribeItem(int itemId);
int GetUserItemCount(int itemId);

void MergeMasterData(int itemId);
void MergeMasterAllData();

/// The offers for giving this item away. A row that asks for none of it is no offer.
RefList<OrsolResponse::ExchangeItem> GetExchangeItems(int itemId);

}  // namespace ItemUtil
