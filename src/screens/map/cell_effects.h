/*
 * Declares the effects as a small hierarchy: a base with the timed lifetime, a layer that stores a
 * typed record, and leaves that differ in template, duration or text. Init gives an effect its
 * record before Show is called, and Bind connects its fields to the layout.
 */
#pragma once

#include "engine/ui/ui.h"
#include "screens/map/map.h"

/// What a cell's event shows over the board. `Create` puts it there, and `Show` starts its time.
namespace Orsol::Map {

class CellEffect : public Component {
public:
    /// Once its time is up it calls `finished` and destroys itself.
    void Show(Action finished);
    // Raises the flag and no more; the coroutine started by Show notices it and does the cleanup.
    void Finish() { isFinished_ = true; }

    // An override must call this as well, or the duration is no longer bound.
    void Bind(Fields& f) override { f("duration", duration); }

protected:
    float duration = 1;

private:
    Routine ShowRoutine(Action finished);

    bool isFinished_ = false;
};

/// An effect that keeps the record that it tells of.
template <class Data>
class CellEffectOf : public CellEffect {
public:
    Ref<Data> data;

    // An override must call this, or data stays unset.
    virtual void Init(Ref<Data> shown) { data = std::move(shown); }
};

class BossBattleEffect : public CellEffectOf<OrsolResponse::MapMove::Battle> {
public:
    // Set in the constructor, so it is already in place as the default when Bind runs.
    BossBattleEffect() { duration = 3; }
    static Handle<BossBattleEffect> Create(Ref<OrsolResponse::MapMove::Battle> data);
};

class FixedBattleEffect : public CellEffectOf<OrsolResponse::MapMove::Battle> {
public:
    static Handle<FixedBattleEffect> Create(Ref<OrsolResponse::MapMove::Battle> data);
};

class RandomBattleEffect : public CellEffectOf<OrsolResponse::MapMove::Battle> {
public:
    static Handle<RandomBattleEffect> Create(Ref<OrsolResponse::MapMove::Battle> data);
};

// Writes the amount as text; derived effects change the wording through Describe.
class HealthEffect : public CellEffectOf<CellData::Health> {
public:
    void Init(Ref<CellData::Health> health) override;
    void Bind(Fields& f) override;

protected:
    virtual std::string Describe(int value) const { return Format("+{0}", value); }

private:
    Handle<Text> value_;
};

class HealingEffect : public HealthEffect {
public:
    static Handle<HealingEffect> Create(Ref<CellData::Health> data);
};

class HighHealingEffect : public HealthEffect {
public:
    static Handle<HighHealingEffect> Create(Ref<CellData::Health> data);
};

class DamagingEffect : public HealthEffect {
public:
    static Handle<DamagingEffect> Create(Ref<CellData::Health> data);

private:
    // abs keeps a single minus whichever sign the amount has: -20 and 20 both read -20.
    std::string Describe(int value) const override { return Format("-{0}", std::abs(value)); }
};

class RewardEffect : public CellEffectOf<CellData::Reward> {
public:
    static Handle<RewardEffect> Create(Ref<CellData::Reward> data);
    void Init(Ref<CellData::Reward> reward) override;
    void Bind(Fields& f) override;

private:
    Handle<Image> icon_;
    Handle<Text> value_;
};

// Keeps the record but, unlike RewardEffect, writes nothing from it to the screen.
class GoldEffect : public CellEffectOf<CellData::Reward> {
public:
    static Handle<GoldEffect> Create(Ref<CellData::Reward> data);
};

class GoalEffect : public CellEffect {
public:
    static Handle<GoalEffect> Create();
};

class RetireEffect : public CellEffect {
public:
    static Handle<RetireEffect> Create();
};

}  // namespace Orsol::Map
