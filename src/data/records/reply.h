/*
 * Describes the server's reply as one tree of records, in which each entry ties a C++ member to a
 * key and may name a default value. CommonResponse carries the outcome, and OrsolResponse inherits
 * it and adds one member per topic, so a caller checks the status and then reads the members its
 * request concerns. The nested types are only declared inside the class, and the topic headers,
 * which include this one, define them. Code that looks inside a record therefore needs that
 * record's topic header as well, while passing the reply along needs this header alone.
 */
#pragma once

#include "data/record.h"

// clang-format off

/// The envelope of every reply.
struct CommonResponse {
    // The code is text, so a caller that needs the number has to take the part after the hyphen
    // before converting it.
    struct Status {
        RECORD_FIELDS(
            (std::string, code, "code")  // letters, a hyphen and the return code
            (std::string, message, "message")
            (int, line, "line")
        )
    };

    // The status sits at the top level beside the topic members, because OrsolResponse inherits
    // it. Code that is given only a CommonResponse can thus judge the outcome without knowing
    // which endpoint answered.
    RECORD_FIELDS(
        (Ref<Status>, status, "status")
    )
};

/// The reply of every endpoint, each of which fills only the keys that concern it. The nested records are defined by
/// topic in the headers beside this one.
struct OrsolResponse : CommonResponse {
    // A nested type has to be declared inside the class before a header can define it as `struct
    // OrsolResponse::Name`, so a new record needs an entry here as well as its definition. The
    // declarations also let records mention one another in any order through Ref and RefList; a
    // plain member of a type that is still incomplete would not compile. These two are defined at
    // the end of this header, so reading them needs no topic header.
    struct ExtraData; struct File;
    // data/records/player.h
    struct UserData; struct Skill; struct Option; struct UserCostume; struct UserCostumeData; struct EquippedBadge;
    // In ModelCostume the accessory list names an empty default but the pose list names none, so
    // the two should not be assumed to look alike when their keys are absent.
    struct Reaction; struct CharaSkill; struct UserChara; struct Accessories; struct Pose; struct ModelCostume;
    // PowerupCostumeResult is a partial update: it has the new level, experience, stats, skills
    // and options, but no maxLevel, cost or lockFlag. It has to be merged into the owned costume
    // with the same possessionId, since replacing the whole record would lose those values.
    // LimitbreakCostumeResult instead carries a complete UserCostume.
    struct Background; struct Face; struct UserCharaChangeCostume; struct UseItem; struct PowerupCostumeResult;
    // The reply member `maxParamCostumes` does not use MaxParamCostume; it is a plain list of
    // UserCostume under the key "max_status_costumes".
    struct LimitbreakCostumeResult; struct MaxParamCostume;
    // data/records/deck.h
    struct BuyDeck; struct UserDeck; struct UserDeckData; struct Warehouse; struct Warehouses; struct ActiveTeamSkill;
    // `userDeckData` reads one UserDeckData from "user_deck", while `userDeckList` reads a list of
    // UserDeck from "user_deck_list", so the two members cannot stand in for each other.
    struct TeamSkillDetails;
    // data/records/item.h
    struct ResponseItem; struct ExchangeItem; struct UserItem; struct ExchangeItemShop; struct ExchangeItemList;
    struct ExchangeItemData; struct ExchangeItemDioramaItem; struct ExchangeEventItemResult; struct Stares;
    // The level tables have two forms. `costumeLevelTable` is a map keyed by text, so a costume
    // whose levelGroupId is the integer 3 is looked up there as "3"; `costumeLevelTableMaster` is
    // a list of CostumeLevelTable rows. OptionName rows are what an Option's type refers to.
    struct CostumeLevelTable; struct OptionName; struct MstParam;
    // data/records/quest.h
    struct StageClearInfo; struct StageDeckData; struct UnfinishedBattle; struct QuestBunner; struct QuestTop;
    // The key "play_conditions" stands for two different records. In a Quest it is a
    // QuestPlayConditions, the unlock condition, with no default object; in a QuestStage it is a
    // PlayConditions, the play limits, which defaults to a fresh object. Only the stage's member
    // can be read without first checking that it is there.
    struct QuestPlayConditions; struct Quest; struct QuestCostumeInfo; struct QuestCostumeOption;
    struct QuestCostumeOptionMain; struct MapAchievement; struct Corridor; struct Extreme; struct MapStageInfo;
    // PlayConditions is defined ahead of QuestStage because the stage's default creates one, and
    // creating an object needs the complete type. QuestRewardIcon is shared by quests, stages,
    // achievements, corridors and extreme data, so a change to its keys affects them all.
    struct PlayConditions; struct QuestRewardIcon; struct QuestStage; struct QuestInfo; struct SupportUser;
    // SupporterList keeps its offers in six separate lists, one per element, so picking by element
    // means choosing a member rather than filtering a list. Its supportCostumeSetList starts as
    // three zeros instead of empty.
    struct SupportCostume; struct Supporter; struct SupporterList;
    // data/records/battle.h
    struct Battle; struct EntrantList;
    // data/records/login.h
    struct LoginData; struct LoginBonus; struct LoginBonusData; struct LoginBonusReward; struct LoginBonusRewardItem;
    struct LoginBonusRewardCostume;
    // data/records/lottery.h
    struct LotTop; struct LotTab; struct LotGroup; struct LotParam; struct LotParamDictionaryValue; struct LotResources;
    struct LotCost; struct LotCondition; struct PlayLot; struct LotGetCostume; struct LotGetItem; struct LotFreeGift;
    struct LotGiftItem; struct LotBoxInfo; struct LotHistory; struct LotHistoryItem; struct LotHistoryCostume;
    struct LotContents; struct LotContentsCostumeList; struct BoxLotContents; struct BoxLotReward;
    // data/records/gift.h
    struct GiftModelCostume; struct GiftBox; struct Gift; struct Present; struct PresentModelCostume;
    // The reply's `invalid` code has to be read according to the request that was sent: 1 means
    // already received for a social-post bonus, but merely selects a message for a serial code.
    struct GiftHistory; struct Message; struct GetGiftResult; struct GetGift; struct Serialcode; struct UserGemsInfo;
    // Key strings must match the server's spelling letter for letter, whatever the member is
    // called: `itemPurchases` is read from "item_parchases".
    struct GemLostInfo; struct ItemPurchase;
    // data/records/room.h
    struct DioramaShopBundleItem; struct DioramaShopIndividualItem; struct DioramaShop; struct DioramaRoomMetadata;
    struct ValueChangeDialogData; struct DioramaFollowUserData; struct DioramaRoomStoregeInfo; struct DioramaTop;
    // DioramaFollow serves both `follow` and `follower`, so only the member, not the type, tells
    // the two directions apart.
    struct DioramaRanking; struct DioramaPost; struct DioramaFollow; struct DioramaProfile; struct DioramaUser;
    struct DioramaCreateTop; struct SaveDiorama;
    // data/records/home.h
    struct HomeBanner; struct EventNewsScript; struct SgDatg; struct HomeData; struct HomeVote;
    // data/records/story.h
    struct ScenarioBegin; struct MainScenario; struct EventScenario; struct VRScenario; struct CharaScenario;
    // Scenarios arrive in five lists with a type each, so code that must cover them all has to
    // visit every list.
    struct CostumeScenario; struct Scenario; struct MemberChapter; struct Chapter; struct ReadScenario;
    // data/records/friend.h
    struct Friend; struct FriendList; struct FriendSearchResult;
    // data/records/challenge.h
    struct ChallengeReward; struct ChallengeAchievement; struct Challenge;
    // data/records/vote.h
    struct VoteTop; struct VoteSimpleRanking; struct VoteGroup; struct VoteRanking; struct VoteRankingGroup;
    struct VoteHistory; struct VoteHistoryGroup;
    // data/records/member.h
    struct ReceivedGift; struct MemberDetails; struct LimitbreakCharaResult; struct MemberLevelupBonus;
    // MemberModelCostume is the element of `charaModelCostumeList`; the ModelCostume with
    // accessories and poses is a separate type, used by UserCharaChangeCostume.
    struct MemberGiftResult; struct MemberModelCostume; struct ChangeCostumeResult; struct MemberPresentCampaign;
    // LimitbreakMemberResult and LimitbreakCharaResult are separate types under separate keys,
    // "limitbreak_member_result" and "limitbreak_character_result".
    struct GetMemberPresentResult; struct SuddenEventResult; struct HappyGiftResult; struct LimitbreakMemberResult;
    struct Favorites;
    // data/records/map.h
    struct MapTeams; struct MapBegin; struct MapMove; struct MapRetire; struct MapDropItems;
    // data/records/battle_result.h
    struct BattleResult;
    // data/records/panel_battle.h
    struct EquippedAccessories; struct BattleCondition; struct BattleSkill; struct BattleMember; struct BattleEnemy;
    struct BattleWave; struct BattleTeam; struct BattleBegin; struct BattleCommand; struct BattleEntrantList;
    // An unfinished raid is reported as an UnfinishedBattle under its own key, not as a
    // BattleRaid.
    struct BattleRescue; struct BattleRaid;
    // data/records/event.h
    struct EventBanner; struct VozudEventInfo; struct VozudEventPointReward; struct EventCostume; struct ExtremeTop;
    struct ExtremeRanking; struct ExtremeRankingRecords; struct ExtremeRankingRewards; struct ExtremeRankingRewardData;
    // Of the event records, the reply itself refers only to ExtremeTop, ExtremeRanking,
    // VozudEventInfo and RaidSelect.
    struct ExtremeRankingStage; struct RaidSelect;

    // The first argument names the base that supplies the status, so the entries list only what
    // this type adds. An entry gives type, member, key and, optionally, a default. Members and
    // keys can differ, as with `loginData` and "login", so renaming a member must leave its key
    // alone. Some lists, such as `questList`, name an empty default and others, such as `files`,
    // do not; check which kind a list is before looping over it without a test.
    DERIVED_RECORD_FIELDS(CommonResponse,
        (Ref<ExtremeTop>, extremeTop, "extreme_top")
        (Ref<ExtremeRanking>, extremeRanking, "extreme_ranking")
        (Ref<ExtraData>, extraData, "extra_data")  // side data of any reply
        (RefList<File>, files, "files")
        (Ref<LoginData>, loginData, "login")
        (Ref<LoginBonus>, loginBonus, "login_bonus")
        (Ref<HomeData>, homeData, "home")
        (Ref<UserData>, userData, "user_data")
        (Ref<UserCostumeData>, userCostumeData, "user_costume_data")
        (RefList<UserChara>, userCharaList, "user_chara_list")
        (Ref<PowerupCostumeResult>, powerupCostumeResult, "powerup_costume_result")
        (Ref<LimitbreakCostumeResult>, limitbreakCostumeResult, "limitbreak_costume_result")
        (Ref<BuyDeck>, buyDeck, "buy_deck")
        (Ref<UserDeckData>, userDeckData, "user_deck")
        (RefList<StageClearInfo>, stageClearInfoList, "stage_clear_info", kEmptyList)
        (Ref<QuestTop>, questTop, "quest_top")
        (RefList<Quest>, questList, "quest_list", kEmptyList)
        (Ref<QuestInfo>, questInfo, "quest_info")
        (RefList<QuestStage>, questStageList, "stage_list", kEmptyList)
        (Ref<SupporterList>, supporterList, "supporter_list")
        (Ref<ScenarioBegin>, scenarioBegin, "scenario_begin")
        (Ref<MemberDetails>, memberDetails, "member_details")
        (Ref<LimitbreakCharaResult>, limitbreakCharaResult, "limitbreak_character_result")
        (RefList<UserItem>, userItemList, "user_item_list", kEmptyList)  // owned items (changed or all)
        (Ref<MemberGiftResult>, memberGiftResult, "member_gift_result")
        (RefList<MemberModelCostume>, charaModelCostumeList, "chara_model_costume_list", kEmptyList)
        (Ref<ChangeCostumeResult>, changeCostumeResult, "costume_change")
        // costume level tables: level group id as text → list of cumulative experience values
        (LooseMap<int>, costumeLevelTable, "costume_level_table")
        // character level table: cumulative experience per level
        (List<int>, charaLevelTable, "character_level_table", kEmptyList)
        (RefList<Stares>, staresMaster, "stares_param")
        (RefList<CostumeLevelTable>, costumeLevelTableMaster, "costume_level_tables_param")
        (Ref<LotTop>, lotTop, "lot_top")
        (RefList<LotHistory>, lotHistory, "lot_history")
        (Ref<LotContents>, lotContents, "lot_contents")
        (Ref<BoxLotContents>, boxLotContents, "box_lot_contents")
        (Ref<PlayLot>, playLot, "play_lot")
        (Ref<FriendList>, friendList, "friend_list")
        (Ref<FriendSearchResult>, friendSearchResult, "friend_search_result")
        (Ref<GiftBox>, giftBox, "gift_box")
        (Ref<GetGiftResult>, getGiftResult, "get_gift_result")
        (RefList<Serialcode>, serialcodes, "serial_codes", kEmptyList)
        // outcome code of the social-post bonus request (0 = granted, 1 = already received) and of the serial-code
        // request (0 to 3 select the message)
        (int, invalid, "invalid")
        (RefList<MemberPresentCampaign>, memberPresentCampaign, "member_present_campaign", kEmptyList)
        (Ref<GetMemberPresentResult>, getMemberPresentResut, "get_member_present_result")
        (Ref<SuddenEventResult>, suddenEventResult, "sudden_event_result")
        (Ref<HappyGiftResult>, happyGiftResult, "happy_gift_result")
        (RefList<MainScenario>, mainScenarios, "main_scenarios")
        (RefList<EventScenario>, eventScenarios, "event_scenarios")
        (RefList<CharaScenario>, charaScenarios, "chara_scenarios")
        (RefList<CostumeScenario>, costumeScenarios, "costume_scenarios")
        (RefList<VRScenario>, vrScenarios, "vr_scenarios")
        (Ref<ReadScenario>, readScenario, "read_scenario")
        (RefList<ItemPurchase>, itemPurchases, "item_parchases", kEmptyList)
        (Ref<GemLostInfo>, gemLostInfo, "gem_lost_info")
        (Ref<VozudEventInfo>, vozudEventInfo, "vozud_event_info")
        (RefList<ExchangeItemShop>, exchangeItemShops, "exchange_item_shops")
        (Ref<ExchangeItemList>, eventItemExchangeList, "event_item_exchange_list")
        (Ref<LimitbreakMemberResult>, limitbreakMemberResult, "limitbreak_member_result")
        (RefList<TeamSkillDetails>, teamSkillDetails, "team_skill_details")
        (List<int>, characterIds, "character_ids", kEmptyList)
        (Ref<ExchangeEventItemResult>, exchangeEventItemResult, "exchange_event_item_result")
        (RefList<Challenge>, challenges, "challenges", kEmptyList)
        (RefList<ChallengeReward>, challengeReward, "challenge_reward", kEmptyList)
        (Ref<UnfinishedBattle>, unfinishedBattle, "unfinished_battle")  // a battle or map run left unfinished
        (Ref<UnfinishedBattle>, unfinishedRaidBattle, "unfinished_raid_battle")  // a raid battle left unfinished
        (RefList<UserCostume>, maxParamCostumes, "max_status_costumes")  // costumes at their highest values
        (RefList<Favorites>, favorites, "favorites", kEmptyList)
        (Ref<Warehouses>, warehouses, "warehouses")
        (Ref<VoteTop>, voteData, "vote")
        (RefList<VoteRanking>, voteRankingList, "vote_ranking")
        (RefList<VoteHistory>, voteHistoryList, "vote_history")
        (Ref<SgDatg>, sgData, "sg")
        (RefList<UserDeck>, userDeckList, "user_deck_list", kEmptyList)
        (Ref<BattleBegin>, battleBegin, "battle_begin")
        (Ref<BattleCommand>, battleCommand, "battle_command")
        (Ref<BattleResult>, battleResult, "battle_result")
        (Ref<BattleEntrantList>, battleEntrant, "battle_entrant")
        (Ref<BattleRaid>, battleRaid, "battle_raid")
        (Ref<Battle>, battle, "battle")
        (Ref<DioramaShop>, dioramaShop, "diorama_shop")
        // numbers of the room poses the player owns
        (List<int>, userDioramastareNo, "user_diorama_stare_no", kEmptyList)
        (Ref<DioramaTop>, dioramaTop, "diorama_top")
        (Ref<DioramaRanking>, dioramaRanking, "diorama_ranking")
        (Ref<DioramaPost>, dioramaPost, "diorama_post")
        (Ref<DioramaFollow>, follow, "follow")
        (Ref<DioramaFollow>, follower, "follower")
        (Ref<DioramaProfile>, profile, "diorama_profile")
        (Ref<DioramaRoomMetadata>, dioramaRoom, "diorama_room")
        (Ref<SaveDiorama>, saveDiorama, "save_diorama")
        (Ref<DioramaUser>, dioramaUser, "diorama_user")
        (Ref<DioramaCreateTop>, dioramaCreateTop, "diorama_create_top")
        (Ref<MapBegin>, mapBegin, "map_begin")
        (Ref<MapMove>, mapMove, "map_move")
        (Ref<MapRetire>, mapRetire, "map_retire")
        (Ref<MapDropItems>, mapDropItems, "map_drop_items")
        (Ref<MapTeams>, mapTeams, "map_teams")
        (RefList<OptionName>, optionNames, "option_names_param", kEmptyList)
        (RefList<MstParam>, mstParams, "param", kEmptyList)  // item master or item-exchange master rows
        (Ref<RaidSelect>, raidSelect, "raid_select")
    )
};

/// Side data that any reply may carry.
struct OrsolResponse::ExtraData {
    // Test isReview against zero rather than for 1, and split url at its comma only in review
    // mode. The server time has 64 bits while the recovery times in UserData are int, so subtract
    // in 64 bits: a recovery time of 1000 at server time 940 leaves 60 seconds. Do so only for a
    // positive recovery time, because 0 or less means that nothing is recovering.
    RECORD_FIELDS(
        // session id issued at login; the API client sends it with later requests
        (std::string, sessionId, "session_id")
        (std::int64_t, serverTime, "server_time")  // server time (unix seconds)
        (int, isReview, "is_review")  // non-zero = review mode
        (std::string, url, "url")  // in review mode: the API base URL and the resource base URL, separated by a comma
        (int, costumePowerupCampaign, "costume_powerup_campaign")  // 1 while a costume power-up campaign runs
        (int, gerillaQuest, "gerilla_quest")  // 1 while a surprise quest is open
        (bool, isTutorial, "is_tutorial")
    )
};

/// One row of the downloadable-file list.
struct OrsolResponse::File {
    // The version is an integer, so 10 ranks above 9, which a comparison as text would reverse.
    RECORD_FIELDS(
        (std::string, name, "name")
        (int, ver, "ver")
    )
};

// clang-format on
