// The editor's camera, handles, menus and lists.

#include "app/now_loading.h"
#include "engine/platform/http.h"
#include "engine/platform/input.h"
#include "screens/room/editor/edit_controller.h"
#include "screens/room/editor/load_dialog.h"
#include "screens/room/editor/room_hud.h"
#include "screens/room/editor/side_lists.h"
#include "screens/room/editor/special_event.h"
#include "stage/controller/bg_controller.h"
#include "stage/dvn/dvn.h"
#include "tests/screens/room/editor_test.h"
#include "ui/widgets/white_scroll_bar.h"

namespace {

using namespace Diorama;
using enum StaresListType;
using testing::ElementsAre;
using Operation = Touch::OPERATION;

// The tests open a room, play touch steps through the driver and read the placed items back.
// Indices count the background: a room listed without one gets it at index 0, so the first thing
// listed is Placed(1). A replaced background moves to the end and shifts the others.
class RoomEditing : public RoomEditorTest {
protected:
    static Vec3 PlaceOf(int index) { return Placed(index)->BaseController->GetPosition(); }
    static std::string PageOf(std::string_view panel) {
        return engine::Scene::Find(panel)->FindDeep("pageNoText")->Get<Text>()->text;
    }
    // The count includes the background, so one thing added to an empty room means 2. A timeout
    // ends this helper but not the calling test, as ASSERT_TRUE returns from the function it
    // stands in.
    void AwaitItems(std::size_t count) {
        ASSERT_TRUE(driver.WaitUntil([&] { return Editor().TargetData().size() == count; }));
    }
};

TEST_F(RoomEditing, TapsSelectWhatIsNotLockedAndDragsMoveTheCamera) {
    auto locked = At(Object, kSofa, {2, 0, 0});
    locked.Lock = true;
    Open({At(Object, kChair, {-2, 0, 0}), locked});
    Play("tap 3d:@chair");
    EXPECT_EQ(Editor().GetTarget(), Placed(1));
    Play("tap 3d:@sofa\ndrag 568 560 20 0\nframes 40");
    EXPECT_EQ(Editor().GetTarget(), Placed(1)) << "neither a locked item nor a drag changes the selection";
    EXPECT_GT(Editor().Touch->CameraWorkPos->Position().x, 0.2f);
    Play("tap 568 560");
    EXPECT_FALSE(Editor().GetTarget());

    Play("tap \"カメラ平行移動\"\nwait-text \"カメラ回転\"\ndrag 568 150 0 450\ndrag 568 150 0 450\nframes 40");
    EXPECT_FLOAT_EQ(Editor().Touch->TouchTarget.y, 3) << "the top of the room's box";
    // The backup is written while the camera is far from its start. If the reset took its camera
    // from there, the target would come back at height 3.
    ASSERT_TRUE(Editor().Save(true));
    Play("tap \"リセット\"\nframes 2");
    EXPECT_EQ(Editor().Touch->TouchTarget, Vec3(0, 0.9f, 0.3f)) << "a backup is no save of the player's";
    const auto room = Editor().BgData()->BaseController;
    EXPECT_FALSE(room->GetTransform("wall2")->IsActiveSelf()) << "it stands between the camera and the room";
    EXPECT_TRUE(room->GetTransform("wall0")->IsActiveSelf());
}

TEST_F(RoomEditing, TheCameraNeverGoesBelowTheFloor) {
    auto room = drive::RoomOf({At(Chara, 1)});
    room.header.CameraPos = {0, -4, 0};
    room.header.CameraTargetPos = {0, -1, 0};
    Open(room, ViewerMode::View);
    // Checked after each frame the steps run, so a camera that dips below the floor and comes back
    // fails too.
    driver.afterFrame = [] { ASSERT_GT(engine::Camera::Main()->GetNode().Position().y, 0.1f); };
    Play("drag 568 150 0 400\ndrag 568 550 0 -400\ndrag 568 550 0 -400 two-fingers\npinch 568 300 -9\nframes 30");
}

TEST_F(RoomEditing, DragsGoOnFromTheStepsAndNeverScaleToNothing) {
    Open({At(Object, kChair)});
    Select(1);
    // The steps do not keep to the grid: holding one leaves y at 0.11. The drag that follows pulls
    // along x, yet it rounds y as well, to 0.1.
    Play("tap TabTransform\nhold Step2 40\nshot steps");
    EXPECT_NEAR(PlaceOf(1).y, 0.11f, 1e-4f);
    Play("drag 3d:MoveX -100 0");
    EXPECT_NEAR(PlaceOf(1).y, 0.1f, 1e-4f) << "the nearest line of the grid";
    EXPECT_GT(PlaceOf(1).x, 0.3f);

    Play("tap TabMoveMode\nshot rings\ndrag 3d:TurnY -40 0");
    EXPECT_NEAR(Placed(1)->Save().Rotation.y, 40, 0.5f);

    Editor().Touch->SetTransformMode(Touch::TRANSFORM_MODE::SCL);
    Play("frames 2\ndrag 3d:ScaleGrip 0 50");
    EXPECT_NEAR(Placed(1)->Save().Scale, 0.9f, 1e-4f);
    // Calls the controller directly, and often enough to press on after the scale has reached its
    // lower bound of 0.01.
    for (int i = 0; i < 200; ++i)
        Find<EditController>()->Set3DTransform({.MovePoint = {0, 5}}, Operation::SCL_XYZ,
                                               *Editor().Touch->CameraWorkPos);
    EXPECT_NEAR(Placed(1)->Save().Scale, 0.01f, 1e-4f);
}

TEST_F(RoomEditing, AThingGoesWithThePointerFromEverySide) {
    Open({At(Object, kSofa)});
    Select(1);
    // Gives each case the same start. CageMove by zero brings the model to the Pos just written,
    // and the frames let the camera settle before anything is measured on screen.
    const auto lookFrom = [this](Vec3 place) {
        Editor().Touch->CameraWorkPos->SetPosition(place);
        Placed(1)->Pos = {0.5f, 0.2f, 0.3f};
        EditController::CageMove(*Placed(1), Vec3(0));
        driver.Frames(2);
    };
    const auto seen = [](Vec3 place) { return Vec2(engine::Camera::Main()->WorldToScreenPoint(place)); };
    for (const Vec3& side : {Vec3(4, 3, 5), Vec3(-5, 1, 4), Vec3(-3, 5, -4), Vec3(2, 1.5f, -1.5f)})
        for (int axis = 0; axis < 3; ++axis) {
            lookFrom(side);
            const Vec2 before = seen(Placed(1)->Pos);
            // The axis is measured on screen: a step of 0.1 along it gives its direction, and the
            // pull goes 120 pixels the other way. If the step shows as (3, 4), the unit vector is
            // (0.6, 0.8) and the pull (-72, -96).
            Vec3 ahead = Placed(1)->Pos;
            ahead[axis] += 0.1f;
            const Vec2 pull = engine::Normalize(seen(ahead) - before) * -120.f;
            Play(Format("drag 3d:Move{0} {1} {2}", "XYZ"[axis], pull.x, pull.y));
            EXPECT_LT(glm::distance(seen(Placed(1)->Pos), before + pull), 1) << side.x << ", axis " << axis;
        }
    // Seen from almost straight above, the y axis is nearly a point on screen, so a few pixels
    // could stand for a huge distance. The move need not match the pointer here, but it has to
    // stay bounded.
    lookFrom({0.4f, 6.5f, 0.3f});
    Play("drag 3d:MoveY 0 300");
    EXPECT_LT(glm::distance(PlaceOf(1), Vec3(0.5f, 0.2f, 0.3f)), 5) << "the arrow points at the camera";

    Editor().Touch->SetRotationMode();
    // The side facing the camera has to follow the drag. For X and Z the angle therefore changes
    // sign between opposite sides, while TurnY gives -40 from both places.
    const std::tuple<Vec3, std::string_view, Vec3> turns[]{
        {{0, 2, 6}, "TurnX 0 40", {-40, 0, 0}},  {{0, 2, -6}, "TurnX 0 40", {40, 0, 0}},
        {{0, 2, -6}, "TurnY 40 0", {0, -40, 0}}, {{6, 2, 0}, "TurnY 40 0", {0, -40, 0}},
        {{6, 2, 0}, "TurnZ 0 40", {0, 0, 40}},   {{-6, 2, 0}, "TurnZ 0 40", {0, 0, -40}},
    };
    for (const auto& [side, drag, angles] : turns) {
        lookFrom(side);
        // Clears the rotation left by the case before, since the turns would otherwise add up.
        Placed(1)->BaseController->SetTransform(PlaceOf(1), Vec3(0), Vec3(1));
        Play(Format("drag 3d:{0}", drag));
        const Quat turned = Placed(1)->BaseController->GetNode().Rotation();
        // Compares the rotations as a whole, as different Euler angles can describe the same one.
        EXPECT_LT(engine::Angle(turned, engine::Euler(angles)), 2) << side.x << ", " << side.z << ": " << drag;
    }
}

// A sofa costs 150 and the background 100, so the room starts at 25 * 150 + 100 = 3850 of 4000. No
// frame passes between the presses, so chairs already accepted are still loading and have to be
// counted. The OK closes the refusal.
TEST_F(RoomEditing, LoadsInFlightCountTowardTheCost) {
    Open(std::vector(25, At(Object, kSofa)));
    const Stare chair = Editor().FindStare(Object, kChair);
    for (int press = 0; press < 4; ++press) Editor().Add(chair);
    Play("tap \"OK\"\nframes 30");
    EXPECT_EQ(Editor().TotalCost(), Main::MAX_COST);
}

TEST_F(RoomEditing, ASaveWaitsForWhatIsStillDownloading) {
    Open(std::vector<StageData>());
    // The delay keeps the downloads open when the button is tapped. The file must still hold the
    // background, the chair and the member.
    engine::Http::SetLatency(2);
    Editor().Add(Editor().FindStare(Object, kChair));
    Editor().Add(Editor().FindStare(Chara, 1));
    EXPECT_TRUE(NowLoading::Instance()->IsOpen()) << "another member would be dropped";
    Play("tap SaveButton\nwait-text \"保存確認\"");
    engine::Http::SetLatency(0);
    EXPECT_TRUE(Editor().Save(false));
    EXPECT_EQ(RoomFile::Read(Record::LoadSlot(1)->Json.value()).items.size(), 3u);
}

TEST_F(RoomEditing, ASaveWaitsForTheScriptOfAPose) {
    auto member = At(Chara, 1);
    member.CostumeId = 103;
    Open({member});
    Select(1);
    Play("tap TabPose\nuntil-text \"限定ポーズ\" try PoseList/nextButton");
    engine::Http::SetLatency(2);
    Play("tap \"限定ポーズ\"\ntap SaveButton\nwait-text \"保存確認\"");
    // The confirmation has to wait for the pose's script. Saved earlier, the record would still
    // name the motion from before.
    EXPECT_EQ(Placed(1)->Save().MotionName, "m_pose_7");
}

TEST_F(RoomEditing, ATitleHasNoPlaceUnderItsPencil) {
    Open(std::vector<StageData>());
    Play("tap SaveButton\nwait-text \"保存確認\"");
    const auto title = engine::ScreenBounds(*engine::Scene::Find("panel")->FindDeep("titleText"));
    EXPECT_LT(title.x + title.width, engine::ScreenBounds(*engine::Scene::Find("pencil")).x);
}

TEST_F(RoomEditing, TheAddListPreviewsTheCostAndKeepsEachTabsChoice) {
    Open(std::vector(6, At(Object, kSofa)));
    Play("tap TabLoad\ntap Category3\ntap viewLoadList/slots0\nframes 20");
    // Six sofas and the background cost 6 * 150 + 100 = 1000 of 4000, hence 0.25. The white part
    // adds what is chosen in the list: 0.3 is 1200, so that thing costs 200.
    const auto bar = Find<WhiteScrollBar>();
    EXPECT_FLOAT_EQ(bar->Value, 0.25f);
    EXPECT_FLOAT_EQ(bar->WhiteValue, 0.3f);
    Play("tap Category0\ntap viewLoadList/slots1\nframes 2");
    EXPECT_FLOAT_EQ(bar->WhiteValue, 0.25f) << "a background replaces the one that is there";
    // The bed shows again without another tap on its slot. Going over to the placed things ends
    // the preview, so the white part falls back to the real cost.
    Play("tap Category3\nwait-text \"ふかふかベッド\"\ntap TabLoadList\nwait-text \"片づける\"");
    EXPECT_FLOAT_EQ(bar->WhiteValue, 0.25f);

    Select(1);
    Play("tap TabLoadList\nframes 200");
    driver.Press(engine::ScreenBounds(*engine::Scene::Find("TopLock")).Center());
    EXPECT_FALSE(Placed(1)->Lock) << "the bar has faded away";
}

TEST_F(RoomEditing, RemovingMovesTheSelectionOnButNeverToWhatIsToStay) {
    auto locked = At(Unique, kSlime);
    locked.Lock = true;
    Open({At(Object, kChair), At(Object, kSofa), locked});
    // The new background goes to the end, which makes the order chair, sofa, slime, study. Slot 1
    // is then the sofa.
    Play("tap TabBg\ntap \"星見の書斎\"");
    ASSERT_TRUE(driver.WaitUntil([] { return Editor().BgData()->Stares->no == kStudy; }));
    EXPECT_EQ(RoomFile::Read(Editor().CreateSaveData(false, false).get()).items.back().No, kStudy);

    Play("tap TabLoadList\ntap PlacedList/slots1\ntap \"片づける\"");
    EXPECT_EQ(Editor().GetTarget(), Placed(0)) << "neither the locked one nor the background, which is the whole room";
    // The first tap removes the chair. Nothing is selected after that, so the second is a try,
    // which may find no button.
    Play("tap \"片づける\"\nframes 2\ntry \"片づける\"\nframes 2");
    EXPECT_THAT(PlacedNumbers(), ElementsAre(kSlime, kStudy));
    // A locked thing can still be removed when it is picked from the list. The list is then empty,
    // although the background remains in the room.
    Play("tap PlacedList/slots0\ntap \"片づける\"\nframes 2");
    EXPECT_EQ(PageOf("PlacedList"), "1 / 0");
    Play("expect-text \"選べるものはありません\"\nshot empty_list");
}

TEST_F(RoomEditing, APickedPictureBecomesTheBackground) {
    Open({At(Chara, 3)});
    Play("pick cancel\ntap TabBg\ntap \"好きな写真\"\nframes 30");
    EXPECT_EQ(Editor().BgData()->Stares->no, 10001);
    EXPECT_FALSE(NowLoading::Instance()->IsOpen());
    Play("pick picture\ntap \"好きな写真\"\nframes 30\nshot picture_background");
    Play("tap SaveButton\nwait-text ownPictureNote\nframes 15\nshot save_with_picture\ntap \"キャンセル\"");
    EXPECT_EQ(Editor().BgData()->Stares->no, ViewMenu::READ_BG_NO);
    // The background's number does not tell which picture is drawn, so the width of the texture is
    // compared.
    const auto pictureWidth = [] {
        return Editor().BgData()->BaseController->GetNode().GetInChildren<engine::RawImage>()->texture->Width();
    };
    constexpr int kStandIn = 284;
    EXPECT_NE(pictureWidth(), kStandIn);

    // The list of what can be added leads the same way.
    Play("tap \"陽だまりの居間\"\nframes 30");
    ASSERT_EQ(Editor().BgData()->Stares->no, 10001);
    Play("tap SaveButton\nwait-text \"保存確認\"\nexpect-no-text ownPictureNote\ntap \"キャンセル\"");
    Editor().Add(Editor().FindStare(Bg, ViewMenu::READ_BG_NO));
    Play("frames 30");
    EXPECT_NE(pictureWidth(), kStandIn);
}

TEST_F(RoomEditing, ABackgroundCostsOnlyTheDifference) {
    Open(std::vector(26, At(Object, kSofa)));
    ASSERT_EQ(Editor().TotalCost(), Main::MAX_COST);
    const Stare study = Editor().FindStare(Bg, kStudy), parlor = Editor().FindStare(Bg, 10001);
    // The room is exactly at the limit, so this succeeds only if the cost of the old background is
    // taken off first.
    Editor().Add(study);
    ASSERT_TRUE(driver.WaitUntil([&] { return Editor().BgData()->Stares == study; }));
    // The room is still full, so a background that costs one more than the present one goes over
    // the limit by one.
    parlor->cost = study->cost + 1;
    Editor().Add(parlor);
    Play("tap \"OK\"\nframes 30");
    EXPECT_EQ(Editor().BgData()->Stares, study);
}

TEST_F(RoomEditing, ACostumeChangeWaitsForAnotherMemberAndKeepsTheLatestChoices) {
    Open({At(Chara, 1, {1, 0, 1})});
    Select(1);
    Play("tap TabPose\ntap \"考えごと\"\ntap TabFace\ntap \"ほほえみ\"\ntap TabLockEye\nframes 30");
    auto expected = Placed(1)->Save();
    ASSERT_EQ(expected.MotionNo, 1104);

    Editor().Add(Editor().FindStare(Chara, 2));
    // The change starts while the second member is still loading and has to wait. The changed
    // member is then placed anew at the end, hence the order 2, 1.
    Editor().StartRoutine(Editor().ChangeCostume(103));
    ASSERT_TRUE(driver.WaitUntil([] { return Editor().IsComplete(); }));
    ASSERT_THAT(PlacedNumbers(), ElementsAre(10001, 2, 1));
    expected.CostumeId = 103;
    EXPECT_EQ(JsonHelper::ToJson(Placed(2)->Save()), JsonHelper::ToJson(expected));

    // The special pose belongs to the outfit.
    Play("tap TabPose\nuntil-text \"限定ポーズ\" try PoseList/nextButton\ntap \"限定ポーズ\"\nframes 30");
    EXPECT_EQ(Placed(2)->MotionNo, StageData::kSpecialPose);
    Play("tap TabCostume\ntap CostumeList/slots0\ntap \"着替える\"");
    ASSERT_TRUE(driver.WaitUntil([] { return Editor().IsComplete(); }));
    EXPECT_EQ(Placed(2)->Save().MotionName, "m_standup_idle_1");
}

TEST_F(RoomEditing, ListsOpenOnAPageThatExists) {
    Open({At(Chara, 1)});
    Select(1);
    Placed(1)->ModelCostumeList = kEmptyList;
    for (int i = 0; i < 15; ++i) *Placed(1)->ModelCostumeList.AddNew() = {.costumeId = 900 + i, .costumeIcon = 101};
    Play("tap TabCostume\nframes 10");
    EXPECT_EQ(PageOf("CostumeList"), "1 / 1");

    Play("tap TabFace\ntap PoseList/nextButton\ntap PoseList/slots0");
    const auto list = engine::Scene::Find("PoseList")->Get<ViewItemList>();
    // The list stands on its second page when it gets eight entries, which fill just one. It has
    // to go back to a page that exists.
    list->SetData(std::vector(8, Editor().FindStare(Face, 1201)), ViewMenu::MenuType::Face);
    EXPECT_EQ(PageOf("PoseList"), "1 / 1");
}

TEST_F(RoomEditing, ListsMarkWhatIsInTheRoom) {
    Open({At(Chara, 1), At(Chara, 2)});
    Select(1);
    // The marks follow the selected member: the first one's new pose is in slot 3, while the
    // second still has the pose in slot 0.
    Play("tap TabPose\ntap \"考えごと\"\nframes 2\nexpect-text PoseList/slots3/goSelectedMark");
    Select(2);
    Play("tap TabPose\nframes 10\nexpect-text PoseList/slots0/goSelectedMark");
    Play("pick cancel\ntap TabBg\ntap \"好きな写真\"\nframes 10\nexpect-text BgList/slots0/goSelectedMark");
}

TEST_F(RoomEditing, HidingTheControlsTakesAnOpenListAlong) {
    Open({At(Chara, 1)});
    Select(1);
    Play("tap TabPose\ntap TabOption\nframes 10\nshot camera_panel\ntap HideButton\nframes 20");
    // A tap on the room does not bring the controls back, but HideButton does. The pose list that
    // was open stays closed.
    Play("expect-no-text \"考えごと\"\nexpect-no-text \"画角\"\nexpect-no-text \"退出\"\ntap 568 600\nframes 20");
    Play(
        "expect-no-text \"表情\"\ntap HideButton\nwait-text \"画角\"\nwait-text \"表情\"\nexpect-no-text \"考えごと\"");
}

TEST_F(RoomEditing, TheLoadPopupPlacesAndStaysOpen) {
    Open(std::vector<StageData>());
    DioramaLoadDialog::CreateDialog(Editor(), LoadType::Enemy)->Show();
    // The thing is chosen before the tabs are changed and placed afterwards. The last tap works
    // only if the popup has stayed open.
    Play(
        "tap DioramaLoadDialog/slots0\nframes 20\nshot load_popup\ntap DioramaLoadDialog/Category4\ntap "
        "DioramaLoadDialog/Category2");
    Play("tap \"配置する\"");
    AwaitItems(2);
    EXPECT_EQ(Placed(1)->Save().Scale, Main::UNIQUE_SCALE);
    Play("tap \"キャンセル\"");
}

TEST_F(RoomEditing, SpecialButtonsPlayTheOutfitsScriptAndASnapshotUndoesIt) {
    Open({At(Chara, 1)});
    // The snapshot is a second record on the same controller, so its Load acts on the member in
    // the room.
    DioramaControllerData snapshot;
    snapshot.BaseController = Placed(1)->BaseController;
    snapshot.Save();

    GameData::charaDetailsCharaId = 1;
    const auto buttons =
        engine::Instantiate<DioramaViewSpecialEvent>("DioramaViewSpecialEvent", engine::Scene::Find("UI"));
    buttons->SetCostume(
        MakeRef<OrsolResponse::MemberModelCostume>(OrsolResponse::MemberModelCostume{.costumeId = 103, .poseId = 1}));
    Play("expect-no-text goFace\ntap goPose");
    ASSERT_TRUE(driver.WaitUntil([] { return !NowLoading::Instance()->IsOpen(); }));
    EXPECT_NE(Placed(1)->Save().MotionName, "m_standup_idle_1");

    EditController::CageMove(*Placed(1), {1, 0, 0});
    snapshot.Load();
    EXPECT_EQ(Placed(1)->Save().MotionName, "m_standup_idle_1");
    EXPECT_EQ(PlaceOf(1), Vec3(0));
}

}  // namespace
