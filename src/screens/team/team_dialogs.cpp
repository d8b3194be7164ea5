/*
 * Builds the popups of the team screens for automatic filling, resetting and naming. Every
 * automatic-set dialog goes through Open, which copies the caller's settings into the popup and
 * fills the toggles from that copy. The toggles then write to the copy alone, and only the OK
 * button hands it to the callback, so cancelling changes nothing for the caller. The caller still
 * has to call Show.
 */
#include "screens/team/team_dialogs.h"

using Orsol::UI::ButtonArgment;

ENGINE_COMPONENT(AutoTeamSetConfigWindow);
ENGINE_COMPONENT(HelperAutoSetConfigWindow);
ENGINE_COMPONENT(DeckMakeAutoSetConfigWindow);
ENGINE_COMPONENT(DeckMakeAutoTeamSetConfigWindow);
ENGINE_COMPONENT(ResetTeamConfigWindow);

Handle<AutoSetWindow> AutoSetWindow::Open(std::string_view layout, const Settings& settings) {
    const auto popup = LoadTemplate<AutoSetWindow>(layout);
    popup->Create("", {ButtonArgment::Cancel(), ButtonArgment::Ok({popup.Get(), &AutoSetWindow::OnButtonClicked})});
    popup->settings_ = settings;
    // Fill reads settings_, so the copy has to be made first.
    popup->Fill();
    return popup;
}

// Each toggle gets its state before its handler, so setting it up neither plays its sound nor
// writes to settings_. Choices that the layout lacks are empty lists here and are passed over.
void AutoSetWindow::Fill() {
    for (const auto& toggle : elementToggles_) {
        // Several elements may be on at once, while the priority and the target are single values
        // and are compared as a whole.
        toggle->SetIsOn(settings_.GetElementFlag(toggle->Flag()));
        toggle->onValueChanged = {this, &AutoSetWindow::OnElementValueChanged};
    }
    for (const auto& toggle : priorityToggles_) {
        toggle->SetIsOn(toggle->Flag() == settings_.priority);
        toggle->onValueChanged = {this, &AutoSetWindow::OnPriorityValueChange};
    }
    for (const auto& toggle : targetToggles_) {
        toggle->SetIsOn(toggle->Flag() == settings_.target);
        toggle->onValueChanged = {this, &AutoSetWindow::OnTargetValueChange};
    }
    if (!emptyOnly_) return;
    emptyOnly_->SetOn(settings_.empty);
    emptyOnly_->onValueChanged.Add({this, &AutoSetWindow::OnEmptyValueChange});
}

// If only one element is left and it is switched off, elements becomes 0 and the toggle is put
// back on. That calls this method again with isOn true, which sets the flag and plays the sound.
void AutoSetWindow::OnElementValueChanged(Const::ElementFlags flag, bool isOn) {
    isOn ? settings_.SetElementFlag(flag) : settings_.RemoveElementFlag(flag);
    if (settings_.elements != 0) return PlayOk();
    // Switching it on reports again, which restores the flag.
    for (const auto& toggle : elementToggles_)
        if (toggle->Flag() == flag) toggle->SetIsOn(true);
}

void AutoSetWindow::OnPriorityValueChange(Const::PriorityFlags flag, bool isOn) {
    // Moving the choice within a group reports one toggle going off and another going on. Only the
    // second carries the new value, so the first is ignored.
    if (!isOn) return;
    settings_.priority = flag;
    PlayOk();
}

void AutoSetWindow::OnTargetValueChange(Const::TargetFlags flag, bool isOn) {
    if (!isOn) return;
    settings_.target = flag;
    PlayOk();
}

void AutoSetWindow::OnEmptyValueChange(bool isOn) {
    // A lone toggle, so both directions count, unlike those in a group.
    settings_.empty = isOn;
    PlayOk();
}

void AutoSetWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    // The priorities are the one choice that each layout has to offer; the rest may be absent.
    f("priorityToggles", priorityToggles_);
    f.Optional("elementToggles", elementToggles_);
    f.Optional("targetToggles", targetToggles_);
    f.Optional("emptyOnly", emptyOnly_);
}

Handle<AutoSetWindow> AutoTeamSetConfigWindow::CreateWindow(const Settings& settings) {
    return Open("AutoTeamSetConfigWindow", settings);
}

Handle<AutoSetWindow> HelperAutoSetConfigWindow::CreateWindow(const Settings& settings) {
    return Open("Prefabs/HelperAutoSetConfigWindow", settings);
}

Handle<AutoSetWindow> DeckMakeAutoSetConfigWindow::CreateWindow(const DeckMakeAutoSetArgments& settings,
                                                                Callback<const DeckMakeAutoSetArgments&> okAction) {
    // The shared window works on the wider settings type, so the two values this dialog offers are
    // carried over and the others keep their defaults.
    Settings shown;
    shown.elements = settings.elements;
    shown.priority = settings.priority;
    const auto popup = Open("Prefabs/DeckMakeAutoSetConfigWindow", shown);
    // Starts from a copy of the caller's settings, so whatever the dialog does not offer comes
    // back unchanged. The copy is captured by value because the callback runs after this function
    // has returned.
    popup->OnOkButtonClick = {popup, [settings, okAction](const Settings& chosen) {
                                  auto result = settings;
                                  result.elements = chosen.elements;
                                  result.priority = chosen.priority;
                                  okAction(result);
                              }};
    return popup;
}

Handle<AutoSetWindow> DeckMakeAutoTeamSetConfigWindow::CreateWindow(const Settings& settings,
                                                                    Callback<const Settings&> okAction) {
    const auto popup = Open("Prefabs/DeckMakeAutoTeamSetConfigWindow", settings);
    popup->OnOkButtonClick = std::move(okAction);
    return popup;
}

Handle<ResetTeamConfigWindow> ResetTeamConfigWindow::CreateWindow(const std::string& title,
                                                                  const std::string& message) {
    const auto popup = LoadTemplate<ResetTeamConfigWindow>("ResetTeamConfigWindow");
    popup->Create(title,
                  {ButtonArgment::Cancel(), ButtonArgment::Ok({popup.Get(), &ResetTeamConfigWindow::OnButtonClicked})});
    popup->messageText_->text = message;
    return popup;
}

void ResetTeamConfigWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("messageText", messageText_);
    // Not optional here, since OnButtonClicked reads the toggle without a check.
    f("emptyOnly", emptyOnly_);
}

namespace Orsol::UI {

ENGINE_COMPONENT(DeckNameInputWindow);

Handle<DeckNameInputWindow> DeckNameInputWindow::CreateDialog(const std::string& name) {
    const auto popup = LoadTemplate<DeckNameInputWindow>("DeckNameInputWindow");
    popup->Create("",
                  {ButtonArgment::Cancel(), ButtonArgment::Ok({popup.Get(), &DeckNameInputWindow::OnOkButtonClicked})});
    // The present name is offered for editing. OK passes the text on as typed;
    // DeckMake2::OnDeckNameChanged turns an empty one away.
    popup->inputField_->SetText(name);
    return popup;
}

void DeckNameInputWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("inputField", inputField_);
}

}  // namespace Orsol::UI
