/*
 * Declares the selling scene, a CostumeSelection with its own totals and a sale that runs as a
 * coroutine, since it waits for the player and then for the server.
 */
#pragma once

#include "screens/costume/costume_selection.h"

/// The scene COSTUMESELL: costumes for gold and rare medals.
class SellCostumeList : public CostumeSelection {
public:
    void Bind(Fields& f) override;

protected:
    void OnStart() override;
    void OnUpdateList(Costumes costumes, const CostumeSortSettings& settings) override;
    void ShowSelection() override;

private:
    void OnResetButtonClicked();
    Routine OnSellButtonClicked();
    void OnMultipleSellButtonClicked();

    Handle<Text> haveMedalText_, priceText_, medalText_, selectCountText_;
    Handle<Button> sellButton_;
};
