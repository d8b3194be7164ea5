// The friend list, and invitations.

#include "sandbox/server/friends.h"

#include "data/records/friend.h"
#include "data/records/login.h"
#include "sandbox/server/battle.h"
#include "sandbox/server/database.h"
#include "sandbox/server/deeds.h"
#include "sandbox/server/endpoint.h"
#include "sandbox/server/login_news.h"
#include "sandbox/server/rewards.h"

namespace sandbox {
namespace {

// clang-format off
struct FriendRows {
    RECORD_FIELDS(
        (List<int>, friends, "friends")  // the rivals with whom every account begins
        (List<int>, applicants, "applicants")
        (int, fullInviter, "full_inviter")  // the rival who can invite no more
        (int, maxInvites, "max_invites")
        (int, pointsPerSupport, "points_per_support")
        (RewardRow, invitationReward, "invitation_reward")  // for both sides
        (RewardRow, postReward, "post_reward")
    )
};

// What an account keeps about its friends, with rivals given by index. `inviter` is the ID that
// this player entered, while `invited` counts the accounts that entered this player's.
// `returnedSupports` is how many borrowings have been paid back so far.
struct Circle {
    static constexpr const char* kTopic = "friends";
    RECORD_FIELDS(
        (List<int>, friends, "friends")  // both are absent until first used
        (List<int>, applicants, "applicants")
        (std::string, inviter, "inviter")
        (int, invited, "invited")
        (bool, posted, "posted")
        (int, returnedSupports, "returned_supports")
    )
};
// clang-format on

enum class FriendAction { Ask = 1, Approve, Reject, Remove, RejectAll };
/// The values of a reply's `invalid`.
enum InvitationResult { kAccepted, kWrongId, kAlreadyEntered, kInviterFull };

const DataFile<FriendRows> Rows{"friends"};

Circle& CircleOf(Player& player) {
    auto& circle = player.State<Circle>();
    // Absent and empty differ: a player who has removed every friend keeps an empty list and does
    // not get the first ones back. The copy lets the account's list change without touching the
    // rows.
    if (!circle.friends) circle.friends = Rows().friends.Copy();
    if (!circle.applicants) circle.applicants = Rows().applicants.Copy();
    return circle;
}

// Rival 0 was here 3 minutes ago, rival 9 after 57 minutes and rival 10 after 63. The times never
// move on, for they hang on the index alone.
int MinutesAway(int rival) { return 3 + rival * 6; }

Ref<R::Friend> DescribeFriend(Player& player, int index) {
    const Player rival = Rival(index);
    // Without her assists, for so she is lent as a supporter.
    const auto costume = GroupFighter(rival, {FaceOf(rival)});
    // The text and the number for the last visit both come from `MinutesAway`, so they agree:
    // rival 2 is 15 minutes or 900 seconds back. `friendFlag` is seen from the asking player,
    // everything else is the rival's.
    return MakeRef<R::Friend>(R::Friend{.userId = rival.userId,
                                        .invitationId = rival.invitationId,
                                        .name = rival.name,
                                        .rank = rival.Rank(),
                                        .friendFlag = IsFriend(player, index),
                                        .lastPlayTime = LastPlayOf(index),
                                        .lastPlayTimeInt = player.now - MinutesAway(index) * 60,
                                        .userCostume = costume,
                                        .userChara = rival.Member(costume->charaId)});
}

void ListFriends(Call& call) {
    const Circle& circle = CircleOf(call.player);
    const auto list = call.reply.friendList = MakeRef<R::FriendList>();
    *list = {circle.invited, Rows().maxInvites, FriendLimit(call.player.Rank()), circle.posted};
    // Must come after the assignment above, which replaces the whole record and with it the lists.
    for (const int rival : circle.friends) list->friends.push_back(DescribeFriend(call.player, rival));
    for (const int rival : circle.applicants) list->requests.push_back(DescribeFriend(call.player, rival));
}
const Endpoint getFriendList{"/getFriendList", ListFriends};

// Finds rivals only. The ID of another account is refused here, though `EnterInviter` accepts it.
int NamedRival(const Call& call) {
    const auto rival = RivalWithInvitationId(call.Text("invitation_id"));
    Require(rival, "そのプレイヤーは見つかりません。");
    return *rival;
}

void Search(Call& call) {
    Require(call.Text("invitation_id") != call.player.invitationId, "自分の招待IDは検索できません。");
    call.reply.friendSearchResult = MakeRef<R::FriendSearchResult>();
    call.reply.friendSearchResult->user = DescribeFriend(call.player, NamedRival(call));
}
const Endpoint friendSearch{"/friendSearch", Search};

void TakeOut(List<int>& rivals, int rival, const char* whenAbsent) {
    // Being absent is refused and not passed over, which `Approve` relies on to turn away rivals
    // who never applied.
    Require(rivals.contains(rival), whenAbsent);
    rivals = rivals.Where([=](int other) { return other != rival; });
}

void RequireRoom(Player& player) {
    // Open requests count as well, because they later become friends without another check. At
    // rank 30 the limit is 20 + 15 = 35, so 34 together still leave room for one.
    Require(FriendsOf(player).size() + player.State<FriendRequests>().rivals.size() < FriendLimit(player.Rank()),
            "トモダチの人数が上限に達しています。");
}

void Reject(Player& player, int rival) { TakeOut(CircleOf(player).applicants, rival, "その申請はありません。"); }

void Approve(Player& player, int rival) {
    // Checked before the application is taken out, so a full list leaves the applicant waiting.
    RequireRoom(player);
    Reject(player, rival);
    CircleOf(player).friends.push_back(rival);
}

/// Asking the same player again changes nothing, and asking an applicant approves.
void Ask(Player& player, int rival) {
    Require(!IsFriend(player, rival), "すでにトモダチです。");
    auto& asked = player.State<FriendRequests>();
    if (asked.rivals.contains(rival)) return;
    CountDeed(player, Deed::AskFriend);
    // `Approve` makes its own check for room, and no request is left open, since the rival is a
    // friend at once.
    if (CircleOf(player).applicants.contains(rival)) return Approve(player, rival);
    RequireRoom(player);
    asked.rivals.push_back(rival);
    // One day serves all open requests, so a new one makes the earlier ones wait with it.
    asked.lastDay = player.Day();
}

void ChangeFriends(Call& call) {
    Player& player = call.player;
    switch (FriendAction(call.Int("request_type"))) {
        case FriendAction::Ask:
            return Ask(player, NamedRival(call));
        case FriendAction::Approve:
            return Approve(player, NamedRival(call));
        case FriendAction::Reject:
            return Reject(player, NamedRival(call));
        case FriendAction::Remove:
            return TakeOut(CircleOf(player).friends, NamedRival(call), "そのプレイヤーはトモダチではありません。");
        case FriendAction::RejectAll:
            // Empty and not absent, or `CircleOf` would bring back the first applicants.
            CircleOf(player).applicants = kEmptyList;
            return;
    }
    // Reached by numbers that stand for none of the actions, as each case returns.
    throw Refusal(kRefused, "その操作はできません。");
}
const Endpoint changeFriends{"/friend", ChangeFriends};

/// The inviter is a rival or another account of this sandbox.
InvitationResult EnterInviter(Call& call) {
    const std::string id = call.Text("invitation_id");
    Circle& circle = CircleOf(call.player);
    // An inviter can be entered once per account. This is tested first, so a second attempt gets
    // this answer whatever ID it brings.
    if (!circle.inviter.empty()) return kAlreadyEntered;
    if (id == call.player.invitationId) return kWrongId;

    // Accounts are looked up before rivals. The limit is tested before anything changes: with a
    // maximum of 3, the third entry raises the count from 2 to 3 and the fourth is turned away.
    if (auto inviter = call.database.PlayerByInvitation(id)) {
        if (CircleOf(*inviter).invited >= Rows().maxInvites) return kInviterFull;
        ++CircleOf(*inviter).invited;
        inviter->ComeBackAt(call.player.now);
        Give(*inviter, Rows().invitationReward, GiftNote{"トモダチ招待報酬", "あなたの招待IDが入力されました。"});
        // The inviter is not the player who makes this call, so the new count and the gift are
        // saved here.
        call.database.Save(*inviter);
    } else {
        const auto rival = RivalWithInvitationId(id);
        if (!rival) return kWrongId;
        if (*rival == Rows().fullInviter) return kInviterFull;
    }
    // Set only after all the checks, so a wrong ID or a full inviter leaves the player free to try
    // another.
    circle.inviter = id;
    Give(call.player, Rows().invitationReward, GiftNote{"招待ID入力報酬", "招待IDを入力した報酬です。"});
    return kAccepted;
}
// The reply carries the number of the result: 0 when accepted, 1 to 3 for the reasons against it.
const Endpoint friendInvite{"/friendInvite", [](Call& call) { call.reply.invalid = EnterInviter(call); }};

void RewardPost(Call& call) {
    // `exchange` returns the old value while it sets the flag, so the first call finds false and
    // is paid, and later ones are reported as invalid.
    call.reply.invalid = std::exchange(CircleOf(call.player).posted, true);
    if (!call.reply.invalid)
        Give(call.player, Rows().postReward, GiftNote{"ツイート報酬", "招待をツイートした報酬です。"});
}
const Endpoint getTweetBonus{"/getTweetBonus", RewardPost};

}  // namespace

List<int> FriendsOf(Player& player) { return CircleOf(player).friends; }

std::string LastPlayOf(int rival) {
    const int minutes = MinutesAway(rival);
    // Rounded down to whole units: 57 minutes stay minutes, 63 become one hour, and a full 1440
    // are the first to count as a day.
    if (minutes < 60) return Format("{0}分前", minutes);
    return minutes < 24 * 60 ? Format("{0}時間前", minutes / 60) : Format("{0}日前", minutes / (24 * 60));
}

void CatchUpWithFriends(Player& player, R::LoginData& login) {
    Circle& circle = CircleOf(player);
    login.usedInvitationId = circle.inviter;

    // Any day other than that of the last request will do. The exchange empties the requests as
    // they become friends, so none is added twice.
    if (auto& asked = player.State<FriendRequests>(); asked.lastDay != player.Day())
        circle.friends.Append(std::exchange(asked.rivals, kEmptyList));

    // A clock that is set back makes today's deeds of some that have been paid already.
    const int borrowed = std::max(DeedsEver(player, Deed::BorrowSupporter) - DeedsToday(player, Deed::BorrowSupporter),
                                  circle.returnedSupports);
    // Today's borrowings wait for a later day. With 12 ever, 2 of them today and 7 paid, 10 count
    // and 3 are returned; a second login that day finds 10 paid and returns none. If the clock
    // goes back and 5 fall on today, the maximum holds the count at 10, so nothing is taken back
    // or paid again.
    const int returned = borrowed - std::exchange(circle.returnedSupports, borrowed);
    Give(player, {.type = Const::RewardType::FriendPoint, .count = returned * Rows().pointsPerSupport});
    // Only the newly returned supports are paid above, but the reply shows the running total in
    // `LoginNews`, and its points are worked out from that total.
    login.usedSupporterCount = player.State<LoginNews>().supports += returned;
    login.getFriendPoint = login.usedSupporterCount * Rows().pointsPerSupport;
}

}  // namespace sandbox
