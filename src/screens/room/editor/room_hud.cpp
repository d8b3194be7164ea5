/*
 * Keeps the controls on the room screen in step with the room, and answers their buttons. Each
 * update shows either the editing or the viewing panel and refreshes only that one, from the state
 * held by Main and Touch. Buttons act through those two or send a network request and wait for its
 * reply. ViewTop fades the cost display in and out with the list that is open on the left, and
 * ShowCost fills the gauge with both the present total and the total after the addition.
 */
#include "screens/room/editor/room_hud.h"

#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "net/request_chain.h"
#include "net/social_endpoints.h"
#include "screens/room/editor/diorama_main.h"
#include "screens/room/editor/edit_controller.h"
#include "screens/room/editor/view_menu.h"
#include "screens/room/share_window.h"
#include "screens/room/user_info_window.h"
#include "ui/popups/confirm_dialog.h"
#include "ui/popups/tutorial_dialog.h"
#include "ui/widgets/button_effects.h"
#include "ui/widgets/white_scroll_bar.h"

using Orsol::UI::ConfirmDialog;

namespace Diorama {
namespace {

// The owner is known by invitation id. In their own room the player is not offered the buttons for
// a like, a follow or the profile.
bool IsOwnRoom(const MainData& header) { return header.InvitationId == GameData::userData->invitationId; }

}  // namespace

ENGINE_COMPONENT(UiUpdate);
ENGINE_COMPONENT(ViewTop);

void UiUpdate::Bind(Fields& f) {
    f("main", main_);
    f("cameraDistanceSlider", cameraDistanceSlider_);
    f("cameraDistanceSlider2", cameraDistanceSlider2_);
    f("cameraFovSlider", cameraFovSlider_);
    f("controllerScaleSlider", controllerScaleSlider_);
    f("motionFrameSlider", motionFrameSlider_);
    f("roomTitle", title_);
    f("iineText", iineText_);
    f("cameraModeText", cameraModeText_);
    f("rootEditUI", rootEditUI_);
    f("rootViewUI", rootViewUI_);
    f("iineObject", iineObject_);
    f("followObject", followObject_);
    f("profileObject", profileObject_);
    f("lockSprites", lockSprites_);
    f("hideUIs", hideUIs_);
    f.Handler("OnReturn", this, &UiUpdate::OnReturn);
    f.Handler("OnHideUI", this, &UiUpdate::OnHideUI);
    f.Handler("OnCameraMode", this, &UiUpdate::OnCameraMode);
    f.Handler("OnCameraReset", this, &UiUpdate::OnCameraReset);
    f.Handler("OnHelp", this, &UiUpdate::OnHelp);
    f.Handler("OnProfile", this, &UiUpdate::OnProfile);
    f.Handler("OnFollow", this, &UiUpdate::OnFollow);
    f.Handler("OnIine", this, &UiUpdate::OnIine);
    f.Handler("OnShare", this, &UiUpdate::OnShare);
}

void UiUpdate::OnUpdate() {
    rootEditUI_->SetActive(main_->IsEditing());
    rootViewUI_->SetActive(!main_->IsEditing());
    main_->IsEditing() ? UpdateEditor() : UpdateViewer();
}

// The sliders are set silently, or selecting an item would pull its scale into the slider's range.
void UiUpdate::UpdateEditor() {
    cameraDistanceSlider_->SetValueSilently(main_->Touch->GetDistance());
    cameraFovSlider_->SetValueSilently(main_->Touch->GetFovNormalize());
    // As in the member viewer, the caption names what the next press selects.
    cameraModeText_->text = main_->Touch->ModeRotation ? "カメラ平行移動" : "カメラ回転";
    const Item target = main_->GetTarget();
    // Without a selection there is nothing to lock, so the buttons that hold these sprites are
    // disabled.
    for (const auto& sprite : lockSprites_)
        sprite->GetNode().GetInParents<Button>()->interactable = static_cast<bool>(target);
    // Everything below needs a target. The motion slider and the lock sprites keep their last look
    // until something is selected.
    if (!target) return controllerScaleSlider_->SetValueSilently(0);

    // Runs from 0 at scale 0.5 to 1 at scale 2, so the normal scale of 1 stands at a third.
    controllerScaleSlider_->SetValueSilently(
        engine::InverseLerp(EditController::MIN_SCALE, EditController::MAX_SCALE, target->BaseController->Scale()));
    // The slider follows a motion only while that is stopped. While one plays, the slider stays
    // where it was, and an item without a model sets it to 0.
    if (!target->Model())
        motionFrameSlider_->SetValueSilently(0);
    else if (const auto& motion = target->Model()->Motion(); motion && motion->Speed <= 0)
        motionFrameSlider_->SetValueSilently(motion->NormalizedTime);
    for (const auto& sprite : lockSprites_) sprite->SetSwapped(target->Lock);
}

void UiUpdate::UpdateViewer() {
    const MainData& header = main_->MainData;
    cameraDistanceSlider2_->SetValueSilently(main_->Touch->GetDistance());
    title_->text = header.Title;
    iineText_->text = engine::ToString(header.Iine);
    for (const auto& button : {iineObject_, followObject_, profileObject_}) button->SetActive(!IsOwnRoom(header));
}

void UiUpdate::OnReturn() {
    PlayOk();
    SceneControlHelper::PopScene();
}

void UiUpdate::OnHideUI(Handle<ButtonSpriteSwap> swap) {
    PlayOk();
    // Flipped before use, so the button, the panels and both menus all follow the same new value.
    hideView_ = !hideView_;
    swap->SetSwapped(hideView_);
    for (const auto& panel : hideUIs_) hideView_ ? panel->Hide() : panel->Show();
    for (const auto& menu : {Handle<ViewMenu>(main_->ViewMenuRight), Handle<ViewMenu>(main_->ViewMenuLeft)})
        hideView_ ? menu->Hide() : menu->Show();
}

void UiUpdate::OnCameraMode() { main_->Touch->SwitchClickButtonCameraMode(); }

void UiUpdate::OnCameraReset() {
    PlayOk();
    // Goes back to the camera stored in the header. Main::Save writes the current camera there, so
    // after a save this returns to the saved view.
    main_->Touch->Init(main_->MainData);
}

void UiUpdate::OnHelp() {
    PlayOk();
    HelpPanel::Show(HelpPanel::HelpID::DioramaAll);
}

Routine UiUpdate::OnProfile() {
    PlayOk();
    return ShowRoomUser(main_->MainData.InvitationId);
}

Routine UiUpdate::OnFollow() {
    PlayOk();
    // If the request fails, the routine ends without a message of its own.
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::Follow(main_->MainData.InvitationId, done); });
    if (reply) co_await ConfirmDialog::Tell("フォロー", "フォローしました");
}

Routine UiUpdate::OnIine() {
    PlayOk();
    // The extra return code lets the reply for a room already liked come through as a success, so
    // that the player can be told so below.
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::Iine(main_->MainData.ProductId, done); },
                                         NetworkConst::ReturnCode::CODE_DIORAMA_GOOD_MORE);
    if (!reply) co_return;
    const bool counted = reply.ReturnCode() == 0;
    // Raised here as well, so the viewer shows the new number without loading the room again. A
    // repeated like leaves it alone.
    if (counted) ++main_->MainData.Iine;
    const std::string message = counted ? "イイネしました" : "既にイイネされてます";
    co_await ConfirmDialog::Tell("イイネ", message);
}

void UiUpdate::OnShare() {
    PlayOk();
    const int roomId = main_->MainData.ProductId;
    const auto text = ShareText(main_->MainData.Title, roomId);
    // The same id goes into the text and, through Share, into the header of the shared file.
    main_->Share(DioramaShareWindow::CreateDialog("この作品をシェアしますか？", text), roomId);
}

void ShowCost(WhiteScrollBar& gauge, const Main& main, int addedCost, bool replacesBackground) {
    // A room has one background, so a new one frees the cost of the old: with 10 in place,
    // choosing one of 30 adds only 20.
    if (const Item background = main.BgData(); background && replacesBackground) addedCost -= background->Stares->cost;
    gauge.Value = static_cast<float>(main.TotalCost()) / Main::MAX_COST;
    gauge.WhiteValue = static_cast<float>(main.TotalCost() + addedCost) / Main::MAX_COST;
}

void ViewTop::Bind(Fields& f) {
    HideUI::Bind(f);
    f("main", main_);
    f("costBar", costBar_);
    f("costText", costText_);
    f.Handler("OnLock", this, &ViewTop::OnLock);
}

void ViewTop::OnUpdate() {
    HideUI::OnUpdate();
    using enum ViewMenu::MenuType;
    const auto list = main_->ViewMenuLeft->CurrentListType();
    const bool wanted = list == Bg || list == Load || list == LoadList;
    // Counts up while one of these lists is open and down otherwise. The limits let a change of
    // list turn the fade around at once, from wherever it stands.
    drawTime_ = engine::Clamp(drawTime_ + (wanted ? 1 : -1) * engine::Time::kFixedDelta, 0, DRAW_TIME);
    const auto group = GetComponent<CanvasGroup>();
    // Full once the timer reaches FLOAT_TIME. Whatever DRAW_TIME allows beyond that keeps the
    // display fully visible for a while after the list closes.
    group->alpha = engine::Clamp01(drawTime_ / FLOAT_TIME);
    // Once faded out, it lets touches through to what lies beneath.
    group->blocksRaycasts = group->alpha > 0;

    // Only the background tab of the load list replaces something; in the other lists the cost is
    // simply added.
    ShowCost(*costBar_, *main_, WhiteCost, list == Load && main_->ViewMenuLeft->GetLoadType() == LoadType::Bg);
    costText_->text = Format("{0} / {1}", main_->TotalCost(), Main::MAX_COST);
}

void ViewTop::OnLock() {
    PlayOk();
    HelpPanel::ShowHelpPanel(HelpPanel::HelpID::DioramaLock);
    main_->SwitchLock();
}

}  // namespace Diorama
