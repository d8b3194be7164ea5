/*
 * Plays short scripts of steps against the game and checks what they do, and that a step which
 * cannot be done throws a Failure with a telling message. Some tests lay a hand-made page over the
 * game; others prepare an account, a link or a desktop answer by steps and then read the game's
 * data or callbacks. Replies arrive while the driver runs frames, so a test that calls the game
 * directly lets frames pass before it looks at the result.
 */
#include "data/game_data.h"
#include "data/records/player.h"
#include "engine/platform/input.h"
#include "engine/render/camera.h"
#include "engine/render/collider.h"
#include "engine/ui/ui.h"
#include "kp/device.h"
#include "kp/plugin_manager.h"
#include "net/network_const.h"
#include "net/social_endpoints.h"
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
    // Every button counts, including the two that must not react, so the final count of 1 also
    // shows that the refused taps clicked nothing.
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
    // The step `frames 1` is valid in itself; the logged error alone makes it fail.
    Log::Error("something broke");
    ExpectFailure("frames 1", "something broke");
}

TEST_F(JourneySteps, GiveWhatTheNextLoginShows) {
    // The gifts precede the login because the login is what brings them into GameData. The costume
    // step asks for two of 1066 at level 40, and 90 affection puts character 6 at level 3.
    Play(R"(account fresh
            give costume 1066 2 40
            give affection 6 90
            give paid-gems 7
            include include/login.steps)");
    EXPECT_EQ(GameData::userCostumeList.back()->level, 40);
    EXPECT_EQ(GameData::userCostumeList.Where([](const auto& owned) { return owned->costumeId == 1066; }).size(), 2);
    EXPECT_EQ(GameData::userCharaList.back()->level, 3);
    EXPECT_EQ(GameData::userData->paidGem, 7);
    ExpectFailure("give affection 5 90", "not joined");
}

TEST_F(JourneySteps, FollowTheLinkThatASharePointsTo) {
    Play("include include/veteran.steps");
    const auto share = [&] {
        // Empty until the reply comes, since 0 is itself a valid return code.
        std::optional<int> code;
        NetworkAPI::TweetDiorama("text", "picture", 0, 0, 0, {engine::Owner::Forever(), [&](const ResponseData& reply) {
                                                                  code = reply.ReturnCode();
                                                              }});
        driver.WaitUntil([&] { return code.has_value(); });
        return code;
    };
    const auto visit = [&](const std::string& invitationId) {
        Kp::Utility::SocialUtility::OpenURL(NetworkConst::GetTwitterAuthenticationURL(invitationId));
        Play("expect-url /twtrLink\nfollow-url");
    };
    // An id that belongs to no player leaves the share refused with 640; the player's own id then
    // lets it through with 0.
    visit("nobody");
    EXPECT_EQ(share(), 640);
    visit(GameData::userData->invitationId);
    EXPECT_EQ(share(), 0);
}

TEST_F(JourneySteps, SeeAndAnswerTheDesktop) {
    using Status = Kp::PluginManager::STATUS;
    for (const auto& [step, expected] : {std::pair("pick picture", Status::OK), {"pick cancel", Status::CANCEL}}) {
        Play(step);
        // NONE is neither of the expected answers, so a callback that never comes fails the check.
        Status status = Status::NONE;
        Kp::PluginManager::Instance().OpenGallery({engine::Owner::Forever(), [&](Status s, auto) { status = s; }});
        driver.Frames(3);
        EXPECT_EQ(status, expected);
    }

    Kp::Clipboard::Copy("123");
    Play("expect-clipboard 123");
    ExpectFailure("expect-clipboard 456", "holds \"123\"");

    engine::Picture picture(2, 1);
    engine::WriteFile(engine::Folders::Pictures() / "blank.png", engine::EncodePng(picture));
    ExpectFailure("expect-picture blank transparent", "clear ground");
    picture.At(0, 0)[3] = 255;
    engine::WriteFile(engine::Folders::Pictures() / "figure.png", engine::EncodePng(picture));
    Play("expect-picture figure transparent");
    ExpectFailure("expect-picture again", "no picture");
}

TEST_F(JourneySteps, PressA3dObjectWhereNothingHidesIt) {
    Play("wait-scene TITLE\nframes 90");
    // The game's own canvases could cover the boxes, and its cameras could be the ones looked
    // through.
    for (const auto& canvas : engine::Scene::FindComponents<engine::Canvas>()) canvas->GetNode().SetActive(false);
    for (const auto& camera : engine::Camera::All()) camera->GetNode().SetActive(false);
    const auto camera = Node::Create("Eye")->Add<engine::Camera>();
    const auto place = [](const char* name, Vec3 position, float size) {
        const auto node = Node::Create(name);
        node->SetPosition(position);
        node->Add<engine::BoxCollider>()->size = Vec3(size);
    };
    // Seen from the origin, the vase's front face at depth 4.75 reaches 0.25 to each side, which
    // hides about 0.45 to each side of the table's front at 8.5. The table reaches 1.5, so it can
    // still be pressed away from its centre.
    place("Table", {0, 0, 10}, 3);
    place("Vase", {0, 0, 5}, 0.5f);
    place("Behind", {0, 0, -5}, 1);

    for (const char* name : {"Table", "Vase"}) {
        Play(Format("drag 3d:{0} 0 0", name));
        // A drag by 0 0 leaves the pointer where it pressed, so the ray through that point must
        // meet the named box first.
        const auto hit = engine::Physics::Raycast(camera->ScreenPointToRay(engine::Input::PointerPosition()));
        EXPECT_EQ(hit.value().collider->GetNode().Name(), name);
    }
    ExpectFailure("tap 3d:Behind", "out of view");
}

}  // namespace
