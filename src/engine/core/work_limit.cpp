#include "engine/core/work_limit.h"

#include <ctime>

namespace engine {
namespace {

#ifdef __SANITIZE_ADDRESS__
/// The same work takes that much longer when every allocation is watched.
constexpr double kSlowdown = 8;
#else
constexpr double kSlowdown = 1;
#endif

double Seconds(clockid_t clock) {
    timespec time;
    clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

}  // namespace

WorkLimit::WorkLimit(double seconds, double mostAtOnce)
    : seconds_(seconds * kSlowdown),
      mostAtOnce_(mostAtOnce * kSlowdown),
      askedAt_(Seconds(CLOCK_MONOTONIC)),
      workedBefore_(Seconds(CLOCK_THREAD_CPUTIME_ID)) {}

// The first clock is read without a call into the system.
bool WorkLimit::IsOver() {
    const double now = Seconds(CLOCK_MONOTONIC);
    passed_ += std::min(now - std::exchange(askedAt_, now), mostAtOnce_);
    return passed_ > seconds_ && Seconds(CLOCK_THREAD_CPUTIME_ID) - workedBefore_ > seconds_;
}

}  // namespace engine
