// The newest command owns what it moves.

#include "engine/animation/animator.h"
#include "kp/sound_manager.h"
#include "stage/controller/camera_controller.h"
#include "stage/controller/chara_controller.h"
#include "stage/controller/layers.h"
#include "stage/controller/sequencer.h"
#include "tests/stage/stage_test.h"
#include "tools/drive/sample_packs.h"

namespace {

using namespace orsol::controller;
using dvn::Type;
using Sound = Kp::SoundManager;

// Takes whatever controller fills slot 0 of the given kind and uses it unchecked, as Alpha() does,
// so that slot must be filled before a case reads it. The position is read from the node itself,
// so an offset laid over a move, such as a shake, shows up here as well.
float X(Type type) { return dvn::Stage().GetController(0, type)->GetNode().Position().x; }
float Alpha(Type type) { return dvn::Stage().GetController(0, type)->GetColor().a; }
// The level the audio source plays at, with both the player's option and a running fade worked in.
// It is not the option itself, which SetVolume() sets.
float Volume(Sound::Type channel = Sound::Type::Bgm) { return Sound::Instance()->GetAudioSources(channel)->volume; }
CharaController& Chara() { return *dvn::Stage().GetComponent<CharaController>(0, Type::Chara); }
// Asks for the newest animation state, so a walk that lies beneath a later motion does not count.
// Without an animator the answer is no, which lets the check run while she has no body.
bool Walks() { return Chara().Animator() && Chara().Animator()->NewestState().name == "m_norm_walk"; }

class Moves : public StageTest {
protected:
    Moves() {
        drive::CacheSamplePacks({"Chara/Parts/Hair/hair1", "Chara/Parts/Face/face1", "Chara/Parts/Body/body510",
                                 "Chara/Motion/m_norm_walk.anim", "Chara/Motion/m_standup_idle_1.anim",
                                 "Chara/Motion/m_nod.anim"});
        // The "costume 7 1" commands below find their script under this name. It puts on the same
        // parts as Dress(), so a case that changes her costume ends with the same body as one that
        // does not.
        AddPack("Costume/CostumeData/costume_7_1",
                {{"costume_7_1.txt", "ch $arg0 cset hair1 - face1 - body510 -\n$wait\n"}});
        AddPack("Prop", {{"Prop.xml", "<Layout><MeshRenderer mesh='Cube'/></Layout>"}});
        // With revertChara she is put back where the sequence took her from. A case that borrows
        // her at 0.3 on the way to 3 therefore expects 0.3 afterwards, where one without it would
        // leave her at the place the sequence gave her.
        AddPack("Loan", {{"Loan.xml", R"(<Layout><Sequencer duration="0.5"><Add.SequencerController/>
            <SequencerCharaChange name="Her" revertChara="true"/></Sequencer></Layout>)"}});
        // It has no duration and no clip, just a place. Her x of 3 differs from the origin and
        // from the other targets used along with it, so the result tells which sequence had her
        // last.
        AddPack("Still", {{"Still.xml", R"(<Layout><Sequencer><Add.SequencerController/>
            <SequencerCharaChange name="Her" position="3 0 0"/></Sequencer></Layout>)"}});
        // She is switched on halfway through the one second. Until then the sequence has her but
        // does not show her, which is the span in which a command from outside could disturb her.
        AddPack("Late", {{"Late.xml", R"(<Layout><Sequencer duration="1"><Add.SequencerController/>
            <activation target="Her" from="0.5"/>
            <SequencerCharaChange name="Her" position="3 0 0"/></Sequencer></Layout>)"}});
        // Her activation ends at 0.2 while the sequence runs on to 0.5, so she is already switched
        // off when it finishes. The cases built on "exited" start from that state.
        AddPack("Exit", {{"Exit.xml", R"(<Layout><Sequencer duration="0.5"><Add.SequencerController/>
            <activation target="Her" from="0" to="0.2"/><SequencerCharaChange name="Her"/></Sequencer></Layout>)"}});
        Sound::Instance();
        Frames();
    }
    // Clothes load over several frames, so the script waits for them with lwait before it shows
    // her. This is a void method of its own because gtest's ASSERT macros return from the function
    // they stand in and cannot be used in a constructor.
    void Dress() {
        ASSERT_GT(Play("ch 0 cset hair1 - face1 - body510 -\nlwait\n\nch 0 visible true\n\nwait frame"), 0);
    }
};

TEST_F(Moves, TheNewestCommandOwnsTheChannel) {
    Dress();
    ASSERT_GT(Play("prefab 0 wset Prop -\nlwait"), 0);
    const auto cameraX = [] { return X(Type::Camera); };
    const auto herX = [] { return X(Type::Chara); };
    const auto herAlpha = [] { return Alpha(Type::Chara); };
    // Gives a number rather than a bool so that it fits the same value column and the same
    // EXPECT_NEAR as the places and alphas.
    const auto isThere = [] { return Chara().IsActiveAndEnabled() ? 1.f : 0; };
    const auto screen = [] { return Alpha(Type::Screen); };
    const auto volume = [] { return Volume(); };

    // Each ends after that many frames, with that value.
    struct Case {
        std::string script;
        // A frame is a thirtieth of a second, and the script ends one frame after its last wait. A
        // move of 1 second gives 30 + 1 = 31, one of 0.2 seconds gives 6 + 1 = 7, and waits of 0.2
        // and 1 second in a row give 6 + 30 + 1 = 37.
        int frames;
        // Called after the script has ended, so it sees the state that is left and not the way
        // there.
        std::function<float()> value;
        float expected;
    };
    // There is no "delete" after "play", so prefab 1 is still loaded and still has her in its cast
    // when the commands of the case follow. Cases that must be rid of the sequence write "play
    // delete" instead.
    const std::string kept = "prefab 1 lset Stage Entrance\nlwait\n\nprefab 1 change Chara,0\nplay\nlwait\n\n";
    const std::string exited = "prefab 1 wset Exit -\nlwait\n\nprefab 1 change Chara,0\nplay\nlwait\n\n";
    // Frames and value catch different mistakes. In the first case the older move lasts 9 seconds:
    // if lwait still counted it, the script would need about 271 frames instead of 31, and if it
    // still pulled at the camera, x would not be 2. Where the expected x is 0.3, she has walked
    // for 0.2 seconds and must stay where she was stopped, neither going on to 3 nor jumping home.
    const Case cases[]{
        // An older move neither pulls at the newer one nor speeds it up, and holds nobody.
        {"camera 0 pos 9 0,0,0 9,0,0\n\ncamera 0 pos 1 0,0,0 2,0,0\nlwait", 31, cameraX, 2},
        {"camera 0 pos 9 0,0,0 9,0,0 loop true MOVE\n\ncamera 0 pos 3,0,0\nlwait", 1, cameraX, 3},
        // A looping move leaves nothing behind once it is told to stop.
        {"camera 0 pos 0.2 0,0,0 1,0,0 loop true PINPONG\n\ncamera 0 pos 0.2 0,0,0 1,0,0 stop\nlwait", 7, cameraX, 1},
        {"camera 0 pos 0.2 0,0,0 1,0,0 loop true PINPONG\n\ncamera 0 pos 0.2 0,0,0 1,0,0 loop false\nlwait", 7, cameraX,
         1},
        {"camera 0 pos 9 0,0,0 9,0,0 loop true MOVE\n\ncamera 0 init\npos 0.2 0,0,0 1,0,0\nlwait", 7, cameraX, 1},
        // Shakes are laid over the place, and over each other.
        {"camera 0 pos 1,0,0\nshake 0.4 range 3\n\nwait 0.2\n\ncamera 0 shake 0.4 range 3\nlwait", 19, cameraX, 1},
        {"camera 0 pos 0.5 0,0,0 1,0,0\nshake 0.2 range 3\nwait", 16, cameraX, 1},
        {"camera 0 shake 1 range 3\n\nwait 0.2\n\ncamera 0 pos 0.2 0,0,0 1,0,0\nwait\n\nwait 1", 43, cameraX, 1},
        {"bg 0 pos 1,0,0\nshake 9 range 30\n\nwait 0.2\n\nbg 0 remove\n\nwait 0.2", 13, [] { return X(Type::Bg); }, 1},

        {"ch 0 walk m4 3,0,0\n\nwait 0.2\n\nch 0 walk m4 -1,0,0\nlwait", 27, herX, -1},
        {"ch 0 walk m4 3,0,0\n\nwait 0.5\n\nch 0 pos 0,0,1\n\nwait 0.2", 22, herX, 0},
        {"ch 0 walk m4 3,0,0\n\nwait 0.5\n\nch 0 init\nvisible true\n\nwait 0.2", 22, herX, 0},
        {"ch 0 walk m4 3,0,0\n\nwait 0.5\n\nch 0 costume 7 1\nlwait\n\nch 0 visible true\n\nwait 0.2", 27, herX, 0},
        {"ch 0 walk m4 3,0,0\n\nwait 0.2\n\nch 0 cset hair1 - face1 - body510 -\nlwait\n\nwait 0.5", 25, herX, 0.3f},
        // A part in a sequence, which ends at the origin, or brings her back to where she was.
        {"prefab 1 lset Stage Entrance\nlwait\n\nch 0 walk m4 3,0,0\n\nwait 0.2\n\nprefab 1 change Chara,0\nplay "
         "delete\nlwait\n\nwait 0.5",
         99, herX, 0},
        {"prefab 1 wset Loan -\nlwait\n\nch 0 walk m4 3,0,0\n\nwait 0.2\n\nprefab 1 change Chara,0\nplay "
         "delete\nlwait\n\nwait 0.5",
         40, herX, 0.3f},
        // Also one that only places her.
        {"prefab 1 wset Still -\nlwait\n\nprefab 1 change Chara,0\nplay\nlwait\n\nwait 0.2", 12, herX, 3},
        // Cast, she waits in her place, whatever she was told meanwhile.
        {"prefab 1 lset Stage Entrance\nlwait\n\nprefab 1 change Chara,0\n\nch 0 walk m4 9,0,0\nlwait\n\nwait 0.2", 11,
         herX, 2.2f},
        // Nor does she leave the stage before the run in which she enters late.
        {"prefab 1 wset Late -\nlwait\n\nprefab 1 change Chara,0\n\nch 0 mo m_nod\nlwait\n\nprefab 1 play\nlwait", 66,
         herX, 3},
        // Of several that have cast her, the one that plays has her.
        {"prefab 1 lset Stage Entrance\nprefab 2 wset Still -\nwait\n\nprefab 1 change Chara,0\nprefab 2 change "
         "Chara,0\n\nprefab 1 play\nlwait\n\nwait 0.2",
         84, herX, 0},
        // One that has switched her off, and then is cast with somebody else, or leaves her to another.
        {exited + "ch 0 mo m_nod\nlwait", 20, isThere, 0},
        {exited + "prefab 1 change Chara,1", 20, isThere, 1},
        {exited + "prefab 2 wset Still -\nlwait\n\nprefab 2 change Chara,0\n\nch 0 mo m_nod\nlwait", 55, herX, 3},
        // An older one that is cast anew leaves her to the one that has switched her off.
        {"prefab 2 wset Still -\nlwait\n\nprefab 2 change Chara,0\nplay\nlwait\n\n" + exited +
             "prefab 2 change Chara,1",
         25, isThere, 0},
        // One that is kept lets go of her at its end, until it plays again.
        {kept + "ch 0 walk m4 2,0,0\nlwait", 106, herX, 2},
        {kept + "ch 0 pos 2,0,0\n\nwait 0.2", 84, herX, 2},
        {kept + "ch 0 walk m4 9,0,0\n\nwait 0.2\n\nprefab 1 play\nlwait\n\nwait 0.5", 173, herX, 0},
        {"ch 0 costume 7 1\n\nch 0 fade 1\n\nwait 0.5", 16, herAlpha, 1},

        {"screen fade 1 1\n\nscreen fade 0.2 0\n\nwait 1", 31, screen, 0},
        {"screen fade 1 1\n\nwait 0.2\n\nscreen color 0,0,0,0\n\nwait 1", 37, screen, 0},
        {"screen rdraw 1 0,0,0,0 0,0,0,1\n\nscreen fade 0.2 0\n\nwait 1", 31, screen, 0},
        {"ch 0 fade 1 0\n\nwait 0.2\n\nch 0 visible true\n\nwait 1", 37, herAlpha, 1},
        {"ch 0 fade 0.5 0\ncolor 1,0,0,@\nwait", 16, herAlpha, 0},
        {"screen rdraw 0.5 1,0,0,1 1,0,0,0\n\nscreen color 0,0,0,@\n\nwait 1", 31, screen, 0},
        {"ch 0 costume 7 1\nlwait\n\nch 0 visible true\nfade 0.5 0\n\nch 0 costume 7 1\nlwait\n\nwait 1", 31, herAlpha,
         0},
        {"ch 0 rdraw 1 1,1,1,1 1,0,0,0\n\nch 0 rdraw 0.2 1,0,0,1 1,1,1,1\n\nwait 1", 31, herAlpha, 1},
        {"prefab 0 fade 1 0\n\nwait 0.2\n\nprefab 0 visible true\n\nwait 1", 37, [] { return Alpha(Type::Template); },
         1},
        {"camera 0 fov 1 30 60\n\ncamera 0 fov 0.2 30 40\n\nwait 1", 31,
         [] { return dvn::Stage().MainCamera()->Fov(); }, 40},
        {"sound Bgm\nfade 1 1 0\n\nsound Bgm\nfade 0.2 0 1\n\nwait 1", 31, volume, 1},
    };
    for (const auto& test : cases) {
        const int frames = Play(test.script);
        // One frame of slack allows for rounding when a time is not a whole number of steps. More
        // would hide a command that waits for its forerunner.
        EXPECT_NEAR(frames, test.frames, 1) << test.script;
        EXPECT_NEAR(test.value(), test.expected, 0.1f) << test.script;
        // Holds for the whole table: whatever took her over, the walking motion must have ended
        // together with the walk.
        EXPECT_FALSE(Walks()) << test.script;
        dvn::Stage().Init();
        // Init() clears the stage for the next case, so what the cases take for granted is set up
        // again: she is visible, a prop sits in prefab slot 0, and the screen is black with alpha
        // 0. A case that needs more must bring it in its own script.
        ASSERT_GT(Play("ch 0 visible true\nprefab 0 wset Prop -\nscreen color 0,0,0,0\nwait"), 0);
    }
}

TEST_F(Moves, AModelIsGoneOnceItIsRemovedThoughASequenceHadIt) {
    drive::CacheSamplePacks({"UniqueChara/Unique1"});
    ASSERT_GT(Play("uniq 1 set 1 -\nprefab 1 wset Exit -\nwait\n\nprefab 1 change Unique,1"), 0);
    auto& model = Object(Type::Unique, 1);
    EXPECT_TRUE(model.GetNode().IsActiveSelf());
    // The order matters. The model is removed while the sequence still has it in its cast, and the
    // empty data that follows makes the sequence let go. Giving it back must not switch the
    // removed model on again.
    model.Remove();
    Object(Type::Template, 1).GetComponent<Sequencer>()->SetDvnDeta({});
    EXPECT_FALSE(model.GetNode().IsActiveSelf());
}

TEST_F(Moves, InitAndANewSceneForgetHowItMoved) {
    const auto stage = dvn::DvnManager::Instance();
    // Four ways to start afresh, from clearing the whole stage to resetting one camera. The loop
    // below holds them all to the same result.
    const std::function<void()> resets[]{[&] { stage->Init(); }, [&] { stage->RemoveAll(); },
                                         [&] { stage->SceneChangeInit(); }, [&] { Play("camera 0 init"); }};
    for (const auto& reset : resets) {
        // Leaves as much behind as it can: an easing, an endless loop and a shake that outlasts
        // the test. Ten frames are enough for all three to be under way when the reset comes.
        Start("camera 0 pos 1 0,0,0 0,0,1 ease easeInExpo loop true PINPONG\nshake 9 range 5");
        Frames(10);
        reset();
        Start("camera 0 pos 0.5 0,0,0 2,0,0\nlwait");
        Frames(8);
        // After 8 of 15 frames an even move from 0 to 2 is at about 1. With the easing left over
        // from before it would have hardly started, at about 0.06.
        EXPECT_NEAR(X(Type::Camera), 1, 0.1f);
        // Eight frames are gone and 9 more make 17, just enough for a move of 15. A loop that
        // survived would keep lwait from ending.
        EXPECT_TRUE(StepUntil([&] { return script->IsFinish(); }, 9));
        // Compared exactly, since a shake that is still running would put the camera slightly off
        // its place.
        EXPECT_EQ(X(Type::Camera), 2);
    }
}

TEST_F(Moves, InitGivesHerFirstLookBack) {
    Dress();
    auto& node = Chara().GetNode();
    const auto home = node.Parent();
    const auto tail = Chara().GetTransform("Tail1")->Get<model::SpringBone>();
    // A copy taken before the script changes the drag, as the parameter itself is overwritten.
    const auto drag = tail->parameter.dragForce;
    // The script below ties her tail to this collider. The test never takes it off the background,
    // so a hit count of 0 at the end shows that her init undid the tie.
    Object(Type::Bg).GetNode().Add<model::SpringCollider>()->Radius = 5;
    ASSERT_GT(Play("ch 0 parent Camera 0\nlayer Stage2 true\nactive hair_mesh false\nbone Drag 0.5\n"
                   "springbone Add Tail Bg 0\nvisibleAccessory OFF"),
              0);
    // Checked on a bone deep inside her, which shows that the layer reached her children and that
    // there is something for init to undo.
    EXPECT_EQ(tail->GetNode().Layer(), kStageLayer + 1);

    ASSERT_GT(Play("ch 0 init\n\nwait frame"), 0);
    EXPECT_EQ(node.Parent(), home);
    EXPECT_THAT(node.Position(), IsNear(Vec3(0)));
    EXPECT_EQ(tail->GetNode().Layer(), kStageLayer);
    EXPECT_TRUE(Chara().GetTransform("hair_mesh")->IsActiveSelf());
    EXPECT_EQ(tail->parameter.dragForce, drag);
    EXPECT_EQ(tail->Hit(), 0);
    EXPECT_TRUE(Chara().GetAccessaryFlag(true));
}

TEST_F(Moves, InitTakesPropsAndAccessoriesBackToo) {
    ASSERT_GT(Play("prefab 0 wset Prop -\nacc 0 wset Prop Prop\nprefab 1 lset Stage Image\nwait"), 0);
    const Type types[]{Type::Template, Type::Accessory};
    for (const auto type : types) {
        const auto home = Object(type).GetNode().Parent();
        ASSERT_GT(Play(Format("all {0} parent Chara 0\nlayer Front true\n\nall {0} init",
                              type == Type::Template ? "Prefab" : "Accessory")),
                  0);
        EXPECT_EQ(Object(type).GetNode().Parent(), home);
        EXPECT_EQ(Object(type).GetNode().Layer(), kStageLayer);
    }
    // "all Prefab" reached slot 1 too. That one was loaded onto the Image layer of the stage,
    // whose own layer is the front one, so init has to return an object to where it began and not
    // to one layer for all.
    EXPECT_EQ(Object(Type::Template, 1).GetNode().Layer(), kFrontLayer);
}

TEST_F(Moves, AFadedSoundIsAShareOfThePlayersVolumeAndComesBack) {
    drive::CacheSamplePacks({"Sound/Bgm/BGM001", "Sound/Voice/System/1/talk_3"});
    const auto sound = Sound::Instance();
    sound->SetVolume(Sound::Type::Bgm, 0.4f);
    sound->SetVolume(Sound::Type::Voice, 0.6f);
    sound->PlayBgm("BGM001");
    ASSERT_TRUE(StepUntil([&] { return sound->GetAudioSources(Sound::Type::Bgm)->IsPlaying(); }));

    Start("sound Bgm\nfade 1 1 0\nsound Voice\nfade 0.1 1 0\nwait");
    Frames(15);
    // Half of the one-second fade is over, so the share is 0.5 and the volume 0.4 * 0.5 = 0.2.
    // Once the option is 0.8 the same share gives 0.4, which shows that the fade keeps a share and
    // not a fixed volume.
    EXPECT_NEAR(Volume(), 0.2f, 0.02f);
    // The options may change meanwhile.
    sound->SetVolume(Sound::Type::Bgm, 0.8f);
    Frames();
    EXPECT_NEAR(Volume(), 0.4f, 0.04f);
    ASSERT_TRUE(StepUntil([&] { return script->IsFinish(); }));
    // Volumes are not negative, so a sum of 0 means that both channels are silent.
    EXPECT_EQ(Volume() + Volume(Sound::Type::Voice), 0);

    sound->PlayBgm("BGM001");
    // The fade ended at a share of 0. Playing anew must bring the share back to 1 at once, without
    // a frame in between, and keep the latest option.
    EXPECT_EQ(Volume(), 0.8f);
    Start("msg\nvo System/1/talk_3\na");
    ASSERT_TRUE(StepUntil([&] { return sound->GetAudioSources(Sound::Type::Voice)->IsPlaying(); }));
    EXPECT_EQ(Volume(Sound::Type::Voice), 0.6f);

    // A sound that begins with a fade does not jump to its volume when it arrives.
    Start("sound Bgm BGM001\nfade 1 0 1");
    Frames(10);
    // Ten of 30 frames give a share of a third, so 0.8 / 3 is about 0.27. A jump on arrival would
    // show as 0.8.
    EXPECT_NEAR(Volume(), 0.8f / 3, 0.05f);
}

}  // namespace
