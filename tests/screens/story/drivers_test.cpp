/*
 * Runs the model event drivers of the gacha, vote, member, diorama and home screens without their
 * scenes, and checks which members they put on the stage. Each driver is added to a bare node and
 * works through scripts, so a test waits for the running scripts to finish before it looks at a
 * bank. The home test instead records the scripts as they start, and so checks their order and
 * arguments.
 */
#include "app/option_util.h"
#include "data/chara_util.h"
#include "data/game_data.h"
#include "screens/gacha/gacha_top_model_event.h"
#include "screens/home/home_model_event.h"
#include "screens/member/member_model_events.h"
#include "screens/room/hub/diorama_top_model_event.h"
#include "screens/social/vote_top_model_event.h"
#include "stage/controller/performer.h"
#include "tests/screens/story/story_test.h"
#include "ui/widgets/animations.h"

namespace {

class Drivers : public StoryTest {
protected:
    void SetUp() override {
        StoryTest::SetUp();
        GameData::homeChara = kEmptyList;
        // The order counts: member 3 comes first and is the one expected in bank 1 later on.
        for (const int id : {3, 1}) *GameData::homeChara.AddNew() = {CharaUtil::GetUserChara(id)};
        Settle();
    }

    void Settle() {
        // A failed ASSERT leaves only this function; the test that called it carries on.
        ASSERT_TRUE(driver.WaitUntil([] { return dvn::Scripts().GetAllDvnScript().empty(); }));
    }

    template <class Driver>
    Handle<Driver> Stage() {
        const auto made = Node::Create()->Add<Driver>();
        // Gives the new component a frame to start its scripts. Without it Settle could find the
        // list still empty and return at once.
        driver.Frames();
        Settle();
        return made;
    }

    /// The member who shows in that bank, or 0.
    static int Shown(int bank) {
        const auto member = dvn::Stage().GetComponent<orsol::controller::Performer>(bank, dvn::Type::Chara);
        // A performer who is loaded but hidden counts as nobody.
        return member->Visible ? member->ID() : 0;
    }

    /// Lists the home scripts that start within so many frames, with their arguments.
    std::vector<std::string> Record(int frames) {
        std::vector<std::string> started;
        // Looks once per frame, before moving on. A script is therefore listed once only if it
        // ends within its first frame; a longer one would appear again for each frame it runs.
        for (int frame = 0; frame < frames; ++frame, driver.Frames())
            for (const auto& script : dvn::Scripts().GetAllDvnScript())
                if (script->ScriptFullPath().starts_with("Bare"))
                    started.push_back(script->ScriptFullPath() + " " + engine::Join(script->VariableData()->Args, ","));
        return started;
    }
};

TEST_F(Drivers, EachStagesItsMemberAndUncoversTheScreen) {
    const auto gacha = Stage<GachaTopModelEvent>();
    gacha->StartTopScript();
    Settle();
    EXPECT_EQ(Shown(1), 3);
    gacha->StartDetailScript(5, 1053);
    Settle();
    // The detail view uses bank 0 and must also clear member 3 from bank 1.
    EXPECT_EQ(std::pair(Shown(0), Shown(1)), std::pair(5, 0));

    const auto vote = Stage<VoteTopModelEvent>();
    // Read straight after the call, without Settle: choosing 3 shows her at once, choosing 2
    // leaves nobody visible in bank 1.
    vote->VoteSelect(3);
    EXPECT_EQ(Shown(1), 3);
    vote->VoteSelect(2);
    EXPECT_EQ(Shown(1), 0);

    GameData::charaDetailsCharaId = 2;
    Stage<MemberDetailsModelEvent>();
    Stage<MemberCommonModelEvent>();
    EXPECT_EQ(Shown(0), 2);

    Stage<DioramaTopModelEvent>();
    EXPECT_EQ(Shown(1), 3);
    // Zero alpha means that the screen layer no longer covers the stage.
    EXPECT_EQ(dvn::Stage().GetController(0, dvn::Type::Screen)->GetColor().a, 0);
}

// The folder holds no scripts, so each ends in its first frame.
TEST_F(Drivers, HomeStagesInOrderThenStirsAndHidesWhileThePlayerIdles) {
    using Scripts = std::vector<std::string>;
    const auto interface = Node::Create();
    const auto group = interface->Add<engine::CanvasGroup>();
    interface->Add<Orsol::UI::HideCanvasGroup>();
    // The full mode stages both home members; the switch to 0 further down stages only the first.
    OptionUtil::LightType = 1;
    GameData::homeSceneCount = 7;
    GameData::homeChara[1]->State = HomeCharaData::CharaState::Happy;

    const auto home = Stage<HomeModelEvent>();
    home->LoadStart("Bare", "a,b");
    home->HomeStart();
    // The arguments begin with place and member id, so 1,3 and 2,1 follow the order of homeChara,
    // and the state set above comes last. transitionCount still gets 7; the count is 8 afterwards.
    EXPECT_EQ(Record(30), (Scripts{"Bare/start a,b", "Bare/chara0 1,3,301,None", "Bare/chara1 2,1,101,Happy",
                                   "Bare/transitionCount 7,1,2"}));
    EXPECT_EQ(GameData::homeSceneCount, 8);

    // Long enough without a touch for two leave scripts and for the interface to fade out. The tap
    // afterwards brings it back.
    EXPECT_EQ(Record(31 * 30), (Scripts{"Bare/leave a,b", "Bare/leave a,b"}));
    EXPECT_EQ(group->alpha, 0);
    Play("tap 200 300\nframes 20");
    EXPECT_EQ(group->alpha, 1);

    home->HomeTapEvent(1, dvn::TouchEventData::Pos::Head);
    home->HomeTapEvent(2, dvn::TouchEventData::Pos::Other);
    // Two taps but one script: the touch on the second member's Other part starts none.
    EXPECT_EQ(Record(5), Scripts{"Bare/tap 1,Head"});

    OptionUtil::LightType = 0;
    Stage<HomeModelEvent>()->LoadStart("Bare", "");
    // The other folder name still begins with "Bare", so Record catches it. Neither a second
    // member nor a transitionCount script follows.
    EXPECT_EQ(Record(30), (Scripts{"BareLight/start ", "BareLight/chara0 1,3,301,None"}));
}

}  // namespace
