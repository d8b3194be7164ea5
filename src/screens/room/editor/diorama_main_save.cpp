// How a room leaves the stage: into its slot, the backup, the picture folder or the social network.

#include "app/diorama_setting_data.h"
#include "app/now_loading.h"
#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "kp/local_save.h"
#include "kp/screen_utility.h"
#include "kp/time_utility.h"
#include "screens/room/editor/diorama_main.h"
#include "screens/room/editor/diorama_touch.h"
#include "screens/room/editor/save_dialog.h"
#include "screens/room/share_window.h"
#include "stage/controller/camera_controller.h"
#include "stage/dvn/dvn.h"
#include "ui/flows/social_post.h"
#include "ui/popups/confirm_dialog.h"
#include "ui/popups/picture_saving.h"

using Kp::Utility::LocalSave;
using Orsol::UI::ConfirmDialog;

namespace Diorama {
namespace {
constexpr float kPauseAfterSave = 60;
}

std::future<Bytes> Main::CreateThumbnail(bool isFullSize) const {
    for (const auto& item : targetData_) item->BaseController->SetColor(engine::Color::White());
    // The handles are in no picture, for they have a camera of their own.
    const auto camera = dvn::Stage().MainCamera()->Camera();
    auto picture = isFullSize ? camera->Capture(Kp::Screen::width(), Kp::Screen::height())
                              : camera->Capture(Const::DioramaThumbnailWidth, Const::DioramaThumbnailHeight);
    return engine::InBackground([picture = std::move(picture)] { return engine::EncodeJpeg(picture); });
}

std::future<Bytes> Main::CreateSaveData(bool isThumbnail, bool isFullSize) const {
    RoomFile room{.header = MainData};
    Touch->Describe(room.header);
    room.header.Time = Kp::UnixTime::Now();
    for (const auto& item : targetData_) room.items.push_back(item->Save());
    auto picture = isThumbnail ? CreateThumbnail(isFullSize) : std::future<Bytes>();
    // Sealed here, for the stage may go on to change. A room's file is its picture and then the rest.
    return engine::InBackground([picture = std::move(picture), sealed = room.Write("")]() mutable {
        return picture.valid() ? picture.get() + sealed : sealed;
    });
}

bool Main::Save(bool isAuto) {
    // On the way out the stage may already be empty, and the backup may have been given up.
    if (!IsEditing() || !IsComplete() || SceneControlHelper::IsLoading()) return false;
    Bytes room = CreateSaveData(!isAuto, false).get();
    if (isAuto) return DioramaSettingData::WriteBackup(MainData, std::move(room));
    if (!DioramaSettingData::LoadSlot(MainData.Slot)->Store(MainData.Title, room)) return false;
    MainData.Save(std::move(room));
    Touch->Describe(MainData);
    DioramaSettingData::ClearBackup();
    autoSaveTimer_ = -kPauseAfterSave;
    return true;
}

Routine Main::OnClickSave() {
    PlayOk();
    if (IsChanging()) {
        const NowLoading::Guard loading;
        while (IsChanging()) co_await engine::NextFrame();
    }
    ConfirmDioramaSaveDialog::CreateDialog(this, CreateThumbnail(false).get())->Show();
}

void Main::ScreenShotSave() {
    PlayOk();
    Orsol::UI::TellIfNotSaved(LocalSave::SaveToByte(CreateSaveData(true, true)), "保存エラー",
                              "画像を保存できませんでした。");
}

void Main::NonSaveBack() {
    PlayOk();
    const auto leave = [this] {
        DioramaSettingData::ClearBackup();
        ClearSelection();
        SceneControlHelper::PopScene();
    };
    ConfirmDialog::CreateNoYesDialog("確認", "退出しますがよろしいでしょうか？\n※保存、投稿のご確認をお願いします。",
                                     {this, leave})
        ->Show();
}

void Main::Share(const Handle<DioramaShareWindow>& window, int roomId, int voteCharaId) {
    const Action close{window, [window] { window->Hide(); }};
    window->onClickOkButton = {this, [=, this](std::string text) {
                                   // Only the shared file names the posted room.
                                   const int productId = std::exchange(MainData.ProductId, roomId);
                                   auto picture = CreateSaveData(true, true);
                                   MainData.ProductId = productId;
                                   StartRoutine(TweetDiorama(std::move(text), std::move(picture), voteCharaId, close));
                               }};
    window->Show();
}

Routine Main::TweetDiorama(std::string text, std::future<Bytes> data, int voteCharaId, Action ok) {
    const RoomVote vote = RoomVote::For(voteCharaId);
    const bool posted = co_await PostToSocialNetwork(text, std::move(data), vote.groupId, vote.id, voteCharaId);
    if (posted) ok();
}

}  // namespace Diorama
