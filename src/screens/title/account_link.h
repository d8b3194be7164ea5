#pragma once

#include "ui/popups/base_dialog.h"

/// Takes over an account by its invitation id and transfer password.
class InputLinkDialog : public Orsol::UI::BaseDialog {
public:
    /// `isData` says that the device holds an account, which the transfer would replace.
    static Handle<InputLinkDialog> CreateDialog(bool isData);

    /// Runs once the account is stored on the device.
    Action onClickOkButton;

    void OnClickOkButton();

    void Bind(Fields& f) override;

private:
    Routine CheckUserData(std::string inputId, std::string inputPass);
    Task<bool> Confirm(std::string name, std::string invitationId);

    Handle<InputField> inputFieldId_, inputFieldPass_;
    bool isData_ = false;
    engine::RoutineHandle action_;
};

/// The screen on which the player sets the transfer password.
class MenuPassword : public Component {
public:
    void OnClickOkButton();

    void Bind(Fields& f) override;

protected:
    void OnCreate() override;

private:
    Routine SendPasswordData(std::string password);

    Handle<InputField> inputFieldPass_, inputFieldPassCheck_;
    engine::RoutineHandle action_;
};
