#pragma once

#include "engine/ui/ui.h"
#include "screens/item/exchange_rules.h"
#include "ui/costume/costume_icon.h"
#include "ui/widgets/paged_list.h"

/// The picture of an offer's goods (the widget `GoodsSlot`).
class GoodsIcon : public Component {
public:
    void Show(const ExchangeRules::Goods& goods);

    void Bind(Fields& f) override;

private:
    Handle<Image> itemIcon_;
    Handle<Node> tCostumeIconParent_;
    /// Made on first need.
    Handle<CostumeIconA> costumeIcon_;
};

/// One kind of item that an offer costs.
class PriceTag : public Component {
public:
    void SetData(const OrsolResponse::ResponseItem& price);

    void Bind(Fields& f) override;

private:
    Handle<Image> itemIcon_;
    Handle<Text> itemCount_;
};

/// One offer: its goods, its price, and how often it can still be had.
class ExchangeItemPlate : public Component {
public:
    Callback<Ref<ExchangeRules::Offer>> onClickExchangeButton;

    void SetData(Ref<ExchangeRules::Offer> offer);
    const Ref<ExchangeRules::Offer>& PlateData() const { return plateData_; }
    void SetExchangeButtonActive(bool active) { exchangeButton_->SetActive(active); }

    void Bind(Fields& f) override;

private:
    void OnClickExchangeButton() { onClickExchangeButton(plateData_); }

    Handle<Text> itemName_, itemCount_, endDate_, exchangeableText_;
    Handle<GoodsIcon> goodsIcon_;
    Handle<PagedList> prices_;
    Handle<Button> exchangeButton_;
    Ref<ExchangeRules::Offer> plateData_;
};
