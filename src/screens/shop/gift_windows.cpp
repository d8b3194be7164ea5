/*
 * Builds the popup for a single gift and the popup that lists what was received. The creators load
 * a prefab and set its buttons; the caller then fills the window with SetData and shows it.
 * Receiving is left to whoever sets onClickReceive, which gets the gift's id as a list of one.
 */
#include "screens/shop/gift_windows.h"

#include "data/chara_util.h"

using namespace Orsol::UI;

ENGINE_COMPONENT(GiftDetailWindow);
ENGINE_COMPONENT(ReceiveGiftWindow);

Handle<GiftDetailWindow> GiftDetailWindow::CreateWindow() {
    const auto popup = LoadTemplate<GiftDetailWindow>("Prefabs/GiftDetailWindow");
    popup->Create("", {ButtonArgment::Cancel(),
                       ButtonArgment::Ok({popup.Get(), &GiftDetailWindow::OnClickReceiveButton}, "受け取る")});
    return popup;
}

// Call this after CreateWindow, since for a received gift it changes the OK button that was set up
// there.
void GiftDetailWindow::SetData(const OrsolResponse::Gift& gift) {
    giftId_ = gift.id;
    presentIcon_->Show(gift.present);
    giftName_->text = PresentIcon::NameOf(gift, 18, &OrsolResponse::UserChara::name);
    giftTitle_->text = gift.title;
    giftDescription_->text = gift.body;
    // A waiting gift keeps the button as created. For id 0 it is disabled and relabelled, so that
    // the same gift can't be asked for again.
    if (giftId_ != 0) return;
    const auto receiveButton = GetButton(ButtonType::OK);
    receiveButton->SetInteractable(false);
    receiveButton->label->text = "受け取り済";
}

void GiftDetailWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("presentIcon", presentIcon_);
    f("giftName", giftName_);
    f("giftTitle", giftTitle_);
    f("giftDescription", giftDescription_);
}

Handle<ReceiveGiftWindow> ReceiveGiftWindow::CreateWindow() {
    const auto popup = LoadTemplate<ReceiveGiftWindow>("Prefabs/ReceiveGiftWindow");
    popup->Create("", {ButtonArgment::Ok()});
    return popup;
}

// Lines are added to the text already there, so a second call extends the list. A line named "A"
// with charaId 0 and quantity 2 reads "A×2"; with a known member, that name stands before the "×".
void ReceiveGiftWindow::SetData(const RefList<OrsolResponse::GetGift>& received) {
    for (const auto& line : received) {
        const auto member = line->charaId > 0 ? CharaUtil::GetUserChara(line->charaId) : nullptr;
        recieveText_->text += Format("{0}{1}×{2}\n", line->name, member ? member->name : "", line->quantity);
    }
}

void ReceiveGiftWindow::Bind(Fields& f) {
    // The base class binds its own fields first; without this call the dialog's shared parts would
    // stay unbound.
    BaseDialog::Bind(f);
    f("recieveText", recieveText_);
}
