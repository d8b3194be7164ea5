/*
 * Checks how animation clips, leg IK and timelines pose a small node tree. Each test gets a fresh
 * fixture with a hips-to-foot chain and three clips, plays states on it, moves time on and
 * compares transforms with values worked out by hand. Frames(n) steps whole frames, 1/30 s apiece
 * by the times expected here, while Advance(seconds) steps the animator directly. Position keys
 * are offsets from a bone's rest, so the hips' (0, 1, 0) is part of the expected numbers.
 */
#include "engine/animation/animator.h"
#include "engine/animation/timeline.h"
#include "engine/render/renderer.h"
#include "tests/engine/sample_model.h"

namespace engine {
namespace {

class AnimationTest : public EngineTest {
protected:
    AnimationTest() {
        animator->SetClip("slide", Clip(R"(<Track node="Hips" property="position" keys="0: 0 0 0, 2: 2 0 0"/>
                                           <Track node="Tail" property="scale" keys="0: 2 2 2"/>)"));
        animator->SetClip("rise", Clip(R"(<Track node="Hips" property="position" keys="0: 0 4 0, 1: 0 4 0"/>)"));
        animator->SetClip("turn", Clip(R"(<Track node="Hips" property="rotation" keys="0: 0 350 0, 1: 0 90 0"/>)"));
    }
    static Ref<AnimationClip> Clip(const std::string& tracks) {
        return AnimationClip::Load(*MakePack({{"a.clip", "<Clip>\n" + tracks + "</Clip>"}}), "a");
    }

    // Members are built in declaration order before the constructor body runs: the clips need the
    // animator, and hips is looked up through it. The rig has no Tail, so "slide" must also play
    // with one track lacking its node.
    Handle<Animator> animator = Build(R"(<Animator><Node name="Hips" position="0 1 0"><Node name="LeftUpperLeg">
        <Node name="LeftLowerLeg" position="0 -0.5 0"><Node name="LeftFoot" position="0 -0.5 0"/></Node>
        </Node></Node></Animator>)")
                                    ->Get<Animator>();
    Handle<Node> hips = animator->GetBone(HumanBone::Hips);
};

TEST_F(AnimationTest, AClipMovesFromTheBodysOwnRestAndEndsOnce) {
    std::vector<std::string> ended;
    animator->onStateEnd.Add({Owner::Forever(), [&](const std::string& state) { ended.push_back(state); }});
    animator->speed = 2;
    animator->Play("slide");
    // At speed 2 the 2-second clip takes one second, so its end is due on the 30th frame.
    Frames(29);
    EXPECT_TRUE(ended.empty());
    Frames(1);
    EXPECT_EQ(ended.size(), 1u);
    Frames(60);
    EXPECT_THAT(hips->LocalPosition(), IsNear(Vec3(2, 1, 0)));
    // Time runs on past the end of a clip that does not loop: 90 frames at double speed are 6 s,
    // over a length of 2 s.
    EXPECT_NEAR(animator->CurrentState().normalizedTime, 3, 1e-4f);
    EXPECT_THAT(ended, testing::ElementsAre("slide"));

    animator->GetClip("turn")->loop = true;
    animator->Play("turn", 0.25f);
    Frames(30);
    // From 0.25, two seconds of a 1-second loop lead to 2.25, with two wraps and so two end
    // events. Rotation takes the short way from 350 to 90 degrees: 350 + 0.25 * 100 = 375, which
    // is 15.
    EXPECT_NEAR(hips->LocalEuler().y, 15, 0.01f);
    EXPECT_THAT(hips->LocalPosition(), IsNear(Vec3(0, 1, 0)));
    EXPECT_THAT(ended, testing::ElementsAre("slide", "turn", "turn"));
}

TEST_F(AnimationTest, CrossFadesMixAndAnInterruptedOneDoesNotJump) {
    animator->Play("slide");
    animator->CrossFade("rise", 1, 0.25f);
    animator->Advance(0.5f);
    // Halfway through the fade, slide gives (0.5, 1, 0) and rise (0, 5, 0); this is their mean.
    EXPECT_THAT(hips->LocalPosition(), IsNear(Vec3(0.25f, 3, 0)));
    EXPECT_EQ(animator->CurrentState().name, "slide");
    EXPECT_FLOAT_EQ(animator->NextState().normalizedTime, 0.75f);

    // The fade length is a fraction of the current state: 0.25 of the 2 s slide is 0.5 s. It
    // starts from the mixed pose as it stands, so 0.25 s later the hips are midway between that
    // pose and their rest.
    animator->CrossFadeNormalized("turn", 0.25f);
    animator->Advance(0);
    EXPECT_THAT(hips->LocalPosition(), IsNear(Vec3(0.25f, 3, 0)));
    animator->Advance(0.25f);
    EXPECT_THAT(hips->LocalPosition(), IsNear(Vec3(0.125f, 2, 0)));
    animator->Advance(0.25f);
    EXPECT_EQ(animator->CurrentState().name, "turn");
    EXPECT_EQ(animator->NextState().name, "");

    animator->Play("unknown");
    EXPECT_EQ(animator->CurrentState().name, "turn");
}

TEST_F(AnimationTest, AFrozenPoseIsWrittenAfreshAndFollowsOverridesAndLostBones) {
    const auto tail = Node::Create("Tail", hips);
    animator->speed = 0;
    animator->Play("slide", 0.5f);
    Frames();
    // The foot has no track, so the next frame must put its rest rotation back although time
    // stands still.
    animator->GetBone(HumanBone::LeftFoot)->SetLocalEuler({30, 0, 0});
    Frames();
    EXPECT_THAT(hips->LocalPosition(), IsNear(Vec3(1, 1, 0)));
    EXPECT_THAT(animator->GetBone(HumanBone::LeftFoot)->Forward(), IsNear(kForward));
    EXPECT_EQ(tail->LocalScale(), Vec3(2));

    tail->DestroyNow();
    animator->SetClip("slide", animator->GetClip("rise"));
    Frames();
    EXPECT_THAT(hips->LocalPosition(), IsNear(Vec3(0, 5, 0)));
}

TEST_F(AnimationTest, HandWrittenClipsEaseCallHandlersAndReportTheirLine) {
    const auto renderer = hips->Add<MeshRenderer>();
    animator->SetClip("fade", Clip(R"(<Track node="Hips" property="SetAlpha" keys="0: 0, 1: 1" ease="ease-in-out"/>)"));
    animator->Play("fade");
    animator->Advance(0.25f);
    EXPECT_NEAR(renderer->GetMaterial().color.a, Curve::EaseInOut().Evaluate(0.25f), 1e-3f);

    for (std::string keys : {"", "1: 0 0 0, 0: 0 0 0", "0: x", "0"})
        EXPECT_THAT([&] { Clip(R"(<Track property="position" keys=")" + keys + R"("/>)"); },
                    testing::ThrowsMessage<LoadError>(testing::HasSubstr("a.clip:2:")));
}

TEST_F(AnimationTest, IkReachesBendsTheKneeForwardAndStopsAtFullStretch) {
    const auto foot = animator->GetBone(HumanBone::LeftFoot), knee = animator->GetBone(HumanBone::LeftLowerLeg);
    animator->Play("slide");
    const auto reach = [&](Vec3 position, float weight) {
        // Advance(0) poses the leg again without moving time, so each call starts from the
        // animated foot at the origin.
        animator->Ik(IkGoal::LeftFoot) = {position, Euler(0, 90, 0), weight, weight};
        animator->Advance(0);
        return foot->Position();
    };
    EXPECT_THAT(reach({0, 0.4f, 0}, 1), IsNear(Vec3(0, 0.4f, 0)));
    // Both leg bones are 0.5 long and the hip is at (0, 1, 0). The target is 0.6 away, so the knee
    // sits 0.3 down and sqrt(0.25 - 0.09) = 0.4 forward.
    EXPECT_THAT(knee->Position(), IsNear(Vec3(0, 0.7f, 0.4f)));
    EXPECT_THAT(foot->Forward(), IsNear(kRight));
    EXPECT_THAT(reach({0.4f, 0.6f, 0.2f}, 0.5f), IsNear(Vec3(0.2f, 0.3f, 0.1f)));
    EXPECT_THAT(reach({5, 1, 0}, 1), IsNear(Vec3(1, 1, 0)));
    EXPECT_THAT(reach({5, 1, 0}, 0), IsNear(Vec3(0)));
}

TEST_F(AnimationTest, ATimelineMovesSwitchesPlaysAndCanBeSkipped) {
    const auto timeline = Build(R"(<Timeline autoplay="true">
        <transform target="Hero"><positionKey time="1" value="0 0 0"/><positionKey time="3" value="4 0 0"/>
            <rotationKey value="0 0 0"/><rotationKey time="2" value="0 360 0"/></transform>
        <activation target="Spark" from="1" to="1.8"/><activation target="Spark" from="2.5"/>
        <clip target="Hero" start="2" length="2" state="rise"/><clip target="Hero" start="0.5" state="slide"/>
        <Node name="Hero"/><Node name="Spark"/></Timeline>)")
                              ->Get<Timeline>();
    const auto hero = timeline->GetNode().Find("Hero"), spark = timeline->GetNode().Find("Spark");
    animator->GetNode().SetParent(hero);
    int finishes = 0;
    timeline->onFinished.Add({Owner::Forever(), [&] { ++finishes; }});
    EXPECT_EQ(timeline->Duration(), 4);

    Frames(3);
    EXPECT_FALSE(spark->IsActiveSelf());
    Frames(42);
    // At 1.5 s the position is a quarter of the way from 0 to 4. The rotation stands at 270
    // degrees, so a full turn between two keys is kept here and not shortened.
    EXPECT_THAT(hero->LocalPosition(), IsNear(Vec3(1, 0, 0)));
    EXPECT_THAT(hero->Forward(), IsNear(-kRight));
    EXPECT_TRUE(spark->IsActiveSelf());
    EXPECT_NEAR(animator->CurrentState().normalizedTime, 0.5f, 0.02f);

    // A time past the end lands on the final state: the last key, the later clip, and the
    // activation that has no end.
    timeline->SetRunningTime(99);
    Frames(3);
    EXPECT_THAT(hero->LocalPosition(), IsNear(Vec3(4, 0, 0)));
    EXPECT_EQ(animator->CurrentState().name, "rise");
    EXPECT_TRUE(spark->IsActiveSelf());
    EXPECT_FALSE(timeline->IsPlaying());
    EXPECT_EQ(finishes, 1);
}

}  // namespace
}  // namespace engine
