#pragma once

#include "engine/engine.h"

namespace Kp {

/// On the device's clock. Dates are in the device's time zone.
class UnixTime {
public:
    static std::int64_t Now();
    static std::int64_t FromDateTime(const engine::DateTime& time);
    static engine::DateTime FromUnixTime(std::int64_t seconds);
};

/// The time left until a moment, as of the last `Update`; negative once it has passed.
class ElapsedTime {
public:
    struct MinutesSecondDataDesc {
        int minutes = 0, second = 0;
        /// "05:07".
        std::string ToString() const { return Format("{0:D2}:{1:D2}", minutes, second); }
    };

    explicit ElapsedTime(std::int64_t unixSeconds) : time_(unixSeconds) { Update(); }
    explicit ElapsedTime(const engine::DateTime& time) : ElapsedTime(UnixTime::FromDateTime(time)) {}

    void Update();
    double TotalMinutes() const { return seconds_ / 60; }
    MinutesSecondDataDesc MinutesAndSecond() const;

private:
    std::int64_t time_;
    double seconds_ = 0;
};

}  // namespace Kp

/// Counts fixed steps from one time to another, reports the time that passed and removes itself.
class Timer : public Component {
public:
    static void CreateTimer(Node& node, float startTime, float endTime, Callback<float> callback);

protected:
    void OnFixedUpdate() override { elapsed_ += engine::Time::kFixedDelta; }

private:
    Routine Run(float duration, Callback<float> callback);

    float elapsed_ = 0;
};
