/*
 * Plays the login calendars one after another and on to the home screen. A test logs in, puts its
 * own calendars into the shared argument and only then enters the scene, which reads them from
 * there. The count of a calendar is the index of today's reward from zero, so it decides both the
 * reward that is named and the number of marked days.
 */
#include "screens/gacha/login_bonus.h"

#include "data/game_data.h"
#include "data/screen_arguments.h"
#include "engine/scene/scene.h"
#include "tests/support/game_test.h"

namespace {

class LoginBonusTest : public GameTest {
protected:
    void SetUp() override {
        Play("include include/veteran.steps");
        // Set after the login, so that no calendar but those of the test is shown.
        LoginBonusArgument::loginBonus = MakeRef<OrsolResponse::LoginBonus>();
    }

    // Day n brings n x 100 gold, so the amount on screen tells which day was chosen. The returned
    // record is the one in the list, and a test may still change its rewards.
    static OrsolResponse::LoginBonusData& AddCalendar(LoginBonus::BonusType type, int days, int count) {
        const auto calendar = LoginBonusArgument::loginBonus->loginBonusDataList.AddNew();
        *calendar = {1, static_cast<int>(type), "2026-04-01 00:00:00", "2026-04-30 23:59:59", count};
        for (int day = 1; day <= days; ++day) calendar->rewards.AddNew()->gold = 100 * day;
        return *calendar;
    }
};

TEST_F(LoginBonusTest, CalendarsFollowOneAnotherAndIgnoreOkWhileTheySlide) {
    AddCalendar(LoginBonus::BonusType::Normal, 5, 2);
    const auto costume = GameData::userCostumeList.front();
    AddCalendar(LoginBonus::BonusType::Special20, 20, 11).rewards[11]->costume = costume;
    Play("goto LOGINBONUS\nwait-text \"本日の獲得報酬：300ゴールド\"");
    // Called directly while the calendar is still sliding in. The script then finds the first
    // calendar unchanged, with three days marked for a count of 2.
    engine::Scene::FindComponents<LoginBonus>().at(0)->OnClickOkButton();
    Play(R"(frames 60
            expect-text "300ゴールド"
            expect-no-text "開催期間"
            expect-text goGetMark @3
            expect-no-text goGetMark @4
            tap BonusOkButton
            wait-text "開催期間：2026-04-01 00:00:00 ～ 2026-04-30 23:59:59"
            frames 30
            expect-text "20日目"
            shot login_bonus_wide)");
    // A count of 11 means the twelfth day, hence 1200, and the costume is named before the gold of
    // the same reward.
    Play(Format("expect-text \"{0}[{1}]1200ゴールド\"", costume->name, costume->charaName));
    Play("tap BonusOkButton\nwait-scene HOME");
}

TEST_F(LoginBonusTest, WithoutACalendarItGoesHome) {
    const int visits = GameData::homeSceneCount;
    Play("goto LOGINBONUS");
    // A counter is compared because a check of the active scene could be met by a home that was
    // there before.
    EXPECT_TRUE(driver.WaitUntil([&] { return GameData::homeSceneCount > visits; }));
}

TEST_F(LoginBonusTest, ACountOutsideTheCalendarShowsNoRewardForToday) {
    // Valid counts for five days run from 0 to 4. With -1 no day is marked, with 5 all five are,
    // and neither names a reward for today.
    AddCalendar(LoginBonus::BonusType::Normal, 5, -1);
    AddCalendar(LoginBonus::BonusType::Normal, 5, 5);
    Play(R"(goto LOGINBONUS
            frames 40
            expect-text "5日目"
            expect-no-text goGetMark
            expect-no-text "本日の獲得報酬"
            tap BonusOkButton
            frames 60
            expect-text goGetMark @5
            expect-no-text "本日の獲得報酬"
            tap BonusOkButton
            wait-scene HOME)");
}

}  // namespace
