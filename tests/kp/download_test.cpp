/*
 * Exercises pack and file downloads, sound, plain HTTP and web sockets over real loopback
 * connections. DownloadTest answers from a server thread that notes each request, while the test
 * thread starts loads, lets frames pass and then compares the collected results with the noted
 * requests. The two threads share the served files and the request list, both guarded by one lock.
 * Listener is for peers that stay silent or are played by hand, as the web socket test does.
 */
#include <httplib.h>
#include <openssl/sha.h>

#include "engine/assets/pack.h"
#include "engine/platform/files.h"
#include "kp/asset_pack_manager.h"
#include "kp/crypt.h"
#include "kp/http_connection.h"
#include "kp/sound_manager.h"
#include "kp/web_socket_controller.h"
#include "tests/kp/kp_test.h"

using Kp::AssetPackManager;
using testing::ElementsAre;
using Result = Ref<AssetPackManager::Result>;
using Channel = Kp::SoundManager::Type;
using namespace std::string_literals;

namespace {

/// A port on loopback that takes connections, and leaves answering them to the test.
class Listener {
public:
    // Port 0 lets the system pick a free port, which getsockname writes back into where. Since
    // listen is enough for the system to complete a connection, a client connects even if nobody
    // calls Accept, and then waits for an answer.
    Listener() {
        sockaddr_in where{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof where;
        auto* generic = reinterpret_cast<sockaddr*>(&where);
        EXPECT_EQ(bind(socket_, generic, size), 0);
        // The single | runs both calls, and a failure of either makes the result nonzero.
        EXPECT_EQ(listen(socket_, 4) | getsockname(socket_, generic, &size), 0);
        address = Format("127.0.0.1:{0}", ntohs(where.sin_port));
    }
    // Closes only the listening socket. A descriptor from Accept belongs to the caller.
    ~Listener() { close(socket_); }
    int Accept() const { return accept(socket_, nullptr, nullptr); }

    std::string address;

private:
    int socket_ = socket(AF_INET, SOCK_STREAM, 0);
};

/// A resource host on loopback. What it was not given is a 404.
class DownloadTest : public KpTest {
protected:
    DownloadTest() {
        const auto answer = [this](const httplib::Request& request, httplib::Response& response) {
            const std::lock_guard held(lock_);
            // The target includes the query, and a body follows without a separator, so posting
            // "a=1" to /form is noted as "/forma=1". The lookup below uses the path alone, so a
            // version in the query does not matter.
            requests_.push_back(request.target + request.body);
            response.status = files_.contains(request.path) ? 200 : 404;
            if (response.status == 200) response.body = files_[request.path];
            response.set_header("Connection", "close");
        };
        server_.Get(".*", answer).Post(".*", answer).set_keep_alive_max_count(1);
        // Binding before the thread starts makes the port known here. The wait after it ensures
        // that the destructor's stop() meets a running server.
        url = Format("http://127.0.0.1:{0}", server_.bind_to_any_port("127.0.0.1"));
        thread_ = std::thread([this] { server_.listen_after_bind(); });
        while (!server_.is_running()) std::this_thread::yield();
        Kp::Settings::Use(Kp::Settings::Sandbox(url));
    }
    ~DownloadTest() override {
        // stop() makes listen_after_bind return, without which join would wait forever. Joining
        // here, before the members are destroyed, keeps the handler from using a dead lock_ or
        // files_.
        server_.stop();
        thread_.join();
    }

    // May be called while the server runs, so a test can let a path fail first and supply it
    // later.
    void Serve(const std::string& path, Bytes bytes) {
        const std::lock_guard held(lock_);
        files_[path] = std::move(bytes);
    }
    // The asset is named after the last part of the path: "chara/c1" holds "c1.txt". Without a
    // slash, rfind gives npos, and adding 1 wraps to 0, which takes the whole path.
    void ServePack(const std::string& path, const std::string& extension = ".txt", const Bytes& content = "hello") {
        Serve("/assets/Android/" + AssetPackManager::GetFileName(path),
              engine::BuildPack({{path.substr(path.rfind('/') + 1) + extension, content}}));
    }
    std::vector<std::string> Requests() {
        const std::lock_guard held(lock_);
        return requests_;
    }

    // The condition never holds, so the wait runs to its limit. That also leaves time for a
    // callback that must not come.
    static void Settle() {
        (void)StepUntil([] { return false; }, 20);
    }
    AssetPackManager::Loaded Collect() {
        return {scope, [this](Result result) { results.push_back(result); }};
    }

    std::string url;
    engine::Scope scope;
    std::vector<Result> results;
    Handle<AssetPackManager> packs = AssetPackManager::Instance();

private:
    std::mutex lock_;
    std::map<std::string, Bytes> files_;
    std::vector<std::string> requests_;
    httplib::Server server_;
    std::thread thread_;
};

// Plays the program's side of pack loading. A test changes version between loads, and finds a
// retry question stored in question, to be answered, dropped or left open.
struct Host : Kp::AssetPackHost {
    std::string url;
    // Empty means that the version is not known. A download then asks for version=200, as it does
    // when no Host is connected.
    std::optional<int> version = 7;
    Callback<bool> question;

    static std::shared_ptr<Host> At(const std::string& url) {
        auto host = std::make_shared<Host>();
        host->url = url;
        Connect(host);
        return host;
    }
    std::string ResourceURL() override { return url + "/assets/Android/"; }
    std::string ResourceBaseURL() override { return url + "/"; }
    std::optional<int> FileVersion(const std::string&) override { return version; }
    void AskRetry(const std::string&, const std::string&, Callback<bool> answer) override { question = answer; }
};

// Paths differing only in case name the same pack. Two loads count as two users, so the first
// Dispose leaves it usable, while the second removes it even for those still holding the Result.
TEST_F(DownloadTest, UsersShareOneDownloadUntilTheLastLetsGo) {
    ServePack("chara/c1");
    packs->Load("Chara/C1", Collect());
    packs->Load("chara/c1", Collect());
    Settle();
    ASSERT_EQ(results.size(), 2u);
    EXPECT_EQ(results[0], results[1]);
    EXPECT_THAT(Requests(), ElementsAre("/assets/Android/chara/chara_c1?version=200"));
    packs->Dispose("Chara/C1");
    EXPECT_EQ(results[0]->LoadMainObject<engine::TextAsset>()->bytes, "hello");
    packs->Dispose("Chara/C1");
    EXPECT_FALSE(packs->GetResult("chara/c1"));
    EXPECT_FALSE(results[0]->LoadMainObject<engine::TextAsset>());
}

TEST_F(DownloadTest, TheCacheServesAPackUntilItsVersionIsKnownToHaveChanged) {
    const auto host = Host::At(url);
    ServePack("a");
    // AllDispose empties memory after each round, so a repeat has to come from the cache. Rounds
    // one and four download, while the second 7 and both unknown versions use the copy at hand.
    for (const auto& version : std::initializer_list<std::optional<int>>{7, 7, {}, 8, {}}) {
        host->version = version;
        packs->Load("a", Collect());
        Settle();
        EXPECT_TRUE(results.back()->LoadMainObject<engine::TextAsset>());
        packs->AllDispose();
    }
    EXPECT_THAT(Requests(), ElementsAre("/assets/Android/a?version=7", "/assets/Android/a?version=8"));
}

TEST_F(DownloadTest, ASceneChangeDropsOnlyTheLoadsThatWaitAtThatMoment) {
    for (const auto* path : {"kept", "running", "waiting"}) ServePack(path);
    packs->Load("kept");
    // Set while the pack is still loading, this exempts it from the AllDispose below.
    packs->GetResult("kept")->IsDispose = false;
    Settle();
    packs->Load("running", Collect());
    for (int user = 0; user < 2; ++user)
        packs->Load("waiting", {scope, [] { ADD_FAILURE() << "a dropped load called back"; }});
    // "running" has started and still calls back. The two loads of "waiting" are dropped silently,
    // yet the same path can be loaded again at once, which gives the second result.
    packs->AllDispose();
    packs->Load("waiting", Collect());
    Settle();
    ASSERT_EQ(results.size(), 2u);
    for (const auto& result : results) EXPECT_TRUE(result->LoadMainObject<engine::TextAsset>());
    EXPECT_TRUE(packs->GetResult("kept")->IsDone);
}

TEST_F(DownloadTest, AKeptPackGivesWayOnceItsVersionIsKnownToHaveChanged) {
    const auto host = Host::At(url);
    ServePack("a");
    // The first round has no version and fetches 200, which the known 7 then replaces. The next
    // two rounds reuse that pack, so results 1 and 3 are the same object, until 8 replaces it.
    for (const auto& version : std::initializer_list<std::optional<int>>{{}, 7, 7, {}, 8}) {
        host->version = version;
        packs->Load("a", Collect());
        Settle();
        EXPECT_TRUE(results.back()->LoadMainObject<engine::TextAsset>());
        results.back()->IsDispose = false;
        packs->AllDispose();
    }
    EXPECT_EQ(results[1], results[3]);
    EXPECT_THAT(Requests(), ElementsAre("/assets/Android/a?version=200", "/assets/Android/a?version=7",
                                        "/assets/Android/a?version=8"));
}

TEST_F(DownloadTest, ARetryIsOfferedEvenAfterTheSlotWasFreedAndClearsTheError) {
    const auto host = Host::At(url);
    // No log message may contain the server's address, even though this download fails.
    Log::Listen({scope, [](engine::LogLevel, const std::string& message) {
                     EXPECT_THAT(message, testing::Not(testing::HasSubstr("127.0.0.1")));
                 }});
    packs->Load("late", Collect(), true);
    packs->AllDispose();
    // This load comes before the failure is known, so somebody waits for the pack again and the
    // question is asked. Both callbacks then get the retried result.
    packs->Load("late", Collect(), true);
    Settle();
    ASSERT_TRUE(host->question);
    EXPECT_FALSE(packs->GetResult("late")->IsDone);
    ServePack("late");
    host->question(true);
    Settle();
    ASSERT_EQ(results.size(), 2u);
    EXPECT_EQ(results[0]->Error, "");
    EXPECT_TRUE(results[0]->LoadMainObject<engine::TextAsset>());
}

TEST_F(DownloadTest, GivingUpDropsEverythingButLaterLoadsWork) {
    const auto host = Host::At(url);
    ServePack("next");
    packs->Load("absent", Collect(), true);
    packs->Load("next", Collect());
    Settle();
    // Refusing also drops "next", which was only waiting its turn, and neither load calls back.
    host->question(false);
    Settle();
    EXPECT_TRUE(results.empty());
    packs->Load("next", Collect());
    Settle();
    EXPECT_EQ(results.size(), 1u);
}

TEST_F(DownloadTest, ARetryQuestionThatIsLostIsAskedAgainUntilThePackComes) {
    const auto host = Host::At(url);
    packs->Load("late", Collect(), true);
    Settle();
    // Losing the callback unanswered must not block the queue: the question comes up again.
    host->question = nullptr;
    Settle();
    EXPECT_TRUE(host->question);
    EXPECT_TRUE(results.empty());

    packs->AllDispose();
    ServePack("late");
    packs->Load("late", Collect(), true);
    // Here the lost question leads to another attempt, which finds the pack. Index 1 is the second
    // load's result, so both callbacks have run.
    host->question = nullptr;
    Settle();
    EXPECT_TRUE(results.at(1)->LoadMainObject<engine::TextAsset>());
}

TEST_F(DownloadTest, AFailedDownloadOfALeftSceneAsksNoMore) {
    const auto host = Host::At(url);
    // The scene is left either before the failure is known or with the question already open. In
    // both cases nothing more is asked and the slot is free.
    for (const bool asked : {false, true}) {
        packs->Load("late", Collect(), true);
        if (asked) Settle();
        EXPECT_EQ(bool(host->question), asked);
        packs->AllDispose();
        host->question = nullptr;
        Settle();
        EXPECT_FALSE(host->question);
        EXPECT_FALSE(packs->GetResult("late"));
    }
    packs->Load("late", Collect(), true);
    Settle();
    EXPECT_TRUE(host->question) << "somebody waits for it again";
}

TEST_F(DownloadTest, EachStalledDownloadTimesOutAfterThirtySecondsOfItsOwn) {
    const Listener silent;
    const auto host = Host::At("http://" + silent.address);
    packs->Load("pack", Collect());
    packs->WebDataLoad("file", Collect());
    // At 30 frames a second the checks fall at 29, 31, 59 and 61 seconds. The second download
    // starts only when the first has timed out, so it ends after 60. With a common clock both
    // would have ended by 31.
    for (const auto& [seconds, ended] : {std::pair{29, 0u}, {2, 1u}, {28, 1u}, {2, 2u}}) {
        Frames(seconds * 30);
        ASSERT_EQ(results.size(), ended);
    }
    for (const auto& result : results) EXPECT_EQ(result->Error, "timeout");
}

TEST_F(DownloadTest, FailuresAndUnsafePathsCallBackWithAnError) {
    Serve("/assets/Android/junk", "no pack");
    for (const auto* path : {"junk", "absent"}) packs->Load(path, Collect());
    for (const auto& path : {""s, "/etc/hostname"s, "a/../../b"s, "a\0b"s}) {
        packs->Load(path, Collect());
        // The altered name keeps the web load from sharing a slot with the pack load. Four paths
        // loaded both ways plus the two above make ten results, but only those two reach the
        // server.
        packs->WebDataLoad(path.empty() ? ".." : path + "2", Collect(), true);
    }
    Settle();
    ASSERT_EQ(results.size(), 10u);
    for (const auto& result : results) EXPECT_NE(result->Error, "");
    EXPECT_EQ(Requests().size(), 2u);
}

TEST_F(DownloadTest, AWebFileIsServedFromItsLocalCopy) {
    Serve("/thumbnails/a.jpeg", "body");
    // The second visit follows AllDispose, so only the local copy can answer it without a second
    // request.
    for (int visit = 0; visit < 2; ++visit) {
        packs->WebDataLoad("thumbnails/a.jpeg?ver=2", Collect(), true);
        Settle();
        EXPECT_EQ(results.at(visit)->GetBinary(), "body");
        EXPECT_FALSE(results.at(visit)->GetTexture());
        packs->AllDispose();
    }
    EXPECT_THAT(Requests(), ElementsAre("/thumbnails/a.jpeg?ver=2"));
}

class SoundTest : public DownloadTest {
protected:
    // The s suffix keeps the header's zero bytes, at the first of which a plain literal would end.
    // The samples are 0x80, the midpoint of unsigned 8-bit sound, and so silent.
    SoundTest() {
        // Four seconds of 8-bit mono at 8 kHz.
        const auto wave =
            "RIFF\x24\x7d\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x40\x1f\0\0\x40\x1f\0\0\1\0\x08\0data\0\x7d\0\0"s +
            Bytes(32'000, '\x80');
        for (const auto* path : {"sound/bgm/a", "sound/bgm/b", "sound/se/click"}) ServePack(path, ".wav", wave);
    }
    Handle<Kp::SoundManager> sound = Kp::SoundManager::Instance();
    // Must stay below sound, since members are initialised in the order of their declaration.
    Handle<engine::AudioSource> music = sound->GetAudioSources(Channel::Bgm);
};

TEST_F(SoundTest, MusicIsNotRestartedAndTheLastRequestWins) {
    sound->PlayBgm("a");
    Settle();
    const float position = music->Position();
    sound->PlayBgm("b");
    // "a" is already playing, so asking for it again only overrides "b". A restart would set the
    // position back to zero and miss the margin checked below.
    sound->PlayBgm("a");
    Settle();
    EXPECT_EQ(sound->NowSoundName(Channel::Bgm), "Sound/Bgm/a");
    EXPECT_GT(music->Position(), position + 0.5f);

    sound->SetAudioSourceVolume(Channel::Bgm, 0);
    sound->PlayBgm("b");
    // Set while "b" is still loading, this volume must hold once it plays. The pack itself is
    // released by then.
    sound->SetVolume(Channel::Bgm, 0.3f);
    Settle();
    EXPECT_EQ(sound->NowSoundName(Channel::Bgm), "Sound/Bgm/b");
    EXPECT_EQ(music->volume, 0.3f);
    EXPECT_FALSE(packs->GetResult("Sound/Bgm/b"));
}

TEST_F(SoundTest, WhileMutedOnlyMusicIsLoaded) {
    Frames();
    sound->Mute(true);
    sound->PlaySE("click");
    sound->PlayVoice(1, "hello");
    sound->PlayBgm("a");
    Settle();
    // The one request is for the music, which plays on silently. The effect and the voice are not
    // even fetched.
    EXPECT_EQ(Requests().size(), 1u);
    EXPECT_TRUE(music->IsPlaying() && music->mute);
}

TEST_F(DownloadTest, APlainConnectionEndsWithExactlyOneCallback) {
    Serve("/form", "ok");
    std::vector<std::string> ends;
    Kp::HttpConnection connection;
    connection.onComplete = {scope, [&](const engine::HttpResponse& response) { ends.push_back(response.body); }};
    connection.onError = {scope, [&] { ends.push_back("error"); }};
    connection.onTimeout = {scope, [&] { ends.push_back("timeout"); }};
    connection.onCancel = {scope, [&] { ends.push_back("cancel"); }};
    const auto run = [&](Routine routine) {
        engine::RoutineRunner::StartNow(scope, std::move(routine));
        Settle();
    };
    run(connection.StartGetConnection(url + "/form", {{"a", "x y"}, {"b", "1"}}));
    run(connection.StartPostConnection(url + "/form", {{"a", "é"}}));
    run(connection.StartGetConnection(url + "/absent"));
    EXPECT_THAT(Requests(), ElementsAre("/form?a=x+y&b=1", "/forma=%C3%A9", "/absent"));

    const Listener silent;
    // The limit is one second, and 40 frames at 30 a second last about 1.3.
    engine::RoutineRunner::StartNow(scope, connection.StartGetConnection("http://" + silent.address, {}, 1));
    Frames(40);
    // Stepped by hand to fix the order: the first step starts the request, and the step after
    // ConnectCancel reports the cancellation.
    auto cancelled = connection.StartGetConnection("http://" + silent.address);
    cancelled.Step();
    connection.ConnectCancel();
    cancelled.Step();
    EXPECT_THAT(ends, ElementsAre("ok", "ok", "error", "timeout", "cancel"));
}

/// The server's side of one web socket, played step by step.
class WebSocketTest : public EngineTest {
protected:
    void Connect(const std::string& address) {
        client.Connect(address, {scope_, [this] { events.push_back("open"); }},
                       {scope_, [this](const std::string& text) { events.push_back(text); }},
                       {scope_, [this] { events.push_back("close"); }});
    }
    // Call after Connect, as accept and read both block, and no UpdateCheck runs meanwhile. The
    // reply proves the handshake: the 24 characters after the 19 of the header name, joined with
    // the protocol's fixed GUID, are hashed with SHA-1 and sent back as Base64.
    void Accept() {
        peer = listener.Accept();
        const auto request = Receive();
        const auto key =
            request.substr(request.find("Sec-WebSocket-Key: ") + 19, 24) + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
        unsigned char digest[SHA_DIGEST_LENGTH];
        SHA1(reinterpret_cast<const unsigned char*>(key.data()), key.size(), digest);
        Send("HTTP/1.1 101 OK\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Accept: " +
             Kp::ToBase64(Bytes(digest, std::end(digest))) + "\r\n\r\n");
    }
    void Send(const Bytes& bytes) { EXPECT_GT(write(peer, bytes.data(), bytes.size()), 0); }
    // Makes a single read, which blocks until something arrives and returns at most 4096 bytes.
    Bytes Receive() {
        Bytes bytes(4096, '\0');
        bytes.resize(read(peer, bytes.data(), bytes.size()));
        return bytes;
    }
    // UpdateCheck delivers the events on this thread. After 10,000 tries of a millisecond, about
    // ten seconds, the wait ends without failing, and the caller's checks show what is absent.
    void AwaitEvents(std::size_t count) {
        for (int tries = 0; tries < 10'000 && events.size() < count; ++tries, usleep(1000)) client.UpdateCheck();
    }

    Listener listener;
    int peer = -1;
    std::vector<std::string> events;
    Kp::WebSocketController client;

private:
    engine::Scope scope_;
};

TEST_F(WebSocketTest, EventsArriveInOrderAndABadAddressReportsAsClosed) {
    client.Send("before connecting");
    Connect("ws://" + listener.address);
    Accept();
    // Three text frames in one write: "hi", an empty one that brings no event, and "yo".
    Send("\x81\x02hi\x81\x00\x81\x02yo"s);
    AwaitEvents(3);
    EXPECT_TRUE(client.IsConnect());
    client.Send("abc");
    // 0x81 marks a complete text frame, and 0x83 is the mask bit 0x80 plus the length 3 of "abc".
    // The text sent before connecting must not turn up here.
    EXPECT_THAT(Receive(), testing::StartsWith("\x81\x83"));
    // The connection drops without a close frame, which still has to be reported as "close".
    close(peer);
    AwaitEvents(4);
    EXPECT_FALSE(client.IsConnect());
    Connect("nonsense");
    AwaitEvents(5);
    EXPECT_THAT(events, ElementsAre("open", "hi", "yo", "close", "close"));
}

}  // namespace
