/*
 * Runs an HTTP or HTTPS server on a thread of its own, records what each POST brings and plays
 * back queued answers, with faults where asked. The handler runs on httplib's threads while the
 * test queues answers and reads requests, so a mutex guards both lists. The fixture's constructor
 * points the settings at this server and installs the fake dialogs before a test body runs.
 */
#include "tests/net/net_test.h"

#include <httplib.h>

#include "kp/settings.h"

namespace {

std::unique_ptr<httplib::Server> MakeSelfSignedServer() {
    const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(EVP_EC_gen("P-256"), EVP_PKEY_free);
    const std::unique_ptr<X509, decltype(&X509_free)> certificate(X509_new(), X509_free);
    // The validity starts a minute in the past and ends in an hour, so a test run falls inside it
    // and the certificate is refused for being self-signed, not for its dates.
    X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -60);
    X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 3600);
    X509_NAME* name = X509_get_subject_name(certificate.get());
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("127.0.0.1"), -1, -1,
                               0);
    X509_set_issuer_name(certificate.get(), name);
    X509_set_pubkey(certificate.get(), key.get());
    X509_sign(certificate.get(), key.get(), EVP_sha256());
    return std::make_unique<httplib::SSLServer>(certificate.get(), key.get());
}

}  // namespace

FakeServer::FakeServer(bool untrusted)
    : server_(untrusted ? MakeSelfSignedServer() : std::make_unique<httplib::Server>()) {
    server_->set_keep_alive_max_count(1);
    server_->set_tcp_nodelay(true);
    server_->Post(".*", [this](const httplib::Request& request, httplib::Response& response) {
        Answer answer = Reply(0);
        {
            const std::lock_guard lock(mutex_);
            requests_.push_back({request.path, request.body, request.get_header_value("Authorization")});
            if (!answers_.empty()) {
                answer = answers_.front();
                answers_.pop_front();
            }
        }
        // The lock is released by now, so a stalled request keeps neither Queue nor Requests
        // waiting. Only the destructor's flag ends the loop.
        while (answer.fault == Answer::Fault::Stall && !stopping_)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        response.status = answer.status;
        if (answer.fault != Answer::Fault::CutOff) return response.set_content(answer.body, "application/octet-stream");
        response.set_content_provider(answer.body.size(), "application/octet-stream",
                                      [answer](std::size_t, std::size_t, httplib::DataSink& sink) {
                                          // Half of the announced length is written and false ends
                                          // the transfer, so the client sees a broken reply, not a
                                          // short but complete one.
                                          sink.write(answer.body.data(), answer.body.size() / 2);
                                          return false;
                                      });
    });
    // Binding comes before the thread starts, so the address with its freely chosen port is known
    // at once.
    url = Format("{0}://127.0.0.1:{1}", untrusted ? "https" : "http", server_->bind_to_any_port("127.0.0.1"));
    thread_ = std::thread([this] { server_->listen_after_bind(); });
    while (!server_->is_running()) std::this_thread::yield();
}

FakeServer::~FakeServer() {
    // Must come before stop and join, or a stalled handler would never return and the destructor
    // would hang.
    stopping_ = true;
    server_->stop();
    thread_.join();
}

FakeServer::Answer FakeServer::Reply(int returnCode, std::string_view members) {
    return {NetworkManager::EncodeBody(Format(R"({{"status":{{"code":"api-{0}","message":"no"}}{1}{2}}})", returnCode,
                                              members.empty() ? "" : ",", members))};
}

void FakeServer::Queue(const Answer& answer, int times) {
    const std::lock_guard lock(mutex_);
    answers_.insert(answers_.end(), times, answer);
}

std::vector<FakeServer::Received> FakeServer::Requests() {
    const std::lock_guard lock(mutex_);
    return requests_;
}

NetTest::NetTest() {
    UseServer(server.url);
    ErrorDialogHost::Connect(dialogs);
}

void NetTest::UseServer(const std::string& url) {
    auto settings = Kp::Settings::Sandbox(url);
    settings.socialApiUrl = settings.socialUploadUrl = url;
    Kp::Settings::Use(settings);
}
