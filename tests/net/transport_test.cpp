/*
 * Checks the way of a request from the network calls through retries, timeouts and decoding to the
 * callback, the dialog or the waiting coroutine. The first group of tests posts requests directly
 * and looks at the responses. The Chain group runs coroutines that await requests and writes their
 * progress into a trace string. Requests are told apart by their index in the server's record,
 * which grows through a whole test, so the order in which answers are queued must match the order
 * of sending.
 */
#include "data/api.h"
#include "data/game_data.h"
#include "kp/device.h"
#include "kp/gzip_api.h"
#include "net/account_endpoints.h"
#include "net/member_endpoints.h"
#include "net/request_chain.h"
#include "net/team_skills.h"
#include "tests/net/net_test.h"

namespace {

using Answer = FakeServer::Answer;
using testing::AllOf;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;
using Transport = NetTest;

// Encrypts without compressing, unlike a normal body, so a case can spoil either the key or the
// compression and leave the other step correct.
Bytes Encrypt(std::string_view bytes, std::string_view key) {
    return Kp::Crypt::EnCrypt(bytes, Kp::PaddingMode::PKCS7, key, Kp::Crypt::AesIV());
}

Answer Encoded(std::string_view text) { return {NetworkManager::EncodeBody(text)}; }

TEST_F(Transport, EachFaultGivesItsCodeAndOneCallback) {
    const std::string good = R"({"status":{"code":"api-0"}})";
    // Brackets are balanced, so the text is well-formed JSON and only its depth of 5000 can be the
    // reason for refusing it.
    const std::string deep = std::string(5000, '[') + std::string(5000, ']');
    const struct {
        const char* name;
        Answer answer;
        // How often the request must reach the server. A cut-off transfer and a 503 are tried
        // three times and leave status 0; a complete reply with unusable content is not repeated
        // and keeps its status 200.
        int attempts, status;
        const char* shown;
    } cases[] = {
        {"cut off", {Encoded(good).body, 200, Answer::Fault::CutOff}, 3, 0, "\n(-1)"},
        {"503", {Encoded(good).body, 503}, 3, 0, "\n(503)"},
        {"wrong key", {Encrypt(Kp::GZipApi::Compress(good), std::string(32, 'x'))}, 1, 200, "\n(-1)"},
        {"not gzip", {Encrypt(good, Kp::Crypt::AesKey())}, 1, 200, "\n(-1)"},
        {"no body", {""}, 1, 200, "\n(-1)"},
        {"empty text", Encoded(""), 1, 200, "\n(-1)"},
        {"not JSON", Encoded("<html>"), 1, 200, "\n(-1)"},
        {"no status", Encoded("{}"), 1, 200, "\n(-1)"},
        {"no hyphen", Encoded(R"({"status":{"code":"0"}})"), 1, 200, "\n(-1)"},
        {"no number", Encoded(R"({"status":{"code":"api-down"}})"), 1, 200, "\n(-1)"},
        {"wrong types", FakeServer::Reply(0, R"("user_data":{"gold":"much"})"), 1, 200, "\n(-1)"},
        {"too long", FakeServer::Reply(0, R"("other":")" + std::string(33 << 20, 'a') + '"'), 1, 200, "\n(-1)"},
        {"deep nesting", FakeServer::Reply(0, R"("other":)" + deep), 1, 200, "\n(-1)"},
    };
    for (const auto& fault : cases) {
        SCOPED_TRACE(fault.name);
        responses.clear();
        // The server's record is not cleared between cases, so each case counts from here.
        const auto before = server.Requests().size();
        // Queued once for each expected attempt. With fewer copies a later attempt would get the
        // default success, and unused copies would spill into the next case.
        server.Queue(fault.answer, fault.attempts);
        NetworkAPI::Login(Keep());
        Finish();
        // A few more frames after the request has ended, so a second callback would show up in the
        // count below.
        Frames(3);
        ASSERT_EQ(responses.size(), 1u);
        EXPECT_EQ(responses[0].ReturnCode(), -1);
        EXPECT_EQ(responses[0].StatusCode, fault.status);
        EXPECT_FALSE(responses[0].Data);
        EXPECT_THAT(responses[0].ErrorDialogArg.Message, EndsWith(fault.shown));
        EXPECT_EQ(int(server.Requests().size() - before), fault.attempts);
    }
}

TEST_F(Transport, RefusedAndUntrustedHostsFailAndTheLogSaysWhy) {
    // The temporary server is gone at the end of this statement, so nothing listens at its address
    // any more.
    const std::string closed = FakeServer().url;
    FakeServer untrusted(true);
    const engine::Scope listening;
    std::vector<std::string> log;
    Log::Listen({listening, [&](engine::LogLevel, const std::string& message) { log.push_back(message); }});
    for (const auto& [url, reason] : {std::pair(closed, "connect to server"), {untrusted.url, "certificate"}}) {
        UseServer(url);
        responses.clear();
        log.clear();
        NetworkAPI::Login(Keep());
        Finish();
        ASSERT_EQ(responses.size(), 1u);
        EXPECT_EQ(responses[0].ReturnCode(), -1);
        // Exactly one message is expected for each host: it names the reason but must not give
        // away the address.
        EXPECT_THAT(log, ElementsAre(AllOf(HasSubstr(reason), Not(HasSubstr("127.0.0.1")))));
    }
    // The TLS handshake fails before a request is sent, so the handler was never reached.
    EXPECT_TRUE(untrusted.Requests().empty());
}

TEST_F(Transport, ThreeStallsTimeOutAndTwoDoNot) {
    // Two clocks are at work. Real time passes, for about ten seconds at most, until the request
    // has reached the server, while the game's clock is stepped by zero. Then the game's clock
    // moves to one second before the limit, where the request must still be pending, and two
    // seconds more take it past the limit.
    const auto outwait = [this](std::size_t requests) {
        for (int tries = 0; tries < 2000 && server.Requests().size() < requests; ++tries) {
            engine::StepFrame(0);
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        engine::StepFrame(NetworkConst::TimeoutSec - 1);
        EXPECT_EQ(server.Requests().size(), requests);
        EXPECT_TRUE(NetworkManager::IsConnecting());
        engine::StepFrame(2);
    };
    // Three stalls use up the login and two delay the purchase. The sixth request finds the queue
    // empty and gets the default success.
    server.Queue({.fault = Answer::Fault::Stall}, 5);
    NetworkAPI::Login(Keep());
    for (const int request : {1, 2, 3}) outwait(request);
    ASSERT_EQ(responses.size(), 1u);
    EXPECT_EQ(responses[0].ReturnCode(), -2);

    NetworkAPI::BuyDeck(1, Keep());
    for (const int request : {4, 5}) outwait(request);
    Finish();
    ASSERT_EQ(responses.size(), 2u);
    EXPECT_TRUE(responses[1].IsOk());
    // Index 3 is the first attempt at the purchase and index 5 its third. The bodies must be
    // equal, so a repeat sends the same bytes and does not build a new request.
    EXPECT_EQ(server.Requests().at(3).body, server.Requests().at(5).body);
}

TEST_F(Transport, RetryRepeatsOnlyTheAcceptedRequestAndOnlyUntilItSucceeds) {
    server.Queue(FakeServer::Reply(744));
    NetworkAPI::BuyDeck(3, Keep());
    // Posted while the purchase is in flight, so it is not accepted: its callback never runs and
    // the server never sees it.
    NetworkAPI::GetHome(Keep());
    Finish();
    ASSERT_EQ(responses.size(), 1u);
    EXPECT_EQ(responses[0].ErrorDialogArg.Message, "no\n(api-744)");

    Frames(60);
    NetworkManager::ShowCommonErrorDialog(responses[0]);
    dialogs->Press(ButtonType::Retry);
    Finish();
    // The purchase has succeeded by now, so there is nothing left to repeat and the count below
    // stays at two.
    NetworkAPI::Retry();
    Finish();
    const auto requests = server.Requests();
    ASSERT_EQ(requests.size(), 2u);
    EXPECT_EQ(requests[1].path, "/buyDeck");
    EXPECT_EQ(requests[1].body, requests[0].body);
    EXPECT_TRUE(responses.at(1).IsOk());
}

TEST_F(Transport, ACallbackMayPostTheNextRequestWhichCanThenBeRetried) {
    server.Queue(FakeServer::Reply(0));
    server.Queue(FakeServer::Reply(1));
    // GetHome is posted from inside the login's callback, so it must be accepted there and become
    // the request that Retry repeats. The record is then login, home, home, and index 2 is the
    // repeat.
    NetworkAPI::Login({scope, [this] { NetworkAPI::GetHome(Keep()); }});
    Finish();
    NetworkAPI::Retry();
    Finish();
    EXPECT_EQ(server.Requests().at(2).path, "/getHome");
}

TEST_F(Transport, TheReturnCodeChoosesTheDialog) {
    const auto device = Kp::RecordingDevice::Install();
    // Holds an ampersand and a blank, so the last case shows that the id is percent-encoded in the
    // link.
    GameData::userData->invitationId = "a&b c";
    const struct {
        int code;
        bool canRetry;
        std::string labels, events, opened;
    } cases[] = {
        {336, true, "OK"},
        {747, true, "OK"},
        {744, false, "OK"},
        {744, true, "タイトル画面へ リトライ", "clear action title"},
        {-2, true, "タイトル画面へ リトライ", "clear action title"},
        {400, true, "タイトル画面へ", "title"},
        {603, false, "タイトル画面へ", "title"},
        {601, true, "アプリ更新", "", NetworkConst::GetUpdateURL()},
        {640, true, "キャンセル OK", "", server.url + "/twtrLink?invitation_id=a%26b%20c&os=a"},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.code);
        dialogs->events.clear();
        device->openedUrls.clear();
        // The action notes itself between the other events, which proves the order: for 744 the
        // stage is cleared, then the action runs, then the title scene is pushed.
        NetworkManager::ShowCommonErrorDialog(expected.code, "", "", expected.canRetry,
                                              {scope, [this] { dialogs->events += "action "; }});
        EXPECT_EQ(dialogs->labels, expected.labels);
        dialogs->Press(ButtonType::OK);
        EXPECT_EQ(dialogs->events, expected.events);
        EXPECT_EQ(engine::Join(device->openedUrls, " "), expected.opened);
    }
}

TEST_F(Transport, ReviewAddressesReplaceAllButTheSocialLinkAndMustBeSecure) {
    NetworkConst::ExcahngeBaseURL("https://api.review.example", "https://review.example/");
    EXPECT_EQ(NetworkConst::GetResourceURL(), "https://review.example/assets/Android/");
    EXPECT_EQ(NetworkConst::GetUserPolicy(), "https://review.example/notice/kiyaku/");
    EXPECT_THAT(NetworkConst::GetTwitterAuthenticationURL("1"), testing::StartsWith(server.url));
    // An address without https is not taken, and the earlier review addresses do not stay either:
    // both getters return to the configured server.
    NetworkConst::ExcahngeBaseURL("http://api.review.example", "");
    EXPECT_EQ(NetworkConst::GetApiBaseURL(), server.url);
    EXPECT_EQ(NetworkConst::GetNewsURL(), server.url + "/notice/");
}

// Gives the tests small coroutines to run. Start binds one to the scope, and what it got from its
// awaits can be read from the trace afterwards.
class Chain : public NetTest {
protected:
    /// The name is too long for a string to hold in place.
    Routine RenameTwice(std::string name) {
        for (int deck = 1; deck <= 2; ++deck) {
            // Code 108 is named as one the routine handles itself, so it comes back as a reply
            // without a dialog. After another failure the reply is empty if the dialog closes
            // without a retry, and the routine stops.
            const Reply reply =
                co_await Request([&](auto done) { NetworkAPI::SaveDeckName(deck, name + suffix, done); }, 108);
            trace += reply ? Format("{0} ", reply.ReturnCode()) : "ended";
            if (!reply) co_return;
        }
    }
    Routine Load(NetworkConst::API api) { trace += co_await RefreshSessionData(api) ? "loaded" : "ended"; }

    Routine CountTeamSkills() {
        const auto teams = co_await DeckUtil::GetTeamSkillDetails(1, longName);
        for (const auto& team : teams) trace += Format("{0} ", team.size());
    }

    void Start(Routine routine) { running = engine::RoutineRunner::StartNow(scope, std::move(routine)); }
    void PressWhenAsked(ButtonType button) {
        ASSERT_TRUE(StepUntil([this] { return dialogs->IsOpen(); }));
        dialogs->Press(button);
    }
    void RunToEnd() {
        ASSERT_TRUE(StepUntil([this] { return !running.IsRunning(); }));
    }

    const std::string longName = std::string(40, 'n');
    std::string suffix = "!", trace;
    engine::RoutineHandle running;
};

// A sender that owns a string must not be accepted. RenameTwice captures by reference instead, and
// the values live in the coroutine's own frame across the await.
static_assert(!RequestSender<decltype([name = std::string()](auto) {})>);

TEST_F(Chain, WaitsForTheTransportAndPassesOnHandledCodes) {
    server.Queue(FakeServer::Reply(0));
    server.Queue(FakeServer::Reply(108));
    NetworkAPI::GetHome(Keep());
    // GetHome is still in flight and takes the first answer, so the routine has to wait for its
    // turn and then gets the 108. The second deck meets an empty queue and succeeds, as request 2.
    Start(RenameTwice(longName));
    RunToEnd();
    EXPECT_EQ(trace, "108 0 ");
    EXPECT_FALSE(dialogs->IsOpen());
    EXPECT_THAT(server.Requests().at(2).Text(),
                testing::StartsWith(R"({"deck_id":2,"deck_name":")" + longName + "!\""));
}

TEST_F(Chain, RetrySendsItsOwnRequestEvenAfterAnotherOne) {
    server.Queue(FakeServer::Reply(1));
    Start(RenameTwice(longName));
    ASSERT_TRUE(StepUntil([this] { return dialogs->IsOpen(); }));
    // Another request goes out while the dialog is open, so the last one posted is no longer the
    // routine's. Retry must still send the body of request 0 again, which arrives as request 2.
    NetworkAPI::GetHome(Keep());
    dialogs->Press(ButtonType::Retry);
    RunToEnd();
    EXPECT_EQ(trace, "0 0 ");
    EXPECT_EQ(server.Requests().at(2).body, server.Requests().at(0).body);
}

TEST_F(Chain, EndsWhenADialogClosesWithoutARetry) {
    // Each code ends the routine after its first deck, so three passes leave three requests.
    for (const int code : {1, 330, 400}) {
        trace.clear();
        server.Queue(FakeServer::Reply(code));
        Start(RenameTwice(longName));
        PressWhenAsked(ButtonType::OK);
        RunToEnd();
        EXPECT_EQ(trace, "ended");
    }
    EXPECT_EQ(server.Requests().size(), 3u);
}

TEST_F(Chain, AReplyOutlivingItsRoutineIsDropped) {
    server.Queue(FakeServer::Reply(1));
    Start(RenameTwice(longName));
    // Ends the routine while its request is in flight. The failing reply then arrives with nobody
    // waiting, and must neither open a dialog nor touch the trace.
    scope.Renew();
    Finish();
    Frames(2);
    EXPECT_EQ(trace, "");
    EXPECT_FALSE(dialogs->IsOpen());
}

TEST_F(Chain, CostumePagesGoOnAfterARetryAndAGivenUpLoadKeepsTheOldList) {
    const auto page = [](std::string_view costumes) {
        return FakeServer::Reply(
            0, Format(R"("user_costume_data":{{"max_costume_count":300,"user_costume_list":[{0}]}})", costumes));
    };
    for (const auto& answer :
         {page("{},{}"), FakeServer::Reply(1), page("{}"), page("{}"), page(""), page("{}"), FakeServer::Reply(330)})
        server.Queue(answer);
    // The pages start at 0, 100, 100 again after the retry, 200 and 300. They bring 2, 0, 1, 1 and
    // 0 costumes, which makes the four expected at the end.
    Start(Load(NetworkConst::API::GetCostumeList));
    PressWhenAsked(ButtonType::Retry);
    RunToEnd();
    EXPECT_THAT(server.Requests().at(4).Text(), EndsWith(R"("no":0,"offset":300,"length":100})"));

    // This load gets one page with a single costume and then fails for good. The list must still
    // hold four, so pages are not put into the game's data before a load is complete.
    Start(Load(NetworkConst::API::GetCostumeList));
    PressWhenAsked(ButtonType::OK);
    RunToEnd();
    EXPECT_EQ(trace, "loadedended");
    EXPECT_EQ(GameData::userCostumeList.size(), 4);
    EXPECT_EQ(GameData::maxCostumeCount, 300);
}

TEST_F(Chain, TeamSkillsAreAskedOnlyForOpenTeams) {
    // The rank reaches the level for team B but not the 6 for team C. Two teams are therefore
    // asked for and bring one entry each, while the closed one gets four entries without a
    // request.
    GameData::userData->rank = GameData::deckTeamBUnlockLevel = 5;
    GameData::deckTeamCUnlockLevel = 6;
    server.Queue(FakeServer::Reply(0, R"("team_skill_details":[{}])"), 2);
    Start(CountTeamSkills());
    RunToEnd();
    EXPECT_EQ(trace, "1 1 4 ");
    EXPECT_EQ(server.Requests().size(), 2u);
}

TEST_F(Chain, TheFileListGoesOnAfterARetryAndEndsWithAShortPage) {
    std::vector<std::string> full;
    // Exactly 10,000 entries make a full page, after which the next one is asked for at offset
    // 10,000. That page holds only two, which ends the load.
    for (int i = 0; i < 10'000; ++i) full.push_back(Format(R"({{"name":"f{0}","ver":1}})", i));
    server.Queue(FakeServer::Reply(999));
    server.Queue(FakeServer::Reply(0, R"("files":[)" + engine::Join(full, ",") + "]"));
    server.Queue(FakeServer::Reply(0, R"("files":[{"name":"last","ver":7},{"name":"f0","ver":2}])"));
    Start(Load(NetworkConst::API::FileList));
    PressWhenAsked(ButtonType::Retry);
    RunToEnd();
    ASSERT_EQ(server.Requests().size(), 3u);
    const Kp::Json last = ResponseData::DeserializeDictionary(server.Requests()[2].Text()).value();
    EXPECT_EQ(last["offset"].AsInt(), 10'000);
    EXPECT_EQ(GameData::files.at("f0"), 2) << "the later entry wins";
    // The 10,000 names of the full page and "last" make 10,001, because the second "f0" replaces
    // the first.
    EXPECT_EQ(GameData::files.size(), 10'001u);
    EXPECT_EQ(GameData::files.at("last"), 7);
}

}  // namespace
