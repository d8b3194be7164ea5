/*
 * Tests the server over a loopback connection, mostly by way of the client's own NetworkAPI. The
 * fixture runs a server on a test folder with `now` as its clock, so tests move time by changing a
 * number, and Start restarts the server while its files remain. Register comes first where an
 * account is needed, since it fills the static user and session ids that later requests and Edit
 * rely on; LogIn then renews the session. Edit and TheGame reach past HTTP into the running game,
 * to set up accounts or look at them. Stranger opens bare sockets for raw or unfinished requests.
 */
#include "sandbox/server/server.h"

#include <netinet/in.h>
#include <sys/socket.h>

#include <list>

#include "data/api.h"
#include "data/game_data.h"
#include "data/item_util.h"
#include "data/records/gift.h"
#include "data/records/login.h"
#include "engine/platform/http.h"
#include "kp/settings.h"
#include "net/account_endpoints.h"
#include "net/collection_endpoints.h"
#include "net/member_endpoints.h"
#include "net/network_manager.h"
#include "net/request_chain.h"
#include "sandbox/server/battle.h"
#include "sandbox/server/deeds.h"
#include "sandbox/server/stages.h"
#include "tests/support/engine_test.h"

using NetworkConst::API;
using sandbox::Player;

namespace {

/// A peer that need not keep to any protocol.
class Stranger {
public:
    // The port is whatever follows the last colon of the server's URL. With no `words` the
    // connection is opened and left silent, which some tests need.
    explicit Stranger(const sandbox::Server& server, std::string_view words = "") {
        const auto url = server.Url();
        sockaddr_in address{
            .sin_family = AF_INET,
            .sin_port = htons(static_cast<std::uint16_t>(*engine::ParseInt(url.substr(url.rfind(':') + 1)))),
            .sin_addr = {htonl(INADDR_LOOPBACK)},
            .sin_zero = {}};
        EXPECT_EQ(connect(socket_, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
        Say(words);
    }
    // A copy would close the same socket a second time. As this rules out moving too, groups of
    // strangers are kept in a std::list, which leaves its elements in place.
    Stranger(const Stranger&) = delete;
    ~Stranger() { close(socket_); }

    // The server may have hung up already. MSG_NOSIGNAL turns that into an error, which is ignored
    // here, where SIGPIPE would end the whole test program.
    void Say(std::string_view words) const { send(socket_, words.data(), words.size(), MSG_NOSIGNAL); }
    /// All that the server says until it hangs up.
    std::string Hear() const {
        std::string heard;
        char buffer[4096];
        // recv gives 0 once the server has closed its side and -1 on an error, and either ends the
        // loop. Until then it blocks, so a test that calls Hear also requires that the server
        // hangs up.
        for (ssize_t count; (count = recv(socket_, buffer, sizeof buffer, 0)) > 0;) heard.append(buffer, count);
        return heard;
    }

private:
    const int socket_ = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
};

/// The client's own request code against a real server, without any screen.
class Sandbox : public EngineTest {
protected:
    Sandbox() {
        Start();
        NetworkAPI::GUID = "0123456789abcdef0123456789abcdef";
    }

    // Replaces a running server by a new one on the same folder, so accounts have to come back
    // from its files. The URL is known only when the server exists, hence the second choice of
    // settings after it.
    void Start(int patience = 600) {
        server.reset();
        Kp::Settings::Use(Kp::Settings::Sandbox());
        server.emplace(sandbox::ServerOptions{
            .dataFolder = folder / "server", .clock = [this] { return now.load(); }, .patience = patience});
        Kp::Settings::Use(Kp::Settings::Sandbox(server->Url()));
    }

    // Turns a request with a callback into a plain call: the callback fills a local variable, and
    // Await steps the engine until that has happened.
    ResponseData Ask(const std::function<void(ResponseCallback)>& send) {
        std::optional<ResponseData> answer;
        send({engine::Owner::Forever(), [&](const ResponseData& response) { answer = response; }});
        return Await(answer);
    }

    /// Long enough for three attempts to time out.
    ResponseData Await(const std::optional<ResponseData>& answer) {
        // `answer` refers to the caller's variable, which the callback fills during one of these
        // rounds. If none does so within 4000, `value` throws and the test fails.
        for (int frame = 0; !answer && frame < 4000; ++frame) {
            engine::Http::Settle(std::chrono::seconds(30), [this] { return server->TakeStall(); });
            Frames();
        }
        return answer.value();
    }

    void Register() {
        const auto reply = Ask([](auto done) { NetworkAPI::Register("テスト", "", done); }).Data;
        NetworkAPI::UserID = reply->userData->userId;
        NetworkAPI::SessionID = reply->extraData->sessionId;
    }

    // A successful login brings a new session id, which replaces the old one; after a refusal the
    // former stays. Returns the server's code, 0 for success.
    int LogIn() {
        const auto response = Ask(NetworkAPI::Login);
        if (response.IsOk()) NetworkAPI::SessionID = response.Data->extraData->sessionId;
        return response.ReturnCode();
    }

    // Goes round NetworkAPI and adds no encoding, so a test can send a malformed body and check
    // the bare HTTP status.
    int Status(const std::string& path, std::optional<Bytes> body = std::nullopt) {
        const auto transfer = engine::Http::Send({server->Url() + path, std::move(body)});
        EXPECT_TRUE(StepUntil([&] { return transfer->IsDone(); }));
        return transfer->response.status;
    }

    void Edit(const std::function<void(Player&)>& edit) { server->TheGame().Edit(NetworkAPI::UserID, edit); }

    // Declared before `server` so that it is destroyed after it, since the server's clock reads
    // it. It is atomic so that a test can change it while the server runs.
    std::atomic<std::int64_t> now = 1'800'000'000;
    std::optional<sandbox::Server> server;
};

// Stops at the first list that fails and leaves `loaded` false, which the waiting test then
// notices. The flag has to outlive the routine.
Routine LoadEverything(bool* loaded) {
    for (const API api : {API::GetCharaList, API::GetCostumeList, API::GetDeckList, API::GetLevelTable,
                          API::GetItemList, API::GetMiruModeMaster, API::FileList, API::GetDioramaItems,
                          API::GetOptionNames, API::GetItemMaster, API::GetExchangeItemMaster})
        if (!co_await RefreshSessionData(api)) co_return;
    *loaded = true;
}

TEST_F(Sandbox, AnAccountLoadsEverythingAndOutlivesTheServer) {
    Register();
    ASSERT_EQ(LogIn(), 0);
    const auto bonus = Ask(NetworkAPI::GetLoginBonus).Data;
    EXPECT_EQ(bonus->loginBonus->get, 0);

    bool loaded = false;
    engine::RoutineRunner::Start(engine::Owner::Forever(), LoadEverything(&loaded));
    ASSERT_TRUE(StepUntil([&] { return loaded; }));
    EXPECT_EQ(GameData::userCharaList.size(), 6);
    EXPECT_EQ(GameData::userDeckList.at(1)->deck.size(), Player::kDeckSlots);
    EXPECT_EQ(GameData::userItemList.front()->name, "スタミナ回復薬");
    EXPECT_TRUE(GameData::files.contains("dvnscript/dvnscript_webcommon"));
    for (const auto& costume : GameData::userCostumeList)
        EXPECT_GE(std::ssize(GameData::costumeLevelTable.at(costume->levelGroupId)), costume->maxLevel);

    Start();
    ASSERT_EQ(LogIn(), 0);
    // The bonus is offered until GetHome has followed it. After the restart it therefore comes
    // once more with `get` 0, and with 1 after GetHome. The gems stay equal, so offering it again
    // does not pay it again.
    for (const int silent : {0, 1}) {
        const auto again = Ask(NetworkAPI::GetLoginBonus).Data;
        EXPECT_EQ(again->loginBonus->get, silent);
        EXPECT_EQ(again->userData->freeGem, bonus->userData->freeGem);
        Ask(NetworkAPI::GetHome);
    }
}

TEST_F(Sandbox, AGameThatStaysOpenOvernightLosesNoLoginBonus) {
    Register();
    const auto logIn = [this] {
        LogIn();
        return Ask(NetworkAPI::GetLoginBonus).Data->loginBonus->loginBonusDataList.size();
    };
    EXPECT_EQ(logIn(), 1);
    Ask(NetworkAPI::GetHome);
    int gold = 0, potions = 0;
    Edit([&](Player& player) { std::tie(gold, potions) = std::tuple(player.gold, player.ItemCount(710)); });
    for (int day = 0; day < 2; ++day) {
        now += sandbox::kDaySeconds;
        // Two visits on one day must count as one login deed.
        for (int visit = 0; visit < 2; ++visit) Ask(NetworkAPI::GetHome);
        Edit([](Player& player) { EXPECT_EQ(DeedsToday(player, sandbox::Deed::LogIn), 1); });
    }
    // No login has listed the bonuses of these two days yet, so both appear. The second pass lists
    // them again, as no GetHome came between, but gold and potions stay the same, so they are paid
    // once.
    for (int login = 0; login < 2; ++login) {
        EXPECT_EQ(logIn(), 2);
        Edit([&](Player& player) {
            EXPECT_EQ(std::pair(player.gold, player.ItemCount(710)), std::pair(gold + 2000, potions + 1));
        });
    }
}

TEST_F(Sandbox, RefusesAWrongGuidOrSession) {
    Register();
    const std::string first = NetworkAPI::SessionID;
    ASSERT_EQ(LogIn(), 0);
    // LogIn has replaced the session that Register gave, so `first` is out of date by now.
    for (const std::string& session : {first, std::string()}) {
        NetworkAPI::SessionID = session;
        EXPECT_EQ(Ask(NetworkAPI::GetDeckList).ReturnCode(), sandbox::kNotLoggedIn);
    }
    NetworkAPI::GUID[0] = 'f';
    EXPECT_EQ(LogIn(), sandbox::kNotLoggedIn);
}

TEST_F(Sandbox, ARequestWhoseReplyIsLostIsPaidOnceWhateverOthersDo) {
    Register();
    Edit([](Player& player) { player.Change(Player::Pool::Ap, -20); });
    server->FailNext("/apRecovery", {sandbox::Fault::Kind::Timeout});
    std::optional<ResponseData> last;
    NetworkAPI::ApRecovery(4, 1, {engine::Owner::Forever(), [&](const ResponseData& response) { last = response; }});
    Await(last);
    // Taking the value out empties `last`, so that the wait below ends only with the answer to
    // Retry.
    EXPECT_EQ(std::exchange(last, {})->ReturnCode(), -2);

    // These 600 other requests must not make the server forget that it has already carried out the
    // recovery.
    for (int call = 0; call < 300; ++call)
        for (const API api : {API::Status, API::Register}) {
            const auto path = NetworkConst::API_PATH(api);
            const auto json = Format(R"({{"user_name":"x","guid":"{0}"}})", call);
            server->TheGame().Answer(*sandbox::Endpoint::Find(path), path, NetworkManager::EncodeBody(json));
        }
    NetworkAPI::Retry();
    ASSERT_TRUE(StepUntil([&] { return last.has_value(); }));
    // One recovery takes the empty pool from 0 to 10 and the potions from 3 to 2. A second payment
    // would leave 1 potion.
    EXPECT_EQ(last->Data->userData->ap, 10);
    Edit([](Player& player) { EXPECT_EQ(player.ItemCount(710), 2); });
}

TEST_F(Sandbox, ALateRetryBringsTheTimeOfTheRetry) {
    Register();
    for (const auto& [path, ask] : {std::pair("/getHome", &NetworkAPI::GetHome), {"/login", &NetworkAPI::Login}}) {
        server->FailNext(path, {sandbox::Fault::Kind::Timeout});
        std::optional<ResponseData> last;
        ask({engine::Owner::Forever(), [&](const ResponseData& response) { last = response; }});
        Await(last);
        last.reset();
        // Five hours pass before the retry. The reply to the first attempt, sent again unchanged,
        // would carry the older time.
        now += 5 * 3600;
        NetworkAPI::Retry();
        EXPECT_EQ(Await(last).Data->extraData->serverTime, now) << path;
    }
}

TEST_F(Sandbox, ARefusalChangesNothingAndStaminaRefillsWithTime) {
    Register();
    Edit([](Player& player) { player.Change(Player::Pool::Ap, -5); });
    // Four potions are asked for and the account has three, so none may be taken.
    EXPECT_EQ(Ask([](auto done) { NetworkAPI::ApRecovery(4, 4, done); }).ReturnCode(), sandbox::kRefused);
    now += 2 * Const::ApRecoveryTime + 1;
    Edit([](Player& player) {
        EXPECT_EQ(player.ItemCount(710), 3);
        // Two whole recovery steps have passed: 20 - 5 + 2 = 17.
        EXPECT_EQ(player.Current(Player::Pool::Ap), 17);
    });
}

TEST_F(Sandbox, StaminaGoesOnFromWhatWasStoredWhenTheClockIsSetBack) {
    using enum Player::Pool;
    Register();
    Edit([](Player& player) {
        player.Change(Ap, -5);
        player.Change(Bp, -1);
    });
    // What was stored now lies nine hours in the future. The pools must keep what they held, and
    // the wait for the five missing points counts from the new time.
    now -= 9 * 3600;
    const auto user = Ask(NetworkAPI::GetHome).Data->userData;
    EXPECT_EQ(std::tie(user->ap, user->bp), std::make_tuple(user->maxAp - 5, user->maxBp - 1));
    EXPECT_EQ(user->apRecoveryTime, now + 5 * Const::ApRecoveryTime);
    now += 2 * Const::ApRecoveryTime;
    EXPECT_EQ(Ask(NetworkAPI::GetHome).Data->userData->ap, user->maxAp - 3);
}

TEST_F(Sandbox, AClockThatWasWrongOnceTakesNothing) {
    now -= 1000 * sandbox::kDaySeconds;
    Register();
    Edit([](Player& player) { player.AddPaidGems(5); });
    // Moves the clock by `days`, logs in and lists what a wrong date could take: free gems, paid
    // gems and gifts.
    const auto belongings = [this](int days) {
        now += days * sandbox::kDaySeconds;
        LogIn();
        const auto reply = Ask(NetworkAPI::GetGiftBox);
        return std::tuple(reply.Data->userData->freeGem, reply.Data->userData->paidGem,
                          reply.Data->giftBox->gifts.size());
    };
    const auto before = belongings(1000);
    EXPECT_EQ(std::get<1>(before), 5) << "registered by a clock that was behind";
    Edit([](Player& player) { player.savedTopics["gems"] = R"({"valid_until":1})"; });
    EXPECT_EQ(belongings(1), before) << "an early account whose end a clock has brought forward";
    // Each round visits a wrong date, whose own result is ignored, and comes back. Nothing may
    // have been taken for good meanwhile.
    for (const int days : {-1000, 1000}) {
        belongings(days);
        EXPECT_EQ(belongings(-days), before) << days;
    }
    // Paid gems do end when enough time has passed, so the checks above do not hold merely because
    // nothing expires.
    EXPECT_EQ(std::get<1>(belongings(2000)), 0);
}

TEST_F(Sandbox, TransferNeedsThePasswordWhichIsNotStored) {
    Register();
    const auto link = [this](const char* password) {
        return Ask([&](auto done) { NetworkAPI::DataLink("100000001", password, "", 1, done); });
    };
    // No password has been saved yet, and an empty one must not match that.
    EXPECT_EQ(link("").ReturnCode(), sandbox::kRefused);
    ASSERT_TRUE(Ask([](auto done) { NetworkAPI::SavePassword("opensesame", done); }).IsOk());
    EXPECT_EQ(link("opensesamE").ReturnCode(), sandbox::kRefused);
    EXPECT_EQ(link("opensesame").Data->userData->guid, NetworkAPI::GUID);
    for (const auto& file : std::filesystem::directory_iterator(folder / "server"))
        EXPECT_FALSE(engine::Contains(*engine::ReadFile(file), "opensesame"));
}

TEST_F(Sandbox, AfterAFewWrongPasswordsAnAccountCannotBeTakenOverForAMinute) {
    Register();
    ASSERT_TRUE(Ask([](auto done) { NetworkAPI::SavePassword("opensesame", done); }).IsOk());
    const auto opens = [this](const char* password) {
        return Ask([&](auto done) { NetworkAPI::DataLink("100000001", password, "", 1, done); }).IsOk();
    };
    // Four misses leave the account open. The right password that follows does not clear the
    // count, so the next miss, the fifth, closes it.
    for (int guess = 0; guess < 4; ++guess) EXPECT_FALSE(opens("000000"));
    EXPECT_TRUE(opens("opensesame"));
    EXPECT_FALSE(opens("000000"));
    // Closed at once and 59 seconds later, even to the right password; at 60 it opens. Tries made
    // meanwhile therefore do not prolong the minute.
    for (const int later : {0, 59}) {
        now += later;
        EXPECT_FALSE(opens("opensesame"));
    }
    ++now;
    EXPECT_TRUE(opens("opensesame"));
}

TEST_F(Sandbox, TheExtremeRankingIsPaidOnceAtTheFirstLoginAfterItsWeek) {
    using Rewards = std::vector<std::pair<int, int>>;
    const auto& trials = sandbox::ExtremeQuest().stages;
    // Wins, then the expected rewards as pairs of item id and count. Each round registers a new
    // account on the clock that the last round left.
    for (const auto& [wins, rewards] :
         {std::pair(0, Rewards()), {1, {{1600, 10}}}, {trials.size(), {{1000, 100}, {401, 2}, {1600, 300}}}}) {
        Register();
        Edit([&](Player& player) {
            for (const auto& stage : trials)
                if (stage->id <= wins) sandbox::RecordClear(player, *stage);
            // The exact end still belongs to the week: the first `paid` finds nothing, and a
            // second later the rewards are there.
            now = sandbox::RenewalEnd(player);
        });
        const auto paid = [this] {
            Rewards found;
            LogIn();
            Edit([&](Player& player) {
                for (const auto& gift : sandbox::WaitingGifts(player))
                    if (gift->title == "討伐戦ランキング報酬")
                        found.emplace_back(sandbox::ItemIdOf(gift->reward), gift->reward.count);
            });
            return found;
        };
        EXPECT_EQ(paid(), Rewards());
        ++now;
        EXPECT_EQ(paid(), rewards);
        Start();
        // The gifts are still waiting three weeks later, so a second payment would show as a
        // longer list.
        now += 21 * sandbox::kDaySeconds;
        EXPECT_EQ(paid(), rewards);
        Edit([&](Player& player) { EXPECT_EQ(sandbox::ExtremePoints(player), 0); });
    }
}

TEST_F(Sandbox, AVictoryIsPaidOnlyOnceItIsWonAndOnlyOnce) {
    Register();
    Edit([](Player& player) { player.partner = 1; });
    int serial = 0;
    const auto goldAfter = [&](API api, std::string_view params) {
        const auto path = NetworkConst::API_PATH(api);
        // The rising "r" makes the text of each request different, so the second claim after the
        // victory cannot pass for a mere repeat of the first.
        const auto json = Format(R"({{"user_id":"{0}","guid":"{1}","session_id":"{2}","r":{3},{4}}})",
                                 NetworkAPI::UserID, NetworkAPI::GUID, NetworkAPI::SessionID, ++serial, params);
        server->TheGame().Answer(*sandbox::Endpoint::Find(path), path, NetworkManager::EncodeBody(json));
        int gold = 0;
        Edit([&](Player& player) { gold = player.gold; });
        return gold;
    };
    const int before = goldAfter(API::BattleBegin, R"("type":1,"quest_id":1,"stage_id":1,"deck_id":1)");
    EXPECT_EQ(goldAfter(API::BattleResult, R"("battle_id":"1")"), before);

    Edit([](Player& player) {
        auto& battle = sandbox::FindBattle(player, "1");
        // Instead of fighting, the test marks the fighters as looted and the battle as won. The
        // claim made before this paid nothing.
        for (const auto& fighter : battle.fight.fighters) fighter->looted = true;
        battle.outcome = sandbox::Outcome::Won;
    });
    const int paid = goldAfter(API::BattleResult, R"("battle_id":"1")");
    EXPECT_GT(paid, before);
    EXPECT_EQ(goldAfter(API::BattleResult, R"("battle_id":"1")"), paid);
}

TEST_F(Sandbox, NoParametersBreakAHandler) {
    auto& game = server->TheGame();
    const Player player = game.Seed(true);
    const auto pick = [](const auto& list) { return list.at(engine::Random::Range(0, int(list.size()))); };
    // Ordinary values stand beside extremes. 1 fills four of the 13 places, so that more requests
    // name something that exists.
    const std::vector numbers{0, 1, 1, 1, 1, 2, 3, 4, 5, -1, 99, INT32_MAX, INT32_MIN};
    const auto quests = sandbox::Quests();
    game.Edit(player.userId, [](Player& saved) { saved.sessionId = "open"; });

    for (int round = 0; round < 20; ++round, now += 600) {
        for (const API api : engine::EnumValues<API>()) {
            const auto path = NetworkConst::API_PATH(api);
            const auto* endpoint = sandbox::Endpoint::Find(path);
            // A login would replace the session id "open", and later requests would be refused
            // before their handlers did any work.
            if (!endpoint || endpoint->needs == sandbox::Endpoint::Needs::Nothing || api == API::Login) continue;
            std::string battleId = "none";
            // Odd rounds aim at an open raid, even ones at any of the player's battles. "none"
            // remains if the list is empty.
            game.Edit(player.userId, [&](Player& saved) {
                const auto battles = round % 2 ? sandbox::OpenRaids(saved) : sandbox::BattlesOf(saved);
                if (!battles.empty()) battleId = pick(battles)->id;
            });
            // The object opened here is closed by the last piece, "use_items".
            std::string json = Format(R"({{"user_id":"{0}","guid":"{1}","session_id":"open","battle_id":"{2}")",
                                      player.userId, player.guid, battleId);
            json += Format(R"(,"quest_id":{0},"supporter_id":"rival-{1}")", pick(quests)->id, pick(numbers));
            for (const char* key :
                 {"stage_id",    "type",           "deck_id", "deck_count", "supporter_no", "index",
                  "skill_index", "target_index",   "offset",  "length",     "no",           "id",
                  "chara_id",    "extreme_id",     "trial",   "quest_type", "master_id",    "in_battle",
                  "is_all",      "target_costume", "level"})
                json += Format(R"(,"{0}":{1})", key, pick(numbers));
            for (const char* key : {"deck", "ids"}) json += Format(R"(,"{0}":[{1}])", key, pick(numbers));
            json +=
                Format(api == API::LockCostume ? R"(,"costumes":{{"lock":[{0}],"unlock":[]}})" : R"(,"costumes":[{0}])",
                       pick(numbers));
            json += Format(R"(,"use_items":[{{"item_id":710,"count":{0}}}]}})", pick(numbers));
            // The numbers are random, so the message has to carry the request that failed.
            EXPECT_NO_THROW(game.Answer(*endpoint, path, NetworkManager::EncodeBody(json))) << path << " " << json;
        }
    }
}

TEST_F(Sandbox, BadRequestsGetAnHttpErrorAndTheServerGoesOn) {
    EXPECT_EQ(Status("/login", "not a cipher text"), 400);
    EXPECT_EQ(Status("/login", NetworkManager::EncodeBody("{\"user_id\": [")), 400);
    EXPECT_EQ(Status("/login", NetworkManager::EncodeBody("{\"user_id\": []}")), 400);
    const auto list = [](int count) { return engine::Join(std::vector<std::string>(count, "0"), ","); };
    // The most elements accepted lies between 4000 and 6000. Even the longer list is only some 12
    // KB, far below the size accepted further down, so it is refused for its count.
    EXPECT_EQ(Status("/statusCheck", NetworkManager::EncodeBody("[" + list(4000) + "]")), 200);
    EXPECT_EQ(Status("/statusCheck", NetworkManager::EncodeBody("[" + list(6000) + "]")), 400);
    EXPECT_EQ(Status("/nothing", NetworkManager::EncodeBody("{}")), 404);
    // The limit on size lies between these two. Spaces before the object mean nothing in JSON, so
    // only the length differs.
    EXPECT_EQ(Status("/statusCheck", NetworkManager::EncodeBody(std::string(1'000'000, ' ') + "{}")), 200);
    EXPECT_EQ(Status("/statusCheck", NetworkManager::EncodeBody(std::string(1'100'000, ' ') + "{}")), 400);
    for (const char* outside : {"/%2e%2e/config/sandbox.json", "/notice/..%2f..%2fconfig/sandbox.json", "//etc/passwd"})
        EXPECT_EQ(Status(outside), 404) << outside;
    EXPECT_EQ(Status("/notice/"), 200);

    for (const char* target : {"?", "?a=b", "x", "*"})
        EXPECT_THAT(Stranger(*server, Format("GET {0} HTTP/1.1\r\n\r\n", target)).Hear(),
                    testing::StartsWith("HTTP/1.1 404"))
            << target;
    const std::string longest(8000, 'a');
    EXPECT_THAT(Stranger(*server, "GET /" + longest + " HTTP/1.1\r\n\r\n").Hear(), testing::StartsWith("HTTP/1.1 404"));
    const auto page = Stranger(*server, "GET /notice/ HTTP/1.1\r\n\r\n").Hear();
    // Some 2,700 overlapping ranges each ask for the whole page. The reply must equal the one
    // without any, not hold a page per range.
    std::string ranges = "0-";
    while (ranges.size() < 8000) ranges += ",0-";
    EXPECT_EQ(Stranger(*server, "GET /notice/ HTTP/1.1\r\nRange: bytes=" + ranges + "\r\n\r\n").Hear(), page);
    // Unpacking would find that this is no gzip.
    EXPECT_THAT(Stranger(*server, "PUT / HTTP/1.1\r\nContent-Encoding: gzip\r\nContent-Length: 4\r\n\r\nroom").Hear(),
                testing::StartsWith("HTTP/1.1 404"));
}

TEST_F(Sandbox, NobodyWaitsForThoseWhoDawdle) {
    std::list<Stranger> strangers;
    // Even counts send the start of a request and odd ones nothing, so the front of the list is
    // unfinished and the back silent. The oldest has to go, while the newest can still be served.
    for (int count = 0; count < 300; ++count)
        strangers.emplace_back(*server, count % 2 ? "" : "POST /login HTTP/1.1\r\n");
    EXPECT_EQ(Status("/notice/"), 200);
    EXPECT_EQ(strangers.front().Hear(), "") << "it made room";
    strangers.back().Say("GET /notice/ HTTP/1.1\r\n\r\n");
    EXPECT_THAT(strangers.back().Hear(), testing::StartsWith("HTTP/1.1 200"));
    server.reset();

    Start(1);
    EXPECT_EQ(Stranger(*server).Hear(), "");
    const Stranger dripping(*server, "GET /notice/ HTTP/1.1\r\nX: ");
    // Each drop comes soon after the last, but 15 times 100 ms is 1.5 seconds, beyond the patience
    // of 1. The limit must hold for the whole request, not for each silence.
    for (int drop = 0; drop < 15; ++drop) {
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        dripping.Say("a");
    }
    dripping.Say("\r\n\r\n");
    EXPECT_THAT(dripping.Hear(), testing::Not(testing::HasSubstr("200"))) << "it took too long";
    // A megabyte without a line end. What comes back does not matter, only that the server still
    // answers afterwards.
    const std::string endless(1 << 20, 'a');
    Stranger(*server, endless).Hear();
    EXPECT_EQ(Status("/notice/"), 200);
}

TEST_F(Sandbox, ANewcomerWaitsWhileEverybodyIsServed) {
    constexpr int kMostConnections = 64;
    const std::string request = "GET /thumbnails/none HTTP/1.1\r\n\r\n";
    Register();
    server->KeepHistory();
    std::list<Stranger> strangers;
    // No page is served before this has ended.
    Edit([&](Player&) {
        // Each request is in the history before the next stranger connects, so all 64 are in
        // progress when the 65th arrives. None of them is idle, so unlike in the test above nobody
        // may be dropped to make room.
        for (int count = 1; count <= kMostConnections; ++count) {
            strangers.emplace_back(*server, request);
            while (std::ssize(server->History()) < count) std::this_thread::yield();
        }
        strangers.emplace_back(*server, request);
        // Long enough to be turned away.
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    });
    for (const auto& stranger : strangers) EXPECT_THAT(stranger.Hear(), testing::StartsWith("HTTP/1.1 404"));
}

}  // namespace
