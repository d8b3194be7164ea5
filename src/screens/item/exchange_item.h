#pragma once

#include "screens/item/exchange_rules.h"
#include "ui/widgets/paged_list.h"

/// The scene EXCHANGEITEM: the offers of the schedule in `ExchangeItemArgments`, and the player's means of payment.
class ExchangeItem : public Component {
public:
    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    using Offer = Ref<ExchangeRules::Offer>;

    Task<bool> GetExchangeItem();
    Routine Load();
    void SetData();
    void OnExchangeItemButtonClicked(Offer offer);
    Routine ExchangeEventItem(Offer offer, int count);
    /// Fetches every list that the exchange may have changed.
    Routine ExchangeItemResultConnections(bool gaveCostume, bool gaveRoomItem);

    Handle<PagedList> offers_, stock_;
    Ref<OrsolResponse::ExchangeItemList> eventItemExchangeList_;
};
