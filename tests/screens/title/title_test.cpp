#include "screens/title/title.h"

#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "net/network_const.h"
#include "tests/support/game_test.h"

using Kp::SceneID;
using testing::ElementsAre;

namespace {

using TitleTest = GameTest;

TEST_F(TitleTest, TapsDuringTheFadeStartNoSecondLogin) {
    Play("account veteran\nwait-scene TITLE\ntap 568 200");
    ASSERT_TRUE(driver.WaitUntil([] { return !GameData::changeSceneLoadingArgment.apiList.empty(); }));
    const auto login = GameData::loginData;
    Play("until-scene HOME try 568 200");
    EXPECT_TRUE(GameData::loginData == login);
}

TEST_F(TitleTest, TheLoadingSceneLaysDownTheBackStackAndUsesUpItsArgument) {
    Play("include include/veteran.steps");
    GameData::userDeckList = kEmptyList;
    auto& argument = GameData::changeSceneLoadingArgment;
    argument = {.apiList = {NetworkConst::API::Login, NetworkConst::API::GetDeckList},
                .nextSceneId = SceneID::MENUPASSWORD,
                .isPushScene = true,
                .stackScenes = {SceneID::HOME, SceneID::QUESTSELECT}};
    SceneControlHelper::SceneChange(SceneID::CHANGESCENELOADING);
    Play("wait-scene MENUPASSWORD");

    EXPECT_FALSE(GameData::userDeckList.empty());
    EXPECT_THAT(Kp::SceneControllerDesc::Instance().GetStackScene(),
                ElementsAre(SceneID::QUESTSELECT, SceneID::HOME, SceneID::NON_SCENE));
    EXPECT_TRUE(argument.apiList.empty() && argument.stackScenes.empty());
}

TEST_F(TitleTest, OnlyTwoServerAddressesReplaceTheConfiguredOnes) {
    const auto configured = NetworkConst::GetApiBaseURL();
    for (const char* text : {"", "https://api.example", "api.example,cdn.example", "https://api.example,file:///etc"}) {
        Title::UseReviewServers(text);
        EXPECT_EQ(NetworkConst::GetApiBaseURL(), configured) << text;
    }
    Title::UseReviewServers("https://api.example,https://cdn.example/");
    EXPECT_EQ(NetworkConst::GetApiBaseURL(), "https://api.example");
}

}  // namespace
