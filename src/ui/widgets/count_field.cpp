#include "ui/widgets/count_field.h"

#include "app/sound_helper.h"

ENGINE_COMPONENT(CountField);

void CountField::Bind(Fields& f) {
    f("inputField", inputField_);
    f("incButton", incButton_);
    f("decButton", decButton_);
    f.Handler("Step", this, &CountField::Step);
}

void CountField::OnCreate() {
    inputField_->characters = engine::CharacterSet::Digits;
    inputField_->clickSelectsAll = true;
    inputField_->onValueChanged.Add({this, &CountField::OnTyped});
}

void CountField::Reset(int maxValue, int minValue) {
    maxValue_ = std::max(maxValue, 0);
    minValue_ = std::min(minValue, maxValue_);
    SetValue(minValue_);
}

void CountField::SetValue(int value) {
    value_ = std::clamp(value, minValue_, maxValue_);
    inputField_->SetText(engine::ToString(value_));
    inputField_->interactable = maxValue_ > 0;
    decButton_->interactable = value_ > minValue_;
    incButton_->interactable = value_ < maxValue_;
    onChanged();
}

void CountField::OnTyped(std::string text) {
    if (text == engine::ToString(value_)) return;
    // Only digits get here, so a text that is no number is too large for one.
    const int typed = text.empty() ? 0 : engine::ParseInt(text).value_or(maxValue_);
    SetValue(typed);
    // The lower limit cannot be erased, and a digit after it would make it ten times as large.
    if (typed < minValue_) inputField_->SelectAll();
}

void CountField::Step(int by) {
    PlayOk();
    SetValue(value_ + by);
}
