// Springs, look and IK, in numbers.

#include "engine/render/renderer.h"
#include "stage/controller/model/head_look.h"
#include "stage/controller/model/ik_controller.h"
#include "stage/controller/model/spring.h"
#include "tests/stage/stage_test.h"

namespace {

using namespace orsol::controller::model;
using orsol::controller::SpringUseFlag;
using SegmentId = HeadLookController::SegmentId;

class Spring : public EngineTest {
protected:
    /// A bone of length 1 that points along +z from the origin.
    void Make(const std::string& fields, const std::string& others = "") {
        // The first argument becomes attributes of the bone, the second nodes beside it. Since
        // those come after the bone, the search for the first SpringBone below still finds "Bone".
        root = Build(Format(R"(<Node><SpringBone name="Bone" boneAxis="0 0 1" {0}><Node name="Tip" position="0 0 1"/>
                               </SpringBone>{1}</Node>)",
                            fields, others));
        bone = root->GetInChildren<SpringBone>();
        springs.Initialize(*root, root->GetAllInChildren<SpringBone>(), 1);
        // With 0 steps the tip stays as built, at (0, 0, 1) and without speed, which the first
        // step in the tests relies on.
        springs.SpringReset(0);
    }
    // Where the node is shown. The simulated tip, TipPosition(), can differ from it while the bone
    // is disabled.
    Vec3 Tip() const { return root->FindDeep("Tip")->Position(); }

    Handle<Node> root;
    Handle<SpringBone> bone;
    SpringManager springs;
};

TEST_F(Spring, StepsByVerletAndSettlesWhereStiffnessMeetsWeight) {
    Make(R"(stiffnessForce="0.2" dragForce="0.5" springForce="0 -0.5 0")");
    springs.ManualAfterUpdate();
    // From rest there is no speed yet: (0, 0, 1) plus 0.2 of stiffness along +z plus the force
    // gives (0, -0.5, 1.2). Its length is 1.3, and dividing by it brings the bone back to length
    // 1.
    const Vec3 first = Vec3(0, -0.5f, 1.2f) / 1.3f;
    EXPECT_THAT(Tip(), IsNear(first));
    springs.ManualAfterUpdate();
    // Now the last movement counts too, less the drag of 0.5, and the same stiffness and force are
    // added again.
    EXPECT_THAT(Tip(), IsNear(glm::normalize(first + (first - Vec3(0, 0, 1)) * 0.5f + Vec3(0, -0.5f, 0.2f))));
    springs.SpringReset(100);
    // Once nothing moves, the tip points along the sum of stiffness and force, (0, -0.5, 0.2), as
    // any other direction would still be pulled sideways.
    EXPECT_THAT(Tip(), IsNear(glm::normalize(Vec3(0, -0.5f, 0.2f))));

    bone->Enable = false;
    springs.ManualAfterUpdate();
    EXPECT_THAT(Tip(), IsNear(Vec3(0, 0, 1)));
    // Disabling puts the node back at rest but leaves the simulated tip hanging at about y =
    // -0.93.
    EXPECT_LT(bone->TipPosition().y, -0.9f);
}

TEST_F(Spring, ABoneWithoutChildrenIsPutAtRest) {
    Make("", R"(<SpringBone name="End"/>)");
    // Turned away on purpose. Without a child there is no tip to simulate, so the update has to
    // set the rotation back to zero.
    root->Find("End")->SetLocalRotation(engine::Euler(40, 0, 0));
    springs.ManualAfterUpdate();
    EXPECT_THAT(root->Find("End")->LocalEuler(), IsNear(Vec3(0)));
}

TEST_F(Spring, StaysWithinItsAngles) {
    Make(R"(springForce="0 -1 0" clampRotMin="-20 -360 -360" clampRotMax="20 360 360")");
    springs.SpringReset(30);
    // The force pulls straight down, and a positive turn about x lowers the tip, so it stops at
    // the upper limit of 20 degrees. The other two axes are left free by their 360.
    EXPECT_THAT(Tip(), IsNear(engine::Euler(20, 0, 0) * engine::kForward));
}

TEST_F(Spring, CollidesAtItsScaledReachAndSkipsWhatIsMissing) {
    Make(R"(radius="0.25" springForce="0 0 0" colliderNameList="Nothing, Tip, Ball")",
         R"(<SpringCollider name="Ball" radius="0.25" position="0 -0.5 1"/><SpringBone childName="Nothing"/>)");
    // Ball and bone reach 0.25 + 0.25 = 0.5, exactly the distance from the tip to the ball's
    // centre. That counts as a hit but moves nothing. The listed names without a collider are
    // passed over.
    springs.ManualAfterUpdate();
    EXPECT_EQ(bone->Hit(), 1);
    EXPECT_THAT(Tip(), IsNear(Vec3(0, 0, 1)));
    springs.SetSpringScale(2);
    // At scale 2 the reach is 1, so the tip is pushed up from the centre at y = -0.5 to y = 0.5
    // before the length is restored.
    EXPECT_THAT(Tip(), IsNear(glm::normalize(Vec3(0, 0.5f, 1))));
}

TEST_F(Spring, WindAddsToOrReplacesItsOwnForce) {
    Make(R"(springForce="0 -0.1 0")");
    // A reference, so that it shows the value in force after each ManualUpdate().
    const Vec3& force = bone->parameter.springForce;
    for (const auto& [flag, weight] :
         {std::pair(SpringUseFlag::Add, -0.1f), std::pair(SpringUseFlag::Overwrite, 0.f)}) {
        springs.SetSpringForceAll(flag, {0, 0, 0.1f});
        springs.ManualUpdate();
        EXPECT_EQ(force.y, weight);
        // The wind varies in strength, so z is held to a range: above 0 and at most the 0.1 it was
        // given.
        EXPECT_THAT(force.z, testing::AllOf(testing::Gt(0), testing::Le(0.1f)));
    }
    springs.Remove({});
    springs.ManualUpdate();
    // Equal to the last bit, so the bone's own force must be kept apart from the wind and not be
    // won back by subtraction.
    EXPECT_EQ(force, Vec3(0, -0.1f, 0));
}

class Look : public EngineTest {
protected:
    Look() {
        look.Set(*root);
        look.AddSegment(MakeRef<BendingSegment>(root->Find("Neck"), head));
        look.TargetTransform = target;
        look.SetEnable(true);
    }
    /// Yaw and pitch from the model's own forward direction.
    Vec3 Direction(Vec2 angles) const {
        // The pair holds yaw first, while Euler() takes pitch first, hence the swap. The model is
        // turned by 70 degrees, so a mix-up of world and model directions would show.
        return root->Rotation() * engine::Euler(angles.y, angles.x, 0) * engine::kForward;
    }
    void Settle(Vec2 angles) {
        // A target this far off keeps its angle although the head shifts a little when the neck
        // bends.
        target->SetPosition(head->Position() + Direction(angles) * 1000.f);
        for (int step = 0; step < 200; ++step) look.ManualAfterUpdate(1.f / 30);
        look.ManualUpdate();
    }

    Handle<Node> root = Build(R"(<Node rotation="0 70 0"><Node name="Neck"><Node name="Head" position="0 0.1 0">
        <MeshRenderer name="Eye" mesh="Quad"/></Node></Node></Node>)");
    // Declared after root because it searches root, and members are initialized in the order of
    // declaration.
    Handle<Node> head = root->FindDeep("Head"), target = Node::Create();
    HeadLookController look;
};

TEST_F(Look, HeadTakesItsShareUpToItsLimits) {
    // The head takes 0.7 of the angle, 40 to 28, but stays at most 15 degrees behind: 60 would
    // give 42 and becomes 45. Yaw stops at 80, and the pitch of -60 stops at -40.
    const std::pair<Vec2, Vec2> kCases[]{{{0, 0}, {0, 0}},    {{40, 0}, {28, 0}}, {{-60, 0}, {-45, 0}},
                                         {{100, 0}, {80, 0}}, {{0, 50}, {0, 35}}, {{0, -60}, {0, -40}}};
    for (const auto& [seen, bent] : kCases) {
        Settle(seen);
        EXPECT_THAT(head->Forward(), IsNear(Direction(bent))) << seen.x << " " << seen.y;
    }
    look.SetHold(SegmentId::Head, true, head->Position() + Direction({-20, 0}) * 1000.f);
    look.SetCorrection(SegmentId::Head, {-10, 0});
    look.SetHold(SegmentId::Eye, true);
    Settle({40, 0});
    // The held point at -20 and the correction of -10 add up to -30, of which the head takes 0.7,
    // which is -21. The target at 40 has no say.
    EXPECT_THAT(head->Forward(), IsNear(Direction({-21, 0})));
    look.SetEnable(false);
    Settle({40, 0});
    EXPECT_THAT(head->Forward(), IsNear(Direction({-21, 0})));
}

TEST_F(Look, BlendsByStepsAndRestartsOnlyOnAChange) {
    for (int step = 0; step < 50; ++step) look.ManualAfterUpdate(step % 2 ? 1.f / 60 : 1.f / 30);
    look.SetEnable(true);
    // 50 steps make 0.5, so the blend grows by 0.01 a step whatever time has passed. Enabling what
    // is already enabled must not start it over.
    EXPECT_NEAR(look.Lerp, 0.5f, 1e-4f);
    look.SetEnable(false);
    EXPECT_EQ(look.Lerp, 0);

    HeadLookController fresh;
    fresh.Set(*root);
    EXPECT_EQ(fresh.Lerp, 0);
}

TEST_F(Look, EyesSlideTheirTexture) {
    const auto eye = root->GetInChildren<engine::Renderer>();
    look.AddSegment(MakeRef<EyeBendingSegment>(eye->GetNode(), eye, eye));
    // Holds the head straight, so that the offsets come from the eyes alone.
    look.SetHold(SegmentId::Head, true, head->Position() + Direction({0, 0}) * 1000.f);
    // The first yaw is chosen so that a share of 0.7 leaves 15 degrees, which give 0.075, or 0.005
    // a degree. The other two run into the limits, 0.15 sideways and 0.05 in height.
    const std::pair<Vec2, Vec2> kCases[]{{{15 / 0.7f, 0}, {0.075f, 0}}, {{-70, 0}, {-0.15f, 0}}, {{0, 60}, {0, 0.05f}}};
    for (const auto& [seen, offset] : kCases) {
        Settle(seen);
        EXPECT_THAT(Vec3(eye->GetMaterial().textureOffset, 0), IsNear(Vec3(offset, 0)));
    }
}

using Ik = EngineTest;

TEST_F(Ik, PinsAHandToItsLastMarkerWhileActive) {
    // Three markers share a name. The last one is inactive and must be skipped, so the second, at
    // (-1, 1, 0), is the one that counts.
    Build(R"(<Node name="IkTransforms"><Node name="LeftHand" position="9 9 9"/><Node name="LeftHand" position="-1 1 0"/>
             <Node name="LeftHand" active="false"/></Node>)");
    const auto body = Build(R"(<Animator><Add.IkController/><Node name="Hips"><Node name="LeftUpperArm">
        <Node name="LeftLowerArm" position="-1 0 0"><Node name="LeftHand" position="-1 0 0"/></Node></Node></Node></Animator>)");
    const auto hand = body->FindDeep("LeftHand");
    Frames(2);
    EXPECT_THAT(hand->Position(), IsNear(Vec3(-2, 0, 0)));

    auto& entry = body->Get<IkController>()->Entry(engine::IkGoal::LeftHand);
    // Keeps the marker that was found and sets the other two fields. Half the weight puts the hand
    // midway between (-2, 0, 0) and (-1, 1, 0).
    entry = {true, entry.Transform, 0.5f};
    Frames();
    EXPECT_THAT(hand->Position(), IsNear(Vec3(-1.5f, 0.5f, 0)));
    entry.Weight = 1;
    Frames();
    // The marker is about 1.41 from the shoulder and the arm is 2 long, so at full weight the hand
    // can reach it exactly.
    EXPECT_THAT(hand->Position(), IsNear(Vec3(-1, 1, 0)));
    entry.Active = false;
    Frames();
    EXPECT_EQ(body->Get<engine::Animator>()->Ik(engine::IkGoal::LeftHand).positionWeight, 0);
}

}  // namespace
