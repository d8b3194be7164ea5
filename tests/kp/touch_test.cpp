/*
 * Drives the touch recogniser, the sender and the mouse emulator and checks which states a
 * listener hears. Most tests post pointer, button or wheel input, let some frames pass so that it
 * is dispatched, and compare the recorded states in order. MoveTwo goes round the posted input and
 * hands finger positions straight to a recogniser. Where one test makes several gestures,
 * std::exchange usually empties the record between them so that a check sees one gesture alone.
 */
#include "kp/touch.h"

#include "engine/ui/controls.h"
#include "engine/ui/tween.h"
#include "kp/widgets.h"
#include "tests/support/engine_test.h"

using engine::Input;
using engine::MouseButton;
using engine::TouchPhase;
using Kp::Touch::TouchInfoDesc;
using testing::ElementsAre;
using State = Kp::Touch::TouchSender::State;

namespace {

// Keeps the states in order of arrival. Which callback brought a state is not kept, so a check can
// only tell them apart by info.State.
struct Listener : Kp::AbstractTouchRecever {
    std::vector<State> heard;
    // Runs after the state is recorded, so a test can change the set of receivers in the middle of
    // a dispatch. The empty default matters because calling an empty std::function throws.
    std::function<void()> onBegan = [] {};

    void TouchBegan(TouchInfoDesc info) override {
        heard.push_back(info.State);
        onBegan();
    }
    void TouchMoved(TouchInfoDesc info) override { heard.push_back(info.State); }
    void TouchEnded(TouchInfoDesc info) override { heard.push_back(info.State); }
    void Pinch(TouchInfoDesc info) override { heard.push_back(info.State); }
    void DoubleMoved(TouchInfoDesc info) override { heard.push_back(info.State); }
    void TouchCanceled(TouchInfoDesc info) override { heard.push_back(info.State); }
};

class TouchTest : public EngineTest {
protected:
    // Adding the component is enough to hear the sender, so a test that wants another source has
    // to remove the listener from it.
    static Handle<Listener> Listen() { return Node::Create()->Add<Listener>(); }

    // Frames pass after the press, the move and the release, so the three are handled apart. With
    // equal ends there is no Moved.
    static void Drag(Vec2 from, Vec2 to, MouseButton button = MouseButton::Left) {
        Input::PostPointerMove(from);
        Input::PostButton(button, true);
        Frames(3);
        Input::PostPointerMove(to);
        Frames(3);
        Input::PostButton(button, false);
        Frames(3);
    }

    // A fresh recogniser sees two fingers land 100 apart, which must give None, and then sees both
    // move. The caller gets the result of the second step.
    static TouchInfoDesc MoveTwo(Vec2 first, Vec2 second) {
        Kp::Touch::Touch recogniser;
        const Vec2 a(100, 100), b(200, 100);
        const engine::Touch down[] = {{0, TouchPhase::Began, a}, {1, TouchPhase::Began, b}};
        EXPECT_EQ(recogniser.Recognise(down, false).State, State::None);
        const engine::Touch moved[] = {{0, TouchPhase::Moved, a + first}, {1, TouchPhase::Moved, b + second}};
        return recogniser.Recognise(moved, false);
    }
};

TEST_F(TouchTest, AWidgetHidesAllButTheEndOfADrag) {
    Build(R"(<Canvas><Image anchor="bottom-left" size="100 100"/></Canvas>)");
    const auto listener = Listen();
    // This drag starts outside the 100 by 100 image in the corner. Those below start on it at (20,
    // 20), and it is the start that decides what is hidden.
    Drag({300, 300}, {320, 300});
    EXPECT_THAT(std::exchange(listener->heard, {}), ElementsAre(State::Began, State::Moved, State::Ended));
    // Also once it has left the widget.
    for (const Vec2& to : {Vec2(50, 50), Vec2(300, 300)}) {
        Drag({20, 20}, to);
        EXPECT_THAT(std::exchange(listener->heard, {}), ElementsAre(State::Ended));
    }
}

TEST_F(TouchTest, AWidgetThatGoesWhenItIsClickedStillHidesTheSecondClick) {
    const auto button = Build(R"(<Canvas><Image anchor="bottom-left" size="100 100"><Add.Button/></Image></Canvas>)")
                            ->GetInChildren<engine::Button>();
    // After the first click the button's node is inactive, so the second press finds nothing there
    // to hide it. It still must not be heard as Began.
    button->onClick.Add({button, [button] { button->GetNode().SetActive(false); }});
    const auto listener = Listen();
    Drag({20, 20}, {20, 20});
    Drag({20, 20}, {20, 20});
    EXPECT_THAT(listener->heard, ElementsAre(State::Ended, State::Ended));
}

TEST_F(TouchTest, OneThatAnotherWindowEndsIsNoTap) {
    const auto listener = Listen();
    Input::PostPointerMove({300, 300});
    Input::PostButton(MouseButton::Left, true);
    Input::PostCancel();
    Frames(3);
    // Press and cancel arrive without a frame between them, yet both are reported, and no Ended
    // follows.
    EXPECT_THAT(listener->heard, ElementsAre(State::Began, State::Canceled));
}

TEST_F(TouchTest, TheWheelPinches) {
    const auto listener = Listen();
    Input::PostPointerMove({500, 300});
    Input::PostWheel(1);
    Frames(10);
    EXPECT_THAT(listener->heard, testing::Contains(State::Pinch));
    EXPECT_THAT(listener->heard, testing::Not(testing::Contains(State::Began)));
}

TEST_F(TouchTest, TwoFingersSwipeOrPinchInEveryDirection) {
    // The fingers go from 100 to 120 apart, and this growth of 20 is reported as 0.02.
    EXPECT_FLOAT_EQ(MoveTwo({-10, 0}, {10, 0}).PinchLength, 0.02f);
    // The move is the mean of both offsets: (4 + 8) / 2 = 6 and (0 + 2) / 2 = 1.
    EXPECT_EQ(MoveTwo({4, 0}, {8, 2}).MovePoint, Vec2(6, 1));
    // Offsets at a right angle, or with one finger at rest, are neither a swipe nor a pinch.
    EXPECT_EQ(MoveTwo({5, 0}, {0, 5}).State, State::None);
    EXPECT_EQ(MoveTwo({0, 0}, {0, 5}).State, State::None);
    for (int x = 1; x < 20; ++x)
        for (int y = 0; y < 20; ++y) {
            ASSERT_EQ(MoveTwo({x, y}, {x, y}).State, State::Swipe);
            ASSERT_EQ(MoveTwo({x, y}, {-x, -y}).State, State::Pinch);
        }
}

TEST_F(TouchTest, ReceiversMayComeAndGoDuringADispatch) {
    const auto first = Listen(), destroyed = Listen(), removed = Listen(), last = Listen();
    Handle<Listener> added;
    // The callback runs during Began. Since removed hears nothing at all, a removal must count at
    // once, and added joins too late for this Began but in time for Ended.
    first->onBegan = [&] {
        destroyed->GetNode().DestroyNow();
        Kp::Touch::TouchSender::Instance()->RemoveSendTarget(removed);
        added = Listen();
    };
    Drag({300, 300}, {300, 300});
    EXPECT_THAT(removed->heard, ElementsAre());
    EXPECT_THAT(last->heard, ElementsAre(State::Began, State::Ended));
    EXPECT_THAT(added->heard, ElementsAre(State::Ended));
}

/// Feeds one listener from the mouse recogniser instead of the sender.
struct Emulation : Component {
    Kp::Touch::TouchEmulator emulator;
    Kp::Touch::Recevers listeners;
    void OnUpdate() override { emulator.Task(listeners); }
};

TEST_F(TouchTest, TheEmulatorSwipesWithTheRightButtonAndPinchesOnceForATurnOfTheWheel) {
    const auto listener = Listen();
    // Otherwise the listener would hear the sender as well as the emulator.
    Kp::Touch::TouchSender::Instance()->RemoveSendTarget(listener);
    Node::Create()->Add<Emulation>()->listeners = {listener};
    Drag({300, 300}, {320, 300});
    EXPECT_THAT(std::exchange(listener->heard, {}), ElementsAre(State::Began, State::Moved, State::Ended));
    Drag({300, 300}, {320, 300}, MouseButton::Right);
    EXPECT_THAT(std::exchange(listener->heard, {}), ElementsAre(State::Began, State::Swipe, State::Ended));
    Input::PostWheel(1);
    Frames(20);
    EXPECT_THAT(listener->heard, ElementsAre(State::Pinch));
}

TEST_F(TouchTest, AButtonIsTintedWhileThePointerPressesIt) {
    const auto canvas = Build(R"(<Canvas><Image name="plate" anchor="bottom-left" size="100 100">
        <Add.ButtonColor includeChilds="true"/><Image name="mark" size="10 10"/></Image></Canvas>)");
    const auto button = canvas->GetInChildren<Kp::UI::ButtonColor>();
    const auto mark = canvas->FindDeep("mark")->Get<engine::Graphic>();
    Input::PostPointerMove({20, 20});
    Frames();
    Input::PostButton(MouseButton::Left, true);
    Frames(6);
    EXPECT_EQ(mark->Tint(), button->pressedColor);
    // The button stays down while the pointer leaves, and this alone must bring the tint back to
    // white.
    Input::PostPointerMove({300, 300});
    Frames(6);
    EXPECT_EQ(mark->Tint(), engine::Color::White());

    // A direct call to Tween ends up in the graphic's own color, while the press was read from
    // Tint.
    button->Tween(mark->GetNode(), engine::Color::White(), {1, 0, 0});
    Frames(6);
    EXPECT_EQ(mark->color, engine::Color(1, 0, 0));
}

}  // namespace
