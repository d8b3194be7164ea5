#pragma once

#include "engine/scene/event.h"
#include "engine/ui/pointer.h"
#include "engine/ui/text.h"

namespace engine {

/// Base of the controls. It tints all graphics on and below its node while it is pressed or disabled.
/// A disabled control still keeps touches from what lies behind it.
class Selectable : public Component, public PointerHandler, public HoverHandler {
public:
    bool interactable = true;
    Color pressedTint{0.76f, 0.76f, 0.82f, 1};
    Color disabledTint{0.62f, 0.62f, 0.66f, 0.8f};
    /// Optional: the image that shows `disabledSprite`; by default the node's own.
    Handle<Image> targetImage;
    Ref<Sprite> disabledSprite;

    /// Also asks the canvas groups above it.
    bool IsInteractable() const;
    bool IsPressed() const { return held_ && hovered_; }

    void Bind(Fields& f) override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnPointerEnter(const PointerEvent& event) override;
    void OnPointerExit(const PointerEvent& event) override;

    /// For the canvas: shows the state and gives its tint. `allowed` is what the groups above it say.
    Color ShowState(bool allowed);

protected:
    void OnDisable() override;

private:
    bool held_ = false, hovered_ = false, shownDisabled_ = false;
};

class Button : public Selectable {
public:
    Event<> onClick;
    /// Drops the second click of a double one, which would undo or repeat the first or go to the next thing.
    bool doubleClickIsOne = false;

    /// Sets the first text on or below its node.
    void SetLabel(std::string label);

    void Bind(Fields& f) override;
    void OnPointerClick(const PointerEvent& event) override;
};

class Toggle;

/// Keeps at most one of its toggles on. Toggles on the children of its node belong to it unless they name another.
class ToggleGroup final : public Component {
public:
    /// Whether the toggle that is on can be switched off other than by switching another on.
    bool allowSwitchOff = false;

    void Bind(Fields& f) override;

private:
    friend class Toggle;
    void Join(Toggle& toggle);
    std::vector<Handle<Toggle>> Members() const;

    std::vector<Handle<Toggle>> joined_;
};

class Toggle : public Selectable {
public:
    /// Raised on every change, also from code. In a group the toggle going off reports first.
    Event<bool> onValueChanged;
    /// Optional: active only while it is on.
    Handle<Node> checkMark;

    bool IsOn() const { return isOn_; }
    void SetOn(bool on) { Set(on, true); }
    void SetOnSilently(bool on) { Set(on, false); }
    Handle<ToggleGroup> Group() const;

    void Bind(Fields& f) override;
    void OnPointerClick(const PointerEvent& event) override;

protected:
    void OnCreate() override;

private:
    friend class ToggleGroup;
    void Set(bool on, bool report);
    void Store(bool on);

    bool isOn_ = false;
    Handle<ToggleGroup> group_;
};

/// The way in which a value grows.
ENGINE_ENUM(Direction, LeftToRight, RightToLeft, BottomToTop, TopToBottom)

/// Base of the controls whose handle is moved along a track.
class TrackControl : public Selectable, public DragHandler {
public:
    Direction direction = Direction::LeftToRight;
    /// Moved by its anchors, inside its parent.
    Handle<RectTransform> handleRect;
    /// Raised on every change, also from code.
    Event<float> onValueChanged;

    void Bind(Fields& f) override;

protected:
    /// Where a screen point lies along the parent of `part`: 0 at the start and 1 at the end, not clamped.
    std::optional<float> FractionAt(const Handle<RectTransform>& part, Vec2 screen) const;
    /// Anchors `part` over that stretch of its parent.
    void Span(const Handle<RectTransform>& part, float from, float to) const;
};

class Slider : public TrackControl {
public:
    /// Optional: stretched from the start of its parent to the value.
    Handle<RectTransform> fillRect;
    bool wholeNumbers = false;

    float Value() const { return value_; }
    void SetValue(float value);
    void SetValueSilently(float value);
    float NormalizedValue() const { return InverseLerp(min_, max_, value_); }
    float MinValue() const { return min_; }
    float MaxValue() const { return max_; }
    /// Brings the value into the new range.
    void SetRange(float min, float max);

    void Bind(Fields& f) override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;

protected:
    void OnCreate() override;

private:
    float min_ = 0, max_ = 1, value_ = 0;
};

class Scrollbar : public TrackControl {
public:
    /// 0 to 1.
    float Value() const { return value_; }
    void SetValue(float value);
    void SetValueSilently(float value);
    void SetHandleSize(float size);

    void Bind(Fields& f) override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;

protected:
    void OnCreate() override;

private:
    float value_ = 0, handleSize_ = 0.2f, grip_ = 0;
};

/// Shows one of its options and opens a list of all of them over everything else.
class Dropdown : public Selectable {
public:
    Handle<Text> captionText;
    /// Raised on every change, also from code.
    Event<int> onValueChanged;

    const std::vector<std::string>& Options() const { return options_; }
    int Value() const { return value_; }
    void SetValue(int index);
    void SetValueSilently(int index);

    bool IsOpen() const { return static_cast<bool>(list_); }
    void Open();
    void Close();

    void Bind(Fields& f) override;
    void OnPointerClick(const PointerEvent& event) override;

protected:
    void OnCreate() override;
    void OnDisable() override;

private:
    std::vector<std::string> options_;
    int value_ = 0;
    Handle<Node> list_;
};

ENGINE_ENUM(CharacterSet, Any, Digits, Alphanumeric)

/// Editable text. The limit counts characters. Only one field has the focus at a time.
class InputField : public Selectable, public DragHandler {
public:
    Handle<Text> textComponent;
    /// Optional: shown while the field is empty.
    Handle<Text> placeholder;
    /// 0 for none.
    int characterLimit = 0;
    bool multiLine = false;
    /// Shows asterisks, and cannot be copied from.
    bool masked = false;
    /// For a number, which is rather replaced than corrected.
    bool clickSelectsAll = false;
    CharacterSet characters = CharacterSet::Any;
    /// Raised on every change, also from code.
    Event<std::string> onValueChanged;
    /// Raised when it loses the focus, as by Enter in a one-line field.
    Event<std::string> onEndEdit;

    const std::string& GetText() const { return text_; }
    /// The limit and `characters` apply as they do to typing.
    void SetText(std::string_view text);
    /// What is entered next replaces it.
    void SelectAll();

    bool IsFocused() const;
    void Focus();
    void Unfocus();
    /// The field that has the focus, or empty.
    static Handle<InputField> Focused();

    void Bind(Fields& f) override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;

protected:
    void OnCreate() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    std::u32string Accepted(std::string_view text, int present) const;
    static void TakeKeys();
    void Apply(const struct KeyStroke& stroke);
    void GoOn(bool back);
    void ReplaceSelection(std::string_view text);
    void MoveCaret(int position);
    void MoveCaretByLine(float lines);
    void CopySelection() const;
    void Change(std::string text);
    void Show();

    std::string text_;
    int caret_ = 0, selectionStart_ = 0;
    double blinkStart_ = 0;
};

}  // namespace engine
