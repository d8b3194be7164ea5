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

}  // namespace

void CostumeBoxPurchaseView::Bind(Fields& f) {
    f("boxBeforeCountText", boxBeforeCountText_);
    f("boxAfterCountText", boxAfterCountText_);
    f("gemBeforeCountText", gemBeforeCountText_);
    f("gemAfterCountText", gemAfterCountText_);
}

void CostumeBoxPurchaseView::ShowUnchanged(int boxCount, int boxAfter, int gems) {
    boxBeforeCountText_->text = std::to_string(boxCount);
    boxAfterCountText_->text = std::to_string(boxAfter);
    gemBeforeCountText_->text = gemAfterCountText_->text = std::to_string(gems);
}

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
    f("increaseButton", increaseButton_);
    f("decreaseButton", decreaseButton_);
    f("okButton", okButton_);
    f("inputField", inputField_);
    f("goGemButton", goGemButton_);
    f.Handler("OnIncreaseButtonClicked", this, &ShopCostume::OnIncreaseButtonClicked);
    f.Handler("OnDecreaseButtonClicked", this, &ShopCostume::OnDecreaseButtonClicked);
    f.Handler("ValueChangedCheck", this, &ShopCostume::ValueChangedCheck);
    f.Handler("OnEndEdit", this, &ShopCostume::UpdateButtonStat);
    f.Handler("OnOkButtonClicked", this, &ShopCostume::OnOkButtonClicked);
    f.Handler("OnGemButtonClicked", this, &ShopCostume::OnGemButtonClicked);
}

void ShopCostume::SetData() {
    const int capacity = GameData::maxCostumeCount, limit = GameData::costumeLimitCount;
    message_->text = Format(
        "ジェムを1個消費して戦衣枠を<color=lime>5枠</color>拡張できます\n購入数を入力してください\n"
        "<size=14>（戦衣枠は最大{0}枠まで所持できます）</size>",
        limit);
    costumeCountText_->text = Format("所持戦衣数：{0}/{1}", GameData::userCostumeList.size(), capacity);
    view_->ShowUnchanged(capacity, capacity, GetGemCount());
    maxValue_ = std::max(std::min(GetGemCount(), (limit - capacity) / Const::IncreaseCostumeBox), 0);

    const char* alert = capacity >= limit ? "<color=red>戦衣枠を最大まで拡張しているため、購入できません</color>"
                        : IsShortageGems() ? kNoGems
                                           : nullptr;
    ShowAlert(alert);
    increaseButton_->interactable = !alert && currentValue_ < MaxValue;
    decreaseButton_->interactable = okButton_->interactable = !alert && currentValue_ >= 1;
}

void ShopCostume::UpdateButtonStat() {
    const bool isShort = IsShortageGems();
    ShowAlert(isShort ? kNoGems : nullptr);
    increaseButton_->interactable = !isShort && currentValue_ < MaxValue;
    decreaseButton_->interactable = okButton_->interactable = currentValue_ >= 1;
    okButton_->SetActive(!isShort);
    goGemButton_->SetActive(isShort);
    view_->ShowPurchase(GameData::maxCostumeCount, currentValue_ * Const::IncreaseCostumeBox, GetGemCount(),
                        currentValue_);
}

void ShopCostume::ShowAlert(const char* text) { alertText_->text = text ? text : ""; }

bool ShopCostume::IsShortageGems() const { return GetGemCount() < std::max(currentValue_, 1); }

void ShopCostume::SetValue(int value) {
    currentValue_ = std::clamp(value, 0, maxValue_);
    inputField_->SetText(std::to_string(currentValue_));
    UpdateButtonStat();
}

void ShopCostume::OnIncreaseButtonClicked() {
    PlayOk();
    SetValue(currentValue_ + 1);
}

void ShopCostume::OnDecreaseButtonClicked() {
    PlayOk();
    SetValue(currentValue_ - 1);
}

void ShopCostume::ValueChangedCheck(std::string text) {
    if (const auto value = text.empty() ? 0 : engine::ParseInt(text)) SetValue(*value);
}

void ShopCostume::OnOkButtonClicked() {
    PlayOk();
    StartRoutine(BuyCostumeBox(currentValue_, GameData::maxCostumeCount));
}

void ShopCostume::OnGemButtonClicked() { ShopMenuButtons::OpenGemShop(); }

Routine ShopCostume::BuyCostumeBox(int count, int ceiling) {
    const std::string question = PurchaseText(count, count * Const::IncreaseCostumeBox) + "\nよろしいですか？";
    const bool agreed = co_await ConfirmDialog::Ask("確認", question);
    if (!agreed) co_return;
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::BuyCostumeBox(count, ceiling, done); });
    if (!reply) co_return;
    UserDataUtil::TakeCurrencies(reply->userData);
    GameData::maxCostumeCount = reply->userCostumeData->maxCostumeCount;
    SetValue(0);
    SetData();
    ShopUtil::ShowAddCostumeBoxSuccessfulDialog();
}

Handle<ConfirmCostumeBoxPurchaseWindow> ConfirmCostumeBoxPurchaseWindow::CreateWindow(int costumeCount, int gems,
                                                                                      int useGems, int boxCount,
                                                                                      int addBoxCount) {
    const auto popup = LoadTemplate<ConfirmCostumeBoxPurchaseWindow>("Prefabs/ConfirmCostumeBoxPurchaseWindow");
    popup->SetData(costumeCount, gems, useGems, boxCount, addBoxCount);
    popup->Create("", {ButtonArgment::Cancel(), ButtonArgment::Ok()});
    return popup;
}

void ConfirmCostumeBoxPurchaseWindow::SetData(int costumeCount, int gems, int useGems, int boxCount, int addBoxCount) {
    const int limit = GameData::costumeLimitCount;
    const bool fits = boxCount < limit && boxCount + addBoxCount <= limit;
    costumeCountText_->text = Format("戦衣所持数：{0}/{1}", costumeCount, boxCount);
    fits ? view_->ShowPurchase(boxCount, addBoxCount, gems, useGems) : view_->ShowUnchanged(boxCount, limit, gems);
    message_->text = PurchaseText(useGems, addBoxCount);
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
