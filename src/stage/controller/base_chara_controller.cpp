/*
 * Runs a rigged model from its first display to its release. Activate gathers the model's own
 * colliders and renderers and shows it; after that OnUpdate derives visibility from the colour's
 * alpha in every frame, then moves the look and spring rigs and reads the motion's progress.
 * BaseCharaVisible is where these meet: it switches the model's parts, lets the accessories hide
 * some of them, then sets the shadow. ReleaseModel clears the references to the model, and
 * IsActive guards the per-frame work.
 */
#include "stage/controller/base_chara_controller.h"

#include "engine/animation/animator.h"
#include "engine/audio/audio.h"
#include "engine/render/collider.h"
#include "engine/render/renderer.h"
#include "stage/controller/accessory_controller.h"
#include "stage/dvn/state_query.h"
#include "stage/dvn/utility.h"

namespace orsol::controller {
namespace {

using dvn::StateQuery;
using dvn::Words;
using engine::Inactive;

const StateQuery modelSize("ModelSize", [](BaseCharaController& model, const Words&) { return model.ModelSize(); });
const StateQuery bodyHeight("BodyHeight", [](BaseCharaController& model, const Words&) { return model.BodyHeight(); });
const StateQuery scaleType("ScaleType", [](BaseCharaController& model, const Words&) { return model.ScaleType; });

/// The model's own components, without those of the stage objects that scripts have put on it.
template <class T>
std::vector<Handle<T>> OwnComponents(BaseController& model) {
    auto components = model.GetNode().GetAllInChildren<T>(Inactive::Include);
    // The nearest controller above a hat's renderer is the hat's, not the model's, so that
    // renderer is dropped here and stays under the hat's own control.
    std::erase_if(components, [&](const Handle<T>& component) {
        return component->GetNode().template GetInParents<BaseController>().Get() != &model;
    });
    return components;
}

model::SpringManager::Bones SpringsOf(const AccessoryController& accessory) {
    return accessory.GetNode().GetAllInChildren<model::SpringBone>(Inactive::Include);
}

}  // namespace

// Bound so that a clone knows its copy of the shadow for what it is.
void BaseCharaController::Bind(Fields& f) { f.Optional("dropShadow", shadow_); }

void BaseCharaController::Init() {
    // Also while nothing is loaded, or her next costume would have the tint of an earlier scene.
    SetColor(engine::Color::White().WithAlpha(0));
    BaseController::Init();
    if (!IsActive) return;
    EnableShadow = false;
    enableAccessory_ = GetAccessaryFlag(false);
    HeadLook(false, nullptr);
    look_.Init();
    springs_.Init();
}

void BaseCharaController::InitSprings() {
    springs_.Initialize(GetNode(), OwnComponents<model::SpringBone>(*this), Scale());
    for (const auto& accessory : accessories_)
        if (accessory) springs_.Add(SpringsOf(*accessory), Scale());
}

bool BaseCharaController::InitHeadLook() {
    look_.Set(GetNode());
    if (!animator_) return false;
    const auto neck = animator_->GetBone(engine::HumanBone::Neck), head = animator_->GetBone(engine::HumanBone::Head);
    if (!neck || !head) return false;
    look_.AddSegment(MakeRef<model::BendingSegment>(neck, head));
    return true;
}

void BaseCharaController::Activate(std::string shadowPath) {
    shadowPath_ = std::move(shadowPath);
    audioSource_ = GetNode().GetInChildren<engine::AudioSource>(Inactive::Include);
    // Set before ShowCostume, which shows the shadow only for an active model. The two lists must
    // be filled by then too, or the new parts would not be switched and painted.
    IsActive = true;
    ResetCollider();
    ResetRenderers();
    ShowCostume();
}

void BaseCharaController::ShowCostume() {
    // PaintAlpha rather than SetAlpha, so a fade begun while the model loaded goes on.
    PaintAlpha(Visible ? GetColor().a : 0);
    EnableAccessory(GetAccessaryFlag(false));
}

void BaseCharaController::ReleaseModel() {
    IsActive = false;
    DropMotion();
    // The list is emptied before the loop because Remove calls back into RemoveAccessory, which
    // erases from accessories_ and would upset the iteration.
    for (const auto& accessory : std::exchange(accessories_, {}))
        if (accessory) accessory->Remove();
    if (shadow_) shadow_->GetNode().DestroyNow();
    if (audioSource_) audioSource_->Stop();
    renderers_.clear();
    colliders_.clear();
    animator_ = nullptr;
    look_ = {};
    springs_ = {};
    Height = bodyHeight_ = 0;
    ScaleType = 0;
}

void BaseCharaController::ResetRenderers() {
    renderers_ = OwnComponents<engine::Renderer>(*this);
    // SetShadow alone switches the shadow; in this list it would come on with the model even while
    // EnableShadow is false.
    if (shadow_) std::erase(renderers_, shadow_);
}

void BaseCharaController::ResetCollider() { colliders_ = OwnComponents<engine::Collider>(*this); }

void BaseCharaController::Enable(bool enable) {
    // The alpha has to change too: OnUpdate takes visibility from it and would undo a switch of
    // the renderers alone in the next frame.
    SetAlpha(enable ? 1 : 0);
    BaseCharaVisible(enable);
}

void BaseCharaController::Paint(engine::Color color) {
    BaseController::Paint(color);
    // Also while she loads, or a fade that is over by then would leave her hidden.
    Visible = color.a > 0;
    dvn::Utility::SetSharedMaterialColor(renderers_, color);
    for (const auto& accessory : accessories_)
        if (accessory) accessory->SetColor(color);
}

void BaseCharaController::BaseCharaVisible(bool visible) {
    Visible = visible;
    for (const auto& collider : colliders_)
        if (collider && collider->IsEnabled() != visible) collider->SetEnabled(visible);
    for (const auto& renderer : renderers_)
        if (renderer && renderer->IsEnabled() != visible) renderer->SetEnabled(visible);
    // Must follow the loop above, which switches the model's parts on and would undo the hiding
    // done by the accessories' rules.
    ShowAccessories();
    SetShadow(visible && EnableShadow && IsActive);
}

void BaseCharaController::SetShadow(bool visible) {
    if (!shadow_ && visible) {
        // Made when first needed. With modelSize_ 1.2 under a node scaled by 2, a template of
        // scale 1 ends up at 2.4, the same as ModelSize().
        const auto node = engine::BuiltIn().Load<engine::Template>(shadowPath_)->Instantiate(GetNode());
        node->SetLayerRecursively(GetNode().Layer());
        // As a child it has the model's scale already.
        node->SetLocalScale(node->LocalScale() * modelSize_);
        shadow_ = node->Get<engine::Renderer>();
    }
    if (!shadow_) return;
    shadow_->SetActive(visible);
    shadow_->SetAlpha(GetColor().a);
}

void BaseCharaController::ShowAccessories() {
    for (const auto& accessory : accessories_)
        if (accessory) accessory->SetRenderer(Visible && (enableAccessory_ || accessory->Required));
}

void BaseCharaController::EnableAccessory(bool enable) {
    enableAccessory_ = enable;
    BaseCharaVisible(Visible);
}

void BaseCharaController::AddAccessory(AccessoryController& accessory) {
    if (std::ranges::count(accessories_, Handle(accessory))) return;
    accessories_.emplace_back(accessory);
    accessory.GetNode().SetLayerRecursively(GetNode().Layer());
    springs_.Add(SpringsOf(accessory), Scale());
    BaseCharaVisible(Visible);
    accessory.SetColor(GetColor());
}

void BaseCharaController::RemoveAccessory(AccessoryController& accessory) {
    std::erase(accessories_, Handle(accessory));
    springs_.Remove(SpringsOf(accessory));
}

Handle<Node> BaseCharaController::GetTransform(std::string_view path) const {
    if (path.empty() && Center) return Center;
    return BaseController::GetTransform(path == "Root" ? "" : path);
}

void BaseCharaController::SetTransform(Vec3 position, Vec3 euler, Vec3 scale) {
    const float oldScale = Scale();
    BaseController::SetTransform(position, euler, scale);
    if (scale.x != oldScale) springs_.SetSpringScale(scale.x);
}

void BaseCharaController::HeadLook(bool enable, Handle<Node> target, float speed) {
    if (!IsActive) return;
    look_.SetEnable(enable);
    look_.TargetTransform = std::move(target);
    if (enable) look_.Speed = speed;
}

void BaseCharaController::SpringReset(int warpNum, bool animeUpdate) {
    constexpr float kMoment = 0.001f;
    if (!IsActive) return;
    // Moves the animation on by 0.001 seconds, so the bones take the pose of a motion just started
    // before the springs reset.
    if (animeUpdate && animator_) animator_->Advance(kMoment);
    springs_.SpringReset(warpNum);
}

void BaseCharaController::Play(Ref<engine::AudioClip> clip, bool oneShot) {
    if (!audioSource_) return;
    if (oneShot) return audioSource_->PlayOneShot(std::move(clip));
    audioSource_->clip = std::move(clip);
    audioSource_->Play();
}

std::string BaseCharaController::ReplaceUserData(std::string_view text) const {
    return engine::Replace(text, "$charaId", GetId());
}

TempCharaData BaseCharaController::GetCharaData() const {
    const auto& node = GetNode();
    const auto motion = LatestMotion();
    const std::string name = !motion ? "" : motion->RestName.empty() ? motion->MotionName : motion->RestName;
    return {node.Position(), node.EulerAngles(), node.LocalScale(), name};
}

void BaseCharaController::RevertCharaData(const TempCharaData& data) {
    auto& node = GetNode();
    node.SetPosition(data.Position);
    node.SetEulerAngles(data.Euler);
    // The world position is set first and read back as a local one, because SetTransform takes
    // local values. Under an unturned, unscaled parent at x 2, a saved x of 5 becomes 3.
    SetTransform(node.LocalPosition(), node.LocalEuler(), data.Scale);
    if (!data.Motion.empty()) PlayMotion(MakeRef<dvn::SubBase::Motion>(data.Motion, 0.f));
}

Action BaseCharaController::SaveCharaData() {
    return {this, [this, data = GetCharaData()] { RevertCharaData(data); }};
}

// Needs an animator. A pose held at speed 0 is not adopted, since it would not play on. Otherwise
// the new motion object takes over the running playback, after EndMotion has dealt with the old
// one.
bool BaseCharaController::SkipsTo(const Ref<dvn::SubBase::Motion>& motion) {
    const bool isPosed = animator_->speed == 0;
    if (!motion_ || isPosed || !motion->SkipSame || motion->MotionName != motion_->MotionName) return false;
    if (motion != motion_) EndMotion();
    motion_ = motion;
    motion->Playing = true;
    return true;
}

void BaseCharaController::EndMotion() {
    const auto ended = std::exchange(motion_, nullptr);
    // Only a motion that someone must hear from is abandoned here; DropMotion abandons in any
    // case. In both, motion_ is empty before Abandon runs, so code that it calls finds no current
    // motion.
    if (ended && (ended->RequiredFinished || ended->Wait)) ended->Abandon();
}

void BaseCharaController::DropMotion() {
    if (const auto dropped = std::exchange(motion_, nullptr)) dropped->Abandon();
}

void BaseCharaController::UpdateMotionState() {
    motionNormalizedTime_ = motion_ ? animator_->NewestState().normalizedTime : 0;
    if (!motion_) return;
    // Time 1 is one full run: 0.5 is halfway, and 1.2 counts as finished.
    motion_->IsMotionFinish = motionNormalizedTime_ >= 1;
    if (motion_->IsMotionFinish && motion_->Loop) RestartMotion();
}

void BaseCharaController::OnUpdate() {
    if (!IsActive) return;
    BaseController::OnUpdate();
    // Repeated in every frame, so a fade that reaches 0 hides the model and its colliders, and the
    // first step above 0 brings them back.
    BaseCharaVisible(GetColor().a > 0);
    look_.ManualUpdate();
    springs_.ManualUpdate();
    UpdateMotionState();
}

void BaseCharaController::OnLateUpdate() {
    if (!IsActive) return;
    look_.ManualAfterUpdate(engine::Time::SmoothDelta());
    springs_.ManualAfterUpdate();
}

}  // namespace orsol::controller
