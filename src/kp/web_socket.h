#pragma once

#include <functional>
#include <memory>
#include <string>

namespace Kp {

/// One ws:// or wss:// connection, run on a thread of its own. Built as C++17, which its library needs, so it includes
/// nothing of the engine. Games use `WebSocketController`.
class WebSocket {
public:
    /// Called on the socket's thread, or `closed` inside `Open` for a malformed address; never after destruction.
    struct Handlers {
        std::function<void()> opened;
        std::function<void(const std::string&)> received;
        /// Also when the connection could not be made.
        std::function<void()> closed;
    };

    static std::unique_ptr<WebSocket> Open(const std::string& url, Handlers handlers);
    virtual ~WebSocket() = default;

    virtual void Send(const std::string& text) = 0;
    virtual void Ping() = 0;
    virtual void Close() = 0;
};

}  // namespace Kp
