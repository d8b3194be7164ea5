#pragma once

#include "app/scene_control_helper.h"
#include "app/session.h"
#include "data/game_data.h"
#include "data/screen_arguments.h"
#include "stage/dvn/dvn.h"
#include "tests/support/game_test.h"

/// Starts in the album with a new account.
class StoryTest : public GameTest {
protected:
    void SetUp() override {
        Play("account fresh");
        OpenAlbum();
    }

    /// From the title, past the home screen.
    void OpenAlbum() {
        Play("wait-scene TITLE");
        auto login = Session::Login();
        ASSERT_TRUE(driver.WaitUntil([&] { return !login.Step(); }));
        Session::PrepareLoading();
        GameData::changeSceneLoadingArgment.nextSceneId = Kp::SceneID::STORY;
        Play("goto CHANGESCENELOADING\nwait-text \"序章\"");
    }

    void PlayStory(const std::string& path) {
        CommunicationArgments::Init(path);
        Play("goto COMMUNICATION");
    }

    /// Plays the lines, from an open screen, in place of a story.
    void PlayLines(const std::string& lines) {
        PlayStory("Story/Chapter0/scene1");
        driver.Frames(2);
        story = dvn::Scripts().GetAllDvnScript().at(0);
        story->Init("Test/story", "screen loading false\ncolor 0,0,0,0\n\n" + lines, {});
    }

    Ref<dvn::DvnMain> story;
};
