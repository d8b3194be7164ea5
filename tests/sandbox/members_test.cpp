/*
 * Sends member and exchange requests to the sandbox server from a running game and checks the
 * answers and the player behind them. The tests combine three means: Play runs scripted steps, Ask
 * sends one request and waits for its answer, and EditPlayer reads or changes the server's player
 * in between. Time is moved by script as well, so what a request is granted depends on the
 * requests and waits before it.
 */
#include "data/records.h"
#include "net/collection_endpoints.h"
#include "net/member_endpoints.h"
#include "sandbox/server/endpoint.h"
#include "sandbox/server/map_run.h"
#include "sandbox/server/stages.h"
#include "tests/support/game_test.h"

namespace {

using sandbox::Player;
using namespace NetworkAPI;
using Send = std::function<void(ResponseCallback)>;

/// Requests that the screens would not send, from a veteran's session.
class MemberEndpoints : public GameTest {
protected:
    void SetUp() override { Play("include include/veteran.steps"); }

    ResponseData Ask(const Send& send) {
        std::optional<ResponseData> answer;
        // The callback writes to a local variable, so this method must not return before it has
        // run; the wait below sees to that.
        send({engine::Owner::Forever(), [&](const ResponseData& response) { answer = response; }});
        driver.WaitUntil([&] { return answer.has_value(); });
        return answer.value();
    }
};

TEST_F(MemberEndpoints, WhatIsNotEarnedOrOwnedIsRefused) {
    // Amounts go to both extremes: a negative one could turn a cost into a gain, and INT32_MAX
    // times any price above one does not fit in 32 bits.
    const Send refused[] = {
        [](auto done) { GiveItem(2, 18, 200, 6, done); },
        [](auto done) { GiveItem(2, 18, 200, -1, done); },
        [](auto done) { GiveItem(2, 18, 710, 1, done); },
        [](auto done) { GiveItem(99, 1, 200, 1, done); },
        [](auto done) { LimitbreakMember(2, done); },
        [](auto done) { SetModelCostume(2, 203, done); },
        [](auto done) { SetModelCostume(2, 102, done); },
        [](auto done) { GetMemberPresent(2, 1, done); },
        [](auto done) { ExchangeItem(101, 110, INT32_MAX, done); },
        [](auto done) { ExchangeItem(101, 110, -1, done); },
        [](auto done) { ExchangeItem(110, 101, 1, done); },
        [](auto done) { ExchangeEventItem(1, 1, 4, done); },
        [](auto done) { ExchangeEventItem(1, 2, 61, done); },
        [](auto done) { ExchangeEventItem(1, 2, -1, done); },
        [](auto done) { ExchangeEventItem(1, 5, 2, done); },
        [](auto done) { ExchangeEventItem(5, 1, 1, done); },
    };
    for (int i = 0; const auto& send : refused) EXPECT_EQ(Ask(send).ReturnCode(), sandbox::kRefused) << "row " << i++;
}

TEST_F(MemberEndpoints, LimitsAndPresentsComeBackWithTheirPeriod) {
    const Send daily = [](auto done) { ExchangeEventItem(1, 1, 3, done); };
    const Send weekly = [](auto done) { GetMemberPresent(1, 1, done); };
    const Send birthday = [](auto done) { GetMemberPresent(6, 2, done); };
    // A call uses up whatever it is granted, so the expectations below depend on the calls before
    // them. The braces evaluate the three requests from left to right.
    const auto granted = [&] { return std::array{Ask(daily).IsOk(), Ask(weekly).IsOk(), Ask(birthday).IsOk()}; };
    EXPECT_EQ(granted(), (std::array{true, true, true}));
    EXPECT_EQ(granted(), (std::array{false, false, false}));
    Play("pass-time 86400");
    EXPECT_EQ(granted(), (std::array{true, false, false}));
    // Seven days, which bring back the weekly present along with the daily limit.
    Play("pass-time 604800");
    EXPECT_EQ(granted(), (std::array{true, true, false}));

    // From the middle of January to the end of February.
    Play("pass-time 3110400");
    // 3,110,400 seconds are 36 days, or 44 with the eight that passed above.
    EXPECT_THAT(Ask(GetMemberList).Data->memberPresentCampaign.back()->charaId, testing::ElementsAre(2));
}

TEST_F(MemberEndpoints, BonusCostumesInThePartyMultiplyTheEventsItemsAndPoints) {
    int lanterns = 0, points = 0;
    driver.EditPlayer([&](Player& player) {
        player.Deck(1)->deck[0] = player.CopiesOf(1025).front()->id;
        player.Deck(1)->deck[4] = player.CopiesOf(1013).front()->id;
        lanterns = player.ItemCount(500);
        points = player.State<sandbox::QuestProgress>().eventPoints;
    });
    Play("battle 5 1\ninclude include/win_battle.steps\nframes 60");
    driver.EditPlayer([&](Player& player) {
        // Eight lanterns, doubled. The sum is also added to the local totals, which makes them the
        // starting point for the map below.
        EXPECT_EQ(player.ItemCount(500), lanterns += 2 * 8);
        EXPECT_EQ(player.State<sandbox::QuestProgress>().eventPoints, points += 225);
    });

    // On a map too: this run stands beside the goal, with ten lanterns found.
    Play("battle 14 1\nwait-text ArrowRight");
    driver.EditPlayer([&](Player& player) {
        sandbox::MapRun& run = sandbox::RequireRun(player);
        run.board = 1;
        run.row = 0;
        run.col = 2;
        // Has to follow the new position, so that the cell which counts as finished is the one the
        // run now stands on.
        FinishCell(run);
        *run.drops.AddNew() = {.type = Const::RewardType::Item, .id = 500, .count = 10};
    });
    // The run was changed behind the game's back, so the game starts again and logs in to resume
    // it from the changed state.
    Play("restart\ninclude include/login.steps\ninclude include/resume_map.steps");
    Play("tap ArrowRight\nwait-text \"MAP CLEAR\"");
    driver.EditPlayer([&](Player& player) {
        EXPECT_EQ(player.ItemCount(500), lanterns + 2 * 10);
        EXPECT_EQ(player.State<sandbox::QuestProgress>().eventPoints, points + 450);
    });
}

}  // namespace
