#pragma once

#include <deque>
#include <mutex>

#include "engine/core/callback.h"
#include "kp/web_socket.h"

namespace Kp {

/// A client for ws:// and wss:// addresses. The socket works on a thread of its own; its events reach the callbacks
/// inside `UpdateCheck`. A connection that fails reports as closed.
class WebSocketController {
public:
    /// Drops any earlier connection.
    void Connect(const std::string& url, engine::Action actionOpen, engine::Callback<const std::string&> actionMessage,
                 engine::Action actionClose);
    /// Once a frame. Reports the opening, the messages and the closing, in that order; a closing drops the messages
    /// that were not yet reported.
    void UpdateCheck();
    bool IsConnect() const;

    /// These do nothing without an open connection.
    void Send(const std::string& message);
    void SendPing();
    void Close();

private:
    struct Events {
        bool connected = false, opened = false, closed = false;
        std::deque<std::string> messageQueue;
    };
    void OnStateChanged(bool connected);

    /// Guards `events_`, which the socket's thread fills.
    mutable std::mutex lock_;
    Events events_;
    /// After those two, so that its thread has ended before they go.
    std::unique_ptr<WebSocket> webSocket_;
    engine::Action actionOpen_, actionClose_;
    engine::Callback<const std::string&> actionMessage_;
};

}  // namespace Kp
