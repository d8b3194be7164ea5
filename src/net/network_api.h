#pragma once

#include "data/battle_arguments.h"
#include "net/network_const.h"
#include "net/response_data.h"

/// One operation for each endpoint. It returns at once and calls back in a later frame, after what the reply says about
/// the player has been taken into `GameData`; that happens also when the callback's owner is gone. While another
/// request is in flight, an operation does nothing at all. Routines use net/request_chain.h, which waits its turn.
namespace NetworkAPI {

using Finished = const ResponseCallback&;
/// Count by item id, in the order sent.
using ItemCounts = engine::OrderedMap<int, int>;

inline constexpr int kRecoveryByGem = 3;
inline constexpr int kRecoveryByItem = 4;

// Sent with every request.
extern std::string GUID;
extern std::string UserID;
extern std::string SessionID;

/// Posts the last request again, byte for byte and to the same callback, unless it has succeeded.
void Retry();

// Account and home
void StatusCheck(Finished finished);
void Register(const std::string& name, const std::string& qevId, Finished finished);
void Login(Finished finished);
void GetLoginBonus(Finished finished);
void GetHome(Finished finished);
void QevCheck(const std::string& qevId, Finished finished);
void DataLink(const std::string& invitationId, const std::string& password, const std::string& qevId, int isConfirm,
              Finished finished);
void SavePassword(const std::string& password, Finished finished);
void SetSettings(const std::string& userName, int costumeAutoLock, Finished finished);
void SgMigration(const std::string& id, const std::string& pw, Finished finished);
void TutorialSkip(int skip, Finished finished);
void TutorialEnd(int no, Finished finished);
void GetHappyGift(int charaId, Finished finished);
void BeginSuddenEvent(int charaId, Finished finished);
void GetChallenges(Finished finished);
void GetChallengeReward(int id, int scheduleId, Finished finished);

// Master data
void FileList(int offset, int length, Finished finished);
void GetLevelTable(Finished finished);
void GetMaster(NetworkConst::API api, int masterId, Finished finished);
void GetMiruModeMaster(Finished finished);
void GetOptionNamesMaster(Finished finished);
void GetItemMaster(Finished finished);
void GetExchangeItemMaster(Finished finished);

// Quests and stories
void GetQuestTop(Finished finished);
void GetQuestList(int questType, int charaId, Finished finished);
void GetQuestCostumeList(int questType, int questId, Finished finished);
void GetQuestStageList(int questId, Finished finished);
void GetQuestSupporterList(int offset, int length, Finished finished);
void GetBattleInfo(int questId, int stageId, Finished finished);
void GetStageClearInfo(int questId, int stageId, Finished finished);
void GetVozudEventInfo(int questId, Finished finished);
void GetExtremeTop(Finished finished);
void GetExtremeRanking(int extremeId, int offset, int length, Finished finished);
void RaidSelect(Orsol::RaidSelectType type, const std::string& passphrase, Finished finished);
void ScenarioBegin(int questId, int stageId, Finished finished);
void BeginEventStory(int id, Finished finished);
void GetScenarios(Finished finished);
void ReadScenario(int scenarioId, Finished finished);

// Map board
void MapBegin(MapBeginRequest::RootType type, int questId, int stageId, int deckId, int teamIndex,
              const std::string& supporterId, Finished finished);
void MapResume(Finished finished);
void MapMove(const std::vector<MapMoveRequest::MoveType>& steps, int row, int col, Finished finished);
void MapRetire(Finished finished);

// Battle
/// Starts what `GameData::battle2Argument` describes.
void BattleBegin(Finished finished);
void BattleReload(const std::string& battleId, Finished finished);
void BattleCheer(const std::string& battleId, Finished finished);
void BattleMemberAction(const std::string& battleId, int index, int skillIndex, int targetIndex, Finished finished);
void BattleEnemyAction(const std::string& battleId, int index, Finished finished);
void BattleRescue(const std::string& battleId, int isAll, int isFriend, Finished finished);
void BattleContinue(const std::string& battleId, Finished finished);
void BattleResult(BattleResultArgument::ResultType type, const std::string& battleId, int questId, int stageId,
                  Finished finished);
void BattleRetire(const std::string& battleId, bool inBattle, Finished finished);
void BattleEntrantList(const std::string& battleId, Finished finished);

// Panel battle
void BattleBegin(const BattleArgument& battle, Finished finished);
/// Resumes a running battle.
void BattleBegin(const std::string& battleId, Finished finished);
void BattleTeamChange(const std::string& battleId, int teamIndex, Finished finished);
void BattleCommandReload(const std::string& battleId, Finished finished);
void BattleCommandAttack(const std::string& battleId, int targetIndex, Finished finished);
void BattleCommandUseSkill(const std::string& battleId, int targetIndex, int memberIndex, int skillIndex,
                           Finished finished);
void BattleCommandRush(const std::string& battleId, Finished finished);

// Costumes and warehouses
/// Store 0 is the costume box; the others are warehouses.
void GetCostumeList(int no, Finished finished);
void GetCostumeList(int no, int offset, int length, Finished finished);
void LockCostume(const std::vector<int>& lock, const std::vector<int>& unlock, Finished finished);
void SellCostumes(const std::vector<int>& costumes, Finished finished);
void ConfirmPowerupCostume(int target, int targetLevel, const std::vector<int>& materials, const ItemCounts& useItems,
                           Finished finished);
void PowerupCostume(int target, int targetLevel, const std::vector<int>& materials, const ItemCounts& useItems,
                    Finished finished);
void ConfirmLimitbreakCostume(int targetCostume, Finished finished);
void LimitbreakCostume(int targetCostume, Finished finished);
void GetMaxParamCostume(int costumeId, Finished finished);
void BuyCostumeBox(int count, int costumeCeiling, Finished finished);
void GetWarehouseTop(Finished finished);
void SetWarehouseName(int no, const std::string& name, Finished finished);
void MoveCostumes(int no, const std::vector<int>& costumes, Finished finished);
void CreateWarehouse(int no, Finished finished);

// Teams
void GetDeckList(Finished finished);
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
void GiveItem(int charaId, int charaLevel, int itemId, int itemCount, Finished finished);
void GetModelCostumeList(int charaId, Finished finished);
void SetModelCostume(int charaId, int costumeId, Finished finished);
void SetAccessory(int charaId, int equipFlag, Finished finished);
void GetMemberPresent(int charaId, int campaignId, Finished finished);

// Items and shops
void GetItemList(int type, Finished finished);
void ExchangeItem(int srcItemId, int destItemId, int count, Finished finished);
void GetItemExchangeShops(Finished finished);
void GetEventItemExchangeList(int scheduleId, Finished finished);
void ExchangeEventItem(int scheduleId, int exchangeItemId, int count, Finished finished);
void ApRecovery(Finished finished);
/// For a type other than `kRecoveryByGem` and `kRecoveryByItem`, these two send nothing and never call back.
void ApRecovery(int type, int useItemCount, Finished finished);
void BpRecovery(int type, int useItemCount, Finished finished);
void GetGems(Finished finished);
void GetGemLostInfo(Finished finished);

// Lotteries and gifts
void GetGachaTop(Finished finished);
void GetGachaHistory(Finished finished);
void GetGachaContents(int gachaId, Finished finished);
void ResetBox(int gachaId, Finished finished);
void PlayGacha(int use, int playCount, int count, int gachaId, Finished finished);
void GetGiftBox(Finished finished);
void GetGift(const std::vector<int>& giftIds, Finished finished);
void ReadMessage(int messageId, Finished finished);
void GetSerialcodes(Finished finished);
void SendSerialcode(int id, const std::string& serialCode, Finished finished);

// Friends
void FriendRequest(const std::string& targetUserId, Finished finished);
void GetFriendList(Finished finished);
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
void SaveDiorama(const std::string& roomName, const Bytes& roomData, int groupId, int id, int charaId,
                 Finished finished);
void TweetDiorama(const std::string& text, const Bytes& picture, int groupId, int id, int charaId, Finished finished);
void VisitDioramaRoom(int roomId, Finished finished);
void GetDioramaPost(int offset, int length, Finished finished);

// Votes
void GetVoteTop(int groupId, Finished finished);
void SendVote(int groupId, int id, int charaId, int count, Finished finished);
void GetVoteRanking(int groupId, Finished finished);
void GetVoteHistory(int groupId, Finished finished);

}  // namespace NetworkAPI
