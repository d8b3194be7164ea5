#pragma once

#include "ui/staging/script_driver.h"

class GachaTopModelEvent : public ScriptDriver {
public:
    /// Shows the partner.
    void StartTopScript();
    /// Shows a costume that a lottery offers.
    void StartDetailScript(int charaId, int costumeId);
    void LoadTop() { StartTopScript(); }
    void LoadStart(int charaId, int costumeId) { StartDetailScript(charaId, costumeId); }

protected:
    void OnCreate() override;
};
