/*
 * Builds the error dialogs for failed requests and acts on the button that closes them. A return
 * code, or the function called, selects a Form with the buttons and the action for OK. Show gives
 * it to the dialog host; once the dialog is closed, the action runs if OK was pressed, and a
 * callback then learns whether it was Retry. In several dialogs that callback is RetryLastRequest,
 * which repeats the last request.
 */
#include "net/dialog_util.h"

#include "data/game_data.h"
#include "kp/device.h"
#include "net/network_api.h"
#include "net/network_manager.h"

using engine::Owner;
using Kp::Utility::SocialUtility;

namespace {

using Button = ErrorDialogHost::Button;
using ButtonType = ErrorDialogHost::ButtonType;

/// The buttons of a dialog, and what its OK does.
struct Form {
    // A form that sets only the buttons leaves ok empty, and pressing OK then just closes the
    // dialog.
    std::vector<Button> buttons;
    Action ok;
};

const Button kOk{ButtonType::OK, "OK"};
const Button kCancel{ButtonType::Cancel, "キャンセル"};
// Has the type OK under another label, as kUpdate does, so pressing it runs the form's ok action.
const Button kToTitle{ButtonType::OK, "タイトル画面へ"};
const Button kRetry{ButtonType::Retry, "リトライ"};
const Button kUpdate{ButtonType::OK, "アプリ更新"};

// For these codes the dialog has a plain OK, even when the caller allows a retry.
constexpr std::array kNoticeCodes{330, 331, 332, 333, 334, 335, 336, 350, 351, 352,
                                  360, 430, 641, 645, 701, 742, 743, 746, 747};
constexpr std::array kBackToTitleCodes{400, 603};
constexpr int kOutdatedCode = 601;

Form NoticeForm() { return {{kOk}}; }

Form TitleForm() {
    // The host is looked up when the button is pressed, not when the form is built.
    return {{kToTitle}, {Owner::Forever(), [] { ErrorDialogHost::Find()->PushTitleScene(); }}};
}

Form TitleOrRetryForm(Action preSceneChangeAction) {
    // The caller's action runs between clearing the stage and pushing the title scene, so it still
    // comes before the change of scene. Retry skips all three steps.
    const auto leave = [preSceneChangeAction] {
        ErrorDialogHost::Find()->ClearStage();
        preSceneChangeAction();
        ErrorDialogHost::Find()->PushTitleScene();
    };
    return {{kToTitle, kRetry}, {Owner::Forever(), leave}};
}

Form UpdateForm() {
    return {{kUpdate}, {Owner::Forever(), [] { SocialUtility::OpenURL(NetworkConst::GetUpdateURL()); }}};
}

void OpenSocialLinkPage() {
    SocialUtility::OpenURL(NetworkConst::GetTwitterAuthenticationURL(GameData::userData->invitationId));
}

// The order of the tests matters: codes with a form of their own come before canRetry is
// considered. So 603 leads to the title and 601 to the update page even without a retry. 330 gets
// a notice in either case; 999, which is in no list, gets title and retry when canRetry is true
// and a notice otherwise. Only that last form uses preSceneChangeAction.
Form FormForCode(int code, bool canRetry, Action preSceneChangeAction) {
    if (std::ranges::count(kBackToTitleCodes, code)) return TitleForm();
    if (code == kOutdatedCode) return UpdateForm();
    if (code == DialogUtil::kSocialLinkCode) return {{kCancel, kOk}, {Owner::Forever(), OpenSocialLinkPage}};
    if (!canRetry || std::ranges::count(kNoticeCodes, code)) return NoticeForm();
    return TitleOrRetryForm(std::move(preSceneChangeAction));
}

/// `closed` learns whether the player chose Retry.
void Show(const std::string& title, const std::string& message, const Form& form, Callback<bool> closed = nullptr) {
    ErrorDialogHost* host = ErrorDialogHost::Find();
    if (!host) {
        Log::Error("Nothing can show this error: {0}: {1}", title, message);
        // Without a host the caller still gets its answer, the same as for a dialog closed without
        // Retry.
        return closed(false);
    }
    // The action and the callback are copied, because the form may be gone by the time the dialog
    // closes. Either can be empty, from NoticeForm or the default argument, so the calls rely on
    // an empty callback doing nothing.
    const auto onClosed = [ok = form.ok, closed](ButtonType pressed) {
        if (pressed == ButtonType::OK) ok();
        closed(pressed == ButtonType::Retry);
    };
    host->Show(title, message, form.buttons, {Owner::Forever(), onClosed});
}

// Other buttons give false, which sends nothing.
Callback<bool> RetryLastRequest() {
    return {Owner::Forever(), [](bool retry) {
                if (retry) NetworkAPI::Retry();
            }};
}

}  // namespace

namespace DialogUtil {

void ShowNetworkErrorOkDialog(const std::string& title, const std::string& message) {
    Show(title, message, NoticeForm());
}

void ShowNetworkErrorDialog(const std::string& title, const std::string& message) { Show(title, message, TitleForm()); }

void ShowNetworkErrorOkRetryDialog(const std::string& title, const std::string& message, Action preSceneChangeAction) {
    Show(title, message, TitleOrRetryForm(std::move(preSceneChangeAction)), RetryLastRequest());
}

void ShowNetworkErrorRetryDialog(const std::string& title, const std::string& message) {
    // Retry is the only button, so this dialog offers no way to give up the request.
    Show(title, message, {{kRetry}}, RetryLastRequest());
}

void ShowNetworkErrorCancelOkDialog(const std::string& title, const std::string& message, Action okAction) {
    // Cancel closes the dialog without running okAction.
    Show(title, message, {{kCancel, kOk}, std::move(okAction)});
}

void ShowVersionErrorOkDialog(const std::string& title, const std::string& message) {
    Show(title, message, UpdateForm());
}

void ShowAssetPackErrorOkRetryDialog(const std::string& title, const std::string& message, Callback<bool> retry) {
    // The caller's callback decides what to repeat here, instead of RetryLastRequest. It gets
    // false when there is no host.
    Show(title, message, {{kRetry}}, std::move(retry));
}

void ShowErrorForCode(const NetworkErrorDialogArgment& error, bool canRetry, Action preSceneChangeAction,
                      Callback<bool> closed) {
    Show(error.Title, error.Message, FormForCode(error.ReturnCode, canRetry, std::move(preSceneChangeAction)),
         std::move(closed));
}

}  // namespace DialogUtil

void NetworkManager::ShowCommonErrorDialog(int returnCode, const std::string& title, const std::string& message,
                                           bool canRetry, Action preSceneChangeAction) {
    // Defined in this file because Show and FormForCode are visible only here.
    Show(title, message, FormForCode(returnCode, canRetry, std::move(preSceneChangeAction)), RetryLastRequest());
}

void NetworkManager::ShowCommonErrorDialog(const ResponseData& response, Action preSceneChangeAction) {
    // Retrying is allowed, so the code alone decides whether the button appears.
    DialogUtil::ShowErrorForCode(response.ErrorDialogArg, true, std::move(preSceneChangeAction), RetryLastRequest());
}
