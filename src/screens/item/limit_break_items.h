#pragma once

#include "data/records/item.h"
#include "ui/costume/icons.h"
#include "ui/popups/base_dialog.h"

class PagedList;

/// An item for costumes' limit breaks, with its name and a count.
class LimitBreakItem : public Component {
public:
    void SetData(const OrsolResponse::UserItem& item, int count, ItemIcon::IconTapDelegate onTap = nullptr);
    /// Green when the item can be converted now, red when there is too little of it, and plain when it never can.
    void CheckExchange(const RefList<OrsolResponse::ExchangeItem>& offers);

    void Bind(Fields& f) override;

private:
    Handle<ItemIcon> itemIcon_;
    Handle<Text> itemName_, itemCount_;
};

/// Asks how many times to convert an item by its first offer.
class ExchangeItemWindow : public Orsol::UI::BaseDialog {
public:
    /// `onOk` gets the number of conversions.
    static Handle<ExchangeItemWindow> CreateWindow(const OrsolResponse::UserItem& source,
                                                   const OrsolResponse::ExchangeItem& offer, Callback<int> onOk);

    void Bind(Fields& f) override;

private:
    void OnClickPlusButton() { SetCount(count_ + 1); }
    void OnClickMinusButton() { SetCount(count_ - 1); }
    void SetCount(int count);
    void SetExchangeText();

    Handle<LimitBreakItem> srcLimitBreakItem_, destLimitBreakItem_;
    Handle<Text> confirmText_, possessionText_;
    Handle<Button> plusButton_, minusButton_;
    OrsolResponse::ExchangeItem offer_;
    std::string srcName_, destName_;
    int count_ = 1, maxExchangeCount_ = 0;
};

/// The bag's first tab, whose items can be converted into one another.
class LimitBreakItemContents : public Component {
public:
    void SetData();

    void Bind(Fields& f) override;

private:
    void OnClickIcon(Handle<ItemIcon> icon);
    Routine ExchangeItem(int srcItemId, Ref<OrsolResponse::ExchangeItem> offer, int count);

    Handle<PagedList> list_;
};
