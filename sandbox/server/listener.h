#pragma once

#include <httplib.h>

#include <list>
#include <thread>

namespace sandbox {

/// Serves each connection on a thread of its own, so that nobody waits for a peer that is slow or silent. A connection
/// carries one request. When there are too many, the one that has dawdled for longest makes room for a newcomer, who
/// waits only while every one of them is having its request carried out.
class Listener : public httplib::Server {
public:
    /// `patience`: how long, in real seconds, a request may take to arrive, and its reply to be taken.
    explicit Listener(std::chrono::seconds patience);
    /// Hangs up on everybody, and waits only for handlers that are running.
    ~Listener() override;

    /// Serves a port that has been bound, until the end.
    void Start();

private:
    class Connection;
    void Accept();
    /// False when nobody dawdles.
    bool MakeRoom();

    const std::chrono::seconds patience_;
    std::atomic<bool> isStopping_ = false;
    /// Belongs to `thread_` while that runs.
    std::list<Connection> connections_;
    std::thread thread_;
};

}  // namespace sandbox
