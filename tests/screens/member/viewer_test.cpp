/*
 * Runs the member viewer and checks the stage behind it as well as the screen: camera, outfit,
 * pose, face, background and accessory. Open leads to the costume list with the camera control
 * running, and Wear changes the outfit and waits until the loading overlay is gone. Most state is
 * read from dvn::Stage and from the character's controllers, after enough frames for a change to
 * arrive. What the viewer reads on opening has to be set before "goto".
 */
#include "app/option_util.h"
#include "data/local_date_time.h"
#include "engine/platform/files.h"
#include "engine/render/renderer.h"
#include "screens/member/member_view.h"
#include "screens/member/member_view_camera_rotate.h"
#include "screens/member/member_view_menu.h"
#include "stage/controller/accessory_controller.h"
#include "stage/controller/bg_controller.h"
#include "stage/dvn/commands/bg.h"
#include "tests/screens/member/member_test.h"
#include "ui/popups/confirm_dialog.h"

namespace {

using orsol::controller::MemberViewCameraRotate;
using testing::ElementsAre;

class MemberViewerTest : public MemberTest {
protected:
    /// On the costume list of the member whose third outfit has a special pose.
    void Open() {
        GameData::charaDetailsCharaId = 1;
        MemberView::isActiveCostumeView = true;
        Play("goto MEMBERVIEW\nwait-text goWearingMark");
        // Find does not return the component while it is inactive, so this waits until the stage
        // is ready and the camera can be moved.
        ASSERT_TRUE(driver.WaitUntil([] { return bool(Find<MemberViewCameraRotate>()); }));
        driver.Frames(10);
    }
    void Wear(int plate) {
        Play(Format("tap memberCostumeChangeList/plates{0}\ntap \"着替える\"\nwait-text plates{0}/goWearingMark",
                    plate));
        // The mark on the plate alone is not enough: the overlay has to be gone too before the
        // next step taps anything.
        ASSERT_TRUE(driver.WaitUntil([] { return !IsLoading(); }));
    }
    static Node& Camera() { return dvn::Stage().MainCamera()->GetNode(); }
    // The effect that comes with the special pose is the only sign these tests use to tell whether
    // that pose is on.
    static bool HasSparks() { return bool(dvn::Stage().GetController(2, dvn::Type::Template)); }
};

TEST_F(MemberViewerTest, EntriesComeByLevelOrOwnershipAndOnlyOnce) {
    GameData::miruModeMaster = kEmptyList;
    // Number, member, level and use.
    for (const auto [no, id, level, use] : {std::array{1, 2, 18, 0},
                                            {2, 2, 19, 0},
                                            {3, 2, 1, 1},
                                            {4, 2, 1, 3},
                                            {5, 2, 0, 2},
                                            {6, 2, 0, 0},
                                            {7, 1, 1, 0},
                                            {8, 2, 1, 2}})
        *GameData::miruModeMaster.AddNew() = {.no = no, .id = id, .type = 1, .level = level, .useFlag = use};
    GameData::userDioramaStareNo = {99, 5, 1, 3, 7};
    const auto numbers = [](StaresListType type) {
        std::vector<int> found;
        for (const auto& row : MemberRules::GetSelectableStaresList(*MemberRules::ChosenMember(), type))
            found.push_back(row->no);
        return found;
    };
    // She is member 2 at level 18. Row 1 just meets its level and row 8 is below hers; row 5 has
    // no level and is there because it is owned. Row 2 needs level 19, rows 3 and 4 have a use
    // that excludes them even with the level met, row 6 is neither earned nor owned, and row 7
    // belongs to another member. Row 1 is also owned but comes once, and the owned number 99 has
    // no row at all.
    EXPECT_THAT(numbers(StaresListType::Pose), ElementsAre(1, 8, 5));
    // None of the rows is a background, so only the fixed entry is left.
    EXPECT_THAT(numbers(StaresListType::Bg), ElementsAre(MemberRules::READ_BG_NO));

    Play(R"(
        goto MEMBERVIEW
        tap FaceTab
        wait-text memberViewItemList/pageBar/maxPageNoText
        expect-no-text goSelectedMark
        expect-no-text nextButton)");
}

TEST_F(MemberViewerTest, TheControlsHideAfterFourSecondsAndTheHideButtonShowsThem) {
    Open();
    const auto view = Find<MemberView>();
    // At thirty frames a second the four seconds are 120 frames. After 110 the controls are still
    // there, and 12 more take them past the limit.
    Play("tap 400 400\nframes 110");
    EXPECT_FALSE(view->IsUIHide());
    Play("frames 12\nwait-no-text BgTab\ntap swapButtonHide");
    EXPECT_FALSE(view->IsUIHide());
    Play("wait-text \"着替える\"\ntap swapButtonHide");
    EXPECT_TRUE(view->IsUIHide());
}

TEST_F(MemberViewerTest, TheMouseKeepsTheControlsAndABoxStopsTheirClock) {
    Open();
    const auto view = Find<MemberView>();
    const auto moveMouse = [&](float x) {
        engine::Input::PostPointerMove({x, 400});
        driver.Frames(2);
    };
    Play("tap 400 400\nframes 100");
    // The movement at frame 100 starts the clock again. The 100 frames after it are still within
    // the 120, though 200 have passed since the tap, and another 25 go beyond them.
    moveMouse(410);
    driver.Frames(100);
    EXPECT_FALSE(view->IsUIHide());
    driver.Frames(25);
    EXPECT_TRUE(view->IsUIHide());
    moveMouse(420);
    EXPECT_FALSE(view->IsUIHide());

    // Controls that went by themselves return with the mouse, but those hidden with the button
    // stay hidden when it moves.
    Play("tap swapButtonHide\nframes 10");
    moveMouse(430);
    EXPECT_TRUE(view->IsUIHide()) << "hidden by hand";

    Play("tap 400 400");
    const auto box = Orsol::UI::ConfirmDialog::CreateOkDialog("確認", "");
    box->Show();
    // Far more than 120 frames, so the controls would be gone if the clock ran on behind the box.
    driver.Frames(200);
    EXPECT_FALSE(view->IsUIHide());
    Play("tap \"OK\"");
}

TEST_F(MemberViewerTest, ARefusedCostumeListIsAskedForAgainByItsTab) {
    GameData::charaDetailsCharaId = 1;
    // The request is made while the screen opens, so the failure has to be set up first. The mark
    // can only appear if the tab sends the request a second time.
    Play(R"(
        fail /getModelCostumeList code 430
        goto MEMBERVIEW
        tap ErrorDialogRoot/DialogPositiveButton
        tap CostumeTab
        wait-text goWearingMark)");
}

TEST_F(MemberViewerTest, AScreenshotHasTheChosenSizeAndOneThatFailsLeavesTheStageAsItWas) {
    Open();
    Play("tap BgTab\ntap \"背景なし\"");
    OptionUtil::SSType = 1;
    Play("tap \"撮影\"\nexpect-picture large");
    const auto pictures = engine::Folders::Pictures();
    // Takes the first entry of the folder, whose order is not defined, so it has to be read while
    // there is just one picture.
    const auto file = std::filesystem::directory_iterator(pictures / "velnazelth")->path();
    EXPECT_THAT(file.filename().native(), testing::MatchesRegex(R"(VZ_2027_01_15_12_00_..\.png)"));
    const auto picture = engine::DecodePicture(*engine::ReadFile(file), "screenshot");
    EXPECT_EQ(std::pair(picture.width, picture.height), std::pair(1704, 958));
    // Two shots in quick succession must still give two further pictures.
    Play("tap \"撮影\"\ntap \"撮影\"\nexpect-picture second\nexpect-picture third");

    // A plain file now has the name of the folder, so the folder cannot be created and saving
    // fails.
    std::filesystem::remove_all(pictures / "velnazelth");
    engine::WriteFile(pictures / "velnazelth", "in the way");
    Play(
        "tap \"撮影\"\nwait-text \"画像を保存できませんでした\"\nframes 10\nshot not_saved\ntap \"OK\"\nwait-scene "
        "MEMBERVIEW");
    // The background was switched off for the picture. The clear flags, the colour and the
    // visibility of the background must be back even though the shot ended in an error.
    const auto camera = dvn::Stage().MainCamera()->Camera();
    EXPECT_EQ(camera->clearFlags, engine::ClearFlags::Depth);
    EXPECT_EQ(camera->backgroundColor, engine::Color::Black());
    EXPECT_TRUE(dvn::Stage().GetController(0, dvn::Type::Bg)->Visible);
}

TEST_F(MemberViewerTest, TheCameraWaitsForTheStageAndKeepsToItsLimits) {
    Play("goto MEMBERVIEW");
    // The component is still disabled at this point, so it is only found when inactive ones are
    // included. The three calls that follow come too early and must leave no trace: the angle is
    // 180 once it runs.
    const auto rotate = Find<MemberViewCameraRotate>(engine::Inactive::Include);
    ASSERT_FALSE(rotate->IsActiveAndEnabled());
    rotate->Pinch(0.f);
    rotate->Pinch({.PinchLength = 1});
    rotate->TouchMoved({.MovePoint = {300, 0}});
    driver.WaitUntil([&] { return rotate->IsActiveAndEnabled(); });
    driver.Frames(20);
    EXPECT_NEAR(Camera().EulerAngles().y, 180, 0.01);

    // A plain number is a place in the range from 25 to 40 degrees, so 0.5 gives 25 + 0.5 * 15 =
    // 32.5. A PinchLength is a change instead: 0.1 narrows the view by 1.5 degrees to 31.
    rotate->Pinch(0.5f);
    EXPECT_FLOAT_EQ(dvn::Stage().MainCamera()->Fov(), 32.5f);
    rotate->Pinch({.PinchLength = 0.1f});
    EXPECT_FLOAT_EQ(dvn::Stage().MainCamera()->Fov(), 31);

    // Ten degrees, and what the inertia adds; a drag upward cannot bring the camera below its lowest view.
    rotate->TouchMoved({.MovePoint = {30, 90}});
    driver.Frames(40);
    EXPECT_NEAR(Camera().EulerAngles().y, 180 + 10 * 30 / 12.4, 0.1);
    EXPECT_NEAR(Camera().EulerAngles().x, 20, 0.01);

    const Vec3 before = Camera().Position();
    // A pan that would leave the box is dropped as a whole and not cut off at the edge, so the
    // position is exactly the same.
    rotate->DoubleMoved({.MovePoint = {1000, 0}});
    driver.Frames(2);
    EXPECT_EQ(Camera().Position(), before) << "a pan out of the box";
    // The same kind of drag to the right now lowers the camera, because the picture lies on its
    // side.
    rotate->SetRotation();
    rotate->DoubleMoved({.MovePoint = {20, 0}});
    driver.Frames(40);
    EXPECT_LT(Camera().Position().y, before.y - 0.2f) << "sideways, right is down";
}

TEST_F(MemberViewerTest, EachEntryChangesTheStageButAPickThatFails) {
    Open();
    const auto chara = MemberViewModelEvent::Chara();
    const auto background = dvn::Stage().GetComponent<orsol::controller::BgController>(0, dvn::Type::Bg);
    Play("tap PoseTab\ntap \"見張り\"\ntap FaceTab\ntap \"ほほえみ\"\ntap BgTab\ntap \"黄昏の遺跡\"");
    for (const char* answer : {"cancel", "error", "garbage"}) {
        // Not every answer leads to a message, so "OK" is only tried. Whichever way the pick
        // fails, the overlay goes and background 3 stays.
        Play(Format("pick {0}\ntap \"背景取り込み\"\nframes 20\ntry \"OK\"\nframes 20", answer));
        EXPECT_FALSE(IsLoading()) << answer;
        EXPECT_EQ(background->Set()->BgId, "3") << answer;
    }
    // The pose and the face chosen at the beginning must have outlasted the new background and the
    // failed picks.
    EXPECT_EQ(chara->Motion()->MotionName, "m_pose_4");
    EXPECT_EQ(chara->Facial()->FacialName, "smile");

    Play("pick picture\ntap \"背景取り込み\"\nframes 20");
    const auto image = background->GetNode().GetInChildren<engine::RawImage>();
    const auto first = image->texture;
    Play("tap \"背景取り込み\"\nframes 20");
    EXPECT_NE(background->GetNode().GetInChildren<engine::RawImage>()->texture, first) << "each pick is a new picture";
}

TEST_F(MemberViewerTest, TheControlsReachTheCamera) {
    Open();
    const auto fov = [] { return dvn::Stage().MainCamera()->Fov(); };
    const float widest = fov();
    Play("pinch 400 400 5\nframes 5");
    const float pinched = fov();
    EXPECT_LT(pinched, widest);
    // The slider shows the same range of 25 to 40 degrees, with 1 as the widest view. The tap at
    // its low end then narrows the view further.
    EXPECT_FLOAT_EQ(Find<engine::Slider>()->Value(), (pinched - 25) / 15);
    Play("tap 42 420");
    EXPECT_LT(fov(), pinched);

    const Vec3 place = Camera().Position();
    // The mode decides what a drag does: in the first the camera moves and keeps its angle, in the
    // second the same drag turns it.
    Play("tap \"カメラ平行移動\"\ndrag 400 400 20 0\nframes 30");
    EXPECT_NE(Camera().Position().x, place.x);
    EXPECT_NEAR(Camera().EulerAngles().y, 180, 0.01);
    Play("tap \"カメラ回転\"\ndrag 400 400 20 0\nframes 30");
    EXPECT_GT(Camera().EulerAngles().y, 182);
}

TEST_F(MemberViewerTest, HerAccessoryGoesAtOnceAndStaysOffAfterARestart) {
    // Looks the character up anew on each call, because she is loaded again after the restart and
    // an earlier handle would not belong to her.
    const auto wearsIt = [] {
        return MemberViewModelEvent::Chara()
            ->AccessoryList()
            .at(0)
            ->GetNode()
            .GetInChildren<engine::Renderer>()
            ->IsEnabled();
    };
    Open();
    Wear(2);
    EXPECT_TRUE(wearsIt());
    Play("tap \"アクセサリー\"\nframes 10");
    EXPECT_FALSE(wearsIt());
    Play("restart server\ninclude include/login.steps");
    Open();
    EXPECT_FALSE(wearsIt());
    Play("tap \"アクセサリー\"\nframes 10");
    EXPECT_TRUE(wearsIt());
}

TEST_F(MemberViewerTest, ANewOutfitKeepsHerGazeAndForgetsThePose) {
    Open();
    // The place of the camera when the gaze is fixed. The drag afterwards moves the camera away,
    // so the gaze after the change of outfit can only match if the old point was carried over.
    const Vec3 held = Camera().Position();
    Play("tap \"視線固定\"\ndrag 400 400 60 0\ntap PoseTab\ntap \"見張り\"\ntap CostumeTab");
    Wear(1);
    const auto& segments = MemberViewModelEvent::Chara()->HeadLookController().SegmentList();
    EXPECT_FALSE(segments.at(0)->hold);
    EXPECT_TRUE(segments.at(1)->hold);
    EXPECT_EQ(segments.at(1)->holdPos, held);
    // The pose chosen before is forgotten, so the mark is on the first entry again.
    Play("tap PoseTab\nwait-text memberViewItemList/plates0/goSelectedMark");
    EXPECT_EQ(GameData::homeChara.front()->homeChara->equippedCostumeId, 102);
}

TEST_F(MemberViewerTest, ASpecialPoseIsTakenBackByAllButABackgroundAndByLeaving) {
    Open();
    Wear(2);
    // What is tapped after the special pose, and whether the effect stays. Opening the costume tab
    // changes nothing about her, so it stays. This case has to be last, as the removal below needs
    // the special pose to be on.
    const std::pair<const char*, bool> cases[] = {{"tap BgTab\ntap \"風見の草原\"", true},
                                                  {"tap FaceTab\ntap \"ほほえみ\"", false},
                                                  {"tap PoseTab\ntap \"見張り\"", false},
                                                  {"tap \"ポーズ解除\"", false},
                                                  {"tap CostumeTab", true}};
    for (const auto& [steps, stays] : cases) {
        Play("tap \"限定ポーズ\"\nframes 20");
        ASSERT_TRUE(HasSparks());
        Play(steps);
        driver.Frames(30);
        EXPECT_EQ(HasSparks(), stays) << steps;
    }
    Find<MemberViewSpecialEvent>()->RemoveComponentNow();
    driver.Frames(30);
    EXPECT_FALSE(HasSparks());
}

TEST_F(MemberViewerTest, WithoutTheWornOutfitTheListOpensOnItsLastPageAndChangesNothing) {
    Open();
    RefList<R::MemberModelCostume> outfits;
    // The ids run from 1 to 30 and the worn one is 101, so no entry matches. The list then opens
    // on page 2, its last, and without outfits it shows page 0.
    for (int id = 1; id <= 30; ++id) *outfits.AddNew() = {.costumeId = id, .costumeIcon = 101};
    const auto list = Find<MemberCostumeChangeList>();
    const auto calls = driver.History().size();
    for (const auto& shown : {outfits, RefList<R::MemberModelCostume>()}) {
        list->SetData(shown, 101);
        Play("tap \"着替える\"\nframes 10\nexpect-no-text goSelectedMark");
        EXPECT_EQ(TextOf(*list, "currentPageNoText"), shown ? "2" : "0");
    }
    // With nothing selected the button must not send a request, so the history has not grown.
    EXPECT_EQ(driver.History().size(), calls);
}

// The parameter is the path of a script and the steps that start it.
class MemberViewerFaultTest : public MemberViewerTest,
                              public testing::WithParamInterface<std::pair<const char*, const char*>> {};

TEST_P(MemberViewerFaultTest, AScriptThatFailsLiftsTheOverlay) {
    Open();
    Wear(2);
    // Set only after Wear, which has to change the outfit undisturbed before the script is made to
    // fail.
    FailScript(GetParam().first);
    Play(GetParam().second);
    Play("wait-text \"broken\"\nframes 5");
    EXPECT_FALSE(IsLoading());
}
// The steps of a pair must really start its script, or the message "broken" never comes. The
// special pose exists for the third outfit, which is why the test puts it on first.
INSTANTIATE_TEST_SUITE_P(, MemberViewerFaultTest,
                         testing::Values(std::pair("Member/Details/change_costume", "tap \"着替える\""),
                                         std::pair("Member/Details/view_bg", "tap BgTab\ntap \"風見の草原\""),
                                         std::pair("Costume/Costume_103/pose_1", "tap \"限定ポーズ\"")));

}  // namespace
