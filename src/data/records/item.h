#pragma once

#include "data/records/reply.h"

// clang-format off

/// An item with an amount, inside rewards, event-item lists and exchange offers.
struct OrsolResponse::ResponseItem {
    RECORD_FIELDS(
        (int, itemId, "item_id")
        (int, count, "count")
        (std::string, name, "name")
        (int, icon, "icon")
    )
};

/// An exchange offer of one owned item for another, built by the client from the item-exchange master; never read from
/// a reply.
struct OrsolResponse::ExchangeItem {
    RECORD_FIELDS(
        (int, itemId, "item_id")
        (int, itemCount, "item_count")
        (int, requireItemCount, "required_item_count")  // amount of the source item needed
        (int, icon, "icon")  // icon id of the owned source item (0 when none is held)
    )
};

/// One owned item, completed from the item master by the client.
struct OrsolResponse::UserItem {
    RECORD_FIELDS(
        (int, itemId, "item_id")
        (std::string, name, "name")
        (int, type, "type")
        (std::string, text, "text")
        (std::string, expireDate, "expire_date")
        (int, category, "category")
        (int, exp, "exp")
        (int, element, "element")
        (int, count, "count")
        (int, icon, "icon")
        (int, display, "display")
        (int, cost, "cost")
        (int, rarity, "rarity")
        (std::int64_t, displayEndInt, "displayEndInt")  // end of display as unix time
    )
};

/// One exchange shop of the shop list.
struct OrsolResponse::ExchangeItemShop {
    RECORD_FIELDS(
        (int, id, "id")
        (int, bannerId, "banner_id")
        (std::string, bannerName, "banner_name")
        (std::string, endDate, "end_date")
        (std::string, title, "title")
    )
};

/// Contents of an event exchange shop.
struct OrsolResponse::ExchangeItemList {
    RECORD_FIELDS(
        (std::string, eventName, "event_name")
        (std::string, endDate, "end_date")
        (RefList<ResponseItem>, eventItems, "event_items")  // event items the player holds
        (RefList<ExchangeItemData>, exchangeItems, "exchange_items")
    )
};

/// One exchange offer of a shop.
struct OrsolResponse::ExchangeItemData {
    RECORD_FIELDS(
        (int, reset, "reset")
        (std::string, resetDate, "reset_date")
        (int, exchangeItemId, "exchange_item_id")
        (int, gem, "gem")
        (int, gold, "gold")
        (Ref<UserCostume>, costume, "costume")
        (Ref<ResponseItem>, item, "item")
        (RefList<ResponseItem>, requireItems, "require_items")
        (Ref<ExchangeItemDioramaItem>, dioramaItem, "diorama_item")
        (Ref<GiftModelCostume>, modelCostume, "model_costume")
        (int, remainCount, "remain_count")
        (int, isUnlimited, "is_unlimited")  // 1 = no limit on exchanges
        (std::string, endDate, "end_date")
    )
};

/// A room item given by an exchange or a challenge.
struct OrsolResponse::ExchangeItemDioramaItem {
    RECORD_FIELDS(
        (int, itemId, "item_id")
        (int, count, "count")
        (std::string, name, "name")
        (int, icon, "icon")
        (int, charaId, "chara_id")
        (int, category, "category")  // `Const::DioramaItemCategory`
        (int, stareNo, "stare_no")  // pose number given (pose items)
    )
};

/// Result of an exchange.
struct OrsolResponse::ExchangeEventItemResult {
    RECORD_FIELDS(
        (RefList<UserCostume>, costumes, "costumes", kEmptyList)
        (int, getNewCharaId, "get_new_chara")  // 1 = the exchange brought a new character
        (int, newCostumeScenario, "new_costume_scenario")
    )
};

/// One row of the view-mode pose master (member viewer and rooms).
struct OrsolResponse::Stares {
    RECORD_FIELDS(
        (int, no, "no")  // pose number (owned numbers in `userDioramastareNo`)
        (int, id, "id")
        (int, type, "type")
        (int, cost, "deploy_cost")  // placement cost in a room
        (int, category, "category")
        (int, level, "level")
        (std::string, name, "name")
        (std::string, script, "script")  // script played in the member viewer
        (std::string, scriptDiorama, "script_diorama")  // script played in a room
        (int, iconId, "icon_id")
        (int, useFlag, "use_flag")
    )
};

/// One row of the costume level-table master.
struct OrsolResponse::CostumeLevelTable {
    RECORD_FIELDS(
        (int, groupId, "group_id")
        (int, level, "level")
        (int, exp, "exp")
    )
};

/// One row of the option-name master.
struct OrsolResponse::OptionName {
    RECORD_FIELDS(
        (int, type, "type")
        (std::string, name, "name")
        (std::string, filterName, "filter_name")  // text used in the sort and filter dialog
        (int, isPercent, "is_percent")  // 1 = the value is a percentage
    )
};

/// One row of the item master or of the item-exchange master.
struct OrsolResponse::MstParam {
    RECORD_FIELDS(
        (int, id, "id")
        (int, type, "type")
        (std::string, name, "name")
        (int, display, "display")
        (int, category, "category")
        (std::string, displayEnd, "display_end")
        (int, exp, "exp")
        (int, cost, "cost")
        (int, element, "element")
        (std::string, description, "description")
        (int, iconId, "icon_id")
        (int, value, "value")  // rarity of the item (item master)
        (int, eventId, "event_id")
        (std::int64_t, displayEndInt, "display_end_int")  // end of display as unix time
        (int, srcItemId, "src_item_id")
        (int, destItemId, "dest_item_id")
        (int, srcQuantity, "src_quantity")
        (int, destQuantity, "dest_quantity")
    )
};

// clang-format on
