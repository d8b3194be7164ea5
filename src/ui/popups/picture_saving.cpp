/*
 * Waits in the background for a picture to be written, and stays silent unless that fails with a
 * `FileError`.
 */
#include "ui/popups/picture_saving.h"

#include "app/scene_control_helper.h"
#include "engine/platform/files.h"
#include "kp/local_save.h"
#include "ui/popups/confirm_dialog.h"

namespace Orsol::UI {
namespace {

// Takes its arguments by value, because it runs on after its caller has returned.
Routine WatchSaving(std::future<std::string> saving, std::string title, std::string message) {
    try {
        co_await engine::ResultAfter(Kp::Utility::LocalSave::kFramesToSave, std::move(saving));
        co_return;
    } catch (const engine::FileError& error) {
        Log::Warning("{0}", error.what());
    }
    // Waits out a scene change, so that the notice opens in the scene that follows.
    co_await engine::While([] { return SceneControlHelper::IsLoading(); });
    ConfirmDialog::CreateOkDialog(title, message)->Show();
}

}  // namespace

void TellIfNotSaved(std::future<std::string> saving, std::string title, std::string message) {
    engine::RoutineRunner::Start(engine::Owner::Forever(),
                                 WatchSaving(std::move(saving), std::move(title), std::move(message)));
}

}  // namespace Orsol::UI
