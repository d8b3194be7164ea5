/*
 * Lets the player convert limit-break items into others. The list is built from the user's items,
 * and each count is coloured by what the offers require. A tap opens a window that clamps the
 * chosen number to what the stock covers, and its OK hands that number back to start a coroutine.
 * That routine sends the request, applies the change to the local counts, refreshes, rebuilds the
 * list and then opens a result window.
 */
#include "screens/item/limit_break_items.h"

#include "app/now_loading.h"
#include "data/game_data.h"
#include "data/item_util.h"
#include "net/collection_endpoints.h"
#include "net/request_chain.h"
#include "screens/item/exchange_windows.h"
#include "ui/widgets/paged_list.h"

using Orsol::UI::ButtonArgment;
using R = OrsolResponse;

ENGINE_COMPONENT(LimitBreakItem);
ENGINE_COMPONENT(ExchangeItemWindow);
ENGINE_COMPONENT(LimitBreakItemContents);

void LimitBreakItem::Bind(Fields& f) {
    f("itemIcon", itemIcon_);
    f("itemName", itemName_);
    f("itemCount", itemCount_);
}

void LimitBreakItem::SetData(const R::UserItem& item, int count, ItemIcon::IconTapDelegate onTap) {
    itemIcon_->SetData(item.itemId, item.icon, count, std::move(onTap));
    itemCount_->text = engine::ToString(count);
    itemName_->text = item.name;
}

// Must follow SetData, since it compares against the count held by the icon. One offer within
// reach is enough: with 5 held and offers that need 10 and 5, the count turns green.
void LimitBreakItem::CheckExchange(const RefList<R::ExchangeItem>& offers) {
    const bool covered = std::ranges::any_of(
        offers, [this](const auto& offer) { return itemIcon_->Count() >= offer->requireItemCount; });
    // Emptiness is tested first, because any_of over no offers is false and would turn the count
    // red.
    itemCount_->color = offers.empty() ? engine::Color()
                        : covered      ? engine::Color{0, 1, 0, 1}
                                       : engine::Color{1, 0, 0, 1};
}

Handle<ExchangeItemWindow> ExchangeItemWindow::CreateWindow(const R::UserItem& source, const R::ExchangeItem& offer,
                                                            Callback<int> onOk) {
    const auto dialog = LoadTemplate<ExchangeItemWindow>("Prefabs/ExchangeItemWindow");
    const auto destination = ItemUtil::DescribeItem(offer.itemId);
    dialog->offer_ = offer;
    dialog->srcName_ = source.name;
    dialog->destName_ = destination->name;
    // Integer division drops the rest: 7 held at 3 per conversion gives 2, and 2 held gives 0.
    dialog->maxExchangeCount_ = source.count / offer.requireItemCount;
    dialog->srcLimitBreakItem_->SetData(source, offer.requireItemCount);
    dialog->destLimitBreakItem_->SetData(*destination, offer.itemCount);
    dialog->possessionText_->text = Format("[{0}]所持数：{1}", source.name, source.count);
    // Comes after the offer, the names and the maximum are set, as it clamps by the maximum and
    // writes the text from the others.
    dialog->SetCount(1);
    dialog->Create("", {ButtonArgment::Cancel(nullptr, "キャンセル")});
    // With too few items there is no OK button. The callback reads count_ when it runs, so it
    // passes the number chosen last.
    if (dialog->maxExchangeCount_ > 0)
        dialog->AddButton(ButtonArgment::Ok({dialog, [dialog, onOk] { onOk(dialog->count_); }}));
    return dialog;
}

void ExchangeItemWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("srcLimitBreakItem", srcLimitBreakItem_);
    f("destLimitBreakItem", destLimitBreakItem_);
    f("confirmText", confirmText_);
    f("possessionText", possessionText_);
    f("plusButton", plusButton_);
    f("minusButton", minusButton_);
    f.Handler("OnClickPlusButton", this, &ExchangeItemWindow::OnClickPlusButton);
    f.Handler("OnClickMinusButton", this, &ExchangeItemWindow::OnClickMinusButton);
}

void ExchangeItemWindow::SetCount(int count) {
    // The lower bound is applied last, so the count is 1 even when the maximum is 0; the text then
    // shows the price of one conversion and both buttons are off. std::clamp would not do, as its
    // low bound must not exceed the high one.
    count_ = std::max(std::min(count, maxExchangeCount_), 1);
    plusButton_->interactable = count_ < maxExchangeCount_;
    minusButton_->interactable = count_ > 1;
    SetExchangeText();
}

void ExchangeItemWindow::SetExchangeText() {
    confirmText_->text =
        Format(maxExchangeCount_ < 1
                   ? "「{0}」×{1}と\n「{2}」×{3}を交換します\n<color=red>アイテムが足りません</color>"
                   : "「{0}」<color=lime>×{1}</color>と\n「{2}」<color=lime>×{3}</color>を交換します\nよろしいですか？",
               srcName_, offer_.requireItemCount * count_, destName_, offer_.itemCount * count_);
}

void LimitBreakItemContents::Bind(Fields& f) { f("list", list_); }

void LimitBreakItemContents::SetData() {
    // Selects held items by type alone, whatever their category or display settings.
    auto items = GameData::userItemList.Where(
        [](const auto& item) { return item->count > 0 && item->type == int(Const::ItemType::LimitbreakCos); });
    std::ranges::stable_sort(items, {}, [](const auto& item) { return item->itemId; });
    list_->FillWith<LimitBreakItem>(this, [this, items](LimitBreakItem& slot, int index) {
        const auto& item = *items[index];
        slot.SetData(item, item.count, {this, &LimitBreakItemContents::OnClickIcon});
        slot.CheckExchange(ItemUtil::GetExchangeItems(item.itemId));
    });
    list_->Show(static_cast<int>(items.size()));
}

void LimitBreakItemContents::OnClickIcon(Handle<ItemIcon> icon) {
    const int itemId = icon->ItemId();
    const auto offers = ItemUtil::GetExchangeItems(itemId);
    if (offers.empty()) return;
    // Keeps the id and the offer rather than the icon, whose slot may show another item by the
    // time OK is pressed.
    const auto convert = [this, itemId, offer = offers.front()](int count) {
        StartRoutine(ExchangeItem(itemId, offer, count));
    };
    ExchangeItemWindow::CreateWindow(*ItemUtil::GetUserItem(itemId), *offers.front(), {this, convert})->Show();
    PlayOk();
}

// The arguments are taken by value because the coroutine can outlive the call that starts it, and
// references could dangle after the first wait.
Routine LimitBreakItemContents::ExchangeItem(int srcItemId, Ref<R::ExchangeItem> offer, int count) {
    // Lives until the coroutine ends, so it spans both waits and is also released by the early
    // return.
    const NowLoading::Guard loading;
    const Reply reply =
        co_await Request([&](auto done) { NetworkAPI::ExchangeItem(srcItemId, offer->itemId, count, done); });
    // Leaves before any count is touched, so a failed request changes nothing locally.
    if (!reply) co_return;
    // The conversion stands even if the refresh is given up.
    ItemUtil::DecreaseItem(srcItemId, offer->requireItemCount * count);
    // Uses the same products as the confirmation text: 3 for 1 taken twice removes 6 and adds 2.
    ItemUtil::IncreaseItem(offer->itemId, offer->itemCount * count);
    co_await RefreshItems();
    // Rebuilt after the refresh, so a source that is used up drops out of the list.
    SetData();
    const auto item = ItemUtil::GetUserItem(offer->itemId);
    // The amount is what this conversion brought, not the total now held.
    const ExchangeRules::Goods goods{.name = item->name, .amount = offer->itemCount * count, .icon = item->icon};
    ExchangeItemResultWindow::CreateWindow(goods)->Show();
}
