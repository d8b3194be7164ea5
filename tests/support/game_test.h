#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "tools/drive/driver.h"
#include "tools/drive/scratch_folder.h"

/// The whole client, just started, with a sandbox server. Any error log that was not announced fails the test.
/// `shot` steps draw only when the environment variable ORSOL_SHOTS names a folder.
class GameTest : public testing::Test {
protected:
    void Play(std::string_view steps) { driver.Play(steps); }
    void TearDown() override {
        if (!HasFailure()) driver.Finish();
    }

    drive::ScratchFolder folder;
    drive::Driver driver{folder.Path(), std::getenv("ORSOL_SHOTS") ? std::getenv("ORSOL_SHOTS") : ""};
};
