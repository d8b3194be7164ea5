#pragma once

#include "screens/shop/gift_plates.h"
#include "ui/popups/base_dialog.h"

// The gift box's popups. The creators return them unshown.

class GiftDetailWindow : public Orsol::UI::BaseDialog {
public:
    Callback<std::vector<int>> onClickReceive;

    static Handle<GiftDetailWindow> CreateWindow();
    /// The id 0 stands for a gift that has been received.
    void SetData(const OrsolResponse::Gift& gift);
    void Bind(Fields& f) override;

private:
    void OnClickReceiveButton() { onClickReceive({giftId_}); }

    Handle<PresentIcon> presentIcon_;
    Handle<Text> giftName_, giftTitle_, giftDescription_;
    int giftId_ = 0;
};

/// Lists what has just been received.
class ReceiveGiftWindow : public Orsol::UI::BaseDialog {
public:
    static Handle<ReceiveGiftWindow> CreateWindow();
    void SetData(const RefList<OrsolResponse::GetGift>& received);
    void Bind(Fields& f) override;

private:
    Handle<Text> recieveText_;
};
