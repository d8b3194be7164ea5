/*
 * Gives tests sandbox settings and keeps the message of each OK dialog, without its title, for
 * Messages() to return.
 */
#pragma once

#include "app/ports.h"
#include "kp/settings.h"
#include "tests/support/engine_test.h"

/// Has no server: every download is refused.
class AppTest : public EngineTest {
protected:
    AppTest() {
        Kp::Settings::Use(Kp::Settings::Sandbox("http://127.0.0.1:1"));
        ConnectNotices();
    }

    // Must be called again after engine::ResetAll(), as the corrupt store test does; the messages
    // gathered so far stay in notices_.
    void ConnectNotices() { Notices::Connect(notices_); }
    const std::vector<std::string>& Messages() const { return notices_->messages; }

private:
    struct RecordedNotices : Notices {
        std::vector<std::string> messages;
        void ShowOkDialog(const std::string&, const std::string& message) override { messages.push_back(message); }
    };
    std::shared_ptr<RecordedNotices> notices_ = std::make_shared<RecordedNotices>();
};
