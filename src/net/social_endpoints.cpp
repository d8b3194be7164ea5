/*
 * Builds the requests for friends, rooms and votes and passes each to `Send` with its API value
 * and the caller's callback. Calls without values of their own send `GetCommonParam()` alone.
 * Friend calls merge theirs through `BeforeCommon`, room and vote calls through `AfterCommon`.
 * Asking, approving, rejecting and removing by invitation id all go through `Friend`, which tells
 * them apart by a number. Arguments are not checked here; they go out as given.
 */
#include "net/social_endpoints.h"

#include "data/api.h"
#include "kp/crypt.h"
#include "net/endpoint.h"

namespace NetworkAPI {
namespace {

// These values are sent as `request_type`, counting from 1 to 5. Inserting or reordering an entry
// would change what the later ones mean to the server.
enum FriendRequestType { kAsk = 1, kApprove, kReject, kRemove, kRejectAll };

// Marks the data as a JPEG, so `TweetDiorama` must be given picture bytes already in that format.
constexpr const char* kJpegPrefix = "data:image/jpeg;base64,";

}  // namespace

// Friends

void FriendRequest(const std::string& targetUserId, Finished finished) {
    // Names the player by user id, whereas the other friend calls use an invitation id.
    Send(API::FriendRequest, BeforeCommon({{"target_user_id", targetUserId}}), finished);
}

void GetFriendList(Finished finished) { Send(API::GetFriendList, GetCommonParam(), finished); }

// The type is a plain int because the enum is private to this source; callers elsewhere pass the
// number itself.
void Friend(int requestType, const std::string& invitationId, Finished finished) {
    Send(API::Friend, BeforeCommon({{"request_type", requestType}, {"invitation_id", invitationId}}), finished);
}

// Despite the similar name this does not use `API::FriendRequest`: it sends `API::Friend` with
// `request_type` 1.
void FriendRequest2(const std::string& invitationId, Finished finished) { Friend(kAsk, invitationId, finished); }

void FriendApprove(const std::string& invitationId, Finished finished) { Friend(kApprove, invitationId, finished); }

void FriendReject(const std::string& invitationId, Finished finished) { Friend(kReject, invitationId, finished); }

void FriendRemove(const std::string& invitationId, Finished finished) { Friend(kRemove, invitationId, finished); }

// Concerns no single invitation, yet the request still carries an `invitation_id` member, since
// `Friend` always writes both.
void FriendAllReject(Finished finished) { Friend(kRejectAll, "", finished); }

void FriendSearch(const std::string& invitationId, Finished finished) {
    Send(API::FriendSearch, BeforeCommon({{"invitation_id", invitationId}}), finished);
}

// Has the same parameter as `FriendSearch`; only the API value separates the two.
void FriendInvite(const std::string& invitationId, Finished finished) {
    Send(API::FriendInvite, BeforeCommon({{"invitation_id", invitationId}}), finished);
}

void GetTweetBonus(Finished finished) { Send(API::GetTweetBonus, GetCommonParam(), finished); }

// Rooms

void GetDioramaShop(Finished finished) { Send(API::GetdioramaShop, GetCommonParam(), finished); }

// An empty vector is not filtered out, so the request is sent even with nothing to buy.
void BuyDioramaItems(const std::vector<int>& ids, Finished finished) {
    Send(API::BuyDioramaItems, AfterCommon({{"ids", Numbers(ids)}}), finished);
}

void GetDioramaItems(Finished finished) { Send(API::GetDioramaItems, GetCommonParam(), finished); }

void GetDioramaTop(int groupId, Finished finished) {
    Send(API::GetDioramaTop, AfterCommon({{"group_id", groupId}}), finished);
}

void GetFollowList(Finished finished) { Send(API::GetFollowList, GetCommonParam(), finished); }

// Uses `API::GetProfile`; there is no separate list value behind this name.
void GetProfileList(Finished finished) { Send(API::GetProfile, GetCommonParam(), finished); }

void SearchDioramaUser(const std::string& invitationId, Finished finished) {
    Send(API::SearchDioramaUser, AfterCommon({{"invitation_id", invitationId}}), finished);
}

// The room id is text here but an int in `Iine` and `VisitDioramaRoom`, though all three send it
// as `id`.
void SearchDioramaRoom(const std::string& roomId, Finished finished) {
    Send(API::SearchDioramaRoom, AfterCommon({{"id", roomId}}), finished);
}

void GetDioramaRanking(Finished finished) { Send(API::GetDioramaRanking, GetCommonParam(), finished); }

// Sends a window into the ranking to the same API that the overload above calls without one.
void GetDioramaRanking(int offset, int length, Finished finished) {
    Send(API::GetDioramaRanking, AfterCommon({{"offset", offset}, {"length", length}}), finished);
}

void Follow(const std::string& invitationId, Finished finished) {
    Send(API::Follow, AfterCommon({{"invitation_id", invitationId}}), finished);
}

void DeleteFollow(const std::string& invitationId, Finished finished) {
    Send(API::DeleteFollow, AfterCommon({{"invitation_id", invitationId}}), finished);
}

void Iine(int roomId, Finished finished) { Send(API::Iine, AfterCommon({{"id", roomId}}), finished); }

// The room is binary, so it travels as Base64 text, which takes four characters for every three
// bytes: 300 bytes become 400 characters.
void SaveDiorama(const std::string& roomName, const Bytes& roomData, int groupId, int id, int charaId,
                 Finished finished) {
    Send(API::SaveDiorama,
         AfterCommon({{"name", roomName},
                      {"data", Kp::ToBase64(roomData)},
                      {"group_id", groupId},
                      {"id", id},
                      {"chara_id", charaId}}),
         finished);
}

// Differs from `SaveDiorama` in the `data` member, which here begins with the JPEG prefix; a saved
// room is bare Base64.
void TweetDiorama(const std::string& text, const Bytes& picture, int groupId, int id, int charaId, Finished finished) {
    Send(API::TweetDiorama,
         AfterCommon({{"text", text},
                      {"data", kJpegPrefix + Kp::ToBase64(picture)},
                      {"group_id", groupId},
                      {"id", id},
                      {"chara_id", charaId}}),
         finished);
}

void VisitDioramaRoom(int roomId, Finished finished) {
    Send(API::VisitDioramaRoom, AfterCommon({{"id", roomId}}), finished);
}

void GetDioramaPost(int offset, int length, Finished finished) {
    Send(API::GetDioramaPost, AfterCommon({{"offset", offset}, {"length", length}}), finished);
}

// Votes

void GetVoteTop(int groupId, Finished finished) {
    Send(API::GetVoteTop, AfterCommon({{"group_id", groupId}}), finished);
}

// Four ints in a row: group, id, character, count. A swapped pair compiles and votes for something
// else, and a count of zero or less is still sent.
void SendVote(int groupId, int id, int charaId, int count, Finished finished) {
    Send(API::SendVote, AfterCommon({{"group_id", groupId}, {"id", id}, {"chara_id", charaId}, {"count", count}}),
         finished);
}

void GetVoteRanking(int groupId, Finished finished) {
    Send(API::GetVoteRanking, AfterCommon({{"group_id", groupId}}), finished);
}

// Same parameter as `GetVoteRanking`, but a different API value.
void GetVoteHistory(int groupId, Finished finished) {
    Send(API::GetVoteHistory, AfterCommon({{"group_id", groupId}}), finished);
}

}  // namespace NetworkAPI
