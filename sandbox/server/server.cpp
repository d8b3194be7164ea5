/*
 * Runs an HTTP server on the loopback address: a POST is answered by the game's endpoints, a GET
 * by one of its pages or else by a file of the content folder. Both pass through `Serve`, which
 * looks for a fault armed for the path, carries the request out unless the fault rules that out,
 * and then lets the fault spoil the reply. The listener's threads and the callers of `Server`
 * share the faults, the stall counters and the history under one mutex.
 */
#include "sandbox/server/server.h"

#include <condition_variable>
#include <iostream>

#include "net/network_const.h"
#include "sandbox/server/listener.h"

namespace sandbox {
namespace {

constexpr const char* kHost = "127.0.0.1";
constexpr const char* kBinary = "application/octet-stream";
/// Several times a posted room with its picture.
constexpr std::size_t kLargestBody = 4 << 20;

std::int64_t SystemClock() { return std::time(nullptr); }

const char* ContentType(const std::filesystem::path& file) {
    static const std::map<std::string, const char*> kTypes = {
        {".html", "text/html; charset=utf-8"}, {".css", "text/css"}, {".png", "image/png"}, {".jpg", "image/jpeg"}};
    // The match is case-sensitive and includes the dot: "a.png" is an image, "a.PNG" goes out as
    // plain binary.
    const auto found = kTypes.find(file.extension());
    return found == kTypes.end() ? kBinary : found->second;
}

}  // namespace

struct Server::Running {
    struct ArmedFault {
        std::string path;
        Fault fault;
        int skip = 0, attempts = 0;
    };

    explicit Running(ServerOptions options)
        : game(options.dataFolder, options.seed, options.clock ? options.clock : SystemClock),
          http(std::chrono::seconds(options.patience)) {
        http.set_payload_max_length(kLargestBody);
        http.set_tcp_nodelay(true);
        // Lets a restarted server bind a port whose old connections still linger. On Linux this
        // option does not let two listeners share a port, so a second server on it fails at the
        // bind below.
        http.set_socket_options([](int socket) {
            const int on = 1;
            setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
        });
        http.Get(".*", [this](const auto& request, auto& response) { Serve(request, "", response); });
        // Read here because the library would take a body without a content type for a form.
        http.Post(".*", [this](const auto& request, auto& response, const httplib::ContentReader& read) {
            Bytes body;
            // Returning false stops the reader, so a body that outgrows `kLargestBody` ends in
            // status 400. It never reaches `Serve` and uses up no armed fault.
            const auto append = [&](const char* data, std::size_t size) {
                return body.append(data, size).size() <= kLargestBody;
            };
            if (request.is_multipart_form_data() || !read(append))
                response.status = 400;
            else
                Serve(request, body, response);
        });

        // Bound before the start, so `Url` names the real port once the constructor returns, even
        // when 0 was asked for. Either way of binding leaves -1 on failure.
        port = options.port == 0                        ? http.bind_to_any_port(kHost)
               : http.bind_to_port(kHost, options.port) ? options.port
                                                        : -1;
        if (port < 0)
            throw std::runtime_error(
                Format("cannot listen on {0}:{1}; is another sandbox running?", kHost, options.port));
        http.Start();
    }

    // Wakes the requests that `Spoil` is holding. The members are destroyed after this body, the
    // listener first, and its threads could not end while one of them still waited.
    ~Running() {
        {
            const std::lock_guard lock(mutex);
            stopping = true;
        }
        stallOver.notify_all();
    }

    void Serve(const httplib::Request& request, const Bytes& body, httplib::Response& response) {
        const bool isApi = request.method == "POST";
        // Asked before anything is carried out, since every kind of fault but `Timeout` keeps the
        // request from the game. A request that times out does run, and `Spoil` then holds back
        // its reply.
        const auto fault = FaultFor(request.path, isApi);
        try {
            if (!fault || fault->kind == Fault::Kind::Timeout)
                isApi ? Answer(request.path, body, response) : SendPage(request, response);
        } catch (const Kp::DataError&) {
            response.status = 400;
        } catch (const std::exception& failure) {
            std::cerr << "sandbox: " << request.path << ": " << failure.what() << std::endl;
            response.status = 500;
        }
        if (fault) Spoil(*fault, response);
    }

    void Answer(const std::string& path, const Bytes& body, httplib::Response& response) {
        if (const Endpoint* endpoint = Endpoint::Find(path))
            response.set_content(game.Answer(*endpoint, path, body), kBinary);
        else
            NotFound(path, response);
    }

    void SendPage(const httplib::Request& request, httplib::Response& response) {
        const auto query = [&](const std::string& key) { return request.get_param_value(key.c_str()); };
        if (const auto page = game.Show(request.path, query))
            response.set_content(page->body, page->type);
        else
            SendFile(request.path, response);
    }

    void SendFile(const std::string& path, httplib::Response& response) {
        std::optional<std::filesystem::path> file;
        if (path.starts_with('/'))
            file = engine::PathInside(engine::Folders::Install() / "content", std::string_view(path).substr(1));
        // The overloads with an error code return false instead of throwing, so a failed lookup
        // ends in 404. A folder stands for its index.html.
        std::error_code ignored;
        if (file && std::filesystem::is_directory(*file, ignored)) *file /= "index.html";
        if (file && std::filesystem::is_regular_file(*file, ignored))
            response.set_content(engine::ReadFile(*file).value(), ContentType(*file));
        else
            NotFound(path, response);
    }

    void NotFound(const std::string& path, httplib::Response& response) {
        response.status = 404;
        const std::lock_guard lock(mutex);
        if (keepHistory) missing.push_back(path);
    }

    // Takes the first armed fault whose text occurs in the path, and asks the saboteur only if
    // there is none. A fault that is still skipping lets the call pass, even if a later one would
    // match. The saboteur runs under the mutex, so it must not call the `Server` methods that lock
    // it.
    std::optional<Fault> FaultFor(const std::string& path, bool isApi) {
        const std::lock_guard lock(mutex);
        if (keepHistory) history.push_back(path);
        auto armed = std::ranges::find_if(faults, [&](const auto& f) { return engine::Contains(path, f.path); });
        if (armed == faults.end() && saboteur)
            if (const auto chosen = saboteur(path)) armed = faults.insert(armed, {path, *chosen});
        // With a skip of 2, two matching calls lower it to 0 and pass, and the third fails.
        if (armed == faults.end() || armed->skip-- > 0) return std::nullopt;

        // A copy, since the erase below destroys the original.
        const Fault fault = armed->fault;
        const bool clientTriesAgain =
            isApi && (fault.kind == Fault::Kind::Unavailable || fault.kind == Fault::Kind::Timeout);
        // A POST that is unavailable or times out is tried again, so its fault stays until
        // `RetryCount` attempts have failed. Any other is over after one reply.
        if (!clientTriesAgain || ++armed->attempts == NetworkConst::RetryCount) faults.erase(armed);
        return fault;
    }

    void Spoil(const Fault& fault, httplib::Response& response) {
        switch (fault.kind) {
            case Fault::Kind::Garbage:
                return response.set_content("<html>not what was asked for</html>", kBinary);
            case Fault::Kind::Code:
                return response.set_content(Game::Refuse({fault.code, "エラーが発生しました。"}), kBinary);
            case Fault::Kind::Timeout: {
                // By the time of the next stall, the client has given this one up.
                std::unique_lock lock(mutex);
                // Each stall takes the next number and waits until a newer one appears or the
                // server stops: stall 2 releases stall 1, then waits itself.
                const int ours = ++stalls;
                stallOver.notify_all();
                stallOver.wait(lock, [&] { return stopping || stalls != ours; });
                [[fallthrough]];
            }
            case Fault::Kind::Unavailable:
                response.status = 503;
                return;
            case Fault::Kind::Missing:
                response.status = 404;
        }
    }

    Game game;
    int port = 0;

    /// Guards what follows, up to the listener.
    std::mutex mutex;
    std::condition_variable stallOver;
    std::vector<ArmedFault> faults;
    Saboteur saboteur;
    std::vector<std::string> history, missing;
    int stalls = 0, stallsTaken = 0;
    bool keepHistory = false, stopping = false;

    /// The last member, so that its threads end before what they use.
    Listener http;
};

Server::Server(ServerOptions options) : running_(std::make_unique<Running>(std::move(options))) {}
Server::~Server() = default;

std::string Server::Url() const { return Format("http://{0}:{1}", kHost, running_->port); }
Game& Server::TheGame() { return running_->game; }

void Server::FailNext(std::string path, Fault fault, int skip) {
    const std::lock_guard lock(running_->mutex);
    running_->faults.push_back({std::move(path), fault, skip});
}

void Server::SetSaboteur(Saboteur saboteur) {
    const std::lock_guard lock(running_->mutex);
    running_->saboteur = std::move(saboteur);
}

bool Server::HasFaultWaiting() const {
    const std::lock_guard lock(running_->mutex);
    // A fault that has failed one attempt no longer counts as waiting, though it may stay armed
    // for the client's further attempts.
    return std::ranges::any_of(running_->faults, [](const auto& armed) { return armed.attempts == 0; });
}

bool Server::TakeStall() {
    const std::lock_guard lock(running_->mutex);
    // `stallsTaken` catches up with `stalls`, so the next call returns false until another request
    // stalls.
    return std::exchange(running_->stallsTaken, running_->stalls) != running_->stalls;
}

void Server::KeepHistory() {
    const std::lock_guard lock(running_->mutex);
    running_->keepHistory = true;
}

std::vector<std::string> Server::History() const {
    const std::lock_guard lock(running_->mutex);
    return running_->history;
}

std::vector<std::string> Server::TakeMissing() {
    const std::lock_guard lock(running_->mutex);
    return std::exchange(running_->missing, {});
}

}  // namespace sandbox
