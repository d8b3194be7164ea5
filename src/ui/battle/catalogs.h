#pragma once

#include "data/battle_kinds.h"
#include "engine/ui/ui.h"
#include "ui/widgets/scene_registry.h"

/// Where the panel battle's pieces find their templates, pictures and layers. A scene that shows any of them includes
/// the layout `BattlePanel/Parts/Catalogs`.
namespace orsol::battle {

class BattleTemplates : public SceneRegistry<BattleTemplates> {
public:
    using Template = const engine::Template&;

    static Template Damage() { return *instance->damage_; }
    static Template ConditionText() { return *instance->conditionText_; }
    static Template TeamSelect() { return *instance->teamSelect_; }
    static Template BattleConditionInfoDialog() { return *instance->battleConditionInfoDialog_; }
    static Template BattleInfoDialog() { return *instance->battleInfoDialog_; }
    static Template BattleSettingDialog() { return *instance->battleSettingDialog_; }
    static Template BattleUseSkillDialog() { return *instance->battleUseSkillDialog_; }
    static Template BattleConditionNode() { return *instance->battleConditionNode_; }
    static Template BattleWaveNode() { return *instance->battleWaveNode_; }
    static Template ComboBurst() { return *instance->comboBurst_; }
    static Template TargetCircle() { return *instance->targetCircle_; }
    static Template LightEffect() { return *instance->lightEffect_; }
    /// Absent for what is none of the six elements.
    static Ref<engine::Template> LightEffectDamage(ElementType element);
    static Ref<engine::Template> LightEffectBuff() { return instance->lightEffectBuff_; }
    static Ref<engine::Template> LightEffectDebuff() { return instance->lightEffectDebuff_; }
    static Ref<engine::Template> LightEffectHeal() { return instance->lightEffectHeal_; }

    void Bind(Fields& f) override;

private:
    Ref<engine::Template> damage_, conditionText_, teamSelect_, battleConditionInfoDialog_, battleInfoDialog_,
        battleSettingDialog_, battleUseSkillDialog_, battleConditionNode_, battleWaveNode_, comboBurst_, targetCircle_,
        lightEffect_, lightEffectBuff_, lightEffectDebuff_, lightEffectHeal_;
    std::vector<Ref<engine::Template>> lightEffectDamageElements_;
};

/// The numbers come from the server, so one that a list lacks gives the list's first entry.
class BattleResources : public SceneRegistry<BattleResources> {
public:
    using Picture = Ref<Sprite>;

    static engine::Color GetElementColor(ElementType element) { return Entry(instance->elementColors_, element); }
    static Picture GetMemberElementIcon(ElementType element) { return Entry(instance->memberElementIcons_, element); }
    static Picture GetEnemyElementLargeIcon(ElementType element) {
        return Entry(instance->enemyElementLargeIcons_, element);
    }
    static Picture GetEnemyElementSmallIcon(ElementType element) {
        return Entry(instance->enemyElementSmallIcons_, element);
    }
    static Picture GetEnemyChargeIcon(bool isOn) { return Entry(instance->enemyChargeIcons_, !isOn); }
    static Picture GetIndexIcon(int index) { return Entry(instance->indexIcons_, index); }
    static Picture GetRarityIcon(RarityType rarity) { return Entry(instance->rarityIcons_, rarity); }

    void Bind(Fields& f) override;

private:
    template <class T>
    static T Entry(const std::vector<T>& list, auto number) {
        const auto index = static_cast<std::size_t>(number);
        return list.at(index < list.size() ? index : 0);
    }

    std::vector<engine::Color> elementColors_;
    std::vector<Picture> memberElementIcons_, enemyElementLargeIcons_, enemyElementSmallIcons_, enemyChargeIcons_,
        indexIcons_, rarityIcons_;
};

class BattleContainers : public SceneRegistry<BattleContainers> {
public:
    /// Over the HUD and under the dialogs: for the team window, numbers, labels and light effects.
    static Handle<Node> Popup() { return instance->popup_; }
    /// Empty on the map board.
    static Handle<Node> RushButton() { return instance->rushButton_; }

    void Bind(Fields& f) override;

private:
    Handle<Node> popup_, rushButton_;
};

namespace BattleExtensions {

/// `t` runs from 0 at the curve's first key to 1 at its last.
float ClampedEvaluate(const engine::Curve& curve, float t);

}  // namespace BattleExtensions

}  // namespace orsol::battle
