/*
 * Runs the game client against a sandbox server in one process, frame by frame, and fails as soon
 * as something goes wrong. Server and client read the same clock, which moves by a fixed step per
 * frame after open requests have settled. Input is posted between frames, and errors found on the
 * way are gathered and thrown at the end of a frame. Finish must come last, since it checks what
 * can be known only after the run: expected errors, unused faults and secrets in the logs.
 */
#include "tools/drive/driver.h"

#include <thread>

#include "client/client.h"
#include "data/local_date_time.h"
#include "engine/platform/http.h"
#include "engine/platform/input.h"
#include "engine/platform/window.h"
#include "engine/render/graphics.h"
#include "engine/ui/controls.h"
#include "kp/settings.h"
#include "net/network_api.h"

namespace drive {
namespace {

using namespace engine;

/// A weekday noon in Japan.
constexpr double kStartTime = 1'799'982'000;
constexpr float kFrameSeconds = 1.f / 30;
/// A shorter text may be in a message by chance.
constexpr std::size_t kShortestSecret = 6;

}  // namespace

Kp::SceneID ActiveScene() { return static_cast<Kp::SceneID>(Scene::ActiveIndex()); }

Driver::Driver(std::filesystem::path dataFolder, std::filesystem::path shotFolder)
    : dataFolder_(std::move(dataFolder)), shotFolder_(std::move(shotFolder)), now_(kStartTime) {
    // Listening starts first, so that errors from starting the server and the game are caught too.
    Log::Listen({listening_, [this](LogLevel level, const std::string& message) { OnLog(level, message); }});
    StartServer();
    StartGame();
}

Driver::~Driver() { ResetAll(); }

void Driver::StartServer() {
    // The old server's history is lost with it, so it is copied before the reset. The saboteur is
    // kept in the driver for the same reason and handed to each new server.
    if (server_) earlierHistory_ = History();
    server_.reset();
    Kp::Settings::Use(Kp::Settings::Sandbox());
    // The client sends and reads between frames, and on a busy machine a screenshot can come between two for seconds.
    constexpr int kPatience = 120;
    server_ = std::make_unique<sandbox::Server>(
        sandbox::ServerOptions{.dataFolder = dataFolder_ / "server",
                               .clock = [this] { return static_cast<std::int64_t>(now_.load()); },
                               .patience = kPatience});
    server_->KeepHistory();
    server_->SetSaboteur(saboteur_);
    Kp::Settings::Use(Kp::Settings::Sandbox(server_->Url()));
}

void Driver::StartGame() {
    Shutdown();
    Folders::UseRoot(dataFolder_ / Format("device{0}", device_));
    Clock::Inject([this] { return now_.load(); }, utcOffset_);
    // Each start gets its own seed, yet the same start gets the same one in every run.
    Random::Seed(++starts_);
    StartClient();
}

std::vector<std::string> Driver::History() const {
    auto history = earlierHistory_;
    std::ranges::move(server_->History(), std::back_inserter(history));
    return history;
}

void Driver::SetSaboteur(sandbox::Saboteur saboteur) { server_->SetSaboteur(saboteur_ = std::move(saboteur)); }

void Driver::NoteSecrets() {
    const auto& settings = Kp::Settings::Current();
    const auto field = InputField::Focused();
    // A password can be seen only while its masked field has the focus, which is why this runs in
    // every frame. The session values are collected again as well, because they may change during
    // play.
    const std::string password = field && field->masked ? field->GetText() : "";
    for (const std::string* secret :
         {&settings.bodyKey, &settings.bodyIv, &settings.scriptKey, &settings.scriptIv, &settings.recordPass,
          &std::as_const(NetworkAPI::GUID), &std::as_const(NetworkAPI::SessionID), &password})
        if (secret->size() >= kShortestSecret) secrets_.insert(*secret);
}

void Driver::RequireNoSecret(std::string_view text, std::string_view where) const {
    for (const auto& secret : secrets_)
        Require(!Contains(text, secret), Format("{0} holds the secret {1}", where, secret));
}

void Driver::OnLog(LogLevel level, const std::string& message) {
    log_ += message + '\n';
    if (level != LogLevel::Error) return;

    bool expected = false;
    // The loop does not stop at the first match, since one message may satisfy several
    // expectations.
    for (auto& [text, seen] : expectedErrors_)
        if (Contains(message, text)) expected = seen = true;
    // The problem is only noted here, because a throw would pass through whatever code was
    // logging. CheckHealth throws it later.
    if (!expected) problems_.push_back("unexpected error log: " + message);
}

void Driver::CheckHealth() {
    // A reply that was long under way may put the game's clock back a little.
    constexpr double kMostLag = 20 * 60;
    if (std::abs(static_cast<double>(LocalDateTime::Unixtime()) - now_) > kMostLag)
        problems_.push_back("the game's clock is wrong: " + LocalDateTime::Now().ToString("yyyy-MM-dd HH:mm"));
    for (const auto& path : server_->TakeMissing())
        if (std::ranges::none_of(allowedMissing_, [&](const auto& allowed) { return Contains(path, allowed); }))
            problems_.push_back("the server has no " + path);
    // The list is emptied as it is thrown, so a caller that catches the failure does not meet the
    // same problems again.
    if (!problems_.empty()) throw Failure(Join(std::exchange(problems_, {}), "\n"));
}

void Driver::Require(bool holds, const std::string& otherwise) const {
    if (!holds) throw Failure(otherwise);
}

void Driver::Settle() {
    Http::Settle(std::chrono::seconds(30), [this] { return server_->TakeStall(); });
}

void Driver::RunFrame(float seconds) {
    Settle();
    StepFrame(seconds, drawsFrames);
    // Drawing that is never shown piles up in the driver.
    if (drawsFrames) Window::Present();
    NoteSecrets();
    CheckHealth();
    if (afterFrame) afterFrame();
    // The interruption runs frames of its own and would start itself again without the second
    // flag. It also waits while a button is held, as its input would break the press.
    if (interruption && !pressing_ && !interrupted_) Interrupt();
}

void Driver::Interrupt() {
    Settle();
    // The interruption may move the origin, and the step it cut into still needs the old one.
    const auto origin = origin_;
    interrupted_ = true;
    interruption();
    interrupted_ = false;
    origin_ = origin;
}

// The clock moves only once the server has answered, so that every run gives it the same times.
void Driver::Frames(int count) {
    for (; count > 0; --count) {
        Settle();
        now_ += kFrameSeconds;
        RunFrame(kFrameSeconds);
    }
}

bool Driver::WaitUntil(const std::function<bool()>& condition, int frames) {
    // The condition is tested before each frame and once after the last: with a limit of 2 it is
    // tested three times around two frames.
    for (; !condition(); Frames())
        if (frames-- == 0) return false;
    return true;
}

void Driver::Finish() {
    CheckHealth();
    for (const auto& [text, seen] : expectedErrors_) Require(seen, Format("no error with \"{0}\" was logged", text));
    Require(!server_->HasFaultWaiting(), "a call that was to fail was never made");
    RequireNoSecret(log_, "the log");
    for (const auto& file : std::filesystem::recursive_directory_iterator(dataFolder_))
        if (file.path().filename() == "log.txt") RequireNoSecret(ReadFile(file).value(), file.path().native());
}

void Driver::EditPlayer(const std::function<void(sandbox::Player&)>& edit) {
    server_->TheGame().Edit(NetworkAPI::UserID, edit);
}

// A popup that is still sliding in would move away between press and release, so the place must hold for a frame.
// Where the last press was, this one must not count as the second of a double click.
Vec2 Driver::Reach(const Target& target) {
    int frames = 0;
    Aim aim, before;
    const bool reached = WaitUntil([&] {
        // The first pass has no earlier aim to compare with, so at least one frame goes by before
        // a press.
        before = std::exchange(aim, AimAt(target));
        const bool holds = aim.point && before.point && glm::distance(*aim.point, *before.point) < 1;
        // Either the double click time has passed or the place is far enough from the last pointer
        // position. Frames are counted only while the target holds still.
        return holds && (frames++ * kFrameSeconds >= Pointer::kDoubleClickSeconds ||
                         glm::distance(*aim.point, Input::PointerPosition()) >= Pointer::kDragThreshold);
    });
    Require(reached, aim.point ? "it keeps moving" : aim.obstacle);
    return *aim.point;
}

void Driver::UseRealWindow() {
    Window::Open({.title = "Orsol"});
    realWindow_ = true;
}

void Driver::SetButton(Vec2 point, bool down) {
    if (!realWindow_) {
        Input::PostPointerMove(point);
        Input::PostButton(MouseButton::Left, down);
        return Frames();
    }
    DrawFrame();
    Window::Present();
    // The game's y grows upwards and the desktop's downwards, so it is flipped.
    const auto command = Format("xdotool mousemove {0} {1} {2} 1", ToInt(point.x), ToInt(kScreenSize.y - point.y),
                                down ? "mousedown" : "mouseup");
    Require(std::system(command.c_str()) == 0, "xdotool failed");
    // The click comes back through the window system in real time, so short sleeps and polling go
    // between the frames.
    const bool arrived = WaitUntil([down] {
        if (Input::IsPointerHeld() == down) return true;
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        Window::PollEvents();
        return false;
    });
    Require(arrived, "the window did not get the click");
}

void Driver::Press(Vec2 point, int frames) {
    pressing_ = true;
    SetButton(point, true);
    // Pressing has already run one frame, so a hold of 20 adds 19 before the release.
    Frames(frames - 1);
    SetButton(point, false);
    pressing_ = false;
    // This frame comes after the flag is cleared, so an interruption that was held back can run
    // now.
    Frames();
}

void Driver::Slide(Vec2 from, Vec2 by, bool twoFingers) {
    constexpr int kMoves = 10;
    const MouseButton button = twoFingers ? MouseButton::Right : MouseButton::Left;
    pressing_ = true;
    Input::PostPointerMove(from);
    Input::PostButton(button, true);
    // The way is split into ten equal moves with a frame before each, so the press is seen at its
    // start. A slide of -260 goes by 26 a frame.
    for (int move = 1; move <= kMoves; ++move) {
        Frames();
        Input::PostPointerMove(from + by * (static_cast<float>(move) / kMoves));
    }
    // The end point needs a frame of its own before the button is let go.
    Frames();
    Input::PostButton(button, false);
    Frames();
    pressing_ = false;
    Frames();
}

void Driver::SaveShot(const std::string& name) {
    // Without a shot folder the step does nothing.
    if (!shotFolder_.empty()) WriteFile(shotFolder_ / (name + ".png"), EncodePng(Graphics::Screenshot()));
}

}  // namespace drive
