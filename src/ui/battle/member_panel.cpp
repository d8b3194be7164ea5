/*
 * Shows a team's members from their MemberStatus. Init comes first: it chooses between a filled
 * and an empty slot and requests the pictures. UpdateStatus then reads the same status again on
 * every call, redraws the numbers and ends in SwitchPhase, which settles the button, the grey
 * cover and the retire mark. MemberPanelList runs both steps for its panels.
 */
#include "ui/battle/member_panel.h"

#include "ui/battle/catalogs.h"

namespace orsol::battle {

using engine::Color;

ENGINE_COMPONENT_AS(MemberPanel, "PanelMember");
ENGINE_COMPONENT_AS(MemberPanelList, "PanelMemberList");

void SkillView::Bind(Fields& f) {
    f("icon", icon);
    f("turn", turn);
    f.Optional("skillName", name);
    f.Optional("skillButton", button);
}

// Visibility is set before the early return, so that a missing skill also hides what an earlier
// one left behind. The turn count shows only for a skill that exists and cannot be used yet.
void SkillView::Show(const MemberStatus& member, int skill, Color inactive) const {
    const auto& shown = member.Skills.at(skill);
    const bool ready = member.CanInvokeSkill(skill);
    icon->SetActive(shown.has_value());
    if (button) button->SetActive(shown.has_value());
    turn->SetActive(shown && !ready);
    if (!shown) return;
    icon->color = ready ? Color::White() : inactive;
    turn->text = std::to_string(shown->turn);
    if (name) name->text = shown->name;
}

void MemberPanel::Bind(Fields& f) {
    CombatantPanel::Bind(f);
    f("isFooter", isFooter_);
    f("exist", exist_);
    f("retire", retire_);
    f("empty", empty_);
    f("cover", cover_);
    f("rarityIcon", rarityIcon_);
    f("memberIcon", memberIcon_);
    f("indexIcon", indexIcon_);
    f.Optional("supporterIcon", supporterIcon_);
    f("skill", skills_);
    f("hpValue", hpValue_);
    f.Optional("atkValue", atkValue_);
    f.Optional("button", button_);
    f("inactive", inactive_);
    f.Handler("OnClicked", this, &MemberPanel::OnClicked);
    f.Handler("ShowConditionInfoDialog", this, &MemberPanel::ShowConditionInfoDialog);
}

// Resetting the phase matters when a panel is reused: after a fallen member, UpdateStatus would
// otherwise skip the skills and conditions of the new one. The old portrait is cleared at once, so
// an empty slot does not keep it.
void MemberPanel::Init(Ref<MemberStatus> status) {
    status_ = std::move(status);
    phase_ = Phase::None;
    PictureSlot::Clear(memberIcon_);
    exist_->SetActive(IsExist());
    retire_->SetActive(false);
    empty_->SetActive(!IsExist());
    if (!IsExist()) return;

    rarityIcon_->sprite = BattleResources::GetRarityIcon(status_->Rarity);
    isFooter_ ? status_->GetMemberFooterIcon(memberIcon_) : status_->GetMemberIcon(memberIcon_);
    for (int skill = 0; skill < kSkillSlots; ++skill) status_->GetSkillSmallIcon(skill, skills_.at(skill).icon);
    ShowSkills();
}

void MemberPanel::ShowSkills() {
    for (int skill = 0; skill < kSkillSlots; ++skill) skills_.at(skill).Show(*status_, skill, inactive_);
}

void MemberPanel::UpdateStatus() {
    if (!IsExist()) return;
    ShowHp(*status_);
    // Damage may take the value below zero; -30 is shown as 0.
    hpValue_->text = std::to_string(std::max(status_->CurHp, 0));
    if (atkValue_) atkValue_->text = std::to_string(status_->Atk);
    // This tests the phase from the previous update, so the update in which a member falls still
    // draws skills and conditions once. Later ones leave them alone while the member stays down.
    if (phase_ != Phase::Dead) {
        ShowSkills();
        ShowConditions(*status_);
    }
    SwitchPhase(IsAlive() ? Phase::Alive : Phase::Dead);
}

// A fallen member is always greyed. For any other phase the grey follows IsApraxia, but is left as
// it is while an effect plays. That branch reads `status_`, so it must be set by then. The button
// depends on the phase alone, not on the grey.
void MemberPanel::SwitchPhase(Phase phase) {
    phase_ = phase;
    if (button_) button_->interactable = phase == Phase::Alive;
    if (phase == Phase::Dead)
        SetActive(false);
    else if (!status_->IsEffectPlaying)
        SetActive(!status_->IsApraxia());
    retire_->SetActive(phase == Phase::Dead);
}

void MemberPanel::SetActive(bool active) {
    cover_->SetActive(!active);
    for (const auto& badge : {rarityIcon_, indexIcon_, supporterIcon_})
        if (badge) badge->color = active ? Color::White() : inactive_;
}

void MemberPanel::SetSupporterIcon(bool active) {
    if (supporterIcon_) supporterIcon_->SetActive(active);
}

// Each panel finds its member by its own index, not by its place in the list.
void MemberPanelList::Show(const MemberStatusList& members, int teamIndex) {
    for (const auto& panel : memberPanels_) {
        panel->Init(members.at(panel->Index()));
        panel->UpdateStatus();
        panel->SetSupporterIcon(teamIndex == kSupporterTeam && panel->Index() == kSupporterSlot);
    }
}

// Not lasting: the next UpdateStatus of a panel may lift the grey again through SwitchPhase.
void MemberPanelList::InactiveAll() {
    for (const auto& panel : memberPanels_) panel->SetActive(false);
}

}  // namespace orsol::battle
