#include "engine/platform/input.h"

#include <algorithm>
#include <deque>
#include <variant>

#include "engine/core/frame.h"
#include "engine/core/reset.h"

namespace engine {
namespace {

struct ButtonChange {
    MouseButton button;
    bool down;
};
struct Cancel {};
struct WheelTurn {
    float notches;
};
struct Composing {
    std::string text;
};
using Posted = std::variant<Vec2, ButtonChange, Cancel, WheelTurn, KeyStroke, Composing>;

/// Half the distance between the two made-up fingers of a drag and of a pinch, and what one notch adds to the latter.
/// They start so far apart that the wheel can be turned back for long before they meet.
constexpr float kDragSpread = 40, kPinchSpread = 2000, kPinchPerNotch = 12;
constexpr int kPinchLingerFrames = 3;

struct InputState {
    std::deque<Posted> posted;
    Vec2 pointer{-1, -1}, wasPointer{-1, -1};
    bool left = false, right = false, wasLeft = false, canceled = false;
    float wheel = 0, pinchOwed = 0, pinchSpread = 0;
    int pinchFramesLeft = 0;
    Vec2 pinchCentre{0};
    std::vector<KeyStroke> keys;
    std::size_t keysTaken = 0;
    std::string composition;
    std::vector<Touch> touches;
} state;

/// Stops after a button change, so that each is seen for a frame, at the place where it happened. One that meets a
/// pinch waits until its fingers have lifted, or their way to the pointer would be a drag too.
void TakePosted() {
    for (bool buttonChanged = false; !state.posted.empty() && !buttonChanged; state.posted.pop_front()) {
        const Posted& event = state.posted.front();
        if (std::holds_alternative<ButtonChange>(event) && std::exchange(state.pinchFramesLeft, 0) > 0) return;
        if (const auto* position = std::get_if<Vec2>(&event)) state.pointer = *position;
        if (const auto* turn = std::get_if<WheelTurn>(&event)) state.wheel += turn->notches;
        if (const auto* stroke = std::get_if<KeyStroke>(&event)) {
            if (!stroke->text.empty()) state.composition.clear();
            // While the input method is composing, the editing keys are its own.
            if (state.composition.empty()) state.keys.push_back(*stroke);
        }
        if (const auto* composing = std::get_if<Composing>(&event)) state.composition = composing->text;
        if (const auto* change = std::get_if<ButtonChange>(&event)) {
            (change->button == MouseButton::Left ? state.left : state.right) = change->down;
            buttonChanged = true;
        }
        if (std::holds_alternative<Cancel>(event)) {
            state.left = state.right = false;
            state.canceled = buttonChanged = true;
        }
    }
}

std::vector<Vec2> Pair(Vec2 centre, float spread) { return {centre - Vec2(spread, 0), centre + Vec2(spread, 0)}; }

std::vector<Vec2> Fingers() {
    if (state.left || state.right) {
        state.pinchOwed = 0;
        return state.left ? std::vector{state.pointer} : Pair(state.pointer, kDragSpread);
    }
    if (state.pinchOwed != 0) {
        if (state.pinchFramesLeft == 0) {
            if (!state.touches.empty()) return {};
            state.pinchCentre = state.pointer;
            state.pinchSpread = kPinchSpread;
        } else if (!state.touches.empty()) {
            state.pinchSpread = std::max(state.pinchSpread + std::exchange(state.pinchOwed, 0) * kPinchPerNotch, 1.f);
        }
        state.pinchFramesLeft = kPinchLingerFrames;
    } else if (state.pinchFramesLeft > 0) {
        --state.pinchFramesLeft;
    }
    return state.pinchFramesLeft > 0 ? Pair(state.pinchCentre, state.pinchSpread) : std::vector<Vec2>{};
}

void MoveTouches() {
    auto& touches = state.touches;
    std::erase_if(touches, [](const Touch& touch) {
        return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled;
    });
    const auto fingers = Fingers();
    if (touches.empty()) {
        for (const Vec2& finger : fingers)
            touches.push_back({static_cast<int>(touches.size()), TouchPhase::Began, finger});
        return;
    }
    // When the number of fingers changes, the old ones lift first and the new ones land in the next frame.
    const bool lifted = fingers.size() != touches.size();
    const TouchPhase end = state.canceled ? TouchPhase::Canceled : TouchPhase::Ended;
    for (auto& touch : touches) {
        const Vec2 position = !lifted ? fingers[touch.fingerId] : touches.size() == 1 ? state.pointer : touch.position;
        touch.delta = position - std::exchange(touch.position, position);
        touch.phase = lifted ? end : touch.delta == Vec2(0) ? TouchPhase::Stationary : TouchPhase::Moved;
    }
}

void BeginFrame() {
    state.wasLeft = state.left;
    state.wasPointer = state.pointer;
    state.pinchOwed += std::exchange(state.wheel, 0);
    state.keys.clear();
    state.keysTaken = 0;
    state.canceled = false;
    TakePosted();
    MoveTouches();
}

const OnPhase beginFrame{Phase::Input, BeginFrame, -100};
const OnReset reset{[] { state = {}; }};

}  // namespace

std::span<const Touch> Input::Touches() { return state.touches; }
Vec2 Input::PointerPosition() { return state.pointer; }
bool Input::HasPointerMoved() { return state.pointer != state.wasPointer; }
bool Input::IsPointerHeld() { return state.left; }
bool Input::WasPointerPressed() { return state.left && !state.wasLeft; }
bool Input::WasPointerCanceled() { return state.canceled; }
bool Input::IsRightButtonHeld() { return state.right; }
float Input::Wheel() { return state.wheel; }
void Input::ConsumeWheel() { state.wheel = 0; }

bool Input::WasKeyPressed(Key key) {
    return std::ranges::any_of(state.keys,
                               [key](const auto& stroke) { return stroke.text.empty() && stroke.key == key; });
}

std::span<const KeyStroke> Input::KeyStrokes() { return state.keys; }
const std::string& Input::Composition() { return state.composition; }

std::optional<KeyStroke> Input::TakeKeyStroke() {
    return state.keysTaken < state.keys.size() ? std::optional(state.keys[state.keysTaken++]) : std::nullopt;
}

// The window hears from the input method last, so what was composed before a click, or ended by Enter, may be waiting
// behind it.
std::string Input::TakeComposition() {
    std::string ended;
    std::erase_if(state.posted, [&ended](const Posted& event) {
        if (const auto* composing = std::get_if<Composing>(&event)) {
            state.composition = composing->text;
            return true;
        }
        const auto* stroke = std::get_if<KeyStroke>(&event);
        if (!stroke || stroke->text.empty() || state.composition.empty()) return false;
        ended += stroke->text;
        state.composition.clear();
        return true;
    });
    return ended + std::exchange(state.composition, "");
}

void Input::PostPointerMove(Vec2 position) { state.posted.emplace_back(position); }
void Input::PostButton(MouseButton button, bool down) { state.posted.emplace_back(ButtonChange{button, down}); }
void Input::PostCancel() { state.posted.emplace_back(Cancel{}); }
void Input::PostWheel(float notches) { state.posted.emplace_back(WheelTurn{notches}); }
void Input::PostKey(Key key) { state.posted.emplace_back(KeyStroke{key}); }
void Input::PostComposition(std::string text) { state.posted.emplace_back(Composing{std::move(text)}); }

void Input::PostText(std::string text) {
    if (!text.empty()) state.posted.emplace_back(KeyStroke{.text = std::move(text)});
}

}  // namespace engine
