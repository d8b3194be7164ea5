/*
 * Attaches an accessory to whatever it is parented to and keeps the two in step. SetAccessory is
 * the way in and out: it leaves the former wearer, finds the parts that the rules name, then
 * registers with the new wearer. From then on the wearer calls SetRenderer and SetColor, and
 * SetRenderer applies the hide rules to her renderers.
 */
#include "stage/controller/accessory_controller.h"

#include "engine/render/renderer.h"
#include "stage/controller/base_chara_controller.h"
#include "stage/controller/base_manager.h"
#include "stage/dvn/utility.h"

namespace orsol::controller {

ENGINE_COMPONENT(AccessoryController);
DVN_OBJECT_KIND(Accessory, AccessoryController);

void AccessoryController::Enable(bool enable) {
    Visible = enable;
    if (enable) EndFade();
}

void AccessoryController::Init() {
    SetAccessory(nullptr);
    Visible = true;
    SetRenderer(true);
    BaseController::Init();
}

void AccessoryController::Paint(engine::Color color) {
    BaseController::Paint(color);
    dvn::Utility::SetSharedMaterialColor(renderers_, color);
}

void AccessoryController::Copy(BaseController& other) {
    // Gathered first, since the base copy paints this object and Paint reaches only the renderers
    // in this list.
    renderers_ = GetNode().GetAllInChildren<engine::Renderer>(engine::Inactive::Include);
    BaseController::Copy(other);
    const auto* accessory = dynamic_cast<AccessoryController*>(&other);
    if (!accessory) return;
    Required = accessory->Required;
    rules_ = accessory->rules_;
    SetAccessory(accessory->parent_);
}

void AccessoryController::SetParent(BaseController& parent, std::string_view parentOption) {
    BaseController::SetParent(parent, parentOption);
    SetAccessory(parent);
}

void AccessoryController::SetAccessory(Handle<BaseController> parent) {
    if (const auto former = parent_.As<BaseCharaController>(); former && parent != parent_)
        former->RemoveAccessory(*this);
    parent_ = std::move(parent);
    // Comes before AddAccessory, which leads to SetRenderer and needs the targets on the present
    // wearer.
    FindTargets();
    if (const auto wearer = parent_.As<BaseCharaController>()) wearer->AddAccessory(*this);
}

void AccessoryController::FindTargets() {
    const auto wearer = parent_.As<BaseCharaController>();
    for (auto& rule : rules_) {
        const auto node = wearer ? wearer->GetTransform(rule.hide.TargetPath) : nullptr;
        rule.target = node ? node->Get<engine::Renderer>() : nullptr;
    }
}

void AccessoryController::AddVisibleHide(std::string path, VisibleHide::Type type) {
    rules_.push_back({{std::move(path), type}});
    FindTargets();
}

void AccessoryController::SwitchAccessory(bool visible) {
    if (!Required) SetRenderer(visible);
}

void AccessoryController::SetRenderer(bool visible) {
    const bool shown = Visible && visible;
    for (const auto& renderer : renderers_)
        if (renderer) renderer->SetEnabled(shown);
    // One that is not there, or not yet, takes the place of nothing.
    if (!IsActive && renderers_.empty()) return;
    // Rules only ever hide: the wearer switches her parts on again in every frame.
    for (const auto& [hide, target] : rules_) {
        // ALL hides the part in either case. ON hides it while the accessory shows (true == true);
        // another type hides it while the accessory does not (false == false).
        const bool hides = hide.HideType == VisibleHide::Type::ALL || (hide.HideType == VisibleHide::Type::ON) == shown;
        if (target && hides) target->SetEnabled(false);
    }
}

void AccessoryController::Remove() {
    // Unhooks first, so the wearer keeps no springs of a node about to be destroyed.
    SetAccessory(nullptr);
    DestroyContent(GetNode());
}

}  // namespace orsol::controller
