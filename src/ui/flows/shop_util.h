#pragma once

#include "data/user_data_util.h"
#include "ui/popups/base_dialog.h"

/// The popup flows that refill stamina (AP) and RP (BP) and sell extensions. A `callback` runs at the very end of a
/// flow that succeeded, once the item list has been refreshed.
namespace ShopUtil {

/// These let the player choose between items and a gem.
void ShowApRecoverySelectDialog(Action callback = nullptr);
void ShowBpRecoverySelectDialog();

void ShowApRecoveryByItemDialog(Action callback = nullptr);
void ShowBpRecoveryByItemDialog(Action callback = nullptr);
void ShowConfirmApRecoveryByGemDialog(Action callback = nullptr);
void ShowConfirmBpRecoveryByGemDialog(Action callback = nullptr);
/// `type` is `kRecoveryByGem` or `kRecoveryByItem`.
void ApRecovery(int type, int useItemCount, Action callback);
void ShowApRecoverySuccessfulDialog(int beforeAp, int afterAp, Action callback);
void ShowBpRecoverySuccessfulDialog(int beforeBp, int afterBp, Action callback);

void ShowCannotApRecoveryWarningDialog();
void ShowCannotBpRecoveryWarningDialog();
void ShowCannotCpRecoveryWarningDialog();
void ShowShortageGemDialog();

/// `action` makes the purchase, when it is possible and the player agrees.
void ShowConfirmAddDeckDialog(int deckCount, int maxDeckCount, Action action);
/// Buys the slot after the `deckCount` owned ones. True once the gems and the new team are in `GameData`.
Task<bool> BuyDeck(int deckCount);
void ShowAddDeckSuccessfulDialog();
void ShowAddCostumeBoxSuccessfulDialog();

}  // namespace ShopUtil

/// Team slots and gems before and after buying one more slot; the layout "Parts/DeckPurchaseView".
class DeckPurchaseView : public Component {
public:
    void SetData(int gems, int deckCount);
    void Bind(Fields& f) override;

private:
    Handle<engine::Text> deckBeforeCountText_, deckAfterCountText_, gemBeforeCountText_, gemAfterCountText_;
    Handle<engine::Text> message_, message2_;
};

class ConfirmDeckPurchaseWindow : public Orsol::UI::BaseDialog {
public:
    static Handle<ConfirmDeckPurchaseWindow> CreateWindow(int gems, int deckCount);
    static Handle<ConfirmDeckPurchaseWindow> CreateMaxDeckWindow(int gems, int deckCount);
    static Handle<ConfirmDeckPurchaseWindow> CreateGemShortageWindow(int gems, int deckCount);

    void SetData(int gems, int deckCount) { view_->SetData(gems, deckCount); }
    void Bind(Fields& f) override;

private:
    Handle<DeckPurchaseView> view_;
};
