/*
 * Shows the prizes of a box gacha in three lists and lets the player leave the current box for the
 * next one. SetData keeps the contents and fills the lists, whose plates reduce each prize to one
 * icon and a few texts. The reset asks first, then moves on, fetches the new contents into the
 * same window and tells the owner. SetData has to run before the reset button is pressed, since
 * the question quotes the stored contents.
 */
#include "screens/gacha/box_gacha_detail_window.h"

#include "app/now_loading.h"
#include "app/scene_control_helper.h"
#include "data/const.h"
#include "data/records/item.h"
#include "net/collection_endpoints.h"
#include "net/request_chain.h"
#include "ui/popups/confirm_dialog.h"

using namespace Orsol::UI;
using BoxRewardType = BoxGachaRewardPlate::BoxRewardType;

ENGINE_COMPONENT(BoxGachaRewardPlate);
ENGINE_COMPONENT(BoxGachaDetailWindow);

namespace {

using R = OrsolResponse;

/// The one thing that stands for a prize. A costume gives only its name.
R::ResponseItem ShownItem(const R::BoxLotReward& reward) {
    // The order of the checks is the precedence when a prize has several parts: costume, item,
    // gold, gem. Gold and gems are dressed up as items, with one constant as both id and icon, so
    // the plate needs no path of its own for them.
    constexpr int kGem = int(Const::ItemID::Gem), kGold = int(Const::ItemID::Gold);
    if (reward.costume) return {.count = 1, .name = reward.costume->name};
    if (reward.item) return *reward.item;
    if (reward.gold > 0) return {kGold, reward.gold, "ゴールド", kGold};
    if (reward.gem > 0) return {kGem, reward.gem, "ジェム", kGem};
    // A prize with none of the four still counts as one.
    return {.count = 1};
}

// The prizes are captured by value, so the filler does not depend on the caller's argument once
// this function has returned. It is set before Show, which needs it to fill plates.
void ShowPrizes(const Handle<PagedList>& list, RefList<R::BoxLotReward> prizes, BoxRewardType type) {
    list->FillWith<BoxGachaRewardPlate>(
        list, [prizes, type](BoxGachaRewardPlate& plate, int index) { plate.SetData(*prizes[index], type); });
    list->Show(prizes.size());
}

}  // namespace

void BoxGachaRewardPlate::Bind(Fields& f) {
    f("itemIcon", itemIcon_);
    f("costumeIcon", costumeIcon_);
    // A layout may lack the optional fields, so SetData tests for them before use.
    f.Optional("itemName", itemName_);
    f.Optional("quantity", quantity_);
    f.Optional("remainCount", remainCount_);
    f.Optional("requirement", requirement_);
    f.Optional("goAchivedBadge", goAchivedBadge_);
}

void BoxGachaRewardPlate::SetData(const R::BoxLotReward& reward, BoxRewardType rewardType) {
    const R::ResponseItem item = ShownItem(reward);
    // Both icons are switched each time, so a plate that is reused for another kind of prize does
    // not keep the old icon.
    costumeIcon_->SetActive(static_cast<bool>(reward.costume));
    itemIcon_->SetActive(!reward.costume);
    if (const auto& costume = reward.costume) {
        costumeIcon_->SetData(costume->costumeId, costume->rarity, costume->elementId, 0, 0);
        costumeIcon_->ShowOption(false);
    } else {
        itemIcon_->SetData(item.itemId, item.icon, item.count);
        itemIcon_->ShowCountText(rewardType != BoxRewardType::Achievement);
    }

    if (itemName_) itemName_->text = item.name;
    if (quantity_) quantity_->text = Format("×{0}", item.count);
    if (remainCount_) {
        // Zero is picked out in red, and just the normal prizes add the total: none left of 5
        // reads 0/5, but a special prize in that state reads 0.
        const std::string left = reward.remainCount == 0 ? "<color=red>0</color>" : std::to_string(reward.remainCount);
        remainCount_->text = rewardType == BoxRewardType::Normal ? Format("{0}/{1}", left, reward.maxCount) : left;
    }
    // The requirement gives way to the badge once the prize is achieved. The badge has no test of
    // its own, so a layout with the requirement must have the badge too.
    if (requirement_) {
        requirement_->text = Format("{0}個", reward.requireCount);
        requirement_->SetActive(reward.isAchived == 0);
        goAchivedBadge_->SetActive(reward.isAchived != 0);
    }
}

Handle<BoxGachaDetailWindow> BoxGachaDetailWindow::CreateWindow() {
    return LoadTemplate<BoxGachaDetailWindow>("Prefabs/BoxGachaDetailWindow");
}

void BoxGachaDetailWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("currentBoxText", currentBoxText_);
    f("requireTicketName", requireTicketName_);
    f("requireTicketText", requireTicketText_);
    f("specialRewards", specialRewards_);
    f("achievementRewards", achievementRewards_);
    f("normalRewards", normalRewards_);
    f("resetButton", resetButton_);
    f.Handler("OnClickResetButton", this, &BoxGachaDetailWindow::OnClickResetButton);
    f.Handler("OnClickCloseButton", this, &BoxGachaDetailWindow::Cancel);
}

// Runs again after a reset, so it overwrites all that depends on the box. The contents must be
// present, as they are read at once.
void BoxGachaDetailWindow::SetData(Ref<R::BoxLotContents> contents, int gachaId) {
    contents_ = std::move(contents);
    gachaId_ = gachaId;
    currentBoxText_->text = Format("{0}/{1}", contents_->boxNo, contents_->maxBoxNo);
    requireTicketName_->text = Format("１回に必要な{0}数", contents_->useItemName);
    requireTicketText_->text = Format("{0}チケット", contents_->useItemCount);
    // The last box has no next one: the button shows on box 2 of 5 but not on 5 of 5. Where it
    // shows, it can be pressed only while nextBoxFlag is 1.
    resetButton_->SetActive(contents_->boxNo != contents_->maxBoxNo);
    resetButton_->interactable = contents_->nextBoxFlag == 1;
    ShowPrizes(specialRewards_, contents_->specialRewards, BoxRewardType::Special);
    ShowPrizes(achievementRewards_, contents_->achievementRewards, BoxRewardType::Achievement);
    ShowPrizes(normalRewards_, contents_->rewards, BoxRewardType::Normal);
}

Routine BoxGachaDetailWindow::OnClickResetButton() {
    PlayOk();
    const auto question = ConfirmDialog::CreateNoYesDialog(
        "次のBOXへ進む",
        Format("「はい」を選ぶと、次のBOXに進みます。\n次のBOXに進むと、\n現在のBOXには戻れませんが、\n"
               "よろしいですか？\n\n現在のBOX:{0}/{1}",
               contents_->boxNo, contents_->maxBoxNo));
    question->SetSize(416, 280);
    const DialogResult choice = co_await question->ShowAndWait();
    // There is no way back to the old box, so any answer but a positive one ends here, before a
    // request is sent.
    if (!choice.IsPositive()) co_return;

    // Made after the question is answered and held until the coroutine ends, so it spans both
    // requests.
    const NowLoading::Guard loading;
    const Reply moved = co_await Request([&](auto done) { NetworkAPI::ResetBox(gachaId_, done); });
    // If the move fails, the window keeps its contents and the owner hears nothing.
    if (!moved) co_return;
    const Reply next = co_await Request([&](auto done) { NetworkAPI::GetGachaContents(gachaId_, done); });
    if (next) SetData(next->boxLotContents, gachaId_);
    // The box has already changed by now, so the owner is told even if the second request failed.
    // During a scene change the report is dropped.
    if (!SceneControlHelper::IsLoading()) onBoxChanged();
}
