/*
 * Builds the two popups around casting votes: one asks for the number of votes, the other reports
 * the outcome. The number starts from the owned count that `ShowOwnedItem` puts on the item icon,
 * and each change of it decides whether OK can be tapped.
 */
#include "screens/social/vote_dialogs.h"

#include "app/asset_pack_resources.h"
#include "data/item_util.h"

using namespace Orsol::UI;

ENGINE_COMPONENT(VoteItemWindow);
ENGINE_COMPONENT(VoteResultDialog);

void ShowOwnedItem(ItemIcon& icon, int itemId) {
    const auto owned = ItemUtil::GetUserItem(itemId);
    // Without a record for the item, its own id serves as the icon and the count is 0.
    icon.SetData(itemId, owned ? owned->icon : itemId, owned ? owned->count : 0);
    icon.ShowCountText(true);
}

void VoteItemWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("charaIcon", charaIcon_);
    f("possessionItemIcon", possessionItemIcon_);
    f("count", count_);
}

Handle<VoteItemWindow> VoteItemWindow::CreateWindow() {
    const auto popup = LoadTemplate<VoteItemWindow>("Prefabs/VoteItemWindow");
    popup->Create("", {ButtonArgment::Cancel(), ButtonArgment::Ok(nullptr, "投票する")});
    // Attached before the caller can reach `SetData`, so that changes made there also update the
    // OK button.
    popup->count_->onChanged = {popup.Get(), &VoteItemWindow::UpdateButtonStat};
    return popup;
}

void VoteItemWindow::SetData(const std::string& title, int charaId, int voteItem) {
    titleText->text = Format("【{0}】投票", title);
    charaIcon_->SetData(charaId);
    ShowOwnedItem(*possessionItemIcon_, voteItem);
    // The count is read back from the icon, so `ShowOwnedItem` has to come first. With 12 items
    // the window proposes 12.
    count_->Reset(possessionItemIcon_->Count());
    count_->SetValue(possessionItemIcon_->Count());
}

void VoteItemWindow::UpdateButtonStat() { GetButton(ButtonType::OK)->SetInteractable(count_->Value() > 0); }

void VoteResultDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("charaIcon", charaIcon_);
    f("messageText", messageText_);
}

Handle<VoteResultDialog> VoteResultDialog::CreateWindow(const std::string& title, std::string message, int charaId) {
    const auto popup = LoadTemplate<VoteResultDialog>("Prefabs/VoteResultDialog");
    popup->messageText_->text = std::move(message);
    AssetPackResources::GetCharaIcon(charaId, false, popup->charaIcon_);
    popup->Create(title, {ButtonArgment::Ok()});
    return popup;
}
