#pragma once

#include "ui/battle/hud_controls.h"
#include "ui/battle/status.h"
#include "ui/popups/base_dialog.h"

/// The panel battle's own popups. The creators return them unopened.
namespace orsol::battle {

/// Changes the running battle's settings, and stores each change at once.
class BattleSettingDialog : public Orsol::UI::BaseDialog {
public:
    static Handle<BattleSettingDialog> Create();

    /// The first two run once the player has confirmed; the dialog then closes.
    Action onBackHomeButtonClicked, onRetireButtonClicked, onRescueButtonClicked, onEntrantButtonClicked;

    Routine OnRetireButtonClicked();
    Routine OnBackHomeButtonClicked();
    void OnRescueButtonClicked() { onRescueButtonClicked(); }
    void OnEntrantButtonClicked() { onEntrantButtonClicked(); }

    void Bind(Fields& f) override;

private:
    void Init();

    Handle<ToggleController> elementCorrelation_, useSkillConfirm_, cameraEffect_;
    Handle<Toggle> isAutoTeamSelectNextWave_, isAutoStartBattle_, isAutoTeamSelectNextTeam_;
    Handle<Node> rescueButton_, entrantButton_;
};

class BattleUseSkillDialog : public Orsol::UI::BaseDialog {
public:
    /// Only a skill that is ready (`isActive`) gets an OK button.
    static Handle<BattleUseSkillDialog> Create(Ref<Sprite> icon, const OrsolResponse::BattleSkill& skill,
                                               bool isActive);
    void Bind(Fields& f) override;

private:
    Handle<Image> icon_;
    Handle<Text> skillName_, recast_, time_, description_;
};

class BattleConditionInfoDialog : public Orsol::UI::BaseDialog {
public:
    struct ConditionData {
        ConditionType type{};
        ElementType element{};
        /// An empty `remaining` is for good.
        std::string description, remaining;
    };

    /// A member's conditions always count in turns; an enemy's may count in seconds.
    static std::vector<ConditionData> Describe(const ConditionList& conditions, bool ofEnemy);
    static Handle<BattleConditionInfoDialog> Create(const std::vector<ConditionData>& conditions);
    void Bind(Fields& f) override;

private:
    Handle<ScrollRect> scroll_;
    Handle<Node> empty_;
};

class BattleConditionNode : public Component {
public:
    static std::string GetRemainingString(const std::string& remaining);

    void Init(const BattleConditionInfoDialog::ConditionData& condition);
    void Bind(Fields& f) override;

private:
    Handle<Image> icon_;
    Handle<Text> description_, remaining_;
};

}  // namespace orsol::battle
