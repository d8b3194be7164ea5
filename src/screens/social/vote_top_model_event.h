#pragma once

#include "ui/staging/script_driver.h"

class VoteTopModelEvent : public ScriptDriver {
public:
    /// Shows the partner again.
    void VoteTop();
    /// Hides her, unless she is the candidate.
    void VoteSelect(int voteCharaId);

protected:
    void OnCreate() override;
};
