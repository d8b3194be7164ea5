/*
 * Animates the cut-off of a material over time, one step a frame. StartTransition starts the
 * routine Run and keeps its handle, which doubles as the flag that refuses a second transition
 * while one runs.
 */
#include "app/transition.h"

#include "engine/render/renderer.h"

ENGINE_COMPONENT(Transition);

void Transition::Bind(Fields& f) {
    f("timeSecond", timeSecond_);
    f("playOnFirstFrame", playOnFirstFrame_);
}

void Transition::OnStart() {
    if (playOnFirstFrame_) StartTransition(TransitionType::IN);
}

bool Transition::StartTransition(TransitionType type, float dilationTime, Action callback) {
    if (IsTransitionTaskRunning()) return false;
    task_ = StartRoutine(Run(type, dilationTime, std::move(callback)));
    return true;
}

float Transition::GetCutOffRate(TransitionType type, float progressTime, float dilationTime) {
    // The rate is not clamped. After 0.25 of 1 second, IN gives 0.25 and OUT 0.75.
    const float rate = progressTime / dilationTime;
    return type == TransitionType::IN ? rate : 1 - rate;
}

Routine Transition::Run(TransitionType type, float dilationTime, Action callback) {
    // Sets the starting value at once, before the first frame is awaited. A duration of 0 skips
    // the loop, so this value stays and the callback follows directly.
    SetCutOff(type == TransitionType::OUT ? MAX_CUTOFF_VALUE : MIN_CUTOFF_VALUE);
    for (float progress = 0; progress < dilationTime;) {
        co_await engine::NextFrame();
        progress += engine::Time::Delta();
        SetCutOff(GetCutOffRate(type, progress, dilationTime));
    }
    callback();
}

void Transition::SetCutOff(float cutoff) { GetComponent<engine::Renderer>()->GetMaterial().cutoff = cutoff; }
