/*
 * Draws a battle member on a card with skill buttons, and moves a sheet of such cards up, down and
 * sideways. MemberContainer hands the members to both the row of panels and the sheet, and points
 * the row's clicks at BattleManager. In the sheet, Show, Hide and Page start coroutines whose
 * handle goes into sliding_, which Show and Page test so that movements do not overlap. isShow_
 * turns true once the slide up has ended and false once the slide down has. Between slides
 * current_ is the card in view, while temporary_ waits aside for the next paging.
 */
#include "screens/battle_panel/member_detail.h"

#include "screens/battle_panel/battle_manager.h"

namespace orsol::battle {

ENGINE_COMPONENT_AS(MemberDetail, "PanelMemberCard");
ENGINE_COMPONENT_AS(MemberDetailList, "PanelMemberSheet");
ENGINE_COMPONENT_AS(MemberContainer, "PanelMemberContainer");

void MemberDetail::Bind(Fields& f) {
    f("memberIcon", memberIcon_);
    f("elementBadge", elementBadge_);
    f("indexIcon", indexIcon_);
    f("skill", skills_);
    f("inactive", inactive_);
    f.Handler("OnUseSkillClicked", this, &MemberDetail::OnUseSkillClicked);
    f.Handler("ShowConditionInfoDialog", this, &MemberDetail::ShowConditionInfoDialog);
}

// A null or non-existent status is stored all the same, so that IsExist and IsAlive answer for it,
// but the pictures then stay as they were.
void MemberDetail::Init(Ref<MemberStatus> status) {
    status_ = std::move(status);
    if (!IsExist()) return;
    indexIcon_->sprite = BattleResources::GetIndexIcon(status_->Index);
    elementBadge_->sprite = BattleResources::GetMemberElementIcon(status_->Element);
    status_->GetMemberLargeIcon(memberIcon_);
    for (int skill = 0; skill < kSkillSlots; ++skill) status_->GetSkillLargeIcon(skill, skills_.at(skill).icon);
}

void MemberDetail::UpdateStatus() {
    if (!IsAlive()) return;
    // skills_ needs at least kSkillSlots entries, since at() throws past the end. SetActive runs
    // after this loop, so its interactable value is the last one written to each button.
    for (int skill = 0; skill < kSkillSlots; ++skill) skills_.at(skill).Show(*status_, skill, inactive_);
    SetActive(!status_->IsApraxia());
}

void MemberDetail::SetActive(bool active) {
    elementBadge_->color = indexIcon_->color = active ? engine::Color::White() : inactive_;
    for (const auto& skill : skills_) skill.button->interactable = active;
}

void MemberDetail::OnUseSkillClicked(int skill) {
    BattleManager::Instance()->OnUseSkillButtonClicked(status_->Index, skill);
}

void MemberDetail::ShowConditionInfoDialog() {
    BattleManager::Instance()->ShowMemberConditionInfoDialog(status_->Index);
}

void MemberDetailList::Bind(Fields& f) {
    f("movable", movable_);
    f("current", current_);
    f("temporary", temporary_);
    f("foreground", foreground_);
    f("prev", prev_);
    f("next", next_);
    f("duration", duration_);
    f("hidePosY", hidePosY_);
    f("showPosY", showPosY_);
    f("outPosX", outPosX_);
    f("beginPosX", beginPosX_);
    f("endPosX", endPosX_);
    f.Handler("Prev", this, &MemberDetailList::Prev);
    f.Handler("Next", this, &MemberDetailList::Next);
    f.Handler("Hide", this, &MemberDetailList::Hide);
}

// Sets up the resting state that the routines start from: sheet down, current_ in place,
// temporary_ parked at outPosX_.
void MemberDetailList::OnCreate() {
    foreground_->SetActive(false);
    PlaceSheet(hidePosY_);
    PlaceCard(*current_, endPosX_);
    PlaceCard(*temporary_, outPosX_);
    current_->Clear();
    temporary_->Clear();
}

float MemberDetailList::EaseOutCubic(float begin, float end, float t) {
    return (end - begin) * ((t - 1) * (t - 1) * (t - 1) + 1) + begin;
}

void MemberDetailList::PlaceSheet(float y) { movable_->SetAnchoredPosition({movable_->AnchoredPosition().x, y}); }

void MemberDetailList::PlaceCard(MemberDetail& card, float x) {
    card.GetRect().SetAnchoredPosition({x, card.GetRect().AnchoredPosition().y});
}

void MemberDetailList::Show(int memberIndex) {
    if (isShow_ || sliding_) return;
    currentIndex_ = memberIndex;
    sliding_ = StartRoutine(ShowRoutine());
}

void MemberDetailList::Hide() {
    // The running slide's handle is passed on before sliding_ is overwritten, so the new routine
    // can wait for it.
    if (isShow_ || sliding_) sliding_ = StartRoutine(HideRoutine(sliding_));
}

void MemberDetailList::Page(int step) {
    if (sliding_) return;
    const int count = static_cast<int>(statusList_.size());
    for (int distance = 1; distance <= count; ++distance) {
        // Adding count keeps the sum from going negative: with 5 members, index 0 and step -1,
        // distance 1 gives (0 - 1 + 5) % 5 = 4. An empty list never gets here, so there is no
        // division by zero.
        const int index = (currentIndex_ + step * distance + count) % count;
        if (!statusList_[index]->IsAlive()) continue;
        currentIndex_ = index;
        sliding_ = StartRoutine(PageRoutine(static_cast<float>(step)));
        return;
    }
}

Routine MemberDetailList::Slide(float from, float to, std::function<void(float)> place) {
    foreground_->SetActive(true);
    for (float elapsed = 0; elapsed < duration_; elapsed += engine::Time::Delta()) {
        place(EaseOutCubic(from, to, elapsed / duration_));
        co_await engine::NextFrame();
    }
    // The loop ends while t is still below 1, so the exact end is placed here. With a duration of
    // zero this is the only placement.
    place(to);
    foreground_->SetActive(false);
}

Routine MemberDetailList::ShowRoutine() {
    const bool canPage = std::ranges::count_if(statusList_, [](const auto& status) { return status->IsAlive(); }) > 1;
    prev_->SetActive(canPage);
    next_->SetActive(canPage);
    current_->Init(statusList_.at(currentIndex_));
    current_->UpdateStatus();
    auto slide = Slide(hidePosY_, showPosY_, [this](float y) { PlaceSheet(y); });
    co_await slide;
    isShow_ = true;
}

Routine MemberDetailList::HideRoutine(engine::RoutineHandle before) {
    // Sliding down starts from showPosY_, so the earlier movement has to finish first. After a
    // slide up, isShow_ is true by now; after another Hide it is false, and there is nothing left
    // to do.
    co_await before;
    if (!isShow_) co_return;
    auto slide = Slide(showPosY_, hidePosY_, [this](float y) { PlaceSheet(y); });
    co_await slide;
    current_->Clear();
    temporary_->Clear();
    isShow_ = false;
}

/// `side` is 1 for a card that enters from the right, and -1 from the left.
Routine MemberDetailList::PageRoutine(float side) {
    temporary_->Init(statusList_.at(currentIndex_));
    temporary_->UpdateStatus();
    auto slide = Slide(side * beginPosX_, endPosX_, [this, side](float x) {
        PlaceCard(*temporary_, x);
        // The old card keeps beginPosX_ away from the new one. With side 1 and 1030, the new card
        // goes from 1030 to 0 while the old one goes from 0 to -1030.
        PlaceCard(*current_, x - side * beginPosX_);
    });
    co_await slide;
    // The cards swap back their roles: current_ takes over the member just brought in and returns
    // to the middle, so temporary_ is free for the next page.
    current_->Init(*temporary_);
    current_->UpdateStatus();
    PlaceCard(*current_, endPosX_);
    PlaceCard(*temporary_, outPosX_);
}

void MemberContainer::Bind(Fields& f) {
    f("memberList", memberList_);
    f("memberDetailList", memberDetailList_);
}

void MemberContainer::Init(const MemberStatusList& members, int teamIndex) {
    const auto battle = BattleManager::Instance().Get();
    for (int member = 0; member < kMemberSlots; ++member) {
        Panel(member).onClicked = {battle, &BattleManager::OnMemberPanelClicked};
        Panel(member).onConditionsClicked = {battle, &BattleManager::ShowMemberConditionInfoDialog};
    }
    memberList_->Show(members, teamIndex);
    // This only replaces the list. The sheet's cards read it when ShowRoutine or PageRoutine next
    // runs.
    memberDetailList_->InitStatus(members);
}

}  // namespace orsol::battle
