/*
 * Carries a fight through one turn, or through damage and revival from outside the turn order, and
 * records the outcome as steps for the client. `Scribe` changes the fighters and writes the steps;
 * `Turn` builds on it for the one fighter whose turn it is, picks the targets, applies the skill
 * and plans an enemy's next move. A step copies HP, gauge and conditions as they are when it is
 * written, so it must follow the change it shows. Losing all HP does not take a fighter off the
 * field: `Bury` does, and in a turn reserves, boss modes and gauges follow in that order.
 */
#include "sandbox/server/fight.h"

namespace sandbox {
namespace {

using orsol::battle2::FlyTextType;
using orsol::battle2::SkillType;
using Step = R::Battle::Action;
using Fighters = std::vector<Ref<Fighter>>;

/// Types of conditions.json.
constexpr int kAttackUp = 101, kDefenceUp = 103, kAttackDown = 201, kDefenceDown = 203;
// Palsy, sleep and confusion must stay a closed range without poison in it, for `Enchant` tests
// from `kPalsy` to `kConfusion` to find what a boss resists.
constexpr int kPoison = 230, kPalsy = 232, kSleep = 233, kConfusion = 234;

/// The scripts "Battle2/Effect<n>" that are played on a target. A hit adds its element.
constexpr int kHitEffect = 100, kHealEffect = 110, kReviveEffect = 111, kBuffEffect = 112, kDebuffEffect = 113,
              kPoisonEffect = 114;

/// Percentages.
constexpr int kMissChance = 4, kGuardChance = 15, kCriticalChance = 10, kEnemySkillChance = 40;
constexpr int kCriticalRate = 150, kModeRate = 130, kHpPerMode = 25, kPowerPerLevel = 5;
// Counted in the boss's own turns, while the other two modes end by lost HP.
constexpr int kBreakTurns = 2;

const SkillRow& RowOf(const SkillSlot& slot) { return Master::Get().Skill(slot.id); }
SkillType TypeOf(const SkillRow& skill) { return static_cast<SkillType>(skill.type); }
int Percent(int value, float rate) { return engine::ToInt(double{rate} * value / 100); }

/// At its level. No whole number, for a level counts in a small power too.
float PowerOf(const SkillSlot& slot) {
    // Power 25 at level 2 gives 25 * 105 / 100 = 26.25, and at level 1 it stays 25.
    return static_cast<float>(RowOf(slot).power * (100 + kPowerPerLevel * (slot.level - 1))) / 100;
}

/// The one that counts: see `Afflict`.
Ref<Affliction> Having(const Fighter& fighter, int type) {
    // `Afflict` keeps the list sorted with the greatest power first, so the first match is the
    // strongest of its type.
    return fighter.afflictions.Find([=](const auto& affliction) { return affliction->type == type; });
}

/// The strength of a condition, together with that of the passive skills that give it for good.
float PowerOf(const Fighter& fighter, int type) {
    // Passive skills add to the strongest affliction instead of competing with it, and each counts
    // at its own level. Without either the result is 0, which leaves the callers' percentages
    // unchanged.
    const auto affliction = Having(fighter, type);
    float power = affliction ? affliction->power : 0;
    for (const auto& slot : fighter.skills)
        if (const SkillRow& skill = RowOf(*slot); TypeOf(skill) == SkillType::Passive && skill.effect == type)
            power += PowerOf(*slot);
    return power;
}

int AttackOf(const Fighter& fighter) {
    // Up and down are added before they are applied: attack 1000 with 30 up and 10 down gives
    // 1200. Overdrive then multiplies that result, to 1560.
    const int atk = Percent(fighter.atk, 100 + PowerOf(fighter, kAttackUp) - PowerOf(fighter, kAttackDown));
    return fighter.mode == BossMode::Overdrive ? Percent(atk, kModeRate) : atk;
}

// When several apply, palsy is shown before sleep and sleep before confusion. Any one of them
// costs the whole turn.
std::optional<SkillType> Hindrance(const Fighter& fighter) {
    if (Having(fighter, kPalsy)) return SkillType::Palsy;
    if (Having(fighter, kSleep)) return SkillType::Sleep;
    if (Having(fighter, kConfusion)) return SkillType::Charm;
    return std::nullopt;
}

/// Changes a fight and writes down the steps that show it.
class Scribe {
public:
    explicit Scribe(Fight& fight) : fight_(fight) {}

    // The reference stays good while later steps are added, because the list holds references to
    // steps and not the steps themselves.
    Step& Add(Step::Type type, int actor = 0) {
        const auto step = steps.AddNew();
        step->type = type;
        step->index = actor;
        return *step;
    }

    /// Shows the fighter as it is now.
    static Step::Target& Mention(Step& step, const Fighter& fighter, int value = 0, FlyTextType text = {},
                                 int number = 0, const std::string& message = "") {
        const auto target = step.targets.AddNew();
        target->index = fighter.index;
        target->value = value;
        target->hp = fighter.hp;
        target->gauge = ShownGauge(fighter);
        target->conditions = DescribeAfflictions(fighter);
        if (text != FlyTextType::None)
            target->flyText = MakeRef<Step::Target::FlyText>(Step::Target::FlyText{text, number, message});
        return *target;
    }

    // Only lowers the HP; callers go on to `Bury`, which clears the field. Progress grows by the
    // full damage, even beyond the HP that was left. In a break it counts turns instead, so damage
    // must not be added there.
    void Harm(Fighter& fighter, int damage) {
        fighter.hp = std::max(fighter.hp - damage, fight_.gentle && !fighter.IsEnemy() ? 1 : 0);
        if (fighter.mode != BossMode::Break) fighter.modeProgress += damage;
    }

    void ShowMode(const Fighter& boss) {
        // Indexed by the value of `BossMode`, so the order here must follow that enumeration.
        constexpr std::array kTexts{FlyTextType::ModeNormal, FlyTextType::ModeOverdrive, FlyTextType::ModeBreak};
        Mention(Add(Step::Type::ChangeMode), boss, 0, kTexts.at(static_cast<std::size_t>(boss.mode)));
    }

    void Arrive(Fighter& fighter, int place) {
        fighter.place = place;
        // Arrivals in a row share one step, so that the client shows them together. Any other step
        // in between starts a new one.
        if (steps.empty() || steps.back()->type != Step::Type::Arrival) Add(Step::Type::Arrival);
        Mention(*steps.back(), fighter, place);
    }

    /// Takes those without HP off the field.
    void Bury() {
        // `LeaderOf` falls back to an ordinary enemy, hence the test for a real leader. The escort
        // loses its HP before the fallen are gathered, and so dies in the same step as its boss.
        if (const auto boss = LeaderOf(fight_); boss->IsLeader() && boss->hp == 0)
            for (const auto& escort : Standing(fight_, true)) escort->hp = 0;
        // A place below `kFallen` means that the death has not been shown yet. Moving the fighter
        // beyond it keeps a later call from reporting the same death again.
        const auto fallen =
            fight_.fighters.Where([](auto& one) { return one->hp == 0 && one->place < Fighter::kFallen; });
        if (fallen.empty()) return;
        Step& death = Add(Step::Type::Dead);
        for (const auto& fighter : fallen) {
            // Member 3 goes to place 13 and enemy 12 to place 12. Nobody on either side keeps a
            // place on the field or in reserve.
            fighter->place = Fighter::kFallen + fighter->index % Fighter::kFirstEnemy;
            fighter->afflictions.clear();
            fighter->gauge = 0;
            fighter->mode = BossMode::Normal;
            Mention(death, *fighter, fighter->place);
        }
        // Drops follow the one step that holds all deaths. `looted` outlives a recall, so an
        // escort that falls a second time drops nothing more.
        for (const auto& fighter : fallen)
            if (!std::exchange(fighter->looted, true) && !fighter->loot.empty())
                Mention(Add(Step::Type::ItemDrop), *fighter).items = DropKinds(*fighter);
    }

    /// Members in reserve take the free places.
    void FillPlaces() {
        for (int place = 0; place < Fighter::kFieldPlaces; ++place) {
            if (std::ranges::count(Standing(fight_, false), place, [](const auto& one) { return one->place; }))
                continue;
            // An enemy with HP always counts as standing, so only members can be found here. The
            // first in the fight's order goes first, and the place stays empty when nobody is
            // left.
            if (const auto reserve = fight_.fighters.Find([](auto& one) { return one->hp > 0 && !one->IsStanding(); }))
                Arrive(*reserve, place);
        }
    }

    /// A boss goes into overdrive after heavy losses, and breaks after more.
    void ShiftMode(Fighter& boss) {
        // With 8000 HP at most, a boss changes mode after losing 2000 in the current one. Damage
        // from `Wound` counts too, but takes effect only at the end of the next turn, since
        // `Wound` does not call this.
        const int needed = boss.mode == BossMode::Break ? kBreakTurns : Percent(boss.maxHp, kHpPerMode);
        if (!boss.IsLeader() || boss.hp == 0 || boss.modeProgress < needed) return;
        // What was lost beyond the threshold is dropped, so one huge hit moves the boss on by a
        // single mode.
        boss.modeProgress = 0;
        // Runs in a circle: normal, overdrive, break, and normal again.
        boss.mode = static_cast<BossMode>((static_cast<int>(boss.mode) + 1) % 3);
        ShowMode(boss);
        if (boss.mode == BossMode::Overdrive) RecallEscort();
        if (boss.mode != BossMode::Break) return;
        boss.gauge = 0;
        Mention(Add(Step::Type::React), boss, kDebuffEffect, FlyTextType::Debuff, 0, "行動ゲージダウン");
    }

    Steps steps = kEmptyList;

private:
    void RecallEscort() {
        for (const auto& escort : fight_.fighters) {
            // The boss itself is passed over because `ShiftMode` has made sure that it still has
            // HP.
            if (!escort->IsEnemy() || escort->hp > 0) continue;
            Recall(*escort);
            Arrive(*escort, escort->place);
        }
    }

    Fight& fight_;
};

class Turn : Scribe {
public:
    // The actor is fixed here, before `Play` empties the gauge that brought its turn. `at` throws
    // when nobody stands.
    Turn(Fight& fight, Dice& dice)
        : Scribe(fight), fight_(fight), dice_(dice), actor_(FighterAt(fight, TurnOrder(fight, 1).at(0))) {}

    Steps Play(int slot, int target) {
        actor_->gauge = 0;
        // Counted down before the skill is used, so a wait set in this turn stays whole. A skill
        // with a recast of 3 is followed by three turns of its owner without it.
        for (const auto& skill : actor_->skills) skill->wait = std::max(skill->wait - 1, 0);
        const auto boss = LeaderOf(fight_);
        // Holds on to the afflictions from before the action. A buff that the actor now gives
        // itself is not among them and keeps its full number of turns.
        const std::vector<Ref<Affliction>> older = actor_->afflictions;

        // A hindered fighter only shows a motion without targets. Its waits and afflictions still
        // run down, so the hindrance comes to an end.
        if (const auto hindrance = Hindrance(*actor_))
            Add(Step::Type::Motion, actor_->index).skillType = *hindrance;
        else
            Use(*actor_->skills.at(actor_->IsEnemy() ? actor_->plannedSlot : slot), target);

        // Poison strikes before the countdown, so an affliction with one turn left still has its
        // effect in this turn.
        SufferPoison();
        for (const auto& affliction : older) --affliction->turns;
        actor_->afflictions.RemoveIf([](const auto& affliction) { return affliction->turns <= 0; });
        if (actor_->mode == BossMode::Break) ++actor_->modeProgress;
        // Planned after the waits were counted down and the skill used, so that `CanUse` sees the
        // state in which the next turn begins.
        if (actor_->IsEnemy()) Plan();

        // Deaths must be shown before reserves take the places. The mode comes after them, so that
        // escorts who fell in this very turn can be recalled, and before the gauges run, because a
        // break empties the boss's gauge.
        Bury();
        FillPlaces();
        ShiftMode(*boss);
        RunGauges(fight_);
        return steps;
    }

private:
    bool Chance(int percent) { return Roll(dice_, 100) < percent; }

    void Plan() {
        // Slot 0 is the normal attack and is never rolled. If the rolled skill is not ready, the
        // enemy falls back on the normal attack instead of trying another.
        const int slot = 1 + Roll(dice_, actor_->skills.size() - 1);
        actor_->plannedSlot = Chance(kEnemySkillChance) && CanUse(*actor_, slot) ? slot : 0;
    }

    Fighters TargetsOf(const SkillRow& skill, int wanted) {
        if (skill.target == "self") return {actor_};
        // Friend and foe are seen from the actor: for an enemy, a hostile skill aims at members.
        // The ending "ies" covers both "enemies" and "allies".
        const bool hostile = skill.target.starts_with("enem");
        const Fighters side = TypeOf(skill) == SkillType::Revive
                                  ? fight_.fighters.Where([](auto& one) { return !one->IsEnemy() && one->hp == 0; })
                                  : Standing(fight_, hostile != actor_->IsEnemy());
        // With nobody to aim at, the empty list is returned, and the skill is played without
        // effect.
        if (skill.target.ends_with("ies") || side.empty()) return side;
        if (actor_->IsEnemy()) return {side[Roll(dice_, static_cast<int>(side.size()))]};
        if (const auto chosen = FighterAt(fight_, wanted); std::ranges::count(side, chosen)) return {chosen};
        // Stands in for an unsuitable choice: the foe with the least HP, but the ally with the
        // smallest share of it. A healer prefers 300 of 1000 HP, 30 percent, to 250 of 500, 50
        // percent.
        const auto need = [&](const Ref<Fighter>& one) { return hostile ? one->hp : one->hp * 100 / one->maxHp; };
        return {std::ranges::min(side, {}, need)};
    }

    void Use(SkillSlot& slot, int wanted) {
        const SkillRow& skill = RowOf(slot);
        const float power = PowerOf(slot);
        slot.wait = skill.recast;
        // A skill without an element of its own takes that of its user.
        const auto element = skill.element != 0 ? static_cast<Const::Element>(skill.element) : actor_->element;
        for (const auto type : {Step::Type::Motion, Step::Type::Effect}) {
            Step& step = Add(type, actor_->index);
            step.skillType = TypeOf(skill);
            step.element = element;
        }
        // The motion step stays without targets; whatever the skill does is shown in the effect
        // step.
        Step& effect = *steps.back();
        if (skill.target == "enemies" && effect.skillType == SkillType::Attack) effect.effectId = skill.element;
        for (const auto& target : TargetsOf(skill, wanted)) {
            if (effect.skillType == SkillType::Attack)
                Strike(effect, skill, power, *target);
            else if (effect.skillType == SkillType::Heal || effect.skillType == SkillType::Revive)
                Mend(effect, power, *target);
            else
                Enchant(effect, skill, power, *target);
        }
    }

    void Strike(Step& effect, const SkillRow& skill, float power, Fighter& target) {
        // Only skills without a recast can miss. Guarding needs a defence buff as an affliction, a
        // passive skill is not enough.
        if (skill.recast == 0 && Chance(kMissChance)) return void(Mention(effect, target, 0, FlyTextType::Miss));
        if (Having(target, kDefenceUp) && Chance(kGuardChance))
            return void(Mention(effect, target, 0, FlyTextType::Guard));

        const int elementRate = ElementRate(effect.element, target.element);
        const bool critical = Chance(kCriticalChance);
        const float exposure = 100 - PowerOf(target, kDefenceUp) + PowerOf(target, kDefenceDown);
        // Attack 1000 with power 120 against 20 percent more defence gives 1200, then 960. A weak
        // element makes it 1440, an even spread leaves it, a critical hit makes it 2160 and a
        // break 2808. The floor of 1 in the loop also catches an exposure of zero or less.
        int damage = Percent(Percent(AttackOf(*actor_), power), exposure);
        for (const int rate : {elementRate, 95 + Roll(dice_, 11), critical ? kCriticalRate : 100,
                               target.mode == BossMode::Break ? kModeRate : 100})
            damage = std::max(Percent(damage, rate), 1);
        Harm(target, damage);
        // A hit wakes the target. A miss or a guard has returned earlier and lets it sleep on.
        target.afflictions.RemoveIf([](const auto& affliction) { return affliction->type == kSleep; });

        const FlyTextType text = critical            ? FlyTextType::CriticalDamage
                                 : elementRate > 100 ? FlyTextType::WeakDamage
                                 : elementRate < 100 ? FlyTextType::ResistDamage
                                                     : FlyTextType::NormalDamage;
        Mention(effect, target, kHitEffect + static_cast<int>(effect.element), text, damage);
    }

    void Mend(Step& effect, float power, Fighter& target) {
        const bool revives = target.hp == 0;
        // Revival restores a share of the target's own HP, while healing follows the healer's
        // plain attack, without buffs or overdrive. The amount shown may exceed what was gained,
        // for the HP stops at its maximum.
        const int amount = std::max(Percent(revives ? target.maxHp : actor_->atk, power), 1);
        target.hp = std::min(target.hp + amount, target.maxHp);
        // The revived wait in reserve, member 2 at place 6, until `FillPlaces` finds them a free
        // place at the end of the turn.
        if (revives) target.place = Fighter::kFieldPlaces + target.index;
        Mention(effect, target, revives ? kReviveEffect : kHealEffect, FlyTextType::Heal, amount);
    }

    void Enchant(Step& effect, const SkillRow& skill, float power, Fighter& target) {
        // Bosses resist what would cost them a turn, but can be poisoned and weakened.
        if (target.IsLeader() && skill.effect >= kPalsy && skill.effect <= kConfusion)
            return void(Mention(effect, target, 0, FlyTextType::NoEffect));
        Afflict(target, {skill.effect, power, skill.turns});
        const bool helps = effect.skillType == SkillType::Buff;
        Mention(effect, target, helps ? kBuffEffect : kDebuffEffect, helps ? FlyTextType::Buff : FlyTextType::Debuff, 0,
                ConditionName(skill.effect));
    }

    /// Poison never takes the last point.
    void SufferPoison() {
        // With 2000 HP at most and a power of 10 it takes 200, but only 149 from a fighter with
        // 150 left. At 1 HP nothing happens. On a boss this loss counts towards its next mode.
        const int damage = std::min(Percent(actor_->maxHp, PowerOf(*actor_, kPoison)), actor_->hp - 1);
        if (damage <= 0) return;
        Harm(*actor_, damage);
        Mention(Add(Step::Type::Effect, actor_->index), *actor_, kPoisonEffect, FlyTextType::NormalDamage, damage);
    }

    Fight& fight_;
    Dice& dice_;
    Ref<Fighter> actor_;
};

}  // namespace

// `Plan` relies on this for enemies. `PlayTurn` does not ask it, so whoever passes a member's slot
// must do so first.
bool CanUse(const Fighter& fighter, int slot) {
    if (slot < 0 || slot >= fighter.skills.size()) return false;
    return fighter.skills[slot]->wait == 0 && TypeOf(RowOf(*fighter.skills[slot])) != SkillType::Passive;
}

Steps PlayTurn(Fight& fight, int slot, int target, Dice& dice) { return Turn(fight, dice).Play(slot, target); }

// The steps hold only deaths and drops, so they are empty when nobody falls. Gauges and modes are
// left to the next turn.
Steps Wound(Fight& fight, Fighter& enemy, int damage) {
    Scribe scribe(fight);
    scribe.Harm(enemy, damage);
    scribe.Bury();
    return scribe.steps;
}

void Recall(Fighter& escort) {
    // Enemy 12 with 1001 HP at most returns to place 2 with 500.
    escort.hp = escort.maxHp / 2;
    escort.place = escort.index - Fighter::kFirstEnemy;
}

void Afflict(Fighter& fighter, Affliction affliction) {
    // An older one goes only if it is neither stronger nor longer. With 20 percent for 5 turns, a
    // new 30 percent for 2 turns joins it; after those the 20 percent counts for the remaining 3.
    fighter.afflictions.RemoveIf([&](const auto& older) {
        return older->type == affliction.type && older->power <= affliction.power && older->turns <= affliction.turns;
    });
    fighter.afflictions.push_back(MakeRef<Affliction>(affliction));
    // `Having` takes the first match, so this order decides which one counts.
    std::ranges::stable_sort(fighter.afflictions, std::greater(), [](const auto& one) { return one->power; });
}

Steps ReviveParty(Fight& fight) {
    for (const auto& member : fight.fighters) {
        if (member->IsEnemy()) continue;
        member->hp = member->maxHp;
        member->gauge = Fighter::kFullGauge;
        // Those still standing go into reserve too, so `FillPlaces` lines the party up afresh in
        // its original order.
        member->place = Fighter::kFieldPlaces + member->index;
        for (const auto& skill : member->skills) skill->wait = 0;
    }
    // One point short of full, so that no enemy's gauge equals those of the revived members.
    for (const auto& enemy : Standing(fight, true)) enemy->gauge = std::min(enemy->gauge, Fighter::kFullGauge - 1);
    Scribe scribe(fight);
    scribe.FillPlaces();
    return scribe.steps;
}

Steps OpeningSteps(const Fight& fight) {
    // `Scribe` asks for a fight that it may change, hence the copy. `ShowMode` itself only writes
    // a step.
    Fight unchanged = fight;
    Scribe scribe(unchanged);
    if (const auto boss = LeaderOf(fight); boss->mode != BossMode::Normal) scribe.ShowMode(*boss);
    return scribe.steps;
}

}  // namespace sandbox
