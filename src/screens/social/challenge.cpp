/*
 * Fetches the player's challenges, shows one schedule's achievements at a time under a row of
 * tabs, and claims their rewards. `GetChallengeList` is the hub: it stores the reply, settles
 * `ChallengeArgments` on a schedule, rebuilds the tabs and then fills the list. The order matters,
 * since the tab is selected by the id that `ChooseSchedule` leaves behind. A claim, from a row or
 * from the button for the whole tab, goes through `Receive` to `GetChallengeReward`, which books
 * the rewards and shows them before the hub runs again for fresh counts and rows.
 */
#include "screens/social/challenge.h"

#include "app/now_loading.h"
#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "data/item_util.h"
#include "data/user_data_util.h"
#include "net/account_endpoints.h"
#include "net/request_chain.h"
#include "ui/popups/gacha_gift_window.h"

namespace {

using R = OrsolResponse;
using Rewards = RefList<R::ChallengeReward>;

// Sent in place of an achievement's id by the button for the whole tab. Rows send their own id.
constexpr int kEveryAchievement = -1;

// An unreceived 3 of 3 is ready, 2 of 3 is not. `ChallengeListPanel::SetData` enables a row's
// button by the same test, so change the two together.
bool IsReady(const Ref<R::ChallengeAchievement>& task) {
    return task->isReceived == 0 && task->currentProgress == task->totalProgress;
}

/// Enters into `GameData` what the rewards tell in full, and fetches the lists for the rest.
Routine TakeRewards(Rewards rewards) {
    bool hasCostumes = false;
    for (const auto& reward : rewards) {
        if (reward->item) ItemUtil::IncreaseItem(reward->item->itemId, reward->item->count);
        // A room number is entered once, so receiving the same one again leaves the list as it is.
        if (const auto& room = reward->dioramaItem; room && !GameData::userDioramaStareNo.contains(room->stareNo))
            GameData::userDioramaStareNo.push_back(room->stareNo);
        // One flag for the whole batch, so several costumes still cost a single refresh.
        if (reward->costume) hasCostumes = true;
    }
    if (!hasCostumes) co_return;
    // A costume may bring its member.
    co_await RefreshInTurn(RefreshCostumes, RefreshCharas);
}

/// Empty when the rewards hold nothing.
Handle<GachaGiftWindow> CreateRewardWindow(const Rewards& rewards) {
    GachaGiftWindow::Costumes costumes = kEmptyList;
    GachaGiftWindow::Items items = kEmptyList;
    GachaGiftWindow::ModelCostumes outfits = kEmptyList;
    List<int> gems = kEmptyList, friendPoints = kEmptyList, gold = kEmptyList;
    for (const auto& reward : rewards) {
        // Amounts stay apart: rewards of 10 and 20 gems give two entries, not one of 30.
        if (reward->gem > 0) gems.push_back(reward->gem);
        if (reward->gold > 0) gold.push_back(reward->gold);
        if (reward->friendPoint > 0) friendPoints.push_back(reward->friendPoint);
        if (reward->costume) costumes.push_back(reward->costume);
        if (reward->item) items.push_back(reward->item);
        if (reward->modelCostume) outfits.push_back(reward->modelCostume);
        // Room items join the ordinary items, as the window takes no separate list for them.
        if (const auto& room = reward->dioramaItem)
            *items.AddNew() = {room->itemId, room->count, room->name, room->itemId};
    }
    if (costumes.size() + items.size() + outfits.size() + gems.size() + friendPoints.size() + gold.size() == 0)
        return nullptr;

    const auto window = GachaGiftWindow::CreateWindow();
    window->SetTitle("チャレンジ達成報酬");
    window->SetData(costumes, items, outfits, gems, friendPoints, gold);
    return window;
}

}  // namespace

ENGINE_COMPONENT(Challenge);

void Challenge::Bind(Fields& f) {
    f("listContents", listContents_);
    f("menuButtons", menuButtons_);
    f("recieveButton", recieveButton_);
    f.Handler("OnClickReceiveButton", this, &Challenge::OnClickReceiveButton);
}

void Challenge::OnCreate() {
    menuButtons_->onClickButton = {this, &Challenge::OnTab};
    // Set before the first fetch, because rows copy this callback while they are filled. The row
    // brings its own schedule id, so the claim does not depend on the selected tab.
    listContents_->onClickButton = {this, [this](const ChallengeData& row) {
                                        PlayOk();
                                        Receive(row.achievement->id, row.scheduleId);
                                    }};
    StartRoutine(GetChallengeList(0));
}

// `requestPage` is 0 on opening and the page in view after a claim. If the request fails, tabs and
// rows stay as they were.
Routine Challenge::GetChallengeList(int requestPage) {
    const Reply reply = co_await Request(NetworkAPI::GetChallenges);
    if (!reply) co_return;
    challenges_ = reply->challenges;
    ChooseSchedule();
    SetButtons();
    ChangeListContents(ChallengeArgments::RequestScheduleId, requestPage);
}

RefList<R::Challenge> Challenge::OfType(ChallengeType type) const {
    return challenges_.Where([=](const Schedule& schedule) { return schedule->type == int(type); });
}

Challenge::Schedule Challenge::FirstOfType(ChallengeType type) const {
    const auto schedules = OfType(type);
    return schedules.empty() ? nullptr : schedules.front();
}

void Challenge::ChooseSchedule() {
    ChallengeType& type = ChallengeArgments::RequestChallengeType;
    int& scheduleId = ChallengeArgments::RequestScheduleId;
    // Only an event is looked up by id, because several may run at once. With type `Event` and id
    // 7 this finds schedule 7, while the other types ignore the id and take their first schedule.
    Schedule chosen =
        type == ChallengeType::Event && scheduleId != 0
            ? challenges_.Find([&](const Schedule& schedule) { return schedule->scheduleId == scheduleId; })
            : FirstOfType(type);
    // If event 7 has ended, the inner assignment also turns the stored type to `Daily`, so that
    // type and id keep matching.
    if (!chosen && (type == ChallengeType::Beginner || type == ChallengeType::Event))
        chosen = FirstOfType(type = ChallengeType::Daily);
    scheduleId = chosen ? chosen->scheduleId : 0;
}

void Challenge::SetButtons() {
    achievedCount_.clear();
    SetButton(ButtonID::Daily, FirstOfType(ChallengeType::Daily));
    const Schedule beginner = FirstOfType(ChallengeType::Beginner);
    // Must come before the hiding, which erases the id stored here. The other way round, a hidden
    // tab would keep the id 0 and could be selected.
    SetButton(ButtonID::Beginner, beginner);
    beginner ? menuButtons_->ShowButton(ButtonID::Beginner) : menuButtons_->HideButton(ButtonID::Beginner);

    menuButtons_->ResetEventButtons();
    const auto events = OfType(ChallengeType::Event);
    // No events need no branch: the reset has left the single tab visible, with no schedule and a
    // count of 0.
    if (events.size() == 1) {
        SetButton(ButtonID::Event, events.front());
    } else if (events.size() > 1) {
        menuButtons_->HideButton(ButtonID::Event);
        // With five events, the first three go to `Event1` to `Event3` and the others get no tab.
        for (int i = 0; i < std::min(events.size(), ChallengeMenuButtons::kEventTabs); ++i) {
            const ButtonID id{int(ButtonID::Event1) + i};
            menuButtons_->ShowButton(id);
            SetButton(id, events[i]);
        }
    }

    SetButton(ButtonID::Diorama, FirstOfType(ChallengeType::Diorama));
    // Needs the ids of all tabs in place, since it searches them. The receive button comes after
    // it because it reads the selected tab.
    menuButtons_->SetActiveButon(ChallengeArgments::RequestScheduleId);
    SetReceiveButtonStat();
}

void Challenge::SetButton(ButtonID id, const Schedule& schedule) {
    const int scheduleId = schedule ? schedule->scheduleId : 0;
    const int ready = schedule ? static_cast<int>(std::ranges::count_if(schedule->achievements, IsReady)) : 0;
    menuButtons_->SetAchievedCount(id, ready);
    menuButtons_->SetScheduleId(id, scheduleId);
    achievedCount_[scheduleId] = ready;
}

void Challenge::SetReceiveButtonStat() {
    // `[]` enters 0 for an unknown id, so a tab without a schedule disables the button.
    recieveButton_->interactable = achievedCount_[menuButtons_->GetActiveButtonScheduleId()] > 0;
}

void Challenge::ChangeListContents(int scheduleId, int requestPage) {
    listContents_->SetData(
        challenges_.Where([=](const Schedule& schedule) { return schedule->scheduleId == scheduleId; }), requestPage);
}

void Challenge::OnTab(ButtonID id) {
    // The numbered event tabs all become `Event`, and the schedule id tells them apart. Storing
    // both brings the player back to this tab when the list is fetched again.
    ChallengeArgments::RequestChallengeType = id == ButtonID::Daily      ? ChallengeType::Daily
                                              : id == ButtonID::Beginner ? ChallengeType::Beginner
                                              : id == ButtonID::Diorama  ? ChallengeType::Diorama
                                                                         : ChallengeType::Event;
    ChallengeArgments::RequestScheduleId = menuButtons_->GetActiveButtonScheduleId();
    ChangeListContents(ChallengeArgments::RequestScheduleId, 0);
    SetReceiveButtonStat();
}

void Challenge::OnClickReceiveButton() {
    const int scheduleId = menuButtons_->GetActiveButtonScheduleId();
    if (achievedCount_[scheduleId] > 0) Receive(kEveryAchievement, scheduleId);
}

void Challenge::Receive(int id, int scheduleId) {
    // One claim at a time, for rows and button alike. The routine also spans the reward window and
    // the new fetch, so presses until then are dropped.
    if (!receiving_.IsRunning()) receiving_ = StartRoutine(GetChallengeReward(id, scheduleId));
}

Routine Challenge::GetChallengeReward(int id, int scheduleId) {
    NowLoading::Guard loading;
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::GetChallengeReward(id, scheduleId, done); });
    if (reply) {
        // `TakeRewards` passes over gold, gems and friend points, since the currencies are taken
        // from the reply's user data here.
        UserDataUtil::TakeCurrencies(reply->userData);
        co_await TakeRewards(reply->challengeReward);
        // Released by hand, as the guard would otherwise last until the routine ends and cover the
        // wait for the reward window.
        loading.Release();

        const auto window = CreateRewardWindow(reply->challengeReward);
        if (!window) co_return;
        co_await window->ShowAndWait();
    }
    // Also after a refusal, which may be for a challenge that has ended meanwhile.
    if (!SceneControlHelper::IsLoading()) co_await GetChallengeList(listContents_->CurrentPage());
}
