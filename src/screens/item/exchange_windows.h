#pragma once

#include "screens/item/exchange_item_plate.h"
#include "ui/costume/icons.h"
#include "ui/popups/base_dialog.h"
#include "ui/widgets/count_field.h"

/// Shows the player's means of payment in a list of `ItemIcon`s.
void ShowStock(const Handle<PagedList>& icons, const ExchangeRules::Stock& stock);

/// Asks how many times to take an offer.
class MultipleExchangeItemWindow : public Orsol::UI::BaseDialog {
public:
    /// Gets the count, as the window begins to close.
    Callback<int> onOkButtonClicked;

    static Handle<MultipleExchangeItemWindow> CreateWindow();
    void SetData(Ref<ExchangeRules::Offer> offer, ExchangeRules::Stock eventItems);

    void Bind(Fields& f) override;

private:
    void UpdateButtonStat();
    void OnOkButtonClicked();

    Handle<ExchangeItemPlate> plate_;
    Handle<CountField> countField_;
    Handle<Button> okButton_;
    Handle<PagedList> possessionItems_;
    Handle<Text> usageRestrictionsText_;
    Handle<Node> goNoticeText_, goShortageText_;
    ExchangeRules::Stock stock_;
};

/// Tells what an exchange or a conversion has brought.
class ExchangeItemResultWindow : public Orsol::UI::BaseDialog {
public:
    static Handle<ExchangeItemResultWindow> CreateWindow(const ExchangeRules::Goods& goods);

    void Bind(Fields& f) override;

private:
    void OnClickOkButton();

    Handle<GoodsIcon> goodsIcon_;
    Handle<Text> confirmText_;
};
