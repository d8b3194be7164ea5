/*
 * Draws what member and enemy panels share: conditions go into a fixed row of icon slots, and
 * short motions are replayed from their start.
 */
#include "ui/battle/combatant_panel.h"

#include "app/asset_pack_resources.h"
#include "ui/costume/icons.h"

namespace orsol::battle {

ENGINE_COMPONENT_AS(ConditionIcon, "PanelConditionIcon");

void ConditionIcon::Set(ConditionType type, ElementType element) {
    AssetPackResources::GetConditionIcon(type, element, ReplacePicture(icon_));
}

void CombatantPanel::Bind(Fields& f) {
    f("index", index_);
    f("hpGauge", hpGauge_);
    f.Optional("conditionIcons", conditionIcons_);
    f.Optional("actionMotion", actionMotion_);
    f.Optional("hitMotion", hitMotion_);
}

// A pair of type and element that has been drawn is skipped when it comes again: conditions A, B,
// A on three slots fill two and clear the third. Once the slots are used up, further conditions
// are not drawn.
void CombatantPanel::ShowConditions(const CombatantStatus& status) {
    std::set<std::pair<ConditionType, ElementType>> shown;
    auto slot = conditionIcons_.begin();
    for (const auto& condition : status.Conditions)
        if (slot != conditionIcons_.end() && shown.emplace(condition->type, condition->element).second)
            (*slot++)->Set(condition->type, condition->element);
    for (; slot != conditionIcons_.end(); ++slot) (*slot)->Clear();
}

void CombatantPanel::Play(const Handle<engine::Tweener>& motion) {
    if (motion) motion->Restart();
}

}  // namespace orsol::battle
