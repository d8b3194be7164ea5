#pragma once

#include "data/const.h"
#include "data/records/quest.h"

/// The quest screens' rules and texts that need no scene.
namespace QuestRules {

using R = OrsolResponse;

/// What keeps a category of the quest top shut.
struct CategoryLock {
    /// For the plate's cover, and for the message box.
    std::string brief, condition;
};
/// Nothing when the category is open to that player.
std::optional<CategoryLock> LockOf(Const::QuestType category, int userRank, int maxQuestId);

/// How a quest's end shows on its plate now.
struct Period {
    bool ended = false;
    /// After the end: its exchange or its lottery still runs.
    bool exchangeOpen = false, gachaOpen = false;
    /// Empty for no countdown.
    std::string text;
};
Period PeriodOf(const R::Quest& quest);

/// The text on the cover of a quest's plate; nothing for no cover.
std::optional<std::string> LockText(const R::Quest& quest, int userRank);
/// The text on the cover of a stage's plate; empty for no cover.
std::string LockText(const R::QuestStage& stage, int userRank);
/// Whether the quest has a front page before its stages.
bool HasEventTop(const R::Quest& quest);

bool IsPlayedOut(const R::PlayConditions& conditions);
/// Whether the player must be told of the stage's rules before a sortie, its play limit aside.
bool HasRules(const R::PlayConditions& conditions);

/// The player as their own supporter: the supporter group of a team under its options. Without a main there, or without
/// such a team, the costume part is empty.
Ref<R::Supporter> OwnSupporter(int deckId);

/// The possession ids of one group of a team, its main first; 0 for a slot that is empty or missing.
std::vector<int> GroupOf(int deckId, int group);

/// `outrange` is the last place that is ranked.
std::string ExtremeRankText(int point, int rank, int outrange);

}  // namespace QuestRules
