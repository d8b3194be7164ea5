/*
 * Checks challenges, friends, gifts and votes on one account, calling the endpoints in process.
 * Tests prepare `player` directly, by counting deeds or adding items, because the next Ask saves
 * it; afterwards they read the reply or the reloaded `player`. Some steps call server functions
 * such as CatchUpWithFriends on `player` without a request.
 */
#include "data/api.h"
#include "data/records.h"
#include "sandbox/server/deeds.h"
#include "sandbox/server/friends.h"
#include "sandbox/server/rewards.h"
#include "sandbox/server/vote_calendar.h"
#include "tests/sandbox/player_test.h"

namespace sandbox {
namespace {

using testing::ElementsAre;

class SandboxSocial : public SandboxPlayer {
protected:
    Ref<R> AboutPlayer(API api, std::string_view id, int requestType = 0) {
        return Ask(api, Format(R"(,"invitation_id":"{0}","request_type":{1})", id, requestType));
    }
    // Gives the number of rewards received, 0 if nothing was due. An `id` of -1 asks for all that
    // are due in the schedule.
    int Receive(int id, int scheduleId) {
        return Ask(API::GetChallengeReward, Format(R"(,"id":{0},"schedule_id":{1})", id, scheduleId))
            ->challengeReward.size();
    }
    int VotesCast() { return DeedsEver(player, Deed::Vote); }
};

TEST_F(SandboxSocial, AChallengePaysOnceAndOnlyWhenDone) {
    CountDeed(player, Deed::WinBattle, 4);
    const auto first = Ask(API::GetChallenges)->challenges.front()->achievements.front();
    EXPECT_EQ(std::pair(first->id, first->currentProgress), std::pair(102, 1));

    const int gems = player.gems;
    // In turn: a task not yet done, a finished one under the wrong schedule, the right claim, the
    // same again, and all that is left. Only the third pays, hence 2 gems in all.
    EXPECT_EQ(Receive(107, 1), 0);
    EXPECT_EQ(Receive(102, 2), 0);
    EXPECT_EQ(Receive(102, 1), 1);
    EXPECT_EQ(Receive(102, 1), 0);
    EXPECT_EQ(Receive(-1, 1), 0);
    EXPECT_EQ(player.gems, gems + 2);
}

TEST_F(SandboxSocial, EveryTaskCanBeReceivedAndTheBeginnersThenLeave) {
    // 99 of each deed is enough for every task. A deed numbered after BuyRoomItem would be left
    // out here.
    for (int deed = 1; deed <= int(Deed::BuyRoomItem); ++deed) CountDeed(player, Deed(deed), 99);
    const auto schedules = Ask(API::GetChallenges)->challenges;
    for (const auto& schedule : schedules) EXPECT_EQ(Receive(-1, schedule->scheduleId), schedule->achievements.size());

    EXPECT_EQ(Ask(API::GetChallenges)->challenges.size(), schedules.size() - 1);
    player.GainRankExp(9999);
    const auto home = Ask(API::GetHome)->homeData;
    EXPECT_EQ(home->canReceiveChallengeRewards, 0);
    EXPECT_EQ(home->receivedBeginnerStep, 0);
}

TEST_F(SandboxSocial, SupportersFollowTheFriendList) {
    AboutPlayer(API::Friend, "900000001", 4);
    AboutPlayer(API::Friend, "900000006", 2);
    AboutPlayer(API::Friend, "900000007", 1);  // has asked already
    AboutPlayer(API::Friend, "900000003", 2);  // has not
    std::vector<int> flags;
    const auto reply = Ask(API::GetSupportList, R"(,"offset":0,"length":10)");
    for (const auto& user : reply->supporterList->users) flags.push_back(user->friendFlag);
    EXPECT_THAT(flags, ElementsAre(1, 0, 1, 0, 0, 0, 1, 1, 0, 1));
}

TEST_F(SandboxSocial, RequestsStopAtTheFriendLimit) {
    // Twenty requests are more than the limit allows. Friends and open requests count towards it
    // together.
    for (int rival = 20; rival < 40; ++rival) AboutPlayer(API::Friend, Rival(rival).invitationId, 1);
    AboutPlayer(API::Friend, "900000006", 2);
    EXPECT_EQ(FriendsOf(player).size() + player.State<FriendRequests>().rivals.size(), FriendLimit(1));
}

TEST_F(SandboxSocial, ASupportIsReturnedOnceWhereverTheClockGoes) {
    const std::int64_t start = player.now;
    const int points = player.friendPoints;
    CountDeed(player, Deed::BorrowSupporter);
    std::vector<int> told;
    // Nothing is due on the day of the support itself. The next day tells of 10 points, and since
    // GetHome is not reached, they are told again even with the clock set back. After GetHome the
    // same day tells of nothing, and the points have been paid once.
    for (const auto& [day, reachesHome] : {std::pair(0, true), {1, false}, {0, true}, {1, true}}) {
        R::LoginData login;
        player.now = start + day * kDaySeconds;
        CatchUpWithFriends(player, login);
        told.push_back(login.getFriendPoint);
        if (reachesHome) Ask(API::GetHome);
    }
    EXPECT_THAT(told, ElementsAre(0, 10, 10, 0));
    EXPECT_EQ(player.friendPoints, points + 10);
}

TEST_F(SandboxSocial, AnInvitationRewardsBothAccountsOnceAndAPostItsAuthor) {
    const Player inviter = game.Seed(false);
    EXPECT_EQ(AboutPlayer(API::FriendInvite, player.invitationId)->invalid, 1);
    EXPECT_EQ(AboutPlayer(API::FriendInvite, inviter.invitationId)->invalid, 0);
    EXPECT_EQ(AboutPlayer(API::FriendInvite, "900000002")->invalid, 2);
    EXPECT_EQ(Ask(API::GetTweetBonus)->invalid, 0);
    EXPECT_EQ(Ask(API::GetTweetBonus)->invalid, 1);
    EXPECT_EQ(WaitingGifts(player).size(), 2);

    // The server has changed the stored account since `inviter` was copied, so it is loaded
    // afresh; Ask would otherwise save the old copy over the invitation.
    game.Edit(inviter.userId, [&](Player& saved) { player = saved; });
    player.sessionId = "open";
    EXPECT_EQ(Ask(API::GetFriendList)->friendList->inviteCount, 1);
    EXPECT_EQ(WaitingGifts(player).size(), 1);
}

TEST_F(SandboxSocial, VotesNeedAnOpenPeriodAndItsTickets) {
    player.AddItem(520, 5);
    // With five tickets, only the last request counts: period 2 is open, but 6 is more than there
    // are and -1 is no count, while the other periods take no votes now. That leaves 4 votes and 1
    // ticket.
    for (const auto& [period, count] : {std::pair(1, 1), {2, 6}, {2, -1}, {3, 1}, {9, 1}, {2, 4}})
        Ask(API::SendVote, Format(R"(,"group_id":1,"id":{0},"chara_id":3,"count":{1})", period, count));
    EXPECT_EQ(VotesCast(), 4);
    EXPECT_EQ(player.ItemCount(520), 1);
}

TEST_F(SandboxSocial, TheVotesChallengesGiveNoTicketThatCannotBeSpentToItsEnd) {
    const VoteCalendar vote = TheVote(player);
    const auto schedules = Ask(API::GetChallenges)->challenges;
    const auto its = schedules.Find([&](const auto& schedule) { return schedule->scheduleId == vote.challenges; });
    for (const auto& task : its->achievements) {
        const auto& ticket = task->reward->item;
        const auto takes = [&](const auto& period) { return period->itemId == ticket->itemId; };
        // A reward without an item passes. Otherwise the last period that takes the ticket must
        // still be open when the vote ends.
        EXPECT_TRUE(!ticket || vote.periods.Where(takes).back()->IsOpen(vote.end)) << task->name;
    }
}

TEST_F(SandboxSocial, EachPostedVoteEarnsOneMoreByAShare) {
    player.savedTopics["social_link"] = R"({"linked": true})";
    const auto share = [&](int charaId) {
        Ask(API::TweetDiorama, Format(R"(,"group_id":1,"id":3,"chara_id":{0})", charaId));
    };
    share(2);
    EXPECT_EQ(VotesCast(), 0);
    // In the first round the post gives 1 vote, sharing another character adds none, sharing the
    // right one makes 2, and repeating it changes nothing. The second round goes from 3 to 4 in
    // the same way.
    for (const int total : {2, 4}) {
        VoteWithPost(player, 1, OpenRoomContest(player), 2);
        share(3);
        EXPECT_EQ(VotesCast(), total - 1);
        share(2);
        share(2);
        EXPECT_EQ(VotesCast(), total);
    }
}

}  // namespace
}  // namespace sandbox
