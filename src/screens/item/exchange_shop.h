#pragma once

#include "data/records/item.h"
#include "ui/widgets/paged_list.h"

/// A shop's banner, which opens its offers.
class ExchangeShopPlate : public Component {
public:
    void SetData(const OrsolResponse::ExchangeItemShop& shop);

    void Bind(Fields& f) override;

private:
    void OnClickPlate();

    Handle<Image> eventBanner_;
    Handle<Node> dateBg_;
    Handle<Text> endDate_;
    int id_ = 0;
};

/// The scene EXCHANGESHOP: the shops that are open.
class ExchangeShop : public Component {
public:
    void Bind(Fields& f) override { f("shops", shops_); }

protected:
    void OnStart() override { StartRoutine(GetItemExchangeShops()); }

private:
    Routine GetItemExchangeShops();

    Handle<PagedList> shops_;
};
