#pragma once

#include <chrono>
#include <optional>

#include "engine/core/callback.h"
#include "engine/core/ref.h"
#include "engine/core/text.h"

namespace engine {

using HttpHeaders = std::vector<std::pair<std::string, std::string>>;

struct HttpRequest {
    std::string url;
    /// With a body the request is a POST.
    std::optional<Bytes> body = std::nullopt;
    HttpHeaders headers = {};
    /// For the whole exchange, in unscaled frame time.
    float timeoutSeconds = 30;
    std::size_t maxResponseBytes = std::size_t{256} << 20;
};

struct HttpResponse {
    enum class Outcome { Pending, Answered, Failed, TimedOut, Cancelled };
    Outcome outcome = Outcome::Pending;
    int status = 0;
    /// Such as "HTTP/1.1 200 OK".
    std::string statusLine;
    HttpHeaders headers;
    Bytes body;
    /// Empty exactly for a whole answer with a 2xx status. Fit for a log: it never holds the URL,
    /// nor words of the server's.
    std::string error;

    /// The name's case does not matter.
    std::optional<std::string> Header(std::string_view name) const;
};

/// One exchange. It can be polled, and is cancelled when its last reference goes unless a callback waits for it.
class HttpTransfer {
public:
    virtual ~HttpTransfer() = default;
    bool IsDone() const { return response.outcome != HttpResponse::Outcome::Pending; }
    /// Ends the exchange without a callback.
    virtual void Cancel() = 0;

    HttpResponse response;
    /// Of the download, 0 to 1.
    float progress = 0;
};

/// An http and https client that never blocks a frame. Certificates and host names are verified.
class Http {
public:
    /// The result arrives at the start of a later frame.
    static Ref<HttpTransfer> Send(HttpRequest request, Callback<const HttpResponse&> done = nullptr);

    /// For stepped clocks, which outrun any server: blocks until every exchange has its answer. One that takes
    /// longer than `patience` counts as stalled, is not waited for again and is left to its time-out.
    /// So does the last one left, as soon as `isStalled` says so.
    static void Settle(std::chrono::milliseconds patience, const std::function<bool()>& isStalled = nullptr);
    /// For stepped clocks too: exchanges begun from now on last at least this long, as on a slow line.
    static void SetLatency(float seconds);
};

}  // namespace engine
