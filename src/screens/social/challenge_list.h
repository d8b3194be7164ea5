#pragma once

#include "data/records/challenge.h"
#include "ui/costume/costume_icon.h"
#include "ui/costume/icons.h"
#include "ui/widgets/paged_list.h"
#include "ui/widgets/tab_bar.h"

/// The tabs of the challenges screen. Each stands for a schedule and counts the rewards that wait in it.
class ChallengeMenuButtons : public Component {
public:
    /// In the order of the layout's tabs. `Event` stands in for the numbered ones while at most one event runs.
    ENGINE_MEMBER_ENUM(ChallengeButtonID, Daily = 1, Beginner, Event, Event1, Event2, Event3, Diorama)
    static constexpr int kEventTabs = 3;

    /// After the pressed tab has been selected.
    Callback<ChallengeButtonID> onClickButton;

    void SetAchievedCount(ChallengeButtonID id, int count);
    void SetScheduleId(ChallengeButtonID id, int scheduleId) { scheduleIds_[id] = scheduleId; }
    /// Shows the single event tab, and none of the event tabs stands for a schedule.
    void ResetEventButtons();
    void ShowButton(ChallengeButtonID id) { TabOf(id)->SetActive(true); }
    /// A hidden tab stands for no schedule, so it is never selected.
    void HideButton(ChallengeButtonID id);
    /// Selects the last tab that stands for the schedule, if any does.
    void SetActiveButon(int scheduleId);
    /// 0 when the selected tab stands for none.
    int GetActiveButtonScheduleId() const;

    void Bind(Fields& f) override;

private:
    Handle<Button> TabOf(ChallengeButtonID id) const { return tabs_->Tab(int(id) - 1); }
    void OnTab(int index) { onClickButton(ChallengeButtonID(index + 1)); }

    Handle<TabBar> tabs_;
    std::map<ChallengeButtonID, int> scheduleIds_;
};

/// One row of the list.
struct ChallengeData {
    int scheduleId = 0;
    Ref<OrsolResponse::ChallengeAchievement> achievement;
};

class ChallengeListPanel : public Component {
public:
    Callback<ChallengeData> onClickButton;

    void SetData(const ChallengeData& data);
    void Bind(Fields& f) override;

private:
    void ShowReward(const Ref<OrsolResponse::ChallengeReward>& reward);
    void ShowItem(int itemId, int icon, int count);
    void OnClickButton() { onClickButton(data_); }

    /// Normal, and featured.
    std::vector<Ref<Sprite>> swapBasePanelImages_;
    Handle<Image> basePanel_;
    Handle<ItemIcon> itemIcon_;
    Handle<ModelCostumeIcon> modelCostumeIcon_;
    Handle<CostumeIconA> costumeIcon_;
    Handle<Text> titleText_, descriptionText_, progressText_, endDateText_;
    Handle<Node> achievedMark_;
    Handle<Button> button_;
    ChallengeData data_;
};

class ChallengeListContents : public Component {
public:
    Callback<ChallengeData> onClickButton;

    /// Lists the achievements of all those schedules.
    void SetData(const RefList<OrsolResponse::Challenge>& data, int requestPage);
    int CurrentPage() const { return list_->Page(); }

    void Bind(Fields& f) override { f("list", list_); }

private:
    Handle<PagedList> list_;
    std::vector<ChallengeData> listData_;
};
