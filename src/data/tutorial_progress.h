#pragma once

#include "engine/engine.h"

/// How far a new player's first run has come. Nothing of it is saved: a run that is cut short starts over from the
/// title.
class TutorialProgress {
public:
    /// 5 is reserved.
    ENGINE_MEMBER_ENUM(Step, Begin, TutorialStart, Prologue1, Battle, Prologue2, TutorialEnd = 6, Talk, End)

    /// Counts only at `Prologue1`. `Init` keeps it.
    static inline bool IsTutorialSkip = false;

    /// For the title: the next entry starts from the beginning.
    static void Init() { step_ = Step::Begin; }
    static Step CurrentStep() { return step_; }

protected:
    static inline Step step_ = Step::Begin;
};
