/*
 * Builds two pop-ups for an event: a paged set of pictures, and a list of the rewards for points.
 * For each, CreateWindow loads the prefab and gives it an OK button, and SetData then clones a
 * template once per entry. In the first, SetPage keeps the toggles and arrows in step with the
 * scroll view; in the second, each row reduces its reward to one name, amount and icon.
 */
#include "screens/quest/event_windows.h"

#include "app/asset_pack_resources.h"
#include "data/chara_util.h"
#include "data/const.h"
#include "data/records/item.h"
#include "ui/costume/costume_icon.h"

using Orsol::UI::ButtonArgment;

namespace {

struct Prize {
    std::string name;
    int amount = 1;
    /// 0 for none.
    int itemIcon = 0;
};

/// Of several kinds in one reward, the later here wins.
Prize PrizeOf(const OrsolResponse::VozudEventPointReward& reward) {
    using Const::ItemID;
    Prize prize;
    // A reward of 50 gems and 1000 gold comes out as the gold, since each match overwrites the one
    // before.
    if (reward.friendPoint > 0) prize = {"トモダチメダル", reward.friendPoint, int(ItemID::FriendPoint)};
    if (reward.gem > 0) prize = {"ジェム", reward.gem, int(ItemID::Gem)};
    if (reward.gold > 0) prize = {"ゴールド", reward.gold, int(ItemID::Gold)};
    if (const auto& costume = reward.costume) {
        const auto member = CharaUtil::GetUserChara(costume->charaId);
        // A costume sets only the name, preferring the one in the user's own record of the member.
        // On its own it keeps the amount 1 and no item icon; the row draws its picture from the
        // costume itself.
        prize.name = Format("{0}\n{1}", costume->name, member ? member->name : costume->charaName);
    }
    if (reward.item) prize = {reward.item->name, reward.item->count, reward.item->icon};
    return prize;
}

}  // namespace

ENGINE_COMPONENT(EventDetailWindow);
ENGINE_COMPONENT(EventPointRewardListPlate);
ENGINE_COMPONENT(EventPointRewardWindow);

void EventDetailWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("pageScrollRect", pageScrollRect_);
    f("goList", goList_);
    f("pageTemplate", pageTemplate_);
    f("toggles", toggles_);
    f("goPrevButton", goPrevButton_);
    f("goNextButton", goNextButton_);
    f.Handler("OnClickPrevArrow", this, &EventDetailWindow::OnClickPrevArrow);
    f.Handler("OnClickNextArrow", this, &EventDetailWindow::OnClickNextArrow);
}

Handle<EventDetailWindow> EventDetailWindow::CreateWindow() {
    const auto popup = LoadTemplate<EventDetailWindow>("Prefabs/EventDetailWindow");
    popup->Create("", {ButtonArgment::Ok()});
    return popup;
}

void EventDetailWindow::SetData(const std::vector<std::string>& bannerNames) {
    // Pages are added and earlier ones are not removed, so this is meant to be called once per
    // window.
    for (const auto& name : bannerNames) {
        const auto page = pageTemplate_->Clone(goList_);
        // Switched on explicitly, so the template itself can stay inactive.
        page->SetActive(true);
        AssetPackResources::GetBanner("event_info_" + name, page->Get<Image>());
    }
    // With five toggles and three pictures, the first three show. Pictures beyond the last toggle
    // still get a page, but no toggle.
    for (std::size_t i = 0; i < toggles_.size(); ++i) toggles_[i]->SetActive(i < bannerNames.size());
    pageScrollRect_->horizontalPages = static_cast<int>(bannerNames.size());
    pageScrollRect_->verticalPages = 0;
    pageScrollRect_->OnValueChanged = {this, &EventDetailWindow::SetPage};
    pageScrollRect_->Init();
    // Called by hand to set the first state of the toggles and arrows. It must come after
    // horizontalPages is set, which decides whether there is a next page.
    SetPage();
}

void EventDetailWindow::TurnTo(int page) {
    pageScrollRect_->MoveToPage(page);
    // Reads hIndex straight after the move, so MoveToPage must have updated it by then.
    SetPage();
}

void EventDetailWindow::SetPage() {
    const int page = pageScrollRect_->hIndex;
    for (int i = 0; i < std::ssize(toggles_); ++i) toggles_[i]->SetOn(i == page);
    // Of three pages, the first shows only the next arrow, the second both, the last only the
    // previous one. With no pages the limit is -1, and neither shows.
    goPrevButton_->SetActive(page > 0);
    goNextButton_->SetActive(page < pageScrollRect_->horizontalPages - 1);
}

void EventPointRewardListPlate::Bind(Fields& f) {
    f("necessaryEventPoint", necessaryEventPoint_);
    f("goAchieveBadge", goAchieveBadge_);
    f("itemIcon", itemIcon_);
    f("rewardItemName", rewardItemName_);
    f("rewardItemCount", rewardItemCount_);
}

void EventPointRewardListPlate::SetData(const OrsolResponse::VozudEventPointReward& reward, int currentPoints) {
    const Prize prize = PrizeOf(reward);
    necessaryEventPoint_->text = Format("達成：{0}ポイント", reward.points);
    // Reaching the threshold exactly is enough: 500 points earn the badge of a 500 point reward.
    goAchieveBadge_->SetActive(currentPoints >= reward.points);
    rewardItemName_->text = prize.name;
    rewardItemCount_->text = Format("×{0}", prize.amount);
    // Cleared before the choice below, so a reward with neither a costume nor an item icon leaves
    // the slot empty.
    PictureSlot::Clear(itemIcon_);
    if (reward.costume)
        ShowCostume(reward.costume);
    else if (prize.itemIcon != 0)
        AssetPackResources::GetItemIcon(prize.itemIcon, itemIcon_);
}

void EventPointRewardListPlate::ShowCostume(const Ref<OrsolResponse::UserCostume>& costume) {
    const auto member = CharaUtil::GetUserChara(costume->charaId);
    // Created under the slot's node, so the costume icon takes the place where an item picture
    // would be.
    const auto icon = CostumeIconA::Create(itemIcon_->GetNode());
    icon->SetScale(Const::IconToSize80);
    // Without her record there are no rates to scale the stats by.
    icon->SetData(member, costume, !member);
}

void EventPointRewardWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("plateTemplate", plateTemplate_);
    f("goContent", goContent_);
    f("possessionEventPoint", possessionEventPoint_);
}

Handle<EventPointRewardWindow> EventPointRewardWindow::CreateWindow() {
    const auto popup = LoadTemplate<EventPointRewardWindow>("Prefabs/EventPointRewardWindow");
    popup->Create("", {ButtonArgment::Ok()});
    return popup;
}

void EventPointRewardWindow::SetData(const RefList<OrsolResponse::VozudEventPointReward>& rewards, int currentPoints) {
    possessionEventPoint_->text = Format("{0}ポイント", currentPoints);
    // Rows follow the order of the list, and each one compares its own threshold with the same
    // total. As with the pages, a second call would add to the rows already there.
    for (const auto& reward : rewards) {
        const auto row = plateTemplate_->Clone(goContent_);
        row->SetActive(true);
        row->Get<EventPointRewardListPlate>()->SetData(*reward, currentPoints);
    }
}
