/*
 * Builds the popups that ask for a search text or for a list's order. Each static factory loads
 * its template, fills it and returns it for the caller to show, and the answer comes back through
 * a callback on OK. The two sort windows differ in their template and share RoomSortWindow::Init.
 */
#include "screens/room/hub/list_windows.h"

using namespace Orsol::UI;

ENGINE_COMPONENT(IDSearchWindow);
ENGINE_COMPONENT(FollowListSortSettingWindow);
ENGINE_COMPONENT(ProfileListSortSettingWindow);

void IDSearchWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("messageText", messageText_);
    f("placeHolderText", placeHolderText_);
    f("inputField", inputField_);
    f.Handler("ValueChangedCheck", this, &IDSearchWindow::ValueChangedCheck);
}

Handle<IDSearchWindow> IDSearchWindow::CreateWindow(const std::string& title, std::string message,
                                                    std::string placeholder, Callback<std::string> okAction) {
    const auto popup = LoadTemplate<IDSearchWindow>("IDSearchWindow");
    // The field is read when OK is pressed, not when the popup is built.
    const Action search{popup, [popup, okAction] { okAction(popup->inputField_->GetText()); }};
    popup->Create(title, {ButtonArgment::Cancel(), ButtonArgment::Ok(search, "検索")});
    popup->messageText_->text = std::move(message);
    popup->placeHolderText_->text = std::move(placeholder);
    // Runs the check once by hand, so that OK starts disabled. It has to follow Create, which sets
    // up the button.
    popup->ValueChangedCheck("");
    return popup;
}

void IDSearchWindow::ValueChangedCheck(std::string text) { GetButton(ButtonType::OK)->SetInteractable(!text.empty()); }

void RoomSortWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("toggles", toggles_);
}

void RoomSortWindow::Init(int priority, Callback<int> onClick) {
    // A priority that matches no toggle switches none on and leaves the template's state.
    for (int i = 0; const auto& toggle : toggles_) {
        if (i++ == priority) toggle->SetOn(true);
    }
    // Added after the preset above, so opening the window makes no sound. Testing for on gives one
    // sound per choice, not a second for the toggle that goes off.
    for (const auto& toggle : toggles_)
        toggle->onValueChanged.Add({this, [](bool on) {
                                        if (on) PlayOk();
                                    }});
    const auto report = [this, onClick] {
        // The toggle's position is the order's number: the third toggle being on reports 2.
        const auto chosen = std::ranges::find_if(toggles_, [](const auto& toggle) { return toggle->IsOn(); });
        onClick(chosen == toggles_.end() ? 0 : static_cast<int>(chosen - toggles_.begin()));
    };
    Create("", {ButtonArgment::Ok({this, report})});
}

Handle<FollowListSortSettingWindow> FollowListSortSettingWindow::CreateWindow(int priority, Callback<int> onClick) {
    const auto popup = LoadTemplate<FollowListSortSettingWindow>("FollowListSortSettingWindow");
    popup->Init(priority, std::move(onClick));
    return popup;
}

Handle<ProfileListSortSettingWindow> ProfileListSortSettingWindow::CreateWindow(int priority, Callback<int> onClick) {
    const auto popup = LoadTemplate<ProfileListSortSettingWindow>("ProfileListSortSettingWindow");
    popup->Init(priority, std::move(onClick));
    return popup;
}
