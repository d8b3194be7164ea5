#pragma once

#include <atomic>
#include <filesystem>
#include <set>

#include "data/scene_id.h"
#include "sandbox/server/server.h"
#include "tools/drive/screen.h"

namespace drive {

/// A step could not be done, or the game logged an error or asked for a missing file.
class Failure : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

Kp::SceneID ActiveScene();

/// Plays the real client against a sandbox server of its own: headless, on a stepped clock, through pointer and key
/// events. Only one can exist at a time. The steps are listed in docs/testing.md.
class Driver {
public:
    /// In frames: a minute of the game's time.
    static constexpr int kPatience = 1800;

    /// Everything that is saved goes below `dataFolder`. Screenshots go to `shotFolder`; without one none is drawn.
    explicit Driver(std::filesystem::path dataFolder, std::filesystem::path shotFolder = {});
    ~Driver();

    /// One step a line. A `Failure` names the line and holds a dump of the screen.
    void Play(std::string_view steps, const std::filesystem::path& origin = "tests/journeys/inline");
    void PlayFile(const std::filesystem::path& file);

    /// Opens a real window and from then on has xdotool make the taps. The X screen must be of the window's size.
    void UseRealWindow();

    void Frames(int count = 1);
    /// False when the condition does not come to hold.
    bool WaitUntil(const std::function<bool()>& condition, int frames = kPatience);
    /// One frame of any length, in which the date and time of day stand still.
    void RunFrame(float seconds);
    void Press(Vec2 point, int frames = 1);
    void Slide(Vec2 from, Vec2 by, bool twoFingers = false);
    /// Fails when an error or a fault that the steps announced has not come, or when a log holds a secret.
    void Finish();
    /// Fails when the text holds a key, or a GUID, session id or typed password that the client has had.
    void RequireNoSecret(std::string_view text, std::string_view where) const;

    sandbox::Server& Server() { return *server_; }
    /// Like the server's, but both go on when that is restarted.
    std::vector<std::string> History() const;
    void SetSaboteur(sandbox::Saboteur saboteur);
    /// Looks at or changes the server's record of the account that the client is using.
    void EditPlayer(const std::function<void(sandbox::Player&)>& edit);
    /// Whether every frame is drawn, if a window is open.
    bool drawsFrames = false;
    /// Runs after every frame. It may throw to end the play.
    std::function<void()> afterFrame;
    /// Runs between frames, when no press is under way and the server has seen every call. It may play steps of its
    /// own, which hold up those that it interrupted and take none of their patience.
    std::function<void()> interruption;

private:
    class Words;
    using Step = void (Driver::*)(Words&);
    static const std::map<std::string_view, Step>& Steps();

    void Do(Words& words);
    void StartServer();
    void StartGame();
    void OnLog(engine::LogLevel level, const std::string& message);
    void NoteSecrets();
    void Settle();
    void Interrupt();
    void CheckHealth();
    void Require(bool holds, const std::string& otherwise) const;
    Vec2 Reach(const Target& target);
    void SetButton(Vec2 point, bool down);
    void SaveShot(const std::string& name);
    void RepeatUntil(Words& step, const std::function<bool()>& done);

    void Tap(Words&);
    void Hold(Words&);
    void Drag(Words&);
    void Pinch(Words&);
    void Type(Words&);
    void PressKey(Words&);
    void WaitScene(Words&);
    void WaitShown(Words&);
    void WaitGone(Words&);
    void ExpectShown(Words&);
    void ExpectGone(Words&);
    void UntilScene(Words&);
    void UntilShown(Words&);
    void UntilGone(Words&);
    void Try(Words&);
    void PassFrames(Words&);
    void PassTime(Words&);
    void Restart(Words&);
    void NewDevice(Words&);
    void TimeZone(Words&);
    void GoTo(Words&);
    void Include(Words&);
    void Shot(Words&);
    void Dump(Words&);
    void Account(Words&);
    void Damage(Words&);
    void Give(Words&);
    void Pick(Words&);
    void ExpectClipboard(Words&);
    void ExpectUrl(Words&);
    void FollowUrl(Words&);
    void ExpectPicture(Words&);
    void UnlockStage(Words&);
    void Battle(Words&);
    void AimInBattle(Words&);
    void Wound(Words&);
    void Fail(Words&);
    void ExpectError(Words&);
    void AllowMissing(Words&);
    void Monkey(Words&);

    std::filesystem::path dataFolder_, shotFolder_, origin_;
    std::atomic<double> now_;
    std::unique_ptr<sandbox::Server> server_;
    engine::Scope listening_;
    sandbox::Saboteur saboteur_;
    std::vector<std::string> problems_, allowedMissing_, earlierHistory_;
    std::set<std::string> secrets_;
    std::set<std::filesystem::path> seenPictures_;
    /// Every message so far, for one may hold what only later proves to be a secret.
    std::string log_;
    /// Whether each has been seen.
    std::map<std::string, bool> expectedErrors_;
    int device_ = 0, starts_ = 0, includeDepth_ = 0, utcOffset_ = 9 * 3600;
    bool realWindow_ = false, pressing_ = false, interrupted_ = false;
};

}  // namespace drive
