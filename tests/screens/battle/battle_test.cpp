/*
 * Plays the battle screen against a sandbox server and checks how it copes with refusals, lost
 * replies, unfitting results, early exits and changes made behind its back. A test logs in, starts
 * a battle through scripted steps and usually waits until the input board is ready; from there it
 * mixes taps with direct calls to the battle manager. In between it edits the player's saved
 * battle on the server or amends the next reply. The outcome is read from the actors, from the
 * saved battle and from the number of requests in the server's history.
 */
#include "sandbox/server/battle.h"

#include "app/battle_setting_data.h"
#include "app/option_util.h"
#include "app/scene_control_helper.h"
#include "data/api.h"
#include "data/game_data.h"
#include "engine/render/camera.h"
#include "kp/device.h"
#include "screens/battle/battle_manager.h"
#include "screens/battle/battle_status.h"
#include "screens/battle/hud.h"
#include "screens/battle/input_board.h"
#include "stage/controller/base_chara_controller.h"
#include "stage/controller/camera_controller.h"
#include "tests/support/game_test.h"

namespace orsol::battle2 {
namespace {

using BattleBeginRequest::BattleType;
using NetworkConst::API;

class BattleScene : public GameTest {
protected:
    // The history is asked for after the login steps have run, so what Calls counts is what the
    // test does from then on.
    void LogIn(std::string_view account = "veteran") {
        Play(Format("account {0}\ninclude include/login.steps", account));
        driver.Server().KeepHistory();
    }
    void Begin(int quest, int stage, std::string_view account = "veteran") {
        LogIn(account);
        Play(Format("give ap 30\nbattle {0} {1}", quest, stage));
        // A raid opens with a dialog before the board comes up, and its cancel button moves past
        // it. Tests that need that dialog start the battle themselves instead of calling this.
        if (sandbox::FindStage(quest, stage).type == Const::StageType::Raid) Play(R"(tap "キャンセル")");
        AwaitBoard();
    }
    void AwaitBoard() {
        // Checks for the board first because there is none while the scene loads; one that exists
        // may still be busy with a turn. A timeout leaves this helper alone, as ASSERT_TRUE
        // returns from the function it stands in, and the calling test runs on.
        ASSERT_TRUE(driver.WaitUntil([] { return Board() && Board()->IsWaiting(); }));
    }
    void Open(const orsol::battle2::BattleArgument& argument) {
        // The scene takes its battle from this global, so it has to be set before the scene
        // changes.
        GameData::battle2Argument = argument;
        Play("goto BATTLE2");
    }
    /// Wipes the party out and waits for the offer.
    void Fall() { Play("wound party\nuntil-text \"コンティニュー\" aim any"); }
    /// Plays back made-up actions.
    void Show(std::string_view actions) {
        // The doubled braces are Format's escapes for single ones, so the text ends up inside one
        // actions array. The battle goes straight to the manager without a request, and the 90
        // frames give it time to play.
        Manager().Effect(MakeRef<Battle>(record::FromJson<Battle>(Format(R"({{"actions": [{0}]}})", actions))));
        driver.Frames(90);
    }

    void AnswerNext(NetworkConst::API api, Battle::Result result) {
        // The result is captured by value because the lambda runs when the reply is made, long
        // after this helper has returned. Other fields of the reply stay as they were.
        driver.Server().TheGame().AmendNext(api, [result](OrsolResponse& reply) { reply.battle->result = result; });
    }

    static BattleManager& Manager() { return *engine::Scene::FindComponent<BattleManager>(); }
    static Handle<InputBoard> Board() { return engine::Scene::FindComponent<InputBoard>(); }
    // In these tests the party has the indexes from 0 and its opponents those from 10.
    static Actor& At(int index) { return *Manager().Actors().at(index); }
    int Calls(std::string_view path) { return static_cast<int>(std::ranges::count(driver.Server().History(), path)); }
    sandbox::SavedBattle Saved() {
        sandbox::SavedBattle saved;
        // Takes the last battle in the player's list, so one must have been begun. Call it again
        // after a turn to see the new state.
        driver.EditPlayer([&](sandbox::Player& player) { saved = *sandbox::BattlesOf(player).back(); });
        return saved;
    }
};

TEST_F(BattleScene, ABadHandOverLeadsToTheTitleAndWritesNoSettings) {
    LogIn();
    const auto settings = LocalDataManager::Load<BattleSettingData>();
    // Saved as true beforehand, so that a failed start which wrote settings of its own would show
    // up as false below.
    settings->IsDouble = true;
    settings->Write();
    // The error is announced before the step that raises it, here the opening of the scene with an
    // empty argument.
    Play("expect-error \"cannot go on\"");
    Open({});
    Play("wait-text \"予期せぬエラー\"\ntap \"OK\"\nwait-scene TITLE");
    EXPECT_TRUE(LocalDataManager::Load<BattleSettingData>()->IsDouble);
    EXPECT_TRUE(OptionUtil::SoundFlag);
    EXPECT_EQ(Calls("/battleBegin"), 0);
}

TEST_F(BattleScene, ABattleThatCannotBeginLeadsHome) {
    LogIn();
    Open({.Type = BattleType::Rescue, .BattleId = "over", .DeckId = 1});
    Play("wait-text \"すでに終了\"\ntap \"OK\"\nwait-scene HOME");

    Ref<sandbox::SavedBattle> full;
    // Picks a full raid from the server's own offers, so the player's data must hold at least one.
    driver.EditPlayer([&](auto& player) {
        full = sandbox::OpenRaids(player).Find([](const auto& open) { return open->raid->IsFull(); });
    });
    Open({.Type = BattleType::Rescue, .BattleId = full->id, .DeckId = 1});
    Play("wait-text \"満員\"\ntap \"OK\"\nwait-scene HOME");
    // The two refused rescues must not have cost any BP.
    EXPECT_EQ(GameData::userData->bp, Const::MaxBp);

    Play("give ap -84\nbattle 1 1\nwait-text \"スタミナが足りません\"\ntap \"OK\"\nwait-scene HOME");
}

TEST_F(BattleScene, ALaterWaveThatFindsTheBattleGoneLeadsToTheTitle) {
    Begin(1, 1);
    // Set after Begin, so the first wave has already loaded; the request that meets the error is
    // the one for the next wave.
    AnswerNext(API::BattleBegin, Battle::Result::ErrorOverCapacity);
    Play("expect-error \"cannot go on\"\nuntil-text \"予期せぬエラー\" aim any\ntap \"OK\"\nwait-scene TITLE");
}

TEST_F(BattleScene, AResultThatDoesNotSuitItsRequestLeadsToTheTitle) {
    Begin(5, 5);
    // NextTurn is a proper result for a turn but not for a reload, and the client has to tell them
    // apart by the request it made.
    AnswerNext(API::BattleReload, Battle::Result::NextTurn);
    Play("expect-error \"cannot go on\"\ntap reload\nwait-text \"予期せぬエラー\"\ntap \"OK\"\nwait-scene TITLE");
}

TEST_F(BattleScene, ABattleThatEndedMeanwhileGoesStraightToItsResult) {
    Begin(1, 1);
    // The battle is lost on the server while the client still shows it as running. Resuming it by
    // id must then lead to the result without a board in between.
    driver.EditPlayer([](auto& player) { Finish(*sandbox::BattlesOf(player).back(), sandbox::Outcome::Lost, 0); });
    Open({.Type = BattleType::Resume, .BattleId = Manager().BattleId()});
    Play("wait-scene BATTLERESULT\nwait-text loseUI");
}

TEST_F(BattleScene, MembersWhoSparStandInBanksOfTheirOwnWaveAfterWave) {
    Begin(4, 3);
    EXPECT_EQ(At(10).bank, 6);
    EXPECT_EQ(At(10).controller->ID(), 4);
    EXPECT_TRUE(At(10).orderIcon);
    Play("frames 15\nshot sparring\nuntil-text \"WAVE 2/2\" aim any");
    AwaitBoard();
    // Index 10 is used again in the second wave: the model there had id 4 and must now have id 2,
    // so one left over from the first wave would fail here.
    EXPECT_EQ(At(10).controller->ID(), 2);
    EXPECT_TRUE(At(10).controller->Visible);
    // Replacing the opponents' models must leave the party's own in place.
    EXPECT_EQ(At(0).controller->ID(), At(0).data.textureId);
    Play("tap auto\naim 12\nframes 10\nshot sparring_second_wave\nexpect-text Sight\nwait-text \"VICTORY\"");
}

TEST_F(BattleScene, TheTutorialsFightExplainsItselfAndCostsNothing) {
    Play("include include/new_player.steps\ninclude include/register.steps");
    Play(R"(tap skipNoButton
            until-scene BATTLE2 try "OK" "はい" 568 320
            wait-text "ヘルプ"
            frames 15
            shot tutorial
            tap "閉じる"
            tap Menu
            frames 10
            expect-no-text "リタイア"
            until-text "ヘルプ" aim any
            tap "閉じる"
            until-text "VICTORY" aim any)");
    driver.EditPlayer([](sandbox::Player& player) {
        EXPECT_EQ(player.Current(sandbox::Player::Pool::Ap), player.Max(sandbox::Player::Pool::Ap));
        EXPECT_THAT(Drops(*sandbox::BattlesOf(player).back()), testing::IsEmpty());
    });
    EXPECT_TRUE(
        driver.WaitUntil([] { return SceneControlHelper::GetCurrentSceneID() == Kp::SceneID::TUTORIALCONTROL; }));
    // The tutorial goes back to its own scene instead of the result screen, so no argument for
    // that screen may be left behind.
    EXPECT_FALSE(GameData::battleResultArgument.Check());
}

TEST_F(BattleScene, TogglesAreLockedBelowTheirRanks) {
    LogIn("fresh");
    const auto settings = LocalDataManager::Load<BattleSettingData>();
    // Both toggles are saved as on for an account whose rank allows neither. The battle must
    // disregard the saved values, and the taps must bring up the needed ranks, 2 and 8, without
    // switching anything on.
    settings->IsDouble = settings->IsAuto = true;
    settings->Write();
    Play(
        "battle 1 1\ntap speed\nexpect-text \"ランク2\"\nshot locked\nwait-no-text \"ランク2\"\ntap auto\nexpect-text "
        "\"ランク8\"");
    EXPECT_FALSE(Manager().IsAuto());
    EXPECT_EQ(engine::Time::Scale(), BattleManager::SPEED_x1);
}

TEST_F(BattleScene, ALostReplyIsRetriedAndTheTurnAppliedOnce) {
    Begin(6, 4);
    const int full = At(10).data.curHp;
    Play(
        "fail /battleAction timeout\nkey Digit1\naim 10\nwait-text \"リトライ\"\nframes 60\nexpect-no-text nowLoading");
    // The timeout loses the reply and not the request: the saved battle already holds the damage
    // while the client waits with its retry dialog. This is the hp that one turn leaves.
    const int once = sandbox::LeaderOf(Saved().fight)->hp;
    EXPECT_LT(once, full);
    Play(R"(tap "リトライ")");
    ASSERT_TRUE(driver.WaitUntil([&] { return At(10).data.curHp < full; }));
    // Sending the turn again must bring the client to that same value. A server that applied it
    // twice would have gone below it.
    EXPECT_EQ(At(10).data.curHp, once);
    EXPECT_EQ(sandbox::LeaderOf(Saved().fight)->hp, once);
    AwaitBoard();
    // Still the one call made by Begin, so the retry did not fall back on fetching the battle
    // again.
    EXPECT_EQ(Calls("/battleBegin"), 1);
}

TEST_F(BattleScene, ATurnThatIsRefusedOrLeadsNowhereFetchesTheBattleAfresh) {
    Begin(1, 1);
    // The refusal shows a dialog, and closing it fetches the battle a second time, which brings
    // the wave banner back.
    Play("fail /battleAction code 430\naim 10\ntap \"OK\"\nwait-text \"WAVE 1/2\"");
    AwaitBoard();
    EXPECT_EQ(Calls("/battleBegin"), 2);
    // None names no next step. The client must fetch the battle a third time, now without a dialog
    // to close.
    AnswerNext(API::BattleAction, Battle::Result::None);
    Play("aim 10");
    ASSERT_TRUE(driver.WaitUntil([&] { return Calls("/battleBegin") == 3; })) << Calls("/battleAction");
    AwaitBoard();
}

TEST_F(BattleScene, TurnsThatNeverLeadOnEndInTheErrorDialog) {
    Begin(6, 4);
    Play("expect-error \"cannot go on\"\ntap auto");
    // Begin accounts for the first fetch. A fruitless turn raises the count to 2, another to 3,
    // and the third None ends in the error dialog instead of a fourth fetch.
    for (int fetched = 1; fetched <= 3; ++fetched) {
        ASSERT_TRUE(driver.WaitUntil([&] { return Calls("/battleBegin") == fetched; }));
        AnswerNext(API::BattleAction, Battle::Result::None);
    }
    Play("wait-text \"予期せぬエラー\"\ntap \"OK\"\nwait-scene TITLE");
}

TEST_F(BattleScene, AutomaticPlayTakesOverATurnThatHasBegun) {
    Begin(6, 4);
    Play("tap auto\nframes 2");
    EXPECT_FALSE(Board()->IsWaiting());
    // No shot is aimed in this test, so the one action sent has to come from automatic play.
    EXPECT_TRUE(driver.WaitUntil([&] { return Calls("/battleAction") == 1; }, 5));
}

TEST_F(BattleScene, TheMenuCountsWhatHasDroppedInThisWave) {
    // Once with the data in the reply and once without. The item count reads 1 both times, whereas
    // the gold is 4,321 with the data and 0 when it is missing.
    for (const bool sendsCounts : {true, false}) {
        Begin(1, 3);
        driver.EditPlayer([](auto& player) {
            const auto enemy = sandbox::FighterAt(sandbox::BattlesOf(player).back()->fight, 10);
            // With 1 hp left the next shot is fatal, and replacing the loot makes the counts in
            // the menu known beforehand.
            enemy->hp = 1;
            enemy->loot.clear();
            *enemy->loot.AddNew() = {.type = Const::RewardType::Item, .id = 300};
            *enemy->loot.AddNew() = {.type = Const::RewardType::Gold, .count = 4321};
        });
        driver.Server().TheGame().AmendNext(API::BattleAction, [=](OrsolResponse& reply) {
            if (!sendsCounts) reply.battle->data = nullptr;
        });
        Play("aim 10");
        ASSERT_TRUE(driver.WaitUntil([] { return At(10).data.curHp == 0; }));
        AwaitBoard();
        Play("tap Menu\nwait-text items0");
        EXPECT_EQ(std::pair(TextOf("items0"), TextOf("items4")),
                  std::pair(std::string("1"), std::string(sendsCounts ? "4,321" : "0")));
    }
}

TEST_F(BattleScene, TheMenuOpensAgainWhileTheServerIsSlow) {
    Begin(1, 1);
    Play("fail /battleAction timeout\naim 10\ntap Menu\ntap \"閉じる\"\ntap Menu");
}

TEST_F(BattleScene, RequestsMadeTogetherAreAllSent) {
    Begin(5, 5);
    // Three requests overlap here: the reload and the entrant list start in the same frame, and
    // the turn follows before either has been waited for. None may push another out.
    Manager().OnReloadButtonClicked();
    Manager().Entrant();
    Play("aim 10\nwait-text \"参加者一覧\"");
    ASSERT_TRUE(driver.WaitUntil([&] { return Calls("/battleAction") == 1; }));
    EXPECT_EQ(Calls("/battleReload"), 1);
}

TEST_F(BattleScene, WhatIsAskedForAgainOnASlowLineIsSentOnce) {
    Begin(5, 5);
    // The second press comes before the first has been answered and must not add a request.
    for (int press = 0; press < 2; ++press) Manager().Entrant();
    Play("wait-text \"参加者一覧\"\ntap \"OK\"\nwait-no-text EntrantDialog");
    EXPECT_EQ(Calls("/battleEntrantList"), 1);

    Manager().Rescue();
    Play("tap DialogPositiveButton\nwait-no-text RescueDialog");
    // Asked for again once the dialog is gone. The answer to the first request must still arrive,
    // and no second dialog may be left after it.
    Manager().Rescue();
    Play("wait-text \"救援依頼を送りました\"\ntap \"OK\"\nframes 30\nexpect-no-text RescueDialog");
    for (int press = 0; press < 2; ++press) Manager().Retire();
    Play("wait-scene BATTLERESULT");
    EXPECT_EQ(Calls("/battleRescue"), 1);
    EXPECT_EQ(Calls("/battleRetire"), 1);
}

TEST_F(BattleScene, ACheerIsSentEvenWhileARefreshIsInFlight) {
    Begin(5, 5);
    Manager().OnReloadButtonClicked();
    // Called in the same frame as the reload, so the cheer must be kept or sent alongside it, not
    // dropped because a request is under way.
    Manager().OnCheerButtonClicked();
    EXPECT_TRUE(driver.WaitUntil([&] { return Calls("/battleCheer") == 1; }));
}

TEST_F(BattleScene, ARetireWhileAWaveLoadsTakesTheLoadingBannerAway) {
    Begin(1, 3);
    // The banner is shown by hand, which spares the test a real change of wave. It is hidden until
    // then, so the search has to include inactive nodes; the plain search at the end finds nothing
    // once it is hidden again.
    Find<Ready>(engine::Inactive::Include)->Show();
    Manager().Retire();
    Play("wait-text \"DEFEAT\"");
    EXPECT_FALSE(Find<Ready>());
}

TEST_F(BattleScene, TheTurnMarkerFollowsAnEnemyButNotAMember) {
    Begin(1, 3);
    for (const int index : {0, 10}) {
        Node& model = At(index).controller->GetNode();
        At(index).SetActiveCurrent(true);
        // Moves the model away from where it stood, so a marker that stays put can be told from
        // one that follows.
        const Vec3 place = model.LocalPosition() + Vec3(1, 0, 1);
        model.SetLocalPosition(place);
        driver.Frames(2);
        // isEnemy serves as the expected value: false for index 0, whose marker must stay behind,
        // and true for index 10.
        EXPECT_EQ(Actor::CurrentMarker()->LocalPosition() == place, At(index).isEnemy);
        At(index).SetActiveCurrent(false);
    }
}

TEST_F(BattleScene, ARetireInMidTurnEndsTheBattleOnceAndNothingMoreIsSent) {
    Begin(6, 4);
    Play("tap auto\naim 10\nframes 10");
    Manager().Retire();
    Play("wait-text \"DEFEAT\"");
    // Counted once the defeat shows, so a turn sent after that would raise the number compared at
    // the end.
    const int turns = Calls("/battleAction");
    // The battle is already over for the client, so neither a second retire nor a late win may
    // change the outcome or send anything.
    Manager().Retire();
    Manager().Win();
    Play("frames 60\nexpect-no-text \"VICTORY\"\nwait-scene BATTLERESULT");
    EXPECT_EQ(Calls("/battleAction"), turns);
    EXPECT_EQ(Calls("/battleRetire"), 1);
}

TEST_F(BattleScene, ARetireFromABattleAlreadyWonShowsTheVictory) {
    Begin(1, 1);
    // Won on the server before the client knows. The answer to the retire must decide the banner,
    // not the button that was pressed.
    driver.EditPlayer([](auto& player) { Finish(*sandbox::BattlesOf(player).back(), sandbox::Outcome::Won, 0); });
    Play("tap Menu\ntap \"リタイア\"\ntap \"はい\"\nwait-text \"VICTORY\"");
}

TEST_F(BattleScene, GoingHomeAtAnyMomentOfATurnLeavesNothingBehind) {
    Begin(3, 4);
    const std::string id = Manager().BattleId();
    // Leaves the battle at different moments of a turn, from the shot itself to 40 frames after
    // it, and resumes the same battle for the next round.
    for (const int frames : {0, 1, 8, 14, 20, 28, 40}) {
        driver.EditPlayer([](auto& player) {
            // Refilled before every shot so that nobody falls in the seven rounds and the battle
            // can still be resumed.
            for (const auto& fighter : sandbox::BattlesOf(player).back()->fight.fighters)
                fighter->hp = fighter->maxHp = 9000;
        });
        Play("aim 10");
        driver.Frames(frames);
        Manager().Home();
        Play("wait-scene HOME\nframes 45");
        // The time scale and the stage's objects do not belong to the battle scene, so whatever it
        // fails to put back would carry over to the home screen.
        EXPECT_EQ(engine::Time::Scale(), 1);
        EXPECT_THAT(dvn::Stage().GetManager(dvn::Type::Unique)->GetAll(), testing::IsEmpty());
        Open({.Type = BattleType::Resume, .BattleId = id});
        AwaitBoard();
    }
}

TEST_F(BattleScene, WithoutGemsTheWayToTheShopResumesTheSameBattle) {
    Begin(6, 5, "fresh");
    // Changes the client's number alone; the server is not told. Cancelling the shortage dialog
    // must bring the offer back with 0 gems, and accepting the dialog the next time leads to the
    // shop.
    GameData::userData->freeGem = 0;
    Fall();
    Play("tap \"OK\"\nwait-text \"ジェム不足\"\ntap \"キャンセル\"\nwait-text \"所持ジェム：0個\"\ntap \"OK\"");
    Play("wait-text \"ジェム不足\"\ntap \"OK\"\nwait-no-text \"ジェム不足\"\nframes 2");
    // The argument must name the running battle before the player leaves, or coming back from the
    // shop could not resume it.
    EXPECT_EQ(GameData::battle2Argument.Type, BattleType::Resume);
    EXPECT_EQ(GameData::battle2Argument.BattleId, Saved().id);
}

TEST_F(BattleScene, GemsThatTheServerMissesLeadToTheShopToo) {
    Begin(6, 5, "fresh");
    Fall();
    // Here the client believes that it has gems and the server disagrees. Code 100 must lead to
    // the same shortage dialog and not to a retry, which could not help.
    Play("fail /battleContinue code 100\ntap \"OK\"\nwait-text \"ジェム不足\"\nexpect-no-text \"リトライ\"");
    Play("tap \"キャンセル\"\nwait-text \"ジェム1個\"");
}

TEST_F(BattleScene, AContinueCostsOneGemAndOneOfTheLimit) {
    Begin(3, 2, "fresh");
    Fall();
    int gems = 0;
    // Read from the server before paying; the second offer must show one gem less, with the
    // continues left down from 2 to 1.
    driver.EditPlayer([&](auto& player) { gems = player.gems; });
    Play("expect-text \"残り2回\"\ntap \"OK\"");
    AwaitBoard();
    EXPECT_TRUE(At(2).Visible());
    EXPECT_EQ(At(2).data.curHp, At(2).data.maxHp);
    Fall();
    Play(Format("expect-text \"残り1回\"\nexpect-text \"所持ジェム：{0}個\"", gems - 1));
}

TEST_F(BattleScene, WithNoContinueLeftNoneIsOfferedBeforeTheDefeat) {
    Begin(6, 6, "fresh");
    Fall();
    Play("wait-text \"コンティニューできません\"\ntap \"OK\"\nwait-text \"DEFEAT\"");
    // The client knows from the battle itself that no continue is left and does not have to ask.
    EXPECT_EQ(Calls("/battleContinue"), 0);
}

TEST_F(BattleScene, AContinueThatFindsTheBattleDecidedLeavesWithoutABanner) {
    Begin(6, 5, "fresh");
    Fall();
    // The battle is decided between the offer and its acceptance, so the continue meets one that
    // has already ended.
    driver.EditPlayer([](auto& player) { Finish(*sandbox::BattlesOf(player).back(), sandbox::Outcome::Lost, 0); });
    Play(R"(tap "OK")");
    EXPECT_TRUE(
        driver.WaitUntil([] { return SceneControlHelper::GetCurrentSceneID() == Kp::SceneID::BATTLERESULT; }, 40));
}

TEST_F(BattleScene, TheRecruitingPostNamesTheRoom) {
    LogIn();
    const auto device = Kp::RecordingDevice::Install();
    // Started without Begin, which would cancel the opening dialog that holds this button. The
    // recording device is in place by then and catches the address instead of a browser.
    Play("battle 5 5\ntap \"募集を投稿\"");
    EXPECT_THAT(device->openedUrls, testing::ElementsAre(testing::HasSubstr(Saved().raid->passphrase)));
}

TEST_F(BattleScene, AFallenRaiderMayWatchUntilTheTimeIsUp) {
    Begin(5, 5, "fresh");
    Fall();
    // Turning down the continue does not end a raid: the player can go back to watching and open
    // the offer again. After the hour has passed, the next reload brings the defeat.
    Play(R"(tap "キャンセル"
            tap "バトルへ"
            tap continueButton
            tap "キャンセル"
            tap "バトルへ"
            shot fallen
            pass-time 3600
            tap reload
            wait-text "DEFEAT")");
}

TEST_F(BattleScene, ACheerIsKeptUntilSomebodyStands) {
    Begin(5, 5);
    driver.EditPlayer([](auto& player) { sandbox::BattlesOf(player).back()->raid->cheer = 100; });
    Fall();
    // The cheer is full at 100, yet it must not show while the whole party is down.
    Play("expect-no-text cheer");
    // One that was pressed before the last blow had landed is sent after it.
    Manager().OnCheerButtonClicked();
    ASSERT_TRUE(driver.WaitUntil([&] { return Calls("/battleCheer") == 1; }));
    // The continue puts the party back on its feet, and the cheer kept until then has to appear.
    Play("tap \"OK\"");
    AwaitBoard();
    Play("expect-text cheer");
}

TEST_F(BattleScene, ARivalsRaidIsJoinedForBpAsItStands) {
    LogIn();
    Ref<sandbox::SavedBattle> offer;
    driver.EditPlayer([&](auto& player) { offer = sandbox::OpenRaids(player).back(); });
    Open({.Type = BattleType::Rescue, .BattleId = offer->id, .DeckId = 1, .SupporterId = "rival-2", .SupporterNo = 3});
    Play(R"(tap "キャンセル")");
    AwaitBoard();
    // The leader's hp must match the offered raid, so the damage done by others before joining is
    // kept.
    EXPECT_EQ(At(10).data.curHp, sandbox::LeaderOf(offer->fight)->hp);
    EXPECT_EQ(GameData::userData->bp, Const::MaxBp - StageOf(*offer).bp);
}

TEST_F(BattleScene, ARefusedCallForHelpStillLetsTheRaidStart) {
    LogIn();
    // The call for help is made from the opening dialog. Its refusal costs one more dialog, after
    // which the board must still come up.
    Play("battle 5 5\nfail /battleRescue code 430\ntap \"救援依頼\" @2\ntap \"OK\"");
    AwaitBoard();
}

TEST_F(BattleScene, ACallForHelpAnsweredWithNextWaveStillLetsTheRaidStart) {
    LogIn();
    // Set before the battle starts because the call for help comes ahead of the first turn.
    // NextWave must not send the client off to load a wave here.
    AnswerNext(API::BattleRescue, Battle::Result::NextWave);
    Play("battle 5 5\ntap \"救援依頼\" @2\nwait-text \"救援依頼を送りました\"\ntap \"OK\"");
    AwaitBoard();
}

TEST_F(BattleScene, ARefreshShowsTheEscortFallAndReturn) {
    Begin(5, 3);
    driver.EditPlayer([](auto& player) {
        auto& battle = *sandbox::BattlesOf(player).back();
        // A rival joins so that somebody else strikes between refreshes. The escort has 1 hp and
        // falls at the first blow, while the leader's million keeps the raid going.
        battle.raid->entrants.AddNew()->rival = 0;
        for (const auto& enemy : Standing(battle.fight, true)) enemy->hp = enemy->IsLeader() ? 1'000'000 : 1;
    });
    // How many refreshes the escort lasts is not fixed, so this stops as soon as 10 and 12 are
    // both down and gives up after 30.
    for (int refresh = 0; refresh < 30 && (At(10).Visible() || At(12).Visible()); ++refresh)
        Play("tap reload\nframes 30");
    ASSERT_FALSE(At(10).Visible() || At(12).Visible());

    // The rival is taken out again so that nobody strikes the escort before its return at half its
    // hp has been checked.
    driver.EditPlayer([](auto& player) { sandbox::BattlesOf(player).back()->raid->entrants.Edit().pop_back(); });
    Play("tap reload\nframes 30\nshot reinforced");
    EXPECT_TRUE(At(10).Visible() && At(10).VisibleStatus());
    EXPECT_EQ(At(10).data.curHp, At(10).data.maxHp / 2);
    EXPECT_EQ(At(10).controller->GetNode().LocalPosition(), At(10).home.position);
    // A returned enemy must also be a working target, so one more shot has to bring it below that
    // half.
    Play("aim 10");
    EXPECT_TRUE(driver.WaitUntil([] { return At(10).data.curHp < At(10).data.maxHp / 2; }));
}

TEST_F(BattleScene, PlaybackCopesWithPlacesAndActorsThatDoNotExist) {
    Begin(1, 3);
    Show(R"({"type": 1, "index": 77, "skill_type": 1},
            {"type": 2, "index": 0, "skill_type": 1, "effect_id": 99, "targets": [{"index": 77}, null, {"index": 10, "hp": 5}]},
            {"type": 5, "targets": [{"index": 11, "value": 9, "hp": 1}, {"index": 1, "value": -1, "hp": 1}]})");
    // Index 10 stands in the same list as a missing actor and a null, and its hp must still be
    // applied.
    EXPECT_EQ(At(10).data.curHp, 5);
    // Places 9 and -1 do not exist, so both actors have to end up in reserve.
    for (const int index : {1, 11})
        EXPECT_EQ(At(index).controller->GetNode().LocalPosition(), BattlePosition::kReserve.position);

    // An actor without a model has nothing to play, so its routines must end at once instead of
    // keeping a caller waiting.
    Actor modelless(At(0).data, false, 0, nullptr);
    EXPECT_FALSE(modelless.Attack().IsRunning());
    EXPECT_FALSE(modelless.Arrival().IsRunning());
}

TEST_F(BattleScene, AReactionPlaysItsEffectWhateverTheNumberButAHitOnlyFromOne) {
    Begin(1, 3);
    // Neither reply gives the target a value, so the type alone decides. The case that expects no
    // effect runs first because Actor::used is shared and may still hold the name afterwards.
    for (const auto& [type, plays] :
         {std::pair(Battle::Action::Type::Effect, false), {Battle::Action::Type::React, true}}) {
        const auto reply =
            Format(R"({{"actions": [{{"type": {0}, "targets": [{{"index": 10, "hp": 5}}]}}]}})", int(type));
        Manager().Effect(MakeRef<Battle>(record::FromJson<Battle>(reply)));
        driver.Frames(1);
        EXPECT_EQ(Actor::used.contains("Battle2/Effect0"), plays);
    }
}

TEST_F(BattleScene, DropsAddUpAndKeepClearOfWholeFieldEffects) {
    Begin(1, 3);
    const auto shownDrops = [] {
        return std::ranges::count_if(dvn::Stage().GetManager(dvn::Type::Template)->GetAll(), [](const auto& object) {
            return engine::Contains(object->GetNode().Name(), "drop_") && object->GetNode().IsActiveSelf();
        });
    };
    Show(
        R"({"type": 6, "targets": [{"index": 10, "items": [0, 1]}]}, {"type": 6, "targets": [{"index": 10, "items": [4]}]},
            {"type": 2, "index": 0, "skill_type": 1, "effect_id": 1})");
    // Two items and then one more from the same enemy make 3. The effect played after them must
    // not take over or hide any of the drops.
    EXPECT_EQ(shownDrops(), 3);
    At(10).PickItems();
    driver.Frames(30);
    EXPECT_EQ(shownDrops(), 0);
}

TEST_F(BattleScene, OneWhoReturnsWhileStillFallingIsSeen) {
    Begin(1, 3);
    // Both enemies are sent off and 10 is called back in the same playback. The end of its fall
    // must not hide it again, while 11 shows that falling still works.
    Show(R"({"type": 4, "targets": [{"index": 10, "value": 10}, {"index": 11, "value": 11}]},
            {"type": 5, "targets": [{"index": 10, "value": 0, "hp": 9}]})");
    EXPECT_TRUE(At(10).Visible() && At(10).controller->Visible);
    EXPECT_FALSE(At(11).Visible() || At(11).VisibleStatus());
}

TEST_F(BattleScene, ATargetArrowStandsAboveTheConditionIcons) {
    Begin(1, 1);
    const auto condition =
        MakeRef<Battle::Update::Condition>(Battle::Update::Condition{SkillEffectType(101), {}, "", 3});
    // With the other arrows hidden, the one found by name below belongs to actor 10.
    for (const auto& [index, actor] : Manager().Actors()) actor->HideTarget();
    At(10).UpdateConditions({condition});
    At(10).ShowTarget(Target::Type::Normal);
    driver.Frames(2);
    // Screen heights grow upwards: y is the lower edge of the arrow and Max().y the upper edge of
    // the icon.
    const float arrowFoot = engine::ScreenBounds(*engine::Scene::Find("arrow")).y;
    EXPECT_GE(arrowFoot, engine::ScreenBounds(Find<Condition>()->GetNode()).Max().y);
}

TEST_F(BattleScene, NothingCoversTheConditionIconsTheArrowsOrTheTurnRing) {
    const auto condition =
        MakeRef<Battle::Update::Condition>(Battle::Update::Condition{SkillEffectType(101), {}, "", 3});
    const auto bounds = [](const char* name) { return engine::ScreenBounds(*engine::Scene::Find(name)); };
    const auto overlap = [](engine::Rect a, engine::Rect b) {
        // Edges that merely touch do not count: a span from 0 to 10 and one from 10 to 20 are
        // apart.
        return a.x < b.Max().x && b.x < a.Max().x && a.y < b.Max().y && b.y < a.Max().y;
    };
    for (const auto& [quest, stage] : {std::pair(1, 1), {3, 4}, {17, 3}}) {
        Begin(quest, stage);
        driver.Frames(15);
        const auto ring = engine::Camera::Main()->WorldToScreenPoint(Actor::CurrentMarker()->Position());
        EXPECT_TRUE(Actor::CurrentMarker()->IsActiveSelf());
        EXPECT_GT(ring.y, bounds("detail").Max().y + 10) << quest;

        for (const auto& [index, actor] : Manager().Actors()) {
            // Three conditions at once make the row wide enough to show a collision that a single
            // icon might miss.
            actor->UpdateConditions({condition, condition, condition});
            if (actor->IsOnField()) actor->ShowTarget(Target::Type::Normal);
        }
        driver.Frames(2);
        for (const auto& image : engine::Scene::Find("hudContainer")->GetAllInChildren<Image>())
            for (const char* control : {"order", "wave", "volume", "detail"})
                EXPECT_FALSE(overlap(engine::ScreenBounds(image->GetNode()), bounds(control)))
                    << quest << ": " << control << " covers " << image->GetNode().Name();
    }
}

TEST_F(BattleScene, ABadgeHidesNoneOfTheHpBar) {
    Begin(1, 3);
    for (const auto& status : engine::Scene::FindComponents<BattleStatus>()) {
        // Looks the part up below this status, since other fighters have parts of the same name.
        const auto bounds = [&](const char* part) { return engine::ScreenBounds(*status->GetNode().FindDeep(part)); };
        EXPECT_LE(bounds("element").Max().x, bounds("hpGauge").x);
    }
}

TEST_F(BattleScene, ALateIconDoesNotReplaceTheConditionThatFollowedIt) {
    Begin(1, 1);
    const auto status = engine::Scene::FindComponent<BattleStatus>();
    const auto show = [&](int type) {
        status->ResetConditions({MakeRef<Battle::Update::Condition>(
            Battle::Update::Condition{static_cast<SkillEffectType>(type), {}, "", type})});
    };
    // The first round lets the icon load undisturbed, so its sprite can serve as the expected one.
    show(101);
    driver.Frames(30);
    const auto icon = status->GetNode().GetInChildren<Condition>()->GetNode().Find("icon")->Get<Image>();
    const auto wanted = icon->sprite;
    // No frame runs between these two calls, so the icon for 232 may arrive after 101 is wanted
    // again and must then be thrown away.
    show(232);
    show(101);
    driver.Frames(30);
    // Without this, two missing sprites would compare as equal and the test would pass.
    EXPECT_TRUE(wanted);
    EXPECT_EQ(icon->sprite, wanted);
    EXPECT_EQ(status->GetNode().GetAllInChildren<Condition>().size(), 1);
}

TEST_F(BattleScene, ARevivalAsksWhomAndAnAilmentSkipsTheBoard) {
    Begin(6, 4);
    driver.EditPlayer([](auto& player) {
        const auto& fighters = sandbox::BattlesOf(player).back()->fight.fighters;
        // Sets the order of turns: fighter 0 gets 10,001, fighter 1 gets 10,000 and the others 0.
        // The afflicted one comes first and is passed over, and the board opens for the one with
        // the revival.
        for (const auto& fighter : fighters) fighter->gauge = fighter->index < 2 ? 10'001 - fighter->index : 0;
        sandbox::Afflict(*fighters[0], {232, 0, 1});
        fighters[1]->skills[1]->id = 33;
        fighters[5]->hp = 0;
        fighters[5]->place = 15;
    });
    Open({.Type = BattleType::Resume, .BattleId = Manager().BattleId()});
    Play(R"(wait-text "行動不能:麻痺"
            frames 4
            shot palsy
            wait-text "通常攻撃"
            key Digit2
            tap "キャンセル"
            tap Skill1/Picture/Press
            wait-text "復活させる"
            frames 10
            shot revive
            tap Member5/Choose)");
    // Member 5 had 0 hp, so anything above it means that the revival reached the member who was
    // chosen.
    EXPECT_TRUE(driver.WaitUntil([] { return At(5).data.curHp > 0; }));
}

TEST_F(BattleScene, ALongPressExplainsASkillWithoutChoosingIt) {
    Begin(6, 4);
    Play("hold Skill1/Picture/Press 20\nexpect-no-text detail/nameText\nexpect-text Skill0/Selected");
    // Another window may cut it short, before or after it counts as long.
    for (const int frames : {5, 20}) {
        engine::Input::PostButton(engine::MouseButton::Left, true);
        driver.Frames(frames);
        // The press ends by a cancel instead of a release, after 5 frames as a short one and after
        // 20 as a long one. Either way the explanation must be gone and no skill chosen.
        engine::Input::PostCancel();
        Play("frames 20\nexpect-no-text detail/nameText");
    }
    Play(
        "tap Skill1/Picture/Press\nexpect-text detail/nameText\nexpect-text Skill1/Selected\nexpect-no-text "
        "Skill0/Selected");
}

TEST_F(BattleScene, TheTestControlsReplayALocalBattleAndLeaveItAsItWas) {
    // Puts the viewer in place of the boot scene, so the test controls open without a login. The
    // history is kept to show that no battle is requested.
    engine::Scene::Register(static_cast<int>(Kp::SceneID::BOOT), "Viewer/Fight");
    driver.Server().KeepHistory();
    Play(R"(tap "FlyText"
            expect-text normalDamage
            expect-text "9999"
            tap "Attack"
            tap "Arrival"
            tap Dropdown_Index
            tap "11"
            tap "Effect"
            tap "Overdrive"
            frames 10
            shot test_controls)");
    EXPECT_TRUE(dvn::Stage().GetTransform(111, dvn::Type::Template)->IsActiveSelf());
    EXPECT_EQ(Calls("/battleBegin"), 0);

    const Handle<Node> camera = dvn::Stage().MainCamera()->GetNode();
    const Vec3 before = camera->Position();
    Play("tap \"Victory\"\nframes 40");
    EXPECT_NE(camera->Position(), before);
    driver.Frames(120);
    // The victory moves the camera, and it must come back to exactly where it was, or the next
    // replay would start from a shifted view.
    EXPECT_EQ(camera->Position(), before);
    EXPECT_TRUE(At(0).VisibleStatus());
    EXPECT_FALSE(engine::Scene::FindComponent<FlyText>());

    BattleModelController loader;
    auto loading = loader.Load(9, 1011, 1);
    // No component runs this routine, so the wait steps it by hand until Step returns false.
    EXPECT_TRUE(driver.WaitUntil([&] { return !loading.Step(); }));
    EXPECT_EQ(loader.controller->ID(), 1);
}

}  // namespace
}  // namespace orsol::battle2
