#pragma once

#include "ui/battle/combatant_panel.h"

namespace orsol::battle {

/// One skill of a panel or of the member sheet: its icon, grey while it recharges, and the turns that are left.
struct SkillView {
    Handle<Image> icon;
    Handle<Text> turn;
    /// Only on the sheet.
    Handle<Text> name;
    Handle<Button> button;

    void Show(const MemberStatus& member, int skill, engine::Color inactive) const;
    void Bind(Fields& f);
};

/// A member in the battle's row, the opening banner or the team window.
class MemberPanel : public CombatantPanel {
public:
    enum class Phase { None, Alive, Dead };

    /// An absent status shows an empty slot.
    void Init(Ref<MemberStatus> status);
    void UpdateStatus();
    void SwitchPhase(Phase phase);
    /// Greys the panel, or lifts that. It stays on the screen.
    void SetActive(bool active);
    void SetSupporterIcon(bool active);

    bool IsExist() const { return status_ && status_->IsExist; }
    bool IsAlive() const { return status_ && status_->IsAlive(); }
    bool IsButtonEnabled() const { return button_->IsEnabled(); }

    /// Both get the panel's index.
    Callback<int> onClicked, onConditionsClicked;
    void OnClicked() { onClicked(Index()); }
    void ShowConditionInfoDialog() { onConditionsClicked(Index()); }

    void Bind(Fields& f) override;

private:
    void ShowSkills();

    bool isFooter_ = true;
    Handle<Node> exist_, retire_, empty_, cover_;
    Handle<Image> rarityIcon_, memberIcon_, supporterIcon_, indexIcon_;
    std::vector<SkillView> skills_;
    Handle<Text> hpValue_, atkValue_;
    Handle<Button> button_;
    engine::Color inactive_ = engine::Color::Gray();
    Ref<MemberStatus> status_;
    Phase phase_ = Phase::None;
};

/// The four panels of a team, in slot order.
class MemberPanelList : public Component {
public:
    MemberPanel& operator[](int id) const { return *memberPanels_.at(id); }
    /// Draws the whole team.
    void Show(const MemberStatusList& members, int teamIndex);
    void InactiveAll();

    void Bind(Fields& f) override { f("memberPanels", memberPanels_); }

private:
    std::vector<Handle<MemberPanel>> memberPanels_;
};

}  // namespace orsol::battle
