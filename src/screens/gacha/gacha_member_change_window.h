#pragma once

#include "screens/gacha/gacha_catalog.h"
#include "ui/popups/chara_select_window.h"

/// Asks whose gacha of a member group to show. A badge marks the members who have limited draws left.
class GachaMemberChangeWindow : public Orsol::UI::MemberPicker {
public:
    /// Gets the member's position in the group, which is the page of her gacha.
    Callback<int> memberSelectAction;

    /// Returns it unshown.
    static Handle<GachaMemberChangeWindow> CreateWindow();
    void CreateList(const OrsolResponse::LotGroup& gachaGroup, int pageIndex, const GachaCatalog::Gachas& gachas);

private:
    void OnTapIcon(const Handle<CharaIcon>& icon, int pageIndex);
    void OnClickOkButton() { memberSelectAction(selectedPageIndex_); }

    int selectedPageIndex_ = 0;
};
