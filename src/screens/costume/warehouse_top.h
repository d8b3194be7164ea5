#pragma once

#include "screens/costume/warehouse_panels.h"
#include "ui/widgets/paged_list.h"

/// The scene WAREHOUSETOP: the warehouses that the player has, and the next one on offer.
class WarehouseTop : public Component {
public:
    /// A name must hold no rich-text tags.
    static bool IsAllowedName(const std::string& name);

    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    using Entry = Ref<OrsolResponse::Warehouse>;

    Routine GetWarehouseTop();
    void Show(const Ref<OrsolResponse::Warehouses>& warehouses);
    void Fill(WarehouseListPanel& row, int index);

    void OnClickNameInputButton(int no);
    Routine SetWarehouseName(int no, std::string name);
    Routine Purchase(Entry offer);
    void OnClickStoreButton(int no);
    void OnClickMoveButton(int no);
    void OnClickListButton(int no);

    Handle<PagedList> listContents_;
    Handle<Text> haveCountText_, maxCountText_;
};
