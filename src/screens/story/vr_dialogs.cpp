/*
 * Asks how to watch a VR story and, for the stereo view, explains it. VRController::VRModeDialog
 * shows both dialogs in turn and waits for the onClickOk of each, so a dialog must report through
 * it for the story to go on.
 */
#include "screens/story/vr_dialogs.h"

#include "kp/asset_pack_manager.h"
#include "screens/story/vr_device.h"

namespace Orsol::UI {

ENGINE_COMPONENT(VRSelectDialog);
ENGINE_COMPONENT(VRHelpDialog);

void VRSelectDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("toggles", toggles_);
    f("notVRHelp", notVRHelp_);
    f("notVRHelpText", notVRHelpText_);
}

Handle<VRSelectDialog> VRSelectDialog::CreateOkDialog() {
    const auto dialog = LoadTemplate<VRSelectDialog>("VRSelectDialog");
    dialog->Create("再生モード選択", {ButtonArgment::Ok({dialog.Get(), &VRSelectDialog::OnClickOk}, "OK")});
    dialog->Init(VRDevice::HasGyroscope());
    return dialog;
}

void VRSelectDialog::Init(bool isVR) {
    const auto toggleOf = [this](Mode mode) { return toggles_.at(static_cast<std::size_t>(mode)); };
    // Hardly anybody has a viewer for the split picture at hand.
    toggleOf(Mode::Cyclops)->SetOnSilently(true);
    toggleOf(Mode::Eye)->interactable = isVR;
    notVRHelp_->SetActive(!isVR);
    if (!isVR) notVRHelpText_->text = "VR非対応端末です";

    for (const auto& toggle : toggles_) {
        toggle->onValueChanged.Clear();
        toggle->onValueChanged.Add({this, [](bool on) {
                                        // Only the toggle that goes on makes a sound, so moving
                                        // the choice is not heard twice.
                                        if (on) PlayOk();
                                    }});
    }
}

void VRSelectDialog::OnClickOk() {
    const auto chosen = std::ranges::find_if(toggles_, [](const auto& toggle) { return toggle->IsOn(); });
    // The toggle's index is the Mode value, 0 for Eye and 1 for Cyclops, so the layout must list
    // the toggles in the order of the enum.
    onClickOk(static_cast<Mode>(chosen - toggles_.begin()));
}

void VRHelpDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("helpImage", helpImage_);
    f.Handler("OnClickHelp", this, &VRHelpDialog::OnClickHelp);
}

Handle<VRHelpDialog> VRHelpDialog::CreateOkDialog() {
    const auto dialog = LoadTemplate<VRHelpDialog>("VRHelpDialog");
    dialog->Init();
    return dialog;
}

void VRHelpDialog::Init() {
    static constexpr const char* kPicture = "Tutorial/HelpImage/vrhelp";
    const auto show = [this](Ref<Kp::AssetPackManager::Result> pack) {
        // Comes before the error check, so a failed load still shows the image with the sprite it
        // already has.
        helpImage_->SetEnabled(true);
        if (!pack->Error.empty()) return;
        // The sprite has to be taken out of the pack before Dispose gives the pack up.
        helpImage_->sprite = pack->LoadMainObject<engine::Sprite>();
        Kp::AssetPackManager::Instance()->Dispose(kPicture);
    };
    Kp::AssetPackManager::Instance()->LoadIfAny(kPicture, {this, show});
}

void VRHelpDialog::OnClickHelp() {
    PlayOk();
    onClickOk();
    Hide();
}

}  // namespace Orsol::UI
