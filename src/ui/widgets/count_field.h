#pragma once

#include "engine/engine.h"
#include "engine/ui/ui.h"

/// A count that is typed, or stepped with a minus and a plus button (the widget `CountStepper`). It stays within
/// its limits.
class CountField : public Component {
public:
    /// After every change, also from code, once the buttons are up to date.
    Action onChanged;

    int Value() const { return value_; }
    void SetValue(int value);
    /// Starts again at the lower limit.
    void Reset(int maxValue, int minValue = 0);
    /// Until the next change.
    void BlockIncrease() { incButton_->interactable = false; }

    void Bind(Fields& f) override;

protected:
    void OnCreate() override;

private:
    void OnTyped(std::string text);
    void Step(int by);

    Handle<InputField> inputField_;
    Handle<Button> incButton_, decButton_;
    int value_ = 0, minValue_ = 0, maxValue_ = 0;
};
