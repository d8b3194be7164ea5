/*
 * Describes challenge data as three nested records: a schedule lists its tasks, and a task refers
 * to its reward.
 */
#pragma once

#include "data/records/reply.h"

// clang-format off

/// The reward of a challenge task.
struct OrsolResponse::ChallengeReward {
    RECORD_FIELDS(
        (int, friendPoint, "friend_point")
        (int, gem, "gem")
        (int, gold, "gold")
        (Ref<UserCostume>, costume, "costume")
        (Ref<GiftModelCostume>, modelCostume, "model_costume")
        (Ref<LotGiftItem>, item, "item")
        (Ref<ExchangeItemDioramaItem>, dioramaItem, "diorama_item")
    )
};

/// One challenge task.
struct OrsolResponse::ChallengeAchievement {
    // isReceived is an int, so it is written to JSON as 1 rather than true.
    RECORD_FIELDS(
        (int, id, "id")
        (int, condition, "condition")
        (std::string, name, "name")
        (std::string, endDate, "end_date")
        (std::string, description, "description")
        (int, currentProgress, "current_progress")
        (int, totalProgress, "total_progress")
        (int, isReceived, "is_received")  // 1 = reward received
        (Ref<ChallengeReward>, reward, "reward")
    )
};

/// One challenge (mission) schedule.
struct OrsolResponse::Challenge {
    // The string is the JSON key: type is stored under challenge_type, so renaming the member does
    // not change the data.
    RECORD_FIELDS(
        (int, type, "challenge_type")
        (int, scheduleId, "schedule_id")
        (RefList<ChallengeAchievement>, achievements, "achievements", kEmptyList)
    )
};

// clang-format on
