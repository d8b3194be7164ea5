#include "engine/ui/ui.h"
#include "tests/support/game_test.h"

namespace {

/// Puts a page of its own over the game.
class JourneySteps : public GameTest {
protected:
    void Show(std::string_view widgets) {
        const auto xml = Format("<Layout><Screen sortOrder='5000'><TouchArea/>{0}</Screen></Layout>", widgets);
        page = engine::Template::Parse(xml, "page")->Instantiate();
        page->KeepAcrossScenes();
    }
    void ExpectFailure(std::string_view steps, const char* message) {
        EXPECT_THAT([&] { Play(steps); }, testing::ThrowsMessage<drive::Failure>(testing::HasSubstr(message))) << steps;
    }

    Handle<Node> page;
};

TEST_F(JourneySteps, PressOnlyWhatAPlayerCould) {
    Show(R"(<PrimaryButton label="open" pos="0 200"/><PrimaryButton label="off" interactable="false"/>
            <PrimaryButton label="under" pos="0 -200"/><Panel name="Lid" pos="0 -200" size="300 100"/>)");
    int clicks = 0;
    for (const auto& button : page->GetAllInChildren<engine::Button>()) button->onClick.Add({page, [&] { ++clicks; }});

    Play("tap \"open\"");
    ExpectFailure("# a comment\ntap \"off\"", "inline:2: tap \"off\"");
    ExpectFailure("tap \"off\"", "disabled");
    ExpectFailure("tap \"under\"", "covered by Canvas/Lid");
    ExpectFailure("tap Nothing", "not on the screen");
    EXPECT_EQ(clicks, 1);
}

TEST_F(JourneySteps, FailOnErrorLogsClippedTextAndNonsense) {
    Show(R"(<Text text="far too long for this" size="30 10"/>)");
    ExpectFailure("shot clipped", "overflows");
    ExpectFailure("frames many", "whole number");
    ExpectFailure("dance", "no such step");
    Log::Error("something broke");
    ExpectFailure("frames 1", "something broke");
}

}  // namespace
