#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

/// Frame time in seconds. It moves only when a frame is stepped.
class Time {
public:
    static constexpr float kFixedDelta = 0.02f;
    /// A longer frame counts as this long in scaled time.
    static constexpr float kMaxDelta = 1.f / 3;

    static float Delta();
    static float UnscaledDelta();
    static float SmoothDelta();
    /// Since the start, scaled.
    static double Now();
    static double UnscaledNow();
    static std::int64_t FrameCount();
    static float Scale();
    /// Takes effect with the next frame.
    static void SetScale(float scale);
    static int TargetFrameRate();
    static void SetTargetFrameRate(int framesPerSecond);

    /// For the frame loop.
    static void BeginFrame(float unscaledDelta);
};

/// The device's wall clock.
class Clock {
public:
    static double UnixNow();
    /// Seconds that the device's time zone is ahead of UTC at that moment. Summer time changes them.
    static int UtcOffset(double unixTime = UnixNow());
    /// Replaces the system clock until the next reset.
    static void Inject(std::function<double()> unixNow, int utcOffset = 0);
    static bool IsInjected();
};

/// A calendar date and time of day, in no particular zone.
struct DateTime {
    int year = 1970, month = 1, day = 1, hour = 0, minute = 0, second = 0;

    static DateTime FromUnix(std::int64_t seconds, int utcOffset = 0);
    /// "yyyy-MM-dd" or "yyyy/MM/dd", optionally followed by " HH:mm" or " HH:mm:ss".
    static std::optional<DateTime> Parse(std::string_view text);
    std::int64_t ToUnix(int utcOffset = 0) const;
    /// Sunday is 0.
    int DayOfWeek() const;
    /// Replaces yyyy, yy, MM, M, dd, d, HH, H, mm, m, ss and s; everything else stands.
    std::string ToString(std::string_view pattern) const;
    auto operator<=>(const DateTime&) const = default;
};

}  // namespace engine
