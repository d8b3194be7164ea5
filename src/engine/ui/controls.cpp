/*
 * Turns pointer events into the state of buttons, toggles, sliders, scrollbars and dropdowns, and
 * reports changes through their events. Clicks and drags ask IsInteractable first, so a canvas
 * group higher up can block them. In sliders, scrollbars and dropdowns a silent setter limits the
 * value and updates the visuals, and SetValue wraps it to raise onValueChanged when the stored
 * result differs. OnCreate uses the silent path, so a loaded value shows without an event. Sliders
 * and scrollbars share FractionAt, from screen to track, and Span, from track to anchors, which
 * must treat the direction alike.
 */
#include "engine/ui/controls.h"

#include "engine/platform/input.h"
#include "engine/scene/fields.h"
#include "engine/scene/layout.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/roles.h"
#include "engine/ui/scroll_rect.h"

namespace engine {
namespace {

int AxisOf(Direction direction) {
    return direction == Direction::LeftToRight || direction == Direction::RightToLeft ? 0 : 1;
}
bool IsReversed(Direction direction) {
    return direction == Direction::RightToLeft || direction == Direction::TopToBottom;
}

}  // namespace

ENGINE_COMPONENT(Button);
ENGINE_COMPONENT(Toggle);
ENGINE_COMPONENT(ToggleGroup);
ENGINE_COMPONENT(Slider);
ENGINE_COMPONENT(Scrollbar);
ENGINE_COMPONENT(Dropdown);

void Selectable::Bind(Fields& f) {
    f("interactable", interactable);
    f("pressedTint", pressedTint);
    f("disabledTint", disabledTint);
    f.Optional("targetImage", targetImage);
    f.Optional("disabledSprite", disabledSprite);
}

// Walks from its own node up to the root, so one enabled group with `interactable` off blocks
// everything below it.
bool Selectable::IsInteractable() const {
    for (const Node* at = &GetNode(); at; at = at->Parent().Get())
        if (const auto* group = ui::EnabledIn<CanvasGroup>(*at, ui::Role::Group); group && !group->interactable)
            return false;
    return interactable;
}

// Sets `hovered_` too, so a press shows even if no enter event came before it. Sliding off ends
// the pressed look, and sliding back while held restores it.
void Selectable::OnPointerDown(const PointerEvent&) { held_ = hovered_ = true; }
void Selectable::OnPointerUp(const PointerEvent&) { held_ = false; }
void Selectable::OnPointerEnter(const PointerEvent&) { hovered_ = true; }
void Selectable::OnPointerExit(const PointerEvent&) { hovered_ = false; }
// Without this, a control disabled in mid-press could still count as pressed once enabled again.
void Selectable::OnDisable() { held_ = hovered_ = false; }

Color Selectable::ShowState(bool allowed) {
    const bool disabled = !allowed || !interactable;
    // The sprite is swapped only when the disabled state flips, so in between an `overrideSprite`
    // set elsewhere is left alone.
    if (std::exchange(shownDisabled_, disabled) != disabled && disabledSprite)
        if (const auto target = targetImage ? targetImage : GetComponent<Image>())
            target->overrideSprite = disabled ? disabledSprite : nullptr;
    return disabled ? disabledTint : IsPressed() ? pressedTint : Color::White();
}

void Button::Bind(Fields& f) {
    Selectable::Bind(f);
    f("onClick", onClick);
    f("doubleClickIsOne", doubleClickIsOne);
}

void Button::SetLabel(std::string label) { GetNode().GetInChildren<Text>(Inactive::Include)->text = std::move(label); }

void Button::OnPointerClick(const PointerEvent&) {
    if (!IsInteractable()) return;
    if (doubleClickIsOne) Pointer::DropSecondClick();
    // Comes last, so nothing here reads the button after its handlers have run.
    onClick();
}

void ToggleGroup::Bind(Fields& f) { f("allowSwitchOff", allowSwitchOff); }

void ToggleGroup::Join(Toggle& toggle) {
    std::erase_if(joined_, [](const auto& member) { return !member; });
    if (std::ranges::count(joined_, Handle<Toggle>(toggle)) == 0) joined_.emplace_back(toggle);
}

std::vector<Handle<Toggle>> ToggleGroup::Members() const {
    auto members = joined_;
    // Toggles that name this group came in through Join, so only those that name none are taken
    // here and nothing is listed twice.
    for (const auto& child : GetNode().Children())
        if (const auto toggle = child->Get<Toggle>(); toggle && !toggle->group_) members.push_back(toggle);
    // A toggle without a group of its own counts only while its parent's group is this one, so
    // Group has the last word.
    std::erase_if(members, [this](const auto& member) { return !member || member->Group().Get() != this; });
    return members;
}

void Toggle::Bind(Fields& f) {
    Selectable::Bind(f);
    f("isOn", isOn_);
    f.Optional("toggleGroup", group_);
    f.Optional("checkMark", checkMark);
    f("onValueChanged", onValueChanged);
}

void Toggle::OnCreate() {
    if (group_) group_->Join(*this);
    Store(isOn_);
}

Handle<ToggleGroup> Toggle::Group() const {
    const auto parent = GetNode().Parent();
    return group_ || !parent ? group_ : parent->Get<ToggleGroup>();
}

void Toggle::Store(bool on) {
    isOn_ = on;
    if (checkMark) checkMark->SetActive(on);
}

// An enabled group refuses to switch off its last toggle unless `allowSwitchOff` is set. A
// disabled group imposes nothing.
void Toggle::Set(bool on, bool report) {
    if (on == isOn_) return;
    const auto group = Group();
    std::vector<Handle<Toggle>> othersOn;
    if (group && group->IsEnabled()) {
        othersOn = group->Members();
        std::erase_if(othersOn, [this](const auto& member) { return member.Get() == this || !member->isOn_; });
        if (!on && othersOn.empty() && !group->allowSwitchOff) return;
    }
    // Must precede the loop: each of the others then finds this toggle on, and so is not refused
    // as the last one of the group.
    Store(on);
    // Handlers of the other toggles run in the loop and may destroy this toggle or switch it back,
    // hence the checks before reporting.
    const Handle<Toggle> self = this;
    for (const auto& other : othersOn)
        if (on && other) other->Set(false, report);
    if (report && self && isOn_ == on) onValueChanged(on);
}

void Toggle::OnPointerClick(const PointerEvent&) {
    if (!IsInteractable()) return;
    // It would undo the first.
    Pointer::DropSecondClick();
    SetOn(!isOn_);
}

void TrackControl::Bind(Fields& f) {
    Selectable::Bind(f);
    f("direction", direction);
    f.Optional("handleRect", handleRect);
    f("onValueChanged", onValueChanged);
}

std::optional<float> TrackControl::FractionAt(const Handle<RectTransform>& part, Vec2 screen) const {
    Node& track = part ? *part->GetNode().Parent() : GetNode();
    const Rect area = track.GetRect().LocalRect();
    const auto local = ScreenToLocal(track, screen);
    const int axis = AxisOf(direction);
    if (!local || area.Size()[axis] <= 0 || !IsInteractable()) return std::nullopt;
    const float fraction = (*local - area.Min())[axis] / area.Size()[axis];
    return IsReversed(direction) ? 1 - fraction : fraction;
}

// A reversed direction mirrors and swaps the ends so that min stays below max: 0.2 to 0.5 becomes
// 0.5 to 0.8. Across the axis the part fills its parent.
void TrackControl::Span(const Handle<RectTransform>& part, float from, float to) const {
    if (!part) return;
    Vec2 min(0), max(1);
    min[AxisOf(direction)] = IsReversed(direction) ? 1 - to : from;
    max[AxisOf(direction)] = IsReversed(direction) ? 1 - from : to;
    if (min != part->AnchorMin() || max != part->AnchorMax()) part->SetAnchors(min, max);
}

void Slider::Bind(Fields& f) {
    TrackControl::Bind(f);
    f.Optional("fillRect", fillRect);
    f("wholeNumbers", wholeNumbers);
    f("minValue", min_);
    f("maxValue", max_);
    f("value", value_);
}

void Slider::OnCreate() { SetValueSilently(value_); }

void Slider::SetValueSilently(float value) {
    // Rounding comes before the clamp, so the range wins: within 0 to 2.5, a whole-number slider
    // given 2.7 rounds to 3 and stores 2.5.
    value_ = Clamp(wholeNumbers ? static_cast<float>(RoundToInt(value)) : value, min_, max_);
    Span(fillRect, 0, NormalizedValue());
    // Both anchors fall on the same point along the axis, so the handle is moved and not
    // stretched.
    Span(handleRect, NormalizedValue(), NormalizedValue());
}

void Slider::SetValue(float value) {
    const float before = value_;
    SetValueSilently(value);
    // Compares the value after rounding and clamping, so dragging within one whole step raises
    // nothing.
    if (value_ != before) onValueChanged(value_);
}

void Slider::SetRange(float min, float max) {
    min_ = min;
    max_ = max;
    // Needed even if the value still fits, since its place on the track depends on the range. The
    // event is raised only if the value had to move.
    SetValue(value_);
}

void Slider::OnPointerDown(const PointerEvent& event) {
    TrackControl::OnPointerDown(event);
    OnDrag(event);
}

void Slider::OnDrag(const PointerEvent& event) {
    // The fraction may lie outside 0 to 1 when the pointer leaves the track; the clamp in
    // SetValueSilently takes care of that.
    if (const auto fraction = FractionAt(handleRect ? handleRect : fillRect, event.position))
        SetValue(Lerp(min_, max_, *fraction));
}

void Scrollbar::Bind(Fields& f) {
    TrackControl::Bind(f);
    f("value", value_);
    f("handleSize", handleSize_);
}

void Scrollbar::OnCreate() { SetValueSilently(value_); }

void Scrollbar::SetValueSilently(float value) {
    value_ = Clamp01(value);
    // The handle's start travels over what the handle leaves free: at value 0.5 and size 0.2 it
    // spans 0.4 to 0.6.
    const float start = value_ * (1 - handleSize_);
    Span(handleRect, start, start + handleSize_);
}

void Scrollbar::SetValue(float value) {
    const float before = value_;
    SetValueSilently(value);
    if (value_ != before) onValueChanged(value_);
}

void Scrollbar::SetHandleSize(float size) {
    handleSize_ = Clamp01(size);
    SetValueSilently(value_);
}

void Scrollbar::OnPointerDown(const PointerEvent& event) {
    TrackControl::OnPointerDown(event);
    const auto fraction = FractionAt(handleRect, event.position);
    if (!fraction) return;
    // Where the press fell within the handle, in fractions of the track. With the handle at 0.4 to
    // 0.6, a press at 0.45 gives 0.05, and the handle stays put until dragged.
    grip_ = *fraction - value_ * (1 - handleSize_);
    if (grip_ >= 0 && grip_ <= handleSize_) return;
    // A press beside the handle centres it there: at 0.9 with size 0.2 the value becomes (0.9 -
    // 0.1) / 0.8 = 1.
    grip_ = handleSize_ / 2;
    OnDrag(event);
}

void Scrollbar::OnDrag(const PointerEvent& event) {
    const auto fraction = FractionAt(handleRect, event.position);
    // A handle as long as the track has no room to travel, and the division would be by zero.
    if (fraction && handleSize_ < 1) SetValue((*fraction - grip_) / (1 - handleSize_));
}

void Dropdown::Bind(Fields& f) {
    Selectable::Bind(f);
    f("captionText", captionText);
    f("options", options_);
    f("value", value_);
    f("onValueChanged", onValueChanged);
}

void Dropdown::OnCreate() { SetValueSilently(value_); }

void Dropdown::OnDisable() {
    Selectable::OnDisable();
    Close();
}

void Dropdown::SetValueSilently(int index) {
    // The size is made signed before the subtraction, and without options the index is 0.
    value_ = Clamp(index, 0, std::max(static_cast<int>(options_.size()) - 1, 0));
    if (captionText) captionText->text = options_.empty() ? "" : options_[value_];
}

void Dropdown::SetValue(int index) {
    const int before = value_;
    SetValueSilently(index);
    if (value_ != before) onValueChanged(value_);
}

void Dropdown::OnPointerClick(const PointerEvent&) {
    if (IsInteractable()) Open();
}

void Dropdown::Open() {
    if (IsOpen() || options_.empty()) return;
    list_ = Instantiate("Engine/DropdownList", GetNode());
    list_->Find("Outside")->Get<Button>()->onClick.Add({this, &Dropdown::Close});
    const auto scroll = list_->GetInChildren<ScrollRect>();
    Node& content = scroll->content->GetNode();
    Node& prototype = content.Child(0);
    for (int i = 0; i < static_cast<int>(options_.size()); ++i) {
        const auto option = prototype.Clone(content)->Get<Button>();
        option->SetLabel(options_[i]);
        option->GetNode().Find("Chosen")->SetActive(i == value_);
        // Closes first, so handlers of `onValueChanged` find the dropdown no longer open.
        option->onClick.Add({this, [this, i] {
                                 Close();
                                 SetValue(i);
                             }});
    }
    // The prototype must go before the layout, so that it takes no room and the child at `value_`
    // is the chosen option.
    prototype.DestroyNow();
    LayOutNow(*list_);

    // The frame is no taller than its options, and opens upward when there is more room there and too little below.
    RectTransform& frame = list_->Find("Frame")->GetRect();
    // With a viewport 280 tall and options 120 tall, 160 is unused, and a frame of 300 shrinks to
    // 140. Longer options leave the frame as it is and scroll.
    const float unused = scroll->viewport->Size().y - scroll->content->Size().y;
    const float height = frame.Size().y - std::max(unused, 0.f);
    frame.SetHeight(height);
    const Rect own = ScreenBounds(GetNode());
    const bool upward = own.y < height && kScreenSize.y - own.Max().y > own.y;
    frame.SetAnchoredPosition({0, upward ? height : -GetRect().Size().y});
    scroll->ScrollTo(content.Child(value_));
}

void Dropdown::Close() {
    // Clearing `list_` first makes IsOpen false at once and a second call harmless.
    if (const auto list = std::exchange(list_, nullptr)) list->Destroy();
}

}  // namespace engine
