/*
 * Plays the lottery screens from the list to the result against a sandbox server, by scripts of
 * taps and waits. A test usually changes the next catalogue reply, opens the list or one lottery,
 * taps its way through and then reads texts, the player's data or the server's history. An
 * amendment or a failure has to be set before the step that sends the request, and a later fetch
 * needs its own. Much of what is checked is what remains after a refusal: a draw that was paid for
 * must show, and the player must get out of the screen.
 */
#include "app/local_save_data.h"
#include "app/option_util.h"
#include "data/api.h"
#include "data/game_data.h"
#include "data/record_io.h"
#include "data/records.h"
#include "data/screen_arguments.h"
#include "screens/gacha/box_gacha_detail_window.h"
#include "screens/gacha/gacha_play.h"
#include "screens/gacha/gacha_top.h"
#include "tests/support/game_test.h"

namespace {

using NetworkConst::API;
using R = OrsolResponse;

// Numbers of lotteries in the sandbox's catalogue, except the last, which has no entry there.
constexpr int kGems = 1, kBox = 31, kSmallBox = 32, kTickets = 41, kOfOneMember = 56, kUnlisted = 999;

class GachaScreens : public GameTest {
protected:
    void SetUp() override {
        // The thirty of item 403 are the tickets of the boxes; later tests count down from them,
        // to 29 after one draw.
        Play("account veteran\ngive 403 30\ninclude include/login.steps");
        OptionUtil::GachaEffectsFlag = false;
    }

    // The id is read when the scene starts, so it is set first. 0 opens the list of plates,
    // another number the panel of that lottery.
    void Open(int gachaId) {
        GachaTopArgments::gachaId = gachaId;
        Play("goto GACHATOP\nwait-text goContentsBase/Label\nframes 5");
    }
    void AmendTop(std::function<void(R::LotTop&)> amend) {
        // Only the next reply is changed. A script that fetches the catalogue several times must
        // call this before each fetch, or the sandbox's own version comes back. The change is
        // captured by value, because it runs after this call has returned.
        driver.Server().TheGame().AmendNext(API::LotTop, [amend](R& reply) {
            // The groups and tabs are the sandbox's own, which outlive the test.
            amend(*(reply.lotTop = record::DeepCopy(reply.lotTop)));
        });
    }
    // Counts exact matches over the whole history of the driver, so requests made before the step
    // of interest are included.
    int Calls(const std::string& path) const { return static_cast<int>(std::ranges::count(driver.History(), path)); }
};

TEST_F(GachaScreens, GroupsThatAreGoneAreForgotten) {
    const auto record = LocalDataManager::Get<LocalSaveData>();
    record->HiddenGachaGroupIds = {5, 9};
    record->Write();
    GachaTop::UpdateGachaBadge({3, 5, 7});
    // Group 9 is no longer offered and drops out, 5 keeps its place, and the groups seen for the
    // first time are added behind it. The badge of the home screen lights for ids that are not in
    // this list.
    EXPECT_THAT(LocalDataManager::Load<LocalSaveData>()->HiddenGachaGroupIds, testing::ElementsAre(5, 3, 7));
}

TEST_F(GachaScreens, EachButtonAsksForTheTicketOfItsOwnEntry) {
    // Lottery 41 gets a second way to pay, under the key that holds the gem options of lottery 1.
    // The panel and its first button must still speak of the ticket.
    AmendTop([](R::LotTop& top) {
        top.lotParamDictionary.at("41")->lotResourcesDictionary["3"] =
            top.lotParamDictionary.at("2")->lotResourcesDictionary.at("3");
    });
    Open(kTickets);
    EXPECT_EQ(TextOf("costText"), "ガチャチケット");
    EXPECT_EQ(TextOf("possessionCostText"), "2枚");
    Play(R"(tap gachaButtons0
            wait-text "所持ガチャチケット:2枚"
            expect-no-text "足りません")");
}

TEST_F(GachaScreens, ALotteryStandsBesideItsOwnCostume) {
    // Every tab now recommends another lottery, whose costume would show if the panel took the
    // recommendation instead of its own.
    AmendTop([](R::LotTop& top) {
        for (const auto& tab : top.lotTab) tab->recommendLotIds = {kGems};
    });
    Open(kOfOneMember);
    EXPECT_THAT(TextOf("displayMemberName"), testing::StartsWith("シノブ"));
}

TEST_F(GachaScreens, ALotteryOpensInTheGroupThatWasTappedAndComesBackThere) {
    constexpr int kTabOfBoxes = 5;
    // Puts the gem lottery into the last group as well and shows both groups in the first and the
    // last tab. The lottery alone then no longer tells from which group or tab it was opened.
    const auto share = [](R::LotTop& top) {
        const auto gems = top.lotGroup.front(), boxes = top.lotGroup.back();
        boxes->lotIds = {kGems, kTickets};
        for (const auto& tab : {top.lotTab.front(), top.lotTab.back()}) tab->lotGroupId = {gems->id, boxes->id};
    };
    AmendTop(share);
    Open(0);
    // After a day the next tap fetches the catalogue again, so the choice of tab and group has to
    // outlast a new set of records.
    Play("tap GachaTab4\npass-time 86400");
    AmendTop(share);
    Play("tap plates1\nwait-text gachaButtons1");
    AmendTop(share);
    Play("tap gachaButtons0\ntap \"OK\"\nwait-text replayButton");
    AmendTop(share);
    // The ticket lottery follows the gem one only in the second group, so finding it behind the
    // next button proves that the group was kept.
    Play("tap BackButton\nwait-text gachaButtons1\ntap nextButton\nwait-text \"ガチャチケット\"");
    EXPECT_EQ(GachaTopArgments::tabType, kTabOfBoxes);
}

TEST_F(GachaScreens, EveryWayToDrawHasAButton) {
    AmendTop([](R::LotTop& top) {
        auto& costs = top.lotParamDictionary.at("1")->lotResourcesDictionary;
        // Each of the two ways to pay gets three more options, copies of its first, so that the
        // panel has to make more buttons.
        for (const char* use : {"3", "4"}) {
            auto& options = costs.at(use)->lotConditionDictionary;
            const auto option = options.begin()->second;
            for (const char* draws : {"2", "3", "4"}) options[draws] = option;
        }
    });
    Open(kGems);
    // The number after @ picks among objects of the same name, counted from one. The buttons far
    // down the row must open the question for their own currency.
    Play(R"(tap gachaButtons2 @3
            wait-text "ジェム"
            tap "キャンセル"
            tap playBonusGachaButton @4
            wait-text "消費有償ジェム")");
}

TEST_F(GachaScreens, ABoxSellsAFixedNumberOfDrawsOnlyWhole) {
    AmendTop([](R::LotTop& top) {
        auto& options = top.lotParamDictionary.at("31")->lotResourcesDictionary.at("6")->lotConditionDictionary;
        // The new map is built before the old one is replaced, so the lookup of "0" still
        // succeeds. The option is then sold as ten draws instead of a number of choice.
        options = {{"10", options.at("0")}};
    });
    Open(kBox);
    EXPECT_EQ(TextOf("playSingleGachaButton/gachaCountText"), "10");
    Play("expect-no-text playMultipleGachaButton");
}

TEST_F(GachaScreens, APageWithoutAnEntryLeavesTheButtonsToTheLotteryThatIsShown) {
    AmendTop([](R::LotTop& top) { GachaCatalog::GetGachaGroup(top, kTickets)->lotIds = {kTickets, kUnlisted}; });
    Open(kTickets);
    // The second page has no entry to show. The buttons on screen still belong to the ticket
    // lottery, and so must the draw that they send.
    Play("tap nextButton\ntap gachaButtons0\ntap \"OK\"\nwait-scene GACHARESULT");
    EXPECT_EQ(GachaResultArgments::playGachaId, kTickets);
}

TEST_F(GachaScreens, AGroupWithoutEntriesDoesNotKeepThePeriodOfThePageBefore) {
    AmendTop([](R::LotTop& top) { top.lotGroup.back()->lotIds = {kUnlisted}; });
    Open(0);
    // The first page has a period and the second has none to put in its place, so the old text
    // must be hidden and not merely left alone.
    Play(R"(expect-text plates0/period
            tap nextButton
            wait-text "くじ券で目玉の報酬を狙おう"
            expect-no-text plates0/period)");
}

TEST_F(GachaScreens, ARefusedCatalogueLiftsTheOverlayAndATabAsksAgain) {
    Play("fail /lotTop code 430\ntap AreaGacha\ntap ErrorDialogRoot/DialogPositiveButton");
    // The veil is lifted some frames after the dialog closes, hence the wait. The tab tapped next
    // has no catalogue to show and must fetch one.
    EXPECT_TRUE(driver.WaitUntil([] { return !drive::IsVeiled(); }));
    Play("tap GachaTab1\nwait-text plates0");
}

TEST_F(GachaScreens, ThePanelShowsTheNextBoxThoughItsContentsAreRefused) {
    Open(kBox);
    // The failure is set just before the reset is confirmed, so the reset itself succeeds and only
    // the request for the new contents is refused. The number of the box must come from the first.
    Play(R"(include include/featured_prize.steps
            tap resetButton
            fail /lotContents code 430
            tap "はい"
            tap ErrorDialogRoot/DialogPositiveButton
            tap "閉じる"
            wait-text "現在のBOX：2/3")");
}

TEST_F(GachaScreens, AVariableGemOptionPostsTheOneDrawThatItShows) {
    const auto makeVariable = [](R::LotTop& top) {
        auto& options = top.lotParamDictionary.at("1")->lotResourcesDictionary.at("3")->lotConditionDictionary;
        options = {{"0", options.at("1")}};
    };
    const int owned = GameData::userCostumeList.size();
    AmendTop(makeVariable);
    Open(kGems);
    // The draw fetches the catalogue again for the replay, so the option has to be made variable a
    // second time.
    AmendTop(makeVariable);
    Play(R"(tap gachaButtons0
            tap "OK"
            tap replayButton
            wait-text "ガチャ実施回数:1回"
            tap "OK"
            frames 60)");
    // One draw and one replay, each of a single costume. A request that posted another number than
    // the one shown would change this sum.
    EXPECT_EQ(GameData::userCostumeList.size(), owned + 2);
}

TEST_F(GachaScreens, OnlyThePressOfTheEventButtonChoosesTheQuest) {
    QuestArgments::questType = Const::QuestType::Main;
    // Quest 2 is a marker: opening a box with an event must leave it alone, and only the press
    // replaces it with quest 5.
    QuestArgments::selectQuestData = MakeRef<R::Quest>(R::Quest{.questId = 2});
    Open(kBox);
    EXPECT_EQ(QuestArgments::selectQuestData->questId, 2);
    Play("tap goEventQuestButton\nwait-scene EVENTQUEST");
    EXPECT_EQ(QuestArgments::selectQuestData->questId, 5);
    EXPECT_EQ(QuestArgments::questType, Const::QuestType::Event);
}

TEST_F(GachaScreens, ARefreshThatIsGivenUpReloadsTheTopWithWhatWasPaidAndWon) {
    const int owned = GameData::userCostumeList.size();
    Open(kBox);
    // The draw succeeds and the refresh of the costumes after it is refused. The reloaded top must
    // count the ticket and the prize: 30 - 1 = 29 tickets and 19 of 20 rewards.
    Play(R"(fail /getCostumeList code 430
            tap playSingleGachaButton
            tap "OK"
            tap ErrorDialogRoot/DialogPositiveButton
            wait-text "残り報酬：19/20"
            expect-text "29枚")");

    const int ownedAfterBox = GameData::userCostumeList.size();
    // The prize of a box need not be a costume, so the number may stay the same.
    EXPECT_GE(ownedAfterBox, owned);
    Open(kTickets);
    // The failure is set after the first draw, so it meets the refresh that follows the replay.
    // Two tickets bring two costumes and leave none.
    Play(R"(tap gachaButtons0
            tap "OK"
            tap replayButton
            fail /getItemList code 430
            tap "OK"
            tap ErrorDialogRoot/DialogPositiveButton
            wait-scene GACHATOP
            wait-text possessionCostText)");
    EXPECT_EQ(TextOf("possessionCostText"), "0枚");
    EXPECT_EQ(GameData::userCostumeList.size(), ownedAfterBox + 2);
}

TEST_F(GachaScreens, ARefusalLeadsToWhatIsStillOffered) {
    for (const char* press :
         {"fail /playLot code 430\ntap gachaButtons0\ntap \"OK\"", "fail /lotContents code 430\ntap detailButton"}) {
        Open(kGems);
        // This waits for the reload after the refusal, since the panel is already open. Without
        // the lottery in any group the player must land on the list. The next round opens with the
        // catalogue as it was.
        AmendTop([](R::LotTop& top) {
            for (const auto& group : top.lotGroup) group->lotIds.RemoveIf([](int id) { return id == kGems; });
        });
        Play(press);
        Play("tap ErrorDialogRoot/DialogPositiveButton\nwait-text plates0\nexpect-no-text gachaButtons0");
    }
}

TEST_F(GachaScreens, MidnightBringsTheFreeDrawBackToALotteryThatStaysOpen) {
    // The free button goes once it is used, while another button keeps the lottery open. The
    // script is played twice, so it must end on the same panel.
    const std::string draw = R"(tap "毎日1回は無料で引けます"
        tap gachaButtons0
        wait-text "無料です"
        tap "OK"
        wait-scene GACHARESULT
        tap BackButton
        wait-text gachaButtons1
        expect-no-text gachaButtons0)";
    Open(0);
    Play(draw);
    // A day later the list has to advertise the free draw again before the script can find its
    // text.
    Play("pass-time 86400\ntap BackButton\nwait-text \"1日1回無料\"");
    Play(draw);
}

TEST_F(GachaScreens, LeavingAFailedRefreshForTheTitleGoesThere) {
    Open(kGems);
    // The long wait at the end gives the interrupted draw time to carry on, which must not pull
    // the player away from the title.
    Play(R"(tap gachaButtons0
            tap "OK"
            tap replayButton
            fail /getCostumeList 503
            tap "OK"
            tap "タイトル画面へ"
            frames 90)");
    EXPECT_EQ(drive::ActiveScene(), Kp::SceneID::TITLE);
}

TEST_F(GachaScreens, WithoutRecommendationsTheListAndThePanelStillOpen) {
    // Both ways in are tried: 0 opens the list and the gem lottery its panel, and each would
    // otherwise look for a recommended costume.
    for (const int gachaId : {0, kGems}) {
        AmendTop([](R::LotTop& top) {
            for (const auto& tab : top.lotTab) tab->recommendLotIds = kEmptyList;
        });
        Open(gachaId);
        Play(Format("expect-no-text goDisplayGacha\nwait-text {0}", gachaId == 0 ? "plates0" : "displayCostumeName"));
    }
}

TEST_F(GachaScreens, TheContentsOfAFinishedBoxAreAskedOfNoOtherGacha) {
    Open(kSmallBox);
    // The box is replayed from thirty tickets down to 25 and the following draw ends it. The way
    // back to its contents then leads to another lottery, and the pause at the end lets a late
    // request reach the history.
    Play(R"(tap playVariableGachaButton
            tap "OK"
            wait-text "BOX切り替え"
            until-text "所持星祭りのくじ券:25枚" try "OK" replayButton
            tap "OK"
            wait-text "BOX終了"
            expect-no-text replayButton
            tap "OK"
            tap "BOXの中身へ"
            tap "初の10回"
            wait-text gachaButtons0
            frames 30)");
    EXPECT_EQ(Calls("/lotContents"), 0);
}

TEST_F(GachaScreens, TheNoticesOfABoxFollowOneAnother) {
    Open(kBox);
    // The bonus comes first, then the change of box, then the featured prize. Each must wait for
    // the one before it to be closed, and the replay button works after the last.
    Play(R"(tap playVariableGachaButton
            tap "OK"
            wait-text "獲得したおまけ"
            frames 20
            expect-no-text "BOX切り替え"
            expect-no-text "目玉アイテム獲得"
            tap "OK"
            wait-text "BOX切り替え"
            expect-no-text "目玉アイテム獲得"
            tap "OK"
            wait-text "目玉アイテム獲得"
            tap "OK"
            tap replayButton)");
}

TEST_F(GachaScreens, APaidDrawIsShownThoughTheCatalogueCannotBeFetched) {
    Open(kBox);
    // The failure is set after the button and before the OK, so it meets the fetch that follows
    // the paid draw. Without a catalogue there is nothing to offer again and no remaining number
    // to name, but costumes and notices must still appear.
    Play(R"(tap playVariableGachaButton
            fail /lotTop code 430
            tap "OK"
            tap ErrorDialogRoot/DialogPositiveButton
            wait-text listParent/CostumeIconA
            wait-text "獲得したおまけ"
            expect-no-text replayButton
            tap "OK"
            wait-text "次のBOXへ切り替わりました"
            tap "OK"
            wait-text "目玉アイテムを獲得しました"
            expect-no-text "残り報酬"
            tap "OK"
            tap "ガチャへ"
            wait-scene GACHATOP)");
}

TEST_F(GachaScreens, ComingBackToTheResultRepeatsNoNoticeAndSkipsACostumeThatIsGone) {
    Open(kGems);
    Play("tap gachaButtons1\ntap \"OK\"\nwait-text \"獲得したおまけ\"\ntap \"OK\"");
    const auto drawn = GachaResultArgments::playGachaResultData->getCostumeList;
    Play(R"(goto GACHATOP
            wait-text gachaButtons0
            tap BackButton
            frames 20)");
    // The costume leaves the player's list and stays in the saved result, so one of the ten icons
    // must be missing on the return.
    GameData::userCostumeList.RemoveIf(
        [&](const auto& owned) { return owned->possessionId == drawn[0]->possessionId; });
    Play(R"(tap BackButton
            wait-text listParent/CostumeIconA @9
            frames 30
            expect-no-text "獲得したおまけ"
            expect-no-text listParent/CostumeIconA @10
            tap listParent/CostumeIconA @9
            tap unlockCostumeButon
            wait-text lockCostumeButon)");
    // The last icon is the ninth, whose costume was just unlocked, so its mark must follow the
    // change made on the other screen.
    EXPECT_FALSE(engine::Scene::Find("listParent")->Children().back()->FindDeep("goLockMark")->IsActiveSelf());
}

TEST_F(GachaScreens, APlateShowsOnlyThePrizeOfTheLatestBox) {
    const auto boxOf = [](R::BoxLotReward prize, int copies) {
        const auto box = MakeRef<R::BoxLotContents>();
        for (int i = 0; i < copies; ++i) *box->specialRewards.AddNew() = prize;
        return box;
    };
    // One window is filled three times, because the check is about what an earlier filling leaves
    // behind: the plates beyond the new number, and the icon of the other kind.
    const auto window = BoxGachaDetailWindow::CreateWindow();
    window->Show();
    window->SetData(boxOf({.costume = GameData::userCostumeList[0]}, 9), kBox);
    Play("wait-text plates1/costumeIcon\nexpect-no-text plates0/itemIcon");
    window->SetData(boxOf({.gem = 5, .gold = 70}, 1), kBox);
    Play("wait-text \"ゴールド\"\nexpect-no-text plates0/costumeIcon\nexpect-no-text specialRewards/plates1");
    window->SetData(boxOf({.costume = GameData::userCostumeList[1]}, 1), kBox);
    Play("wait-text plates0/costumeIcon\nexpect-no-text plates0/itemIcon");
}

TEST_F(GachaScreens, EveryRarityIsStagedToItsEnd) {
    for (const auto& [rarity, word] : {std::pair{1, "N"}, {2, "R"}, {3, "SR"}, {4, "SSR"}, {5, "UR"}}) {
        const auto costume = GameData::userCostumeList.Find([&](const auto& owned) { return owned->rarity == rarity; });
        // Clears the previous round, so that the stage has only this costume to choose from.
        GachaResultArgments::Init();
        *GachaResultArgments::playGachaResultData->getCostumeList.AddNew() = {costume->possessionId};
        Play(
            Format("goto GACHAANIM\nwait-text \"{0}\"\nframes 90\nshot rarity_{0}\ntap 568 320\nwait-scene GACHARESULT",
                   word));
    }
}

}  // namespace
