/*
 * Lists the gem products and opens the page with the commercial notice. The products are fetched
 * once at the start, sorted by ordinal and handed to the list, whose plates report taps. A tap
 * leads to a notice that buying is not available, whichever product it was.
 */
#include "screens/shop/shop_gems.h"

#include "app/asset_pack_resources.h"
#include "app/orsol_helper.h"
#include "app/ports.h"
#include "app/sound_helper.h"
#include "data/game_data.h"
#include "net/collection_endpoints.h"
#include "net/request_chain.h"

ENGINE_COMPONENT(ShopGemPanel);
ENGINE_COMPONENT(GemListContents);
ENGINE_COMPONENT(ShopGems);

void ShopGemPanel::Bind(Fields& f) {
    f("productName", name_);
    f("priceText", priceText_);
    f("icon", icon_);
    f("plate", plate_);
    f("swapPlates", swapPlates_);
    f.Handler("OnButtonClicked", this, &ShopGemPanel::OnButtonClicked);
}

void ShopGemPanel::SetData(Ref<OrsolResponse::ItemPurchase> product) {
    item_ = std::move(product);
    name_->text = item_->name;
    priceText_->text = Format("￥{0}", item_->price);
    AssetPackResources::GetItemIcon(item_->iconId, icon_);
    // The comparison serves as the index: false picks sprite 0, for no limit, and true picks
    // sprite 1. The list must hold both, as at() throws on a missing one.
    plate_->sprite = swapPlates_.at(item_->maxCount != 0);
}

void ShopGems::Bind(Fields& f) {
    f("listContents", listContents_);
    f.Handler("OnCommercialCodeDispButton", this, &ShopGems::OnCommercialCodeDispButton);
}

void ShopGems::OnStart() {
    // The lambda drops the tapped product, which OnItemSelected doesn't need. It is set before the
    // request because the plates copy the callback when they are filled.
    listContents_->onTapped = {this, [this] { OnItemSelected(); }};
    StartRoutine(GetGems());
}

Routine ShopGems::GetGems() {
    const Reply reply = co_await Request(NetworkAPI::GetGems);
    if (!reply) co_return;
    // Sorts the reply's list in place before it is shown. Products with equal ordinals keep the
    // order in which the server sent them.
    std::ranges::stable_sort(reply->itemPurchases, {}, [](const auto& product) { return product->ordinal; });
    listContents_->SetData(reply->itemPurchases);
}

void ShopGems::OnItemSelected() {
    PlayOk();
    Notices::ShowNotAvailable();
}

void ShopGems::OnCommercialCodeDispButton() {
    PlayOk();
    // No slash is put in after the news URL, so that URL must end with one.
    OrsolHelper::OpenWebview(Format("{0}tokusyo/index_{1}.html", NetworkConst::GetNewsURL(), GameData::VersionPrefix));
}
