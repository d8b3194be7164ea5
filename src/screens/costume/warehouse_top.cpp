/*
 * Runs the warehouse screen: it fetches the list, shows the bought places with the next offer
 * behind them, and answers the buttons of the rows. The list is kept in the static
 * Warehouse::warehouses, and replies to fetching, renaming and buying go through Show, which
 * replaces it and redraws. Storing, moving and listing send no request here but open the contents
 * scene with static arguments.
 */
#include "screens/costume/warehouse_top.h"

#include <regex>

#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "data/user_data_util.h"
#include "engine/ui/literal.h"
#include "net/collection_endpoints.h"
#include "net/request_chain.h"
#include "screens/costume/warehouse.h"
#include "ui/flows/popup_flows.h"
#include "ui/popups/confirm_dialog.h"
#include "ui/popups/text_windows.h"
#include "ui/popups/tutorial_dialog.h"

using Orsol::UI::ConfirmDialog;
using Mode = WarehouseArgments::Type;

ENGINE_COMPONENT(WarehouseTop);

namespace {

constexpr const char* kRenameTitle = "倉庫名変更";

bool IsBought(const Ref<OrsolResponse::Warehouse>& warehouse) { return warehouse->isCreated == 1; }

// The arguments are written after the push, so this works as long as the new scene does not read
// them within PushScene itself. `dest` stays 0 for a plain listing, which has no other end.
void OpenContents(Mode mode, int src, int dest = 0) {
    SceneControlHelper::PushScene(Kp::SceneID::WAREHOUSE);
    WarehouseArgments::type = mode;
    WarehouseArgments::srcNo = src;
    WarehouseArgments::destNo = dest;
}

}  // namespace

// Looks for two shapes: a plain opening tag in any letter case, and a size or color tag with a
// value that is followed by its closing tag, which \1 ties to the same word.
bool WarehouseTop::IsAllowedName(const std::string& name) {
    return !std::regex_search(name, std::regex("<(b|i|size|color)>", std::regex::icase)) &&
           !std::regex_search(name, std::regex(R"(<(size|color)=.*?>.*?</\1>)"));
}

void WarehouseTop::OnStart() {
    // The filler has to be in place before the request starts, because Show refreshes the list
    // through it.
    listContents_->FillWith<WarehouseListPanel>(this, [this](WarehouseListPanel& row, int index) { Fill(row, index); });
    listContents_->Clear();
    StartRoutine(GetWarehouseTop());
}

// A failed request leaves the list as OnStart cleared it. The help opens on each visit for as long
// as no entry is bought.
Routine WarehouseTop::GetWarehouseTop() {
    const Reply reply = co_await Request(NetworkAPI::GetWarehouseTop);
    if (!reply) co_return;
    Show(reply->warehouses);
    if (std::ranges::none_of(Warehouse::warehouses->list, IsBought))
        HelpPanel::ShowHelpPanel(HelpPanel::HelpID::Warehouse);
}

// A reply without a list redraws the one already stored, so there must be one by then.
void WarehouseTop::Show(const Ref<OrsolResponse::Warehouses>& warehouses) {
    if (warehouses) Warehouse::warehouses = warehouses;
    const auto& list = Warehouse::warehouses->list;
    // Counts the bought entries up to the first offer, which relies on the list holding the bought
    // ones first.
    const int bought = static_cast<int>(std::ranges::find_if_not(list, IsBought) - list.begin());
    // One row more than is bought, for the next offer: 3 bought of 10 give 4 rows, while 10 of 10
    // stay at 10.
    listContents_->Refresh(std::min(bought + 1, list.size()));
    haveCountText_->text = std::to_string(Warehouse::warehouses->count);
    maxCountText_->text = std::to_string(Warehouse::warehouses->maxCount);
}

void WarehouseTop::Fill(WarehouseListPanel& row, int index) {
    const Entry entry = Warehouse::warehouses->list[index];
    row.SetDataA(*entry, GameData::userData->rank, GameData::maxCostumeCount);
    row.onClickNameInputButton = {this, &WarehouseTop::OnClickNameInputButton};
    // Keeps the record rather than the number, since the purchase needs its price and name, and
    // still has them if the list is replaced meanwhile.
    row.onClickPurchaseButton = {this, [this, entry](int) { StartRoutine(Purchase(entry)); }};
    row.onClickStoreButton = {this, &WarehouseTop::OnClickStoreButton};
    row.onClickMoveButton = {this, &WarehouseTop::OnClickMoveButton};
    row.onClickListButton = {this, &WarehouseTop::OnClickListButton};
}

void WarehouseTop::OnClickNameInputButton(int no) {
    constexpr int kNameLimit = 12;
    const auto entry = TextInputWindow::CreateDialog(kRenameTitle, "倉庫名を入力してください", kNameLimit,
                                                     Warehouse::FindPlace(no)->name);
    // The text is read when the callback runs, not here, so it is what the player has typed by
    // then.
    ShowThen(entry, {this, [this, no, entry] { StartRoutine(SetWarehouseName(no, entry->GetText())); }});
}

// Takes the name by value, because the coroutine goes on after the caller's string is gone. An
// empty name ends it silently and a refused one brings up a message; neither is sent.
Routine WarehouseTop::SetWarehouseName(int no, std::string name) {
    if (name.empty()) co_return;
    if (!IsAllowedName(name))
        co_return ConfirmDialog::CreateOkDialog(kRenameTitle, "倉庫名に使用できない文字が\n含まれています。")->Show();
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::SetWarehouseName(no, name, done); });
    if (reply) Show(reply->warehouses);
}

Routine WarehouseTop::Purchase(Entry offer) {
    const auto question =
        ConfirmWarehousePurchaseWindow::CreateWindow(UserDataUtil::GetGemCount(), Warehouse::warehouses->count, *offer);
    const auto answer = co_await question->ShowAndWait();
    if (!answer.IsPositive()) co_return;
    // The gems are counted afresh after the answer. This is the test that labelled the OK button,
    // so with too few gems a positive answer leads to the shop and nothing is bought.
    if (UserDataUtil::GetGemCount() < offer->requireGem) {
        SceneControlHelper::PushScene(Kp::SceneID::SHOPGEMS);
        co_return;
    }
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::CreateWarehouse(offer->no, done); });
    if (!reply) co_return;
    Show(reply->warehouses);
    // Show has just stored the new list, so this finds the record as it is after the purchase; the
    // offer stands in when the lookup gives none.
    const Entry bought = Warehouse::FindPlace(offer->no);
    const auto name = engine::Literal((bought ? bought : offer)->name);
    ConfirmDialog::CreateOkDialog("倉庫購入", Format("<color=lime>{0}</color>を購入しました", name))->Show();
}

// The row pressed is the destination: choosing 1 on row 3 opens the contents with source 3's
// counterpart 1 and destination 3.
void WarehouseTop::OnClickStoreButton(int no) {
    const auto choice = SelectWarehouseDialog::CreateSrcWarehouseDialog(*Warehouse::FindPlace(no), Warehouse::Places());
    choice->onClickOkButton = {this, [no](int src) { OpenContents(Mode::Store, src, no); }};
    choice->Show();
}

// The row pressed is the source: choosing 1 on row 3 moves from 3 to 1.
void WarehouseTop::OnClickMoveButton(int no) {
    const auto choice =
        SelectWarehouseDialog::CreateDestWarehouseDialog(*Warehouse::FindPlace(no), Warehouse::Places());
    choice->onClickOkButton = {this, [no](int dest) { OpenContents(Mode::Move, no, dest); }};
    choice->Show();
}

void WarehouseTop::OnClickListButton(int no) { OpenContents(Mode::List, no); }

void WarehouseTop::Bind(Fields& f) {
    f("listContents", listContents_);
    f("haveCountText", haveCountText_);
    f("maxCountText", maxCountText_);
}
