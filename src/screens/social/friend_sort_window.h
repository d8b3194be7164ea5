#pragma once

#include "data/list_settings.h"
#include "ui/popups/base_dialog.h"
#include "ui/widgets/flag_toggles.h"

/// Picks the order of the friend screens' lists.
class FriendSortWindow : public Orsol::UI::BaseDialog {
public:
    /// It edits a copy of the settings, which only OK hands to `okAction`.
    static Handle<FriendSortWindow> CreateWindow(const FriendSortArgments& settings,
                                                 Callback<FriendSortArgments> okAction);
    void Bind(Fields& f) override;

private:
    void SetUp(const FriendSortArgments& settings);
    void OnPriorityValueChange(Const::PriorityFlags priority, bool isOn);
    void OnClickOkButton() { okAction_(settings_); }

    std::vector<Handle<Orsol::UI::PriorityToggle>> priorityToggles_;
    FriendSortArgments settings_;
    Callback<FriendSortArgments> okAction_;
};
