/*
 * Runs popups one after another or ties a step to their closing. Flows that wait are routines,
 * hung on the dialog root by `RunInScene`; a single step can do without one through `ShowThen`.
 * The shorter `ShowLocked` builds its sentences from a name and passes them to the longer one.
 */
#include "ui/flows/popup_flows.h"

#include "app/scene_control_helper.h"
#include "ui/popups/confirm_dialog.h"

using namespace Orsol::UI;

void RunInScene(Routine flow) { engine::RoutineRunner::StartNow(BaseDialog::GetDialogRoot(), std::move(flow)); }

void ShowThen(const Handle<BaseDialog>& popup, Action onOk) {
    // Set before the popup is shown. Closing it with a button of another type runs nothing.
    popup->onFinishedHideAction = {popup, [onOk](int, ButtonType type) {
                                       if (type == ButtonType::OK) onOk();
                                   }};
    popup->Show();
}

void ShowLocked(const std::string& title, const std::string& lead, const std::string& condition) {
    const auto box = ConfirmDialog::CreateOkDialog(title, Format("{0}\n\n<color=red>{1}</color>", lead, condition));
    box->SetSize(500, 320).SetMessageFontSize(20).Show();
}

void ShowLocked(const std::string& name, const std::string& condition) {
    ShowLocked(name + "未解放", name + "は以下の条件を満たすと解放されます", condition);
}

Routine LeaveBrokenHandOver() {
    Log::Error("{0} cannot go on, so it leads to the title.", SceneControlHelper::GetCurrentSceneID());
    const auto box =
        ConfirmDialog::CreateOkDialog("エラー", "予期せぬエラーが発生しました。\nタイトル画面に戻ります。");
    box->SetHeight(200);
    // The scene changes after the player has closed the message, so it can be read first.
    co_await box->ShowAndWait();
    SceneControlHelper::SceneChange(Kp::SceneID::TITLE);
}

Routine CharaUtil::ShowWindow(std::vector<Handle<BaseDialog>> windows, Action finishAction) {
    constexpr float kPause = 0.03f;
    // Popups still waiting for their turn stay hidden, so that they are not seen together with the
    // current one.
    for (const auto& popup : windows) popup->SetActive(false);
    for (const auto& popup : windows) {
        if (!popup) continue;
        popup->SetActive(true);
        popup->Show(kPause);
        co_await popup->ShowAndWait();
    }
    finishAction();
}
