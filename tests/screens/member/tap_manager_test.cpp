/*
 * Sends touches to a TapManager and checks which gestures it reports and by how much. Each
 * listener adds a word to one string, and Heard returns that string and empties it, so a check
 * covers only what happened since the last one. Send lets frames pass after its touch, while a
 * direct call does not, which puts two fingers into the same frame.
 */
#include "screens/member/tap_manager.h"

#include "engine/render/camera.h"
#include "tests/support/engine_test.h"

namespace {

using orsol::controller::TapManager;

class TapManagerTest : public EngineTest {
protected:
    TapManagerTest() {
        taps->OnTap.Add({taps, [this] { heard += "tap "; }});
        taps->OnDoubleTap.Add({taps, [this] { heard += "double "; }});
        taps->OnSwipe.Add({taps, [this](Vec2 by) { heard += Format("swipe{0},{1} ", by.x, by.y); }});
        taps->OnMultiSwipe.Add({taps, [this](Vec2 by) { heard += Format("multi{0},{1} ", by.x, by.y); }});
        taps->OnPinch.Add({taps, [this](float by) { heard += Format("pinch{0} ", by); }});
    }

    void Send(void (TapManager::*message)(TapManager::FingerInfo), Vec2 point, int finger = 0) {
        ((*taps).*message)({point, finger});
        Frames();
    }
    void Tap(int finger = 0) {
        Send(&TapManager::TouchBegan, {5, 5}, finger);
        Send(&TapManager::TouchEnded, {5, 5}, finger);
    }
    std::string Heard() { return std::exchange(heard, ""); }

    Handle<TapManager> taps = Node::Create()->Add<TapManager>();
    std::string heard;
};

// The first tap opens the quarter second, the next three fall into it, and the fifth counts as a
// first tap again. Fingers 2 and -1 and the cancelled touch add nothing.
TEST_F(TapManagerTest, TapsWithinAQuarterSecondOfTheFirstAreDouble) {
    for (int i = 0; i < 5; ++i) Tap();
    Tap(2);
    Tap(-1);
    Send(&TapManager::TouchBegan, {5, 5}, 1);
    Send(&TapManager::TouchCanceled, {5, 5}, 1);
    EXPECT_EQ(Heard(), "tap double double double tap ");
}

TEST_F(TapManagerTest, TwoFingersSwipeTogetherAndPinchApart) {
    // Finger 0 goes 10 to the right in each case. If the other goes 30, the swipe is their mean,
    // 20. If it goes back to 70, the distance shrinks from 100 to 60, a pinch of -40. Movements at
    // right angles are neither.
    const std::pair<Vec2, const char*> cases[] = {{{130, 0}, "multi20,0 "}, {{70, 0}, "pinch-40 "}, {{100, 30}, ""}};
    for (const auto& [to, expected] : cases) {
        taps->TouchBegan({{0, 0}, 0});
        Send(&TapManager::TouchBegan, {100, 0}, 1);
        taps->TouchMoved({{10, 0}, 0});
        Send(&TapManager::TouchMoved, to, 1);
        EXPECT_EQ(Heard(), expected);
    }
}

TEST_F(TapManagerTest, AFingerSwipesUnlessItStaysOnWhatItPressed) {
    const auto slide = [this](Vec2 to) {
        // Waits until the quarter second of the previous slide is over, so that a tap is not heard
        // as a double one.
        Frames(10);
        Send(&TapManager::TouchBegan, {568, 320});
        Send(&TapManager::TouchMoved, to);
        Send(&TapManager::TouchEnded, to);
        return Heard();
    };
    EXPECT_EQ(slide({570, 320}), "swipe2,0 ");
    // With a sphere under the finger, a slide of 2 stays on it and is a tap, while one of 400
    // leaves it and is a swipe.
    taps->Camera = Build(R"(<Camera><SphereCollider position="0 0 10" radius="1"/></Camera>)")->Get<engine::Camera>();
    EXPECT_EQ(slide({570, 320}), "tap ");
    EXPECT_EQ(slide({968, 320}), "swipe400,0 ");
}

}  // namespace
