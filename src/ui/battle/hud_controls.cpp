/*
 * Each control keeps its own small state and redraws itself when a setter changes it. StateButton
 * is the base of the two-picture buttons: subclasses react in OnSet, which SetIsOn calls after the
 * state and picture are in place. Layout fields must be bound before any setter runs, since the
 * setters write straight to the widgets.
 */
#include "ui/battle/hud_controls.h"

namespace orsol::battle {

ENGINE_COMPONENT_AS(StateButton, "PanelStateButton");
ENGINE_COMPONENT_AS(AutoButton, "PanelAutoButton");
ENGINE_COMPONENT_AS(SpeedChangeButton, "PanelSpeedButton");
ENGINE_COMPONENT_AS(ToggleController, "PanelToggleController");
ENGINE_COMPONENT(RushButton);
ENGINE_COMPONENT(DropItemContainer);
ENGINE_COMPONENT(WaveCountContainer);

void StateButton::Bind(Fields& f) {
    f("button", button_);
    f("off", off_);
    f("on", on_);
}

void StateButton::SetIsOn(bool on) {
    isOn_ = on;
    button_->sprite = CurrentSprite();
    OnSet();
}

void ToggleController::Bind(Fields& f) {
    f("on", on_);
    f("off", off_);
    f.Handler("OnValueChanged", this, &ToggleController::OnValueChanged);
}

// Switches one toggle on and touches the other not at all. IsOn reads `on_` alone, so the pair has
// to be set up to release each other.
void ToggleController::SetIsOn(bool on) { (on ? on_ : off_)->SetOn(true); }

void RushButton::Bind(Fields& f) {
    f("gauge", gauge_);
    f("percent", label_);
    f("textSuffix", textSuffix_);
}

// The clamp keeps the gauge within its ends, and CanInvoke relies on it because it compares with
// kFull exactly: 130 is stored as 100 and counts as full. The cast avoids an integer division, so
// 45 fills 0.45 of the gauge rather than nothing.
void RushButton::Set(int percent) {
    value_ = std::clamp(percent, 0, kFull);
    gauge_->fillAmount = static_cast<float>(value_) / kFull;
    label_->text = Format("{0}{1}", value_, textSuffix_);
}

int DropItemContainer::GetCount(Type type) const {
    const auto index = static_cast<std::size_t>(type);
    return index < counts_.size() ? counts_[index] : 0;
}

void DropItemContainer::SetCount(Type type, int value) {
    const auto index = static_cast<std::size_t>(type);
    if (index >= counts_.size()) return;
    counts_[index] = value;
    // The layout must bind a text for every counter, as at() throws on a shorter list. The format
    // groups thousands: 12345 reads 12,345.
    texts_.at(index)->text = Format("{0:#,0}", value);
}

// Entries beyond the known types are dropped by SetCount, and a list that is too short leaves the
// remaining counters as they were.
void DropItemContainer::SetCounts(const std::vector<int>& counts) {
    for (int i = 0; i < std::ssize(counts); ++i) SetCount(static_cast<Type>(i), counts[i]);
}

void WaveCountContainer::Bind(Fields& f) {
    f("currentWaveCount", currentWaveCount_);
    f("maxWaveCount", maxWaveCount_);
}

void WaveCountContainer::Set(int currentWaveCount, int maxWaveCount) {
    currentWaveCount_->text = std::to_string(currentWaveCount);
    maxWaveCount_->text = std::to_string(maxWaveCount);
}

}  // namespace orsol::battle
