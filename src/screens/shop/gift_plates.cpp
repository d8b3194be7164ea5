/*
 * Fills the rows of the gift box and the message list. Waiting and received gifts come in through
 * separate SetData overloads but meet in one Show, which keeps the gift and takes its id as the
 * mark of its state: 0 means received. A tap passes the kept gift and the receive callback on to a
 * detail window. PresentIcon sorts presents into types, and both the icons and the names follow
 * that choice.
 */
#include "screens/shop/gift_plates.h"

#include "app/asset_pack_resources.h"
#include "data/chara_util.h"
#include "screens/shop/gift_windows.h"

using R = OrsolResponse;

ENGINE_COMPONENT(PresentIcon);
ENGINE_COMPONENT(GiftPlate);
ENGINE_COMPONENT(MessagePlate);

void PresentIcon::Bind(Fields& f) {
    f("giftIcon", giftIcon_);
    f("costumeIcon", costumeIcon_);
    f("modelCostumeIcon", modelCostumeIcon_);
}

// The first match wins: an item id of 1 or more, then a costume, then a modelCostume. A present
// with itemId 5 and a costume is therefore an Item. A null present, or one with none of the three,
// gives None.
PresentIcon::GiftType PresentIcon::TypeOf(const Ref<R::Present>& present) {
    if (!present) return GiftType::None;
    return present->itemId >= 1    ? GiftType::Item
           : present->costume      ? GiftType::Costume
           : present->modelCostume ? GiftType::ModelCostume
                                   : GiftType::None;
}

// The caller picks through memberName which of the member's names appears, so the plate can use
// the short one and the detail window the full one. An item named "A" with quantity 3 gives "A×3".
// Costumes show no count.
std::string PresentIcon::NameOf(const R::Gift& gift, int memberSize, std::string R::UserChara::*memberName) {
    const GiftType type = TypeOf(gift.present);
    if (type == GiftType::None) return gift.name;
    if (type == GiftType::Item) return Format("{0}×{1}", gift.name, gift.quantity);
    // TypeOf has already ruled out a null present, and its result tells which of the two pointers
    // is set, so neither is followed unchecked.
    const auto member = CharaUtil::GetUserChara(type == GiftType::Costume ? gift.present->costume->charaId
                                                                          : gift.present->modelCostume->charaId);
    // Without a matching member the plain name is used, as there is nothing to put in the
    // brackets.
    return member ? Format("{0}<size={1}>（{2}）</size>", gift.name, memberSize, (*member).*memberName) : gift.name;
}

// All three icons are switched on each call, so one left over from an earlier present disappears.
// For None they all stay hidden.
void PresentIcon::Show(const Ref<R::Present>& present) {
    const GiftType type = TypeOf(present);
    giftIcon_->SetActive(type == GiftType::Item);
    costumeIcon_->SetActive(type == GiftType::Costume);
    modelCostumeIcon_->SetActive(type == GiftType::ModelCostume);
    if (type == GiftType::Item) {
        AssetPackResources::GetItemIcon(present->icon, giftIcon_);
    } else if (type == GiftType::Costume) {
        const auto member = CharaUtil::GetUserChara(present->costume->charaId);
        // The last argument is true exactly when the lookup found no member, in which case the
        // member passed is null.
        costumeIcon_->SetData(member, present->costume, !member);
    } else if (type == GiftType::ModelCostume) {
        modelCostumeIcon_->SetData(0, nullptr, present->modelCostume->costumeIconId);
    }
}

void GiftPlate::Bind(Fields& f) {
    f("presentIcon", presentIcon_);
    f("giftName", giftName_);
    f("giftTitle", giftTitle_);
    f("timeText", timeText_);
    f("buttonLabel", buttonLabel_);
    f("plateButton", plateButton_);
    f.Handler("OnClickPlateButton", this, &GiftPlate::OnClickPlateButton);
}

// An empty end date means that the gift has no deadline.
void GiftPlate::SetData(const R::Gift& gift) {
    Show(gift, 12, Format("受取期限：{0}", gift.endDate.empty() ? "無し" : gift.endDate + "まで"));
}

void GiftPlate::SetData(const R::GiftHistory& received) {
    // The id is not among the values set here, so it keeps its default, and Show and the detail
    // window then treat the gift as received.
    Show({.title = received.title,
          .name = received.name,
          .body = received.body,
          .type = received.type,
          .quantity = received.quantity,
          .present = received.present},
         14, Format("受取日時：{0}", received.receiptDate));
}

void GiftPlate::Show(R::Gift gift, int memberSize, std::string time) {
    // From here on only gift_ may be read, because the parameter has been moved from.
    gift_ = std::move(gift);
    presentIcon_->Show(gift_.present);
    giftName_->text = PresentIcon::NameOf(gift_, memberSize, &R::UserChara::shortName);
    giftTitle_->text = gift_.title;
    timeText_->text = std::move(time);
    // The id decides both the button's look and its label: 0 offers a mere look at the gift, any
    // other id offers to receive it.
    plateButton_->SetSwapped(gift_.id == 0);
    buttonLabel_->text = gift_.id == 0 ? "確認" : "受け取る";
}

// Nothing is received by this tap itself. The window gets the gift and a copy of the callback
// before it is shown, so the plate's owner must have set onClickReceive by then.
void GiftPlate::OnClickPlateButton() {
    PlayOk();
    const auto details = GiftDetailWindow::CreateWindow();
    details->SetData(gift_);
    details->onClickReceive = onClickReceive;
    details->Show();
}

void MessagePlate::Bind(Fields& f) {
    f("goNewBadge", goNewBadge_);
    f("messageTitle", messageTitle_);
    f("endDateText", endDateText_);
    f.Handler("OnClickConfirm", this, &MessagePlate::OnClickConfirm);
}

// The message must not be null. It is kept so that OnClickConfirm can hand the same record to the
// owner.
void MessagePlate::SetData(Ref<R::Message> message) {
    message_ = std::move(message);
    messageTitle_->text = message_->title;
    endDateText_->text = message_->endDate.empty() ? "表示期限：無し" : Format("表示期限：{0}まで", message_->endDate);
    // Any value of read other than 1 counts as unread and shows the badge.
    goNewBadge_->SetActive(message_->read != 1);
}

void MessagePlate::OnClickConfirm() {
    PlayOk();
    onClickConfirm(message_);
}
