/*
 * Runs the recovery popups for both kinds of points from two tables, `kAp` and `kBp`, so that the
 * shared code needs no branch between them. The select window checks the player's choice through
 * the table's functions and hands over to a `ShopUtil` dialog. The item window only picks a count
 * and previews its result. The creators choose the prefab and the table, and leave the rest to
 * `Init`.
 */
#include "ui/popups/recovery_windows.h"

#include "app/asset_pack_resources.h"
#include "data/const.h"
#include "data/item_util.h"
#include "ui/flows/shop_util.h"

using namespace Orsol::UI;
using ShopUtil::RecoveryCheck;

ENGINE_COMPONENT(ApRecoveryItemWindow);
ENGINE_COMPONENT(BpRecoveryItemWindow);
ENGINE_COMPONENT(ApRecoverySelectWindow);
ENGINE_COMPONENT(BpRecoverySelectWindow);

// One kind of points: its label, its item, its limit and the functions that check and recover it.
// Windows hold on to a pool by reference or pointer, so it has to outlive them, as the two
// constants below do.
struct RecoveryPool {
    const char* name;
    int itemId, pointsPerItem, limit;
    RecoveryCheck (*checkByItem)(), (*checkByGem)();
    void (*recoverByItem)(Action), (*recoverByGem)(Action), (*warnFull)();
};

namespace {

constexpr RecoveryPool kAp{.name = "スタミナ",
                           .itemId = int(Const::ItemID::APRecoveryItem),
                           .pointsPerItem = Const::ApItemRecoveryValue,
                           .limit = Const::LimitAp,
                           .checkByItem = ShopUtil::CheckApRecoveryByItem,
                           .checkByGem = ShopUtil::CheckApRecoveryByGem,
                           .recoverByItem = ShopUtil::ShowApRecoveryByItemDialog,
                           .recoverByGem = ShopUtil::ShowConfirmApRecoveryByGemDialog,
                           .warnFull = ShopUtil::ShowCannotApRecoveryWarningDialog};
constexpr RecoveryPool kBp{.name = "RP",
                           .itemId = int(Const::ItemID::BPRecoveryItem),
                           .pointsPerItem = Const::BpItemRecoveryValue,
                           .limit = Const::LimitBp,
                           .checkByItem = ShopUtil::CheckBpRecoveryByItem,
                           .checkByGem = ShopUtil::CheckBpRecoveryByGem,
                           .recoverByItem = ShopUtil::ShowBpRecoveryByItemDialog,
                           .recoverByGem = ShopUtil::ShowConfirmBpRecoveryByGemDialog,
                           .warnFull = ShopUtil::ShowCannotBpRecoveryWarningDialog};

}  // namespace

Handle<ApRecoveryItemWindow> ApRecoveryItemWindow::CreateWindow(int currentAp) {
    const auto dialog = LoadTemplate<ApRecoveryItemWindow>("Prefabs/UI/Window/ApRecoveryItemWindow");
    dialog->Init(kAp, currentAp);
    return dialog;
}

Handle<BpRecoveryItemWindow> BpRecoveryItemWindow::CreateWindow(int currentBp) {
    const auto dialog = LoadTemplate<BpRecoveryItemWindow>("Prefabs/UI/Window/BpRecoveryItemWindow");
    dialog->Init(kBp, currentBp);
    return dialog;
}

void RecoveryItemWindow::Init(const RecoveryPool& pool, int before) {
    // A count below 0 is treated as owning none.
    const int owned = std::max(ItemUtil::GetUserItemCount(pool.itemId), 0);
    // Counts the whole items that fit under the limit, rounding down. With a limit of 100, 20
    // points an item and 35 points before, 65 / 20 gives 3, and a player who owns 5 is still held
    // to 3. Points already over the limit leave room for none.
    const int room = std::max(pool.limit - before, 0) / pool.pointsPerItem;
    AssetPackResources::GetItemIcon(pool.itemId, icon_);
    itemCountText_->text = std::to_string(owned);
    // `before` is copied, so the preview keeps counting from the points at opening; 35 points and
    // 2 items of 20 show 75. `pool` is captured by reference and relies on its static lifetime.
    const auto preview = [this, &pool, before] {
        previewText_->text = Format("{0}：{1} → <color=lime>{2}</color>", pool.name, before,
                                    before + UseItemCount() * pool.pointsPerItem);
    };
    // Set before `Reset`, so that a change reported by it already fills in the preview.
    countField_->onChanged = {this, preview};
    countField_->Reset(std::min(owned, room), 1);

    Create(Format("{0}回復", pool.name), {ButtonArgment::Cancel()});
    // With room but no items, the button is there but cannot be pressed. Without room it is left
    // out, and only cancel remains.
    if (room > 0) AddButton(ButtonArgment::Ok())->SetInteractable(owned > 0);
}

void RecoveryItemWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("icon", icon_);
    f("itemCountText", itemCountText_);
    f("previewText", previewText_);
    f("countField", countField_);
}

Handle<ApRecoverySelectWindow> ApRecoverySelectWindow::CreateWindow(int itemCount, Action callback) {
    const auto dialog = LoadTemplate<ApRecoverySelectWindow>("Prefabs/UI/Window/ApRecoverySelectWindow");
    dialog->Init(kAp, itemCount, std::move(callback));
    return dialog;
}

// Takes no callback, so the `ShopUtil` dialogs receive a null action for BP.
Handle<BpRecoverySelectWindow> BpRecoverySelectWindow::CreateWindow(int itemCount) {
    const auto dialog = LoadTemplate<BpRecoverySelectWindow>("Prefabs/UI/Window/BpRecoverySelectWindow");
    dialog->Init(kBp, itemCount, nullptr);
    return dialog;
}

void RecoverySelectWindow::Init(const RecoveryPool& pool, int itemCount, Action callback) {
    // Kept for the button handlers, which run long after this call.
    pool_ = &pool;
    callback_ = std::move(callback);
    AssetPackResources::GetItemIcon(pool.itemId, itemIcon_);
    itemText_->text = Format("所持数：{0}", itemCount);
    gemText_->text = Format("所持数：{0}", UserDataUtil::GetGemCount());
    itemUseButton_->interactable = itemCount > 0;
    // Only a full pool disables the button. A player without gems can still press it and is then
    // told of the shortage.
    gemUseButton_->interactable = pool.checkByGem() != RecoveryCheck::AlreadyFull;
    Create(Format("{0}回復", pool.name), {ButtonArgment::Cancel()});
}

// The button's state depends on the item count alone, so a full pool is caught here. It brings the
// warning and leaves this window open. Otherwise the next dialog takes over, with a copy of the
// callback, and this window hides.
void RecoverySelectWindow::OnItemUseButtonCliecke() {
    PlayOk();
    if (pool_->checkByItem() == RecoveryCheck::AlreadyFull) return pool_->warnFull();
    pool_->recoverByItem(callback_);
    Hide();
}

void RecoverySelectWindow::OnGemUseButtonCliecke() {
    PlayOk();
    const RecoveryCheck check = pool_->checkByGem();
    if (check == RecoveryCheck::AlreadyFull) return pool_->warnFull();
    // A full pool has already returned above, so what is left is a shortage of gems or a recovery
    // that can go on to its confirmation. Both open another dialog, and this window gives way to
    // it.
    check == RecoveryCheck::NoGems ? ShopUtil::ShowShortageGemDialog() : pool_->recoverByGem(callback_);
    Hide();
}

void RecoverySelectWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("itemIcon", itemIcon_);
    f("itemText", itemText_);
    f("gemText", gemText_);
    f("itemUseButton", itemUseButton_);
    f("gemUseButton", gemUseButton_);
    f.Handler("OnItemUseButtonCliecke", this, &RecoverySelectWindow::OnItemUseButtonCliecke);
    f.Handler("OnGemUseButtonCliecke", this, &RecoverySelectWindow::OnGemUseButtonCliecke);
}
