#pragma once

#include "screens/story/vr_controller.h"
#include "ui/popups/base_dialog.h"

namespace Orsol::UI {

/// Asks how a VR story is to be watched.
class VRSelectDialog : public BaseDialog {
public:
    using Mode = orsol::controller::VRController::Mode;

    Callback<Mode> onClickOk;

    static Handle<VRSelectDialog> CreateOkDialog();
    /// Preselects the stereo view on a device that can show it, and rules it out on any other.
    void Init(bool isVR);

    void Bind(Fields& f) override;

private:
    void OnClickOk();

    /// By mode.
    std::vector<Handle<engine::Toggle>> toggles_;
    Handle<Node> notVRHelp_;
    Handle<engine::Text> notVRHelpText_;
};

/// Explains the stereo view.
class VRHelpDialog : public BaseDialog {
public:
    Action onClickOk;

    static Handle<VRHelpDialog> CreateOkDialog();

    void Bind(Fields& f) override;

private:
    void Init();
    void OnClickHelp();

    Handle<engine::Image> helpImage_;
};

}  // namespace Orsol::UI
