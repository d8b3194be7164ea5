#pragma once

#include "data/costume_util.h"
#include "data/records/item.h"
#include "net/network_api.h"

/// What materials would do to a costume, and which ones may be used.
namespace Powerup {

using CostumeUtil::Costume;
using CostumeUtil::Costumes;
using NetworkAPI::ItemCounts;
using Items = RefList<OrsolResponse::UserItem>;

struct Preview {
    int addExp = 0, useGold = 0, selectMaterialCount = 0, afterExtendCount = 0, afterLevel = 0;
    bool operator==(const Preview&) const = default;
};

Preview CalcAddExoAndUseGold(const Costume& target, const Costumes& materials);
/// Items that the player does not hold add nothing.
Preview CalcAddExoAndUseGold(const Costume& target, const ItemCounts& materials);
/// Whether any material could still do something for it.
bool CanGrow(const Costume& target);
/// Whether the target gains by what lies between two previews. Experience is lost at its highest level.
bool IsGain(const Costume& target, const Preview& before, const Preview& after);

/// The player's experience and awakening items; those that suit the target come first.
Items ListMaterialItems(const Costume& target);
/// How many of an item the Max button chooses, beside the other items chosen.
int MaxUsefulCount(const Costume& target, ItemCounts chosen, const OrsolResponse::UserItem& item);
int TotalCount(const ItemCounts& counts);
/// Without the entries at 0, as a request lists them.
ItemCounts UsedItems(const ItemCounts& counts);

/// The cheapest idle costumes that meet the player's conditions, as long as the target still gains by them.
Costumes GetRecommendCostumes(const Costume& target, const Costumes& candidates);

}  // namespace Powerup
