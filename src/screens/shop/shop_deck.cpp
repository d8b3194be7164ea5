/*
 * Sells one team slot at a time for one gem. SetData reads the current gems and team count and
 * picks the button to offer; BuyDeck asks, buys through ShopUtil and calls SetData again, so the
 * screen follows the new state.
 */
#include "screens/shop/shop_deck.h"

#include "data/deck_util.h"
#include "screens/shop/shop_menu_buttons.h"
#include "ui/popups/confirm_dialog.h"

ENGINE_COMPONENT(ShopDeck);

void ShopDeck::Bind(Fields& f) {
    f("view", view_);
    f("goOkButton", goOkButton_);
    f("goGemButton", goGemButton_);
    f.Handler("OnOkButtonClicked", this, &ShopDeck::BuyDeck);
    f.Handler("OnGemButtonClicked", this, &ShopDeck::OnGemButtonClicked);
}

// With room left, one of the two buttons shows, depending on whether there is a gem to spend. At
// Const::MaxDeckCount both are hidden.
void ShopDeck::SetData() {
    const int gems = UserDataUtil::GetGemCount();
    const bool hasRoom = DeckUtil::TeamCount() < Const::MaxDeckCount;
    view_->SetData(gems, DeckUtil::TeamCount());
    goOkButton_->SetActive(hasRoom && gems >= 1);
    goGemButton_->SetActive(hasRoom && gems < 1);
}

void ShopDeck::OnGemButtonClicked() { ShopMenuButtons::OpenGemShop(); }

Routine ShopDeck::BuyDeck() {
    PlayOk();
    const bool agreed = co_await Orsol::UI::ConfirmDialog::Ask(
        "確認",
        "ジェムを<color=red>1個</color>消費して\nチーム枠を<color=lime>1枠</color>拡張します\nよろしいですか？");
    if (!agreed) co_return;
    // The team count is read after the player agrees, not when the question opens.
    const bool bought = co_await ShopUtil::BuyDeck(DeckUtil::TeamCount());
    if (!bought) co_return;
    SetData();
    ShopUtil::ShowAddDeckSuccessfulDialog();
}
