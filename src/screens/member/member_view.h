#pragma once

#include "engine/engine.h"
#include "engine/ui/ui.h"

class ButtonSpriteSwap;
class MemberViewMenu;
namespace orsol::controller {
class MemberViewCameraRotate;
}

/// The scene MEMBERVIEW: one member under a free camera. Its controls slide away when the player leaves them alone, and
/// come back to a touch or a move of the mouse. After their own button has hidden them, only a touch brings them back.
class MemberView : public Component {
public:
    /// Makes the next viewer open on its costume list.
    static bool isActiveCostumeView;

    bool IsUIHide() const { return isUIHide_; }
    void Hide(bool isUIHide);

    void Bind(Fields& f) override;

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    Routine GetModelCostumeList(int charaId);
    void AskForCostumes();
    void OnClickButtonReturn();
    void OnClickButtonHide();
    void OnClickSliderCamera(float value);
    void OnClickButtonCameraMode();
    void OnClickScreenShot();

    Handle<ButtonSpriteSwap> swapButtonHide_;
    Handle<MemberViewMenu> memberViewMenu_;
    Handle<Text> cameraModeText_;
    Handle<orsol::controller::MemberViewCameraRotate> cameraRotate_;
    float hideTime_ = 0;
    bool isUIHide_ = false, hidByItself_ = false, touchBeganHidden_ = false;
};
