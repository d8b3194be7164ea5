// The sample cast on the real stage. With ORSOL_SHOTS set, the scripts' "event shot" lines save pictures.

#include "data/scene_id.h"
#include "engine/platform/files.h"
#include "stage/controller/chara_controller.h"
#include "stage/controller/model_load.h"
#include "stage/dvn/dvn.h"
#include "stage/viewer/viewer_cameras.h"
#include "stage/viewer/viewer_test.h"
#include "tests/support/game_test.h"

namespace {

using orsol::controller::CharaController;

class Cast : public GameTest {
protected:
    static void StartWith(const std::string& layout) {
        engine::Scene::Register(static_cast<int>(Kp::SceneID::BOOT), layout);
    }

    void OpenStage() {
        StartWith("System/InitGameSetting");
        driver.Frames(5);
        PackLoad common("DvnScript/WebCommon");
        ASSERT_TRUE(driver.WaitUntil([&] { return common.IsDone(); }));
        dvn::Stage().SetCommonData(MakeRef<Kp::AssetPackManager::Result>(common.Result()));
    }

    /// Each "event" line is a step of the driver.
    void Perform(const std::string& text) {
        OpenStage();
        const auto script = dvn::Scripts().AddStartScript("Test/cast", text, {}, nullptr);
        std::string steps;
        script->VariableData()->EventAction.Add({script.Get(), [&](const dvn::Words& fields, dvn::VariableData&) {
                                                     steps += engine::Join(fields.From(1).All(), " ") + "\n";
                                                 }});
        while (!script->IsFinish()) {
            ASSERT_TRUE(driver.WaitUntil([&] { return script->IsFinish() || !steps.empty(); }));
            Play(std::exchange(steps, {}));
        }
    }
};

TEST_F(Cast, TwoMembersTalkInARoom) {
    Perform(engine::ReadFile("tests/client/conversation.txt").value());
    const auto first = dvn::Stage().GetComponent<CharaController>(0, dvn::Type::Chara);
    const auto second = dvn::Stage().GetComponent<CharaController>(1, dvn::Type::Chara);
    EXPECT_EQ(first->Facial()->FacialName, "laugh");
    EXPECT_EQ(second->AccessoryList().size(), 1u);
    EXPECT_NEAR(second->GetNode().Position().x, -0.45f, 0.1f);
    EXPECT_FALSE(second->FacialController().Macro(orsol::controller::FacialController::MACRO_ID::LIPSYNC).Enable);
}

TEST_F(Cast, EveryOutfitLoadsInBothForms) {
    std::string text;
    for (int member = 1; member <= 6; ++member)
        for (int outfit = 1; outfit <= 3; ++outfit)
            text += Format("ch 0 costume {0}0{1} {0}\nch 1 costume {0}0{1} {0} sd\nwait\n\n", member, outfit);
    Perform(text);
    const auto last = dvn::Stage().GetComponent<CharaController>(1, dvn::Type::Chara);
    EXPECT_EQ(last->GetPart(CharaController::PARTS::Body)->Name(), "@body603_s");
    EXPECT_EQ(last->Motion()->MotionName, "Battle/bt_wait_sd_6");
}

TEST_F(Cast, CharacterViewerStepsThroughWhatThePacksHold) {
    StartWith("Viewer/Character");
    Play(R"(wait-text "m_standup_idle_1"
            expect-text "normal"
            tap "モーション"
            wait-text "m_standup_idle_2"
            tap "表情"
            wait-text "angry"
            tap "視線"
            drag 300 300 60 0
            frames 20
            shot viewer_character)");
    EXPECT_GT(std::abs(engine::Camera::Main()->GetNode().Position().x), 0.5f);
}

TEST_F(Cast, BattleViewerRepeatsOrMovesOn) {
    StartWith("Viewer/Battle");
    Play(R"(wait-text "bt_wait_sd_1"
            tap "もう一度"
            expect-text "bt_wait_sd_1"
            tap "モーション"
            wait-text "bt_atp_1"
            frames 8
            shot viewer_battle)");
}

TEST_F(Cast, TurntableKeepsItsPitchWithinLimits) {
    StartWith("Viewer/Turntable");
    ASSERT_TRUE(driver.WaitUntil([] {
        const auto viewer = engine::Scene::FindComponent<ViewerTest>();
        return viewer && viewer->CharacterController()->Motion();
    }));
    const auto& table = engine::Scene::FindComponent<ObservationCamera>()->GetNode();
    const float yaw = table.EulerAngles().y;
    Play("drag 500 500 100 -300\nshot viewer_turntable");
    EXPECT_THAT(table.EulerAngles().x, testing::AllOf(testing::Ge(5), testing::Le(20)));
    EXPECT_NEAR(table.EulerAngles().y - yaw, 30, 4);
}

TEST_F(Cast, WalkViewerCyclesThroughAllMembers) {
    StartWith("Viewer/Walk");
    driver.Frames(5);
    const auto walk = engine::Scene::FindComponent<VRCameraRotate>();
    for (const int expected : {2, 3, 1}) {
        walk->Steer({.buttons = 1 << 6});
        const auto shown = engine::Scene::FindComponents<ViewerTest>();
        ASSERT_EQ(shown.size(), 1u);
        EXPECT_EQ(shown[0]->CharaId(), expected);
        driver.Frames();
        ASSERT_TRUE(driver.WaitUntil([&] { return !!shown[0]->CharacterController()->Motion(); }));
    }
    Play("frames 30\nshot viewer_walk");
}

}  // namespace
