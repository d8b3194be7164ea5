#pragma once

#include "screens/room/diorama_slot_panel.h"
#include "ui/popups/base_dialog.h"

/// Base of the popups that ask about one slot, and show a copy of its panel.
class SlotDialog : public Orsol::UI::BaseDialog {
public:
    using Panel = Handle<Diorama::DioramaSlotPanel>;
    void Bind(Fields& f) override;

protected:
    void ShowPanel(const Panel& slotPanel);
    Panel parentSlotPanel_;

private:
    Handle<Node> goSlotPanelContainer_;
};

class ConfirmDioramaEditingDialog : public SlotDialog {
public:
    /// `actionEdit` changes the scene; the popup stays.
    static Handle<ConfirmDioramaEditingDialog> CreateDialog(Panel slotPanel, Action actionEdit);

private:
    Routine Delete();
};

class ConfirmDioramaDeleteDialog : public SlotDialog {
public:
    /// OK closes it when the player confirms.
    static Handle<ConfirmDioramaDeleteDialog> CreateDialog(Panel slotPanel);
};

class ConfirmDioramaPostDialog : public SlotDialog {
public:
    /// The numbers are the posts left before and after. OK closes it when the player confirms; with none left it has
    /// no such button.
    static Handle<ConfirmDioramaPostDialog> CreateDialog(Panel slotPanel, int prev, int curr);
    void Bind(Fields& f) override;

private:
    Handle<Text> mainText_, postCountText_;
};
