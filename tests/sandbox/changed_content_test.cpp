// What becomes of an account when an author changes the game.

#include "data/records/gift.h"
#include "data/records/home.h"
#include "data/records/login.h"
#include "data/records/lottery.h"
#include "data/records/member.h"
#include "data/records/quest.h"
#include "data/records/room.h"
#include "data/records/vote.h"
#include "sandbox/server/battle.h"
#include "sandbox/server/lotteries.h"
#include "sandbox/server/panel_battle.h"
#include "tests/sandbox/player_test.h"

namespace sandbox {
namespace {

using BattleBeginRequest::BattleType;
using Const::RewardType;

/// Names no row of any data file.
constexpr int kGone = 9999;

/// Takes the rows out of one of the server's own lists until it goes out of scope.
template <class T>
class Slip {
public:
    // Relies on the order of the members: rows_ is set first, and its contents are then moved into
    // sample_, which leaves the list empty. A List passed by value still refers to the server's
    // rows, so the server sees the change.
    explicit Slip(List<T> rows) : rows_(std::move(rows)), sample_(std::exchange(rows_.Edit(), {})) {}
    // A copy would put the rows back a second time, perhaps while another Slip still needs them
    // gone.
    Slip(const Slip&) = delete;
    ~Slip() { rows_.Edit() = sample_; }

private:
    List<T> rows_;
    const std::vector<T> sample_;
};

class ChangedContent : public SandboxPlayer {
protected:
    void BecomeVeteran() {
        // Replaces the whole account, so a loop that calls this again starts without the battles
        // and runs of its last pass.
        player = game.Seed(true);
        player.sessionId = "open";
    }
    Ref<R> Begin(BattleType type, std::string_view params) {
        // The extra parameters are JSON members without a leading comma, which is added here.
        return Ask(API::BattleBegin, Format(R"(,"type":{0},"deck_id":1,{1})", int(type), params));
    }
    // Not a mere question: if the answer is yes, the battle has begun and stays in the account.
    // Several tests use it for just that.
    bool CanBegin(int questId, int stageId) {
        return !IsRefused(Begin(BattleType::Begin, Format(R"("quest_id":{0},"stage_id":{1})", questId, stageId)));
    }
    Ref<R::BattleBegin> MeetEncounter() {
        return Begin(BattleType::MapBegin, R"("wave_group_id":1,"wave_group_no":0)")->battleBegin;
    }
    Ref<R::BattleBegin> Resume(const std::string& battleId) {
        return Begin(BattleType::Resume, Format(R"("battle_id":"{0}")", battleId))->battleBegin;
    }
    /// Onto the first map, and into its first battle.
    Ref<R::BattleBegin> SetOut() {
        // The order matters: the run must exist before the move, and the move leads onto the field
        // where the encounter is met.
        BeginRun(player, FindStage(kMaps, 1), 1, "rival-1");
        Ask(API::MapMove, R"(,"row":1,"col":0,"type":[4])");
        return MeetEncounter();
    }

    static constexpr int kMaps = 14;
};

TEST_F(ChangedContent, NothingUnknownGetsIntoAnAccount) {
    // Looked up before the first snapshot, so that merely creating the gift state is not taken for
    // a change.
    player.State<SavedGifts>();
    const std::string before = player.Save();
    for (const auto type : {RewardType::Item, RewardType::Costume, RewardType::Model, kRoomItemReward, RewardType{7}}) {
        EXPECT_THROW(Give(player, {type, kGone}), engine::LoadError);
        EXPECT_THROW(Give(player, {type, kGone}, GiftNote{"", ""}), engine::LoadError);
        // Both ways of giving, directly and through the gift box, must throw before they have
        // changed anything in the account.
        EXPECT_TRUE(player.Save() == before) << int(type);
    }
}

TEST_F(ChangedContent, AMapCanBeBegunBeforeAllItsEncountersAreWritten) {
    BecomeVeteran();
    auto encounters = FindMap(kMaps, 1).encounters;
    *encounters.AddNew() = {.id = 99, .waves = {{MakeRef<EnemyRow>()}}};
    const auto reply = Ask(API::MapBegin, R"(,"type":1,"quest_id":14,"stage_id":1,"deck_id":1,"supporter_id":"")");
    // The list belongs to the server and outlives this test, so the added row is taken out again
    // before the result is checked.
    encounters.Edit().pop_back();
    EXPECT_TRUE(reply->mapBegin);
}

TEST_F(ChangedContent, AGiftThatIsGoneLeavesTheOthersInTheBox) {
    const int known = Ask(API::GetHome)->homeData->giftCount;
    auto& saved = player.State<SavedGifts>();
    // One gift has no time of receipt and the other was received just now, so both the box and its
    // history are put to the test.
    for (const std::int64_t receivedAt : {std::int64_t{0}, player.now})
        *saved.gifts.AddNew() = {
            .id = ++saved.lastId, .reward = {RewardType::Item, kGone}, .title = "", .receivedAt = receivedAt};
    EXPECT_EQ(Ask(API::GetHome)->homeData->giftCount, known);
    const auto box = Ask(API::GiftBox)->giftBox;
    EXPECT_EQ(std::pair(box->gifts.size(), box->history.size()), std::pair(known, 0));
    EXPECT_TRUE(IsRefused(Ask(API::GetGift, Format(R"(,"ids":[{0}])", player.State<SavedGifts>().lastId))));
    // The lost gifts are only left out of the replies. Both are still saved, beside the known
    // ones.
    EXPECT_EQ(player.State<SavedGifts>().gifts.size(), known + 2) << "it may come back";
}

TEST_F(ChangedContent, WhatIsGoneStandsInNobodysWay) {
    player.items.AddNew()->itemId = kGone;
    EXPECT_EQ(Ask(API::GetItemList, R"(,"type":2)")->status->code, "SB-0");

    const Player other = game.Seed(false);
    game.Edit(other.userId, [](Player& owner) { owner.costumes[0]->costumeId = kGone; });
    const auto seen = Ask(API::SearchDioramaUser, Format(R"(,"invitation_id":"{0}")", other.invitationId))->dioramaUser;
    // The first costume is unknown, so the icon must fall back to a costume that exists and
    // belongs to the account's partner.
    EXPECT_EQ(Master::Get().Costume(seen->iconId).charaId, other.partner);
}

TEST_F(ChangedContent, ABattleThatCannotGoOnIsLeftOut) {
    // Each entry breaks one reference of a saved battle: its quest, stage, wave, a fighter or a
    // fighter's skill. One broken reference must be enough to leave the battle out.
    constexpr void (*kLosses[])(SavedBattle&) = {
        [](SavedBattle& battle) { battle.questId = kGone; },
        [](SavedBattle& battle) { battle.stageId = kGone; },
        [](SavedBattle& battle) { battle.wave = kGone; },
        [](SavedBattle& battle) { battle.fight.fighters[0]->id = kGone; },
        [](SavedBattle& battle) { battle.fight.fighters.back()->skills[0]->id = kGone; },
    };
    for (const auto lose : kLosses) {
        // Begins a new battle in each pass. The broken ones of earlier passes are still in the
        // account but must not block it, and exactly one used deck is counted.
        ASSERT_TRUE(CanBegin(1, 1));
        EXPECT_EQ(Ask(API::GetUsedDecks)->userDeckList.size(), 1);
        lose(*BattlesOf(player).back());
        EXPECT_TRUE(Ask(API::GetUsedDecks)->userDeckList.empty());
        EXPECT_FALSE(Ask(API::GetQuestStageList, R"(,"quest_id":1)")->unfinishedBattle);
    }
}

TEST_F(ChangedContent, ABattleIsBackOnceASlipIsCorrectedWhateverWasBegunMeanwhile) {
    BecomeVeteran();
    const auto unfinished = [&] {
        const auto battle = Ask(API::GetQuestStageList, R"(,"quest_id":2)")->unfinishedBattle;
        return battle ? battle->battleId : "";
    };
    ASSERT_TRUE(CanBegin(1, 1));
    {
        // Without the stages of quest 1, the battle begun there cannot be shown. It is only
        // hidden, so a second one may begin meanwhile, and the rows return at the end of the
        // block.
        const Slip slip(FindQuest(1).stages);
        EXPECT_EQ(unfinished(), "");
        EXPECT_TRUE(CanBegin(2, 2));
    }
    // The battles come back in the order they were begun: retiring "1" uncovers "2", and after
    // that none is left.
    for (const char* id : {"1", "2", ""}) {
        EXPECT_EQ(unfinished(), id);
        Ask(API::BattleRetire, Format(R"(,"battle_id":"{0}")", id));
    }
}

TEST_F(ChangedContent, ARaidThatIsLeftOutCannotBeJoinedTwice) {
    BecomeVeteran();
    const std::string id = OpenRaids(player)[0]->id;
    const auto isOpen = [&] { return bool(OpenRaids(player).Find([&](const auto& raid) { return raid->id == id; })); };
    ASSERT_TRUE(isOpen());
    Begin(BattleType::Rescue, Format(R"("battle_id":"{0}")", id));
    ASSERT_EQ(BattlesOf(player).size(), 1);
    // Without skills the joined battle cannot go on and disappears from the list. The raid must
    // still count as joined, or it could be entered a second time.
    const Slip slip(Master::Get().skills);
    EXPECT_TRUE(BattlesOf(player).empty());
    EXPECT_FALSE(isOpen());
}

TEST_F(ChangedContent, AMapRunThatCannotGoOnIsLeftOutWithItsBattle) {
    // The first four entries spoil the run and the last three its battle. Either kind must take
    // both out of the way.
    constexpr void (*kLosses[])(MapRun&, PanelBattle&) = {
        [](MapRun& run, PanelBattle&) { run.questId = kGone; },
        [](MapRun& run, PanelBattle&) { run.board = kGone; },
        [](MapRun& run, PanelBattle&) { run.row = kGone; },
        [](MapRun& run, PanelBattle&) { run.teams[0]->members[3]->costume->costumeId = kGone; },
        [](MapRun&, PanelBattle& battle) { battle.wave = kGone; },
        [](MapRun&, PanelBattle& battle) { battle.fight.enemies[0]->row->monster = kGone; },
        [](MapRun&, PanelBattle& battle) { battle.fight.members[0]->skills[0]->id = kGone; },
    };
    for (const auto lose : kLosses) {
        BecomeVeteran();
        const auto fight = SetOut();
        ASSERT_TRUE(fight);
        lose(*RunOf(player), *LatestPanelBattle(player));

        // A client that still holds the battle's id gets a defeat, not an error, so it has a way
        // out of the battle.
        EXPECT_EQ(Resume(fight->battleId)->status, R::BattleBegin::Status::Lose);
        EXPECT_FALSE(Ask(API::GetQuestStageList, R"(,"quest_id":1)")->unfinishedBattle);
        // The run that was left out must not keep an ordinary battle from starting.
        EXPECT_TRUE(CanBegin(1, 1));
    }
}

TEST_F(ChangedContent, AMapRunIsBackToo) {
    using enum R::BattleBegin::Status;
    BecomeVeteran();
    const std::string battle = SetOut()->battleId;
    const auto boards = FindMap(kMaps, 1).boards;
    {
        const Slip slip(boards);
        EXPECT_EQ(Resume(battle)->status, Lose);
        // Retiring while the run is hidden must not remove it, as the resumed battle after this
        // block proves.
        Ask(API::MapRetire);
    }
    EXPECT_EQ(Resume(battle)->status, InBattle);
    {
        const Slip slip(boards);
        // A second run begins while the first is hidden, so the account holds both once the boards
        // are back. The newer one is current, and retiring it brings up the first again.
        BeginRun(player, FindStage(kMaps, 2), 1, "");
    }
    EXPECT_EQ(RunOf(player)->stageId, 2);
    Ask(API::MapRetire);
    EXPECT_EQ(RunOf(player)->stageId, 1);
    EXPECT_EQ(MeetEncounter()->status, InBattle) << "another battle has taken the place of the first";
}

TEST_F(ChangedContent, AVictoryPaysTheDropsThatAreLeft) {
    ASSERT_TRUE(CanBegin(1, 1));
    SavedBattle& battle = *BattlesOf(player).back();
    // Set by hand to spare the fight. A battle that is already won needs no further wave, so it
    // must be paid even though its wave is unknown.
    battle.outcome = Outcome::Won;
    battle.wave = kGone;  // its stage was longer
    // One drop names an unknown item and the other is 500 gold. The first is passed over without
    // costing the player the second.
    battle.drops = {MakeRef<RewardRow>(RewardRow{RewardType::Item, kGone}),
                    MakeRef<RewardRow>(RewardRow{RewardType::Gold, 0, 500})};
    const int gold = player.gold;
    Ask(API::BattleResult, R"(,"battle_id":"1")");
    EXPECT_EQ(player.gold, gold + 500);
    EXPECT_EQ(player.ItemCount(kGone), 0);
}

TEST_F(ChangedContent, WithoutRewardsThereIsNoLoginBonusUntilTheyAreBack) {
    const auto file =
        std::ranges::find(ListedDataFiles(), std::string_view("login_bonus"), [](const auto& one) { return one.name; });
    // This is a real request, so calling it can also pay out the bonus. The gems compared beside
    // it show whether it did.
    const auto days = [&] { return Ask(API::LoginBonus)->loginBonus->loginBonusDataList.size(); };
    const int gems = player.gems;
    {
        // The entry hands out its data without a type, so the cast is right only as long as this
        // name belongs to the login bonus data.
        const Slip slip(static_cast<const R::LoginBonusData*>(file->read())->rewards);
        EXPECT_EQ(std::pair(days(), player.gems), std::pair(0, gems));
    }
    // The call made without rewards did not use up the day, so the bonus is paid now.
    EXPECT_EQ(days(), 1);
    EXPECT_GT(player.gems, gems);
}

TEST_F(ChangedContent, WithoutRankingRewardsTheNextWeekBeginsAllTheSame) {
    // Gives the account points in the current week, so that the week change below has something to
    // settle and to reset.
    RecordClear(player, *ExtremeQuest().stages[0]);
    player.now += 7 * kDaySeconds;
    const Slip slip(RankingRewards());
    EXPECT_NO_THROW(RenewExtremeQuest(player));
    EXPECT_EQ(ExtremePoints(player), 0);
}

TEST_F(ChangedContent, AnExtremeStageNeedsNoFirstReward) {
    const auto stage = ExtremeQuest().stages[0];
    // The stage is the server's own row, so its reward is put back as soon as the reply has been
    // made, before the check.
    const auto reward = std::exchange(stage->firstClear, nullptr);
    const auto icons = Ask(API::GetExtremeTop)->questStageList[0]->extreme->rewardicons;
    stage->firstClear = reward;
    EXPECT_FALSE(icons.contains(nullptr));
}

TEST_F(ChangedContent, APrizeBoxThatNoLongerFitsBeginsAnew) {
    const auto lottery = TheLotteries().lotteries.Find([](const auto& row) { return !row->boxes.empty(); });
    const std::string key = std::to_string(lottery->id);
    for (const char* drawn : {"[9999]", "[0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0]"}) {
        // Writes the saved state as text, with an index far beyond the lottery's boxes. It must be
        // shown as a box number equal to the number of boxes, with no draws made.
        player.savedTopics["lotteries"] = Format(R"({{"boxes":{{"{0}":{{"index":9999,"drawn":{1}}}}}}})", key, drawn);
        const auto shown = Ask(API::LotTop)->lotTop->lotParamDictionary[key];
        EXPECT_EQ(std::pair(shown->boxNo, shown->boxPlayCount), std::pair(lottery->boxes.size(), 0));
        Ask(API::LotContents, Format(R"(,"lot_id":{0})", key));
        // Looking at the lottery and its contents must not overwrite the saved state, so the index
        // of 9999 is still there.
        EXPECT_THAT(player.savedTopics["lotteries"], testing::HasSubstr("9999")) << "it may fit again";
    }
}

TEST_F(ChangedContent, ANewMemberNeedsOnlyOneCostume) {
    constexpr int kNewcomer = 7, kCard = 1070;
    // These are the server's own lists.
    auto members = Master::Get().members;
    auto costumes = Master::Get().costumes;
    (*members.AddNew() = *members[0]).id = kNewcomer;
    (*costumes.AddNew() = *costumes[0]).id = kCard;
    // The new row is a copy of the first costume and would still belong to that member, so it is
    // handed to the newcomer here.
    costumes.back()->charaId = kNewcomer;

    player.AddCostume(kCard);
    EXPECT_FALSE(
        Ask(API::GetMemberDetails, Format(R"(,"chara_id":{0})", kNewcomer))->memberDetails->levelBonusList.empty());
    // The ranking must have a place for each member, including the one just added, who has no
    // votes yet.
    EXPECT_EQ(Ask(API::GetVoteTop, R"(,"group_id":1)")->voteData->rankingList.size(), members.size());
    // The rates add up to 10,000 over three rarities, but the newcomer's single costume is an N.
    // The shares of the others fall to it, which makes 100 percent.
    EXPECT_EQ(DescribeRates({.member = kNewcomer, .rates = {7000, 2700, 300}})->rarityText.front(), "N：100.00%");
    // Both rows were added at the end of lists that outlive the test, so taking off the last one
    // restores them.
    members.Edit().pop_back();
    costumes.Edit().pop_back();
}

}  // namespace
}  // namespace sandbox
