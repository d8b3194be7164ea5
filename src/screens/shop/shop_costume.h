#pragma once

#include "ui/popups/base_dialog.h"
#include "ui/widgets/count_field.h"

/// The box's capacity and the player's gems before and after a purchase.
class CostumeBoxPurchaseView : public Component {
public:
    /// Without a purchase, the values after it are plain numbers.
    void ShowUnchanged(int boxCount, int boxAfter, int gems);
    void ShowPurchase(int boxCount, int addBoxCount, int gems, int useGems);
    void Bind(Fields& f) override;

private:
    Handle<Text> boxBeforeCountText_, boxAfterCountText_, gemBeforeCountText_, gemAfterCountText_;
};

/// Sells places in the costume box, `Const::IncreaseCostumeBox` for each gem.
class ShopCostume : public Component {
public:
    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    static constexpr int MaxValue = 999;

    void SetData();
    /// What can be pressed, what stands in the way and what the purchase changes.
    void UpdateButtonStat();

    Routine OnOkButtonClicked();
    void OnGemButtonClicked();
    Routine BuyCostumeBox(int count, int ceiling);

    Handle<CostumeBoxPurchaseView> view_;
    Handle<Text> message_, costumeCountText_, alertText_;
    /// The gems to spend.
    Handle<CountField> countField_;
    Handle<Button> okButton_;
    Handle<Node> goGemButton_;
};

/// Asks about a given purchase. Its opener makes it when OK closes the popup.
class ConfirmCostumeBoxPurchaseWindow : public Orsol::UI::BaseDialog {
public:
    /// Returns it unshown.
    static Handle<ConfirmCostumeBoxPurchaseWindow> CreateWindow(int costumeCount, int gems, int useGems, int boxCount,
                                                                int addBoxCount);
    void SetData(int costumeCount, int gems, int useGems, int boxCount, int addBoxCount);
    void Bind(Fields& f) override;

private:
    Handle<CostumeBoxPurchaseView> view_;
    Handle<Text> costumeCountText_, message_, message2_;
};
