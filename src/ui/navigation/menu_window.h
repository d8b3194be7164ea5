/*
 * Declares the menu popup: `CreateDialog` makes it, the caller shows it, and `Bind` connects the
 * layout's buttons to the private handlers.
 */
#pragma once

#include "data/scene_id.h"
#include "ui/popups/base_dialog.h"

namespace Orsol::UI {

/// The popup behind the header's menu button.
class MenuWindow : public BaseDialog {
public:
    static Handle<MenuWindow> CreateDialog();

    void Bind(Fields& f) override;

private:
    void OnClickScene(std::string sceneName);
    void OnClickStory();
    void OnClickChallenge();
    void OnClickContact();
    void OnClickHelp();
    void OnClickNews();
    void OnClickTitle();
};

}  // namespace Orsol::UI
