#include "screens/story/communication.h"

#include "app/scene_control_helper.h"
#include "app/sound_helper.h"
#include "data/screen_arguments.h"
#include "screens/story/vr_camera.h"
#include "screens/story/vr_controller.h"
#include "stage/controller/talk_controller.h"
#include "stage/dvn/dvn.h"
#include "ui/popups/confirm_dialog.h"
#include "ui/widgets/button_effects.h"

using Orsol::UI::HideUI;

ENGINE_COMPONENT(ViewerButton);
ENGINE_COMPONENT(Communication);

namespace {

void Slide(HideUI& panel, bool visible) { visible ? panel.Show() : panel.Hide(); }

// Both windows, for in auto mode the script may go over to the other one while they are hidden.
void ShowTalkWindows(bool visible) {
    for (int bank = 0; bank < dvn::TALK_BANK_MAX; ++bank)
        dvn::Stage().GetComponent<orsol::controller::TalkController>(bank, dvn::Type::Message)->WindowDisp(visible);
}

}  // namespace

void ViewerButton::Bind(Fields& f) {
    HideUI::Bind(f);
    f("helpWindow", HelpWindow);
    f.Handler("OnButton", this, &ViewerButton::OnButton);
    f.Handler("In", this, &ViewerButton::Show);
    f.Handler("Out", this, &ViewerButton::Hide);
}

// A script makes it in the middle of a frame, which draws it before it has jumped away.
void ViewerButton::OnCreate() { GetNode().SetLocalScale(Vec3(0)); }

void ViewerButton::OnStart() {
    GetNode().SetLocalScale(Vec3(1));
    HideUI::OnStart();
    JumpAway();
}

void Communication::Bind(Fields& f) {
    f("visibleButton", visibleButtonSwap_);
    f("autoButton", autoButtonSwap_);
    f("visiblePanel", visiblePanel_);
    f("uiRoot", uiRoot_);
    f("vrController", vrController_);
    f.Handler("OnSkipButton", this, &Communication::OnSkipButton);
    f.Handler("OnAutoButton", this, &Communication::OnAutoButton);
    f.Handler("OnVisibleButton", this, &Communication::OnVisibleButton);
}

void Communication::OnCreate() {
    dvn::DvnManager::Instance()->RemoveAll();
    loading_.emplace(NowLoading::Mode::Full);
    hideUis_ = engine::Scene::FindComponents<HideUI>();
}

void Communication::OnStart() {
    vrController_->Init();
    scriptMain_ = dvn::Scripts().AddStartScript(CommunicationArgments::script);
    dvn::SharedData().ViewerAction = {this, &Communication::ViewerAction};
    scriptMain_->VariableData()->EventFunc = {this, [this](dvn::Words fields, dvn::VariableData& variables) {
                                                  return VREventStart(std::move(fields), variables);
                                              }};
}

void Communication::OnUpdate() {
    // The overlay's page takes a moment to show, and till then the buttons would stand on a black screen.
    uiRoot_->SetActive(NowLoading::Instance()->ShownMode() != NowLoading::Mode::Full);
    // Leaving for the title from an error dialog also stops the script, and is not its end.
    if (scriptMain_ && scriptMain_->IsFinish() && !SceneControlHelper::IsLoading()) CommunicationEnd();
}

void Communication::OnDestroy() {
    if (const auto manager = dvn::DvnManager::Existing()) manager->Data.ViewerAction = nullptr;
}

void Communication::CommunicationEnd() {
    scriptMain_ = nullptr;
    dvn::DvnManager::Instance()->Init();
    CommunicationArgments::isClear = true;
    // An empty script ends at once, and has not closed the overlay.
    NowLoading::Instance()->Close();
    SceneControlHelper::PopScene();
}

Routine Communication::OnSkipButton() {
    if (!scriptMain_) co_return;
    PlayOk();
    // In auto mode it would read on behind the question.
    scriptMain_->SetPause(true);
    const auto box = Orsol::UI::ConfirmDialog::CreateOkCancelDialog("スキップ確認", "スキップしますか？");
    const Orsol::UI::DialogResult answer = co_await box->ShowAndWait();
    // It may have ended in the very frame of the press.
    if (!scriptMain_) co_return;
    scriptMain_->SetPause(false);
    if (answer.IsPositive()) Skip();
}

void Communication::Skip() {
    scriptMain_->RemoveAll();
    scriptMain_->Init("OnSkipButton", "screen rdraw 2 @,@,@,@ @,@,@,1\n\n", {});
    dvn::Scripts().AddScript(scriptMain_);
    // The fade covers neither the talk windows nor the buttons.
    for (int bank = 0; bank < dvn::TALK_BANK_MAX; ++bank) dvn::Stage().SetVisible(bank, dvn::Type::Message, false);
    for (const auto& panel : hideUis_) panel->Hide();
    // They can still be pressed while they slide out.
    uiRoot_->GetOrAdd<CanvasGroup>()->blocksRaycasts = false;
}

void Communication::OnAutoButton() {
    isAuto_ = !isAuto_;
    autoButtonSwap_->SetSwapped(isAuto_);
    dvn::SharedData().Auto = isAuto_;
}

void Communication::OnVisibleButton() {
    // The button can still be pressed while viewer mode slides it out.
    if (dvn::SharedData().Viewer) return;
    PlayOk();
    bool& hidden = dvn::SharedData().Block;
    hidden = !hidden;
    visibleButtonSwap_->SetSwapped(hidden);
    for (const auto& panel : hideUis_)
        if (panel != visiblePanel_) Slide(*panel, !hidden);
    if (isViewerOffered_) Slide(*viewerButton_, !hidden);
    ShowTalkWindows(!hidden);
}

void Communication::OnViewerButton() {
    // The button can still be pressed while it slides out.
    if (!isViewerOffered_) return;
    PlayOk();
    SetViewerMode(!dvn::SharedData().Viewer);
}

// It takes away the button that would bring a hidden interface back, so that ends too.
void Communication::SetViewerMode(bool on) {
    dvn::SharedData().Viewer = on;
    dvn::SharedData().Block = false;
    visibleButtonSwap_->SetSwapped(false);
    viewerButtonSwap_->SetSwapped(on);
    Slide(*viewerButton_, true);
    Slide(*viewerButton_->HelpWindow, !on);
    for (const auto& panel : hideUis_) Slide(*panel, !on);
    ShowTalkWindows(!on);
}

void Communication::ViewerAction(bool offered) {
    isViewerOffered_ = offered;
    if (offered && !viewerButton_) {
        viewerButton_ = engine::Instantiate<ViewerButton>("ViewerButton", uiRoot_);
        viewerButton_->ButtonAction = {this, &Communication::OnViewerButton};
        viewerButtonSwap_ = viewerButton_->GetNode().GetInChildren<ButtonSpriteSwap>();
    }
    if (!viewerButton_) return;
    // Without its button, viewer mode could never be left.
    if (!offered && dvn::SharedData().Viewer) SetViewerMode(false);
    viewerButtonSwap_->SetSwapped(dvn::SharedData().Viewer);
    Slide(*viewerButton_, offered && !dvn::SharedData().Block);
}

Routine Communication::VREventStart(dvn::Words fields, Handle<dvn::VariableData> variables) {
    const auto rig = vrController_;
    const std::string& word = fields[1];
    if (word == "select") {
        const auto mode = co_await rig->VRModeDialog();
        variables->ValueReturn = engine::EnumName(mode);
    } else if (word == "select_auto") {
        rig->VRModeSet(fields);
    } else if (word == "init") {
        rig->InitCamera();
    } else if (word == "switch") {
        co_await rig->SwitchCamera();
    } else if (word == "start") {
        co_await rig->VrCamera()->CowntDown();
    } else if (word == "finish") {
        co_await rig->Finish();
    } else if (word == "fade") {
        co_await rig->Fade(fields);
    }
}
