#include "sandbox/server/listener.h"

#include <poll.h>

#include "engine/engine.h"

namespace sandbox {
namespace {

using Steady = std::chrono::steady_clock;

constexpr std::size_t kMostConnections = 64;
/// The request line and the headers.
constexpr std::size_t kLongestHead = 64 << 10;

}  // namespace

/// Reads and writes fail for good once the peer has taken too long or has been hung up on.
class Listener::Connection : public httplib::Stream {
public:
    Connection(int socket, std::chrono::seconds patience) : socket_(socket), patience_(patience) {}
    ~Connection() override {
        if (thread_.joinable()) thread_.join();
        close(socket_);
    }

    /// Takes any listener, so that only the form of `process_request` that the library has is compiled.
    void Serve(auto& listener) {
        thread_ = std::thread([this, &listener] {
            bool closed = false;
            const auto prepare = [this, &listener](httplib::Request& request) {
                // Each range would be a copy of its part of the file. The client asks for none.
                request.ranges.clear();
                // The library would unpack the body of a method that nobody serves without any bound.
                request.headers.erase("Content-Encoding");
                mayStillCome_ = listener.payload_max_length_ + kLongestHead;
            };
            // Newer versions also want both addresses, for their log.
            if constexpr (requires { listener.process_request(*this, true, closed, prepare); })
                listener.process_request(*this, true, closed, prepare);
            else
                listener.process_request(*this, "", 0, "", 0, true, closed, prepare);
            HangUp();
            isOver_ = true;
        });
    }

    bool IsOver() const { return isOver_; }
    bool IsWaiting() const { return isWaiting_; }
    /// Those who have not even asked come first, then those who have kept the server waiting for longer.
    bool DawdlesMoreThan(const Connection& other) const {
        return std::pair(turn_ == POLLOUT, turnBegan_.load()) <
               std::pair(other.turn_ == POLLOUT, other.turnBegan_.load());
    }
    /// From any thread.
    void HangUp() { shutdown(socket_, SHUT_RDWR); }

    ssize_t read(char* data, std::size_t size) override {
        if (unread_.empty()) {
            const ssize_t count =
                Transfer(POLLIN, [&] { return recv(socket_, buffer_, std::min(sizeof buffer_, mayStillCome_), 0); });
            if (count <= 0) return count;
            unread_ = {buffer_, static_cast<std::size_t>(count)};
            mayStillCome_ -= unread_.size();
        }
        size = unread_.copy(data, size);
        unread_.remove_prefix(size);
        return static_cast<ssize_t>(size);
    }
    ssize_t write(const char* data, std::size_t size) override {
        return Transfer(POLLOUT, [&] { return send(socket_, data, size, MSG_NOSIGNAL); });
    }
    bool is_readable() const override { return true; }
    bool is_writable() const override { return true; }
    void get_remote_ip_and_port(std::string&, int&) const override {}
    void get_local_ip_and_port(std::string&, int&) const override {}
    int socket() const override { return socket_; }

private:
    /// Tries again whenever the peer has moved, for as long as its turn may last.
    ssize_t Transfer(short turn, const std::function<ssize_t()>& attempt) {
        if (turn_.exchange(turn) != turn) turnBegan_ = Steady::now();
        for (;;) {
            const ssize_t count = attempt();
            if (count >= 0 || (errno != EAGAIN && errno != EINTR)) return count;
            const auto left = turnBegan_.load() + patience_ - Steady::now();
            pollfd peer{socket_, turn, 0};
            isWaiting_ = true;
            const bool moved =
                left.count() > 0 &&
                poll(&peer, 1, static_cast<int>(std::chrono::ceil<std::chrono::milliseconds>(left).count())) != 0;
            isWaiting_ = false;
            if (!moved) return -1;
        }
    }

    const int socket_;
    const std::chrono::seconds patience_;
    char buffer_[4096];
    std::string_view unread_;
    std::size_t mayStillCome_ = kLongestHead;
    std::atomic<short> turn_ = POLLIN;
    std::atomic<Steady::time_point> turnBegan_ = Steady::now();
    std::atomic<bool> isWaiting_ = false, isOver_ = false;
    std::thread thread_;
};

Listener::Listener(std::chrono::seconds patience) : patience_(patience) {}

Listener::~Listener() {
    isStopping_ = true;
    shutdown(svr_sock_, SHUT_RDWR);
    if (thread_.joinable()) thread_.join();
    for (auto& connection : connections_) connection.HangUp();
    connections_.clear();
    close(svr_sock_);
}

void Listener::Start() {
    // The library's own queue is so short that a few who connect at once hold up everybody.
    ::listen(svr_sock_, SOMAXCONN);
    thread_ = std::thread([this] { Accept(); });
}

void Listener::Accept() {
    while (!isStopping_) {
        const int socket = accept4(svr_sock_, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
        if (socket < 0) {
            // Also when the process has no descriptor left.
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            continue;
        }
        while (!MakeRoom() && !isStopping_) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        connections_.emplace_back(socket, patience_).Serve(*this);
    }
}

bool Listener::MakeRoom() {
    connections_.remove_if([](const auto& connection) { return connection.IsOver(); });
    if (connections_.size() < kMostConnections) return true;
    auto slowest = connections_.end();
    for (auto each = connections_.begin(); each != connections_.end(); ++each)
        if (each->IsWaiting() && (slowest == connections_.end() || each->DawdlesMoreThan(*slowest))) slowest = each;
    if (slowest == connections_.end()) return false;
    slowest->HangUp();
    connections_.erase(slowest);
    return true;
}

}  // namespace sandbox
