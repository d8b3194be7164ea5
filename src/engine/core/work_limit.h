#pragma once

namespace engine {

/// How long this thread may work at what outside content asks for. It goes by processor time, which a busy machine does
/// not stretch.
class WorkLimit {
public:
    explicit WorkLimit(double seconds);
    /// Quick to ask until the time is up.
    bool IsOver() const;

private:
    double seconds_, startedAt_, workedBefore_;
};

}  // namespace engine
