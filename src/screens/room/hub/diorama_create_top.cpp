/*
 * Fills the hub's tab for the player's own rooms from a server response, and offers to bring back
 * a room that was saved automatically. Init stores the response and sets up the storage and
 * ranking panels from it; the restore path reads the same response later, so Init has to run
 * before the player can accept the offer. ShowContents starts that offer as a routine, which waits
 * on a dialog and then drops the backup, keeps it or opens the editor on it. The dialogs are built
 * from templates: Create sets the title and buttons, then the texts are filled in, and showing
 * them is left to the caller.
 */
#include "screens/room/hub/diorama_create_top.h"

#include "data/diorama_argments.h"
#include "screens/room/visit_dialogs.h"
#include "ui/navigation/scene_links.h"
#include "ui/popups/confirm_dialog.h"

using namespace Orsol::UI;
using Diorama::DioramaSettingData;

ENGINE_COMPONENT(DioramaCreateTop);
ENGINE_COMPONENT(ConfirmDioramaRestoreDialog);
ENGINE_COMPONENT(DioramaRoomStorageAdditonDialog);
ENGINE_COMPONENT(DioramaPostCompleteDialog);

void DioramaCreateTop::Bind(Fields& f) {
    f("latestRoonRankText", latestRoonRankText_);
    f("rankingPanel", rankingPanel_);
    f("dioramaStorage", dioramaStorage_);
    f("goUnPostedLatestRomn", goUnPostedLatestRomn_);
    f.Handler("OnClickProfileButton", this, &DioramaCreateTop::OnClickProfileButton);
}

void DioramaCreateTop::ShowContents() {
    SetActive(true);
    if (const auto backup = DioramaSettingData::LoadBackup()) StartRoutine(OfferBackup(backup));
}

Routine DioramaCreateTop::OfferBackup(Ref<DioramaSettingData> backup) {
    // The damage check comes first so that Json is dereferenced only for a record that is not
    // damaged.
    if (backup->IsDamaged() || !Diorama::RoomFile::IsReadable(*backup->Json)) {
        co_await ConfirmDialog::Tell("データエラー", "自動保存された作品を読み込めませんでした。");
        // A damaged record stays until the next room is edited, for the fault may be the store's and pass.
        if (!backup->IsDamaged()) DioramaSettingData::ClearBackup();
        co_return;
    }
    const DialogResult answer = co_await ConfirmDioramaRestoreDialog::CreateDialog(*backup)->ShowAndWait();
    // Only an outright No deletes the backup. If the dialog ends in some other way, the record
    // stays and is offered again the next time the tab is shown.
    if (answer.type == ButtonType::No) DioramaSettingData::ClearBackup();
    if (answer.type != ButtonType::Yes) co_return;
    PlayOk();
    SceneControlHelper::PushScene(Kp::SceneID::DIORAMA, false, true);
    DioramaArgments::InitEdit(backup->Slot, dioramaTopResponse_->remainingUploadCount, true);
}

void DioramaCreateTop::Init(Ref<OrsolResponse::DioramaTop> response) {
    dioramaTopResponse_ = response;
    dioramaStorage_->Init(response);
    const PostedRoom latest = response->latest;
    // Exactly one of the two is visible: the notice that nothing has been posted, or the panel of
    // the latest post.
    goUnPostedLatestRomn_->SetActive(!latest);
    rankingPanel_->SetActive(static_cast<bool>(latest));
    if (!latest) return;
    // Rank 0 means that the room is not ranked and gets its own wording; rank 3, for instance,
    // reads "3位".
    latestRoonRankText_->text = latest->rank == 0 ? "圏外" : Format("{0}位", latest->rank);
    rankingPanel_->onClick = VisitOffer();
    rankingPanel_->SetData(latest, false);
}

void DioramaCreateTop::OnClickProfileButton() { PushWithOk(Kp::SceneID::DIORAMAPROFILE); }

void ConfirmDioramaRestoreDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("mainMessage", mainMessage_);
}

Handle<ConfirmDioramaRestoreDialog> ConfirmDioramaRestoreDialog::CreateDialog(const DioramaSettingData& record) {
    const auto popup = LoadTemplate<ConfirmDioramaRestoreDialog>("ConfirmDioramaRestoreDialog");
    popup->Create("復旧確認", {ButtonArgment::Of(ButtonType::No), ButtonArgment::Of(ButtonType::Yes)});
    const auto saved = DioramaSettingData::LoadSlot(record.Slot);
    // The slot may have been saved again since the backup was made. The warning needs both a room
    // in the slot and a strictly later time, so an empty slot or an equal time adds nothing to the
    // message.
    const bool isOutdated = saved->Json && saved->Time > record.Time;
    popup->mainMessage_->text =
        Format("復旧枠No:{0}\nタイトル:{1}\n時間:{2}{3}", record.Slot, record.Title, Diorama::RoomDateText(record.Time),
               isOutdated ? "\n※この枠には、より新しい作品があります" : "");
    return popup;
}

void DioramaRoomStorageAdditonDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("subText", subText_);
}

Handle<DioramaRoomStorageAdditonDialog> DioramaRoomStorageAdditonDialog::CreateWindow(int prev, int curr) {
    const auto popup = LoadTemplate<DioramaRoomStorageAdditonDialog>("DioramaRoomStorageAdditonDialog");
    popup->Create("ヴェルナリウム保存枠", {ButtonArgment::Ok()});
    popup->subText_->text = Format("保存枠：{0} → <color=lime>{1}</color>", prev, curr);
    return popup;
}

void DioramaPostCompleteDialog::Bind(Fields& f) {
    SlotDialog::Bind(f);
    f("postCountText", postCountText_);
    f("productIdText", productIdText_);
}

Handle<DioramaPostCompleteDialog> DioramaPostCompleteDialog::CreateDialog(Panel slotPanel, int prev, int curr,
                                                                          int productId) {
    const auto popup = LoadTemplate<DioramaPostCompleteDialog>("DioramaPostCompleteDialog");
    popup->Create("", {ButtonArgment::Ok()});
    popup->ShowPanel(slotPanel);
    popup->postCountText_->text = Format("投稿回数：{0} → <color=red>{1}</color>", prev, curr);
    popup->productIdText_->text = Format("作品ID：{0}", productId);
    return popup;
}
