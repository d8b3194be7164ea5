/*
 * The board is one document shared by all accounts, and it starts from the sample rooms when none
 * is saved yet. Open has to come first: it loads the document, sets the clock that period counts
 * use and lets the made-up players visit rooms that are due. Likes, followers and rankings are
 * counted anew from the posts and follows at each question, so there are no totals to keep in
 * step. Whoever changes an opened board must call Save, or the change ends with the request.
 */
#include "sandbox/server/room_board.h"

#include "data/room_file.h"
#include "sandbox/server/database.h"

namespace sandbox {
namespace {

constexpr const char* kDocument = "rooms";
constexpr int kAdmirers = 6, kNewFollowers = 2;

// clang-format off
struct SampleRoom {
    RECORD_FIELDS(
        (std::string, name, "name")
        (int, hoursAgo, "hours_ago")
        (List<int>, likes, "likes")  // in a day, a week and a month
        (int, charaId, "chara_id")
    )
};
// clang-format on

const DataFile<RefList<SampleRoom>> sampleRooms{"sample_rooms"};

/// Room n is the work of rival n - 1.
RoomBoard FirstBoard(std::int64_t now) {
    RoomBoard board;
    for (const auto& row : sampleRooms()) {
        // The size before the row is added numbers the rival, so the first row belongs to rival 0
        // and gets id 1. The 407 seconds per rival set apart rooms with equal hours: rival 2 at 5
        // hours gets now - 18000 - 814.
        const int rival = board.posts.size();
        const Player owner = Rival(rival);
        *board.posts.AddNew() = {.id = rival + 1,
                                 .owner = owner.invitationId,
                                 .ownerName = owner.name,
                                 .name = row->name,
                                 .texture = Format("sample{0}.jpeg", rival + 1),
                                 .at = now - row->hoursAgo * 3600 - rival * 407,
                                 .charaId = row->charaId,
                                 .pastLikes = row->likes,
                                 .admired = true};
    }
    return board;
}

}  // namespace

RoomBoard RoomBoard::Open(Call& call) {
    const auto saved = call.database.Document(kDocument);
    RoomBoard board = saved ? record::FromJson<RoomBoard>(*saved) : FirstBoard(call.player.now);
    // The clock is not among the record's fields, so it has to be set after each load, and before
    // Admire, which stamps its likes with it.
    board.now_ = call.player.now;
    // Due means posted before today's midnight, not 24 hours ago: a room from 23:50 is due ten
    // minutes later.
    const auto due =
        board.posts.Where([&](const auto& post) { return !post->admired && post->at < call.player.Midnight(); });
    for (const auto& post : due) board.Admire(*post);
    if (!saved || !due.empty()) board.Save(call);
    return board;
}

void RoomBoard::Save(Call& call) const { call.database.SaveDocument(kDocument, record::ToJson(*this)); }

/// The day after it was posted, some of the made-up players like a room, and a few follow its owner.
void RoomBoard::Admire(RoomPost& post) {
    post.admired = true;
    // Only rooms from the sample file are given past likes, so this finds the made-up players'
    // rooms.
    const RefList<RoomPost> samples =
        posts.Where([](const auto& other) { return static_cast<bool>(other->pastLikes); });
    for (int i = 0; i < std::min(kAdmirers, samples.size()); ++i) {
        // Each post id starts two samples further on, so that different rivals become followers.
        // With 10 samples, post 11 starts at 22 % 10 = 2 and takes samples 2 to 7, and post 12
        // starts at 4. The loop never runs past the number of samples, so no rival likes a room
        // twice.
        const std::string rival = samples[(post.id * kNewFollowers + i) % samples.size()]->owner;
        *post.likes.AddNew() = {.by = rival, .at = now_};
        if (i < kNewFollowers && !FindFollow(rival, post.owner)) *follows.AddNew() = {rival, post.owner, now_};
    }
}

int RoomBoard::Likes(const RoomPost& post, Period period) const {
    static constexpr std::array kDays{1, 7, 30};
    const std::int64_t since = period == Period::Ever ? 0 : now_ - kDays.at(int(period)) * kDaySeconds;
    // Past likes are fixed numbers by period, and Ever uses the last one: with 3, 10 and 40, Day
    // gives 3 and both Month and Ever give 40.
    const int past = post.pastLikes.empty() ? 0 : post.pastLikes[std::min(int(period), post.pastLikes.size() - 1)];
    return past +
           static_cast<int>(std::ranges::count_if(post.likes, [=](const auto& like) { return like->at > since; }));
}

int RoomBoard::TotalLikes(const std::string& player) const {
    int total = 0;
    for (const auto& post : PostsOf(player)) total += Likes(*post);
    return total;
}

int RoomBoard::Followers(const std::string& player) const {
    constexpr int kLikesPerFollower = 12;
    // A made-up player has one follower for every 12 likes, rounded down, besides the recorded
    // ones: 30 likes give 2.
    const int madeUp = RivalWithInvitationId(player) ? TotalLikes(player) / kLikesPerFollower : 0;
    return madeUp +
           static_cast<int>(std::ranges::count(follows, player, [](const auto& follow) { return follow->of; }));
}

Ref<Gesture> RoomBoard::FindFollow(const std::string& by, const std::string& of) const {
    return follows.Find([&](const auto& follow) { return follow->by == by && follow->of == of; });
}

RefList<RoomPost> RoomBoard::PostsOf(const std::string& player) const {
    RefList<RoomPost> theirs = posts.Where([&](const auto& post) { return post->owner == player; });
    std::ranges::reverse(theirs.Edit());
    return theirs;
}

RefList<R::DioramaRoomMetadata> RoomBoard::Ranking(Period period) const {
    RefList<R::DioramaRoomMetadata> ranking = kEmptyList;
    for (const auto& post : posts) {
        const auto row = Describe(*post);
        // Describe fills in the likes of all time, which are replaced here by those of the period.
        if ((row->iine = Likes(*post, period)) > 0) ranking.push_back(row);
    }
    // Equal rooms keep the board's order, the earlier post first, and still get places of their
    // own: 9, 5 and 5 likes become places 1, 2 and 3.
    std::ranges::stable_sort(ranking.Edit(), std::greater(), [](const auto& row) { return row->iine; });
    for (int place = 0; const auto& row : ranking) row->rank = ++place;
    return ranking;
}

Ref<R::DioramaRoomMetadata> RoomBoard::Describe(const RoomPost& post) const {
    // Early posts have titles of any shape, which would cover what is beside them.
    const auto title = engine::Substring(engine::WithoutControls(post.name), 0, Diorama::RoomHeader::kMaxTitleLength);
    return MakeRef<R::DioramaRoomMetadata>(R::DioramaRoomMetadata{.id = post.id,
                                                                  .texture = post.texture,
                                                                  .name = title,
                                                                  .iine = Likes(post),
                                                                  .date = ShownDate(post.at),
                                                                  .userName = engine::WithoutControls(post.ownerName),
                                                                  .invitationId = post.owner,
                                                                  .charaId = post.charaId});
}

RefList<R::DioramaRoomMetadata> RoomBoard::Describe(const RefList<RoomPost>& list) const {
    RefList<R::DioramaRoomMetadata> rows = kEmptyList;
    for (const auto& post : list) rows.push_back(Describe(*post));
    return rows;
}

}  // namespace sandbox
