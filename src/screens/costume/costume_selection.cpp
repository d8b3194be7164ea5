/*
 * Lets the player tick costumes in a paged list, up to a limit. Taps, lock changes and outside
 * callers go through Select, which filters the ticks, hands their ids to the grid, redraws the
 * page and calls ShowSelection. The cursor is separate: PointAt moves it and fills the info panel
 * without touching the ticks.
 */
#include "screens/costume/costume_selection.h"

#include "ui/costume/costume_specs_window.h"

std::vector<int> PossessionIds(const CostumeUtil::Costumes& costumes) {
    std::vector<int> ids;
    for (const auto& costume : costumes) ids.push_back(costume->possessionId);
    return ids;
}

// The list comes in by value, so the caller sees the removal only because copies of Costumes share
// their contents.
void RemoveCostumes(CostumeUtil::Costumes from, const std::vector<int>& possessionIds) {
    from.RemoveIf([&](const auto& costume) { return std::ranges::count(possessionIds, costume->possessionId) > 0; });
}

std::string CountOutOf(int count, int limit) {
    // Red from the limit on: 9 of 10 is plain, 10 of 10 is red.
    return count < limit ? Format("{0}/{1}", count, limit) : Format("<color=red>{0}</color>/{1}", count, limit);
}

void CostumeSelection::OnCreate() {
    BaseCostumeList::OnCreate();
    costumeInfoPanel->OnChangedCostumeLockStat = {this, &CostumeSelection::OnLockChanged};
}

void CostumeSelection::OnTapCostumeIcon(Chara, Costume costume) {
    PointAt(costume);
    if (!CanSelect(costume)) return;
    // A double click would take the tick off again.
    engine::Pointer::DropSecondClick();
    const int unticked =
        selectedCostumes.RemoveIf([&](const Costume& other) { return other->possessionId == costume->possessionId; });
    // A tap on a ticked costume has just removed it. Otherwise it is added if there is room; at
    // the limit the tap only moves the cursor.
    if (unticked == 0 && selectedCostumes.size() < MaxSelectable()) selectedCostumes.push_back(costume);
    Select(selectedCostumes);
}

void CostumeSelection::OnLongTapCostumeIcon(Chara chara, Costume costume) {
    const auto details = CostumeSpecsWindow::CreateSingleStatusWindow(chara, costume, false);
    details->onChangedCostumeLockStat = {this, &CostumeSelection::OnLockChanged};
    details->Show();
}

void CostumeSelection::OnUpdateList(Costumes costumes, const CostumeSortSettings& settings) {
    BaseCostumeList::OnUpdateList(costumes, settings);
    PointAt(nullptr);
}

void CostumeSelection::Select(const Costumes& costumes) {
    // Tested again on each call, so a costume that CanSelect has come to refuse loses its tick.
    selectedCostumes = costumes.Where([this](const Costume& costume) { return CanSelect(costume); });
    costumeListContentsScript->SellCostumePossessionIdList = PossessionIds(selectedCostumes);
    costumeListContentsScript->UpdateCurrentPage();
    ShowSelection();
}

void CostumeSelection::PointAt(const Costume& costume) {
    costumeListContentsScript->SelectCostumePossessionId = costume ? costume->possessionId : 0;
    costumeListContentsScript->SetCursor();
    costumeInfoPanel->SetData(costume);
}

void CostumeSelection::PointAtFirst() {
    // Pages count from 0: page 2 with 20 per page starts at index 40. If the list is shorter,
    // nothing is pointed at.
    const int first = costumeListContentsScript->CurrentPage() * costumeListContentsScript->CountPerPage();
    PointAt(first < costumeList.size() ? costumeList[first] : nullptr);
}

void CostumeSelection::OnLockChanged() {
    // The lock may have been changed in the details window, so the panel's button is refreshed
    // too.
    costumeInfoPanel->ChangeLockButtonImage();
    Select(selectedCostumes);
}

void CostumeSelection::Bind(Fields& f) {
    BaseCostumeList::Bind(f);
    f("costumeInfoPanel", costumeInfoPanel);
}
