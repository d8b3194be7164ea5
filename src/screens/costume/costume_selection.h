#pragma once

#include "engine/ui/ui.h"
#include "ui/costume/costume_list.h"
#include "ui/costume/costume_panels.h"

std::vector<int> PossessionIds(const CostumeUtil::Costumes& costumes);
/// Takes costumes out of that list, and so out of every list that shares it.
void RemoveCostumes(CostumeUtil::Costumes from, const std::vector<int>& possessionIds);
/// "3/20", with the count in red once it has reached the limit.
std::string CountOutOf(int count, int limit);

/// Base of the screens on which several costumes are ticked in a grid, beside an info block.
class CostumeSelection : public BaseCostumeList {
public:
    void Bind(Fields& f) override;

protected:
    using Chara = BaseCostumeIcon::Chara;
    using Costume = CostumeUtil::Costume;
    using Costumes = CostumeUtil::Costumes;
    using Mark = CostumeListContents::ShowMarkFlag;

    void OnCreate() override;
    void OnTapCostumeIcon(Chara chara, Costume costume) override;
    void OnLongTapCostumeIcon(Chara chara, Costume costume) override;
    void OnUpdateList(Costumes costumes, const CostumeSortSettings& settings) override;

    virtual bool CanSelect(const Costume& costume) const { return CostumeUtil::IsExpendable(costume); }
    virtual int MaxSelectable() const { return Const::MaxSelectableCostumeCount; }
    /// Brings the screen's sums and buttons in line with `selectedCostumes`.
    virtual void ShowSelection() = 0;

    /// Replaces the selection, leaving out what cannot be selected, and redraws.
    void Select(const Costumes& costumes);
    /// Moves the cursor and the info block; an absent costume clears them.
    void PointAt(const Costume& costume);
    /// To the first costume of the page.
    void PointAtFirst();

    Handle<CostumeInfoPanel2> costumeInfoPanel;
    /// In the order chosen.
    Costumes selectedCostumes = kEmptyList;

private:
    void OnLockChanged();
};
