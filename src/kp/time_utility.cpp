/*
 * Converts between Unix seconds and local dates, holds the time left until a moment, and runs a
 * one-shot timer. An `ElapsedTime` stands still between calls of `Update`. For a `Timer`, the
 * fixed updates add up the time while `Run` checks it once a frame.
 */
#include "kp/time_utility.h"

using engine::Clock;
using engine::DateTime;

namespace Kp {

std::int64_t UnixTime::Now() { return static_cast<std::int64_t>(Clock::UnixNow()); }

std::int64_t UnixTime::FromDateTime(const DateTime& time) {
    // Today's offset leads near enough to the moment to ask for its own.
    return time.ToUnix(Clock::UtcOffset(time.ToUnix(Clock::UtcOffset())));
}

DateTime UnixTime::FromUnixTime(std::int64_t seconds) { return DateTime::FromUnix(seconds, Clock::UtcOffset(seconds)); }

void ElapsedTime::Update() { seconds_ = static_cast<double>(time_) - Clock::UnixNow(); }

ElapsedTime::MinutesSecondDataDesc ElapsedTime::MinutesAndSecond() const {
    // Division truncates toward zero, so 125 gives 2 and 5, and -65 gives -1 and -5.
    const int seconds = engine::ToInt(seconds_);
    return {seconds / 60, seconds % 60};
}

}  // namespace Kp

void Timer::CreateTimer(Node& node, float startTime, float endTime, Callback<float> callback) {
    // With nothing to wait for, the callback runs before this returns.
    if (startTime >= endTime) return callback(0);
    const auto timer = node.Add<Timer>();
    timer->StartRoutine(timer->Run(endTime - startTime, std::move(callback)));
}

Routine Timer::Run(float duration, Callback<float> callback) {
    while (elapsed_ < duration) co_await engine::NextFrame();
    RemoveComponent();
    // Reports the time counted, which can exceed `duration` by part of a step or more.
    callback(elapsed_);
}
