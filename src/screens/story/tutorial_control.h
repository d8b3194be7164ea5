#pragma once

#include "engine/engine.h"

/// Leads a new player through the first run. Each time its scene is entered it takes one step and opens that step's
/// scene, which comes back here. Nothing of it is saved: a run that is cut short starts over from the title.
class TutorialControl : public Component {
public:
    /// 5 is reserved.
    ENGINE_MEMBER_ENUM(Step, Begin, TutorialStart, Prologue1, Battle, Prologue2, TutorialEnd = 6, Talk, End)

    /// Counts only at `Prologue1`. `Init` keeps it.
    static inline bool IsTutorialSkip = false;

    /// For the title: the next entry starts from the beginning.
    static void Init() { step_ = Step::Begin; }
    static Step CurrentStep() { return step_; }
    static Step NextStep(Step step, bool isReview);

protected:
    void OnStart() override;

private:
    void TutorialStep();
    void LoadPrologue();
    Routine ConnLogin();

    static inline Step step_ = Step::Begin;
};
