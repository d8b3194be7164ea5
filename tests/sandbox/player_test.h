#pragma once

#include "data/api.h"
#include "kp/settings.h"
#include "net/network_manager.h"
#include "sandbox/server/game.h"
#include "tests/support/engine_test.h"

namespace sandbox {

using NetworkConst::API;

/// A new account, whose requests go straight to the endpoints.
class SandboxPlayer : public EngineTest {
protected:
    SandboxPlayer() {
        Kp::Settings::Use(Kp::Settings::Sandbox());
        player.sessionId = "open";
    }

    /// Sends a request for `player`, who is saved before it and loaded after it. `params` begins with a comma.
    Ref<R> Ask(API api, std::string_view params = "") {
        game.Edit(player.userId, [&](Player& saved) { saved = player; });
        const auto json = Format(R"({{"user_id":"{0}","guid":"{1}","session_id":"open","serial":{2}{3}}})",
                                 player.userId, player.guid, ++requests, params);
        const auto path = NetworkConst::API_PATH(api);
        const Bytes body = game.Answer(*Endpoint::Find(path), path, NetworkManager::EncodeBody(json));
        game.Edit(player.userId, [&](Player& saved) { player = saved; });
        return record::ReadReply(NetworkManager::DecodeBody(body));
    }
    static bool IsRefused(const Ref<R>& reply) { return reply->status->code.ends_with("-430"); }

    Game game{folder / "server", 1, [] { return 1'800'000'000; }};
    Player player = game.Seed(false);
    int requests = 0;
};

}  // namespace sandbox
