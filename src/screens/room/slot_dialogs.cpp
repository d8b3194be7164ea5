/*
 * Builds three popups around one saved slot: edit or delete it, confirm the deletion, and confirm
 * a post. Each CreateDialog loads a template, calls Create for the buttons, then places a copy of
 * the slot's panel in the popup. The editing popup deletes the slot itself, after waiting for the
 * deletion popup's answer. The other two have no action of their own and leave the answer to
 * whoever waits for it.
 */
#include "screens/room/slot_dialogs.h"

#include "app/diorama_setting_data.h"
#include "ui/popups/confirm_dialog.h"

using namespace Orsol::UI;

ENGINE_COMPONENT(ConfirmDioramaEditingDialog);
ENGINE_COMPONENT(ConfirmDioramaDeleteDialog);
ENGINE_COMPONENT(ConfirmDioramaPostDialog);

namespace {

void MarkAsDangerous(DialogButton& button) { button.GetComponent<Image>()->sprite = Sprite::Named("button_danger"); }

}  // namespace

void SlotDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("goSlotPanelContainer", goSlotPanelContainer_);
}

void SlotDialog::ShowPanel(const Panel& slotPanel) {
    // Keeps the original beside the copy, since Delete needs its slot number and refreshes it
    // afterwards.
    parentSlotPanel_ = slotPanel;
    slotPanel->ChildClone(goSlotPanelContainer_)->Resize();
}

Handle<ConfirmDioramaEditingDialog> ConfirmDioramaEditingDialog::CreateDialog(Panel slotPanel, Action actionEdit) {
    const auto popup = LoadTemplate<ConfirmDioramaEditingDialog>("ConfirmDioramaEditingDialog");
    // The button is made with KeepingOpen, so the popup stays up during the question and a refusal
    // returns to it; after a yes, Delete hides it.
    const Action remove{popup, [popup] { popup->StartRoutine(popup->Delete()); }};
    popup->Create("編集確認",
                  {ButtonArgment::Cancel(), ButtonArgment::Of(ButtonType::Other, remove, "削除する").KeepingOpen(),
                   ButtonArgment::Ok(std::move(actionEdit), "編集する").KeepingOpen()});
    MarkAsDangerous(*popup->GetButton(ButtonType::Other));
    popup->ShowPanel(slotPanel);
    return popup;
}

Routine ConfirmDioramaEditingDialog::Delete() {
    const DialogResult answer = co_await ConfirmDioramaDeleteDialog::CreateDialog(parentSlotPanel_)->ShowAndWait();
    if (!answer.IsPositive()) co_return;
    const auto record = Diorama::DioramaSettingData::LoadSlot(parentSlotPanel_->Slot);
    record->Delete();
    parentSlotPanel_->SetData(parentSlotPanel_->Slot, parentSlotPanel_->onClick);
    Hide();
    // The record's Json tells the outcome: if it is still set after the deletion, the failure text
    // is shown. The editing popup is hidden in both cases.
    ConfirmDialog::CreateOkDialog("削除", record->Json ? "削除できませんでした" : "削除しました")->Show();
}

Handle<ConfirmDioramaDeleteDialog> ConfirmDioramaDeleteDialog::CreateDialog(Panel slotPanel) {
    const auto popup = LoadTemplate<ConfirmDioramaDeleteDialog>("ConfirmDioramaDeleteDialog");
    popup->Create("", {ButtonArgment::Cancel(), ButtonArgment::Ok(nullptr, "削除")});
    MarkAsDangerous(*popup->GetButton(ButtonType::OK));
    popup->ShowPanel(slotPanel);
    return popup;
}

void ConfirmDioramaPostDialog::Bind(Fields& f) {
    SlotDialog::Bind(f);
    f("mainText", mainText_);
    f("postCountText", postCountText_);
}

Handle<ConfirmDioramaPostDialog> ConfirmDioramaPostDialog::CreateDialog(Panel slotPanel, int prev, int curr) {
    const auto popup = LoadTemplate<ConfirmDioramaPostDialog>("ConfirmDioramaPostDialog");
    popup->Create("", {ButtonArgment::Cancel()});
    popup->ShowPanel(slotPanel);
    // Zero and negative counts both end here with Cancel alone; a prev of 3 and a curr of 2 show
    // "3 → 2" and add OK.
    if (prev < 1) {
        popup->mainText_->text = "本日の投稿はこれ以上出来ません";
        popup->postCountText_->text = "4時に投稿回数はリセットされます";
    } else {
        popup->mainText_->text = "投稿しますか？";
        popup->postCountText_->text = Format("投稿回数：{0} → <color=red>{1}</color>", prev, curr);
        popup->AddButton(ButtonArgment::Ok(nullptr, "投稿"));
    }
    return popup;
}
