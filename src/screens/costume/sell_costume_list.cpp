/*
 * Lets the player choose costumes, shows what they would bring and sells them after a
 * confirmation. The choice lives in the inherited selectedCostumes, which both the totals and the
 * sale read. A successful sale first brings gold, medals and GameData::userCostumeList up to date
 * and then fills the list from it again. Sort settings and bulk sale conditions are kept in
 * GameData, not in the component.
 */
#include "screens/costume/sell_costume_list.h"

#include "app/sound_helper.h"
#include "data/game_data.h"
#include "data/item_util.h"
#include "data/user_data_util.h"
#include "net/collection_endpoints.h"
#include "net/request_chain.h"
#include "screens/costume/condition_windows.h"
#include "screens/costume/confirm_windows.h"

using orsol::SoundHelper;

ENGINE_COMPONENT(SellCostumeList);

namespace {

constexpr int kRareMedal = static_cast<int>(Const::ItemID::RareMedal);

}  // namespace

void SellCostumeList::OnStart() {
    settingDataType = CostumeSortSettingData::DataType::Sell;
    // Locked is among the flags that bar selection but has no mark here; RareMedal is a mark and
    // bars nothing.
    costumeListContentsScript->ShowUnselectFlag = Mark::InDeck | Mark::Supporter | Mark::Locked;
    costumeListContentsScript->ShowMarkFlags = Mark::InDeck | Mark::Supporter | Mark::RareMedal;
    Init(GameData::userCostumeList, GameData::sellCostumeSortSettings);
    PointAtFirst();
    ShowSelection();
}

void SellCostumeList::OnUpdateList(Costumes costumes, const CostumeSortSettings& settings) {
    CostumeSelection::OnUpdateList(costumes, settings);
    // The sale fills the list again with these settings, so without this line it would fall back
    // to an earlier order.
    GameData::sellCostumeSortSettings = settings;
}

void SellCostumeList::ShowSelection() {
    const int count = selectedCostumes.size(), limit = MaxSelectable();
    const Proceeds proceeds(selectedCostumes);
    // The count turns red on reaching the limit, not on passing it: with a limit of 10, 9 is plain
    // and 10 is red.
    selectCountText_->text =
        count < limit ? CountOutOf(count, limit) : Format("<color=red>{0}</color>/<size=16>{1}</size>", count, limit);
    priceText_->text = Format(Const::GoldTextFormat, proceeds.gold);
    medalText_->text = std::to_string(proceeds.medals);
    haveMedalText_->text = std::to_string(ItemUtil::GetUserItemCount(kRareMedal));
    sellButton_->interactable = count > 0;
}

void SellCostumeList::OnResetButtonClicked() {
    Select({});
    PlayOk();
}

// Nothing held locally changes until the server has accepted the sale; a refusal or a failed
// request ends the routine before that.
Routine SellCostumeList::OnSellButtonClicked() {
    // Taken before the first wait, so the request and the later removal name the same costumes
    // even if the selection changes meanwhile. It lives in the coroutine, which keeps the
    // reference in the request's lambda valid.
    const auto sold = PossessionIds(selectedCostumes);
    const auto question = CostumeSellConfirmWindow::CreateWindow();
    question->SetData(selectedCostumes, GameData::userData->gold, ItemUtil::GetUserItemCount(kRareMedal));
    PlayOk();
    const auto answer = co_await question->ShowAndWait();
    if (!answer.IsPositive()) co_return;
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::SellCostumes(sold, done); });
    if (!reply) co_return;

    UserDataUtil::TakeGold(reply->userData);
    // The reply may leave the medals out; the count held then stays as it was.
    if (const auto medals = reply->userItemList.Find([](const auto& item) { return item->itemId == kRareMedal; }))
        ItemUtil::UpdateItem(medals);
    // Must come before Init, which would otherwise list the sold costumes again.
    RemoveCostumes(GameData::userCostumeList, sold);
    Init(GameData::userCostumeList, GameData::sellCostumeSortSettings);
    PointAtFirst();
    Select({});
    SoundHelper::PlaySe(SoundHelper::SeID::CostumeSell);
}

void SellCostumeList::OnMultipleSellButtonClicked() {
    // Captures this by value because it can run after the method has returned. The settings are
    // stored first, so the window opens with them next time. The costumes are picked from
    // costumeList, the inherited list, and not straight from the player's box.
    const auto select = [this](MultipleSellSettings chosen) {
        GameData::multipleSellSettings = chosen;
        Select(CostumeUtil::MultipleSellCostumeList(costumeList, chosen));
    };
    MultipleSellSettingWindow::CreateWindow(GameData::multipleSellSettings, {this, select})->Show();
    PlayOk();
}

void SellCostumeList::Bind(Fields& f) {
    CostumeSelection::Bind(f);
    f("haveMedalText", haveMedalText_);
    f("priceText", priceText_);
    f("medalText", medalText_);
    f("selectCountText", selectCountText_);
    f("sellButton", sellButton_);
    f.Handler("OnResetButtonClicked", this, &SellCostumeList::OnResetButtonClicked);
    f.Handler("OnSellButtonClicked", this, &SellCostumeList::OnSellButtonClicked);
    f.Handler("OnMultipleSellButtonClicked", this, &SellCostumeList::OnMultipleSellButtonClicked);
}
