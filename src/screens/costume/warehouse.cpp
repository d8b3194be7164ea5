/*
 * Shows the costumes of one place and moves chosen ones to another, where place 0 is the player's
 * costume box. OnStart finds both places by the numbers handed over and starts GetCostumeList,
 * which takes the box from memory and asks the server for a warehouse. A move runs from
 * ShowConfirmWindow into MoveCostume, which adjusts counts and lists after the server agrees.
 * Warehouse records are shared through the static warehouses, so a changed count shows wherever
 * they are used.
 */
#include "screens/costume/warehouse.h"

#include "app/now_loading.h"
#include "app/sound_helper.h"
#include "data/game_data.h"
#include "data/hand_over.h"
#include "engine/ui/literal.h"
#include "net/collection_endpoints.h"
#include "net/request_chain.h"
#include "screens/costume/confirm_windows.h"
#include "ui/navigation/header_ui.h"

using Args = WarehouseArgments;

ENGINE_COMPONENT(Warehouse);
DEFINE_HAND_OVER(WarehouseArgments::type);
DEFINE_HAND_OVER(WarehouseArgments::srcNo);
DEFINE_HAND_OVER(WarehouseArgments::destNo);
DEFINE_RESETTABLE(Warehouse::warehouses, MakeRef<OrsolResponse::Warehouses>());

RefList<OrsolResponse::Warehouse> Warehouse::Places() {
    // The box gets a new record on each call, with its count taken from the current costume list.
    // The warehouses are added as the shared records themselves, so changing one found here
    // changes it for all holders.
    RefList<OrsolResponse::Warehouse> places;
    *places.AddNew() = {.name = "戦衣一覧",
                        .count = GameData::userCostumeList.size(),
                        .capacity = GameData::maxCostumeCount,
                        .isCreated = 1};
    for (const auto& warehouse : warehouses->list) places.push_back(warehouse);
    return places;
}

// Null when no place has the number; OnStart puts an empty record in its stead.
Warehouse::Place Warehouse::FindPlace(int no) {
    return Places().Find([no](const Place& place) { return place->no == no; });
}

// The room left at the destination, up to the general limit. With capacity 100 and 97 stored it is
// 3; with 103 stored it is 0, not negative. Needs dest_, so it cannot be asked before OnStart has
// set it.
int Warehouse::MaxSelectable() const {
    return static_cast<int>(
        std::clamp<std::int64_t>(std::int64_t{dest_->capacity} - dest_->count, 0, Const::MaxSelectableCostumeCount));
}

void Warehouse::OnStart() {
    // One that the server no longer lists has room for nothing.
    const auto find = [](int no) {
        const Place place = FindPlace(no);
        return place ? place : MakeRef<OrsolResponse::Warehouse>(OrsolResponse::Warehouse{.no = no});
    };
    src_ = find(Args::srcNo);
    dest_ = find(Args::destNo);
    settingDataType = CostumeSortSettingData::DataType::Warehouse;
    costumeListContentsScript->ShowMarkFlags = Mark::InDeck | Mark::Supporter;
    costumeListContentsScript->ShowUnselectFlag = Mark::InDeck | Mark::Supporter;
    HeaderUI::GetComponent()->SetSceneTitle(engine::Literal(src_->name));
    goMoveControls_->SetActive(Args::type != Args::Type::List);
    goListNote_->SetActive(Args::type == Args::Type::List);
    warehouseNameText_->text = dest_->name;
    moveButtonLabel_->text = Args::type == Args::Type::Store ? "保管" : "移動";
    ShowSelection();
    // Not awaited: the scene is already set up with nothing chosen while the costumes may still be
    // on their way.
    StartRoutine(GetCostumeList());
}

Routine Warehouse::GetCostumeList() {
    if (src_->no == 0) co_return SetCostumeDataToList(GameData::userCostumeList);
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::GetCostumeList(src_->no, done); });
    // If the request fails or brings no costume data, the list is left unfilled.
    if (reply && reply->userCostumeData) SetCostumeDataToList(reply->userCostumeData->userCostumeList);
}

// Serves the first load and the reload after a move. The selection is emptied because it may still
// name costumes that have just left.
void Warehouse::SetCostumeDataToList(Costumes costumes) {
    Init(costumes, src_->capacity, GameData::warehouseSortSettings);
    PointAtFirst();
    Select({});
}

void Warehouse::OnUpdateList(Costumes costumes, const CostumeSortSettings& settings) {
    CostumeSelection::OnUpdateList(costumes, settings);
    // SetCostumeDataToList reads these again, so the player's order survives a move.
    GameData::warehouseSortSettings = settings;
    PointAtFirst();
}

// A mere list refuses every costume; otherwise the costume must be idle.
bool Warehouse::CanSelect(const Costume& costume) const {
    return Args::type != Args::Type::List && CostumeUtil::IsIdle(costume);
}

void Warehouse::ShowSelection() {
    const int count = selectedCostumes.size();
    // Counts the chosen costumes as if already moved: 97 stored and 2 chosen show 99 out of 100,
    // and the line below shows 2 out of 3.
    storegeCountText_->text = CountOutOf(dest_->count + count, dest_->capacity);
    selectedCountText_->text = CountOutOf(count, MaxSelectable());
    moveButton_->interactable = count > 0;
}

void Warehouse::OnClickResetButton() {
    PlayOk();
    Select({});
}

Routine Warehouse::ShowConfirmWindow() {
    PlayOk();
    // A copy, since the selection can change while the window waits for an answer, and the move
    // must take what was confirmed.
    const Costumes moved = selectedCostumes.Copy();
    const auto question = CostumeMoveConfirmWindow::CreateWindow();
    question->SetText(Args::type == Args::Type::Store ? "保管戦衣確認" : "移動戦衣確認", dest_->name, src_->count,
                      dest_->count, moved.size());
    question->CreateCostumeIcons(moved);
    const auto answer = co_await question->ShowAndWait();
    if (answer.IsPositive()) co_await MoveCostume(moved);
}

// Takes its list by value, so the coroutine owns it across the waits.
Routine Warehouse::MoveCostume(Costumes moved) {
    // Lasts until the routine ends, on the early returns too, and so also covers the refresh
    // below.
    NowLoading::Guard loading;
    const auto ids = PossessionIds(moved);
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::MoveCostumes(dest_->no, ids, done); });
    if (!reply) co_return;

    // Reached only after the server has agreed; a failed request leaves counts and lists alone.
    src_->count -= moved.size();
    dest_->count += moved.size();
    RemoveCostumes(srcCostumeList, ids);
    // Costumes that enter the box must join the player's own list at once, since the box is
    // counted and shown from it.
    if (dest_->no == 0)
        for (const auto& costume : moved) GameData::userCostumeList.push_back(costume);
    SetCostumeDataToList(srcCostumeList);
    // Between two warehouses the box is untouched, so there is nothing of the player's to refresh.
    if (src_->no != 0 && dest_->no != 0) co_return;

    co_await RefreshCostumes();
    // The box has new records now, and a lock must reach those.
    if (src_->no == 0) SetCostumeDataToList(GameData::userCostumeList);
}

void Warehouse::Bind(Fields& f) {
    CostumeSelection::Bind(f);
    f("goMoveControls", goMoveControls_);
    f("goListNote", goListNote_);
    f("warehouseNameText", warehouseNameText_);
    f("storegeCountText", storegeCountText_);
    f("selectedCountText", selectedCountText_);
    f("moveButtonLabel", moveButtonLabel_);
    f("moveButton", moveButton_);
    // The move button only opens the question; MoveCostume runs from there on a positive answer.
    f.Handler("OnClickMoveButton", this, &Warehouse::ShowConfirmWindow);
    f.Handler("OnClickResetButton", this, &Warehouse::OnClickResetButton);
}
