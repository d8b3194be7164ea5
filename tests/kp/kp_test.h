/*
 * Puts the sandbox settings in use before the body of a test runs.
 */
#pragma once

#include "kp/settings.h"
#include "tests/support/engine_test.h"

class KpTest : public EngineTest {
protected:
    KpTest() { Kp::Settings::Use(Kp::Settings::Sandbox()); }
};
