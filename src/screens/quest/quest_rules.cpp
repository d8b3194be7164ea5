/*
 * Turns quest records and the player's progress into the answers and texts of the quest screens:
 * locks, end times, limits, ranking places and the player as their own supporter. Callers pass in
 * rank and progress for the lock tests, while the period comes from the clock and the supporter
 * from the player's game data. Where a cover is concerned, a missing optional or an empty string
 * means none, depending on the function, so callers must test for the right one.
 */
#include "screens/quest/quest_rules.h"

#include "data/chara_util.h"
#include "data/costume_util.h"
#include "data/deck_util.h"
#include "data/game_data.h"
#include "data/local_date_time.h"

namespace QuestRules {
namespace {

using Const::EventQuestType;

// `maxQuestId` is compared directly with the chapter number, and reaching it is enough. For
// chapter 3, a value of 2 gives the brief "3章" and a value of 3 gives no lock.
std::optional<CategoryLock> NeedsChapter(int chapter, int maxQuestId) {
    if (maxQuestId >= chapter) return std::nullopt;
    return CategoryLock{Format("{0}章", chapter), Format("・メインミッション{0}章クリア", chapter)};
}

std::optional<CategoryLock> NeedsRank(int rank, int userRank) {
    if (userRank >= rank) return std::nullopt;
    return CategoryLock{Format("RANK{0}", rank), Format("・RANK{0}到達", rank)};
}

// Gives no text with less than a second to go, so a passed end never shows as a countdown. The
// label goes in front: "交換" yields "交換終了まで" and the remaining time.
std::string Countdown(std::string_view label, std::int64_t end) {
    if (LocalDateTime::TimeDifference(end).TotalSeconds < 1) return "";
    return Format("{0}終了まで{1}", label, LocalDateTime::FormDateTimeFormatStr(end));
}

// Builds a new record, so the player's own costume keeps its values. HP, attack and speed are
// calculated anew with the options; the other values come from the main costume, and the options
// are listed on the result.
Ref<R::UserCostume> UnderOptions(const R::UserCostume& main, const CostumeUtil::Options& options) {
    const auto costume = MakeRef<R::UserCostume>();
    *costume = {.costumeId = main.costumeId,
                .name = main.name,
                .elementId = main.elementId,
                .rarity = main.rarity,
                .limitbreakCount = main.limitbreakCount,
                .level = main.level,
                .maxLevel = main.maxLevel,
                .hp = CostumeUtil::GetOverallHp(main.possessionId, options),
                .atk = CostumeUtil::GetOverallAtk(main.possessionId, options),
                .spd = CostumeUtil::GetOverallSpd(main.possessionId, options),
                .optionRarity = main.optionRarity,
                .skills = main.skills,
                .battleType = main.battleType};
    for (const auto& [type, value] : options) *costume->options.AddNew() = {.type = type, .value = value};
    return costume;
}

}  // namespace

// Extream and Arena open by rank, the other listed categories by main quest progress. A category
// without a case, such as Main, has no lock.
std::optional<CategoryLock> LockOf(Const::QuestType category, int userRank, int maxQuestId) {
    switch (category) {
        using enum Const::QuestType;
        case Event:
            return NeedsChapter(Const::UnlockQuestEvent, maxQuestId);
        case Chara:
            return NeedsChapter(Const::UnlockQuestChara, maxQuestId);
        case Week:
            return NeedsChapter(Const::UnlockQuestWeek, maxQuestId);
        case Corridor:
            return NeedsChapter(Const::UnlockQuestCorridor, maxQuestId);
        case Extream:
            return NeedsRank(Const::UnlockQuestExtream, userRank);
        case Arena:
            return NeedsRank(Const::UnlockQuestArena, userRank);
        default:
            return std::nullopt;
    }
}

// Tells four states apart: no end, running, ended with a follow-up still open, and wholly over.
// With the finish at 1000 and the exchange end at 1500, time 1000 still counts as running, 1200 as
// ended with a follow-up, and 1500 as ended with nothing open.
Period PeriodOf(const R::Quest& quest) {
    constexpr int kExchange = 1, kGacha = 2;
    const std::int64_t now = LocalDateTime::Unixtime();
    const std::int64_t finish = LocalDateTime::FromDateTimeFormat(quest.questFinishDate);
    if (finish <= 0) return {};
    if (finish >= now) {
        const auto kind = EventQuestType(quest.eventType);
        // A finish at or beyond `UnixtimeMaxValue` counts as endless and gets no countdown, except
        // for daily and gerilla quests, which show theirs regardless.
        const bool ends =
            finish < Const::UnixtimeMaxValue || kind == EventQuestType::Daily || kind == EventQuestType::Gerilla;
        return {.text = ends ? Countdown("", finish) : ""};
    }
    const std::int64_t exchangeEnd = LocalDateTime::FromDateTimeFormat(quest.exchangeFinishDate);
    if (now >= exchangeEnd) return {.ended = true};
    const bool exchange = quest.eventDetailType == kExchange, gacha = quest.eventDetailType == kGacha;
    // The values go in by position, so they must follow the field order of `Period`. When the
    // detail type is neither exchange nor lottery, both flags stay false and the countdown has no
    // label.
    return {true, exchange, gacha, Countdown(exchange ? "交換" : gacha ? "ガチャ" : "", exchangeEnd)};
}

// Unmet play conditions come before the rank, so a quest that lacks both shows only the
// conditions. Each condition adds a line that ends in a break. If neither applies, the result is
// an empty text, which is still not the same as no lock.
std::optional<std::string> LockText(const R::Quest& quest, int userRank) {
    if (const auto& needs = quest.playConditions; needs && quest.unlocked != 1) {
        std::string text;
        if (needs->charaLevel > 0) text += Format("・親愛度Lv.{0}以上\n", needs->charaLevel);
        if (!needs->questName.empty()) text += Format("・「{0}」をクリア\n", needs->questName);
        return text;
    }
    if (userRank < quest.requireRank) return Format("・RANK{0}以上", quest.requireRank);
    return std::nullopt;
}

std::string LockText(const R::QuestStage& stage, int userRank) {
    const auto& conditions = stage.conditions;
    if (!conditions) return "";
    // The opening date matters only while the stage is locked, and it takes precedence over the
    // rank line.
    if (stage.unlocked != 1 && !conditions->beginDate.empty()) return Format("{0}\nオープン！", conditions->beginDate);
    return userRank < conditions->requireRank ? Format("解放条件：RANK{0}", conditions->requireRank) : "";
}

// A range test on the enum's numbers: a type added between these two values would count as having
// a front page, and reordering them would change the answer.
bool HasEventTop(const R::Quest& quest) {
    return quest.eventType >= int(EventQuestType::ItemCollection) &&
           quest.eventType <= int(EventQuestType::UniqueRaidEvent);
}

// A maximum of 0 means no limit. With a maximum of 3, two plays leave the stage open and the third
// uses it up.
bool IsPlayedOut(const R::PlayConditions& conditions) {
    return conditions.maxPlayCount > 0 && conditions.userPlayCount >= conditions.maxPlayCount;
}

bool HasRules(const R::PlayConditions& conditions) {
    return conditions.disableHelper == 1 || conditions.hasContinueLimit || conditions.itemRequireCount > 0 ||
           conditions.maxContinueCount > 0;
}

Ref<R::Supporter> OwnSupporter(int deckId) {
    constexpr int kSelfMark = 4;
    const R::UserData& player = *GameData::userData;
    const auto own = MakeRef<R::Supporter>();
    own->user = MakeRef<R::SupportUser>(
        R::SupportUser{player.userId, player.invitationId, player.name, player.rank, kSelfMark, "たった今"});
    own->costume = MakeRef<R::SupportCostume>();

    // `front` needs at least one element, so the group must have a slot even when that slot holds
    // 0.
    const auto group = GroupOf(deckId, DeckUtil::kSupporterGroup);
    // The costume part exists either way and is filled only if the main's costume is found, so
    // callers can read it without a null test.
    if (const auto main = CostumeUtil::GetUserCostume(group.front()))
        *own->costume = {UnderOptions(*main, CostumeUtil::GetOptions(group)), CharaUtil::GetUserChara(main->charaId)};
    return own;
}

// A team that does not exist falls back to the default slots, so the group is cut out in the same
// way for both cases.
std::vector<int> GroupOf(int deckId, int group) {
    const auto team = DeckUtil::GetUserDeck(deckId);
    return DeckUtil::GroupSlots(team ? team->deck.Items() : DeckUtil::Slots(), group);
}

// Zero points win over any rank and read as not having taken part. With `outrange` 1000, rank 1000
// gives "1000位", while 1001 and 0 both give "圏外".
std::string ExtremeRankText(int point, int rank, int outrange) {
    if (point == 0) return "未参加";
    return rank >= 1 && rank <= outrange ? Format("{0}位", rank) : "圏外";
}

}  // namespace QuestRules
