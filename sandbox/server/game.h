#pragma once

#include <mutex>

#include "net/network_const.h"
#include "sandbox/server/database.h"
#include "sandbox/server/endpoint.h"

namespace sandbox {

/// Answers API requests, one at a time and each in one transaction. Safe to call from any thread.
class Game {
public:
    /// `clock` gives Unix seconds.
    Game(const std::filesystem::path& dataFolder, std::uint32_t seed, std::function<std::int64_t()> clock);

    /// Takes and gives bodies as they are on the wire. Throws `Kp::DataError` for one that cannot be decoded.
    Bytes Answer(const Endpoint& endpoint, std::string_view path, std::string_view body);
    std::optional<Page::Content> Show(std::string_view path, std::function<std::string(const std::string&)> query);
    static Bytes Refuse(const Refusal& refusal);

    /// For tests: an account that has been through the tutorial, and a look at or change to any account.
    Player Seed(bool veteran);
    void Edit(std::string_view userId, const std::function<void(Player&)>& edit);
    /// For tests: changes the next reply of that endpoint, into what the sandbox's own rules never answer.
    void AmendNext(NetworkConst::API api, std::function<void(OrsolResponse&)> amend);

private:
    Player Identify(const Endpoint& endpoint, const Kp::Json& params);

    std::mutex mutex_;
    Database database_;
    std::mt19937 dice_;
    std::function<std::int64_t()> clock_;
    std::map<const Endpoint*, std::function<void(OrsolResponse&)>> amendments_;
};

/// Compares secrets in a time that does not depend on where they differ. An empty one matches nothing.
bool SameSecret(std::string_view a, std::string_view b);

}  // namespace sandbox
