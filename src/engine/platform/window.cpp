#include "engine/platform/window.h"

#include <SDL.h>
#include <dlfcn.h>
#include <link.h>

#include <clocale>
#include <thread>

#include "engine/platform/input.h"
#include "engine/render/gl.h"

namespace engine {
namespace {

constexpr int kWindowSamples = 4;
constexpr int kSmallestWidth = 320, kSmallestHeight = 180;
constexpr Uint64 kCopyMilliseconds = 1000;
constexpr char kWithoutCard[] = "LIBGL_ALWAYS_SOFTWARE";

SDL_Window* window = nullptr;
SDL_GLContext context = nullptr;
bool videoStarted = false;
std::string localClipboard;
/// What a field has taken over from the input method, and until when (in SDL's ticks) that may still send it, too.
std::string takenComposition;
Uint64 copyDue = 0;
/// Those that SDL takes for held, because it did not hear of their release in another window.
Uint32 staleButtons = 0;
const OnReset reset{[] {
    localClipboard.clear();
    Window::StopTextInput();
}};

/// Mesa's drivers keep memory in their globals, which would be lost each time one is unloaded.
void KeepDriverLoaded() {
    std::vector<std::string> libraries;
    const auto note = [](dl_phdr_info* library, std::size_t, void* names) {
        static_cast<std::vector<std::string>*>(names)->push_back(library->dlpi_name);
        return 0;
    };
    dl_iterate_phdr(note, &libraries);
    for (const auto& library : libraries)
        if (library.ends_with("_dri.so") || Contains(library, "/libEGL"))
            dlopen(library.c_str(), RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
}

void DestroyContext() {
    if (!context) return;
    KeepDriverLoaded();
    gl::OnContextDestroyed();
    SDL_GL_DeleteContext(std::exchange(context, nullptr));
}

void DestroyWindow() {
    DestroyContext();
    if (window) SDL_DestroyWindow(std::exchange(window, nullptr));
}

[[noreturn]] void Fail(std::string_view what, std::string reason) {
    Window::Close();
    throw GraphicsError(Format("{0} ({1})", what, reason));
}

void StartVideo(bool offscreen) {
    SDL_ResetHint(SDL_HINT_VIDEODRIVER);
    if (offscreen) SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    // Off-screen, nothing polls for the quit event that SDL would turn an interrupt into.
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, offscreen ? "1" : "0");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
    // X11 gives a window only such a title as the locale can write, and a program starts in one that knows ASCII alone.
    std::setlocale(LC_CTYPE, "C.UTF-8");

    constexpr std::string_view kNoDisplay = "No display to open a window on: start the game from a desktop session";
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) Fail(kNoDisplay, SDL_GetError());
    videoStarted = true;
    // Left to choose, SDL falls back on a driver that shows nothing.
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    if (!SDL_GetHint(SDL_HINT_VIDEODRIVER) && (driver == "offscreen" || driver == "dummy"))
        Fail(kNoDisplay, "neither X11 nor Wayland answers");
}

/// Shrinks the window, in its own shape, until it and its frame have room beside the desktop's panels. On a screen with
/// tiny pixels it is doubled instead, before it shows, where a graphics card draws and there is no other screen that
/// the desktop may show it on.
void FitToScreen() {
    constexpr float kRoomForTwice = 2.5f;
    SDL_Rect room;
    if (SDL_GetDisplayUsableBounds(std::max(SDL_GetWindowDisplayIndex(window), 0), &room) != 0) return;
    int top = 0, left = 0, bottom = 0, right = 0;
    SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right);
    room = {room.x + left, room.y + top, room.w - left - right, room.h - top - bottom};
    glm::ivec2 size;
    SDL_GetWindowSize(window, &size.x, &size.y);
    const Vec2 fit = Vec2(room.w, room.h) / Vec2(size);
    float scale = std::min(fit.x, fit.y);
    const bool mayGrow = SDL_GetWindowFlags(window) & SDL_WINDOW_HIDDEN && SDL_GetNumVideoDisplays() == 1;
    if (scale >= kRoomForTwice && mayGrow && !gl::IsSoftware())
        scale = 2;
    else if (scale >= 1)
        return;
    size = Vec2(size) * scale;
    SDL_SetWindowSize(window, size.x, size.y);
    SDL_SetWindowPosition(window, room.x + (room.w - size.x) / 2, room.y + (room.h - size.y) / 2);
}

bool CreateWindow(const WindowOptions& options, int samples) {
    DestroyWindow();
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    for (auto channel : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE, SDL_GL_STENCIL_SIZE})
        SDL_GL_SetAttribute(channel, 8);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    SDL_GL_SetAttribute(SDL_GL_MULTISAMPLEBUFFERS, samples > 0);
    SDL_GL_SetAttribute(SDL_GL_MULTISAMPLESAMPLES, samples);
    window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.width,
                              options.height,
                              SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (window) context = SDL_GL_CreateContext(window);
    if (context) gl::OnContextCreated();
    return context != nullptr;
}

/// Where the screen lies in window points, which differ from pixels on a high-DPI display. Origin bottom-left.
struct ScreenInWindow {
    ScreenInWindow() {
        glm::ivec2 points;
        SDL_GetWindowSize(window, &points.x, &points.y);
        const Vec2 pointsPerPixel = Vec2(points) / Vec2(Window::PixelSize());
        const Rect pixels = Letterbox(Window::PixelSize());
        origin = pixels.Min() * pointsPerPixel;
        pointsPerUnit = pixels.Size() * pointsPerPixel / kScreenSize;
        height = static_cast<float>(points.y);
    }
    Vec2 ToScreen(int x, int y) const { return (Vec2(x + 0.5f, height - y - 0.5f) - origin) / pointsPerUnit; }
    SDL_Rect ToWindow(Rect rect) const {
        const Vec2 corner = origin + rect.Min() * pointsPerUnit, size = rect.Size() * pointsPerUnit;
        return {ToInt(corner.x), ToInt(height - corner.y - size.y), ToInt(size.x), ToInt(size.y)};
    }

    Vec2 origin, pointsPerUnit;
    float height;
};

/// For how many refreshes of the screen a frame is shown. The driver may follow any of several screens, and must not
/// slow the game down by following the slowest.
int RefreshesPerFrame() {
    if (gl::IsSoftware()) return 0;
    int slowest = INT32_MAX, screen = 0;
    // There may be none, as while the only one is turned off.
    do {
        SDL_DisplayMode mode{};
        SDL_GetCurrentDisplayMode(screen, &mode);
        // Known as a whole number only, such as 59 for 59.94.
        slowest = std::min(slowest, mode.refresh_rate + 1);
    } while (++screen < SDL_GetNumVideoDisplays());
    const int refreshes = std::max(1, slowest / Time::TargetFrameRate());
    // A Wayland desktop's X11 counts refreshes by a timer of 17 ms, which would slow a faster screen down.
    return refreshes > 2 && std::getenv("WAYLAND_DISPLAY") ? 1 : refreshes;
}

std::optional<Key> KeyOf(const SDL_Keysym& key) {
    static const std::map<SDL_Keycode, Key> plain = {{SDLK_ESCAPE, Key::Escape},
                                                     {SDLK_RETURN, Key::Enter},
                                                     {SDLK_KP_ENTER, Key::Enter},
                                                     {SDLK_TAB, Key::Tab},
                                                     {SDLK_BACKSPACE, Key::Backspace},
                                                     {SDLK_DELETE, Key::Delete},
                                                     {SDLK_LEFT, Key::Left},
                                                     {SDLK_RIGHT, Key::Right},
                                                     {SDLK_UP, Key::Up},
                                                     {SDLK_DOWN, Key::Down},
                                                     {SDLK_HOME, Key::Home},
                                                     {SDLK_END, Key::End},
                                                     {SDLK_SPACE, Key::Space},
                                                     {SDLK_1, Key::Digit1},
                                                     {SDLK_2, Key::Digit2},
                                                     {SDLK_3, Key::Digit3},
                                                     {SDLK_4, Key::Digit4}};
    static const std::map<SDL_Keycode, Key> withControl = {
        {SDLK_a, Key::SelectAll}, {SDLK_c, Key::Copy}, {SDLK_x, Key::Cut}, {SDLK_v, Key::Paste}};
    if (key.sym == SDLK_TAB && key.mod & KMOD_SHIFT) return Key::BackTab;
    const auto& keys = key.mod & KMOD_CTRL ? withControl : plain;
    const auto found = keys.find(key.sym);
    return found == keys.end() ? std::nullopt : std::optional(found->second);
}

void PostKey(const SDL_KeyboardEvent& event) {
    // What a key types is no copy. While no field takes text, though, a copy still waits.
    if (SDL_IsTextInputActive()) takenComposition.clear();
    if (const auto key = KeyOf(event.keysym)) Input::PostKey(*key);
}

void PostButton(const SDL_MouseButtonEvent& event) {
    if (event.button != SDL_BUTTON_LEFT && event.button != SDL_BUTTON_RIGHT) return;
    const MouseButton button = event.button == SDL_BUTTON_LEFT ? MouseButton::Left : MouseButton::Right;
    Input::PostPointerMove(ScreenInWindow().ToScreen(event.x, event.y));
    // The press of a stale button may have been too short to be found.
    if (staleButtons & SDL_BUTTON(event.button)) Input::PostButton(button, true);
    Input::PostButton(button, event.state == SDL_PRESSED);
}

/// SDL does not tell of the next press of a stale button.
void FindUntoldPress() {
    SDL_MouseButtonEvent press{.state = SDL_PRESSED};
    const Uint32 known = SDL_GetMouseState(&press.x, &press.y);
    // The next question goes to the display server.
    if (known == 0 && staleButtons == 0) return;
    const Uint32 held = SDL_GetGlobalMouseState(nullptr, nullptr);
    const Uint32 untold = std::exchange(staleButtons, known & ~held) & held;
    if (SDL_GetMouseFocus() != window) return;
    for (press.button = SDL_BUTTON_LEFT; press.button <= SDL_BUTTON_RIGHT; ++press.button)
        if (untold & SDL_BUTTON(press.button)) PostButton(press);
}

void PostComposition(const char* text) {
    if (*text) takenComposition.clear();
    Input::PostComposition(text);
}

void PostText(std::string_view text) {
    // A long copy comes in pieces.
    if (SDL_GetTicks64() < copyDue && takenComposition.starts_with(text))
        takenComposition.erase(0, text.size());
    else
        Input::PostText(std::string(text));
}

void OnFocusLost() {
    // Some input methods forget what they were composing, and others send it now.
    if (const std::string composition = Input::TakeComposition(); !composition.empty()) {
        Input::PostText(composition);
        takenComposition = composition;
        copyDue = SDL_GetTicks64() + kCopyMilliseconds;
    }
    // Another window may get the release.
    Input::PostCancel();
}

void Post(const SDL_Event& event) {
    switch (event.type) {
        case SDL_QUIT:
            return RequestQuit();
        case SDL_MOUSEMOTION:
            return Input::PostPointerMove(ScreenInWindow().ToScreen(event.motion.x, event.motion.y));
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            return PostButton(event.button);
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) OnFocusLost();
            return;
        case SDL_MOUSEWHEEL:
            return Input::PostWheel(event.wheel.preciseY);
        case SDL_KEYDOWN:
            return PostKey(event.key);
        case SDL_TEXTEDITING:
            return PostComposition(event.edit.text);
        case SDL_TEXTEDITING_EXT:
            PostComposition(event.editExt.text);
            return SDL_free(event.editExt.text);
        case SDL_TEXTINPUT:
            return PostText(event.text.text);
    }
}

}  // namespace

void Window::Open(const WindowOptions& options) {
    Close();
    StartVideo(options.offscreen);
    bool created = CreateWindow(options, 0);
    // Mesa can leave a card alone that is too old, and draw on the processor. It looks for this only as it starts.
    if (!created && !std::getenv(kWithoutCard)) {
        setenv(kWithoutCard, "1", true);
        Close();
        StartVideo(options.offscreen);
        created = CreateWindow(options, 0);
        unsetenv(kWithoutCard);
    }
    // Only a context can tell whether there is a graphics card, and only a card can afford anti-aliasing.
    if (created && !options.offscreen && !gl::IsSoftware())
        created = CreateWindow(options, kWindowSamples) || CreateWindow(options, 0);
    if (!created)
        Fail("OpenGL ES 3.0 is not available: install a graphics driver or Mesa (libgl1-mesa-dri, libegl-mesa0)",
             SDL_GetError());

    // Registered after the driver has loaded, so that it runs before the driver's own exit handlers. The window is left
    // to the display server: where that has ended, as at a logout, SDL would wait for its answer for ever.
    [[maybe_unused]] static const int endsAtExit = std::atexit(DestroyContext);
    SDL_GL_SetSwapInterval(gl::IsSoftware() ? 0 : 1);
    SDL_StopTextInput();
    if (options.offscreen || options.hidden) return;
    SDL_SetWindowMinimumSize(window, kSmallestWidth, kSmallestHeight);
    FitToScreen();
    SDL_ShowWindow(window);
    // Only now does it have a frame.
    FitToScreen();
}

void Window::EnsureOpen() {
    if (!IsOpen()) Open({.offscreen = true});
}

void Window::Close() {
    DestroyWindow();
    if (std::exchange(videoStarted, false)) SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

bool Window::IsOpen() { return context != nullptr; }

glm::ivec2 Window::PixelSize() {
    glm::ivec2 size = kScreenSize;
    if (window) SDL_GL_GetDrawableSize(window, &size.x, &size.y);
    return glm::max(size, 1);
}

void Window::RunMainLoop() {
    using Steady = std::chrono::steady_clock;
    using Seconds = std::chrono::duration<float>;
    // With each frame the loop falls behind the screen by this part of a refresh, so this part of all frames is shown
    // for one refresh more. If it ran ahead, finished frames would queue up and be shown late.
    constexpr float kLag = 0.0075f;
    constexpr int kSlowFrames = 30;
    int refreshes = -1, slowFrames = 0;
    const auto period = [&] {
        const float lag = refreshes > 0 ? kLag / static_cast<float>(refreshes) : 0;
        return std::chrono::duration_cast<Steady::duration>(Seconds((1 + lag) / Time::TargetFrameRate()));
    };
    auto due = Steady::now(), previous = due - period();
    while (IsOpen() && !IsQuitRequested()) {
        PollEvents();
        const auto now = Steady::now();
        const Uint32 state = SDL_GetWindowFlags(window);
        const bool visible = !(state & SDL_WINDOW_MINIMIZED);
        const Seconds passed = now - std::exchange(previous, now);
        StepFrame(passed.count(), visible);
        // With an interval of 1, a frame that is ready about when the screen refreshes would be shown now for one
        // refresh, now for three.
        if (const int wanted = RefreshesPerFrame(); wanted != refreshes) SDL_GL_SetSwapInterval(refreshes = wanted);
        // On X11, SDL does not hear of a screen whose rate is lowered meanwhile, and the game would stay slow. Behind
        // another window, or with much to do, it may be slow anyway.
        const bool isBusy = Steady::now() - now > period();
        const bool isSlow = refreshes > 1 && state & SDL_WINDOW_INPUT_FOCUS && !isBusy && passed > 1.1f * period();
        slowFrames = isSlow ? slowFrames + 1 : 0;
        if (slowFrames == kSlowFrames) SDL_GL_SetSwapInterval(1);
        if (visible) Present();
        // A slow frame is not made up for by fast ones, for some motion advances by the frame.
        due = std::max(due + period(), Steady::now());
        std::this_thread::sleep_until(due);
    }
}

void Window::PollEvents() {
    for (SDL_Event event; IsOpen() && SDL_PollEvent(&event);) Post(event);
    if (IsOpen()) FindUntoldPress();
}

void Window::Present() {
    if (IsOpen()) SDL_GL_SwapWindow(window);
}

void Window::StartTextInput(Rect caret) {
    if (!IsOpen()) return;
    if (!SDL_IsTextInputActive()) {
        SDL_StartTextInput();
        copyDue = SDL_GetTicks64() + kCopyMilliseconds;
    }
    const SDL_Rect area = ScreenInWindow().ToWindow(caret);
    SDL_SetTextInputRect(&area);
}

void Window::StopTextInput(std::string taken) {
    takenComposition = std::move(taken);
    if (IsOpen()) SDL_StopTextInput();
}

std::string Window::Clipboard() {
    if (!IsOpen()) return localClipboard;
    const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
    return text ? text.get() : "";
}

void Window::SetClipboard(const std::string& text) {
    localClipboard = text;
    if (IsOpen()) SDL_SetClipboardText(text.c_str());
}

Rect Letterbox(glm::ivec2 surface) {
    const Vec2 fit = Vec2(surface) / kScreenSize;
    const Vec2 size = glm::max(glm::round(kScreenSize * std::min(fit.x, fit.y)), 1.f);
    const Vec2 corner = glm::floor((Vec2(surface) - size) / 2.f);
    return {corner.x, corner.y, size.x, size.y};
}

}  // namespace engine
