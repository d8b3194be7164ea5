/*
 * Checks the event screen, the list of extreme trials with its bosses on the stage, and the
 * ranking with its rewards. ExtremeTest closes the opening explanation first, so its tests begin
 * on the list of trials. Some tests hand made-up replies straight to a screen to reach rare cases,
 * others change the player on the server and tap their way through. Bosses are looked up by bank
 * and type and compared with the screen position of their panels.
 */
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "sandbox/server/stages.h"
#include "screens/quest/event_quest.h"
#include "screens/quest/event_windows.h"
#include "screens/quest/extreme_ranking.h"
#include "screens/quest/extreme_select.h"
#include "stage/controller/camera_controller.h"
#include "stage/dvn/dvn.h"
#include "tests/screens/quest/quest_test.h"
#include "ui/costume/costume_icon.h"

namespace {

using EventQuestTest = QuestTest;

TEST_F(EventQuestTest, AClosedEventWithMoreItemsAndPagesThanSlotsStillShows) {
    QuestArgments::selectQuestData = MakeRef<R::Quest>(R::Quest{.questId = 5});
    Play("goto EVENTQUEST\nwait-text \"開催期間\"");
    // More than the screen has room for: five items, of which three icons are shown, and eleven
    // pictures for the explanation.
    const auto info = MakeRef<R::VozudEventInfo>();
    *info = {.mainEventType = 2, .eventType = 9, .endDate = "1/1", .eventBannerId = 1};
    for (int i = 0; i < 5; ++i) *info->eventItems.AddNew() = {500, i, "", 500};
    info->eventDetailsImages = std::vector<std::string>(11, "1");
    Find<EventQuest>()->SetData(info);
    Play("expect-text \"ガチャ期間：1/1 まで\"\nexpect-text \"---\"\nexpect-text endPlate");
    Play("expect-no-text destinationButton");
    EXPECT_EQ(Shown<ItemIcon>().size(), 3);
    EXPECT_FALSE(engine::Scene::Find("questButton")->Get<Button>()->interactable);
    EXPECT_TRUE(driver.WaitUntil([] { return dvn::Stage().GetController(1, dvn::Type::Chara)->Visible; }));

    Play("tap \"イベント説明\"\nexpect-no-text goPrevButton");
    // Ten taps lead from the first page, index 0, to index 10. The button back is missing on the
    // first page and the button forward on the last.
    for (int page = 1; page < 11; ++page) Play("tap goNextButton");
    Play("frames 30\nexpect-no-text goNextButton");
    EXPECT_EQ(Find<Orsol::UI::PageScrollRect>()->hIndex, 10);
}

class ExtremeTest : public QuestTest {
protected:
    void SetUp() override {
        QuestTest::SetUp();
        Play("goto QUESTENDSELECT\ntap \"次へ\"\ntap \"次へ\"\ntap \"閉じる\"\nwait-text \"第四の試練\"");
    }
};

TEST_F(ExtremeTest, BossesStandOnTheirPanelsAndTheComingOneIsASilhouette) {
    driver.Frames(30);
    const auto camera = dvn::Stage().MainCamera()->Camera();
    // Bank, horizontal place on the screen and shading. The two panels are 200 apart, and flat
    // shading turns the coming boss into a silhouette.
    for (const auto& [bank, x, shading] :
         {std::tuple(1, 750, engine::Shading::Toon), {2, 950, engine::Shading::Flat}}) {
        const auto boss = dvn::Stage().GetTransform(bank, dvn::Type::Unique, "Root");
        ASSERT_TRUE(boss);
        EXPECT_NEAR(camera->WorldToScreenPoint(boss->Position()).x, x, 1);
        EXPECT_EQ(boss->GetInChildren<engine::Renderer>()->GetMaterial().shading, shading);
    }
}

TEST_F(ExtremeTest, ABossMayBeACharacterAndAnEndedQuestOnlyInforms) {
    const auto stage = MakeRef<R::QuestStage>(R::QuestStage{.stageName = "好敵手"});
    *(stage->extreme = MakeRef<R::Extreme>()) = {.bossIconId = 11,
                                                 .bossModelType = 1,
                                                 .bossModelId = 1,
                                                 .bossTextureId = 1010,
                                                 .progress = R::Extreme::Progress::Current};
    driver.Frames(30);
    engine::Scene::Find("Stages")->DestroyChildren();
    // The new boss takes the next number of the counter, so it has to be worked out before
    // SetData. With model type 1 the boss is found under Chara and not under Unique.
    const int bank = dvn::SharedData().Counter + 1;
    Find<QuestEndSelect::MissionSelect>()->SetData(
        MakeRef<R::ExtremeTop>(R::ExtremeTop{.holding = R::ExtremeTop::HoldingType::Result}), {stage});
    Play("frames 60\nshot extreme_character\nexpect-text \"イベントは終了しています\"");
    const auto boss = dvn::Stage().GetTransform(bank, dvn::Type::Chara, "Root");
    ASSERT_TRUE(boss);
    // The only panel left is the first in the row, at 150, while the bosses of the fourth and
    // fifth trial stand at 750 and 950.
    EXPECT_NEAR(dvn::Stage().MainCamera()->Camera()->WorldToScreenPoint(boss->Position()).x, 150, 1);
    Play("tap \"好敵手\"\ntap \"OK\"\nframes 30\nexpect-no-text \"チーム選択\"");
}

TEST_F(ExtremeTest, AClearedStageIsATrialAndAnUnreachedOneTakesNoTap) {
    // The fifth trial is not reached yet and must not react within twenty frames. The first one is
    // cleared, so it leads through the question about a test battle, and the battle gets the trial
    // flag.
    Play(R"(
        tap "第五の試練"
        frames 20
        expect-no-text "クリア報酬"
        tap "第一の試練"
        tap "OK"
        wait-text "テストバトル"
        tap "OK"
        tap "決定"
        wait-scene QUESTSUPPORTERSELECT)");
    EXPECT_EQ(GameData::battle2Argument.Trial, 1);
    EXPECT_EQ(GameData::battle2Argument.ExtremeId, 1);
}

TEST_F(ExtremeTest, MidnightBringsTheDaysPlaysBackForEveryTap) {
    driver.EditPlayer([](sandbox::Player& player) {
        auto& record = player.State<sandbox::QuestProgress>().stages["6-4"];
        // Three plays recorded for today use up the day, so the fourth trial at first offers only
        // a test battle.
        record.playDay = player.Day();
        record.plays = 3;
    });
    // 86400 seconds are a full day and so cross midnight. The trial is tapped twice afterwards,
    // because the plays must still be there when the first attempt has been cancelled.
    Play(R"(
        goto QUESTENDSELECT
        tap "第四の試練"
        tap "OK"
        wait-text "テストバトル"
        tap "OK"
        tap "キャンセル"
        pass-time 86400
        tap "第四の試練"
        tap "OK"
        wait-text "サポーター使用不可"
        tap "キャンセル"
        tap "第四の試練"
        tap "OK"
        wait-text "サポーター使用不可")");
}

TEST_F(ExtremeTest, TheRankingKeepsItsPageOnAFailureAndOneIconInEachRow) {
    Play("tap \"ランキング\"\nwait-text \"アオイ\"\ntap nextButton\nwait-text \"イブキ\"");
    EXPECT_EQ(Shown<CostumeIconALite>().size(), 10);
    // The refused third page must leave the rows and the index of the second page, which is 1.
    Play("fail /getExtremeRanking code 430\ntap nextButton\ntap \"OK\"\nexpect-text \"イブキ\"");
    EXPECT_EQ(Find<PageControl>()->CurrentPageIndex, 1);

    const struct {
        int point, rank;
        const char* text;
        bool button;
    } cases[] = {{0, 0, "未参加", false}, {5, 30, "30位", true}, {5, 31, "圏外", false}};
    for (const auto& c : cases) {
        // The reply takes the rank before the points, the other way round from the table. The last
        // number is the lowest rank that counts: 30 is still shown with its button, 31 is outside,
        // and without points there is no rank at all.
        Find<QuestEndRanking::QuestEndRanking>()->ShowContents(
            MakeRef<R::ExtremeRanking>(R::ExtremeRanking{c.rank, c.point, 30}));
        Play(Format("expect-text \"{0}\"\n{1} \"自分の順位\"", c.text, c.button ? "expect-text" : "expect-no-text"));
    }
}

TEST_F(ExtremeTest, TheLastBandOfRewardsIsMarkedForEverybodyBehindTheOthers) {
    RefList<R::ExtremeRankingRewards> bands = kEmptyList;
    *bands.AddNew() = {11, 0, kEmptyList};
    // The band begins at rank 11 and its 0 means that it has no end. Rank 10 lies before it, and
    // rank 0 is a player without a rank, so only 11 is marked.
    for (const auto& [rank, step] : {std::pair(0, "expect-no-text"), {10, "expect-no-text"}, {11, "expect-text"}}) {
        const auto popup = QuestEndRanking::ExtremeRankingRewardDialog::CreateDialog(bands, rank);
        popup->Show();
        Play(Format("wait-text \"圏外\"\nframes 20\n{0} rewardPlateBase/now", step));
        // Removed at once, otherwise the next round would find the text and the mark of this
        // window.
        popup->GetNode().DestroyNow();
    }
}

}  // namespace
