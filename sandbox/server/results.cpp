/*
 * Answers a request for the result of a story, battle or panel encounter, and pays what a win
 * earns. BlankResult first notes the player's standing; then PayVictory or, for a map, PayMapClear
 * pays the drops and the supporter's thanks and calls PayClear, which records the clear and adds
 * the rank exp. The order matters, since rank-ups and new members or costumes are found by
 * comparing with what was noted before paying. A battle pays at most once, which its resultTaken
 * flag ensures.
 */
#include "sandbox/server/results.h"

#include "data/battle_arguments.h"
#include "data/records/battle.h"
#include "sandbox/server/battle.h"
#include "sandbox/server/deeds.h"
#include "sandbox/server/endpoint.h"
#include "sandbox/server/friends.h"
#include "sandbox/server/map_run.h"
#include "sandbox/server/panel_battle.h"

namespace sandbox {
namespace {

using Const::RewardType;
using Result = R::BattleResult;

constexpr int kGemsPerRank = 1, kPointsForFriend = 20, kPointsForGuest = 10;
/// The index of a reward that no enemy has dropped.
constexpr int kNoContainer = -1;

Ref<Result::Status> StatusOf(const Player& player) {
    constexpr int kFull = 100;
    const auto user = player.Describe();
    // With nextRankExp at 0 the percentage is simply full and the division is skipped. Otherwise
    // it rounds down: a rankExp of 30 with a rankupExp of 120 gives 25.
    const int percent = user->nextRankExp == 0 ? kFull : user->rankExp * kFull / user->rankupExp;
    const int missing = std::max(user->nextRankExp - user->rankExp, 0);
    return MakeRef<Result::Status>(Result::Status{user->rank, missing, percent, user->maxAp, FriendLimit(user->rank)});
}

// Only describes; giving the reward is left to Pay. DescribeEventPoints and DescribeNews call this
// directly for things the player has already got.
Ref<Result::Reward> DescribeReward(const RewardRow& row, int index = kNoContainer) {
    const auto shown = MakeRef<Result::Reward>();
    *shown = {.type = Result::Reward::Type(row.type), .iconId = row.id, .index = index, .quantity = row.count};
    if (row.type == RewardType::Costume) {
        const auto costume = DescribeCostume(row.id);
        shown->rarity = Const::Rarity(costume->rarity);
        shown->element = orsol::battle::ElementType(costume->elementId);
        shown->optionRarity = costume->optionRarity;
        shown->message = Format("「{0}」[[BR]]を獲得しました", costume->name);
    } else {
        shown->message = Format("「{0}」×{1}[[BR]]を獲得しました", NameOf(row), row.count);
    }
    return shown;
}

Ref<Result::Reward> Pay(Player& player, const RewardRow& row, int index = kNoContainer) {
    Give(player, row);
    return DescribeReward(row, index);
}

bool IsEventItem(const RewardRow& row) {
    return row.type == RewardType::Item && std::ranges::count(TheEvent().items, row.id);
}

/// Like drops become one entry; each costume has its own. Those that the game no longer has are left out.
RefList<RewardRow> Merged(const RefList<RewardRow>& drops) {
    // The merged rows are copies, so PayDrops can change their counts without altering the drops
    // it was handed. Drops of 2 and 3 of one item become a single row of 5.
    RefList<RewardRow> merged;
    for (const auto& drop : drops) {
        if (!StillExists(*drop)) continue;
        const auto same = merged.Find([&](const auto& row) { return row->type == drop->type && row->id == drop->id; });
        if (same && drop->type != RewardType::Costume)
            same->count += drop->count;
        else
            merged.push_back(MakeRef<RewardRow>(*drop));
    }
    return merged;
}

// The best bonus counts and they do not add up: costumes worth 1.2 and 1.5 give 1.5. With no
// match, or with no costumes as for a story, the rate is 1. `kind` picks which rate of the row is
// read.
float BonusRate(const std::vector<int>& mainCostumes, float BonusRow::*kind) {
    float rate = 1;
    for (const auto& bonus : TheEvent().bonuses)
        if (std::ranges::count(mainCostumes, bonus->costume)) rate = std::max(rate, (*bonus).*kind);
    return rate;
}

std::vector<int> MainCostumes(const SavedBattle& battle) {
    std::vector<int> costumes;
    // Fallen members count too, as nothing here asks who still stands.
    for (const auto& fighter : battle.fight.fighters)
        if (!fighter->IsEnemy()) costumes.push_back(fighter->look);
    return costumes;
}

std::vector<int> MainCostumes(const MapRun& run) {
    std::vector<int> costumes;
    for (const auto& team : run.teams)
        for (const auto& member : team->members)
            if (member) costumes.push_back(member->costume->costumeId);
    return costumes;
}

void PayDrops(Player& player, const RefList<RewardRow>& drops, Result& result, float eventItemRate) {
    // Counted from the raw drops, before merging and bonus.
    result.dropItems = DropCounts(drops);
    for (const auto& drop : Merged(drops)) {
        // Scaled after merging, so the fraction is cut once: three single items at 1.5 give 4,
        // where one by one they would give 3. It has to come before Pay, so that what is given and
        // what is shown agree.
        if (IsEventItem(*drop)) drop->count = static_cast<int>(static_cast<float>(drop->count) * eventItemRate);
        result.rewards.push_back(Pay(player, *drop, DropKind(*drop)));
        if (IsEventItem(*drop)) *result.eventItems.AddNew() = {.iconId = drop->id, .quantity = drop->count};
    }
}

void ExchangeParts(Player& player, const PartsRow& parts, Result& result) {
    // There is at most one exchange per victory: with 23 items and a price of 10, one costume is
    // given and 13 items stay. PayVictory calls this after paying the drops, so parts just won
    // count.
    if (player.ItemCount(parts.item) < parts.count) return;
    player.AddItem(parts.item, -parts.count);
    Give(player, {.type = RewardType::Costume, .id = parts.costume});
    const auto costume = DescribeCostume(parts.costume);
    *result.exchangedParts.AddNew() = {.itemIconId = parts.item,
                                       .itemName = Master::Get().Item(parts.item).name,
                                       .itemQuantity = parts.count,
                                       .costumeId = parts.costume,
                                       .costumeName = costume->name,
                                       .costumeQuantity = 1,
                                       .rarity = Const::Rarity(costume->rarity),
                                       .element = Const::Element(costume->elementId)};
}

void ThankSupporter(Player& player, std::string_view supporterId, int supporterNo, Result& result) {
    const auto index = RivalIndex(supporterId);
    const auto costume = SupporterCostume(supporterId, supporterNo);
    // Without a costume there is nobody to thank. `index` is read only after this, so it must hold
    // a value whenever a costume was found.
    if (!costume) return;
    CountDeed(player, Deed::BorrowSupporter);
    const Player rival = Rival(*index);
    const int points = IsFriend(player, *index) ? kPointsForFriend : kPointsForGuest;
    result.rewards.push_back(Pay(player, {.type = RewardType::FriendPoint, .count = points}));
    result.supporter = MakeRef<Result::Supporter>(
        Result::Supporter{rival.invitationId, costume->costumeId, Const::Rarity(costume->rarity),
                          orsol::battle::ElementType(costume->elementId), costume->optionRarity, rival.Rank(),
                          rival.name, LastPlayOf(*index), IsFriendOrAsked(player, *index)});
}

/// `RecordClear` has paid these.
void DescribeEventPoints(Player& player, int gained, Result& result) {
    const int total = player.State<QuestProgress>().eventPoints;
    result.eventPoint = MakeRef<Result::EventPoint>(
        Result::EventPoint{.getPoint = gained, .totalPoint = total, .nextReward = NextEventReward(player)});
    // Shows the rewards whose threshold this clear has crossed. With 30 gained and 110 in total
    // the old sum was 80, so rows at 100 and 110 show and one at 80 does not.
    for (const auto& row : TheEvent().pointRewards)
        if (total - gained < row->points && row->points <= total) result.rewards.push_back(DescribeReward(row->reward));
}

Ref<Result::Corridor> CorridorOpenedBy(const QuestRow& cleared) {
    const auto corridor = CorridorAfter(cleared.id);
    if (!corridor) return nullptr;
    const StageRow& stage = *corridor->stages.front();
    // The corridor's first stage must have a firstClear, whose id is read as that of a costume.
    const auto costume = DescribeCostume(stage.firstClear->id);
    return MakeRef<Result::Corridor>(Result::Corridor{costume->costumeId, Const::Rarity(costume->rarity), stage.name});
}

void PayClear(Player& player, const StageRow& stage, float hpLeft, Result& result, float pointRate) {
    const QuestRow& quest = FindQuest(stage.questId);
    // Comes first, because the Clear it returns tells what was cleared for the first time, and
    // DescribeEventPoints reads the total that it has updated.
    const Clear clear = RecordClear(player, stage, hpLeft, pointRate);
    CountDeed(player, Deed::ClearStage);
    if (quest.type == Const::QuestType::Event) CountDeed(player, Deed::ClearEventStage);
    // Maps are left out, as PayMapClear pays their prizes from its own list.
    if (clear.firstOfStage && stage.firstClear && stage.type != Const::StageType::Map)
        result.firstStageClear = Pay(player, *stage.firstClear);
    if (clear.firstOfQuest) {
        if (quest.firstClear) result.firstQuestClear = Pay(player, *quest.firstClear);
        result.firstClearQuestId = quest.reach;
        result.corridor = CorridorOpenedBy(quest);
        // On to the list of chapters, where the next one has opened.
        if (quest.type == Const::QuestType::Main && result.redirect) result.redirect->quest = nullptr;
    }
    if (stage.eventPoints > 0) DescribeEventPoints(player, clear.eventPoints, result);
    if (quest.type == Const::QuestType::Extream) {
        const int total = ExtremePoints(player);
        result.extreme = MakeRef<Result::Extreme>(Result::Extreme{clear.clearPoint, clear.firstPoint, clear.enemyPoint,
                                                                  clear.memberPoint, total, ExtremeRank(total)});
    }

    result.getExp = stage.rankExp;
    player.GainRankExp(stage.rankExp);
    // Has to be read once the exp is in, while `before` dates from BlankResult. Going from rank 4
    // to rank 6 pays 2 gems.
    result.after = StatusOf(player);
    if (const int ranks = result.after->rank - result.before->rank; ranks > 0)
        result.rankUpRewards.push_back(Pay(player, {.type = RewardType::Gem, .count = ranks * kGemsPerRank}));
}

/// Names the members and the kinds of costume that the player has beyond the first so many.
void DescribeNews(const Player& player, int oldMembers, int oldCostumes, Result& result) {
    // Relies on new members and costumes being added at the end, so that whatever lies past the
    // old count is new.
    for (int i = oldMembers; i < player.members.size(); ++i) {
        const MemberRow& member = Master::Get().Member(player.members[i]->id);
        *result.getNewCharacters.AddNew() = {
            .type = Result::Reward::Type::Character, .iconId = member.id, .isNew = true, .message = member.name};
    }
    for (int i = oldCostumes; i < player.costumes.size(); ++i) {
        const int kind = player.costumes[i]->costumeId;
        // A kind is news only if its first copy is this very one. A further copy of a kind already
        // owned, or the second of two gained at once, is passed over.
        if (player.CopiesOf(kind).front() != player.costumes[i]) continue;
        result.getNewCostumes.push_back(DescribeReward({.type = RewardType::Costume, .id = kind}));
        result.getNewCostumes.back()->isNew = true;
    }
}

/// `battle` is null for a story.
void PayVictory(Player& player, const StageRow& stage, const SavedBattle* battle, Result& result) {
    // Taken before anything is given, as DescribeNews needs the old counts at the end.
    const int oldMembers = player.members.size(), oldCostumes = player.costumes.size();
    const auto party = battle ? MainCostumes(*battle) : std::vector<int>();
    if (battle) {
        CountDeed(player, Deed::WinBattle);
        if (battle->raid) CountDeed(player, Deed::WinRaid);
        PayDrops(player, Drops(*battle), result, BonusRate(party, &BonusRow::itemRate));
        ThankSupporter(player, battle->supporterId, battle->supporterNo, result);
        if (stage.parts) ExchangeParts(player, *stage.parts, result);
    }
    PayClear(player, stage, battle ? HpLeft(*battle) : 1, result, BonusRate(party, &BonusRow::pointRate));
    DescribeNews(player, oldMembers, oldCostumes, result);
}

/// A result in which nothing was gained, and which leads back to the stage's quest.
Ref<Result> BlankResult(const Player& player, const StageRow& stage, bool isWin, bool exists) {
    const QuestRow& quest = FindQuest(stage.questId);
    const auto result = MakeRef<Result>(Result{.isExists = exists,
                                               .isWin = isWin,
                                               .questName = quest.name,
                                               .stageName = stage.name,
                                               .questId = quest.id,
                                               .stageId = stage.id,
                                               .stageType = int(stage.type)});
    // Both point to one Status for now. PayClear puts a new one into `after` instead of changing
    // it, which keeps `before` as it was.
    result->before = result->after = StatusOf(player);
    result->redirect = MakeRef<Result::Redirect>(Result::Redirect{
        quest.type, quest.charaId, MakeRef<Result::Redirect::Quest>(Result::Redirect::Quest{quest.id, quest.name})});
    return result;
}

Ref<Result> StoryResult(Player& player, const StageRow& stage) {
    // This path pays with no battle behind it, so it is open to story stages alone.
    if (stage.type != Const::StageType::Story) throw Refusal(kRefused, "そのステージはありません。");
    // A story cleared before comes back with isExists false, and neither costs nor pays anything.
    const auto result = BlankResult(player, stage, true, !IsCleared(player, stage));
    if (!result->isExists) return result;
    PayForEntry(player, stage);
    PayVictory(player, stage, nullptr, *result);
    return result;
}

Ref<Result> BattleResult(Player& player, const std::string& battleId) {
    auto& latest = player.State<LatestResult>();
    // Asking again for the latest battle returns the same result, rewards included, without paying
    // twice. Only one result is kept; for an older battle resultTaken leads to a blank one with
    // isExists false.
    if (latest.result && latest.battleId == battleId) return latest.result;

    SavedBattle& battle = FindBattle(player, battleId);
    if (battle.outcome == Outcome::Running) {
        // A running battle whose whole party has fallen is closed as lost; one with anybody
        // standing is refused.
        if (!Standing(battle.fight, false).empty()) throw Refusal(kRefused, "このバトルはまだ終わっていません。");
        Finish(battle, Outcome::Lost, player.now);
    }
    const StageRow& stage = StageOf(battle);
    // The exchange stands first, so that the battle is marked as taken even if it is a tutorial or
    // a trial, which do not pay.
    const bool counts = !std::exchange(battle.resultTaken, true) && !battle.isTutorial && !battle.isTrial;
    const auto result = BlankResult(player, stage, battle.outcome == Outcome::Won, counts);
    // Whoever joins a raid need not have unlocked its quest.
    if (!IsUnlocked(player, FindQuest(stage.questId))) result->redirect = nullptr;
    if (counts && result->isWin) PayVictory(player, stage, &battle, *result);
    if (battle.raid) {
        result->entrantList = DescribeEntrants(player, *battle.raid);
        result->mvp = DescribeTopPlayers(player, battle);
    }
    latest = {battleId, result};
    return result;
}

/// A won encounter pays nothing, and leads back to the board.
Ref<Result> PanelResult(Player& player, const std::string& battleId) {
    const PanelBattle& battle = FindPanelBattle(player, battleId);
    Require(battle.outcome != Outcome::Running, "このバトルはまだ終わっていません。");
    const auto result =
        BlankResult(player, FindStage(battle.questId, battle.stageId), battle.outcome == Outcome::Won, true);
    result->isMapBattle = result->isWin;
    return result;
}

void ServeResult(Call& call) {
    // A story has no saved battle, so it is named by quest and stage, and the rest by battle_id.
    const bool isStory = call.Int("type") == int(BattleResultArgument::ResultType::Story);
    if (isStory)
        call.reply.battleResult = StoryResult(call.player, FindStage(call.Int("quest_id"), call.Int("stage_id")));
    else
        call.reply.battleResult =
            (IsForPanelBattle(call) ? PanelResult : BattleResult)(call.player, call.Text("battle_id"));
}
const Endpoint battleResult{"/battleResult", ServeResult};

}  // namespace

Ref<Result::Reward> DescribeResultReward(const RewardRow& row) { return DescribeReward(row); }

Ref<Result> PayMapClear(Player& player, const MapRun& run, const RefList<RewardRow>& prizes) {
    const StageRow& stage = StageOf(run);
    const auto party = MainCostumes(run);
    const int oldMembers = player.members.size(), oldCostumes = player.costumes.size();
    const auto result = BlankResult(player, stage, true, true);
    CountDeed(player, Deed::ClearMap);
    // Works on a copy, so that the stage's gold is not added to the drops held by the run.
    auto drops = run.drops.Copy();
    drops.push_back(MakeRef<RewardRow>(RewardRow{.type = RewardType::Gold, .count = stage.gold}));
    PayDrops(player, drops, *result, BonusRate(party, &BonusRow::itemRate));
    // The description that Pay returns is dropped, so prizes do not appear among the rewards. A
    // new member or kind of costume among them still shows through DescribeNews.
    for (const auto& prize : prizes) Pay(player, *prize);
    ThankSupporter(player, run.supporterId, stage.element, *result);
    PayClear(player, stage, 1, *result, BonusRate(party, &BonusRow::pointRate));
    DescribeNews(player, oldMembers, oldCostumes, *result);
    return result;
}

}  // namespace sandbox
