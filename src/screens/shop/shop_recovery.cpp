/*
 * Runs the screens that restore AP and BP, by item or by gem. The shared base shows the counts and
 * handles the taps, while ShopAp and ShopBp supply the matching checks and dialogs. Each choice
 * then goes through Offer, which warns or lets the recovery start.
 */
#include "screens/shop/shop_recovery.h"

#include "app/asset_pack_resources.h"
#include "data/item_util.h"
#include "ui/flows/shop_util.h"

using namespace ShopUtil;

ENGINE_COMPONENT(ShopAp);
ENGINE_COMPONENT(ShopBp);

namespace {

// Taking the dialogs as function pointers lets one switch serve all four cases. The recovered
// action is passed on only when recovery is possible; the other branches drop it.
void Offer(RecoveryCheck check, void (*warnFull)(), void (*recover)(Action), Action recovered) {
    switch (check) {
        case RecoveryCheck::AlreadyFull:
            return warnFull();
        case RecoveryCheck::NoGems:
            return ShowShortageGemDialog();
        case RecoveryCheck::Possible:
            return recover(std::move(recovered));
    }
}

}  // namespace

void ShopRecovery::Bind(Fields& f) {
    f("itemIcon", itemIcon_);
    f("itemText", itemText_);
    f("ownedGemsText", gemText_);
    f("itemUseButton", itemUseButton_);
    f.Handler("OnItemUseButtonClicked", this, &ShopRecovery::OnItemUseButtonClicked);
    f.Handler("OnGemUseButtonClicked", this, &ShopRecovery::OnGemUseButtonClicked);
}

void ShopRecovery::SetData() {
    AssetPackResources::GetItemIcon(itemId_, itemIcon_);
    const int owned = ItemUtil::GetUserItemCount(itemId_);
    itemText_->text = Format("所持数：{0}", owned);
    gemText_->text = Format("所持数：{0}", UserDataUtil::GetGemCount());
    // With none owned, the item button is disabled. The gem button has no such check, as Offer
    // answers a lack of gems with a dialog.
    itemUseButton_->interactable = owned > 0;
}

void ShopRecovery::OnItemUseButtonClicked() {
    PlayOk();
    // SetData goes along as the follow-up action, so that the counts can be redrawn after a
    // recovery.
    RecoverByItem({this, &ShopRecovery::SetData});
}

void ShopRecovery::OnGemUseButtonClicked() {
    PlayOk();
    RecoverByGem({this, &ShopRecovery::SetData});
}

void ShopAp::RecoverByItem(Action recovered) {
    Offer(CheckApRecoveryByItem(), ShowCannotApRecoveryWarningDialog, ShowApRecoveryByItemDialog, recovered);
}

void ShopAp::RecoverByGem(Action recovered) {
    Offer(CheckApRecoveryByGem(), ShowCannotApRecoveryWarningDialog, ShowConfirmApRecoveryByGemDialog, recovered);
}

void ShopBp::RecoverByItem(Action recovered) {
    Offer(CheckBpRecoveryByItem(), ShowCannotBpRecoveryWarningDialog, ShowBpRecoveryByItemDialog, recovered);
}

void ShopBp::RecoverByGem(Action recovered) {
    Offer(CheckBpRecoveryByGem(), ShowCannotBpRecoveryWarningDialog, ShowConfirmBpRecoveryByGemDialog, recovered);
}
