// Posting, finding, liking and following. A posted room's file is kept under a name made from its contents.

#include "data/const.h"
#include "data/room_file.h"
#include "kp/crypt.h"
#include "net/network_const.h"
#include "sandbox/server/database.h"
#include "sandbox/server/deeds.h"
#include "sandbox/server/room_board.h"
#include "sandbox/server/vote_calendar.h"

namespace sandbox {
namespace {

using Period = RoomBoard::Period;
using Rooms = RefList<R::DioramaRoomMetadata>;

constexpr int kPostsADay = 3, kMostFollows = 30, kHubRooms = 6, kLongestPage = 100;
constexpr int kMedalsPerLike = 20, kShareLength = 280;
// 524288 bytes, measured on the decoded file and not on its Base64 text.
constexpr std::size_t kLargestRoom = 512 << 10;
/// The likes that open each slot.
constexpr std::array kSlotLikes{0, 0, 5};

// clang-format off
struct Maker {
    static constexpr const char* kTopic = "rooms";
    // The total of likes at the player's last look at the top page. ReportLikes pays medals only
    // for what has come since.
    RECORD_FIELDS(
        (int, reportedLikes, "reported_likes")
    )
};
// clang-format on

/// The day of posts begins at four in the morning.
int PostsLeft(const RoomBoard& board, const Player& player) {
    std::int64_t dawn = player.Midnight() + 4 * 3600;
    // Before four o'clock today's dawn is still ahead, so the day began yesterday: at 02:00 posts
    // count from 04:00 of the day before.
    if (dawn > player.now) dawn -= kDaySeconds;
    // A clock that was ahead may have dated some after today.
    const RefList<RoomPost> today = board.PostsOf(player.invitationId).Where([&](const auto& post) {
        return post->at >= dawn && post->at <= player.now;
    });
    return std::max(kPostsADay - today.size(), 0);
}

// Two slots need no likes, so 0 to 4 likes give 2 open slots and 5 or more give 3.
int OpenSlots(int likes) {
    return static_cast<int>(std::ranges::count_if(kSlotLikes, [=](int needed) { return likes >= needed; }));
}

RefList<R::DioramaRoomStoregeInfo> Slots(int likes) {
    RefList<R::DioramaRoomStoregeInfo> slots;
    for (int no = 0; const int needed : kSlotLikes) *slots.AddNew() = {++no, needed, likes >= needed};
    return slots;
}

// A negative offset starts at the first room, and an offset past the end or a length of 0 or less
// gives an empty list. No page is longer than kLongestPage, whatever the client asks for.
Rooms Slice(const Rooms& rooms, int offset, int length) {
    Rooms slice = kEmptyList;
    for (int i = std::max(offset, 0); i < rooms.size() && slice.size() < std::min(length, kLongestPage); ++i)
        slice.push_back(rooms[i]);
    return slice;
}

// Made-up players are built from their number; only other ids are looked up in the database.
std::optional<Player> FindPlayer(Call& call, const std::string& invitationId) {
    const auto rival = RivalWithInvitationId(invitationId);
    return rival ? Rival(*rival) : call.database.PlayerByInvitation(invitationId);
}

// The result points into the board, so a change made through it is kept by saving that board. It
// is never null, as an unknown id is refused here.
Ref<RoomPost> RequestedPost(Call& call, const RoomBoard& board) {
    const auto post = ById(board.posts, call.Int("id"));
    Require(post, "その作品は見つかりません。");
    return post;
}

void ReportLikes(Player& player, R::DioramaTop& top) {
    // The new total is stored before the early return, so the same likes are not paid twice. Going
    // from 4 to 6 likes pays 2 * 20 = 40 medals, and as that passes 5 likes, both dialogs are
    // sent: 4 to 6 likes and 2 to 3 slots.
    const int before = std::exchange(player.State<Maker>().reportedLikes, top.totalIine);
    if (top.totalIine <= before) return;
    player.AddItem(Player::kMedalItem, (top.totalIine - before) * kMedalsPerLike);
    *(top.iineDialog = MakeRef<R::ValueChangeDialogData>()) = {before, top.totalIine};
    if (OpenSlots(top.totalIine) > OpenSlots(before))
        *(top.roomDialog = MakeRef<R::ValueChangeDialogData>()) = {OpenSlots(before), OpenSlots(top.totalIine)};
}

void GetTop(Call& call) {
    const auto board = RoomBoard::Open(call);
    const std::string me = call.player.invitationId;
    // Despite its name, `newest` is in the board's order, oldest first, until the slice taken from
    // its end is reversed below.
    const Rooms daily = board.Ranking(Period::Day), newest = board.Describe(board.posts);
    auto& top = *(call.reply.dioramaTop = MakeRef<R::DioramaTop>());
    // With 10 rooms the slice starts at 4 and holds the last six; with fewer than six the offset
    // is negative and Slice takes them all. A room's id is its place from 1, so the number of
    // posts is also the highest id. The contest's id is sent only when the client asks about the
    // current vote group.
    top = {.totalIine = board.TotalLikes(me),
           .followerCount = board.Followers(me),
           .remainingUploadCount = PostsLeft(board, call.player),
           .latestList = Slice(newest, newest.size() - kHubRooms, kHubRooms),
           .rooms = Slots(board.TotalLikes(me)),
           .maxTweetTextLength = kShareLength,
           .minDioramaRoomId = 1,
           .maxDioramaRoomId = board.posts.size(),
           .voteDioramaId = call.Int("group_id") == TheVote(call.player).groupId ? OpenRoomContest(call.player) : 0};
    std::ranges::reverse(top.latestList.Edit());
    if (const auto mine = board.PostsOf(me); !mine.empty()) {
        top.latest = board.Describe(*mine.front());
        // Describe sets no rank, so it is taken from the daily ranking. A room without likes in
        // the last day is not listed there and stays without one.
        if (const auto ranked = ById(daily, top.latest->id)) top.latest->rank = ranked->rank;
    }
    // This must follow the filling of `top`, as it reads the total from it and adds the dialogs to
    // it.
    ReportLikes(call.player, top);
    (call.reply.dioramaRanking = MakeRef<R::DioramaRanking>())->daily = Slice(daily, 0, kHubRooms);
}
const Endpoint getTop{"/getDioramaTop", GetTop};

void GetRanking(Call& call) {
    const auto board = RoomBoard::Open(call);
    auto& ranking = *(call.reply.dioramaRanking = MakeRef<R::DioramaRanking>());
    const auto page = [&](Period period) {
        const Rooms all = board.Ranking(period);
        // One count serves three lists, so it is the longest one's: 12, 30 and 80 rooms give 80. A
        // shorter list just yields an empty page once the offset has passed its end.
        ranking.maxCount = std::max(ranking.maxCount, all.size());
        return Slice(all, call.Int("offset"), call.Int("length") > 0 ? call.Int("length") : kLongestPage);
    };
    ranking.daily = page(Period::Day);
    ranking.weekly = page(Period::Week);
    ranking.monthly = page(Period::Month);
}
const Endpoint getRanking{"/getDioramaRanking", GetRanking};

// The count is that of all the player's rooms, not of the page. Unlike in GetRanking, a length of
// 0 gives an empty page here.
void GetPosts(Call& call) {
    const auto board = RoomBoard::Open(call);
    const Rooms mine = board.Describe(board.PostsOf(call.player.invitationId));
    *(call.reply.dioramaPost = MakeRef<R::DioramaPost>()) = {mine.size(),
                                                             Slice(mine, call.Int("offset"), call.Int("length"))};
}
const Endpoint getPosts{"/getDioramaPost", GetPosts};

void GetProfile(Call& call) {
    const auto board = RoomBoard::Open(call);
    const std::string me = call.player.invitationId;
    *(call.reply.profile = MakeRef<R::DioramaProfile>()) = {board.Describe(board.PostsOf(me)),
                                                            Slots(board.TotalLikes(me))};
}
const Endpoint getProfile{"/getDioramaProfile", GetProfile};

// Everything that can be refused is checked before the board changes. The file is stored before
// the board that names it, and the deed is counted after both.
void Post(Call& call) {
    auto board = RoomBoard::Open(call);
    Player& player = call.player;
    const std::string name = call.Text("name");
    const Bytes file = Kp::FromBase64(call.Text("data"));
    Require(player.Rank() >= Const::UnlockDioramaCreate, "まだ作品を投稿できません。");
    Require(PostsLeft(board, player) > 0, "本日の投稿はこれ以上できません。");
    Require(FitsLine(name, Diorama::RoomHeader::kMaxTitleLength), "その作品名は使えません。");
    // The size is tested first, so a file that is too large is not parsed at all.
    Require(file.size() <= kLargestRoom && Diorama::RoomFile::IsReadable(file), "その作品は投稿できません。");
    // The id is that of a contest, not of a room; 0 means an ordinary post, which is kept without
    // a member.
    const bool votes = call.Int("id") != 0;
    // The vote comes before the post is added, so if it throws, no room is left on the board.
    if (votes) VoteWithPost(player, call.Int("group_id"), call.Int("id"), call.Int("chara_id"));

    // The new post already counts in the size below, so on a board of 12 it gets id 13, which
    // keeps ids equal to places. Its texture is named by a hash of the contents, so equal files
    // share one document. `admired` stays false, which lets Open send the made-up players once the
    // day is over.
    const auto post = board.posts.AddNew();
    *post = {.id = board.posts.size(),
             .owner = player.invitationId,
             .ownerName = player.name,
             .name = name,
             .texture = Kp::Crypt::CalculateMD5(Kp::Crypt::CalculateHashType::SHA256, file) + ".jpeg",
             .at = player.now,
             .charaId = votes ? call.Int("chara_id") : 0};
    call.database.SaveDocument("/thumbnails/" + post->texture, file);
    board.Save(call);
    CountDeed(player, Deed::PostRoom);
    call.reply.dioramaRoom = board.Describe(*post);
    // Counted again with the new post on the board, so the number is what remains after it.
    call.reply.saveDiorama = MakeRef<R::SaveDiorama>(R::SaveDiorama{PostsLeft(board, player)});
}
const Endpoint saveDiorama{"/saveDiorama", Post};

// Posted files are saved under the path by which they are asked for, so the path itself is the
// key. A path with no document gives no content.
std::optional<Page::Content> ServeRoom(const Page::Visit& visit) {
    const auto file = visit.database.Document(visit.path);
    return file ? std::optional(Page::Content{*file, "image/jpeg"}) : std::nullopt;
}
const Page thumbnails{"/thumbnails/", ServeRoom};

void SearchRoom(Call& call) {
    const auto board = RoomBoard::Open(call);
    // Text that is not a number becomes 0, which no room has, since ids start at 1. A room that is
    // not found leaves the reply without one and is not refused, unlike in VisitRoom.
    if (const auto post = ById(board.posts, engine::ParseInt(call.Text("id")).value_or(0)))
        call.reply.dioramaRoom = board.Describe(*post);
}
const Endpoint searchRoom{"/searchDioramaRoom", SearchRoom};

void VisitRoom(Call& call) {
    const auto board = RoomBoard::Open(call);
    const auto post = RequestedPost(call, board);
    // Looking at one's own room is allowed but does not count as a visit.
    if (post->owner != call.player.invitationId) CountDeed(call.player, Deed::VisitRoom);
    call.reply.dioramaRoom = board.Describe(*post);
}
const Endpoint visitRoom{"/visitDioramaRoom", VisitRoom};

void Like(Call& call) {
    auto board = RoomBoard::Open(call);
    const auto post = RequestedPost(call, board);
    const std::string me = call.player.invitationId;
    Require(post->owner != me, "自分の作品にはイイネできません。");
    // A player can like a room once, however long ago that was. This case has a return code of its
    // own, apart from the plain refusals.
    if (post->likes.Find([&](const auto& like) { return like->by == me; }))
        throw Refusal(NetworkConst::ReturnCode::CODE_DIORAMA_GOOD_MORE, "すでにイイネしています。");
    *post->likes.AddNew() = {.by = me, .at = call.player.now};
    board.Save(call);
    CountDeed(call.player, Deed::LikeRoom);
}
const Endpoint iine{"/iine", Like};

void SearchUser(Call& call) {
    const std::string id = call.Text("invitation_id");
    const auto other = FindPlayer(call, id);
    // An unknown id is no refusal: the reply simply has no user in it.
    if (!other) return;
    const auto board = RoomBoard::Open(call);
    const Rooms newest = board.Describe(board.PostsOf(id));
    auto& user = *(call.reply.dioramaUser = MakeRef<R::DioramaUser>());
    user = {.userName = other->name,
            .totalIine = board.TotalLikes(id),
            .followerCount = board.Followers(id),
            .lastUploadDate = newest.empty() ? "" : newest.front()->date,
            .iinetList = newest.Copy(),
            .latestList = newest,
            .isFollow = static_cast<bool>(board.FindFollow(call.player.invitationId, id))};
    // The list by likes is sorted as a copy, so that latestList stays newest first. Rooms with
    // equal likes stay newest first here too.
    std::ranges::stable_sort(user.iinetList.Edit(), std::greater(), [](const auto& room) { return room->iine; });
    for (const auto& owned : other->costumes) {
        const auto row = ById(Master::Get().costumes, owned->costumeId);
        // The first costume found in the master data is taken whoever wears it, so that there is
        // an icon at all. After that only a costume of the partner with a higher rarity replaces
        // it: another member's 3, then the partner's 4 and 5, ends at 5.
        if (!row || (user.iconId != 0 && (row->charaId != other->partner || row->rarity <= user.rarity))) continue;
        user.iconId = row->id;
        user.rarity = row->rarity;
    }
}
const Endpoint searchUser{"/searchDioramaUser", SearchUser};

RefList<Gesture> FollowsOf(const RoomBoard& board, const Player& player) {
    return board.follows.Where([&](const auto& follow) { return follow->by == player.invitationId; });
}

void GetFollows(Call& call) {
    const auto board = RoomBoard::Open(call);
    const auto follows = FollowsOf(board, call.player);
    auto& reply = *(call.reply.follow = MakeRef<R::DioramaFollow>(R::DioramaFollow{kMostFollows, follows.size()}));
    for (const auto& follow : follows) {
        // Newest first, so the front post gives the picture and the last upload. Someone without
        // posts gets empty texts for both.
        const auto posts = board.PostsOf(follow->of);
        *reply.list.AddNew() = {.texture = posts.empty() ? "" : posts.front()->texture,
                                .invitationId = follow->of,
                                .userName = FindPlayer(call, follow->of).value().name,
                                .totalIine = board.TotalLikes(follow->of),
                                .followerCount = board.Followers(follow->of),
                                .lastUploadDate = posts.empty() ? "" : ShownDate(posts.front()->at),
                                .followDate = DateText(follow->at)};
    }
}
const Endpoint getFollowList{"/getFollowList", GetFollows};

void Follow(Call& call) {
    auto board = RoomBoard::Open(call);
    const std::string me = call.player.invitationId, other = call.Text("invitation_id");
    Require(other != me, "自分はフォローできません。");
    // GetFollows takes the followed player's name without checking that there is one, so an id
    // that nobody has must not get into the list.
    Require(FindPlayer(call, other), "そのユーザは見つかりません。");
    // Following again ends quietly, before the limit is checked: it is not refused at 30 follows,
    // adds no second entry and counts no deed.
    if (board.FindFollow(me, other)) return;
    Require(FollowsOf(board, call.player).size() < kMostFollows, "これ以上フォローできません。");
    *board.follows.AddNew() = {me, other, call.player.now};
    board.Save(call);
    CountDeed(call.player, Deed::FollowPlayer);
}
const Endpoint follow{"/follow", Follow};

void Unfollow(Call& call) {
    auto board = RoomBoard::Open(call);
    // FindFollow returns the entry held in the list itself. When there is no such follow it is
    // null, which matches no entry, so the list stays as it is.
    std::erase(board.follows.Edit(), board.FindFollow(call.player.invitationId, call.Text("invitation_id")));
    board.Save(call);
}
const Endpoint deleteFollow{"/deleteFollow", Unfollow};

}  // namespace
}  // namespace sandbox
