#include "sandbox/server/server.h"

#include "data/game_data.h"
#include "data/item_util.h"
#include "data/records/login.h"
#include "engine/platform/http.h"
#include "kp/settings.h"
#include "net/network_manager.h"
#include "net/request_chain.h"
#include "tests/support/engine_test.h"

using NetworkConst::API;
using sandbox::Player;

namespace {

/// The client's own request code against a real server, without any screen.
class Sandbox : public EngineTest {
protected:
    Sandbox() {
        Start();
        NetworkAPI::GUID = "0123456789abcdef0123456789abcdef";
    }

    void Start() {
        server.reset();
        Kp::Settings::Use(Kp::Settings::Sandbox());
        server.emplace(sandbox::ServerOptions{.dataFolder = folder / "server", .clock = [this] { return now.load(); }});
        Kp::Settings::Use(Kp::Settings::Sandbox(server->Url()));
    }

    ResponseData Ask(const std::function<void(ResponseCallback)>& send) {
        std::optional<ResponseData> answer;
        send({engine::Owner::Forever(), [&](const ResponseData& response) { answer = response; }});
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

    int LogIn() {
        const auto response = Ask(NetworkAPI::Login);
        if (response.IsOk()) NetworkAPI::SessionID = response.Data->extraData->sessionId;
        return response.ReturnCode();
    }

    int Status(const std::string& path, std::optional<Bytes> body = std::nullopt) {
        const auto transfer = engine::Http::Send({server->Url() + path, std::move(body)});
        EXPECT_TRUE(StepUntil([&] { return transfer->IsDone(); }));
        return transfer->response.status;
    }

    void Edit(const std::function<void(Player&)>& edit) { server->TheGame().Edit(NetworkAPI::UserID, edit); }

    std::atomic<std::int64_t> now = 1'800'000'000;
    std::optional<sandbox::Server> server;
};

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
    EXPECT_EQ(GameData::userItemList.front()->name, "AP回復薬");
    EXPECT_TRUE(GameData::files.contains("dvnscript/dvnscript_webcommon"));
    for (const auto& costume : GameData::userCostumeList)
        EXPECT_GE(std::ssize(GameData::costumeLevelTable.at(costume->levelGroupId)), costume->maxLevel);

    Start();
    ASSERT_EQ(LogIn(), 0);
    const auto again = Ask(NetworkAPI::GetLoginBonus).Data;
    EXPECT_EQ(again->loginBonus->get, 1);
    EXPECT_EQ(again->userData->freeGem, bonus->userData->freeGem);
}

TEST_F(Sandbox, RefusesAWrongGuidOrSession) {
    Register();
    const std::string first = NetworkAPI::SessionID;
    ASSERT_EQ(LogIn(), 0);
    for (const std::string& session : {first, std::string()}) {
        NetworkAPI::SessionID = session;
        EXPECT_EQ(Ask(NetworkAPI::GetDeckList).ReturnCode(), sandbox::kNotLoggedIn);
    }
    NetworkAPI::GUID[0] = 'f';
    EXPECT_EQ(LogIn(), sandbox::kNotLoggedIn);
}

TEST_F(Sandbox, ARequestWhoseReplyIsLostIsPaidOnce) {
    Register();
    Edit([](Player& player) { player.Change(Player::Pool::Ap, -20); });
    server->FailNext("/apRecovery", {sandbox::Fault::Kind::Timeout});
    std::optional<ResponseData> last;
    NetworkAPI::ApRecovery(4, 1, {engine::Owner::Forever(), [&](const ResponseData& response) { last = response; }});
    while (!last) {
        engine::Http::Settle(std::chrono::seconds(30), [this] { return server->TakeStall(); });
        Frames();
    }
    EXPECT_EQ(std::exchange(last, {})->ReturnCode(), -2);

    NetworkAPI::Retry();
    ASSERT_TRUE(StepUntil([&] { return last.has_value(); }));
    EXPECT_EQ(last->Data->userData->ap, 10);
    Edit([](Player& player) { EXPECT_EQ(player.ItemCount(710), 2); });
}

TEST_F(Sandbox, ARefusalChangesNothingAndStaminaRefillsWithTime) {
    Register();
    Edit([](Player& player) { player.Change(Player::Pool::Ap, -5); });
    EXPECT_EQ(Ask([](auto done) { NetworkAPI::ApRecovery(4, 4, done); }).ReturnCode(), sandbox::kRefused);
    now += 2 * Const::ApRecoveryTime + 1;
    Edit([](Player& player) {
        EXPECT_EQ(player.ItemCount(710), 3);
        EXPECT_EQ(player.Current(Player::Pool::Ap), 17);
    });
}

TEST_F(Sandbox, TransferNeedsThePasswordWhichIsNotStored) {
    Register();
    const auto link = [this](const char* password) {
        return Ask([&](auto done) { NetworkAPI::DataLink("100000001", password, "", 1, done); });
    };
    EXPECT_EQ(link("").ReturnCode(), sandbox::kRefused);
    ASSERT_TRUE(Ask([](auto done) { NetworkAPI::SavePassword("opensesame", done); }).IsOk());
    EXPECT_EQ(link("opensesamE").ReturnCode(), sandbox::kRefused);
    EXPECT_EQ(link("opensesame").Data->userData->guid, NetworkAPI::GUID);
    for (const auto& file : std::filesystem::directory_iterator(folder / "server"))
        EXPECT_FALSE(engine::Contains(*engine::ReadFile(file), "opensesame"));
}

TEST_F(Sandbox, BadRequestsGetAnHttpErrorAndTheServerGoesOn) {
    EXPECT_EQ(Status("/login", "not a cipher text"), 400);
    EXPECT_EQ(Status("/login", NetworkManager::EncodeBody("{\"user_id\": [")), 400);
    EXPECT_EQ(Status("/login", NetworkManager::EncodeBody("{\"user_id\": []}")), 400);
    EXPECT_EQ(Status("/nothing", NetworkManager::EncodeBody("{}")), 404);
    for (const char* outside : {"/%2e%2e/config/sandbox.json", "/notice/..%2f..%2fconfig/sandbox.json", "//etc/passwd"})
        EXPECT_EQ(Status(outside), 404) << outside;
    EXPECT_EQ(Status("/notice/"), 200);
}

}  // namespace
