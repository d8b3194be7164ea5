/*
 * Reads the quests, the event and the ranking rewards, and keeps each player's progress through
 * them. A fight is entered through `PayForEntry`, which checks the unlocks and limits before it
 * charges, and a victory goes to `RecordClear`, which updates the points and unlocks what follows.
 * Progress is reached through `RecordOf`, which first closes an extreme week that has ended, so no
 * caller sees last week's records. Unlocks are not stored: they are worked out from the clears
 * each time.
 */
#include "sandbox/server/stages.h"

#include "sandbox/server/deeds.h"
#include "sandbox/server/endpoint.h"

namespace sandbox {
namespace {

constexpr int kArenaTriesPerDay = 3;

// Declared ahead because `questFile` takes it, while its body reads `questFile` through `Quests`.
void CheckQuests();
const DataFile<RefList<QuestRow>> questFile{"quests", CheckQuests};
const DataFile<EventRow> eventFile{"event"};
const DataFile<RefList<RankingRewardRow>> rankingRewardFile{"extreme_rewards"};

// The key joins both ids, as in "12-3", because stage ids repeat between quests.
// `RenewExtremeQuest` calls back into this function; that ends because it stores the new week
// before it looks at any record.
StageRecord& RecordOf(Player& player, const StageRow& stage) {
    RenewExtremeQuest(player);
    return player.State<QuestProgress>().stages[Format("{0}-{1}", stage.questId, stage.id)];
}

void GainEventPoints(Player& player, int gained) {
    int& points = player.State<QuestProgress>().eventPoints;
    // Compares with the old total, so the points are added only after the loop. Going from 90 to
    // 120 gives the rewards at 100 and at 120, but not one at 90, which was given on reaching it.
    for (const auto& row : TheEvent().pointRewards)
        if (points < row->points && row->points <= points + gained) Give(player, row->reward);
    points += gained;
}

/// The stage of the same quest whose clear unlocks that one; 0 for none.
int StageBefore(const QuestRow& quest, const StageRow& stage) {
    // An explicit `after` wins even in an open quest. Otherwise stage 4 waits for stage 3, and
    // stage 1 comes out as 0, for none.
    return stage.after != 0 ? stage.after : quest.openStages ? 0 : stage.id - 1;
}

void CheckQuests() {
    // Called only for the error it throws when there is no extreme quest.
    ExtremeQuest();
    for (const auto& quest : Quests()) {
        const bool isAnnounced = quest->after != 0 && CorridorAfter(quest->after) == quest;
        const auto prize = quest->stages.empty() ? nullptr : quest->stages.front()->firstClear;
        if (isAnnounced && !(prize && prize->type == Const::RewardType::Costume))
            throw engine::LoadError(
                Format("quest {0} is announced by its first stage's first_clear, which must be a costume", quest->id));
        for (const auto& stage : quest->stages) {
            if (const int before = StageBefore(*quest, *stage); before != 0 && !ById(quest->stages, before))
                throw engine::LoadError(Format("stage {0}-{1} is unlocked by stage {2} of its quest, which is missing",
                                               quest->id, stage->id, before));
            // `Leader` takes the last wave and its first enemy without checking that they exist,
            // so stages that are fought must have them.
            const bool isFought = stage->type == Const::StageType::Battle || stage->type == Const::StageType::Raid;
            if (isFought && !HasEnemies(stage->waves))
                throw engine::LoadError(
                    Format("stage {0}-{1} has no enemies, or none in one wave", quest->id, stage->id));
        }
    }
}

/// Every chapter, and half of the battles of every other quest.
void AdvanceVeteran(Player& player) {
    for (const auto& quest : Quests()) {
        const bool isMain = quest->type == Const::QuestType::Main;
        const auto battles =
            quest->stages.Where([](const auto& stage) { return stage->type != Const::StageType::Story; });
        // Stage ids count from 1, so this is also the last id to clear. With 7 stages that are not
        // stories, a side quest is cleared up to id 3.
        const int cleared = isMain ? quest->stages.size() : battles.size() / 2;
        for (const auto& stage : quest->stages)
            if (stage->id <= cleared && stage->type != Const::StageType::Map) RecordClear(player, *stage, 0.6f);
    }
}
const OnVeteran hasClearedStages{AdvanceVeteran};

}  // namespace

const RefList<QuestRow>& Quests() {
    // Runs once. `RecordOf` and `IsUnlocked` depend on the `questId` filled in here, so stages
    // must be taken from this list and not from `questFile`.
    static const auto quests = [] {
        const auto rows = questFile();
        for (const auto& quest : rows)
            for (const auto& stage : quest->stages) {
                stage->questId = quest->id;
                if (stage->icon == 0) stage->icon = stage->element;
            }
        return rows;
    }();
    return quests;
}

const QuestRow& FindQuest(int questId) {
    const auto quest = ById(Quests(), questId);
    if (!quest) throw Refusal(kRefused, "そのミッションはありません。");
    return *quest;
}

const StageRow& FindStage(int questId, int stageId) {
    const auto stage = ById(FindQuest(questId).stages, stageId);
    if (!stage) throw Refusal(kRefused, "そのステージはありません。");
    return *stage;
}

Ref<StageRow> StageIfAny(int questId, int stageId) {
    const auto quest = ById(Quests(), questId);
    return quest ? ById(quest->stages, stageId) : nullptr;
}

Ref<QuestRow> CorridorAfter(int questId) {
    return Quests().Find(
        [=](const auto& quest) { return quest->type == Const::QuestType::Corridor && quest->after == questId; });
}

bool HasEnemies(const List<RefList<EnemyRow>>& waves) {
    // The test for no waves is needed because `none_of` is true of an empty list.
    return !waves.empty() && std::ranges::none_of(waves, [](const auto& wave) { return wave.empty(); });
}

const EnemyRow& Leader(const StageRow& stage) {
    const auto& wave = stage.waves.back();
    const auto boss = wave.Find([](const auto& enemy) { return enemy->boss; });
    return boss ? *boss : *wave.front();
}

bool IsCleared(Player& player, const QuestRow& quest) {
    return std::ranges::all_of(quest.stages, [&](const auto& stage) { return IsCleared(player, *stage); });
}

bool IsCleared(Player& player, const StageRow& stage) { return RecordOf(player, stage).clears > 0; }

bool IsUnlocked(Player& player, const QuestRow& quest) {
    if (quest.charaLevel > 0 && player.Member(quest.charaId)->level < quest.charaLevel) return false;
    return quest.after == 0 || IsCleared(player, FindQuest(quest.after));
}

bool IsUnlocked(Player& player, const StageRow& stage) {
    const QuestRow& quest = FindQuest(stage.questId);
    if (!IsUnlocked(player, quest)) return false;
    const int before = StageBefore(quest, stage);
    return before == 0 || IsCleared(player, FindStage(quest.id, before));
}

int PlaysToday(Player& player, const StageRow& stage) {
    const StageRecord& record = RecordOf(player, stage);
    // A count from an earlier day reads as 0, so nothing has to reset it at midnight.
    return record.playDay == player.Day() ? record.plays : 0;
}

int ArenaTriesLeft(Player& player) {
    int tries = kArenaTriesPerDay;
    for (const auto& quest : Quests())
        for (const auto& stage : quest->stages)
            if (stage->cp > 0) tries -= stage->cp * PlaysToday(player, *stage);
    return tries;
}

void CheckEntry(Player& player, const StageRow& stage, Entry entry) {
    if (entry == Entry::Join) return;
    if (!IsUnlocked(player, stage)) throw Refusal(kRefused, "このステージはまだ解放されていません。");
    if (player.Rank() < stage.requireRank) throw Refusal(kRefused, "ランクが足りません。");
    // Daily limits stop only `Begin`. A trial still needs the unlock and the rank, but may be
    // fought when the day's plays are used up.
    const bool playedOut = stage.playsPerDay > 0 && PlaysToday(player, stage) >= stage.playsPerDay;
    if (entry == Entry::Begin && (playedOut || ArenaTriesLeft(player) < stage.cp))
        throw Refusal(kRefused, "本日の挑戦回数の上限に達しています。");
}

void PayForEntry(Player& player, const StageRow& stage, Entry entry) {
    CheckEntry(player, stage, entry);
    if (entry == Entry::Join) player.Change(Player::Pool::Bp, -stage.bp);
    if (entry != Entry::Begin) return;
    player.Change(Player::Pool::Ap, -stage.ap);
    CountDeed(player, Deed::SpendAp, stage.ap);
    if (stage.keyCount > 0) player.AddItem(stage.keyItem, -stage.keyCount);
    // Read before `playDay` changes: on a new day this gives 0 and the count restarts at 1, where
    // the old `plays` would have carried over.
    const int plays = PlaysToday(player, stage);
    StageRecord& record = RecordOf(player, stage);
    record.plays = plays + 1;
    record.playDay = player.Day();
}

Clear RecordClear(Player& player, const StageRow& stage, float hpLeft, float pointRate) {
    const QuestRow& quest = FindQuest(stage.questId);
    StageRecord& record = RecordOf(player, stage);
    Clear clear;
    // Counts the clear at once, because `IsCleared` below must already see it to tell whether the
    // quest is now complete.
    clear.firstOfStage = record.clears++ == 0;
    clear.clearPoint = stage.clearPoint;
    clear.firstPoint = clear.firstOfStage ? stage.firstClearPoint : 0;
    clear.enemyPoint = stage.enemyHpPoint;
    clear.memberPoint = static_cast<int>(static_cast<float>(stage.memberHpPoint) * std::clamp(hpLeft, 0.0f, 1.0f));
    // Only the best single fight is kept. Points of 100, 50 for the first clear, 200 for the
    // enemies and half of 1000 for the members make 850, which a later fight must beat without the
    // 50.
    record.bestPoints =
        std::max(record.bestPoints, clear.clearPoint + clear.firstPoint + clear.enemyPoint + clear.memberPoint);

    clear.firstOfQuest = clear.firstOfStage && IsCleared(player, quest);
    if (clear.firstOfQuest) player.maxQuestId = std::max(player.maxQuestId, quest.reach);
    clear.eventPoints = static_cast<int>(static_cast<float>(stage.eventPoints) * pointRate);
    GainEventPoints(player, clear.eventPoints);
    return clear;
}

// Weeks turn where `Day` is a multiple of 7, as in `RenewExtremeQuest`. On day 20 one day is left,
// on day 21 seven.
std::int64_t RenewalEnd(const Player& player) { return player.Midnight(7 - static_cast<int>(player.Day() % 7)) - 1; }

const EventRow& TheEvent() { return eventFile(); }

int NextEventReward(Player& player) {
    const int points = player.State<QuestProgress>().eventPoints;
    // A reward at exactly the present points has been given already, hence the strict comparison.
    // The first match is the nearest only because the rows rise.
    const auto next = TheEvent().pointRewards.Find([=](const auto& row) { return row->points > points; });
    return next ? next->points : 0;
}

const QuestRow& ExtremeQuest() {
    const auto quest = Quests().Find([](const auto& row) { return row->type == Const::QuestType::Extream; });
    if (!quest) throw engine::LoadError("quests.json has no extreme quest");
    return *quest;
}

const RefList<RankingRewardRow>& RankingRewards() { return rankingRewardFile(); }

void RenewExtremeQuest(Player& player) {
    const std::int64_t week = player.Day() / 7;
    // Stored before `ExtremePoints` runs, since that comes back here through `RecordOf` and must
    // find the week already current.
    const std::int64_t before = std::exchange(player.State<QuestProgress>().extremeWeek, week);
    // A clock that is set back ends no week.
    const int place = before != 0 && before < week ? ExtremeRank(ExtremePoints(player)) : 0;
    if (place == 0) return;
    // With rows ending at 10 and 50, place 30 takes the second, and place 60 also falls to it as
    // the last row.
    const auto reached =
        RankingRewards().Find([=](const auto& row) { return place <= row->endRank || row == RankingRewards().back(); });
    const GiftNote note{"討伐戦ランキング報酬", Format("{0}の順位に応じた報酬です。", ExtremeQuest().name)};
    if (reached)
        for (const auto& reward : reached->rewards) Give(player, *reward, note);
    // Wipes the clears as well as the points, so stages lock again and first-clear points can be
    // earned anew each week.
    for (const auto& stage : ExtremeQuest().stages) RecordOf(player, *stage) = {};
}

int ExtremePoints(Player& player) {
    int points = 0;
    for (const auto& stage : ExtremeQuest().stages) points += RecordOf(player, *stage).bestPoints;
    return points;
}

// The second term varies the gaps but stays below 400, less than the step of 900, so the points
// strictly fall: 41400, 40637, 39874, and 1065 for the last rival.
int RivalExtremePoints(int index) { return 900 * (kExtremeRivals - index) + index * 137 % 400; }

int ExtremeRank(int points) {
    if (points == 0) return 0;
    // Counts the rivals with strictly more points, so a tie goes to the player. With 40000 points
    // two are ahead, which makes place 3; below 1065 it is place 47.
    int ahead = 0;
    while (ahead < kExtremeRivals && RivalExtremePoints(ahead) > points) ++ahead;
    return ahead + 1;
}

}  // namespace sandbox
