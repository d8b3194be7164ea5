#pragma once

#include <cmath>

namespace engine {

/// How long this thread may work at what outside content asks for. It goes by processor time, which a busy machine does
/// not stretch.
class WorkLimit {
public:
    /// Of the time between two questions, `mostAtOnce` counts at most.
    explicit WorkLimit(double seconds, double mostAtOnce = INFINITY);
    /// Quick to ask until the time is up.
    bool IsOver();

private:
    double seconds_, mostAtOnce_, askedAt_, workedBefore_, passed_ = 0;
};

}  // namespace engine
