/*
 * Builds the map's two popups from templates: the menu with its switches and exits, and the list
 * of waves. Each dialog's `Create` loads the template, sets up the base dialog, fills in the
 * content and returns a handle, on which the menu's caller sets the exit actions. Switches write
 * straight to the saved settings, while exits pass through `Confirm`.
 */
#include "screens/map/map_dialogs.h"

#include "app/sound_helper.h"
#include "screens/map/map_registries.h"
#include "ui/battle/battle_boxes.h"

namespace Orsol::Map {

using UI::ButtonArgment;

ENGINE_COMPONENT_AS(PauseDialog, "MapPauseDialog");
ENGINE_COMPONENT(MapInfoDialog);
ENGINE_COMPONENT(MapInfoNode);

void PauseDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("foreground", foreground_);
    f("skipEffect", skipEffect_);
    f("autoMapTeamSelect", autoMapTeamSelect_);
    f("autoStartMapBattle", autoStartMapBattle_);
    f.Handler("OnRetireButtonClicked", this, &PauseDialog::OnRetireButtonClicked);
    f.Handler("OnBackHomeButtonClicked", this, &PauseDialog::OnBackHomeButtonClicked);
    f.Handler("OnValueChangedSkipEffect", this, &PauseDialog::OnValueChangedSkipEffect);
    f.Handler("OnValueChangedAutoMapTeamSelect", this, &PauseDialog::OnValueChangedAutoMapTeamSelect);
    f.Handler("OnValueChangedAutoStartMapBattle", this, &PauseDialog::OnValueChangedAutoStartMapBattle);
}

Handle<PauseDialog> PauseDialog::Create() {
    const auto menu = LoadTemplate(*MapTemplates::PauseDialog())->Get<PauseDialog>();
    menu->BaseDialog::Create("マップメニュー", {ButtonArgment::Close()});
    menu->Init();
    return menu;
}

void PauseDialog::Init() {
    foreground_->SetActive(false);
    // Comes before the switches, which are set from it and whose handlers write through it.
    saveData_ = LocalDataManager::Get<BattleSettingData>();
    skipEffect_->SetOn(saveData_->IsSkipMapEffect);
    autoMapTeamSelect_->SetOn(saveData_->IsAutoMapTeamSelect);
    autoStartMapBattle_->SetOn(saveData_->IsAutoStartMapBattle);
}

// `setting` refers to a field of `saveData_`, so `Write` saves the new value at once and closing
// the menu needs no further step.
void PauseDialog::Store(bool& setting, const Toggle& toggle) {
    setting = toggle.IsOn();
    saveData_->Write();
}

Routine PauseDialog::OnRetireButtonClicked() {
    return Confirm(orsol::CreateRetireConfirmation(false), onRetireButtonClicked);
}

Routine PauseDialog::OnBackHomeButtonClicked() {
    return Confirm(orsol::CreateHomeConfirmation(), onBackHomeButtonClicked);
}

// Takes its arguments by value, since the routine goes on after its caller has returned.
// `foreground_` stays up for as long as the question is open.
Routine PauseDialog::Confirm(UI::ConfirmDialog::Box question, Action confirmed) {
    PlayOk();
    foreground_->SetActive(true);
    co_await orsol::ConfirmAndClose(this, question, confirmed);
    foreground_->SetActive(false);
}

void MapInfoDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("scroll", scroll_);
}

Handle<MapInfoDialog> MapInfoDialog::Create(const RefList<OrsolResponse::BattleWave>& waves) {
    const auto popup = LoadTemplate(*MapTemplates::MapInfoDialog())->Get<MapInfoDialog>();
    popup->BaseDialog::Create("マップ情報", {ButtonArgment::Close()});
    // Rows follow the order of the list; an empty list leaves the scroll area empty.
    for (const auto& wave : waves) MapInfoNode::Create(wave, popup->scroll_->content->GetNode());
    return popup;
}

void MapInfoNode::Bind(Fields& f) {
    // Keeps the base card's own fields bound beside the title added here.
    BattleWaveNode::Bind(f);
    f("title", title_);
}

Handle<MapInfoNode> MapInfoNode::Create(const Wave& wave, const Handle<Node>& parent) {
    const auto row = MapTemplates::MapInfoNode()->Instantiate(parent)->Get<MapInfoNode>();
    row->title_->text = wave->title;
    row->SetEnemies(wave);
    return row;
}

}  // namespace Orsol::Map
