#include "data/local_date_time.h"
#include "data/records.h"
#include "screens/quest/quest_rules.h"
#include "screens/quest/stage_list.h"
#include "tests/support/engine_test.h"

namespace {

using R = OrsolResponse;

class QuestRulesTest : public EngineTest {
protected:
    static constexpr std::int64_t kNow = 1'800'000'000, kHour = 3600, kDay = 24 * kHour;
    QuestRulesTest() { LocalDateTime::SetTime(kNow); }

    static std::string In(std::int64_t seconds) {
        return LocalDateTime::FromUnixTime(kNow + seconds).ToString("yyyy-MM-dd HH:mm:ss");
    }
};

TEST_F(QuestRulesTest, APlateCountsDownToItsEndAndThenToThatOfItsExchange) {
    constexpr int kNormal = 1, kDaily = 2;
    const std::string never = "2037-12-31 23:59:59";
    const struct {
        std::string finish, exchangeEnd;
        int eventType, detailType;
        bool ended;
        std::string text;
    } cases[] = {
        {"", "", kNormal, 0, false, ""},
        {In(2 * kDay + kHour), "", kNormal, 0, false, "終了まであと2日"},
        {In(20), "", kNormal, 0, false, "終了まであと1分"},
        {never, "", kNormal, 0, false, ""},
        {never, "", kDaily, 0, false, Format("終了まであと{0}日", (Const::UnixtimeMaxValue - kNow) / kDay)},
        {In(-1), "", kNormal, 1, true, ""},
        {In(-1), In(30 * 60 + 5), kNormal, 1, true, "交換終了まであと30分"},
        {In(-1), In(5 * kHour + 5), kNormal, 2, true, "ガチャ終了まであと5時間"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.finish + " " + c.exchangeEnd);
        const auto period = QuestRules::PeriodOf({.eventType = c.eventType,
                                                  .eventDetailType = c.detailType,
                                                  .questFinishDate = c.finish,
                                                  .exchangeFinishDate = c.exchangeEnd});
        EXPECT_EQ(period.ended, c.ended);
        EXPECT_EQ(period.text, c.text);
        EXPECT_EQ(period.exchangeOpen, c.text.starts_with("交換"));
        EXPECT_EQ(period.gachaOpen, c.text.starts_with("ガチャ"));
    }
}

TEST_F(QuestRulesTest, ADoorCountsDaysThenSecondsAndStopsAtZero) {
    EXPECT_EQ(StageListPlateB::TimeForStringTemplate(kNow + kDay + 3 * kHour), "1日");
    EXPECT_EQ(StageListPlateB::TimeForStringTemplate(kNow + 3 * kHour + 4 * 60 + 5), "03:04:05");
    EXPECT_EQ(StageListPlateB::TimeForStringTemplate(kNow - kHour), "00:00:00");
}

TEST_F(QuestRulesTest, ACoverNamesWhatIsMissing) {
    R::Quest quest{.playConditions = MakeRef<R::QuestPlayConditions>(R::QuestPlayConditions{"ロザリア", 5, "序章"}),
                   .requireRank = 10};
    EXPECT_EQ(QuestRules::LockText(quest, 1), "・親愛度Lv.5以上\n・「序章」をクリア\n");
    quest.unlocked = 1;
    EXPECT_EQ(QuestRules::LockText(quest, 9), "・RANK10以上");
    EXPECT_EQ(QuestRules::LockText(quest, 10), std::nullopt);

    R::QuestStage stage;
    *stage.conditions = {.requireRank = 10, .beginDate = "1/1"};
    EXPECT_EQ(QuestRules::LockText(stage, 9), "1/1\nオープン！");
    stage.unlocked = 1;
    EXPECT_EQ(QuestRules::LockText(stage, 9), "解放条件：RANK10");
    EXPECT_EQ(QuestRules::LockText(stage, 10), "");
}

}  // namespace
