/*
 * Answers the client's quest screens by turning the game's fixed rows and the player's progress
 * into reply records. Handlers are paired with their paths in `Endpoint` constants; each reads its
 * parameters from `call`, fills `call.reply`, and throws `Refusal` for requests it turns down. The
 * `Describe...` helpers do the translation and are shared, so a stage looks the same in a plain
 * list and in the extreme quest. The quest and stage lists run `GetQuestTop` first, so their
 * replies also carry the player's data and the top screen's flags.
 */
#include "data/deck_util.h"
#include "data/records/event.h"
#include "data/records/quest.h"
#include "data/records/story.h"
#include "sandbox/server/battle.h"
#include "sandbox/server/endpoint.h"
#include "sandbox/server/friends.h"
#include "sandbox/server/map_endpoints.h"
#include "sandbox/server/stages.h"
#include "sandbox/server/stories.h"

/// What the quest screens list: quests, stages, supporters, the event and the extreme quest.
namespace sandbox {
namespace {

using Const::QuestType;

// `kExtremeId` is sent out by `GetExtremeTop` and is the one id `GetExtremeRanking` accepts.
// `kLastRankedPlace` is both the limit told to the client and the length of the ranking list, so
// the two stay in step.
constexpr int kExtremeId = 1, kLastRankedPlace = 40;
constexpr int kExchangeEvent = 1;
// Rivals 0 to 8 are offered to everyone; `ListSupporters` uses the same number to leave them out
// of the friends it appends.
constexpr int kSupporters = 9;

// Null in gives null out, so callers can pass an optional first-clear reward straight through.
// Rarity and element are set for costumes alone; other kinds keep the record's defaults.
Ref<R::QuestRewardIcon> DescribeReward(const Ref<RewardRow>& reward) {
    if (!reward) return nullptr;
    const auto icon = MakeRef<R::QuestRewardIcon>();
    *icon = {.type = int(reward->type), .id = reward->id, .quantity = reward->count};
    if (reward->type == Const::RewardType::Costume) {
        const CostumeRow& costume = Master::Get().Costume(reward->id);
        icon->rarity = icon->optionRarity = costume.rarity;
        icon->element = costume.element;
    }
    return icon;
}

// Locked quests are described too, with `unlocked` false and the reasons in `playConditions`. A
// finish date is sent only for event quests; the rest get an empty text.
Ref<R::Quest> DescribeQuest(Player& player, const QuestRow& row) {
    const auto quest = MakeRef<R::Quest>();
    *quest = {.questId = row.id,
              .questIcon = row.icon,
              .questType = int(row.type),
              .bannerId = row.banner,
              .eventType = row.eventType,
              .questClear = IsCleared(player, row),
              .questFinishDate = row.eventType != 0 ? DateText(RenewalEnd(player)) : "",
              .questName = row.name,
              .comment = row.comment,
              .rewardIcon = DescribeReward(row.firstClear),
              .unlocked = IsUnlocked(player, row),
              .chapter = row.chapter};
    // With no earlier quest and no level to reach, `playConditions` stays null. Past this line at
    // least one of the two conditions holds, and each is filled on its own.
    if (row.after == 0 && row.charaLevel == 0) return quest;
    quest->playConditions = MakeRef<R::QuestPlayConditions>();
    quest->playConditions->charaLevel = row.charaLevel;
    // The member is looked up only when a level is demanded, so a row with `charaLevel` 0 never
    // has its `charaId` resolved here.
    if (row.charaLevel > 0) quest->playConditions->charaName = DescribeMember(row.charaId)->name;
    if (row.after != 0) {
        // A locked plate hides its quest's name, so the chapter's number goes with it.
        const QuestRow& before = FindQuest(row.after);
        quest->playConditions->questName = Format("{0} {1}", before.chapter, before.name);
    }
    return quest;
}

// Besides the row itself, the result depends on the player's clears, today's plays and owned
// items, so it has to be built anew for each request.
Ref<R::QuestStage> DescribeStage(Player& player, const StageRow& row) {
    const auto stage = MakeRef<R::QuestStage>();
    *stage = {.stageId = row.id,
              .stageIcon = row.icon,
              .stageClar = IsCleared(player, row),
              .stageType = int(row.type),
              .stageName = row.name,
              .useAp = row.ap,
              .useCp = row.cp,
              .rewardIcon = DescribeReward(row.firstClear),
              .unlocked = IsUnlocked(player, row),
              .element = row.element};
    // A stage without a key gets a blank item, which lets the fields below be filled without a
    // further test. In the conditions, a negative `continues` means no limit: -1 is sent as false
    // and 0, while 0 is sent as true and 0, a stage that allows none. `conditions` is assigned
    // through, not created, so the record must come with one.
    const auto key = row.keyCount > 0 ? *DescribeItem(row.keyItem, row.keyCount) : R::ResponseItem();
    *stage->conditions = {.maxPlayCount = row.playsPerDay,
                          .userPlayCount = PlaysToday(player, row),
                          .itemName = key.name,
                          .itemRequireCount = key.count,
                          .itemCount = player.ItemCount(key.itemId),
                          .itemIcon = key.icon,
                          .requireRank = row.requireRank,
                          .hasContinueLimit = row.continues >= 0,
                          .maxContinueCount = std::max(row.continues, 0),
                          .disableHelper = row.noSupporter};
    if (row.type == Const::StageType::Map) stage->map = DescribeMapStage(player, row);
    // The kind of quest is not on the stage row, hence the lookup by `questId`. The corridor
    // record repeats the key's data from above, and its door counts as open once the stage is
    // cleared.
    if (FindQuest(row.questId).type == QuestType::Corridor)
        *(stage->corridor = MakeRef<R::Corridor>()) = {.endDate = DateText(RenewalEnd(player)),
                                                       .door = stage->stageClar,
                                                       .itemName = key.name,
                                                       .itemId = key.itemId,
                                                       .requireItemCount = key.count};
    return stage;
}

// `cp` is not taken from `Describe`: it is set afterwards from the arena tries left, so that
// assignment must follow the call.
void GetQuestTop(Call& call) {
    (call.reply.userData = call.player.Describe())->cp = ArenaTriesLeft(call.player);
    const auto top = call.reply.questTop = MakeRef<R::QuestTop>();
    top->raidBattleFlag = !OpenRaids(call.player).empty();
    // One unseen raid result among the player's battles is enough to raise the flag; it is
    // independent of whether a raid is still open.
    top->raidBattleResultFlag =
        std::ranges::any_of(BattlesOf(call.player), [](const auto& battle) { return IsUnseenRaid(*battle); });
    top->corridorOpenFlag = call.player.maxQuestId >= Const::UnlockQuestCorridor;
    top->extremeHoldingType = R::QuestTop::HoldingType::Open;
    top->extremeDuration = DateText(RenewalEnd(call.player));
    top->bannerList = kEmptyList;
    // The test relies on the order of `EventQuestType`: kinds numbered below `ItemCollection` get
    // no banner.
    for (const auto& quest : Quests())
        if (quest->eventType >= int(Const::EventQuestType::ItemCollection))
            *top->bannerList.AddNew() = {int(quest->type), quest->eventType, quest->id,
                                         DateText(RenewalEnd(call.player)), Format("quest_{0}", quest->banner)};
}
const Endpoint getQuestTop{"/getQuestTop", GetQuestTop};

// `chara_id` matters only for quests of type `Chara`; for the others it is ignored. A type that
// matches nothing gives no quests, not a refusal.
void ListQuests(Call& call) {
    GetQuestTop(call);
    for (const auto& quest : Quests())
        if (int(quest->type) == call.Int("quest_type") &&
            (quest->type != QuestType::Chara || quest->charaId == call.Int("chara_id")))
            call.reply.questList.push_back(DescribeQuest(call.player, *quest));
}
const Endpoint getQuestList{"/getQuestList", ListQuests};

void ListStages(Call& call) {
    GetQuestTop(call);
    for (const auto& stage : FindQuest(call.Int("quest_id")).stages)
        call.reply.questStageList.push_back(DescribeStage(call.player, *stage));
    // The flag picks which kind of battle is looked for, so an ordinary battle and a raid can both
    // be reported as unfinished in one reply.
    call.reply.unfinishedBattle = Unfinished(call.player, false);
    call.reply.unfinishedRaidBattle = Unfinished(call.player, true);
}
const Endpoint getStageList{"/getStageList", ListStages};

// Makes one entry per costume drop and stage, without merging: a costume dropped by two stages is
// listed twice, each time with that stage's name.
void ListQuestCostumes(Call& call) {
    const auto info = call.reply.questInfo = MakeRef<R::QuestInfo>();
    for (const auto& stage : FindQuest(call.Int("quest_id")).stages)
        for (const auto& drop : stage->drops) {
            if (drop->type != Const::RewardType::Costume) continue;
            const auto costume = DescribeCostume(drop->id);
            const auto options = MakeRef<R::QuestCostumeOption>();
            // `main` receives the type, half the value and the full value, so an option of 10 is
            // sent as 5 and 10. `sub` receives the type alone.
            for (const auto& option : costume->options) {
                *options->main.AddNew() = {option->type, option->value / 2, option->value};
                options->sub.push_back(option->type);
            }
            *info->costumes.AddNew() = {drop->id,           costume->name,   stage->name,
                                        costume->elementId, costume->rarity, options};
        }
}
const Endpoint getQuestCostume{"/getQuestCostume", ListQuestCostumes};

void BeginScenario(Call& call) {
    const StageRow& stage = FindStage(call.Int("quest_id"), call.Int("stage_id"));
    if (stage.type != Const::StageType::Story) throw Refusal(kRefused, "そのステージはありません。");
    // Entry is checked before the bookmark is set, so a player who is refused here leaves no
    // bookmark behind.
    CheckEntry(call.player, stage);
    Bookmark(call.player, stage.script);
    (call.reply.scenarioBegin = MakeRef<R::ScenarioBegin>())->script = stage.script;
}
const Endpoint scenarioBegin{"/scenarioBegin", BeginScenario};

// `users` and the six element lists run in parallel: entry n of each belongs to the same rival.
// Whatever is added to one must be added to all, or the client would pair costumes with the wrong
// person.
void ListSupporters(Call& call) {
    const auto list = call.reply.supporterList = MakeRef<R::SupporterList>();
    const std::array elements{&list->element1, &list->element2, &list->element3,
                              &list->element4, &list->element5, &list->element6};
    // The first few rivals always offer their help; the player's other friends follow.
    List<int> offering = kEmptyList;
    for (int i = 0; i < kSupporters; ++i) offering.push_back(i);
    // Friends numbered below `kSupporters` are in the list already; without the filter they would
    // appear twice.
    offering.Append(FriendsOf(call.player).Where([](int rival) { return rival >= kSupporters; }));
    // `offset` counts within the whole offering and `length` caps the page. With friends 12 and 20
    // there are eleven entries, so offset 8 and length 2 give rivals 8 and 12. A negative offset
    // counts as 0, and one past the end gives an empty page.
    for (int n = std::max(call.Int("offset"), 0); n < offering.size() && list->users.size() < call.Int("length"); ++n) {
        const int i = offering[n];
        // Builds a whole player, so it is done only for rivals on the requested page.
        const Player rival = Rival(i);
        *list->users.AddNew() = {rival.userId, rival.invitationId,       rival.name,
                                 rival.Rank(), IsFriend(call.player, i), LastPlayOf(i)};
        // `element` advances with the list being filled, taking groups 0 to 5 of the rival's first
        // deck. A group without a fighter still adds an entry, with null for both parts, to keep
        // the lists aligned.
        for (int element = 0; const auto& lent : elements) {
            const auto costume = GroupFighter(rival, DeckUtil::GroupSlots(rival.Deck(0)->deck, element++));
            *lent->AddNew() = {costume, costume ? rival.Member(costume->charaId) : nullptr};
        }
    }
}
const Endpoint getSupporterList{"/getSupporterList", ListSupporters};

// The event

Ref<R::VozudEventPointReward> DescribePointReward(const PointRewardRow& row) {
    using enum Const::RewardType;
    const RewardRow& reward = row.reward;
    // Gives the count to the one field that matches the reward's type and 0 to the others: 500
    // gold becomes `gold` 500, `gem` 0 and `friendPoint` 0. For a costume the count is not sent.
    const auto amount = [&](Const::RewardType type) { return reward.type == type ? reward.count : 0; };
    const auto shown = MakeRef<R::VozudEventPointReward>();
    *shown = {.points = row.points,
              .friendPoint = amount(FriendPoint),
              .gem = amount(Gem),
              .gold = amount(Gold),
              .costume = reward.type == Costume ? DescribeCostume(reward.id) : nullptr,
              .item = reward.type == Item ? DescribeItem(reward.id, reward.count) : nullptr};
    return shown;
}

// There is a single event, so the quest id serves only to confirm that the client means this one.
void GetEvent(Call& call) {
    const EventRow& event = TheEvent();
    if (call.Int("quest_id") != event.questId) throw Refusal(kRefused, "そのイベントはありません。");
    const QuestRow& quest = FindQuest(event.questId);
    const auto info = call.reply.vozudEventInfo = MakeRef<R::VozudEventInfo>();
    *info = {.questId = quest.id,
             .mainEventType = kExchangeEvent,
             .mainEventId = event.exchange,
             .eventType = quest.eventType,
             .eventName = quest.name,
             .endDate = ShownDate(RenewalEnd(call.player)),
             .isOpen = 1,
             .eventBannerId = event.banner,
             .banner = MakeRef<R::EventBanner>(R::EventBanner{Format("lot_{0}", event.lot), event.lot}),
             .eventPoints = call.player.State<QuestProgress>().eventPoints,
             .nextEventPoints = NextEventReward(call.player),
             .eventDetailsImages = event.pages};
    info->challangeExists = event.challenges;
    // The count sent with each item is what the player owns, not what the event gives.
    for (const int item : event.items) info->eventItems.push_back(DescribeItem(item, call.player.ItemCount(item)));
    for (const auto& row : event.pointRewards) info->eventPointRewards.push_back(DescribePointReward(*row));
    for (const auto& bonus : event.bonuses)
        *info->eventCostumes.AddNew() = {*DescribeCostume(bonus->costume), bonus->itemRate, bonus->pointRate};
    for (const int costume : event.featured) info->displayCostumes.push_back(DescribeCostume(costume));
}
const Endpoint getEventInfo{"/getVozudEventInfo", GetEvent};

void GetCostumesAtMaximum(Call& call) {
    // The client asks for one. Thousands would hold up everybody.
    constexpr std::size_t kMostAtOnce = 20;
    const auto& ids = call.params["ids"].AsArray();
    // The size is checked before any costume is described; exactly twenty ids still pass.
    Require(ids.size() <= kMostAtOnce, "一度に確認できる戦衣の数を超えています。");
    for (const auto& id : ids) {
        // One unknown id refuses the whole request, even if those before it were found.
        const auto row = ById(Master::Get().costumes, id.AsInt());
        if (!row) throw Refusal(kRefused, "その戦衣はありません。");
        // The level cap rises with limit breaks, so it has to be asked for at the maximum number
        // of them.
        call.reply.maxParamCostumes.push_back(DescribeCostume(row->id, row->LevelCap(row->MaxLimitBreaks()),
                                                              row->MaxLimitBreaks(), row->MaxAwakenings()));
        // Added once per costume, in the same order, so two costumes of one member list her twice.
        call.reply.userCharaList.push_back(DescribeMember(row->charaId));
    }
}
const Endpoint getMaxParamCostumes{"/getMaxParamCostumes", GetCostumesAtMaximum};

// The extreme quest

/// The stages that are cleared without a gap. A battle from the week before may have won a later one too.
int ClearedCount(Player& player, const QuestRow& quest) {
    // The position of the first stage not cleared equals the number cleared before it. Cleared,
    // cleared, open, cleared gives 2; with none open, the search ends at the end and gives the
    // full count.
    const auto open = std::ranges::find_if(quest.stages, [&](auto& row) { return !IsCleared(player, *row); });
    return static_cast<int>(open - quest.stages.begin());
}

void GetExtremeTop(Call& call) {
    Player& player = call.player;
    const QuestRow& quest = ExtremeQuest();
    // `current` is the number of the first stage not yet cleared. It is compared with `row->id`
    // below, which requires the quest's stage ids to count up from 1. With two cleared it is 3, so
    // stage 2 yields progress 0, stage 3 yields 1 and stage 4 yields 2; the clamp holds earlier
    // and later stages within the enum.
    const int points = ExtremePoints(player), current = ClearedCount(player, quest) + 1;
    *(call.reply.extremeTop = MakeRef<R::ExtremeTop>()) = {.holding = R::ExtremeTop::HoldingType::Holding,
                                                           .extremeId = kExtremeId,
                                                           .questId = quest.id,
                                                           .endDate = ShownDate(RenewalEnd(player)),
                                                           .name = quest.name,
                                                           .isJoin = points > 0,
                                                           .rank = ExtremeRank(points),
                                                           .point = points,
                                                           .outrange = kLastRankedPlace};
    for (const auto& row : quest.stages) {
        const auto stage = DescribeStage(player, *row);
        const EnemyRow& boss = Leader(*row);
        *(stage->extreme = MakeRef<R::Extreme>()) = {
            .bossIconId = boss.BossIcon(),
            .bossName = FindMonster(boss.monster).name,
            .bossModelId = boss.monster,
            .bossTextureId = boss.texture,
            .hint = row->hint,
            .progress = R::Extreme::Progress(std::clamp(row->id - current + 1, 0, int(R::Extreme::Progress::After))),
            .isFirst = !stage->stageClar,
            .clearPoint = row->clearPoint,
            .firstClearPoint = row->firstClearPoint,
            .enemyHpPoint = row->enemyHpPoint,
            .memberHpPoint = row->memberHpPoint};
        // The first-clear reward leads the icons when there is one, and the drops follow in row
        // order.
        if (stage->rewardIcon) stage->extreme->rewardicons.push_back(stage->rewardIcon);
        for (const auto& drop : row->drops) stage->extreme->rewardicons.push_back(DescribeReward(drop));
        call.reply.questStageList.push_back(stage);
    }
    call.reply.unfinishedBattle = Unfinished(player, false);
}
const Endpoint getExtremeTop{"/getExtremeTop", GetExtremeTop};

// `index` counts from 0 and the place shown is one more. `FaceOf` supplies a possession id, and
// `Costume` finds only what is in the box, so the player passed in needs a team whose leading
// costume is there.
Ref<R::ExtremeRankingRecords> RankingRow(const Player& player, int index, int points, int cleared) {
    const auto leader = player.Costume(FaceOf(player));
    const auto row = MakeRef<R::ExtremeRankingRecords>();
    *row = {index + 1,           index, points, cleared, player.Rank(), player.name, leader->costumeId, leader->rarity,
            leader->optionRarity};
    return row;
}

void GetExtremeRanking(Call& call) {
    if (call.Int("extreme_id") != kExtremeId) throw Refusal(kRefused, "そのランキングはありません。");
    const QuestRow& quest = ExtremeQuest();
    // A rank of 0 stands for having no place. The code below depends on this: no entry then
    // matches the player, and `index` is held at 0 instead of -1.
    const int points = ExtremePoints(call.player), rank = ExtremeRank(points);
    const auto ranking = call.reply.extremeRanking = MakeRef<R::ExtremeRanking>();
    *ranking = {.rank = rank,
                .point = points,
                .outrange = kLastRankedPlace,
                .count = kLastRankedPlace,
                .index = std::max(rank - 1, 0),
                .records = kEmptyList,
                .rewards = kEmptyList};
    // Each band of places gets its own list of rewards, reduced to name and count.
    for (const auto& row : RankingRewards()) {
        const auto band = ranking->rewards.AddNew();
        *band = {row->beginRank, row->endRank, kEmptyList};
        for (const auto& reward : row->rewards) *band->rewards.AddNew() = {NameOf(*reward), reward->count};
    }
    for (const auto& stage : quest.stages) *ranking->stages.AddNew() = {stage->id, stage->name};

    // Pages like the supporter list, but ends at the last ranked place however large `length` is.
    for (int i = std::max(call.Int("offset"), 0); i < ranking->count && ranking->records.size() < call.Int("length");
         ++i) {
        // The player takes a place among the rivals, so those behind move down by one. At rank 5,
        // `i` 0 to 3 show rivals 0 to 3, `i` 4 is the player and `i` 5 shows rival 4. Nothing is
        // sorted here: the order is right only if rivals' points fall as their index rises and
        // `ExtremeRank` measures against the same points.
        const int rival = rank != 0 && i >= rank ? i - 1 : i;
        // Spreads the clears evenly, from all stages for rival 0 downwards. Multiplying before the
        // integer division matters: with 10 stages and 100 rivals, rival 25 gets 10 - 250 / 100 =
        // 8, whereas dividing first would subtract 0.
        const int rivalCleared = quest.stages.size() - rival * quest.stages.size() / kExtremeRivals;
        ranking->records.push_back(i + 1 == rank
                                       ? RankingRow(call.player, i, points, ClearedCount(call.player, quest))
                                       : RankingRow(Rival(rival), i, RivalExtremePoints(rival), rivalCleared));
    }
}
const Endpoint getExtremeRanking{"/getExtremeRanking", GetExtremeRanking};

}  // namespace
}  // namespace sandbox
