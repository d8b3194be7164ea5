#pragma once

#include "data/records/reply.h"

/// The running popularity vote, as the home, room and vote replies have described it.
class VoteArgument {
public:
    ENGINE_MEMBER_ENUM(VoteType, Gacha = 0, Quest, Diorama)

    void InitVoteHome(Ref<OrsolResponse::HomeVote> vote) { vote_ = std::move(vote); }
    void InitVoteDiorama(int voteId) { dioramaVoteId_ = voteId; }
    void InitLastVoteDate(std::string lastDate) { lastVoteDate_ = std::move(lastDate); }

    bool IsVotePeriod() const { return GetGroupId() != 0; }
    /// 0 without a vote.
    int GetGroupId() const;
    /// True while the vote's end is still to come.
    bool IsPublicationResult() const;
    const Ref<OrsolResponse::HomeVote>& GetHomeVote() const { return vote_; }
    const std::string& GetLastVote() const { return lastVoteDate_; }
    /// 0 when there is no vote of that type.
    int GetVoteId(VoteType type) const;

private:
    Ref<OrsolResponse::HomeVote> vote_;
    int dioramaVoteId_ = 0;
    std::string lastVoteDate_;
};
