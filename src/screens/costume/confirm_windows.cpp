/*
 * Builds the popups that list costumes before they are used as material, sold or moved. The shared
 * base gives them their buttons, fills the grid with small icons and makes the window taller to
 * fit. The power-up popup is complete when CreateWindow returns, whereas the sale popup still
 * needs SetData. The move popup needs SetText, and its icons are added separately through
 * CreateCostumeIcons.
 */
#include "screens/costume/confirm_windows.h"

#include "data/chara_util.h"
#include "engine/ui/literal.h"

using namespace Orsol::UI;
using CostumeUtil::Costumes;

ENGINE_COMPONENT(CostumePowerupConfirmWindow);
ENGINE_COMPONENT(CostumeSellConfirmWindow);
ENGINE_COMPONENT(CostumeMoveConfirmWindow);

namespace {

/// Empty unless some are SR or better. `fate` is what is about to be done to them.
std::string RarityWarning(const Costumes& costumes, const char* fate) {
    // Counts by rank, so SR itself is included: of three costumes, one below SR, one SR and one
    // above, the warning reports 2.
    const auto precious =
        std::ranges::count_if(costumes, [](const auto& c) { return c->rarity >= static_cast<int>(Const::Rarity::SR); });
    if (precious == 0) return {};
    return Format("<color=red>{0}する戦衣にSR以上の戦衣が{1}個含まれています！</color>", fate, precious);
}

}  // namespace

Handle<CostumeIconA> AddSmallIcon(const Handle<Node>& grid, const CostumeUtil::Costume& costume) {
    const auto cell = engine::BuiltIn().Load<engine::Template>("Parts/SmallCostumeIcon")->Instantiate(grid);
    const auto icon = cell->GetInChildren<CostumeIconA>();
    icon->SetData(CharaUtil::GetUserChara(costume->charaId), costume);
    icon->ShowParam(BaseCostumeIcon::ShowParamType::Level);
    return icon;
}

// The sums are 64-bit, and so are the totals that SetData makes by adding them to the current
// amounts. An empty list leaves both at zero.
Proceeds::Proceeds(const Costumes& costumes) {
    for (const auto& costume : costumes) {
        gold += costume->sellPrice;
        medals += costume->medal;
    }
}

// OK gets no action here, and the CreateWindow functions take no callback, so the answer is left
// to whoever holds the popup.
void CostumeConfirmWindow::Prepare(const std::string& title) {
    Create(title, {ButtonArgment::Cancel(), ButtonArgment::Ok(nullptr, "決定")});
}

// Adds to what the grid already holds and enlarges the window from its present size, so a second
// call would show more icons and grow it again. Call it once per popup.
void CostumeConfirmWindow::CreateCostumeIcons(const Costumes& costumes) {
    for (const auto& costume : costumes) AddSmallIcon(&grid_->GetNode(), costume);
    SetWindowSize(costumes.size());
}

void CostumeConfirmWindow::SetWindowSize(int iconCount) {
    // The first row is already in the layout. With 5 columns, 5 icons give 4 / 5 = 0 extra rows
    // and 11 give 10 / 5 = 2. The max keeps an empty list at zero, and columns must not be zero.
    const int extraRows = std::max(iconCount - 1, 0) / grid_->columns;
    window->SetSize(window->Size() + Vec2(0, extraRows * (grid_->cellSize.y + grid_->spacing.y)));
}

void CostumeConfirmWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("grid", grid_);
}

Handle<CostumePowerupConfirmWindow> CostumePowerupConfirmWindow::CreateWindow(const Costumes& materials) {
    const auto popup = LoadTemplate<CostumePowerupConfirmWindow>("CostumePowerupConfirmWindow");
    popup->Prepare("強化合成確認");
    popup->confirmText_->text = "強化合成しますか？";
    popup->warningText_->text = RarityWarning(materials, "合成");
    // Sorted on a copy, so the caller's materials keep their order. The highest possession id
    // comes first, and rarity decides only between equal ids: 7, 12, 9 is shown as 12, 9, 7.
    Costumes sorted = materials.Copy();
    std::ranges::sort(sorted.Edit(), std::greater(),
                      [](const auto& c) { return std::pair(c->possessionId, c->rarity); });
    popup->CreateCostumeIcons(sorted);
    return popup;
}

void CostumePowerupConfirmWindow::Bind(Fields& f) {
    CostumeConfirmWindow::Bind(f);
    f("confirmText", confirmText_);
    f("warningText", warningText_);
}

Handle<CostumeSellConfirmWindow> CostumeSellConfirmWindow::CreateWindow() {
    const auto popup = LoadTemplate<CostumeSellConfirmWindow>("Prefabs/UI/CostumeSellConfirmWindow");
    popup->Prepare("");
    return popup;
}

void CostumeSellConfirmWindow::SetData(const Costumes& costumes, int currentGold, int currentMedals) {
    constexpr engine::Color kGreen{0, 1, 0, 1};
    const Proceeds proceeds(costumes);
    warningText_->text = RarityWarning(costumes, "売却");
    currentGoldText_->text = Format(Const::GoldTextFormat, currentGold);
    afterGoldText_->text = Format(Const::GoldTextFormat, currentGold + proceeds.gold);
    // Green marks an amount that the sale raises; with no proceeds the text keeps the colour it
    // has.
    if (proceeds.gold > 0) afterGoldText_->color = kGreen;
    currentMedalText_->text = std::to_string(currentMedals);
    afterMedalText_->text = std::to_string(currentMedals + proceeds.medals);
    if (proceeds.medals > 0) afterMedalText_->color = kGreen;
    CreateCostumeIcons(costumes);
}

void CostumeSellConfirmWindow::Bind(Fields& f) {
    CostumeConfirmWindow::Bind(f);
    f("warningText", warningText_);
    f("currentGoldText", currentGoldText_);
    f("afterGoldText", afterGoldText_);
    f("currentMedalText", currentMedalText_);
    f("afterMedalText", afterMedalText_);
}

Handle<CostumeMoveConfirmWindow> CostumeMoveConfirmWindow::CreateWindow() {
    const auto popup = LoadTemplate<CostumeMoveConfirmWindow>("CostumeMoveConfirmWindow");
    popup->Prepare("確認");
    return popup;
}

// The caller gives the counts from before the move. With 30 at the source, 10 at the destination
// and 4 moved, the lines read 30 → 26 and 10 → 14.
void CostumeMoveConfirmWindow::SetText(const std::string& title, const std::string& destName, int srcCount,
                                       int destCount, int movedCount) {
    titleText->text = title;
    confirmText_->text = Format("選択した戦衣を<color=lime>{0}</color>に移動します", engine::Literal(destName));
    srcCountText_->text = Format("移動元：{0} → <color=red>{1}</color>", srcCount, srcCount - movedCount);
    destCountText_->text = Format("移動先：{0} → <color=lime>{1}</color>", destCount, destCount + movedCount);
}

void CostumeMoveConfirmWindow::Bind(Fields& f) {
    CostumeConfirmWindow::Bind(f);
    f("confirmText", confirmText_);
    f("srcCountText", srcCountText_);
    f("destCountText", destCountText_);
}
