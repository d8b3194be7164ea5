/*
 * Sends one HTTP request as a routine and reports how it ended. The two start methods only put the
 * request together and hand it to `Run`, which looks at the transfer once a frame until it is done
 * or `ConnectCancel` has been called. The transfer's outcome then picks one of the four callbacks.
 */
#include "kp/http_connection.h"

#include "kp/uri.h"

namespace Kp {
namespace {

// Only the values are escaped, so a key must be fit for an address as it is. The pairs a, 1 and b,
// 2 give "a=1&b=2".
std::string FormText(const HttpConnection::Parameters& parameters) {
    std::vector<std::string> pairs;
    for (const auto& [key, value] : parameters) pairs.push_back(key + "=" + EscapeURL(value));
    return engine::Join(pairs, "&");
}

}  // namespace

// The "?" is added whenever there are parameters, so `url` must not bring a query of its own then.
Routine HttpConnection::StartGetConnection(const std::string& url, const Parameters& parameters, float exitTime) {
    return Run({.url = parameters.empty() ? url : url + "?" + FormText(parameters), .timeoutSeconds = exitTime});
}

Routine HttpConnection::StartPostConnection(const std::string& url, const Parameters& parameters, float exitTime) {
    if (parameters.empty()) return StartGetConnection(url, parameters, exitTime);
    return Run({url, FormText(parameters), {{"Content-Type", "application/x-www-form-urlencoded"}}, exitTime});
}

// The request is taken by value because the routine lives on after the caller's `url` and
// `parameters` may be gone.
Routine HttpConnection::Run(engine::HttpRequest request) {
    // A cancellation asked for before this point is forgotten.
    connectCancel_ = false;
    connecting_ = true;
    const auto transfer = engine::Http::Send(std::move(request));
    while (!transfer->IsDone() && !connectCancel_) co_await engine::NextFrame();
    transfer->Cancel();
    // Cleared before the callbacks, so that they already find the connection idle.
    connecting_ = false;

    // The outcome decides, not `connectCancel_`: a transfer may have finished in the frame in
    // which it was cancelled.
    const auto& response = transfer->response;
    if (response.outcome == engine::HttpResponse::Outcome::Cancelled)
        onCancel();
    else if (response.outcome == engine::HttpResponse::Outcome::TimedOut)
        onTimeout();
    else if (response.error.empty())
        onComplete(response);
    else
        onError(response.error);
}

}  // namespace Kp
