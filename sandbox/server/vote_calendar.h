#pragma once

#include "sandbox/server/player.h"

namespace sandbox {

// clang-format off

struct VotePeriod {
    RECORD_FIELDS(
        (int, id, "id")
        (std::string, title, "title")
        (int, half, "half")  // 1 or 2
        (int, itemId, "item_id")  // one is spent for each vote
        (std::string, banner, "banner")
        (bool, roomContest, "room_contest")  // a posted room may carry a vote in it
        (int, firstDay, "first_day")  // both count from the day on which the player first met the vote
        (int, lastDay, "last_day")
        (List<int>, rivalVotes, "rival_votes")  // what all other players give each member, in the members' order
    )

    /// The first and the last second, in Unix time.
    std::int64_t begin = 0, end = 0;
    bool IsOpen(std::int64_t now) const { return begin <= now && now <= end; }
};

struct VoteCalendar {
    RECORD_FIELDS(
        (int, groupId, "group_id")
        (std::string, title, "title")
        (int, questVoteId, "quest_vote_id")
        (int, challenges, "challenges")  // the schedule that gives its tickets
        (List<int>, placePoints, "place_points")  // for each place in a period
        (RefList<VotePeriod>, periods, "periods")
    )

    /// Of the last period, in Unix time. After it the result is final.
    std::int64_t end = 0;
};

struct Ballot {
    RECORD_FIELDS(
        (int, periodId, "period_id")
        (int, charaId, "chara_id")
        (int, votes, "votes")
    )
};

// clang-format on

/// vote_calendar.json, dated for this player: whenever an account is played first, it finds the vote under way.
VoteCalendar TheVote(Player& player);
/// The id of the open period that takes votes with posted rooms; 0 when there is none.
int OpenRoomContest(Player& player);

/// Records votes and counts the deed; the caller takes the payment. Refuses a period that is not open, an unknown
/// member and a count below 1.
void CastVotes(Player& player, int groupId, int periodId, int charaId, int votes);
/// The vote that comes with a posted room. It refuses all but the open room contest.
void VoteWithPost(Player& player, int groupId, int periodId, int charaId);
/// One more for the first share of the latest such post, while its contest is open. Any other share casts none.
void VoteWithShare(Player& player, int periodId, int charaId);
/// One for each period and member that the player has voted for.
RefList<Ballot> BallotsOf(Player& player);

}  // namespace sandbox
