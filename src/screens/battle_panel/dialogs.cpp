/*
 * Builds the popups that the battle screen opens: settings, skill confirmation and the list of
 * active conditions. Each Create loads its template, hands title and buttons to BaseDialog, fills
 * in the content and returns the dialog for the caller to open. The settings popup reads the saved
 * flags from BattleManager and writes changes back through it, so a BattleManager must exist
 * before it is created. Condition rows pass from Describe through Create to one
 * BattleConditionNode each.
 */
#include "screens/battle_panel/dialogs.h"

#include "app/asset_pack_resources.h"
#include "app/option_util.h"
#include "screens/battle_panel/battle_manager.h"
#include "ui/battle/battle_boxes.h"

namespace orsol::battle {

using namespace Orsol::UI;

ENGINE_COMPONENT(BattleSettingDialog);
ENGINE_COMPONENT(BattleUseSkillDialog);
ENGINE_COMPONENT(BattleConditionInfoDialog);
ENGINE_COMPONENT(BattleConditionNode);

void BattleSettingDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("elementCorrelation", elementCorrelation_);
    f("useSkillConfirm", useSkillConfirm_);
    f("cameraEffect", cameraEffect_);
    f("isAutoTeamSelectNextWave", isAutoTeamSelectNextWave_);
    f("isAutoStartBattle", isAutoStartBattle_);
    f("isAutoTeamSelectNextTeam", isAutoTeamSelectNextTeam_);
    f("rescueButton", rescueButton_);
    f("entrantButton", entrantButton_);
    f.Handler("OnRetireButtonClicked", this, &BattleSettingDialog::OnRetireButtonClicked);
    f.Handler("OnBackHomeButtonClicked", this, &BattleSettingDialog::OnBackHomeButtonClicked);
    f.Handler("OnRescueButtonClicked", this, &BattleSettingDialog::OnRescueButtonClicked);
    f.Handler("OnEntrantButtonClicked", this, &BattleSettingDialog::OnEntrantButtonClicked);
}

Handle<BattleSettingDialog> BattleSettingDialog::Create() {
    const auto dialog = LoadTemplate(BattleTemplates::BattleSettingDialog())->Get<BattleSettingDialog>();
    // The qualifier is needed because this class's own static Create hides the one in BaseDialog.
    // Init follows, before the caller has the dialog.
    dialog->BaseDialog::Create("バトル設定", {ButtonArgment::Close()});
    dialog->Init();
    return dialog;
}

void BattleSettingDialog::Init() {
    using Setting = bool BattleSettingData::*;
    const auto battle = BattleManager::Instance();
    // Makes a handler that stores one flag; the pointer to member says which, so a toggle is tied
    // to its setting by naming the field, such as &BattleSettingData::IsSkillConfirm.
    const auto saving = [battle](Setting setting) {
        return Callback<bool>(battle, [battle, setting](bool on) { battle->ChangeSetting(setting, on); });
    };
    const auto setUp = [](ToggleController& pair, bool on, Callback<bool> changed) {
        // The value goes in before the handler is assigned, so showing the saved state cannot
        // reach that handler and be stored as if the player had changed it.
        pair.SetIsOn(on);
        pair.ValueChanged = std::move(changed);
    };
    const BattleSettingData& saved = *battle->SaveData;

    // This setting also has to reach the battle in progress, so its handler calls
    // SetShowElementCorrelation besides storing the flag.
    setUp(*elementCorrelation_, saved.IsShowElement, {battle, [battle](bool on) {
                                                          battle->SetShowElementCorrelation(on);
                                                          battle->ChangeSetting(&BattleSettingData::IsShowElement, on);
                                                      }});
    setUp(*useSkillConfirm_, saved.IsSkillConfirm, saving(&BattleSettingData::IsSkillConfirm));
    // The camera effect flag belongs to OptionUtil and not to the battle's save data, so it is set
    // there first and then written by Save.
    setUp(*cameraEffect_, OptionUtil::BattleEffectsFlag, {this, [](bool on) {
                                                              OptionUtil::BattleEffectsFlag = on;
                                                              OptionUtil::Save();
                                                          }});
    for (const auto& [toggle, setting] :
         {std::pair(isAutoTeamSelectNextWave_, &BattleSettingData::IsAutoTeamSelectNextWave),
          std::pair(isAutoStartBattle_, &BattleSettingData::IsAutoStartMapBattle),
          std::pair(isAutoTeamSelectNextTeam_, &BattleSettingData::IsAutoTeamSelectNextTeam)}) {
        toggle->SetOnSilently(saved.*setting);
        toggle->onValueChanged.Add(saving(setting));
    }
    rescueButton_->SetActive(battle->IsMulti);
    entrantButton_->SetActive(battle->IsMulti);
}

Routine BattleSettingDialog::OnRetireButtonClicked() {
    // The action is read at the click, not at creation, so the caller can still assign it on the
    // dialog that Create returns.
    return ConfirmAndClose(this, CreateRetireConfirmation(), onRetireButtonClicked);
}

Routine BattleSettingDialog::OnBackHomeButtonClicked() {
    return ConfirmAndClose(this, CreateHomeConfirmation(BattleManager::Instance()->IsMulti), onBackHomeButtonClicked);
}

void BattleUseSkillDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("icon", icon_);
    f("skillName", skillName_);
    f("recast", recast_);
    f("time", time_);
    f("description", description_);
}

Handle<BattleUseSkillDialog> BattleUseSkillDialog::Create(Ref<Sprite> icon, const OrsolResponse::BattleSkill& skill,
                                                          bool isActive) {
    const auto dialog = LoadTemplate(BattleTemplates::BattleUseSkillDialog())->Get<BattleUseSkillDialog>();
    dialog->BaseDialog::Create("スキル使用", {ButtonArgment::Cancel()});
    if (isActive) dialog->AddButton(ButtonArgment::Ok());
    PictureSlot::Set(dialog->icon_, std::move(icon));
    dialog->skillName_->text = skill.name;
    dialog->recast_->text = Format("{0}ターン", skill.recast);
    dialog->time_->text = skill.time;
    dialog->description_->text = skill.description;
    return dialog;
}

void BattleConditionInfoDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("scroll", scroll_);
    f("empty", empty_);
}

// Turns each condition into a row in the same order, with the unit attached to the number. For an
// enemy, 30 reads 30秒 when turnFlag is off and 30ターン when it is on; for a member it reads 30ターン
// either way.
std::vector<BattleConditionInfoDialog::ConditionData> BattleConditionInfoDialog::Describe(
    const ConditionList& conditions, bool ofEnemy) {
    std::vector<ConditionData> rows;
    for (const auto& condition : conditions)
        rows.push_back({condition->type, condition->element, condition->description,
                        Format("{0}{1}", condition->remaining, ofEnemy && !condition->turnFlag ? "秒" : "ターン")});
    return rows;
}

Handle<BattleConditionInfoDialog> BattleConditionInfoDialog::Create(const std::vector<ConditionData>& conditions) {
    const auto dialog = LoadTemplate(BattleTemplates::BattleConditionInfoDialog())->Get<BattleConditionInfoDialog>();
    dialog->BaseDialog::Create("発動中の状態変化", {ButtonArgment::Ok()});
    // The notice and the list exclude each other, so an empty vector shows the notice and the loop
    // below adds no rows.
    dialog->empty_->SetActive(conditions.empty());
    dialog->scroll_->SetActive(!conditions.empty());
    const Handle<Node> content = dialog->scroll_->content->GetNode();
    for (const auto& condition : conditions)
        BattleTemplates::BattleConditionNode().Instantiate(content)->Get<BattleConditionNode>()->Init(condition);
    return dialog;
}

void BattleConditionNode::Bind(Fields& f) {
    f("icon", icon_);
    f("description", description_);
    f("remaining", remaining_);
}

std::string BattleConditionNode::GetRemainingString(const std::string& remaining) {
    // With 3ターン the result is 残 3ターン; an empty text gives 永続 with no prefix.
    return remaining.empty() ? "永続" : Format("残 {0}", remaining);
}

void BattleConditionNode::Init(const BattleConditionInfoDialog::ConditionData& condition) {
    AssetPackResources::GetConditionIcon(condition.type, condition.element, icon_);
    description_->text = condition.description;
    remaining_->text = GetRemainingString(condition.remaining);
}

}  // namespace orsol::battle
