#include "app/local_save_data.h"
#include "data/costume_util.h"
#include "data/deck_util.h"
#include "sandbox/server/battle.h"
#include "sandbox/server/map_run.h"
#include "screens/quest/quest_rules.h"
#include "screens/quest/sortie_windows.h"
#include "screens/quest/stage_list.h"
#include "screens/quest/supporter_select.h"
#include "tests/screens/quest/quest_test.h"

namespace {

using Const::QuestType;

class SortieTest : public QuestTest {
protected:
    /// Lists one made-up stage, "試験場", which no sortie of these tests begins.
    void ListStage(R::QuestStage stage, QuestType type = QuestType::Main) {
        OpenStages(type, 1);
        stage.stageId = stage.unlocked = 1;
        stage.stageName = "試験場";
        Find<StageListContents>()->SetData(1, type, {MakeRef<R::QuestStage>(stage)}, 0);
    }
};

TEST_F(SortieTest, TheOwnSupporterIsTheFourthGroupUnderItsOptions) {
    const auto slots = DeckUtil::GetUserDeck(1)->deck;
    const auto options = CostumeUtil::GetOptions({slots[12], slots[13], slots[14], slots[15]});
    const auto own = QuestRules::OwnSupporter(1)->costume->userCostume;
    EXPECT_EQ(own->costumeId, CostumeUtil::GetUserCostume(slots[12])->costumeId);
    EXPECT_EQ(own->hp, CostumeUtil::GetOverallHp(slots[12], options));
    EXPECT_EQ(own->options.size(), options.size());

    DeckUtil::GetUserDeck(1)->deck[12] = 0;
    EXPECT_FALSE(QuestRules::OwnSupporter(1)->costume->userCostume);
    EXPECT_FALSE(QuestRules::OwnSupporter(99)->costume->userCostume);
}

TEST_F(SortieTest, AStageThatCannotBePaidForOpensNoTeamWindow) {
    const auto limits = [](R::PlayConditions conditions) { return MakeRef<R::PlayConditions>(conditions); };
    const struct {
        R::QuestStage stage;
        QuestType type;
        std::string steps;
    } cases[] = {
        {{.stageType = 1, .useAp = 85}, QuestType::Main, "wait-text \"上限値が不足\"\ntap \"OK\""},
        {{.stageType = 1, .useCp = 4}, QuestType::Arena, "wait-text \"模擬戦回数不足\"\ntap \"OK\""},
        {{.stageType = 1, .conditions = limits({.maxPlayCount = 2, .userPlayCount = 2})},
         QuestType::Main,
         "wait-text \"0/2回\"\nexpect-no-text \"OK\"\ntap \"キャンセル\""},
        {{.stageType = 1,
          .conditions = limits({.itemName = "鍵", .itemRequireCount = 2, .itemCount = 1, .itemIcon = 800})},
         QuestType::Main,
         "wait-text \"足りません\"\nframes 20\nshot stage_rules\nexpect-no-text \"OK\"\ntap \"キャンセル\""},
        {{.stageType = 1, .conditions = limits({.requireRank = 66})}, QuestType::Main, ""},
    };
    for (const auto& c : cases) {
        ListStage(c.stage, c.type);
        Play("tap \"試験場\"\n" + c.steps + "\nframes 20\nexpect-no-text \"チーム選択\"");
    }
}

TEST_F(SortieTest, AStagesRulesCountThePlaysThatAreLeft) {
    const R::PlayConditions rules{.maxPlayCount = 3, .userPlayCount = 1};
    ListStage({.stageType = 1, .conditions = MakeRef<R::PlayConditions>(rules)});
    EXPECT_EQ(TextOf("playCount"), "2");
    StageInfoWindow::CreateWindow(rules)->Show();
    Play("wait-text \"2/3回\"");
}

TEST_F(SortieTest, WithSupportersBarredTheTeamGoesAloneAndIsRemembered) {
    OpenStages(QuestType::Event, 3);
    QuestArgments::lastDeckId = 2;
    Play(R"(
        tap "採掘場 上級"
        wait-text "サポーター使用不可"
        tap "OK"
        tap "決定"
        wait-text "出撃確認"
        expect-no-text goSupporterMark
        tap ConfirmSortieDialog/cancelButton
        wait-no-text "出撃確認"
        tap "決定"
        tap "出撃")");
    EXPECT_EQ(LocalDataManager::Load<LocalSaveData>()->SelectedDeckId, 2);
    const auto& battle = GameData::battle2Argument;
    EXPECT_EQ(std::tuple(battle.QuestId, battle.StageId, battle.DeckId, battle.SupporterId, battle.SupporterNo),
              std::tuple(3, 3, 2, "", 1));
}

TEST_F(SortieTest, TheTeamFightsAsShownWithTheSupporterOfTheChosenTabInTheFourthPlace) {
    OpenStages(QuestType::Main, 1);
    Play("tap \"草原の入り口\"\ntap \"決定\"\nwait-text \"アオイ\"\ntap toggles4\ntap nextButton\ntap \"ツバキ\"");
    QuestArgments::lastDeckId = 3;  // as after a detour through the raid list
    std::vector<std::string> shown, fighting;
    for (const auto& panel : Shown<BattleTeamSelectPanel>())
        shown.push_back(TextOf(*panel, "hpText") + "/" + TextOf(*panel, "atkText"));
    Play("tap \"出撃\"");
    EXPECT_EQ(QuestArgments::lastDeckId, 1);
    EXPECT_EQ(GameData::battle2Argument.SupporterId, "rival-6");
    EXPECT_EQ(GameData::battle2Argument.SupporterNo, 5);
    Play("wait-text Skill0/Selected");
    driver.EditPlayer([&](sandbox::Player& player) {
        const auto& fighters = sandbox::BattlesOf(player).back()->fight.fighters;
        EXPECT_EQ(fighters[3]->element, Const::Element::Light);
        for (std::size_t i = 0; i < shown.size(); ++i)
            fighting.push_back(Format("{0}/{1}", fighters[i]->maxHp, fighters[i]->atk));
    });
    EXPECT_EQ(fighting, shown);
}

TEST_F(SortieTest, AMapOffersEachSupporterAsTheOneWhoWillCome) {
    QuestArgments::questType = QuestType::Event;
    Play("include include/enter_map.steps\ntap \"忘れられた街道\"\nuntil-text \"アオイ\" try \"OK\"");
    Play("expect-no-text toggles0\nexpect-text toggles3");
    const std::string hp = TextOf(*Shown<SupporterListPanel>().at(1), "hpText");
    Play("tap \"アオイ\"\ntap \"出撃\"\nwait-scene MAP\nwait-no-text fader");
    driver.EditPlayer([hp](sandbox::Player& player) {
        EXPECT_EQ(std::to_string(sandbox::RunOf(player)->teams[0]->members[3]->hp), hp);
    });
}

TEST_F(SortieTest, AMapStageWithoutAnElementCanBeBegunWithTheOwnEntry) {
    QuestArgments::lastDeckId = 2;
    ListStage({.stageType = int(Const::StageType::Map)});
    Play("tap \"試験場\"\nwait-text \"アオイ\"");
    EXPECT_TRUE(engine::Scene::Find("toggles0")->Get<Toggle>()->IsOn());
    Play("tap plates0/userName\ntap \"出撃\"");
    EXPECT_TRUE(GameData::mapArgument.Check());
    EXPECT_EQ(GameData::mapArgument.SupporterId, "");
    EXPECT_EQ(GameData::mapArgument.DeckId, 2);
}

TEST_F(SortieTest, ARowGivenACandidateWithoutACostumeKeepsNothingOfTheLast) {
    OpenStages(QuestType::Main, 1);
    Play("tap \"草原の入り口\"\ntap \"決定\"\nwait-text \"アオイ\"\nexpect-text plates0/skillIcons0");
    Find<SupporterListContents>()->SetData({MakeRef<R::SupportUser>()}, {MakeRef<R::SupportCostume>()});
    const auto row = Shown<SupporterListPanel>().at(0);
    EXPECT_EQ(Part<Text>(row, "hpText")->text, "");
    EXPECT_FALSE(Part<Button>(row, "overallStatusButton")->interactable);
    Play("expect-no-text plates0/skillIcons0\nexpect-text \"サポーターがいません\"");
}

TEST_F(SortieTest, AStoryStageEndsInAResultOnlyTheFirstTime) {
    driver.EditPlayer([](sandbox::Player& player) { player.State<sandbox::QuestProgress>() = {}; });
    Play(R"(
        tap AreaQuest
        tap CategoryChara
        tap CharaQuestSelectWindow/CharaIcon
        tap "決定"
        tap "騎士の休日"
        tap "休めない騎士"
        wait-text "今日は非番"
        shot member_story
        until-scene BATTLERESULT try 568 320
        until-scene QUESTSTAGESELECT try "OK" 568 320
        wait-text "CLEAR"
        frames 20
        shot member_stages
        tap "休めない騎士"
        wait-scene COMMUNICATION)");
    EXPECT_EQ(SceneControlHelper::GetBeforeSceneID(), Kp::SceneID::QUESTSTAGESELECT);
}

TEST_F(SortieTest, GroupsAboveThePlayersRankAreLocked) {
    GameData::userData->rank = 6;
    QuestArgments::lastDeckId = 99;
    BattleTeamSelectWindow::CreateWindow("試験場", 7)->Show();
    Play("wait-text \"ランク7\"\nexpect-no-text \"ランク6\"\nexpect-text \"チーム1\"\nframes 20\nshot team_locked");
}

using NewPlayerTest = GameTest;

TEST_F(NewPlayerTest, GetsThroughTheChaptersWithASupporterAndNeverLacksStamina) {
    Play("account fresh\ninclude include/login.steps\ntap AreaQuest\ntap CategoryMain");
    for (const int questId : {1, 2, 15, 16, 17}) {
        const auto& quest = sandbox::FindQuest(questId);
        Play(Format("tap \"{0}\"", quest.chapter));
        for (const auto& stage : quest.stages) {
            Play(Format("tap \"{0}\"", stage->name));
            Play(stage->waves.empty() ? "tap \"スキップ\"\ntap \"OK\"\nwait-scene BATTLERESULT"
                                      : "include include/set_out.steps\ninclude include/win_battle.steps");
            Play(Format("until-scene {0} try \"OK\" \"閉じる\" \"キャンセル\" 568 320",
                        stage == quest.stages.back() ? "QUESTMISSIONSELECT" : "QUESTSTAGESELECT"));
        }
        Play(Format("frames 30\nshot chapter_{0}", questId));
        EXPECT_EQ(GameData::userData->nextRankExp, GameData::userData->rankupExp) << "the header subtracts rankExp";
    }
    Play("tap AreaQuest\nwait-text \"OPEN\"\nframes 20\nshot quest_top_opened\ntap CategoryCorridor");
    Play("wait-text \"騎士の扉\"");
}

}  // namespace
