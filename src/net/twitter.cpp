/*
 * Signs and sends OAuth 1.0a requests that obtain tokens and post tweets. A Parameters map holds a
 * request's fields together with its secrets; GenerateSignature separates them again, and the
 * header takes only a fixed list of keys. The body therefore has to be encoded from a map that the
 * secrets have not joined. Token replies pass through FetchToken, posting replies through Judge.
 * The player's path runs from GetRequestToken over the authorization page and its PIN to
 * GetAccessToken, whose tokens the posting routines take.
 */
#include "net/twitter.h"

#include "data/record_io.h"
#include "engine/platform/http.h"
#include "kp/crypt.h"
#include "kp/device.h"
#include "kp/settings.h"
#include "kp/uri.h"

namespace Twitter::API {
namespace {

using engine::HttpResponse;

// What is not listed here has to travel in the body: oauth_callback, status, media and media_ids
// are signed but do not appear in the header.
constexpr std::array<std::string_view, 7> OAuthParametersToIncludeInHeader{
    "oauth_version",      "oauth_nonce", "oauth_timestamp", "oauth_signature_method",
    "oauth_consumer_key", "oauth_token", "oauth_verifier"};
// These form the HMAC key or are its result, so they stay out of the signed text.
constexpr std::array<std::string_view, 3> SecretParameters{"oauth_consumer_secret", "oauth_token_secret",
                                                           "oauth_signature"};
// FetchToken reads these arrays through a span after it has waited, which works because they have
// static storage.
constexpr std::array kRequestTokenFields{"oauth_token", "oauth_token_secret"};
constexpr std::array kAccessTokenFields{"oauth_token", "oauth_token_secret", "user_id", "screen_name"};
constexpr int kLeastNonce = 123400;

std::string ApiUrl(std::string_view path) { return Kp::Settings::Current().socialApiUrl + std::string(path); }

// Gives an empty string for an absent key and adds nothing to the map. Without a token secret, the
// signing key thus ends in a bare "&".
std::string ValueOf(const Parameters& parameters, const std::string& key) {
    return parameters.contains(key) ? parameters.at(key) : "";
}

// Serves both the body and the signature. The map iterates in key order, which an OAuth signature
// calls for, and escaping keeps a "=" or "&" inside a value from breaking up the pairs: "a=b"
// becomes "a%3Db".
std::string EncodeForm(const Parameters& fields) {
    std::vector<std::string> pairs;
    for (const auto& [key, value] : fields) pairs.push_back(UrlEncode(key) + "=" + UrlEncode(value));
    return engine::Join(pairs, "&");
}

// Splits at the first "=", so "k=a=b" gives k the value "a=b". A pair without "=" is skipped, the
// first of two equal keys wins, and values stay percent-encoded as received.
Parameters ReadForm(std::string_view text) {
    Parameters fields;
    for (const std::string& pair : engine::Split(text, "&"))
        if (const auto equals = pair.find('='); equals != std::string::npos)
            fields.emplace(pair.substr(0, equals), pair.substr(equals + 1));
    return fields;
}

// Takes its arguments by value because it is still waiting, frame by frame, when the caller's
// temporaries may be gone.
Task<HttpResponse> Post(std::string url, Bytes body, std::string authorization) {
    engine::HttpRequest request{.url = url, .body = body, .headers = {{"Authorization", authorization}}};
    // The server signs a body that is declared as a form.
    request.headers.emplace_back(
        "Content-Type", engine::Contains(body, "=") ? "application/x-www-form-urlencoded" : "application/octet-stream");
    const auto transfer = engine::Http::Send(request);
    while (!transfer->IsDone()) co_await engine::NextFrame();
    co_return transfer->response;
}

/// The fields of a token reply; nothing when the exchange failed or one of the needed fields is empty.
Task<std::optional<Parameters>> FetchToken(const char* operation, std::string url, Bytes body, Parameters parameters,
                                           std::span<const char* const> needed) {
    const std::string authorization = GetFinalOAuthHeader("POST", url, parameters);
    const HttpResponse response = co_await Post(url, body, authorization);
    Parameters fields = ReadForm(response.body);
    // Indexing adds an empty entry for a missing key, so an absent field and an empty one fail
    // alike. After a success, at() in the callers finds each needed key.
    const auto isMissing = [&](const char* key) { return fields[key].empty(); };
    if (response.error.empty() && std::ranges::none_of(needed, isMissing)) co_return fields;
    Log::Warning("{0} - failed. error : {1}", operation,
                 response.error.empty() ? "the reply is incomplete" : response.error);
    co_return std::nullopt;
}

struct Outcome {
    bool success = false;
    std::string text;
};

// Success takes both a transfer without an error and a reply without an error element. In the
// second case the text stays empty, as it passes on only the HTTP client's errors.
Outcome Judge(const char* operation, const HttpResponse& response) {
    if (!response.error.empty()) {
        Log::Warning("{0} - failed. {1}\n{2}", operation, response.error, response.body);
        return {false, response.error};
    }
    constexpr std::string_view kOpen = "<error>";
    // Without an opening tag, the second search starts at npos and finds nothing, so the reply
    // counts as a success.
    const auto open = response.body.find(kOpen), close = response.body.find("</error>", open);
    if (close == std::string::npos) return {true, response.body};
    Log::Warning("PostTweet - failed. {0}", response.body.substr(open + kOpen.size(), close - open - kOpen.size()));
    return {};
}

// The same fields go into the body and the signature; if they differed, the server would compute
// another signature and refuse the request.
Task<HttpResponse> PostForm(const std::string& url, const Parameters& fields, const Consumer& consumer,
                            const AccessTokenResponse& access) {
    return Post(url, EncodeForm(fields), GetHeaderWithAccessToken("POST", url, consumer, access, fields));
}

// Takes the text form of the ID, which goes into the tweet's fields as it is. Unreadable JSON and
// an empty ID both give nothing, but only the former is logged here.
std::optional<std::string> ReadMediaId(std::string_view json) {
    try {
        std::string id = record::FromJson<MediaResponse>(json).media_id_string;
        if (!id.empty()) return id;
    } catch (const record::ReadError& error) {
        Log::Warning("PostMedia - failed. {0}", error.what());
    }
    return std::nullopt;
}

Routine PostStatus(std::string text, std::optional<std::string> image, Consumer consumer, AccessTokenResponse access,
                   PostTweetCallback callback) {
    // A text of 140 characters passes and one of 141 does not. An empty text is refused even when
    // there is an image.
    if (text.empty() || engine::CharacterCount(text) > MaxTweetTextLength) {
        Log::Warning("PostTweet - text[{0}] is empty or too long.", text);
        co_return callback(false, "");
    }
    Parameters status{{"status", text}};
    // The image goes first because the tweet names it by the ID that the upload returns. A failed
    // upload ends the routine, so the tweet is not posted without its image.
    if (image) {
        const std::string uploadUrl = Kp::Settings::Current().socialUploadUrl + "/1.1/media/upload.json";
        const Parameters media{{"media", *image}};
        const HttpResponse response = co_await PostForm(uploadUrl, media, consumer, access);
        const Outcome upload = Judge("PostMedia", response);
        if (!upload.success) co_return callback(false, upload.text);
        const auto mediaId = ReadMediaId(upload.text);
        if (!mediaId) co_return callback(false, "");
        status["media_ids"] = *mediaId;
    }
    const std::string url = ApiUrl("/1.1/statuses/update.json");
    const HttpResponse response = co_await PostForm(url, status, consumer, access);
    const Outcome outcome = Judge("PostTweet", response);
    callback(outcome.success, outcome.text);
}

}  // namespace

Routine GetRequestToken(Consumer consumer, RequestTokenCallback callback) {
    Parameters parameters{{"oauth_callback", "oob"}};
    // Encoded before the next call, which adds the consumer secret to the map. The body is just
    // "oauth_callback=oob".
    const Bytes body = EncodeForm(parameters);
    AddDefaultOAuthParams(parameters, consumer);
    const std::string url = ApiUrl("/oauth/request_token");
    const auto fields = co_await FetchToken("GetRequestToken", url, body, parameters, kRequestTokenFields);
    if (!fields) co_return callback(false, nullptr);
    callback(true, MakeRef<RequestTokenResponse>(fields->at("oauth_token"), fields->at("oauth_token_secret")));
}

Routine GetAccessToken(Consumer consumer, std::string requestToken, std::string pin, AccessTokenCallback callback) {
    Parameters parameters{{"oauth_token", requestToken}, {"oauth_verifier", pin}};
    AddDefaultOAuthParams(parameters, consumer);
    const std::string url = ApiUrl("/oauth/access_token");
    // The token and the PIN travel in the header. This single zero byte contains no "=", so Post
    // does not declare it as a form, and it takes no part in the signature.
    const Bytes body(1, '\0');
    const auto fields = co_await FetchToken("GetAccessToken", url, body, parameters, kAccessTokenFields);
    if (!fields) co_return callback(false, nullptr);
    callback(true, MakeRef<AccessTokenResponse>(fields->at("oauth_token"), fields->at("oauth_token_secret"),
                                                fields->at("user_id"), fields->at("screen_name")));
}

Routine PostTweet(std::string text, Consumer consumer, AccessTokenResponse access, PostTweetCallback callback) {
    return PostStatus(text, std::nullopt, consumer, access, callback);
}

Routine PostTweetWithMedia(std::string text, const Bytes& image, Consumer consumer, AccessTokenResponse access,
                           PostTweetCallback callback) {
    // The image is encoded before the routine is created, so the caller's bytes need not outlive
    // this call.
    return PostStatus(text, Kp::ToBase64(image), consumer, access, callback);
}

Routine PostTweetWithBase64Media(std::string text, std::string image, Consumer consumer, AccessTokenResponse access,
                                 PostTweetCallback callback) {
    return PostStatus(text, image, consumer, access, callback);
}

void OpenAuthorizationPage(std::string_view requestToken) {
    Kp::Utility::SocialUtility::OpenURL(ApiUrl("/oauth/authenticate?oauth_token=") + UrlEncode(requestToken));
}

// Each call makes a new nonce and timestamp, so every request needs a call of its own. The
// consumer secret joins the map too, which must not be sent as a body afterwards.
void AddDefaultOAuthParams(Parameters& parameters, const Consumer& consumer) {
    parameters["oauth_version"] = "1.0";
    parameters["oauth_nonce"] = GenerateNonce();
    parameters["oauth_timestamp"] = GenerateTimeStamp();
    parameters["oauth_signature_method"] = "HMAC-SHA1";
    parameters["oauth_consumer_key"] = consumer.key;
    parameters["oauth_consumer_secret"] = consumer.secret;
}

// Joins method, URL and fields with "&" and signs the result with HMAC-SHA1. The fields are
// escaped twice, first one by one and then as a whole: a=1 and b=2 end up as "a%3D1%26b%3D2".
std::string GenerateSignature(std::string_view method, std::string_view url, const Parameters& parameters) {
    Parameters open = parameters;
    std::erase_if(open, [](const auto& entry) { return std::ranges::count(SecretParameters, entry.first) > 0; });
    const std::string base = Format("{0}&{1}&{2}", method, UrlEncode(NormalizeUrl(url)), UrlEncode(EncodeForm(open)));
    const std::string key = UrlEncode(ValueOf(parameters, "oauth_consumer_secret")) + "&" +
                            UrlEncode(ValueOf(parameters, "oauth_token_secret"));
    return Kp::ToBase64(Kp::HmacSha1(key, base));
}

// The realm comes first, so each added field can begin with a comma. The signature covers all
// parameters but the secret ones, including those that the header leaves out.
std::string GetFinalOAuthHeader(std::string_view method, std::string_view url, const Parameters& parameters) {
    std::string header = "OAuth realm=\"Twitter API\"";
    const auto add = [&](std::string_view key, std::string_view value) {
        header += Format(",{0}=\"{1}\"", UrlEncode(key), UrlEncode(value));
    };
    for (const auto& [key, value] : parameters)
        if (std::ranges::count(OAuthParametersToIncludeInHeader, key) > 0) add(key, value);
    add("oauth_signature", GenerateSignature(method, url, parameters));
    return header;
}

// Works on its own copy of the parameters, so the secrets added here never reach the map from
// which PostForm encodes the body.
std::string GetHeaderWithAccessToken(std::string_view method, std::string_view url, const Consumer& consumer,
                                     const AccessTokenResponse& access, Parameters parameters) {
    AddDefaultOAuthParams(parameters, consumer);
    parameters["oauth_token"] = access.Token;
    parameters["oauth_token_secret"] = access.TokenSecret;
    return GetFinalOAuthHeader(method, url, parameters);
}

// The lower bound, 1E208 in hexadecimal, gives the nonce at least five digits; the upper one
// limits it to eight.
std::string GenerateNonce() { return Format("{0:X}", engine::Random::Range(kLeastNonce, INT32_MAX)); }

std::string GenerateTimeStamp() { return std::to_string(std::llrint(engine::Clock::UnixNow())); }

// The body, the header and the signature all use this one encoder. A second one that wrote a space
// as "+" instead of "%20" would make the signature fail.
std::string UrlEncode(std::string_view text) { return RFC3986Uri::EscapeDataString(text); }

// Only the scheme and host are lowercased, as a path may depend on case. Under https, Host:443
// becomes host, while Host:8443 keeps its port. The query is cut off and not signed, so a caller
// that adds one must also put its fields into the parameters.
std::string NormalizeUrl(std::string_view url) {
    url = url.substr(0, url.find_first_of("?#"));
    const auto scheme = url.find("://");
    const auto path = url.find('/', scheme == std::string_view::npos ? 0 : scheme + 3);
    std::string origin = engine::ToLower(url.substr(0, path));
    if (origin.ends_with(origin.starts_with("https:") ? ":443" : ":80")) origin.erase(origin.rfind(':'));
    return origin.append(path == std::string_view::npos ? "/" : url.substr(path));
}

}  // namespace Twitter::API
