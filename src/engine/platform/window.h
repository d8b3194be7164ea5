#pragma once

#include <stdexcept>
#include <string>

#include "engine/core/math.h"

namespace engine {

/// There is no window or no OpenGL ES 3.0. The message tells a player what is missing.
class GraphicsError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

struct WindowOptions {
    std::string title = "Game";
    /// Less where the screen is smaller, and twice as much where its pixels are tiny.
    int width = 1136, height = 639;
    /// Draws to memory and needs no display.
    bool offscreen = false;
    /// Never shows, but is drawn into as a window that does.
    bool hidden = false;
};

/// The program's one window and its GL context. It shows `kScreenSize` letterboxed and outlasts `ResetAll`.
/// The text and clipboard functions also work while none is open.
class Window {
public:
    /// Replaces a window that is already open. Throws `GraphicsError`.
    static void Open(const WindowOptions& options = {});
    /// Opens an off-screen window unless one is open. Throws `GraphicsError`.
    static void EnsureOpen();
    static void Close();
    static bool IsOpen();
    /// The whole drawing surface, bars included; `kScreenSize` while closed.
    static glm::ivec2 PixelSize();

    /// Steps and shows frames at `Time::TargetFrameRate()` until a quit is requested or the window is closed.
    static void RunMainLoop();
    /// The two halves of a turn of that loop, around `StepFrame`: posts waiting events to `Input`; shows the frame.
    static void PollEvents();
    static void Present();

    /// Turns typing and the input method on. Its candidates appear beside `caret`, given in screen units.
    static void StartTextInput(Rect caret);
    /// `taken` is what the input method was composing and a field has taken over. Its own copy will be dropped.
    static void StopTextInput(std::string taken = "");
    static std::string Clipboard();
    static void SetClipboard(const std::string& text);
};

/// The largest rectangle of the screen's shape, in whole pixels, in the middle of a surface.
Rect Letterbox(glm::ivec2 surface);

}  // namespace engine
