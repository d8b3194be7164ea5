#pragma once

#include "data/battle_kinds.h"
#include "data/const.h"
#include "data/records/reply.h"

// clang-format off

/// The battle-result reply.
struct OrsolResponse::BattleResult {
    struct Status;
    struct Reward;
    struct Mvp;
    struct EventItem;
    struct EventPoint;
    struct Supporter;
    struct Redirect;
    struct Corridor;
    struct ExchangedParts;
    struct Extreme;

    RECORD_FIELDS(
        (bool, isExists, "is_exists")
        (bool, isWin, "is_win")
        (std::string, questName, "quest_name")
        (std::string, stageName, "stage_name")
        (int, questId, "quest_id")
        (int, stageId, "stage_id")
        (int, stageType, "stage_type")  // `Const::StageType`
        (int, getExp, "get_exp")
        (List<int>, dropItems, "drop_items")
        (Ref<Status>, before, "before")
        (Ref<Status>, after, "after")
        (RefList<Reward>, rewards, "rewards")
        (Ref<Mvp>, mvp, "mvp")
        (Ref<Reward>, firstStageClear, "first_stage_clear")  // reward for the first clear of the stage
        (Ref<Reward>, firstQuestClear, "first_quest_clear")  // reward for the first clear of the quest
        (int, firstClearQuestId, "first_clear_quest_id")
        (RefList<EventItem>, eventItems, "event_items")
        (Ref<EventPoint>, eventPoint, "event_point")
        (RefList<Reward>, getNewCharacters, "get_new_characters")
        (RefList<Reward>, getNewCostumes, "get_new_costumes")
        (RefList<Reward>, rankUpRewards, "rankup_rewards")
        (Ref<Supporter>, supporter, "supporter")
        (Ref<Redirect>, redirect, "redirect")  // where the result screen leads next
        (bool, isMapBattle, "is_map_battle")  // a battle of the map board
        (Ref<Corridor>, corridor, "corridor")
        (Ref<EntrantList>, entrantList, "entrant_list")
        (RefList<ExchangedParts>, exchangedParts, "exchanged_parts")
        (Ref<Extreme>, extreme, "extreme")
    )
};

/// The player's status before or after a battle or map run.
struct OrsolResponse::BattleResult::Status {
    RECORD_FIELDS(
        (int, rank, "rank")
        (int, remainingExp, "remaining_exp")  // experience still needed for the next rank
        (int, expPercent, "exp_percent")  // progress to the next rank in percent
        (int, ap, "ap")
        (int, friend_, "friend")
    )
};

/// One reward of a result.
struct OrsolResponse::BattleResult::Reward {
    ENGINE_MEMBER_ENUM(Type, Gold = 1, FP = 2, Gem = 3, Item = 4, Costume = 5, Model = 6, TeamB = 100, TeamC = 101,
                       Character = 102)

    RECORD_FIELDS(
        (Type, type, "type")
        (int, iconId, "icon_id")
        (Const::Rarity, rarity, "rarity")
        (orsol::battle::ElementType, element, "element")
        (int, optionRarity, "option_rarity")
        (int, index, "index")
        (int, quantity, "quantity")
        (bool, isNew, "is_new")
        (std::string, message, "message")
    )
};

/// Top players of a raid result.
struct OrsolResponse::BattleResult::Mvp {
    struct Player;

    RECORD_FIELDS(
        (Ref<Player>, host, "host")
        (Ref<Player>, mvp, "mvp")  // the player with the most points
        (Ref<Player>, qmvp, "qmvp")
    )
};

/// One top player.
struct OrsolResponse::BattleResult::Mvp::Player {
    RECORD_FIELDS(
        (int, iconId, "icon_id")
        (int, rank, "rank")
        (std::string, name, "name")
        (int, totalPoint, "total_point")
        (int, totalDamage, "total_damage")
    )
};

/// An event item gained.
struct OrsolResponse::BattleResult::EventItem {
    RECORD_FIELDS(
        (int, iconId, "icon_id")
        (int, quantity, "quantity")
        (int, additional, "additional")
    )
};

/// Event points gained.
struct OrsolResponse::BattleResult::EventPoint {
    RECORD_FIELDS(
        (int, getPoint, "get_point")
        (int, addPoint, "add_point")
        (int, totalPoint, "total_point")
        (int, eventRank, "event_rank")
        (int, nextReward, "next_reward")  // points of the next reward
    )
};

/// The supporter used in the battle.
struct OrsolResponse::BattleResult::Supporter {
    RECORD_FIELDS(
        (std::string, invitationId, "invitation_id")
        (int, iconId, "icon_id")
        (Const::Rarity, rarity, "rarity")
        (orsol::battle::ElementType, element, "element")
        (int, optionRarity, "option_rarity")
        (int, rank, "rank")
        (std::string, name, "name")
        (std::string, lastPlay, "last_play")
        (bool, isFriend, "is_friend")
    )
};

/// Where the result screen leads next.
struct OrsolResponse::BattleResult::Redirect {
    struct Quest;

    RECORD_FIELDS(
        (Const::QuestType, questType, "quest_type")  // quest type of the next quest
        (int, characterId, "character_id")
        (Ref<Quest>, quest, "quest")
    )
};

/// The quest offered next.
struct OrsolResponse::BattleResult::Redirect::Quest {
    RECORD_FIELDS(
        (int, questId, "quest_id")
        (std::string, questName, "quest_name")
        (std::string, bonusText, "bonus_text")
    )
};

/// Corridor-quest gain.
struct OrsolResponse::BattleResult::Corridor {
    RECORD_FIELDS(
        (int, costumeId, "costume_id")
        (Const::Rarity, rarity, "rarity")
        (std::string, stageName, "stage_name")
    )
};

/// Parts exchanged after the battle.
struct OrsolResponse::BattleResult::ExchangedParts {
    RECORD_FIELDS(
        (int, itemIconId, "item_icon_id")
        (std::string, itemName, "item_name")
        (int, itemQuantity, "item_quantity")
        (int, costumeId, "costume_id")
        (std::string, costumeName, "costume_name")
        (int, costumeQuantity, "costume_quantity")
        (Const::Rarity, rarity, "rarity")
        (Const::Element, element, "element")
    )
};

/// Extreme-quest score of the battle.
struct OrsolResponse::BattleResult::Extreme {
    RECORD_FIELDS(
        (int, clearPoint, "clear_point")
        (int, firstPoint, "first_point")
        (int, enemyPoint, "enemy_point")
        (int, memberPoint, "member_point")
        (int, totalPoint, "total_point")
        (int, ranking, "ranking")
    )
};

// clang-format on
