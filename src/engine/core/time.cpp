/*
 * Keeps the frame clock, the wall clock and calendar conversions. BeginFrame is the one place that
 * advances frame time; the getters return what it last stored, so values hold still within a
 * frame. The settings and an injected wall clock lie in the same state, which a reset puts back to
 * its defaults. DateTime does its calendar arithmetic with std::chrono and touches none of that
 * state.
 */
#include "engine/core/time.h"

#include <chrono>
#include <ctime>

#include "engine/core/format.h"
#include "engine/core/math.h"
#include "engine/core/reset.h"
#include "engine/core/text.h"

namespace engine {
namespace {

struct TimeState {
    float delta = 0, unscaledDelta = 0, smoothDelta = 0, scale = 1;
    double now = 0, unscaledNow = 0;
    std::int64_t frame = 0;
    int targetFrameRate = 30;
    std::function<double()> injectedClock;
    int injectedOffset = 0;
} state;

const OnReset reset{[] { state = {}; }};

// Does not check the date; Parse asks ok() for that.
std::chrono::year_month_day DateOf(const DateTime& time) {
    return std::chrono::year(time.year) / time.month / time.day;
}

}  // namespace

float Time::Delta() { return state.delta; }
float Time::UnscaledDelta() { return state.unscaledDelta; }
float Time::SmoothDelta() { return state.smoothDelta; }
double Time::Now() { return state.now; }
double Time::UnscaledNow() { return state.unscaledNow; }
std::int64_t Time::FrameCount() { return state.frame; }
float Time::Scale() { return state.scale; }
// Zero, negative and not-a-number scales all fail the comparison and stop scaled time.
void Time::SetScale(float scale) { state.scale = scale > 0 ? std::min(scale, 100.f) : 0; }
int Time::TargetFrameRate() { return state.targetFrameRate; }
void Time::SetTargetFrameRate(int framesPerSecond) { state.targetFrameRate = std::max(framesPerSecond, 1); }

void Time::BeginFrame(float unscaledDelta) {
    constexpr float kSmoothing = 0.2f;
    state.unscaledDelta = unscaledDelta;
    // The cap comes before the scale: a frame of 0.5 s at scale 2 counts as 1/3 * 2, about 0.67 s.
    // Unscaled time below takes the full 0.5.
    state.delta = std::min(unscaledDelta, kMaxDelta) * state.scale;
    // The first frame sets the average outright, so it need not climb from 0. This relies on the
    // frame number being raised last.
    state.smoothDelta = state.frame == 0 ? state.delta : Lerp(state.smoothDelta, state.delta, kSmoothing);
    state.now += state.delta;
    state.unscaledNow += unscaledDelta;
    ++state.frame;
}

double Clock::UnixNow() {
    if (state.injectedClock) return state.injectedClock();
    return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

int Clock::UtcOffset(double unixTime) {
    // An injected clock brings its own fixed offset, whatever moment is asked about.
    if (state.injectedClock) return state.injectedOffset;
    const auto moment = static_cast<std::time_t>(unixTime);
    std::tm local{};
    localtime_r(&moment, &local);
    return static_cast<int>(local.tm_gmtoff);
}

// An empty function brings the system clock back, since both readers test whether one is set.
void Clock::Inject(std::function<double()> unixNow, int utcOffset) {
    state.injectedClock = std::move(unixNow);
    state.injectedOffset = utcOffset;
}

bool Clock::IsInjected() { return state.injectedClock != nullptr; }

DateTime DateTime::FromUnix(std::int64_t seconds, int utcOffset) {
    using namespace std::chrono;
    constexpr std::int64_t kYear1 = -62'135'596'800, kEndOfYear9999 = 253'402'300'799;
    const sys_seconds moment{std::chrono::seconds(Clamp(seconds, kYear1, kEndOfYear9999) + utcOffset)};
    // floor rounds down before 1970 as well: second -1 falls on 1969-12-31 with 86399 seconds
    // left, which is 23:59:59.
    const sys_days midnight = floor<days>(moment);
    const year_month_day date(midnight);
    const int time = static_cast<int>((moment - midnight).count());
    return {int(date.year()), int(unsigned(date.month())), int(unsigned(date.day())), time / 3600, time / 60 % 60,
            time % 60};
}

std::optional<DateTime> DateTime::Parse(std::string_view text) {
    // Empty words are kept, so a doubled separator spoils the count or fails as a number. Four
    // words, an hour without minutes, are refused.
    const auto words = Split(Trim(text), "-/ :T");
    if (words.size() != 3 && words.size() != 5 && words.size() != 6) return std::nullopt;
    constexpr int kGreatest[] = {9999, 12, 31, 23, 59, 59};
    int n[6] = {};
    for (std::size_t i = 0; i < words.size(); ++i) {
        n[i] = ParseInt(words[i]).value_or(-1);
        if (n[i] < 0 || n[i] > kGreatest[i]) return std::nullopt;
    }
    const DateTime time{n[0], n[1], n[2], n[3], n[4], n[5]};
    // The table only bounds each number by itself; ok() refuses month 0, day 0 and dates such as
    // February 30.
    return DateOf(time).ok() ? std::optional(time) : std::nullopt;
}

std::int64_t DateTime::ToUnix(int utcOffset) const {
    const std::int64_t days = std::chrono::sys_days(DateOf(*this)).time_since_epoch().count();
    // Undoes FromUnix by taking the offset off: 1970-01-02 01:00:00 at offset 3600 gives 90000 -
    // 3600 = 86400.
    return ((days * 24 + hour) * 60 + minute) * 60 + second - utcOffset;
}

int DateTime::DayOfWeek() const { return static_cast<int>(std::chrono::weekday(DateOf(*this)).c_encoding()); }

std::string DateTime::ToString(std::string_view pattern) const {
    constexpr std::string_view kLetters = "yMdHms";
    std::string result;
    while (!pattern.empty()) {
        // The length of the run of equal characters. When it reaches the end of the pattern the
        // search gives npos, which min turns into the size.
        const std::size_t run = std::min(pattern.find_first_not_of(pattern[0]), pattern.size());
        const int values[] = {run > 2 ? year : year % 100, month, day, hour, minute, second};
        // The position in kLetters indexes values, so both must keep the same order. Case matters:
        // M is the month, m the minute.
        const std::size_t field = kLetters.find(pattern[0]);
        if (field == std::string_view::npos)
            result += pattern.substr(0, run);
        else
            result += Format(run > 2 ? "{0:D4}" : run == 2 ? "{0:D2}" : "{0}", values[field]);
        pattern.remove_prefix(run);
    }
    return result;
}

}  // namespace engine
