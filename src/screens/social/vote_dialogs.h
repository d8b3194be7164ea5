#pragma once

#include "ui/costume/icons.h"
#include "ui/popups/base_dialog.h"
#include "ui/widgets/count_field.h"

/// Shows an item with the player's count of it, which may be 0.
void ShowOwnedItem(ItemIcon& icon, int itemId);

/// Asks how many vote items to spend, and proposes all of them.
class VoteItemWindow : public Orsol::UI::BaseDialog {
public:
    static Handle<VoteItemWindow> CreateWindow();
    void SetData(const std::string& title, int charaId, int voteItem);
    /// At least 1 when OK closed the popup.
    int Count() const { return count_->Value(); }
    void Bind(Fields& f) override;

private:
    void UpdateButtonStat();

    Handle<CharaIcon> charaIcon_;
    Handle<ItemIcon> possessionItemIcon_;
    Handle<CountField> count_;
};

class VoteResultDialog : public Orsol::UI::BaseDialog {
public:
    static Handle<VoteResultDialog> CreateWindow(const std::string& title, std::string message, int charaId);
    void Bind(Fields& f) override;

private:
    Handle<Image> charaIcon_;
    Handle<Text> messageText_;
};
