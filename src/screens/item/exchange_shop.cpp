/*
 * Fetches the shops and lists each as a banner that leads to its offers. The list is filled from
 * the reply in `GetItemExchangeShops`, and a failed request leaves it unfilled. A tapped plate
 * passes its shop on through `ExchangeItemArgments::scheduleId`, which the exchange screen reads
 * when it requests the offers.
 */
#include "screens/item/exchange_shop.h"

#include "app/asset_pack_resources.h"
#include "data/screen_arguments.h"
#include "net/collection_endpoints.h"
#include "net/request_chain.h"
#include "screens/item/exchange_rules.h"
#include "ui/navigation/scene_links.h"

ENGINE_COMPONENT(ExchangeShopPlate);
ENGINE_COMPONENT(ExchangeShop);

void ExchangeShopPlate::Bind(Fields& f) {
    f("eventBanner", eventBanner_);
    f("dateBg", dateBg_);
    f("endDate", endDate_);
    f.Handler("OnClickPlate", this, &ExchangeShopPlate::OnClickPlate);
}

void ExchangeShopPlate::SetData(const OrsolResponse::ExchangeItemShop& shop) {
    id_ = shop.id;
    AssetPackResources::GetBanner(shop.bannerName, eventBanner_);
    dateBg_->SetActive(ExchangeRules::IsDate(shop.endDate));
    endDate_->text = ExchangeRules::PeriodText(shop.endDate);
}

void ExchangeShopPlate::OnClickPlate() {
    PushWithOk(Kp::SceneID::EXCHANGEITEM);
    ExchangeItemArgments::scheduleId = id_;
}

Routine ExchangeShop::GetItemExchangeShops() {
    const Reply reply = co_await Request(NetworkAPI::GetItemExchangeShops);
    if (!reply) co_return;
    const auto shops = reply->exchangeItemShops;
    // The lambda keeps its own hold on the list, since the local variables end with this routine.
    shops_->FillWith<ExchangeShopPlate>(this,
                                        [shops](ExchangeShopPlate& plate, int index) { plate.SetData(*shops[index]); });
    shops_->Show(shops.size());
}
