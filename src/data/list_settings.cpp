/*
 * Fills, repairs and reads out the player's list settings, and names the sort priorities for
 * display. The costume settings start from `Initialize`, which their constructor runs too, so
 * `options` mirrors `GameData::optionNamesMaster` as it is at that moment; settings made before
 * the master is filled know only `kAllOptions`. Both `GetPriorityText` methods take the labels of
 * their own list first and leave the rest to `PriorityText`.
 */
#include "data/list_settings.h"

#include "data/game_data.h"
#include "data/records/item.h"

using namespace Const;

namespace {

/// The labels that the costume and the friend list share.
std::string PriorityText(PriorityFlags priority) {
    switch (priority) {
        case PriorityFlags::TotalPower:
            return "総合力";
        case PriorityFlags::Level:
            return "レベル";
        case PriorityFlags::HP:
            return "HP";
        case PriorityFlags::ATK:
            return "攻撃力";
        case PriorityFlags::Rarity:
            return "レアリティ";
        case PriorityFlags::Elements:
            return "属性";
        case PriorityFlags::Obtain:
            return "取得";
        // `Character`, `Rank` and `LastPlayTime` end here, so a caller that offers them has to
        // name them itself.
        default:
            return "";
    }
}

void RepairSet(int& set, int all) {
    if (set < 1 || set > all) set |= all;
}

}  // namespace

std::vector<ElementFlags> ElementFilter::GetElementFlagArray() {
    using enum ElementFlags;
    return {Fire, Water, Earth, Wind, Light, Darkness};
}

std::vector<ElementFlags> ElementFilter::GetEnableElementFlags() const {
    auto flags = GetElementFlagArray();
    // Erasing from the full array keeps its order: with only the bits of `Light` and `Fire` set,
    // the result is {Fire, Light}.
    std::erase_if(flags, [this](ElementFlags flag) { return !GetElementFlag(flag); });
    return flags;
}

void CostumeSortSettings::Initialize() {
    priority = PriorityFlags::Level;
    SetElementFlag(ElementFlags::All);
    SetRarityFlag(RarityFlags::All);
    limitbreak = LimitbreakFlags::All;
    powerup = PowerupFlags::All;
    battleType = int(CostumeBattleTypeFlag::All);
    // Written first, so that it leads the ordered map. The loop passes over a row of type 0, which
    // would otherwise switch it off again.
    options[kAllOptions] = true;
    for (const auto& row : GameData::optionNamesMaster)
        if (row->type != kAllOptions) options[row->type] = false;
}

void CostumeSortSettings::CheckValues() {
    RepairSet(elements, int(ElementFlags::All));
    RepairSet(rarity, int(RarityFlags::All));
    // The range test rests on the numeric order of the enumeration.
    if (priority < PriorityFlags::TotalPower || priority > PriorityFlags::Obtain) priority = PriorityFlags::TotalPower;
}

std::vector<RarityFlags> CostumeSortSettings::GetRarityFlagArray() {
    using enum RarityFlags;
    return {N, R, SR, SSR, UR};
}

std::vector<LimitbreakFlags> CostumeSortSettings::GetLimitbreakFlagArray() {
    return engine::EnumValues<LimitbreakFlags>();
}

std::vector<PriorityFlags> CostumeSortSettings::GetPriorityFlagArray() {
    using enum PriorityFlags;
    return {TotalPower, Level, HP, ATK, Rarity, Elements, Character, Obtain};
}

// Keeps the order of `options` and reports `kAllOptions` like any other key, so fresh settings
// give {0}.
std::vector<int> CostumeSortSettings::GetEnableOptionID() const {
    std::vector<int> types;
    for (const auto& [type, on] : options)
        if (on) types.push_back(type);
    return types;
}

std::string CostumeSortSettings::GetPriorityText() const {
    return priority == PriorityFlags::Character ? "キャラ" : PriorityText(priority);
}

std::vector<PriorityFlags> FriendSortArgments::GetPriorityFlagArray() {
    using enum PriorityFlags;
    return {TotalPower, Level, HP, ATK, Rarity, Elements, Rank, LastPlayTime};
}

std::string FriendSortArgments::GetPriorityText() const {
    switch (PriorityFlag) {
        case PriorityFlags::Character:
            return "メンバー";
        case PriorityFlags::Rank:
            return "ランク";
        case PriorityFlags::LastPlayTime:
            return "最終プレイ";
        default:
            return PriorityText(PriorityFlag);
    }
}
