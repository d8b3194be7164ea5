#include "app/local_save_data.h"
#include "app/now_loading.h"
#include "app/picture_slot.h"
#include "sandbox/server/battle.h"
#include "screens/quest/quest_list.h"
#include "screens/quest/raid_plate.h"
#include "screens/quest/stage_list.h"
#include "tests/screens/quest/quest_test.h"
#include "ui/costume/costume_icon.h"

namespace {

using Const::QuestType;
using QuestListsTest = QuestTest;

TEST_F(QuestListsTest, ABeginnerFindsCategoriesLockedOrMissing) {
    driver.EditPlayer([](sandbox::Player& player) { player.maxQuestId = 2; });
    GameData::userData->maxQuestId = 2;
    GameData::userData->rank = 49;
    Play(R"(
        goto QUESTSELECT
        wait-text "終了まで"
        shot quest_top_beginner
        expect-no-text "模擬戦"
        expect-no-text "虚空の討伐戦"
        tap CategoryWeek
        wait-text "・メインミッション5章クリア"
        tap "OK"
        tap banner
        wait-text "スペシャルミッション未解放"
        tap "OK"
        tap CategoryChara
        wait-text "決定")");
    EXPECT_EQ(engine::Scene::Find("CategoryChara")->GetRect().AnchoredPosition(), Vec2(-326, -120));
}

TEST_F(QuestListsTest, AVotePlateWhosePictureIsMissingStillLeadsToItsList) {
    GameData::voteArgment.InitVoteHome(MakeRef<R::HomeVote>(R::HomeVote{.groupId = 7, .questVoteId = 3}));
    Play("allow-missing voteicon_mission_7_3_0\ngoto QUESTSELECT\nwait-text CategoryEvent");
    EXPECT_TRUE(engine::Scene::Find("CategoryEvent/Vote"));
    EXPECT_FALSE(engine::Scene::Find("CategoryMain/Vote"));
    Play("tap CategoryEvent\nwait-text \"クリア報酬\"");
}

TEST_F(QuestListsTest, AVotePlateFadesInWithItsPicture) {
    GameData::voteArgment.InitVoteHome(MakeRef<R::HomeVote>(R::HomeVote{.groupId = 1, .questVoteId = 1}));
    Play("goto QUESTSELECT\nwait-text CategoryWeek/Vote\nframes 20\nshot quest_top_vote");
    const auto cover = engine::Scene::Find("CategoryWeek/Vote");
    EXPECT_TRUE(cover->Get<Image>()->sprite);
    EXPECT_EQ(cover->Get<engine::CanvasGroup>()->alpha, 1);
}

TEST_F(QuestListsTest, TheArenaCountsTriesInPlaceOfStamina) {
    Play(R"(
        tap AreaQuest
        tap CategoryArena
        wait-text questBanner
        frames 20
        shot arena_quests
        tap questBanner
        wait-text "演習 上級"
        expect-no-text "消費スタミナ")");
    EXPECT_EQ(Part<Text>(Find<QuestCp>(), "cpText")->text, "3");
    Play(R"(
        tap "演習 初級"
        include include/set_out.steps
        include include/win_battle.steps
        until-scene QUESTSTAGESELECT try "OK" "閉じる" "キャンセル" 568 320
        wait-text "演習 上級"
        frames 20
        shot arena_stages)");
    EXPECT_EQ(Part<Text>(Find<QuestCp>(), "cpText")->text, "2");
}

TEST_F(QuestListsTest, MidnightBringsTheTriesBackToAListThatStaysOpen) {
    driver.EditPlayer([](sandbox::Player& player) {
        auto& record = player.State<sandbox::QuestProgress>().stages["8-1"];
        record.playDay = player.Day();
        record.plays = 3;
    });
    OpenStages(QuestType::Arena, 8);
    Play(R"(
        tap "演習 初級"
        wait-text "模擬戦回数不足"
        tap "OK"
        pass-time 86400
        tap "演習 初級"
        wait-text "チーム選択")");
}

TEST_F(QuestListsTest, AFullRaidIsFoundOnlyByItsIdInEitherCase) {
    std::string id;
    driver.EditPlayer([&](sandbox::Player& player) {
        id = sandbox::OpenRaids(player).Find([](const auto& open) { return open->raid->IsFull(); })->raid->passphrase;
    });
    Play("goto RAIDSELECT\nwait-text activeList/bossName");
    for (const auto& plate : Shown<Orsol::RaidPlate>()) EXPECT_NE(TextOf(*plate, "number"), "8");
    RaidSelectArgments::selectedType = Orsol::RaidSelectType::Search;
    Play(Format("goto RAIDSELECT\ntap inputField\ntype \"{0}\"\ntap SearchButton", engine::ToLower(id)));
    Play("wait-text searchResult/bossName\nexpect-no-text pager\nframes 20\nshot raid_found");
}

TEST_F(QuestListsTest, ARaidsDetailShowsAPictureForEveryRewardButAModel) {
    using Detail = Orsol::RaidData::Detail;
    using enum Detail::Reward::Type;
    const auto raid = MakeRef<Orsol::RaidData>();
    *raid = {.iconId = 51, .hostUserId = GameData::userData->userId, .cleared = 1, .detail = MakeRef<Detail>()};
    raid->detail->mvp = raid->detail->qmvp = MakeRef<Detail::Player>(Detail::Player{1, 9, "アオイ", 10, 100});
    for (const auto type : {Gold, Costume, Model}) *raid->detail->rewards.AddNew() = {type, 1010, 2};
    Orsol::RaidDetail::Create(raid)->Show();
    Play(R"(
        wait-text "自分が発生させた"
        frames 30
        shot raid_won
        expect-no-text "発見者"
        expect-no-text "参加者一覧")");
    std::vector<bool> pictures;
    for (const auto& tile : Shown<Orsol::RewardUnit>()) pictures.push_back(Part<Image>(tile, "icon")->IsVisible());
    EXPECT_EQ(pictures, (std::vector{true, true, false}));
}

TEST_F(QuestListsTest, ABannerShortcutGivesTheListItsTitleAndIsRemembered) {
    QuestArgments::Init();
    QuestArgments::bannerShortCutQuestType = QuestType::Event;
    Play("goto QUESTMISSIONSELECT\nwait-text \"クリア報酬\"\nexpect-text \"スペシャルミッション\"");
    EXPECT_EQ(QuestArgments::bannerShortCutQuestType, QuestType::None);
    EXPECT_EQ(LocalDataManager::Load<LocalSaveData>()->SelectedMissionTabId, int(QuestType::Event));
}

TEST_F(QuestListsTest, AnErrorBoxWithoutRetryLeavesTheScreenUsable) {
    QuestArgments::selectQuestData = MakeRef<R::Quest>(R::Quest{.questId = 1});
    for (const auto* steps : {"fail /getQuestList code 430\ngoto QUESTMISSIONSELECT",
                              "fail /getStageList code 430\ngoto QUESTSTAGESELECT"}) {
        Play(steps);
        Play("tap \"OK\"\nframes 20");
        EXPECT_FALSE(NowLoading::Instance()->IsOpen());
        Play("tap BackButton\nwait-scene HOME");
        ASSERT_TRUE(driver.WaitUntil([] { return !NowLoading::Instance()->IsOpen(); }));
    }
}

TEST_F(QuestListsTest, AReusedPlateShowsOnlyItsPresentQuest) {
    Play("goto QUESTMISSIONSELECT\nwait-text \"風見の草原\"");
    RefList<R::Quest> quests;
    for (int id = 1; id <= 6; ++id) *quests.AddNew() = {.questId = id, .questIcon = 1, .unlocked = 1};
    quests[5]->rewardIcon = MakeRef<R::QuestRewardIcon>(R::QuestRewardIcon{int(Const::RewardType::Item), 900});
    quests[0]->rewardIcon = MakeRef<R::QuestRewardIcon>(R::QuestRewardIcon{int(Const::RewardType::Costume), 1010, 1});

    const auto list = Find<QuestListContents>();
    list->SetData(QuestType::Main, quests, 6);
    const auto item = Part<Image>(Shown<QuestListPlateBase>().at(0), "itemImage");
    Find<PagedList>()->OnClickPageButton(0);
    EXPECT_EQ(Shown<QuestListPlateBase>().size(), 1) << "a press while the page is being filled";
    driver.Frames(1);
    ASSERT_TRUE(PictureSlot::IsLoading(item));
    Find<PagedList>()->OnClickPageButton(0);
    driver.Frames(30);
    EXPECT_EQ(Shown<QuestListPlateBase>().size(), 5);
    EXPECT_FALSE(item->IsVisible()) << "the picture of the page before";
    EXPECT_EQ(Shown<CostumeIconA>().size(), 1);

    list->SetData(QuestType::Arena, nullptr, 0);
    Play("expect-text \"ミッションはありません\"");
}

TEST_F(QuestListsTest, AMapStageFillsOnlyTheMarksThatExist) {
    OpenStages(QuestType::Main, 1);
    const auto stage = MakeRef<R::QuestStage>(R::QuestStage{.stageType = int(Const::StageType::Map),
                                                            .rewardIcon = MakeRef<R::QuestRewardIcon>(),
                                                            .unlocked = 1,
                                                            .map = MakeRef<R::MapStageInfo>()});
    for (int i = 0; i < 9; ++i) stage->map->achievements.AddNew()->cleared = i != 8;
    Find<StageListContents>()->SetData(1, QuestType::Main, {stage}, 0);
    Play("expect-text goMapAchievedMarks5\nexpect-no-text goGetMark\nexpect-no-text informationButton");
}

TEST_F(QuestListsTest, AWeeklyMissionListsItsCostumesAndThenTakesTapsAgain) {
    QuestArgments::questType = QuestType::Week;
    Play(R"(
        goto QUESTMISSIONSELECT
        tap infoIcon
        wait-text "など"
        tap "英雄・紅炎の鎧"
        wait-text "2%～4%"
        tap MissionInfoCostumeOptionDialog/goButtonParent
        tap "閉じる"
        tap questBanner
        wait-scene QUESTSTAGESELECT)");
}

}  // namespace
