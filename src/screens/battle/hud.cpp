/*
 * Places, fills and hides the overlay of a battle: marks and numbers tied to combatants, the wave
 * banner and counter, a loading sign and a toggle. Bind ties a widget to its fields, which the
 * other methods then use without a check, except those bound as Optional. FlyText and Target are
 * instantiated from prefabs through a static Create and get their content afterwards through Show.
 */
#include "screens/battle/hud.h"

#include "app/sound_helper.h"
#include "engine/render/camera.h"

namespace orsol::battle2 {

ENGINE_COMPONENT(HudControl);
ENGINE_COMPONENT(FlyText);
ENGINE_COMPONENT_AS(Target, "TargetArrow");
ENGINE_COMPONENT(AutoTarget);
ENGINE_COMPONENT_AS(Ready, "ReadyBanner");
ENGINE_COMPONENT_AS(Wave, "WaveCounter");
ENGINE_COMPONENT_AS(NowLoading, "BattleNowLoading");
ENGINE_COMPONENT_AS(ToggleButton, "HudToggle");

// Updates at once, so the widget does not wait at its old place for the next late update.
void HudControl::Init(Handle<Node> target) {
    target_ = std::move(target);
    OnLateUpdate();
}

// Without a main camera, or when the conversion gives no point, the result is the layer's origin.
Vec2 HudControl::Project(Vec3 world, const Node& layer) {
    const auto camera = engine::Camera::Main();
    return camera ? engine::ScreenToLocal(layer, Vec2(camera->WorldToScreenPoint(world))).value_or(Vec2(0)) : Vec2(0);
}

void HudControl::OnLateUpdate() {
    if (!target_) return;
    const Vec3 point(Project(target_->Position(), *GetNode().Parent()), 0);
    if (point != GetNode().LocalPosition()) GetNode().SetLocalPosition(point);
}

void FlyText::Data::Bind(Fields& f) {
    f("container", container);
    f.Optional("text", value);
}

void FlyText::Bind(Fields& f) {
    f("baseObject", baseObject_);
    f("kind", kinds_);
    f.Handler("OnFinished", this, &FlyText::OnFinished);
}

Handle<FlyText> FlyText::Create(const Handle<Node>& parent) {
    const auto text = BattleCache::Instantiate<FlyText>("Prefabs/FlyText", parent);
    text->Init();
    return text;
}

// Turns everything off, since Show only turns things on: it does not hide the kind of an earlier
// call, so one instance serves one Show.
void FlyText::Init() {
    baseObject_->SetActive(false);
    for (const Data& kind : kinds_) kind.container->SetActive(false);
}

FlyText& FlyText::SetPosition(float x, float y) {
    GetNode().SetLocalPosition({x, y, 0});
    return *this;
}

// The slot counts from NormalDamage. A type before it wraps round to a huge unsigned number, so a
// single comparison rejects it along with types past the end, and the widget destroys itself at
// once.
void FlyText::Show(FlyTextType type, int value, const std::string& message) {
    const auto slot = static_cast<std::size_t>(type) - static_cast<std::size_t>(FlyTextType::NormalDamage);
    if (slot >= kinds_.size()) return OnFinished();
    baseObject_->SetActive(true);
    kinds_[slot].container->SetActive(true);
    if (const auto text = kinds_[slot].value)
        text->text = type <= FlyTextType::Heal ? engine::ToString(value) : message;
}

void Target::Bind(Fields& f) {
    f("arrow", arrow_);
    f("normal", normal_);
    f("advantage", advantage_);
    f("disadvantage", disadvantage_);
    f.Handler("Choose", this, &Target::Choose);
}

Handle<Target> Target::Create(const Handle<Node>& parent) {
    const auto target = BattleCache::Instantiate<Target>("Prefabs/Target", parent);
    target->GetNode().SetLocalScale(Vec3(kHudScale));
    return target;
}

// The height goes to the arrow's parent, which leaves the arrow's own node to the tweeners that
// Hide restarts.
void Target::Show(Type type, float clearance, Action chosen) {
    chosen_ = std::move(chosen);
    arrow_->GetNode().Parent()->SetLocalPosition({0, clearance, 0});
    arrow_->sprite = type == Type::Advantage ? advantage_ : type == Type::Disadvantage ? disadvantage_ : normal_;
    arrow_->SetActive(true);
}

void Target::Hide() {
    for (const auto& tween : arrow_->GetNode().GetAll<engine::Tweener>()) tween->Restart();
    arrow_->SetActive(false);
}

Handle<AutoTarget> AutoTarget::Create(const Handle<Node>& parent) {
    return BattleCache::Instantiate<AutoTarget>("Prefabs/AutoTarget", parent);
}

void Ready::Bind(Fields& f) {
    f("loading", loading_);
    f("dropItems", dropItems_);
    f("items", items_);
    f("begin", begin_);
    f("questName", questName_);
    f("stageName", stageName_);
    f("next", next_);
    f("waveCount", waveCount_);
    f("readingSeconds", readingSeconds_);
}

// A null panel turns off both panels and the drop counts. The reading time starts anew in that
// case too.
void Ready::ShowWith(const Handle<Node>& panel) {
    dropItems_->SetActive(static_cast<bool>(panel));
    begin_->SetActive(panel == begin_);
    next_->SetActive(panel == next_);
    readAt_ = engine::Time::Now() + readingSeconds_;
    SetActive(true);
}

void Ready::ShowBegin(const List<int>& items, const std::string& questName, const std::string& stageName) {
    SetDropItems(items);
    questName_->text = questName;
    stageName_->text = stageName;
    ShowWith(begin_);
}

void Ready::ShowNext(const List<int>& items, int wave, int waveTotal) {
    SetDropItems(items);
    waveCount_->text = Format("WAVE {0}<size=36>/{1}</size>", wave, waveTotal);
    ShowWith(next_);
}

// Texts beyond the end of the list read 0 and surplus values are dropped: with two values and
// three texts, the last reads 0.
void Ready::SetDropItems(const List<int>& items) {
    for (int i = 0; i < std::ssize(items_); ++i) items_[i]->text = engine::ToString(i < items.size() ? items[i] : 0);
}

void Wave::Bind(Fields& f) {
    f("current", current_);
    f("max", max_);
}

void Wave::Show(int current, int max) {
    current_->text = engine::ToString(current);
    max_->text = engine::ToString(max);
    SetActive(true);
}

void NowLoading::Open() {
    SetActive(true);
    if (const auto fade = GetComponent<engine::Tweener>()) fade->Restart();
}

void ToggleButton::Bind(Fields& f) {
    f.Optional("target", target_);
    f("on", on_);
    f("off", off_);
    f("isOn", isOn_);
    f.Handler("Toggle", this, &ToggleButton::Toggle);
}

// Does not ask onPrevToggle. The state is stored before the callback, so a listener that reads
// IsOn sees the new value.
void ToggleButton::SetIsOn(bool on) {
    isOn_ = on;
    if (target_) target_->sprite = on ? on_ : off_;
    onValueChanged(on);
}

// onPrevToggle gets the value that would come next and refuses it by setting Cancel, which starts
// false. A refusal skips onValueChanged.
void ToggleButton::Toggle() {
    CancelEventArgs args;
    onPrevToggle(!isOn_, args);
    SoundHelper::PlaySe(args.Cancel ? SoundHelper::SeID::Cancel : SoundHelper::SeID::Ok);
    if (!args.Cancel) SetIsOn(!isOn_);
}

}  // namespace orsol::battle2
