#pragma once

#include "engine/ui/ui.h"
#include "tests/support/game_test.h"

/// A logged-in client on a main screen that has nothing but the frame.
class FrameworkTest : public GameTest {
protected:
    void SetUp() override {
        Play("include include/veteran.steps\ngoto MENUPASSWORD\nframes 2");
        engine::Scene::Find("UI")->DestroyChildren();
    }

    /// Adds one element to the screen.
    template <class T>
    Handle<T> Add(const std::string& xml) {
        const auto layout = engine::Template::Parse("<Layout>" + xml + "</Layout>", "test");
        const auto node = layout->Instantiate(engine::Scene::Find("UI"));
        driver.Frames(2);
        return node->GetInChildren<T>();
    }

    /// Long enough for a popup to open or close, and for a page to turn.
    void Settle() { driver.Frames(20); }
};
