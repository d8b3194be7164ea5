/*
 * Refills stamina and RP, and sells team slots, through popups that lead to server requests. Both
 * refills share the same routines, and a `Pool` supplies what differs: texts, item, getters and
 * endpoint. A refill goes from the question through `Recover`, which sends the request and takes
 * off the items, to `TellRecovered`, which reports the result, refreshes the item list and runs
 * the callback. Where gems are found lacking, `OfferGemShop` puts the way to the gem shop in place
 * of the purchase. The window classes at the end show a slot purchase before it is made.
 */
#include "ui/flows/shop_util.h"

#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "data/item_util.h"
#include "data/records/deck.h"
#include "net/collection_endpoints.h"
#include "net/member_endpoints.h"
#include "net/request_chain.h"
#include "ui/flows/popup_flows.h"
#include "ui/popups/confirm_dialog.h"
#include "ui/popups/recovery_windows.h"

using namespace Orsol::UI;

ENGINE_COMPONENT(DeckPurchaseView);
ENGINE_COMPONENT(ConfirmDeckPurchaseWindow);

namespace {

constexpr const char* kApTitle = "スタミナ回復";
constexpr const char* kBpTitle = "RP回復";
constexpr const char* kNoGemsLine = "<color=red>ジェムが足りません</color>";

ButtonList CancelOrOk() { return {ButtonArgment::Cancel(), ButtonArgment::Ok()}; }
// The button that leads to the gem shop is of type OK too, so `OfferGemShop` can treat it as a
// plain positive answer.
ButtonList CancelOrBuyGems() { return {ButtonArgment::Cancel(), ButtonArgment::Ok(nullptr, "ジェム購入")}; }

Routine OfferGemShop(Handle<BaseDialog> popup) {
    const DialogResult answer = co_await popup->ShowAndWait();
    if (answer.IsPositive()) SceneControlHelper::PushScene(Kp::SceneID::SHOPGEMS);
}

/// A message box for the longer texts of a recovery.
ConfirmDialog::Box RecoveryBox(const char* title, const std::string& message, const ButtonList& buttons) {
    constexpr int kExtra = 30;
    const auto box = ConfirmDialog::CreateDialog(title, message, buttons);
    // Both sides grow by 30 from the size that the new box already has.
    box->SetWidth(box->GetWidth() + kExtra).SetHeight(box->GetHeight() + kExtra);
    return box;
}

/// What tells the recovery of stamina from that of RP.
struct Pool {
    // `title` heads the popups, `name` goes into the sentence of the result.
    const char *title, *name;
    Const::ItemID item;
    int (*current)();
    /// What the result box reports.
    int (*recovered)();
    // `type` tells a gem from items; `useItemCount` is 0 for a gem.
    void (*send)(int type, int useItemCount, NetworkAPI::Finished finished);
};
// Here the two getters differ: the value before comes from `GetCurrentAp`, the one after straight
// from the user data. RP uses the same getter for both.
constexpr Pool kAp{kApTitle,
                   "スタミナ",
                   Const::ItemID::APRecoveryItem,
                   UserDataUtil::GetCurrentAp,
                   [] { return GameData::userData->ap; },
                   NetworkAPI::ApRecovery};
constexpr Pool kBp{kBpTitle,
                   "RP",
                   Const::ItemID::BPRecoveryItem,
                   UserDataUtil::GetCurrentBp,
                   UserDataUtil::GetCurrentBp,
                   NetworkAPI::BpRecovery};

// The parameters are values because the routine goes on after its caller has returned; references
// could dangle by then.
Routine TellRecovered(Pool pool, int before, int after, Action callback) {
    // For stamina that went from 12 to 62, the last line reads "スタミナ：12 → 62", with 62 in lime.
    const auto message = Format("{0}を回復しました\n\n{0}：{1} → <color=lime>{2}</color>", pool.name, before, after);
    const auto notice = RecoveryBox(pool.title, message, {ButtonArgment::Ok()});
    co_await notice->ShowAndWait();

    // The callback may read the item list, so it waits for the refresh and is left out if that
    // fails.
    const bool refreshed = co_await RefreshItems();
    if (refreshed) callback();
}

// The common core of both pools and both ways to pay. A failed request ends it before items are
// taken off, a result is shown or the callback runs.
Routine Recover(Pool pool, int type, int useItemCount, Action callback) {
    // Read before the request, since afterwards the pool may already be refilled and the result
    // box would show no change.
    const int before = pool.current();
    const Reply reply = co_await Request([&](auto done) { pool.send(type, useItemCount, done); });
    if (!reply) co_return;
    // They are spent even if the refresh is given up.
    ItemUtil::DecreaseItem(int(pool.item), useItemCount);
    // `recovered` is called after the reply, so it gives the refilled value.
    co_await TellRecovered(pool, before, pool.recovered(), callback);
}

Routine RecoverByItem(Pool pool, Handle<RecoveryItemWindow> picker, Action callback) {
    const DialogResult answer = co_await picker->ShowAndWait();
    // The count is read from the picker once it has closed, when the player's choice is final. A
    // cancelled picker sends nothing.
    if (answer.IsPositive()) co_await Recover(pool, NetworkAPI::kRecoveryByItem, picker->UseItemCount(), callback);
}

// Asks first and pays after. With no items involved the count is 0, which `Recover` also hands to
// the step that takes items off.
Routine RecoverByGem(Pool pool, std::string question, Action callback) {
    const auto box = RecoveryBox(pool.title, question, CancelOrOk());
    const DialogResult answer = co_await box->ShowAndWait();
    if (answer.IsPositive()) co_await Recover(pool, NetworkAPI::kRecoveryByGem, 0, callback);
}

// The three kinds of purchase window share this and differ in their buttons alone; the texts
// follow from the two numbers in `SetData`.
Handle<ConfirmDeckPurchaseWindow> OpenDeckPurchase(int gems, int deckCount, const ButtonList& buttons) {
    const auto dialog = BaseDialog::LoadTemplate<ConfirmDeckPurchaseWindow>("Prefabs/ConfirmDeckPurchaseWindow");
    dialog->SetData(gems, deckCount);
    dialog->Create("チーム枠拡張", buttons);
    return dialog;
}

}  // namespace

namespace ShopUtil {

void ShowApRecoverySelectDialog(Action callback) {
    const int owned = ItemUtil::GetUserItemCount(int(Const::ItemID::APRecoveryItem));
    ApRecoverySelectWindow::CreateWindow(owned, std::move(callback))->Show();
}

void ShowBpRecoverySelectDialog() {
    BpRecoverySelectWindow::CreateWindow(ItemUtil::GetUserItemCount(int(Const::ItemID::BPRecoveryItem)))->Show();
}

void ShowApRecoveryByItemDialog(Action callback) {
    // The picker is created right away with the current stamina, while the waiting happens in the
    // routine.
    RunInScene(RecoverByItem(kAp, ApRecoveryItemWindow::CreateWindow(kAp.current()), std::move(callback)));
}

void ShowBpRecoveryByItemDialog(Action callback) {
    RunInScene(RecoverByItem(kBp, BpRecoveryItemWindow::CreateWindow(kBp.current()), std::move(callback)));
}

void ShowConfirmApRecoveryByGemDialog(Action callback) {
    const std::string text = Format(
        "ジェムを1個消費して\nスタミナを{0}回復しますか？\n\n※スタミナは上限をオーバーして回復します", GetApPerGem());
    // Without a gem the same question gets a red line below it, and OK leads to the shop. The
    // callback is dropped, as nothing is recovered on this path.
    if (UserDataUtil::GetGemCount() < 1)
        return RunInScene(OfferGemShop(RecoveryBox(kApTitle, text + "\n\n" + kNoGemsLine, CancelOrBuyGems())));
    RunInScene(RecoverByGem(kAp, text, std::move(callback)));
}

void ShowConfirmBpRecoveryByGemDialog(Action callback) {
    RunInScene(RecoverByGem(kBp, "ジェムを1個消費して\nRPを5回復しますか？\n\n※RPは上限をオーバーして回復します",
                            std::move(callback)));
}

// Skips the question, for callers whose player has already chosen between gem and items.
void ApRecovery(int type, int useItemCount, Action callback) {
    RunInScene(Recover(kAp, type, useItemCount, std::move(callback)));
}

// For a recovery that has already been made: it reports the two values, then refreshes the items
// and runs the callback as the other flows do.
void ShowApRecoverySuccessfulDialog(int beforeAp, int afterAp, Action callback) {
    RunInScene(TellRecovered(kAp, beforeAp, afterAp, std::move(callback)));
}

void ShowBpRecoverySuccessfulDialog(int beforeBp, int afterBp, Action callback) {
    RunInScene(TellRecovered(kBp, beforeBp, afterBp, std::move(callback)));
}

void ShowCannotApRecoveryWarningDialog() {
    ConfirmDialog::CreateOkDialog(kApTitle, "スタミナが最大のため\n回復の必要はありません")->Show();
}

void ShowCannotBpRecoveryWarningDialog() {
    ConfirmDialog::CreateOkDialog(kBpTitle, "RPが最大のため\n回復の必要はありません")->Show();
}

void ShowCannotCpRecoveryWarningDialog() {
    ConfirmDialog::CreateOkDialog("模擬戦回数不足", "本日は模擬戦に挑戦できません\n\n※毎日AM0:00にリセット")->Show();
}

void ShowShortageGemDialog() {
    RunInScene(OfferGemShop(ConfirmDialog::CreateDialog("ジェム不足", "ジェムが足りません", CancelOrBuyGems())));
}

void ShowConfirmAddDeckDialog(int deckCount, int maxDeckCount, Action action) {
    const int gems = UserDataUtil::GetGemCount();
    // The limit is checked before the gems. A player with every slot and no gem is told of the
    // limit, and is not sent to buy gems that could not be used here.
    if (deckCount >= maxDeckCount)
        ConfirmDeckPurchaseWindow::CreateMaxDeckWindow(gems, deckCount)->Show();
    else if (gems < 1)
        RunInScene(OfferGemShop(ConfirmDeckPurchaseWindow::CreateGemShortageWindow(gems, deckCount)));
    else
        ShowThen(ConfirmDeckPurchaseWindow::CreateWindow(gems, deckCount), std::move(action));
}

// Makes the purchase without asking; the question is the task of `ShowConfirmAddDeckDialog`. On a
// failed request it returns false and leaves the gems and the team list as they were.
Task<bool> BuyDeck(int deckCount) {
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::BuyDeck(deckCount, done); });
    if (!reply) co_return false;
    UserDataUtil::TakeGems(reply->userData);
    const auto& bought = *reply->buyDeck;
    // The new entry is added to the shared list first and then filled in place from the reply.
    const auto team = GameData::userDeckList.AddNew();
    team->deckId = bought.deckId;
    team->deckName = bought.deckName;
    team->deck = bought.deck;
    co_return true;
}

void ShowAddDeckSuccessfulDialog() {
    ConfirmDialog::CreateOkDialog("チーム枠拡張成功", "チーム枠を拡張しました")->Show();
}

void ShowAddCostumeBoxSuccessfulDialog() {
    ConfirmDialog::CreateOkDialog("戦衣枠拡張成功", "戦衣枠を拡張しました")->Show();
}

}  // namespace ShopUtil

// Below the maximum, 3 slots and 5 gems show as 3 → 4 in lime and 5 → 4 in red. At the maximum the
// gems stay the same and the slots end at the limit, both without colour.
void DeckPurchaseView::SetData(int gems, int deckCount) {
    const bool full = deckCount >= Const::MaxDeckCount;
    deckBeforeCountText_->text = std::to_string(deckCount);
    deckAfterCountText_->text =
        full ? std::to_string(Const::MaxDeckCount) : Format("<color=lime>{0}</color>", deckCount + 1);
    gemBeforeCountText_->text = std::to_string(gems);
    gemAfterCountText_->text = full ? std::to_string(gems) : Format("<color=red>{0}</color>", gems - 1);
    message_->text = Format(
        "ジェムを<color=red>1個</color>消費して\nチーム枠を<color=lime>1枠</color>拡張できます\n{0}枠まで拡張できます",
        Const::MaxDeckCount);
    // A full list wins over missing gems, the same order as in `ShowConfirmAddDeckDialog`, so text
    // and buttons agree.
    message2_->text = full ? "<color=red>所持しているチーム枠が最大のため、\n拡張できません</color>"
                      : gems < 1 ? kNoGemsLine
                                 : "拡張しますか？";
}

void DeckPurchaseView::Bind(Fields& f) {
    f("deckBeforeCountText", deckBeforeCountText_);
    f("deckAfterCountText", deckAfterCountText_);
    f("gemBeforeCountText", gemBeforeCountText_);
    f("gemAfterCountText", gemAfterCountText_);
    f("message", message_);
    f("message2", message2_);
}

Handle<ConfirmDeckPurchaseWindow> ConfirmDeckPurchaseWindow::CreateWindow(int gems, int deckCount) {
    return OpenDeckPurchase(gems, deckCount, CancelOrOk());
}

// With nothing to buy there is nothing to cancel, so OK is the single button.
Handle<ConfirmDeckPurchaseWindow> ConfirmDeckPurchaseWindow::CreateMaxDeckWindow(int gems, int deckCount) {
    return OpenDeckPurchase(gems, deckCount, {ButtonArgment::Ok()});
}

// To be shown through `OfferGemShop`, which acts on the OK button's answer.
Handle<ConfirmDeckPurchaseWindow> ConfirmDeckPurchaseWindow::CreateGemShortageWindow(int gems, int deckCount) {
    return OpenDeckPurchase(gems, deckCount, CancelOrBuyGems());
}

void ConfirmDeckPurchaseWindow::Bind(Fields& f) {
    // The base class binds its own fields first; without this call they would stay unbound.
    BaseDialog::Bind(f);
    f("view", view_);
}
