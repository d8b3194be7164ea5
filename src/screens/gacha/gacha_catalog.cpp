/*
 * Searches and prunes the gacha list without drawing or requesting anything. The lookups of groups
 * and tabs favour the one the caller prefers and fall back to the first that fits.
 * FilteringValidGacha and EndTimeLimitIfDrawn share one test of what can be drawn; the former
 * edits the reply in place, the latter the login data.
 */
#include "screens/gacha/gacha_catalog.h"

#include "data/game_data.h"
#include "data/records/login.h"
#include "engine/engine.h"

namespace GachaCatalog {
namespace {

using R = OrsolResponse;

// Funds matter only where `owner` is set: otherwise a gacha whose price the player cannot pay
// still counts as drawable.
bool CanPayWith(int costType, const R::LotCost& cost) {
    // `owner` marks a gacha that is only shown to those who hold its ticket.
    if (cost.owner != 0 && GachaUtil::GetPossessionResourceCount(costType, cost.ticketId) <= 0) return false;
    // A maxCount of 0 sets no limit and a negative one closes the option. After 3 draws, a maximum
    // of 3 fails here while a maximum of 0 passes.
    return std::ranges::any_of(cost.lotConditionDictionary, [](const auto& entry) {
        return entry.second->maxCount >= 0 && !IsUsedUp(*entry.second);
    });
}

bool CanDraw(const R::LotParamDictionaryValue& gacha) {
    return std::ranges::any_of(gacha.lotResourcesDictionary, [](const auto& entry) {
        // The key is the cost type as text; one that is not a number counts as type 0.
        return CanPayWith(engine::ParseInt(entry.first).value_or(0), *entry.second);
    });
}

std::vector<Ref<R::LotCondition>> OptionsOf(const R::LotParamDictionaryValue& gacha) {
    std::vector<Ref<R::LotCondition>> options;
    for (const auto& [costType, cost] : gacha.lotResourcesDictionary)
        for (const auto& [key, option] : cost->lotConditionDictionary) options.push_back(option);
    return options;
}

Ref<R::LotTab> FindTab(const R::LotTop& top, int tabType) {
    return top.lotTab.Find([=](const auto& tab) { return tab->tabType == tabType; });
}

}  // namespace

Gacha FindGacha(const Gachas& gachas, int gachaId) {
    const Gacha* found = gachas.Find(std::to_string(gachaId));
    return found ? *found : nullptr;
}

Group GetGachaGroup(const R::LotTop& top, int gachaId, int preferredId, int tabType) {
    const RefList<R::LotGroup> groups =
        GroupsFor(top, tabType).Where([=](const Group& group) { return group->lotIds.contains(gachaId); });
    const Group preferred = groups.Find([=](const Group& group) { return group->id == preferredId; });
    // When no group holds the gacha, this returns the absent `preferred` and so keeps front() off
    // an empty list.
    return preferred || groups.empty() ? preferred : groups.front();
}

Ref<R::LotTab> TabOfGroup(const R::LotTop& top, int groupId, int preferredType) {
    const auto holds = [=](const auto& tab) { return tab->lotGroupId.contains(groupId); };
    const auto preferred = FindTab(top, preferredType);
    return preferred && holds(preferred) ? preferred : top.lotTab.Find(holds);
}

RefList<R::LotGroup> GroupsFor(const R::LotTop& top, int tabType) {
    // Works on a copy, so the reply keeps its order. The partition is stable: groups 1, 2, 3, 4
    // with a tab that has 4 and 2 become 2, 4, 1, 3.
    auto groups = top.lotGroup.Copy();
    if (const auto tab = FindTab(top, tabType))
        std::ranges::stable_partition(groups, [&](const Group& group) { return tab->lotGroupId.contains(group->id); });
    return groups;
}

int Recommend(const R::LotTop& top, int tabType) {
    const auto tab = FindTab(top, tabType);
    if (!tab || tab->recommendLotIds.empty()) return 0;
    return tab->recommendLotIds[engine::Random::Range(0, tab->recommendLotIds.size())];
}

void FilteringValidGacha(R::LotTop& top) {
    for (const auto& group : top.lotGroup) {
        // Runs backwards, so that a removal does not shift the entries still to be visited. An id
        // without a record is left in place.
        for (int i = group->lotIds.size() - 1; i >= 0; --i)
            if (const Gacha gacha = FindGacha(top.lotParamDictionary, group->lotIds[i]); gacha && !CanDraw(*gacha))
                GachaUtil::RemoveAt(*group, i);
        if (!group->lotIds.empty()) continue;
        for (const auto& tab : top.lotTab) tab->lotGroupId.RemoveIf([&](int id) { return id == group->id; });
    }
    // Done after the loop, since removing groups while iterating over them would upset the
    // iteration.
    top.lotGroup.RemoveIf([](const Group& group) { return group->lotIds.empty(); });
}

void EndTimeLimitIfDrawn(const R::LotTop& top) {
    const auto& login = GameData::loginData;
    // Its type is also that of its gacha.
    if (!login || std::ranges::any_of(top.lotParamDictionary, [&](const auto& entry) {
            return entry.second->type == login->gachaTimeLimitType && CanDraw(*entry.second);
        }))
        return;
    login->gachaTimeLimitType = 0;
    login->gachaTimeLimit = 0;
}

bool IsUsedUp(const R::LotCondition& option) { return option.maxCount >= 1 && option.count >= option.maxCount; }

// Options without a limit do not count, so a gacha that has nothing else gives false.
bool HasLimitedDraws(const R::LotParamDictionaryValue& gacha) {
    return std::ranges::any_of(OptionsOf(gacha),
                               [](const auto& option) { return option->maxCount >= 1 && !IsUsedUp(*option); });
}

int BestBadgeIndex(const R::LotGroup& group, const Gachas& gachas) {
    int best = GachaUtil::kNoBadge;
    for (const int gachaId : group.lotIds)
        if (const Gacha gacha = FindGacha(gachas, gachaId))
            for (const auto& option : OptionsOf(*gacha)) best = std::max(best, GachaUtil::GetBonusBadgeIndex(option));
    return best;
}

}  // namespace GachaCatalog
