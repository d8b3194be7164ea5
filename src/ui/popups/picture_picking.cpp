/*
 * Wraps the gallery's callback in a task that can be awaited, and shows a notice when the plugin
 * reports a bad path or too large a picture.
 */
#include "ui/popups/picture_picking.h"

#include "kp/plugin_manager.h"
#include "ui/popups/confirm_dialog.h"

namespace Orsol::UI {

Task<Ref<engine::Texture>> PickPicture() {
    using Status = Kp::PluginManager::STATUS;
    const engine::Pending<std::pair<Status, Ref<engine::Texture>>> answer;
    const auto take = [answer](Status status, Ref<engine::Texture> picture) { answer.Set({status, picture}); };
    Kp::PluginManager::Instance().OpenGallery({engine::Owner::Forever(), take});
    const auto [status, picture] = co_await answer.Get();
    // Any other status passes without a word, and the caller just gets what the callback
    // delivered.
    if (status == Status::ERROR_PATH || status == Status::ERROR_SIZE_OVER)
        ConfirmDialog::CreateOkDialog(
            "背景取り込み", "この画像は読み込めませんでした。\n10MBまでのPNGまたはJPEGの画像を選んでください。")
            ->Show();
    co_return picture;
}

}  // namespace Orsol::UI
