/*
 * Fills the side menus' list panels, a page of slots at a time. PagedSelectList does the paging
 * and asks each list for its Count, for the Fill of one slot and for the name under the slots.
 * ShowPage redraws everything, so a list first updates its own data and selection and then calls
 * it. Two of the lists also poll the editor on each update and redraw when the selection or
 * contents differ from what they last showed.
 */
#include "screens/room/editor/side_lists.h"

#include "app/sound_helper.h"
#include "screens/room/editor/diorama_main.h"
#include "screens/room/editor/diorama_touch.h"
#include "screens/room/editor/object_icon.h"
#include "screens/room/editor/room_hud.h"
#include "ui/costume/costume_icon.h"

namespace Diorama {

ENGINE_COMPONENT(ViewItemList);
ENGINE_COMPONENT(ViewStaresBtn);
ENGINE_COMPONENT(ViewLoadingList);
ENGINE_COMPONENT(ViewLoadList);
ENGINE_COMPONENT_AS(CostumeChangeList, "DioramaCostumeChangeList");

void PagedSelectList::Bind(Fields& f) {
    DioramaSelectBase::Bind(f);
    f("slots", slots_);
    f("pageNoText", pageNoText_);
    f.Optional("objectNameText", objectNameText_);
    f("prevButton", prevButton_);
    f("nextButton", nextButton_);
    f("goSelectedMark", goSelectedMark_);
    f("emptyNotice", emptyNotice_);
    f.Handler("TurnPage", this, &PagedSelectList::Turn);
}

void PagedSelectList::ShowPage(int page) {
    // Rounds up, so a part-filled page counts: 13 entries on 6 slots give (13 + 5) / 6 = 3 pages.
    const int perPage = static_cast<int>(slots_.size()), pages = (Count() + perPage - 1) / perPage;
    // With 3 pages, a request for page 5 becomes 2. An empty list has 0 pages and the inner min
    // gives -1, so the max has to come last to bring it back to 0.
    page_ = std::max(0, std::min(page, pages - 1));
    pageNoText_->text = Format("{0} / {1}", page_ + 1, pages);
    prevButton_->SetActive(page_ > 0);
    nextButton_->SetActive(page_ + 1 < pages);
    emptyNotice_->SetActive(Count() == 0);
    if (objectNameText_) objectNameText_->text = ChosenName();

    // Hidden first, because the chosen entry may be on another page, and then no slot below brings
    // the mark back.
    goSelectedMark_->SetActive(false);
    int index = page_ * perPage;
    // Slots past the last entry are switched off, and Fill is not called for them, so it can index
    // its list directly.
    for (const auto& slot : slots_) {
        slot->SetActive(index < Count());
        if (index < Count() && Fill(*slot, index)) SetSelectedMark(goSelectedMark_, *slot);
        ++index;
    }
}

// The argument is a step and not a page number. ShowPage clamps the result, so a step past either
// end stays on the last valid page.
void PagedSelectList::Turn(int pages) {
    ShowPage(page_ + pages);
    PlayOk();
}

void ViewStaresBtn::SetData(int index, std::string name, Callback<int> action) {
    index_ = index;
    GetComponent<Button>()->SetLabel(std::move(name));
    clickedAction_ = std::move(action);
}

void ViewItemList::Bind(Fields& f) {
    PagedSelectList::Bind(f);
    f("heading", heading_);
}

// The order matters: Chosen reads the entries and the type, and Fill compares each index with
// chosen_ while the page is drawn. An unlisted choice (-1) opens the first page.
void ViewItemList::SetData(std::vector<Stare> entries, MenuType type) {
    staresList_ = std::move(entries);
    listType_ = type;
    heading_->text = type == MenuType::Pose ? "ポーズ" : type == MenuType::Face ? "表情" : "背景";
    chosen_ = Chosen();
    ShowPageOf(std::max(chosen_, 0));
}

// Redraws only when the choice has changed, and keeps the page that the player is on even if the
// new choice is on another.
void ViewItemList::OnUpdate() {
    const int chosen = Chosen();
    if (std::exchange(chosen_, chosen) != chosen) ShowPage(Page());
}

// Entries are matched by their number, not by their position: with numbers 1, 4 and 7, a current
// number of 4 gives index 1.
int ViewItemList::Chosen() const {
    const Item item = listType_ == MenuType::Bg ? Editor().BgData() : Editor().GetTarget();
    if (!item) return -1;
    const int no = listType_ == MenuType::Pose   ? item->MotionNo
                   : listType_ == MenuType::Face ? item->FacialNo
                                                 : item->Stares->no;
    // Without one from the list she has her usual one, which comes first.
    if (no == 0) return 0;
    const auto found = std::ranges::find(staresList_, no, [](const Stare& entry) { return entry->no; });
    return found == staresList_.end() ? -1 : static_cast<int>(found - staresList_.begin());
}

bool ViewItemList::Fill(Node& slot, int index) {
    slot.Get<ViewStaresBtn>()->SetData(index, staresList_[index]->name, {this, &ViewItemList::OnTapIcon});
    return index == chosen_;
}

void ViewItemList::OnTapIcon(int index) {
    const Stare entry = staresList_.at(index);
    // A background belongs to the room, so it needs no selected member. Poses and faces go to the
    // target below.
    if (listType_ == MenuType::Bg) return Editor().Add(entry);
    PlayOk();
    // The list is still there while it slides shut for another selection.
    const Item target = ViewMenu->CurrentListType() == listType_ ? Editor().GetTarget() : nullptr;
    if (target) listType_ == MenuType::Pose ? target->StartPose(entry) : target->StartFace(entry);
}

void ViewLoadingList::Bind(Fields& f) {
    PagedSelectList::Bind(f);
    f("removeButton", removeButton_);
    f.Handler("OnClickSelect", this, &ViewLoadingList::OnClickSelect);
}

// Opens the page that holds the selection, or the first page when the selection is not in the
// list. With nothing selected, the current page stays. Removing is possible only for a listed
// item.
void ViewLoadingList::SetData(std::vector<Item> items, MenuType) {
    loadDataList_ = std::move(items);
    selected_ = Editor().GetTarget();
    const auto found = std::ranges::find(loadDataList_, selected_);
    removeButton_->interactable = found != loadDataList_.end();
    if (selected_)
        ShowPageOf(found == loadDataList_.end() ? 0 : static_cast<int>(found - loadDataList_.begin()));
    else
        ShowPage(Page());
}

// SetData stores both the list and the selection compared here, so one change causes one redraw
// and not one on every update.
void ViewLoadingList::OnUpdate() {
    auto items = ViewMenu->GetSelectableLoadList();
    if (items != loadDataList_ || Editor().GetTarget() != selected_) SetData(std::move(items), MenuType::LoadList);
}

bool ViewLoadingList::Fill(Node& slot, int index) {
    const Item item = loadDataList_[index];
    const auto icon = slot.Get<ObjectIcon>();
    icon->SetData(item->Stares, item);
    // The callback holds the item itself and not its index, which may mean another item once the
    // list has changed.
    icon->onTapped = {this, [this, item] {
                          PlayOk();
                          Editor().Touch->SetActiveController(item->BaseController);
                      }};
    return item == selected_;
}

// Relies on selected_ being set. SetData disables removeButton_ whenever the selection is not in
// the list.
void ViewLoadingList::OnClickSelect() {
    PlayOk();
    Editor().Delete(selected_->BaseController, true);
}

void ViewLoadList::Bind(Fields& f) {
    PagedSelectList::Bind(f);
    f("goBaseOptionToggle", goBaseOptionToggle_);
    f.Handler("OnClickLoad", this, &ViewLoadList::OnClickLoad);
}

void ViewLoadList::OnCreate() {
    // Tab() goes by loadType_, so the page has to be stored before SelectTab changes it. Otherwise
    // the old tab's page would be written to the new tab.
    ListenToTabs(*goBaseOptionToggle_, loadType_, {this, [this](LoadType type) {
                                                       Tab().page = Page();
                                                       SelectTab(type);
                                                   }});
}

void ViewLoadList::SetData(std::vector<Stare> entries, MenuType) {
    // The tabs are built once, from the first entries given, and later calls ignore theirs. That
    // lets each tab keep its page and selection while the panel is closed.
    if (!tabs_) tabs_ = MakeRef<LoadTabs>(entries);
    SelectTab(loadType_);
}

void ViewLoadList::Hide() {
    Tab().page = Page();
    // Without this the top bar would go on counting the selected entry after the list has closed.
    Editor().ViewTop->WhiteCost = 0;
}

void ViewLoadList::SelectTab(LoadType type) {
    loadType_ = type;
    ShowPage(Tab().page);
    Editor().ViewTop->WhiteCost = Tab().SelectedCost();
}

bool ViewLoadList::Fill(Node& slot, int index) {
    const Stare entry = Tab().entries[index];
    const auto icon = slot.Get<ObjectIcon>();
    icon->SetData(entry);
    icon->onTapped = {this, [this, entry] {
                          PlayOk();
                          // The page is stored before SelectTab, which shows Tab().page and would
                          // otherwise jump back to the page stored earlier.
                          Tab().selected = entry;
                          Tab().page = Page();
                          SelectTab(loadType_);
                      }};
    return entry == Tab().selected;
}

void ViewLoadList::OnClickLoad() { Editor().Add(Tab().selected); }

void CostumeChangeList::Bind(Fields& f) {
    PagedSelectList::Bind(f);
    f.Handler("OnClickChangeCostume", this, &CostumeChangeList::OnClickChangeCostume);
}

// The entries passed in are not used: the outfits come from the selected member, so one must be
// selected. The chosen and the worn costume start out the same.
void CostumeChangeList::SetData(std::vector<Stare>, MenuType) {
    const Item target = Editor().GetTarget();
    costumes_ = target->ModelCostumeList;
    SelectedCostumeId = wearingCostumeId_ = target->CostumeId();
    ShowPageOf(IndexOf(wearingCostumeId_));
}

// Gives the size of the list when the id is missing. ChosenName tests for that, and ShowPage
// clamps it to the last page.
int CostumeChangeList::IndexOf(int costumeId) const {
    const auto found = std::ranges::find(costumes_, costumeId, [](const auto& costume) { return costume->costumeId; });
    return static_cast<int>(found - costumes_.begin());
}

std::string CostumeChangeList::ChosenName() const {
    const int index = IndexOf(SelectedCostumeId);
    return index < Count() ? costumes_[index]->name : "";
}

void CostumeChangeList::SetWearingCostumeId(int costumeId) {
    wearingCostumeId_ = costumeId;
    ShowPage(Page());
}

// Two marks are kept apart: the frame follows the tapped costume, and the wearing mark stays on
// the worn one until the change is confirmed.
bool CostumeChangeList::Fill(Node& slot, int index) {
    const int id = costumes_[index]->costumeId;
    const auto pick = [this, id] {
        PlayOk();
        SelectedCostumeId = id;
        ShowPage(Page());
        iconClickedAction_(id);
    };
    const auto icon = slot.Get<ModelCostumeIcon>();
    icon->SetData(id, {this, pick}, costumes_[index]->costumeIcon);
    icon->ShowWearingMark(id == wearingCostumeId_);
    return id == SelectedCostumeId;
}

void CostumeChangeList::OnClickChangeCostume() {
    // The panel stays visible while it slides shut, but the menu's type is None from the start of
    // that slide, so a late press does nothing.
    if (ViewMenu->CurrentListType() != MenuType::Costume) return;
    PlayOk();
    SetWearingCostumeId(SelectedCostumeId);
    // The wearing mark has already moved; the change itself runs as a routine on the editor, not
    // on this panel.
    Editor().StartRoutine(Editor().ChangeCostume(SelectedCostumeId));
}

}  // namespace Diorama
