/*
 * Offers the requests about teams, badges and members, each taking plain values and a callback for
 * the reply. They return nothing, so a caller cannot tell from the call itself whether the request
 * was accepted; `NetworkManager::IsConnecting` tells beforehand whether another one is in flight.
 */
#pragma once

#include "net/network_api.h"

namespace NetworkAPI {

// Teams
void GetDeckList(Finished finished);
// `deck` is copied into the request before the call returns, so a temporary will do.
void SetDeck(int deckId, const std::vector<int>& deck, Finished finished);
void SaveDeckName(int deckId, const std::string& deckName, Finished finished);
void BuyDeck(int deckCount, Finished finished);
void GetUsedDecks(Finished finished);
void GetTeamSkillDetails(int deckId, int teamIndex, const std::string& supporterId, Finished finished);

// Badges
void GetBadgeList(Finished finished);
void ConfirmPowerupBadge(int targetBadgeId, Finished finished);
void PowerupBadge(int targetBadgeId, Finished finished);
void SellBadge(const std::vector<int>& badges, Finished finished);
void SetBadge(int charaId, const std::vector<int>& badges, Finished finished);

// Members
void GetCharaList(Finished finished);
void GetMemberList(Finished finished);
void GetMemberDetails(int charaId, Finished finished);
void SetFavoriteMember(int charaId, Finished finished);
void ConfirmLimitbreakMember(int charaId, Finished finished);
void LimitbreakMember(int charaId, Finished finished);
// Sends one kind of item per call; `charaLevel` goes along as `level`.
void GiveItem(int charaId, int charaLevel, int itemId, int itemCount, Finished finished);
void GetModelCostumeList(int charaId, Finished finished);
void SetModelCostume(int charaId, int costumeId, Finished finished);
void SetAccessory(int charaId, int equipFlag, Finished finished);
void GetMemberPresent(int charaId, int campaignId, Finished finished);

}  // namespace NetworkAPI
