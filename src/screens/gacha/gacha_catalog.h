#pragma once

#include "data/gacha_util.h"

/// The rules over the reply of "/lotTop". A search that finds nothing gives an absent record.
namespace GachaCatalog {

using Gacha = Ref<OrsolResponse::LotParamDictionaryValue>;
using Gachas = TextMap<Gacha>;
using Group = Ref<OrsolResponse::LotGroup>;

Gacha FindGacha(const Gachas& gachas, int gachaId);
/// The group that holds the gacha: the preferred one if it does, else the first, the tab's own before others.
Group GetGachaGroup(const OrsolResponse::LotTop& top, int gachaId, int preferredId = 0, int tabType = 0);
/// Likewise.
Ref<OrsolResponse::LotTab> TabOfGroup(const OrsolResponse::LotTop& top, int groupId, int preferredType);
/// All groups, the tab's own first.
RefList<OrsolResponse::LotGroup> GroupsFor(const OrsolResponse::LotTop& top, int tabType);
/// One of the tab's recommended gachas at random; 0 when it has none.
int Recommend(const OrsolResponse::LotTop& top, int tabType);

/// Takes the gachas that the player cannot draw out of their groups, and emptied groups out of the list and the tabs.
void FilteringValidGacha(OrsolResponse::LotTop& top);
/// Stops the footer's countdown for a gacha that is open for a limited time, once the player cannot draw it.
void EndTimeLimitIfDrawn(const OrsolResponse::LotTop& top);

bool IsUsedUp(const OrsolResponse::LotCondition& option);
/// Whether an option with a limit has draws left.
bool HasLimitedDraws(const OrsolResponse::LotParamDictionaryValue& gacha);
/// The highest badge index among the options of the group's gachas, or `GachaUtil::kNoBadge`.
int BestBadgeIndex(const OrsolResponse::LotGroup& group, const Gachas& gachas);

}  // namespace GachaCatalog
