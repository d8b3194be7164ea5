#pragma once

#include "data/const.h"
#include "sandbox/server/rewards.h"

namespace sandbox {

// clang-format off

/// One enemy of a wave: a monster, or a member who spars.
struct EnemyRow {
    RECORD_FIELDS(
        (int, monster, "monster")  // an id in monsters.json
        (int, costume, "costume")  // instead of a monster: what the member wears
        (int, level, "level", 1)
        (int, texture, "texture", 1)
        (bool, boss, "boss")
    )

    /// The picture of it as a boss, on the lists of raids and trials.
    int BossIcon() const { return monster * 10 + texture; }
};

/// So many of an item turn into a costume by themselves.
struct PartsRow {
    RECORD_FIELDS(
        (int, item, "item")
        (int, count, "count")
        (int, costume, "costume")
    )
};

struct StageRow {
    RECORD_FIELDS(
        (int, id, "id")  // counts from 1 within its quest
        (int, questId, "quest_id")  // filled in on reading
        (Const::StageType, type, "type", Const::StageType::Battle)
        (std::string, name, "name")
        (int, element, "element")
        (int, icon, "icon")  // the element's when 0
        (int, ap, "ap")  // to begin it
        (int, bp, "bp")  // to join another player's raid
        (int, cp, "cp")  // arena tries
        (int, difficulty, "difficulty")  // of a raid: an `Orsol::DifficultyType`
        (int, background, "background", 1)
        (int, bgm, "bgm", 9)
        (int, bossBgm, "boss_bgm", 10)  // for a wave with a boss
        (List<RefList<EnemyRow>>, waves, "waves")
        (std::string, script, "script")  // of a story stage
        (int, rankExp, "rank_exp")
        (int, gold, "gold")
        (RefList<RewardRow>, drops, "drops")
        (Ref<RewardRow>, firstClear, "first_clear")
        (Ref<PartsRow>, parts, "parts")  // exchanged after a victory
        (int, eventPoints, "event_points")
        (int, clearPoint, "clear_point")  // extreme points for every clear
        (int, firstClearPoint, "first_clear_point")
        (int, enemyHpPoint, "enemy_hp_point")  // for taking all of the enemies' HP
        (int, memberHpPoint, "member_hp_point")  // for keeping all of the members' HP
        (std::string, hint, "hint")
        (int, after, "after")  // the stage of its quest to clear first; by default as the quest says
        (int, requireRank, "require_rank")
        (int, playsPerDay, "plays_per_day")  // 0 for no limit
        (int, keyItem, "key_item")  // spent on each play
        (int, keyCount, "key_count")
        (int, continues, "continues", -1)  // -1 for no limit
        (bool, noSupporter, "no_supporter")
    )
};

struct QuestRow {
    RECORD_FIELDS(
        (int, id, "id")
        (Const::QuestType, type, "type")
        (int, eventType, "event_type")  // a `Const::EventQuestType`, or 0
        (std::string, name, "name")
        (std::string, chapter, "chapter")
        (std::string, comment, "comment")
        (int, icon, "icon")
        (int, banner, "banner")
        (int, charaId, "chara_id")  // of a member quest
        (int, charaLevel, "chara_level")  // the affection that she must have
        (int, after, "after")  // the quest to clear first
        (int, reach, "reach")  // a main quest's chapter: the player's `maxQuestId` once it is cleared
        (bool, openStages, "open_stages")  // otherwise each clear unlocks the next
        (Ref<RewardRow>, firstClear, "first_clear")
        (RefList<StageRow>, stages, "stages")
    )
};

struct PointRewardRow {
    RECORD_FIELDS(
        (int, points, "points")
        (RewardRow, reward, "reward")
    )
};

/// What a main costume in the party multiplies in the event's stages. The best rate of each kind counts.
struct BonusRow {
    RECORD_FIELDS(
        (int, costume, "costume")
        (float, itemRate, "item_rate")
        (float, pointRate, "point_rate")
    )
};

struct EventRow {
    RECORD_FIELDS(
        (int, questId, "quest_id")
        (int, banner, "banner")
        (int, exchange, "exchange")  // the schedule of its exchange shop
        (int, challenges, "challenges")  // the schedule of its challenges
        (int, lot, "lot")
        (List<int>, items, "items")
        (List<std::string>, pages, "pages")  // of its description
        (List<int>, featured, "featured")  // costumes
        (RefList<BonusRow>, bonuses, "bonuses")
        (RefList<PointRewardRow>, pointRewards, "point_rewards")  // in rising order
    )
};

struct StageRecord {
    RECORD_FIELDS(
        (int, clears, "clears")
        (int, bestPoints, "best_points")
        (std::int64_t, playDay, "play_day")
        (int, plays, "plays")  // on that day
    )
};

struct QuestProgress {
    static constexpr const char* kTopic = "quests";
    RECORD_FIELDS(
        (TextMap<StageRecord>, stages, "stages")
        (int, eventPoints, "event_points")
        (std::int64_t, extremeWeek, "extreme_week")  // of the records of the extreme stages; 0 for the present one
    )
};

/// What the extreme ranking gives for the places from one to the other. The last row is for all behind them.
struct RankingRewardRow {
    RECORD_FIELDS(
        (int, beginRank, "begin_rank")
        (int, endRank, "end_rank")
        (RefList<RewardRow>, rewards, "rewards")
    )
};

// clang-format on

const RefList<QuestRow>& Quests();
/// Both refuse an id that names none.
const QuestRow& FindQuest(int questId);
const StageRow& FindStage(int questId, int stageId);
/// Absent when there is none, as for a battle whose stage has been taken out of the game.
Ref<StageRow> StageIfAny(int questId, int stageId);
/// The corridor that the first clear of that quest announces: the first of those that it unlocks, if any.
Ref<QuestRow> CorridorAfter(int questId);
/// Whether there is a wave, and somebody in each.
bool HasEnemies(const List<RefList<EnemyRow>>& waves);
/// The boss of the last wave, or else its first monster.
const EnemyRow& Leader(const StageRow& stage);

bool IsCleared(Player& player, const QuestRow& quest);
bool IsCleared(Player& player, const StageRow& stage);
bool IsUnlocked(Player& player, const QuestRow& quest);
bool IsUnlocked(Player& player, const StageRow& stage);
int PlaysToday(Player& player, const StageRow& stage);
/// Of the daily tries that all arena stages share.
int ArenaTriesLeft(Player& player);

/// Joining another player's raid costs BP and needs no unlock. A trial costs nothing and is not to be recorded.
enum class Entry { Begin, Join, Trial };

/// Refuses, saying why, a stage that is locked, above the player's rank or played out for today.
void CheckEntry(Player& player, const StageRow& stage, Entry entry = Entry::Begin);
/// `CheckEntry`, then takes the stamina and the key items and counts the play.
void PayForEntry(Player& player, const StageRow& stage, Entry entry = Entry::Begin);

/// What a clear has changed. The caller hands out the rewards.
struct Clear {
    /// Whether this was the first clear of the stage, and whether it completed the quest.
    bool firstOfStage = false, firstOfQuest = false;
    /// The extreme points of this fight, by source.
    int clearPoint = 0, firstPoint = 0, enemyPoint = 0, memberPoint = 0;
    int eventPoints = 0;
};
/// Unlocks what follows, adds the stage's event and extreme points, and gives the point rewards that they reach.
/// `hpLeft` is the share of the members' HP that remains, from 0 to 1.
Clear RecordClear(Player& player, const StageRow& stage, float hpLeft = 1, float pointRate = 1);

/// Events, doors and the extreme quest are renewed each week, so they are always open. This is their last second.
std::int64_t RenewalEnd(const Player& player);

const EventRow& TheEvent();
/// The event points at which the next reward is given; 0 after the last.
int NextEventReward(Player& player);

const QuestRow& ExtremeQuest();
const RefList<RankingRewardRow>& RankingRewards();
/// If the week of the player's extreme points is over, sends the reward for their place to the gift box and lets the
/// extreme stages begin anew. Logins do this, and so does every look at a stage's progress.
void RenewExtremeQuest(Player& player);
/// The sum of the player's best fight on each extreme stage.
int ExtremePoints(Player& player);
/// The extreme ranking holds this many rivals; `Rival(index)` has `RivalExtremePoints(index)`, which falls with the
/// index.
inline constexpr int kExtremeRivals = 46;
int RivalExtremePoints(int index);
/// The place that those points take among the rivals, from 1; 0 for no points.
int ExtremeRank(int points);

}  // namespace sandbox
