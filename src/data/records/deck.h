#pragma once

#include "data/records/reply.h"

// clang-format off

/// A team slot bought with gems.
struct OrsolResponse::BuyDeck {
    RECORD_FIELDS(
        (int, deckId, "deck_id")  // id of the new team
        (std::string, deckName, "name")
        (List<int>, deck, "deck", kEmptyList)
    )
};

/// One team (deck) of the player.
struct OrsolResponse::UserDeck {
    RECORD_FIELDS(
        (int, deckId, "deck_id")
        (std::string, deckName, "name")
        (List<int>, deck, "deck")  // slots: possession ids, 0 = empty
        (int, inBattleFlag, "in_battle_flag")  // 1 = this team is in a running battle
        (List<std::string>, battleIds, "battle_id", kEmptyList)  // ids of the running battles that use it
        (List<std::string>, battleNames, "battle_name", kEmptyList)
    )
};

/// Reply with the list of teams.
struct OrsolResponse::UserDeckData {
    RECORD_FIELDS(
        (RefList<UserDeck>, userDeckList, "user_deck_list", kEmptyList)  // all teams of the player
        (int, teamBUnlockLevel, "team_b_unlock_level")  // unlock level of team B
        (int, teamCUnlockLevel, "team_c_unlock_level")  // unlock level of team C
    )
};

/// One costume warehouse.
struct OrsolResponse::Warehouse {
    RECORD_FIELDS(
        (int, no, "no")
        (std::string, name, "name")
        (int, count, "count")
        (int, capacity, "capacity")
        (int, isCreated, "is_created")  // 1 = the warehouse exists
        (int, conditionRank, "condition_rank")  // player rank that unlocks it
        (int, conditionCapacity, "condition_capacity")
        (int, requireGem, "require_gem")
    )
};

/// The costume-warehouse overview.
struct OrsolResponse::Warehouses {
    RECORD_FIELDS(
        (int, count, "count")
        (int, maxCount, "max_count")
        (RefList<Warehouse>, list, "list", kEmptyList)
    )
};

/// An active team skill.
struct OrsolResponse::ActiveTeamSkill {
    RECORD_FIELDS(
        (std::string, name, "name")
        (int, count, "count")
    )
};

/// Team skills of one team.
struct OrsolResponse::TeamSkillDetails {
    RECORD_FIELDS(
        (RefList<ActiveTeamSkill>, teamSkills, "team_skills", kEmptyList)
    )
};

// clang-format on
