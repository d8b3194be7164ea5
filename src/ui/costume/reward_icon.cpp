/*
 * Picks the picture for a reward, by costume id for a costume and by the item icon that
 * RewardItemId gives for other types. RewardIconView keeps an item image and a costume icon in one
 * node and shows at most one of them.
 */
#include "ui/costume/reward_icon.h"

#include "app/asset_pack_resources.h"
#include "data/reward_item.h"
#include "engine/ui/canvas.h"
#include "ui/costume/costume_icon.h"

using Const::RewardType;

void LoadRewardPicture(RewardType type, int id, const Handle<engine::Image>& image) {
    if (type == RewardType::Costume)
        AssetPackResources::GetCostumeIconA(id, image);
    else if (const int icon = RewardItemId(type, id))
        AssetPackResources::GetItemIcon(icon, image);
    else
        PictureSlot::Clear(image);
}

ENGINE_COMPONENT(RewardIconView);

void RewardIconView::Bind(Fields& f) {
    f("itemImage", itemImage_);
    f("costumeScale", costumeScale_);
}

void RewardIconView::Show(const Ref<OrsolResponse::QuestRewardIcon>& reward) {
    const bool isCostume = reward && RewardType(reward->type) == RewardType::Costume;
    if (reward && !isCostume)
        AssetPackResources::GetItemIcon(RewardItemId(RewardType(reward->type), reward->id), itemImage_);
    else
        PictureSlot::Clear(itemImage_);

    // Made once and then kept: later rewards only hide, show or refill it.
    if (isCostume && !costumeIcon_) {
        costumeIcon_ = CostumeIconA::Create(GetNode());
        costumeIcon_->GetNode().SetLocalScale({costumeScale_, costumeScale_, 1});
        // A tap on it belongs to the plate beneath.
        costumeIcon_->GetNode().GetOrAdd<engine::CanvasGroup>()->blocksRaycasts = false;
    }
    // Stays empty until the first costume, so a view that has shown only items has nothing to
    // hide.
    if (costumeIcon_) costumeIcon_->SetActive(isCostume);
    if (isCostume) costumeIcon_->SetData(reward->id, reward->rarity, reward->element, reward->optionRarity, 0);
}
