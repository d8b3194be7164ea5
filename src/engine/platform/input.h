#pragma once

#include <optional>
#include <span>
#include <string>

#include "engine/core/enum.h"
#include "engine/core/math.h"

namespace engine {

/// The "screen" of all input and camera maths: these many units whatever the window's size, origin bottom-left.
inline constexpr Vec2 kScreenSize{1136, 639};

ENGINE_ENUM(TouchPhase, Began, Moved, Stationary, Ended, Canceled)
ENGINE_ENUM(MouseButton, Left, Right)
ENGINE_ENUM(Key, Escape, Enter, Tab, BackTab, Backspace, Delete, Left, Right, Up, Down, Home, End, Space, SelectAll,
            Copy, Cut, Paste, Digit1, Digit2, Digit3, Digit4)

struct Touch {
    int fingerId = 0;
    TouchPhase phase = TouchPhase::Began;
    Vec2 position = {};
    /// Since the frame before.
    Vec2 delta = {};
};

/// A key press, or typed text when `text` is not empty.
struct KeyStroke {
    Key key = Key::Escape;
    std::string text = {};
};

/// The input of the current frame. The window (or a test) posts events, which take effect with the next frame; a
/// press and its release never share a frame.
class Input {
public:
    /// The left button is finger 0. A right-button drag is two fingers side by side, and the wheel two that pinch.
    static std::span<const Touch> Touches();

    static Vec2 PointerPosition();
    /// In this frame.
    static bool HasPointerMoved();
    /// The left button: held, gone down in this frame, given up in this frame without a click.
    static bool IsPointerHeld();
    static bool WasPointerPressed();
    static bool WasPointerCanceled();
    static bool IsRightButtonHeld();
    /// Notches turned in this frame, positive away from the player.
    static float Wheel();
    /// Keeps the wheel from pinching in this frame, because a widget scrolled with it.
    static void ConsumeWheel();

    static bool WasKeyPressed(Key key);
    /// This frame's keys and text, in order.
    static std::span<const KeyStroke> KeyStrokes();
    /// The next of them that no text field has taken yet.
    static std::optional<KeyStroke> TakeKeyStroke();
    /// The input method's unconfirmed text.
    static const std::string& Composition();
    /// Ends it, and leaves its text to the caller.
    static std::string TakeComposition();

    static void PostPointerMove(Vec2 position);
    static void PostButton(MouseButton button, bool down);
    /// Lets go of all buttons without a click, as when another window takes the focus.
    static void PostCancel();
    static void PostWheel(float notches);
    static void PostKey(Key key);
    static void PostText(std::string text);
    static void PostComposition(std::string text);
};

}  // namespace engine
