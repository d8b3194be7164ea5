/*
 * Swings bones after their tips: a tip moves by its inertia, a pull toward the rest direction and
 * an outer force, and the bone then turns to point at it. A manager holds the bones of one model;
 * each frame its ManualUpdate writes force and wind into their parameters, and its
 * ManualAfterUpdate takes the step that uses them. Tips are kept in world space, so they lag
 * behind a model that moves, and a reset brings them back to rest.
 */
#include "stage/controller/model/spring.h"

namespace orsol::controller::model {

using engine::FromToRotation;
using engine::Normalize;

ENGINE_COMPONENT(SpringCollider);
ENGINE_COMPONENT(SpringBone);
ENGINE_COMPONENT(SpringManagerUpdate);

void SpringBone::Bind(Fields& f) {
    f("boneAxis", parameter.boneAxis);
    f("radius", parameter.radius);
    f("stiffnessForce", parameter.stiffnessForce);
    f("dragForce", parameter.dragForce);
    f("springForce", parameter.springForce);
    f("colliderNameList", parameter.colliderNameList);
    f("clampRotMin", parameter.clampRotMin);
    f("clampRotMax", parameter.clampRotMax);
    f("collision", collision_);
    f("childName", childName_);
}

// The original may be in mid-swing with a gust in its parameter, so the clone takes the authored
// values and the rest rotation.
void SpringBone::OnCloned(const Component& original) {
    const auto& bone = static_cast<const SpringBone&>(original);
    parameter = bone.authored_;
    GetNode().SetLocalRotation(bone.rest_);
}

void SpringBone::OnCreate() {
    auto& node = GetNode();
    if (!childName_.empty())
        child_ = node.FindDeep(childName_);
    else if (node.ChildCount() > 0)
        child_ = node.Child(0);
    authored_ = parameter;
    Measure();
}

// By now the model has its place and its scale.
void SpringBone::OnStart() { Measure(); }

void SpringBone::Measure() {
    // After the first step the node's rotation is a result of the swing; read as the rest pose it
    // would bend the bone for good.
    if (!swung_) rest_ = GetNode().LocalRotation();
    ResetSpring(0);
    length_ = child_ ? glm::distance(GetNode().Position(), tip_) : 0;
}

void SpringBone::Init() {
    Enable = true;
    DeriveParameter();
    ResetSpring(0);
}

void SpringBone::ResetSpring(int warpNum) {
    GetNode().SetLocalRotation(rest_);
    // Equal tips mean no velocity, so the steps that follow start from a standstill.
    if (child_) tip_ = previousTip_ = child_->Position();
    for (int step = 0; step < warpNum; ++step) ManualAfterUpdate();
}

void SpringBone::SetColliders(Node& root) {
    // This also drops colliders that came through AddColliders.
    colliders_.clear();
    for (const auto& name : parameter.colliderNameList)
        if (const auto node = root.FindDeep(name))
            if (const auto collider = node->Get<SpringCollider>()) AddColliders(collider);
}

void SpringBone::RemoveColliders(const Handle<SpringCollider>& collider) {
    if (const auto found = std::ranges::find(colliders_, collider); found != colliders_.end()) colliders_.erase(found);
}

void SpringBone::SetSettings(bool flag) {
    if (flag) return;
    parameter.stiffnessForce = 1;
    parameter.springForce = Vec3(0);
}

void SpringBone::ManualAfterUpdate() {
    auto& node = GetNode();
    if (length_ <= 0) return node.SetLocalRotation(rest_);
    const auto parent = node.Parent();
    // The parent's rotation is read as it is now, so a bone sees this step's swing of its parent
    // if the parent was stepped before it.
    const Quat parentRotation = parent ? parent->Rotation() : Quat(1, 0, 0, 0), rest = parentRotation * rest_;
    const Vec3 position = node.Position(), axis = rest * parameter.boneAxis;

    const Vec3 velocity = tip_ - previousTip_;
    previousTip_ = tip_;
    // The velocity is the way of the last step: with a drag of 0.1, a tip that moved 0.2 goes on
    // by 0.18 before the forces are added.
    tip_ += velocity * (1 - parameter.dragForce) + axis * parameter.stiffnessForce + parameter.springForce;
    tip_ = position + ClampedDirection(Normalize(tip_ - position), rest) * length_;
    // The limits apply before the collisions, so a collider can push the tip beyond them.
    Collide(position);

    swung_ = true;
    node.SetLocalRotation(Enable ? glm::conjugate(parentRotation) * FromToRotation(axis, tip_ - position) * rest
                                 : rest_);
}

Vec3 SpringBone::ClampedDirection(Vec3 direction, Quat rest) const {
    const Vec3 low = parameter.clampRotMin, high = parameter.clampRotMax;
    // Most bones have no limits, and Euler angles would be the greater part of their step.
    if (std::max({low.x, low.y, low.z}) <= -180 && std::min({high.x, high.y, high.z}) >= 180) return direction;

    const Vec3 aimed = engine::ToEuler(FromToRotation(rest * parameter.boneAxis, direction) * rest);
    Vec3 angles = engine::ToEuler(rest);
    // The limits count from the rest angle: at rest 10, aimed at 50 and limited to -20 and 20, the
    // difference of 40 is cut to 20 and the angle becomes 30.
    for (int i = 0; i < 3; ++i) angles[i] += engine::Clamp(engine::DeltaAngle(angles[i], aimed[i]), low[i], high[i]);
    return Normalize(engine::Euler(angles) * parameter.boneAxis);
}

void SpringBone::Collide(Vec3 position) {
    hit_ = 0;
    if (!collision_) return;
    for (const auto& collider : colliders_) {
        if (!collider) continue;
        const Vec3 center = collider->GetNode().Position();
        const float reach = (parameter.radius + collider->Radius) * scale_;
        if (glm::distance(tip_, center) > reach) continue;
        // The tip goes out to the sphere's surface, then along the line from the bone back to the
        // bone's length, as the bone cannot stretch.
        tip_ = position + Normalize(center + Normalize(tip_ - center) * reach - position) * length_;
        ++hit_;
    }
}

template <class F>
void SpringManager::ForEachBone(F visit) const {
    for (const auto& entry : bones_)
        if (entry.bone) visit(*entry.bone);
}

void SpringManager::Initialize(Node& root, const Bones& bones, float scale) {
    *this = {};
    root_ = root;
    Add(bones, scale);
}

void SpringManager::Add(const Bones& bones, float scale) {
    if (!root_) return;
    for (const auto& bone : bones) {
        // A second entry would step the bone twice a frame and could record a gust as its own
        // force.
        if (std::ranges::count(bones_, bone, &Entry::bone)) continue;
        bone->SetColliders(*root_);
        bones_.push_back({bone, bone->parameter.springForce});
    }
    SetSpringScale(scale);
}

void SpringManager::Remove(const Bones& bones) {
    SetSpringForceAll(UseFlag::None, Vec3(0));
    // A bone may go on to another wearer, who must not take a gust for its own force.
    ManualUpdate();
    std::erase_if(bones_, [&](const Entry& entry) { return !entry.bone || std::ranges::count(bones, entry.bone); });
}

void SpringManager::Init() {
    SetSpringForceAll(UseFlag::None, Vec3(0));
    ForEachBone([&](SpringBone& bone) {
        bone.Init();
        if (root_) bone.SetColliders(*root_);
    });
}

SpringManager::Bones SpringManager::SpringBones() const {
    Bones bones;
    ForEachBone([&](SpringBone& bone) { bones.emplace_back(bone); });
    return bones;
}

void SpringManager::SetSpringForceAll(UseFlag flag, Vec3 force) {
    useFlag_ = flag;
    wind_ = force;
}

void SpringManager::SetSpringScale(float scale) {
    ForEachBone([&](SpringBone& bone) { bone.SetScale(scale); });
    SpringReset(1);
}

void SpringManager::SpringReset(int warpNum) {
    ForEachBone([&](SpringBone& bone) { bone.ResetSpring(warpNum); });
}

void SpringManager::ManualUpdate() {
    // All bones share one random factor a frame. With a wind of 0.2, a factor of 0.5 and an own
    // force of -0.05, Add gives 0.05 and Overwrite 0.1.
    const Vec3 gust = useFlag_ == UseFlag::None ? Vec3(0) : wind_ * engine::Random::Value();
    for (const auto& [bone, ownForce] : bones_)
        if (bone) bone->parameter.springForce = useFlag_ == UseFlag::Overwrite ? gust : ownForce + gust;
}

void SpringManager::ManualAfterUpdate() {
    ForEachBone([](SpringBone& bone) { bone.ManualAfterUpdate(); });
}

void SpringManagerUpdate::OnStart() {
    springs_.Initialize(GetNode(), GetNode().GetAllInChildren<SpringBone>(), GetNode().LocalScale().x);
}

}  // namespace orsol::controller::model
