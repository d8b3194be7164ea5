/*
 * Puts messages on the error root and leads the player back to the title after an unexpected
 * failure. `ShowErrorBox` and `Recover` share one way of building the box. `ShowNotice` starts a
 * routine that awaits the answer and calls `ShowNotice` again if none was given. The handle
 * `recovery` is shared state that keeps two recoveries from overlapping.
 */
#include "ui/popups/system_dialogs.h"

#include "app/scene_control_helper.h"
#include "stage/dvn/dvn.h"
#include "ui/popups/confirm_dialog.h"

namespace Orsol::UI {
namespace {

engine::RoutineHandle recovery;
// Drops the handle on an engine reset, so that none from before it lingers here.
const engine::OnReset reset{[] { recovery = {}; }};

Handle<ConfirmDialog> CreateErrorBox(const std::string& title, const std::string& message, const ButtonList& buttons) {
    const auto box = ConfirmDialog::CreateDialog(title, message, buttons);
    box->SetSize(500, 340).MoveToErrorRoot();
    return box;
}

Routine RepeatIfUnanswered(Task<DialogResult> answer, std::string title, std::string message) {
    const DialogResult result = co_await std::move(answer);
    // `None` means that the box went away without a button being pressed, as when a scene change
    // takes it along.
    if (result.type != ButtonType::None) co_return;
    co_await engine::While(SceneControlHelper::IsLoading);
    ShowNotice(title, message);
}

Routine Recover() {
    // A scene that is on its way would take the box with it.
    co_await engine::While(SceneControlHelper::IsLoading);
    const ButtonList buttons{ButtonArgment::Ok(nullptr, "タイトル画面へ")};
    const auto box = CreateErrorBox("エラー", "予期しないエラーが発生しました。\nタイトル画面に戻ります。", buttons);
    const DialogResult result = co_await box->ShowAndWait();
    if (!result.IsPositive()) co_return;
    engine::Guarded("clearing the stage", ClearStage);
    SceneControlHelper::SceneChange(Kp::SceneID::TITLE);
    // Keeps the routine running until the title has loaded, so that a failure during the change
    // opens no second box.
    co_await engine::While(SceneControlHelper::IsLoading);
}

}  // namespace

void ShowErrorBox(const std::string& title, const std::string& message, const ButtonList& buttons,
                  Callback<int, ButtonType> closed) {
    const auto box = CreateErrorBox(title, message, buttons);
    // In place before the box is shown, so that no closing can be missed.
    box->onFinishedHideAction = std::move(closed);
    box->Show();
}

void ShowNotice(const std::string& title, const std::string& message) {
    const auto box = ConfirmDialog::CreateOkDialog(title, message);
    box->MoveToErrorRoot();
    engine::RoutineRunner::Start(engine::Owner::Forever(), RepeatIfUnanswered(box->ShowAndWait(), title, message));
}

void ClearStage() {
    const auto manager = dvn::DvnManager::Existing();
    // Without a manager nothing has been staged, and `Stage` is left alone.
    if (!manager) return;
    manager->RemoveAll();
    dvn::Stage().GetController(0, dvn::Type::Screen)->SetAlpha(0);
}

void ReportUnexpectedError() {
    if (recovery.IsRunning()) return;
    // The failed screen may have frozen time or input, and the box needs both.
    engine::Time::SetScale(1);
    engine::Pointer::SetEnabled(true);
    recovery = engine::RoutineRunner::Start(engine::Owner::Forever(), Recover());
}

}  // namespace Orsol::UI
