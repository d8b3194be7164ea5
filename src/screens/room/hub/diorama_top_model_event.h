/*
 * Declares the driver that starts the hub's script on creation.
 */
#pragma once

#include "ui/staging/script_driver.h"

class DioramaTopModelEvent : public ScriptDriver {
protected:
    void OnCreate() override;
};
