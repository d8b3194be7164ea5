/*
 * Forwards each camera operation of a script to the camera that stands at the chosen mode's index
 * in vrModeBase_. The camera is looked up from mode_ at every call, so the mode has to be settled
 * before InitCamera; a later change would send the next calls to a camera that was not
 * initialised.
 */
#include "screens/story/vr_controller.h"

#include "screens/story/vr_camera.h"
#include "screens/story/vr_dialogs.h"

namespace orsol::controller {

ENGINE_COMPONENT(VRController);

void VRController::Bind(Fields& f) {
    f("vrModeBase", vrModeBase_);
    f("uiCamera", UICamera);
}

Task<VRController::Mode> VRController::VRModeDialog() {
    const engine::Pending<Mode> choice;
    const auto select = Orsol::UI::VRSelectDialog::CreateOkDialog();
    select->onClickOk = choice.Setter();
    select->Show();
    const Mode mode = co_await choice.Get();

    if (mode == Mode::Eye) {
        const engine::Pending<> read;
        const auto help = Orsol::UI::VRHelpDialog::CreateOkDialog();
        help->onClickOk = read.Signal();
        help->Show();
        co_await read.Get();
    }
    co_return mode_ = mode;
}

void VRController::InitCamera() {
    VrCamera()->SetActive(true);
    VrCamera()->InitCamera(*this);
}

Routine VRController::SwitchCamera() { return VrCamera()->SwitchCamera(); }

Routine VRController::Finish() {
    co_await VrCamera()->Finish();
    Remove();
}

Routine VRController::Fade(dvn::Words fields) {
    // A true field 2 uncovers the view, from 1 down to 0; a false one covers it.
    const float to = fields.Bool(2) ? 0 : 1, duration = fields.Float(3);
    for (float elapsed = 0; duration > 0 && elapsed <= duration; elapsed += engine::Time::SmoothDelta()) {
        VrCamera()->SetFade(engine::Lerp(1 - to, to, elapsed / duration));
        co_await engine::NextFrame();
    }
    // The last step may fall short of the end, and a duration of 0 skips the loop, so the end
    // value is set here.
    VrCamera()->SetFade(to);
}

void VRController::DebugModeSet() {
    mode_ = Mode::Cyclops;
    VrCamera()->SetActive(true);
}

// Covers all modes, so a camera activated before a mode change is switched off too.
void VRController::Remove() {
    for (const auto& camera : vrModeBase_) {
        camera->Remove();
        camera->SetActive(false);
    }
}

std::string VRController::GetId() const { return VrCamera()->GetNode().Name(); }

}  // namespace orsol::controller
