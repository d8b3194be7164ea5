#pragma once

#include "data/records/reply.h"

// clang-format off

/// A model costume given as a reward.
struct OrsolResponse::GiftModelCostume {
    RECORD_FIELDS(
        (int, costumeIcon, "costume_icon")
        (std::string, name, "name")
        (int, charaId, "chara_id")
    )
};

/// The gift-box reply.
struct OrsolResponse::GiftBox {
    RECORD_FIELDS(
        (RefList<Gift>, gifts, "gifts", kEmptyList)
        (RefList<GiftHistory>, history, "history", kEmptyList)
        (RefList<Message>, messages, "messages", kEmptyList)
    )
};

/// One unreceived gift.
struct OrsolResponse::Gift {
    RECORD_FIELDS(
        (int, id, "id")
        (std::string, title, "title")
        (std::string, name, "name")
        (std::string, body, "body")
        (std::string, endDate, "end_date")
        (int, type, "type")
        (int, quantity, "quantity")
        (Ref<Present>, present, "present")
    )
};

/// The content of a gift.
struct OrsolResponse::Present {
    RECORD_FIELDS(
        (int, itemId, "item_id")
        (int, icon, "icon")
        (Ref<UserCostume>, costume, "costume")
        (Ref<PresentModelCostume>, modelCostume, "model_costume")
    )
};

/// A model costume inside a gift.
struct OrsolResponse::PresentModelCostume {
    RECORD_FIELDS(
        (int, costumeIconId, "costume_icon")
        (std::string, name, "name")
        (int, charaId, "chara_id")
    )
};

/// One received gift.
struct OrsolResponse::GiftHistory {
    RECORD_FIELDS(
        (std::string, title, "title")
        (std::string, name, "name")
        (std::string, body, "body")
        (std::string, receiptDate, "receipt_date")
        (int, type, "type")
        (int, quantity, "quantity")
        (Ref<Present>, present, "present")
    )
};

/// An operator message of the gift box.
struct OrsolResponse::Message {
    RECORD_FIELDS(
        (int, id, "id")
        (std::string, title, "title")
        (std::string, body, "body")
        (int, read, "read")  // 1 = read
        (std::string, endDate, "end_date")
    )
};

/// Result of receiving gifts.
struct OrsolResponse::GetGiftResult {
    RECORD_FIELDS(
        (RefList<GetGift>, getGifts, "get_gifts", kEmptyList)
        (RefList<UserCostume>, costumes, "costumes", kEmptyList)
        (RefList<PresentModelCostume>, modelCostumes, "model_costumes", kEmptyList)
        (List<int>, getNewCharaIds, "get_new_chara_list", kEmptyList)  // characters obtained for the first time
        (List<int>, newCostumeScenario, "new_costume_scenario", kEmptyList)
    )
};

/// One line of received gifts.
struct OrsolResponse::GetGift {
    RECORD_FIELDS(
        (std::string, name, "name")
        (int, charaId, "chara_id")
        (int, quantity, "quantity")
    )
};

/// A serial-code campaign.
struct OrsolResponse::Serialcode {
    RECORD_FIELDS(
        (int, id, "id")
        (std::string, title, "title")
        (std::string, description, "description")
        (std::string, enddate, "end_date")  // end of the campaign (text)
    )
};

/// A reply's `invalid`, after a serial code was sent.
enum class SerialcodeVerdict { Accepted, Wrong, Used, OutOfPeriod };

/// A gem product of the shop.
struct OrsolResponse::ItemPurchase {
    RECORD_FIELDS(
        (int, ordinal, "ordinal")  // display order
        (std::string, name, "name")
        (int, price, "price")  // whole yen
        (int, iconId, "icon_id")
        (int, maxCount, "max_count")  // purchase limit; 0 = none
    )
};

/// One dated gem amount.
struct OrsolResponse::UserGemsInfo {
    RECORD_FIELDS(
        (std::string, date, "date")
        (int, paidGem, "paid_gem")
        (int, freeGem, "free_gem")
    )
};

/// Gem expiry information.
struct OrsolResponse::GemLostInfo {
    RECORD_FIELDS(
        (RefList<UserGemsInfo>, loseSchedule, "lose_schedule")  // gems that will expire, by date
        (RefList<UserGemsInfo>, lostList, "lost_list")  // gems that have expired, by date
    )
};

// clang-format on
