#pragma once

#include "data/battle_kinds.h"
#include "data/records/player.h"
#include "data/records/reply.h"

// clang-format off

/// Banner of an event quest top.
struct OrsolResponse::EventBanner {
    RECORD_FIELDS(
        (std::string, bannerId, "banner_id")
        (int, lotId, "lot_id")
    )
};

/// The event-quest top reply.
struct OrsolResponse::VozudEventInfo {
    RECORD_FIELDS(
        (int, questId, "quest_id")
        (int, mainEventType, "main_event_type")
        (int, mainEventId, "main_event_id")
        (int, eventType, "event_type")
        (std::string, eventName, "event_name")
        (std::string, endDate, "end_date")
        (int, isOpen, "is_open")  // 1 = the event is open
        (int, eventBannerId, "event_banner_id")
        (Ref<EventBanner>, banner, "banner")
        (RefList<ResponseItem>, eventItems, "event_items", kEmptyList)  // event items the player holds
        (int, eventPoints, "event_points")
        (int, nextEventPoints, "next_event_points")  // points of the next reward
        (RefList<VozudEventPointReward>, eventPointRewards, "event_points_rewards", kEmptyList)
        (RefList<EventCostume>, eventCostumes, "event_costumes", kEmptyList)  // costumes with event bonus rates
        (List<std::string>, eventDetailsImages, "event_details_images", kEmptyList)
        (RefList<UserCostume>, displayCostumes, "recommends", kEmptyList)
        (int, challangeExists, "challenge_exists")  // 1 = the event has challenges
    )
};

/// A reward for reaching event points.
struct OrsolResponse::VozudEventPointReward {
    RECORD_FIELDS(
        (int, points, "points")
        (int, friendPoint, "friend_point")
        (int, gem, "gem")
        (int, gold, "gold")
        (Ref<UserCostume>, costume, "costume")
        (Ref<ResponseItem>, item, "item")
    )
};

/// A costume with event bonus rates.
struct OrsolResponse::EventCostume : UserCostume {
    DERIVED_RECORD_FIELDS(UserCostume,
        (float, eventItemRate, "event_item_rate")
        (float, eventPointRate, "event_point_rate")
    )
};

/// The extreme-quest top reply.
struct OrsolResponse::ExtremeTop {
    ENGINE_MEMBER_ENUM(HoldingType, None = 0, Holding = 1, Notice = 2, Result = 3)

    RECORD_FIELDS(
        (HoldingType, holding, "holding")  // state of the extreme quest
        (int, extremeId, "extreme_id")
        (int, questId, "quest_id")
        (std::string, endDate, "end_date")
        (std::string, name, "name")
        (bool, isJoin, "is_join")  // the player has taken part
        (int, rank, "rank")
        (int, point, "point")
        (int, outrange, "outrange")
    )
};

/// One page of the extreme-quest ranking.
struct OrsolResponse::ExtremeRanking {
    RECORD_FIELDS(
        (int, rank, "rank")
        (int, point, "point")
        (int, outrange, "outrange")
        (int, count, "count")
        (int, index, "index")
        (RefList<ExtremeRankingRecords>, records, "records")
        (RefList<ExtremeRankingRewards>, rewards, "ranking_rewards")
        (RefList<ExtremeRankingStage>, stages, "stages")
    )
};

/// One ranking row.
struct OrsolResponse::ExtremeRankingRecords {
    RECORD_FIELDS(
        (int, rank, "rank")
        (int, index, "index")
        (int, point, "point")
        (int, clear, "clear")
        (int, userRank, "user_rank")
        (std::string, userName, "user_name")
        (int, costumeId, "costume_id")
        (int, costumeRarity, "costume_rarity")
        (int, optionRarity, "option_rarity")
    )
};

/// A reward band of the ranking.
struct OrsolResponse::ExtremeRankingRewards {
    RECORD_FIELDS(
        (int, beginRank, "begin_rank")
        (int, endRank, "end_rank")
        (RefList<ExtremeRankingRewardData>, rewards, "rewards")
    )
};

/// One reward of a band.
struct OrsolResponse::ExtremeRankingRewardData {
    RECORD_FIELDS(
        (std::string, name, "name")
        (int, quantity, "quantity")
    )
};

/// A stage listed in the ranking.
struct OrsolResponse::ExtremeRankingStage {
    RECORD_FIELDS(
        (int, id, "id")
        (std::string, name, "name")
    )
};

/// The raid-list reply.
struct OrsolResponse::RaidSelect {
    struct PlateData;

    RECORD_FIELDS(
        (bool, hasUnidentified, "has_unidentified")  // a finished raid whose result the player has not seen
        (RefList<PlateData>, list, "list")
    )
};

/// One raid of the list.
struct OrsolResponse::RaidSelect::PlateData {
    struct Detail;

    RECORD_FIELDS(
        (std::string, battleId, "battle_id")
        (int, iconId, "icon_id")
        (bool, isJoined, "is_joined")
        (Orsol::DifficultyType, difficulty, "difficulty")
        (int, questId, "quest_id")
        (std::string, questName, "quest_name")
        (int, stageId, "stage_id")
        (std::string, stageName, "stage_name")
        (int, stageIcon, "stage_icon")
        (int, element, "element")
        (std::string, bossName, "boss_name")
        (int, hpRatio, "hp_ratio")  // boss hit points left in percent
        (std::string, hostUserId, "host_id")
        (std::string, hostUserName, "host_name")
        (bool, isBpCampaign, "is_bp_campaign")
        (int, number, "number")
        (std::string, remainingTime, "remaining_time")
        (int, requireBp, "require_bp")
        (int, cleared, "cleared")
        (std::string, closeTime, "close_time")
        (Ref<Detail>, detail, "detail")
        (Ref<EntrantList>, entrantList, "entrant_list")
    )
};

/// The result detail of a finished raid.
struct OrsolResponse::RaidSelect::PlateData::Detail {
    struct Player;
    struct Reward;

    RECORD_FIELDS(
        (int, point, "point")
        (int, damage, "damage")
        (int, exp, "exp")
        (int, gold, "gold")
        (Ref<Player>, host, "host")
        (Ref<Player>, mvp, "mvp")  // the player with the most points
        (Ref<Player>, qmvp, "qmvp")
        (RefList<Reward>, rewards, "rewards")
    )
};

/// One top player of a finished raid.
struct OrsolResponse::RaidSelect::PlateData::Detail::Player {
    RECORD_FIELDS(
        (int, iconId, "icon_id")
        (int, rank, "rank")
        (std::string, name, "name")
        (int, totalPoint, "total_point")
        (int, totalDamage, "total_damage")
    )
};

/// A reward of a finished raid.
struct OrsolResponse::RaidSelect::PlateData::Detail::Reward {
    ENGINE_MEMBER_ENUM(Type, Gold = 1, FP = 2, Gem = 3, Item = 4, Costume = 5, Model = 6)

    RECORD_FIELDS(
        (Type, type, "type")
        (int, iconId, "icon_id")
        (int, quantity, "quantity")
    )
};

// clang-format on
