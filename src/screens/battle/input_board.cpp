/*
 * Runs one choice of skill and target: Init fills the slots for an actor, Show slides the board
 * in, and Answer hides it and passes the result to the callback. In between, OnClick selects a
 * skill and Arm offers its targets through arrows, model taps from InputKey or a revive dialog.
 * The stopper node doubles as state: while it is active, IsWaiting is false and keys are ignored.
 * LongPressButton stands apart and works from pointer events and a timer.
 */
#include "screens/battle/input_board.h"

#include "data/elements.h"
#include "engine/platform/input.h"
#include "screens/battle/battle_manager.h"
#include "screens/battle/party_dialogs.h"
#include "stage/controller/base_chara_controller.h"

namespace orsol::battle2 {
namespace {

using SkillRecord = Battle::Update::Member::Skill;

constexpr float kHiddenY = -240, kShownY = 8, kSlideSeconds = 0.2f;
constexpr float kAutoPause = 1, kDetailRealSeconds = 3;
constexpr std::array kSlotKeys{engine::Key::Digit1, engine::Key::Digit2, engine::Key::Digit3, engine::Key::Digit4};

// The alpha is set first, since the sprite must not be read after it is moved from.
void ShowPicture(Image& image, Ref<Sprite> sprite) {
    image.color.a = sprite ? 1 : 0;
    image.sprite = std::move(sprite);
}

}  // namespace

ENGINE_COMPONENT(SkillDetail);
ENGINE_COMPONENT(InputBoard);
ENGINE_COMPONENT(LongPressButton);

void SkillDetail::Bind(Fields& f) {
    f("nameText", name_);
    f("description", description_);
    f("durationBase", durationBase_);
    f("duration", duration_);
    f("recastBase", recastBase_);
    f("recast", recast_);
    f("balloons", balloons_);
}

void SkillDetail::Show(int index, const SkillRecord& skill) {
    name_->text = skill.name;
    description_->text = skill.description;
    duration_->text = skill.durationText;
    durationBase_->SetActive(!skill.durationText.empty());
    recast_->text = engine::ToString(skill.recast);
    recastBase_->SetActive(skill.recast > 0);
    for (int slot = 0; slot < std::ssize(balloons_); ++slot) balloons_[slot]->SetActive(slot == index);
    SetActive(true);
}

void InputBoard::Skill::Bind(Fields& f) {
    f("button", button);
    f("selected", selected);
    f.Optional("turn", turn);
}

void InputBoard::Bind(Fields& f) {
    f("useSkill", useSkill_);
    f("icon", icon_);
    f("skill", skills_);
    f("stopper", stopper_);
    f("detail", detail_);
    f("manager", manager_);
    f.Handler("OnClick", this, &InputBoard::OnClick);
    f.Handler("ShowSkillDetail", this, &InputBoard::ShowSkillDetail);
    f.Handler("HideSkillDetail", this, &InputBoard::HideSkillDetail);
}

void InputBoard::OnCreate() {
    stopper_->SetActive(true);
    useSkill_->SetAnchoredPosition({0, kHiddenY});
    detail_->Init();
}

Ref<SkillRecord> InputBoard::SkillAt(int index) const {
    return actor_ && index >= 0 && index < actor_->data.skills.size() ? actor_->data.skills[index] : nullptr;
}

InputBoard& InputBoard::Init(Ref<Actor> actor, const ActorTable& actors, int skillIndex) {
    actor_ = std::move(actor);
    actors_ = actors;
    skillIndex_ = skillIndex;
    stopper_->SetActive(true);
    ShowPicture(*icon_, actor_->inputIcon);
    for (int index = 0; index < std::ssize(skills_); ++index) {
        const Skill& slot = skills_[index];
        const auto skill = SkillAt(index);
        slot.selected->SetActive(false);
        if (slot.turn) slot.turn->SetActive(false);
        slot.button->SetActive(static_cast<bool>(skill));
        if (!skill) continue;
        ShowPicture(*slot.button->GetComponent<Image>(), actor_->skillIcons.at(index));
        const bool passive = skill->type == SkillType::Passive;
        // The slot without a turn text can always be pressed. The others need a skill that is not
        // passive and has no turns left: at turn 2 the slot shows 2 and is disabled, at 0 the
        // number goes and it works.
        slot.button->interactable = !slot.turn || (!passive && skill->turn <= 0);
        if (!slot.turn) continue;
        slot.turn->SetActive(!passive && skill->turn > 0);
        slot.turn->text = engine::ToString(skill->turn);
    }
    return *this;
}

// An empty callback keeps the earlier one, so a board hidden without an answer can be shown again
// for the same choice. The old routine is stopped, or two slides would move the board at once.
void InputBoard::Show(Callback<Result> finished) {
    if (finished) finished_ = std::move(finished);
    sliding_.Stop();
    sliding_ = StartRoutine(ShowRoutine());
}

// Starts from the current place, so an interrupted slide turns round without a jump. From -240 to
// 8, it is at -116 after 0.1 of its 0.2 seconds. The loop ends without setting the target itself,
// hence the last line.
Routine InputBoard::Slide(float to) {
    const float from = useSkill_->AnchoredPosition().y;
    for (float elapsed = 0; elapsed < kSlideSeconds; elapsed += engine::Time::Delta()) {
        useSkill_->SetAnchoredPosition({0, engine::Lerp(from, to, elapsed / kSlideSeconds)});
        co_await engine::NextFrame();
    }
    useSkill_->SetAnchoredPosition({0, to});
}

// Manual play, with index -1, begins on slot 0. The click comes while the stopper is still up, so
// it makes no sound. Only then is the stopper lowered for the player, or left up for automatic
// play.
Routine InputBoard::ShowRoutine() {
    co_await Slide(kShownY);
    OnClick(std::max(skillIndex_, 0));
    stopper_->SetActive(IsAuto());
    if (!IsAuto()) co_return;
    co_await engine::Seconds(kAutoPause);
    Answer(skillIndex_, Actor::AutoTargetIndex);
}

// Leaves finished_ in place for a later Show. Stopping sliding_ also cancels an automatic answer
// still in its pause, since ShowRoutine runs under the same handle.
void InputBoard::Hide() {
    stopper_->SetActive(true);
    Disarm();
    HideSkillDetail();
    sliding_.Stop();
    sliding_ = StartRoutine(Slide(kHiddenY));
}

void InputBoard::TakeOver() {
    if (finished_ && !IsAuto()) Answer(manager_->AutomaticChoice(*actor_), Actor::AutoTargetIndex);
}

void InputBoard::Disarm() {
    onModelClicked_ = nullptr;
    for (const auto& [index, actor] : actors_) actor->HideTarget();
}

// Drops the targets of the former skill before arming the new one. A skill that cannot be used yet
// is still explained, but gets neither a selection mark nor targets.
void InputBoard::OnClick(int index) {
    const auto skill = SkillAt(index);
    if (!skill) return;
    if (IsWaiting()) PlayOk();
    Disarm();
    const bool usable = skills_.at(index).IsUsable();
    for (int slot = 0; slot < std::ssize(skills_); ++slot) skills_[slot].selected->SetActive(usable && slot == index);
    if (usable && !IsAuto()) Arm(index, *skill);
    ShowSkillDetail(index);
    hideSkillDetail_ = StartRoutine(ExpireSkillDetail());
}

void InputBoard::Arm(int index, const SkillRecord& skill) {
    using enum SkillRecord::ManualType;
    const auto choose = [this, index](const Actor& chosen) { Answer(index, chosen.data.index); };
    if (skill.manualType == Member && skill.type == SkillType::Revive && skill.isManualRevive) {
        // Cancelling the dialog answers nothing, so the board goes on waiting.
        SelectMemberDialog::Create(actors_, {this, choose})->Show();
        return;
    }
    // Member admits allies, Enemy admits enemies and any further value admits both. For Enemy, an
    // enemy is compared with Member and passes, while an ally is compared with Enemy and fails.
    const auto suits = [side = skill.manualType](const Actor& actor) {
        return side != (actor.isEnemy ? Member : Enemy);
    };
    for (const auto& [key, actor] : actors_)
        if (suits(*actor) && actor->IsOnField() && actor->data.ordinal < kFallenOrdinal)
            actor->ShowTarget(GetElementCompare(*actor_, *actor),
                              {this, [this, key = key] { onModelClicked_(*actors_.at(key)); }});
    onModelClicked_ = {this, [suits, choose](const Actor& tapped) {
                           if (!suits(tapped)) return;
                           SoundHelper::PlaySe(SoundHelper::SeID::BattleTargetSelect);
                           choose(tapped);
                       }};
}

// Hiding comes first, so that the callback may show the board again without having its slide
// stopped. finished_ is emptied before the call, so that a new one set during it survives. Slot 2
// becomes Skill2.
void InputBoard::Answer(int index, int target) {
    Hide();
    std::exchange(finished_, nullptr)({static_cast<Result::Type>(index), target});
}

void InputBoard::ShowSkillDetail(int index) {
    hideSkillDetail_.Stop();
    if (const auto skill = SkillAt(index)) detail_->Show(index, *skill);
}

Routine InputBoard::ExpireSkillDetail() {
    co_await engine::RealSeconds(kDetailRealSeconds);
    detail_->Hide();
}

void InputBoard::HideSkillDetail() {
    hideSkillDetail_.Stop();
    detail_->Hide();
}

Target::Type InputBoard::GetElementCompare(const Actor& attacker, const Actor& target) {
    if (!target.isEnemy) return Target::Type::Normal;
    if (Beats(attacker.data.element, target.data.element)) return Target::Type::Advantage;
    return Beats(target.data.element, attacker.data.element) ? Target::Type::Disadvantage : Target::Type::Normal;
}

void InputBoard::InputKey(const dvn::TouchEventData& desc) {
    if (desc.Desc.State != dvn::TouchEventData::State::Began) return;
    const auto model = desc.GetClick<orsol::controller::BaseCharaController>();
    const auto& table = manager_->Actors();
    // Null is ruled out separately below, as it could match an entry whose controller is null.
    const auto found = std::ranges::find(table, model, [](const auto& entry) { return entry.second->controller; });
    if (!model || found == table.end()) return;
    const Ref<Actor> tapped = found->second;
    if (manager_->IsAuto()) {
        // The second click of a double one would take the mark off again.
        engine::Pointer::DropSecondClick();
        tapped->SetAutoTarget();
    }
    onModelClicked_(*tapped);
}

// Keys 1 to 4 act as clicks on slots 0 to 3, for usable slots only and not under an open dialog.
// When several are pressed in one frame, the lowest usable slot wins.
void InputBoard::OnUpdate() {
    if (!IsWaiting() || engine::Input::KeyStrokes().empty()) return;
    if (Orsol::UI::BaseDialog::GetDialogRoot()->ChildCount() > 0) return;
    for (int index = 0; index < std::ssize(kSlotKeys); ++index)
        if (engine::Input::WasKeyPressed(kSlotKeys[index]) && skills_.at(index).IsUsable()) return OnClick(index);
}

void LongPressButton::Bind(Fields& f) {
    Button::Bind(f);
    f("longPressIntervalSeconds", longPressIntervalSeconds_);
    f("onBeginLongPress", OnBeginLongPress);
    f("onEndLongPress", OnEndLongPress);
}

void LongPressButton::Begin() {
    End();
    isPressing_ = true;
    timer_ = StartRoutine(AwaitLongPress());
}

Routine LongPressButton::AwaitLongPress() {
    co_await engine::RealSeconds(longPressIntervalSeconds_);
    isLongPressing_ = true;
    OnBeginLongPress();
}

void LongPressButton::End() {
    timer_.Stop();
    isPressing_ = isLongPressing_ = false;
}

void LongPressButton::OnPointerDown(const PointerEvent& event) {
    Button::OnPointerDown(event);
    Begin();
}

// No click need follow, as when another window takes the focus.
void LongPressButton::OnPointerUp(const PointerEvent& event) {
    Button::OnPointerUp(event);
    // A short press must not ripen into a long one before its click arrives. isPressing_ stays set
    // for that click.
    timer_.Stop();
    if (isLongPressing_) EndLongPress();
}

// EndLongPress clears isPressing_, so a press that was already ended as a long one, or that left
// the button, does not count as a click.
void LongPressButton::OnPointerClick(const PointerEvent& event) {
    const bool pressed = isPressing_;
    End();
    if (pressed) Button::OnPointerClick(event);
}

void LongPressButton::OnPointerExit(const PointerEvent& event) {
    Button::OnPointerExit(event);
    EndLongPress();
}

// Reads the flag before End clears it and raises the event last, so a listener meets a button
// already reset.
void LongPressButton::EndLongPress() {
    const bool wasLong = isLongPressing_;
    End();
    if (wasLong) OnEndLongPress();
}

}  // namespace orsol::battle2
