/*
 * Holds what commands may change of a stage object and brings it back to its first state. An
 * animated channel has one owner at a time, so a setter such as SetColor ends the owner before it
 * writes, while Paint leaves the owner in place. Init goes through Restore, which stops the moves,
 * resets switched parts and returns the object home, and then clears the transform. OnUpdate turns
 * the object for as long as its claim on the rotation holds.
 */
#include "stage/controller/base_controller.h"

namespace orsol::controller {
namespace {
// The share of the remaining angle that is closed each frame.
constexpr float kTurnShare = 0.3f;
}  // namespace

ENGINE_COMPONENT(DimensionType);

bool DimensionType::IsPlane(const Node& root) {
    const auto marker = root.Get<DimensionType>();
    return marker && marker->Type == Dimension::Plane;
}

void BaseController::SetColor(engine::Color color, bool keepsAlpha) {
    Owner(Channel::Color).End();
    if (!keepsAlpha) Owner(Channel::Alpha).End();
    Paint(color);
}

void BaseController::SetAlpha(float alpha) {
    Owner(Channel::Alpha).End();
    PaintAlpha(alpha);
}

void BaseController::EndFade() {
    // A fade stopped at 0.4 jumps to 1; an alpha that no fade was changing stays as it is.
    if (Owner(Channel::Alpha).End()) PaintAlpha(1);
}

void BaseController::EndMoves() {
    for (auto& owner : owners_) owner.End();
    // Nobody is left to take it back to its place.
    const auto [position, euler] = std::exchange(Shaken, {});
    // At x 5.2 with a shake of 0.2, the object goes back to 5.
    if (position != Vec3(0) || euler != Vec3(0))
        SetTransform(GetPosition() - position, GetEulerRotation() - euler, GetScale());
}

void BaseController::InheritMoves(BaseController& placeholder) {
    for (std::size_t channel = 0; channel < owners_.size(); ++channel)
        owners_[channel].Inherit(placeholder.owners_[channel]);
    lastTweens_ = placeholder.lastTweens_;
    // EndMoves will need it to take the shake out of this object's place.
    Shaken = placeholder.Shaken;
    lookTarget_ = placeholder.lookTarget_;
    turning_ = placeholder.turning_;
}

void BaseController::Restore() {
    EndMoves();
    ForgetTweens();
    lookTarget_ = nullptr;
    for (const auto& [part, active] : std::exchange(switched_, {}))
        if (part) part->SetActive(active);
    if (!home_) return;
    GoHome();
    GetNode().SetLayerRecursively(homeLayer_);
}

void BaseController::LookTarget(Handle<Node> target) {
    lookTarget_ = std::move(target);
    // When another command takes the rotation, this claim lapses and OnUpdate stops turning.
    turning_ = lookTarget_ ? TakeOver(Channel::Euler) : Kp::Ownership::Claim();
}

void BaseController::Copy(BaseController& other) {
    Bank = other.Bank;
    IsActive = other.IsActive;
    SetColor(other.GetColor());
    auto &node = GetNode(), &source = other.GetNode();
    node.SetParent(source.Parent());
    node.SetLocalPose(source.LocalPosition(), source.LocalRotation(), source.LocalScale());
    EulerAngles = other.EulerAngles;
    node.SetLayerRecursively(source.Layer());
    Enable(other.Visible);
}

Handle<Node> BaseController::GetTransform(std::string_view path) const {
    return path.empty() ? GetNode() : GetNode().FindDeep(path);
}

void BaseController::SetTransform(Vec3 position, Vec3 euler, Vec3 scale) {
    // Kept apart from the node, whose rotation would give 370 degrees back as 10.
    EulerAngles = euler;
    GetNode().SetLocalPose(position, engine::Euler(euler), scale);
}

void BaseController::Look(const Handle<Node>& target) {
    if (target) GetNode().LookAt(target->Position());
}

void BaseController::SetParent(BaseController& parent, std::string_view parentOption) {
    const auto node = parentOption.empty() ? parent.GetNode() : parent.GetTransform(parentOption);
    // At the scene's root a fixed object would go with the scene.
    GetNode().SetParent(node ? node : isFixed_ ? home_ : nullptr);
}

void BaseController::Init() {
    Restore();
    Enable(Visible);
    auto& node = GetNode();
    node.SetLocalPose(Vec3(0), Quat(1, 0, 0, 0), Vec3(1));
    // Under a parent at x 2, the local origin is at world x 2; a node without a rect is moved on
    // to world 0.
    if (!node.HasRect()) {
        node.SetPosition(Vec3(0));
        node.SetRotation(Quat(1, 0, 0, 0));
    }
    EulerAngles = Vec3(0);
}

void BaseController::DeepFindSetActive(std::string_view name, bool enable) {
    const auto part = GetNode().FindDeep(name);
    if (!part) return;
    // Only the first state is kept: a part that was on and is switched off twice is restored to
    // on.
    if (std::ranges::count(switched_, part, [](const auto& entry) { return entry.first; }) == 0)
        switched_.emplace_back(part, part->IsActiveSelf());
    part->SetActive(enable);
}

void BaseController::Pin(int bank) {
    Bank = bank;
    isFixed_ = true;
    homeIndex_ = GetNode().SiblingIndex();
    SetHome(GetNode().Parent(), GetNode().Layer());
}

void BaseController::SetHome(Handle<Node> home, int layer) {
    home_ = std::move(home);
    homeLayer_ = layer;
}

void BaseController::ReturnHome() {
    if (isFixed_ && home_) GoHome();
}

void BaseController::GoHome() {
    auto& node = GetNode();
    if (node.Parent() == home_) return;
    node.SetParent(home_);
    // Images are drawn in the order of their siblings.
    if (isFixed_) node.SetSiblingIndex(homeIndex_);
}

void BaseController::DestroyContent(Node& node) {
    const auto parent = node.Parent();
    for (const auto& controller : node.GetAllInChildren<BaseController>(engine::Inactive::Include))
        controller->ReturnHome();
    // A changed parent means that the node itself was a fixed object and has gone home, so it is
    // not destroyed.
    if (node.Parent() != parent) return;
    node.SetActive(false);
    node.Destroy();
}

void BaseController::OnUpdate() {
    if (!lookTarget_ || !turning_) return;
    auto& node = GetNode();
    const Quat facing = engine::LookRotation(lookTarget_->Position() - node.Position());
    // A target 90 degrees away is 63 away after one frame and 44.1 after two. The share is per
    // frame, whatever the frame rate.
    node.SetRotation(engine::Slerp(node.Rotation(), facing, kTurnShare));
    EulerAngles = node.LocalEuler();
}

}  // namespace orsol::controller
