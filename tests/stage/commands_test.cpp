/*
 * Runs short stage scripts and checks what cameras, rooms, templates, messages, choices and sounds
 * look like afterwards. Play runs a script and gives back a frame count, or -1 when it is still
 * waiting, while Start leaves time to the test, which moves it on with Frames, Tap or Drag. An
 * empty line splits a script into blocks, and a later block finds the state the earlier one left.
 * Time runs at 30 frames a second, so 0.49 seconds takes 15 frames. Stage, SharedData and the
 * sound manager are shared instances, so a second Play in a test builds on the first.
 */
#include "app/now_loading.h"
#include "data/game_data.h"
#include "engine/assets/picture.h"
#include "engine/platform/input.h"
#include "engine/render/renderer.h"
#include "engine/ui/ui.h"
#include "kp/sound_manager.h"
#include "stage/controller/bg_controller.h"
#include "stage/controller/camera_controller.h"
#include "stage/controller/sequencer.h"
#include "stage/controller/talk_controller.h"
#include "stage/dvn/dialogs.h"
#include "tests/stage/stage_test.h"

namespace {

using namespace orsol::controller;
using dvn::Type;

// Adds the packs that the scripts load, and shortcuts to the controllers. A shortcut looks its
// controller up at each call and dereferences it at once, so the bank has to exist by then.
class Commands : public StageTest {
protected:
    Commands() {
        const auto png = engine::EncodePng(engine::Picture(2, 2));
        // The range holds half sizes: 3 2 3 comes back from RangeCollider as 6 4 6.
        AddPack("Room/room1", {{"@room1.xml", "<Layout><RangeCollider name='one' range='3 2 3'/></Layout>"}});
        AddPack("Room/room2", {{"@room2.xml", "<Layout><Node name='two'/></Layout>"}});
        // This room has a canvas with a RawImage, which the bg image command needs as its target.
        AddPack("Room/room0", {{"@room0.xml",
                                "<Layout><Canvas mode='camera' size='9 9'><Add.DimensionType type='Plane'/>"
                                "<RawImage name='flat'/></Canvas></Layout>"}});
        // The red texture later reaches the material eye_keep but not keepEye, so where the word
        // stands in the name matters.
        AddPack("Prop", {{"Prop.xml",
                          "<Layout><MeshRenderer name='prop' mesh='Cube'><material name='eye_keep'/>"
                          "<material name='keepEye'/><Add.BoxCollider/></MeshRenderer></Layout>"}});
        AddPack("Prop_Texture/red", {{"red.png", png}});
        AddPack("Art/one", {{"one.png", png}});
    }

    static TalkController& Talk(int bank = 0) {
        return *dvn::Stage().GetComponent<TalkController>(bank, Type::Message);
    }
    static BgController& Bg() { return *dvn::Stage().GetComponent<BgController>(0, Type::Bg); }
    static CameraController& Camera() { return *dvn::Stage().MainCamera(); }

    /// The right button drags with two fingers.
    static void Drag(Vec2 step, int frames, engine::MouseButton button = engine::MouseButton::Left) {
        Vec2 at{568, 400};
        engine::Input::PostPointerMove(at);
        engine::Input::PostButton(button, true);
        // A frame runs before each move, so the press is seen at the starting point. The moves add
        // up to step times frames, for example 20 * 8 = 160, and the last one shares its frame
        // with the release.
        for (int frame = 0; frame < frames; ++frame) {
            Frames();
            engine::Input::PostPointerMove(at += step);
        }
        engine::Input::PostButton(button, false);
        Frames(40);
    }
};

TEST_F(Commands, TransformsEndWhereTheyAreSent) {
    // In a vector @ keeps the present value, a adds, s subtracts and m multiplies: from 1,2,3 the
    // target @,a1,m2 gives 1, 2+1 and 3*2. A number in front is the duration in seconds, and two
    // vectors after it are start and end. The last three cases send a second move while the first
    // is still running; the second has to win, even against a loop.
    const std::pair<const char*, Vec3> cases[]{
        {"camera 0 pos 1,2,3\n\ncamera 0 pos @,a1,m2", {1, 3, 6}},
        {"camera 0 pos 0,0,0\n\ncamera 0 pos 1 @,@,@ a1,s1,@\n- ease easeOutQuad", {1, -1, 0}},
        {"camera 1 pos 4,5,6\n\ncamera 0 pos $target(Camera,1)", {4, 5, 6}},
        {"camera 0 pos 1,1,1\n\ncamera 0 shake 0.5 range 0.2 rot", {1, 1, 1}},
        {"camera 0 pos 9 0,0,0 9,9,9\n\ncamera 0 pos 2,0,0", {2, 0, 0}},
        {"camera 0 pos 9 0,0,0 9,9,9\n\ncamera 0 pos 0.49 @,@,@ 3,0,0", {3, 0, 0}},
        {"camera 0 pos 1 0,0,0 0,0,5 loop true PINPONG\nwait 3\n\ncamera 0 pos 0 @,@,@ 7,0,0 stop", {7, 0, 0}},
    };
    for (const auto& [text, position] : cases) {
        EXPECT_GT(Play(text), 0) << text;
        EXPECT_THAT(Camera().GetPosition(), IsNear(position)) << text;
    }

    // The scale goes from its present value to twice that and ends at 2, because init left it at
    // 1.
    Play("camera 1 init\nlook 0.2 1,0,0\nscale 0.4 @,@,@ m2,m2,m2");
    EXPECT_THAT(Object(Type::Camera, 1).GetNode().Forward(), IsNear(Vec3(1, 0, 0)));
    EXPECT_EQ(Object(Type::Camera, 1).Scale(), 2);

    // Camera 0 stands at z -3, so camera 1 has to swing round to face negative z. Forty frames
    // give the turn time to arrive.
    Play("camera 0 pos 0,0,-3\ncamera 1 tlook $object(Camera,0)");
    Frames(40);
    EXPECT_THAT(Object(Type::Camera, 1).GetNode().Forward(), IsNear(Vec3(0, 0, -1)));
}

TEST_F(Commands, AShakeWithoutRotLeavesTheRotationToOthers) {
    // The turn to 90 degrees takes one second, so 15 frames bring it half way, to 45. A shake that
    // also wrote the rotation would pull it off that value.
    Start("camera 0 euler 1 0,0,0 0,90,0\nshake 2");
    Frames(15);
    EXPECT_NEAR(Camera().GetNode().LocalEuler().y, 45, 4);
}

TEST_F(Commands, AStoppedColourOrVolumeChangeStaysAtItsStart) {
    // With stop a change rests on its first value: red instead of blue, 0.25 instead of 1. Nothing
    // is left for wait to hold on to, so the script takes a single frame.
    EXPECT_EQ(Play("light 0 rdraw 1 1,0,0,1 0,0,1,1 stop\nsound Bgm\nfade 1 0.25 1\n- stop\nwait"), 1);
    EXPECT_EQ(Object(Type::Light).GetColor(), (engine::Color{1, 0, 0, 1}));
    EXPECT_EQ(Kp::SoundManager::Instance()->GetAudioSources(Kp::SoundManager::Type::Bgm)->volume, 0.25f);
}

TEST_F(Commands, CameraAndLightReturnToTheirLayout) {
    const int mask = Camera().GetCullingMask();
    Play(
        "camera 0 fov 0.2 @ a10\nnf 0 100\nmask SET Stage\nmask ADD Unheard\nclear Depth\nlight 1 rdraw 0.2 0,0,0,1 "
        "1,0,@,1");
    // a10 adds to the 30 degrees of the layout. The near plane is asked to be 0 but is raised to
    // 0.01, and SET followed by ADD leaves two layer bits.
    EXPECT_EQ(Camera().Fov(), 40);
    EXPECT_EQ(Camera().Camera()->nearClip, 0.01f);
    EXPECT_EQ(Camera().GetCullingMask(), 1 << 22 | 1 << 31);
    EXPECT_EQ(Camera().Camera()->clearFlags, engine::ClearFlags::Depth);
    // Blue was given as @ and ends at 1 although the change starts from 0. So @ reads the colour
    // from before the command, which was white.
    EXPECT_EQ(Object(Type::Light).GetColor(), (engine::Color{1, 0, 1, 1}));

    dvn::DvnManager::Instance()->Init();
    EXPECT_EQ(Camera().Fov(), 30);
    EXPECT_EQ(Camera().GetCullingMask(), mask);
    EXPECT_EQ(Object(Type::Light).GetColor(), engine::Color::White());
    EXPECT_FALSE(dvn::Stage().GetController(2, Type::Camera));

    // The camera is 5 away from the point and sees 15 degrees to each side of its axis, so half
    // the screen height, 319.5, covers 5 * tan(15°) = 1.34 units. One unit to the right therefore
    // lands about 238.5 from the centre.
    Play("camera 0 pos 0,0,-5\n\n$value0 = $convert(1,0,0|Camera,0,CameraFront,0)\nevent $value0");
    EXPECT_NEAR(dvn::Utility::Convert(Vec3(0), events).x, 319.5f / (5 * std::tan(15 * engine::kDegToRad)), 0.1f);
}

TEST_F(Commands, MessagesTypeAndWaitForTwoTaps) {
    // The name has to be set before the script types, since it replaces __NAME__. On a message
    // line the text after a space is dropped.
    GameData::userData = MakeRef<OrsolResponse::UserData>();
    GameData::userData->name = "アオ";
    Start("msg\nname 騎士\nやあ__NAME__ dropped\n__USER__\n\nmsg\nwType 1\nhide\nつぎ");
    Frames(5);
    EXPECT_EQ(Talk().GetId(), "やあア");

    // While Block is set a tap does not complete the text, which just goes on typing at its own
    // pace. The next tap, with Block off, shows the rest at once.
    dvn::SharedData().Block = true;
    Tap();
    EXPECT_EQ(Talk().GetId(), "やあアオ\n");
    dvn::SharedData().Block = false;
    Tap();
    EXPECT_EQ(Talk().GetId(), "やあアオ\nNickName\n");
    // Without auto mode a finished message stays for as long as nobody taps. WindowDisp then fades
    // the window out without ending the message.
    Frames(90);
    EXPECT_EQ(Talk().GetAlpha(), 1);
    Talk().WindowDisp(false);
    Frames(10);
    EXPECT_EQ(Talk().GetAlpha(), 0);

    Tap();
    Frames(10);
    EXPECT_FALSE(Talk().Visible);
    // The second message gives no name of its own, so the speaker is carried over from the first,
    // even into the window of another bank.
    EXPECT_EQ(Talk(1).GetNode().FindDeep("speaker")->Get<engine::Text>()->text, "騎士");
    Tap();
    Frames();
    EXPECT_TRUE(script->IsFinish());
    EXPECT_FALSE(Talk(1).Visible);
}

TEST_F(Commands, MessagesCanGoOnByThemselves) {
    // Five characters, then two seconds to read them. A voice that is missing is not waited for.
    EXPECT_NEAR(Play("msg\noneAuto\nvo none\nあいうえ"), 70, 2);
    // Twenty characters, with the line end, take about 77 frames at speed m2, nearly four each
    // instead of two. The other 60 are the reading time.
    EXPECT_NEAR(Play("auto true\nmsg\nspeed m2\n1234567890123456789"), 137, 2);
    // Auto is shared and outlives the script that set it, so it is switched off for the messages
    // that follow.
    dvn::SharedData().Auto = false;
    EXPECT_EQ(Play("msg\nname だれか\nvisible false"), 1);

    // An ideographic space is text, also alone on its line.
    Start("msg\nnext\nまだ\n　\n　書いています\n\nevent on");
    // With next the following block starts while the text is still being typed. The event
    // therefore comes early, but the script is finished only once the text is whole.
    Frames();
    EXPECT_EQ(events, "on");
    EXPECT_TRUE(StepUntil([&] { return script->IsFinish(); }));
    EXPECT_EQ(Talk().GetId(), "まだ\n　\n　書いています\n");
}

TEST_F(Commands, AutoModeLeavesTheTimeToRead) {
    // Two seconds from when the text is whole, whoever completed it and whenever the mode was switched on. They do not
    // run while the free camera hides it.
    const auto lookAround = [] {
        // These hundred frames would use up the reading time if they counted.
        dvn::SharedData().Viewer = true;
        Frames(100);
        dvn::SharedData().Viewer = false;
    };
    const std::pair<const char*, std::function<void()>> cases[]{
        {"auto true\nmsg\nいっぺんに現れる", [] { Tap(); }},
        {"auto false\nmsg\nあ", [] { dvn::SharedData().Auto = true; }},
        {"auto true\nmsg\nあ", lookAround}};
    for (const auto& [text, act] : cases) {
        Start(text);
        Frames(7);
        act();
        // The 50 frames stay inside the reading time of 60 and the next 15 go beyond it. The first
        // text is still incomplete after seven frames, so there the tap sets the start of the
        // reading time.
        Frames(50);
        EXPECT_FALSE(script->IsEnd()) << text;
        Frames(15);
        EXPECT_TRUE(script->IsFinish()) << text;
    }

    // Whoever has read it already taps it away.
    Start("auto true\nmsg\nあ");
    Frames(7);
    Tap();
    EXPECT_TRUE(script->IsFinish());
}

TEST_F(Commands, AVoiceHoldsAutoModeAndSoundsEvenWithoutText) {
    // Three seconds of silence: 8-bit mono at 8000 Hz.
    using namespace std::string_literals;
    // The s suffix keeps the zero bytes of the header, at which a plain C string would end. In
    // 8-bit WAV data 0x80 is the middle level, so 24000 of them are silence.
    const auto header = "RIFF\xe4\x5d\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x40\x1f\0\0\x40\x1f\0\0\1\0\x08\0data\xc0\x5d\0\0"s;
    AddPack("Sound/Voice/long", {{"long.wav", header + std::string(24000, '\x80')}});
    EXPECT_NEAR(Play("msg\noneAuto\nvo long\nあ"), 93, 3);

    // A voice without text does not hold its block: the event follows at once, and the sound
    // outlasts the script that started it.
    Start("msg\nvo long\n\nevent on");
    Frames();
    EXPECT_EQ(events, "on");
    Frames(10);
    EXPECT_TRUE(Kp::SoundManager::Instance()->GetAudioSources(Kp::SoundManager::Type::Voice)->IsPlaying());
    EXPECT_TRUE(script->IsFinish());
}

TEST_F(Commands, AScriptCanBeStoppedAfterTheStageIsGone) {
    // Leaves a message, a choice, a click and an orbit viewer open, so that removing the script
    // has each of them to clean up.
    Start("msg\nhide\nlips 0\nあ\nbranch a\nclick\ncamera 0 c_view 0,0,0");
    Frames();
    dvn::DvnManager::Instance()->GetNode().DestroyNow();
    // The clean-up must not ask for the manager in a way that creates it again, which the check on
    // Existing would show.
    script->RemoveAll();
    EXPECT_FALSE(dvn::DvnManager::Existing());
}

TEST_F(Commands, AChoiceSetsBranch) {
    Start("branch a b c d e\n\nevent $branch");
    Frames(16);
    const auto buttons = engine::Scene::FindComponents<BranchElement>();
    ASSERT_EQ(buttons.size(), 5u);
    // Choices stand in two columns: the third is on the right, the fourth on the left and 70
    // lower.
    EXPECT_EQ(buttons[2]->GetRect().AnchoredPosition(), Vec2(280, 250));
    EXPECT_EQ(buttons[3]->GetRect().AnchoredPosition(), Vec2(-280, 180));

    // A tap beside the buttons chooses nothing. A tap on the fifth puts its index, counted from 0,
    // into $branch.
    Tap({20, 600});
    EXPECT_EQ(events, "");
    Tap(engine::ScreenBounds(buttons[4]->GetNode()).Center());
    Frames();
    EXPECT_EQ(events, "4");
    EXPECT_FALSE(buttons[0]);
}

TEST_F(Commands, ChoicesHideWithTheWindowsAndCloseOnceMade) {
    Start("msg\nどちらへ？\nbranch a b\n\nevent $branch");
    Frames(16);
    const auto buttons = engine::Scene::FindComponents<BranchElement>();
    ASSERT_EQ(buttons.size(), 2u);
    const auto label = buttons[1]->GetNode().FindDeep("label")->Get<engine::Text>();
    // The centres are taken now because the buttons are gone once a choice is made, while the test
    // still taps at these places.
    const Vec2 first = engine::ScreenBounds(buttons[0]->GetNode()).Center(),
               second = engine::ScreenBounds(buttons[1]->GetNode()).Center();

    dvn::SharedData().Block = true;
    Talk().WindowDisp(false);
    // Neither a blocked tap nor a hidden window may count as a choice, so both buttons have to
    // survive this.
    Tap(first);
    Frames(16);
    EXPECT_FALSE(label->IsVisible());
    Talk().WindowDisp(true);
    dvn::SharedData().Block = false;
    Frames(16);
    EXPECT_TRUE(label->IsVisible());

    Tap(second);
    EXPECT_FALSE(buttons[0] || buttons[1]);
    // The message in the same block is still open, so the event has not come yet. The two taps
    // that close it land where the first button was and must not change the choice from 1 to 0.
    EXPECT_EQ(events, "");
    Tap(first);
    Tap(first);
    EXPECT_EQ(events, "1");
}

TEST_F(Commands, ANewerChoiceTakesTheOlderOnesPlace) {
    // Start hands back its script, which is kept here because script refers to the newer one from
    // the next Start on. Both waiting choices of the older script have to give way.
    const auto older = Start("branch a b\nbranch c d");
    Frames(3);
    Start("branch e f\n\nevent $branch");
    Frames(16);
    EXPECT_TRUE(older->IsFinish());
    const auto buttons = engine::Scene::FindComponents<BranchElement>();
    ASSERT_EQ(buttons.size(), 2u);
    Tap(engine::ScreenBounds(buttons[1]->GetNode()).Center());
    EXPECT_EQ(events, "1");
}

TEST_F(Commands, ADialogHoldsUntilOk) {
    // Records what is shown and keeps the ok action, so that the test decides when the dialog is
    // answered.
    struct Box : dvn::Dialogs {
        void ShowOk(const std::string& title, const std::string& message, std::optional<Vec2> size,
                    Action ok) override {
            shown = Format("{0} {1} {2}", title, message, size->x);
            onOk = ok;
        }
        std::string shown;
        Action onOk;
    };
    const auto box = std::make_shared<Box>();
    dvn::Dialogs::Connect(box);
    // The written \n turns into a line break, and -1 shows that lwait holds the script until onOk
    // is called.
    EXPECT_EQ(Play("ui 0 dialog ok T a\\nb\n- size 600 400\nlwait"), -1);
    EXPECT_EQ(box->shown, "T a\nb 600");
    box->onOk();
    Frames(2);
    EXPECT_TRUE(script->IsFinish());
}

TEST_F(Commands, RoomsLoadOnceAndReplaceEachOther) {
    // The first block does not wait, so the second set finds room 1 still loading and must not
    // load it twice. Setting it again later takes one frame and keeps the same object.
    Play("bg 0 set 1\nvisible true\n\nbg 0 set 1\nlwait");
    const auto first = Bg().BgObject();
    EXPECT_TRUE(first->IsActiveInHierarchy());
    EXPECT_EQ(Bg().RangeCollider().Range(), Vec3(6, 4, 6));
    EXPECT_EQ(Play("bg 0 set 1\nlwait"), 1);
    EXPECT_EQ(Bg().BgObject(), first);

    // The load that is overtaken lets its script go on, and leaves nothing behind. Meanwhile the first room stands on.
    const auto overtaken = Start("bg 0 set 2\nlwait");
    Start("bg 0 set 0");
    EXPECT_TRUE(first->IsActiveInHierarchy());
    // A picture that cannot be found does not fail the script, and the canvas keeps the texture it
    // got from Art/one.
    Play("bg 0 set 0\nlwait\n\nbg 0 image Art/one\npos 5,6,0\nlwait\n\nbg 0 image Art/none\nlwait");
    EXPECT_TRUE(overtaken->IsFinish());
    EXPECT_TRUE(script->IsFinish());
    EXPECT_EQ(Bg().GetNode().ChildCount(), 1);
    EXPECT_FALSE(first);
    EXPECT_FALSE(engine::Scene::Find("two"));
    auto& flat = *Bg().GetTransform("flat");
    EXPECT_TRUE(flat.Get<engine::RawImage>()->texture);
    EXPECT_EQ(flat.GetRect().AnchoredPosition(), Vec2(5, 6));
    EXPECT_EQ(flat.Layer(), 28);

    ExpectError("30002");
    // The second round shows that a failed load leaves no id behind. If it did, the same room
    // could pass for one already set and the error would be missed.
    for (int attempt = 0; attempt < 2; ++attempt) {
        Play("bg 0 set 2 missing\nlwait");
        EXPECT_TRUE(script->IsFailed());
        EXPECT_EQ(Bg().GetId(), "");
        EXPECT_FALSE(engine::Scene::Find("two"));
    }
    // Even with no room to show it in, the image command ends instead of keeping lwait waiting.
    EXPECT_GT(Play("bg 0 image Art/one\nlwait"), 0);
}

TEST_F(Commands, ARoomArrivesThoughTheSceneChangesMeanwhile) {
    for (int frames = 1; frames < 4; ++frames) {
        // Each round starts without a stage or packs, so the room is really loaded again and the
        // packs are dropped one, two or three frames into that load.
        dvn::DvnManager::Instance()->RemoveAll();
        Kp::AssetPackManager::Instance()->AllDispose();
        Start("bg 0 set 1");
        Frames(frames);
        Kp::AssetPackManager::Instance()->AllDispose();
        EXPECT_TRUE(StepUntil([] { return Bg().IsActive; })) << frames;
    }
}

TEST_F(Commands, TemplatesTakeOverFromTheirPlaceholder) {
    // Position and colour are given before the prefab has arrived. They are kept on the
    // placeholder and have to be passed on to the loaded object.
    Play("prefab 3 wset Prop - red\npos 1,2,3\ncolor 1,0,0,1\nlwait");
    auto& prop = Object(Type::Template, 3);
    const auto& materials = prop.GetComponent<engine::Renderer>()->materials;
    EXPECT_THAT(prop.GetNode().Position(), IsNear(Vec3(1, 2, 3)));
    EXPECT_EQ(materials[1].color, (engine::Color{1, 0, 0, 1}));
    EXPECT_TRUE(materials[0].texture && !materials[1].texture);

    const auto copy = dvn::Stage().Clone(prop, 5);
    // For wset, bank -1 means a new template each time, so with banks 3 and 5 there are four. The
    // position goes to the newest, and a1 then adds 1 to the x of all: the copy moves from 1,2,3
    // to 2,2,3.
    Play("prefab -1 wset Prop -\nprefab -1 wset Prop -\npos 0,0,9\nwait\n\nall Prefab pos a1,@,@");
    const auto all = dvn::Stage().GetManager(Type::Template)->GetAll();
    ASSERT_EQ(all.size(), 4u);
    EXPECT_THAT(copy->GetPosition(), IsNear(Vec3(2, 2, 3)));
    EXPECT_THAT(all[2]->GetPosition(), IsNear(Vec3(1, 0, 0)));
    EXPECT_THAT(all[3]->GetPosition(), IsNear(Vec3(1, 0, 9)));

    // A camera outlives what it was tied to, and a load outlives its bank without a trace.
    const auto loading = Start("prefab 8 wset Prop -\nlwait");
    // Here bank -1 removes all templates, among them the parent of the camera and bank 8, which is
    // still loading.
    Play("camera 0 parent Prefab 3\n\nprefab -1 remove");
    Frames(5);
    EXPECT_TRUE(loading->IsFinish());
    EXPECT_FALSE(engine::Scene::Find("prop"));
    EXPECT_TRUE(Camera().IsActiveAndEnabled());
}

TEST_F(Commands, TitlesAndSequencesPlayAndRemoveThemselves) {
    Start("prefab 0 lset Stage Title\nlwait\n\nprefab 0 title 第一章 delete\nlwait");
    Frames(30);
    auto& text = *Object(Type::Template).GetTransform("titleText");
    EXPECT_TRUE(text.Get<engine::Text>()->IsVisible());
    EXPECT_THAT(Vec3(engine::ScreenBounds(text).Center(), 0), IsNear(Vec3(568, 319.5f, 0)));
    Frames(70);
    EXPECT_TRUE(script->IsFinish());
    // The word delete removes the template itself once the title has played.
    EXPECT_FALSE(dvn::Stage().GetController(0, Type::Template));

    Start(
        "prefab 0 lset Stage Entrance\nlwait\n\nprefab 0 play delete end\nlwait\n\nprefab 0 lset Stage Image\nlwait\n\n"
        "prefab 0 image Art/one\nlwait");
    Frames(10);
    // A tap cuts the entrance short, and the script goes on to the image.
    Tap();
    Frames(12);
    EXPECT_TRUE(script->IsFinish());
    EXPECT_TRUE(Object(Type::Template).GetNode().GetInChildren<engine::RawImage>()->IsVisible());
}

TEST_F(Commands, TitlesAndSequencesCanPlayAgainAndHoldNobodyWhileHidden) {
    ASSERT_GT(Play("prefab 0 lset Stage Title\nprefab 1 lset Stage Entrance\nwait"), 0);
    for (const std::string text : {"prefab 0 title 第一章\nlwait", "prefab 1 play\nlwait"}) {
        // The first length is the measure for the second run: a sequence has to start from its
        // beginning again. Hidden, it lets the script go on within one frame.
        const int frames = Play(text);
        EXPECT_GT(frames, 30) << text;
        EXPECT_EQ(Play(text), frames) << text;
        EXPECT_EQ(Play("all Prefab visible false\n\n" + text), 1) << text;
        Play("all Prefab visible true");
    }
}

// A performer that does nothing but log the clips it is told to play and the call that restores
// it.
struct Understudy : Performer {
    Understudy() : Performer(Type::Chara) {}
    int ID() const override { return 1; }
    std::string ReplaceUserData(std::string_view text) const override { return std::string(text); }
    void SpringReset(int, bool) override {}
    void SetSpringForceAll(SpringUseFlag, Vec3) override {}
    void SetLipSync(bool) override {}
    void SequencerPlay(const engine::TimelineClip& clip, float, float) override { log += StateDvnName(clip) + " "; }
    Action SaveCharaData() override {
        return {this, [this] { log += "reverted"; }};
    }
    std::string log;
};

TEST_F(Commands, ACharacterTakesASequencesPart) {
    // The sequence moves Part to x 4 within a second and switches it off at 0.9. For the clip with
    // state b and motion c the motion is what gets logged.
    const auto sequencer = Build(R"(<Sequencer duration="1">
        <transform target="Part"><positionKey time="0" value="0 0 0"/><positionKey time="1" value="4 0 0"/></transform>
        <activation target="Part" from="0" to="0.9"/>
        <clip target="Part" start="0" length="0.5" state="a"/><clip target="Part" start="0.5" state="b" motion="c"/>
        <SequencerCharaChange name="Part" baseCharaNo="1" revertChara="true"><Animator name="StandIn"/></SequencerCharaChange>
        <SequencerCharaChange baseCharaNo="5"/></Sequencer>)")
                               ->Get<Sequencer>();
    const auto chara = Node::Create()->Add<Understudy>();
    // The performer sits at index 1 and also returns 1 as its ID, matching baseCharaNo. The null
    // entry, and number 5 for which nobody is given, are accepted.
    sequencer->SetDvnDeta({nullptr, chara});
    sequencer->Play();
    Frames(35);
    EXPECT_FALSE(sequencer->IsPlaying());
    EXPECT_FALSE(sequencer->GetNode().FindDeep("StandIn"));
    EXPECT_THAT(chara->GetPosition(), IsNear(Vec3(4, 0, 0)));
    EXPECT_FALSE(chara->IsActiveAndEnabled());

    // Stopping leaves the performer as the sequence left it, switched off. Only destroying the
    // sequencer restores it.
    sequencer->GetNode().DestroyNow();
    EXPECT_EQ(chara->log, "a c reverted");
    EXPECT_TRUE(chara->IsActiveAndEnabled());
}

TEST_F(Commands, TheOrbitViewerKeepsOutOfItsForbiddenYaw) {
    std::string viewer;
    dvn::SharedData().ViewerAction = {engine::Owner::Forever(), [&](bool on) { viewer += on ? "+" : "-"; }};
    Start(
        "camera 0 init\npos 0,0,-3\n\ncamera 0 c_view 0,0,0 rightMinmax 30,330\nstorage\nwait event\n\n"
        "#storage Camera 0 CONTROLLER_VIEWER");
    Frames();
    // Three units of drag turn the camera one degree, so 160 would make 53, but the yaw stops at
    // 30.
    Drag({20, 0}, 8);
    EXPECT_NEAR(Camera().GetNode().EulerAngles().y, 30, 0.01f);
    // One step of 70 degrees, across 0.
    Drag({-210, 0}, 2);
    // From 30 the step leads to -40, which is 320 and lies in the forbidden range, so the yaw is
    // set to its far edge.
    EXPECT_NEAR(Camera().GetNode().EulerAngles().y, 330, 0.01f);
    EXPECT_NEAR(glm::length(Camera().GetPosition()), 3, 0.001f);

    engine::Input::PostWheel(3);
    Frames(5);
    EXPECT_LT(Camera().Fov(), 30);

    // Ends the wait for an event. The storage command that follows takes the viewer away, which
    // logs the minus.
    script->VariableData()->EventWait = false;
    Frames(3);
    EXPECT_TRUE(script->IsFinish());
    EXPECT_EQ(viewer, "+-");
}

TEST_F(Commands, AnOrbitViewerThatReplacesAnotherKeepsItsButton) {
    std::string viewer;
    dvn::SharedData().ViewerAction = {engine::Owner::Forever(), [&](bool on) { viewer += on ? "+" : "-"; }};
    Start("camera 0 c_view 0,0,0\n\ncamera 0 c_view 0,1,0\n\nwait event");
    Frames(5);
    // Taking the first viewer down must not switch the button off after the second has switched it
    // on, so there is a single plus.
    EXPECT_EQ(viewer, "+");
    dvn::Scripts().Remove();
    EXPECT_EQ(viewer, "+-");
}

TEST_F(Commands, TheOrbitViewerPansInsideItsBox) {
    // A drag to the upper right, of which only the way to the right has room for long.
    const std::pair<const char*, bool> cases[]{{"slip true", true}, {"slip false", false}};
    for (const auto& [key, slides] : cases) {
        dvn::Scripts().Remove();
        Start(Format("camera 0 init\npos 0,1,-3\n\ncamera 0 c_view 0,1,0 range 1,0.3,1 {0}", key));
        Frames();
        Drag({20, 20}, 12, engine::MouseButton::Right);
        const Vec3 at = Camera().GetPosition();
        // With slip each axis stops at its own limit: y at 1 + 0.3 while x goes on to 1. Without
        // it the whole movement ends where y does, so x and y have moved equally far, at most 0.3.
        if (slides)
            EXPECT_THAT(at, IsNear(Vec3(1, 1.3f, -3)));
        else
            EXPECT_TRUE(at.x > 0.1f && at.x <= 0.3f && std::abs(at.y - 1 - at.x) < 0.001f) << at.x;
    }
}

TEST_F(Commands, TheOrbitViewerObeysWallsLimitsAndTheScreen) {
    Play("prefab 0 wset Prop -\npos 0,0,-2\nlayer Wall\nlwait");
    Start(
        "camera 0 init\npos 0,0,-5\n\ncamera 0 c_view 0,0,0 wall true upMinmax 80,110\n- isFov false fov 4,6 "
        "operation ENABLE");
    Frames(2);
    // The cube stands at z -2 and reaches half a unit to each side. The camera is drawn in from -5
    // to the face at -2.5, and goes back once the cube is gone.
    EXPECT_THAT(Camera().GetPosition(), IsNear(Vec3(0, 0, -2.5f)));
    Play("prefab 0 remove\nwait frame");
    EXPECT_THAT(Camera().GetPosition(), IsNear(Vec3(0, 0, -5)));

    // While the free camera is on, the orbit viewer has to ignore drags.
    dvn::SharedData().Viewer = true;
    Drag({0, -20}, 8);
    EXPECT_THAT(Camera().GetPosition(), IsNear(Vec3(0, 0, -5)));
    dvn::SharedData().Viewer = false;
    Drag({0, -20}, 8);
    // The upper limits count from 90 as level, so 110 allows a pitch of 20.
    EXPECT_NEAR(Camera().GetNode().EulerAngles().x, 20, 0.01f);

    engine::Input::PostWheel(-1);
    Frames(5);
    // With isFov false the wheel changes the distance, from 5 to the lower limit 4, and leaves the
    // field of view alone.
    EXPECT_NEAR(glm::length(Camera().GetPosition()), 4, 0.001f);
    EXPECT_EQ(Camera().Fov(), 30);
}

TEST_F(Commands, DragsTurnAnObjectWithinItsCone) {
    Start("bg 0 c_rotate 10");
    Frames();
    Drag({60, 0}, 8);
    // The cone is approached but not passed, though the drag covers 480 units.
    EXPECT_THAT(Bg().EulerAngles.y, testing::AllOf(testing::Gt(8), testing::Lt(10)));
}

TEST_F(Commands, TapsFindWhatLiesUnderThem) {
    Play("camera 0 init\npos 0,0,-3\nprefab 1 wset Prop -\nlwait");
    std::vector<bool> hits;
    // Counting just Began gives one entry for a tap. The third tap comes after RemoveClick and
    // adds none.
    const int handler = dvn::Stage().AddClick({script.Get(), [&](const dvn::TouchEventData& event) {
                                                   if (event.Desc.State == dvn::TouchEventData::State::Began)
                                                       hits.push_back(!!event.GetClick<TemplateController>());
                                               }});
    Tap({568, 320});
    Tap({10, 10});
    dvn::Stage().RemoveClick(handler);
    Tap({568, 320});
    EXPECT_THAT(hits, testing::ElementsAre(true, false));
}

TEST_F(Commands, SoundFadesAndTheScreenCovers) {
    Start("sound Bgm\nfade 1 1 0\nscreen loading true\ncache 0\ndownload Sound Voice none\nlwait");
    Frames(15);
    EXPECT_NEAR(Kp::SoundManager::Instance()->GetAudioSources(Kp::SoundManager::Type::Bgm)->volume, 0.5f, 0.04f);
    EXPECT_TRUE(NowLoading::Instance()->IsOpen());
    EXPECT_TRUE(StepUntil([&] { return script->IsFinish(); }));

    int faded = 0;
    // The fade out replaces the fade in, whose action must not run: 1 means the second alone was
    // called, while 10 or 11 would betray the first. It comes after 0.49 seconds, between frames
    // 14 and 19.
    dvn::Utility::FadeIn({script.Get(), [&] { faded += 10; }}, 9);
    dvn::Utility::FadeOut({script.Get(), [&] { ++faded; }}, 0.49f);
    Frames(14);
    EXPECT_EQ(faded, 0);
    Frames(5);
    EXPECT_EQ(faded, 1);
    EXPECT_EQ(Object(Type::Screen).GetColor().a, 1);
}

}  // namespace
