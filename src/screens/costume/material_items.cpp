/*
 * Shows the owned material items as pages of panels and decides which of their buttons may be
 * pressed. Taps travel from a panel through the list's callbacks to the scene, which changes the
 * counts and hands them back through UpdateButtonInteractable, and that refills the panels. The
 * list holds only a copy of counts and limits, so a tap alone changes nothing on screen.
 */
#include "screens/costume/material_items.h"

#include "app/asset_pack_resources.h"
#include "app/sound_helper.h"

ENGINE_COMPONENT(CostumePowerupItemPanel);
ENGINE_COMPONENT(CostumePowerupItemListContents);

void CostumePowerupItemPanel::SetData(Item item, int count) {
    // Panels are refilled after each change of a count, so the icon is requested only when the
    // panel gets another item.
    if (item != itemData_) AssetPackResources::GetItemIcon(item->icon, itemIcon_);
    itemData_ = std::move(item);
    itemName_->text = itemData_->name;
    haveCountText_->text = Format("×{0}", itemData_->count);
    useCountText_->text = std::to_string(count);
}

void CostumePowerupItemPanel::AllowButtons(bool more, bool fewer) {
    increaseButton_->interactable = maxButton_->interactable = more;
    decreaseButton_->interactable = resetButton_->interactable = fewer;
}

void CostumePowerupItemPanel::OnButtonClicked(int type) {
    OnTapped();
    // The number comes from the layout and must follow the order of ButtonType: 0 Increase, 1
    // Decrease, 2 Max, 3 Reset.
    onPanelButtonClicked(itemData_, static_cast<ButtonType>(type));
}

void CostumePowerupItemPanel::Bind(Fields& f) {
    f("itemIcon", itemIcon_);
    f("itemName", itemName_);
    f("haveCountText", haveCountText_);
    f("useCountText", useCountText_);
    f("decreaseButton", decreaseButton_);
    f("increaseButton", increaseButton_);
    f("maxButton", maxButton_);
    f("resetButton", resetButton_);
    f.Handler("OnTapped", this, &CostumePowerupItemPanel::OnTapped);
    f.Handler("OnButtonClicked", this, &CostumePowerupItemPanel::OnButtonClicked);
}

void CostumePowerupItemListContents::Initialize(Powerup::Items items) {
    itemData_ = items;
    pages_->FillWith<CostumePowerupItemPanel>(
        this, [this](CostumePowerupItemPanel& panel, int index) { Fill(panel, index); });
    pages_->ShowAt(itemData_, [this](const auto& item) { return item->itemId == RequestPageItem; });
}

void CostumePowerupItemListContents::UpdateButtonInteractable(const Powerup::ItemCounts& selectItems,
                                                              const Limits& limits) {
    selectItems_ = selectItems;
    limits_ = limits;
    pages_->Refresh(itemData_.size());
}

void CostumePowerupItemListContents::Fill(CostumePowerupItemPanel& panel, int index) {
    const auto& item = itemData_[index];
    const int count = selectItems_[item->itemId];
    const auto touch = [this](CostumePowerupItemPanel::Item touched) {
        PlayOk();
        onItemPanelTapped(std::move(touched));
    };
    panel.onPanelTapped = {this, touch};
    // The callback is handed over while filling, so the scene has to set it before Initialize.
    panel.onPanelButtonClicked = onPanelButtonClicked;
    panel.SetData(item, count);

    const bool awakens = item->type == static_cast<int>(Const::ItemType::SkillPowerUp);
    // Items of type SkillPowerUp work only on a costume of their own rarity that can still be
    // extended. On others both pairs of buttons are off.
    const bool usable = !awakens || (!limits_.isAlreadyMaxExtendCount && item->rarity == limits_.costumeRarity);
    // The limit on the total stops all items. Otherwise SkillPowerUp items stop at the extend
    // limit and the rest at the level limit, so one kind can be full while the other still grows.
    const bool enough = limits_.isMaxSelectCount || (awakens ? limits_.isMaxExtendCount : limits_.isMaxLevel);
    // With 5 owned and 3 chosen, both pairs are on if no limit is reached; at 5 only the lowering
    // pair is left.
    panel.AllowButtons(usable && !enough && count < item->count, usable && count > 0);
}
