/*
 * Runs a side menu that brings one of two lists into view by sliding its own rectangle, and a
 * button that toggles a hold on the eyes or head. ShowList opens a list at once when none is open;
 * otherwise it closes the current one and leaves the wanted kind in nextListType_, which the end
 * of the slide opens. The target place is derived from currentListType_ and hidden_, so these are
 * set before MoveToViewMenuObject is called.
 */
#include "screens/member/member_view_menu.h"

#include "app/sound_helper.h"
#include "screens/member/member_rules.h"
#include "ui/widgets/animations.h"

ENGINE_COMPONENT(MemberViewMenu);
ENGINE_COMPONENT(MemberViewMenuSwitchBtn);

namespace {

constexpr std::array kTabs{StaresListType::Costume, StaresListType::Pose, StaresListType::Face, StaresListType::Bg};

// A kind that is not in kTabs, such as None, gives 4, one past the last tab. ShowList passes that
// on when a list closes with none to follow.
int TabOf(StaresListType type) { return static_cast<int>(std::ranges::find(kTabs, type) - kTabs.begin()); }

}  // namespace

void MemberViewMenu::Bind(Fields& f) {
    f("goViewMenuBtns", goViewMenuBtns_);
    f("tabs", tabs_);
    f("memberCostumeChangeList", memberCostumeChangeList_);
    f("memberViewItemList", memberViewItemList_);
    f.Handler("OnClickMemberViewMenuTabBtn", this, &MemberViewMenu::OnClickMemberViewMenuTabBtn);
}

void MemberViewMenu::OnClickBtnCostume() {
    PlayOk();
    ShowList(StaresListType::Costume);
}

void MemberViewMenu::OnClickMemberViewMenuTabBtn(int btnNumber) {
    // A number outside 0 to 3 makes at() throw std::out_of_range.
    const StaresListType type = kTabs.at(btnNumber);
    if (type == StaresListType::Costume) return ModelCostumeList ? OnClickBtnCostume() : onCostumesMissing();
    PlayOk();
    ShowList(type);
}

void MemberViewMenu::ShowList(StaresListType nextType) {
    if (currentListType_ == StaresListType::None) return Open(nextType);
    // With Pose open, pressing Pose stores None and only closes; pressing Face stores Face, which
    // opens on arrival.
    nextListType_ = nextType == currentListType_ ? StaresListType::None : nextType;
    currentListType_ = StaresListType::None;
    tabs_->Select(TabOf(nextListType_));
    MoveToViewMenuObject();
}

void MemberViewMenu::Open(StaresListType type) {
    const auto chara = MemberRules::ChosenMember();
    const bool isCostume = type == StaresListType::Costume;
    memberCostumeChangeList_->SetActive(isCostume);
    memberViewItemList_->SetActive(!isCostume);
    if (isCostume)
        memberCostumeChangeList_->SetData(ModelCostumeList, chara->equippedCostumeId);
    else
        memberViewItemList_->SetData(MemberRules::GetSelectableStaresList(*chara, type), type);
    currentListType_ = type;
    // Cleared so that the end of the opening slide does not call Open again.
    nextListType_ = StaresListType::None;
    tabs_->Select(TabOf(type));
    MoveToViewMenuObject();
}

void MemberViewMenu::Hide() {
    hidden_ = true;
    MoveToViewMenuObject();
}

void MemberViewMenu::Show() {
    hidden_ = false;
    MoveToViewMenuObject();
}

void MemberViewMenu::MoveToViewMenuObject() {
    constexpr float kSeconds = 0.2f;
    const float list = currentListType_ == StaresListType::None      ? 0
                       : currentListType_ == StaresListType::Costume ? memberCostumeChangeList_->GetRect().Size().x
                                                                     : memberViewItemList_->GetRect().Size().x;
    const Vec2 from = GetRect().AnchoredPosition();
    // With buttons 100 wide and a list 300 wide, x is -300 when open, 0 when closed and 400 when
    // hidden.
    const Vec2 to(hidden_ ? goViewMenuBtns_->GetRect().Size().x + list : -list, from.y);
    const auto step = [this, from, to](float t) { GetRect().SetAnchoredPosition(engine::Lerp(from, to, t)); };
    // A Hide during a change of lists replaces the slide, but the new one ends here too, so the
    // next list still opens, out of view.
    const auto arrive = [this] {
        goViewMenuBtns_->interactable = true;
        if (nextListType_ != StaresListType::None) Open(nextListType_);
    };
    goViewMenuBtns_->interactable = false;
    // Only one slide may move the rectangle. The new one starts from the present position, so an
    // interrupted move goes on without a jump.
    slide_.Stop();
    slide_ =
        engine::Tween(kSeconds, {this, step},
                      {.ease = Orsol::UI::Easing(dvn::Tween::EaseType::easeOutExpo), .onFinished = {this, arrive}});
}

void MemberViewMenuSwitchBtn::Bind(Fields& f) {
    f("modelEvent", modelEvent_);
    f.Handler("OnClickBtnFixingEyes", this, &MemberViewMenuSwitchBtn::OnClickBtnFixingEyes);
    f.Handler("OnClickBtnFixingHead", this, &MemberViewMenuSwitchBtn::OnClickBtnFixingHead);
}

// Both handlers flip the same isOn_, so eyes and head each need a component of their own.
bool MemberViewMenuSwitchBtn::Switch() {
    PlayOk();
    isOn_ = !isOn_;
    GetComponent<ButtonSpriteSwap>()->SetSwapped(isOn_);
    return isOn_;
}
