#pragma once

#include "ui/popups/dialog_button.h"

namespace Orsol::UI {

/// Shows a message box above every other popup and the loading overlay.
void ShowErrorBox(const std::string& title, const std::string& message, const ButtonList& buttons,
                  Callback<int, ButtonType> closed = nullptr);

/// An OK box in the same place, which comes back after a scene change until it has been answered.
void ShowNotice(const std::string& title, const std::string& message);

/// Takes away whatever scripts have left on the screen: staged objects, talk windows and the fade.
void ClearStage();

/// The engine's failure handler: tells the player, on a later frame, and leads to the title. Further failures
/// meanwhile add nothing.
void ReportUnexpectedError();

}  // namespace Orsol::UI
