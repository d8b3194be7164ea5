/*
 * Creates the short-lived effects shown over the map and runs their lifetime. Each Create picks a
 * template and goes through Make, which instantiates it in the effect container and passes on the
 * record, if there is one. The caller then calls Show, whose timer sets a flag that a per-frame
 * coroutine watches in order to report the end and remove the node.
 */
#include "screens/map/cell_effects.h"

#include "screens/map/map_registries.h"

namespace Orsol::Map {
namespace {

using Battle = Ref<OrsolResponse::MapMove::Battle>;

// The template must carry a component of type Effect. Without data the fold expands to nothing, so
// effects that have no Init can use it too.
template <class Effect>
Handle<Effect> Make(const MapTemplates::Template& layout, auto... data) {
    const auto effect = layout->Instantiate(MapContainers::Effect())->Get<Effect>();
    (effect->Init(data), ...);
    return effect;
}

}  // namespace

ENGINE_COMPONENT(BossBattleEffect);
ENGINE_COMPONENT(FixedBattleEffect);
ENGINE_COMPONENT(RandomBattleEffect);
ENGINE_COMPONENT(HealingEffect);
ENGINE_COMPONENT(HighHealingEffect);
ENGINE_COMPONENT(DamagingEffect);
ENGINE_COMPONENT(RewardEffect);
ENGINE_COMPONENT(GoldEffect);
ENGINE_COMPONENT(GoalEffect);
ENGINE_COMPONENT(RetireEffect);

void CellEffect::Show(Action finished) {
    isFinished_ = false;
    // The timer merely sets the flag; calling Finish earlier ends the effect by the same path.
    engine::After(duration, {this, &CellEffect::Finish});
    StartRoutine(ShowRoutine(std::move(finished)));
}

Routine CellEffect::ShowRoutine(Action finished) {
    while (!isFinished_) co_await engine::NextFrame();
    // Runs before the node is destroyed, so the callback can still use the effect.
    finished();
    GetNode().Destroy();
}

void HealthEffect::Bind(Fields& f) {
    CellEffect::Bind(f);
    f("value", value_);
}

void HealthEffect::Init(Ref<CellData::Health> health) {
    // Stores the record; this override replaces the base Init, so it has to call it itself.
    CellEffectOf::Init(health);
    // Describe is virtual, so 30 reads +30 for healing and -30 for damage.
    value_->text = Describe(health->value);
}

void RewardEffect::Bind(Fields& f) {
    CellEffect::Bind(f);
    f("icon", icon_);
    f("value", value_);
}

void RewardEffect::Init(Ref<CellData::Reward> reward) {
    CellEffectOf::Init(reward);
    icon_->sprite = MapResources::GetDropItemIcons(int(reward->index));
    value_->text = Format("+{0}", reward->quantity);
    // The quantity shows for gold alone; other drops are told by their icon.
    value_->SetActive(reward->index == orsol::battle::DropItemType::Gold);
}

Handle<BossBattleEffect> BossBattleEffect::Create(Battle data) {
    return Make<BossBattleEffect>(MapTemplates::BossBattleEffect(), data);
}

Handle<FixedBattleEffect> FixedBattleEffect::Create(Battle data) {
    return Make<FixedBattleEffect>(MapTemplates::FixedBattleEffect(), data);
}

Handle<RandomBattleEffect> RandomBattleEffect::Create(Battle data) {
    return Make<RandomBattleEffect>(MapTemplates::RandomBattleEffect(), data);
}

Handle<HealingEffect> HealingEffect::Create(Ref<CellData::Health> data) {
    return Make<HealingEffect>(MapTemplates::HealingEffect(), data);
}

Handle<HighHealingEffect> HighHealingEffect::Create(Ref<CellData::Health> data) {
    return Make<HighHealingEffect>(MapTemplates::HighHealingEffect(), data);
}

Handle<DamagingEffect> DamagingEffect::Create(Ref<CellData::Health> data) {
    return Make<DamagingEffect>(MapTemplates::DamagingEffect(), data);
}

Handle<RewardEffect> RewardEffect::Create(Ref<CellData::Reward> data) {
    return Make<RewardEffect>(MapTemplates::RewardEffect(), data);
}

Handle<GoldEffect> GoldEffect::Create(Ref<CellData::Reward> data) {
    return Make<GoldEffect>(MapTemplates::GoldEffect(), data);
}

Handle<GoalEffect> GoalEffect::Create() { return Make<GoalEffect>(MapTemplates::GoalEffect()); }

Handle<RetireEffect> RetireEffect::Create() { return Make<RetireEffect>(MapTemplates::RetireEffect()); }

}  // namespace Orsol::Map
