/*
 * Lets the player pick a sort priority on a private copy of the settings, and passes that copy on
 * when OK is tapped.
 */
#include "screens/social/friend_sort_window.h"

using Orsol::UI::ButtonArgment;

ENGINE_COMPONENT(FriendSortWindow);

void FriendSortWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("priorityToggles", priorityToggles_);
}

Handle<FriendSortWindow> FriendSortWindow::CreateWindow(const FriendSortArgments& settings,
                                                        Callback<FriendSortArgments> okAction) {
    const auto popup = LoadTemplate<FriendSortWindow>("Prefabs/FriendSortWindow");
    popup->Create("", {ButtonArgment::Cancel(), ButtonArgment::Ok({popup.Get(), &FriendSortWindow::OnClickOkButton})});
    popup->okAction_ = std::move(okAction);
    popup->SetUp(settings);
    return popup;
}

void FriendSortWindow::SetUp(const FriendSortArgments& settings) {
    settings_ = settings;
    // Each toggle gets its first state before its handler, so that setting it does not count as a
    // choice.
    for (const auto& toggle : priorityToggles_) {
        toggle->SetIsOn(toggle->Flag() == settings.PriorityFlag);
        toggle->onValueChanged = {this, &FriendSortWindow::OnPriorityValueChange};
    }
}

void FriendSortWindow::OnPriorityValueChange(Const::PriorityFlags priority, bool isOn) {
    PlayOk();
    // A toggle that goes off reports here too. Only the one that goes on names the new priority.
    if (isOn) settings_.PriorityFlag = priority;
}
