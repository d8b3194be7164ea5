/*
 * Filters and sorts a source list of costumes and shows one page of it at a time in a pool of
 * reusable icons. Opening the grid, choosing a sort and turning a page all end in ShowPage, which
 * refills the pool and puts the cursor back on the selected costume. Sorting has to come before
 * paging, because page numbers are positions in the sorted list. Icon taps pass through the grid
 * to its owner's callbacks. BaseCostumeList is such an owner: it turns those callbacks into
 * virtual methods and keeps its own sorted list and settings.
 */
#include "ui/costume/costume_list.h"

#include "data/chara_util.h"
#include "data/game_data.h"
#include "ui/costume/costume_sort_window.h"
#include "ui/costume/icons.h"
#include "ui/flows/popup_flows.h"
#include "ui/widgets/paging.h"

using CostumeUtil::Costume;
using CostumeUtil::Costumes;

ENGINE_COMPONENT(CostumeListContents);

void CostumeListContents::OnCreate() {
    pageControlScript_->SetOnPageChanged({this, &CostumeListContents::OnClickPageButton});
}

void CostumeListContents::Init(Costumes costumes, const CostumeSortSettings& settings) {
    Open(costumes, settings, GameData::userCostumeList, GameData::maxCostumeCount);
}

void CostumeListContents::Init(Costumes costumes, int maxCostumeCount, const CostumeSortSettings& settings) {
    Open(costumes, settings, costumes, maxCostumeCount);
}

void CostumeListContents::Open(Costumes costumes, const CostumeSortSettings& settings, Costumes counted, int maxCount) {
    // The pool only grows. After SetCountPerPage lowers the count, the surplus icons stay here and
    // SetIconData hides them. Each icon gets its listeners once, when it is made, so an
    // onLongTapped set after the first Init does not reach the existing icons.
    while (std::ssize(icons_) < countPerPage_) {
        const auto icon = icons_.emplace_back(CostumeIconA::Create(tIconList_));
        icon->onTapped = {this, &CostumeListContents::OnTapCostumeIcon};
        if (onLongTapped) icon->onLongTapped = {this, &CostumeListContents::OnLongTapCostumeIcon};
    }
    sortSettings_ = settings;
    srcCostumeList_ = costumes;
    countedList_ = counted;
    maxCostumeCount_ = maxCount;
    Sort();
    ShowCounter();
    // Runs after Sort, because PageOf searches the sorted list and the page control is given the
    // new item count before its index is read.
    ShowPage(ShowRequestCostume > 0 ? PageOf(ShowRequestCostume) : pageControlScript_->CurrentPageIndex);
}

void CostumeListContents::UpdateList() {
    Sort();
    // Page and counter are up to date before the owner hears of the new list, so a handler that
    // calls UpdateCurrentPage draws page 0. The icons are filled again after the handler, so marks
    // or a selection it changes show at once.
    currentPage_ = 0;
    ShowCounter();
    FinishUpdateList();
    ShowPage(0);
}

void CostumeListContents::Sort() {
    costumeList_ = CostumeUtil::SortCostumeList(srcCostumeList_, sortSettings_, PowerupBaseCostumeId);
    pageControlScript_->SetItemCount(costumeList_.size(), countPerPage_);
    if (goEmpty_) goEmpty_->SetActive(costumeList_.empty());
}

// With 24 icons to a page, position 23 is on page 0 and position 50 on page 2, since 50 / 24
// rounds down.
int CostumeListContents::PageOf(int possessionId) const {
    const auto found = std::ranges::find(costumeList_, possessionId, [](const Costume& c) { return c->possessionId; });
    return found == costumeList_.end() ? 0 : static_cast<int>(found - costumeList_.begin()) / countPerPage_;
}

// Sorts first, so the answer fits the current source and settings. This replaces the sorted list
// without redrawing the icons or calling onUpdateList.
int CostumeListContents::GetRequestCostumePage(int possessionId) {
    Sort();
    return PageOf(possessionId);
}

void CostumeListContents::ShowRequestCostumePage(int possessionId) { ShowPage(GetRequestCostumePage(possessionId)); }

void CostumeListContents::ShowCounter() {
    haveCountText_->text = std::to_string(countedList_.size());
    maxCountText_->text = std::to_string(maxCostumeCount_);
}

void CostumeListContents::ShowPage(int index) {
    pageControlScript_->CurrentPageIndex = currentPage_ = index;
    Setup();
}

// Until the first fill sets isCreated_, the sort button and page changes are ignored, so a page
// change reported during the first Open triggers no fill.
void CostumeListContents::Setup() {
    UpdateCurrentPage();
    isCreated_ = true;
}

void CostumeListContents::SetIconData(int pageIndex) {
    // Hidden first, because SetCursor only turns the cursor on and the selected costume may be on
    // another page.
    goCursor_->SetActive(false);
    for (int cell = 0; cell < std::ssize(icons_); ++cell) {
        // Page 2 with 24 per page starts at 48, so its cell 5 shows position 53. Cells past the
        // end of the list are hidden, and so are those for which GetUserChara finds no member.
        const int index = pageIndex * countPerPage_ + cell;
        const bool listed = cell < countPerPage_ && index >= 0 && index < costumeList_.size();
        const auto chara = listed ? CharaUtil::GetUserChara(costumeList_[index]->charaId) : nullptr;
        icons_[cell]->SetActive(static_cast<bool>(chara));
        if (chara) FillIcon(*icons_[cell], chara, costumeList_[index]);
    }
    SetCursor();
}

void CostumeListContents::FillIcon(CostumeIconA& icon, const BaseCostumeIcon::Chara& chara, const Costume& costume) {
    // Comes first, because SetData hides the guide label and the parameter line that the calls
    // below turn on again.
    icon.SetData(chara, costume);
    icon.ShowParam(GetShowParamType(sortSettings_.priority));
    constexpr int kGreyingStates = ShowMarkFlag::InDeck | ShowMarkFlag::Supporter | ShowMarkFlag::Locked;
    // Other bits of ShowUnselectFlag are dropped and grey nothing. Example: an in-team costume
    // ready for limit break has states 5. With ShowUnselectFlag 4 the obstacles are 4 and the icon
    // goes grey. If ShowMarkFlags is 5, the label is chosen from 4 alone and says in-team; if it
    // is 1, the obstacle has no mark to show, so states is used and the limit-break label appears.
    const int states = StatesOf(*costume), obstacles = states & ShowUnselectFlag & kGreyingStates;
    // Called with 0 as well, since the icon may still be grey from the costume it showed before.
    icon.SetUnselectableColor(obstacles);
    // Why a costume cannot be picked matters more than what it would be good for.
    ShowGuideMark(icon, ShowMarkFlags & (obstacles & ShowMarkFlags ? obstacles : states));
    icon.ShowRareMedal(ShowMarkFlags & ShowMarkFlag::RareMedal);
    icon.SetSelectedMark(CheckSell(costume->possessionId));
}

int CostumeListContents::StatesOf(const OrsolResponse::UserCostume& costume) const {
    // Looked up only for costumes of the same kind as the base. The base's extend count, not this
    // costume's, decides the ExtendCountUp bit below.
    const auto base =
        costume.costumeId == BaseCostumeId ? CostumeUtil::GetUserCostume(BaseCostumePossessionId) : nullptr;
    int states = ShowMarkFlag::None;
    // Level 50 of 50 with 1 of 4 limit breaks sets the bit; level 49, or 4 of 4, does not.
    if (costume.level >= costume.maxLevel && costume.limitbreakCount < costume.maxLimitbreakCount)
        states |= ShowMarkFlag::Limitbreak;
    if (base && base->extendCount < base->maxExtendCount) states |= ShowMarkFlag::ExtendCountUp;
    if (CostumeUtil::IsCostumeInDeck(costume.possessionId, CheckDeckId)) states |= ShowMarkFlag::InDeck;
    if (CostumeUtil::IsSupporterCostume(costume.possessionId)) states |= ShowMarkFlag::Supporter;
    if (costume.lockFlag == 1) states |= ShowMarkFlag::Locked;
    return states;
}

// The order of the tests is the ranking, as the icon shows one label. Nothing is switched off
// here, so SetData must have cleared the label before. RareMedal and Locked have no label and are
// passed over.
void CostumeListContents::ShowGuideMark(CostumeIconA& icon, int states) {
    if (states & ShowMarkFlag::Limitbreak)
        icon.ShowLimitbreakMark(true);
    else if (states & ShowMarkFlag::ExtendCountUp)
        icon.ShowSameAsBaseMark(true);
    else if (states & ShowMarkFlag::InDeck)
        icon.ShowInDeckMark(true);
    else if (states & ShowMarkFlag::Supporter)
        icon.ShowSupporterMark(true);
}

// Leaves the cursor as it is when no visible icon holds the selection; hiding it beforehand is up
// to the caller, as in SetIconData.
void CostumeListContents::SetCursor() {
    for (const auto& icon : icons_) {
        // A hidden icon still holds a costume of an earlier page.
        if (!icon->GetNode().IsActiveSelf() || icon->UserCostumeId() != SelectCostumePossessionId) continue;
        goCursor_->SetActive(true);
        return icon->ShowCursor(goCursor_);
    }
}

bool CostumeListContents::CheckSell(int possessionId) const {
    return std::ranges::count(SellCostumePossessionIdList, possessionId) > 0;
}

BaseCostumeIcon::ShowParamType CostumeListContents::GetShowParamType(Const::PriorityFlags priority) {
    using Key = Const::PriorityFlags;
    using Param = BaseCostumeIcon::ShowParamType;
    static constexpr std::pair<Key, Param> kParams[] = {{Key::TotalPower, Param::TotalPower},
                                                        {Key::Level, Param::Level},
                                                        {Key::HP, Param::HP},
                                                        {Key::ATK, Param::ATK},
                                                        {Key::SPD, Param::SPD},
                                                        {Key::Rarity, Param::Rarity},
                                                        {Key::Elements, Param::Element},
                                                        {Key::Character, Param::Chara},
                                                        {Key::Obtain, Param::ObtainOrder}};
    // Compared for equality, so a priority that combines several flags matches no entry and shows
    // no parameter.
    for (const auto& [key, param] : kParams)
        if (key == priority) return param;
    return Param::None;
}

// Lasts until the next fill, which goes back to the parameter of sortSettings_.
void CostumeListContents::ShowCostumeIconParam(Const::PriorityFlags priority) {
    for (const auto& icon : icons_) icon->ShowParam(GetShowParamType(priority));
}

void CostumeListContents::OnTapCostumeIcon(BaseCostumeIcon::Chara chara, Costume costume) {
    PlayOk();
    onTapped(std::move(chara), std::move(costume));
}

void CostumeListContents::OnLongTapCostumeIcon(BaseCostumeIcon::Chara chara, Costume costume) {
    PlayOk();
    onLongTapped(std::move(chara), std::move(costume));
}

void CostumeListContents::OnSortButtonClicked() {
    if (!isCreated_) return;
    // IsLimitbreak wins over a power-up base if both are set.
    const auto create = IsLimitbreak               ? CostumeSortWindow::CreateLimitbreakWindow
                        : PowerupBaseCostumeId < 1 ? CostumeSortWindow::CreateWindow
                                                   : CostumeSortWindow::CreatePowerupWindow;
    // The callback only stores the choice; UpdateList, handed to ShowThen, applies it.
    const auto dialog =
        create(sortSettings_, {this, [this](const CostumeSortSettings& chosen) { sortSettings_ = chosen; }});
    // Given the unfiltered source, so costumes hidden by the present filter are included.
    dialog->ShowOptionCounts(srcCostumeList_);
    ShowThen(dialog, {this, &CostumeListContents::UpdateList});
    PlayOk();
}

void CostumeListContents::OnClickPageButton(int index) {
    if (isCreated_) ShowPage(index);
}

void CostumeListContents::OnRemoveButtonClicked() {
    PlayOk();
    goCursor_->SetActive(true);
    PlaceCursor(goCursor_, tRemoveButtonCursorPos_);
    // Cleared before the callback, so the owner already reads no selection. The cursor stays on
    // the button until the next fill hides it.
    SelectCostumePossessionId = 0;
    onRemoveButtonClicked();
}

void CostumeListContents::Bind(Fields& f) {
    f("tIconList", tIconList_);
    f("haveCountText", haveCountText_);
    f("maxCountText", maxCountText_);
    f("goCursor", goCursor_);
    f.Optional("tRemoveButtonCursorPos", tRemoveButtonCursorPos_);
    f.Optional("goEmpty", goEmpty_);
    f("pageControlScript", pageControlScript_);
    f.Handler("OnSortButtonClicked", this, &CostumeListContents::OnSortButtonClicked);
    f.Handler("OnRemoveButtonClicked", this, &CostumeListContents::OnRemoveButtonClicked);
}

// The grid gets a long-press listener even where OnLongTapCostumeIcon is left empty, so a long
// press there does nothing instead of counting as a tap.
void BaseCostumeList::OnCreate() {
    costumeListContentsScript->onTapped = {this, &BaseCostumeList::OnTapCostumeIcon};
    costumeListContentsScript->onLongTapped = {this, &BaseCostumeList::OnLongTapCostumeIcon};
    costumeListContentsScript->onUpdateList = {this, &BaseCostumeList::OnUpdateList};
}

void BaseCostumeList::Init(Costumes costumes, const CostumeSortSettings& settings, int costumeId) {
    // Goes first, because Keep sets the grid's PowerupBaseCostumeId, which the grid's own sort
    // passes on.
    Keep(costumes, settings, costumeId);
    costumeListContentsScript->Init(costumes, settings);
}

void BaseCostumeList::Init(Costumes costumes, int maxCostumeCount, const CostumeSortSettings& settings, int costumeId) {
    Keep(costumes, settings, costumeId);
    costumeListContentsScript->Init(costumes, maxCostumeCount, settings);
}

void BaseCostumeList::Keep(Costumes costumes, const CostumeSortSettings& settings, int costumeId) {
    srcCostumeList = costumes;
    sortSettings = settings;
    // Init does not make the grid call onUpdateList, so the opening order is worked out here as
    // well.
    costumeList = CostumeUtil::SortCostumeList(costumes, settings, costumeId);
    costumeListContentsScript->PowerupBaseCostumeId = costumeId;
}

// srcCostumeList stays as it was, so it still holds what the filter hides.
void BaseCostumeList::OnUpdateList(Costumes costumes, const CostumeSortSettings& settings) {
    costumeList = costumes;
    sortSettings = settings;
}

void BaseCostumeList::Bind(Fields& f) { f("costumeListContentsScript", costumeListContentsScript); }
