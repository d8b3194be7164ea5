/*
 * Lists the offers of one schedule and carries an exchange from the tapped plate to the result
 * popups. The plate opens a window for the count, whose OK starts `ExchangeEventItem`; after the
 * reply that routine enters the exchange locally, redraws, and lets the refreshes run while the
 * result is shown. The plates, the stock and the count window all draw on
 * `eventItemExchangeList_`, which a successful fetch replaces whole.
 * `ExchangeItemArgments::scheduleId` must be set by the time the list is requested.
 */
#include "screens/item/exchange_item.h"

#include "app/now_loading.h"
#include "data/game_data.h"
#include "data/item_util.h"
#include "data/screen_arguments.h"
#include "data/user_data_util.h"
#include "net/collection_endpoints.h"
#include "net/request_chain.h"
#include "screens/item/exchange_windows.h"
#include "ui/flows/costume_story_notice.h"
#include "ui/flows/popup_flows.h"
#include "ui/popups/info_windows.h"
#include "ui/popups/member_windows.h"

using Orsol::UI::BaseDialog;
using R = OrsolResponse;

ENGINE_COMPONENT(ExchangeItem);

namespace {

/// In place of the reply, which promises only what the offer gives. Free gems go first.
void Pay(int itemId, int count) {
    auto& user = *GameData::userData;
    // With 30 free gems and 50 to pay, `free` is 30: the free gems drop to 0 and the paid ones
    // lose the other 20.
    const int free = std::min(count, user.freeGem);
    switch (static_cast<Const::ItemID>(itemId)) {
        case Const::ItemID::Gem:
            user.freeGem -= free;
            user.paidGem -= count - free;
            break;
        case Const::ItemID::Gold:
            user.gold -= count;
            break;
        case Const::ItemID::FriendPoint:
            user.friendPoint -= count;
            break;
        default:
            ItemUtil::DecreaseItem(itemId, count);
    }
}

/// Enters the exchange into the shop and the bag, which are then right even if the refreshes are given up.
void Apply(ExchangeRules::Offer& offer, int count, const ExchangeRules::Stock& stock, const Ref<R::UserData>& user) {
    if (!offer.isUnlimited) offer.remainCount -= count;
    for (const auto& price : offer.requireItems) {
        // Prices are for one exchange, so a price of 5 at a count of 3 takes 15. `Pay` lowers the
        // player's own data, and the loop lowers the list that this screen shows.
        Pay(price->itemId, price->count * count);
        for (const auto& held : stock)
            if (held->itemId == price->itemId) held->count -= price->count * count;
    }
    // The goods follow the payments because the free gems are assigned as a total from the reply;
    // a later `Pay` in gems would lower that total again.
    if (offer.gold > 0) UserDataUtil::TakeGold(user);
    // Only the free ones: the reply promises no more.
    if (offer.gem > 0 && user) GameData::userData->freeGem = user->freeGem;
    // Costumes and room items are not entered here but left to the refreshes in
    // `ExchangeItemResultConnections`.
    if (offer.item) ItemUtil::IncreaseItem(offer.item->itemId, offer.item->count * count);
}

std::vector<Handle<BaseDialog>> Announcements(const ExchangeRules::Offer& offer,
                                              const R::ExchangeEventItemResult& result,
                                              const Ref<R::UserChara>& member) {
    // Without a member the first two popups are left out, but the story notice can do without one.
    // Only the first costume of the result is announced.
    std::vector<Handle<BaseDialog>> popups;
    if (member && !result.costumes.empty())
        popups.push_back(Orsol::UI::GetItemWindow::CreateNewCostumeDialog(member, result.costumes.front()));
    if (member && result.getNewCharaId == 1)
        popups.push_back(GetNewMemberWindow::CreateWindow(member->charaId, member->name));
    if (result.newCostumeScenario != 0)
        popups.push_back(
            CreateCostumeStoryNotice(offer.costume ? std::vector{offer.costume->charaId} : std::vector<int>()));
    return popups;
}

}  // namespace

void ExchangeItem::Bind(Fields& f) {
    f("offers", offers_);
    f("stock", stock_);
}

void ExchangeItem::OnStart() {
    // Set up before any data is there. The lambda looks up `eventItemExchangeList_` each time it
    // runs, so a newly fetched list needs only a `Refresh`.
    offers_->FillWith<ExchangeItemPlate>(this, [this](ExchangeItemPlate& plate, int index) {
        plate.SetData(eventItemExchangeList_->exchangeItems[index]);
        plate.onClickExchangeButton = {this, &ExchangeItem::OnExchangeItemButtonClicked};
    });
    StartRoutine(Load());
}

// Turns the task into a routine that can be started, and drops its result: after a failed first
// load there is nothing to draw.
Routine ExchangeItem::Load() { co_await GetExchangeItem(); }

Task<bool> ExchangeItem::GetExchangeItem() {
    const Reply reply = co_await Request(
        [&](auto done) { NetworkAPI::GetEventItemExchangeList(ExchangeItemArgments::scheduleId, done); });
    if (!reply) co_return false;
    eventItemExchangeList_ = reply->eventItemExchangeList;
    SetData();
    co_return true;
}

void ExchangeItem::SetData() {
    ShowStock(stock_, eventItemExchangeList_->eventItems);
    offers_->Refresh(eventItemExchangeList_->exchangeItems.size());
}

void ExchangeItem::OnExchangeItemButtonClicked(Offer offer) {
    const auto window = MultipleExchangeItemWindow::CreateWindow();
    window->SetData(offer, eventItemExchangeList_->eventItems);
    // The offer is captured by `Ref`, so it outlasts a list that is replaced while the window is
    // open.
    window->onOkButtonClicked = {this, [this, offer](int count) { StartRoutine(ExchangeEventItem(offer, count)); }};
    window->Show();
    PlayOk();
}

Routine ExchangeItem::ExchangeEventItem(Offer offer, int count) {
    const Reply reply = co_await Request([&](auto done) {
        NetworkAPI::ExchangeEventItem(ExchangeItemArgments::scheduleId, offer->exchangeItemId, count, done);
    });
    // Nothing has been entered yet, so a failed exchange leaves the counts as they were.
    if (!reply) co_return;
    Apply(*offer, count, eventItemExchangeList_->eventItems, reply->userData);
    SetData();

    const auto result = reply->exchangeEventItemResult;
    const auto goods = ExchangeRules::Received(*offer, count);
    // `getNewCharaId` is compared with 1 as a flag, not as an ID. An outfit calls for the costume
    // and member refreshes only if it brought a new member.
    const bool newMember = offer->modelCostume && result && result->getNewCharaId == 1;
    // Started but not awaited, so the result window does not wait for the refreshes.
    StartRoutine(ExchangeItemResultConnections(offer->costume || newMember, bool(offer->dioramaItem)));
    const auto window = ExchangeItemResultWindow::CreateWindow(goods);
    co_await window->ShowAndWait();
    if (result && (offer->costume || offer->modelCostume))
        co_await CharaUtil::ShowWindow(Announcements(*offer, *result, goods.member));
}

Routine ExchangeItem::ExchangeItemResultConnections(bool gaveCostume, bool gaveRoomItem) {
    // Held until the routine ends, on the early return as well.
    const NowLoading::Guard loading;
    const bool refreshed = co_await GetExchangeItem();
    if (!refreshed) co_return;
    // Null stands for a list that needs no refresh. A room item, for example, passes
    // `RefreshItems`, two nulls and `RefreshDioramaItems`.
    co_await RefreshInTurn(RefreshItems, gaveCostume ? RefreshCostumes : nullptr, gaveCostume ? RefreshCharas : nullptr,
                           gaveRoomItem ? RefreshDioramaItems : nullptr);
}
