#pragma once

#include "ui/popups/base_dialog.h"
#include "ui/widgets/page_scroll_rect.h"

namespace Orsol::UI {

/// Help pictures, one a page. It can be closed only on the last page.
class TutorialDialog : public BaseDialog {
public:
    /// The names are those of the packs below "Tutorial/HelpImage/".
    static Handle<TutorialDialog> CreateOkDialog(const std::string& title,
                                                 const std::vector<std::string>& helpImageList,
                                                 Action okAction = nullptr);

    void OnPrevAction() { page_->MoveToPage(page_->hIndex - 1); }
    void OnNextAction() { page_->MoveToPage(page_->hIndex + 1); }

    void Bind(Fields& f) override;

protected:
    void OnUpdate() override { SetButton(); }

private:
    void CreateTutorial(const std::vector<std::string>& helpImageList);
    void SetButton();

    Handle<Node> helpImageNode_, goContent_;
    Handle<PageScrollRect> page_;
    Handle<class Pager> pager_;
    Handle<DialogButton> prev_, next_, close_;
};

}  // namespace Orsol::UI

/// The picture guide of each screen.
class HelpPanel {
public:
    ENGINE_MEMBER_ENUM(HelpID, MemberDetails, DeckMake1, DeckMake2, RaidSelect, Home, Map, Warehouse, DioramaTop,
                       DioramaCreate, DioramaLayout, DioramaLock, DioramaAll, Corridor, VoteTop, ExtremeTop)

    /// Only the first time, and for most topics only for a beginner; empty otherwise. Unless `immediately`, the caller
    /// shows the popup.
    static Handle<Orsol::UI::TutorialDialog> ShowHelpPanel(HelpID id, bool immediately = true);
    /// For a help button: always.
    static Handle<Orsol::UI::TutorialDialog> Show(HelpID id, bool immediately = true);
};
