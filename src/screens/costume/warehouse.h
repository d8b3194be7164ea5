#pragma once

#include "data/records/deck.h"
#include "screens/costume/costume_selection.h"

/// What the scene WAREHOUSE is to do. Number 0 is the costume box. A mere list has no destination.
struct WarehouseArgments {
    ENGINE_MEMBER_ENUM(Type, Store = 0, Move, List)

    static Type type;
    static OrsolResponse::Warehouse src, dest;

    static int MaxSelectableCount();
};

/// The scene WAREHOUSE: the costumes of a warehouse or of the box, to look at or to move elsewhere.
class Warehouse : public CostumeSelection {
public:
    void Bind(Fields& f) override;

protected:
    void OnStart() override;
    void OnUpdateList(Costumes costumes, const CostumeSortSettings& settings) override;
    bool CanSelect(const Costume& costume) const override;
    int MaxSelectable() const override { return WarehouseArgments::MaxSelectableCount(); }
    void ShowSelection() override;

private:
    Routine GetCostumeList();
    void SetCostumeDataToList(Costumes costumes);
    void OnClickResetButton();
    Routine ShowConfirmWindow();
    Routine MoveCostume(Costumes moved);

    Handle<Node> goMoveControls_, goListNote_;
    Handle<Text> warehouseNameText_, storegeCountText_, selectedCountText_, moveButtonLabel_;
    Handle<Button> moveButton_;
};
