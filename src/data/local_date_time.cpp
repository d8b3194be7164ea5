/*
 * Derives the game time from one stored pair of readings, the server's time and the device's time,
 * taken together by `SetTime`. `ExactUnixtime` works out the present moment from it with fractions
 * of a second, and `Unixtime`, `Now` and `TimeDifference` build on that. Moments from outside pass
 * through `InCalendar` before an offset or a difference is applied.
 */
#include "data/local_date_time.h"

#include "engine/engine.h"

using engine::Clock;
using engine::DateTime;

namespace {

struct Anchor {
    std::int64_t serverTime;
    double deviceTime;
};
std::optional<Anchor> anchor;
const engine::OnReset reset{[] { anchor.reset(); }};

double ExactUnixtime() {
    if (!anchor) return Clock::UnixNow();
    // With a server time of 1000 taken at device time 400, a device time of 460.5 gives 1060.5.
    return static_cast<double>(anchor->serverTime) + (Clock::UnixNow() - anchor->deviceTime);
}

/// Keeps a moment from outside within the years that have four digits, where no arithmetic on it overflows.
std::int64_t InCalendar(std::int64_t unixtime) {
    constexpr std::int64_t kEarliest = -30'610'224'000, kLatest = 253'402'268'399;
    return std::clamp(unixtime, kEarliest, kLatest);
}

}  // namespace

void LocalDateTime::SetTime(std::int64_t unixtime) {
    anchor.reset();
    if (unixtime > 0) anchor = Anchor{InCalendar(unixtime), Clock::UnixNow()};
}

DateTime LocalDateTime::Now() { return FromUnixTime(Unixtime()); }

DateTime LocalDateTime::UtcNow() { return anchor ? Now() : DateTime::FromUnix(Unixtime()); }

std::int64_t LocalDateTime::Unixtime() { return static_cast<std::int64_t>(ExactUnixtime()); }

DateTime LocalDateTime::FromUnixTime(std::int64_t unixtime) {
    return DateTime::FromUnix(InCalendar(unixtime), kServerUtcOffset);
}

std::int64_t LocalDateTime::FromDateTime(const DateTime& dateTime) { return dateTime.ToUnix(kServerUtcOffset); }

TimeSpan LocalDateTime::TimeDifference(std::int64_t unixtime) {
    return {static_cast<double>(InCalendar(unixtime)) - ExactUnixtime()};
}

std::int64_t LocalDateTime::FromDateTimeFormat(std::string_view text) {
    const auto parsed = DateTime::Parse(text);
    // Writing the parsed date back and comparing turns down whatever `Parse` accepts in another
    // form.
    if (parsed && parsed->ToString("yyyy-MM-dd HH:mm:ss") == text) return FromDateTime(*parsed);
    if (!text.empty() && text != "0000-00-00 00:00:00")
        Log::Error("\"{0}\" is not a date of the form yyyy-MM-dd HH:mm:ss.", text);
    return 0;
}

std::string LocalDateTime::FormDateTimeFormatStr(std::int64_t finishDate) {
    const TimeSpan left = TimeDifference(finishDate);
    if (left.Days() >= 1) return Format("あと{0}日", left.Days());
    if (left.Hours() >= 1) return Format("あと{0}時間", left.Hours());
    // 30 seconds count as 0 minutes and are raised to 1. A moment already past has no positive
    // component, so it ends here and reads as 1 too.
    return Format("あと{0}分", std::max(left.Minutes(), 1));
}

std::string LocalDateTime::FormDateTimeFormatStr(std::string_view finishDate) {
    return FormDateTimeFormatStr(FromDateTimeFormat(finishDate));
}
