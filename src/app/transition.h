#pragma once

#include "engine/engine.h"

/// A wipe: runs the cut-off of its node's material up (IN) or down (OUT).
class Transition : public Component {
public:
    ENGINE_MEMBER_ENUM(TransitionType, IN, OUT)
    /// The greater is above 1, so that even opaque pixels are cut off.
    static constexpr float MIN_CUTOFF_VALUE = 0, MAX_CUTOFF_VALUE = 1.1f;
    static constexpr float TRANSITION_TIME = 1;

    bool IsTransitionTaskRunning() const { return static_cast<bool>(task_); }
    /// False, and nothing happens, while another runs.
    bool StartTransition(TransitionType type, float dilationTime, Action callback = nullptr);
    bool StartTransition(TransitionType type, Action callback = nullptr) {
        return StartTransition(type, timeSecond_, std::move(callback));
    }
    static float GetCutOffRate(TransitionType type, float progressTime, float dilationTime);

    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    Routine Run(TransitionType type, float dilationTime, Action callback);
    void SetCutOff(float cutoff);

    float timeSecond_ = TRANSITION_TIME;
    bool playOnFirstFrame_ = false;
    engine::RoutineHandle task_;
};
