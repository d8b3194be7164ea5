// The sample cast on the real stage. With ORSOL_SHOTS set, the scripts' "event shot" lines save pictures.

#include "app/init_game_setting.h"
#include "app/scene_control_helper.h"
#include "data/scene_id.h"
#include "engine/platform/files.h"
#include "stage/controller/camera_controller.h"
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
    // Puts another layout in the place of the boot scene, so it has to be called before the driver
    // takes its first step.
    static void StartWith(const std::string& layout) {
        engine::Scene::Register(static_cast<int>(Kp::SceneID::BOOT), layout);
    }

    void OpenStage() {
        StartWith("System/InitGameSetting");
        driver.Frames(5);
        PackLoad common("DvnScript/WebCommon");
        ASSERT_TRUE(driver.WaitUntil([&] { return common.IsDone(); }));
        // The common data gets a Ref of its own, since the local load ends with this function.
        dvn::Stage().SetCommonData(MakeRef<Kp::AssetPackManager::Result>(common.Result()));
    }

    /// Each "event" line is a step of the driver.
    void Perform(const std::string& text) {
        OpenStage();
        const auto script = dvn::Scripts().AddStartScript("Test/cast", text, {}, nullptr);
        std::string steps;
        // Drops the first word of the line and keeps the rest as a step: "event shot room" becomes
        // "shot room".
        script->VariableData()->EventAction.Add({script.Get(), [&](const dvn::Words& fields, dvn::VariableData&) {
                                                     steps += engine::Join(fields.From(1).All(), " ") + "\n";
                                                 }});
        while (!script->IsFinish()) {
            ASSERT_TRUE(driver.WaitUntil([&] { return script->IsFinish() || !steps.empty(); }));
            // The steps are emptied before they are played, because playing runs frames in which
            // the script may add new ones. Steps from the script's last frame are still played,
            // since the loop looks at the script only afterwards.
            Play(std::exchange(steps, {}));
        }
    }
};

TEST_F(Cast, TwoMembersTalkInARoom) {
    // The path is relative, so the tests have to run from the project's root folder.
    Perform(engine::ReadFile("tests/client/conversation.txt").value());
    const auto first = dvn::Stage().GetComponent<CharaController>(0, dvn::Type::Chara);
    const auto second = dvn::Stage().GetComponent<CharaController>(1, dvn::Type::Chara);
    EXPECT_EQ(first->Facial()->FacialName, "laugh");
    EXPECT_EQ(second->AccessoryList().size(), 1u);
    EXPECT_NEAR(second->GetNode().Position().x, -0.45f, 0.1f);
    // Once the talk is over, the mouth must no longer be moving.
    EXPECT_FALSE(second->FacialController().Macro(orsol::controller::FacialController::MACRO_ID::LIPSYNC).Enable);
}

TEST_F(Cast, AScriptsMessageBoxHoldsItUntilOk) {
    Play("wait-scene TITLE\nframes 30");
    // "\n" ends a script line, while "\\n" reaches the script as a backslash and an n and breaks
    // the line inside the box.
    const auto script = dvn::Scripts().AddStartScript(
        "Test/box", "ui 0 dialog ok お知らせ 一行目\\n二行目\n- size 600 400\nlwait", {}, nullptr);
    Play("wait-text \"二行目\"\nframes 30\nshot script_dialog");
    // The box has been up for 30 frames, and the script must still be waiting for the tap.
    EXPECT_FALSE(script->IsEnd());
    Play("tap \"OK\"\nframes 30");
    EXPECT_TRUE(script->IsFinish());
}

TEST_F(Cast, OnlyTheMemberViewGetsTheWholeScreen) {
    Play("wait-scene TITLE");
    const engine::Rect inset{0.1f, 0, 0.8f, 1};
    const auto camera = dvn::Stage().MainCamera();
    camera->SetFullScreen(inset);
    for (const auto scene : {Kp::SceneID::MEMBERVIEW, Kp::SceneID::HOME}) {
        // Raises the event by hand, so only the listeners react and no scene is loaded.
        engine::Scene::Changed()(0, static_cast<int>(scene));
        const bool whole = scene == Kp::SceneID::MEMBERVIEW;
        EXPECT_EQ(camera->Camera()->viewport.width, whole ? 1 : inset.width);
        EXPECT_EQ(InitGameSetting::Instance()->Block->IsActiveSelf(), !whole);
    }
}

TEST_F(Cast, AScriptOfTheSceneBeingLeftNeverRuns) {
    Play("wait-scene TITLE");
    // The script waits for a click that never comes, so only the change of scene can end it.
    auto earlier = dvn::WaitFinish(dvn::Scripts().AddStartScript("Test/earlier", "click", {}, nullptr));
    // Belongs to the old scene, so the handle turns empty once that scene is gone.
    const auto title = Node::Create("Of the old scene");
    SceneControlHelper::SceneChange(Kp::SceneID::TITLE);
    std::vector<Ref<dvn::DvnMain>> late;
    // Adds a new script in every frame until the old scene has gone, so that no moment of the
    // change is left out. Until then the earlier script must still be waiting.
    for (; title; driver.Frames()) {
        EXPECT_TRUE(earlier.Step());
        late.push_back(dvn::Scripts().AddStartScript("Test/late", "camera 1 fov 11\nclick", {}, nullptr));
    }
    driver.Frames();
    // The wait ends even though nobody clicked; otherwise a routine waiting for the script would
    // hang.
    EXPECT_FALSE(earlier.Step());
    for (const auto& script : late) EXPECT_TRUE(script->IsFinish());
    // 11 is what the first line of each late script would have set. A finished script alone would
    // not prove that none of its lines ran.
    EXPECT_NE(dvn::Stage().GetComponent<orsol::controller::CameraController>(1, dvn::Type::Camera)->Fov(), 11);
}

TEST_F(Cast, EveryOutfitLoadsInBothForms) {
    // One script loads 18 outfits, each in the normal form on slot 0 and in the sd form on slot 1.
    // Member 6 with outfit 3 gives 603, which is the body expected at the end.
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
    const auto camera = engine::Camera::Main();
    EXPECT_GT(std::abs(camera->GetNode().Position().x), 0.5f);

    Play("frames 30");
    const auto center = engine::Scene::Find("centerTarget");
    // Taken after 30 frames of rest, so that a camera still moving from the last drag does not
    // spoil the comparison.
    const Vec3 sight = center->Position() - camera->GetNode().Position();
    Play("drag 300 100 0 400 two-fingers\nframes 30\npinch 300 300 3\nframes 5");
    EXPECT_NEAR(center->Position().y, 2, 0.001f);
    // The camera moves along with its target, so the line of sight stays the same. The pinch must
    // not change it either: it narrows the field of view instead of bringing the camera closer.
    EXPECT_LT(glm::distance(center->Position() - camera->GetNode().Position(), sight), 0.001f);
    EXPECT_LT(camera->fieldOfView, 30);
}

TEST_F(Cast, BattleViewerRepeatsOrMovesOn) {
    StartWith("Viewer/Battle");
    // The repeat button keeps the motion, while the motion button goes on to the next one.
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
        // The viewer may not exist yet in the first frames, and its motion comes later still, so
        // both are tested in this order.
        const auto viewer = engine::Scene::FindComponent<ViewerTest>();
        return viewer && viewer->CharacterController()->Motion();
    }));
    const auto& table = engine::Scene::FindComponent<ObservationCamera>()->GetNode();
    const float yaw = table.EulerAngles().y;
    Play("drag 500 500 100 -300\nshot viewer_turntable");
    // The drag of 300 pixels would tilt the table far past its range, so the pitch has to stop
    // between 5 and 20 degrees.
    EXPECT_THAT(table.EulerAngles().x, testing::AllOf(testing::Ge(5), testing::Le(20)));
    // 100 pixels across turn the table by about 30 degrees; the yaw has no such narrow range.
    EXPECT_NEAR(table.EulerAngles().y - yaw, 30, 4);
    Play("pinch 500 500 2\nframes 5");
    EXPECT_THAT(engine::Camera::Main()->GetNode().LocalPosition().z,
                testing::AllOf(testing::Gt(-3.7f), testing::Lt(-1)));
}

TEST_F(Cast, WalkViewerCyclesThroughAllMembers) {
    StartWith("Viewer/Walk");
    driver.Frames(5);
    const auto walk = engine::Scene::FindComponent<VRCameraRotate>();
    // The viewer starts with member 1, and after member 3 it begins again.
    for (const int expected : {2, 3, 1}) {
        walk->Steer({.buttons = 1 << 6});
        const auto shown = engine::Scene::FindComponents<ViewerTest>();
        // Checked before any frame runs: the former member must be gone as soon as the next one
        // appears.
        ASSERT_EQ(shown.size(), 1u);
        EXPECT_EQ(shown[0]->CharaId(), expected);
        driver.Frames();
        ASSERT_TRUE(driver.WaitUntil([&] { return !!shown[0]->CharacterController()->Motion(); }));
    }
    Play("frames 30\nshot viewer_walk");

    const auto rig = engine::Scene::Find("camera"), target = engine::Scene::Find("target");
    // The pinch is made twice per direction. The second one must change nothing more, which shows
    // that 0.95 and 3.9 are the nearest and farthest distances.
    for (const auto& [notches, distance] : {std::pair(9, 0.95f), std::pair(-40, 3.9f)}) {
        Play(Format("pinch 300 300 {0}\nframes 5\npinch 300 300 {0}\nframes 5", notches));
        EXPECT_NEAR(glm::distance(rig->Position(), target->Position()), distance, 0.001f);
    }
    Play("drag 300 300 0 100 two-fingers");
    EXPECT_GT(target->Position().y, 1.2f);
    // The camera rises with its target, so the distance stays at the limit reached before.
    EXPECT_NEAR(glm::distance(rig->Position(), target->Position()), 3.9f, 0.001f);
}

}  // namespace
