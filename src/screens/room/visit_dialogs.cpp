/*
 * Offers a visit to a posted room, and for the player's own posts also a copy into a local slot.
 * Both popups call Create with their buttons and then Fetch, which locks the buttons and lets the
 * panel download the file. The arriving bytes are kept in the popup and unlock the buttons; a
 * press hands them to a routine that runs in the scene. The visit asks the server for the room
 * before it changes the scene, while restoring works on the device alone.
 */
#include "screens/room/visit_dialogs.h"

#include "app/diorama_setting_data.h"
#include "app/scene_control_helper.h"
#include "data/diorama_argments.h"
#include "engine/ui/literal.h"
#include "net/request_chain.h"
#include "net/social_endpoints.h"
#include "screens/room/save_failure.h"
#include "ui/flows/popup_flows.h"
#include "ui/popups/confirm_dialog.h"

using namespace Orsol::UI;
using Diorama::DioramaSettingData;

ENGINE_COMPONENT(ConfirmDioramaRoomVistDialog);
ENGINE_COMPONENT(ConfirmDioramaRestorationDialog);

namespace {

// Takes the file by value, since the popup that held the bytes may be gone when the reply arrives.
Routine VisitDioramaRoom(int roomId, Bytes file) {
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::VisitDioramaRoom(roomId, done); });
    if (!reply || !reply->dioramaRoom) co_return;
    const auto& room = *reply->dioramaRoom;
    SceneControlHelper::PushScene(Kp::SceneID::DIORAMA, true, true);
    DioramaArgments::InitView(room.id, room.invitationId, std::move(file), room.iine);
}

/// The slots are in the order in which they open.
std::optional<int> FirstEmptySlot(const RefList<OrsolResponse::DioramaRoomStoregeInfo>& slots) {
    for (const auto& slot : slots) {
        // Later slots are closed too, so the search can stop. A damaged slot does not count as
        // empty and is not overwritten: with slot 1 filled, 2 damaged and 3 open and empty the
        // result is 3, and with 3 still closed there is none.
        if (slot->opened != 1) break;
        const auto saved = DioramaSettingData::LoadSlot(slot->no);
        if (!saved->IsDamaged() && saved->Json.value_or("").empty()) return slot->no;
    }
    return std::nullopt;
}

Routine Restore(std::optional<int> slot, std::string title, Bytes file) {
    // The checks run in order, so nothing is stored unless there is a slot and the file is
    // readable.
    if (!slot)
        co_await ConfirmDialog::Tell("空き枠不足", "空き枠がありません。\n作品を削除し、空き枠を作ってください。");
    else if (!Diorama::RoomFile::IsReadable(file))
        co_await ConfirmDialog::Tell("復旧", "作品のデータが壊れているため\n復旧できません。");
    else if (!DioramaSettingData::LoadSlot(*slot)->Store(title, file))
        co_await TellSaveFailed();
    else
        co_await ConfirmDialog::Tell("復旧", Format("{0}枠目に復旧しました。", *slot));
}

}  // namespace

void PostedRoomDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("panel", panel_);
    f("goSubMessageText", goSubMessageText_);
}

ButtonArgment PostedRoomDialog::VisitButton() {
    // The room and its bytes are read when the button is pressed, not when it is made. That is why
    // the button can be built before Fetch has filled them.
    return ButtonArgment::Ok({this, [this] { RunInScene(VisitDioramaRoom(metadata_->id, thumbnailBytes_)); }},
                             "訪問する");
}

void PostedRoomDialog::Fetch(PostedRoom room) {
    metadata_ = room;
    // The title can be text chosen by a player, so markup in it must not take effect.
    titleText->richText = false;
    // Needs the buttons that Create made, so Fetch comes after it. Locking and setting the
    // callback both precede SetData; a download that finished at once would otherwise be missed or
    // have its unlocking undone.
    EnableButtons(false);
    panel_->onFinishedThumbnailDownload = {this, &PostedRoomDialog::OnFinishedThumbnailDownload};
    panel_->SetData(room, false);
}

void PostedRoomDialog::EnableButtons(bool enabled) {
    for (const auto& button : GetButtons()) button->SetInteractable(enabled || button->Type == ButtonType::Cancel);
}

void PostedRoomDialog::OnFinishedThumbnailDownload(const Bytes& bytes) {
    thumbnailBytes_ = bytes;
    EnableButtons(!bytes.empty());
    goSubMessageText_->SetActive(false);
    // Empty bytes mean that the download failed. The buttons other than Cancel then stay locked,
    // and the message closes this popup; one that is already closing shows no message.
    if (!bytes.empty() || IsClosing()) return;
    ConfirmDialog::CreateOkDialog(
        "訪問エラー", "ヴェルナリウムのデータを取得できないため\n訪問できません\n時間を置いてもう一度お試しください",
        {this, [this] { Hide(); }})
        ->Show();
}

void ConfirmDioramaRoomVistDialog::Bind(Fields& f) {
    PostedRoomDialog::Bind(f);
    f("messageText", messageText_);
}

Handle<ConfirmDioramaRoomVistDialog> ConfirmDioramaRoomVistDialog::CreateDialog(PostedRoom data) {
    const auto popup = LoadTemplate<ConfirmDioramaRoomVistDialog>("ConfirmDioramaRoomVistDialog");
    // This text needs markup for its colour, so the name goes through Literal instead of switching
    // rich text off.
    popup->messageText_->text =
        Format("<color=lime>{0}</color>さんの作品を訪問しますか？", engine::Literal(data->userName));
    popup->Create(data->userName, {ButtonArgment::Cancel(), popup->VisitButton()});
    popup->Fetch(data);
    return popup;
}

Handle<ConfirmDioramaRestorationDialog> ConfirmDioramaRestorationDialog::CreateDialog(
    PostedRoom room, Ref<OrsolResponse::DioramaProfile> profile) {
    const auto popup = LoadTemplate<ConfirmDioramaRestorationDialog>("ConfirmDioramaRestorationDialog");
    popup->profile_ = profile;
    const Action restore{popup.Get(), &ConfirmDioramaRestorationDialog::OnClickRestoreButton};
    popup->Create(room->name, {ButtonArgment::Cancel(), popup->VisitButton(),
                               ButtonArgment::Of(ButtonType::Other, restore, "復旧する")});
    popup->Fetch(room);
    return popup;
}

void ConfirmDioramaRestorationDialog::OnClickRestoreButton() {
    // The slot is looked for at the press, so it reflects the saves as they are then.
    RunInScene(Restore(FirstEmptySlot(profile_->rooms), metadata_->name, thumbnailBytes_));
}

Callback<PostedRoom> VisitOffer() {
    // The callback captures nothing and belongs to no window, so it can be given to any list of
    // rooms.
    return {engine::Owner::Forever(), [](PostedRoom room) {
                ConfirmDioramaRoomVistDialog::CreateDialog(room)->Show();
                PlayOk();
            }};
}

Routine RoomSearch(std::string roomId) {
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::SearchDioramaRoom(roomId, done); });
    if (!reply) co_return;
    if (reply->dioramaRoom)
        ConfirmDioramaRoomVistDialog::CreateDialog(reply->dioramaRoom)->Show();
    else
        ConfirmDialog::CreateOkDialog("作品検索", "指定の作品が見つかりませんでした")->Show();
}
