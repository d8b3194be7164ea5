/*
 * Tests the parts that touch the outside world: requests, input, sound and the window. Requests go
 * to a small server that the fixture runs on a thread of its own, input is posted as raw events
 * and read back as touches, and sound is checked both on the game clock and in what the mixer
 * really puts out. For the window, the end of the file replaces an SDL function so that creating a
 * context can be made to fail.
 */
#include <SDL_events.h>
#include <SDL_mixer.h>
#include <SDL_video.h>
#include <dlfcn.h>
#include <httplib.h>

#include <thread>

#include "engine/audio/audio.h"
#include "engine/platform/http.h"
#include "engine/platform/input.h"
#include "engine/platform/window.h"
#include "tests/engine/sample_sound.h"
#include "tests/support/engine_test.h"

using namespace engine;
using Outcome = HttpResponse::Outcome;

namespace {

class Requests : public EngineTest {
protected:
    Requests() {
        server.Post("/echo", [](const httplib::Request& request, httplib::Response& response) {
            response.set_header("STATUS", request.get_header_value("Ask"));
            response.set_content(request.body, "application/octet-stream");
        });
        // Holds the request open until the fixture is torn down, so that a timeout or a
        // cancellation can be seen.
        server.Get("/stall", [this](const auto&, auto&) { released.wait(false); });
        // Closes each connection after one answer, so no idle connection keeps a server thread
        // busy.
        server.set_keep_alive_max_count(1);
        // The port is bound before the thread starts, so the address is known and cannot collide
        // with one in use.
        base = Format("http://127.0.0.1:{0}", server.bind_to_any_port("127.0.0.1"));
        thread = std::thread([this] { server.listen_after_bind(); });
        while (!server.is_running()) std::this_thread::yield();
    }
    ~Requests() override {
        // The stalled handlers must be let go before the join, or the server's thread would wait
        // for them forever.
        released = true;
        released.notify_all();
        server.stop();
        thread.join();
    }

    httplib::Server server;
    std::thread thread;
    std::atomic<bool> released = false;
    std::string base;
};

TEST_F(Requests, AnswersArriveInALaterFrameAndOnlyForLivingOwners) {
    // The zero byte in the middle shows that bodies are not treated as C strings in either
    // direction.
    const Bytes body("a\0b", 3);
    std::optional<HttpResponse> answer;
    auto gone = Node::Create();
    Http::Send({base + "/echo", body, {{"Ask", "yes"}}}, {Owner::Forever(), [&](const auto& r) { answer = r; }});
    Http::Send({base + "/echo", body}, {gone, [] { FAIL() << "the owner is gone"; }});
    // Waits for the answers to come in but does not hand them out: that is left to the next frame,
    // so the answer must still be unset.
    Http::Settle(std::chrono::seconds(20));
    EXPECT_FALSE(answer);

    // The owner dies after its answer has arrived and before it is delivered, the narrowest moment
    // for the callback to be dropped.
    gone->DestroyNow();
    Frames();
    ASSERT_TRUE(answer);
    EXPECT_EQ(answer->statusLine, "HTTP/1.1 200 OK");
    // The server sent this header as "STATUS"; its name is found regardless of case.
    EXPECT_EQ(answer->Header("status"), "yes");
    EXPECT_EQ(answer->body, body);
    EXPECT_EQ(answer->error, "");
}

TEST_F(Requests, FailuresSayWhatHappened) {
    // The three fail differently: the server has no such page, the scheme is not one for the web,
    // and the 8 bytes echoed exceed the limit of 3.
    const auto missing = Http::Send({base + "/missing"}), file = Http::Send({"file:///etc/passwd"}),
               large = Http::Send({.url = base + "/echo", .body = "too long", .maxResponseBytes = 3});
    ASSERT_TRUE(StepUntil([&] { return missing->IsDone() && file->IsDone() && large->IsDone(); }));
    EXPECT_EQ(missing->response.error, "HTTP status 404");
    EXPECT_EQ(file->response.outcome, Outcome::Failed);
    EXPECT_EQ(large->response.outcome, Outcome::Failed);

    const auto stalled = Http::Send({.url = base + "/stall", .timeoutSeconds = 1});
    Http::Send({base + "/stall"}, {Owner::Forever(), [] { FAIL() << "it was cancelled"; }})->Cancel();
    // At 30 frames a second the timeout of one second falls between the two checks, at 29 and 31
    // frames.
    Frames(29);
    EXPECT_FALSE(stalled->IsDone());
    Frames(2);
    EXPECT_EQ(stalled->response.outcome, Outcome::TimedOut);
}

class Gestures : public EngineTest {
protected:
    /// Each frame's touches as "<phase letter><x>".
    static std::string Record(int frames) {
        std::string seen;
        // The bar is added after each frame, so frames without touches still show: "B10|E12||" is
        // a touch in the first two of three frames.
        for (; frames > 0; --frames, seen += "|") {
            Frames();
            for (const auto& touch : Input::Touches())
                seen += Format("{0}{1}", EnumName(touch.phase)[0], touch.position.x);
        }
        return seen;
    }
};

TEST_F(Gestures, AQuickClickStillSpansTwoFrames) {
    Input::PostPointerMove({10, 0});
    // Press and release arrive within one frame. They are spread over two, since a game that looks
    // once per frame would otherwise miss the click.
    Input::PostButton(MouseButton::Left, true);
    Input::PostPointerMove({12, 0});
    Input::PostButton(MouseButton::Left, false);
    EXPECT_EQ(Record(3), "B10|E12||");
}

TEST_F(Gestures, TheWheelPinchesAndTheRightButtonDragsTwoFingers) {
    Input::PostPointerMove({500, 0});
    Input::PostWheel(1);
    // The wheel is played as two fingers 2000 to either side of the pointer at 500, and one notch
    // moves each by 12. They rest for two frames before they lift, in case more notches follow.
    EXPECT_EQ(Record(7), "|B-1500B2500|M-1512M2512|S-1512S2512|S-1512S2512|E-1512E2512||");

    Input::PostButton(MouseButton::Right, true);
    Input::PostPointerMove({510, 0});
    // The fingers of a drag keep 40 to either side of the pointer. The press is shown at its old
    // place, 500, and the move to 510 follows a frame later.
    EXPECT_EQ(Record(2), "B460B540|M470M550|");
    EXPECT_FALSE(Input::IsPointerHeld());
    Input::PostCancel();
    EXPECT_EQ(Record(2), "C470C550||");
}

TEST_F(Gestures, DragsAndPinchesLiftBeforeEachOther) {
    Input::PostPointerMove({500, 0});
    Input::PostWheel(-100);
    // A hundred notches inwards take 1200 from the 2000, which leaves the fingers 800 to either
    // side of 500.
    EXPECT_EQ(Record(3), "|B-1500B2500|M-300M1300|");
    Input::PostButton(MouseButton::Right, true);
    Input::PostPointerMove({600, 0});
    // The pinch has to end before the drag begins, so that the game never sees four fingers. The
    // wheel turned during a drag waits in the same way below.
    EXPECT_EQ(Record(3), "E-300E1300|B460B540|M560M640|");

    Input::PostWheel(1);
    Frames();
    Input::PostButton(MouseButton::Right, false);
    EXPECT_EQ(Record(2), "E560E640|B-1400B2600|");
}

using Sounds = EngineTest;

TEST_F(Sounds, EndOnTheGameClockAndOutliveTheirPack) {
    auto source = Node::Create()->Add<AudioSource>();
    // The test lets go of the pack at once and keeps only the clip.
    source->clip = MakePack({{"a.wav", Wave(4000)}})->Load<AudioClip>("a");
    EXPECT_NEAR(source->clip->Length(), 0.5f, 0.01f);
    source->Play();
    Frames(10);
    EXPECT_NEAR(source->Position(), 10 / 30.f, 0.05f);
    // Starts at 0.33 seconds and lasts until 0.83. After 20 frames, at 0.67, the clip itself is
    // over but this one is not; after 30 both are.
    source->PlayOneShot(source->clip);
    Frames(10);
    EXPECT_EQ(source->Position(), 0);
    EXPECT_TRUE(source->IsPlaying()) << "the one-shot goes on";
    Frames(10);
    EXPECT_FALSE(source->IsPlaying());

    source->loop = true;
    source->Play();
    Frames(100);
    EXPECT_TRUE(source->IsPlaying());

    ExpectError("test/bad.wav");
    // Two are bare signatures without content. The others would last very long: 1000 samples at 1
    // a second, and 2,500,000 at 4000 a second, which is 625 seconds.
    for (const Bytes& bad : {Bytes("RIFF"), Bytes("OggS"), Wave(1000, 1), Wave(2'500'000, 4000)})
        EXPECT_FALSE(MakePack({{"bad.wav", bad}})->Load<AudioClip>("bad"));
}

TEST_F(Sounds, OneAtTheMixersOwnRateKeepsItsLengthAndLoudness) {
    const auto clip = MakePack({{"a.wav", Wave(22'050, 44'100, 2)}})->Load<AudioClip>("a");
    EXPECT_FLOAT_EQ(clip->Length(), 0.5f);
    for (const float seconds : {0.f, 0.47f}) EXPECT_NEAR(clip->LoudnessAt(seconds), 0.5f, 0.02f) << seconds;
}

TEST_F(Sounds, ALongOneIsWholeAtOnceThoughItIsConvertedInTheBackground) {
    const auto music = [] { return MakePack({{"a.wav", Wave(30 * 8000)}})->Load<AudioClip>("a"); };
    const auto clip = music();
    EXPECT_FLOAT_EQ(clip->Length(), 30);
    // The end is asked for first, when a conversion from front to back may not have got there yet.
    for (const float seconds : {29.9f, 0.99f, 15.f}) EXPECT_NEAR(clip->LoudnessAt(seconds), 0.5f, 0.02f) << seconds;

    auto source = Node::Create()->Add<AudioSource>();
    // A clip just loaded is played, stopped and dropped at once, possibly while its conversion is
    // still running.
    source->clip = music();
    source->Play();
    EXPECT_TRUE(source->IsPlaying());
    source->Stop();
    source->clip = nullptr;
}

/// What the mixer sends to the device.
class Mix {
public:
    Mix() {
        // SDL_mixer keeps one such hook and calls it on the audio thread with the pointer given
        // here. So only one Mix may exist at a time, it must stay where it is, and its values are
        // atomic.
        Mix_SetPostMix([](void* mix, Uint8* bytes, int size) { static_cast<Mix*>(mix)->Hear(bytes, size); }, this);
    }
    ~Mix() { Mix_SetPostMix(nullptr, nullptr); }

    /// Waits for the mixer, which runs on the system's clock. 1 is the loudest.
    bool Reaches(float level) const {
        for (int tries = 0; tries < 5000; ++tries) {
            // Compares a single sample, which works because the test sounds hold a constant level.
            // A level of 0.5 is a sample near 16384.
            if (std::abs(latest_ / 32768.f - level) < 0.01f) return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return false;
    }

    /// The greatest between two neighbouring samples.
    std::atomic<int> jump = 0;

private:
    void Hear(const Uint8* bytes, int size) {
        constexpr int kSpeakers = 2;
        const std::span samples(reinterpret_cast<const Sint16*>(bytes), size / sizeof(Sint16));
        // The samples of both speakers alternate, and one speaker is enough. The last sample is
        // kept between calls, so a jump at the border of two buffers counts as well.
        for (std::size_t i = 0; i < samples.size(); i += kSpeakers) {
            if (const int step = std::abs(samples[i] - latest_); step > jump) jump = step;
            latest_ = samples[i];
        }
    }

    std::atomic<int> latest_ = 0;
};

TEST_F(Sounds, EaseIntoSilenceAndOtherVolumesAndAreNotDoubled) {
    auto source = Node::Create()->Add<AudioSource>();
    const auto clip = MakePack({{"a.wav", Wave(3 * 8000)}})->Load<AudioClip>("a");
    Mix mix;
    source->PlayOneShot(clip);
    // Played twice in the same frame, the clip must be heard once, at 0.5 and not at 1.
    source->PlayOneShot(clip);
    ASSERT_TRUE(mix.Reaches(0.5f));

    // Reset only now, because the start of the sound is itself a jump.
    mix.jump = 0;
    const auto settlesAt = [&](float level) {
        Frames();
        return mix.Reaches(level);
    };
    source->volume = 0.4f;
    // The clip's 0.5 times the volume of 0.4.
    EXPECT_TRUE(settlesAt(0.2f));
    source->mute = true;
    EXPECT_TRUE(settlesAt(0));
    source->mute = false;
    EXPECT_TRUE(settlesAt(0.2f));
    source->Stop();
    EXPECT_FALSE(source->IsPlaying());
    EXPECT_TRUE(mix.Reaches(0));
    // Dropping from 0.5 to 0.2 is a way of about 9830, so steps below 100 spread it over some
    // hundred samples and no click is heard.
    EXPECT_LT(mix.jump, 100);
}

TEST_F(Sounds, GoOnInANewOutputWhenTheirsIsLost) {
    // SDL reserves 1 for its older audio interface, so the first device opened the newer way gets
    // 2.
    constexpr SDL_AudioDeviceID kMixersDevice = 2;
    const auto load = [] { return MakePack({{"a.wav", Wave(8000)}})->Load<AudioClip>("a"); };
    auto music = Node::Create()->Add<AudioSource>(), effects = Node::Create()->Add<AudioSource>();
    music->clip = load();
    music->loop = true;
    music->Play();
    // Pausing makes the device look dead. The loop below can then tell from its status when a new
    // one plays under the same number.
    SDL_PauseAudioDevice(kMixersDevice, 1);
    SDL_Event loss{.adevice = {.type = SDL_AUDIODEVICEREMOVED, .which = kMixersDevice}};
    SDL_PushEvent(&loss);

    // The game plays on meanwhile.
    effects->mute = true;
    for (int tries = 0; SDL_GetAudioDeviceStatus(kMixersDevice) != SDL_AUDIO_PLAYING && tries < 5000; ++tries) {
        effects->PlayOneShot(load());
        Frames();
        if (tries % 10 == 0) effects->Stop();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    effects->Stop();
    Frames(2);
    // The looping music is heard again at its full level; the effects are muted and add nothing.
    EXPECT_TRUE(Mix().Reaches(0.5f));
}

constexpr char kWithoutCard[] = "LIBGL_ALWAYS_SOFTWARE";
bool isCardTooOld = false;

TEST(Window, OpensWithoutACardThatIsTooOld) {
    // The variable may be set on the machine that runs the test, so it is compared with its former
    // state.
    const bool wanted = std::getenv(kWithoutCard);
    isCardTooOld = true;
    // The replaced function below refuses a context until the variable is set, so opening succeeds
    // only if the window falls back to software drawing and tries again.
    EXPECT_NO_THROW(Window::Open({.offscreen = true}));
    isCardTooOld = false;
    EXPECT_EQ(std::getenv(kWithoutCard) != nullptr, wanted) << "the programs that the game starts may use the card";
}

}  // namespace

/// Takes the place of SDL's own.
SDL_GLContext SDL_GL_CreateContext(SDL_Window* window) {
    // The program's own definition is found before the one in the shared library, and RTLD_NEXT
    // looks up the one behind it. It has to stand outside the unnamed namespace to be visible to
    // the linker.
    static const auto create =
        reinterpret_cast<decltype(&SDL_GL_CreateContext)>(dlsym(RTLD_NEXT, "SDL_GL_CreateContext"));
    return isCardTooOld && !std::getenv(kWithoutCard) ? nullptr : create(window);
}
