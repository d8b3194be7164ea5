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

using Const::RewardType;

/// Names no row of any data file.
constexpr int kGone = 9999;

class ChangedContent : public SandboxPlayer {
protected:
    bool CanFightAnew() {
        return !IsRefused(Ask(API::BattleBegin, R"(,"type":1,"quest_id":1,"stage_id":1,"deck_id":1)"));
    }
};

TEST_F(ChangedContent, NothingUnknownGetsIntoAnAccount) {
    player.State<SavedGifts>();
    const std::string before = player.Save();
    for (const auto type : {RewardType::Item, RewardType::Costume, RewardType::Model, kRoomItemReward, RewardType{7}}) {
        EXPECT_THROW(Give(player, {type, kGone}), engine::LoadError);
        EXPECT_THROW(Give(player, {type, kGone}, GiftNote{"", ""}), engine::LoadError);
        EXPECT_TRUE(player.Save() == before) << int(type);
    }
}

TEST_F(ChangedContent, AGiftThatIsGoneLeavesTheOthersInTheBox) {
    const int known = Ask(API::GetHome)->homeData->giftCount;
    auto& saved = player.State<SavedGifts>();
    for (const std::int64_t receivedAt : {std::int64_t{0}, player.now})
        *saved.gifts.AddNew() = {
            .id = ++saved.lastId, .reward = {RewardType::Item, kGone}, .title = "", .receivedAt = receivedAt};
    EXPECT_EQ(Ask(API::GetHome)->homeData->giftCount, known);
    const auto box = Ask(API::GiftBox)->giftBox;
    EXPECT_EQ(std::pair(box->gifts.size(), box->history.size()), std::pair(known, 0));
    EXPECT_TRUE(IsRefused(Ask(API::GetGift, Format(R"(,"ids":[{0}])", player.State<SavedGifts>().lastId))));
    EXPECT_EQ(player.State<SavedGifts>().gifts.size(), known + 2) << "it may come back";
}

TEST_F(ChangedContent, WhatIsGoneStandsInNobodysWay) {
    player.items.AddNew()->itemId = kGone;
    EXPECT_EQ(Ask(API::GetItemList, R"(,"type":2)")->status->code, "SB-0");

    const Player other = game.Seed(false);
    game.Edit(other.userId, [](Player& owner) { owner.costumes[0]->costumeId = kGone; });
    const auto seen = Ask(API::SearchDioramaUser, Format(R"(,"invitation_id":"{0}")", other.invitationId))->dioramaUser;
    EXPECT_EQ(Master::Get().Costume(seen->iconId).charaId, other.partner);
}

TEST_F(ChangedContent, ABattleThatCannotGoOnIsDropped) {
    constexpr void (*kLosses[])(SavedBattle&) = {
        [](SavedBattle& battle) { battle.questId = kGone; },
        [](SavedBattle& battle) { battle.stageId = kGone; },
        [](SavedBattle& battle) { battle.wave = kGone; },
        [](SavedBattle& battle) { battle.fight.fighters[0]->id = kGone; },
        [](SavedBattle& battle) { battle.fight.fighters.back()->skills[0]->id = kGone; },
    };
    for (const auto lose : kLosses) {
        ASSERT_TRUE(CanFightAnew());
        EXPECT_EQ(Ask(API::GetUsedDecks)->userDeckList.size(), 1);
        lose(*BattlesOf(player).back());
        EXPECT_TRUE(Ask(API::GetUsedDecks)->userDeckList.empty());
        EXPECT_FALSE(Ask(API::GetQuestStageList, R"(,"quest_id":1)")->unfinishedBattle);
    }
}

TEST_F(ChangedContent, SoIsAMapRunWithItsBattle) {
    constexpr void (*kLosses[])(MapRun&, PanelBattle&) = {
        [](MapRun& run, PanelBattle&) { run.questId = kGone; },
        [](MapRun& run, PanelBattle&) { run.board = kGone; },
        [](MapRun& run, PanelBattle&) { run.row = kGone; },
        [](MapRun& run, PanelBattle&) { run.teams[0]->members[3]->costume->costumeId = kGone; },
        [](MapRun&, PanelBattle& battle) { battle.wave = kGone; },
        [](MapRun&, PanelBattle& battle) { battle.fight.enemies[0]->row->monster = kGone; },
        [](MapRun&, PanelBattle& battle) { battle.fight.members[0]->skills[0]->id = kGone; },
    };
    const auto quest = Quests().Find([](const auto& row) { return row->stages[0]->type == Const::StageType::Map; });
    const Player veteran = game.Seed(true);
    for (const auto lose : kLosses) {
        player = veteran;
        player.sessionId = "open";
        BeginRun(player, *quest->stages[0], 1, "rival-1");
        Ask(API::MapMove, R"(,"row":1,"col":0,"type":[4])");
        const auto fight = Ask(API::BattleBegin, Format(R"(,"type":{0},"wave_group_id":1,"wave_group_no":0)",
                                                        int(BattleBeginRequest::BattleType::MapBegin)));
        ASSERT_TRUE(fight->battleBegin);
        lose(*RunOf(player), *LatestPanelBattle(player));

        const auto resumed =
            Ask(API::BattleBegin, Format(R"(,"type":{0},"battle_id":"{1}")",
                                         int(BattleBeginRequest::BattleType::Resume), fight->battleBegin->battleId));
        EXPECT_EQ(resumed->battleBegin->status, R::BattleBegin::Status::Lose);
        EXPECT_FALSE(Ask(API::GetQuestStageList, R"(,"quest_id":1)")->unfinishedBattle);
        EXPECT_TRUE(CanFightAnew());
    }
}

TEST_F(ChangedContent, AVictoryPaysTheDropsThatAreLeft) {
    ASSERT_TRUE(CanFightAnew());
    SavedBattle& battle = *BattlesOf(player).back();
    battle.outcome = Outcome::Won;
    battle.drops = {MakeRef<RewardRow>(RewardRow{RewardType::Item, kGone}),
                    MakeRef<RewardRow>(RewardRow{RewardType::Gold, 0, 500})};
    const int gold = player.gold;
    Ask(API::BattleResult, R"(,"battle_id":"1")");
    EXPECT_EQ(player.gold, gold + 500);
    EXPECT_EQ(player.ItemCount(kGone), 0);
}

TEST_F(ChangedContent, WithoutRewardsThereIsNoLoginBonus) {
    const auto file =
        std::ranges::find(ListedDataFiles(), std::string_view("login_bonus"), [](const auto& one) { return one.name; });
    auto rewards = static_cast<const R::LoginBonusData*>(file->read())->rewards;
    const auto sample = std::exchange(rewards.Edit(), {});
    const auto bonus = Ask(API::LoginBonus)->loginBonus;
    rewards.Edit() = sample;
    EXPECT_EQ(std::pair(bonus->get, bonus->loginBonusDataList.size()), std::pair(1, 0));
}

TEST_F(ChangedContent, WithoutRankingRewardsTheNextWeekBeginsAllTheSame) {
    RecordClear(player, *ExtremeQuest().stages[0]);
    player.now += 7 * kDaySeconds;
    auto rewards = RankingRewards();
    const auto sample = std::exchange(rewards.Edit(), {});
    EXPECT_NO_THROW(RenewExtremeQuest(player));
    rewards.Edit() = sample;
    EXPECT_EQ(ExtremePoints(player), 0);
}

TEST_F(ChangedContent, APrizeBoxThatNoLongerFitsBeginsAnew) {
    const auto lottery = TheLotteries().lotteries.Find([](const auto& row) { return !row->boxes.empty(); });
    const std::string key = std::to_string(lottery->id);
    for (const char* drawn : {"[9999]", "[0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0,0]"}) {
        player.savedTopics["lotteries"] = Format(R"({{"boxes":{{"{0}":{{"index":9999,"drawn":{1}}}}}}})", key, drawn);
        const auto shown = Ask(API::LotTop)->lotTop->lotParamDictionary[key];
        EXPECT_EQ(std::pair(shown->boxNo, shown->boxPlayCount), std::pair(lottery->boxes.size(), 0));
    }
}

TEST_F(ChangedContent, ANewMemberNeedsOnlyOneCostume) {
    constexpr int kNewcomer = 7, kCard = 1070;
    // These are the server's own lists.
    auto members = Master::Get().members;
    auto costumes = Master::Get().costumes;
    (*members.AddNew() = *members[0]).id = kNewcomer;
    (*costumes.AddNew() = *costumes[0]).id = kCard;
    costumes.back()->charaId = kNewcomer;

    player.AddCostume(kCard);
    EXPECT_FALSE(
        Ask(API::GetMemberDetails, Format(R"(,"chara_id":{0})", kNewcomer))->memberDetails->levelBonusList.empty());
    EXPECT_EQ(Ask(API::GetVoteTop, R"(,"group_id":1)")->voteData->rankingList.size(), members.size());
    members.Edit().pop_back();
    costumes.Edit().pop_back();
}

}  // namespace
}  // namespace sandbox
