#pragma once

#include "ui/staging/script_driver.h"

/// Shows the member of `GameData::charaDetailsCharaId`.
class MemberDetailsModelEvent : public ScriptDriver {
protected:
    void OnStart() override;
};

/// For the screens that the member's details lead to: she already stands there, unless the player came back.
class MemberCommonModelEvent : public MemberDetailsModelEvent {
protected:
    void OnStart() override;
};
