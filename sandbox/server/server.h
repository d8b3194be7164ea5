#pragma once

#include "sandbox/server/game.h"

namespace sandbox {

struct ServerOptions {
    std::filesystem::path dataFolder;
    /// 0 picks a free one.
    int port = 0;
    std::uint32_t seed = 1;
    /// Unix seconds; called from the server's threads. The system's clock when unset.
    std::function<std::int64_t()> clock = nullptr;
    /// How long, in real seconds, a request may take to arrive, and its reply to be taken.
    int patience = 30;
};

/// How a test makes a request fail. A request that times out has been carried out: only its reply is lost.
struct Fault {
    enum class Kind { Unavailable, Timeout, Garbage, Code, Missing };
    Kind kind = Kind::Unavailable;
    int code = 0;
};

/// Says how the call to a path is to fail, if at all. It runs on the server's threads, one call at a time.
using Saboteur = std::function<std::optional<Fault>(const std::string& path)>;

/// Serves the API, the packs and the web pages on 127.0.0.1, on threads of its own, for as long as it lives.
/// `Kp::Settings` must hold the body key. Throws `std::runtime_error` when it cannot start.
class Server {
public:
    explicit Server(ServerOptions options);
    ~Server();

    /// "http://127.0.0.1:PORT"
    std::string Url() const;
    Game& TheGame();

    /// Fails the next call whose path contains `path`, after `skip` others, through all the client's own attempts.
    void FailNext(std::string path, Fault fault, int skip = 0);
    /// Asked about every other call; the client's own attempts at a failing one are not calls of their own.
    void SetSaboteur(Saboteur saboteur);
    bool HasFaultWaiting() const;
    /// True once for each request that is being left to time out.
    bool TakeStall();
    /// The paths asked for so far, and those among the files that were not there. Kept only after `KeepHistory`.
    void KeepHistory();
    std::vector<std::string> History() const;
    std::vector<std::string> TakeMissing();

private:
    struct Running;
    std::unique_ptr<Running> running_;
};

}  // namespace sandbox
