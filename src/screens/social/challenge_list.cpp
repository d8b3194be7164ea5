/*
 * Draws the tabs and the rows of the challenges screen. `ChallengeMenuButtons` maps tabs to
 * schedule ids and converts between its enum, which starts at 1, and the tab bar's index, which
 * starts at 0. `ChallengeListContents` flattens the schedules into `listData_`, from which the
 * paged list fills a `ChallengeListPanel` by index. A press sends the row's `ChallengeData` back
 * through the panel's callback, which is a copy of the one set on the contents.
 */
#include "screens/social/challenge_list.h"

#include "data/const.h"
#include "data/local_date_time.h"
#include "data/records/gift.h"
#include "data/records/item.h"
#include "data/records/lottery.h"
#include "screens/social/count_badge.h"

ENGINE_COMPONENT(ChallengeMenuButtons);
ENGINE_COMPONENT(ChallengeListPanel);
ENGINE_COMPONENT(ChallengeListContents);

void ChallengeMenuButtons::Bind(Fields& f) {
    f("tabs", tabs_);
    f.Handler("OnTab", this, &ChallengeMenuButtons::OnTab);
}

void ChallengeMenuButtons::SetAchievedCount(ChallengeButtonID id, int count) {
    ShowCountBadge(TabOf(id)->GetNode().FindDeep("count")->Get<Text>(), count);
}

void ChallengeMenuButtons::ResetEventButtons() {
    using enum ChallengeButtonID;
    for (const auto id : {Event, Event1, Event2, Event3}) {
        TabOf(id)->SetActive(id == Event);
        SetAchievedCount(id, 0);
        // Without this, a former event's id could still be found and select a tab that no longer
        // shows it.
        scheduleIds_.erase(id);
    }
}

void ChallengeMenuButtons::HideButton(ChallengeButtonID id) {
    TabOf(id)->SetActive(false);
    scheduleIds_.erase(id);
}

void ChallengeMenuButtons::SetActiveButon(int scheduleId) {
    for (const auto& [id, schedule] : scheduleIds_)
        if (schedule == scheduleId) tabs_->Select(int(id) - 1);
}

int ChallengeMenuButtons::GetActiveButtonScheduleId() const {
    // Index 0 is `Daily`, index 6 is `Diorama`. `find` leaves the map alone, where `[]` would add
    // an entry for a tab without a schedule.
    const auto found = scheduleIds_.find(ChallengeButtonID(tabs_->Selected() + 1));
    return found == scheduleIds_.end() ? 0 : found->second;
}

void ChallengeListPanel::Bind(Fields& f) {
    f("swapBasePanelImages", swapBasePanelImages_);
    f("basePanel", basePanel_);
    f("itemIcon", itemIcon_);
    f("modelCostumeIcon", modelCostumeIcon_);
    f("costumeIcon", costumeIcon_);
    f("titleText", titleText_);
    f("descriptionText", descriptionText_);
    f("progressText", progressText_);
    f("endDateText", endDateText_);
    f("achievedMark", achievedMark_);
    f("button", button_);
    f.Handler("OnClickButton", this, &ChallengeListPanel::OnClickButton);
}

void ChallengeListPanel::SetData(const ChallengeData& data) {
    constexpr int kFeaturedCondition = 2;
    data_ = data;
    const auto& task = *data.achievement;
    // The comparison serves as the index: condition 2 gives 1, the featured panel, and others give
    // 0. `at` throws if the layout supplies too few sprites.
    basePanel_->sprite = swapBasePanelImages_.at(task.condition == kFeaturedCondition);
    ShowReward(task.reward);
    titleText_->text = task.name;
    descriptionText_->text = task.description;

    const bool isFull = task.currentProgress == task.totalProgress;
    const std::string progress = Format("{0} / {1}", task.currentProgress, task.totalProgress);
    // 5 / 5 turns lime, but 0 / 0 stays plain although it counts as full.
    progressText_->text = isFull && task.totalProgress > 0 ? Format("<color=lime>{0}</color>", progress) : progress;
    const auto end = LocalDateTime::FromDateTimeFormat(task.endDate);
    endDateText_->SetActive(end > 0);
    endDateText_->text = Format("期限：{0}", LocalDateTime::FormDateTimeFormatStr(end));

    achievedMark_->SetActive(task.isReceived == 1);
    // An unreceived reward keeps its button in view, disabled until the progress is full. A
    // received one has the mark instead.
    button_->SetActive(task.isReceived == 0);
    button_->interactable = isFull;
}

void ChallengeListPanel::ShowReward(const Ref<OrsolResponse::ChallengeReward>& reward) {
    // All icons go off first, so a panel that is filled again does not keep the icon of its former
    // reward.
    itemIcon_->SetActive(false);
    costumeIcon_->SetActive(false);
    modelCostumeIcon_->SetActive(false);
    if (!reward) return;

    using Const::ItemID;
    // A row shows one reward, and the first match wins. With 100 gold and an item, only the gold
    // appears. A currency's item id doubles as its icon.
    for (const auto& [item, count] : {std::pair(ItemID::Gold, reward->gold), std::pair(ItemID::Gem, reward->gem),
                                      std::pair(ItemID::FriendPoint, reward->friendPoint)})
        if (count > 0) return ShowItem(int(item), int(item), count);

    if (const auto& item = reward->item) {
        ShowItem(item->itemId, item->icon, item->count);
    } else if (const auto& costume = reward->costume) {
        // The icon wants a character beside the costume, but the reward only gives the id, so a
        // record with just that field is made.
        const auto chara = MakeRef<OrsolResponse::UserChara>();
        chara->charaId = costume->charaId;
        costumeIcon_->SetActive(true);
        costumeIcon_->SetData(chara, costume);
    } else if (reward->modelCostume) {
        modelCostumeIcon_->SetActive(true);
        modelCostumeIcon_->SetData(0, nullptr, reward->modelCostume->costumeIcon);
    } else if (const auto& roomItem = reward->dioramaItem) {
        ShowItem(roomItem->itemId, roomItem->icon, roomItem->count);
    }
}

void ChallengeListPanel::ShowItem(int itemId, int icon, int count) {
    itemIcon_->SetActive(true);
    itemIcon_->SetData(itemId, icon, count);
    itemIcon_->ShowCountText(true);
}

void ChallengeListContents::SetData(const RefList<OrsolResponse::Challenge>& data, int requestPage) {
    listData_.clear();
    for (const auto& schedule : data)
        for (const auto& achievement : schedule->achievements) listData_.push_back({schedule->scheduleId, achievement});
    // The rows read `listData_` by index whenever they are filled, so it must be complete before
    // `Show` and change only together with the list.
    list_->FillWith<ChallengeListPanel>(this, [this](ChallengeListPanel& panel, int index) {
        panel.onClickButton = onClickButton;
        panel.SetData(listData_.at(index));
    });
    // Turns the page into the index of its first row: page 2 with 10 rows a page starts at 20.
    list_->Show(static_cast<int>(listData_.size()), requestPage * list_->PageSize());
}
