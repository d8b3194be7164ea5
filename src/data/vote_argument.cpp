/*
 * Answers from the vote last handed in, with 0 or false when there is none; the `Diorama` id is
 * kept apart and needs no vote.
 */
#include "data/vote_argument.h"

#include "data/local_date_time.h"
#include "data/records/home.h"

int VoteArgument::GetGroupId() const { return vote_ ? vote_->groupId : 0; }

bool VoteArgument::IsPublicationResult() const {
    return vote_ && LocalDateTime::FromDateTimeFormat(vote_->endDate) > LocalDateTime::Unixtime();
}

int VoteArgument::GetVoteId(VoteType type) const {
    if (type == VoteType::Diorama) return dioramaVoteId_;
    return type == VoteType::Quest && vote_ ? vote_->questVoteId : 0;
}
