#pragma once

#include "engine/ui/ui.h"
#include "screens/costume/powerup_rules.h"
#include "ui/widgets/paged_list.h"

/// One material item with its chosen count and the buttons that change it.
class CostumePowerupItemPanel : public Component {
public:
    ENGINE_MEMBER_ENUM(ButtonType, Increase = 0, Decrease, Max, Reset)
    using Item = Ref<OrsolResponse::UserItem>;

    /// A button reports a tap first.
    Callback<Item> onPanelTapped;
    Callback<Item, ButtonType> onPanelButtonClicked;

    void SetData(Item item, int count);
    void AllowButtons(bool more, bool fewer);

    void Bind(Fields& f) override;

private:
    void OnTapped() { onPanelTapped(itemData_); }
    void OnButtonClicked(int type);

    Handle<Image> itemIcon_;
    Handle<Text> itemName_, haveCountText_, useCountText_;
    Handle<Button> decreaseButton_, increaseButton_, maxButton_, resetButton_;
    Item itemData_;
};

/// The paged list of material items. What a button does to the counts is the scene's business.
class CostumePowerupItemListContents : public Component {
public:
    struct Limits {
        bool isMaxSelectCount = false, isMaxLevel = false, isMaxExtendCount = false, isAlreadyMaxExtendCount = false;
        int costumeRarity = 0;
    };

    Callback<CostumePowerupItemPanel::Item> onItemPanelTapped;
    Callback<CostumePowerupItemPanel::Item, CostumePowerupItemPanel::ButtonType> onPanelButtonClicked;
    /// The item on whose page `Initialize` opens.
    int RequestPageItem = 0;

    void Initialize(Powerup::Items items);
    /// Shows the chosen counts, and allows the buttons that they and the limits leave.
    void UpdateButtonInteractable(const Powerup::ItemCounts& selectItems, const Limits& limits);

    void Bind(Fields& f) override { f("pages", pages_); }

private:
    void Fill(CostumePowerupItemPanel& panel, int index);

    Handle<PagedList> pages_;
    Powerup::Items itemData_;
    Powerup::ItemCounts selectItems_;
    Limits limits_;
};
