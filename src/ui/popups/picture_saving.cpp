#include "ui/popups/picture_saving.h"

#include "app/scene_control_helper.h"
#include "engine/platform/files.h"
#include "kp/local_save.h"
#include "kp/plugin_manager.h"
#include "ui/popups/confirm_dialog.h"

namespace Orsol::UI {
namespace {

Routine WatchSaving(std::future<std::string> saving, std::string title, std::string message) {
    try {
        co_await engine::ResultAfter(Kp::Utility::LocalSave::kFramesToSave, std::move(saving));
        co_return;
    } catch (const engine::FileError& error) {
        Log::Warning("{0}", error.what());
    }
    co_await engine::While([] { return SceneControlHelper::IsLoading(); });
    ConfirmDialog::CreateOkDialog(title, message)->Show();
}

}  // namespace

void TellIfNotSaved(std::future<std::string> saving, std::string title, std::string message) {
    engine::RoutineRunner::Start(engine::Owner::Forever(),
                                 WatchSaving(std::move(saving), std::move(title), std::move(message)));
}

Task<Ref<engine::Texture>> PickPicture() {
    using Status = Kp::PluginManager::STATUS;
    const engine::Pending<std::pair<Status, Ref<engine::Texture>>> answer;
    const auto take = [answer](Status status, Ref<engine::Texture> picture) { answer.Set({status, picture}); };
    Kp::PluginManager::Instance().OpenGallery({engine::Owner::Forever(), take});
    const auto [status, picture] = co_await answer.Get();
    if (status == Status::ERROR_PATH || status == Status::ERROR_SIZE_OVER)
        ConfirmDialog::CreateOkDialog(
            "背景取り込み", "この画像は読み込めませんでした。\n10MBまでのPNGまたはJPEGの画像を選んでください。")
            ->Show();
    co_return picture;
}

}  // namespace Orsol::UI
