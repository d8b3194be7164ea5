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

void OpenContents(Mode mode, const OrsolResponse::Warehouse& src, const OrsolResponse::Warehouse& dest = {}) {
    SceneControlHelper::PushScene(Kp::SceneID::WAREHOUSE);
    WarehouseArgments::type = mode;
    WarehouseArgments::src = src;
    WarehouseArgments::dest = dest;
}

}  // namespace

bool WarehouseTop::IsAllowedName(const std::string& name) {
    return !std::regex_search(name, std::regex("<(b|i|size|color)>", std::regex::icase)) &&
           !std::regex_search(name, std::regex(R"(<(size|color)=.*?>.*?</\1>)"));
}

void WarehouseTop::OnStart() {
    listContents_->FillWith<WarehouseListPanel>(this, [this](WarehouseListPanel& row, int index) { Fill(row, index); });
    listContents_->Clear();
    StartRoutine(GetWarehouseTop());
}

Routine WarehouseTop::GetWarehouseTop() {
    const Reply reply = co_await Request(NetworkAPI::GetWarehouseTop);
    if (!reply) co_return;
    Show(reply->warehouses);
    if (std::ranges::none_of(warehouses_->list, IsBought)) HelpPanel::ShowHelpPanel(HelpPanel::HelpID::Warehouse);
}

void WarehouseTop::Show(const Ref<OrsolResponse::Warehouses>& warehouses) {
    if (warehouses) warehouses_ = warehouses;
    const auto& list = warehouses_->list;
    const int bought = static_cast<int>(std::ranges::find_if_not(list, IsBought) - list.begin());
    listContents_->Refresh(std::min(bought + 1, list.size()));
    haveCountText_->text = std::to_string(warehouses_->count);
    maxCountText_->text = std::to_string(warehouses_->maxCount);
}

void WarehouseTop::Fill(WarehouseListPanel& row, int index) {
    const Entry entry = warehouses_->list[index];
    row.SetDataA(*entry, GameData::userData->rank, GameData::maxCostumeCount);
    row.onClickNameInputButton = {this, &WarehouseTop::OnClickNameInputButton};
    row.onClickPurchaseButton = {this, [this, entry](int) { StartRoutine(Purchase(entry)); }};
    row.onClickStoreButton = {this, &WarehouseTop::OnClickStoreButton};
    row.onClickMoveButton = {this, &WarehouseTop::OnClickMoveButton};
    row.onClickListButton = {this, &WarehouseTop::OnClickListButton};
}

RefList<OrsolResponse::Warehouse> WarehouseTop::Places() const {
    RefList<OrsolResponse::Warehouse> places;
    *places.AddNew() = {.name = "戦衣一覧",
                        .count = GameData::userCostumeList.size(),
                        .capacity = GameData::maxCostumeCount,
                        .isCreated = 1};
    for (const auto& warehouse : warehouses_->list) places.push_back(warehouse);
    return places;
}

WarehouseTop::Entry WarehouseTop::Place(int no) const {
    return Places().Find([no](const Entry& place) { return place->no == no; });
}

void WarehouseTop::OnClickNameInputButton(int no) {
    constexpr int kNameLimit = 12;
    const auto entry =
        TextInputWindow::CreateDialog(kRenameTitle, "倉庫名を入力してください", kNameLimit, Place(no)->name);
    ShowThen(entry, {this, [this, no, entry] { StartRoutine(SetWarehouseName(no, entry->GetText())); }});
}

Routine WarehouseTop::SetWarehouseName(int no, std::string name) {
    if (name.empty()) co_return;
    if (!IsAllowedName(name))
        co_return ConfirmDialog::CreateOkDialog(kRenameTitle, "倉庫名に使用できない文字が\n含まれています。")->Show();
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::SetWarehouseName(no, name, done); });
    if (reply) Show(reply->warehouses);
}

Routine WarehouseTop::Purchase(Entry offer) {
    const auto question =
        ConfirmWarehousePurchaseWindow::CreateWindow(UserDataUtil::GetGemCount(), warehouses_->count, *offer);
    const auto answer = co_await question->ShowAndWait();
    if (!answer.IsPositive()) co_return;
    if (UserDataUtil::GetGemCount() < offer->requireGem) {
        SceneControlHelper::PushScene(Kp::SceneID::SHOPGEMS);
        co_return;
    }
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::CreateWarehouse(offer->no, done); });
    if (!reply) co_return;
    Show(reply->warehouses);
    const Entry bought = Place(offer->no);
    const auto name = engine::Literal((bought ? bought : offer)->name);
    ConfirmDialog::CreateOkDialog("倉庫購入", Format("<color=lime>{0}</color>を購入しました", name))->Show();
}

void WarehouseTop::OnClickStoreButton(int no) {
    const auto choice = SelectWarehouseDialog::CreateSrcWarehouseDialog(*Place(no), Places());
    choice->onClickOkButton = {this, [this, no](int src) { OpenContents(Mode::Store, *Place(src), *Place(no)); }};
    choice->Show();
}

void WarehouseTop::OnClickMoveButton(int no) {
    const auto choice = SelectWarehouseDialog::CreateDestWarehouseDialog(*Place(no), Places());
    choice->onClickOkButton = {this, [this, no](int dest) { OpenContents(Mode::Move, *Place(no), *Place(dest)); }};
    choice->Show();
}

void WarehouseTop::OnClickListButton(int no) { OpenContents(Mode::List, *Place(no)); }

void WarehouseTop::Bind(Fields& f) {
    f("listContents", listContents_);
    f("haveCountText", haveCountText_);
    f("maxCountText", maxCountText_);
}
