/*
 * Builds and updates the panel that shows a combatant's state, along with its condition icons and
 * the popup that lists them. Members and enemies differ in the prefab, and share the scaling and
 * setup in Create. Both gauges go through Change, which jumps or tweens from the value now drawn.
 * Condition icons are reused rather than destroyed: ResetConditions hides them and AddCondition
 * fills them again from the front, with conditionCount_ as the position. The list given to the
 * last reset is kept for the popup.
 */
#include "screens/battle/battle_status.h"

#include "screens/battle/hud.h"
#include "ui/battle/status.h"

namespace orsol::battle2 {
namespace {

constexpr float kBarSeconds = 0.25f;

// Type and element packed into one icon number: type 3 with element 2 gives 32. Numbers stay
// distinct as long as the element is below 10.
int IconIdOf(const Battle::Update::Condition& condition) {
    return engine::ToInt(static_cast<int>(condition.type) * 10.0 + static_cast<int>(condition.element));
}

}  // namespace

ENGINE_COMPONENT(BattleStatus);
// The name here differs from the class, and prefabs refer to the component by it.
ENGINE_COMPONENT_AS(Condition, "ConditionIcon");
ENGINE_COMPONENT(ConditionDialog);
ENGINE_COMPONENT(ConditionNode);

void BattleStatus::Bind(Fields& f) {
    f("element", element_);
    f("level", level_);
    f("activeGauge", action_.image);
    f("hpGauge", hp_.image);
    f("conditions", conditions_);
    // A layout may lack this icon, so ChangeNextSkillIcon tests the handle before use.
    f.Optional("nextSkillIcon", nextSkillIcon_);
    f("elements", elements_);
    f.Handler("ShowConditionDialog", this, &BattleStatus::ShowConditionDialog);
}

Handle<BattleStatus> BattleStatus::CreateMember(const Handle<Node>& parent, Const::Element element, int level) {
    return Create("Prefabs/MemberStatus", parent, element, level);
}

Handle<BattleStatus> BattleStatus::CreateEnemy(const Handle<Node>& parent, Const::Element element, int level) {
    return Create("Prefabs/EnemyStatus", parent, element, level);
}

Handle<BattleStatus> BattleStatus::Create(const std::string& path, const Handle<Node>& parent, Const::Element element,
                                          int level) {
    const auto status = BattleCache::Instantiate<BattleStatus>(path, parent);
    status->GetNode().SetLocalScale(Vec3(kHudScale));
    status->Init(element, level);
    return status;
}

void BattleStatus::Init(Const::Element element, int level) {
    // The cast turns a negative element into a huge number, so the single comparison below catches
    // both ends. Anything out of range shows sprite 0, which means that elements_ must not be
    // empty.
    const auto mark = static_cast<std::size_t>(element);
    element_->sprite = elements_.at(mark < elements_.size() ? mark : 0);
    level_->text = engine::ToString(level);
}

// Without animation the value is drawn at once. With it, a bar that shows 100 and goes to 45
// stands at 72 halfway, as 72.5 is rounded down.
void BattleStatus::Change(Bar& bar, int current, int max, bool animate) {
    // The bar is held by reference and outlives this call because both bars are members of the
    // panel. A local Bar would not do.
    const auto show = [&bar, max](int value) {
        bar.shown = value;
        bar.image->fillAmount = battle::GaugeFill(value, max);
    };
    // The old tween has to stop first, or it would go on writing over the new value. The value it
    // had reached remains in bar.shown, and the next motion starts there.
    bar.motion.Stop();
    if (!animate) return show(current);
    // The start is copied, since show overwrites bar.shown at every step.
    const auto step = [show, from = bar.shown, current](float t) {
        show(static_cast<int>(std::floor(std::lerp(static_cast<double>(from), static_cast<double>(current), t))));
    };
    bar.motion = engine::Tween(kBarSeconds, {this, step});
}

// With five icons in the row and three conditions, the first three icons are filled again and the
// other two stay hidden.
void BattleStatus::ResetConditions(const ConditionList& conditions) {
    conditionCount_ = 0;
    cache_ = conditions;
    for (const auto& icon : conditions_->GetAllInChildren<Condition>()) icon->Hide();
    for (const auto& condition : conditions)
        if (condition) AddCondition(*condition);
}

// Takes the next icon already in the row, or creates one when the row has run out. Each child of
// conditions_ must therefore carry a Condition.
void BattleStatus::AddCondition(const Battle::Update::Condition& condition) {
    if (conditionCount_ < conditions_->ChildCount())
        conditions_->Child(conditionCount_).Get<Condition>()->Init(IconIdOf(condition), condition.turn);
    else
        Condition::Create(IconIdOf(condition), condition.turn, conditions_);
    ++conditionCount_;
}

float BattleStatus::ConditionsHeight() const {
    const auto grid = conditions_->Get<engine::GridLayout>();
    // Division rounded up: nine icons in four columns give (9 + 3) / 4 = 3 rows, and no icons give
    // 0 rows and no height. The grid must have at least one column.
    const int rows = (conditionCount_ + grid->columns - 1) / grid->columns;
    return static_cast<float>(rows) * (grid->cellSize.y + grid->spacing.y);
}

void BattleStatus::ChangeNextSkillIcon(int iconId) {
    if (nextSkillIcon_) BattleCache::ShowSkillIcon(iconId, nextSkillIcon_);
}

void BattleStatus::ShowConditionDialog() { ConditionDialog::Create(cache_)->Show(); }

void Condition::Bind(Fields& f) {
    f("icon", icon_);
    f("turn", turn_);
}

Handle<Condition> Condition::Create(int iconId, int turn, const Handle<Node>& parent) {
    const auto condition = BattleCache::Instantiate<Condition>("Prefabs/Condition", parent);
    condition->Init(iconId, turn);
    return condition;
}

void Condition::Init(int iconId, int turn) {
    BattleCache::ShowSkillIcon(iconId, icon_);
    turn_->text = engine::ToString(turn);
    // A reused icon was hidden by ResetConditions and has to be shown again.
    SetActive(true);
}

void ConditionDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("scroll", scroll_);
}

Handle<ConditionDialog> ConditionDialog::Create(const ConditionList& conditions) {
    const auto dialog = LoadTemplate(BattleCache::GetTemplate("Prefabs/ConditionDialog"))->Get<ConditionDialog>();
    // The qualifier is needed because this class's own Create hides the one of the base.
    dialog->BaseDialog::Create("発動中の状態変化", {Orsol::UI::ButtonArgment::Ok()});
    // Null entries are skipped, and an empty list leaves a popup with a title and no rows.
    for (const auto& condition : conditions)
        if (condition) ConditionNode::Create(*condition, dialog->scroll_->content->GetNode());
    return dialog;
}

void ConditionNode::Bind(Fields& f) {
    f("icon", icon_);
    f("nameText", name_);
    f("turn", turn_);
}

Handle<ConditionNode> ConditionNode::Create(const Battle::Update::Condition& condition, const Handle<Node>& parent) {
    const auto row = BattleCache::Instantiate<ConditionNode>("Prefabs/ConditionNode", parent);
    row->Init(condition);
    return row;
}

void ConditionNode::Init(const Battle::Update::Condition& condition) {
    BattleCache::ShowSkillIcon(IconIdOf(condition), icon_);
    name_->text = condition.name;
    turn_->text = Format("{0}ターン", condition.turn);
}

}  // namespace orsol::battle2
