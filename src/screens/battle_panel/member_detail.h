#pragma once

#include "ui/battle/member_panel.h"

namespace orsol::battle {

/// A card of the member sheet: one member, with her skills as buttons.
class MemberDetail : public Component {
public:
    void Init(Ref<MemberStatus> status);
    /// Takes over what the other card shows.
    void Init(const MemberDetail& other) { Init(other.status_); }
    /// Does nothing for a member who is down.
    void UpdateStatus();
    /// Greys the badges and bars the skills, or lifts that.
    void SetActive(bool active);
    void Clear() { PictureSlot::Clear(memberIcon_); }

    bool IsExist() const { return status_ && status_->IsExist; }
    bool IsAlive() const { return status_ && status_->IsAlive(); }

    void OnUseSkillClicked(int skill);
    void ShowConditionInfoDialog();

    void Bind(Fields& f) override;

private:
    Handle<Image> memberIcon_, elementBadge_, indexIcon_;
    std::vector<SkillView> skills_;
    engine::Color inactive_ = engine::Color::Gray();
    Ref<MemberStatus> status_;
};

/// The sheet that slides up over the member row, and pages through the living members.
class MemberDetailList : public Component {
public:
    static float EaseOutCubic(float begin, float end, float t);

    void InitStatus(MemberStatusList statuses) { statusList_ = std::move(statuses); }
    /// Does nothing while it is up or on its way.
    void Show(int memberIndex);
    /// Takes effect once a slide that is under way has ended.
    void Hide();
    void Prev() { Page(-1); }
    void Next() { Page(1); }

    bool IsShow() const { return isShow_; }
    int CurrentIndex() const { return currentIndex_; }

    void Bind(Fields& f) override;

private:
    void OnCreate() override;
    void Page(int step);
    Routine ShowRoutine();
    Routine HideRoutine(engine::RoutineHandle before);
    Routine PageRoutine(float side);
    /// Gives `place` each frame's value, under a cover that takes the touches.
    Routine Slide(float from, float to, std::function<void(float)> place);
    void PlaceSheet(float y);
    static void PlaceCard(MemberDetail& card, float x);

    Handle<engine::RectTransform> movable_;
    Handle<MemberDetail> current_, temporary_;
    Handle<Node> foreground_, prev_, next_;
    float duration_ = 0.5f, hidePosY_ = -224, showPosY_ = 0, outPosX_ = 1200, beginPosX_ = 1030, endPosX_ = 0;
    int currentIndex_ = 0;
    bool isShow_ = false;
    MemberStatusList statusList_;
    engine::RoutineHandle sliding_;
};

/// The member row and its sheet, as one thing for the battle to talk to.
class MemberContainer : public Component {
public:
    MemberPanel& Panel(int memberIndex) const { return (*memberList_)[memberIndex]; }
    /// Draws a new team in the row, and gives it to the sheet.
    void Init(const MemberStatusList& members, int teamIndex);
    void UpdateStatus(int memberIndex) { Panel(memberIndex).UpdateStatus(); }
    void InactiveAll() { memberList_->InactiveAll(); }
    void ShowMemberDetail(int memberIndex) { memberDetailList_->Show(memberIndex); }
    void HideMemberDetail() { memberDetailList_->Hide(); }

    void Bind(Fields& f) override;

private:
    Handle<MemberPanelList> memberList_;
    Handle<MemberDetailList> memberDetailList_;
};

}  // namespace orsol::battle
