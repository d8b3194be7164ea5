#pragma once

#include "stage/controller/base_controller.h"
#include "stage/dvn/words.h"

namespace engine {
class Camera;
}

namespace orsol::controller {

class VRCameraBase;

/// The VR rig of story playback: one camera for each way of watching. Scripts reach it through "func" lines, which
/// step its routines once a frame; see docs/story.md.
class VRController : public BaseController {
public:
    ENGINE_MEMBER_ENUM(Mode, Eye, Cyclops)
    ENGINE_MEMBER_ENUM(Operation, Gyro, Flick)

    VRController() : BaseController(dvn::Type::Camera) {}

    /// Draws the scene's buttons.
    Handle<engine::Camera> UICamera;

    Mode GetMode() const { return mode_; }
    Operation GetOperation() const { return mode_ == Mode::Cyclops ? Operation::Flick : Operation::Gyro; }
    Handle<VRCameraBase> VrCamera() const { return vrModeBase_.at(static_cast<std::size_t>(mode_)); }

    /// Asks the player for the mode.
    Task<Mode> VRModeDialog();
    /// These two take the fields of their line, and throw `dvn::ScriptError` for wrong ones.
    void VRModeSet(const dvn::Words& fields) { mode_ = fields.Enum<Mode>(2); }
    Routine Fade(dvn::Words fields);
    void InitCamera();
    Routine SwitchCamera();
    Routine Finish();
    void DebugModeSet();

    void Remove() override;
    std::string GetId() const override;
    void Bind(Fields& f) override;

protected:
    void OnStart() override { Remove(); }

private:
    Mode mode_ = Mode::Eye;
    /// By mode.
    std::vector<Handle<VRCameraBase>> vrModeBase_;
};

}  // namespace orsol::controller
