#pragma once

#include "data/list_settings.h"
#include "ui/popups/base_dialog.h"
#include "ui/widgets/flag_toggles.h"

/// Base of the popups that say which costumes to pick automatically. Each edits a copy of its settings.
class ConditionWindow : public Orsol::UI::BaseDialog {
public:
    void Bind(Fields& f) override;

protected:
    /// Shows `value` on a row of toggles and keeps it in step with them.
    template <class Flags>
    void Connect(const std::vector<Handle<Orsol::UI::FlagToggle<Flags>>>& row, Flags& value);

    std::vector<Handle<Orsol::UI::RarityConditionToggle>> rarityToggles;
    std::vector<Handle<Orsol::UI::LevelConditionToggle>> levelToggles;
};

class CostumePowerupRecommendMaterialWindow : public ConditionWindow {
public:
    using Settings = CostumePowerupRecommendMaterialArgments;
    static Handle<CostumePowerupRecommendMaterialWindow> CreateWindow(const Settings& settings,
                                                                      Callback<Settings> okAction);
    void Bind(Fields& f) override;

private:
    std::vector<Handle<Orsol::UI::ElementConditionToggle>> elementToggles_;
    Settings settings_;
};

class MultipleSellSettingWindow : public ConditionWindow {
public:
    static Handle<MultipleSellSettingWindow> CreateWindow(const MultipleSellSettings& settings,
                                                          Callback<MultipleSellSettings> okAction);

private:
    MultipleSellSettings settings_;
};
