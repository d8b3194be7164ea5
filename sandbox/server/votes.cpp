// The popularity vote. Each period ranks the members by their votes and gives points for the places; the points add up.

#include "data/records/vote.h"
#include "sandbox/server/endpoint.h"
#include "sandbox/server/vote_calendar.h"

namespace sandbox {
namespace {

// Refuses a request for another vote; the endpoints that show results take their calendar from
// here.
VoteCalendar NamedVote(Call& call) {
    VoteCalendar vote = TheVote(call.player);
    Require(call.Int("group_id") == vote.groupId, "その投票は開催されていません。");
    return vote;
}

// Finished periods and the running one; those still to come are left out.
RefList<VotePeriod> BegunPeriods(const Player& player, const VoteCalendar& vote) {
    return vote.periods.Where([&](const auto& period) { return period->begin <= player.now; });
}

// A member without a ballot in that period has 0 votes.
int OwnVotes(Player& player, int periodId, int charaId) {
    const auto ballot = BallotsOf(player).Find(
        [=](const auto& cast) { return cast->periodId == periodId && cast->charaId == charaId; });
    return ballot ? ballot->votes : 0;
}

/// Equal values share a place.
int PlaceOf(int value, const std::vector<int>& values) {
    // The place is one more than the number of higher values. Among 80, 80, 50 and 20 the places
    // are 1, 1, 3 and 4.
    return 1 + static_cast<int>(std::ranges::count_if(values, [=](int other) { return other > value; }));
}

/// 0 beyond the end, as for a member whom the calendar does not count yet.
int EntryOf(const List<int>& numbers, int index) { return index < numbers.size() ? numbers[index] : 0; }

/// In the order of the members.
RefList<R::VoteRanking> Standings(Player& player, const VoteCalendar& vote) {
    // The index of a member in this list is also her index in standings, totals, votes and each
    // period's rivalVotes, so all of them must keep this order.
    const auto& members = Master::Get().members;
    RefList<R::VoteRanking> standings = kEmptyList;
    for (const auto& member : members) *standings.AddNew() = {.charaId = member->id, .rankingGroupList = kEmptyList};

    std::vector<int> totals(members.size());
    // The running period counts with its votes so far, so points and ranks can still change until
    // it ends.
    for (const auto& period : BegunPeriods(player, vote)) {
        std::vector<int> votes;
        for (int i = 0; i < members.size(); ++i)
            votes.push_back(EntryOf(period->rivalVotes, i) + OwnVotes(player, period->id, members[i]->id));
        // A second loop, because a place can be told only when the votes of all members are known.
        for (int i = 0; i < members.size(); ++i) {
            // Places start at 1 and the list at 0: place 1 takes the first entry, and a place
            // beyond the list earns 0 points.
            const int place = PlaceOf(votes[i], votes), points = EntryOf(vote.placePoints, place - 1);
            *standings[i]->rankingGroupList.AddNew() = {period->id, place,        points,
                                                        votes[i],   period->half, DateText(period->end)};
            // The total is raised first and then copied. Periods worth 10 and 7 points leave 10
            // and then 17.
            standings[i]->point = totals[i] += points;
        }
    }
    // The final rank goes by the sum of points, not of votes, and needs the totals of all begun
    // periods.
    for (const auto& entry : standings) entry->rank = PlaceOf(entry->point, totals);
    return standings;
}

void GetTop(Call& call) {
    const VoteCalendar vote = NamedVote(call);
    // The reply and top share one object, so what is filled in below reaches the reply.
    const auto top = call.reply.voteData = MakeRef<R::VoteTop>();
    *top = {vote.title, DateText(vote.end), vote.challenges, 0, kEmptyList, kEmptyList};
    // The entries stay in the order of the members; the rank stands in each entry and does not
    // sort them.
    for (const auto& entry : Standings(call.player, vote))
        *top->rankingList.AddNew() = {entry->rank, entry->charaId, entry->point};
    // All periods are sent here, also those that have not begun, unlike in the standings.
    for (const auto& period : vote.periods)
        *top->groupList.AddNew() = {.groupId = vote.groupId,
                                    .id = period->id,
                                    .beginDate = DateText(period->begin),
                                    .publicityEndDate = DateText(period->end),
                                    .title = period->title,
                                    .itemId = period->itemId,
                                    .bannerName = period->banner};
}
const Endpoint getVoteTop{"/getVoteTop", GetTop};

void GetRanking(Call& call) { call.reply.voteRankingList = Standings(call.player, NamedVote(call)); }
const Endpoint getVoteRanking{"/getVoteRanking", GetRanking};

void GetHistory(Call& call) {
    const auto periods = BegunPeriods(call.player, NamedVote(call));
    call.reply.voteHistoryList = kEmptyList;
    for (const auto& member : Master::Get().members) {
        // A member for whom the player has never voted is left out.
        if (!BallotsOf(call.player).Find([&](const auto& cast) { return cast->charaId == member->id; })) continue;
        auto& entry = *call.reply.voteHistoryList.AddNew() = {.charaId = member->id, .rankingGroupList = kEmptyList};
        // A listed member gets an entry for each begun period, with 0 votes where the player gave
        // her none.
        for (const auto& period : periods)
            *entry.rankingGroupList.AddNew() = {period->id, OwnVotes(call.player, period->id, member->id),
                                                DateText(period->end)};
    }
}
const Endpoint getVoteHistory{"/getVoteHistory", GetHistory};

void Vote(Call& call) {
    const int periodId = call.Int("id"), count = call.Int("count");
    // This comes first because it checks the request. Afterwards the period is known to exist, so
    // the lookup below finds it, and the count is at least 1.
    CastVotes(call.player, call.Int("group_id"), periodId, call.Int("chara_id"), count);
    // The negative count takes the period's items away, one a vote: 3 votes add -3. A count below
    // 1 does not get this far, so it cannot hand out items.
    call.player.AddItem(ById(TheVote(call.player).periods, periodId)->itemId, -count);
}
const Endpoint sendVote{"/sendVote", Vote};

}  // namespace
}  // namespace sandbox
