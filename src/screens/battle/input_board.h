#pragma once

#include "screens/battle/actor.h"
#include "stage/controller/abstract_touch_chara.h"

namespace orsol::battle2 {

class BattleManager;

/// The balloon that explains a skill.
class SkillDetail : public HudPiece {
public:
    void Init() { Hide(); }
    /// `index` is the slot that it points at.
    void Show(int index, const Battle::Update::Member::Skill& skill);
    void Bind(Fields& f) override;

private:
    Handle<Text> name_, description_, duration_, recast_;
    Handle<Node> durationBase_, recastBase_;
    std::vector<Handle<Node>> balloons_;
};

/// Where a member's skill and target are chosen, by the player or automatically.
class InputBoard : public orsol::controller::AbstractTouchChara {
public:
    struct Result {
        enum class Type { Normal, Skill1, Skill2, Skill3 };
        Type type = Type::Normal;
        /// An actor's index, or -1.
        int target = -1;
    };
    /// For `Init`: the player chooses.
    static constexpr int kManual = -1;

    InputBoard& Init(Ref<Actor> actor, const ActorTable& actors, int skillIndex);
    /// `finished` is called once, unless the board is hidden first.
    void Show(Callback<Result> finished);
    void Hide();
    /// Automatic play answers at once, if the player has yet to.
    void TakeOver();
    bool IsAuto() const { return skillIndex_ >= 0; }
    /// Whether it waits for the player.
    bool IsWaiting() const { return !stopper_->IsActiveSelf(); }

    void OnClick(int index);
    void ShowSkillDetail(int index);
    void HideSkillDetail();
    static Target::Type GetElementCompare(const Actor& attacker, const Actor& target);

    void InputKey(const dvn::TouchEventData& desc) override;
    void Bind(Fields& f) override;

private:
    struct Skill {
        Handle<Button> button;
        Handle<Node> selected;
        /// The normal attack has none.
        Handle<Text> turn;
        void Bind(Fields& f);
        bool IsUsable() const { return button->GetNode().IsActiveSelf() && button->interactable; }
    };

    void OnCreate() override;
    void OnUpdate() override;
    Ref<Battle::Update::Member::Skill> SkillAt(int index) const;
    Routine Slide(float to);
    Routine ShowRoutine();
    Routine ExpireSkillDetail();
    void Disarm();
    void Arm(int index, const Battle::Update::Member::Skill& skill);
    void Answer(int index, int target);

    Handle<engine::RectTransform> useSkill_;
    Handle<Image> icon_;
    /// The normal attack first.
    std::vector<Skill> skills_;
    Handle<Node> stopper_;
    Handle<SkillDetail> detail_;
    Handle<BattleManager> manager_;

    Ref<Actor> actor_;
    ActorTable actors_;
    int skillIndex_ = kManual;
    Callback<Result> finished_;
    Callback<const Actor&> onModelClicked_;
    engine::RoutineHandle sliding_, hideSkillDetail_;
};

/// A button that tells a long press from a click. Long presses count also while it is disabled.
class LongPressButton : public Button {
public:
    engine::Event<> OnBeginLongPress, OnEndLongPress;

    void Begin();
    /// Forgets the press without raising anything.
    void End();

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;
    void OnPointerExit(const PointerEvent& event) override;
    void Bind(Fields& f) override;

private:
    Routine AwaitLongPress();
    void EndLongPress();

    float longPressIntervalSeconds_ = 0.5f;
    bool isPressing_ = false, isLongPressing_ = false;
    engine::RoutineHandle timer_;
};

}  // namespace orsol::battle2
