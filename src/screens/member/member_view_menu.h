#pragma once

#include "screens/member/member_costume_change_list.h"
#include "ui/widgets/tab_bar.h"

/// The viewer's side menu: its tabs slide a list in from the right edge.
class MemberViewMenu : public Component {
public:
    using StaresListType = ::StaresListType;

    RefList<OrsolResponse::MemberModelCostume> ModelCostumeList;
    /// The costume tab has been pressed, and the list has yet to be fetched.
    Action onCostumesMissing;

    /// The open kind closes its list; another opens once that has closed.
    void ShowList(StaresListType nextType);
    void OnClickBtnCostume();
    /// Out of view with its list, and back.
    void Hide();
    void Show();

    void Bind(Fields& f) override;

private:
    void OnClickMemberViewMenuTabBtn(int btnNumber);
    void Open(StaresListType type);
    /// Slides to where the present state has it.
    void MoveToViewMenuObject();

    Handle<CanvasGroup> goViewMenuBtns_;
    Handle<TabBar> tabs_;
    Handle<MemberCostumeChangeList> memberCostumeChangeList_;
    Handle<MemberViewItemList> memberViewItemList_;
    StaresListType currentListType_ = StaresListType::None, nextListType_ = StaresListType::None;
    bool hidden_ = false;
    engine::RoutineHandle slide_;
};

/// Holds the member's eyes or head, and lets go.
class MemberViewMenuSwitchBtn : public Component {
public:
    void Bind(Fields& f) override;

private:
    void OnClickBtnFixingEyes() { modelEvent_->LookEye(Switch()); }
    void OnClickBtnFixingHead() { modelEvent_->LookHead(Switch()); }
    bool Switch();

    Handle<MemberViewModelEvent> modelEvent_;
    bool isOn_ = false;
};
