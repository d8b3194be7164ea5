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

BaseController::BaseController(dvn::Type type) : DvnType(type) {
    for (auto& tween : transformTweens_) tween = MakeRef<dvn::Tween>(0.f, 1.f, 1.f);
}

const Ref<dvn::Tween>& BaseController::GetTransformTween(int channel) const {
    return transformTweens_.at(static_cast<std::size_t>(channel));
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
    EulerAngles = euler;
    GetNode().SetLocalPose(position, engine::Euler(euler), scale);
}

void BaseController::Look(const Handle<Node>& target) {
    if (target) GetNode().LookAt(target->Position());
}

void BaseController::SetParent(BaseController& parent, std::string_view parentOption) {
    const auto node = parentOption.empty() ? parent.GetNode() : parent.GetTransform(parentOption);
    // At the scene's root a fixed object would go with the scene.
    GetNode().SetParent(node ? node : home_);
}

void BaseController::Init() {
    Enable(Visible);
    auto& node = GetNode();
    node.SetLocalPose(Vec3(0), Quat(1, 0, 0, 0), Vec3(1));
    if (!node.HasRect()) {
        node.SetPosition(Vec3(0));
        node.SetRotation(Quat(1, 0, 0, 0));
    }
    EulerAngles = Vec3(0);
    lookTarget_ = nullptr;
}

void BaseController::DeepFindSetActive(std::string_view name, bool enable) {
    if (const auto node = GetNode().FindDeep(name)) node->SetActive(enable);
}

void BaseController::Pin(int bank) {
    Bank = bank;
    home_ = GetNode().Parent();
}

void BaseController::ReturnHome() {
    if (home_ && GetNode().Parent() != home_) GetNode().SetParent(home_);
}

void BaseController::DestroyContent(Node& node) {
    const auto parent = node.Parent();
    for (const auto& controller : node.GetAllInChildren<BaseController>(engine::Inactive::Include))
        controller->ReturnHome();
    if (node.Parent() != parent) return;
    node.SetActive(false);
    node.Destroy();
}

void BaseController::OnUpdate() {
    if (!lookTarget_) return;
    auto& node = GetNode();
    const Quat facing = engine::LookRotation(lookTarget_->Position() - node.Position());
    node.SetRotation(engine::Slerp(node.Rotation(), facing, kTurnShare));
    EulerAngles = node.EulerAngles();
}

}  // namespace orsol::controller
