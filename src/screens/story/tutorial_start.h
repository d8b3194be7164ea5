#pragma once

#include "engine/ui/ui.h"
#include "ui/staging/script_driver.h"

/// A new player's first scene: sound, name and registration, the skip question, and the first download.
class TutorialStart : public ScriptDriver {
public:
    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    void OnClickSound(bool soundOn);
    void ValueChangedCheck(std::string text);
    Routine OnClickNameOk();
    Task<bool> Register(std::string name, std::string qevId);
    Routine OnClickSkip(bool skip);
    Routine TutorialSkip(bool skip);
    void ToDownloadStep();
    Routine Download();

    Handle<Node> goSound_, goNameInput_, goTutorialSkip_, goDownLoad_;
    Handle<engine::InputField> inputField_;
    Handle<engine::Button> nameInputOkButton_;
    Handle<engine::Image> loadingBar_;
};
