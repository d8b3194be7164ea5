#pragma once

#include "data/costume_util.h"
#include "data/list_settings.h"
#include "ui/popups/base_dialog.h"

/// Edits a copy of a costume list's settings and hands it back on OK. Every filter keeps at least one choice.
/// Toggle n of a container stands for the flag 1 << n, and belongs to no `ToggleGroup`. A layout may leave out the
/// roles, the conditions and the options.
class CostumeSortWindow : public Orsol::UI::BaseDialog {
public:
    ENGINE_MEMBER_ENUM(Type, Normal = 0, Limitbreak, Powerup)
    ENGINE_MEMBER_ENUM(FilterGroup, Basic = 1, Options = 2)
    using OkAction = Callback<const CostumeSortSettings&>;

    static Handle<CostumeSortWindow> CreateWindow(const CostumeSortSettings& settings, OkAction okAction);
    static Handle<CostumeSortWindow> CreateLimitbreakWindow(const CostumeSortSettings& settings, OkAction okAction);
    static Handle<CostumeSortWindow> CreatePowerupWindow(const CostumeSortSettings& settings, OkAction okAction);

    /// Beside each option, how many of these costumes have learned it.
    void ShowOptionCounts(const CostumeUtil::Costumes& costumes);

    void Bind(Fields& f) override;

protected:
    static Handle<CostumeSortWindow> Open(std::string_view layout, Type type, const CostumeSortSettings& settings,
                                          OkAction okAction);

private:
    /// A toggle, and whether the settings have it on.
    struct Choice {
        Handle<Toggle> toggle;
        std::function<bool()> isOn;
    };

    void SetUp(Type type);
    void AddChoice(const Handle<Toggle>& toggle, std::function<bool()> isOn, std::function<void()> choose);
    template <class Flag>
    void AddOneOf(const Handle<Node>& toggles, Flag& field);
    void AddAnyOf(const Handle<Node>& toggles, int& bits);
    void AddOptions();
    Handle<Node> AddOption(int type);
    void ChooseOption(int type);
    void Refresh();

    void OnClickOkButton();
    void OnClickResetButton();

    Handle<Node> tPriorityToggleParent_, tElementToggleParent_, tRarityToggleParent_, tPowerupToggleParent_,
        tLimitbreakToggleParent_, tBattleTypeToggleParent_, tFilterTottgleParent_;
    Handle<Node> gofiterBasicGroup_, gofiterOptionGroup_, tOptionToggleParent_, goBaseOptionToggle_;

    CostumeSortSettings settings_;
    FilterGroup page_ = FilterGroup::Basic;
    OkAction okAction_;
    std::vector<Choice> choices_;
    std::vector<std::pair<int, Handle<Node>>> optionBadges_;
};

/// The short forms of the dialog, without roles and options.
class CostumePowerupMaterialsSortWindow : public CostumeSortWindow {
public:
    static Handle<CostumeSortWindow> CreateWindow(const CostumeSortSettings& settings, OkAction okAction);
};

class CostumeLimitbreakSortWindow : public CostumeSortWindow {
public:
    static Handle<CostumeSortWindow> CreateWindow(const CostumeSortSettings& settings, OkAction okAction);
};
