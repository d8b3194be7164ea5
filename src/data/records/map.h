#pragma once

#include "data/battle_kinds.h"
#include "data/const.h"
#include "data/records/battle_result.h"
#include "data/records/reply.h"

// clang-format off

/// Teams available on the map board.
struct OrsolResponse::MapTeams {
    RECORD_FIELDS(
        (RefList<BattleTeam>, teams, "teams")
        (int, teamCount, "team_count")
    )
};

/// The map-board start reply.
struct OrsolResponse::MapBegin {
    struct Cell;

    RECORD_FIELDS(
        (RefList<Cell>, cells, "cells")  // all cells of the board
        (int, characterId, "character_id")  // character shown as the player's piece
        (int, currentRow, "current_row")  // row of the player's piece
        (int, currentCol, "current_col")  // column of the player's piece
        (std::string, bgName, "bg_name")
        (std::string, bgmName, "bgm_name")
        (std::string, battleId, "battle_id")  // battle id of the run
        (RefList<BattleWave>, infos, "infos")  // enemy waves of the board
        (bool, isFirst, "is_first")  // first start of this run
        (int, timing, "timing")
    )
};

/// One cell of the map board.
struct OrsolResponse::MapBegin::Cell {
    struct Reward;
    struct Health;
    ENGINE_MEMBER_ENUM(Type, None = 0, Start = 1, Goal = 2, Reward = 3, Gold = 4, BossBattle = 5, FixedBattle = 6,
                       RandomBattle = 7, HighHealing = 8, Healing = 9, Damaging = 10, Warp = 11, SpecialReward = 101)
    ENGINE_MEMBER_ENUM(VerticalRootType, None = 0, OneWayTop = 1, OneWayBottom = 2, Bidirectional = 3)
    ENGINE_MEMBER_ENUM(HorizontalRootType, None = 0, OneWayLeft = 1, OneWayRight = 2, Bidirectional = 3)

    RECORD_FIELDS(
        (Type, type, "type")
        (int, row, "row")
        (int, col, "col")
        (VerticalRootType, rootTop, "root_top")  // passage to the cell above
        (bool, hasMessageTop, "has_message_top")  // a confirmation is asked before walking that one-way passage
        (HorizontalRootType, rootLeft, "root_left")  // passage to the cell on the left
        (bool, hasMessageLeft, "has_message_left")  // a confirmation is asked before walking that one-way passage
        (bool, isOpened, "is_opened")  // the cell has been revealed
        (bool, isActivated, "is_activated")  // the cell's event has fired
        (bool, isFinished, "is_finished")
        (Ref<Reward>, reward, "reward")
        (Ref<Health>, health, "health")  // hit-point change (healing and damaging cells)
    )
};

/// The reward box of a cell.
struct OrsolResponse::MapBegin::Cell::Reward {
    RECORD_FIELDS(
        (int, quantity, "quantity")
        (orsol::battle::DropItemType, index, "index")
    )
};

/// The hit-point change of a healing or damaging cell.
struct OrsolResponse::MapBegin::Cell::Health {
    RECORD_FIELDS(
        (int, value, "value")
    )
};

/// Reply to a move on the map board.
struct OrsolResponse::MapMove {
    struct Result;
    struct Battle;

    RECORD_FIELDS(
        (MapBegin::Cell::Type, type, "type")  // kind of the cell entered
        (Ref<Result>, result, "result")  // set when the run is finished
        (Ref<Battle>, battle, "battle")  // set when the move starts a battle
        (int, timing, "timing")
    )
};

/// Result of a finished map run.
struct OrsolResponse::MapMove::Result {
    struct Achievement;

    RECORD_FIELDS(
        (std::string, questName, "quest_name")
        (std::string, stageName, "stage_name")
        (int, getExp, "get_exp")
        (int, getGold, "get_gold")
        (Ref<BattleResult::Status>, before, "before")
        (Ref<BattleResult::Status>, after, "after")
        (Ref<Achievement>, mapComplete, "map_complete")
        (RefList<Achievement>, mapRewards, "map_rewards")
        (RefList<BattleResult::Reward>, rewards, "rewards")
        (Ref<BattleResult::Reward>, firstQuestClear, "first_quest_clear")
        (RefList<BattleResult::EventItem>, eventItems, "event_items")
        (Ref<BattleResult::EventPoint>, eventPoint, "event_point")
        (RefList<BattleResult::Reward>, getNewCharacters, "get_new_characters")
        (RefList<BattleResult::Reward>, getNewCostumes, "get_new_costumes")
        (RefList<BattleResult::Reward>, rankUpRewards, "rankup_rewards")
        (Ref<BattleResult::Supporter>, supporter, "supporter")
        (Ref<BattleResult::Redirect>, redirect, "redirect")  // where the result screen leads next
    )
};

/// An achievement in a map result.
struct OrsolResponse::MapMove::Result::Achievement {
    struct Icon;
    ENGINE_MEMBER_ENUM(Type, Complete = 0, First = 1, AllReward = 2, AllOpened = 3, NoDead = 4, NoContinue = 5)

    RECORD_FIELDS(
        (Type, type, "type")
        (std::string, name, "name")
        (bool, cleared, "cleared")
        (Ref<Icon>, icon, "icon")
        (Ref<BattleResult::Reward>, reward, "reward")
    )
};

/// The reward icon of such an achievement.
struct OrsolResponse::MapMove::Result::Achievement::Icon {
    RECORD_FIELDS(
        (Const::RewardType, type, "type")  // `Const::RewardType`
        (int, id, "id")
        (Const::Rarity, rarity, "rarity")
        (int, quantity, "quantity")
    )
};

/// A battle started by a move.
struct OrsolResponse::MapMove::Battle {
    RECORD_FIELDS(
        (int, teamIndex, "team_index")
        (RefList<BattleTeam>, teams, "teams")
        (int, waveIndex, "wave_index")
        (RefList<BattleWave>, waves, "waves")
        (int, teamCount, "team_count")
        (int, waveGroupId, "wave_group_id")
        (int, waveGroupNo, "wave_group_no")
    )
};

/// Reply to leaving the map board; it has no fields.
struct OrsolResponse::MapRetire {
    RECORD_FIELDS()
};

/// Drop counters of the running map.
struct OrsolResponse::MapDropItems {
    RECORD_FIELDS(
        (List<int>, counts, "counts")
    )
};

// clang-format on
