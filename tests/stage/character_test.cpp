/*
 * Plays short stage scripts against sample packs and checks how characters, unique models and
 * their accessories are assembled, dressed, animated, moved and released. The fixture's
 * constructor caches the packs and registers faces and costumes, which has to happen before a
 * script asks for them. Tests mostly call Dress first, then Run for a script that has to end or
 * Start for one that they watch on its way, and read the controllers on the stage. Several hold up
 * the pack queue to catch a load halfway, and the timing tests compare the frame count that Play
 * returns.
 */
#include "data/game_data.h"
#include "engine/animation/animator.h"
#include "engine/audio/audio.h"
#include "engine/render/collider.h"
#include "engine/render/renderer.h"
#include "kp/sound_manager.h"
#include "stage/controller/accessory_controller.h"
#include "stage/controller/camera_controller.h"
#include "stage/controller/chara_controller.h"
#include "stage/controller/unique_controller.h"
#include "tests/stage/stage_test.h"
#include "tools/drive/sample_packs.h"

namespace {

using namespace orsol::controller;
using dvn::Type;
using dvn::SubBase::Motion;
using Shape = FacialController::BLEND_SHAPE_ID;
using testing::ElementsAre;
using testing::StartsWith;

class Character : public StageTest {
protected:
    Character() {
        drive::CacheSamplePacks({"Chara/Parts/Hair/hair1", "Chara/Parts/Face/face1", "Chara/Parts/Body/body510",
                                 "Chara/Parts/Accessory/hat", "Chara/Motion/m_nod.anim",
                                 "Chara/Motion/m_norm_walk.anim", "Chara/Motion/m_standup_idle_1.anim",
                                 "UniqueChara/Unique1"});
        // The faces differ in one weight, read below as EYEBROW_ANGRY: 2 for normal, 0 for calm
        // and 80 for grim. The flags "1,1" let blinking and lip movement run, while "0,0" holds
        // both down. The face "short" has three weights instead of 26 and serves as a broken file.
        SetCommonScripts({{"Chara/Facial/1/normal", Face(2, "1,1")},
                          {"Chara/Facial/1/calm", Face(0, "1,1")},
                          {"Chara/Facial/1/grim", Face(80, "0,0")},
                          {"Chara/Facial/1/short", "1,2,3\n1,1"},
                          {"Chara/Facial/MacroData/bs_chara1",
                           "EYE_BLINK,NOSE,MOVE\nEYE_BLINK,EYE_BLINK,PINPONG,100,0.1,0.1,0.2,0.2\n"
                           "LIPSYNC,99,MOVE,1,1,1,1,1\nLIPSYNC,MOUTH_A,PINPONG,70,0.1,0.1,0,0"}});
        // Costume 7 sets scale type 5 and wears nothing extra. Costume 8 leaves the scale type at
        // 0 and brings accessory 5, a hat on the head of whichever character is passed as $arg0.
        // Tests tell the two apart by exactly these differences.
        AddPreset(7, "ch $arg0 cset hair1 - face1 - body510 - t 5\n$wait\n");
        AddPreset(8,
                  "ch $arg0 cset hair1 - face1 - body510 -\nwait\n\nacc 5 " + kHat + "\nparent Chara $arg0 Head\nwait");
    }

    // Builds a row of 26 weights, where all but the second are 0, and puts the flags on the next
    // line. Face(80, "0,0") gives "0,80", then 24 more zeros, then "0,0".
    static std::string Face(int brow, std::string_view flags) {
        std::string data = Format("0,{0}", brow);
        for (int shape = 2; shape < 26; ++shape) data += ",0";
        return Format("{0}\n{1}", data, flags);
    }
    // The pack and the text file in it must share one name, here with a fixed second number:
    // costume 7 is stored as costume_7_1, which is what "costume 7 1" in a script asks for.
    static void AddPreset(int costume, const std::string& text) {
        const auto name = Format("costume_{0}_1", costume);
        AddPack("Costume/CostumeData/" + name, {{name + ".txt", text}});
    }
    // Casting to a reference throws std::bad_cast when the bank holds another kind of controller,
    // so a wrong bank ends the test at once.
    static CharaController& Chara(int bank = 0) { return dynamic_cast<CharaController&>(Object(Type::Chara, bank)); }
    static UniqueController& Unique(int bank = 0) {
        return dynamic_cast<UniqueController&>(Object(Type::Unique, bank));
    }
    // Looks at or below the named node for a renderer and reads its switch. The node must exist
    // and have a renderer under it.
    static bool Shows(BaseController& object, std::string_view node) {
        return object.GetTransform(node)->GetInChildren<engine::Renderer>()->IsEnabled();
    }
    static float Weight(Shape shape) {
        return Chara().FacialController().BlendShapeRenderer()->BlendShapeWeight(static_cast<int>(shape));
    }
    /// The largest weight in the second after the present movement has died down.
    static float Peak(Shape shape) {
        Frames(15);
        float peak = 0;
        // Reads the weight before each step, so the 30 samples begin with the present frame.
        for (int frame = 0; frame < 30; ++frame, Frames()) peak = std::max(peak, Weight(shape));
        return peak;
    }

    // A failed ASSERT leaves this function alone, and the calling test goes on with its next line.
    void Run(const std::string& text) { ASSERT_GE(Play(text), 0) << text; }
    /// Cached packs arrive at once, unless a download is ahead of them.
    static void HoldUpPacks() {
        // The frame count puts a new name in the queue on a later call, so that call causes a
        // download of its own.
        Kp::AssetPackManager::Instance()->WebDataLoad(Format("ahead{0}", engine::Time::FrameCount()));
    }
    // The lwait ends the first block once the costume has loaded; showing her comes in the next
    // block, when there are parts to show.
    void Dress() { Run("ch 0 costume 7 1\nlwait\n\nch 0 visible true"); }

    // Its initializer runs before the body of the constructor, which already builds costume 8 from
    // it.
    const std::string kHat = "wset Chara/Parts/Accessory/hat @hat";
};

TEST_F(Character, IsAssembledOnceForACostume) {
    Dress();
    auto& chara = Chara();
    const auto body = chara.GetPart(CharaController::PARTS::Body), head = chara.GetTransform("Head");
    EXPECT_TRUE(head->IsInside(*body));
    EXPECT_TRUE(chara.GetTransform("Tail1")->IsInside(*head));
    EXPECT_EQ(chara.GetTransform("Hips")->LocalScale(), Vec3(0.85f));
    EXPECT_FLOAT_EQ(body->Position().y, -0.132f);
    EXPECT_EQ(chara.HeadLookController().SegmentList().size(), 2u);

    // Asks again for the costume that she is wearing. The body handle from before must stay valid,
    // which shows that nothing was rebuilt. The event reads "7 5 1": costume 7, scale type 5 from
    // its preset, and id 1.
    Run("ch 0 costume 7 1\nlwait\n\n$value0 = $state(Costume,Chara,0)\n$value1 = $state(ScaleType,Chara,0)\n"
        "$value2 = $state(Id,Chara,0)\nevent $value0 $value1 $value2");
    EXPECT_EQ(events, "7 5 1");
    EXPECT_TRUE(body && Shows(chara, "body_mesh"));
    // Fading to 0 has to end like hiding: the renderers, the touch collider and the shadow all go
    // off, although the same script has just switched the shadow on.
    Run("ch 0 shadow true\nfade 0.2 0\nlwait\n\nwait frame 2");
    EXPECT_FALSE(chara.Visible || Shows(chara, "body_mesh") || chara.TouchCollider().at(0)->IsEnabled());
    EXPECT_FALSE(chara.GetTransform("shadow2")->IsActiveSelf());
}

TEST_F(Character, ASecondSetReplacesTheParts) {
    Dress();
    const auto renderers = Chara().Renderers().size();
    // The motion is still on its way when the body that it was meant for goes.
    HoldUpPacks();
    // The new set removes the body while m_nod is still queued behind the held-up download, so the
    // mWait must not hang on a motion that has lost its target. Equal renderer counts before and
    // after show that the old parts went away and were not doubled.
    Run("ch 0 mo m_nod mWait\ncset body510 - hair1 - face1 - t 7\nlwait");
    EXPECT_EQ(Chara().GetNode().ChildCount(), 3);
    EXPECT_EQ(Chara().Renderers().size(), renderers);
    EXPECT_EQ(Chara().ScaleType, 7);
    EXPECT_TRUE(Shows(Chara(), "hair_mesh"));
}

TEST_F(Character, AMissingPartFallsBackOnTheStandardOnes) {
    // Neither face9 nor body9 is among the cached packs. The body that turns up is the standard
    // one, and she still becomes active.
    Run("ch 0 cset hair1 - face9 texture body9 - i 1\nlwait");
    EXPECT_EQ(Chara().GetPart(CharaController::PARTS::Body)->Name(), "@body510");
    EXPECT_TRUE(Chara().IsActive);
}

TEST_F(Character, FailedLoadsGiveTheirCodesAndLeaveNothing) {
    ExpectError("script error");
    AddPack("Costume/CostumeData/costume_2_1", {{"other.txt", ""}});
    // The same absent body that is replaced in an ordinary set is an error here, in a costume
    // loaded with "sd".
    AddPack("Costume/CostumeData/costume_s_3_1",
            {{"costume_s_3_1.txt", "ch $arg0 cset hair1 - face1 - body9 -\nwait"}});
    AddPack("Chara/Parts/Hair/headless", {{"@headless.xml", "<Layout><Node/></Layout>"}});
    // Each line fails at a different point, and the dialogs below list the codes in this order: no
    // pack at all gives 2000, a pack without its text file 2500, the absent sd body 10002, and a
    // hair layout that is only a bare node 10000.
    for (const auto* line : {"costume 1 1", "costume 2 1", "costume 3 1 sd", "cset headless - face1 - body510 -"}) {
        Run(Format("ch 0 {0}\nlwait", line));
        EXPECT_TRUE(script->IsFailed() && !Chara().IsActive && !Chara().IsLoading()) << line;
        EXPECT_EQ(Chara().GetNode().ChildCount(), 0) << line;
    }
    EXPECT_THAT(dialogs, ElementsAre(StartsWith("2000"), StartsWith("2500"), StartsWith("10002"), StartsWith("10000")));
}

TEST_F(Character, AnAbandonedLoadReleasesItsScript) {
    for (const auto* interruption : {"ch 0 init", "ch 0 remove", "ch 0 costume 7 1\nlwait"}) {
        // Every interruption is tried at two moments: while the packs are still queued, and once
        // the hair exists and the rest is being put together.
        for (const bool assembling : {false, true}) {
            Chara().Remove();
            Kp::AssetPackManager::Instance()->AllDispose();
            if (!assembling) HoldUpPacks();
            const auto first = Start("ch 0 costume 8 1\nlwait");
            Frames();
            // When the packs are held up, the condition is true at once and the load is cut off in
            // the queue. Otherwise this waits for the first part to appear.
            ASSERT_TRUE(StepUntil([&] { return !assembling || Chara().GetPart(CharaController::PARTS::Hair); }));
            Run(interruption);
            EXPECT_TRUE(StepUntil([&] { return first->IsFinish(); }, 30)) << interruption;
            // Costume 8 brings a hat, so an accessory left here would have outlived the load that
            // asked for it.
            EXPECT_TRUE(dvn::Stage().GetManager(Type::Accessory)->GetAll().empty()) << interruption;
        }
    }
}

TEST_F(Character, PartsThatAreRemovedWhileTheyLoadReleaseTheirWait) {
    HoldUpPacks();
    const auto waiting = Start("ch 0 cset hair1 - face1 - body510 -\nlwait");
    // The removal has to meet a load that has really begun; otherwise there would be no wait to
    // release.
    ASSERT_TRUE(StepUntil([&] { return Chara().IsLoading(); }));
    Run("ch 0 remove");
    EXPECT_TRUE(StepUntil([&] { return waiting->IsFinish(); }, 30));
}

TEST_F(Character, AccessoriesFollowTheSwitchUnlessRequired) {
    // citedAcc OFF keeps the costume's own hat, accessory 5, out of sight. Accessory 6 is marked
    // as required and so shows all the same, hiding her hair. Hiding a node called "nothing" must
    // do no harm.
    Run("ch 0 costume 8 1 citedAcc OFF\nlwait\n\nch 0 visible true\nacc 6 " + kHat +
        "\nrequired true\nvisibleHide hair_mesh ON\nvisibleHide nothing ALL\nparent Chara 0 Head\nlwait\n"
        "acc 7 preset hat 1\nlwait\n\nwait frame 2");
    auto &worn = Object(Type::Accessory, 5), &required = Object(Type::Accessory, 6);
    // Accessories 5 and 6 count as hers; accessory 7, which this script gives no parent, does not.
    EXPECT_EQ(Chara().AccessoryList().size(), 2u);
    EXPECT_FALSE(Shows(worn, "") || Shows(Chara(), "hair_mesh"));
    EXPECT_TRUE(Shows(required, ""));

    // Turns both around: accessory 5 now shows, and hiding accessory 6 gives back the hair that it
    // covered.
    Run("ch 0 visibleAccessory ON\nacc 6 visible false\n\nwait frame 2");
    EXPECT_TRUE(Shows(worn, "") && Shows(Chara(), "hair_mesh"));
    EXPECT_FALSE(Shows(required, ""));

    const auto owned = MakeRef<OrsolResponse::UserChara>();
    owned->charaId = 1;
    owned->personality = 4;
    GameData::userCharaList = std::vector{owned};
    // With USER_DATA her record decides, and this one sets nothing about accessories, so the hat
    // goes off again.
    Run("ch 0 visibleAccessory USER_DATA");
    EXPECT_FALSE(Shows(worn, ""));
    EXPECT_EQ(Chara().ReplaceUserData("$personal $element $bEType $charaId"), "4 1 0 1");

    Run("ch 0 remove\n\nwait frame 2");
    EXPECT_TRUE(dvn::Stage().GetManager(Type::Accessory)->GetAll().empty());
}

TEST_F(Character, AnAccessoryNeverShowsWithWhatItHides) {
    Dress();
    Start("acc 6 " + kHat + "\nvisibleHide hair_mesh ON\nparent Chara 0 Head\nlwait");
    // Stops at the first step in which the hat is active, so the checks below see that very frame:
    // the hat must already show and the hair already be hidden, with no frame in which both
    // appear.
    ASSERT_TRUE(StepUntil([] {
        const auto hat = dvn::Stage().GetController(6, Type::Accessory);
        return hat && hat->IsActive;
    }));
    EXPECT_TRUE(Shows(Object(Type::Accessory, 6), ""));
    EXPECT_FALSE(Shows(Chara(), "hair_mesh"));
}

TEST_F(Character, AnAccessoryOnItsWayOutlastsACostumeThatSheWearsAlready) {
    Dress();
    HoldUpPacks();
    // The hat is still queued when costume 7 is asked for a second time. As she wears it already,
    // the request must not sweep away an accessory that is about to arrive.
    Run("acc 6 " + kHat + "\nparent Chara 0 Head\n\nch 0 costume 7 1\nlwait\n\nwait 0.5");
    ASSERT_EQ(Chara().AccessoryList().size(), 1u);
    EXPECT_TRUE(Chara().AccessoryList()[0]->IsActive);
}

TEST_F(Character, AnAccessoryThatCannotBeLoadedIsLeftOutAndHidesNothing) {
    Dress();
    // No pack holds this accessory. The lwait has to end and the script must not fail, and since
    // nothing can be worn, the hair that it was to hide stays visible even after "visible true".
    Run("acc 6 wset Chara/Parts/Accessory/none @none\nvisibleHide hair_mesh ON\nparent Chara 0 Head\nlwait\n\n"
        "acc 6 visible true\n\nwait frame 2");
    EXPECT_FALSE(script->IsFailed());
    EXPECT_TRUE(Shows(Chara(), "hair_mesh"));
}

TEST_F(Character, AnAccessoryMayOnlyHide) {
    AddPack("Chara/Parts/Accessory/bald", {{"@bald.xml", "<Layout><Node/></Layout>"}});
    Dress();
    // This accessory is a bare node without a renderer, so hiding the hair is its whole effect.
    Run("acc 6 wset Chara/Parts/Accessory/bald @bald\nvisibleHide hair_mesh ON\nparent Chara 0 Head\nlwait\n\n"
        "wait frame 2");
    EXPECT_FALSE(Shows(Chara(), "hair_mesh"));
}

TEST_F(Character, WhatIsMissingIsAskedForAgainInTheNextScene) {
    const std::string bodiless = "ch 0 costume 9 1\nlwait", missing = "wset Chara/Parts/Accessory/none @none";
    AddPreset(9, "ch $arg0 cset hair1 - face1 - body9 -\nwait");
    Run(bodiless);
    const auto body = Chara().GetPart(CharaController::PARTS::Body);
    // Body9 does not exist, so she wears the standard body. Within one scene the repeated request
    // keeps that same body, as the live handle shows.
    Run("ch 0 init\n\n" + bodiless);
    EXPECT_TRUE(body);
    // Raises the scene change event by hand, without loading a scene. After it the same request
    // builds her anew, and the handle to the old body goes dead.
    engine::Scene::Changed()(0, 1);
    Run(bodiless);
    EXPECT_FALSE(body);

    const std::string dress = "ch 0 costume 7 1\nlwait";
    // One hat can be loaded and the other cannot, yet both stay on her list when the costume is
    // repeated within the scene. After the change, the same request dresses her from scratch and
    // the list is empty.
    Run(dress + "\n\nacc 6 " + kHat + "\nparent Chara 0 Head\nacc 7 " + missing + "\nparent Chara 0 Head\nlwait");
    Run(dress);
    EXPECT_EQ(Chara().AccessoryList().size(), 2u);
    engine::Scene::Changed()(0, 1);
    Run(dress);
    EXPECT_EQ(Chara().AccessoryList().size(), 0u);
}

TEST_F(Character, ACostumeTakesEffectThoughSheWoreItBefore) {
    const std::string costume = "ch 0 costume 8 1", wait = "\nlwait\n\nch 0 visible true\n\nwait frame 2";
    // The columns are the script, the expected scale type and whether a hat shows. The order
    // matters, because each case starts from what the one before left on her. The second and third
    // change only citedAcc, the fourth replaces the costume with a plain set of parts, and the
    // fifth must bring back both the scale type 0 and the hat.
    const std::tuple<std::string, int, bool> cases[]{
        {costume + wait, 0, true},
        {costume + " citedAcc OFF" + wait, 0, false},
        {costume + " citedAcc ON" + wait, 0, true},
        {"ch 0 cset hair1 - face1 - body510 - t 5" + wait, 5, false},
        {costume + wait, 0, true},
    };
    for (const auto& [text, height, hasHat] : cases) {
        Run(text);
        EXPECT_EQ(Chara().ScaleType, height) << text;
        const auto& worn = Chara().AccessoryList();
        EXPECT_EQ(!worn.empty() && Shows(*worn[0], ""), hasHat) << text;
    }
}

TEST_F(Character, ExpressionsBlendAndGovernTheMacros) {
    Dress();
    Run("ch 0 fa calm macro LIPSYNC true");
    // The macros peak at 100 and 70. The limits of 90 and 60 leave room for a peak that falls
    // between two frames.
    EXPECT_GT(Peak(Shape::EYE_BLINK), 90);
    EXPECT_GT(Peak(Shape::MOUTH_A), 60);
    Run("ch 0 fa calm macro LIPSYNC false\n\nch 0 init");
    EXPECT_EQ(Peak(Shape::MOUTH_A), 0);

    // The init before has put her back on the normal face, so the brow goes from 2 to 80 within
    // one second and stands near 41 at half time. The flags of grim then hold down blinking and
    // lips, even with LIPSYNC switched on.
    Run("ch 0 fa grim time 1 macro LIPSYNC true\n\nwait 0.5");
    EXPECT_NEAR(Weight(Shape::EYEBROW_ANGRY), 40, 6);
    EXPECT_EQ(Peak(Shape::EYE_BLINK) + Peak(Shape::MOUTH_A), 0);
    // A face with too few weights and one that does not exist are both passed over, and the brow
    // stays at 80.
    Run("ch 0 fa short\nfa missing\n\nwait 0.5");
    EXPECT_EQ(Weight(Shape::EYEBROW_ANGRY), 80);
}

TEST_F(Character, ATintStaysForWhoeverComesUntilTheNextScene) {
    const std::string tint = "all Chara color 0,0,0,1\n\n", other = "ch 0 costume 8 1\nlwait\n\n";
    const auto stage = dvn::DvnManager::Instance();
    // A tint given to all characters also reaches those who arrive later, and neither removing her
    // nor a change of costume ends it. Initialising all characters or clearing the stage does. In
    // the fourth case she changes costume in the middle of a fade from black to white and must
    // still end up white.
    const std::pair<std::function<void()>, engine::Color> cases[]{
        {[&] { Run(tint); }, engine::Color::Black()},
        {[&] { Run(tint + "ch 0 remove"); }, engine::Color::Black()},
        {[&] { Run(other + tint); }, engine::Color::Black()},
        {[&] { Run(other + tint), Start("all Chara rdraw 0.3 0,0,0,1 1,1,1,1"), Frames(); }, engine::Color::White()},
        {[&] { Run(tint + "all Chara init"); }, engine::Color::White()},
        {[&] { Run(tint + "ch 0 remove\n\nall Chara init"); }, engine::Color::White()},
        {[&] { Run(tint), stage->RemoveAll(); }, engine::Color::White()},
    };
    for (const auto& [before, expected] : cases) {
        before();
        Dress();
        // Ten frames are a third of a second, just enough for the fade of 0.3 seconds to finish.
        Frames(10);
        EXPECT_EQ(Chara().GetColor(), expected);
    }
}

TEST_F(Character, InitGivesBackHerNeutralFace) {
    Dress();
    Run("ch 0 fa grim time 0 macro LIPSYNC true macroForce\n\nwait 0.5");
    EXPECT_EQ(Weight(Shape::EYEBROW_ANGRY), 80);
    // Init has to undo every part of the line above: the brow returns from 80 to 2, blinking
    // starts again, and the lips rest although their macro had been forced on.
    Run("ch 0 init");
    EXPECT_GT(Peak(Shape::EYE_BLINK), 90);
    EXPECT_EQ(Peak(Shape::MOUTH_A), 0);
    EXPECT_EQ(Weight(Shape::EYEBROW_ANGRY), 2);
    EXPECT_EQ(Chara().GetCharaData().Face, "normal");
}

TEST_F(Character, AVoiceHoldsTheBlockAndMovesHerLipsUntilItEnds) {
    drive::CacheSamplePacks({"Sound/Voice/System/1/talk_3"});
    Dress();
    const auto& lips = Chara().FacialController().Macro(FacialController::MACRO_ID::LIPSYNC);
    for (const auto* voice : {"System/1/talk_3", "missing 1"}) {
        Start(Format("ch 0 vo {0}", voice));
        ASSERT_TRUE(StepUntil([&] { return lips.Enable; }));
        const auto source = Chara().AudioSource();
        // A voice that plays lasts as long as its clip. The one that cannot be found plays nothing
        // and is expected to hold the block for one second. The tolerance of 0.11 below amounts to
        // about three frames.
        const double end = engine::Time::Now() + (source->IsPlaying() ? source->clip->Length() : 1);
        ASSERT_TRUE(StepUntil([&] { return script->IsFinish(); }));
        EXPECT_NEAR(engine::Time::Now(), end, 0.11) << voice;
        EXPECT_FALSE(lips.Enable);
    }
    // Removes the script once before her lips have started and once while they move. In neither
    // case may they move during the 20 steps after that.
    for (const bool speaking : {false, true}) {
        Start(Format("ch 0 vo missing{0}", speaking));
        Frames();
        ASSERT_TRUE(StepUntil([&] { return lips.Enable == speaking; }));
        script->RemoveAll();
        EXPECT_FALSE(StepUntil([&] { return lips.Enable; }, 20));
    }
}

TEST_F(Character, AMessageMovesHerLipsUntilItsTextOrItsVoiceEnds) {
    drive::CacheSamplePacks({"Sound/Voice/System/1/talk_3"});
    Dress();
    Run("ch 0 fa calm");
    // Without a voice the text sets the time. Her lips move while the 40 letters appear, and by
    // the second measurement, at least 65 frames after the start, they have stopped.
    Start("msg\nlips 0\n" + std::string(40, 'a'));
    EXPECT_GT(Peak(Shape::MOUTH_A), 60);
    Frames(20);
    EXPECT_EQ(Peak(Shape::MOUTH_A), 0);
    script->RemoveAll();

    const auto& lips = Chara().FacialController().Macro(FacialController::MACRO_ID::LIPSYNC);
    const auto voice = Kp::SoundManager::Instance()->GetAudioSources(Kp::SoundManager::Type::Voice);
    // The text is a single letter here, so lips that still move until the clip ends show that the
    // voice takes precedence. A message plays it through the sound manager's voice source, not
    // through her own.
    Start("msg\nlips 0\nvo System/1/talk_3\na");
    ASSERT_TRUE(StepUntil([&] { return voice->IsPlaying(); }));
    const double end = engine::Time::Now() + voice->clip->Length();
    ASSERT_TRUE(StepUntil([&] { return !lips.Enable; }));
    EXPECT_NEAR(engine::Time::Now(), end, 0.11);
}

TEST_F(Character, EyesTrembleUntilTheyAreToldToStop) {
    Dress();
    for (const auto& [mode, mesh] : {std::pair("HighLight", "eyeHighLightR_mesh"), std::pair("Eye", "eyeL_mesh")}) {
        // Refers to the material itself, so later reads see the offset change without fetching it
        // again.
        const Vec2& offset = Chara().GetTransform(mesh)->Get<engine::Renderer>()->GetMaterial().textureOffset;
        for (const auto& stop : {Format("waterEyes {0} false", mode), std::string("init")}) {
            Run(Format("ch 0 waterEyes {0} true 0.5\nwait frame", mode));
            const Vec2 before = offset;
            Frames();
            // The script's last number, 0.5, is the upper limit of the offset, which must also
            // differ from one frame to the next.
            EXPECT_TRUE(offset != before && offset.x > 0 && offset.x <= 0.5f) << mode;
            Run(Format("ch 0 {0}\nwait frame", stop));
            EXPECT_NEAR(glm::length(offset), 0, 0.001f) << stop;
        }
    }
}

TEST_F(Character, WindReachesHerAndTheSpringsOfTemplatesAndRooms) {
    // The same layout serves as a template and as a room, so the wind has to reach the springs of
    // both as well as her own tail. "None" must then take the force away from all three.
    const std::string flag =
        "<Layout><SpringManagerUpdate><SpringBone name='Flag'><Node position='0 1 0'/></SpringBone>"
        "</SpringManagerUpdate></Layout>";
    AddPack("Pole", {{"Pole.xml", flag}});
    AddPack("Room/room1", {{"@room1.xml", flag}});
    Dress();
    Run("prefab 0 wset Pole -\nbg 1 set 1\nvisible true\nwait\n\nwait frame");
    const std::array bones{Chara().GetTransform("Tail1"), Object(Type::Template).GetTransform("Flag"),
                           Object(Type::Bg, 1).GetTransform("Flag")};
    for (const bool blows : {true, false}) {
        Run(Format("screen wind {0} 1,0,0\nwait frame", blows ? "Add" : "None"));
        for (const auto& bone : bones) EXPECT_EQ(bone->Get<model::SpringBone>()->parameter.springForce.x > 0, blows);
    }
}

TEST_F(Character, ScriptsCanAskWhoSheIs) {
    const auto owned = MakeRef<OrsolResponse::UserChara>();
    owned->charaId = 1;
    owned->level = 12;
    owned->personality = 4;
    owned->glad = 3;
    owned->nickname = "隊長";
    GameData::userCharaList = std::vector{owned};
    // The command adds her character id to the name: bank 2 holds character 1, so "greet" finds
    // greet_1, and the "x" reaches it as $arg0.
    SetCommonScripts({{"Test/Parsonal/greet_1", "event hers $arg0"}});
    Run("ch 2 costume 7 1\nlwait\n\n#parsonal greet 2 x\n$value0 = $state(Level,Chara,2)\n"
        "$value1 = $state(Parsonal,Chara,2)\n$value2 = $state(CMaster,Chara,2,Glad)\n"
        "$value3 = $state(BodyHeight,Chara,2)\n$value4 = $state(ModelSize,Chara,2)\n"
        "event $value0 $value1 $value2 $value3 $value4\nmsg\nnext\nuserBankId 2\n__USER__");
    // After the greeting come level 12, personality 4 and gladness 3 from her record, then the
    // height of her body, -0.132 as for scale type 5, and the model size 1.
    EXPECT_EQ(events, "hers x|12 4 3 -0.132 1");
    EXPECT_EQ(Object(Type::Message).GetId(), "隊長\n");
}

TEST_F(Character, ATapTellsHerHeadFromTheRest) {
    using Pos = dvn::TouchEventData::Pos;
    Dress();
    // The camera stands at z = 4 and is turned half round, so it looks back at her at the origin.
    Run("camera 0 pos 0,0.8,4\neuler 0,180,0\nwait frame");
    const auto camera = dvn::Stage().MainCamera()->Camera();
    Handle<CharaController> touched;
    const auto tap = [&](Vec3 world) {
        dvn::TouchEventData event{.Camera = camera};
        event.Desc.TouchPoint = camera->WorldToScreenPoint(world);
        return event.GetClickPos(touched);
    };
    const Vec3 head = Chara().GetTransform("Head")->Position() + engine::kUp * 0.1f;
    EXPECT_EQ(tap(head), Pos::Head);
    EXPECT_EQ(tap(Chara().GetTransform("Hips")->Position()), Pos::Other);
    EXPECT_EQ(tap({1.5f, 1, 0}), Pos::None);
    // A tap into empty space has left this handle as it was. In contrast, the box built next, at z
    // = 2 between the camera and her, blocks the tap and clears it.
    EXPECT_EQ(touched.Get(), &Chara());

    Build(R"(<BoxCollider position="0 1 2" extent="9 9 0.1"/>)");
    EXPECT_EQ(tap(head), Pos::None);
    EXPECT_FALSE(touched);
}

TEST_F(Character, DownloadsAnAccessoryPresetForCode) {
    AddPack("Costume/AccessoryData/acce_hat_1", {{"acce_hat_1.txt", "acc 0 $wait"}});
    const auto preset = MakeRef<dvn::SubAccessory::Preset>();
    preset->Boot({"preset", "hat", "1"});
    // With Wait set, the "$wait" in the preset's text becomes a plain "wait"; the words given to
    // Boot name the pack acce_hat_1.
    preset->Wait = true;
    Chara().LoadStart(preset);
    ASSERT_TRUE(StepUntil([&] { return preset->IsLoadFinish; }));
    EXPECT_EQ(preset->PresetScript, "acc 0 wait");
}

TEST_F(Character, MotionsHoldAScriptAsAskedAndNeverForGood) {
    Dress();
    // Loads the model and the motion beforehand, so the counts below measure playing and not
    // loading.
    Run("uniq 0 set 1\nlwait\nch 0 mo m_nod mWait");
    // The nod takes about 30 frames, or half of that at speed 2. Repeating it with "skip" after
    // half a second still gives 31 frames in total, so it goes on from where it was. A speed of 0,
    // an absent motion or an absent character would have no end to wait for, and the script is let
    // go almost at once.
    const std::pair<const char*, int> kFrames[]{{"ch 0 mo m_nod", 1},
                                                {"ch 0 mo m_nod\nlwait", 31},
                                                {"ch 0 mo m_nod speed 2 loop\nlwait", 16},
                                                {"ch 0 mo m_nod\n\nwait 0.5\n\nch 0 mo m_nod skip\nlwait", 31},
                                                {"ch 0 mo m_nod\nlwait\nch 0 mo m_standup_idle_1", 1},
                                                {"ch 0 mo m_nod speed 0\nlwait", 1},
                                                {"ch 0 mo missing mWait\nlwait", 3},
                                                {"ch 1 mo m_nod mWait\nlwait", 1},
                                                {"uniq 0 mo ene_wait\n\nuniq 0 mo ene_wait skip mWait", 1},
                                                {"uniq 0 mo missing mWait\nlwait", 1}};
    // Play is expected to count one frame more than the table, give or take two: an entry of 31
    // accepts 30 to 34.
    for (const auto& [text, frames] : kFrames) EXPECT_NEAR(Play(text), frames + 1, 2) << text;

    // Over 5.5 seconds the loops run through several times, so a normalized time below 1.05 shows
    // that it starts again with each pass instead of adding up.
    Run("ch 0 mo m_nod loop\nuniq 0 mo ene_at loop\n\nwait 5.5");
    EXPECT_LT(Chara().MotionNormalizedTime(), 1.05f);
    EXPECT_LT(Unique().MotionNormalizedTime(), 1.05f);
}

TEST_F(Character, AMotionPlaysOnAfterAPose) {
    Dress();
    Run("uniq 0 set 1\nlwait\nch 0 mo m_nod mWait\n\nuniq 0 mo ene_at");
    for (const auto* text : {"ch 0 mo m_nod skip\nlwait", "ch 0 mo m_nod\nlwait", "uniq 0 mo ene_at skip\nlwait",
                             "uniq 0 mo ene_dm\nlwait"}) {
        // Posing freezes both models halfway through their motion. Each line must set the motion
        // running again, and a count above 5 shows that lwait had something to wait for.
        Chara().PlayFrame(0.5f, 0);
        Unique().PlayFrame(0.5f, 0);
        EXPECT_GT(Play(text), 5) << text;
    }
}

TEST_F(Character, AMotionThatScriptsLoopGoesOnUntilTheNextArrives) {
    Dress();
    // The second motion does not exist, so the loop has to carry on. In 2.5 seconds the nod, about
    // one second long, passes its end more than once, and its time must still start over.
    Run("ch 0 mo m_nod loop mWait\n\nch 0 mo missing mWait\n\nwait 2.5");
    EXPECT_LT(Chara().Animator()->NewestState().normalizedTime, 1.05f);
}

TEST_F(Character, APendingMotionCanBeReplacedOrPosed) {
    Dress();
    Chara().PlayFrame(0.3f, 0);
    const auto first = MakeRef<Motion>("m_norm_walk");
    first->RequiredFinished = true;
    HoldUpPacks();
    Chara().PlayMotion(first);
    Chara().PlayMotion(MakeRef<Motion>("m_nod"));
    // The replaced motion has to report itself finished although it never arrived, or a script
    // waiting for it would hang.
    EXPECT_TRUE(first->Playing && first->IsMotionFinish);
    EXPECT_FALSE(Chara().Motion());
    // This pose comes before the motion has loaded. It must be kept and applied on arrival, with
    // the time still at exactly 0.5 ten frames later.
    Chara().PlayFrame(0.5f, 0);
    ASSERT_TRUE(StepUntil([] { return !!Chara().Motion(); }));
    Frames(10);
    EXPECT_EQ(Chara().Animator()->NewestState().name, "m_nod");
    EXPECT_EQ(Chara().MotionNormalizedTime(), 0.5f);
}

TEST_F(Character, SavedStateComesBackInTheWorld) {
    Dress();
    // She stands one unit in front of a parent that is at x = 5 and turned by 90 degrees. Her
    // local (0, 0, 1) therefore becomes (1, 0, 0) in the world, which puts her at (6, 0, 0) facing
    // along x.
    Run("bg 0 pos 5,0,0\neuler 0,90,0\nch 0 parent Bg 0\npos 0,0,1\nfa grim\nmo m_nod mWait");
    const auto revert = Chara().SaveCharaData();
    Run("ch 0 pos 3,3,3\neuler 0,45,0\nfa calm\nmo m_norm_walk mWait");
    revert();
    Frames(5);
    EXPECT_THAT(Chara().GetNode().Position(), IsNear(Vec3(6, 0, 0)));
    EXPECT_THAT(Chara().GetNode().Forward(), IsNear(Vec3(1, 0, 0)));
    EXPECT_EQ(Chara().Motion()->MotionName, "m_nod");
    EXPECT_EQ(Weight(Shape::EYEBROW_ANGRY), 80);
}

TEST_F(Character, TakesAPartInASequence) {
    Dress();
    Run("prefab 0 lset Stage Entrance\nlwait");
    Start("prefab 0 change Chara,0\nplay delete\nlwait");
    // The walk belongs to the sequence, and her position shows that she is being moved by it and
    // not just animated. When it is over she must stand idle.
    ASSERT_TRUE(StepUntil([] { return Chara().Motion() && Chara().Motion()->MotionName == "m_norm_walk"; }));
    EXPECT_GT(Chara().GetNode().Position().x, 1);
    ASSERT_TRUE(StepUntil([&] { return script->IsFinish(); }));
    EXPECT_EQ(Chara().Animator()->NewestState().name, "m_standup_idle_1");
}

TEST_F(Character, ASequenceCanStartFromItsCastAndPutsThemBack) {
    // Her track starts from where the real character stands, while the beast is moved from z = 0
    // to 4 within one second. baseCharaNo picks the second entry of the "change" line, Unique 3,
    // and $$charaId turns into her id, giving m_standup_idle_1.
    AddPack("Duel", {{"Duel.xml", R"(<Layout><Sequencer duration="1"><Add.SequencerController/>
        <transform target="Beast"><positionKey time="0" value="0 0 0"/><positionKey time="1" value="0 0 4"/></transform>
        <clip target="Her" start="0" state="standIn" motion="m_standup_idle_$$charaId" fade="0.2"/>
        <clip target="Beast" start="0" state="ene_at"/>
        <SequencerCharaChange name="Her" reverseTarget="true" revertChara="true"/>
        <SequencerCharaChange name="Beast" baseCharaNo="1" revertChara="true"/></Sequencer></Layout>)"}});
    Dress();
    Run("uniq 3 set 1\nprefab 0 wset Duel -\nwait\n\nch 0 pos 1,0,0\nmo m_nod mWait\nuniq 3 pos 2,0,0\nmo ene_wait");
    Start("prefab 0 change Chara,0 Unique,3\nplay delete\nlwait");
    // Beyond z = 2 the sequence is past its middle, so the fade of 0.2 seconds into the new clips
    // is over.
    ASSERT_TRUE(StepUntil([] { return Unique(3).GetPosition().z > 2; }));
    EXPECT_THAT(Chara().GetPosition(), IsNear(Vec3(1, 0, 0)));
    EXPECT_EQ(Chara().Animator()->NewestState().name, "m_standup_idle_1");
    EXPECT_EQ(Unique(3).Animator()->NewestState().name, "ene_at");

    ASSERT_TRUE(StepUntil([&] { return script->IsFinish(); }));
    // Both entries have revertChara set, so after the sequence each is back at the earlier
    // position and in the earlier motion.
    Frames(2);
    EXPECT_THAT(Unique(3).GetPosition(), IsNear(Vec3(2, 0, 0)));
    EXPECT_EQ(Chara().Animator()->NewestState().name, "m_nod");
    EXPECT_EQ(Unique(3).Animator()->NewestState().name, "ene_wait");
}

TEST_F(Character, WalksAndStepsUp) {
    Dress();
    auto& node = Chara().GetNode();
    // The height of 5 must not tilt her: she faces straight along x. This walk takes about three
    // seconds and ends just short of its goal, at 1.93 instead of 2.
    EXPECT_NEAR(Play("ch 0 walk @ 2,5,@\nlwait"), 93, 4);
    EXPECT_THAT(node.Forward(), IsNear(Vec3(1, 0, 0)));
    EXPECT_NEAR(node.Position().x, 1.93f, 0.02f);
    Run("ch 0 walk 0.9 -3,0,0\nlwait\n\nwait frame 5");
    EXPECT_THAT(node.Position(), IsNear(Vec3(-3, 0, 0)));
    EXPECT_EQ(Chara().Motion()->MotionName, "m_standup_idle_1");

    // She stops one unit before the character that she approaches: with the other at x = 1 she
    // ends at 0, after one second or 31 frames.
    EXPECT_NEAR(Play("ch 1 pos 1,0,0\n\nch 0 move 1 Chara 1\nlwait"), 31, 1);
    EXPECT_THAT(node.Position(), IsNear(Vec3(0)));
    // At a distance of 0.8 she is already closer than that, so she stays where she is and only
    // turns, and the script ends after one frame.
    EXPECT_EQ(Play("ch 1 pos 0,0,-0.8\n\nch 0 move 1 Chara 1\nlwait"), 1);
    EXPECT_THAT(node.Position() + node.Forward(), IsNear(Vec3(0, 0, -1)));
}

TEST_F(Character, SpringOptionsReachTheBones) {
    Dress();
    const auto cape = Chara().GetTransform("Cape2")->Get<model::SpringBone>();
    const auto tail = Chara().GetTransform("Tail1")->Get<model::SpringBone>();
    const float drag = tail->parameter.dragForce;
    // The factors multiply: applying 0.5 twice leaves a quarter of the drag. The cape is addressed
    // by its path and must be the only one of the two bones to be switched off.
    Run("ch 0 bone Drag 0.5\nbone Drag 0.5\nspringEnable Hips/Spine/Chest/Cape1 false");
    EXPECT_EQ(tail->parameter.dragForce, drag / 4);
    EXPECT_TRUE(tail->Enable && !cape->Enable);

    // With a radius of 5 the sphere reaches the tail wherever it swings, so the hit count depends
    // only on whether the collider has been added.
    Object(Type::Bg).GetNode().Add<model::SpringCollider>()->Radius = 5;
    Run("ch 0 springbone Add Tail Bg 0\n\nwait frame");
    EXPECT_EQ(tail->Hit(), 1);
    Run("ch 0 springbone Remove Tail Bg 0\nspring");
    EXPECT_EQ(tail->Hit(), 0);
}

TEST_F(Character, AUniqueModelIsBoxedAndClonedInItsOwnSpace) {
    Run("uniq 0 set 1\nvisible true\nshadow true\nlwait\n\nwait frame 2");
    const auto box = Unique().AddCollider()->LocalBounds();
    Run("uniq 0 pos 4,0,2\neuler 0,45,0\nscale 2,2,2");
    // Stops the animation so that the second box is measured on a still pose. Position, rotation
    // and doubled scale must not show in it, because the bounds are in the model's own space.
    Unique().Animator()->speed = 0;
    const auto moved = Unique().AddCollider()->LocalBounds();
    EXPECT_LT(glm::distance(moved.min, box.min) + glm::distance(moved.max, box.max), 0.1f);

    dvn::Stage().Clone(Unique(), 1);
    Frames();
    EXPECT_EQ(Unique(1).ID(), 1);
    // Equal counts show that the clone took over everything once, without leaving out or doubling
    // what the original had gained.
    EXPECT_EQ(Unique(1).Renderers().size(), Unique().Renderers().size());
    EXPECT_EQ(Unique(1).GetNode().ChildCount(), Unique().GetNode().ChildCount());
}

TEST_F(Character, AUniqueModelKeepsWhatItsPlaceholderWore) {
    // There is no lwait after "set 1", so the hat is attached while the model is still loading.
    // The real model then has to take it over.
    Run("uniq 0 set 1\nvisible true\nacc 0 " + kHat + "\nrequired true\nparent Unique 0\nwait\n\nwait frame 2");
    ASSERT_EQ(Unique().AccessoryList().size(), 1u);
    EXPECT_TRUE(Shows(*Unique().AccessoryList()[0], ""));
}

TEST_F(Character, BadLinesFailOnlyTheirScript) {
    Dress();
    ExpectError("script error");
    // Each line breaks a rule of its own command, such as a number left out, a macro that cannot
    // be switched, or "on" in small letters where ON is accepted elsewhere. The script must fail
    // every time, while the character stays active on the stage.
    for (const auto* line : {"ch 11 fa calm", "ch 0 costume 7", "ch 0 costume 7 1 citedAcc on", "ch 0 cset hair1",
                             "ch 0 mo", "bg 0 mo m_nod", "ch 0 fa calm macro NOSE true", "ch 0 walk 0 1,0,0",
                             "ch 0 move 1 Camera 0", "ch 0 segment Foot true", "ch 0 springEnable nothing true",
                             "ch 0 springbone Add Tail Unique 3", "ch 0 spring x", "uniq 0 walk @ 1,0,0"}) {
        Run(line);
        EXPECT_TRUE(script->IsFailed()) << line;
    }
    EXPECT_TRUE(Chara().IsActive);
}

}  // namespace
