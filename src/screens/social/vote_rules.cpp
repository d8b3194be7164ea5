/*
 * Decides what the dates of a vote mean and computes its ranking, for the screens that show it.
 * Dates are compared with the current time on each call, so the same period can change its state
 * between two calls.
 */
#include "screens/social/vote_rules.h"

#include "data/game_data.h"
#include "data/local_date_time.h"
#include "data/records/home.h"

namespace VoteRules {

using R = OrsolResponse;

// At the exact second of the date, neither this nor `IsAhead` is true.
bool HasPassed(std::string_view date) { return LocalDateTime::FromDateTimeFormat(date) < LocalDateTime::Unixtime(); }

bool IsAhead(std::string_view date) { return LocalDateTime::FromDateTimeFormat(date) > LocalDateTime::Unixtime(); }

bool IsFinal() {
    // Without a vote on the home data, nothing counts as final.
    const auto& vote = GameData::voteArgment.GetHomeVote();
    return vote && HasPassed(vote->endDate);
}

std::string PeriodText() { return Format("投票期間:{0}まで", GameData::voteArgment.GetLastVote()); }

PeriodState StateOf(const R::VoteGroup& period) {
    if (IsAhead(period.beginDate)) return PeriodState::Coming;
    return HasPassed(period.publicityEndDate) ? PeriodState::Closed : PeriodState::Open;
}

RefList<R::VoteGroup> SortedPeriods(const RefList<R::VoteGroup>& periods) {
    auto sorted = periods.Copy();
    std::ranges::stable_sort(sorted, {}, [](const auto& period) {
        const PeriodState state = StateOf(*period);
        // Only open periods are compared by id; the others share the key 0, so the stable sort
        // keeps their order. Open 7, closed 3 and open 5 become 5, 7, 3.
        return std::pair(state, state == PeriodState::Open ? period->id : 0);
    });
    return sorted;
}

bool Counts(const R::VoteRankingGroup& result, Filter filter) {
    return filter == Filter::All || result.termType == int(filter);
}

RefList<R::VoteRanking> Ranked(const RefList<R::VoteRanking>& entries, Filter filter) {
    // Writes the totals into the given entries themselves. All of them must be done before the
    // next loop, which compares each total with every other.
    for (const auto& entry : entries) {
        entry->point = 0;
        for (const auto& result : entry->rankingGroupList)
            if (Counts(*result, filter)) entry->point += result->point;
    }
    // The place is one more than the number of entries with a higher total: 30, 20, 20 and 10
    // points give 1, 2, 2 and 4.
    for (const auto& entry : entries)
        entry->rank = 1 + static_cast<int>(std::ranges::count_if(
                              entries, [&](const auto& other) { return other->point > entry->point; }));
    auto ranked = entries.Copy();
    std::ranges::stable_sort(ranked, {}, [](const auto& entry) { return entry->rank; });
    return ranked;
}

}  // namespace VoteRules
