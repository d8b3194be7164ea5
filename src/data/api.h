#pragma once

#include "engine/core/enum.h"

namespace NetworkConst {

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
            GetVoteHistory, GetStageClearInfo, GetExtremeTop, GetExtremeRanking, DataLink, SetPassword, DvnCommonFile,
            GetGems)

}  // namespace NetworkConst
