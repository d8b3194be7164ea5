#pragma once

#include "data/screen_arguments.h"
#include "screens/social/challenge_list.h"

/// The challenges screen. It opens at the schedule that `ChallengeArgments` names.
class Challenge : public Component {
public:
    void Bind(Fields& f) override;

protected:
    void OnCreate() override;

private:
    using ChallengeType = ChallengeArgments::ChallengeType;
    using ButtonID = ChallengeMenuButtons::ChallengeButtonID;
    using Schedule = Ref<OrsolResponse::Challenge>;

    Routine GetChallengeList(int requestPage);
    /// Settles the hand-over on a schedule that exists, or on the daily one.
    void ChooseSchedule();
    void SetButtons();
    /// An absent schedule counts as an empty one with the id 0.
    void SetButton(ButtonID id, const Schedule& schedule);
    void SetReceiveButtonStat();
    void ChangeListContents(int scheduleId, int requestPage);
    RefList<OrsolResponse::Challenge> OfType(ChallengeType type) const;
    Schedule FirstOfType(ChallengeType type) const;

    void OnTab(ButtonID id);
    void OnClickReceiveButton();
    void Receive(int id, int scheduleId);
    Routine GetChallengeReward(int id, int scheduleId);

    Handle<ChallengeListContents> listContents_;
    Handle<ChallengeMenuButtons> menuButtons_;
    Handle<Button> recieveButton_;

    RefList<OrsolResponse::Challenge> challenges_;
    /// By schedule id: the achievements that are ready to be received.
    std::map<int, int> achievedCount_;
    engine::RoutineHandle receiving_;
};
