#pragma once

#include "engine/engine.h"
#include "kp/port.h"
#include "net/response_data.h"

/// What the error dialogs need from the layers above.
class ErrorDialogHost : public Kp::Port<ErrorDialogHost> {
public:
    /// The values are those of the popups' button types.
    enum class ButtonType { OK = 1, Cancel = 2, Retry = 5 };
    struct Button {
        ButtonType type;
        std::string label;
    };

    /// Shows a message box above every other popup. Each button closes it; `closed` then gets that button's type.
    virtual void Show(const std::string& title, const std::string& message, const std::vector<Button>& buttons,
                      Callback<ButtonType> closed) = 0;
    /// Removes every object that scripts have staged and makes the full-screen image transparent white.
    virtual void ClearStage() = 0;
    virtual void PushTitleScene() = 0;
};

namespace DialogUtil {

/// The account is not linked to the social network; its dialog offers to link it.
inline constexpr int kSocialLinkCode = 640;

void ShowNetworkErrorOkDialog(const std::string& title, const std::string& message);
/// Its one button leads to the title.
void ShowNetworkErrorDialog(const std::string& title, const std::string& message);
/// Offers the title, or `NetworkAPI::Retry`.
void ShowNetworkErrorOkRetryDialog(const std::string& title, const std::string& message,
                                   Action preSceneChangeAction = nullptr);
void ShowNetworkErrorRetryDialog(const std::string& title, const std::string& message);
void ShowNetworkErrorCancelOkDialog(const std::string& title, const std::string& message, Action okAction);
/// Its one button opens the store page.
void ShowVersionErrorOkDialog(const std::string& title, const std::string& message);
void ShowAssetPackErrorOkRetryDialog(const std::string& title, const std::string& message, Callback<bool> retry);

/// Opens the dialog that suits the return code and leaves retrying to the caller: however the dialog closes, `closed`
/// learns whether the player asked for it.
void ShowErrorForCode(const NetworkErrorDialogArgment& error, bool canRetry, Action preSceneChangeAction,
                      Callback<bool> closed);

}  // namespace DialogUtil
