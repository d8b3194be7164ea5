/*
 * Looks up the player's characters, draws random ids for tips and title voices, and turns
 * experience into levels. ReachedLevel adds the gain to the current total and leaves the search to
 * LevelInTable, which knows nothing of characters and serves other level tables too.
 */
#include "data/chara_util.h"

#include "data/game_data.h"

namespace {

constexpr std::array kTipsCharas{1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 50, 51, 52};
constexpr std::array kTitleVoiceCharas{1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12,
                                       13, 14, 15, 16, 17, 50, 51, 52, 53, 54, 55};

int Pick(std::span<const int> ids) { return ids[engine::Random::Range(0, int(ids.size()))]; }

}  // namespace

Ref<OrsolResponse::UserChara> CharaUtil::GetUserChara(int charaId) {
    return GameData::userCharaList.Find([=](const auto& chara) { return chara->charaId == charaId; });
}

int CharaUtil::ReachedLevel(int currentExp, int addExp) {
    // Added in 64 bits, so two large int values cannot overflow before the search.
    return LevelInTable(GameData::charaLevelTable, std::int64_t{currentExp} + addExp);
}

int CharaUtil::GetRandomTipsCharaID() { return Pick(kTipsCharas); }

int CharaUtil::GetRandomTitleVoiceCharaID() { return Pick(kTitleVoiceCharas); }

int LevelInTable(const std::vector<int>& table, std::int64_t totalExp) {
    // Entry level - 1 is the total at which that level begins, so the scan runs down from the top.
    // With {0, 100, 250}, a total of 120 is below 250 but not below 100, which gives level 2. An
    // empty table gives 1.
    int level = int(table.size());
    while (level > 1 && totalExp < table[level - 1]) --level;
    return std::max(level, 1);
}

float LevelProgress(std::int64_t exp, int start, int next) {
    // Without a higher total to reach, the bar counts as full, which also avoids a division by
    // zero.
    return next > start ? engine::Clamp01(static_cast<float>(exp - start) / static_cast<float>(next - start)) : 1;
}
