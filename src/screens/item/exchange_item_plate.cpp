/*
 * Draws one offer with its goods, its prices and the exchanges left. `ExchangeItemPlate::SetData`
 * keeps the offer, takes goods and texts from `ExchangeRules`, and hands the picture to a
 * `GoodsIcon` and each price to a `PriceTag`. A plate may be filled again with another offer, so
 * every part has to be set or hidden each time.
 */
#include "screens/item/exchange_item_plate.h"

#include "app/asset_pack_resources.h"

ENGINE_COMPONENT(GoodsIcon);
ENGINE_COMPONENT(PriceTag);
ENGINE_COMPONENT(ExchangeItemPlate);

void GoodsIcon::Bind(Fields& f) {
    f("itemIcon", itemIcon_);
    f("tCostumeIconParent", tCostumeIconParent_);
}

void GoodsIcon::Show(const ExchangeRules::Goods& goods) {
    // An outfit wins over a costume, and a costume whose member is unknown falls back to the item
    // icon.
    const bool isOutfit = goods.modelCostumeIcon > 0, isCostume = !isOutfit && goods.costume && goods.member;
    tCostumeIconParent_->SetActive(isCostume);
    if (isOutfit) return AssetPackResources::GetModelCostumeIcon(goods.modelCostumeIcon, itemIcon_);
    if (!isCostume) return AssetPackResources::GetItemIcon(goods.icon, itemIcon_);
    // The costume has a node of its own, so a picture left by earlier goods must be removed from
    // `itemIcon_`.
    PictureSlot::Clear(itemIcon_);
    if (!costumeIcon_) costumeIcon_ = CostumeIconA::Create(tCostumeIconParent_);
    costumeIcon_->SetData(goods.member, goods.costume);
}

void PriceTag::Bind(Fields& f) {
    f("itemIcon", itemIcon_);
    f("itemCount", itemCount_);
}

void PriceTag::SetData(const OrsolResponse::ResponseItem& price) {
    AssetPackResources::GetItemIcon(price.icon, itemIcon_);
    itemCount_->text = Format("×{0}", price.count);
}

void ExchangeItemPlate::Bind(Fields& f) {
    f("itemName", itemName_);
    f("itemCount", itemCount_);
    f("goodsIcon", goodsIcon_);
    f("prices", prices_);
    f("endDate", endDate_);
    f("exchangeButton", exchangeButton_);
    f("exchangeableText", exchangeableText_);
    f.Handler("OnClickExchangeButton", this, &ExchangeItemPlate::OnClickExchangeButton);
}

void ExchangeItemPlate::SetData(Ref<ExchangeRules::Offer> offer) {
    plateData_ = offer;
    const auto goods = ExchangeRules::Offered(*offer);
    itemName_->text = goods.name;
    itemCount_->text = Format("×{0}", goods.amount);
    goodsIcon_->Show(goods);
    prices_->FillWith<PriceTag>(this, [offer](PriceTag& tag, int index) { tag.SetData(*offer->requireItems[index]); });
    prices_->Show(offer->requireItems.size());
    // An empty text or one that starts with "0000" is no date, and the line is hidden.
    endDate_->SetActive(ExchangeRules::IsDate(offer->endDate));
    endDate_->text = ExchangeRules::PeriodText(offer->endDate);
    exchangeableText_->text = ExchangeRules::RemainingText(*offer);
    // Only the remaining count matters here; whether the player can pay is checked in the count
    // window.
    exchangeButton_->interactable = offer->isUnlimited || offer->remainCount > 0;
}
