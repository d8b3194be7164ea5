/*
 * Declares the scene that chooses power-up materials and the panel that forecasts their effect.
 * The scene builds on CostumeSelection and overrides its start, list and selection hooks, and
 * keeps its own item counts beside the inherited costume selection. Both kinds of material are
 * described by the same Powerup::Preview, the type the panel takes in SetData.
 */
#pragma once

#include "data/screen_arguments.h"
#include "screens/costume/costume_selection.h"
#include "screens/costume/material_items.h"

/// What the chosen materials would bring and cost.
class CostumePowerupConfirmExpPanel : public Component {
public:
    void Init(CostumeUtil::Costume costume, int haveGold);
    void SetData(const Powerup::Preview& preview);
    void Bind(Fields& f) override;

private:
    Handle<Text> getExpText_, levelText_, useGoldText_, selectCountText_, ramainExpText_;
    Handle<Text> beforeExtendCountText_, afterExtendCountText_;
    Handle<Image> frontExpBar_;
    CostumeUtil::Costume baseCostume_;
    int haveGold_ = 0;
};

/// The scene COSTUMEPOWERUPMATERIALS. The materials are costumes or items: choosing one kind clears the other.
class CostumePowerupMaterials : public CostumeSelection {
public:
    void Bind(Fields& f) override;

protected:
    void OnStart() override;
    void OnUpdateList(Costumes costumes, const CostumeSortSettings& settings) override;
    void ShowSelection() override;

private:
    using SelectMaterialType = CostumePowerupArgments::SelectMaterialType;

    void BuildGrid();
    void BuildItemList();
    void SetSelectMaterialType(SelectMaterialType type);
    void ClearItems();

    void OnSelectButtonClicked();
    void OnItemPanelBittonClocked(CostumePowerupItemPanel::Item item, CostumePowerupItemPanel::ButtonType button);
    void OnRecommendButtonClicked();
    void ApplyRecommendation();
    void OnResetButtonClicked();
    // A coroutine, unlike the handlers above, so it can wait midway without blocking the screen.
    Routine OnOkButtonClicked();

    Handle<Node> goCostumeView_, goItemView_;
    Handle<CostumePowerupItemListContents> itemListContents_;
    Handle<ItemInfoPanel> itemInfoPanel_;
    Handle<CostumePowerupConfirmExpPanel> expPanel_;
    Handle<Button> okButton_;

    Costume powerupCostume_;
    // Units chosen per item id. An entry may stand at 0: it adds nothing to the sums, and
    // Powerup::UsedItems drops it.
    Powerup::ItemCounts materialItems_;
    // Starts with every number at 0, which differs from the preview of an empty choice: that one
    // already carries the target's own extend count.
    Powerup::Preview preview_;
};
