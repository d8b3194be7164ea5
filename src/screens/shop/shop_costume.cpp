/*
 * Sells room in the costume box for gems, one gem per purchase. The count field drives the screen:
 * SetData sets its upper bound, and its changes lead to UpdateButtonStat, which refreshes the
 * buttons, the warning and the preview. After a confirmed purchase the server's figures replace
 * the stored ones and SetData starts the cycle again. The separate confirmation window uses the
 * same preview for a purchase that its caller has fixed.
 */
#include "screens/shop/shop_costume.h"

#include "data/game_data.h"
#include "net/collection_endpoints.h"
#include "net/request_chain.h"
#include "screens/shop/shop_menu_buttons.h"
#include "ui/flows/shop_util.h"
#include "ui/popups/confirm_dialog.h"

using namespace Orsol::UI;
using UserDataUtil::GetGemCount;

ENGINE_COMPONENT(CostumeBoxPurchaseView);
ENGINE_COMPONENT(ShopCostume);
ENGINE_COMPONENT(ConfirmCostumeBoxPurchaseWindow);

namespace {

constexpr const char* kNoGems = "<color=red>ジェムが足りません</color>";

std::string PurchaseText(int useGems, int addBoxCount) {
    return Format("ジェムを<color=red>{0}個</color>消費して\n戦衣枠を<color=lime>{1}枠</color>拡張します", useGems,
                  addBoxCount);
}

// Counts whole steps only, as the division drops the rest. With a limit of 500, a capacity of 488
// and a step of 5, 12 / 5 gives 2. Less than one step of room gives 0, which the screen treats as
// full.
int MostPurchases() { return (GameData::costumeLimitCount - GameData::maxCostumeCount) / Const::IncreaseCostumeBox; }

}  // namespace

void CostumeBoxPurchaseView::Bind(Fields& f) {
    f("boxBeforeCountText", boxBeforeCountText_);
    f("boxAfterCountText", boxAfterCountText_);
    f("gemBeforeCountText", gemBeforeCountText_);
    f("gemAfterCountText", gemAfterCountText_);
}

// The capacity afterwards is a separate argument because the confirmation window passes the limit
// there, while the shop screen passes the current capacity.
void CostumeBoxPurchaseView::ShowUnchanged(int boxCount, int boxAfter, int gems) {
    boxBeforeCountText_->text = std::to_string(boxCount);
    boxAfterCountText_->text = std::to_string(boxAfter);
    gemBeforeCountText_->text = gemAfterCountText_->text = std::to_string(gems);
}

// ShowUnchanged fills in the values before the purchase, then the two values after it are
// overwritten in colour. Capacity 100 plus 10 for 2 of 7 gems shows 110 and 5. Nothing is clamped,
// so the caller must check room and gems.
void CostumeBoxPurchaseView::ShowPurchase(int boxCount, int addBoxCount, int gems, int useGems) {
    ShowUnchanged(boxCount, boxCount, gems);
    boxAfterCountText_->text = Format("<color=lime>{0}</color>", boxCount + addBoxCount);
    gemAfterCountText_->text = Format("<color=red>{0}</color>", gems - useGems);
}

void ShopCostume::Bind(Fields& f) {
    f("view", view_);
    f("message", message_);
    f("costumeCountText", costumeCountText_);
    f("alertText", alertText_);
    f("countField", countField_);
    f("okButton", okButton_);
    f("goGemButton", goGemButton_);
    f.Handler("OnOkButtonClicked", this, &ShopCostume::OnOkButtonClicked);
    f.Handler("OnGemButtonClicked", this, &ShopCostume::OnGemButtonClicked);
}

void ShopCostume::OnStart() {
    // Connected before SetData resets the field, so that a change reported during the reset
    // already reaches UpdateButtonStat.
    countField_->onChanged = {this, &ShopCostume::UpdateButtonStat};
    SetData();
}

void ShopCostume::SetData() {
    // The price and the 5 places are written out in this text, whereas the sums use
    // Const::IncreaseCostumeBox, so a change to one needs a change to the other.
    message_->text = Format(
        "ジェムを1個消費して戦衣枠を<color=lime>5枠</color>拡張できます\n購入数を入力してください\n"
        "<size=14>（戦衣枠は最大{0}枠まで所持できます）</size>",
        GameData::costumeLimitCount);
    costumeCountText_->text =
        Format("所持戦衣数：{0}/{1}", GameData::userCostumeList.size(), GameData::maxCostumeCount);
    // The tightest of three bounds wins: the gems owned, the steps still free and the field's own
    // maximum. With 12 gems and room for 4 steps, the bound is 4.
    countField_->Reset(std::min({GetGemCount(), MostPurchases(), MaxValue}));
}

void ShopCostume::UpdateButtonStat() {
    const int count = countField_->Value(), capacity = GameData::maxCostumeCount, gems = GetGemCount();
    // A full box is checked first, so a player who has neither room nor gems is told about the
    // room and not sent to buy gems.
    const bool isFull = MostPurchases() < 1, needsGems = !isFull && gems < 1;
    alertText_->text = isFull ? "<color=red>戦衣枠を最大まで拡張しているため、購入できません</color>"
                       : needsGems ? kNoGems
                                   : "";
    // Without gems the OK button gives way to the gem button. With a full box it stays visible,
    // and is disabled when the count is 0.
    okButton_->SetActive(!needsGems);
    okButton_->interactable = count > 0;
    goGemButton_->SetActive(needsGems);
    // The count serves as the number of gems too, since each step costs one.
    if (count > 0)
        view_->ShowPurchase(capacity, count * Const::IncreaseCostumeBox, gems, count);
    else
        view_->ShowUnchanged(capacity, capacity, gems);
}

Routine ShopCostume::OnOkButtonClicked() {
    PlayOk();
    // Both values are fixed at the moment of the tap, so the question and the request speak of the
    // same purchase.
    return BuyCostumeBox(countField_->Value(), GameData::maxCostumeCount);
}

void ShopCostume::OnGemButtonClicked() { ShopMenuButtons::OpenGemShop(); }

// Refusing, or a failed request, ends the routine before any stored value changes.
Routine ShopCostume::BuyCostumeBox(int count, int ceiling) {
    const std::string question = PurchaseText(count, count * Const::IncreaseCostumeBox) + "\nよろしいですか？";
    const bool agreed = co_await ConfirmDialog::Ask("確認", question);
    if (!agreed) co_return;
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::BuyCostumeBox(count, ceiling, done); });
    if (!reply) co_return;
    // Gems and capacity must both be updated before SetData, which works out the new texts and the
    // field's bound from them.
    UserDataUtil::TakeGems(reply->userData);
    GameData::maxCostumeCount = reply->userCostumeData->maxCostumeCount;
    SetData();
    ShopUtil::ShowAddCostumeBoxSuccessfulDialog();
}

Handle<ConfirmCostumeBoxPurchaseWindow> ConfirmCostumeBoxPurchaseWindow::CreateWindow(int costumeCount, int gems,
                                                                                      int useGems, int boxCount,
                                                                                      int addBoxCount) {
    const auto popup = LoadTemplate<ConfirmCostumeBoxPurchaseWindow>("Prefabs/ConfirmCostumeBoxPurchaseWindow");
    // This can precede Create because SetData touches only the window's own texts and view, not
    // its buttons.
    popup->SetData(costumeCount, gems, useGems, boxCount, addBoxCount);
    popup->Create("", {ButtonArgment::Cancel(), ButtonArgment::Ok()});
    return popup;
}

void ConfirmCostumeBoxPurchaseWindow::SetData(int costumeCount, int gems, int useGems, int boxCount, int addBoxCount) {
    const int limit = GameData::costumeLimitCount;
    // A purchase that passes the limit is refused whole: at a limit of 500, 495 + 5 fits but 498 +
    // 5 does not. The first test matters when nothing is added, as a box already at the limit
    // would pass the second.
    const bool fits = boxCount < limit && boxCount + addBoxCount <= limit;
    costumeCountText_->text = Format("戦衣所持数：{0}/{1}", costumeCount, boxCount);
    fits ? view_->ShowPurchase(boxCount, addBoxCount, gems, useGems) : view_->ShowUnchanged(boxCount, limit, gems);
    message_->text = PurchaseText(useGems, addBoxCount);
    // Lack of room takes precedence over lack of gems, as on the shop screen.
    message2_->text = !fits            ? "<color=red>戦衣枠が最大のため、\n拡張できません</color>"
                      : gems < useGems ? kNoGems
                                       : "拡張しますか？";
}

void ConfirmCostumeBoxPurchaseWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("view", view_);
    f("costumeCountText", costumeCountText_);
    f("message", message_);
    f("message2", message2_);
}
