/*
 * Runs a WebSocket client, plain or over TLS, with an event loop on a thread of its own for each
 * connection. The scheme of the address selects the client configuration, the constructor wires
 * the caller's handlers and starts the loop, and outgoing operations are posted to that loop
 * instead of touching the client from the caller's thread. Destruction stops the loop and joins
 * the thread.
 */
#include "kp/web_socket.h"

#define ASIO_STANDALONE
#include <thread>
#include <websocketpp/client.hpp>
#include <websocketpp/config/asio_client.hpp>

namespace Kp {
namespace {

using PlainConfig = websocketpp::config::asio_client;
using TlsConfig = websocketpp::config::asio_tls_client;

// The constructor template calls Secure for either configuration; this overload leaves a plain
// connection as it is.
void Secure(websocketpp::client<PlainConfig>&, const std::string&) {}

// The host is captured by value because the handler runs when a connection is created, after this
// call has returned. The server's certificate must chain to one of the system's default roots and
// name this host, or the handshake fails and the fail handler reports the connection as closed.
void Secure(websocketpp::client<TlsConfig>& client, const std::string& host) {
    client.set_tls_init_handler([host](auto) {
        auto context = std::make_shared<asio::ssl::context>(asio::ssl::context::tls_client);
        context->set_default_verify_paths();
        context->set_verify_mode(asio::ssl::verify_peer);
        context->set_verify_callback(asio::ssl::host_name_verification(host));
        return context;
    });
}

template <class Config>
class Connection final : public WebSocket {
public:
    Connection(const std::string& url, const Handlers& handlers) {
        client_.clear_access_channels(websocketpp::log::alevel::all);
        client_.clear_error_channels(websocketpp::log::elevel::all);
        client_.init_asio();
        Secure(client_, websocketpp::uri(url).get_host());
        client_.set_open_handler([handlers](auto) { handlers.opened(); });
        client_.set_message_handler([handlers](auto, auto message) {
            // Binary messages are dropped here.
            if (message->get_opcode() == websocketpp::frame::opcode::text) handlers.received(message->get_payload());
        });
        client_.set_close_handler([handlers](auto) { handlers.closed(); });
        client_.set_fail_handler([handlers](auto) { handlers.closed(); });

        std::error_code error;
        const auto connection = client_.get_connection(url, error);
        if (error) {
            // Returning now leaves thread_ without a thread, which is why the destructor tests
            // joinable.
            handlers.closed();
            return;
        }
        // The handle is stored before the thread starts, so posted operations can read it without
        // a lock.
        handle_ = client_.connect(connection);
        thread_ = std::thread([this] { client_.run(); });
    }

    ~Connection() override {
        // Without the stop, run would return only once the connection had ended, and the join
        // would wait for that.
        client_.stop();
        if (thread_.joinable()) thread_.join();
    }

    void Send(const std::string& text) override {
        Post([this, text](auto& error) { client_.send(handle_, text, websocketpp::frame::opcode::text, error); });
    }
    void Ping() override {
        Post([this](auto& error) { client_.ping(handle_, "", error); });
    }
    void Close() override {
        Post([this](auto& error) { client_.close(handle_, websocketpp::close::status::normal, "", error); });
    }

private:
    /// An operation fails only when the connection is not open, which the handlers report.
    template <class Operation>
    void Post(Operation operation) {
        asio::post(client_.get_io_service(), [operation] {
            std::error_code error;
            operation(error);
        });
    }

    websocketpp::client<Config> client_;
    websocketpp::connection_hdl handle_;
    std::thread thread_;
};

}  // namespace

std::unique_ptr<WebSocket> WebSocket::Open(const std::string& url, Handlers handlers) {
    // Searching backwards from position 0 can match only at the start, so this is a prefix test.
    if (url.rfind("wss:", 0) == 0) return std::make_unique<Connection<TlsConfig>>(url, handlers);
    return std::make_unique<Connection<PlainConfig>>(url, handlers);
}

}  // namespace Kp
