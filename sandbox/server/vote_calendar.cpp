/*
 * Dates the vote for each player and keeps the votes cast. TheVote fixes the player's first day on
 * its first call and derives all periods from it. Every vote is recorded by CastVotes;
 * VoteWithPost also leaves a ballot in forShare, which VoteWithShare pays out once.
 */
#include "sandbox/server/vote_calendar.h"

#include "sandbox/server/deeds.h"
#include "sandbox/server/endpoint.h"

namespace sandbox {
namespace {

// clang-format off
struct Voter {
    static constexpr const char* kTopic = "vote_calendar";
    // A dayZero of 0 means that the player has not met the vote yet; an empty forShare means that
    // no share is due a vote.
    RECORD_FIELDS(
        (std::int64_t, dayZero, "day_zero")  // its first second
        (RefList<Ballot>, ballots, "ballots", kEmptyList)
        (Ref<Ballot>, forShare, "for_share")  // what the latest posted room has still to give
    )
};
// clang-format on

const DataFile<VoteCalendar> undatedVote{"vote_calendar"};

}  // namespace

VoteCalendar TheVote(Player& player) {
    // A reference into the player's state, so the day set below is kept.
    std::int64_t& dayZero = player.State<Voter>().dayZero;
    if (dayZero == 0) dayZero = player.Midnight();

    // The dates differ from player to player and must not get into the shared data.
    VoteCalendar vote = record::DeepCopy(undatedVote());
    for (const auto& period : vote.periods) {
        period->begin = dayZero + period->firstDay * kDaySeconds;
        // The last day counts in full. With 86400 seconds a day, days 0 to 6 end at dayZero +
        // 604799, and a period from day 7 begins one second later.
        period->end = dayZero + (period->lastDay + 1) * kDaySeconds - 1;
        vote.end = std::max(vote.end, period->end);
    }
    return vote;
}

int OpenRoomContest(Player& player) {
    const auto contest = TheVote(player).periods.Find(
        [&](const auto& period) { return period->roomContest && period->IsOpen(player.now); });
    return contest ? contest->id : 0;
}

void CastVotes(Player& player, int groupId, int periodId, int charaId, int votes) {
    const VoteCalendar vote = TheVote(player);
    const auto period = ById(vote.periods, periodId);
    Require(groupId == vote.groupId && period && period->IsOpen(player.now), "投票期間外です。");
    Require(ById(Master::Get().members, charaId) && votes > 0, "その投票は受け付けられません。");

    auto& ballots = player.State<Voter>().ballots;
    auto ballot =
        ballots.Find([=](const auto& cast) { return cast->periodId == periodId && cast->charaId == charaId; });
    // A new ballot starts with 0 votes and gets them in the next line, like an old one.
    if (!ballot) *(ballot = ballots.AddNew()) = {periodId, charaId};
    ballot->votes += votes;
    CountDeed(player, Deed::Vote, votes);
}

void VoteWithPost(Player& player, int groupId, int periodId, int charaId) {
    // With no contest open, a periodId of 0 would pass here; CastVotes then refuses it because no
    // period is found.
    Require(periodId == OpenRoomContest(player), "投票の受付は終了しました。");
    CastVotes(player, groupId, periodId, charaId, 1);
    // Set only once the vote is cast. It replaces a ballot still due from an earlier post.
    player.State<Voter>().forShare = MakeRef<Ballot>(Ballot{periodId, charaId, 1});
}

void VoteWithShare(Player& player, int periodId, int charaId) {
    auto& due = player.State<Voter>().forShare;
    if (!due || due->periodId != periodId || due->charaId != charaId || periodId != OpenRoomContest(player)) return;
    CastVotes(player, TheVote(player).groupId, periodId, charaId, due->votes);
    // Cleared after the vote, through the reference, so that a second share finds nothing due.
    due = nullptr;
}

RefList<Ballot> BallotsOf(Player& player) { return player.State<Voter>().ballots; }

}  // namespace sandbox
