/*
 * Declares the panel of a combatant and the pieces that show conditions: the icons in its row, the
 * popup and the popup's rows. Panels, icons and rows come from static functions that instantiate a
 * prefab and initialise it. The owner then sets MaxHp and pushes changes in, while the panel keeps
 * the drawn gauge values and the condition list itself.
 */
#pragma once

#include "screens/battle/battle_assets.h"
#include "ui/popups/base_dialog.h"

namespace orsol::battle2 {

using ConditionList = RefList<Battle::Update::Condition>;

/// The panel over a combatant: element, level, gauges, conditions and an enemy's next skill.
class BattleStatus : public Component {
public:
    static constexpr int MaxAction = MAX_ACTION_GAUGE;

    static Handle<BattleStatus> CreateMember(const Handle<Node>& parent, Const::Element element, int level);
    static Handle<BattleStatus> CreateEnemy(const Handle<Node>& parent, Const::Element element, int level);

    // The full length of the HP gauge. Set it before ChangeHp, which reads it at the time of the
    // call; a later change does not redraw the bar.
    int MaxHp = 1;

    void ChangeHp(int current, bool animate) { Change(hp_, current, MaxHp, animate); }
    void ChangeAction(int current, bool animate) { Change(action_, current, MaxAction, animate); }
    // Replaces both the icons and the list that the popup shows.
    void ResetConditions(const ConditionList& conditions);
    // Puts one more icon after those that show, and leaves the popup's list as it was.
    void AddCondition(const Battle::Update::Condition& condition);
    /// Of the rows of icons that show.
    float ConditionsHeight() const;
    void ChangeNextSkillIcon(int iconId);
    void ShowConditionDialog();

    void Bind(Fields& f) override;

private:
    // One gauge with its animation.
    struct Bar {
        Handle<Image> image;
        // The value drawn at present, which trails the real one while a tween runs.
        int shown = 0;
        // The running tween, kept so that the next change can stop it.
        engine::RoutineHandle motion;
    };

    static Handle<BattleStatus> Create(const std::string& path, const Handle<Node>& parent, Const::Element element,
                                       int level);
    void Init(Const::Element element, int level);
    void Change(Bar& bar, int current, int max, bool animate);

    Handle<Image> element_, nextSkillIcon_;
    Handle<Text> level_;
    Bar hp_, action_;
    // Parent of the icons, hidden ones included, which wait there to be used again.
    Handle<Node> conditions_;
    /// By `Const::Element`.
    std::vector<Ref<Sprite>> elements_;
    // Icons in use, which may be fewer than the children of conditions_.
    int conditionCount_ = 0;
    ConditionList cache_;
};

/// One icon of a panel's row.
class Condition : public Component {
public:
    static Handle<Condition> Create(int iconId, int turn, const Handle<Node>& parent);

    void Init(int iconId, int turn);
    // Hides the icon but keeps its node, so that a later Init can bring it back.
    void Hide() { SetActive(false); }

    void Bind(Fields& f) override;

private:
    Handle<Image> icon_;
    Handle<Text> turn_;
};

// Its rows are built once from the list given to Create, so an open popup does not follow later
// changes.
class ConditionDialog : public Orsol::UI::BaseDialog {
public:
    static Handle<ConditionDialog> Create(const ConditionList& conditions);
    void Bind(Fields& f) override;

private:
    Handle<ScrollRect> scroll_;
};

/// One row of that popup.
class ConditionNode : public Component {
public:
    static Handle<ConditionNode> Create(const Battle::Update::Condition& condition, const Handle<Node>& parent);

    void Init(const Battle::Update::Condition& condition);
    void Bind(Fields& f) override;

private:
    Handle<Image> icon_;
    Handle<Text> name_, turn_;
};

}  // namespace orsol::battle2
