/*
 * Checks the motion helpers of the stage by numbers worked out beforehand. Easing curves are
 * called directly, tweens are stepped by a fixed time and their values strung together, and the
 * camera helpers move a bare node that stands in for a camera. In the camera test the steps build
 * on one another: each one starts from the position and angles that the last one left.
 */
#include "stage/dvn/tween.h"

#include "tests/stage/stage_test.h"

namespace {

using dvn::Tween;
using Ease = Tween::EaseType;

TEST(Tween, CurvesHaveTheirPublishedValues) {
    // In, out and in-out at a quarter of the time; the in-out form is also checked at three quarters.
    const float quarter[][3]{{0.0625f, 0.4375f, 0.125f},        {0.015625f, 0.578125f, 0.0625f},
                             {0.003906f, 0.683594f, 0.03125f},  {0.000977f, 0.762695f, 0.015625f},
                             {0.076120f, 0.382683f, 0.146447f}, {0.005524f, 0.823223f, 0.015625f},
                             {0.031754f, 0.661438f, 0.066987f}};
    // The curves come in threes: index / 3 picks the row and index % 3 the column. Index 0 at 0.5
    // of 2 seconds gives 3 + 10 * 0.0625 = 3.625. The in-out form is symmetric about its middle,
    // so index 2 gives 13 - 10 * 0.125 = 11.75 at 1.5 seconds.
    for (int index = 0; index < 21; ++index) {
        SCOPED_TRACE(engine::EnumName(Ease{index}));
        const auto curve = Tween::GetEasingFunction(Ease{index});
        const float expected = quarter[index / 3][index % 3];
        EXPECT_NEAR(curve(0.5f, 3, 10, 2), 3 + 10 * expected, 1e-4);
        if (index % 3 == 2) {
            EXPECT_NEAR(curve(1.5f, 3, 10, 2), 13 - 10 * expected, 1e-4);
        }
    }
    // This curve does not start at zero: 1024 * 2^-10 leaves 1.
    EXPECT_EQ(Tween::GetEasingFunction(Ease::easeInExpo)(0, 0, 1024, 1), 1);
    EXPECT_EQ(Tween::GetEasingFunction(Ease{22}), nullptr);
}

TEST(Tween, EndsTurnsAndLoops) {
    const auto trace = [](Tween::LoopType type, bool loop, float time) {
        Tween tween(0, 4, time);
        tween.AddType(type).AddLoop(loop);
        std::string values;
        // The cap of ten steps ends the trace of a looping tween, which stays active.
        for (int step = 0; step < 10 && tween.IsActive(); ++step) {
            tween.Update(0.25f);
            values += engine::ToString(tween.Now());
        }
        return values;
    };
    EXPECT_EQ(trace(Tween::LoopType::MOVE, false, 1), "1234");
    EXPECT_EQ(trace(Tween::LoopType::MOVE, true, 1), "1234123412");
    EXPECT_EQ(trace(Tween::LoopType::PINPONG, false, 1), "12343210");
    EXPECT_EQ(trace(Tween::LoopType::PINPONG, true, 1), "1234321012");
    // Without a positive time one update reaches the end. A turning tween still needs one update
    // for each way.
    EXPECT_EQ(trace(Tween::LoopType::MOVE, false, -1), "4");
    EXPECT_EQ(trace(Tween::LoopType::PINPONG, false, 0), "44");
}

TEST(Accel, DiesAwayAndNeverReverses) {
    dvn::Accel inertia;
    inertia.Update(-0.0333f);
    EXPECT_NEAR(inertia.Now(), 0.587f, 0.001f);
    // A step this long must stop at exactly zero, not run on to the other side.
    inertia.Update(-0.3f);
    EXPECT_EQ(inertia.Now(), 0);
}

using Orbit = EngineTest;

TEST_F(Orbit, StaysWithinItsLimits) {
    using namespace dvn::Utility;
    auto& camera = *Node::Create();
    camera.SetPosition({0, 0, -4});
    MoveDistance(0.5f, camera, Vec3(0), 2, 4);
    EXPECT_THAT(camera.Position(), IsNear(Vec3(0, 0, -3)));

    // With the last argument false nothing moves. With true, 2 is cut to the limit of 1, while 0.5
    // is within it and kept.
    EXPECT_THAT(TranslateLookPos({2, 0.5f, 0}, camera, Vec3(0), Vec3(1), Vec3(0), false), IsNear(Vec3(0)));
    EXPECT_THAT(TranslateLookPos({2, 0.5f, 0}, camera, Vec3(0), Vec3(1), Vec3(0), true), IsNear(Vec3(1, 0.5f, 0)));

    // The limits are counted from straight up, so level is 90 and the upper limit of 120 stops the
    // pitch at 30, not 50.
    RotateByLookPos({0, -50, 0}, camera, Vec3(0), 0, 120);
    EXPECT_THAT(camera.EulerAngles(), IsNear(Vec3(30, 0, 0)));
    // Past straight down only the yaw is left.
    RotateByLookPos({20, -70, 0}, camera, Vec3(0), 0, 180);
    EXPECT_THAT(camera.EulerAngles(), IsNear(Vec3(30, 20, 0)));

    // It keeps a bearing, and finds one again that was put right above its target.
    RotateByLookPos({0, -59.9f, 0}, camera, Vec3(0), 0, 180);
    // 30 + 59.9 would be 89.9; the pitch stops at 89, short of the vertical, where the yaw would
    // be lost.
    EXPECT_NEAR(camera.EulerAngles().x, 89, 0.01f);
    camera.SetPosition({0, 4, 0});
    camera.LookAt(Vec3(0));
    RotateByLookPos({0, -5, 0}, camera, Vec3(0), 0, 180);
    EXPECT_NEAR(camera.EulerAngles().x, 89, 0.01f);
}

}  // namespace
