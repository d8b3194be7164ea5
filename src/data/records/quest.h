#pragma once

#include "data/records/reply.h"

// clang-format off

/// A team with which another player cleared a stage.
struct OrsolResponse::StageClearInfo {
    RECORD_FIELDS(
        (std::string, userName, "user_name")
        // In braces, kEmptyList would make a list of one empty group.
        (List<RefList<StageDeckData>>, data, "data", std::vector<RefList<StageDeckData>>())
    )
};

/// One costume of such a team with its character.
struct OrsolResponse::StageDeckData {
    RECORD_FIELDS(
        (Ref<UserCostume>, userCostume, "user_costume")
        (Ref<UserChara>, userChara, "user_chara")
    )
};

/// A battle or map-board run that the player left unfinished.
struct OrsolResponse::UnfinishedBattle {
    RECORD_FIELDS(
        (std::string, battleId, "battle_id")  // battle id; empty or "0" = a map-board run
        (std::string, questName, "quest_name")
        (std::string, stageName, "stage_name")
        (std::string, extremeName, "extreme_name")
        (int, extremeHolding, "extreme_holding")
        (List<int>, dropItems, "drop_items", kEmptyList)
    )
};

/// A banner of the quest top.
struct OrsolResponse::QuestBunner {
    RECORD_FIELDS(
        (int, questType, "quest_type")
        (int, eventType, "event_type")
        (int, questId, "quest_id")
        (std::string, questFinishDate, "quest_finish_date")
        (std::string, name, "name")
    )
};

/// The quest-top reply.
struct OrsolResponse::QuestTop {
    ENGINE_MEMBER_ENUM(HoldingType, Close = 0, Open = 1, Notify = 2, Result = 3)

    RECORD_FIELDS(
        (int, raidBattleFlag, "raid_battle_flag")
        (int, raidBattleResultFlag, "raid_battle_result_flag")  // 1 = a raid result not yet seen
        (int, corridorOpenFlag, "corridor_open_flag")
        (HoldingType, extremeHoldingType, "extreme_holding_type")  // state of the extreme quest
        (std::string, extremeDuration, "extreme_duration")
        (RefList<QuestBunner>, bannerList, "banner_list")
    )
};

/// The unlock condition of a quest.
struct OrsolResponse::QuestPlayConditions {
    RECORD_FIELDS(
        (std::string, charaName, "chara_name")  // character whose level is needed
        (int, charaLevel, "chara_level")
        (std::string, questName, "quest_name")
    )
};

/// One quest of a quest list.
struct OrsolResponse::Quest {
    RECORD_FIELDS(
        (int, questId, "quest_id")
        (int, questIcon, "quest_icon")
        (int, questType, "quest_type")  // `Const::QuestType`
        (int, bannerId, "banner_id")
        (int, eventType, "event_type")
        (int, eventDetailType, "event_detail_type")
        (int, questClear, "quest_clear")  // 1 = cleared
        (std::string, bonusText, "bonus_text")
        (std::string, questFinishDate, "quest_finish_date")  // end of the quest (text)
        (std::string, exchangeFinishDate, "exchange_finish_date")  // end of its exchange shop (text)
        (std::string, questName, "quest_name")
        (std::string, comment, "comment")
        (Ref<QuestRewardIcon>, rewardIcon, "reward_icon")
        (int, unlocked, "unlocked")  // 1 = playable
        (Ref<QuestPlayConditions>, playConditions, "play_conditions")
        (std::string, chapter, "chapter")
        (int, requireRank, "require_rank")
    )
};

/// A costume that can be won in a quest.
struct OrsolResponse::QuestCostumeInfo {
    RECORD_FIELDS(
        (int, costumeId, "costume_id")
        (std::string, name, "name")
        (std::string, stageName, "stage_name")
        (int, elementId, "element_id")
        (int, rarity, "rarity")
        (Ref<QuestCostumeOption>, option, "option")
    )
};

/// Option ranges of such a costume.
struct OrsolResponse::QuestCostumeOption {
    RECORD_FIELDS(
        (RefList<QuestCostumeOptionMain>, main, "main", kEmptyList)
        (List<int>, sub, "sub", kEmptyList)
    )
};

/// One option range.
struct OrsolResponse::QuestCostumeOptionMain {
    RECORD_FIELDS(
        (int, type, "type")
        (int, min, "min")
        (int, max, "max")
    )
};

/// An achievement of a map-board stage.
struct OrsolResponse::MapAchievement {
    RECORD_FIELDS(
        (std::string, name, "name")
        (int, type, "type")
        (int, cleared, "cleared")
        (Ref<QuestRewardIcon>, rewardIcon, "reward_icon")
    )
};

/// Data of a corridor stage.
struct OrsolResponse::Corridor {
    RECORD_FIELDS(
        (std::string, endDate, "end_date")
        (int, door, "door")
        (std::string, itemName, "item_name")
        (int, itemId, "item_id")
        (int, requireItemCount, "required_item_count")
        (Ref<QuestRewardIcon>, rewardIcon, "reward_icon")
    )
};

/// Extreme-quest data of a stage.
struct OrsolResponse::Extreme {
    ENGINE_MEMBER_ENUM(Progress, Finished = 0, Current = 1, Next = 2, After = 3)

    RECORD_FIELDS(
        (int, bossIconId, "boss_icon_id")
        (std::string, bossName, "boss_name")
        (int, bossModelType, "boss_model_type")
        (int, bossModelId, "boss_model_id")
        (int, bossTextureId, "boss_texture_id")
        (std::string, hint, "hint")
        (Progress, progress, "progress")
        (int, isFirst, "is_first")  // 1 = first play
        (int, clearPoint, "clear_point")
        (int, firstClearPoint, "first_clear_point")
        (int, enemyHpPoint, "enemy_hp_point")
        (int, memberHpPoint, "member_hp_point")
        (RefList<QuestRewardIcon>, rewardicons, "reward_icons")
    )
};

/// Map-board data of a stage.
struct OrsolResponse::MapStageInfo {
    RECORD_FIELDS(
        (RefList<MapAchievement>, achievements, "achievements", kEmptyList)
    )
};

/// Play limits of a stage.
struct OrsolResponse::PlayConditions {
    RECORD_FIELDS(
        (int, maxPlayCount, "max_play_count")
        (int, userPlayCount, "user_play_count")
        (std::string, itemName, "item_name")
        (int, itemRequireCount, "item_require_count")
        (int, itemCount, "item_count")
        (int, itemIcon, "item_icon")
        (int, requireRank, "require_rank")
        (bool, hasContinueLimit, "has_continue_limit")
        (int, maxContinueCount, "max_continue_count")
        (int, disableHelper, "disable_helper")  // 1 = no supporter allowed
        (std::string, beginDate, "begin_date")
    )
};

/// A reward shown on a quest, stage or achievement plate.
struct OrsolResponse::QuestRewardIcon {
    RECORD_FIELDS(
        (int, type, "type")  // `Const::RewardType`
        (int, id, "id")
        (int, rarity, "rarity")
        (int, quantity, "quantity")
        (int, element, "element")
        (int, optionRarity, "option_rarity")
    )
};

/// One stage of a quest.
struct OrsolResponse::QuestStage {
    RECORD_FIELDS(
        (int, stageId, "stage_id")
        (int, stageIcon, "stage_icon")
        (int, stageClar, "stage_clear")  // 1 = cleared
        (int, stageType, "stage_type")  // `Const::StageType`
        (std::string, stageName, "stage_name")
        // play limits (present even when the key is absent)
        (Ref<PlayConditions>, conditions, "play_conditions", MakeRef<PlayConditions>())
        (int, useAp, "use_ap")
        (int, useCp, "use_cp")
        (Ref<QuestRewardIcon>, rewardIcon, "reward_icon")
        (int, unlocked, "unlocked")  // 1 = playable
        (Ref<MapStageInfo>, map, "map")
        (Ref<Corridor>, corridor, "corridor")
        (Ref<Extreme>, extreme, "extreme")
        (int, element, "element")
    )
};

/// The mission-information reply.
struct OrsolResponse::QuestInfo {
    RECORD_FIELDS(
        (RefList<QuestCostumeInfo>, costumes, "quest_costume_info", kEmptyList)
    )
};

/// The owner of a supporter offer.
struct OrsolResponse::SupportUser {
    RECORD_FIELDS(
        (std::string, userId, "user_id")
        (std::string, invitationId, "invitation_id")
        (std::string, name, "name")
        (int, rank, "rank")
        (int, friendFlag, "friend_flag")  // 1 = a friend
        (std::string, lastPlayTime, "last_play_time")
    )
};

/// A supporter costume with its character.
struct OrsolResponse::SupportCostume {
    RECORD_FIELDS(
        (Ref<UserCostume>, userCostume, "user_costume")
        (Ref<UserChara>, userChara, "user_chara")
    )
};

/// A chosen supporter (owner and costume).
struct OrsolResponse::Supporter {
    RECORD_FIELDS(
        (Ref<SupportUser>, user, "user")
        (Ref<SupportCostume>, costume, "costume")
    )
};

/// The supporter-choice reply.
struct OrsolResponse::SupporterList {
    RECORD_FIELDS(
        (RefList<SupportUser>, users, "users", kEmptyList)
        (RefList<SupportCostume>, element1, "element_1", kEmptyList)  // supporter offers of element 1
        (RefList<SupportCostume>, element2, "element_2", kEmptyList)
        (RefList<SupportCostume>, element3, "element_3", kEmptyList)
        (RefList<SupportCostume>, element4, "element_4", kEmptyList)
        (RefList<SupportCostume>, element5, "element_5", kEmptyList)
        (RefList<SupportCostume>, element6, "element_6", kEmptyList)  // supporter offers of element 6
        (std::string, userId, "user_id")
        (std::string, invitationId, "invitaion_id")
        (std::string, name, "name")
        (int, rank, "rank")
        (int, friendFlag, "friend_flag")
        (std::string, lastPlayTime, "last_play_time")
        (int, getFriendPoint, "get_friend_point")
        (Ref<UserCostume>, userCostume, "user_costume")
        (Ref<UserChara>, userChara, "user_chara")
        (List<int>, supportCostumeSetList, "support_costume_set_list", 0, 0, 0)
    )
};

// clang-format on
