#pragma once

#include <cstdint>
#include <string>

#include "engine/core/time.h"

/// A length of time. Each component carries the span's sign.
struct TimeSpan {
    double TotalSeconds = 0;

    int Days() const { return static_cast<int>(Whole() / 86400); }
    int Hours() const { return static_cast<int>(Whole() / 3600 % 24); }
    int Minutes() const { return static_cast<int>(Whole() / 60 % 60); }
    int Seconds() const { return static_cast<int>(Whole() % 60); }

private:
    std::int64_t Whole() const { return static_cast<std::int64_t>(TotalSeconds); }
};

/// The game clock: the server's last word plus the time that has passed on the device since. Dates read as the
/// server's wall-clock time, UTC+9, whatever zone the device is in. Until it is set, it trusts the device's clock.
class LocalDateTime {
public:
    static constexpr int kServerUtcOffset = 9 * 3600;

    /// 0 or less goes back to the device's clock.
    static void SetTime(std::int64_t unixtime);
    static engine::DateTime Now();
    static engine::DateTime UtcNow();
    static std::int64_t Unixtime();
    /// The number of the server's day. With a new one the day's plays, tries and draws come back.
    static int Today() { return static_cast<int>((Unixtime() + kServerUtcOffset) / 86400); }
    /// Sunday is 0.
    static int Week() { return Now().DayOfWeek(); }

    static engine::DateTime FromUnixTime(std::int64_t unixtime);
    static std::int64_t FromDateTime(const engine::DateTime& dateTime);
    static engine::DateTime GetLoalDateTime(int year, int month, int day, int hour, int minute, int second) {
        return {year, month, day, hour, minute, second};
    }
    /// Positive for a moment still to come.
    static TimeSpan TimeDifference(std::int64_t unixtime);
    /// Takes exactly "yyyy-MM-dd HH:mm:ss". Anything else gives 0 and an error log, but for an empty text and a date of
    /// zeros, which both mean that there is none.
    static std::int64_t FromDateTimeFormat(std::string_view text);

    /// The time left until a moment, in its largest unit and never less than one minute.
    static std::string FormDateTimeFormatStr(std::int64_t finishDate);
    static std::string FormDateTimeFormatStr(std::string_view finishDate);
};
