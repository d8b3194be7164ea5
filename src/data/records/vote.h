#pragma once

#include "data/records/reply.h"

// clang-format off

/// The character-vote top reply.
struct OrsolResponse::VoteTop {
    RECORD_FIELDS(
        (std::string, title, "title")
        (std::string, endDate, "end_date")
        (int, challengeScheduleId, "challenge_schedule_id")
        (int, isRankingHide, "is_ranking_hide")  // 1 = the ranking is hidden
        (RefList<VoteSimpleRanking>, rankingList, "ranking")
        (RefList<VoteGroup>, groupList, "vote_group")
    )
};

/// A ranking line of the vote top.
struct OrsolResponse::VoteSimpleRanking {
    RECORD_FIELDS(
        (int, rank, "rank")
        (int, charaId, "chara_id")
        (int, point, "point")
    )
};

/// One vote period.
struct OrsolResponse::VoteGroup {
    RECORD_FIELDS(
        (int, groupId, "group_id")
        (int, id, "id")
        (std::string, beginDate, "begin_date")
        (std::string, publicityEndDate, "publicity_end_date")
        (std::string, title, "title")
        (int, type, "type")
        (int, itemId, "item_id")
        (std::string, bannerName, "banner_name")
    )
};

/// One character of the vote ranking.
struct OrsolResponse::VoteRanking {
    RECORD_FIELDS(
        (int, rank, "rank")
        (int, charaId, "chara_id")
        (int, point, "point")
        (RefList<VoteRankingGroup>, rankingGroupList, "vote_group")
    )
};

/// A character's result in one vote period.
struct OrsolResponse::VoteRankingGroup {
    RECORD_FIELDS(
        (int, id, "id")
        (int, rank, "rank")
        (int, point, "point")
        (int, score, "score")
        (int, termType, "term_type")
        (std::string, publicityEndDate, "publicity_end_date")
    )
};

/// One character of the player's vote history.
struct OrsolResponse::VoteHistory {
    RECORD_FIELDS(
        (int, rank, "rank")
        (int, charaId, "chara_id")
        (int, point, "point")
        (RefList<VoteHistoryGroup>, rankingGroupList, "vote_group")  // the player's votes by vote period
    )
};

/// The player's votes in one vote period.
struct OrsolResponse::VoteHistoryGroup {
    RECORD_FIELDS(
        (int, id, "id")
        (int, score, "score")
        (std::string, publicityEndDate, "publicity_end_date")
    )
};

// clang-format on
