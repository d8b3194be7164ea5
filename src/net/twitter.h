#pragma once

#include "data/record.h"

/// An OAuth 1.0a client for the social network, whose hosts are settings. Tokens are never logged or stored.
namespace Twitter {

struct RequestTokenResponse {
    std::string Token, TokenSecret;
};

struct AccessTokenResponse {
    std::string Token, TokenSecret, UserId, ScreenName;
};

// clang-format off
struct strctImage {
    RECORD_FIELDS(
        (std::string, image_type, "image_type")
        (std::int64_t, w, "w")
        (std::int64_t, h, "h")
    )
};

struct MediaResponse {
    RECORD_FIELDS(
        (std::int64_t, media_id, "media_id")
        (std::string, media_id_string, "media_id_string")
        (std::int64_t, size, "size")
        (std::int64_t, expires_after_secs, "expires_after_secs")
        (Ref<strctImage>, image, "image")
    )
};
// clang-format on

/// The first argument says whether it succeeded; the record is present exactly then.
using RequestTokenCallback = Callback<bool, Ref<RequestTokenResponse>>;
using AccessTokenCallback = Callback<bool, Ref<AccessTokenResponse>>;
/// The text is the reply on success, and otherwise the HTTP client's error, if there was one.
using PostTweetCallback = Callback<bool, const std::string&>;

struct Consumer {
    std::string key, secret;
};

namespace API {

using Parameters = std::map<std::string, std::string>;

inline constexpr int MaxTweetTextLength = 140;

// The caller starts these routines. Each calls back once and retries nothing.
Routine GetRequestToken(Consumer consumer, RequestTokenCallback callback);
Routine GetAccessToken(Consumer consumer, std::string requestToken, std::string pin, AccessTokenCallback callback);
Routine PostTweet(std::string text, Consumer consumer, AccessTokenResponse access, PostTweetCallback callback);
Routine PostTweetWithMedia(std::string text, const Bytes& image, Consumer consumer, AccessTokenResponse access,
                           PostTweetCallback callback);
Routine PostTweetWithBase64Media(std::string text, std::string image, Consumer consumer, AccessTokenResponse access,
                                 PostTweetCallback callback);

/// Opens the page on which the player reads the PIN.
void OpenAuthorizationPage(std::string_view requestToken);

void AddDefaultOAuthParams(Parameters& parameters, const Consumer& consumer);
/// The secrets among the parameters form the signing key; the others are signed.
std::string GenerateSignature(std::string_view method, std::string_view url, const Parameters& parameters);
std::string GetFinalOAuthHeader(std::string_view method, std::string_view url, const Parameters& parameters);
std::string GetHeaderWithAccessToken(std::string_view method, std::string_view url, const Consumer& consumer,
                                     const AccessTokenResponse& access, Parameters parameters);
std::string GenerateNonce();
std::string GenerateTimeStamp();
std::string UrlEncode(std::string_view text);
/// Scheme, host, a port other than the scheme's own, and path.
std::string NormalizeUrl(std::string_view url);

}  // namespace API
}  // namespace Twitter
