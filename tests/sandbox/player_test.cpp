/*
 * Exercises the rules of a sandbox player's account: currencies, caps, storage, rewards, gifts,
 * progress, votes and the master data. The tests change the fixture's player directly or through
 * Ask, then look at it from the other side, so that the stored state and the client's view are
 * held against each other. Time is the player's own now, which tests move forward to reach expiry,
 * midnight or the end of a vote. Rules called directly on the player throw Refusal, while the same
 * kind of failure in a request comes back as a refused reply.
 */
#include "tests/sandbox/player_test.h"

#include <set>

#include "data/api.h"
#include "data/records/login.h"
#include "data/records/member.h"
#include "data/records/quest.h"
#include "sandbox/server/battle.h"
#include "sandbox/server/deeds.h"
#include "sandbox/server/map_run.h"
#include "sandbox/server/stages.h"
#include "sandbox/server/view_modes.h"
#include "sandbox/server/vote_calendar.h"

namespace sandbox {
namespace {

using Const::RewardType;
using testing::ElementsAre;

TEST_F(SandboxPlayer, AnAccountOfTheFirstFormatStillPlays) {
    // Fields such as bought box places and outfits are absent here, and the topics hold JSON as
    // text inside the JSON. What is absent has to get a usable default, such as the 150 places and
    // outfit 101 checked below.
    player = record::FromJson<Player>(R"({
        "user_id": "100000000001", "guid": "abc", "session_id": "open", "invitation_id": "100000001", "name": "旧",
        "partner": 1, "gold": 70, "gems": 12, "last_possession_id": 1,
        "costumes": [{"id": 1, "costume_id": 1011, "exp": 200, "locked": true}], "members": [{"id": 1, "exp": 90}],
        "items": [{"item_id": 300, "count": 4}], "decks": [],
        "topics": {"stories": "{\"read\":[1]}", "login_bonus": "{\"last_day\":20833,\"days\":3}"}})");

    const auto reply = Ask(API::GetCostumeList);
    EXPECT_EQ(reply->userData->freeGem, 12);
    EXPECT_EQ(reply->userCostumeData->maxCostumeCount, 150);
    EXPECT_EQ(reply->userCostumeData->userCostumeList.at(0)->level, 5);
    const auto member = Ask(API::GetCharaList)->userCharaList.at(0);
    EXPECT_EQ(std::tuple(member->level, member->equippedCostumeId, member->equipedAccessoryFlag),
              std::tuple(3, 101, 1));
    EXPECT_EQ(Ask(API::GetItemList)->userItemList.at(0)->count, 4);
    // The last_day stored above has to be the day of the test's clock, or a bonus would still be
    // due.
    EXPECT_EQ(Ask(API::LoginBonus)->loginBonus->get, 1) << "today's bonus has been paid";
}

TEST_F(SandboxPlayer, NothingThatOthersWouldStumbleOverIsKept) {
    // Read as a number, the run of zeros still ends in rival 1, yet its text has 60,007
    // characters, so checking the number alone would not keep it out.
    const std::string braces(60'000, '{'), zeros = "rival-" + std::string(60'000, '0') + "1";
    const auto map = Quests().Find([](const auto& quest) { return quest->stages[0]->type == Const::StageType::Map; });
    const Player beginner = player, veteran = game.Seed(true);
    for (const auto& [asked, kept] : {std::pair(braces, ""), {zeros, ""}, {"rival-1", "rival-1"}}) {
        // BattleBegin changes the player, so each id starts from the same beginner. The map run
        // takes the same id by another way, on a copy of the veteran.
        player = beginner;
        Ask(API::BattleBegin, Format(R"(,"type":1,"quest_id":1,"stage_id":1,"deck_id":1,"supporter_id":"{0}")", asked));
        EXPECT_EQ(BattlesOf(player).back()->supporterId, kept);
        Player walker = veteran;
        EXPECT_EQ(BeginRun(walker, *map->stages[0], 1, asked).supporterId, kept);
    }

    const std::string name = player.name;
    // In a raw string the \n stays two characters, which JSON then reads as a line break within
    // the name.
    EXPECT_TRUE(IsRefused(Ask(API::SetSettings, R"(,"user_name":"a\nb")")));
    EXPECT_EQ(player.name, name);
    const auto enrolled = Ask(API::Register, Format(R"(,"user_name":"a","guid":"{0}")", braces));
    EXPECT_EQ(enrolled->status->code, "SB-400");
}

TEST_F(SandboxPlayer, NobodyIsHeldUpByALongListOfCostumes) {
    const auto ask = [this](int count) {
        // The list repeats one id, so what gets refused is its length and not the number of
        // different costumes.
        const auto ids = engine::Join(std::vector<std::string>(count, "1010"), ",");
        return Ask(API::GetMaxParamCostumes, Format(R"(,"ids":[{0}])", ids));
    };
    EXPECT_EQ(ask(1)->maxParamCostumes.size(), 1);
    EXPECT_TRUE(IsRefused(ask(1000)));
}

TEST_F(SandboxPlayer, FreeGemsAreSpentFirstAndAShortageTakesNothing) {
    player.gems = 3;
    player.AddPaidGems(10);
    // 3 free and 10 paid gems make 13, so 14 is too much, and so is taking 11 from the paid ones.
    // Both must throw before anything is taken.
    EXPECT_THROW(player.PayGems(14), Refusal);
    EXPECT_THROW(player.AddPaidGems(-11), Refusal);
    EXPECT_EQ(player.ItemCount(int(Const::ItemID::Gem)), 13);
    // The 3 free gems go first and 2 paid ones follow, which leaves 0 and 8.
    player.PayGems(5);
    EXPECT_EQ(std::pair(player.Describe()->freeGem, player.Describe()->paidGem), std::pair(0, 8));
}

TEST_F(SandboxPlayer, LimitBreaksRaiseTheCapsAndTheLevelTablesReachThem) {
    const auto owned = player.AddCostume(1016);
    // More exp than the highest level needs, so that the cap alone decides the level before and
    // after.
    owned->exp = 1'000'000;
    const auto before = DescribeOwned(*owned);
    owned->limitBreaks = before->maxLimitbreakCount;
    const auto after = DescribeOwned(*owned);
    EXPECT_EQ(std::pair(before->level, after->level), std::pair(60, 80));
    EXPECT_GT(after->atk, before->atk);

    // Simply adding this to exp already gained would overflow an int; the gain has to stop at the
    // cap instead.
    player.GainMemberExp(1, INT32_MAX);
    EXPECT_EQ(player.Member(1)->limitbreakFlag, 1);
    ById(player.members, 1)->limitBreaks = 2;
    // The level stays at 30 under the raised cap, because the exp beyond the old cap was not kept.
    // It takes the next gain to reach 50.
    EXPECT_EQ(player.Member(1)->level, 30);
    player.GainMemberExp(1, INT32_MAX);
    EXPECT_EQ(std::pair(player.Member(1)->level, player.Member(1)->limitbreakFlag), std::pair(50, 0));

    const auto tables = Ask(API::GetLevelTable);
    // A table shorter than the highest level would leave a level that can be reached without an
    // entry.
    EXPECT_GE(tables->costumeLevelTable["1"].size(), after->level);
    EXPECT_GE(tables->charaLevelTable.size(), 50);
}

TEST_F(SandboxPlayer, AStoredCostumeIsInNoTeamAndNotInTheBox) {
    const int inTeam = player.Deck(1)->deck.front(), id = player.AddCostume(1016)->id;
    // Added after id, so that the order in the box can be checked once id comes back. The room is
    // measured with both inside.
    const int later = player.AddCostume(1010)->id, room = player.BoxRoom();
    EXPECT_THROW(player.MoveCostume(inTeam, 1), Refusal);
    player.MoveCostume(id, 1);
    EXPECT_EQ(player.BoxRoom(), room + 1);
    EXPECT_EQ(Ask(API::GetCostumeList, R"(,"no":1)")->userCostumeData->userCostumeList.at(0)->possessionId, id);
    EXPECT_TRUE(Ask(API::GetCostumeList, R"(,"no":2)")->userCostumeData->userCostumeList.empty());

    // Tries to put the stored costume first in deck 2, with zeros in the other slots, and reports
    // whether the player's team really changed rather than what the server replied.
    const auto lead = [&] {
        List<int> slots = std::vector<int>(Player::kDeckSlots);
        slots[0] = id;
        Ask(API::SetDeck, R"(,"deck_id":2,"deck":)" + record::ToJson(slots));
        return player.IsInTeam(id);
    };
    EXPECT_FALSE(lead());
    // A negative purchase cancels the free places exactly, so the costume cannot return until the
    // increment below opens one.
    player.boughtBoxSlots = -player.BoxRoom();
    EXPECT_THROW(player.MoveCostume(id, 0), Refusal);
    ++player.boughtBoxSlots;
    player.MoveCostume(id, 0);
    // The costume returns to its old place ahead of the later one and is not appended at the end.
    EXPECT_EQ(player.costumes.back()->id, later);
    EXPECT_TRUE(lead());
}

TEST_F(SandboxPlayer, EveryKindOfRewardArrivesWhereTheClientLooksForIt) {
    // Two copies arrive, yet their member is reported as new once; costume 1061 afterwards brings
    // no new member.
    const Given given = Give(player, {RewardType::Costume, 1060, 2});
    EXPECT_EQ(given.costumes.size(), 2);
    EXPECT_THAT(given.newMembers, ElementsAre(6));
    EXPECT_TRUE(Give(player, {RewardType::Costume, 1061}).newMembers.empty());

    // Level 0 without being a starter: a pose the player does not have to begin with, as the next
    // line confirms.
    const auto soldPose = ViewModes().Find([](const auto& row) { return row->level == 0 && !row->starter; });
    EXPECT_FALSE(Ask(API::GetDioramaItems)->userDioramastareNo.contains(soldPose->no));
    const int medals = player.medals;
    // Giving everything twice tells the kinds apart: medals add up, 2 * 5 = 10, while an outfit or
    // a pose is owned once however often it comes.
    for (int twice = 0; twice < 2; ++twice) {
        Give(player, {RewardType::Model, 103});
        Give(player, {kRoomItemReward, soldPose->no});
        Give(player, {RewardType::Item, Player::kMedalItem, 5});
    }
    EXPECT_EQ(player.medals, medals + 10);
    EXPECT_EQ(std::ranges::count(Ask(API::GetDioramaItems)->userDioramastareNo, soldPose->no), 1);
    const auto outfits = Ask(API::GetModelCostumeList, R"(,"chara_id":1)")->charaModelCostumeList;
    // Asserted rather than expected, because the next line reads both entries.
    ASSERT_EQ(outfits.size(), 2);
    EXPECT_EQ(std::pair(outfits[0]->costumeId, outfits[1]->costumeId), std::pair(101, 103));
}

TEST_F(SandboxPlayer, AMemberWhoseOutfitIsNoMoreWearsHerUsualOne) {
    // An owned outfit is worn as chosen; an id the player does not own and 0 both fall back to the
    // usual 101.
    for (const auto& [chosen, worn] : {std::pair{103, 103}, {987654, 101}, {0, 101}}) {
        player.outfits = {103};
        ById(player.members, 1)->outfit = chosen;
        EXPECT_EQ(player.Member(1)->equippedCostumeId, worn);
    }
}

TEST_F(SandboxPlayer, ACapThatWasLoweredTakesNothingBack) {
    constexpr int kBeyondAnyCap = 10'000'000;
    // Even a gain of 1 could cut a total down to its cap. Beyond the cap it has to leave the total
    // as it is, neither higher nor lower.
    player.rankExp = player.members[0]->exp = kBeyondAnyCap;
    player.GainRankExp(1);
    player.GainMemberExp(player.members[0]->id, 1);
    EXPECT_EQ(std::pair(player.rankExp, player.members[0]->exp), std::pair(kBeyondAnyCap, kBeyondAnyCap));

    Ask(API::BattleBegin, R"(,"type":1,"quest_id":1,"stage_id":1,"deck_id":1)");
    // Writing the outcome takes the place of the fight; BattleResult then settles the battle as
    // won.
    FindBattle(player, "1").outcome = Outcome::Won;
    const auto result = Ask(API::BattleResult, R"(,"battle_id":"1")")->battleResult;
    EXPECT_EQ(result->after->remainingExp, 0) << "there is no next rank";
}

TEST_F(SandboxPlayer, AGiftWaitsInTheBoxUntilItExpires) {
    const int gold = player.gold, waiting = WaitingGifts(player).size();
    Give(player, {RewardType::Gold, 0, 500}, GiftNote{"for ever", ""});
    // The third field is the gift's life in days; the gift above, which leaves it out, does not
    // expire.
    Give(player, {RewardType::Gold, 0, 900}, GiftNote{"for a day", "", 1});
    // An ordinary request goes by, and it must not pay the waiting gifts out.
    Ask(API::GetItemList);
    EXPECT_EQ(player.gold, gold);
    EXPECT_EQ(WaitingGifts(player).size(), waiting + 2);
    player.now += kDaySeconds + 1;
    // The 900 came last but has expired by a second, so the 500 now stands at the end.
    EXPECT_EQ(WaitingGifts(player).back()->reward.count, 500);
}

TEST_F(SandboxPlayer, AStagesFirstRewardIsPaidOnce) {
    std::vector<bool> paid;
    // Battles are numbered from 1 in the order they begin, so the loop can name both ahead. They
    // are fought on the same stage, and the second must pay no first reward.
    for (const char* id : {"1", "2"}) {
        Ask(API::BattleBegin, R"(,"type":1,"quest_id":1,"stage_id":1,"deck_id":1)");
        FindBattle(player, id).outcome = Outcome::Won;
        const auto reply = Ask(API::BattleResult, Format(R"(,"battle_id":"{0}")", id));
        paid.push_back(static_cast<bool>(reply->battleResult->firstStageClear));
    }
    EXPECT_THAT(paid, ElementsAre(true, false));
}

TEST_F(SandboxPlayer, AnExtremeVictoryFromTheWeekBeforeSkipsNoBoss) {
    const auto currentBoss = [this] {
        const auto stages = Ask(API::GetExtremeTop)->questStageList;
        return stages.Find([](auto& stage) { return stage->extreme->progress == R::Extreme::Progress::Current; })
            ->stageId;
    };
    // Beating boss 3 alone moves nothing, as the current boss is the first one not yet beaten.
    // Once 1 and 2 are beaten as well, 3 is passed over and 4 is next.
    RecordClear(player, FindStage(6, 3));
    EXPECT_EQ(currentBoss(), 1);
    for (const int won : {1, 2}) RecordClear(player, FindStage(6, won));
    EXPECT_EQ(currentBoss(), 4);
}

TEST_F(SandboxPlayer, AnInvitationOutlastsMidnightButTheDaysEventIsPlayedOnce) {
    // With a single member, yesterday's and today's would be the same, and the invitation would
    // prove nothing about midnight.
    ASSERT_GE(player.members.size(), 2);
    const auto accept = [this](int charaId) {
        return !IsRefused(Ask(API::BeginSuddenEvent, Format(R"(,"chara_id":{0})", charaId)));
    };
    // The day number picks the member by its remainder: with 2 members on day 7, yesterday's index
    // is 6 % 2 = 0 and today's is 1.
    const int yesterday = player.members[(player.Day() - 1) % player.members.size()]->id;
    EXPECT_FALSE(accept(99));
    EXPECT_TRUE(accept(yesterday));
    EXPECT_FALSE(accept(yesterday));
}

TEST_F(SandboxPlayer, DeedsCountForTheDayAndForEver) {
    Ask(API::LoginBonus);
    Ask(API::LoginBonus);
    EXPECT_EQ(DeedsToday(player, Deed::LogIn), 1);
    // At the next midnight the day's count starts again while the total goes on: one login before
    // and two after make 3.
    player.now = player.Midnight(1);
    EXPECT_EQ(DeedsToday(player, Deed::LogIn), 0);
    CountDeed(player, Deed::LogIn, 2);
    EXPECT_EQ(std::pair(DeedsToday(player, Deed::LogIn), DeedsEver(player, Deed::LogIn)), std::pair(2, 3));
}

TEST_F(SandboxPlayer, TheFestivalsNightComesOnceItsLanternsAreBack) {
    // Clears whole quests beforehand, so that the battle is open and the night still waits for
    // that battle alone.
    for (const int chapter : {1, 2, 15})
        for (const auto& stage : FindQuest(chapter).stages) RecordClear(player, *stage);
    const StageRow &battle = FindStage(5, 2), &night = FindStage(5, 6);
    EXPECT_TRUE(IsUnlocked(player, battle));
    EXPECT_FALSE(IsUnlocked(player, night));
    RecordClear(player, battle);
    EXPECT_TRUE(IsUnlocked(player, night));
}

TEST_F(SandboxPlayer, TheVoteIsUnderWayAtFirstSightAndThenRunsOut) {
    const VoteCalendar vote = TheVote(player);
    std::set<int> states;
    for (const auto& period : vote.periods) {
        // Gives 0 before the period, 1 within it and 2 after it, with the first and last moments
        // counted as within. The set must end up with all three, so the vote shows past, open and
        // coming periods at once.
        states.insert((player.now >= period->begin) + (player.now > period->end));
        if (period->IsOpen(player.now)) continue;
        EXPECT_THROW(CastVotes(player, vote.groupId, period->id, 1, 1), Refusal);
    }
    EXPECT_THAT(states, ElementsAre(0, 1, 2));

    const int contest = OpenRoomContest(player);
    EXPECT_THROW(CastVotes(player, vote.groupId, contest, 1, -1), Refusal);
    // Votes for the same entry add up in one ballot, 2 + 3 = 5, and the refused -1 has left no
    // trace in it.
    for (const int votes : {2, 3}) CastVotes(player, vote.groupId, contest, 1, votes);
    EXPECT_EQ(BallotsOf(player).at(0)->votes, 5);

    Ask(API::GetItemList);
    player.now = vote.end + 1;
    // Just past the end the calendar must still be the old one; a fresh one would open the vote
    // again.
    EXPECT_EQ(TheVote(player).end, vote.end);
    EXPECT_EQ(OpenRoomContest(player), 0);
}

TEST_F(SandboxPlayer, TheMastersFitTheScreensThatReadThem) {
    using Const::ItemType;
    const Master& master = Master::Get();
    for (const auto& item : master.items) {
        const auto type = ItemType(item->type);
        const bool givesExp = type == ItemType::Gift || type == ItemType::Comp;
        // The tabs run from 0 to 6 without 5. An item outside them would have no place to appear,
        // unless its display of 1 exempts it.
        const bool hasTab = item->category >= 0 && item->category <= 6 && item->category != 5;
        EXPECT_TRUE(item->display == 1 || hasTab) << item->name;
        EXPECT_EQ(item->category == 0, type == ItemType::LimitbreakCos) << item->name;
        // Exp above 0 goes with gifts and comps and with no other type; a skill power-up may have
        // it or not.
        EXPECT_TRUE(type == ItemType::SkillPowerUp || givesExp == (item->exp > 0)) << item->name;
        EXPECT_FALSE(item->displayEnd.empty()) << item->name;
    }
    // The bag offers only the first conversion of each limit-break item.
    std::set<int> sources, numbers;
    for (const auto& row : master.itemExchanges) {
        // insert reports false for an id it has seen, so a second conversion of the same item
        // fails here.
        EXPECT_TRUE(sources.insert(row->srcItemId).second) << row->srcItemId;
        EXPECT_EQ(ItemType(ById(master.items, row->srcItemId)->type), ItemType::LimitbreakCos);
    }
    const auto viewModes = Ask(API::GetMiruModeMaster, R"(,"master_id":45)")->staresMaster;
    for (const auto& row : viewModes) EXPECT_TRUE(numbers.insert(row->no).second) << row->no;
    // A row has to exist under the member's own id, besides the numbers being unique.
    for (const auto& member : master.members) EXPECT_TRUE(ById(viewModes, member->id)) << member->name;
}

}  // namespace
}  // namespace sandbox
