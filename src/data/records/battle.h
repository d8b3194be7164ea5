#pragma once

#include "data/battle_kinds.h"
#include "data/const.h"
#include "data/records/reply.h"

// clang-format off

/// The reply of every request of the current battle.
struct OrsolResponse::Battle {
    struct Data;
    struct Update;
    struct Action;
    struct Raid;
    ENGINE_MEMBER_ENUM(Result, None = 0, NextTurn = 1, NextWave = 2, Win = 3, Lose = 4, Continue = 5,
                       ErrorBattleFinished = 10, ErrorOverCapacity = 11)

    RECORD_FIELDS(
        (Result, result, "result")
        (std::string, battleId, "battle_id")
        (Ref<Data>, data, "data")  // fixed data (start and resume)
        (Ref<Update>, next, "next")
        (RefList<Action>, actions, "actions")  // steps to play back, in order
        (Ref<Raid>, raid, "raid")
    )
};

/// Fixed data of the current battle.
struct OrsolResponse::Battle::Data {
    RECORD_FIELDS(
        (std::string, questName, "quest_name")
        (std::string, stageName, "stage_name")
        (std::string, bgmName, "bgm_name")
        (std::string, bgName, "bg_name")
        (bool, isMulti, "is_multi")  // a raid with several players
        (int, waveTotal, "wave_total")
        (int, waveCount, "wave_count")
        (bool, isCorridor, "is_corridor")
        (List<int>, items, "items")
        (bool, hasContinueLimit, "has_continue_limit")
        (int, remainingContinue, "remaining_continue")
        (bool, isTutorial, "is_tutorial")
        (bool, isTrial, "is_trial")
    )
};

/// The state after a turn.
struct OrsolResponse::Battle::Update {
    struct Condition;
    struct Member;
    struct Enemy;

    RECORD_FIELDS(
        (RefList<Member>, members, "members")
        (RefList<Enemy>, enemies, "enemies")
        (List<int>, orders, "orders")  // turn order (actor indices)
    )
};

/// A status effect on an actor.
struct OrsolResponse::Battle::Update::Condition {
    RECORD_FIELDS(
        (orsol::battle2::SkillEffectType, type, "type")
        (Const::Element, element, "element")
        (std::string, name, "name")
        (int, turn, "turn")
    )
};

/// One party member after a turn.
struct OrsolResponse::Battle::Update::Member {
    struct Skill;

    RECORD_FIELDS(
        (int, index, "index")
        (int, ordinal, "ordinal")
        (int, iconId, "icon_id")
        (int, characterId, "character_id")
        (int, costumeId, "costume_id")
        (int, personality, "personality")
        (int, gacha, "gacha")
        (int, level, "level")
        (Const::Element, element, "element")
        (int, maxHp, "max_hp")
        (int, curHp, "cur_hp")
        (int, curAction, "cur_action")
        (RefList<Skill>, skills, "skills")
        (RefList<Condition>, conditions, "conditions")
    )
};

/// A skill of a party member.
struct OrsolResponse::Battle::Update::Member::Skill {
    ENGINE_MEMBER_ENUM(ManualType, None = 0, Member = 1, Enemy = 2)

    RECORD_FIELDS(
        (std::string, name, "name")
        (orsol::battle2::SkillType, type, "type")
        (std::string, description, "description")
        (int, iconId, "icon_id")
        (int, recast, "recast")
        (std::string, durationText, "duration_text")
        (int, turn, "turn")
        (ManualType, manualType, "manual_type")  // side a manual use aims at
        (bool, isManualRevive, "is_manual_revive")
    )
};

/// One enemy after a turn.
struct OrsolResponse::Battle::Update::Enemy {
    ENGINE_MEMBER_ENUM(Type, Normal = 0, Bit = 1, Boss = 2, MidBoss = 3)
    ENGINE_MEMBER_ENUM(ModelType, Enemy = 0, Chara = 1)

    RECORD_FIELDS(
        (int, index, "index")
        (int, ordinal, "ordinal")
        (int, iconId, "icon_id")
        (ModelType, modelType, "model_type")
        (int, textureId, "texture_id")
        (int, modelId, "model_id")
        (Const::Element, element, "element")
        (int, personality, "personality")
        (int, gacha, "gacha")
        (int, level, "level")
        (Type, type, "type")
        (int, maxHp, "max_hp")
        (int, curHp, "cur_hp")
        (int, curAction, "cur_action")
        (RefList<Condition>, conditions, "conditions")
        (int, nextSkillIconId, "next_skill_icon_id")  // icon of the skill it uses next
        (List<int>, items, "items")
    )
};

/// One step to play back.
struct OrsolResponse::Battle::Action {
    struct Target;
    ENGINE_MEMBER_ENUM(Type, None = 0, Motion = 1, Effect = 2, ChangeMode = 3, Dead = 4, Arrival = 5, ItemDrop = 6,
                       React = 7)

    RECORD_FIELDS(
        (Type, type, "type")
        (int, index, "index")
        (orsol::battle2::SkillType, skillType, "skill_type")
        (int, effectId, "effect_id")
        (Const::Element, element, "element")
        (RefList<Target>, targets, "targets")  // targets, in order
    )
};

/// One target of a step.
struct OrsolResponse::Battle::Action::Target {
    struct FlyText;

    RECORD_FIELDS(
        (int, index, "index")
        (int, value, "value")
        (Ref<FlyText>, flyText, "fly_text")
        (Ref<Update::Condition>, condition, "condition")
        (int, hp, "hp")  // hit points after the step
        (int, gauge, "gauge")
        (RefList<Update::Condition>, conditions, "conditions")
        (List<int>, items, "items")
    )
};

/// A floating text over a target.
struct OrsolResponse::Battle::Action::Target::FlyText {
    RECORD_FIELDS(
        (orsol::battle2::FlyTextType, type, "type")
        (int, value, "value")
        (std::string, message, "message")
    )
};

/// Raid state of the current battle.
struct OrsolResponse::Battle::Raid {
    struct Rescue;
    struct Entrant;
    struct Reload;

    RECORD_FIELDS(
        (std::string, passphrase, "passphrase")  // join code of the raid
        (int, count, "count")
        (int, maxCount, "max_count")
        (int, seconds, "seconds")
        (int, cheer, "cheer")
        (bool, cheered, "cheered")
        (List<std::string>, logs, "logs")
        (int, addPoint, "add_point")
        (Ref<Rescue>, rescue, "rescue")
        (RefList<Entrant>, entrant, "entrant")
        (RefList<Reload>, reload, "reload")  // actor changes to apply when the battle is refreshed
    )
};

/// Rescue-request state.
struct OrsolResponse::Battle::Raid::Rescue {
    RECORD_FIELDS(
        (bool, sendableAll, "sendable_all")
        (bool, sendableFriend, "sendable_friend")
        (std::string, resendAll, "resend_all")  // wait text until a request to all may be sent again; empty when none
        // wait text until a request to friends may be sent again; empty when none
        (std::string, resendFriend, "resend_friend")
    )
};

/// One raid participant.
struct OrsolResponse::Battle::Raid::Entrant {
    RECORD_FIELDS(
        (int, rank, "rank")
        (std::string, name, "name")
        (bool, isSelf, "is_self")
        (int, point, "point")
        (bool, exist, "exist")
    )
};

/// An actor change to apply when a raid battle is refreshed.
struct OrsolResponse::Battle::Raid::Reload {
    RECORD_FIELDS(
        (Action::Type, type, "type")
        (int, index, "index")
        (int, ordinal, "ordinal")
        (int, hp, "hp")
    )
};

/// Raid participants of a raid result or raid plate.
struct OrsolResponse::EntrantList {
    struct Entrant;

    RECORD_FIELDS(
        (RefList<Entrant>, list, "list")
        (int, count, "count")
        (int, capacity, "capacity")
    )
};

/// One raid participant.
struct OrsolResponse::EntrantList::Entrant {
    RECORD_FIELDS(
        (std::string, invitationId, "invitation_id")
        (int, iconId, "icon_id")
        (Const::Rarity, rarity, "rarity")
        (Const::Element, element, "element")
        (int, optionRarity, "option_rarity")
        (int, rank, "rank")
        (std::string, name, "name")
        (bool, isFriend, "is_friend")
        (bool, isHost, "is_host")
        (bool, isSelf, "is_self")
        (bool, isExist, "is_exist")
        (int, totalPoint, "total_point")
        (int, totalDamage, "total_damage")
    )
};

// clang-format on
