/*
 * Lets the player pick a gift and set how many to give. The list reports a tapped item through
 * iconClickedAction; the input plate takes an item through SetData, recomputes the experience
 * whenever the count changes and reports it through onValueChanged. Neither class sends a request
 * or changes the stock.
 */
#include "screens/member/gift_plates.h"

#include "app/asset_pack_resources.h"
#include "app/sound_helper.h"
#include "data/game_data.h"
#include "screens/member/member_rules.h"

ENGINE_COMPONENT(MemberGiveItemList);
ENGINE_COMPONENT(MemberGiveItemInputNumPlate);

void MemberGiveItemList::Bind(Fields& f) {
    f("pages", pages_);
    f("goSelectedMark", goSelectedMark_);
}

void MemberGiveItemList::OnCreate() {
    pages_->FillWith<ItemIcon>(this, [this](ItemIcon& icon, int index) { Fill(icon, *list_[index]); });
    // A page turn puts other items into the icons, so the mark has to be placed anew.
    pages_->onPageShown = {this, [this] { PlaceMark(); }};
}

void MemberGiveItemList::SetData(RefList<OrsolResponse::UserItem> list, int selectedId) {
    // Set before Refresh, because Fill reads the list by index.
    list_ = list;
    selectedId_ = selectedId;
    pages_->Refresh(list_.size());
}

void MemberGiveItemList::Fill(ItemIcon& icon, const OrsolResponse::UserItem& item) {
    icon.SetData(item.itemId, item.icon, item.count, {this, &MemberGiveItemList::OnTapIcon});
    icon.ShowPossessionCountText(true);
    // A rate of 1 is the ordinary one; only gifts above it get the mark.
    icon.ShowFavoriteMark(MemberRules::GiftRate(GameData::charaDetailsCharaId, item.itemId) > 1);
}

void MemberGiveItemList::OnTapIcon(Handle<ItemIcon> icon) {
    // The id changes first, since PlaceMark finds the icon by comparing with it. The listener is
    // told last, when the list already shows the new choice.
    selectedId_ = icon->ItemId();
    PlaceMark();
    PlayOk();
    iconClickedAction(selectedId_);
}

void MemberGiveItemList::PlaceMark() {
    pages_->PlaceMark<ItemIcon>(goSelectedMark_, [this](const ItemIcon& icon) { return icon.ItemId() == selectedId_; });
}

void MemberGiveItemInputNumPlate::Bind(Fields& f) {
    f("itemNameText", itemNameText_);
    f("itemIcon", itemIcon_);
    f("getExpText", getExpText_);
    f("itemCountText", itemCountText_);
    f("countField", countField_);
    f("okButton", okButton_);
    f("goFavoriteMark", goFavoriteMark_);
    f.Handler("OnClickOkButton", this, &MemberGiveItemInputNumPlate::OnClickOkButton);
}

void MemberGiveItemInputNumPlate::SetData(const OrsolResponse::UserItem& item, float rate) {
    // The item's values are stored before the count is reset, because ShowCount computes from them
    // when the field reports a change.
    itemId_ = item.itemId;
    itemExp_ = item.exp;
    expRate_ = rate;
    itemNameText_->text = item.name;
    itemCountText_->text = engine::ToString(item.count);
    AssetPackResources::GetItemIcon(item.icon, itemIcon_);
    goFavoriteMark_->SetActive(rate > 1);
    countField_->Reset(item.count);
}

void MemberGiveItemInputNumPlate::ShowCount() {
    constexpr float kMostExp = 2e9;
    const auto plain = static_cast<float>(std::int64_t{InputItemCount()} * itemExp_);
    // Ten gifts of 100 at a rate of 1.5 give 1500. The cap keeps the product within the range of
    // int, as converting a larger float would be undefined.
    const int exp = static_cast<int>(std::min(expRate_ * plain, kMostExp));
    getExpText_->text = engine::ToString(exp);
    okButton_->interactable = InputItemCount() > 0;
    onValueChanged(exp);
}

void MemberGiveItemInputNumPlate::OnClickOkButton() {
    PlayOk();
    onClickOkButton(itemNameText_->text, InputItemCount());
}
