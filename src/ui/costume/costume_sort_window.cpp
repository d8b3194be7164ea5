/*
 * Lets the player edit the sorting and filtering of a costume list through toggles. Open copies
 * the settings into the window and SetUp registers every toggle as a choice: the toggle, a test of
 * whether the settings have it on, and an action for a press. A press alters the settings or the
 * page and then Refresh sets all toggles from them, so the toggles never hold state of their own.
 * The choices refer to fields inside the window, which therefore must stay in place while the
 * toggles live. Only OK passes the edited copy to the caller.
 */
#include "ui/costume/costume_sort_window.h"

#include "data/game_data.h"
#include "data/records/item.h"

using Orsol::UI::ButtonType;

ENGINE_COMPONENT(CostumeSortWindow);
ENGINE_COMPONENT(CostumePowerupMaterialsSortWindow);
ENGINE_COMPONENT(CostumeLimitbreakSortWindow);

namespace {

constexpr const char* kTemplate = "Prefabs/UI/Window/CostumeSortWindow";
constexpr int kAllOptions = CostumeSortSettings::kAllOptions;

// Counts costumes, not options: one with two learned options of the same type still adds 1. An
// option that the costume's level has not reached is left out, so at level 10 an option learned at
// 5 counts and one learned at 20 does not.
int CountCostumesWithOption(const CostumeUtil::Costumes& costumes, int type) {
    return static_cast<int>(std::ranges::count_if(costumes, [&](const auto& costume) {
        return std::ranges::any_of(costume->options, [&](const auto& option) {
            return option->type == type && option->learningLevel <= costume->level;
        });
    }));
}

std::vector<Handle<Toggle>> TogglesOf(const Handle<Node>& group) {
    // A container that the layout leaves out gives no toggles, so the Add methods pass over it
    // without a check of their own.
    if (!group) return {};
    // Inactive toggles are included because the position of a toggle decides its flag; skipping a
    // hidden one would shift all those after it.
    return group->GetAllInChildren<Toggle>(engine::Inactive::Include);
}

}  // namespace

Handle<CostumeSortWindow> CostumeSortWindow::CreateWindow(const CostumeSortSettings& settings, OkAction okAction) {
    return Open(kTemplate, Type::Normal, settings, std::move(okAction));
}

Handle<CostumeSortWindow> CostumeSortWindow::CreateLimitbreakWindow(const CostumeSortSettings& settings,
                                                                    OkAction okAction) {
    return Open(kTemplate, Type::Limitbreak, settings, std::move(okAction));
}

Handle<CostumeSortWindow> CostumeSortWindow::CreatePowerupWindow(const CostumeSortSettings& settings,
                                                                 OkAction okAction) {
    return Open(kTemplate, Type::Powerup, settings, std::move(okAction));
}

Handle<CostumeSortWindow> CostumePowerupMaterialsSortWindow::CreateWindow(const CostumeSortSettings& settings,
                                                                          OkAction okAction) {
    return Open("Prefabs/UI/Window/CostumePowerupMaterialsSortWindow", Type::Powerup, settings, std::move(okAction));
}

Handle<CostumeSortWindow> CostumeLimitbreakSortWindow::CreateWindow(const CostumeSortSettings& settings,
                                                                    OkAction okAction) {
    return Open("Prefabs/UI/Window/CostumeLimitbreakSortWindow", Type::Limitbreak, settings, std::move(okAction));
}

Handle<CostumeSortWindow> CostumeSortWindow::Open(std::string_view layout, Type type,
                                                  const CostumeSortSettings& settings, OkAction okAction) {
    const auto dialog = LoadTemplate<CostumeSortWindow>(layout);
    dialog->Create("");
    // The settings must be in place before SetUp, whose final Refresh shows them on the toggles.
    dialog->settings_ = settings;
    dialog->okAction_ = std::move(okAction);
    dialog->SetUp(type);
    return dialog;
}

void CostumeSortWindow::SetUp(Type type) {
    AddOneOf(tPriorityToggleParent_, settings_.priority);
    AddAnyOf(tElementToggleParent_, settings_.elements);
    AddAnyOf(tRarityToggleParent_, settings_.rarity);
    AddAnyOf(tBattleTypeToggleParent_, settings_.battleType);
    // The type decides which extra row appears. Its container is used without a check, so a layout
    // opened with Limitbreak or Powerup must have that row even though Bind treats it as optional.
    if (type == Type::Limitbreak) {
        tLimitbreakToggleParent_->Parent()->SetActive(true);
        AddOneOf(tLimitbreakToggleParent_, settings_.limitbreak);
    } else if (type == Type::Powerup) {
        tPowerupToggleParent_->Parent()->SetActive(true);
        AddOneOf(tPowerupToggleParent_, settings_.powerup);
    }
    // The page switch works like any other single choice: toggle 0 gives 1, which is Basic, and
    // toggle 1 gives 2, which is Options. page_ lies outside the settings, so it is neither handed
    // back nor reset.
    AddOneOf(tFilterTottgleParent_, page_);
    if (tOptionToggleParent_) AddOptions();
    // Comes last, so that every toggle registered above starts in the state the settings ask for.
    Refresh();
}

/// A press changes only the settings; the toggles then follow them, which also undoes a press that was refused.
void CostumeSortWindow::AddChoice(const Handle<Toggle>& toggle, std::function<bool()> isOn,
                                  std::function<void()> choose) {
    choices_.push_back({toggle, std::move(isOn)});
    // The handler runs on any change of the toggle, on or off, and ignores the new value; the
    // action works from the settings alone.
    toggle->onValueChanged.Add({this, [this, choose] {
                                    PlayOk();
                                    choose();
                                    Refresh();
                                }});
}

// Gives toggle n the key 1 << n and lets exactly one key stand in the field. Pressing the toggle
// that is already on stores the same key again, and Refresh then turns it back on. The field is
// captured by reference and must outlive the toggles, while the key is captured by value because
// it changes with each round.
template <class Flag>
void CostumeSortWindow::AddOneOf(const Handle<Node>& toggles, Flag& field) {
    for (int n = 0; const auto& toggle : TogglesOf(toggles)) {
        const auto key = static_cast<Flag>(1 << n++);
        AddChoice(
            toggle, [&field, key] { return field == key; }, [&field, key] { field = key; });
    }
}

void CostumeSortWindow::AddAnyOf(const Handle<Node>& toggles, int& bits) {
    for (int n = 0; const auto& toggle : TogglesOf(toggles)) {
        const int key = 1 << n++;
        const auto flip = [&bits, key] {
            // Flips one bit unless it is the last one set, so the filter cannot become empty. From
            // bits 5, pressing key 4 leaves 1; pressing key 1 after that is refused and leaves 1.
            if (bits != key) bits ^= key;
        };
        AddChoice(
            toggle, [&bits, key] { return (bits & key) != 0; }, flip);
    }
}

void CostumeSortWindow::AddOptions() {
    // The entry for all options comes first. It keeps the label of the template and has no badge.
    AddOption(kAllOptions);
    auto rows = GameData::optionNamesMaster.Items();
    // Orders the options by type; rows that share a type keep the order they had in the master
    // data.
    std::ranges::stable_sort(rows, {}, [](const auto& row) { return row->type; });
    for (const auto& row : rows) {
        const auto toggle = AddOption(row->type);
        toggle->Find("Label")->Get<Text>()->text = row->filterName;
        optionBadges_.emplace_back(row->type, toggle->Find("Badge"));
    }
}

void CostumeSortWindow::ShowOptionCounts(const CostumeUtil::Costumes& costumes) {
    // Where the layout has no options, optionBadges_ is empty and this does nothing. A count of 0
    // hides the badge, but its text is written all the same.
    for (const auto& [type, badge] : optionBadges_) {
        const int count = CountCostumesWithOption(costumes, type);
        badge->SetActive(count > 0);
        badge->Find("Text")->Get<Text>()->text = std::to_string(count);
    }
}

Handle<Node> CostumeSortWindow::AddOption(int type) {
    const auto node = goBaseOptionToggle_->Clone(tOptionToggleParent_);
    node->SetActive(true);
    // Options are kept in a map by type, not as bits. A type missing from the map counts as off,
    // and testing with contains first avoids adding it merely by looking.
    const auto isOn = [this, type] { return settings_.options.contains(type) && settings_.options.at(type); };
    AddChoice(node->Get<Toggle>(), isOn, [this, type] { ChooseOption(type); });
    return node;
}

void CostumeSortWindow::ChooseOption(int type) {
    auto& options = settings_.options;
    // Choosing all options switches the single ones off, and choosing a single one switches all
    // off. With 3 and 7 on, pressing 7 leaves 3; pressing 3 then is refused, since it is the only
    // one enabled.
    if (type == kAllOptions) {
        for (auto& [key, on] : options) on = key == kAllOptions;
    } else if (settings_.GetEnableOptionID() != std::vector{type}) {
        options[kAllOptions] = false;
        options[type] = !options[type];
    }
}

void CostumeSortWindow::Refresh() {
    // The toggles are set silently because a change that raised onValueChanged would run a choice
    // again and lead back here.
    for (const auto& choice : choices_) choice.toggle->SetOnSilently(choice.isOn());
    // A layout without the option page has nothing to switch between; one that has it must have
    // the basic group as well.
    if (!gofiterOptionGroup_) return;
    gofiterBasicGroup_->SetActive(page_ == FilterGroup::Basic);
    gofiterOptionGroup_->SetActive(page_ == FilterGroup::Options);
}

void CostumeSortWindow::OnClickOkButton() {
    PlayOk();
    OnClick(0, ButtonType::OK);
    // The only call of okAction_, so closing the window in another way hands nothing back.
    okAction_(settings_);
}

void CostumeSortWindow::OnClickResetButton() {
    PlayOk();
    // Resets the object in place, so the references held by the choices stay valid. The caller
    // learns of it only after OK.
    settings_.Reset();
    Refresh();
}

void CostumeSortWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("tPriorityToggleParent", tPriorityToggleParent_);
    f("tElementToggleParent", tElementToggleParent_);
    f("tRarityToggleParent", tRarityToggleParent_);
    f.Optional("tPowerupToggleParent", tPowerupToggleParent_);
    f.Optional("tLimitbreakToggleParent", tLimitbreakToggleParent_);
    f.Optional("tBattleTypeToggleParent", tBattleTypeToggleParent_);
    f.Optional("tFilterTottgleParent", tFilterTottgleParent_);
    f.Optional("gofiterBasicGroup", gofiterBasicGroup_);
    f.Optional("gofiterOptionGroup", gofiterOptionGroup_);
    f.Optional("tOptionToggleParent", tOptionToggleParent_);
    f.Optional("goBaseOptionToggle", goBaseOptionToggle_);
    f.Handler("OnClickOkButton", this, &CostumeSortWindow::OnClickOkButton);
    f.Handler("OnClickResetButton", this, &CostumeSortWindow::OnClickResetButton);
    f.Handler("OnClickCancelButton", this, &CostumeSortWindow::Cancel);
}
