/*
 * Collects log messages of the chosen levels in memory and appends them to a file in batches.
 * `Capture` fills the list, and `OnUpdate` flushes it from six entries on. A smaller remainder
 * waits until the component is disabled.
 */
#include "app/log_tracer.h"

#include "engine/platform/files.h"
#include "kp/file_accesser.h"
#include "kp/time_utility.h"

using engine::LogLevel;
using Kp::FileAccesser;

ENGINE_COMPONENT(LogTracer);

void LogTracer::OnEnable() {
    Log::Listen({listening_, [this](LogLevel level, const std::string& message) { Capture(level, message); }});
}

void LogTracer::OnUpdate() {
    constexpr std::size_t kBatch = 6;
    if (logs_.size() >= kBatch) Flush();
}

void LogTracer::OnDisable() {
    // Stops listening before the last flush, so that no message is captured after it and left
    // behind.
    listening_.Renew();
    Flush();
}

void LogTracer::Capture(LogLevel level, const std::string& message) {
    if (std::ranges::count(levels, level) == 0) return;
    const auto time = Kp::UnixTime::FromUnixTime(Kp::UnixTime::Now()).ToString("yyyy/MM/dd HH:mm:ss");
    // The empty line is the place of a stack trace, which the engine's log does not have.
    logs_.push_back(
        Format("{0}\n{1}\n{2}\n\n", time, level == LogLevel::Info ? "Log" : engine::EnumName(level), message));
}

void LogTracer::Flush() {
    if (logs_.empty()) return;
    // The list is emptied before the write, so a message logged meanwhile goes into a fresh list.
    // Entries whose write fails are not tried again.
    const auto entries = std::exchange(logs_, {});
    try {
        FileAccesser::Append({FileAccesser::PathType::DOCUMENT, "log.txt"}, entries);
    } catch (const engine::FileError& error) {
        FileAccesser::RecordError(error.what());
    }
}
