/*
 * Prints messages from a chosen level up on standard error and hands messages of any level to the
 * registered listeners. Listeners run inside the call, in order of registration. The level and the
 * list are process-wide.
 */
#include "engine/core/log.h"

#include <cstdio>

namespace engine {
namespace {

LogLevel consoleLevel = LogLevel::Warning;

std::vector<Callback<LogLevel, const std::string&>>& Listeners() {
    static auto* const listeners = new std::vector<Callback<LogLevel, const std::string&>>;
    return *listeners;
}

}  // namespace

void Log::Write(LogLevel level, const std::string& message) {
    if (level >= consoleLevel) std::fprintf(stderr, "[%s] %s\n", EnumName(level).c_str(), message.c_str());

    // What a listener logs is only printed: passing it on could never end.
    static bool notifying = false;
    if (notifying) return;
    notifying = true;
    // Walks a copy, because a listener may call `Listen`, which changes the list.
    for (const auto& listener : std::vector(Listeners())) Guarded("a log listener", [&] { listener(level, message); });
    notifying = false;
}

void Log::Listen(Callback<LogLevel, const std::string&> listener) {
    std::erase_if(Listeners(), [](const auto& existing) { return !existing; });
    Listeners().push_back(std::move(listener));
}

void Log::SetConsoleLevel(LogLevel level) { consoleLevel = level; }

}  // namespace engine
