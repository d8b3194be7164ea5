#pragma once

#include "data/records/reply.h"

// clang-format off

/// The player's own record; the session keeps it as `GameData::userData`.
struct OrsolResponse::UserData {
    RECORD_FIELDS(
        (std::string, userId, "user_id")
        (std::string, guid, "guid")  // device GUID of the account
        (std::string, invitationId, "invitation_id")  // invitation id shown to friends (9 characters)
        (std::string, name, "name")
        (int, rank, "rank")
        (int, rankExp, "rank_exp")
        (int, nextRankExp, "next_rank_exp")  // experience needed for the next rank
        (int, rankupExp, "rankup_exp")
        (int, maxQuestId, "max_quest_id")
        (int, ap, "ap")  // stamina AP as stored by the server
        (int, maxAp, "max_ap")
        // unix time (seconds) at which AP is full again; 0 or less = no recovery running
        (int, apRecoveryTime, "ap_recover_time")
        (int, bp, "bp")  // stamina BP as stored by the server
        (int, maxBp, "max_bp")
        // unix time (seconds) at which BP is full again; 0 or less = no recovery running
        (int, bpRecoveryTime, "bp_recover_time")
        (int, cp, "cp")
        (int, gold, "gold")
        (int, freeGem, "free_gem")
        (int, paidGem, "paid_gem")
        (int, friendPoint, "friend_point")
        (int, costumeAutoLock, "costume_auto_lock")  // automatic lock of new costumes (switch)
    )
};

/// One skill of a costume.
struct OrsolResponse::Skill {
    RECORD_FIELDS(
        (int, id, "id")
        (int, level, "level")
        (std::string, name, "name")
        (std::string, text, "text")
        (int, recast, "recast")
        (std::string, durationText, "duration_text")  // text of the effect's duration
        (int, learningLevel, "learning_level")  // costume level from which the skill applies
        (int, icon, "icon")
    )
};

/// One option (bonus) of a costume.
struct OrsolResponse::Option {
    RECORD_FIELDS(
        (int, type, "type")  // option type (key of the option-name master)
        (int, value, "value")  // value in hundredths (a flat option shows value / 100, a percent option value / 100 %)
        (int, learningLevel, "learning_level")  // costume level from which the option applies
    )
};

/// One owned costume (the game's card); the same record describes costumes shown as rewards, lottery contents and other
/// players' costumes.
struct OrsolResponse::UserCostume {
    RECORD_FIELDS(
        (int, possessionId, "possession_id")  // id of this owned copy (unique per player)
        (int, costumeId, "costume_id")
        (std::string, name, "name")
        (int, charaId, "chara_id")
        (int, elementId, "element_id")  // `Const::Element`
        (int, rarity, "rarity")  // rarity (index into the rarity names: 1 N, 2 R, 3 SR, 4 SSR, 5 UR)
        (int, exp, "exp")
        (int, nextLevelExp, "next_level_exp")  // experience needed for the next level
        (int, limitbreakCount, "limitbreak_count")
        (int, maxLimitbreakCount, "max_limitbreak_count")
        (int, level, "level")
        (int, maxLevel, "max_level")
        (int, levelGroupId, "level_group_id")  // level table used (key of `GameData::costumeLevelTable`)
        (int, hp, "hp")
        (int, atk, "atk")
        (int, spd, "spd")
        (int, extendCount, "extend_count")
        (int, maxExtendCount, "max_extend_count")
        (int, optionRarity, "option_rarity")
        (int, lockFlag, "lock_flag")  // 1 = locked
        (RefList<Skill>, skills, "skill", kEmptyList)
        (RefList<Option>, options, "option", kEmptyList)
        (int, isRondom, "is_random")
        (int, sellPrice, "sell_price")
        (int, medal, "medal")
        (int, cost, "cost")
        (int, powerupMaterialExp, "powerup_material_exp")  // experience it gives as power-up material
        (int, limitbreakGroupId, "limitbreak_group_id")
        (int, battleType, "battle_type")  // `Const::CostumeBattleType`
        (std::string, charaName, "chara_name")
    )
};

/// One page of the owned-costume list.
struct OrsolResponse::UserCostumeData {
    RECORD_FIELDS(
        (int, maxCostumeCount, "max_costume_count")
        (RefList<UserCostume>, userCostumeList, "user_costume_list", kEmptyList)
    )
};

/// A badge equipped on a character.
struct OrsolResponse::EquippedBadge {
    RECORD_FIELDS(
        (int, slotId, "slot_id")
        (int, badgeType, "badge_type")
        (int, badgePossessionId, "badge_possession_id")
        (int, releaseLevel, "release_level")  // level that opens the slot
    )
};

/// One reaction entry of a character.
struct OrsolResponse::Reaction {
    RECORD_FIELDS(
        (int, costumeType, "costume_type")
        (int, reaction, "reaction")
    )
};

/// One skill of a character.
struct OrsolResponse::CharaSkill {
    RECORD_FIELDS(
        (int, element, "element")
        (std::string, name, "name")
        (std::string, text, "text")
        (int, recast, "recast")
        (std::string, durationText, "duration_text")
        (int, icon, "icon")
    )
};

/// One owned character (member); the same record describes other players' characters.
struct OrsolResponse::UserChara {
    RECORD_FIELDS(
        (int, charaId, "chara_id")
        (int, ordinal, "ordinal")
        (std::string, name, "name")
        (std::string, shortName, "s_name")
        (int, personality, "personality")
        (int, level, "level")
        (int, maxLevel, "max_level")
        (int, exp, "exp")
        (int, nextLevelExp, "next_level_exp")  // experience needed for the next level
        (int, limitbreakCount, "limitbreak_count")
        (int, maxLimitbreakCount, "max_limitbreak_count")
        (int, equippedCostumeId, "equipped_costume_id")
        (int, equipedAccessoryFlag, "equipped_accessory_flag")
        (int, favoriteFlag, "favorite_flag")  // 1 = the player's favourite
        (RefList<EquippedBadge>, equippedBadgeList, "equipped_badge_list", kEmptyList)
        (std::string, birthday, "birthday")
        (std::string, constellation, "constellation")
        (std::string, description, "description")
        (std::string, cv, "cv")
        (std::string, bloodType, "blood_type")
        (std::string, height, "height")
        (int, possessionFlag, "possession_flag")  // 1 = owned
        (List<int>, costumeHistory, "costume_history", kEmptyList)
        (RefList<Reaction>, reactionList, "reaction_list", kEmptyList)
        (int, charaQuestFlag, "chara_quest_flag")
        (int, newFlag, "new_flag")  // 1 = newly obtained
        (int, hpSynchroRate, "hp_synchro_rate")  // HP synchro rate in percent (costume HP × rate / 100)
        (int, atkSynchroRate, "atk_synchro_rate")  // ATK synchro rate in percent
        (int, limitbreakFlag, "limitbreak_flag")
        (RefList<CharaSkill>, skills, "skills", kEmptyList)
        (std::string, nickname, "nickname")
        (std::string, ruby, "ruby")
        (int, idle, "idle")
        (int, glad, "glad")
        (int, gree, "gree")
        (int, gacha, "gacha")
    )
};

/// An accessory available to a model costume.
struct OrsolResponse::Accessories {
    RECORD_FIELDS(
        (int, accessoriesId, "accessories_id")
        (std::string, name, "name")
    )
};

/// A pose available to a model costume.
struct OrsolResponse::Pose {
    RECORD_FIELDS(
        (int, poseId, "pose_id")
        (std::string, name, "name")
    )
};

/// A model costume with its accessories and poses.
struct OrsolResponse::ModelCostume {
    RECORD_FIELDS(
        (int, modelCostumeId, "model_costume_id")
        (RefList<Accessories>, accessoriesList, "accessories_list", kEmptyList)
        (RefList<Pose>, poseList, "pose_list")
    )
};

/// A background choice of the member viewer.
struct OrsolResponse::Background {
    RECORD_FIELDS(
        (int, backgroundId, "background_id")
        (std::string, name, "name")
    )
};

/// A face choice of the member viewer.
struct OrsolResponse::Face {
    RECORD_FIELDS(
        (int, faceId, "face_id")
        (std::string, name, "name")
    )
};

/// Model costumes, backgrounds and faces of a character.
struct OrsolResponse::UserCharaChangeCostume {
    RECORD_FIELDS(
        (RefList<ModelCostume>, modelCostumeList, "model_costume_list", kEmptyList)
        (RefList<Background>, backgroundList, "background_list", kEmptyList)
        (RefList<Face>, faceList, "face_list", kEmptyList)
    )
};

/// An item consumed by a limit break.
struct OrsolResponse::UseItem {
    RECORD_FIELDS(
        (int, itemId, "item_id")
        (int, useCount, "use_count")
        (int, haveCount, "have_count")
        (int, icon, "icon")
    )
};

/// Result of a costume power-up.
struct OrsolResponse::PowerupCostumeResult {
    RECORD_FIELDS(
        (int, possessionId, "possession_id")
        (int, exp, "exp")
        (int, nextLevelExp, "next_level_exp")
        (int, level, "level")
        (int, hp, "hp")
        (int, atk, "atk")
        (int, spd, "spd")
        (int, extendCount, "extend_count")
        (RefList<Skill>, skills, "skill", kEmptyList)
        (RefList<Option>, options, "option", kEmptyList)
        (int, greatSuccessFlag, "great_success_flag")  // 1 = great success
        (int, unlockScenario, "unlock_scenario")
    )
};

/// Result of a costume limit break.
struct OrsolResponse::LimitbreakCostumeResult {
    RECORD_FIELDS(
        (Ref<UserCostume>, userCostume, "user_costume")  // the costume after the limit break
        (RefList<UseItem>, useItemList, "use_item_list", kEmptyList)
        (int, requireGold, "require_gold")
    )
};

/// Costumes and characters at their highest values.
struct OrsolResponse::MaxParamCostume {
    RECORD_FIELDS(
        (RefList<UserCostume>, costumes, "costume_list", kEmptyList)
        (RefList<UserChara>, charas, "chara_list", kEmptyList)
    )
};

// clang-format on
