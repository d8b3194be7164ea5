#pragma once

#include "data/list_settings.h"
#include "ui/popups/base_dialog.h"
#include "ui/widgets/flag_toggles.h"

/// Base of the dialogs that edit a copy of the automatic-set choices. A layout offers the priorities and any of the
/// other choices; the priorities and the targets each share a `ToggleGroup`.
class AutoSetWindow : public Orsol::UI::BaseDialog {
public:
    using Settings = DeckMakeAutoTeamSetArgments;

    Callback<const Settings&> OnOkButtonClick;

    /// The last element cannot be switched off.
    void OnElementValueChanged(Const::ElementFlags flag, bool isOn);
    void OnPriorityValueChange(Const::PriorityFlags flag, bool isOn);
    void OnTargetValueChange(Const::TargetFlags flag, bool isOn);
    void OnEmptyValueChange(bool isOn);
    void OnButtonClicked() { OnOkButtonClick(settings_); }

    void Bind(Fields& f) override;

protected:
    static Handle<AutoSetWindow> Open(std::string_view layout, const Settings& settings);

private:
    void Fill();

    std::vector<Handle<Orsol::UI::ElementToggle>> elementToggles_;
    std::vector<Handle<Orsol::UI::PriorityToggle>> priorityToggles_;
    std::vector<Handle<Orsol::UI::TargetToggle>> targetToggles_;
    Handle<Toggle> emptyOnly_;
    Settings settings_;
};

/// For a team: elements, priority, and whether only empty slots are filled.
class AutoTeamSetConfigWindow : public AutoSetWindow {
public:
    static Handle<AutoSetWindow> CreateWindow(const Settings& settings);
};

/// For the supporter team: only the priority.
class HelperAutoSetConfigWindow : public AutoSetWindow {
public:
    static Handle<AutoSetWindow> CreateWindow(const Settings& settings);
};

/// For the mains of teams A, B and C: elements and priority.
class DeckMakeAutoSetConfigWindow : public AutoSetWindow {
public:
    static Handle<AutoSetWindow> CreateWindow(const DeckMakeAutoSetArgments& settings,
                                              Callback<const DeckMakeAutoSetArgments&> okAction);
};

/// For one of teams A, B and C: elements, priority and target.
class DeckMakeAutoTeamSetConfigWindow : public AutoSetWindow {
public:
    static Handle<AutoSetWindow> CreateWindow(const Settings& settings, Callback<const Settings&> okAction);
};

class ResetTeamConfigWindow : public Orsol::UI::BaseDialog {
public:
    /// Gets whether only the assists are to be cleared.
    Callback<bool> OnOkButtonClick;

    static Handle<ResetTeamConfigWindow> CreateWindow(const std::string& title, const std::string& message);
    void OnButtonClicked() { OnOkButtonClick(emptyOnly_->IsOn()); }

    void Bind(Fields& f) override;

private:
    Handle<Text> messageText_;
    Handle<Toggle> emptyOnly_;
};

namespace Orsol::UI {

class DeckNameInputWindow : public BaseDialog {
public:
    Callback<std::string> OnOkAction;

    static Handle<DeckNameInputWindow> CreateDialog(const std::string& name);
    std::string GetName() const { return inputField_->GetText(); }
    void OnOkButtonClicked() { OnOkAction(GetName()); }

    void Bind(Fields& f) override;

private:
    Handle<InputField> inputField_;
};

}  // namespace Orsol::UI
