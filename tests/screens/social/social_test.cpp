/*
 * Plays the challenge, friend, invitation and vote screens on a fresh account, and checks the
 * sorting and ranking rules of the vote on hand-written records. The screen tests alter or refuse
 * chosen server replies, then look at what is shown, what reached GameData and how many requests
 * were sent. An altered reply changes only what the client is told, while the server's own state
 * moves on as usual, and some tests build on that difference. Changes and failures are queued just
 * before the step that uses them up.
 */
#include "app/now_loading.h"
#include "data/api.h"
#include "data/game_data.h"
#include "data/item_util.h"
#include "data/local_date_time.h"
#include "data/records.h"
#include "sandbox/server/deeds.h"
#include "screens/social/challenge.h"
#include "screens/social/friend_list.h"
#include "screens/social/vote_dialogs.h"
#include "screens/social/vote_rules.h"
#include "screens/social/vote_select.h"
#include "stage/controller/performer.h"
#include "stage/dvn/dvn.h"
#include "tests/support/game_test.h"
#include "ui/staging/script_driver.h"

namespace {

using engine::Scene;
using NetworkConst::API;
using testing::ElementsAre;
using R = OrsolResponse;
using ChallengeType = ChallengeArgments::ChallengeType;

class SocialTest : public GameTest {
protected:
    // The fresh account has to come before the login, so that the session is loaded from it.
    void SetUp() override { Play("account fresh\ninclude include/login.steps"); }
    void Amend(API api, std::function<void(R&)> amend) { driver.Server().TheGame().AmendNext(api, std::move(amend)); }
    static bool CanPress(std::string_view name) { return Scene::Find(name)->Get<Button>()->interactable; }
    // Matches the end of each recorded call, so whatever precedes the path does not matter. The
    // count covers the whole history of the driver, not just the last step.
    int Calls(std::string_view path) const {
        return std::ranges::count_if(driver.History(), [=](const auto& call) { return call.ends_with(path); });
    }

    void OpenChallenges(ChallengeType type, int scheduleId = 0) {
        // The scene takes its request from these static fields, so both are set before the goto.
        // Writing scheduleId each time also clears what an earlier call left there.
        ChallengeArgments::RequestChallengeType = type;
        ChallengeArgments::RequestScheduleId = scheduleId;
        Play("goto CHALLENGE\nframes 30");
    }
    // Waits for the help popup before closing popups; closing earlier could miss it and leave it
    // over the buttons.
    void OpenVote() { Play("tap voteDrawGroup\nwait-text \"ヘルプ\"\ninclude include/close_popups.steps"); }
    // Goes on from the vote top through the choice of a member to the list of periods, and returns
    // once its first banner is there.
    void OpenPeriods() {
        OpenVote();
        Play("tap \"投票する\"\ntap CharaSelectWindow/CharaIcon @2\ntap \"決定\"\nwait-text plates0/banner");
    }
};

TEST_F(SocialTest, TheChallengesOpenAtTheRequestedScheduleOrTheDailyOne) {
    struct Case {
        ChallengeType type;
        int scheduleId;
        std::vector<int> ended;
        const char *tab, *shown;
    };
    // Schedules 3 and 4 are events. While both run their tabs are Event1 and Event2; when one is
    // gone the other's tab is plain Event. A request for an ended event or beginner schedule falls
    // back to Daily, even when Daily is empty too. Diorama differs: its tab stays selected with
    // nothing in it.
    const Case cases[] = {{ChallengeType::Event, 0, {}, "Event1", "人気投票へようこそ"},
                          {ChallengeType::Event, 4, {}, "Event2", "星祭りに出かけよう"},
                          {ChallengeType::Event, 0, {3}, "Event", "星祭りに出かけよう"},
                          {ChallengeType::Event, 4, {4}, "Daily", "ログインしよう"},
                          {ChallengeType::Beginner, 0, {2}, "Daily", "ログインしよう"},
                          {ChallengeType::Beginner, 0, {1, 2}, "Daily", "開催中のチャレンジはありません"},
                          {ChallengeType::Diorama, 3, {5}, "Diorama", "開催中のチャレンジはありません"}};
    for (const Case& each : cases) {
        // An ended schedule is imitated by dropping its rows from the reply. The lambda refers to
        // the loop's case, which works because the reply arrives within the same round.
        Amend(API::GetChallenges, [&](R& reply) {
            reply.challenges.RemoveIf([&](const auto& row) { return std::ranges::count(each.ended, row->scheduleId); });
        });
        OpenChallenges(each.type, each.scheduleId);
        Play(Format("wait-text \"{0}\"", each.shown));
        const auto tabs = Find<TabBar>();
        EXPECT_EQ(tabs->Tab(tabs->Selected())->GetNode().Name(), each.tab);
    }
}

TEST_F(SocialTest, ATabThatIsHiddenWhenAnEventEndsIsNotSelected) {
    OpenChallenges(ChallengeType::Event, 3);
    // Queued after the screen has opened, or the first fetch would use it up. Claiming the reward
    // fetches the list again, now without schedule 4, so the selected Event1 tab vanishes and the
    // selection has to move to Event.
    Amend(API::GetChallenges,
          [](R& reply) { reply.challenges.RemoveIf([](const auto& row) { return row->scheduleId == 4; }); });
    Play("tap plates0/button\ntap \"OK\"\nwait-no-text Event1");
    const auto tabs = Find<TabBar>();
    EXPECT_EQ(tabs->Tab(tabs->Selected())->GetNode().Name(), "Event");
}

TEST_F(SocialTest, RewardsOfEveryKindReachTheSessionAndThePageStays) {
    // The deeds are counted on the server before the screen asks for the challenges, so the list
    // arrives with them already fulfilled.
    driver.EditPlayer([](sandbox::Player& player) {
        using enum sandbox::Deed;
        for (const auto deed :
             {ClearStage, BorrowSupporter, ReceiveGift, DrawLottery, EditTeam, GiveMemberGift, VisitRoom})
            CountDeed(player, deed, 10);
    });
    // A copy of the record, not a reference: the claim changes GameData::userData, and the old
    // gold is needed for comparison.
    const R::UserData before = *GameData::userData;
    const int costumes = GameData::userCostumeList.size();
    OpenChallenges(ChallengeType::Beginner);
    Play("tap nextButton\ntap recieveButton\nwait-text \"チャレンジ達成報酬\"");
    EXPECT_EQ(GameData::userData->gold, before.gold + 5000);
    EXPECT_EQ(GameData::userCostumeList.size(), costumes + 1);
    EXPECT_EQ(ItemUtil::GetUserItemCount(300), 5);
    Play("tap \"OK\"\nwait-text \"受取済み\"");
    // Pages count from 0, so this is the second page, where the claim was made.
    EXPECT_EQ(Find<ChallengeListContents>()->CurrentPage(), 1);
    EXPECT_FALSE(CanPress("recieveButton"));

    Play("tap Diorama\ntap plates0/button\nwait-text \"風船\"\nframes 20");
    EXPECT_TRUE(GameData::userDioramaStareNo.contains(10507));
}

TEST_F(SocialTest, AnEmptyRewardLeavesTheListAsItIsAndARefusedOneFetchesItAnew) {
    OpenChallenges(ChallengeType::Daily);
    // The server grants the reward but the client sees an empty list, so no reward popup opens and
    // nothing is fetched again. The second tap then asks for a reward already taken; it is
    // refused, and closing that message brings the second /getChallenges.
    Amend(API::GetChallengeReward, [](R& reply) { reply.challengeReward.clear(); });
    Play("tap plates0/button\nframes 30\nexpect-no-text \"チャレンジ達成報酬\"");
    EXPECT_EQ(Calls("/getChallenges"), 1);
    Play("tap plates0/button\nwait-text \"受け取れる報酬がありません。\"\ntap \"OK\"\nframes 20");
    EXPECT_EQ(Calls("/getChallenges"), 2);
    EXPECT_FALSE(NowLoading::Instance()->IsOpen());
}

TEST_F(SocialTest, FriendsAreSortedOnlyByOkAndTheirNamesArePlain) {
    Amend(API::GetFriendList, [](R& reply) {
        reply.friendList->friends.front()->name = "<b>アオイ";
        // 100 requests are one more than the badge can write out, so it reads 99＋.
        reply.friendList->requests = std::vector(100, reply.friendList->requests.front());
    });
    Play("goto FRIENDLIST\nwait-text \"99＋\"\ntap sortButton\ntap priorityToggles1\ntap \"キャンセル\"\nframes 20");
    // The toggle is only a choice within the dialog. Cancelling must leave the stored sort order
    // as it was; only OK applies it.
    EXPECT_EQ(GameData::friendSortArgments.PriorityFlag, Const::PriorityFlags::Rank);
    Play("tap nextButton\ntap sortButton\ntap priorityToggles1\ntap \"OK\"\nframes 20");
    // The tag in the name is shown as typed and not taken as markup.
    EXPECT_EQ(TextOf("plates0/userName"), "<b>アオイ");
}

TEST_F(SocialTest, TheIdScreensCopyPlainDigitsAndAPostOpensWhateverTheReward) {
    const std::string id = GameData::userData->invitationId;
    Play(Format("goto FRIENDINVITAION\ntap \"コピー\"\nexpect-clipboard \"{0}\"\ntap \"OK\"", id));
    // Each round types at the end of what is already in the field. Counting digits alone it holds
    // 8, then 9, then 10, and only 9 digits enable the button.
    for (const auto& [typed, usable] : {std::pair("1234-5678", false), {"9", true}, {"0", false}}) {
        Play(Format("tap inputField\nkey End\ntype \"{0}\"", typed));
        EXPECT_EQ(CanPress("okButton"), usable) << typed;
    }

    // The post opens its address even though the bonus request is refused.
    Play(Format("fail /getTweetBonus code 430\ntap TweetButton\nexpect-url \"{0}\"\ntap \"OK\"", id));
    Play("expect-no-text goTweetedMark\ntap TweetButton\ntap \"OK\"\ntap TweetButton\nframes 20");
    // Three posts make two requests: the refused one and the one that succeeds. Once the bonus is
    // received, a further post no longer asks for it.
    EXPECT_EQ(Calls("/getTweetBonus"), 2);
}

TEST_F(SocialTest, OpenPeriodsComeFirstWhateverTheirIds) {
    // The dates lie so far apart that 601 and 101 count as open, 9 and 2 as still to come and 1 as
    // over. The open ones are listed with rising ids, the others after them as 9, 2, 1.
    const auto periods = record::FromJson<RefList<R::VoteGroup>>(R"([
        {"id": 1, "begin_date": "2001-01-01 00:00:00", "publicity_end_date": "2002-01-01 00:00:00"},
        {"id": 9, "begin_date": "2098-01-01 00:00:00", "publicity_end_date": "2099-01-01 00:00:00"},
        {"id": 2, "begin_date": "2098-01-01 00:00:00", "publicity_end_date": "2099-01-01 00:00:00"},
        {"id": 601, "begin_date": "2001-01-01 00:00:00", "publicity_end_date": "2099-01-01 00:00:00"},
        {"id": 101, "begin_date": "2001-01-01 00:00:00", "publicity_end_date": "2099-01-01 00:00:00"}])");
    std::vector<int> ids;
    for (const auto& period : VoteRules::SortedPeriods(periods)) ids.push_back(period->id);
    EXPECT_THAT(ids, ElementsAre(101, 601, 9, 2, 1));
}

TEST(VoteRanking, EqualTotalsShareAPlaceInTheServersOrder) {
    const auto entries = record::FromJson<RefList<R::VoteRanking>>(R"([
        {"chara_id": 1, "vote_group": [{"point": 10, "term_type": 1}]},
        {"chara_id": 2, "vote_group": [{"point": 30, "term_type": 2}]},
        {"chara_id": 3, "vote_group": [{"point": 20, "term_type": 1}, {"point": 30, "term_type": 2}]},
        {"chara_id": 4, "vote_group": [{"point": 30, "term_type": 1}]}])");
    using Line = std::array<int, 3>;
    const auto lines = [&](VoteRules::Filter filter) {
        std::vector<Line> all;
        for (const auto& row : VoteRules::Ranked(entries, filter)) all.push_back({row->rank, row->charaId, row->point});
        return all;
    };
    // Member 3 adds up both terms, 20 + 30 = 50. Members 2 and 4 tie at 30 and share place 2 in
    // the order sent, and the next place is 4, not 3.
    EXPECT_THAT(lines(VoteRules::Filter::All),
                ElementsAre(Line{1, 3, 50}, Line{2, 2, 30}, Line{2, 4, 30}, Line{4, 1, 10}));
    // Only points of term 1 count here. Member 2 has none but stays in the list with 0.
    EXPECT_THAT(lines(VoteRules::Filter::First),
                ElementsAre(Line{1, 4, 30}, Line{2, 3, 20}, Line{3, 1, 10}, Line{4, 2, 0}));
}

TEST_F(SocialTest, SpentTicketsAreGoneEvenIfTheRefreshFails) {
    // The tickets are given on the server side, so the restart and login are needed to bring them
    // into the session.
    Play("give 520 30\nrestart\ninclude include/login.steps");
    OpenPeriods();
    Play("tap plates1/bannerButton\nwait-text \"投票する数\"");
    EXPECT_FALSE(Find<VoteItemWindow>()->GetButton(Orsol::UI::ButtonType::OK)->Interactable());
    // The typed 50 is cut to the 30 tickets held, and one step down makes 29.
    Play("tap \"キャンセル\"\ntap plates0/bannerButton\ntap inputField\nkey SelectAll\ntype \"50\"\ntap decButton");
    Play(
        "fail /getItemList code 430\ntap VoteItemWindow/DialogPositiveButton\ntap \"OK\"\nwait-text "
        "\"29票を投票しました\"");
    // 30 - 29 = 1 although the item list could not be fetched, so the count must come from
    // deducting the spent tickets, not from the refresh.
    EXPECT_EQ(TextOf(*Find<VotePlate>(), "countText"), "1");
    EXPECT_FALSE(NowLoading::Instance()->IsOpen());
}

TEST_F(SocialTest, APeriodThatClosesOnScreenTakesNoTap) {
    // The list is drawn while the period is open and the clock moves afterwards, so the tap itself
    // has to check the time again.
    OpenPeriods();
    Play("pass-time 1209600\ntap plates0/bannerButton\nframes 20\nexpect-no-text \"投票する数\"");
}

TEST_F(SocialTest, AHiddenRankingCannotBeOpened) {
    // A null list means that no ranking is given: a notice takes the place of the points and the
    // button is disabled.
    Amend(API::GetVoteTop, [](R& reply) { reply.voteData->rankingList = nullptr; });
    OpenVote();
    Play("wait-text noRankingObjects0\nexpect-no-text \"pt\"\nshot vote_hidden_ranking");
    EXPECT_FALSE(CanPress("rankingButton"));
}

TEST_F(SocialTest, TheVoteTopNamesTheLeaderFirst) {
    OpenVote();
    Play("wait-text rankingPlate0");
    const auto points = [](int place) {
        // Takes the digits before "pt" so that totals compare as numbers; as text, 9 would rank
        // above 10.
        return engine::ParseInt(engine::Split(TextOf(Format("rankingPlate{0}/rankPoint", place)), "pt").front());
    };
    for (int place = 1; place < 6; ++place) EXPECT_GE(points(place - 1), points(place)) << place;
}

TEST_F(SocialTest, AFilterWhoseRequestIsRefusedDoesNotTakeEffect) {
    Play("pass-time 1209600");  // by then the first half has ended
    OpenVote();
    // groupTitles2 is there only while the filter covers all periods. After the refusal the
    // display is switched, and the title must still be there. The same tap without a failure then
    // makes it go.
    Play(R"(tap rankingButton
            wait-text groupTitles2
            fail /getVoteRanking code 430
            tap "前半戦"
            tap "OK"
            tap "表示切替:投票数"
            expect-text groupTitles2
            tap "前半戦"
            wait-no-text groupTitles2)");
}

TEST_F(SocialTest, TheRankingSurvivesExtraPeriodsAndLeavesThePartnerStaged) {
    Amend(API::GetVoteRanking, [](R& reply) {
        // Appending the list to itself gives every entry twice as many periods, enough to fill a
        // fifth column.
        for (const auto& entry : reply.voteRankingList) entry->rankingGroupList.Append(entry->rankingGroupList);
    });
    OpenVote();
    Play("tap rankingButton\nwait-text plates0/pointColumns4\nexpect-no-text \"前半戦\"\nshot vote_five_periods");
    Play("tap BackButton\nwait-text \"現在のランキング\"");
    // Coming back from the ranking must find the partner still staged in her bank, not cleared or
    // replaced by another member.
    const auto partner =
        dvn::Stage().GetComponent<orsol::controller::Performer>(StagedMember::kPartnerBank, dvn::Type::Chara);
    EXPECT_EQ(partner->ID(), StagedMember::PartnerId());
}

}  // namespace
