/*
 * Fills the shop's tiles and builds its two purchase confirmations. A tile keeps the record given
 * to SetData and hands the same one back through onClick. A confirmation is loaded from its
 * template, gets its buttons and prices from RoomPurchaseDialog::Init and then adds its own texts.
 * Tiles and the single item's confirmation both describe where an item can be used from the same
 * use flag.
 */
#include "screens/room/hub/shop_panels.h"

#include "app/asset_pack_resources.h"
#include "data/chara_util.h"
#include "data/game_data.h"
#include "data/records/item.h"

using namespace Orsol::UI;

ENGINE_COMPONENT(DioramaShopBundleItemPanel);
ENGINE_COMPONENT(DioramaShopIndividualItemPanel);
ENGINE_COMPONENT(ConfirmDioramaBulkBuyingDialog);
ENGINE_COMPONENT(ConfirmDioramaSeparatelyBuyingDialog);

namespace {

// Values of useFlag in the master. The tile's marks and the confirmation's text both depend on
// them, so a new value has to be handled in both places.
constexpr int kBoth = 0, kRoomsOnly = 1, kViewerOnly = 2;

}  // namespace

std::optional<int> UseFlagOf(const RoomOffer& offer) {
    const auto row = GameData::miruModeMaster.Find([&](const auto& entry) { return entry->no == offer->stareNo; });
    // A missing row must not turn into 0, because 0 means usable in both places.
    return row ? std::optional(row->useFlag) : std::nullopt;
}

void DioramaShopBundleItemPanel::Bind(Fields& f) {
    f("banner", banner_);
    f("nameText", name_);
    f("endDate", endDate_);
    f.Handler("OnClickButton", this, &DioramaShopBundleItemPanel::OnClickButton);
}

void DioramaShopBundleItemPanel::SetData(RoomBundle data) {
    data_ = data;
    AssetPackResources::GetBanner(data->banner, banner_);
    name_->text = data->name;
    // Written even without an end date, so that a tile filled again does not keep the previous
    // text.
    endDate_->text = data->endDate.empty() ? "" : Format("期間限定：{0}まで", data->endDate);
}

void DioramaShopIndividualItemPanel::Bind(Fields& f) {
    f("icon", icon_);
    f("nameText", name_);
    f("priceText", priceText_);
    f("endDate", endDate_);
    f("goDioramaMark", goDioramaMark_);
    f("goViewerMark", goViewerMark_);
    f("goPurchasedText", goPurchasedText_);
    f("button", button_);
    f.Handler("OnClickButton", this, &DioramaShopIndividualItemPanel::OnClickButton);
}

void DioramaShopIndividualItemPanel::SetData(RoomOffer data) {
    using enum Const::DioramaItemCategory;
    data_ = data;
    AssetPackResources::GetItemIcon(data->icon, icon_);
    // Only poses and faces belong to a member, so charaId is looked up for these two categories
    // alone.
    const bool isMembers = data->category == int(Pose) || data->category == int(Face);
    const auto member = isMembers ? CharaUtil::GetUserChara(data->charaId) : nullptr;
    // The member's short name follows the item's name in brackets. Without a member the plain name
    // is used.
    name_->text = member ? Format("[{0}] {1}", data->name, member->shortName) : data->name;
    priceText_->text = Format(Const::GoldTextFormat, data->requireMedals);
    const auto use = UseFlagOf(data);
    // An empty flag equals none of the constants, so an item that the master lacks gets neither
    // mark.
    goDioramaMark_->SetActive(use == kBoth || use == kRoomsOnly);
    goViewerMark_->SetActive(use == kBoth || use == kViewerOnly);
    // 0 shows the buy button and 1 the purchased text, so the two never appear together.
    button_->SetActive(data->isPurchased == 0);
    goPurchasedText_->SetActive(data->isPurchased == 1);
    endDate_->text = data->endDate.empty() ? "" : "販売期限：" + data->endDate;
}

void RoomPurchaseDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("priceText", priceText_);
    f("userMedalText", userMedalText_);
}

void RoomPurchaseDialog::Init(std::int64_t price, int userMedalQuantity) {
    // OK has no action of its own. The dialog only asks, and the purchase is left to whoever
    // opened it.
    Create("購入確認", {ButtonArgment::Cancel(), ButtonArgment::Ok(nullptr, "購入")});
    // An exact amount is enough: 500 medals for a price of 500 can be spent. The button must exist
    // by now, hence Create first.
    GetButton(ButtonType::OK)->SetInteractable(userMedalQuantity >= price);
    priceText_->text = Format(Const::GoldTextFormat, price);
    // The rest is shown even when it is negative: 300 medals against a price of 500 read 300 →
    // -200, with OK disabled. The price's 64 bits carry over to the subtraction.
    userMedalText_->text = Format("{0:#,0} → <color=red>{1:#,0}</color>", userMedalQuantity, userMedalQuantity - price);
}

void ConfirmDioramaBulkBuyingDialog::Bind(Fields& f) {
    RoomPurchaseDialog::Bind(f);
    f("messageText", messageText_);
}

Handle<ConfirmDioramaBulkBuyingDialog> ConfirmDioramaBulkBuyingDialog::CreateDialog(const std::string& name,
                                                                                    std::int64_t price,
                                                                                    int userMedalQuantity) {
    const auto popup = LoadTemplate<ConfirmDioramaBulkBuyingDialog>("ConfirmDioramaBulkBuyingDialog");
    // Init runs first because it creates the dialog; the message is the part that only this one
    // has.
    popup->Init(price, userMedalQuantity);
    popup->messageText_->text = Format("<color=lime>{0}</color>の\nアイテムをまとめて購入します", name);
    return popup;
}

void ConfirmDioramaSeparatelyBuyingDialog::Bind(Fields& f) {
    RoomPurchaseDialog::Bind(f);
    f("icon", icon_);
    f("nameText", nameText_);
    f("usageRestrictionsText", usageRestrictionsText_);
}

Handle<ConfirmDioramaSeparatelyBuyingDialog> ConfirmDioramaSeparatelyBuyingDialog::CreateDialog(const std::string& name,
                                                                                                int iconId, int useFlag,
                                                                                                int price,
                                                                                                int userMedalQuantity) {
    const auto popup = LoadTemplate<ConfirmDioramaSeparatelyBuyingDialog>("ConfirmDioramaSeparatelyBuyingDialog");
    popup->Init(price, userMedalQuantity);
    popup->nameText_->text = Format("<color=lime>{0}</color>", name);
    AssetPackResources::GetItemIcon(iconId, popup->icon_);
    // Each place is left out only for the flag that excludes it: 0 names both, 1 only the first
    // and 2 only the second.
    popup->usageRestrictionsText_->text =
        Format("※このアイテムは<color=#FF8400FF>{0}{1}</color>で使用できます",
               useFlag == kViewerOnly ? "" : "【ヴェルナリウム】", useFlag == kRoomsOnly ? "" : "【着替え画面】");
    return popup;
}
