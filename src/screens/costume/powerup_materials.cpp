/*
 * Lets the player choose what to spend on a power-up, either costumes from a grid or items from a
 * list, and previews the gain. Each change goes through Select to ShowSelection, which keeps the
 * two kinds apart, works out the preview and updates the panel and buttons. OK asks the server for
 * its own preview and only then stores the choice in CostumePowerupArgments for the confirm scene.
 * On return, OnStart rebuilds the choice from those arguments, matched against what is still
 * owned.
 */
#include "screens/costume/powerup_materials.h"

#include "data/chara_util.h"
#include "data/game_data.h"
#include "net/collection_endpoints.h"
#include "net/request_chain.h"
#include "screens/costume/condition_windows.h"
#include "screens/costume/growth_scenes.h"
#include "ui/flows/popup_flows.h"
#include "ui/navigation/scene_links.h"
#include "ui/popups/confirm_dialog.h"

using Args = CostumePowerupArgments;

ENGINE_COMPONENT(CostumePowerupConfirmExpPanel);
ENGINE_COMPONENT(CostumePowerupMaterials);

// Must run before SetData, which dereferences the costume kept here. The gold is a snapshot used
// for colouring the price.
void CostumePowerupConfirmExpPanel::Init(CostumeUtil::Costume costume, int haveGold) {
    baseCostume_ = std::move(costume);
    haveGold_ = haveGold;
    beforeExtendCountText_->text = std::to_string(baseCostume_->extendCount);
}

void CostumePowerupConfirmExpPanel::SetData(const Powerup::Preview& preview) {
    const auto& base = *baseCostume_;
    // Values that the power-up changes are coloured; unchanged ones stay plain.
    const auto marked = [](int after, int before) {
        return after == before ? std::to_string(after) : Format("<color=#FF00B4EC>{0}</color>", after);
    };
    // Both bounds are running totals of experience, like the costume's own exp. They belong to the
    // level reached, not to the present one, so the bar shows progress inside the new level.
    const int from = CostumeUtil::GetRequireExp(base.levelGroupId, preview.afterLevel);
    const int to = CostumeUtil::GetNextLevelRequireExp(base.levelGroupId, preview.afterLevel);
    // The sum is widened to 64 bits before adding, so a large gain cannot overflow an int.
    const std::int64_t exp = std::int64_t{base.exp} + preview.addExp;
    // At the cap, or where the table has no higher total for a next level, nothing remains and the
    // bar is full. This also keeps an empty span away from LevelProgress.
    const bool capped = preview.afterLevel >= base.maxLevel || to <= from;
    // With bounds 1000 and 1500, exp 900 and a gain of 300, the total is 1200 and 300 remain.
    ramainExpText_->text = Format("<size=12>あと</size> {0}", capped ? 0 : to - exp);
    frontExpBar_->fillAmount = capped ? 1 : LevelProgress(exp, from, to);

    getExpText_->text = std::to_string(preview.addExp);
    levelText_->text =
        Format("Lv.{0} → {1}<size=12>/{2}</size>", base.level, marked(preview.afterLevel, base.level), base.maxLevel);
    const auto gold = Format(Const::GoldTextFormat, preview.useGold);
    useGoldText_->text = haveGold_ < preview.useGold ? Format("<color=red>{0}</color>", gold) : gold;
    selectCountText_->text = CountOutOf(preview.selectMaterialCount, Const::MaxSelectableCostumeCount);
    afterExtendCountText_->text = marked(preview.afterExtendCount, base.extendCount);
}

void CostumePowerupConfirmExpPanel::Bind(Fields& f) {
    f("getExpText", getExpText_);
    f("levelText", levelText_);
    f("useGoldText", useGoldText_);
    f("selectCountText", selectCountText_);
    f("ramainExpText", ramainExpText_);
    f("beforeExtendCountText", beforeExtendCountText_);
    f("afterExtendCountText", afterExtendCountText_);
    f("frontExpBar", frontExpBar_);
}

void CostumePowerupMaterials::OnStart() {
    powerupCostume_ = TargetOrReturn(Args::powerupCostume ? Args::powerupCostume->possessionId : 0);
    if (!powerupCostume_) return;
    Args::powerupCostume = powerupCostume_;
    // The panel, grid and item list are set up before Select, because the redraw it triggers uses
    // all three.
    expPanel_->Init(powerupCostume_, GameData::userData->gold);
    BuildGrid();
    BuildItemList();

    // The box may have been fetched again since these were chosen.
    Costumes chosen = kEmptyList;
    for (const int id : PossessionIds(Args::powerupMaterialCostumes)) chosen.push_back(CostumeUtil::GetUserCostume(id));
    // Costumes no longer owned or expendable drop out here. If none are left, the item counts
    // restored by BuildItemList survive, since ShowSelection clears them only in favour of
    // costumes.
    Select(chosen);
    // Opens the view that holds a choice; with nothing chosen, the one last looked at.
    SetSelectMaterialType(!selectedCostumes.empty()                 ? SelectMaterialType::Costume
                          : Powerup::TotalCount(materialItems_) > 0 ? SelectMaterialType::Item
                                                                    : Args::firstViewType);
}

// The grid's flags, base costume and page request are set before Init hands it the list. The
// target itself is filtered out, so it cannot be its own material.
void CostumePowerupMaterials::BuildGrid() {
    CostumeListContents& grid = *costumeListContentsScript;
    grid.ShowUnselectFlag = Mark::InDeck | Mark::Supporter | Mark::Locked;
    grid.ShowMarkFlags = Mark::ExtendCountUp | Mark::InDeck | Mark::Supporter;
    grid.BaseCostumeId = powerupCostume_->costumeId;
    grid.BaseCostumePossessionId = powerupCostume_->possessionId;
    grid.ShowRequestCostume = Args::costumeListRequestPageUserCostumeId;
    // Here a hold has no meaning of its own, so a slow click chooses too.
    grid.onLongTapped = nullptr;
    Init(GameData::userCostumeList.Where([this](const Costume& costume) { return costume != powerupCostume_; }),
         GameData::powerupCostumeMaterialsSortSettings, powerupCostume_->costumeId);
}

void CostumePowerupMaterials::BuildItemList() {
    const auto items = Powerup::ListMaterialItems(powerupCostume_);
    for (const auto& item : items) {
        const int* chosen = Args::powerupMaterialItems.Find(item->itemId);
        // The bag may have shrunk since the choice: 5 chosen with 3 left becomes 3. Items not
        // chosen before start at 0, so each listed item has an entry.
        materialItems_[item->itemId] = chosen ? std::min(*chosen, item->count) : 0;
    }
    const auto describe = [this](CostumePowerupItemPanel::Item item) {
        itemInfoPanel_->SetData(item->icon, item->name, item->text);
    };
    // Initialize fills the panels and picks the page, so the callbacks and the requested item must
    // be set before it.
    itemListContents_->onItemPanelTapped = {this, describe};
    itemListContents_->onPanelButtonClicked = {this, &CostumePowerupMaterials::OnItemPanelBittonClocked};
    itemListContents_->RequestPageItem = Args::itemListRequestPageItemId;
    itemListContents_->Initialize(items);
}

void CostumePowerupMaterials::SetSelectMaterialType(SelectMaterialType type) {
    goCostumeView_->SetActive(type == SelectMaterialType::Costume);
    goItemView_->SetActive(type == SelectMaterialType::Item);
    // Remembered outside the scene, so that a later visit with nothing chosen opens the same view.
    Args::firstViewType = type;
}

void CostumePowerupMaterials::ClearItems() {
    for (auto& [id, count] : materialItems_) count = 0;
}

// Costumes win over items: if both are present, the item counts go to 0. An item tap therefore has
// to empty the costume selection to take effect, which OnItemPanelBittonClocked does.
void CostumePowerupMaterials::ShowSelection() {
    const auto& target = powerupCostume_;
    if (!selectedCostumes.empty()) ClearItems();
    // The first item chosen replaces the costumes, so those set the items no limit.
    const auto byItems = Powerup::CalcAddExoAndUseGold(target, materialItems_);
    preview_ = selectedCostumes.empty() ? byItems : Powerup::CalcAddExoAndUseGold(target, selectedCostumes);
    expPanel_->SetData(preview_);
    // The preview for no materials is the baseline, so OK needs an actual gain over it and not
    // just a selection. Gold equal to the price is enough.
    const auto asItIs = Powerup::CalcAddExoAndUseGold(target, Powerup::ItemCounts());
    okButton_->interactable = Powerup::IsGain(target, asItIs, preview_) && GameData::userData->gold >= preview_.useGold;
    itemListContents_->UpdateButtonInteractable(
        materialItems_, {.isMaxSelectCount = Powerup::TotalCount(materialItems_) >= Const::MaxSelectableCostumeCount,
                         .isMaxLevel = byItems.afterLevel >= target->maxLevel,
                         .isMaxExtendCount = byItems.afterExtendCount >= target->maxExtendCount,
                         .isAlreadyMaxExtendCount = target->extendCount >= target->maxExtendCount,
                         .costumeRarity = target->rarity});
}

void CostumePowerupMaterials::OnUpdateList(Costumes costumes, const CostumeSortSettings& settings) {
    CostumeSelection::OnUpdateList(costumes, settings);
    GameData::powerupCostumeMaterialsSortSettings = settings;
}

void CostumePowerupMaterials::OnSelectButtonClicked() {
    PlayOk();
    // Only the view changes; choices in the hidden view are kept until something is chosen in the
    // other.
    SetSelectMaterialType(goItemView_->IsActiveSelf() ? SelectMaterialType::Costume : SelectMaterialType::Item);
}

void CostumePowerupMaterials::OnItemPanelBittonClocked(CostumePowerupItemPanel::Item item,
                                                       CostumePowerupItemPanel::ButtonType button) {
    using enum CostumePowerupItemPanel::ButtonType;
    const int count = materialItems_[item->itemId];
    const int wanted = button == Increase   ? count + 1
                       : button == Decrease ? count - 1
                       : button == Max      ? Powerup::MaxUsefulCount(powerupCostume_, materialItems_, *item)
                                            : 0;
    // The clamp absorbs steps past the ends: Decrease at 0 stays 0, and Increase with all 3 of 3
    // chosen stays 3. Reset asks for 0.
    materialItems_[item->itemId] = std::clamp(wanted, 0, item->count);
    // Emptying the costume selection drops any ticked costumes and redraws. The count is stored
    // first, so the new preview includes it.
    Select({});
}

void CostumePowerupMaterials::OnRecommendButtonClicked() {
    using Window = CostumePowerupRecommendMaterialWindow;
    PlayOk();
    // The settings are kept in GameData, so the window opens with the last ones next time.
    const auto keep = [](Window::Settings chosen) { GameData::costumePowerupRecommendMaterialArgs = chosen; };
    ShowThen(Window::CreateWindow(GameData::costumePowerupRecommendMaterialArgs, {this, keep}),
             {this, &CostumePowerupMaterials::ApplyRecommendation});
}

void CostumePowerupMaterials::ApplyRecommendation() {
    const Costumes found = Powerup::GetRecommendCostumes(powerupCostume_, costumeList);
    // Finding nothing leaves the present choice untouched. Otherwise the costumes found replace
    // the whole selection, and ShowSelection clears the items.
    if (found.empty())
        return Orsol::UI::ConfirmDialog::CreateOkDialog("おすすめ戦衣", "条件に合う戦衣がありませんでした")->Show();
    Select(found);
    SetSelectMaterialType(SelectMaterialType::Costume);
}

void CostumePowerupMaterials::OnResetButtonClicked() {
    PlayOk();
    // Select alone would not do: with no costumes selected, ShowSelection keeps the item counts.
    ClearItems();
    Select({});
}

Routine CostumePowerupMaterials::OnOkButtonClicked() {
    PlayOk();
    // The choice and its price are copied before the wait, so the confirm scene gets exactly what
    // was sent even if the selection changes meanwhile. Copy is needed because a Costumes value
    // shares its list.
    const Costumes costumes = selectedCostumes.Copy();
    const Powerup::ItemCounts items = materialItems_;
    const int useGold = preview_.useGold;
    RequestOptions once{.canRetry = false};
    const Reply reply = co_await Request(
        [&](auto done) {
            NetworkAPI::ConfirmPowerupCostume(powerupCostume_->possessionId, powerupCostume_->level,
                                              PossessionIds(costumes), Powerup::UsedItems(items), done);
        },
        once);
    // A refusal or a reply without a result keeps the player here with the choice intact, and the
    // arguments are not touched.
    if (!reply || !reply->powerupCostumeResult) co_return;
    Args::powerupMaterialCostumes = costumes;
    Args::powerupMaterialItems = items;
    Args::useGold = useGold;
    // The confirm scene reads these arguments in OnStart, so they are all written before the push.
    Args::confirmPowerupResponse = reply->powerupCostumeResult;
    SceneControlHelper::PushScene(Kp::SceneID::COSTUMEPOWERUPCONFIRM);
}

void CostumePowerupMaterials::Bind(Fields& f) {
    CostumeSelection::Bind(f);
    f("goCostumeView", goCostumeView_);
    f("goItemView", goItemView_);
    f("itemListContents", itemListContents_);
    f("itemInfoPanel", itemInfoPanel_);
    f("expPanel", expPanel_);
    f("okButton", okButton_);
    f.Handler("OnSelectButtonClicked", this, &CostumePowerupMaterials::OnSelectButtonClicked);
    f.Handler("OnRecommendButtonClicked", this, &CostumePowerupMaterials::OnRecommendButtonClicked);
    f.Handler("OnResetButtonClicked", this, &CostumePowerupMaterials::OnResetButtonClicked);
    f.Handler("OnOkButtonClicked", this, &CostumePowerupMaterials::OnOkButtonClicked);
}
