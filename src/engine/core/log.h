#pragma once

#include "engine/core/callback.h"
#include "engine/core/format.h"

namespace engine {

ENGINE_ENUM(LogLevel, Info, Warning, Error)

/// Errors are for faults of the program or its content: a test fails on any that it did not ask for.
/// Keys, passwords and account or session ids never go here. Main thread only.
class Log {
public:
    template <class... Args>
    static void Info(std::string_view pattern, const Args&... arguments) {
        Write(LogLevel::Info, Format(pattern, arguments...));
    }
    template <class... Args>
    static void Warning(std::string_view pattern, const Args&... arguments) {
        Write(LogLevel::Warning, Format(pattern, arguments...));
    }
    template <class... Args>
    static void Error(std::string_view pattern, const Args&... arguments) {
        Write(LogLevel::Error, Format(pattern, arguments...));
    }
    static void Write(LogLevel level, const std::string& message);

    /// A listener stays for as long as its owner lives, also across `ResetAll`.
    static void Listen(Callback<LogLevel, const std::string&> listener);
    /// The lowest level that is also printed on standard error; `Warning` at first.
    static void SetConsoleLevel(LogLevel level);
};

}  // namespace engine
