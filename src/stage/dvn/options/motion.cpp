// The options that animate a rigged model and move it about.

#include "stage/dvn/options/motion.h"

#include "stage/controller/base_chara_controller.h"
#include "stage/dvn/adv_info.h"
#include "stage/dvn/command.h"
#include "stage/dvn/commands/chara.h"
#include "stage/dvn/dvn.h"

namespace dvn {

using orsol::controller::BaseCharaController;

void SubBase::Motion::Boot(const Words& fields) {
    OptionCommand::Boot(fields);
    MotionName = fields[1];
}

void SubBase::Motion::AddOption(const Words& fields) {
    // `Find` gives 0 for a missing key. A transition of 0 or less also asks for a spring reset.
    // The flags are only ever added to, so a later "-" line cannot take one back.
    if (const int at = fields.Find("tran")) {
        Transition = fields.Float(at + 1);
        SpringReset |= Transition <= 0;
    }
    if (const int at = fields.Find("speed")) Speed = fields.Float(at + 1);
    waitForPlaying_ |= fields.Has("mWait");
    SkipSame |= fields.Has("skip");
    Loop |= fields.Has("loop");
    SpringReset |= fields.Has("spring");
}

void SubBase::Motion::Start() {
    Playing = false;
    ObjectAs<BaseCharaController>().PlayMotion(Self<Motion>());
}

bool SubBase::Motion::Next() {
    // One that stands still would never end, nor would one of a model that a sequence has switched off.
    const auto model = Object();
    if (model && !model->IsActiveAndEnabled()) return true;
    // Two separate waits: "mWait" holds the block until the motion plays, `Wait` until it has
    // finished. A speed of 0 or less lifts only the second.
    return (!waitForPlaying_ || Playing) && (!Wait || IsMotionFinish || Speed <= 0);
}

// Gives the point on the line between the two models where their radii just meet. With `self` at
// (5, 0, 0), the target at (1, 0, 0) and radii of 0.5, the reach is 1 and the result (2, 0, 0).
// Models already within reach give the zero vector, which is no position, so callers must check
// for that case themselves.
Vec3 CharaUtility::AccessTargetPos(const BaseCharaController& self, const BaseCharaController& target) {
    const Vec3 goal = target.GetNode().Position(), away = self.GetNode().Position() - goal;
    const float reach = self.Radius() + target.Radius();
    return glm::length(away) > reach ? goal + engine::Normalize(away) * reach : Vec3(0);
}

namespace {

DVN_GENERIC_OPTION("mo", SubBase::Motion);

/// "walk speed destination". The speed is a distance per frame.
class Walk : public MovingOption {
public:
    Walk() : MovingOption(OptionType::WALK) {}

    void Boot(const Words& fields) override {
        OptionCommand::Boot(fields);
        speed_ = AdvInfo::ReplaceCurrentStatus(fields[1], kUsualSpeed);
        // At 0 the velocity would stay zero and the walk would never arrive.
        if (speed_ <= 0) throw ScriptError("a walk needs a speed above 0");
        destination_ = Utility::ConvertTargetToVector3(Stage(), Transform().Position, OptionType::POSITION, fields[2]);
    }

    void Start() override {
        Begin(TakeOver(Channel::Position));
        // Claimed apart from the position: if another command takes the rotation, she walks on
        // without turning, whereas losing the position ends the walk.
        turning_ = TakeOver(Channel::Euler);
        gait_ = MakeRef<SubBase::Motion>("m_norm_walk");
        gait_->RestName = kRest;
        ObjectAs<BaseCharaController>().PlayMotion(gait_);
    }

private:
    static constexpr const char* kRest = "m_standup_idle_1";
    static constexpr float kUsualSpeed = 0.0222222f, kStoppingDistance = 0.1f, kAcceleration = 5, kTurnSpeed = 200;

    bool Step(float deltaTime) override {
        auto& transform = Transform();
        transform.ReLoad();
        // The height is masked out, so she keeps her own and the distance is measured on the
        // ground plane.
        const Vec3 way = (destination_ - transform.Position) * Vec3(1, 0, 1), direction = engine::Normalize(way);
        const float distance = glm::length(way);
        bool arrived = distance < kStoppingDistance;
        // Eases toward the full speed: with a `deltaTime` of 0.02 the factor is 0.1, so a walk at
        // 0.02 per frame starts with a step of 0.002. The velocity is already a distance per frame
        // and is not multiplied by the time again.
        velocity_ = engine::Lerp(velocity_, arrived ? Vec3(0) : direction * speed_, deltaTime * kAcceleration);
        if (!arrived && turning_) transform.Euler = TurnToward(transform.Euler, direction, kTurnSpeed * deltaTime);

        // A step at least as long as the rest of the way is cut to land exactly on the
        // destination. Otherwise the walk ends within 0.1 of it: at a distance of 0.09 and a
        // velocity of 0.02, the last step is 0.018 and she stops 0.072 short.
        const bool reaches = glm::length(velocity_) >= distance;
        transform.Position += reaches ? way : velocity_;
        Stage().SetTransform(transform);
        arrived |= reaches;
        if (arrived) Rest();
        return !arrived;
    }

    /// She must not go on walking on the spot.
    void OnOvertaken() override {
        // Only while the walk is still the latest motion; one that a newer command started must
        // not be replaced.
        if (ObjectAs<BaseCharaController>().LatestMotion() == gait_) Rest();
    }

    static Vec3 TurnToward(Vec3 euler, Vec3 direction, float maxDegrees) {
        const Quat from = engine::Euler(euler), to = engine::LookRotation(direction);
        const float angle = engine::Angle(from, to);
        // Turns by a share of the angle: 4 degrees allowed out of 90 gives 4/90. A smaller angle
        // goes straight to the goal, which also keeps a zero angle out of the division.
        return engine::ToEuler(angle > maxDegrees ? engine::Slerp(from, to, maxDegrees / angle) : to);
    }

    void Rest() { ObjectAs<BaseCharaController>().PlayMotion(MakeRef<SubBase::Motion>(kRest)); }

    float speed_ = 0;
    Vec3 destination_{0}, velocity_{0};
    Claim turning_;
    Ref<SubBase::Motion> gait_;
};
DVN_OPTION(Chara, "walk", Walk);

/// "move time Type bank": turns to another model while the line is read, then steps up to it.
class MoveTarget : public EaseOptionCommon {
public:
    MoveTarget() : EaseOptionCommon(OptionType::MOVE_TARGET, Channel::Position) {}

    void Boot(const Words& fields) override {
        EaseOptionCommon::Boot(fields);
        auto& self = ObjectAs<BaseCharaController>();
        const auto target = Stage().GetController(fields.Int(3), fields.ObjectType(2)).As<BaseCharaController>();
        if (!target) throw ScriptError("{0} {1} is no model to move to", fields[2], fields[3]);

        auto& node = self.GetNode();
        // Ends a turn still in progress, which would otherwise go on changing the rotation set
        // here.
        self.EndMove(Channel::Euler);
        self.Look(target->GetNode());
        self.EulerAngles = node.LocalEuler();
        // The goal may well be the origin, which `AccessTargetPos` also gives for no move at all.
        const bool touching =
            glm::distance(node.Position(), target->GetNode().Position()) <= self.Radius() + target->Radius();
        if (touching) return;
        to_ = CharaUtility::AccessTargetPos(self, *target);
        // The goal was computed in world space, but `Apply` blends it with a position relative to
        // the parent.
        if (const auto parent = node.Parent()) to_ = parent->InverseTransformPoint(*to_);
    }

    void Start() override {
        Transform().ReLoad();
        from_ = Transform().Position;
        // Without a goal the tween has no duration and `Apply` keeps her where she stands. It
        // still takes over the position, so an earlier move ends.
        Run(to_ ? Oicmds().Float(1) : 0, !to_);
    }

private:
    void Apply(float progress) override {
        auto& transform = Transform();
        transform.ReLoad();
        transform.Position = engine::Lerp(from_, to_.value_or(from_), progress);
        Stage().SetTransform(transform);
    }

    Vec3 from_{0};
    /// Absent when the two touch already.
    std::optional<Vec3> to_;
};
DVN_GENERIC_OPTION("move", MoveTarget);

}  // namespace
}  // namespace dvn
