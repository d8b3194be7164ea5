/*
 * Carries socket events over to whichever thread calls UpdateCheck. The socket's handlers only
 * record state changes and messages in events_ under the lock; UpdateCheck takes the record out
 * and runs the callbacks from it. Outgoing calls go straight to the socket and are ignored before
 * the first Connect.
 */
#include "kp/web_socket_controller.h"

namespace Kp {

void WebSocketController::Connect(const std::string& url, engine::Action actionOpen,
                                  engine::Callback<const std::string&> actionMessage, engine::Action actionClose) {
    // Destroying the old socket joins its thread, so events_ and the callbacks can then be
    // replaced without the lock.
    webSocket_ = nullptr;
    events_ = {};
    actionOpen_ = std::move(actionOpen);
    actionMessage_ = std::move(actionMessage);
    actionClose_ = std::move(actionClose);
    const auto received = [this](const std::string& text) {
        const std::lock_guard held(lock_);
        if (!text.empty()) events_.messageQueue.push_back(text);
    };
    webSocket_ = WebSocket::Open(url, {[this] { OnStateChanged(true); }, received, [this] { OnStateChanged(false); }});
}

void WebSocketController::OnStateChanged(bool connected) {
    const std::lock_guard held(lock_);
    events_.connected = connected;
    (connected ? events_.opened : events_.closed) = true;
    events_.messageQueue.clear();
}

void WebSocketController::UpdateCheck() {
    std::unique_lock held(lock_);
    // Only connected is carried over, so each event is reported once. The callbacks run after the
    // unlock because the mutex is not recursive: a callback that called IsConnect under the lock
    // would deadlock.
    const auto events = std::exchange(events_, {.connected = events_.connected});
    held.unlock();

    if (events.opened) actionOpen_();
    for (const auto& message : events.messageQueue) actionMessage_(message);
    if (events.closed) actionClose_();
}

bool WebSocketController::IsConnect() const {
    const std::lock_guard held(lock_);
    return events_.connected;
}

void WebSocketController::Send(const std::string& message) {
    if (webSocket_) webSocket_->Send(message);
}

void WebSocketController::SendPing() {
    if (webSocket_) webSocket_->Ping();
}

void WebSocketController::Close() {
    if (webSocket_) webSocket_->Close();
}

}  // namespace Kp
