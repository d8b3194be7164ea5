/*
 * Runs the member viewer: it fetches her costumes for the menu, hides the controls after a while
 * without input and passes camera input on. Hiding and showing both go through Hide, which keeps
 * the button, the menu and the sliding parts in step. Beside the hidden state, one flag tells
 * whether the timer hid the controls and another whether the latest touch began with them hidden;
 * these settle what a move or a press may do.
 */
#include "screens/member/member_view.h"

#include "app/now_loading.h"
#include "app/scene_control_helper.h"
#include "app/sound_helper.h"
#include "data/game_data.h"
#include "data/resettable.h"
#include "net/member_endpoints.h"
#include "net/request_chain.h"
#include "screens/member/member_view_camera_rotate.h"
#include "screens/member/member_view_menu.h"
#include "screens/member/stage_screenshot.h"
#include "ui/popups/base_dialog.h"
#include "ui/popups/picture_saving.h"
#include "ui/widgets/animations.h"

using orsol::SoundHelper;

ENGINE_COMPONENT(MemberView);
DEFINE_RESETTABLE(MemberView::isActiveCostumeView);

namespace {

/// By a popup or the loading overlay.
bool IsCovered() {
    using Orsol::UI::BaseDialog;
    const auto hasPopup = [](const Handle<Node>& root) {
        return root->Get<Orsol::UI::DialogRoot>()->HasShowingPopup();
    };
    return NowLoading::Instance()->IsOpen() || hasPopup(BaseDialog::GetDialogRoot()) ||
           hasPopup(BaseDialog::GetErrorDialogRoot());
}

}  // namespace

void MemberView::Bind(Fields& f) {
    f("swapButtonHide", swapButtonHide_);
    f("memberViewMenu", memberViewMenu_);
    f("cameraModeText", cameraModeText_);
    f("cameraRotate", cameraRotate_);
    f.Handler("OnClickButtonReturn", this, &MemberView::OnClickButtonReturn);
    f.Handler("OnClickButtonHide", this, &MemberView::OnClickButtonHide);
    f.Handler("OnClickSliderCamera", this, &MemberView::OnClickSliderCamera);
    f.Handler("OnClickButtonCameraMode", this, &MemberView::OnClickButtonCameraMode);
    f.Handler("OnClickScreenShot", this, &MemberView::OnClickScreenShot);
}

void MemberView::OnStart() {
    memberViewMenu_->onCostumesMissing = {this, &MemberView::AskForCostumes};
    StartRoutine(GetModelCostumeList(GameData::charaDetailsCharaId));
}

// The menu calls this when it has no costumes; the flag then opens the list as soon as a new reply
// is in.
void MemberView::AskForCostumes() {
    isActiveCostumeView = true;
    StartRoutine(GetModelCostumeList(GameData::charaDetailsCharaId));
}

Routine MemberView::GetModelCostumeList(int charaId) {
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::GetModelCostumeList(charaId, done); });
    if (!reply) co_return;
    memberViewMenu_->ModelCostumeList = reply->charaModelCostumeList;
    // Taken once, and only after the menu has been given the list that it is to open.
    if (std::exchange(isActiveCostumeView, false)) memberViewMenu_->OnClickBtnCostume();
}

void MemberView::OnUpdate() {
    constexpr float kSecondsToHide = 4;
    const bool hasMoved = engine::Input::HasPointerMoved();
    // A pointer move, a popup or the loading overlay restarts the count, so the four seconds must
    // pass without interruption.
    hideTime_ = hasMoved || IsCovered() ? 0 : hideTime_ + engine::Time::Delta();
    if (hideTime_ >= kSecondsToHide && !isUIHide_) {
        Hide(true);
        // Must follow Hide, which clears it.
        hidByItself_ = true;
    }
    Kp::Touch::Utility::InputKey([this] {
        hideTime_ = 0;
        // Recorded before Hide changes the state, because the click handler of the same touch
        // needs the earlier one.
        touchBeganHidden_ = isUIHide_;
        if (!isUIHide_) return;
        PlayOk();
        Hide(false);
    });
    if (hasMoved && isUIHide_ && hidByItself_) Hide(false);
}

void MemberView::Hide(bool isUIHide) {
    isUIHide_ = isUIHide;
    hidByItself_ = false;
    swapButtonHide_->SetSwapped(isUIHide);
    isUIHide ? memberViewMenu_->Hide() : memberViewMenu_->Show();
    // Inactive parts are included, so that one switched off while hidden can still be told to
    // show.
    for (const auto& part : GetNode().GetAllInChildren<Orsol::UI::HideUI>(engine::Inactive::Include))
        isUIHide ? part->Hide() : part->Show();
}

void MemberView::OnClickButtonHide() {
    // The touch of this very press has brought the controls back.
    if (touchBeganHidden_ && !isUIHide_) return;
    PlayOk();
    Hide(!isUIHide_);
}

void MemberView::OnClickButtonReturn() {
    SoundHelper::PlaySe(SoundHelper::SeID::Back);
    SceneControlHelper::PopScene();
}

// The slider's 0 to 1 sets the field of view outright, unlike the pinch gesture, which adds to it.
void MemberView::OnClickSliderCamera(float value) { cameraRotate_->Pinch(value); }

void MemberView::OnClickButtonCameraMode() {
    PlayOk();
    cameraRotate_->ModeRotation = !cameraRotate_->ModeRotation;
    // The caption names what the next press selects.
    cameraModeText_->text = cameraRotate_->ModeRotation ? "カメラ平行移動" : "カメラ回転";
}

void MemberView::OnClickScreenShot() {
    Orsol::UI::TellIfNotSaved(SaveStageScreenshot(), "撮影",
                              "画像を保存できませんでした。\n空き容量と保存先をご確認ください。");
    PlayOk();
}
