#pragma once

#include "data/tutorial_progress.h"

/// Leads a new player through the first run. Each time its scene is entered it takes one step and opens that step's
/// scene, which comes back here.
class TutorialControl : public Component, public TutorialProgress {
public:
    static Step NextStep(Step step, bool isReview);

protected:
    void OnStart() override;

private:
    void TutorialStep();
    void LoadPrologue();
    Routine ConnLogin();
};
