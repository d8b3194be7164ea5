/*
 * Lets tests drive the network code against a local server and without a screen. A test queues
 * answers, posts a request with the callback from Keep, and steps frames with Finish until nothing
 * is in flight and the reply lies in the fixture's list. A failure can open a dialog, which the
 * fake keeps as plain strings until the test closes it with a button.
 */
#pragma once

#include <mutex>
#include <thread>

#include "net/dialog_util.h"
#include "net/network_manager.h"
#include "tests/support/engine_test.h"

namespace httplib {
class Server;
}

/// A loopback server that plays back prepared answers, and after them plain successes.
class FakeServer {
public:
    struct Answer {
        enum class Fault { None, Stall, CutOff };
        Bytes body;
        int status = 200;
        Fault fault = Fault::None;
    };
    struct Received {
        std::string path;
        Bytes body;
        std::string authorization;
        std::string Text() const { return NetworkManager::DecodeBody(body); }
    };

    /// With `untrusted`, it speaks https with a self-signed certificate.
    explicit FakeServer(bool untrusted = false);
    // Defined in the source file, because unique_ptr needs the complete httplib type to delete the
    // server, and here it is only declared.
    ~FakeServer();

    /// An encrypted reply; `members` is JSON text that goes beside the status.
    static Answer Reply(int returnCode, std::string_view members = "");
    void Queue(const Answer& answer, int times = 1);
    std::vector<Received> Requests();

    std::string url;

private:
    std::unique_ptr<httplib::Server> server_;
    std::thread thread_;
    std::mutex mutex_;
    std::deque<Answer> answers_;
    std::vector<Received> requests_;
    // Set by the destructor and read by the server's threads without the mutex, hence atomic.
    std::atomic<bool> stopping_ = false;
};

class FakeDialogs : public ErrorDialogHost {
public:
    void Show(const std::string&, const std::string& text, const std::vector<Button>& buttons,
              Callback<ButtonType> closed) override {
        message = text;
        labels.clear();
        // Joins the labels with single blanks, so a test can compare two buttons as one string,
        // such as "キャンセル OK".
        for (const auto& button : buttons) labels += (labels.empty() ? "" : " ") + button.label;
        closed_ = closed;
    }
    void ClearStage() override { events += "clear "; }
    void PushTitleScene() override { events += "title"; }

    bool IsOpen() const { return bool(closed_); }
    // Empties the slot before calling, so that a dialog opened by the callback itself stays open
    // and is not wiped afterwards.
    void Press(ButtonType type) { std::exchange(closed_, nullptr)(type); }

    std::string message, labels, events;

private:
    Callback<ButtonType> closed_;
};

class NetTest : public EngineTest {
protected:
    using ButtonType = ErrorDialogHost::ButtonType;

    NetTest();
    static void UseServer(const std::string& url);
    /// Steps until nothing is in flight.
    static void Finish() {
        ASSERT_TRUE(StepUntil([] { return !NetworkManager::IsConnecting(); }));
    }
    /// Adds to `responses`.
    ResponseCallback Keep() {
        return {scope, [this](const ResponseData& response) { responses.push_back(response); }};
    }

    FakeServer server;
    std::shared_ptr<FakeDialogs> dialogs = std::make_shared<FakeDialogs>();
    std::vector<ResponseData> responses;
    engine::Scope scope;
};
