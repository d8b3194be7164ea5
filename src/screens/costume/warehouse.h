#pragma once

#include "data/records/deck.h"
#include "screens/costume/costume_selection.h"

/// What the scene WAREHOUSE is to do. Number 0 is the costume box. A mere list has no destination.
struct WarehouseArgments {
    ENGINE_MEMBER_ENUM(Type, Store = 0, Move, List)

    static Type type;
    static int srcNo, destNo;
};

/// The scene WAREHOUSE: the costumes of a warehouse or of the box, to look at or to move elsewhere.
class Warehouse : public CostumeSelection {
public:
    using Place = Ref<OrsolResponse::Warehouse>;

    /// As last heard of. What one scene moves, the others on the back stack find here.
    static Ref<OrsolResponse::Warehouses> warehouses;
    /// The costume box, then the warehouses.
    static RefList<OrsolResponse::Warehouse> Places();
    static Place FindPlace(int no);

    void Bind(Fields& f) override;

protected:
    void OnStart() override;
    void OnUpdateList(Costumes costumes, const CostumeSortSettings& settings) override;
    bool CanSelect(const Costume& costume) const override;
    int MaxSelectable() const override;
    void ShowSelection() override;

private:
    Routine GetCostumeList();
    void SetCostumeDataToList(Costumes costumes);
    void OnClickResetButton();
    Routine ShowConfirmWindow();
    Routine MoveCostume(Costumes moved);

    Place src_, dest_;
    Handle<Node> goMoveControls_, goListNote_;
    Handle<Text> warehouseNameText_, storegeCountText_, selectedCountText_, moveButtonLabel_;
    Handle<Button> moveButton_;
};
