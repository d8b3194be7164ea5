/*
 * Runs short scripts through the story screen and reads the result from the stage, the screen's
 * own data and the shown text. Most tests open a story with PlayLines, which swaps in the test's
 * lines, then alternate between step scripts for the player and frames stepped by the driver. A
 * script that stops at "wait event" stays there until the test clears EventWait, so the state on
 * either side of that point can be checked. A story that has ended leads back to the album, where
 * the next one can start.
 */
#include "app/now_loading.h"
#include "engine/platform/input.h"
#include "engine/ui/ui.h"
#include "screens/story/communication.h"
#include "screens/story/eye_controller.h"
#include "screens/story/vr_camera.h"
#include "screens/story/vr_dialogs.h"
#include "tests/screens/story/story_test.h"

namespace {

using namespace orsol::controller;

class Playback : public StoryTest {
protected:
    // The alpha of the cover over the picture: 0 leaves the stage visible, 1 hides it.
    static float Cover() { return dvn::Stage().GetController(0, dvn::Type::Screen)->GetColor().a; }
    static bool FrontCameraIsOn() { return dvn::Stage().GetController(0, dvn::Type::CameraFront)->Visible; }

    /// A block for each "func" line, waited for.
    static std::string Funcs(std::initializer_list<std::string> lines) {
        // {"init", "switch"} becomes "func init", "lwait", a blank line, then the same for
        // "switch". The blank line closes each block, so more script can be appended directly.
        std::string text;
        for (const auto& line : lines) text += Format("func {0}\nlwait\n\n", line);
        return text;
    }
};

TEST_F(Playback, ViewerModeEndsWhenTheScriptTakesTheFreeCameraAway) {
    // The "wait event" holds back the second camera command, so that viewer mode can be entered
    // before the script goes on.
    PlayLines(
        "camera 0 c_view 0,1,0\nstorage\nwait event\n\n#storage Camera 0 CONTROLLER_VIEWER\nwait frame\n\n"
        "msg\nつづき\n");
    EXPECT_TRUE(driver.WaitUntil([] { return bool(Find<ViewerButton>()); }));
    // The button object exists before its label can be seen, hence the check for no text ahead of
    // the tap.
    Play("expect-no-text \"ビューア\"\ntap \"ビューア\"\nwait-no-text \"スキップ\"");
    story->VariableData()->EventWait = false;
    Play(R"(wait-text "スキップ"
            wait-text "非表示"
            wait-text "つづき"
            wait-no-text "ビューア"
            until-scene STORY try 568 300)");
    EXPECT_FALSE(dvn::SharedData().ViewerAction);
}

// Both handlers are called directly with no frame between them, closer together than taps could
// come. The two rounds cover both orders.
TEST_F(Playback, ThereIsAWayOnHoweverFastTheInterfaceIsSwitched) {
    const std::array buttons{&Communication::OnViewerButton, &Communication::OnVisibleButton};
    for (const std::size_t first : {0, 1}) {
        PlayLines("camera 0 c_view 0,1,0\nstorage\nmsg\nつづき\n#storage Camera 0 CONTROLLER_VIEWER\n");
        Play("wait-text \"ビューア\"");
        // Looked up again in each round, because the previous round left the screen for the album.
        const auto screen = Find<Communication>();
        (*screen.*buttons[first])();
        (*screen.*buttons[1 - first])();
        Play("frames 30\ntap \"ビューア\"\nuntil-scene STORY try 568 300");
    }
}

TEST_F(Playback, ADoubleClickOnlyCompletesTheText) {
    PlayLines("msg\nゆっくりと現れる一行\n\nmsg\nつぎ\n");
    // Two characters are out and the rest is still to come, so the presses fall in the middle of
    // the line. The second one must not go on to "つぎ".
    Play("wait-text \"ゆっ\"");
    for (int click = 0; click < 2; ++click) driver.Press({568, 330});
    Play("frames 9\nexpect-text \"ゆっくりと現れる一行\"");
}

TEST_F(Playback, TheButtonsOfASkippedStoryTakeNoPressWhileTheySlideOut) {
    PlayLines("msg\n一行\n");
    Play("tap \"スキップ\"\ntap \"OK\"");
    // A cover above 0 means that the fade out has begun while the story screen still stands.
    ASSERT_TRUE(driver.WaitUntil([] { return Cover() > 0; }));
    driver.Press(engine::ScreenBounds(*engine::Scene::Find("skipButton")).Center());
    Play("expect-no-text \"スキップ確認\"\nwait-scene STORY");
}

TEST_F(Playback, NoButtonStandsOnTheBlackScreenBeforeTheLoadingPage) {
    PlayStory("Story/Chapter1/scene1");
    driver.Frames(1);
    // Without the full loading page, the missing button below would prove nothing about what shows
    // over it.
    ASSERT_EQ(NowLoading::Instance()->ShownMode(), NowLoading::Mode::Full);
    Play("expect-no-text \"スキップ\"\nwait-text \"スキップ\"");
}

TEST_F(Playback, HidingCoversAWindowThatAutoModeOpensMeanwhile) {
    // The second message uses another window than the first, so hiding has to reach a window that
    // was not open when the button was pressed. The last "wait event" keeps the story from ending
    // before the third message is seen.
    PlayLines("msg\nひとつめ\n\nmsg\nwType 1\nふたつめ\n\nmsg\nwType 0\nみっつめ\n\nwait event\n");
    Play(
        "tap \"オート\"\ntap \"非表示\"\nframes 90\nexpect-no-text \"ふたつめ\"\ntap \"非表示\"\nwait-text "
        "\"みっつめ\"");
}

TEST_F(Playback, AFailedScriptLeadsToTheTitleAndIsNotCleared) {
    // Each line fails by its argument: other tests pass 1, Eye and Cyclops to select_auto, and
    // give fade a length after the flag.
    for (const char* line : {"select_auto 2", "select_auto Both", "fade true"}) {
        PlayLines(Funcs({line}));
        Play("expect-error \"Test/story\"\nuntil-scene TITLE try \"タイトル画面へ\"\nframes 10\nwait-scene TITLE");
        EXPECT_FALSE(CommunicationArgments::isClear) << line;
        // The round ended at the title, but PlayLines needs an open screen, so the album is opened
        // again.
        OpenAlbum();
    }
}

// A frame lasts a thirtieth of a second, and 0.033333335 is that same value as a float. After one
// frame the elapsed time equals this length without exceeding it, so the fade takes one frame more
// than with 0.03.
TEST_F(Playback, AFadeEndsOnlyOnceItsTimeIsExceeded) {
    const auto framesOf = [&](const char* seconds) {
        PlayLines(Funcs({"select_auto 1", Format("fade false {0}", seconds)}));
        // Loading the script costs frames too. They are the same for both lengths and drop out
        // when the two counts are compared.
        const auto start = engine::Time::FrameCount();
        driver.WaitUntil([&] { return story->IsEnd(); });
        const auto frames = engine::Time::FrameCount() - start;
        Play("wait-scene STORY");
        return frames;
    };
    const auto justUnderAFrame = framesOf("0.03");
    EXPECT_EQ(framesOf("0.033333335"), justUnderAFrame + 1);
}

TEST_F(Playback, AFadeOfNoLengthSetsItsEndAtOnce) {
    // The "func unknown" block must not stop the script: the fade after it still takes effect.
    PlayLines(Funcs({"select_auto 1", "unknown", "fade false 0"}) + "wait event\n\n" + Funcs({"fade True 2"}) +
              "wait event\n");
    driver.Frames(2);
    EXPECT_EQ(Cover(), 1);
    story->VariableData()->EventWait = false;
    // The fade takes 2 seconds, or 60 frames. After 31 of them about half the cover is left, and
    // the tolerance allows for a frame or so of delay.
    driver.Frames(31);
    EXPECT_NEAR(Cover(), 0.5f, 0.05f);
    // 31 + 35 = 66 frames, past the 60 of the fade, so the cover must be exactly 0.
    driver.Frames(35);
    EXPECT_EQ(Cover(), 0);
}

TEST_F(Playback, TheStereoViewFollowsTheMouseAndGivesTheFlatViewsBack) {
    PlayLines(Funcs({"select_auto Eye", "init", "switch"}) + "wait event\n\n" + Funcs({"finish", "init", "switch"}) +
              "wait event\n");
    // The height stays near the middle of the screen, so that the pointer turns the view sideways.
    // The 40 frames give the camera time to come within a degree of its goal.
    engine::Input::PostPointerMove({852, 319.5f});
    driver.Frames(40);
    EXPECT_FALSE(FrontCameraIsOn());
    EXPECT_NEAR(Find<VRNativeCamera>()->GetNode().LocalEuler().y, 60, 1);

    story->VariableData()->EventWait = false;
    // Catches the moment between "finish" and the second "switch": the flat cameras are back while
    // the cover is still opaque.
    EXPECT_TRUE(driver.WaitUntil([] { return Find<VRController>()->UICamera->IsEnabled() && FrontCameraIsOn(); }));
    EXPECT_EQ(Cover(), 1);

    // Leaving in the middle of the stereo view.
    EXPECT_TRUE(driver.WaitUntil([] { return !FrontCameraIsOn(); }));
    // The script has not run "finish" a second time, so leaving the screen has to restore the
    // front camera by itself.
    Play("goto STORY");
    EXPECT_TRUE(FrontCameraIsOn());
}

TEST_F(Playback, TheModePopupRulesOutStereoWithoutAGyroscope) {
    const auto dialog = Orsol::UI::VRSelectDialog::CreateOkDialog();
    // False stands for a device without a gyroscope.
    dialog->Init(false);
    dialog->Show();
    std::optional<VRController::Mode> chosen;
    dialog->onClickOk = {dialog, [&](VRController::Mode mode) { chosen = mode; }};
    // The press on the stereo choice is merely tried, since it may have no effect. OK must still
    // report Cyclops.
    Play("wait-text \"VR非対応端末です\"\nframes 10\nshot vr_unsupported\ntry \"2眼モード\"\ntap \"OK\"\nframes 2");
    EXPECT_EQ(chosen, VRController::Mode::Cyclops);
}

TEST_F(Playback, TheFlickCoastsToRestAlsoOnSlowFrames) {
    PlayLines(Funcs({"select_auto Cyclops", "init", "switch"}) + "wait event\n");
    driver.Frames(3);
    const auto flick = Find<CameraThanRotate>();
    const auto yaw = [&] { return engine::DeltaAngle(0, flick->GetNode().LocalEuler().y); };
    flick->TouchMoved({.MovePoint = {30, 0}});
    driver.Frames(2);
    // The first frame turns by 10 degrees for a flick of 30. The second works with 30 - 12.4 =
    // 17.6 and adds about 5.87, which makes 15.87.
    EXPECT_NEAR(yaw(), 10 + 10 * (1 - 12.4f / 30), 0.05f);
    driver.Frames(30);
    EXPECT_NEAR(engine::Angle(dvn::Stage().MainCamera()->GetNode().Rotation(), flick->GetNode().Rotation()), 0, 0.1f);

    // These frames of 0.3 seconds bring the view to rest first, so that the yaw taken next is a
    // steady base.
    for (int frame = 0; frame < 30; ++frame) engine::StepFrame(0.3f);
    const float before = yaw();
    flick->TouchMoved({.MovePoint = {30, 0}});
    for (int frame = 0; frame < 6; ++frame) engine::StepFrame(0.3f);
    // One slow frame outlasts the whole coasting. The flick turns by its first 10 degrees and
    // stops, without a second share and without swinging back.
    EXPECT_NEAR(yaw(), before + 10, 0.05f);

    // Forty pushes in one direction run into the limit, which keeps the view 5 degrees away from
    // straight up.
    for (int step = 0; step < 40; ++step) CameraThanRotate::Rotate(flick->GetNode(), {0, 4});
    EXPECT_NEAR(engine::Angle(engine::kUp, flick->GetNode().Forward()), 5, 0.1f);
}

TEST_F(Playback, AMissingScriptLeadsToTheTitleAndIsNotCleared) {
    // Announced before the story is opened, because opening it is what raises the error.
    Play("expect-error \"Story/Chapter1/lost\"");
    PlayStory("Story/Chapter1/lost");
    Play("until-scene TITLE try \"タイトル画面へ\"\nwait-no-text \"TIPS\"");
    EXPECT_FALSE(CommunicationArgments::isClear);
}

TEST_F(Playback, TheStandAloneStereoRigsFollowTheMouse) {
    // Builds the rig without a story screen. The node names matter: the components are given
    // "left, right" and "Cover" by name, and the checks below look up "y" and "stereoView".
    const auto rig = engine::Template::Parse(R"(<Layout><Camera>
        <Add.VRDevice eyes="left, right"/><Add.VRNativeController device="." covers="Cover"/><Add.EyeController/>
        <Node name="stereoView" active="false"><Camera name="left"/><Camera name="right"/></Node>
        <Canvas name="canvas" mode="world" size="1 1"><Image name="Cover" raycastTarget="false"/></Canvas>
        <Repeat each="dummyVR, x, y, z" var="part"><Node name="$part"/></Repeat>
      </Camera></Layout>)",
                                             "test")
                         ->Instantiate();
    const auto native = rig->Get<VRNativeController>();
    const auto yawOf = [](const Node& node) { return engine::DeltaAngle(0, node.LocalEuler().y); };
    native->Begin();
    native->SetAlpha(0.25f);
    engine::Input::PostPointerMove({852, 319.5f});
    driver.Frames(40);
    EXPECT_NEAR(yawOf(*rig), 60, 1);
    EXPECT_NEAR(yawOf(*rig->Find("y")), 60, 1);
    EXPECT_EQ(rig->FindDeep("left")->LocalPosition().x, -0.01f);
    EXPECT_EQ(rig->FindDeep("Cover")->Get<engine::Image>()->color.a, 0.25f);
    // The key brings the yaw back to 0 although the pointer has not moved.
    Play("type \"r\"\nframes 40");
    EXPECT_NEAR(yawOf(*rig), 0, 1);
    native->Finish();
    EXPECT_FALSE(rig->Find("stereoView")->IsActiveSelf());

    // The lens's rim limits the view outward and upward, the screen's edge inward and downward.
    const auto eyes = rig->Get<EyeController>();
    // The left lens sits 0.07 - 0.02 = 0.05 from the outer edge and 0.02 from the inner and lower
    // ones. Inward and downward, 0.02 / 0.04 = 0.5 grows by the distortion to 0.5 * (1 + 0.4 *
    // 0.25) = 0.55. Outward (1.25) and upward (1.5) the screen reaches beyond the lens, whose 45
    // degrees cap the tangent at 1.
    eyes->viewer = {
        {.separation = 0.04f, .offset = 0.02f, .screenDistance = 0.04f, .alignment = 1}, {45, 45, 45, 45}, {{0.4f}}};
    EXPECT_LT(glm::distance(eyes->GetLeftEyeVisibleTanAngles({0.14f, 0.08f}), engine::Vec4(-1, 1, 0.55f, -0.55f)),
              1e-4f);
}

}  // namespace
