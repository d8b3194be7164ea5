#pragma once

#include "engine/ui/ui.h"

class HeaderUI;

/// The screen of the nickname, the automatic costume lock, the notification and the screenshot size. Nothing is
/// stored, not even on the device, until the server has accepted its part.
class MenuOptionOther : public Component {
public:
    void OnClickSaveButton();
    void Bind(Fields& f) override;

protected:
    void OnCreate() override;

private:
    void ValueChangedCheck();
    void OnEndEdit();
    Routine SetSettings(std::string name, int autoLock);
    /// By `Const::CostumeAutoLock`.
    std::vector<Handle<Toggle>> LockToggles() const { return {ssrToggle_, srToggle_, noLockedToggle_}; }
    std::vector<Handle<Toggle>> ScreenshotToggles() const { return ssToggle_->GetAllInChildren<Toggle>(); }
    /// Makes the toggles set `choice` to their index.
    void ChooseWith(const std::vector<Handle<Toggle>>& toggles, int MenuOptionOther::*choice);

    Handle<Text> userName_;
    Handle<InputField> inputField_;
    Handle<Toggle> noLockedToggle_, srToggle_, ssrToggle_, notifyToggle_;
    Handle<Node> ssToggle_;
    Handle<HeaderUI> headerUI_;
    int costumeAutoLock_ = 0, ssType_ = 0;
    engine::RoutineHandle saving_;
};

/// The switches of the map board's battles. They are taken when the screen is left, and last for the run.
class MenuOptionBattle : public Component {
public:
    void Bind(Fields& f) override;

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    Handle<Toggle> battleToggle1_, battleToggle2_, battleToggle3_;
};
