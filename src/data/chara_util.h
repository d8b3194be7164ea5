#pragma once

#include "data/records/player.h"

namespace CharaUtil {

/// Absent when the player does not own that character.
Ref<OrsolResponse::UserChara> GetUserChara(int charaId);
/// Not limited by the character's highest level.
int ReachedLevel(int currentExp, int addExp);

int GetRandomTipsCharaID();
int GetRandomTitleVoiceCharaID();

}  // namespace CharaUtil

/// The level that a total of experience reaches in one of `GameData`'s level tables; at least 1.
int LevelInTable(const std::vector<int>& table, std::int64_t totalExp);
/// How far `exp` lies from `start` to `next`, the totals at which a level and the one after it begin; from 0 to 1.
float LevelProgress(std::int64_t exp, int start, int next);
