/*
 * Turns chains of bones, and the textures of eyes, towards a target or a held point. Set takes the
 * root and empties the list; AddSegment then records a chain's pose as its rest, and its place in
 * the list serves as its id. In ManualAfterUpdate each segment first puts its bones between
 * animation and rest, then measures the angles to its goal, eases towards them and shares the turn
 * among its bones. ManualUpdate is a separate step that shifts the eye textures.
 */
#include "stage/controller/model/head_look.h"

#include "engine/render/renderer.h"

namespace orsol::controller::model {
namespace {

using engine::AngleAxis;
using engine::LookRotation;
using engine::Normalize;
using engine::Slerp;

constexpr Quat kNoTurn{1, 0, 0, 0};
constexpr float kBlendPerStep = 0.01f, kRollRate = 5;

/// What is left of the vector at right angles to the axis.
Vec3 Flatten(Vec3 vector, Vec3 axis) {
    axis = Normalize(axis);
    return vector - axis * glm::dot(vector, axis);
}

}  // namespace

void BendingSegment::Initialize(const Node& root) {
    // The root's forward and up are kept in the space of the first bone's parent, so they follow
    // when that parent moves.
    const Quat model = glm::conjugate(first_->Parent()->Rotation()) * root.Rotation();
    referenceLook_ = model * engine::kForward;
    up_ = referenceUp_ = model * engine::kUp;
    angle_ = Vec2(0);
    chain_.clear();
    // Runs from the last bone up to the first. The model must stand at rest here, since these
    // rotations become the rest pose.
    for (auto bone = last_; bone->Parent(); bone = bone->Parent()) {
        const Quat rest = bone->LocalRotation();
        chain_.push_back({bone, rest, rest, rest});
        if (bone == first_) break;
    }
}

Vec2 BendingSegment::GetAngle(Vec3 point) const {
    const Vec3 goal = first_->Parent()->InverseTransformDirection(Normalize(point - last_->Position()));
    // x is the turn around the up axis, y the tilt out of the level plane, negative for a goal
    // above it.
    return {HeadLookController::AngleAroundAxis(referenceLook_, goal, referenceUp_),
            HeadLookController::AngleAroundAxis(Flatten(goal, referenceUp_), goal, glm::cross(referenceUp_, goal))};
}

void BendingSegment::PullToRest(float weight) {
    for (auto& bone : chain_) {
        // A bone that no motion moves is still bent from the last step, and would wind on and on.
        if (bone.node->LocalRotation() != bone.bent) bone.animated = bone.node->LocalRotation();
        bone.node->SetLocalRotation(Slerp(bone.animated, bone.rest, weight));
    }
}

// The multiplier scales what exceeds the threshold, but the angle left over stays within
// maxAngleDifference unless the limit cuts in. With threshold 10, multiplier 0.5, difference 30
// and limit 80, an angle of 30 bends by 10, and 70 bends by 40 instead of 30.
float BendingSegment::BendFor(float angle, float limit) const {
    const float share = std::max(0.f, std::abs(angle) - thresholdAngleDifference) * std::abs(bendingMultiplier);
    const float bend = std::max(share, std::abs(angle) - maxAngleDifference);
    return std::min(bend, limit) * engine::Sign(angle) * engine::Sign(bendingMultiplier);
}

void BendingSegment::Bend(const Handle<Node>& target, float weight, float speed, float deltaTime) {
    // With neither hold nor target only the correction is left, and the look eases back to it.
    Vec2 wanted = correction;
    if (hold)
        wanted += GetAngle(holdTransform ? holdTransform->Position() : holdPos);
    else if (target)
        wanted += GetAngle(target->Position());
    const Vec2 bend{BendFor(wanted.x, maxBendingAngleH), BendFor(wanted.y, maxBendingAngleV)};
    angle_ = engine::Lerp(angle_, bend, responsiveness * deltaTime * speed);

    const Vec3 look = AngleAxis(angle_.x, referenceUp_) *
                      AngleAxis(angle_.y, glm::cross(referenceUp_, referenceLook_)) * referenceLook_;
    const Quat roll = engine::FromToRotation(up_, Flatten(referenceUp_, look));
    // The up vector trails: at a deltaTime of 0.02 it takes a tenth of the remaining roll.
    // Flattening keeps it at right angles to the look.
    up_ = Normalize(Flatten(Slerp(kNoTurn, roll, deltaTime * kRollRate) * up_, look));

    const Quat base = first_->Parent()->Rotation();
    const Quat turn =
        base * LookRotation(look, up_) * glm::conjugate(base * LookRotation(referenceLook_, referenceUp_));
    // Each bone takes an equal share and carries those below it. At full weight, three bones that
    // share 30 degrees turn by 10 each, and the last one ends up with all 30.
    const Quat share = Slerp(kNoTurn, turn, 1.f / static_cast<float>(chain_.size()));
    for (auto& bone : chain_) {
        auto& node = *bone.node;
        // The blend sets out from the last step's pose, so the bones do not jump when SetEnable
        // resets Lerp.
        node.SetRotation(Slerp(node.Parent()->Rotation() * bone.bent, share * node.Rotation(), weight));
        bone.bent = node.LocalRotation();
    }
}

EyeBendingSegment::EyeBendingSegment(Handle<Node> point, Handle<engine::Renderer> left, Handle<engine::Renderer> right)
    : BendingSegment(point, point), left_(std::move(left)), right_(std::move(right)) {}

void EyeBendingSegment::ManualUpdate() {
    if (!left_ || !right_) return;
    Vec2 offset = glm::clamp(Angle() / kEndAngle, -1.f, 1.f) * kMoveRange;
    // Added after the clamp, so shaking may go beyond kMoveRange.
    if (shaking_ != 0) offset += engine::Random::Value() * shaking_;
    left_->GetMaterial().textureOffset = right_->GetMaterial().textureOffset = offset;
}

float HeadLookController::AngleAroundAxis(Vec3 a, Vec3 b, Vec3 axis) {
    a = Flatten(a, axis);
    b = Flatten(b, axis);
    return engine::Angle(a, b) * engine::Sign(glm::dot(axis, glm::cross(a, b)));
}

void HeadLookController::Set(Node& root) {
    root_ = root;
    segments_.clear();
    enable_ = false;
    Lerp = 0;
    Init();
}

void HeadLookController::Init() {
    Speed = 1;
    for (const auto& segment : segments_) {
        segment->hold = false;
        segment->correction = Vec2(0);
        segment->responsiveness = BendingSegment::kResponsiveness;
        segment->SetShakeEyes(false, 0);
    }
}

void HeadLookController::AddSegment(Ref<BendingSegment> segment) {
    segment->Initialize(*root_);
    segments_.push_back(std::move(segment));
}

void HeadLookController::SetEnable(bool enable) {
    if (std::exchange(enable_, enable) != enable) Lerp = 0;
}

BendingSegment* HeadLookController::Find(SegmentId id) const {
    const auto index = static_cast<std::size_t>(id);
    // A model without this segment gives null, and the setters then do nothing.
    return index < segments_.size() ? segments_[index].Get() : nullptr;
}

void HeadLookController::SetHold(SegmentId id, bool hold) {
    if (auto* segment = Find(id)) segment->hold = hold;
}

void HeadLookController::SetHold(SegmentId id, bool hold, Handle<Node> target) {
    SetHold(id, hold);
    if (auto* segment = Find(id); segment && hold) segment->holdTransform = std::move(target);
}

void HeadLookController::SetHold(SegmentId id, bool hold, Vec3 position) {
    SetHold(id, hold);
    if (auto* segment = Find(id); segment && hold) segment->holdPos = position;
}

void HeadLookController::SetCorrection(SegmentId id, Vec2 correction) {
    if (auto* segment = Find(id)) segment->correction = correction;
}

void HeadLookController::SetResponsiveness(SegmentId id, float responsiveness) {
    if (auto* segment = Find(id)) segment->responsiveness = responsiveness;
}

void HeadLookController::SetShakeEyes(SegmentId id, bool enable, float shaking) {
    if (auto* segment = Find(id)) segment->SetShakeEyes(enable, shaking);
}

void HeadLookController::ManualUpdate() {
    for (const auto& segment : segments_) segment->ManualUpdate();
}

void HeadLookController::ManualAfterUpdate(float deltaTime) {
    Lerp = engine::Clamp01(Lerp + Speed * kBlendPerStep);
    for (const auto& segment : segments_) {
        // Segments go in the order added, so one that hangs from an earlier one starts from bones
        // already bent. Disabled, they get weight 0 here and keep their animated pose.
        segment->PullToRest(enable_ ? Lerp : 0);
        segment->Bend(enable_ ? TargetTransform : nullptr, Lerp, Speed, deltaTime);
    }
}

}  // namespace orsol::controller::model
