/*
 * Posts the team, badge and member requests through Send, each with its own parameters, if it has
 * any, ahead of the common ones. All of them leave the reply steps at the default, so a successful
 * reply updates the two campaign flags and nothing in the player's record; the rest of the reply
 * is up to the callback. Nothing is checked here: ids and counts go out as given.
 */
#include "net/member_endpoints.h"

#include "data/api.h"
#include "net/endpoint.h"

namespace NetworkAPI {

// Teams

void GetDeckList(Finished finished) { Send(API::GetDeckList, GetCommonParam(), finished); }

// Sends the list in the given order as JSON numbers; {3, 1} becomes [3, 1], and an empty list
// becomes [].
void SetDeck(int deckId, const std::vector<int>& deck, Finished finished) {
    Send(API::SetDeck, BeforeCommon({{"deck_id", deckId}, {"deck", Numbers(deck)}}), finished);
}

void SaveDeckName(int deckId, const std::string& deckName, Finished finished) {
    Send(API::SetDeckName, BeforeCommon({{"deck_id", deckId}, {"deck_name", deckName}}), finished);
}

void BuyDeck(int deckCount, Finished finished) {
    Send(API::BuyDeck, BeforeCommon({{"deck_count", deckCount}}), finished);
}

void GetUsedDecks(Finished finished) { Send(API::GetUsedDecks, GetCommonParam(), finished); }

void GetTeamSkillDetails(int deckId, int teamIndex, const std::string& supporterId, Finished finished) {
    Send(API::GetTeamSkillDetails,
         BeforeCommon({{"deck_id", deckId}, {"team_index", teamIndex}, {"supporter_id", supporterId}}), finished);
}

// Badges

void GetBadgeList(Finished finished) { Send(API::GetBadgeList, GetCommonParam(), finished); }

// Sends the same parameters as PowerupBadge, and only the endpoint differs. The level is a fixed
// 0, so a caller has no say in it.
void ConfirmPowerupBadge(int targetBadgeId, Finished finished) {
    Send(API::ConfirmPowerupBadge, BeforeCommon({{"target_badge_id", targetBadgeId}, {"level", 0}}), finished);
}

void PowerupBadge(int targetBadgeId, Finished finished) {
    Send(API::PowerupBadge, BeforeCommon({{"target_badge_id", targetBadgeId}, {"level", 0}}), finished);
}

void SellBadge(const std::vector<int>& badges, Finished finished) {
    Send(API::SellBadge, BeforeCommon({{"badges", Numbers(badges)}}), finished);
}

void SetBadge(int charaId, const std::vector<int>& badges, Finished finished) {
    Send(API::SetBadge, BeforeCommon({{"chara_id", charaId}, {"badges", Numbers(badges)}}), finished);
}

// Members

void GetCharaList(Finished finished) { Send(API::GetCharaList, GetCommonParam(), finished); }

void GetMemberList(Finished finished) { Send(API::GetMemberList, GetCommonParam(), finished); }

void GetMemberDetails(int charaId, Finished finished) {
    Send(API::GetMemberDetails, BeforeCommon({{"chara_id", charaId}}), finished);
}

void SetFavoriteMember(int charaId, Finished finished) {
    Send(API::SetFavoriteMember, BeforeCommon({{"chara_id", charaId}}), finished);
}

// Like the badge pair, this and LimitbreakMember send the same parameter and differ only in the
// endpoint, so the compiler would not notice if the two API values were mixed up.
void ConfirmLimitbreakMember(int charaId, Finished finished) {
    Send(API::ConfirmLimitbreakMember, BeforeCommon({{"chara_id", charaId}}), finished);
}

void LimitbreakMember(int charaId, Finished finished) {
    Send(API::LimitbreakMember, BeforeCommon({{"chara_id", charaId}}), finished);
}

// Wraps the one item in a list, since `use_items` is an array: item 12 with count 3 is sent as
// [{"item_id": 12, "count": 3}].
void GiveItem(int charaId, int charaLevel, int itemId, int itemCount, Finished finished) {
    Send(API::GiveItem,
         BeforeCommon({{"chara_id", charaId}, {"use_items", UseItems({{itemId, itemCount}})}, {"level", charaLevel}}),
         finished);
}

void GetModelCostumeList(int charaId, Finished finished) {
    Send(API::GetModelCostumeList, BeforeCommon({{"chara_id", charaId}}), finished);
}

void SetModelCostume(int charaId, int costumeId, Finished finished) {
    Send(API::SetModelCostume, BeforeCommon({{"chara_id", charaId}, {"costume_id", costumeId}}), finished);
}

void SetAccessory(int charaId, int equipFlag, Finished finished) {
    Send(API::SetAccessory, BeforeCommon({{"chara_id", charaId}, {"equipped_accessory_flag", equipFlag}}), finished);
}

// `campaignId` travels under the plain key `id`, next to `chara_id`.
void GetMemberPresent(int charaId, int campaignId, Finished finished) {
    Send(API::GetMemberPresent, BeforeCommon({{"chara_id", charaId}, {"id", campaignId}}), finished);
}

}  // namespace NetworkAPI
