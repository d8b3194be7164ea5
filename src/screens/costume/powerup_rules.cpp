/*
 * Works out what costumes or items would bring a target costume, what they cost and which are
 * worth using. Both forms of CalcAddExoAndUseGold feed their materials into Sums, whose On turns
 * the totals into a Preview. MaxUsefulCount and GetRecommendCostumes call them again and again to
 * measure a choice against the target. Item counts are looked up among the player's items at the
 * time of the call, so the same counts can give another result once those items change.
 */
#include "screens/costume/powerup_rules.h"

#include "data/game_data.h"
#include "data/item_util.h"
#include "screens/costume/costume_selection.h"

namespace Powerup {
namespace {

using Const::ItemType;
constexpr int kLimit = Const::MaxSelectableCostumeCount;

bool Is(const OrsolResponse::UserItem& item, ItemType type) { return item.type == static_cast<int>(type); }

// Drops the fraction and holds the result between 0 and INT32_MAX. The clamp works in double
// because a float cannot hold INT32_MAX exactly: it would round up to 2147483648, which no longer
// fits an int.
int Whole(float sum) { return static_cast<int>(std::clamp<double>(sum, 0, INT32_MAX)); }

/// Kept in single precision, as the server keeps them.
struct Sums {
    float exp = 0, cost = 0;
    int count = 0, awakenings = 0;

    void Add(int unitExp, int unitCost, int units, bool hasBonus, bool awakens) {
        // The unit value becomes a float before it is multiplied, so a big stack cannot overflow
        // an int.
        exp += static_cast<float>(unitExp) * units * (hasBonus ? Const::CostumePowerupElementBonusRate : 1);
        cost += static_cast<float>(unitCost) * units;
        count += units;
        // A stack counts once per unit: three awakening items add 3.
        if (awakens) awakenings += units;
    }

    // Fractions are dropped here, once for the whole choice and not per material. Two materials of
    // cost 15 give 30 * 0.1 = 3 gold, where rounding each would give 1 + 1 = 2. Extend count and
    // level stop at the target's maximum, so 3 extends plus 4 awakenings with a maximum of 5 show
    // 5, while addExp and the gold still cover all the materials.
    Preview On(const Costume& target) const {
        constexpr float kGoldPerCost = 0.1f;
        const int reached = CostumeUtil::ReachedLevel(target->levelGroupId, target->exp, Whole(exp));
        return {.addExp = Whole(exp),
                .useGold = Whole(cost * kGoldPerCost),
                .selectMaterialCount = count,
                .afterExtendCount = std::min(target->extendCount + awakenings, target->maxExtendCount),
                .afterLevel = std::min(reached, target->maxLevel)};
    }
};

}  // namespace

Preview CalcAddExoAndUseGold(const Costume& target, const Costumes& materials) {
    Sums sums;
    // Each costume is one unit. One of the target's element earns the bonus, and another copy of
    // the same costume raises the extend count.
    for (const auto& material : materials)
        sums.Add(material->powerupMaterialExp, material->cost, 1, material->elementId == target->elementId,
                 material->costumeId == target->costumeId);
    return sums.On(target);
}

Preview CalcAddExoAndUseGold(const Costume& target, const ItemCounts& materials) {
    Sums sums;
    // An item that is not found is left out of the material count as well. The count itself is
    // taken as given and not compared with the number held. Element 0 earns the bonus for any
    // target.
    for (const auto& [id, count] : materials)
        if (const auto item = ItemUtil::GetUserItem(id))
            sums.Add(item->exp, item->cost, count, item->element == 0 || item->element == target->elementId,
                     Is(*item, ItemType::SkillPowerUp) && item->rarity == target->rarity);
    return sums.On(target);
}

bool CanGrow(const Costume& target) {
    return target->level < target->maxLevel || target->extendCount < target->maxExtendCount;
}

// Experience counts while the earlier choice leaves the target below its highest level, even if
// the new material overshoots it. With a maximum of 50, going on from 49 is a gain and going on
// from 50 is not, unless the extend count rises.
bool IsGain(const Costume& target, const Preview& before, const Preview& after) {
    return after.afterExtendCount > before.afterExtendCount ||
           (before.afterLevel < target->maxLevel && after.addExp > before.addExp);
}

Items ListMaterialItems(const Costume& target) {
    const auto held = [](ItemType type, auto wanted) {
        return GameData::userItemList.Where(
            [&](const auto& item) { return item->count > 0 && Is(*item, type) && wanted(*item); });
    };
    const auto byId = [](auto items) {
        std::ranges::sort(items, {}, [](const auto& item) { return item->itemId; });
        return items;
    };
    const auto ownElement = [&](const auto& item) { return item.element == target->elementId; };
    const auto ownRarity = [&](const auto& item) { return item.rarity == target->rarity; };

    Items items = byId(held(ItemType::Comp, ownElement));
    // Takes one awakening item of the target's rarity, the first found, and puts it between the
    // experience items of the target's element and the rest.
    if (const auto awakening = held(ItemType::SkillPowerUp, ownRarity); !awakening.empty())
        items.push_back(awakening.front());
    items.Append(byId(held(ItemType::Comp, std::not_fn(ownElement))));
    items.Append(byId(held(ItemType::SkillPowerUp, std::not_fn(ownRarity))));
    return items;
}

// Finds how many units would still do something, then cuts that to the room left in the choice and
// the number held. The map comes by value, so the caller's counts stay as they are.
int MaxUsefulCount(const Costume& target, ItemCounts chosen, const OrsolResponse::UserItem& item) {
    // The item's own count is about to be replaced, so it must not use up room or experience here.
    chosen[item.itemId] = 0;
    std::int64_t useful = target->maxExtendCount - target->extendCount;
    if (Is(item, ItemType::Comp)) {
        // Computed in 64 bits. It turns negative when the other items already overshoot the
        // highest level; the clamp at the end makes that 0.
        const std::int64_t missing = std::int64_t{CostumeUtil::GetRequireExp(target->levelGroupId, target->maxLevel)} -
                                     target->exp - CalcAddExoAndUseGold(target, chosen).addExp;
        const int perUnit = CalcAddExoAndUseGold(target, ItemCounts{{item.itemId, 1}}).addExp;
        // Rounds up, so that the last unit reaches the level: 250 missing at 100 per unit gives
        // 349 / 100 = 3. An item without experience would otherwise divide by zero.
        useful = perUnit > 0 ? (missing + perUnit - 1) / perUnit : 0;
    }
    // Kept at 0 or more because std::clamp needs an upper bound no lower than its lower one, and
    // the other items may already fill the limit.
    const int possible = std::max(std::min(kLimit - TotalCount(chosen), item.count), 0);
    return static_cast<int>(std::clamp<std::int64_t>(useful, 0, possible));
}

int TotalCount(const ItemCounts& counts) {
    int total = 0;
    for (const auto& [id, count] : counts) total += count;
    return total;
}

ItemCounts UsedItems(const ItemCounts& counts) {
    ItemCounts used;
    for (const auto& [id, count] : counts)
        if (count > 0) used[id] = count;
    return used;
}

Costumes GetRecommendCostumes(const Costume& target, const Costumes& candidates) {
    const auto& wanted = GameData::costumePowerupRecommendMaterialArgs;
    auto fitting = candidates.Where([&](const Costume& costume) {
        return (wanted.ElementFlag != Const::ElementConditionFlags::OnlySame ||
                costume->elementId == target->elementId) &&
               CostumeUtil::MeetsSellConditions(*costume, {wanted.RarityFlag, wanted.LevelFlag}) &&
               CostumeUtil::IsExpendable(costume);
    });
    // The possession id settles ties, so the same candidates come out in the same order each time.
    std::ranges::sort(fitting, {}, [](const Costume& c) { return std::tuple(c->rarity, c->level, c->possessionId); });

    Costumes chosen = kEmptyList;
    Preview reached = CalcAddExoAndUseGold(target, chosen);
    // A costume that brings nothing is taken back, but the search goes on: at the highest level
    // plain experience is useless, yet a later copy of the target can still raise the extend
    // count.
    for (const Costume& costume : fitting) {
        if (chosen.size() == kLimit) break;
        chosen.push_back(costume);
        const Preview next = CalcAddExoAndUseGold(target, chosen);
        if (IsGain(target, reached, next))
            reached = next;
        else
            chosen.Edit().pop_back();
    }
    return chosen;
}

}  // namespace Powerup
