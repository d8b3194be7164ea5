#pragma once

#include "data/battle_kinds.h"
#include "data/records/reply.h"

// clang-format off

/// An accessory worn by a member of the panel battle.
struct OrsolResponse::EquippedAccessories {
    RECORD_FIELDS(
        (int, accessoriesId, "accessories_id")
        (int, equippedFlag, "equipped_flag")  // 1 = worn
    )
};

/// A status effect in the panel battle.
struct OrsolResponse::BattleCondition {
    RECORD_FIELDS(
        (int, iconId, "icon_id")
        (std::string, name, "name")
        (orsol::battle::ConditionType, type, "type")
        (orsol::battle::ElementType, element, "element")
        (std::string, description, "description")
        (int, remaining, "remaining")
        (bool, turnFlag, "turn_flag")
        (std::string, text, "text")
    )
};

/// A skill of a panel-battle member.
struct OrsolResponse::BattleSkill {
    ENGINE_MEMBER_ENUM(Type, Other = 0, SelfHeal = 1, AllHeal = 2)

    RECORD_FIELDS(
        (int, iconId, "icon_id")
        (int, recast, "recast")
        (int, turn, "turn")
        (std::string, time, "time")
        (std::string, name, "name")
        (std::string, description, "description")
        (Type, type, "type")
    )
};

/// A party member of the panel battle.
struct OrsolResponse::BattleMember {
    RECORD_FIELDS(
        (int, charaId, "chara_id")
        (int, equippedModelCostumeId, "model_id")
        (int, iconId, "icon_id")
        (RefList<EquippedAccessories>, equipedAccessoriesList, "accessories")
        (orsol::battle::ElementType, element, "element")
        (orsol::battle::RarityType, rarity, "rarity")
        (int, maxHp, "max_hp")
        (int, curHp, "cur_hp")
        (int, baseAtk, "base_atk")
        (Ref<BattleSkill>, skill0, "skill_0")
        (Ref<BattleSkill>, skill1, "skill_1")
        (Ref<BattleSkill>, skill2, "skill_2")
        (RefList<BattleCondition>, conditions, "conditions")
    )
};

/// An enemy of the panel battle.
struct OrsolResponse::BattleEnemy {
    RECORD_FIELDS(
        (int, enemyId, "enemy_id")
        (int, modelId, "model_id")
        (int, textureId, "texture_id")
        (int, bossMotionFlag, "boss_motion_flag")
        (std::string, name, "name")
        (orsol::battle::ElementType, element, "element")
        (int, maxHp, "max_hp")
        (int, curHp, "cur_hp")
        (orsol::battle::ModeType, mode, "mode")
        (int, maxModeGauge, "max_mode_gauge")
        (int, curModeGauge, "cur_mode_gauge")
        (int, maxCharge, "max_charge")
        (int, curCharge, "cur_charge")
        (RefList<BattleCondition>, conditions, "conditions")
    )
};

/// One enemy wave of a panel battle or map board.
struct OrsolResponse::BattleWave {
    RECORD_FIELDS(
        (std::string, title, "title")
        (RefList<BattleEnemy>, enemies, "enemies")
    )
};

/// One team of a panel battle or map board.
struct OrsolResponse::BattleTeam {
    RECORD_FIELDS(
        (RefList<BattleMember>, members, "members")
    )
};

/// The panel-battle turn reply.
struct OrsolResponse::BattleCommand {
    struct Begin;
    struct Detail;
    struct End;

    RECORD_FIELDS(
        (Ref<Begin>, begin, "begin")  // state at the start of the turn
        (RefList<Detail>, details, "details")  // events of the turn, in order
        (Ref<End>, end, "end")  // state at the end of the turn
    )
};

/// The panel-battle start reply.
struct OrsolResponse::BattleBegin {
    ENGINE_MEMBER_ENUM(Status, InBattle = 0, Win = 1, Lose = 2)
    ENGINE_MEMBER_ENUM(BossType, None = 0, NoEffect = 1, WithEffect = 2)

    RECORD_FIELDS(
        (Status, status, "status")
        (std::string, battleId, "battle_id")
        (std::string, questName, "quest_name")
        (std::string, stageName, "stage_name")
        (std::string, bgmName, "bgm_name")
        (std::string, bgName, "bg_name")
        (bool, isMulti, "is_multi")
        (int, teamIndex, "team_index")
        (int, waveTotal, "wave_total")
        (int, waveCount, "wave_count")
        (int, rushGauge, "rush_gauge")
        (int, arrivalScirpt, "arrival_scirpt")
        (bool, isFirst, "is_first")
        (BossType, bossType, "boss_type")
        (RefList<BattleMember>, members, "members")
        (RefList<BattleEnemy>, enemies, "enemies")  // enemies of the current wave
        (List<int>, dropItems, "drop_items")
        (bool, isTutorial, "is_tutorial")
        (int, teamCount, "team_count")
        (bool, hasContinueLimit, "has_continue_limit")
        (int, remainingContinueCount, "remaining_continue_count")
        (Ref<BattleCommand::End>, continued, "continued")  // end-of-turn state of a continued battle
        (std::string, passphrase, "passphrase")  // join code of the raid
    )
};

/// State at the start of a panel-battle turn.
struct OrsolResponse::BattleCommand::Begin {
    RECORD_FIELDS(
        (int, turn, "turn")
        (RefList<BattleMember>, members, "members")
        (RefList<BattleEnemy>, enemies, "enemies")
    )
};

/// One event of a panel-battle turn.
struct OrsolResponse::BattleCommand::Detail {
    struct Action;
    ENGINE_MEMBER_ENUM(Type, Hook = 0, Rush = 1, MemberAttack = 2, MemberSkill = 3, EnemyAttack = 4, EnemySkill = 5,
                       MemberTurn = 6, EnemyTurn = 7, EnemyOverdrive = 8, EnemyBreak = 9, EnemyBreakEnd = 10,
                       OverTime = 11, MemberPalsy = 12, EnemyPalsy = 13, MemberSleep = 14, EnemySleep = 15,
                       MemberCharm = 16, EnemyCharm = 17, MemberTurnEnd = 18, EnemyTurnEnd = 19, EnemyTrigger = 20)

    RECORD_FIELDS(
        (Type, type, "type")
        (int, charaId, "chara_id")
        (int, modelId, "model_id")
        (int, skillId, "skill_id")
        (int, index, "index")
        (RefList<Action>, actions, "actions")  // effects, in order
        (int, addRushGauge, "add_rush_gauge")
        (std::string, messageTitle, "message_title")
        (std::string, message, "message")
    )
};

/// One effect of a panel-battle event.
struct OrsolResponse::BattleCommand::Detail::Action {
    struct Health;
    struct Condition;
    ENGINE_MEMBER_ENUM(Type, Damage = 1, Heal = 2, Buff = 3, Debuff = 4, Dead = 5)
    ENGINE_MEMBER_ENUM(TargetType, Member = 1, Enemy = 2)

    RECORD_FIELDS(
        (Type, type, "type")
        (TargetType, targetType, "target_type")
        (int, targetIndex, "target_index")
        (int, targetCharaId, "target_id")
        (int, effectId, "effect_id")
        (Ref<Health>, health, "health")
        (Ref<Condition>, condition, "condition")
        (List<int>, dropItems, "drop_items")
    )
};

/// A hit-point change of an effect.
struct OrsolResponse::BattleCommand::Detail::Action::Health {
    RECORD_FIELDS(
        (orsol::battle::DamageType, type, "type")
        (orsol::battle::ElementType, element, "element")
        (int, value, "value")
    )
};

/// A status change of an effect.
struct OrsolResponse::BattleCommand::Detail::Action::Condition {
    RECORD_FIELDS(
        (orsol::battle::ConditionMode, mode, "mode")
        (orsol::battle::ConditionType, type, "type")
        (orsol::battle::ElementType, element, "element")
        (int, iconId, "icon_id")
        (std::string, text, "text")
    )
};

/// State at the end of a panel-battle turn.
struct OrsolResponse::BattleCommand::End {
    ENGINE_MEMBER_ENUM(Result, None = 0, NextWave = 1, Win = 2, NextTeam = 3, Continue = 4, Lose = 5)

    RECORD_FIELDS(
        (Result, result, "result")
        (int, rushGauge, "rush_gauge")
        (RefList<BattleMember>, members, "members")
        (RefList<BattleEnemy>, enemies, "enemies")
        (int, winnerIndex, "winner_index")
        (int, currentTeamIndex, "current_team_index")
        (RefList<BattleTeam>, teams, "teams")
        (int, currentWaveIndex, "current_wave_index")
        (RefList<BattleWave>, waves, "waves")
        (List<int>, dropItems, "drop_items")
    )
};

/// Participants of a panel raid.
struct OrsolResponse::BattleEntrantList {
    struct Player;

    RECORD_FIELDS(
        (int, count, "count")
        (int, total, "total")
        (RefList<Player>, list, "list")
    )
};

/// One participant.
struct OrsolResponse::BattleEntrantList::Player {
    RECORD_FIELDS(
        (int, rank, "rank")
        (std::string, name, "name")
        (bool, isSelf, "is_self")
        (int, point, "point")
        (bool, exist, "exist")
    )
};

/// Rescue-request state of a panel raid.
struct OrsolResponse::BattleRescue {
    RECORD_FIELDS(
        (bool, sendableAll, "sendable_all")
        (bool, sendableFriend, "sendable_friend")
        (std::string, resendAll, "resend_all")
        (std::string, resendFriend, "resend_friend")
    )
};

/// Raid state of the panel battle.
struct OrsolResponse::BattleRaid {
    RECORD_FIELDS(
        (int, count, "count")
        (int, maxCount, "max_count")
        (int, seconds, "seconds")
        (Ref<BattleRescue>, rescue, "rescue")
        (int, addPoint, "add_point")
        (List<std::string>, logs, "logs")
    )
};

// clang-format on
