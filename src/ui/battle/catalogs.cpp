/*
 * Each registry gets its templates, pictures or nodes from the layout through Bind, and its static
 * getters read them through `instance`. The registry must therefore be in the scene and bound
 * before a getter is called.
 */
#include "ui/battle/catalogs.h"

namespace orsol::battle {

ENGINE_COMPONENT(BattleTemplates);
ENGINE_COMPONENT(BattleResources);
ENGINE_COMPONENT(BattleContainers);

void BattleTemplates::Bind(Fields& f) {
    f("damage", damage_);
    f("conditionText", conditionText_);
    f("teamSelect", teamSelect_);
    f("battleConditionInfoDialog", battleConditionInfoDialog_);
    f("battleInfoDialog", battleInfoDialog_);
    f("battleSettingDialog", battleSettingDialog_);
    f("battleUseSkillDialog", battleUseSkillDialog_);
    f("battleConditionNode", battleConditionNode_);
    f("battleWaveNode", battleWaveNode_);
    f("comboBurst", comboBurst_);
    f("targetCircle", targetCircle_);
    f("lightEffect", lightEffect_);
    f("lightEffectDamageElements", lightEffectDamageElements_);
    f("lightEffectBuff", lightEffectBuff_);
    f("lightEffectDebuff", lightEffectDebuff_);
    f("lightEffectHeal", lightEffectHeal_);
}

Ref<engine::Template> BattleTemplates::LightEffectDamage(ElementType element) {
    // Entry 0 of the list belongs to Fire. The subtraction is unsigned, so an element numbered
    // below Fire wraps to a huge index, and the single comparison below turns away values on both
    // sides of the range.
    const auto index = static_cast<std::size_t>(element) - static_cast<std::size_t>(ElementType::Fire);
    const auto& effects = instance->lightEffectDamageElements_;
    return index < effects.size() ? effects[index] : nullptr;
}

void BattleResources::Bind(Fields& f) {
    f("elementColors", elementColors_);
    f("memberElementIcons", memberElementIcons_);
    f("enemyElementLargeIcons", enemyElementLargeIcons_);
    f("enemyElementSmallIcons", enemyElementSmallIcons_);
    f("enemyChargeIcons", enemyChargeIcons_);
    f("indexIcons", indexIcons_);
    f("rarityIcons", rarityIcons_);
}

void BattleContainers::Bind(Fields& f) {
    f("popup", popup_);
    f.Optional("rushButton", rushButton_);
}

// Maps `t` onto the curve's own time span: with keys from 0.5 to 2.5, a `t` of 0.25 reads the
// curve at 1.0, and a `t` of 3 is clamped and reads it at 2.5. The empty check must come first, as
// front() and back() need a key.
float BattleExtensions::ClampedEvaluate(const engine::Curve& curve, float t) {
    if (curve.keys.empty()) return 0;
    return curve.Evaluate(engine::Lerp(curve.keys.front().time, curve.keys.back().time, engine::Clamp01(t)));
}

}  // namespace orsol::battle
