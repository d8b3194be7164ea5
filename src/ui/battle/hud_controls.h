#pragma once

#include "data/battle_kinds.h"
#include "engine/ui/ui.h"

/// The buttons and counters of the panel battle's HUD. None of them talks to the server.
namespace orsol::battle {

/// Shows one of two pictures. Its owner hears the taps and sets the state.
class StateButton : public Component {
public:
    bool IsOn() const { return isOn_; }
    void SetIsOn(bool on);
    Ref<Sprite> CurrentSprite() const { return isOn_ ? on_ : off_; }

    void Bind(Fields& f) override;

protected:
    /// After every `SetIsOn`, also without a change.
    virtual void OnSet() {}

private:
    Handle<Image> button_;
    Ref<Sprite> off_, on_;
    bool isOn_ = false;
};

/// On while automatic play is.
using AttackButton = StateButton;
using AutoRushButton = StateButton;
using AutoSkillButton = StateButton;
using VolumeButton = StateButton;

class AutoButton : public StateButton {
public:
    /// Raised by every `SetIsOn`, also without a change.
    Callback<bool> OnValueChanged;

private:
    void OnSet() override { OnValueChanged(IsOn()); }
};

/// Setting it sets the engine's time scale.
class SpeedChangeButton : public StateButton {
public:
    bool IsDouble() const { return IsOn(); }
    float CurrentRate() const { return IsDouble() ? 2 : 1; }
    void Next() { SetIsOn(!IsOn()); }

private:
    void OnSet() override { engine::Time::SetScale(CurrentRate()); }
};

/// A pair of toggles, "on" and "off".
class ToggleController : public Component {
public:
    Callback<bool> ValueChanged;

    bool IsOn() const { return on_->IsOn(); }
    void SetIsOn(bool on);
    void OnValueChanged() { ValueChanged(IsOn()); }

    void Bind(Fields& f) override;

private:
    Handle<Toggle> on_, off_;
};

/// The burst button, with the team's gauge.
class RushButton : public Component {
public:
    static constexpr int kFull = 100;

    void Set(int percent);
    void Clear() { Set(0); }
    int GaugeValue() const { return value_; }
    bool CanInvoke() const { return value_ == kFull; }

    void Bind(Fields& f) override;

private:
    void OnCreate() override { Clear(); }

    Handle<Image> gauge_;
    Handle<Text> label_;
    std::string textSuffix_;
    int value_ = 0;
};

/// The five drop counters. A type beyond them is ignored, and counts 0.
class DropItemContainer : public Component {
public:
    using Type = DropItemType;

    int GetCount(Type type) const;
    void SetCount(Type type, int value);
    void AddCount(Type type, int value) { SetCount(type, GetCount(type) + value); }
    /// Entry i is the count of type i.
    void SetCounts(const std::vector<int>& counts);

    void Bind(Fields& f) override { f("counts", texts_); }

private:
    std::vector<Handle<Text>> texts_;
    std::array<int, static_cast<int>(Type::Gold) + 1> counts_{};
};

class WaveCountContainer : public Component {
public:
    void Set(int currentWaveCount, int maxWaveCount);

    void Bind(Fields& f) override;

private:
    Handle<Text> currentWaveCount_, maxWaveCount_;
};

}  // namespace orsol::battle
