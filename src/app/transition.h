#pragma once

#include "engine/engine.h"

/// A wipe: runs the cut-off of its node's material up (IN) or down (OUT).
class Transition : public Component {
public:
    ENGINE_MEMBER_ENUM(TransitionType, IN, OUT)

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

    float timeSecond_ = 1;
    bool playOnFirstFrame_ = false;
    engine::RoutineHandle task_;
};
