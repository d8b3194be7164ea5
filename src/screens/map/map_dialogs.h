#pragma once

#include "app/battle_setting_data.h"
#include "data/records/panel_battle.h"
#include "ui/battle/wave_node.h"
#include "ui/popups/confirm_dialog.h"

namespace Orsol::Map {

/// The map's menu: retire, home, and the switches that skip effects and questions.
class PauseDialog : public UI::BaseDialog {
public:
    static Handle<PauseDialog> Create();

    /// Each runs once the player has confirmed it.
    Action onRetireButtonClicked, onBackHomeButtonClicked;

    void Bind(Fields& f) override;

private:
    void Init();
    Routine OnRetireButtonClicked();
    Routine OnBackHomeButtonClicked();
    Routine Confirm(UI::ConfirmDialog::Box question, Action confirmed);
    void OnValueChangedSkipEffect() { Store(saveData_->IsSkipMapEffect, *skipEffect_); }
    void OnValueChangedAutoMapTeamSelect() { Store(saveData_->IsAutoMapTeamSelect, *autoMapTeamSelect_); }
    void OnValueChangedAutoStartMapBattle() { Store(saveData_->IsAutoStartMapBattle, *autoStartMapBattle_); }
    void Store(bool& setting, const Toggle& toggle);

    Handle<Node> foreground_;
    Handle<Toggle> skipEffect_, autoMapTeamSelect_, autoStartMapBattle_;
    Ref<BattleSettingData> saveData_;
};

/// Lists the map's waves.
class MapInfoDialog : public UI::BaseDialog {
public:
    static Handle<MapInfoDialog> Create(const RefList<OrsolResponse::BattleWave>& waves);
    void Bind(Fields& f) override;

private:
    Handle<ScrollRect> scroll_;
};

/// A wave's card, with its title in place of a number.
class MapInfoNode : public orsol::battle::BattleWaveNode {
public:
    static Handle<MapInfoNode> Create(const Wave& wave, const Handle<Node>& parent);
    void Bind(Fields& f) override;

private:
    Handle<Text> title_;
};

}  // namespace Orsol::Map
