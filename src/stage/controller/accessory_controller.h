#pragma once

#include "stage/controller/base_controller.h"
#include "stage/dvn/commands/accessory.h"

namespace engine {
class Renderer;
}

namespace orsol::controller {

/// A hat, a ribbon or the like. Parented to a rigged model, it follows her colour and visibility, swings with her
/// springs, and can hide parts of her.
class AccessoryController : public BaseController {
public:
    AccessoryController() : BaseController(dvn::Type::Accessory) {}

    Handle<BaseController> ParentController() const { return parent_; }
    /// `SetRenderer`, unless it is required.
    void SwitchAccessory(bool visible);
    /// Shows it if it is `Visible` too, and applies its rules to the wearer.
    void SetRenderer(bool visible);
    void AddVisibleHide(std::string path, VisibleHide::Type type);

    void Enable(bool enable) override;
    void Paint(engine::Color color) override;
    void Copy(BaseController& other) override;
    void SetParent(BaseController& parent, std::string_view parentOption) override;
    void Init() override;
    void Remove() override;

    /// Worn whatever the wearer's accessory switch says.
    bool Required = false;

private:
    struct Rule {
        VisibleHide hide;
        Handle<engine::Renderer> target;
    };

    void SetAccessory(Handle<BaseController> parent);
    void FindTargets();

    Handle<BaseController> parent_;
    std::vector<Rule> rules_;
    std::vector<Handle<engine::Renderer>> renderers_;
};

}  // namespace orsol::controller
