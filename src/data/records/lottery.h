#pragma once

#include "data/records/reply.h"

// clang-format off

/// The lottery-top reply.
struct OrsolResponse::LotTop {
    RECORD_FIELDS(
        (RefList<LotTab>, lotTab, "lot_tab", kEmptyList)
        (int, firstTab, "first_tab")
        (RefList<LotGroup>, lotGroup, "lot_group", kEmptyList)
        (TextMap<Ref<LotParamDictionaryValue>>, lotParamDictionary, "lot_param")  // lotteries by lottery id (text)
    )
};

/// One tab of the lottery top.
struct OrsolResponse::LotTab {
    RECORD_FIELDS(
        (List<int>, lotGroupId, "lot_group", kEmptyList)
        (int, tabType, "tab_type")
        (List<int>, recommendLotIds, "recommend_lot", kEmptyList)
    )
};

/// A group of lotteries shown together.
struct OrsolResponse::LotGroup {
    RECORD_FIELDS(
        (int, id, "id")
        (List<int>, lotIds, "lot_id", kEmptyList)
        (std::string, name, "name")
        (std::string, description, "description")
        (List<int>, charaIds, "chara_id", kEmptyList)
    )
};

/// Lotteries by id.
struct OrsolResponse::LotParam {
    RECORD_FIELDS(
        (TextMap<Ref<LotParamDictionaryValue>>, lotParamDictionary, "lotParamDictionary")
    )
};

/// One lottery of the lottery top.
struct OrsolResponse::LotParamDictionaryValue {
    RECORD_FIELDS(
        (int, type, "type")
        (int, bannerId, "banner_id")
        (std::string, name, "name")
        (std::string, endDate, "end_date")
        (int, isVariable, "is_variable")  // 1 = the number of draws can be chosen
        (int, boxNo, "box_no")
        (int, maxBoxNo, "max_box_no")
        (int, boxPlayCount, "box_play_count")  // draws made from the current box
        (int, boxMaxPlayCount, "box_max_play_count")
        (int, questId, "quest_id")
        (TextMap<Ref<LotCost>>, lotResourcesDictionary, "resources")  // ways to pay by cost kind
        (int, bonusBadge, "bonus_badge")
        (RefList<UserCostume>, lotDisplayCostumes, "recommends", kEmptyList)
    )
};

/// Payment ways by cost kind.
struct OrsolResponse::LotResources {
    RECORD_FIELDS(
        (TextMap<RefList<LotCost>>, lotResourcesDictionary, "resources")
    )
};

/// One way to pay for a lottery.
struct OrsolResponse::LotCost {
    RECORD_FIELDS(
        (std::string, ticketName, "ticket_name")  // name of the ticket item
        (int, ticketId, "ticket")
        (int, owner, "owner")
        (TextMap<Ref<LotCondition>>, lotConditionDictionary, "condition")  // draw options by draw kind
    )
};

/// One draw option of a lottery.
struct OrsolResponse::LotCondition {
    RECORD_FIELDS(
        (int, maxCount, "max_count")
        (int, count, "count")
        (List<int>, cost, "cost", kEmptyList)  // current cost and normal cost
        (std::string, productId, "product_id")
        (std::string, description, "description")
        (std::string, imageUrl, "image_url")
        (std::string, name, "name")
        (int, bonusBadge, "bonus_badge")  // badge shown on the option
    )
};

/// Result of a lottery draw.
struct OrsolResponse::PlayLot {
    RECORD_FIELDS(
        (RefList<LotGetCostume>, getCostumeList, "get_costume_list", kEmptyList)
        (List<int>, getNewCharaIds, "get_new_chara_list", kEmptyList)  // characters obtained for the first time
        (RefList<LotGetItem>, getItemList, "get_item_list", kEmptyList)
        (Ref<LotFreeGift>, lotFreeGift, "free_gift")
        (Ref<LotBoxInfo>, lotBoxInfo, "box_info")
        (List<int>, newCostumeScenario, "new_costume_scenario", kEmptyList)
    )
};

/// A costume won in a draw.
struct OrsolResponse::LotGetCostume {
    RECORD_FIELDS(
        (int, possessionId, "possession_id")
        (int, newFlag, "new_flag")  // 1 = a costume kind new to the player
    )
};

/// An item won in a draw.
struct OrsolResponse::LotGetItem {
    RECORD_FIELDS(
        (int, itemId, "item_id")
        (int, count, "count")
        (int, icon, "icon")
    )
};

/// The free gift attached to a draw.
struct OrsolResponse::LotFreeGift {
    RECORD_FIELDS(
        (int, friendPoint, "friend_point")
        (int, freeGem, "free_gem")
        (int, gold, "gold")
        (RefList<UserCostume>, giftCostumes, "costumes", kEmptyList)
        (RefList<LotGiftItem>, giftItems, "items", kEmptyList)
    )
};

/// An item inside gifts and rewards.
struct OrsolResponse::LotGiftItem {
    RECORD_FIELDS(
        (int, itemId, "item_id")
        (int, count, "count")
        (std::string, name, "name")
        (int, icon, "icon")
    )
};

/// Box-lottery state after a draw.
struct OrsolResponse::LotBoxInfo {
    RECORD_FIELDS(
        (int, emptyType, "empty_type")
        (RefList<BoxLotReward>, specialRewards, "special_rewards", kEmptyList)
    )
};

/// One lottery history entry.
struct OrsolResponse::LotHistory {
    RECORD_FIELDS(
        (std::string, lotName, "lot_name")
        (std::string, time, "time")  // time of the draw (text)
        (RefList<LotHistoryItem>, lotHistoryItemList, "items", kEmptyList)
        (RefList<LotHistoryCostume>, lotHistoryCostumeList, "costume_list", kEmptyList)
    )
};

/// An item line of a history entry.
struct OrsolResponse::LotHistoryItem {
    RECORD_FIELDS(
        (int, itemId, "item_id")
        (int, count, "count")
        (std::string, name, "name")
        (int, icon, "icon")
    )
};

/// A costume line of a history entry.
struct OrsolResponse::LotHistoryCostume {
    RECORD_FIELDS(
        (std::string, name, "name")
        (std::string, charaName, "chara_name")
        (int, rarity, "rarity")
    )
};

/// The lottery-contents reply.
struct OrsolResponse::LotContents {
    RECORD_FIELDS(
        (List<std::string>, rarityText, "rarity_text")
        (RefList<UserCostume>, lotContentsCostumeList, "costume_list", kEmptyList)
    )
};

/// A costume line of lottery contents.
struct OrsolResponse::LotContentsCostumeList {
    RECORD_FIELDS(
        (std::string, name, "name")
        (std::string, charaName, "chara_name")
        (int, rarity, "rarity")
        (int, elementId, "element_id")
    )
};

/// The box-lottery contents reply.
struct OrsolResponse::BoxLotContents {
    RECORD_FIELDS(
        (int, boxNo, "box_no")
        (int, maxBoxNo, "max_box_no")
        (int, useItemCount, "use_item_count")
        (std::string, useItemName, "use_item_name")
        (int, nextBoxFlag, "next_box_flag")  // 1 = the next box can be opened
        (RefList<BoxLotReward>, specialRewards, "special_rewards", kEmptyList)
        (RefList<BoxLotReward>, rewards, "rewards", kEmptyList)
        (RefList<BoxLotReward>, achievementRewards, "achievement_rewards", kEmptyList)
    )
};

/// One prize of a box lottery.
struct OrsolResponse::BoxLotReward {
    RECORD_FIELDS(
        (int, gem, "gem")
        (int, gold, "gold")
        (Ref<UserCostume>, costume, "costume")
        (Ref<ResponseItem>, item, "item")
        (int, remainCount, "remain_count")
        (int, maxCount, "max_count")
        (int, requireCount, "require_count")
        (int, isAchived, "is_achived")  // 1 = reached
    )
};

// clang-format on
