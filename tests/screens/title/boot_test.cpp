/*
 * Loads the boot scene after registering a title scene, steps until the title is active, and then
 * counts what outlived the change: one settings object, one loading display and one sound manager,
 * with no "Boot" node left and the helper still naming BOOT as current.
 */
#include "app/init_game_setting.h"
#include "app/now_loading.h"
#include "app/scene_control_helper.h"
#include "client/wiring.h"
#include "kp/sound_manager.h"
#include "tests/support/engine_test.h"

using engine::Scene;

namespace {

using BootTest = EngineTest;

TEST_F(BootTest, LeadsToTheTitleAndLeavesOneOfEachLastingObject) {
    constexpr int kTitle = static_cast<int>(Kp::SceneID::TITLE);
    WireClient();
    Scene::Register(kTitle, "System/LoadingIndicator");
    Scene::Load(static_cast<int>(Kp::SceneID::BOOT));
    ASSERT_TRUE(StepUntil([] { return Scene::ActiveIndex() == kTitle; }, 10));

    EXPECT_EQ(Scene::FindComponents<InitGameSetting>().size(), 1u);
    EXPECT_EQ(Scene::FindComponents<NowLoading>().size(), 1u);
    EXPECT_EQ(Scene::FindComponents<Kp::SoundManager>().size(), 1u);
    EXPECT_FALSE(Scene::Find("Boot"));
    EXPECT_EQ(SceneControlHelper::GetCurrentSceneID(), Kp::SceneID::BOOT);
}

}  // namespace
