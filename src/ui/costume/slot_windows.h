#pragma once

#include "ui/costume/costume_sheets.h"
#include "ui/popups/base_dialog.h"

/// A costume as it counts in a slot: an assist lends only its options, so its stats and skills are left out. The widget
/// `SlotSheet` supplies its fields. It may be refilled, but once it has shown an assist it keeps that look.
class CostumeSlotSheet : public Component {
public:
    void Show(Const::DeckCostumeRole type, const BaseCostumeIcon::Chara& chara, const CostumeUtil::Costume& costume,
              int mainCostumeElementId);
    void UpdateLockInfo(int lockFlag) { costumeIcon_->UpdateLockInfo(lockFlag); }

    void Bind(Fields& f) override;

private:
    Handle<Image> basePanel_;
    Ref<Sprite> assistWindowSprite_;
    Handle<CostumeIconA> costumeIcon_;
    Handle<CostumeSingleStatusSimplePanel> costumePanel_;
    Handle<Node> assistCostumeBonus_, goMainCostumeText_, goAssistCostumeText_;
};

/// The popup of a filled slot.
class DeckCosSelectConfirmWindow : public Orsol::UI::BaseDialog {
public:
    /// The change button. The popup stays open.
    Action OnOkButtonClick;
    /// The lock was changed in the details popup, which follows this one.
    Action OnChangeCostumeLockStat;

    /// With `otherChara` it is another player's costume and member, and can only be looked at.
    static Handle<DeckCosSelectConfirmWindow> Create(Const::DeckCostumeRole type, CostumeUtil::Costume costume,
                                                     int mainCostumeElementId,
                                                     BaseCostumeIcon::Chara otherChara = nullptr);
    void Bind(Fields& f) override;

private:
    void OnSpecsButtonClicked();
    void OnOkButtonClicked();

    Handle<CostumeSlotSheet> sheet_;
    Handle<Node> okButton_;
    std::vector<std::string> titles_;

    CostumeUtil::Costume userCostume_;
    BaseCostumeIcon::Chara otherChara_;
};

/// One side of the before/after window.
class CostumeExchangePanel : public Component {
public:
    /// The lock was changed in the details popup.
    Action OnChangeCostumeLockStat;

    void SetData(Const::DeckCostumeRole type, CostumeUtil::Costume costume, int mainCostumeElementId);
    void OnSpecsButtonClick();

    void Bind(Fields& f) override;

private:
    void OnLockChanged();

    Handle<CostumeSlotSheet> sheet_;
    CostumeUtil::Costume data_;
};

/// Shows a slot before and after a change. Each use has a window of its own.
class CostumeExchangeWindow2 : public Orsol::UI::BaseDialog {
public:
    /// Runs before the window closes.
    Action onOkButtonClicked;
    Action OnChangeCostumeLockStat;

    static Handle<CostumeExchangeWindow2> CreateWindow();
    /// The ids are possession ids; 0 for an empty slot.
    void SetData(int beforeUserCostumeId, int afterUserCostumeId, Const::DeckCostumeRole type,
                 int mainCostumeElementId);

    void Bind(Fields& f) override;

private:
    void OnOkButtonClicked() { onOkButtonClicked(); }
    void OnLockChanged() { OnChangeCostumeLockStat(); }

    Handle<Node> goBeforeEmptyPanel_, goAfterEmptyPanel_;
    Handle<CostumeExchangePanel> beforeInfoPanel_, afterInfoPanel_;
};
