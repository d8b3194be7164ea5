#pragma once

#include "engine/ui/ui.h"

/// The menu of the legal pages, the purchase information and the reward form.
class MenuOthers : public Component {
public:
    void Bind(Fields& f) override;

private:
    void OnClickPurchaseInfo();
    void OnClickUserPolicy();
    void OnClickPrivacyPolicy();
    void OnClickRewardForm();
};

/// Links an account of a sister game for its rewards, and shows that account once it is linked.
class MenuSgInputForm : public Component {
public:
    void OnClickOkButton();
    void Bind(Fields& f) override;

protected:
    void OnCreate() override;

private:
    Routine SgMigration(std::string id, std::string password);
    /// `afterGame` parts the game's name from the rest of the prompt.
    void ShowPanel(std::string_view afterGame);

    Handle<Node> goInputForm_, goResult_;
    Handle<Text> inputFormMessage_, rankText_, userName_;
    Handle<InputField> invitationInputField_, passwordInputField_;
    engine::RoutineHandle sending_;
};
