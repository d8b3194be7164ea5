/*
 * Lists the player's items tab by tab and turns an item's button into a jump to another scene.
 * Picking a tab runs Show, which either hands over to the limit-break panel or filters the user's
 * items through ItemsOf and fills one plate per entry. A plate works out its target scene while it
 * is being filled and keeps it for a later tap.
 */
#include "screens/item/item_bag.h"

#include "app/scene_control_helper.h"
#include "app/sound_helper.h"
#include "data/game_data.h"
#include "data/local_date_time.h"
#include "data/screen_arguments.h"
#include "screens/item/exchange_rules.h"

using Kp::SceneID;

ENGINE_COMPONENT(ItemPlate);
ENGINE_COMPONENT(Item);

namespace {

// The id is tested before the type, so this item goes to SHOPAP even if its type also stands in
// the table. A type without an entry gives nullopt, which hides the button in SetData.
std::optional<SceneID> SceneThatUses(const OrsolResponse::UserItem& item) {
    if (item.itemId == int(Const::ItemID::APRecoveryItem)) return SceneID::SHOPAP;
    using enum Const::ItemType;
    static constexpr std::pair<Const::ItemType, SceneID> kScenes[] = {
        {LimitbreakChara, SceneID::MEMBERTOP},   {Gift, SceneID::MEMBERTOP},
        {Training, SceneID::MEMBERTOP},          {Ticket, SceneID::GACHATOP},
        {Event, SceneID::EXCHANGESHOP},          {Comp, SceneID::COSTUMEPOWERUP},
        {SkillPowerUp, SceneID::COSTUMEPOWERUP}, {Recovery, SceneID::SHOPBP},
        {Quest, SceneID::QUESTMISSIONSELECT}};
    for (const auto& [type, scene] : kScenes)
        if (int(type) == item.type) return scene;
    return std::nullopt;
}

}  // namespace

void ItemPlate::Bind(Fields& f) {
    f("itemIcon", itemIcon_);
    f("itemName", itemName_);
    f("itemDescription", itemDescription_);
    f("endDate", endDate_);
    f("useButton", useButton_);
    f.Handler("OnClickUseButton", this, &ItemPlate::OnClickUseButton);
}

void ItemPlate::SetData(const OrsolResponse::UserItem& item) {
    itemIcon_->SetData(item.itemId, item.icon, item.count);
    itemIcon_->ShowCountText(true);
    itemName_->text = item.name;
    itemDescription_->text = item.text;
    // The text is written either way, but the label is hidden when IsDate rejects the value.
    endDate_->SetActive(ExchangeRules::IsDate(item.expireDate));
    endDate_->text = Format("使用期限：{0}", item.expireDate);
    usedIn_ = SceneThatUses(item);
    useButton_->SetActive(usedIn_.has_value());
}

void ItemPlate::OnClickUseButton() {
    PlayOk();
    // The dereference relies on SetData, which hides the button when there is no scene.
    SceneControlHelper::PushScene(*usedIn_);
    // These open as they do from the footer and the quest top.
    GachaTopArgments::Init();
    QuestArgments::questType = Const::QuestType::None;
}

RefList<OrsolResponse::UserItem> Item::ItemsOf(Category category) {
    // Read once, so one moment decides for the whole list. An end of 0 means no limit, and the end
    // second itself still counts: at 1000, an item ending at 1000 is listed and one ending at 999
    // is not.
    const std::int64_t now = LocalDateTime::Unixtime();
    auto items = GameData::userItemList.Where([&](const auto& item) {
        return item->count > 0 && item->category == int(category) && item->display == 0 &&
               (item->displayEndInt == 0 || item->displayEndInt >= now);
    });
    // Stable, so entries with the same id keep the order of the user's list.
    std::ranges::stable_sort(items, {}, [](const auto& item) { return item->itemId; });
    return items;
}

void Item::Bind(Fields& f) {
    f("tabs", tabs_);
    f("limitBreakItemContents", limitBreakItemContents_);
    f("itemListContents", itemListContents_);
    f.Handler("OnClickTabButton", this, &Item::OnClickTabButton);
}

void Item::OnClickTabButton(Category category) {
    Show(category);
    PlayOk();
}

void Item::Show(Category category) {
    const bool isLimitBreak = category == Category::LimitBreak;
    tabs_->Select(int(category));
    limitBreakItemContents_->SetActive(isLimitBreak);
    itemListContents_->SetActive(!isLimitBreak);
    // This panel collects its own items by type, so ItemsOf is not used for the tab.
    if (isLimitBreak) return limitBreakItemContents_->SetData();
    const auto items = ItemsOf(category);
    // The filler holds its own copy of the list, so its indexes stay matched to the count passed
    // to Show.
    itemListContents_->FillWith<ItemPlate>(this,
                                           [items](ItemPlate& plate, int index) { plate.SetData(*items[index]); });
    itemListContents_->Show(items.size());
}
