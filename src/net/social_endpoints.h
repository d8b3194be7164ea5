/*
 * Declares the requests for friends, player rooms and votes. The functions return nothing; the
 * answer arrives through the `Finished` that ends each parameter list. Callers normally use the
 * named friend calls, which supply the request type that `Friend` needs.
 */
#pragma once

#include "net/network_api.h"

namespace NetworkAPI {

// Friends
void FriendRequest(const std::string& targetUserId, Finished finished);
void GetFriendList(Finished finished);
// `requestType` is 1 to ask, 2 to approve, 3 to reject, 4 to remove and 5 to reject all; other
// numbers are passed on unchecked.
void Friend(int requestType, const std::string& invitationId, Finished finished);
void FriendRequest2(const std::string& invitationId, Finished finished);
void FriendApprove(const std::string& invitationId, Finished finished);
void FriendReject(const std::string& invitationId, Finished finished);
void FriendRemove(const std::string& invitationId, Finished finished);
void FriendAllReject(Finished finished);
void FriendSearch(const std::string& invitationId, Finished finished);
void FriendInvite(const std::string& invitationId, Finished finished);
void GetTweetBonus(Finished finished);

// Rooms
void GetDioramaShop(Finished finished);
void BuyDioramaItems(const std::vector<int>& ids, Finished finished);
void GetDioramaItems(Finished finished);
void GetDioramaTop(int groupId, Finished finished);
void GetFollowList(Finished finished);
void GetProfileList(Finished finished);
void SearchDioramaUser(const std::string& invitationId, Finished finished);
void SearchDioramaRoom(const std::string& roomId, Finished finished);
void GetDioramaRanking(Finished finished);
void GetDioramaRanking(int offset, int length, Finished finished);
void Follow(const std::string& invitationId, Finished finished);
void DeleteFollow(const std::string& invitationId, Finished finished);
void Iine(int roomId, Finished finished);
// Takes the raw bytes of the room; encoding happens inside, so encoded data would be encoded
// twice.
void SaveDiorama(const std::string& roomName, const Bytes& roomData, int groupId, int id, int charaId,
                 Finished finished);
// `picture` is raw JPEG data, also encoded inside.
void TweetDiorama(const std::string& text, const Bytes& picture, int groupId, int id, int charaId, Finished finished);
void VisitDioramaRoom(int roomId, Finished finished);
void GetDioramaPost(int offset, int length, Finished finished);

// Votes
void GetVoteTop(int groupId, Finished finished);
// The order is group, id, character, count, all ints that the compiler cannot tell apart.
void SendVote(int groupId, int id, int charaId, int count, Finished finished);
void GetVoteRanking(int groupId, Finished finished);
void GetVoteHistory(int groupId, Finished finished);

}  // namespace NetworkAPI
