/*
 * Maintains the player's item list, whose entries join a count from the server with descriptions
 * from the item master. Lookups return the shared record itself, so writing to it changes the
 * list. Replies set totals, while gains and losses adjust the count already held. New entries are
 * described as they are added, and the merge functions describe existing ones again from the
 * current master.
 */
#include "data/item_util.h"

#include "data/game_data.h"
#include "data/records/lottery.h"

namespace ItemUtil {
namespace {

// Copies the master's fields and leaves id and count alone. An item without a master row keeps
// what it has.
void Complete(OrsolResponse::UserItem& item) {
    const auto row = GameData::itemMaster.Find([&](const auto& candidate) { return candidate->id == item.itemId; });
    if (!row) return;
    item.name = row->name;
    item.type = row->type;
    item.text = row->description;
    item.expireDate = row->displayEnd;
    item.category = row->category;
    item.exp = row->exp;
    item.element = row->element;
    item.icon = row->iconId;
    item.display = row->display;
    item.cost = row->cost;
    item.rarity = row->value;
    item.displayEndInt = row->displayEndInt;
}

}  // namespace

bool UpdateItems(const RefList<OrsolResponse::UserItem>& items) {
    bool added = false;
    // `|=` does not short-circuit, so every item is stored even after one has proved new.
    for (const auto& item : items) added |= UpdateItem(item);
    return added;
}

bool UpdateItem(const Ref<OrsolResponse::UserItem>& item) {
    if (UpdateItem(item->itemId, item->count)) return false;
    // A new entry starts at 0, so adding the reply's total gives exactly that total.
    IncreaseItem(item->itemId, item->count);
    return true;
}

bool UpdateItem(int itemId, int count) {
    const auto item = GetUserItem(itemId);
    if (item) item->count = count;
    return bool(item);
}

// The count stops at 0: taking 5 from 3 leaves 0. The entry itself remains in the list, so the
// item still counts as known.
bool DecreaseItem(int itemId, int count) { return UpdateItem(itemId, std::max(GetUserItemCount(itemId) - count, 0)); }

void IncreaseItem(int itemId, int count) {
    // The entry must exist before the next line, which looks it up again and writes to it
    // unchecked.
    if (!GetUserItem(itemId)) GameData::userItemList.push_back(DescribeItem(itemId));
    GetUserItem(itemId)->count += count;
}

void GainItems(const RefList<OrsolResponse::LotGiftItem>& items) {
    for (const auto& item : items) IncreaseItem(item->itemId, item->count);
}

Ref<OrsolResponse::UserItem> DescribeItem(int itemId) {
    const auto item = engine::MakeRef<OrsolResponse::UserItem>();
    item->itemId = itemId;
    Complete(*item);
    return item;
}

Ref<OrsolResponse::UserItem> GetUserItem(int itemId) {
    return GameData::userItemList.Find([=](const auto& item) { return item->itemId == itemId; });
}

int GetUserItemCount(int itemId) {
    const auto item = GetUserItem(itemId);
    return item ? item->count : 0;
}

// Does nothing for an item that is not in the list.
void MergeMasterData(int itemId) {
    if (const auto item = GetUserItem(itemId)) Complete(*item);
}

void MergeMasterAllData() {
    for (const auto& item : GameData::userItemList) Complete(*item);
}

// Without a matching row the result is an empty list, and the player need not hold the item to see
// its offers.
RefList<OrsolResponse::ExchangeItem> GetExchangeItems(int itemId) {
    const auto owned = GetUserItem(itemId);
    RefList<OrsolResponse::ExchangeItem> offers = kEmptyList;
    for (const auto& row : GameData::itemConvertMaster)
        if (row->srcItemId == itemId && row->srcQuantity > 0)
            *offers.AddNew() = {.itemId = row->destItemId,
                                .itemCount = row->destQuantity,
                                .requireItemCount = row->srcQuantity,
                                .icon = owned ? owned->icon : 0};
    return offers;
}

}  // namespace ItemUtil
