/*
 * Declares a popup that has one current tab and a fixed set of icons, which are reused for every
 * page.
 */
#pragma once

#include "screens/room/editor/load_tabs.h"
#include "ui/popups/base_dialog.h"

class ObjectIcon;
class PageControl;
class WhiteScrollBar;

namespace Diorama {

/// The list of what can be added, as a popup.
class DioramaLoadDialog : public Orsol::UI::BaseDialog {
public:
    using Type = LoadType;

    static Handle<DioramaLoadDialog> CreateDialog(Handle<Main> main, Type loadType);
    void Bind(Fields& f) override;

private:
    // Usable only after CreateDialog has set `tabs_`. It returns a reference, so a selection made
    // through it stays in the tab.
    LoadTabs::Tab& Tab() const { return (*tabs_)[type_]; }
    void SelectTab(Type type);
    void SetIconData();
    void OnClickLoadButton();
    void OnUpdate() override;

    Handle<Main> main_;
    Handle<PageControl> pageControl_;
    Handle<Node> toggleGroup_, goSelectedMark_;
    std::vector<Handle<ObjectIcon>> icons_;
    Handle<Text> objectNameText_;
    Handle<WhiteScrollBar> costBar_;
    Ref<LoadTabs> tabs_;
    // Also tells the cost gauge whether the new item would replace the background.
    Type type_{};
};

}  // namespace Diorama
