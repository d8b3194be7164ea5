#pragma once

#include "data/records/deck.h"
#include "ui/popups/base_dialog.h"

/// A warehouse, or the costume box, as a row; the layout "WarehouseListPanel".
class WarehouseListPanel : public Component {
public:
    /// Each gets the warehouse's number.
    Callback<int> onClickNameInputButton, onClickPurchaseButton, onClickStoreButton, onClickMoveButton;
    Callback<int> onClickOkButton, onClickListButton;

    /// As a row of the warehouse list.
    void SetDataA(const OrsolResponse::Warehouse& warehouse, int rank, int boxCapacity);
    /// As a choice.
    void SetDataB(const OrsolResponse::Warehouse& warehouse);

    void Bind(Fields& f) override;

private:
    void Init(const OrsolResponse::Warehouse& warehouse);
    template <Callback<int> WarehouseListPanel::*report>
    void Report();

    Handle<Image> panel_, icon_;
    /// Bought and on offer; warehouse and box.
    std::vector<Ref<Sprite>> swapPanels_, swapIcons_;
    Handle<Text> noText_, nameText_, storageCountText_, conditionText_;
    Handle<Node> goNameInputIcon_, goActions_;
    Handle<Button> nameInputButton_, purchaseButton_, okButton_;
    int warehouseNo_ = 0;
};

/// Asks where costumes come from or go to. A choice does not close it.
class SelectWarehouseDialog : public Orsol::UI::BaseDialog {
public:
    using Candidates = RefList<OrsolResponse::Warehouse>;

    /// Gets the number chosen.
    Callback<int> onClickOkButton;

    /// `other` is the other end of the move, which is not offered.
    static Handle<SelectWarehouseDialog> CreateSrcWarehouseDialog(const OrsolResponse::Warehouse& other,
                                                                  const Candidates& candidates);
    static Handle<SelectWarehouseDialog> CreateDestWarehouseDialog(const OrsolResponse::Warehouse& other,
                                                                   const Candidates& candidates);
    void Bind(Fields& f) override;

private:
    static Handle<SelectWarehouseDialog> CreateDialog(const std::string& title, const char* question,
                                                      const OrsolResponse::Warehouse& other,
                                                      const Candidates& candidates);

    Handle<Text> messageText_;
    Handle<Node> goContent_;
};

class ConfirmWarehousePurchaseWindow : public Orsol::UI::BaseDialog {
public:
    static Handle<ConfirmWarehousePurchaseWindow> CreateWindow(int gems, int warehousesOwned,
                                                               const OrsolResponse::Warehouse& offer);
    void Bind(Fields& f) override;

private:
    Handle<Text> warehouseBeforeCountText_, warehouseAfterCountText_, gemBeforeCountText_, gemAfterCountText_;
    Handle<Text> message_, message2_;
};
