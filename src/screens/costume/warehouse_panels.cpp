/*
 * Turns warehouse records into the rows and popups with which the player browses, buys and picks a
 * warehouse. A row keeps only the number of its record and hands it to whichever callback its
 * owner has set. The selection dialog builds such rows itself and passes their choice on through
 * its own callback. The purchase window only words the deal: whether gems are spent or the shop is
 * opened is up to its caller.
 */
#include "screens/costume/warehouse_panels.h"

#include "app/sound_helper.h"
#include "engine/ui/literal.h"

using namespace Orsol::UI;

ENGINE_COMPONENT(WarehouseListPanel);
ENGINE_COMPONENT(SelectWarehouseDialog);
ENGINE_COMPONENT(ConfirmWarehousePurchaseWindow);

namespace {

// Leaves out a condition of 0 or less. Rank 5 with capacity 100 gives both parts with "／" between
// them, and an offer with neither reads "なし".
std::string Conditions(const OrsolResponse::Warehouse& offer) {
    std::string text;
    if (offer.conditionRank > 0) text = Format("RANK<color=red>{0}</color>以上", offer.conditionRank);
    // The text is still empty here when no rank is asked for, and that test drops the separator.
    if (offer.conditionCapacity > 0)
        text +=
            Format("{0}戦衣一覧所持枠数<color=red>{1}</color>以上", text.empty() ? "" : "／", offer.conditionCapacity);
    return "【購入条件】" + (text.empty() ? "なし" : text);
}

}  // namespace

// Fills what both kinds of row share and stores the number that Report sends. The buttons are left
// to SetDataA and SetDataB.
void WarehouseListPanel::Init(const OrsolResponse::Warehouse& warehouse) {
    // Number 0 is the costume box. It uses the same record as the warehouses and differs here only
    // in its icon and the label of its count.
    const bool bought = warehouse.isCreated == 1, isBox = warehouse.no == 0;
    warehouseNo_ = warehouse.no;
    // Both sprite lists need two entries, as at() throws past the end.
    panel_->sprite = swapPanels_.at(bought ? 0 : 1);
    icon_->sprite = swapIcons_.at(isBox ? 1 : 0);
    noText_->text = std::to_string(warehouse.no);
    nameText_->text = warehouse.name;
    // The count and the conditions are both written whatever the state, and just the fitting one
    // is shown, so a row that is refilled for another warehouse carries no stale text over.
    storageCountText_->text =
        Format("{0}{1}/{2}", isBox ? "【所持数】" : "【保管数】", warehouse.count, warehouse.capacity);
    storageCountText_->SetActive(bought);
    conditionText_->text = Conditions(warehouse);
    conditionText_->SetActive(!bought);
}

// The rank and the box capacity are the player's own. SetDataA leaves the OK button alone and
// SetDataB leaves the others alone, so a row used first one way and then the other would keep the
// earlier buttons.
void WarehouseListPanel::SetDataA(const OrsolResponse::Warehouse& warehouse, int rank, int boxCapacity) {
    Init(warehouse);
    const bool bought = warehouse.isCreated == 1;
    goNameInputIcon_->SetActive(bought);
    nameInputButton_->interactable = bought;
    goActions_->SetActive(bought);
    purchaseButton_->SetActive(!bought);
    // Both limits are inclusive: an offer that asks for rank 20 can be bought at rank 20. If a
    // condition is not met the button stays visible but cannot be pressed. The price in gems plays
    // no part here; the purchase window deals with it.
    purchaseButton_->interactable = rank >= warehouse.conditionRank && boxCapacity >= warehouse.conditionCapacity;
}

void WarehouseListPanel::SetDataB(const OrsolResponse::Warehouse& warehouse) {
    Init(warehouse);
    okButton_->SetActive(true);
}

// The callback is a template argument, so one body serves all six buttons and each handler in Bind
// names its own instantiation. A row that Init has not filled would report 0, which is the number
// of the box.
template <Callback<int> WarehouseListPanel::*report>
void WarehouseListPanel::Report() {
    PlayOk();
    (this->*report)(warehouseNo_);
}

void WarehouseListPanel::Bind(Fields& f) {
    f("panel", panel_);
    f("icon", icon_);
    f("swapPanels", swapPanels_);
    f("swapIcons", swapIcons_);
    f("noText", noText_);
    f("nameText", nameText_);
    f("storageCountText", storageCountText_);
    f("conditionText", conditionText_);
    f("goNameInputIcon", goNameInputIcon_);
    f("goActions", goActions_);
    f("nameInputButton", nameInputButton_);
    f("purchaseButton", purchaseButton_);
    f("okButton", okButton_);
    f.Handler("OnClickNameInputButton", this, &WarehouseListPanel::Report<&WarehouseListPanel::onClickNameInputButton>);
    f.Handler("OnClickPurchaseButton", this, &WarehouseListPanel::Report<&WarehouseListPanel::onClickPurchaseButton>);
    f.Handler("OnClickStoreButton", this, &WarehouseListPanel::Report<&WarehouseListPanel::onClickStoreButton>);
    f.Handler("OnClickMoveButton", this, &WarehouseListPanel::Report<&WarehouseListPanel::onClickMoveButton>);
    f.Handler("OnClickOkButton", this, &WarehouseListPanel::Report<&WarehouseListPanel::onClickOkButton>);
    f.Handler("OnClickListButton", this, &WarehouseListPanel::Report<&WarehouseListPanel::onClickListButton>);
}

// Here `other` is the place that receives the costumes, and its name begins the question.
Handle<SelectWarehouseDialog> SelectWarehouseDialog::CreateSrcWarehouseDialog(const OrsolResponse::Warehouse& other,
                                                                              const Candidates& candidates) {
    return CreateDialog("保管戦衣選択", "に保管する戦衣を選んでください", other, candidates);
}

// Here `other` is the place that the costumes leave.
Handle<SelectWarehouseDialog> SelectWarehouseDialog::CreateDestWarehouseDialog(const OrsolResponse::Warehouse& other,
                                                                               const Candidates& candidates) {
    return CreateDialog("移動先選択", "から移動する戦衣を選んでください", other, candidates);
}

// Returns the dialog without showing it, so that the caller can set onClickOkButton first.
Handle<SelectWarehouseDialog> SelectWarehouseDialog::CreateDialog(const std::string& title, const char* question,
                                                                  const OrsolResponse::Warehouse& other,
                                                                  const Candidates& candidates) {
    const auto popup = LoadTemplate<SelectWarehouseDialog>("SelectWarehouseDialog");
    popup->Create(title, {ButtonArgment::Cancel()});
    popup->messageText_->text = Format("<color=lime>{0}</color>{1}", engine::Literal(other.name), question);
    const auto layout = engine::BuiltIn().Load<engine::Template>("WarehouseListPanel");
    for (const auto& candidate : candidates) {
        // An offer that is not bought yet can neither give nor take costumes, and a move needs two
        // different ends. When no candidate is left, the dialog still comes back, with an empty
        // list and its Cancel button.
        if (candidate->isCreated != 1 || candidate->no == other.no) continue;
        const auto row = layout->Instantiate(popup->goContent_)->Get<WarehouseListPanel>();
        row->SetDataB(*candidate);
        // Reads the dialog's callback at the moment of the press, so one that is set after this
        // method has returned is still the one called.
        row->onClickOkButton = {popup, [popup](int no) { popup->onClickOkButton(no); }};
    }
    return popup;
}

void SelectWarehouseDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("messageText", messageText_);
    f("goContent", goContent_);
}

// With too few gems the window opens all the same, but its OK button offers to buy gems. The
// answer does not tell the two cases apart, so the caller has to compare gems and price again.
Handle<ConfirmWarehousePurchaseWindow> ConfirmWarehousePurchaseWindow::CreateWindow(
    int gems, int warehousesOwned, const OrsolResponse::Warehouse& offer) {
    const auto popup = LoadTemplate<ConfirmWarehousePurchaseWindow>("ConfirmWarehousePurchaseWindow");
    const bool affordable = gems >= offer.requireGem;
    popup->Create("", {ButtonArgment::Cancel(), ButtonArgment::Ok(nullptr, affordable ? "" : "ジェム購入")});
    popup->warehouseBeforeCountText_->text = std::to_string(warehousesOwned);
    // Widened to 64 bits before adding, so that the largest int does not overflow.
    popup->warehouseAfterCountText_->text = Format("<color=lime>{0}</color>", std::int64_t{warehousesOwned} + 1);
    popup->gemBeforeCountText_->text = std::to_string(gems);
    // Can go below zero: 30 gems against a price of 50 show as -20.
    popup->gemAfterCountText_->text = Format("<color=red>{0}</color>", std::int64_t{gems} - offer.requireGem);
    popup->message_->text = Format(
        "ジェムを<color=red>{0}個</color>消費して\n<color=lime>{1}</color>を購入できます\n"
        "<size=16>（{1}の最大保管数：{2}）</size>",
        offer.requireGem, engine::Literal(offer.name), offer.capacity);
    popup->message2_->text = affordable ? "購入しますか？" : "<color=red>ジェムが足りません</color>";
    return popup;
}

void ConfirmWarehousePurchaseWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("warehouseBeforeCountText", warehouseBeforeCountText_);
    f("warehouseAfterCountText", warehouseAfterCountText_);
    f("gemBeforeCountText", gemBeforeCountText_);
    f("gemAfterCountText", gemAfterCountText_);
    f("message", message_);
    f("message2", message2_);
}
