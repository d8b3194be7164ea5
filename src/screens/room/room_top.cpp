/*
 * Requests the hub's record, passes its text limit and contest id to GameData, and merges gains
 * left in the same player's previous record into the new one before remembering it.
 */
#include "screens/room/room_top.h"

#include "data/game_data.h"
#include "data/records/room.h"
#include "net/social_endpoints.h"

namespace {

using Gain = Ref<OrsolResponse::ValueChangeDialogData>;

/// By the player's invitation id.
std::map<std::string, Ref<OrsolResponse::DioramaTop>> latestTops;
const engine::OnReset reset{[] { latestTops.clear(); }};

// Keeps the older starting value: prev 10 followed by prev 12 leaves 10, so the new gain covers
// both. Without a new gain the old one moves over whole.
void Carry(const Gain& before, Gain& gain) {
    if (before && gain)
        gain->prev = before->prev;
    else if (before)
        gain = before;
}

}  // namespace

Task<Reply> FetchRoomTop() {
    auto& vote = GameData::voteArgment;
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::GetDioramaTop(vote.GetGroupId(), done); });
    if (!reply) co_return reply;
    const auto top = reply->dioramaTop;
    GameData::MaxTweetTextLength = top->maxTweetTextLength;
    vote.InitVoteDiorama(top->voteDioramaId);
    auto& latest = latestTops[GameData::userData->invitationId];
    if (latest) {
        Carry(latest->iineDialog, top->iineDialog);
        Carry(latest->roomDialog, top->roomDialog);
    }
    latest = top;
    co_return reply;
}
