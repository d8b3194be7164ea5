/*
 * Asks how many times to take an offer, and later reports what was received. The first window
 * shows the offer beside the stock that can pay for it, and a change of the count runs
 * `UpdateButtonStat`, which shows either the OK button or the shortage note. OK only hands the
 * count to the callback; nothing is spent here. `SetData` has to come before any use, because the
 * check reads the offer from the plate and the holdings from `stock_`.
 */
#include "screens/item/exchange_windows.h"

ENGINE_COMPONENT(MultipleExchangeItemWindow);
ENGINE_COMPONENT(ExchangeItemResultWindow);

void ShowStock(const Handle<PagedList>& icons, const ExchangeRules::Stock& stock) {
    icons->FillWith<ItemIcon>(icons, [stock](ItemIcon& icon, int index) {
        icon.SetData(stock[index]->itemId, stock[index]->icon, stock[index]->count);
        icon.ShowCountText(true);
    });
    icons->Show(stock.size());
}

Handle<MultipleExchangeItemWindow> MultipleExchangeItemWindow::CreateWindow() {
    return LoadTemplate<MultipleExchangeItemWindow>("Prefabs/MultipleExchangeItemWindow");
}

void MultipleExchangeItemWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("plate", plate_);
    f("countField", countField_);
    f("okButton", okButton_);
    f("possessionItems", possessionItems_);
    f("usageRestrictionsText", usageRestrictionsText_);
    f("goNoticeText", goNoticeText_);
    f("goShortageText", goShortageText_);
    f.Handler("OnOkButtonClicked", this, &MultipleExchangeItemWindow::OnOkButtonClicked);
    f.Handler("OnCancelButtonClicked", this, &MultipleExchangeItemWindow::Cancel);
}

void MultipleExchangeItemWindow::SetData(Ref<ExchangeRules::Offer> offer, ExchangeRules::Stock eventItems) {
    constexpr int kMostAtOnce = 999;
    plate_->SetData(offer);
    // The plate only displays the offer here; confirming goes through the window's own button.
    plate_->SetExchangeButtonActive(false);
    stock_ = eventItems.Where([&](const auto& held) {
        return std::ranges::any_of(offer->requireItems,
                                   [&](const auto& price) { return price->itemId == held->itemId; });
    });
    ShowStock(possessionItems_, stock_);
    // Set after the plate and the stock, which the callback reads, and before `Reset`, so that no
    // change of the count is missed.
    countField_->onChanged = {this, &MultipleExchangeItemWindow::UpdateButtonStat};
    // An unlimited offer is capped at 999 for one exchange, while an offer with 3 left passes 3.
    countField_->Reset(offer->isUnlimited ? kMostAtOnce : offer->remainCount);

    // A room item is owned or not, so there is no count to choose.
    const auto roomItem = offer->dioramaItem;
    countField_->SetActive(!roomItem);
    goNoticeText_->SetActive(!roomItem);
    usageRestrictionsText_->SetActive(bool(roomItem));
    if (!roomItem) return;
    usageRestrictionsText_->text = ExchangeRules::UsageText(roomItem->stareNo);
    // The field is hidden for a room item, so the count is set here; at 0 the OK button could not
    // be pressed.
    countField_->SetValue(1);
}

void MultipleExchangeItemWindow::UpdateButtonStat() {
    // With 10 held and a price of 4, a count of 2 needs 8 and passes, while 3 needs 12 and is
    // short.
    const bool isShort = ExchangeRules::IsShortage(*plate_->PlateData(), stock_, countField_->Value());
    if (isShort) countField_->BlockIncrease();
    goShortageText_->SetActive(isShort);
    okButton_->SetActive(!isShort);
    // A count of 0 costs nothing and so is not short; the button then stays visible but cannot be
    // pressed.
    okButton_->interactable = countField_->Value() > 0;
}

void MultipleExchangeItemWindow::OnOkButtonClicked() {
    // A second tap while the window closes would otherwise call back again and start another
    // exchange.
    if (IsClosing()) return;
    Hide();
    PlayOk();
    onOkButtonClicked(countField_->Value());
}

Handle<ExchangeItemResultWindow> ExchangeItemResultWindow::CreateWindow(const ExchangeRules::Goods& goods) {
    const auto dialog = LoadTemplate<ExchangeItemResultWindow>("Prefabs/ExchangeItemResultWindow");
    // The fields are used straight away, so `LoadTemplate` must return a window that is already
    // bound.
    dialog->goodsIcon_->Show(goods);
    dialog->confirmText_->text = Format("「{0}」{1}個と交換しました", goods.name, goods.amount);
    return dialog;
}

void ExchangeItemResultWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("goodsIcon", goodsIcon_);
    f("confirmText", confirmText_);
    f.Handler("OnClickOkButton", this, &ExchangeItemResultWindow::OnClickOkButton);
}

void ExchangeItemResultWindow::OnClickOkButton() {
    Hide();
    PlayOk();
}
