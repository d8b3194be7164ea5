#pragma once

#include "data/records/room.h"
#include "sandbox/server/endpoint.h"

namespace sandbox {

// clang-format off

/// A like or a follow. Players are named by their invitation ids.
struct Gesture {
    RECORD_FIELDS(
        (std::string, by, "by")
        (std::string, of, "of")  // whom a follow follows
        (std::int64_t, at, "at")
    )
};

struct RoomPost {
    RECORD_FIELDS(
        (int, id, "id")
        (std::string, owner, "owner")
        (std::string, ownerName, "owner_name")
        (std::string, name, "name")
        (std::string, texture, "texture")
        (std::int64_t, at, "at")
        (int, charaId, "chara_id")
        (List<int>, pastLikes, "past_likes")  // of a made-up player's room, for each period
        (RefList<Gesture>, likes, "likes", kEmptyList)
        (bool, admired, "admired")  // the made-up players have been to see it
    )
};

/// The posted rooms and who follows whom, shared by all accounts. The made-up players' rooms come first.
class RoomBoard {
public:
    enum class Period { Day, Week, Month, Ever };

    RECORD_FIELDS(
        (RefList<RoomPost>, posts, "posts", kEmptyList)  // oldest first; an id is the place, from 1
        (RefList<Gesture>, follows, "follows", kEmptyList)
    )

    // clang-format on

    /// Brings it up to the time of the request, and saves that.
    static RoomBoard Open(Call& call);
    void Save(Call& call) const;

    int Likes(const RoomPost& post, Period period = Period::Ever) const;
    int TotalLikes(const std::string& player) const;
    int Followers(const std::string& player) const;
    Ref<Gesture> FindFollow(const std::string& by, const std::string& of) const;

    /// Newest first.
    RefList<RoomPost> PostsOf(const std::string& player) const;
    /// The rooms that were liked in the period, most liked first, with their places and that period's likes.
    RefList<R::DioramaRoomMetadata> Ranking(Period period) const;
    Ref<R::DioramaRoomMetadata> Describe(const RoomPost& post) const;
    RefList<R::DioramaRoomMetadata> Describe(const RefList<RoomPost>& list) const;

private:
    void Admire(RoomPost& post);

    std::int64_t now_ = 0;
};

}  // namespace sandbox
