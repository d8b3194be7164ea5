/*
 * Plays panel battles against the sandbox server as a player would, and checks how they cope with
 * refused, failed and repeated requests, odd replies, raids and the tutorial. The fixture's
 * helpers build on each other: Meet opens the choice of team, SetOut confirms one and enters
 * BATTLE2, and Begin and BeginRaid end where the first turn can be played. A test can then bend
 * things in three main places: a fail line upsets a coming request, AmendNext alters a coming
 * reply, and EditBattle changes the battle that the server holds.
 */
#include "sandbox/server/panel_battle.h"

#include "app/local_save_data.h"
#include "app/scene_control_helper.h"
#include "data/api.h"
#include "data/game_data.h"
#include "kp/sound_manager.h"
#include "sandbox/server/deeds.h"
#include "screens/battle/battle_manager.h"
#include "screens/battle_panel/battle_manager.h"
#include "tests/support/game_test.h"
#include "ui/battle/team_select.h"

namespace orsol::battle {
namespace {

using BattleBeginRequest::BattleType;
using NetworkConst::API;
using R = OrsolResponse;
using Result = BattleManager::Result;

class PanelBattle : public GameTest {
protected:
    PanelBattle() {
        Play("include include/veteran.steps");
        // Calls counts in this history, so it has to be kept before a test sends its first battle
        // request.
        driver.Server().KeepHistory();
    }

    /// Two waves, the first of three enemies.
    void Meet() { Play("battle 14 1\ntap Cell_1_1\nwait-text TeamSelect"); }
    // Needs the choice of team to be open already, and always takes the first team.
    void SetOut() { Play("tap TeamA/Choose\ntap \"OK\"\nwait-scene BATTLE2"); }
    void Begin() {
        Meet();
        Play("include include/panel_begin.steps");
    }
    // A raid asks about calling for help before its first turn. This stops at that question, for
    // tests that answer it themselves.
    void MeetRaid() {
        Play("battle 14 2\ntap Cell_2_0");
        SetOut();
        Play("wait-text RescueDialog");
    }
    void BeginRaid() {
        MeetRaid();
        // While the veil is up the battle takes no input, so its going marks the point where a
        // turn can be played.
        Play("tap \"キャンセル\"\nwait-no-text veil");
    }
    void Fall() { Play("include include/panel_fall.steps"); }
    // Comes back once the veil is gone again, that is, after the whole turn has been played out.
    void Attack() { Play("tap attackButton\nwait-no-text veil"); }
    // Touches the reply and not the battle behind it, so client and server can be made to
    // disagree. EditBattle is the way to change the server's side.
    void AmendNext(API api, std::function<void(R&)> amend) { driver.Server().TheGame().AmendNext(api, amend); }
    // A battle must have begun, since the latest one is used without a check.
    void EditBattle(const std::function<void(sandbox::PanelBattle&)>& edit) {
        driver.EditPlayer([&](sandbox::Player& player) { edit(*sandbox::LatestPanelBattle(player)); });
    }
    void ExpectWins(int battles, int raids) {
        using sandbox::Deed;
        // These are totals and not gains, which works because the veteran starts with none of
        // either.
        driver.EditPlayer([=](sandbox::Player& player) {
            EXPECT_EQ(std::pair(DeedsEver(player, Deed::WinBattle), DeedsEver(player, Deed::WinRaid)),
                      std::pair(battles, raids));
        });
    }

    // The instance exists only while a panel battle is open, so call this from within one.
    static BattleManager& Manager() { return *BattleManager::Instance(); }
    static float MusicVolume() {
        return Kp::SoundManager::Instance()->GetAudioSources(Kp::SoundManager::Type::Bgm)->volume;
    }
    // A retried request is counted again, which is what lets tests tell one attempt from two.
    int Calls(std::string_view path) { return static_cast<int>(std::ranges::count(driver.Server().History(), path)); }
};

TEST_F(PanelBattle, AHandOverThatNamesNoTeamLeadsToTheTitle) {
    Meet();
    GameData::battleArgument = {.Type = BattleType::MapBegin, .WaveGroupId = 1, .WaveGroupNo = 0};
    Play("expect-error \"cannot go on\"\ngoto BATTLE2\nwait-text \"予期せぬエラー\"\ntap \"OK\"\nwait-scene TITLE");
    // The missing team has to be noticed before the server is asked, so no battle is left begun.
    EXPECT_EQ(Calls("/battleBegin"), 0);
}

TEST_F(PanelBattle, LeavingByAnErrorLeavesNeitherItsSpeedNorItsHandOverToTheNextBattle) {
    Begin();
    Play("tap speedChangeButton");
    EXPECT_EQ(engine::Time::Scale(), 2);
    Play("fail /battleCommandAttack code 400\ntap attackButton\ntap \"タイトル画面へ\"\nwait-scene TITLE");
    EXPECT_EQ(engine::Time::Scale(), 1);

    Play("include include/login.steps");
    // The run is still open on the server after the error, so it is ended before a battle of the
    // other kind is started.
    driver.EditPlayer(sandbox::EndRun);
    Play("battle 1 1");
    // Two classes share this name. Finding the one from battle2 and no instance of this one shows
    // that the old hand-over did not open a panel battle again.
    EXPECT_TRUE(Find<battle2::BattleManager>());
    EXPECT_FALSE(BattleManager::Instance());
}

TEST_F(PanelBattle, TheMusicFadesAtAVictoryAndOnlyItsVolumeIsBackAfterwards) {
    Begin();
    const float volume = MusicVolume();
    // Without some volume to begin with, the 0 after the fade would prove nothing.
    ASSERT_GT(volume, 0);
    Play("fail /battleCommandAttack code 108\ntap attackButton\nwait-text \"VICTORY\"\nframes 35");
    EXPECT_EQ(MusicVolume(), 0);
    // The battle still runs on the server, so the result is refused and starts no music of its own.
    Play("wait-scene BATTLERESULT");
    EXPECT_EQ(MusicVolume(), volume);
    EXPECT_EQ(Kp::SoundManager::Instance()->NowSoundName(Kp::SoundManager::Type::Bgm), "");
}

TEST_F(PanelBattle, ABattleThatIsWonBeforeItBeginsLeadsOn) {
    Meet();
    // Armed before SetOut, because entering BATTLE2 sends the request. Here code 108 is taken as a
    // battle already won.
    Play("fail /battleBegin code 108");
    SetOut();
    Play("wait-text \"VICTORY\"\nexpect-no-text \"Now Loading\"\nwait-scene MAP\ninclude include/panel_begin.steps");

    // After a restart the battle is resumed, and the same code then leads to the result screen and
    // not back to the map.
    Play("restart\ninclude include/login.steps\nfail /battleBegin code 108\ninclude include/resume_map.steps");
    // The server knows the battle whose result is asked for.
    Play("wait-scene BATTLERESULT\nwait-text \"まだ終わっていません\"");
}

TEST_F(PanelBattle, ARefusedBeginningLeadsHome) {
    Meet();
    // Unlike code 108, this is a plain refusal: a message, and then home.
    Play("fail /battleBegin code 430");
    SetOut();
    Play("tap \"OK\"\nwait-scene HOME");
}

TEST_F(PanelBattle, ARefusedTeamChangeOrRetireBringsItsWindowBack) {
    Begin();
    // The next script taps inside the pause window without opening it, so it gets on only if the
    // refusal brought that window back.
    Play("fail /battleRetire code 430\ntap pauseButton\ntap \"リタイア\"\ntap \"はい\"\ntap \"OK\"");
    // Automatic play must not send the refused choice again by itself.
    Play("tap isAutoTeamSelectNextWave\ntap \"閉じる\"\ntap autoButton\nwound enemies");
    Play("fail /battleTeamChange code 430\ntap attackButton\ntap \"OK\"\nwait-text TeamSelect");
    Play("fail /battleRetire code 430\ntap \"リタイア\"\ntap \"はい\"\ntap \"OK\"");
    Play("tap TeamB/Choose\ntap \"OK\"\nwait-text \"WAVE 2/2\"");
    // One call was refused and one was chosen by hand. A third would mean that automatic play had
    // sent the choice again.
    EXPECT_EQ(Calls("/battleTeamChange"), 2);
}

TEST_F(PanelBattle, AContinueIsOfferedAgainAfterARefusalAndPaidOnce) {
    Begin();
    Fall();
    // Read after the fall and before the first offer. Between here and the end there are a refused
    // retire, a refused continue and one that timed out and was retried, yet one gem may be gone.
    const int gems = GameData::userData->freeGem;
    Play("fail /battleRetire code 430\ntap \"キャンセル\"\ntap \"はい\"\ntap \"OK\"\nwait-text \"ジェム1個で\"");
    Play("fail /battleContinue code 430\ntap \"OK\"\nwait-text ErrorDialogRoot/ConfirmDialog\ntap \"OK\"");
    Play("wait-text \"ジェム1個で\"\nfail /battleContinue timeout\ntap \"OK\"\nuntil-text TeamSelect try \"リトライ\"");
    EXPECT_EQ(GameData::userData->freeGem, gems - 1);
}

TEST_F(PanelBattle, OnlyALimitWithExactlyNoneLeftBarsAContinue) {
    Begin();
    Fall();
    // Cancelling the offer and then declining to retire opens it afresh, so it is built from the
    // values just set.
    const auto askAgain = [&](bool limited, int left, const char* shown) {
        Manager().HasContinueLimit = limited;
        Manager().RemainingContinueCount = left;
        Play(Format("tap \"キャンセル\"\ntap \"いいえ\"\nwait-text \"{0}\"", shown));
    };
    // Without a limit the 0 does not matter, and with one a count of -1 still allows a continue.
    // Only the limit together with exactly 0 bars it, and then OK leads to the defeat without a
    // request.
    askAgain(false, 0, "ジェム1個で");
    askAgain(true, -1, "ジェム1個で");
    askAgain(true, 0, "コンティニューできません");
    Play("tap \"OK\"\nwait-text \"DEFEAT\"");
    EXPECT_EQ(Calls("/battleContinue"), 0);
}

TEST_F(PanelBattle, ALoneTeamGoesStraightBackInAfterAContinue) {
    Begin();
    driver.EditPlayer([](auto& player) {
        // Empties the other two teams before the fall, so that none is left to choose from and the
        // choice of team can be skipped.
        for (const int team : {1, 2}) std::ranges::fill(sandbox::RunOf(player)->teams[team]->members, nullptr);
    });
    Fall();
    Play("tap \"OK\"\nwait-text \"TEAM CHANGE\"\nwait-no-text veil");
    EXPECT_EQ(Manager().Members()[0]->CurHp, Manager().Members()[0]->MaxHp);
    Attack();
}

TEST_F(PanelBattle, ComingBackFromTheGemShopResumesTheBattle) {
    Begin();
    Fall();
    // Only the client's count is emptied. Reopening the offer on the next line makes it show the
    // 0.
    GameData::userData->freeGem = GameData::userData->paidGem = 0;
    Play("tap \"キャンセル\"\ntap \"いいえ\"\nwait-text \"所持ジェム：0個\"\ntap \"OK\"\nwait-text \"ジェム不足\"");
    Play("tap \"OK\"\nframes 30");
    // Any scene that is pushed over the battle stands for the shop.
    Play("goto MENUOTHERS");
    while (SceneControlHelper::GetCurrentSceneID() != Kp::SceneID::BATTLE2) SceneControlHelper::PopScene();
    // The offer has to stand again after the return. The hand-over must read Resume by then, or
    // the scene would begin a new battle in place of the old one.
    Play("wait-scene BATTLE2\nwait-text \"ジェム1個で\"");
    EXPECT_EQ(Calls("/battleContinue"), 0);
    EXPECT_EQ(GameData::battleArgument.Type, BattleType::Resume);
}

TEST_F(PanelBattle, AnErrorEndsAutomaticPlayButNotItsSetting) {
    Begin();
    Play("tap autoButton\nfail /battleCommandAttack code 999\ntap attackButton\ntap \"リトライ\"");
    Play("wait-text turnCount\nwait-no-text veil\nframes 60");
    // The failed attack and its retry make two. The 60 idle frames before this would have brought
    // a third if automatic play were still on.
    EXPECT_EQ(Calls("/battleCommandAttack"), 2);
    EXPECT_FALSE(Manager().IsAuto());
    EXPECT_TRUE(LocalDataManager::Load<BattleSettingData>()->IsAuto);
}

TEST_F(PanelBattle, TheCameraSettingIsKept) {
    Begin();
    Play("tap pauseButton\ntap cameraEffect/off");
    EXPECT_FALSE(LocalDataManager::Load<LocalSaveData>()->BattleEffectsFlag);
}

TEST_F(PanelBattle, AMembersPanelOpensHerConditions) {
    Begin();
    Play("tap memberList/memberPanels0/Conditions\nwait-text \"発動中の状態変化\"");
}

TEST_F(PanelBattle, TheServerRefusesASkillOrABurstThatIsNotReady) {
    Begin();
    // Changes the client's gauge alone. At 99 the button must send nothing. At 100 it does, and
    // the server refuses because its own gauge is not full.
    Manager().ChangeRushGauge(99);
    Play("tap rushButton\nframes 10");
    EXPECT_EQ(Calls("/battleCommandRush"), 0);
    Manager().ChangeRushGauge(100);
    Play("tap rushButton\nwait-text \"ゼルスバーストの使用条件を満たしていません\"\ntap \"OK\"");

    // Only the server knows of this wait, so the client still offers the skill and is refused. The
    // reply to the next attack tells the client, and after that the sheet itself bars the skill.
    EditBattle([](auto& battle) { battle.fight.members[0]->skills[0]->wait = 2; });
    Play("tap memberList/memberPanels0/button\ntap current/Skill0\ntap \"OK\"");
    Play("wait-text \"スキルの使用条件を満たしていません\"\ntap \"OK\"\ntap CloseSheet");
    Attack();
    Play("tap memberList/memberPanels0/button\ntap current/Skill0\nwait-text \"再使用まで\"\nexpect-no-text \"OK\"");
}

TEST_F(PanelBattle, ListsOfOtherLengthsThanTheSlotsAreCutOrFilled) {
    Meet();
    // Cuts the members to two, adds one enemy too many and names a team that does not exist. The
    // third member's slot must still be there, marked as not existing.
    AmendNext(API::BattleBegin, [](R& reply) {
        reply.battleBegin->members.Edit().resize(2);
        reply.battleBegin->enemies.push_back(reply.battleBegin->enemies[0]);
        reply.battleBegin->teamIndex = 7;
    });
    Play("include include/panel_begin.steps");
    EXPECT_FALSE(Manager().Members().at(2)->IsExist);

    // Lists that are too long, indices of 9 that fit no slot, a null detail and a wave beyond the
    // last all have to be passed over without stopping the turn.
    AmendNext(API::BattleCommandAttack, [](R& reply) {
        auto& end = *reply.battleCommand->end;
        end.members.push_back(end.members[0]);
        end.enemies.push_back(end.enemies[0]);
        reply.battleCommand->details[0]->index = reply.battleCommand->details[0]->actions[0]->targetIndex = 9;
        reply.battleCommand->details.push_back(nullptr);
        end.result = Result::NextTeam;
        end.teams.AddNew()->members = {end.members[0]};
        end.currentWaveIndex = 5;
    });
    Play("tap attackButton\nwait-text TeamSelect\nexpect-no-text nextWave/Enemy0");
    const auto canChoose = [](std::string_view team) {
        return Find<TeamSelect>()->GetNode().FindDeep(team)->Find("Choose")->Get<Button>()->interactable;
    };
    // The added team has one member and can be chosen. There is no entry for the second team, so
    // its button must be off.
    EXPECT_TRUE(canChoose("TeamA"));
    EXPECT_FALSE(canChoose("TeamB"));
}

TEST_F(PanelBattle, TheChosenTargetTakesTheBlowsAndIsForgottenWhenItFalls) {
    Begin();
    // With 1 hp left on the server, a single blow fells the chosen enemy. The choice must then go
    // back to -1, or the next attack would aim at an empty slot.
    EditBattle([](auto& battle) { battle.fight.enemies[2]->hp = 1; });
    Play("tap enemies2/Target");
    Attack();
    EXPECT_FALSE(Manager().Enemies()[2]->IsAlive());
    EXPECT_EQ(Find<EnemyContainer>()->CurrentTargetIndex, -1);
    Play("expect-no-text enemies2");
}

TEST_F(PanelBattle, AFelledEnemyFadesAwayUnlessTheTurnsEndBringsItBack) {
    Begin();
    // Both enemies are struck down on the client, yet five frames later they must still be there,
    // since the end of the turn may say otherwise.
    for (const int slot : {0, 1}) Manager().ApplyEnemyDamage(slot, INT32_MAX, DamageType::Normal, {}, {});
    Play("frames 5\nexpect-text enemies0\nexpect-text enemies1");
    // The list holds slot 0 alone, alive again, and says nothing for slot 1. The first must return
    // to full alpha and not stay half faded, and the second must go.
    const auto survivor = MakeRef<R::BattleEnemy>(R::BattleEnemy{.curHp = 1});
    Manager().UpdateEnemies({survivor});
    Play("frames 20\nexpect-text enemies0\nexpect-no-text enemies1");
    EXPECT_EQ(Find<EnemyContainer>()->Panel(0).GetNode().Get<engine::CanvasGroup>()->alpha, 1);
}

TEST_F(PanelBattle, TheBurstMarkComesAndGoesWithAGaugeOfExactlyFull) {
    Begin();
    // Run in order, as each step depends on the one before. Reaching 100 from 99 brings one mark
    // and a second 100 adds none. A gauge of 120 shows none, and coming down from there to 100
    // does not bring it back.
    for (const auto& [gauge, marks] : {std::pair(99, 0), {100, 1}, {100, 1}, {40, 0}, {120, 0}, {100, 0}}) {
        Manager().ChangeRushGauge(gauge);
        driver.Frames();
        EXPECT_EQ(std::ssize(Manager().GetNode().GetAllInChildren<ComboBurst>()), marks) << gauge;
    }
}

TEST_F(PanelBattle, ATutorialShowsItsHelpHasNoWayOutAndEndsInTheTutorial) {
    Meet();
    const auto asTutorial = [](R& reply) { reply.battleBegin->isTutorial = true; };
    AmendNext(API::BattleBegin, asTutorial);
    SetOut();
    Play("wait-text \"ヘルプ\"\ntap \"閉じる\"\nexpect-no-text pauseButton\nwound enemies\ntap attackButton");
    Play("wait-text TeamSelect\nexpect-no-text retireButton\nexpect-no-text backHomeButton");
    // An amendment serves one reply, so the next beginning has to be marked as a tutorial again.
    // Its status says the battle is won, which must lead to the tutorial and not to the map.
    AmendNext(API::BattleBegin, [=](R& reply) {
        asTutorial(reply);
        reply.battleBegin->status = R::BattleBegin::Status::Win;
    });
    Play("tap TeamA/Choose\ntap \"OK\"");
    EXPECT_TRUE(
        driver.WaitUntil([] { return SceneControlHelper::GetCurrentSceneID() == Kp::SceneID::TUTORIALCONTROL; }));
}

TEST_F(PanelBattle, ARefusedCallForHelpStartsTheFirstTurnAndAFailedListShowsNothing) {
    MeetRaid();
    // The call for help is refused, but the veil must still lift. Otherwise the first turn could
    // never be played.
    Play("fail /battleRescue code 430\ntap DialogPositiveButton\ntap \"OK\"\nwait-no-text veil");
    Play("fail /battleEntrantList code 999\ntap entrants\nframes 30\nexpect-no-text window");
    Attack();
}

TEST_F(PanelBattle, TheRaidsClockAsksForTheOutcomeOnlyBetweenTurns) {
    BeginRaid();
    // The clock is at zero from this reply on, while five extra messages keep the turn running
    // long enough to be watched.
    AmendNext(API::BattleCommandAttack, [](R& reply) {
        reply.battleRaid->seconds = 0;
        for (int i = 0; i < 5; ++i) reply.battleCommand->details.AddNew()->messageTitle = "…";
    });
    Play("tap attackButton\nwait-text turnCount");
    ASSERT_TRUE(driver.WaitUntil([] { return Manager().RaidSeconds < 0; }));
    // The time is up and the turn still runs, so nothing may be asked yet. Once the turn is over,
    // one request has to follow.
    driver.Frames(30);
    EXPECT_TRUE(Find<BattleUI>()->IsVeiled());
    EXPECT_EQ(Calls("/battleCommandReload"), 0);
    EXPECT_TRUE(driver.WaitUntil([&] { return Calls("/battleCommandReload") == 1; }));
}

TEST_F(PanelBattle, ARaidKeepsOneClockOfRealSecondsThroughItsTeams) {
    BeginRaid();
    Play("wound party\nuntil-text TeamSelect try attackButton\ntap TeamB/Choose\ntap \"OK\"");
    Play("wait-text \"TEAM CHANGE\"\ntap speedChangeButtonSimple\nwait-no-text veil");
    // Set after the change of team and at a faster speed. 305 frames are about ten real seconds,
    // so 3735 drops to about 3725. A second clock, or one that followed the speed, would take off
    // more. 3725 seconds are 1 hour and 2 minutes, shown as 01:02.
    Manager().RaidSeconds = 3735;
    driver.Frames(305);
    EXPECT_NEAR(Manager().RaidSeconds, 3725, 1);
    EXPECT_EQ(TextOf("raidTimer"), "01:02");
}

TEST_F(PanelBattle, TheOthersCanWinARaidWhileThePartyIsDown) {
    MeetRaid();
    Play("tap DialogPositiveButton\ntap \"OK\"");
    Fall();
    // The enemies are felled on the server while the party is down, so the client learns of the
    // victory only by reloading.
    Play("tap \"キャンセル\"\ntap \"バトルへ\"\nwound enemies\ntap multiContinue/Reload\nwait-text \"VICTORY\"");
    Play("expect-no-text multiContinue\nwait-scene MAP\nwait-no-text veil");
    // A raid that is won counts as a battle as well.
    ExpectWins(1, 1);
}

TEST_F(PanelBattle, AVictoryCountsForTheChallengesOnce) {
    Begin();
    Play("wound enemies\ntap attackButton\ntap TeamA/Choose\ntap \"OK\"\nwait-text \"WAVE 2/2\"\nwait-no-text veil");
    // Winning the first wave is not yet a victory. The last blow times out and is sent again, and
    // must still count once.
    ExpectWins(0, 0);
    Play("wound enemies\nfail /battleCommandAttack timeout\ntap attackButton\nuntil-scene MAP try \"リトライ\"");
    ExpectWins(1, 0);
}

TEST_F(PanelBattle, ARandomPlayerOnARoughLineMeetsNoDeadEnd) {
    BeginRaid();
    // There is no expectation here, so the random play itself is the check.
    Play("monkey 4000 3 rough");
}

}  // namespace
}  // namespace orsol::battle
