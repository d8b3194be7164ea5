#pragma once

#include "data/const.h"
#include "engine/engine.h"
#include "engine/ui/ui.h"

namespace Orsol::UI {

/// A toggle that stands for one value of an enumeration: `<Chip label="火"><Add.ElementToggle flag="Fire"/></Chip>`.
/// Changes before its first frame are not reported.
template <class Flags>
class FlagToggle : public Component {
public:
    /// By default the one on its own node.
    Handle<Toggle> toggle;
    Callback<Flags, bool> onValueChanged;

    Flags Flag() const { return flag_; }
    bool IsOn() const { return toggle->IsOn(); }
    void SetIsOn(bool isOn) { toggle->SetOn(isOn); }
    void SetToggleValueOn(bool isOn) { SetIsOn(isOn); }
    void OnValueChanged(bool isOn) { onValueChanged(flag_, isOn); }

    void Bind(Fields& f) override {
        f.Optional("toggle", toggle);
        f("flag", flag_);
    }

protected:
    void OnCreate() override {
        if (!toggle) toggle = GetComponent<Toggle>();
    }
    void OnStart() override { toggle->onValueChanged.Add({this, &FlagToggle::OnValueChanged}); }

private:
    Flags flag_{};
};

using PriorityToggle = FlagToggle<Const::PriorityFlags>;
using ElementToggle = FlagToggle<Const::ElementFlags>;
using RarityToggle = FlagToggle<Const::RarityFlags>;
using PowerupToggle = FlagToggle<Const::PowerupFlags>;
using LimitbreakToggle = FlagToggle<Const::LimitbreakFlags>;
using ElementConditionToggle = FlagToggle<Const::ElementConditionFlags>;
using LevelConditionToggle = FlagToggle<Const::LevelConditionFlags>;
using RarityConditionToggle = FlagToggle<Const::RarityConditionFlags>;
using TargetToggle = FlagToggle<Const::TargetFlags>;
using DisplayParamToggle = FlagToggle<Const::DisplayParamFlags>;

}  // namespace Orsol::UI
