#include <fcntl.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/engine.h"
#include "engine/platform/input.h"
#include "engine/platform/key_value_store.h"
#include "engine/platform/window.h"
#include "engine/ui/pointer.h"
#include "kp/crypt.h"
#include "kp/device.h"

namespace Kp {
namespace {

using Command = std::vector<std::string>;

/// Runs a program from the search path, without a shell; its standard output goes to `output` if given.
std::optional<pid_t> Spawn(Command command, int output = -1) {
    std::vector<char*> arguments;
    for (auto& argument : command) arguments.push_back(argument.data());
    arguments.push_back(nullptr);

    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    if (output >= 0) posix_spawn_file_actions_adddup2(&files, output, STDOUT_FILENO);
    posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
    pid_t child = 0;
    const int error = posix_spawnp(&child, arguments[0], &files, nullptr, arguments.data(), environ);
    posix_spawn_file_actions_destroy(&files);
    return error == 0 ? std::optional(child) : std::nullopt;
}

/// The exit code; -1 when the program was killed.
Task<int> Exit(pid_t child) {
    int status = -1;
    while (waitpid(child, &status, WNOHANG) == 0) co_await engine::NextFrame();
    co_return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

Routine Launch(Command command) {
    const auto child = Spawn(command);
    int code = -1;
    if (child) code = co_await Exit(*child);
    if (code != 0) Log::Warning("{0} is not installed, or failed.", command[0]);
}

struct Pipe {
    Pipe() {
        if (pipe2(ends, O_CLOEXEC | O_NONBLOCK) != 0) throw std::system_error(errno, std::generic_category(), "pipe");
    }
    Pipe(const Pipe&) = delete;
    ~Pipe() {
        for (const int end : ends) close(end);
    }

    std::string FirstLine() const {
        std::string text(PATH_MAX, '\0');
        text.resize(std::max<ssize_t>(read(ends[0], text.data(), text.size()), 0));
        return text.substr(0, text.find('\n'));
    }

    int ends[2];
};

std::optional<pid_t> SpawnPicker(int output) {
    const std::string patterns = "*.png *.jpg *.jpeg *.PNG *.JPG *.JPEG";
    for (const Command& picker : {Command{"zenity", "--file-selection", "--file-filter=" + patterns},
                                  Command{"kdialog", "--getopenfilename", ".", patterns},
                                  Command{"yad", "--file", "--title=画像の選択", "--file-filter=" + patterns}})
        if (const auto child = Spawn(picker, output)) return child;
    return std::nullopt;
}

/// Closes the picker at a click on the game, which puts it behind, where the game would wait for it for ever; and when
/// the game is closed.
Routine CloseOnceLeft(pid_t picker) {
    constexpr float kOpensWithin = 3;
    const double due = engine::Time::UnscaledNow() + kOpensWithin;
    bool isOpen = false;
    while (!engine::IsQuitRequested() && !(isOpen && engine::Input::WasPointerPressed())) {
        co_await engine::NextFrame();
        // As a rule it takes the focus then.
        isOpen |= engine::Input::WasPointerCanceled() || engine::Time::UnscaledNow() > due;
    }
    // The second click of a double one on its own button meets the game, too. Then it is about to answer.
    const double answered = engine::Time::UnscaledNow() + engine::Pointer::kDoubleClickSeconds;
    while (!engine::IsQuitRequested() && engine::Time::UnscaledNow() < answered) co_await engine::NextFrame();
    kill(picker, SIGTERM);
}

Routine Pick(Callback<std::string> answer, Action onNoPicker) {
    constexpr int kCancelled = 1, kClosed = 252;  // The second is yad's, for Escape and the window's close button.
    // The second click of a double one could meet it as it opens.
    co_await engine::RealSeconds(engine::Pointer::kDoubleClickSeconds);
    const Pipe output;
    const auto picker = SpawnPicker(output.ends[1]);
    int code = -1;
    if (picker) {
        const engine::Scope whileOpen;
        engine::RoutineRunner::StartNow(whileOpen, CloseOnceLeft(*picker));
        code = co_await Exit(*picker);
    } else {
        onNoPicker();
    }
    answer(code == 0 ? output.FirstLine() : code == kCancelled || code == kClosed ? "cancel" : "error");
}

class DesktopDevice : public Device {
public:
    explicit DesktopDevice(Action onNoPicker) : onNoPicker_(std::move(onNoPicker)) {}

    void OpenUrl(const std::string& url) override { Run(Launch({"xdg-open", url})); }
    void CopyText(const std::string& text) override { engine::Window::SetClipboard(text); }

    void ScheduleNotification(int id, const Notification& notification) override {
        CancelNotification(id);
        // A moment that has passed is no news to someone who is playing.
        if (!IsDue(notification)) notifications_[id] = Run(Notify(notification));
    }
    void CancelNotification(int id) override { notifications_[id].Stop(); }

    void PickPicture(Callback<std::string> answer) override { Run(Pick(std::move(answer), onNoPicker_)); }

    int SystemMemoryMegabytes() override {
        return static_cast<int>(sysconf(_SC_PHYS_PAGES) * sysconf(_SC_PAGESIZE) >> 20);
    }

    /// Random, so that it tells nothing about the machine.
    std::string UniqueIdentifier() override {
        if (!identifier_.empty()) return identifier_;
        identifier_ = ToHex(SecureRandomBytes(16));
        try {
            auto& store = engine::KeyValueStore::Default();
            if (const auto stored = store.Get("device_id"))
                identifier_ = *stored;
            else
                store.Set("device_id", identifier_);
        } catch (const engine::StoreError& error) {
            Log::Warning("{0}", error.what());
        }
        return identifier_;
    }

private:
    static bool IsDue(const Notification& notification) {
        return engine::Clock::UnixNow() * 1000 >= static_cast<double>(notification.unixMilliseconds);
    }

    Routine Notify(Notification notification) {
        while (!IsDue(notification)) co_await engine::NextFrame();
        Run(Launch({"notify-send", "--", notification.title, notification.message}));
    }

    engine::RoutineHandle Run(Routine routine) { return engine::RoutineRunner::Start(scope_, std::move(routine)); }

    Action onNoPicker_;
    engine::Scope scope_;
    std::map<int, engine::RoutineHandle> notifications_;
    std::string identifier_;
};

}  // namespace

std::shared_ptr<Device> MakeDesktopDevice(Action onNoPicker) {
    return std::make_shared<DesktopDevice>(std::move(onNoPicker));
}

}  // namespace Kp
