/*
 * Tests small screen components one at a time: each case adds markup to an otherwise bare screen,
 * drives the component with calls, frames or scripted taps, and compares what a player would see
 * or touch. Add runs two frames before it returns, so timed expectations count from the later call
 * that starts the motion. The figures rest on 30 frames a second (a spin of 30 degrees a second
 * reaches 60 after 60 frames) and on a screen centred at 568, 320.
 */
#include "engine/platform/input.h"
#include "engine/render/camera.h"
#include "stage/controller/base_controller.h"
#include "stage/dvn/dvn.h"
#include "tests/ui/framework_test.h"
#include "ui/staging/stage_components.h"
#include "ui/widgets/animations.h"
#include "ui/widgets/auto_layout_group.h"
#include "ui/widgets/button_effects.h"
#include "ui/widgets/paging.h"
#include "ui/widgets/triggers.h"
#include "ui/widgets/view_rect_observer.h"
#include "ui/widgets/white_scroll_bar.h"
#include "ui/widgets/window_text.h"

using namespace Orsol::UI;
using testing::ElementsAre;

namespace {

using Helpers = FrameworkTest;

TEST_F(Helpers, AFadeTakesTouchesOnlyWhileItRuns) {
    const auto fade = Add<Fade>(R"(<Image color="#000000"><Add.Fade duration="1"/></Image>)");
    const auto image = fade->GetComponent<Image>();
    int finished = 0;
    fade->onFinishedFadeIn = {fade, [&] { ++finished; }};
    fade->Init(true);
    // The 0.5 is a wait before the one-second fade. Frame 10 (0.33 s) is still waiting, frame 20
    // (0.67 s) is inside the fade, and frame 50 (1.67 s) is past its end at 1.5 s.
    fade->FadeIn(0.5f);
    driver.Frames(10);
    EXPECT_EQ(std::pair(image->color.a, image->raycastTarget), std::pair(0.f, false));
    driver.Frames(10);
    EXPECT_TRUE(image->raycastTarget);
    driver.Frames(30);
    EXPECT_EQ(std::tuple(image->color.a, image->raycastTarget, finished), std::tuple(1.f, false, 1));
}

TEST_F(Helpers, APanelTurnsBackFromWhereItIs) {
    const auto panel = Add<HideUI>(R"(<HideUI amountMove="0 -200 0"/>)");
    panel->Hide();
    driver.Frames(6);
    // The full 200 takes 0.5 s, so six frames (0.2 s) cover 80. Going back from there needs six
    // more; a return that began at -200 would need fifteen and fail below.
    EXPECT_NEAR(panel->GetNode().LocalPosition().y, -80, 1);
    panel->Show();
    driver.Frames(7);
    EXPECT_EQ(panel->GetNode().LocalPosition().y, 0);
}

TEST_F(Helpers, ACounterAGaugeAndASpinAdvanceWithTime) {
    const auto count = Add<NumCount>(R"(<Label><Add.NumCount Format="#,0"/></Label>)");
    const auto gauge = Add<WhiteScrollBar>(R"(<WhiteScrollBar size="200 20">
        <Image name="whiteBar" size="0 20"/><Image name="barImage" size="0 20"/></WhiteScrollBar>)");
    const auto spin = Add<Rotation>("<Rotation/>");
    const auto shown = [&] { return count->GetComponent<Text>()->text; };
    // Values are set only after all three exist, since each Add runs frames that would give the
    // earlier ones a head start.
    count->Set(1500);
    gauge->Value = 0.5f;
    gauge->WhiteValue = 0.75f;
    spin->Speed = {0, 0, 30};
    driver.Frames(6);
    // The count is linear over 0.5 s, so 0.2 s gives 0.4 of 1500.
    EXPECT_EQ(shown(), "600");
    // The white bar jumps straight to 0.75 of 200, while the front bar closes a fifteenth of its
    // remaining gap each frame: about 34 of 100 after six.
    EXPECT_EQ(gauge->whiteBar->GetRect().Size(), Vec2(150, 20));
    EXPECT_NEAR(gauge->barImage->GetRect().Size().x, 100 * (1 - std::pow(14.f / 15, 6.f)), 1);
    driver.Frames(54);
    EXPECT_EQ(shown(), "1,500");
    // Sixty such steps alone would stop about 1.6 short, so the exact 568 (left edge 468 plus 100)
    // requires the bar to land on its target.
    EXPECT_EQ(engine::ScreenBounds(gauge->barImage->GetNode()).Max().x, 568);
    EXPECT_NEAR(spin->GetNode().LocalEuler().z, 60, 1);
}

TEST_F(Helpers, TextsGoRoundAndTheirBackdropHidesWithThem) {
    const auto texts = Add<TextRepeat>(R"(<Plate><Add.WindowText text="label"/>
        <Add.TextRepeat texts="一, 二"/><Label name="label"/></Plate>)");
    const auto label = texts->GetNode().GetInChildren<Text>();
    std::string shown;
    // With two entries, a step either way must switch to the other one, wrapping at both ends.
    for (const auto step : {&TextRepeat::Back, &TextRepeat::Next, &TextRepeat::Next, &TextRepeat::Back}) {
        (*texts.*step)();
        shown += label->text;
    }
    EXPECT_EQ(shown, "一二一二");
    EXPECT_EQ(texts->GetComponent<Image>()->color.a, 1);
    // The plate's alpha follows the label's text on the next frame, without a call.
    label->text.clear();
    driver.Frames();
    EXPECT_EQ(texts->GetComponent<Image>()->color.a, 0);
}

TEST_F(Helpers, AClearGraphicLetsThePointerThroughToAHoverOffset) {
    const auto card = Add<ButtonOffset>(R"(<Card><Add.ButtonOffset offset="0 4 0"/></Card>)");
    const auto cover = Add<Image>("<TouchArea><Add.RaycastBlock/></TouchArea>");
    Play("tap 568 320\nframes 2");
    EXPECT_EQ(card->GetNode().LocalPosition().y, 4);
    // Even an alpha of 0.01 makes the cover catch the pointer, so the card beneath loses its hover
    // offset.
    cover->color.a = 0.01f;
    Play("frames 2\ntap 570 320\nframes 2");
    EXPECT_EQ(card->GetNode().LocalPosition().y, 0);
    // With no graphic on the node, Add finds no RaycastBlock at all.
    EXPECT_FALSE(Add<RaycastBlock>("<RaycastBlock/>"));
}

TEST_F(Helpers, PlatesSpreadEvenlyDownTheirWindow) {
    const auto list = Add<AutoLayoutGroup>(R"(<Node name="window" size="100 500">
        <GridLayout anchor="fill" enabled="false"><Add.AutoLayoutGroup/>
          <Repeat count="3"><Card/></Repeat></GridLayout></Node>)");
    list->TidyingVertical(3, 400, 100, 40);
    driver.Frames();
    const engine::Rect window = engine::ScreenBounds(list->GetNode());
    EXPECT_EQ(window.Size(), Vec2(500, 500));
    // Three plates of 100 in a height of 500 leave 200, shared as four gaps of 50, so the last
    // plate sits 50 above the lower edge.
    const Vec2 lastPlate = engine::ScreenBounds(list->GetNode().Child(2)).Min() - window.Min();
    EXPECT_LT(glm::distance(lastPlate, Vec2(20, 50)), 0.01f);
}

TEST_F(Helpers, AWatcherReportsOnlyEnteringAndLeaving) {
    const auto view = Add<Image>("<Panel/>");
    const auto watcher = Add<ViewRectObserveComponent>(R"(<ViewRectObserveComponent pos="400 0" size="50 50"/>)");
    std::vector<bool> reports;
    watcher->Initialize(view->GetRect(), {watcher, [&](bool inView) { reports.push_back(inView); }}, true);
    // Six moves give three reports: the starting state, outside; then inside by 220; then outside
    // again between -220 and -230. Moves that leave the state unchanged add nothing.
    for (const float x : {300.f, 220.f, 0.f, -220.f, -230.f, -400.f}) {
        watcher->GetRect().SetAnchoredPosition({x, 0});
        driver.Frames();
    }
    EXPECT_THAT(reports, ElementsAre(false, true, false));
}

TEST_F(Helpers, PageArrowsShowOnlyWhereTheyLeadSomewhere) {
    const auto view = Add<PageScrollRect>(R"(<PageButton>
        <PageView name="pageScrollRect" horizontalPages="2"><Repeat count="2"><Card size="600 360"/></Repeat></PageView>
        <Card name="goPrevButton" pos="-420 0"/><Card name="goNextButton" pos="420 0"/></PageButton>)");
    Play("expect-no-text goPrevButton\nexpect-text goNextButton");
    // Pages count from 0, so this is the second and last page.
    view->MoveToPage(1);
    Play("frames 2\nexpect-text goPrevButton\nexpect-no-text goNextButton");
}

TEST_F(Helpers, AColliderReportsPressesUntilItIsSwitchedOff) {
    const auto pad = Add<MouseDownEvent>(R"(<BoxCollider size="200 100"><Add.MouseDownEvent/></BoxCollider>)");
    int presses = 0;
    pad->onMouseDown = {pad, [&] { ++presses; }};
    pad->SetNativeSize();
    // The collider reaches 100 to either side of 568, so 660 hits and 680 misses. The later tap in
    // the centre must not count either, which leaves one press.
    Play("tap 660 320\ntap 680 320");
    pad->SetActive(false);
    Play("tap 568 320");
    EXPECT_EQ(presses, 1);
}

TEST_F(Helpers, ADraggedObjectFollowsThePointerAtItsOwnDepth) {
    const auto camera = engine::Camera::Main();
    // Away from the partner, whose own colliders would be in the way.
    camera->GetNode().SetRotation(engine::Euler(0, 0, 0));
    const auto box =
        engine::Template::Parse("<Layout><BoxCollider><Add.MouseDrag/></BoxCollider></Layout>", "test")->Instantiate();
    // The third coordinate is the distance from the camera. The drag's last two numbers are an
    // offset, so 400, 300 becomes 600, 400 while the depth stays 3.
    box->SetPosition(camera->ScreenToWorldPoint({400, 300, 3}));
    Play("drag 400 300 200 100\nframes 2");
    EXPECT_LT(glm::distance(camera->WorldToScreenPoint(box->Position()), Vec3(600, 400, 3)), 0.1f);
}

TEST_F(Helpers, AnAttachedPartFollowsItsNodeAndAMissingOneIsIgnored) {
    const auto part = Node::Create("Lantern", dvn::Stage().GetController(1, dvn::Type::Chara)->GetNode());
    // Finds the part by name below the controller of bank 1; from then on the holder's node
    // decides its position. The next one asks for a part that does not exist and must do nothing
    // rather than fail.
    const auto holder = Add<CommunicationAttachObject>(R"(<CommunicationAttachObject bank="1" attachName="Lantern"/>)");
    Add<CommunicationAttachObject>(R"(<CommunicationAttachObject type="Unique" bank="77" attachName="Lantern"/>)");
    holder->GetNode().SetPosition({1, 2, 3});
    driver.Frames();
    EXPECT_LT(glm::distance(part->Position(), Vec3(1, 2, 3)), 1e-3f);
}

}  // namespace
