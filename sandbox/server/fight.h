#pragma once

#include <random>

#include "data/records/battle.h"
#include "sandbox/server/stages.h"

/// The rules of one wave of a battle. They know nothing of accounts or requests.
namespace sandbox {

using Dice = std::mt19937;
/// From 0 up to but not including `count`.
int Roll(Dice& dice, int count);

ENGINE_ENUM(BossMode, Normal, Overdrive, Break)

// clang-format off

struct MonsterRow {
    RECORD_FIELDS(
        (int, id, "id")
        (std::string, name, "name")
        (Const::Element, element, "element")
        (bool, boss, "boss")
        (int, hp, "hp")  // at level 1
        (int, atk, "atk")
        (int, spd, "spd")
        (List<int>, skills, "skills")
    )
};

struct SkillSlot {
    RECORD_FIELDS(
        (int, id, "id")
        (int, wait, "wait")  // own turns until it is ready
        (int, level, "level", 1)
    )
};

/// A buff, a debuff or an ailment.
struct Affliction {
    RECORD_FIELDS(
        (int, type, "type")
        (float, power, "power")  // percent
        (int, turns, "turns")
    )
};

struct Fighter {
    static constexpr int kFirstEnemy = 10;
    /// Places: the first four are on the field, those up to `kFallen` in reserve.
    static constexpr int kFieldPlaces = 4, kFallen = 10;
    static constexpr int kFullGauge = 10'000;

    bool IsEnemy() const { return index >= kFirstEnemy; }
    bool IsStanding() const { return hp > 0 && (IsEnemy() || place < kFieldPlaces); }
    bool IsLeader() const {
        return rank == R::Battle::Update::Enemy::Type::Boss || rank == R::Battle::Update::Enemy::Type::MidBoss;
    }

    RECORD_FIELDS(
        (int, index, "index")
        (int, place, "place")
        (int, id, "id")  // of the member or the monster
        (int, look, "look")  // the member's costume or the monster's texture
        (bool, spars, "spars")  // a member on the enemies' side
        (int, level, "level", 1)
        (Const::Element, element, "element")
        (R::Battle::Update::Enemy::Type, rank, "rank")
        (int, maxHp, "max_hp")
        (int, hp, "hp")
        (int, atk, "atk")
        (int, spd, "spd")
        (int, gauge, "gauge")
        (RefList<SkillSlot>, skills, "skills")  // the normal attack first
        (RefList<Affliction>, afflictions, "afflictions")
        (int, plannedSlot, "planned_slot")  // what an enemy does next
        (BossMode, mode, "mode")
        (int, modeProgress, "mode_progress")  // HP lost in this mode; in a break, turns taken
        (RefList<RewardRow>, loot, "loot")
        (bool, looted, "looted")
    )
};

struct Fight {
    RECORD_FIELDS(
        (RefList<Fighter>, fighters, "fighters")  // members, then enemies
        (bool, gentle, "gentle")  // no member can fall
    )
};

// clang-format on

using Steps = RefList<R::Battle::Action>;

const RefList<MonsterRow>& Monsters();
const MonsterRow& FindMonster(int monsterId);
/// `costume` carries the member's values as they count in the fight.
Ref<Fighter> MakeMember(int index, const R::UserCostume& costume);
/// Replaces the enemies and deals out the first gauges.
void BeginWave(Fight& fight, const RefList<EnemyRow>& wave, Dice& dice);

/// Absent when there is none.
Ref<Fighter> FighterAt(const Fight& fight, int index);
/// The wave's boss, or else its first enemy.
Ref<Fighter> LeaderOf(const Fight& fight);
std::vector<Ref<Fighter>> Standing(const Fight& fight, bool enemies);
/// Lets time pass until it is somebody's turn.
void RunGauges(Fight& fight);
/// The indices of those who act next, the one whose turn it is first. Empty when nobody stands.
std::vector<int> TurnOrder(const Fight& fight, int count);
/// Percent of the damage: 150 against a weak element, 75 against a strong one.
int ElementRate(Const::Element attack, Const::Element defence);

bool CanUse(const Fighter& member, int slot);
/// Plays the turn of the first in `TurnOrder`. An enemy follows its own plan; a target that does not suit the skill is
/// replaced by one that does.
Steps PlayTurn(Fight& fight, int slot, int target, Dice& dice);
/// Damage from outside the turn order. A fallen boss takes its escort with it.
Steps Wound(Fight& fight, Fighter& enemy, int damage);
/// Brings a fallen escort back, with half its HP.
void Recall(Fighter& escort);
/// The strongest of a type counts, and those that last longer take over after it.
void Afflict(Fighter& fighter, Affliction affliction);
/// Brings the whole party back, with full gauges and every skill ready.
Steps ReviveParty(Fight& fight);
/// What a client that enters now must be shown.
Steps OpeningSteps(const Fight& fight);

Ref<R::Battle::Update> Describe(const Fight& fight);
RefList<R::Battle::Update::Condition> DescribeAfflictions(const Fighter& fighter);
std::string ConditionName(int type);
/// From 0 to 100.
int ShownGauge(const Fighter& fighter);
/// Indexes the five drop counters: items, rare items, costumes, rare costumes, gold.
int DropKind(const RewardRow& reward);
List<int> DropKinds(const Fighter& enemy);

}  // namespace sandbox
