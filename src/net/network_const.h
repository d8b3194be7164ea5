#pragma once

#include <string>
#include <string_view>

#include "engine/core/enum.h"

/// The endpoints and the addresses of the game's servers.
namespace NetworkConst {

inline constexpr float TimeoutSec = 30;
/// Attempts in all, the first included.
inline constexpr int RetryCount = 3;

/// 52 to 55 and 57 are reserved. `DvnCommonFile` is no request: in the loading scene's queue it loads the common
/// scripts.
ENGINE_ENUM(API, None = 0, Status, Register, Login, LoginBonus, GetHome, BattleBegin, BattleReload, BattleCheer,
            BattleAction, BattleRescue, BattleContinue, BattleResult, BattleRetire, BattleEntrantList, GetCostumeTop,
            GetCostumeList, LockCostume, SellCostumes, ConfirmPowerupCostume, PowerupCostume, ConfirmLimitbreakCostume,
            LimitbreakCostume, GetDeckList, SetDeck, SetDeckName, BuyDeck, GetQuestTop, GetQuestList, GetQuestCostume,
            GetQuestStageList, GetSupportList, GetBattleInfo, ScenarioBegin, GetBadgeList, ConfirmPowerupBadge,
            PowerupBadge, SellBadge, SetBadge, GetCharaList, GetMemberList, GetMemberDetails, SetFavoriteMember,
            ConfirmLimitbreakMember, LimitbreakMember, GiveItem, GetModelCostumeList, SetModelCostume, SetAccessory,
            GetItemList, ExchangeItem, GetLevelTable, GetMiruModeMaster = 56, FriendRequest = 58, QevCheck, LotTop,
            LotHistory, LotContents, ResetBox, RaidSelect, PlayLot, GetFriendList = 67, Friend, FriendSearch,
            FriendInvite, GetTweetBonus, ApRecovery, BuyCostumeBox = 74, BpRecovery, GetSerialcodes, SendSerialcode,
            GetMemberPresent, GetHappyGift, BeginSuddenEvent, GetScenarios, ReadScenario, GetGemLostInfo, GiftBox,
            GetGift, ReadMessage, SetSettings, GetVozudEventInfo, GetItemExchangeShops = 90, GetEventItemExchangeList,
            ExchangeEventItem = 93, FileList, GetTeamSkillDetails, TutorialSkip, TutorialEnd, GetChallenges = 101,
            GetChallengeReward, MapBegin, MapMove, MapRetire, GetMaxParamCostumes, BeginEventStory, GetWarehouseTop,
            SetWarehouseName, MoveCostumes, CreateWarehouse, GetdioramaShop, BuyDioramaItems, GetDioramaItems,
            GetDioramaTop, GetFollowList, GetProfile, SearchDioramaUser, SearchDioramaRoom, GetDioramaRanking, Follow,
            DeleteFollow, Iine, SaveDiorama, TweetDiorama, VisitDioramaRoom, GetDioramaPost, SgMigration,
            GetOptionNames, BattleTeamChange = 131, BattleCommandReload, BattleCommandAttack, BattleCommandUseSkill,
            BattleCommandRush, GetUsedDecks, GetItemMaster, GetExchangeItemMaster, GetVoteTop, SendVote, GetVoteRanking,
            GetVoteHistory, GetStageClearInfo, GetExtremeTop, GetExtremeRanking, DataLink, SetPassword, DvnCommonFile)

/// The return codes that have names. They are plain numbers, as the server may send any other.
namespace ReturnCode {
inline constexpr int CODE_HTTP_ERROR = -1;
inline constexpr int CODE_HTTP_ACCESS_ERROR = -1;
inline constexpr int CODE_HTTP_RESPONSE_NODATA = -2;
inline constexpr int CODE_OK = 0;
inline constexpr int CODE_BATTLE_CONTINUE_COST_SHORTAGE = 100;
inline constexpr int CODE_BATTLE_ALREADY_CLEARED = 108;
inline constexpr int CODE_BATTLE_CANT_USE_SKILL = 110;
inline constexpr int CODE_BATTLE_CANT_USE_RUSH = 122;
inline constexpr int CODE_DIORAMA_GOOD_MORE = 337;
}  // namespace ReturnCode

/// Empty for a value that is never posted.
std::string_view API_PATH(API api);

/// Without a trailing slash.
std::string GetApiBaseURL();
/// With a trailing slash.
std::string GetResourceBaseURL();
/// The folder of the asset packs.
std::string GetResourceURL();
/// Relative to the resource base.
std::string GetDioramaThumbBaseURL();
/// Replaces both bases for review mode. An empty text goes back to the configured address.
void ExcahngeBaseURL(std::string apiURL, std::string resourceURL);

std::string GetNewsURL();
std::string GetHomePage();
std::string GetGemInfo();
std::string GetUserPolicy();
std::string GetPrivacyPolicy();
std::string GetUpdateURL();
/// The page that links a social account. It is on the configured API host also in review mode.
std::string GetTwitterAuthenticationURL(std::string_view invitationId);

}  // namespace NetworkConst
