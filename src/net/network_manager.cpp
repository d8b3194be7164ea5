/*
 * Carries one request at a time to the game server and turns whatever comes back into a
 * ResponseData. HttpPost encodes the JSON once and starts the first Attempt; a failed attempt
 * starts the next with the same address and body until none is left. The last outcome passes
 * through FromFailure or FromAnswer to the callback, so a caller sees one result and not the tries
 * before it.
 */
#include "net/network_manager.h"

#include "engine/platform/http.h"
#include "kp/gzip_api.h"

using engine::HttpResponse;
using namespace NetworkConst::ReturnCode;

namespace {

std::optional<NetworkManager> instance;
const engine::OnReset reset{[] { instance.reset(); }};

ResponseData FromFailure(const HttpResponse& http) {
    Log::Warning("The server cannot be reached, or refuses: {0}", http.error);
    if (http.outcome == HttpResponse::Outcome::TimedOut)
        return ResponseData::Failure(0, CODE_HTTP_RESPONSE_NODATA, CODE_HTTP_RESPONSE_NODATA);
    // An error with status 503 passes 503 on as its last value, while one with a status below 300
    // passes -1.
    const bool hasErrorStatus = http.status >= 300;
    return ResponseData::Failure(0, CODE_HTTP_ERROR, hasErrorStatus ? http.status : CODE_HTTP_ERROR);
}

ResponseData FromAnswer(const HttpResponse& http) {
    const int status = NetworkManager::ParseResponseCode(http.statusLine);
    // A body that cannot be decoded ends as an ordinary failed response, so the callback still
    // runs.
    try {
        ResponseData response;
        response.SetResponse(status, NetworkManager::DecodeBody(http.body));
        return response;
    } catch (const Kp::DataError& error) {
        Log::Warning("Undecodable reply: {0}", error.what());
        return ResponseData::Failure(status, CODE_HTTP_ERROR, CODE_HTTP_ERROR);
    }
}

}  // namespace

NetworkManager& NetworkManager::Instance() { return instance ? *instance : instance.emplace(); }

bool NetworkManager::HttpPost(NetworkConst::API api, const Kp::Json& postData, ResponseCallback finished) {
    if (connecting_) return false;
    std::string url = NetworkConst::GetApiBaseURL().append(NetworkConst::API_PATH(api));
    Attempt(std::move(url), EncodeBody(postData.Dump()), NetworkConst::RetryCount, std::move(finished));
    connecting_ = true;
    return true;
}

void NetworkManager::Attempt(std::string url, Bytes body, int attemptsLeft, ResponseCallback finished) {
    const auto ended = [=, this](const HttpResponse& http) {
        const bool failed = !http.error.empty();
        // Starts another attempt while 3 or 2 are left and lets the failure through at 1.
        // `connecting_` stays true in between, so no other request can slip in.
        if (failed && attemptsLeft > 1) return Attempt(url, body, attemptsLeft - 1, finished);
        // Cleared before the callback, which may post the next request.
        connecting_ = false;
        finished(failed ? FromFailure(http) : FromAnswer(http));
    };
    engine::Http::Send({.url = url, .body = body, .timeoutSeconds = NetworkConst::TimeoutSec}, {exchange_, ended});
}

int NetworkManager::ParseResponseCode(std::string_view statusLine) {
    const auto parts = engine::Split(statusLine, " ");
    return parts.size() < 3 ? 0 : engine::ParseInt(parts[1]).value_or(0);
}

Bytes NetworkManager::EncodeBody(std::string_view json) {
    // Compression comes first because encrypted bytes hardly shrink; DecodeBody undoes the two in
    // reverse.
    return Kp::Crypt::EnCrypt(Kp::GZipApi::Compress(json), Kp::PaddingMode::PKCS7, Kp::Crypt::AesKey(),
                              Kp::Crypt::AesIV());
}

std::string NetworkManager::DecodeBody(std::string_view body, std::size_t limit) {
    return Kp::GZipApi::Decompress(
        Kp::Crypt::Decrypt(body, Kp::PaddingMode::PKCS7, Kp::Crypt::AesKey(), Kp::Crypt::AesIV()), limit);
}
