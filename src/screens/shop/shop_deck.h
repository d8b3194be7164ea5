#pragma once

#include "ui/flows/shop_util.h"

/// Sells one more team slot for a gem.
class ShopDeck : public Component {
public:
    void Bind(Fields& f) override;

protected:
    void OnStart() override { SetData(); }

private:
    void SetData();
    Routine BuyDeck();
    void OnGemButtonClicked();

    Handle<DeckPurchaseView> view_;
    Handle<Node> goOkButton_, goGemButton_;
};
