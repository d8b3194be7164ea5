#include "ui/flows/popup_flows.h"

using namespace Orsol::UI;

void RunInScene(Routine flow) { engine::RoutineRunner::StartNow(BaseDialog::GetDialogRoot(), std::move(flow)); }

void ShowThen(const Handle<BaseDialog>& popup, Action onOk) {
    popup->onFinishedHideAction = {popup, [onOk](int, ButtonType type) {
                                       if (type == ButtonType::OK) onOk();
                                   }};
    popup->Show();
}

Routine CharaUtil::ShowWindow(std::vector<Handle<BaseDialog>> windows, Action finishAction) {
    constexpr float kPause = 0.03f;
    for (const auto& popup : windows) popup->SetActive(false);
    for (const auto& popup : windows) {
        if (!popup) continue;
        popup->SetActive(true);
        popup->Show(kPause);
        co_await popup->ShowAndWait();
    }
    finishAction();
}
