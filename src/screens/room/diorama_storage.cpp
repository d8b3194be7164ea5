/*
 * Lists the room slots and leads from a tap to the editor. Init builds the panels from the reply,
 * which decides what is open, while the content of a slot is read through DioramaSettingData
 * whenever it is needed. SelectPlate asks first, then either opens the saved room or downloads a
 * starting room, stores it and opens that. OpenEditor reads topResponse_, so Init has to come
 * before it.
 */
#include "screens/room/diorama_storage.h"

#include "app/diorama_setting_data.h"
#include "app/now_loading.h"
#include "app/scene_control_helper.h"
#include "data/diorama_argments.h"
#include "data/records/room.h"
#include "kp/asset_pack_manager.h"
#include "net/network_const.h"
#include "screens/room/save_failure.h"
#include "screens/room/slot_dialogs.h"
#include "ui/popups/confirm_dialog.h"

using Orsol::UI::ConfirmDialog;

namespace Diorama {

ENGINE_COMPONENT(DioramaStorage);

void DioramaStorage::Init(Ref<OrsolResponse::DioramaTop> topResponse) {
    if (topResponse_) return;
    topResponse_ = std::move(topResponse);
    std::vector<std::string> damaged;
    for (const auto& room : topResponse_->rooms) {
        const auto panel = engine::Instantiate<DioramaSlotPanel>(DioramaSlotPanel::kTemplate, listParent_);
        panel->GetNode().SetName(Format("Slot{0}", room->no));
        panel->GetNode().SetSiblingIndex(room->no);
        panels_.push_back(panel);
        // With slots 1 to 3 open and 4 and 5 locked, four panels are built and the last shows what
        // unlocks slot 4.
        if (room->opened != 1) {
            panel->SetLock(*room);
            break;
        }
        panel->SetData(room->no, {this, &DioramaStorage::SelectPlate});
        // Collected so that one dialog names them all: slots 2 and 5 are joined as 2、5.
        if (DioramaSettingData::LoadSlot(room->no)->IsDamaged()) damaged.push_back(engine::ToString(room->no));
    }
    if (damaged.empty()) return;
    const auto message = Format("保存枠{0}の作品を読み込めませんでした。", engine::Join(damaged, "、"));
    ConfirmDialog::CreateOkDialog("データエラー", message)->Show();
}

void DioramaStorage::ResetPlate(int slot) {
    for (const auto& panel : panels_)
        if (panel->Slot == slot) panel->SetData(slot, {this, &DioramaStorage::SelectPlate});
}

void DioramaStorage::SelectPlate(Handle<DioramaSlotPanel> panel) {
    const int slot = panel->Slot;
    // Another window may have saved a room in an empty slot since.
    if (panel->ActivePlate == DioramaSlotPanel::Plate::New) ResetPlate(slot);
    // Reads ActivePlate again because ResetPlate may have changed it: a slot filled in the
    // meantime is then opened, not overwritten by a new room.
    if (panel->ActivePlate == DioramaSlotPanel::Plate::Edit) {
        const auto edit = [this, slot] { OpenEditor(slot); };
        ConfirmDioramaEditingDialog::CreateDialog(panel, {this, edit})->Show();
    } else if (panel->ActivePlate == DioramaSlotPanel::Plate::New) {
        const auto create = [this, slot] { StartRoutine(NewDataDownload(slot)); };
        ConfirmDialog::CreateNoYesDialog("新規作成", "新しい作品を作りますか？", {this, create})->Show();
    }
}

void DioramaStorage::OpenEditor(int slot) const {
    // A damaged slot still carries the Edit plate, so a tap gets this far and has to be stopped
    // here.
    if (DioramaSettingData::LoadSlot(slot)->IsDamaged())
        return ConfirmDialog::CreateOkDialog("エラー", "作品のデータを読み込めませんでした。")->Show();
    SceneControlHelper::PushScene(Kp::SceneID::DIORAMA, false, true);
    DioramaArgments::InitEdit(slot, topResponse_->remainingUploadCount);
}

Routine DioramaStorage::NewDataDownload(int slot) {
    const auto path = Format("{0}default1.jpeg?ver={1}", NetworkConst::GetDioramaThumbBaseURL(), RoomHeader::VERSION);
    const auto downloads = Kp::AssetPackManager::Instance();
    NowLoading::Guard loading;
    const engine::Pending<Ref<Kp::AssetPackManager::Result>> download;
    downloads->WebDataLoad(path, download.Setter());
    const auto result = co_await download.Get();
    Bytes room = result->GetBinary().value_or("");
    // A failure would be kept too, and answer the next try.
    downloads->Dispose(path);
    // The loading cover has to go before a dialog or the editor appears.
    loading.Release();

    // The checks run in this order so that an unreadable download is never stored and the editor
    // opens only after a successful store.
    if (!RoomFile::IsReadable(room))
        co_await ConfirmDialog::Tell("通信エラー", "通信状態をご確認の上、電波の良好な場所で再度お試し下さい。");
    else if (!DioramaSettingData::LoadSlot(slot)->Store("", std::move(room)))
        co_await TellSaveFailed();
    else
        OpenEditor(slot);
}

}  // namespace Diorama
