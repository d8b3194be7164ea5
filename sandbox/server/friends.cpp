#include "sandbox/server/friends.h"

#include "sandbox/server/deeds.h"
#include "sandbox/server/endpoint.h"

namespace sandbox {
namespace {

constexpr int kAsk = 1;

/// Asking the same player again changes nothing.
void Ask(Call& call) {
    if (call.Int("request_type") != kAsk) throw Refusal(kRefused, "その操作はできません。");
    const auto rival = RivalWithInvitationId(call.Text("invitation_id"));
    if (!rival) throw Refusal(kRefused, "そのプレイヤーは見つかりません。");
    if (IsFriend(*rival)) throw Refusal(kRefused, "すでにトモダチです。");
    auto& asked = call.player.State<FriendRequests>().rivals;
    if (std::ranges::count(asked, *rival)) return;
    if (kFriends + asked.size() >= FriendLimit(call.player.Rank()))
        throw Refusal(kRefused, "トモダチの人数が上限に達しています。");
    asked.push_back(*rival);
    CountDeed(call.player, Deed::AskFriend);
}
const Endpoint ask{API::Friend, Ask};

}  // namespace
}  // namespace sandbox
