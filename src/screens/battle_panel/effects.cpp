/*
 * Shows the short-lived marks of a hit: floating numbers and condition texts, flashes and the
 * burst glow. Creators instantiate a template under a layer of BattleContainers, fill it in and
 * start its life. FloatingMark::Play drives the two marks through their Animate overrides and then
 * destroys them, flashes go by a timer, and the burst glow waits for someone to call Finish.
 */
#include "screens/battle_panel/effects.h"

#include "app/asset_pack_resources.h"
#include "ui/battle/catalogs.h"

namespace orsol::battle {
namespace {

using BattleExtensions::ClampedEvaluate;

constexpr float kLightSeconds = 2;

template <class T>
Handle<T> Place(const engine::Template& layout, Vec2 position) {
    const auto node = layout.Instantiate(BattleContainers::Popup());
    node->GetRect().SetAnchoredPosition(position);
    return node->Get<T>();
}

}  // namespace

ENGINE_COMPONENT_AS(Damage, "PanelDamage");
ENGINE_COMPONENT(ConditionText);
ENGINE_COMPONENT(LightEffect);
ENGINE_COMPONENT(ComboBurst);

Routine FloatingMark::Play(float seconds) {
    // The time is tested before each step, so with 1 second and frames of 0.4 seconds Animate gets
    // 0, 0.4 and 0.8, and the call after the loop adds the exact 1. With seconds at 0 the loop is
    // skipped, and so is its division.
    for (float elapsed = 0; elapsed < seconds; elapsed += engine::Time::Delta()) {
        Animate(elapsed / seconds);
        co_await engine::NextFrame();
    }
    Animate(1);
    // Leaves the end state up for one frame before the node is destroyed.
    co_await engine::NextFrame();
    Finish();
}

void Damage::AnimationGroup::Bind(Fields& f) {
    f("posY", posY);
    f("scaling", scale);
    f("alpha", alpha);
}

void Damage::Bind(Fields& f) {
    f("group", group_);
    f("value", value_);
    f("weak", weak_);
    f("critical", critical_);
    f("miss", miss_);
    f("animationDuration", animationDuration_);
    f("normalAnimation", normalAnimation_);
    f("weakAnimation", weakAnimation_);
    f("resistAnimation", resistAnimation_);
}

Handle<Damage> Damage::Create(DamageType type, ElementType element, int value, Vec2 position) {
    const auto number = Place<Damage>(BattleTemplates::Damage(), position);
    number->Init(type, element, value);
    return number;
}

void Damage::Init(DamageType type, ElementType element, int value) {
    using enum DamageType;
    value_->text = std::to_string(value);
    value_->color = BattleResources::GetElementColor(element);
    value_->SetActive(type != Miss);
    weak_->SetActive(type == Weak);
    critical_->SetActive(type == Critical);
    miss_->SetActive(type == Miss);
    // Must be chosen before Play starts, as Animate reads it from the first step on. Weak and
    // critical hits share one set of curves; healing and misses fall through to the normal one.
    playing_ = type == Resist ? resistAnimation_ : type == Weak || type == Critical ? weakAnimation_ : normalAnimation_;
    StartRoutine(Play(animationDuration_));
}

void Damage::Animate(float t) {
    const float scale = ClampedEvaluate(playing_.scale, t);
    group_->SetLocalPosition({group_->LocalPosition().x, ClampedEvaluate(playing_.posY, t), 0});
    group_->SetLocalScale({scale, scale, 1});
    value_->color.a = weak_->color.a = miss_->color.a = ClampedEvaluate(playing_.alpha, t);
}

void ConditionText::Bind(Fields& f) {
    f("duration", duration_);
    f("alpha", alpha_);
    f("graphics", graphics_);
    f("success", success_);
    f("icon", icon_);
    f("message", message_);
    f("miss", miss_);
    f("guard", guard_);
    f("noEffect", noEffect_);
    f("buffColor", buffColor_);
    f("debuffColor", debuffColor_);
}

Handle<ConditionText> ConditionText::Create(ConditionMode mode, ConditionType type, bool isBuff, ElementType element,
                                            const std::string& text, Vec2 position) {
    const auto label = Place<ConditionText>(BattleTemplates::ConditionText(), position);
    label->success_->SetActive(mode == ConditionMode::Success);
    label->miss_->SetActive(mode == ConditionMode::Miss);
    label->guard_->SetActive(mode == ConditionMode::Guard);
    label->noEffect_->SetActive(mode == ConditionMode::NoEffect);
    // The other modes show a fixed node alone, so type, element, isBuff and text play no part in
    // them.
    if (mode == ConditionMode::Success) {
        AssetPackResources::GetConditionIcon(type, element, label->icon_);
        label->message_->text = text;
        label->message_->color = isBuff ? label->buffColor_ : label->debuffColor_;
    }
    label->StartRoutine(label->Play(label->duration_));
    return label;
}

void ConditionText::Animate(float t) {
    for (const auto& graphic : graphics_) graphic->color.a = ClampedEvaluate(alpha_, t);
}

Handle<LightEffect> LightEffect::Create(DamageType type, ElementType element, Vec2 position) {
    // Healing is settled before the element is looked at, so its flash does not depend on it. A
    // miss passes null on, which Spawn turns into a null handle.
    if (type == DamageType::Heal) return Spawn(BattleTemplates::LightEffectHeal(), position);
    return Spawn(type == DamageType::Miss ? nullptr : BattleTemplates::LightEffectDamage(element), position);
}

Handle<LightEffect> LightEffect::Create(bool isBuff, Vec2 position) {
    return Spawn(isBuff ? BattleTemplates::LightEffectBuff() : BattleTemplates::LightEffectDebuff(), position);
}

Handle<LightEffect> LightEffect::Spawn(const Ref<engine::Template>& effect, Vec2 position) {
    // Leaving before Place keeps an empty node out of the popup layer; callers have to expect the
    // null handle.
    if (!effect) return nullptr;
    const auto light = Place<LightEffect>(BattleTemplates::LightEffect(), position);
    effect->Instantiate(light->GetNode());
    engine::After(kLightSeconds, {light.Get(), &LightEffect::Finish});
    return light;
}

Handle<ComboBurst> ComboBurst::Create() {
    return BattleTemplates::ComboBurst().Instantiate(BattleContainers::RushButton())->Get<ComboBurst>();
}

}  // namespace orsol::battle
