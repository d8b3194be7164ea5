#pragma once

#include "data/records/gift.h"
#include "screens/shop/list_contents.h"

/// One gem product.
class ShopGemPanel : public Component {
public:
    Callback<Ref<OrsolResponse::ItemPurchase>> onTapped;

    void SetData(Ref<OrsolResponse::ItemPurchase> product);
    void Bind(Fields& f) override;

private:
    void OnButtonClicked() { onTapped(item_); }

    Handle<Text> name_, priceText_;
    Handle<Image> icon_, plate_;
    /// For a product without and with a limit.
    std::vector<Ref<Sprite>> swapPlates_;
    Ref<OrsolResponse::ItemPurchase> item_;
};

class GemListContents : public ListContents<OrsolResponse::ItemPurchase, ShopGemPanel> {};

/// Lists the gem products. This client has no store to buy them from.
class ShopGems : public Component {
public:
    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    Routine GetGems();
    void OnItemSelected();
    void OnCommercialCodeDispButton();

    Handle<GemListContents> listContents_;
};
