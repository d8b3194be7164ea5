/*
 * Plays the tutorial of a new account through the real screens and checks how it ends: normally,
 * without the skip question, and with a request refused near the end. Shared step files carry the
 * player to the point of interest, and the stored data or the next scene shows the result. Name
 * checking is tested apart, without a game.
 */
#include "app/local_save_data.h"
#include "data/game_data.h"
#include "screens/story/tutorial_control.h"
#include "tests/support/game_test.h"
#include "ui/flows/nickname.h"

namespace {

using Tutorial = GameTest;

TEST(TutorialName, RefusesPairsOfTags) {
    // A pair counts even if the case of its letter differs or the first bracket is missing, as in
    // "b></b>".
    for (const char* name : {"<b>a</b>", "<I>a</i>", "b></b>", "<size=1>a</size>", "<color=red>a</color>"})
        EXPECT_TRUE(Nickname::HasMarkup(name)) << name;
    // A tag that is not closed, or closed by another one, passes, and so does "COLOR" in capitals.
    for (const char* name : {"アオイ", "<b>a", "<b>a</i>", "<COLOR=red>a</COLOR>"})
        EXPECT_FALSE(Nickname::HasMarkup(name)) << name;
}

TEST_F(Tutorial, AReviewBuildAsksNoSkipQuestionAndLeavesOutTheTalk) {
    Play("include include/new_player.steps");
    // Set before the registration steps. They then lead straight to TUTORIALEND, with no tap on
    // skipYesButton as in the tests below.
    GameData::IsReview = true;
    Play(R"(include include/register.steps
            wait-scene TUTORIALEND
            include include/choose_partner.steps
            wait-scene CHANGESCENELOADING)");
    EXPECT_EQ(TutorialControl::CurrentStep(), TutorialControl::Step::End);
}

TEST_F(Tutorial, TheAccountIsStoredOnlyOnceThePartnerIsAccepted) {
    // Loads the stored file anew at each call, so it shows what a restart would find and not what
    // the game holds in memory.
    const auto storedId = [] { return LocalDataManager::Load<LocalSaveData>()->UserID; };
    Play(R"(include include/new_player.steps
            include include/register.steps
            tap skipYesButton
            wait-scene TUTORIALEND
            until-text goDetail/okButton try 568 330
            fail /tutorialEnd code 430
            tap okButton
            tap "OK"
            wait-no-text "でよろしいですか？"
            tap "OK"
            frames 20
            expect-text okButton)");
    EXPECT_EQ(storedId(), "");

    // With no account stored, the restarted game has to begin the tutorial from its first step.
    Play("restart\ninclude include/new_player.steps");
    EXPECT_EQ(TutorialControl::CurrentStep(), TutorialControl::Step::TutorialStart);
}

TEST_F(Tutorial, ARefusedLoginDoesNotStrandThePlayer) {
    // The login after the choice of partner is refused, which leads to the title. From there a new
    // attempt must get through.
    Play(R"(include include/new_player.steps
            include include/register.steps
            tap skipYesButton
            include include/choose_partner.steps
            fail /login code 430
            tap "スキップ"
            until-scene TITLE try "OK"
            until-scene CHANGESCENELOADING try 568 200)");
}

}  // namespace
