/*
 * Answers the member screens' questions about levels, rewards, gifts and viewer entries from the
 * tables in GameData and the records passed in. It keeps no state of its own, so a call reflects
 * the data of that moment.
 */
#include "screens/member/member_rules.h"

#include "data/chara_util.h"
#include "data/game_data.h"

namespace MemberRules {

using R = OrsolResponse;

Ref<R::UserChara> ChosenMember() { return CharaUtil::GetUserChara(GameData::charaDetailsCharaId); }

int LevelStart(int level) {
    const auto& table = GameData::charaLevelTable;
    // Levels count from 1. With three entries, level 0 reads the first and level 5 the third.
    return table.empty() ? 0 : table[std::clamp(level, 1, static_cast<int>(table.size())) - 1];
}

std::vector<LevelReward> OrderLevelRewards(const R::MemberDetails& details, int level) {
    std::map<int, std::vector<std::string>> byLevel;
    // Numeric keys make the map sort 2 before 10, which text keys would not; a key that is no
    // number counts as level 0.
    for (const auto& [key, texts] : details.levelBonusList) byLevel.emplace(engine::ParseInt(key).value_or(0), texts);
    std::vector<LevelReward> rewards;
    for (const auto& [rewardLevel, texts] : byLevel) rewards.push_back({rewardLevel, texts});
    // At level 3, rewards for 2, 3, 5 and 8 come out as 5, 8, 2, 3: the present level counts as
    // reached.
    std::ranges::stable_partition(rewards, [=](const LevelReward& reward) { return reward.level > level; });
    return rewards;
}

RefList<R::UserItem> GiftItems() {
    return GameData::userItemList.Where(
        [](const auto& item) { return item->type == int(Const::ItemType::Gift) && item->count > 0; });
}

float GiftRate(int charaId, int itemId) {
    const auto liking = GameData::favorites.Find(
        [=](const auto& entry) { return entry->charaId == charaId && entry->itemId == itemId; });
    return liking ? liking->rate : 1;
}

RefList<R::Stares> GetSelectableStaresList(const R::UserChara& chara, StaresListType type) {
    constexpr int kEverywhere = 0, kViewerOnly = 2;
    RefList<R::Stares> entries = kEmptyList;
    std::set<int> listed;
    const auto offer = [&](const Ref<R::Stares>& row) {
        const bool fits = row && row->id == chara.charaId && row->type == int(type) &&
                          (row->useFlag == kEverywhere || row->useFlag == kViewerOnly);
        // Only a row that fits claims its number, and a later row with the same number is dropped.
        if (fits && listed.insert(row->no).second) entries.push_back(row);
    };
    for (const auto& row : GameData::miruModeMaster)
        if (row->level >= 1 && row->level <= chara.level) offer(row);
    // Owned entries skip the level test; a number without a row gives null, which offer turns
    // away.
    for (const int no : GameData::userDioramaStareNo)
        offer(GameData::miruModeMaster.Find([=](const auto& row) { return row->no == no; }));
    if (type == StaresListType::Bg)
        *entries.AddNew() = {.no = READ_BG_NO,
                             .id = chara.charaId,
                             .type = int(type),
                             .name = "背景取り込み",
                             .script = "Member/Details/view_bg_1000"};
    return entries;
}

}  // namespace MemberRules
