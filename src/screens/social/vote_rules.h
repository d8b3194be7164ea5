#pragma once

#include "data/records/vote.h"

namespace VoteRules {

/// In the order in which the periods are listed.
enum class PeriodState { Open, Coming, Closed };
/// The halves have the values of a result's `termType`.
enum class Filter { All = 0, First = 1, Latter = 2 };

/// Whether a date of a reply lies strictly before the present, or after it.
bool HasPassed(std::string_view date);
bool IsAhead(std::string_view date);
/// The running vote has ended, so its ranking is final.
bool IsFinal();
/// "投票期間:…まで", with the last date that the vote top has heard of.
std::string PeriodText();

PeriodState StateOf(const OrsolResponse::VoteGroup& period);
/// Open periods by id, then the coming and then the closed ones, each in the order given.
RefList<OrsolResponse::VoteGroup> SortedPeriods(const RefList<OrsolResponse::VoteGroup>& periods);

bool Counts(const OrsolResponse::VoteRankingGroup& result, Filter filter);
/// Gives each entry the total of the results that count and its place, which equal totals share. Returns them by place.
RefList<OrsolResponse::VoteRanking> Ranked(const RefList<OrsolResponse::VoteRanking>& entries, Filter filter);

}  // namespace VoteRules
