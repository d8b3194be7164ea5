/*
 * Turns key strokes, presses and composed text into changes to one string, with caret and
 * selection counted in characters, not bytes. A single handle names the field with the focus;
 * Focus and Unfocus pass it on and switch the window's text input on and off. What is typed,
 * pasted or composed goes through ReplaceSelection, which filters it with Accepted and hands the
 * result to Change. Show then writes text, caret and composition into the text component, so it
 * has to run after a change to any of them.
 */
#include "engine/core/time.h"
#include "engine/platform/input.h"
#include "engine/platform/window.h"
#include "engine/scene/fields.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"

namespace engine {
namespace {

constexpr double kBlinkSeconds = 1;

// Shared by the fields, so at most one has the focus. It is null while none has.
Handle<InputField> focused;

// Letters and digits here are the ASCII ones. Sets other than Any and Digits take both.
bool IsIn(CharacterSet set, char32_t c) {
    const bool digit = c >= U'0' && c <= U'9';
    if (set == CharacterSet::Digits) return digit;
    return set == CharacterSet::Any || digit || (c >= U'a' && c <= U'z') || (c >= U'A' && c <= U'Z');
}

}  // namespace

ENGINE_COMPONENT(InputField);

void InputField::Bind(Fields& f) {
    Selectable::Bind(f);
    f("text", text_);
    f("textComponent", textComponent);
    f.Optional("placeholder", placeholder);
    f("characterLimit", characterLimit);
    f("multiLine", multiLine);
    f("masked", masked);
    f("characters", characters);
    f("onValueChanged", onValueChanged);
    f("onEndEdit", onEndEdit);
}

void InputField::OnCreate() { Show(); }

// A field that is switched off gives up the focus, which also enters a running composition and
// calls onEndEdit.
void InputField::OnDisable() {
    Selectable::OnDisable();
    Unfocus();
}

Handle<InputField> InputField::Focused() { return focused; }
bool InputField::IsFocused() const { return focused.Get() == this; }

void InputField::Focus() {
    if (IsFocused()) return;
    // The old field finishes first, so its composition lands in its own text and its onEndEdit
    // runs before the handle moves here.
    if (focused) focused->Unfocus();
    focused = this;
    MoveCaret(INT32_MAX);
    Window::StartTextInput(ScreenBounds(GetNode()));
    Show();
}

void InputField::Unfocus() {
    if (!IsFocused()) return;
    // Cleared before any callback runs, so a second Unfocus from inside one returns at once, and
    // Show draws no caret.
    focused = nullptr;
    // Whoever turns to something else in the midst of a composition is content with it as it stands.
    const std::string composition = Input::TakeComposition();
    Window::StopTextInput(composition);
    if (!composition.empty()) ReplaceSelection(composition);
    Show();
    // Comes last, so listeners get the text with the composition in it. It is called even if
    // nothing was edited.
    onEndEdit(text_);
}

/// What may go in, of `text`, beside `present` characters.
std::u32string InputField::Accepted(std::string_view text, int present) const {
    std::u32string accepted;
    for (char32_t c : ToUtf32(text)) {
        // A limit of 0 or less means none. With a limit of 5 and 3 present, two characters go in
        // and the loop ends at the next. Refused characters use up no room.
        if (characterLimit > 0 && present + static_cast<int>(accepted.size()) >= characterLimit) break;
        // Japanese input methods give digits and letters in full width.
        if (characters != CharacterSet::Any && c >= U'！' && c <= U'～') c -= U'！' - U'!';
        // A line feed passes only in a multi-line field. Other control characters, tab among them,
        // are dropped without ending the loop.
        const bool control = (c < U' ' && !(c == U'\n' && multiLine)) || c == 0x7F;
        if (!control && IsIn(characters, c)) accepted += c;
    }
    return accepted;
}

void InputField::SetText(std::string_view text) {
    const std::u32string accepted = Accepted(text, 0);
    // Compares what is left after filtering, so setting the same text again neither moves the
    // caret nor calls onValueChanged.
    if (ToUtf8(accepted) == text_) return;
    // Set before Change, because Change calls Show, which reads both positions.
    caret_ = selectionStart_ = static_cast<int>(accepted.size());
    Change(ToUtf8(accepted));
}

void InputField::SelectAll() {
    // MoveCaret puts both ends at the end of the text, so the start can be pulled back to 0 only
    // afterwards.
    MoveCaret(INT32_MAX);
    selectionStart_ = 0;
}

void InputField::Change(std::string text) {
    // Compared before the move empties the argument. The callback waits until the new text is
    // stored and shown.
    const bool changed = text != text_;
    text_ = std::move(text);
    blinkStart_ = Time::UnscaledNow();
    Show();
    if (changed) onValueChanged(text_);
}

void InputField::ReplaceSelection(std::string_view text) {
    // With "hello", caret 4 and selection start 1, this gives first 1 and length 3. Inserting "ab"
    // makes "habo" and leaves the caret at 3. The three replaced characters do not count against
    // the limit.
    const int first = std::min(caret_, selectionStart_), length = std::abs(caret_ - selectionStart_);
    std::u32string all = ToUtf32(text_);
    const std::u32string accepted = Accepted(text, static_cast<int>(all.size()) - length);
    // Text refused as a whole leaves the selection alone. Empty text is a deletion and goes on.
    if (accepted.empty() && !text.empty()) return;
    all.replace(first, length, accepted);
    caret_ = selectionStart_ = first + static_cast<int>(accepted.size());
    Change(ToUtf8(all));
}

void InputField::MoveCaret(int position) {
    // The clamp lets callers pass one step too far, or INT32_MAX for the end. Moving also drops
    // the selection.
    caret_ = selectionStart_ = Clamp(position, 0, CharacterCount(text_));
    blinkStart_ = Time::UnscaledNow();
}

void InputField::MoveCaretByLine(float lines) {
    const Rect caret = textComponent->CaretRect(caret_);
    // Looks for the caret position one line's distance away at the same x. As y grows upward, -1
    // line adds to it and so goes up.
    MoveCaret(textComponent->CaretAt({caret.x, caret.Center().y - lines * caret.height * textComponent->lineSpacing}));
}

void InputField::CopySelection() const {
    if (masked || caret_ == selectionStart_) return;
    Window::SetClipboard(Substring(text_, std::min(caret_, selectionStart_), std::abs(caret_ - selectionStart_)));
}

/// Each stroke goes to the field that has the focus by then: after Tab, to the next.
void InputField::TakeKeys() {
    while (const auto stroke = Input::TakeKeyStroke())
        if (focused) focused->Apply(*stroke);
}

void InputField::Apply(const KeyStroke& stroke) {
    if (!stroke.text.empty()) return ReplaceSelection(stroke.text);
    const bool selected = caret_ != selectionStart_;
    switch (stroke.key) {
        case Key::Backspace:
        case Key::Delete:
            // Without a selection the neighbouring character is selected and then deleted.
            // Backspace at caret 3 selects 2 to 3 and ends at 2. At the text's edge the clamp
            // leaves the selection empty, so nothing changes.
            if (!selected)
                selectionStart_ = Clamp(caret_ + (stroke.key == Key::Delete ? 1 : -1), 0, CharacterCount(text_));
            return ReplaceSelection("");
        case Key::Left:
            // A selection collapses to its left edge instead of moving on: from 2 to 5 the caret
            // goes to 2, not 4.
            return MoveCaret(selected ? std::min(caret_, selectionStart_) : caret_ - 1);
        case Key::Right:
            return MoveCaret(selected ? std::max(caret_, selectionStart_) : caret_ + 1);
        case Key::Up:
            return MoveCaretByLine(-1);
        case Key::Down:
            return MoveCaretByLine(1);
        case Key::Home:
            return MoveCaret(0);
        case Key::End:
            return MoveCaret(INT32_MAX);
        case Key::SelectAll:
            return SelectAll();
        case Key::Copy:
            return CopySelection();
        case Key::Cut:
            CopySelection();
            return ReplaceSelection("");
        case Key::Paste:
            // Empty as well while it holds a picture.
            if (const std::string text = Window::Clipboard(); !text.empty()) ReplaceSelection(text);
            return;
        case Key::Enter:
            return multiLine ? ReplaceSelection("\n") : Unfocus();
        case Key::Escape:
            return Unfocus();
        case Key::Tab:
        case Key::BackTab:
            return GoOn(stroke.key == Key::BackTab);
        default:
            return;
    }
}

/// Goes to the next field that a click would reach, so to none behind a popup. The last is just left.
void InputField::GoOn(bool back) {
    auto fields = Scene::FindComponents<InputField>();
    // Keeps the fields that take input and whose centre, when hit, answers with their own node or
    // one inside it.
    std::erase_if(fields, [](const auto& field) {
        const auto hit = Pointer::Raycast(ScreenBounds(field->GetNode()).Center());
        return !field->IsInteractable() || !hit || !hit->GetNode().IsInside(field->GetNode());
    });
    if (back) std::ranges::reverse(fields);
    const auto self = std::ranges::find(fields, Handle<InputField>(this));
    // The distance is 1 for the last field and 0 if this one was itself filtered out, and neither
    // has a next. The handle is tested again below because Unfocus runs callbacks.
    const Handle<InputField> next = std::distance(self, fields.end()) > 1 ? self[1] : nullptr;
    Unfocus();
    if (next) next->Focus();
}

void InputField::OnPointerDown(const PointerEvent& event) {
    Selectable::OnPointerDown(event);
    if (!IsInteractable()) return;
    // This frame's keys came before its press, and may be meant for another field.
    TakeKeys();
    const auto local = ScreenToLocal(textComponent->GetNode(), event.position);
    // Read while a composition is still on show, since the press was aimed at that picture. A
    // point that cannot be mapped puts the caret at the end.
    const int position = local ? textComponent->CaretAt(*local) : INT32_MAX;
    // Also a click into the field itself ends a composition where that stands.
    if (!Input::Composition().empty()) Unfocus();
    Focus();
    // Has to follow Focus, which moves the caret to the end.
    MoveCaret(position);
}

void InputField::OnPointerClick(const PointerEvent& event) {
    // A drag has chosen its own selection, which its closing click must not replace.
    if (clickSelectsAll && IsFocused() && !event.dragging) SelectAll();
}

void InputField::OnDrag(const PointerEvent& event) {
    // Only the caret follows the pointer; the selection start stays where the press put it. The
    // shown text may include a composition that text_ lacks, hence the upper bound.
    if (const auto local = ScreenToLocal(textComponent->GetNode(), event.position); local && IsFocused())
        caret_ = std::min(textComponent->CaretAt(*local), CharacterCount(text_));
}

void InputField::OnUpdate() {
    if (!IsFocused()) return Show();
    if (!IsInteractable()) return Unfocus();
    TakeKeys();
    // By now that may be another field, whose turn was before this one's.
    if (Input::WasPointerPressed() && focused && !focused->IsPressed()) focused->Unfocus();
    Show();
}

void InputField::Show() {
    if (!textComponent) return;
    const auto [first, end] = std::minmax(caret_, selectionStart_);
    // Characters that remain beside the selection, so the composition is held to the same limit as
    // when it is entered.
    const int kept = CharacterCount(text_) - (end - first);
    // What will be refused must not look entered. The rest stands where it will: in place of the selection.
    const std::string composition = IsFocused() ? ToUtf8(Accepted(Input::Composition(), kept)) : "";
    const std::string shown =
        composition.empty() ? text_ : Substring(text_, 0, first) + composition + Substring(text_, end);
    Text& view = *textComponent;
    // One star for each character, composition included, so caret positions hold for the masked
    // text too.
    view.text = masked ? std::string(CharacterCount(shown), '*') : shown;
    view.richText = false;
    view.wrap = multiLine;
    view.editing.reset();
    if (IsFocused()) {
        const int composing = CharacterCount(composition);
        // Lit for the first half of each period, so a caret just moved is visible at once: 0.3
        // seconds after the move it shows, at 0.7 it does not.
        const bool lit = std::fmod(Time::UnscaledNow() - blinkStart_, kBlinkSeconds) < kBlinkSeconds / 2;
        view.editing = {caret_, selectionStart_, 0, lit};
        // The caret stands behind the composed characters. With 2 of them at position 1 it is at
        // 3.
        if (composing > 0) view.editing = {first + composing, first + composing, composing, lit};
        view.FollowCaret();
    }
    // Tests the shown text, so the placeholder gives way as soon as a composition begins.
    if (placeholder) placeholder->SetEnabled(shown.empty());
}

}  // namespace engine
