/*
 * Plays the home screen and what is reached from it, against the sandbox server. Most tests either
 * arrive in the ordinary way or let the home request fail, and then dress the screen with a reply
 * of their own, so that only the fields they name take effect. Taps, texts and the stored settings
 * show the result. A few call the rules of the home directly and need no login. What the home
 * reads from the login data or the device's record must be set before the screen is dressed.
 */
#include "screens/home/home.h"

#include "app/battle_setting_data.h"
#include "app/local_save_data.h"
#include "app/now_loading.h"
#include "app/option_util.h"
#include "app/scene_control_helper.h"
#include "data/chara_util.h"
#include "data/item_util.h"
#include "data/record_io.h"
#include "data/records.h"
#include "data/screen_arguments.h"
#include "engine/scene/scene.h"
#include "kp/sound_manager.h"
#include "screens/home/home_banner.h"
#include "screens/home/home_widgets.h"
#include "stage/controller/base_controller.h"
#include "stage/dvn/dvn.h"
#include "stage/dvn/utility.h"
#include "tests/support/game_test.h"
#include "ui/popups/base_dialog.h"
#include "ui/widgets/paging.h"

namespace {

using engine::Scene;
using Orsol::UI::BaseDialog, Orsol::UI::DialogRoot;
using testing::ElementsAre;

class HomeTest : public GameTest {
protected:
    void Arrive() { Play("include include/veteran.steps"); }

    /// Gives up on the server's home reply, so that the test can dress the screen with its own.
    void ArriveUndecorated() {
        // The taps go on until the home appears; OK then closes the error, and the last frames let
        // the screen settle before it is dressed.
        Play("account veteran\nfail /getHome code 430\nuntil-scene HOME try 568 200\ntap \"OK\"\nframes 20");
    }

    // Goes through the same parsing as a reply, so fields that are left out keep their defaults.
    // The home scene must be open.
    static void Decorate(std::string_view json) {
        Scene::FindComponent<Home>()->Decorate(record::FromJson<OrsolResponse::HomeData>(json));
    }
};

TEST_F(HomeTest, ThePlayerCanLeaveAHomeWhoseRequestFailed) {
    ArriveUndecorated();
    // The tap asks the server again, now without a failure, and the member's talk shows that the
    // screen was completed.
    Play("tap AreaHome\nwait-text talks0/Frame");
}

TEST_F(HomeTest, AnEventStoryThatCannotBeginLeavesAWorkingHome) {
    Arrive();
    // The failure is on the story that the home starts and not on the home's own reply, so once it
    // is dismissed the screen must go on to the talk.
    Play("pass-time 86400\nfail /beginEventStory code 430\ntap AreaHome\ntap \"OK\"\nwait-text talks0/Frame");
}

TEST_F(HomeTest, TheReplyDecidesBadgesButtonsAndPopups) {
    ArriveUndecorated();
    // The friend points come from the login data and not from the reply, so they are set before
    // the screen is dressed with it.
    GameData::loginData->getFriendPoint = 30;
    GameData::loginData->usedSupporterCount = 3;
    Decorate(R"({"gift_count": 100, "raid_flag": 2, "can_receive_challenge_rewards": 1, "received_beginner_step": 2,
                 "happy_chara": [99, 5, 2], "sudden_event": [1], "info_banner": ["notice_welcome"]})");
    // Of the three happy members, 99 and 5 are passed over and the last is taken.
    EXPECT_EQ(Scene::FindComponent<HomeHappyChara>()->CharaData()->homeChara->charaId, 2);
    EXPECT_EQ(Scene::FindComponent<HomeHappyChara>()->CharaData()->State, HomeCharaData::CharaState::Happy);
    // A hundred gifts are written as 99+. The friend points may not show while the notice is open;
    // they follow once it is closed. No banners and no vote were sent, so neither part appears.
    Play(R"(frames 30
            expect-text "99+"
            expect-text goChallengeButtonBadge
            expect-text "初心者チャレンジへ"
            expect-no-text goRaidButton
            expect-no-text bannerUI
            expect-no-text voteDrawGroup
            expect-no-text "獲得トモダチメダル"
            tap InfoBanner/clickButton
            wait-text "3人のユーザをサポートしました。"
            frames 10
            shot friend_points
            tap "OK"
            tap ChallengeButton)");
    EXPECT_EQ(ChallengeArgments::RequestChallengeType, ChallengeArgments::ChallengeType::Beginner);
    // Cleared once they were shown, so the same points are not announced again.
    EXPECT_EQ(GameData::loginData->getFriendPoint, 0);
}

TEST_F(HomeTest, NoticesAwaitTheRoomAndKeepTheScreenDimmedUpToTheHelp) {
    Play("account fresh");
    bool hasBegun = false;
    // The checks run after each frame, because a flash of a single frame is what they are meant to
    // catch: a notice over the full loading screen, one without its picture, or a gap between two
    // of them.
    driver.afterFrame = [&] {
        const auto notice = Find<InfoBanner>();
        if (notice) {
            EXPECT_NE(NowLoading::Instance()->ShownMode(), NowLoading::Mode::Full);
            EXPECT_TRUE(Part<Image>(notice, "banner")->IsEnabled());
        }
        hasBegun |= bool(notice);
        // Before the first notice the screen need not be dimmed. From then on either a notice is
        // open or the dialog layer keeps it dark.
        EXPECT_TRUE(!hasBegun || notice || BaseDialog::GetDialogRoot()->Get<DialogRoot>()->IsDimmed());
    };
    Play(R"(until-scene HOME try BonusOkButton 568 200
            until-text "ヘルプ" try InfoBanner/clickButton
            frames 10)");
    // The hook refers to a local variable and must be gone before the test ends.
    driver.afterFrame = nullptr;
    // Without this the test would also pass if no notice had come up at all.
    EXPECT_TRUE(hasBegun);
}

TEST_F(HomeTest, AHiddenNoticeIsForgottenOnceTheServerWithdrawsIt) {
    ArriveUndecorated();
    const auto record = LocalDataManager::Get<LocalSaveData>();
    // One entry is still sent by the server and one is not. The festival notice is the only one
    // left to show, and its toggle adds it to the record.
    record->HiddenInfoBanners = {"withdrawn", "notice_welcome"};
    record->Write();
    Decorate(R"({"info_banner": ["notice_welcome", "notice_festival"]})");
    Play("tap InfoBanner/toggle\ntap InfoBanner/clickButton\nwait-text talks0/Frame");
    EXPECT_THAT(LocalDataManager::Load<LocalSaveData>()->HiddenInfoBanners,
                ElementsAre("notice_welcome", "notice_festival"));
}

TEST_F(HomeTest, PicturesThatAreMissingNeitherShowAVoteEntryNorHoldUpTheNotices) {
    ArriveUndecorated();
    // The first name carries the number of the vote's group. The pictures are declared missing so
    // that their absence does not fail the script by itself.
    Play("allow-missing \"home_7_result\"\nallow-missing \"info_cameback\"");
    GameData::loginData->gachaTimeLimitType = 6;
    Decorate(R"({"vote": {"group_id": 7, "end_date": "2020-01-01 00:00:00"}})");
    Play("tap InfoBanner/clickButton\nwait-text talks0/Frame\nexpect-no-text voteDrawGroup");
    // The entry is hidden, but the vote's data is still taken over.
    EXPECT_EQ(GameData::voteArgment.GetGroupId(), 7);
}

TEST_F(HomeTest, OnlyAnUnseenOrdinaryLotteryGroupLightsTheBadge) {
    const auto record = LocalDataManager::Get<LocalSaveData>();
    record->HiddenGachaGroupIds = {1};
    record->Write();
    // The new and the comeback group are not in the record either, yet they do not light the
    // badge; group 2 does.
    EXPECT_FALSE(Home::ShowFooterGachaBadge({1, Const::GACHA_NEW, Const::GACHA_CAMEBACK}));
    EXPECT_TRUE(Home::ShowFooterGachaBadge({1, 2}));
}

TEST_F(HomeTest, ThePartnerLeadsUpToTwoOtherOwnedMembers) {
    const auto join = [](int id, int owned, int partner) {
        *GameData::userCharaList.AddNew() = {.charaId = id, .favoriteFlag = partner, .possessionFlag = owned};
    };
    const auto chosenIds = [] {
        std::vector<int> ids;
        for (const auto& entry : Home::GetHomeChara()) ids.push_back(entry->homeChara->charaId);
        return ids;
    };
    // Member 1 is not owned and never appears, even when there is nobody else.
    join(1, 0, 0);
    join(2, 1, 0);
    EXPECT_THAT(chosenIds(), ElementsAre(2));
    join(3, 1, 1);
    // The partner joined last and still comes first.
    EXPECT_THAT(chosenIds(), ElementsAre(3, 2));
    join(4, 1, 0);
    join(5, 1, 0);
    // Kept in a variable because the two others may be chosen anew with each call, and the checks
    // below must speak of the same choice.
    const auto ids = chosenIds();
    ASSERT_THAT(ids, ElementsAre(3, testing::AnyOf(2, 4, 5), testing::AnyOf(2, 4, 5)));
    EXPECT_NE(ids[1], ids[2]);
}

TEST_F(HomeTest, TheCarouselTurnsEveryFourSecondsAndWrapsAround) {
    ArriveUndecorated();
    Decorate(R"({"banner": [{"name": "quest_1"}, {"name": "quest_2"}, {"name": "event_1", "type": 3, "id": 5}]})");
    // Half a turn of 120 frames, so each sample falls in the middle of a page's time: frames 60,
    // 180, 300 and 420 give pages 0, 1, 2 and again 0.
    driver.Frames(60);
    std::vector<int> pages;
    for (int turn = 0; turn < 4; ++turn, driver.Frames(120))
        pages.push_back(Scene::FindComponent<Orsol::UI::Pager>()->CurrentIndex());
    EXPECT_THAT(pages, ElementsAre(0, 1, 2, 0));
    Play("tap Banner2\nwait-scene EVENTQUEST");
    EXPECT_EQ(QuestArgments::selectQuestData->questId, 5);
}

TEST_F(HomeTest, ADatesGaugeStartsFromTheLevelBeforeIt) {
    Play("account fresh\ninclude include/login.steps");
    ASSERT_EQ(CharaUtil::GetUserChara(1)->level, 1);
    Play(R"(tap homeHappyChara
            wait-scene COMMUNICATION
            until-scene HOME try 568 320
            wait-text "デート報酬"
            until-text CharaGetExpWindow/levelText try DialogPositiveButton DialogNegativeButton)");
    const auto level = Scene::Find("CharaGetExpWindow")->FindDeep("levelText")->Get<Text>();
    // The date has already brought level 2 when the window opens. The text must begin with the old
    // level and only then climb, so it is read before the wait.
    EXPECT_EQ(level->PlainText(), "1/30");
    EXPECT_TRUE(driver.WaitUntil([&] { return level->PlainText() == "2/30"; }));
}

TEST_F(HomeTest, ADateIsNotLostWithTheRefreshAfterIt) {
    Play("account fresh\ninclude include/login.steps");
    constexpr int kPotion = 710;
    const int potions = ItemUtil::GetUserItemCount(kPotion);
    // The refused request belongs to the refresh around the date. Its dialog is closed with OK,
    // and the story and its reward must still follow.
    Play(R"(fail /getCostumeList code 430
            tap homeHappyChara
            tap "OK"
            wait-scene COMMUNICATION
            until-scene HOME try 568 320
            wait-text "デート報酬")");
    EXPECT_GT(ItemUtil::GetUserItemCount(kPotion), potions);
}

TEST_F(HomeTest, EveryMemberHasLinesForHomeADateAndASuddenEvent) {
    Arrive();
    for (int member = 1; member <= 6; ++member) {
        SCOPED_TRACE(member);
        // The change is made on the server's side, so the client has to restart and log in to see
        // it. The name takes the greeting to its greatest width.
        driver.EditPlayer([&](sandbox::Player& player) {
            player.partner = member;
            player.name = "あけぼののたび人";
        });
        Play("restart\ninclude include/login.steps\nframes 40");
        const auto greeting = Scene::Find("talks0")->FindDeep("message")->Get<Text>();
        EXPECT_LE(greeting->PreferredWidth(), greeting->GetRect().Size().x) << "the longest name makes it wrap";
        // The talk has to disappear first; otherwise the old one would pass for the answer to the
        // tap.
        Play(Format("shot partner{0}\nwait-no-text talks0/Frame\ntap 490 330\nwait-text talks0/Frame", member));
        for (const char* kind : {"Date", "Sudden"}) {
            // The script is named before the scene is entered. Each one must run to its end and
            // lead home, where a talk appears again.
            CommunicationArgments::script = Format("Chara/{0}/member{1}", kind, member);
            Play("goto COMMUNICATION\nwait-scene COMMUNICATION\nuntil-scene HOME try 568 320\nwait-text talks0/Frame");
        }
    }
}

TEST_F(HomeTest, TheInterfaceFadesWhileThePlayerIdlesAndATouchBringsItBack) {
    Arrive();
    // Nothing is touched until the buttons have faded. The point that is tapped then is free of
    // the hidden buttons, and the news button must return.
    Play("wait-no-text goNewsButton\nexpect-no-text MenuButton\ntap 200 300\nwait-text goNewsButton");
}

TEST_F(HomeTest, AVolumeIsHeardAtOnceAndStoredOnLeaving) {
    Arrive();
    const float before = OptionUtil::BgmVolume;
    // One slider goes up and the other down, so a mix-up of the two would show in the stored
    // values.
    Play("goto MENUOPTIONSOUND\ndrag bgmSlider/Travel/Knob 100 0\ndrag voiceSlider/Travel/Knob -100 0");
    Play("tap battleToggle3");
    const float heard = Kp::SoundManager::Instance()->GetVolume(Kp::SoundManager::Type::Bgm);
    const float voice = Kp::SoundManager::Instance()->GetVolume(Kp::SoundManager::Type::Voice);
    EXPECT_GT(heard, before);
    // The player hears the new volume while the option still has the old one; it is stored only by
    // the step that follows.
    EXPECT_EQ(OptionUtil::BgmVolume, before);
    Play("tap soundButton\nframes 30\nexpect-text battleToggle3/Box/On");
    EXPECT_FLOAT_EQ(LocalDataManager::Load<LocalSaveData>()->BgmVolume, heard);
    EXPECT_FLOAT_EQ(LocalDataManager::Load<LocalSaveData>()->VoiceVolume, voice);
    EXPECT_TRUE(LocalDataManager::Get<BattleSettingData>()->IsAutoTeamSelectNextWave);
}

TEST_F(HomeTest, QuittingOnTheSoundOptionsKeepsThem) {
    Arrive();
    // The page is never left in the ordinary way, so the restart itself has to keep the change.
    Play("goto MENUOPTIONSOUND\ntap soundToggle\nrestart\nwait-scene TITLE");
    EXPECT_FALSE(OptionUtil::SoundFlag);
}

TEST_F(HomeTest, RefusedSettingsAreNotStoredOnTheDeviceEither) {
    Arrive();
    // The name consists of an ordinary and a full-width space, and the size and the notifications
    // are changed too. After the refusal the field shows the stored name again and the other two
    // keep their old values.
    Play(R"(goto MENUOPTIONOTHER
            tap inputField
            key SelectAll
            type "　 "
            tap Size1
            tap notifyToggle
            fail /setSettings code 430
            tap saveButton
            tap "OK")");
    EXPECT_EQ(Scene::FindComponent<InputField>()->GetText(), GameData::userData->name);
    EXPECT_EQ(OptionUtil::SSType, 0);
    EXPECT_TRUE(LocalDataManager::Load<LocalSaveData>()->NotifyFlag);
}

TEST_F(HomeTest, ARunningVoteGetsItsEntry) {
    ArriveUndecorated();
    Decorate(R"({"vote": {"group_id": 1, "end_date": "2099-01-01 00:00:00"}})");
    Play("wait-text voteDrawGroup\nwait-text talks0/Frame\nshot vote_entry");
    // The entry fades in, so the check waits until the talk is there as well.
    EXPECT_EQ(Scene::Find("voteDrawGroup")->Get<CanvasGroup>()->alpha, 1);
}

TEST_F(HomeTest, EachKindOfBannerLeadsToItsScene) {
    using enum Kp::SceneID;
    using Type = HomeBanner::Type;
    Arrive();
    const std::pair<Type, Kp::SceneID> kCases[] = {{Type::Gacha, GACHATOP},
                                                   {Type::Exchange, EXCHANGESHOP},
                                                   {Type::Chara, QUESTMISSIONSELECT},
                                                   {Type::Event, QUESTMISSIONSELECT}};
    for (const auto& [type, scene] : kCases) {
        SCOPED_TRACE(engine::EnumName(type));
        RefList<OrsolResponse::HomeBanner> banners;
        *banners.AddNew() = {"quest_1", static_cast<int>(type), 0};
        // Replaces the banners directly, with one of the kind under test, so no new reply from the
        // server is needed.
        Scene::FindComponent<HomeBanner>()->Init(banners);
        Play("frames 2\ntap Banner0");
        // The scenes close in different ways, so several buttons are tried until the home is back
        // for the next round.
        Play(Format("wait-scene {0}\nuntil-scene HOME try \"閉じる\" \"キャンセル\" BackButton\nwait-text talks0/Frame",
                    scene));
    }
    // A number instead of a list fills the carousel with placeholders. The second one is tapped
    // and must lead nowhere.
    Scene::FindComponent<HomeBanner>()->Init(2);
    Play("frames 2\ntap RightButton\nframes 30\ntap Banner1\nframes 30\nshot placeholder_banners\nwait-scene HOME");
}

// Home, the vote and the room hub open out of black, and their buttons work meanwhile.
TEST_F(HomeTest, NoSceneStaysCoveredByAFadeThatWasCutShort) {
    Arrive();
    // The hub must follow the vote, for it then takes the screen to be uncovered.
    for (const char* scene : {"VOTETOP",       "DIORAMATOP",     "VOTERANKING",     "DIORAMASHOP",  "DIORAMARANKING",
                              "DIORAMAFOLLOW", "DIORAMAPOST",    "QUESTSELECT",     "RAIDSELECT",   "MEMBERTOP",
                              "DECKMAKE2",     "COSTUMEPOWERUP", "GACHATOP",        "SHOPGEMS",     "EXCHANGESHOP",
                              "STORY",         "ITEM",           "FRIENDLIST",      "GIFTBOX",      "CHALLENGE",
                              "WAREHOUSETOP",  "SERIALCODE",     "MENUOPTIONSOUND", "MENUPASSWORD", "MENUOTHERS"}) {
        // Starts a fade that the change of scene interrupts. Sixty frames later the layer over the
        // screen must be fully transparent, whatever the fade had reached.
        dvn::Utility::Fade(1);
        Play(Format("goto {0}\nwait-scene {0}\nframes 60", scene));
        EXPECT_EQ(dvn::Stage().GetController(0, dvn::Type::Screen)->GetColor().a, 0) << scene;
    }
}

TEST_F(HomeTest, TheVoteIsStagedAgainAfterADetourFromItsRanking) {
    Arrive();
    // The detour through the items goes one scene further than the ranking, so the way back passes
    // the ranking before the vote, which then has to set its stage again.
    Play("goto VOTETOP\nframes 30\ngoto VOTERANKING\ngoto ITEM");
    Play("tap BackButton\nwait-scene VOTERANKING\ntap BackButton\nwait-scene VOTETOP\nframes 30\nshot vote_again");
    EXPECT_TRUE(dvn::Stage().GetController(0, dvn::Type::Bg)->Visible);
}

}  // namespace
