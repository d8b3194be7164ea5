#pragma once

#include "data/costume_util.h"
#include "ui/costume/costume_icon.h"
#include "ui/popups/base_dialog.h"

/// Puts an owned costume's icon into the next cell of a grid whose cells are smaller than an icon.
Handle<CostumeIconA> AddSmallIcon(const Handle<Node>& grid, const CostumeUtil::Costume& costume);

/// Base of the popups that show costumes for a last look before they leave the box. The layout has room for one row of
/// icons; the window grows by the others.
class CostumeConfirmWindow : public Orsol::UI::BaseDialog {
public:
    void CreateCostumeIcons(const CostumeUtil::Costumes& costumes);
    void SetWindowSize(int iconCount);
    void Bind(Fields& f) override;

protected:
    void Prepare(const std::string& title);

private:
    Handle<engine::GridLayout> grid_;
};

class CostumePowerupConfirmWindow : public CostumeConfirmWindow {
public:
    static Handle<CostumePowerupConfirmWindow> CreateWindow(const CostumeUtil::Costumes& materials);
    void Bind(Fields& f) override;

private:
    Handle<Text> confirmText_, warningText_;
};

class CostumeSellConfirmWindow : public CostumeConfirmWindow {
public:
    static Handle<CostumeSellConfirmWindow> CreateWindow();
    void SetData(const CostumeUtil::Costumes& costumes, int currentGold, int currentMedals);
    void Bind(Fields& f) override;

private:
    Handle<Text> warningText_, currentGoldText_, afterGoldText_, currentMedalText_, afterMedalText_;
};

class CostumeMoveConfirmWindow : public CostumeConfirmWindow {
public:
    static Handle<CostumeMoveConfirmWindow> CreateWindow();
    void SetText(const std::string& title, const std::string& destName, int srcCount, int destCount, int movedCount);
    void Bind(Fields& f) override;

private:
    Handle<Text> confirmText_, srcCountText_, destCountText_;
};

/// What a sale brings.
struct Proceeds {
    explicit Proceeds(const CostumeUtil::Costumes& costumes);
    std::int64_t gold = 0, medals = 0;
};
