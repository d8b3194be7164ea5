/*
 * Copies the poses of marker nodes into the animator's IK targets at each of its IK events; a
 * marker found by Init has no effect until its entry is made Active.
 */
#include "stage/controller/model/ik_controller.h"

namespace orsol::controller::model {
namespace {

template <class F>
void VisitActive(Node& node, F visit) {
    // An inactive node hides everything below it.
    if (!node.IsActiveSelf()) return;
    visit(node);
    for (const auto& child : node.Children()) VisitActive(*child, visit);
}

}  // namespace

ENGINE_COMPONENT(IkController);

void IkController::OnStart() {
    Init();
    animator_ = GetComponent<engine::Animator>();
    if (animator_) animator_->onIk.Add({this, &IkController::OnAnimatorIk});
}

void IkController::Init() {
    entries_ = {};
    const auto markers = engine::Scene::Find(IK_ROOT_OBJECT);
    if (!markers) return;
    VisitActive(*markers, [this](Node& node) {
        if (const auto goal = engine::ParseEnum<engine::IkGoal>(node.Name())) Entry(*goal).Transform = node;
    });
}

void IkController::OnAnimatorIk() {
    for (const auto goal : engine::EnumValues<engine::IkGoal>()) {
        const auto& entry = Entry(goal);
        auto& target = animator_->Ik(goal);
        // The weight is written for inactive entries too, since a goal switched off would
        // otherwise keep its last weight and go on pulling.
        target.positionWeight = target.rotationWeight = entry.Active ? entry.Weight : 0;
        if (!entry.Active || !entry.Transform) continue;
        target.position = entry.Transform->Position();
        target.rotation = entry.Transform->Rotation();
    }
}

}  // namespace orsol::controller::model
