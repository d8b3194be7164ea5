#pragma once

#include "engine/core/enum.h"

/// The battles' enumerations that travel in requests and replies.

namespace orsol::battle2 {

ENGINE_ENUM(SkillType, None = 0, Attack, Heal, Revive, Buff, Debuff, Passive, Palsy = 100, Sleep, Charm)
/// Only the kinds that the client interprets have names; any other is carried as a number into its icon's name.
ENGINE_ENUM(SkillEffectType, None = 0, Palsy = 232, Sleep, Charm)
ENGINE_ENUM(FlyTextType, None = 0, NormalDamage, CriticalDamage, WeakDamage, ResistDamage, Heal, Buff, Debuff, Miss,
            Guard, NoEffect, ModeNormal, ModeOverdrive, ModeBreak)

namespace BattleBeginRequest {
ENGINE_ENUM(BattleType, Begin = 1, Rescue, Resume, MapBegin)
}

}  // namespace orsol::battle2

/// The panel battle starts in the same ways.
namespace BattleBeginRequest = orsol::battle2::BattleBeginRequest;

namespace orsol::battle {

ENGINE_ENUM(ElementType, None = 0, Fire, Water, Earth, Wind, Light, Dark)
ENGINE_ENUM(RarityType, N = 1, R, SR, SSR, UR)
ENGINE_ENUM(ModeType, None = 0, Normal, OverDrive, Break)
ENGINE_ENUM(ConditionType, None = 0, AttackUp, AttackDown, ElementAttackUp, ElementAttackDown, DefenseUp, DefenseDown,
            ElementDefenseUp, ElementDefenseDown, HpRecoveryUp, HpRecoveryDown, SkillDamageUp, SkillDamageDown,
            ConditionResistUp, ConditionResistDown, ConditionSuccessUp, ConditionSuccessDown, DARateUp, DARateDown,
            TARateUp, TARateDown, ModeGaugeDamageUp, ModeGaugeDamageDown, CriticalUp, WeakAttackUp, OverdriveAttackUp,
            BreakAttackUp, Mount, Regeneration, Barrier, Avoidance, AddDamage, DamageCut, Poison, Blind, Palsy, Sleep,
            Charm, Undead, Gravity, AddRushGaugeUp, AddRushGaugeDown, RushGaugeUp = 100, RushGaugeDown, ModeGaugeDamage,
            Clear, Dispel, Slow)
ENGINE_ENUM(ConditionMode, Success = 0, Miss, Guard, NoEffect)
ENGINE_ENUM(DamageType, Heal = 0, Normal, Weak, Critical, Resist, Miss)
/// Indexes the drop counters of `DropItemContainer`.
ENGINE_ENUM(DropItemType, SpecialBox = 0, NormalBox, SpecialItem, NormalItem, Gold)

}  // namespace orsol::battle

namespace MapBeginRequest {
ENGINE_ENUM(RootType, Begin = 1, Resume = 3)
}

namespace MapMoveRequest {
ENGINE_ENUM(MoveType, Top = 1, Left, Bottom, Right)
}

namespace Orsol {

ENGINE_ENUM(DifficultyType, VeryEasy = 0, Easy, Noraml, Hard, VeryHard)
/// The tabs of the raid list.
ENGINE_ENUM(RaidSelectType, Active = 0, Unidentified, History, Search, ActiveEvent)

}  // namespace Orsol
