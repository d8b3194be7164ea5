/*
 * Drives the title screen with short scripts of taps and waits, and checks the login, its error
 * dialogs, the news view, the cache button and the loading scene that runs the queued API calls.
 * Tests change global game data or make the server fail at a chosen moment, then let the script go
 * on. The last test calls the address check directly, without any screen.
 */
#include "screens/title/title.h"

#include "app/now_loading.h"
#include "app/scene_control_helper.h"
#include "data/api.h"
#include "data/game_data.h"
#include "data/item_util.h"
#include "data/local_date_time.h"
#include "engine/platform/files.h"
#include "engine/ui/web_view.h"
#include "net/network_const.h"
#include "tests/support/game_test.h"
#include "tools/drive/screen.h"

using Kp::SceneID;
using testing::ElementsAre;

namespace {

using TitleTest = GameTest;

// A filled API list shows that the first tap was taken. The login data is kept at that point, and
// the same spot is then tapped until HOME; a second login would replace that data.
TEST_F(TitleTest, TapsDuringTheFadeStartNoSecondLogin) {
    Play("account veteran\nwait-scene TITLE\ntap 568 200");
    ASSERT_TRUE(driver.WaitUntil([] { return !GameData::changeSceneLoadingArgment.apiList.empty(); }));
    const auto login = GameData::loginData;
    Play("until-scene HOME try 568 200");
    EXPECT_TRUE(GameData::loginData == login);
}

TEST_F(TitleTest, ALoginForgetsTheItemsOfTheAccountBefore) {
    constexpr int kForeignItem = 987'654;
    Play("account veteran\nwait-scene TITLE");
    // This item is in no login reply, so finding it afterwards would mean that the login had added
    // to the old list instead of replacing it.
    GameData::userItemList.AddNew()->itemId = kForeignItem;
    Play("include include/login.steps");
    EXPECT_FALSE(ItemUtil::GetUserItem(kForeignItem));
    EXPECT_GT(ItemUtil::GetUserItemCount(int(Const::ItemID::APRecoveryItem)), 0);
}

TEST_F(TitleTest, TheLoginSetsTheClockForWhatComesBeforeHome) {
    Play("account veteran\nwait-scene TITLE");
    // The login reply is set back by 600 seconds, and the login bonus then fails, so the clock
    // read below is the one that the login itself set. The tolerance of 60 seconds covers the time
    // that the run takes.
    driver.Server().TheGame().AmendNext(NetworkConst::API::Login,
                                        [](OrsolResponse& reply) { reply.extraData->serverTime -= 600; });
    Play("fail /loginBonus code 430\ntap goBackground\ntap \"OK\"");
    EXPECT_NEAR(LocalDateTime::Unixtime(), engine::Clock::UnixNow() - 600, 60);
}

// The first request fails with an HTTP error and the second brings unusable content. Both must end
// in a retry dialog, and the third attempt goes through to HOME.
TEST_F(TitleTest, TheCommonScriptsAreAskedForUntilTheyArrive) {
    Play(R"(account veteran
            fail webcommon 503
            tap goBackground
            wait-text "電波の良好な場所"
            fail webcommon garbage
            tap "リトライ"
            frames 30
            shot common_scripts_error
            tap "リトライ"
            until-scene HOME try BonusOkButton)");
}

TEST_F(TitleTest, ARetryDialogLostToASceneChangeDoesNotHoldUpTheNextLogin) {
    Play("account veteran\nfail webcommon 503\ntap goBackground\nwait-text \"リトライ\"");
    // Leaves the scene while the retry dialog is still open, so its answer can no longer come; the
    // login that follows must not wait for it.
    SceneControlHelper::SceneChange(SceneID::TITLE);
    Play("include include/login.steps");
}

TEST_F(TitleTest, TheNewsComeFromTheServerAndBackLeadsOutOfThem) {
    Play("wait-scene TITLE\ntap newsButton");
    const auto shows = [this](const char* words) {
        return driver.WaitUntil([&] {
            const auto view = engine::Scene::FindComponent<engine::WebView>();
            return view && engine::Contains(view->PlainText(), words);
        });
    };
    ASSERT_TRUE(shows("ヘルプ・FAQ"));
    Play("shot news");
    // A second page gives the view something to go back to. The first press of the back button
    // then returns to the help page, and the second closes the view.
    engine::Scene::FindComponent<engine::WebView>()->LoadUrl(NetworkConst::GetUserPolicy());
    ASSERT_TRUE(driver.WaitUntil([] { return !engine::Scene::FindComponent<engine::WebView>()->IsLoading(); }));
    Play("tap WebBackButton");
    EXPECT_TRUE(shows("ヘルプ・FAQ"));
    Play("tap WebBackButton\nwait-no-text WebCloseButton");
}

TEST_F(TitleTest, ACacheThatCannotBeClearedIsReported) {
    Play("wait-scene TITLE");
    // A file where the folder should be stops everyone, also root.
    const auto cache = engine::Folders::Cache();
    remove_all(cache);
    engine::WriteFile(cache, "");
    Play("tap cacheClearButton\ntap DialogPositiveButton\nwait-text \"キャッシュを削除できませんでした\"");
}

TEST_F(TitleTest, TheLoadingSceneLaysDownTheBackStackAndUsesUpItsArgument) {
    Play("include include/veteran.steps");
    // Emptied so that a filled list at the end proves that the deck request really ran.
    GameData::userDeckList = kEmptyList;
    // A reference to the global, so the last check sees what the loading scene has left in it.
    auto& argument = GameData::changeSceneLoadingArgment;
    argument = {.apiList = {NetworkConst::API::Login, NetworkConst::API::GetDeckList},
                .nextSceneId = SceneID::MENUPASSWORD,
                .isPushScene = true,
                .stackScenes = {SceneID::HOME, SceneID::QUESTSELECT}};
    SceneControlHelper::SceneChange(SceneID::CHANGESCENELOADING);
    Play("wait-scene CHANGESCENELOADING");
    // Its picture stays for as long as the scene.
    for (driver.Frames(1); drive::ActiveScene() == SceneID::CHANGESCENELOADING; driver.Frames(1))
        EXPECT_EQ(NowLoading::Instance()->ShownMode(), NowLoading::Mode::Full);
    Play("wait-scene MENUPASSWORD\nframes 2");
    EXPECT_FALSE(NowLoading::Instance()->IsOpen());

    EXPECT_FALSE(GameData::userDeckList.empty());
    // The scenes were given as HOME, QUESTSELECT, and the stack lists the latest first, so going
    // back from MENUPASSWORD meets QUESTSELECT before HOME.
    EXPECT_THAT(Kp::SceneControllerDesc::Instance().GetStackScene(),
                ElementsAre(SceneID::QUESTSELECT, SceneID::HOME, SceneID::NON_SCENE));
    EXPECT_TRUE(argument.apiList.empty() && argument.stackScenes.empty());
}

TEST_F(TitleTest, OnlyTwoServerAddressesReplaceTheConfiguredOnes) {
    const auto configured = NetworkConst::GetApiBaseURL();
    // Refused in turn: no text, a single address, two addresses without a scheme, and a second
    // address that is a file. A refusal leaves the configured address in place.
    for (const char* text : {"", "https://api.example", "api.example,cdn.example", "https://api.example,file:///etc"}) {
        Title::UseReviewServers(text);
        EXPECT_EQ(NetworkConst::GetApiBaseURL(), configured) << text;
    }
    Title::UseReviewServers("https://api.example,https://cdn.example/");
    EXPECT_EQ(NetworkConst::GetApiBaseURL(), "https://api.example");
}

}  // namespace
