/*
 * Drives a one-piece model, from taking over a placeholder's state to removal. Copy carries over
 * the settings and accessories, and OnLoaded then finds the animator and the model data that the
 * other methods use. Script motions and sequencer clips both pass HasState, end the current motion
 * and store a new one in motion_, which PlayFrame can then scrub. AddCollider measures the model
 * when it has to be picked.
 */
#include "stage/controller/unique_controller.h"

#include "engine/animation/animator.h"
#include "engine/render/collider.h"
#include "engine/render/renderer.h"
#include "stage/controller/accessory_controller.h"
#include "stage/controller/base_manager.h"
#include "stage/controller/bg_controller.h"
#include "stage/controller/sequencer.h"

namespace orsol::controller {

using engine::Inactive;

ENGINE_COMPONENT(UniqueController);
DVN_OBJECT_KIND(Unique, UniqueController);

void UniqueController::Copy(BaseController& other) {
    BaseCharaController::Copy(other);
    // A source of another kind has just the base class's state to give.
    const auto* model = dynamic_cast<UniqueController*>(&other);
    if (!model) return;
    set_ = model->set_;
    EnableShadow = model->EnableShadow;
    // A placeholder hands on what it wears.
    if (model->IsActive) return;
    // Walks a copy of the list, because moving an accessory to its new parent can change the
    // original during the loop.
    for (const auto& accessory : std::vector(model->AccessoryList()))
        if (accessory) accessory->SetParent(*this, "");
}

void UniqueController::OnLoaded(const Ref<dvn::SubBase::ObjectSet>& set) {
    // Without a set, the one that Copy handed over stays in place.
    if (set) set_ = set.As<dvn::SubUnique::Set>();
    auto& node = GetNode();
    animator_ = node.GetInChildren<engine::Animator>(Inactive::Include);
    Data = node.GetInChildren<ModelData>(Inactive::Include);
    // The reads below need Data, so a model without it gets a component with default values.
    if (!Data) Data = node.Add<ModelData>();
    radius_ = Data->Radius;
    Center = Data->Center;
    modelSize_ = Data->ModelSize;
    id_ = set_ ? set_->ModelId : 0;
    Height = ModelSize();
    InitSprings();
    InitHeadLook();
    Activate("shadow_unique");
}

void UniqueController::Remove() {
    ReleaseModel();
    // A sequence that lets go of it now would switch it on again for the frame that it has left.
    Part.End();
    DestroyContent(GetNode());
}

std::string UniqueController::ReplaceUserData(std::string_view text) const {
    // The model's own variable is replaced first, and the base class then works on the result.
    // Without model data the type reads as 0.
    const auto monsterType = engine::ToString(Data ? Data->MonsterType : 0);
    return BaseCharaController::ReplaceUserData(engine::Replace(text, "$bEType", monsterType));
}

// True guarantees that animator_ is set, which the callers rely on when they use it unchecked. A
// model that is not active yet fails without a warning.
bool UniqueController::HasState(std::string_view state) const {
    if (!IsActive) return false;
    if (animator_ && animator_->HasState(state)) return true;
    Log::Warning("Unique model {0} has no motion \"{1}\"", id_, state);
    return false;
}

void UniqueController::PlayMotion(Ref<dvn::SubBase::Motion> motion) {
    // A motion that cannot play is abandoned, and the current one goes on undisturbed.
    if (!HasState(motion->MotionName)) return motion->Abandon();
    if (SkipsTo(motion)) return;
    // Has to precede the assignment, while motion_ still refers to the motion that is ending.
    EndMotion();
    motion_ = std::move(motion);
    motion_->Playing = true;
    motion_->IsMotionFinish = false;
    animator_->speed = motion_->Speed;
    RestartMotion();
}

void UniqueController::RestartMotion() { animator_->CrossFade(motion_->MotionName, motion_->Transition); }

void UniqueController::SequencerPlay(const engine::TimelineClip& clip, float sequenceTime, float normalizedTime) {
    if (!HasState(clip.state)) return;
    EndMotion();
    motion_ = MakeRef<dvn::SubBase::Motion>(ReplaceUserData(StateDvnName(clip)));
    // Blends for what is left of the clip's fade. With a fade of 0.5 from second 2, entering at
    // 2.2 leaves 0.3.
    animator_->CrossFadeNormalized(clip.state, clip.fade - (sequenceTime - clip.start), normalizedTime);
    animator_->speed = 1;
}

void UniqueController::PlayFrame(float normalizedTime, float speed) {
    if (!motion_) return;
    motion_->NormalizedTime = normalizedTime;
    motion_->Speed = speed;
    animator_->Play(motion_->MotionName, normalizedTime);
    animator_->speed = speed;
}

Handle<engine::BoxCollider> UniqueController::AddCollider() {
    auto& node = GetNode();
    const auto box = node.GetOrAdd<engine::BoxCollider>();
    // An authored range takes precedence over measuring.
    if (const auto range = node.Get<RangeCollider>()) {
        box->center = range->box.Offset();
        box->size = range->box.Range();
        Height = box->size.y;
    } else if (const auto renderer = node.GetInChildren<engine::Renderer>()) {
        // Measured at the origin, unturned and unscaled, the world's bounds are the model's own.
        const engine::Pose placed{node.LocalPosition(), node.LocalRotation(), node.LocalScale()};
        node.SetLocalScale(Vec3(1));
        node.SetRotation(Quat(1, 0, 0, 0));
        const auto bounds = renderer->WorldBounds().Transformed(glm::inverse(node.LocalToWorld()));
        // The pose goes back as soon as the bounds are taken, so the measurement leaves no trace
        // on the stage.
        node.SetLocalPose(placed.position, placed.rotation, placed.scale);
        box->center = bounds.Center();
        box->size = bounds.Size();
        // The box is in unscaled model units, but Height includes the scale: a box 2 high at scale
        // 1.5 gives 3.
        Height = box->size.y * placed.scale.y;
    }
    ResetCollider();
    return box;
}

}  // namespace orsol::controller
