/*
 * Exercises posting, liking, following, voting and buying for rooms by calling the endpoints in
 * process. `player` is the account that asks: Become replaces it with a new one, and a test that
 * needs the first again keeps a copy and assigns it back. Where a test needs posts that the
 * endpoints would not make, it saves a board document into the server's folder before its next
 * request.
 */
#include "data/api.h"
#include "data/records/room.h"
#include "data/room_file.h"
#include "kp/crypt.h"
#include "sandbox/server/room_board.h"
#include "sandbox/server/vote_calendar.h"
#include "tests/sandbox/player_test.h"

namespace sandbox {
namespace {

class SandboxRooms : public SandboxPlayer {
protected:
    SandboxRooms() { Become(true); }

    // Ask sends the session id "open", so a new account must carry it before its first request.
    void Become(bool veteran) { (player = game.Seed(veteran)).sessionId = "open"; }
    Ref<R> Post(const Bytes& file, std::string_view more = "") {
        return Ask(API::SaveDiorama, Format(R"(,"name":"部屋","data":"{0}"{1})", Kp::ToBase64(file), more));
    }
    static std::string CodeOf(const Ref<R>& reply) { return reply->status->code; }

    const Bytes room = Diorama::RoomFile().Write();
};

TEST_F(SandboxRooms, AnotherAccountCanFetchLikeAndFollowAPost) {
    const auto posted = Post(room)->dioramaRoom;
    const Player maker = player;
    const auto id = Format(R"(,"id":{0})", posted->id);
    EXPECT_EQ(CodeOf(Ask(API::Iine, id)), "SB-430") << "one's own";
    EXPECT_EQ(game.Show("/thumbnails/" + posted->texture, nullptr).value().body, room);

    Become(false);
    EXPECT_EQ(CodeOf(Ask(API::Iine, id)), "SB-0");
    EXPECT_EQ(CodeOf(Ask(API::Iine, id)), "SB-337");
    game.Edit(maker.userId, [](Player& early) { early.name = "上\n下"; });
    const auto whom = Format(R"(,"invitation_id":"{0}")", maker.invitationId);
    Ask(API::Follow, whom);
    const auto followed = Ask(API::GetFollowList)->follow->list[0];
    EXPECT_EQ(std::pair(followed->texture, followed->userName), std::pair(posted->texture, std::string("上下")));
    EXPECT_EQ(Ask(API::SearchDioramaUser, whom)->dioramaUser->userName, "上下");

    // This copy is older than the like and the follow, and Ask saves it over the stored account.
    // Both counts must therefore come from outside the maker's own record.
    player = maker;
    const auto top = Ask(API::GetDioramaTop)->dioramaTop;
    EXPECT_EQ(std::tuple(top->iineDialog->curr, top->followerCount), std::tuple(1, 1));
    EXPECT_FALSE(Ask(API::GetDioramaTop)->dioramaTop->iineDialog);
}

TEST_F(SandboxRooms, TheHubOpensWhateverHasGatheredOnTheBoard) {
    RoomBoard board;
    const auto post = board.posts.AddNew();
    *post = {.id = 1, .name = "上\n下" + std::string(38, 'a'), .admired = true};
    for (int count = 0; count < 60'000; ++count) post->likes.AddNew()->at = 1;
    Database(folder / "server").SaveDocument("rooms", record::ToJson(board));
    const auto shown = Ask(API::GetDioramaTop)->dioramaTop->latestList.at(0);
    EXPECT_EQ(shown->iine, 60'000);
    // Without the line break the name has 2 + 38 = 40 characters, of which 15 are shown: 2 + 13.
    EXPECT_EQ(shown->name, "上下" + std::string(13, 'a')) << "an early post";
}

TEST_F(SandboxRooms, OnlyThreeModestRealRoomsADayAreTaken) {
    for (const Bytes& file : {Bytes("no room"), Bytes(600'000, 'x') + room}) EXPECT_EQ(CodeOf(Post(file)), "SB-430");
    // This "name" follows the one that Post writes, and the later one counts. The last has 16
    // characters, one more than a shown name keeps.
    for (const char* name : {"", "上\\n下", "⸻⸻⸻", "一二三四五六七八九十一二三四五六"})
        EXPECT_EQ(CodeOf(Post(room, Format(R"(,"name":"{0}")", name))), "SB-430") << name;
    RoomBoard board;
    // Dated a day ahead, these posts must not use up today's three.
    for (const int id : {1, 2, 3})
        *board.posts.AddNew() = {.id = id, .owner = player.invitationId, .at = player.now + kDaySeconds};
    Database(folder / "server").SaveDocument("rooms", record::ToJson(board));
    for (const int left : {2, 1, 0})
        EXPECT_EQ(Post(room)->saveDiorama->remainingUploadCount, left) << "whatever a clock that was ahead has dated";
    EXPECT_EQ(CodeOf(Post(room)), "SB-430");
    Become(false);
    EXPECT_EQ(CodeOf(Post(room)), "SB-430") << "below rank 10";
}

TEST_F(SandboxRooms, APostVotesOnlyInTheRoomContest) {
    EXPECT_EQ(CodeOf(Post(room, R"(,"group_id":1,"id":2,"chara_id":4)")), "SB-430");
    EXPECT_EQ(Post(room, R"(,"group_id":1,"id":3,"chara_id":4)")->dioramaRoom->charaId, 4);
    // The refused post must not have left a ballot.
    EXPECT_EQ(BallotsOf(player).size(), 1);
}

TEST_F(SandboxRooms, APurchaseIsWholeOrNothing) {
    // 10507 can be bought alone, as the end of the test shows, so its partner or its repetition
    // spoils the first three lists.
    for (const char* ids : {"[10507,10105]", "[10507,10507]", "[10507,10001]", "[]"}) {
        EXPECT_EQ(CodeOf(Ask(API::BuyDioramaItems, Format(R"(,"ids":{0})", ids))), "SB-430") << ids;
        EXPECT_EQ(player.medals, 600);
    }
    EXPECT_TRUE(Ask(API::BuyDioramaItems, R"(,"ids":[10507])")->userDioramastareNo.contains(10507));
    EXPECT_EQ(player.medals, 580);
}

}  // namespace
}  // namespace sandbox
