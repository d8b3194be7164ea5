#pragma once

#include "data/records/gift.h"
#include "data/records/item.h"
#include "data/records/player.h"

namespace ExchangeRules {

using Offer = OrsolResponse::ExchangeItemData;
using Stock = RefList<OrsolResponse::ResponseItem>;

/// Whether a server's date text names a date.
inline bool IsDate(std::string_view text) { return !text.empty() && !text.starts_with("0000"); }
std::string PeriodText(const std::string& endDate);

/// What an offer gives.
struct Goods {
    std::string name;
    int amount = 1;
    /// The picture is the first of these that is given: an outfit's icon, a costume with her member, an item's icon.
    int modelCostumeIcon = 0;
    Ref<OrsolResponse::UserCostume> costume = nullptr;
    Ref<OrsolResponse::UserChara> member = nullptr;
    int icon = 0;
};
/// As its plate shows it: one exchange of the first kind that it has.
Goods Offered(const Offer& offer);
/// As the result tells it.
Goods Received(const Offer& offer, int count);

std::string RemainingText(const Offer& offer);
/// Where a room item can be used, as the view-mode master has it.
std::string UsageText(int stareNo);
/// Whether the stock falls short of so many exchanges.
bool IsShortage(const Offer& offer, const Stock& stock, int count);

}  // namespace ExchangeRules
