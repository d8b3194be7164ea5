/*
 * Opens the popups in which the player sets the conditions for picking costumes automatically.
 * CreateWindow copies the caller's settings into the popup, and Connect ties each row of toggles
 * to one field of that copy. OK passes the edited copy to okAction, while the caller's own
 * settings are never written here.
 */
#include "screens/costume/condition_windows.h"

#include "app/sound_helper.h"

using namespace Orsol::UI;

ENGINE_COMPONENT(CostumePowerupRecommendMaterialWindow);
ENGINE_COMPONENT(MultipleSellSettingWindow);

template <class Flags>
void ConditionWindow::Connect(const std::vector<Handle<FlagToggle<Flags>>>& row, Flags& value) {
    // Holds a reference to the field, so value must live as long as the toggles; here it is a
    // member of the popup itself. Switching a toggle off is ignored, as the one switched on brings
    // the new flag.
    const auto take = [&value](Flags flag, bool isOn) {
        if (!isOn) return;
        value = flag;
        PlayOk();
    };
    for (const auto& toggle : row) {
        // Lit before the callback is attached, so that showing the stored choice does not run take
        // and play its sound.
        if (toggle->Flag() == value) toggle->SetIsOn(true);
        toggle->onValueChanged = {this, take};
    }
}

void ConditionWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("rarityToggles", rarityToggles);
    f("levelToggles", levelToggles);
}

Handle<CostumePowerupRecommendMaterialWindow> CostumePowerupRecommendMaterialWindow::CreateWindow(
    const Settings& settings, Callback<Settings> okAction) {
    const auto popup =
        LoadTemplate<CostumePowerupRecommendMaterialWindow>("Prefabs/CostumePowerupRecommendMaterialWindow");
    popup->Create("", {ButtonArgment::Cancel(), ButtonArgment::Ok({popup, [=] { okAction(popup->settings_); }})});
    // Must come before Connect, which reads the fields to decide which toggles to light. The OK
    // action above reads settings_ only when it runs, so it gets the later edits.
    popup->settings_ = settings;
    popup->Connect(popup->elementToggles_, popup->settings_.ElementFlag);
    popup->Connect(popup->rarityToggles, popup->settings_.RarityFlag);
    popup->Connect(popup->levelToggles, popup->settings_.LevelFlag);
    return popup;
}

void CostumePowerupRecommendMaterialWindow::Bind(Fields& f) {
    ConditionWindow::Bind(f);
    f("elementToggles", elementToggles_);
}

Handle<MultipleSellSettingWindow> MultipleSellSettingWindow::CreateWindow(const MultipleSellSettings& settings,
                                                                          Callback<MultipleSellSettings> okAction) {
    const auto popup = LoadTemplate<MultipleSellSettingWindow>("Prefabs/UI/MultipleSellSettingWindow");
    popup->Create("一括選択　設定",
                  {ButtonArgment::Cancel(), ButtonArgment::Ok({popup, [=] { okAction(popup->settings_); }})});
    popup->settings_ = settings;
    popup->Connect(popup->rarityToggles, popup->settings_.rarityCondition);
    popup->Connect(popup->levelToggles, popup->settings_.levelCondition);
    return popup;
}
