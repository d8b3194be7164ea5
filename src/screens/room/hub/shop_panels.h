#pragma once

#include "data/records/room.h"
#include "ui/popups/base_dialog.h"

using RoomOffer = Ref<OrsolResponse::DioramaShopIndividualItem>;
using RoomBundle = Ref<OrsolResponse::DioramaShopBundleItem>;

/// Where the offer's item can be used: 0 in rooms and in the viewer, 1 in rooms, 2 in the viewer. Nothing when the
/// master lacks it.
std::optional<int> UseFlagOf(const RoomOffer& offer);

class DioramaShopBundleItemPanel : public Component {
public:
    Callback<RoomBundle> onClick;

    void SetData(RoomBundle data);
    void Bind(Fields& f) override;

private:
    void OnClickButton() { onClick(data_); }

    Handle<Image> banner_;
    Handle<Text> name_, endDate_;
    RoomBundle data_;
};

class DioramaShopIndividualItemPanel : public Component {
public:
    Callback<RoomOffer> onClick;

    void SetData(RoomOffer data);
    void Bind(Fields& f) override;

private:
    void OnClickButton() { onClick(data_); }

    Handle<Image> icon_;
    Handle<Text> name_, priceText_, endDate_;
    Handle<Node> goDioramaMark_, goViewerMark_, goPurchasedText_, button_;
    RoomOffer data_;
};

/// Base of the two confirmations. "購入" is of type OK, and can be pressed only when the medals suffice.
class RoomPurchaseDialog : public Orsol::UI::BaseDialog {
public:
    void Bind(Fields& f) override;

protected:
    void Init(std::int64_t price, int userMedalQuantity);

private:
    Handle<Text> priceText_, userMedalText_;
};

class ConfirmDioramaBulkBuyingDialog : public RoomPurchaseDialog {
public:
    static Handle<ConfirmDioramaBulkBuyingDialog> CreateDialog(const std::string& name, std::int64_t price,
                                                               int userMedalQuantity);
    void Bind(Fields& f) override;

private:
    Handle<Text> messageText_;
};

class ConfirmDioramaSeparatelyBuyingDialog : public RoomPurchaseDialog {
public:
    static Handle<ConfirmDioramaSeparatelyBuyingDialog> CreateDialog(const std::string& name, int iconId, int useFlag,
                                                                     int price, int userMedalQuantity);
    void Bind(Fields& f) override;

private:
    Handle<Image> icon_;
    Handle<Text> nameText_, usageRestrictionsText_;
};
