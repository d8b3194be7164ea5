#pragma once

#include "kp/json.h"
#include "net/network_const.h"
#include "net/response_data.h"

/// The one door to the game server: one request at a time, compressed and encrypted both ways.
class NetworkManager {
public:
    static NetworkManager& Instance();

    /// From the moment a request is accepted until just before its callback.
    static bool IsConnecting() { return Instance().connecting_; }

    /// Calls back exactly once, in a later frame. While another request is in flight it returns false instead, sends
    /// nothing and never calls back.
    bool HttpPost(NetworkConst::API api, const Kp::Json& postData, ResponseCallback finished);

    /// The number in a line such as "HTTP/1.1 200 OK"; 0 when there is none.
    static int ParseResponseCode(std::string_view statusLine);

    /// Ten times a full costume box.
    static constexpr std::size_t kLargestReply = 8 << 20;
    /// The body cipher: AES over gzip. `DecodeBody` throws `Kp::DataError`, also for a text that is longer than
    /// `limit`.
    static Bytes EncodeBody(std::string_view json);
    static std::string DecodeBody(std::string_view body, std::size_t limit = kLargestReply);

    /// Opens the dialog that suits the return code. `preSceneChangeAction` runs if the player leaves the retry dialog
    /// for the title.
    static void ShowCommonErrorDialog(int returnCode, const std::string& title, const std::string& message,
                                      bool canRetry = true, Action preSceneChangeAction = nullptr);
    static void ShowCommonErrorDialog(const ResponseData& response, Action preSceneChangeAction = nullptr);

private:
    void Attempt(std::string url, Bytes body, int attemptsLeft, ResponseCallback finished);

    bool connecting_ = false;
    engine::Scope exchange_;
};
