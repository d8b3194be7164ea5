/*
 * Shows costumes as they count in a team slot, in a popup for one filled slot and in a window that
 * compares a slot before and after a change. Both draw through CostumeSlotSheet and open
 * CostumeSpecsWindow for details. A lock changed there is reported back through the callbacks,
 * from the panel to its window and on to whoever opened it.
 */
#include "ui/costume/slot_windows.h"

#include "data/chara_util.h"
#include "ui/costume/costume_specs_window.h"

using Const::DeckCostumeRole;
using Orsol::UI::ButtonArgment;

ENGINE_COMPONENT(CostumeSlotSheet);
ENGINE_COMPONENT(DeckCosSelectConfirmWindow);
ENGINE_COMPONENT(CostumeExchangePanel);
ENGINE_COMPONENT(CostumeExchangeWindow2);

void CostumeSlotSheet::Show(DeckCostumeRole type, const BaseCostumeIcon::Chara& chara,
                            const CostumeUtil::Costume& costume, int mainCostumeElementId) {
    // Only the assist look is applied here. The main look is the layout's own state, and no branch
    // restores it.
    if (type == DeckCostumeRole::Assist) {
        basePanel_->sprite = assistWindowSprite_;
        costumePanel_->HideParamGroup();
        costumePanel_->HideSkillGroup();
        costumePanel_->EnableSpace();
        // Element 0 stands for no main costume, so it must not count as a match. With main element
        // 3, an assist of element 3 shows the bonus and one of element 2 does not.
        assistCostumeBonus_->SetActive(mainCostumeElementId != 0 && mainCostumeElementId == costume->elementId);
        goMainCostumeText_->SetActive(false);
        goAssistCostumeText_->SetActive(true);
    }
    costumePanel_->SetData(costume, chara);
    costumeIcon_->SetData(chara, costume, !chara);
}

void CostumeSlotSheet::Bind(Fields& f) {
    f("basePanel", basePanel_);
    f("assistWindowSprite", assistWindowSprite_);
    f("costumeIcon", costumeIcon_);
    f("costumePanel", costumePanel_);
    f("assistCostumeBonus", assistCostumeBonus_);
    f("goMainCostumeText", goMainCostumeText_);
    f("goAssistCostumeText", goAssistCostumeText_);
}

Handle<DeckCosSelectConfirmWindow> DeckCosSelectConfirmWindow::Create(DeckCostumeRole type,
                                                                      CostumeUtil::Costume costume,
                                                                      int mainCostumeElementId,
                                                                      BaseCostumeIcon::Chara otherChara) {
    const auto popup = LoadTemplate<DeckCosSelectConfirmWindow>("DeckCosSelectConfirmWindow");
    // The base's Create is named in full because the static Create of this class hides it. The
    // titles come from the layout in the order of the role values, and `at` throws if one is
    // missing.
    popup->BaseDialog::Create(popup->titles_.at(static_cast<std::size_t>(type)));
    popup->userCostume_ = costume;
    popup->otherChara_ = otherChara;
    popup->okButton_->SetActive(!otherChara);
    // The player's own member is looked up only when no other player's is given. The costume must
    // not be null, since its member id is read here.
    popup->sheet_->Show(type, otherChara ? otherChara : CharaUtil::GetUserChara(costume->charaId), costume,
                        mainCostumeElementId);
    return popup;
}

void DeckCosSelectConfirmWindow::OnSpecsButtonClicked() {
    // A second press while the popup is closing would open the details twice.
    if (IsClosing()) return;
    Hide();
    PlayOk();
    // Another player's costume is passed as a record, because the lookup by possession id finds
    // only owned ones and throws for the rest.
    const auto details = otherChara_ ? CostumeSpecsWindow::CreateSingleStatusWindow(otherChara_, userCostume_, true)
                                     : CostumeSpecsWindow::CreateSingleStatusWindow(userCostume_->possessionId);
    // This popup is already closing and may be gone when the lock changes. The callback therefore
    // belongs to the details popup and carries a copy of the action, so an action assigned after
    // this press is not seen.
    details->onChangedCostumeLockStat = {details, [report = OnChangeCostumeLockStat] { report(); }};
    details->Show();
}

void DeckCosSelectConfirmWindow::OnOkButtonClicked() {
    PlayOk();
    OnOkButtonClick();
}

void DeckCosSelectConfirmWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("sheet", sheet_);
    f("okButton", okButton_);
    f("titles", titles_);
    f.Handler("OnSpecsButtonClicked", this, &DeckCosSelectConfirmWindow::OnSpecsButtonClicked);
    f.Handler("OnOkButtonClicked", this, &DeckCosSelectConfirmWindow::OnOkButtonClicked);
    f.Handler("OnCancelButtonClicked", this, &DeckCosSelectConfirmWindow::Cancel);
}

void CostumeExchangePanel::SetData(DeckCostumeRole type, CostumeUtil::Costume costume, int mainCostumeElementId) {
    // The argument is moved from here, so the next line reads the member. A null costume is not
    // allowed; the window hides the panel instead of filling it.
    data_ = std::move(costume);
    sheet_->Show(type, CharaUtil::GetUserChara(data_->charaId), data_, mainCostumeElementId);
}

void CostumeExchangePanel::OnSpecsButtonClick() {
    const auto details = CostumeSpecsWindow::CreateSingleStatusWindow(data_->possessionId);
    // The panel stays open beneath the details, so the callback can be bound to the panel itself.
    details->onChangedCostumeLockStat = {this, &CostumeExchangePanel::OnLockChanged};
    details->Show();
}

void CostumeExchangePanel::OnLockChanged() {
    // The record changes before the report is sent, so its flag already holds the new value. The
    // sheet is updated first, and the listener then finds the panel up to date.
    sheet_->UpdateLockInfo(data_->lockFlag);
    OnChangeCostumeLockStat();
}

void CostumeExchangePanel::Bind(Fields& f) {
    f("sheet", sheet_);
    f.Handler("OnSpecsButtonClick", this, &CostumeExchangePanel::OnSpecsButtonClick);
}

Handle<CostumeExchangeWindow2> CostumeExchangeWindow2::CreateWindow() {
    const auto popup = LoadTemplate<CostumeExchangeWindow2>("Prefabs/CostumeExchangeWindow2");
    // The button is bound to a method and not to `onOkButtonClicked`, which the caller can assign
    // only after the window has been created. The method reads it at the press.
    popup->Create(
        "", {ButtonArgment::Cancel(), ButtonArgment::Ok({popup.Get(), &CostumeExchangeWindow2::OnOkButtonClicked})});
    return popup;
}

void CostumeExchangeWindow2::SetData(int beforeUserCostumeId, int afterUserCostumeId, DeckCostumeRole type,
                                     int mainCostumeElementId) {
    // Fills one side, or shows its empty panel when the id finds no owned costume. Both panels are
    // switched each time, so a repeated SetData can turn a filled side into an empty one and back.
    const auto showSide = [&](int possessionId, Node& emptyPanel, CostumeExchangePanel& panel) {
        const auto costume = CostumeUtil::GetUserCostume(possessionId);
        emptyPanel.SetActive(!costume);
        panel.SetActive(static_cast<bool>(costume));
        if (!costume) return;
        panel.SetData(type, costume, mainCostumeElementId);
        panel.OnChangeCostumeLockStat = {this, &CostumeExchangeWindow2::OnLockChanged};
    };
    showSide(beforeUserCostumeId, *goBeforeEmptyPanel_, *beforeInfoPanel_);
    showSide(afterUserCostumeId, *goAfterEmptyPanel_, *afterInfoPanel_);
}

void CostumeExchangeWindow2::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("goBeforeEmptyPanel", goBeforeEmptyPanel_);
    f("goAfterEmptyPanel", goAfterEmptyPanel_);
    f("beforeInfoPanel", beforeInfoPanel_);
    f("afterInfoPanel", afterInfoPanel_);
}
