/*
 * Runs HTTP transfers on one libcurl multi handle, driven by the frame loop. Send starts a
 * transfer and adds it to a shared list; Pump lets libcurl move data, which gathers in the
 * transfer's own incoming answer. Deliver, once a frame, drops what nobody wants, pumps, publishes
 * answers that are due and then calls their callbacks. Settle waits for the network without
 * publishing anything, so callbacks still run only in Deliver. A reset cancels every transfer in
 * the list.
 */
#include "engine/platform/http.h"

#include <curl/curl.h>

#include "engine/core/format.h"
#include "engine/core/frame.h"
#include "engine/core/reset.h"
#include "engine/core/time.h"

namespace engine {
namespace {

using Outcome = HttpResponse::Outcome;

float latency = 0;

CURLM* Multi() {
    // The comma runs the global setup before the multi handle is made, and the static does both
    // just once.
    static CURLM* const multi = (curl_global_init(CURL_GLOBAL_DEFAULT), curl_multi_init());
    return multi;
}

/// Gathers its answer apart from `response`, which changes only at the start of a frame.
class CurlTransfer final : public HttpTransfer {
public:
    CurlTransfer(HttpRequest request, Callback<const HttpResponse&> callback)
        : done(std::move(callback)),
          request_(std::move(request)),
          earliest_(Time::UnscaledNow() + latency),
          deadline_(Time::UnscaledNow() + request_.timeoutSeconds) {
        CURLM* multi = Multi();
        easy_ = curl_easy_init();
        Configure();
        curl_multi_add_handle(multi, easy_);
    }
    ~CurlTransfer() override { Close(); }

    void Cancel() override {
        // Cleared even when the answer is already in, so that no callback follows a cancel.
        done = nullptr;
        if (!IsDone()) End(Outcome::Cancelled, "cancelled");
    }

    // Turns false once the answer is complete, which may be before it is published.
    bool IsOnTheWire() const { return easy_ != nullptr; }

    // Any HTTP status counts as Answered: a 404 has that outcome and also the error "HTTP status
    // 404". The status must be read before Close frees the handle.
    void Finished(CURLcode code) {
        long status = 0;
        curl_easy_getinfo(easy_, CURLINFO_RESPONSE_CODE, &status);
        incoming_.status = static_cast<int>(status);
        incoming_.outcome = code == CURLE_OK ? Outcome::Answered : Outcome::Failed;
        if (code != CURLE_OK)
            incoming_.error = curl_easy_strerror(code);
        else if (status / 100 != 2)
            incoming_.error = Format("HTTP status {0}", status);
        Close();
    }

    void Publish() {
        // Simulated latency holds back progress and timeouts as well as the answer.
        if (IsDone() || Time::UnscaledNow() < earliest_) return;
        // Tested before the deadline, so an answer that has fully arrived is delivered even if
        // late.
        if (!IsOnTheWire()) {
            response = std::move(incoming_);
            progress = 1;
        } else if (Time::UnscaledNow() > deadline_) {
            End(Outcome::TimedOut, "timeout");
        } else if (curl_off_t total = 0;
                   !curl_easy_getinfo(easy_, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &total) && total > 0) {
            progress = std::min(static_cast<float>(incoming_.body.size()) / static_cast<float>(total), 1.f);
        }
    }

    Callback<const HttpResponse&> done;
    bool stalled = false;

private:
    void Configure() {
        // curl_easy_setopt is variadic and converts nothing, so each value must already have the
        // type libcurl expects, such as 1L for a long.
        const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(easy_, option, value); };
        set(CURLOPT_URL, request_.url.c_str());
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        set(CURLOPT_SSL_VERIFYPEER, 1L);
        set(CURLOPT_SSL_VERIFYHOST, 2L);
        set(CURLOPT_NOSIGNAL, 1L);
        // Otherwise abandoning a transfer waits for its name lookup.
        set(CURLOPT_QUICK_EXIT, 1L);
        set(CURLOPT_PRIVATE, this);
        set(CURLOPT_WRITEDATA, this);
        set(CURLOPT_WRITEFUNCTION, &OnBody);
        set(CURLOPT_HEADERDATA, this);
        set(CURLOPT_HEADERFUNCTION, &OnHeader);
        // libcurl takes proxies from the environment, and a proxy on another machine would not
        // reach this device's loopback addresses.
        for (const char* local : {"://127.0.0.1", "://localhost", "://[::1]"})
            if (Contains(request_.url, local)) set(CURLOPT_NOPROXY, "127.0.0.1,localhost,::1");

        // A body, even an empty one, makes this a POST. libcurl does not copy it, so request_ has
        // to outlive the handle. Redirects are followed only without a body, and never from https
        // to http.
        if (request_.body) {
            set(CURLOPT_POSTFIELDS, request_.body->data());
            set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request_.body->size()));
        } else {
            set(CURLOPT_FOLLOWLOCATION, 1L);
            set(CURLOPT_MAXREDIRS, 5L);
            set(CURLOPT_REDIR_PROTOCOLS_STR, request_.url.starts_with("http:") ? "http,https" : "https");
        }
        // An empty "Expect:" stops libcurl from announcing a large body and waiting for the
        // server's consent.
        headers_ = curl_slist_append(nullptr, "Expect:");
        // A header with a line break in it is left out, since the break would start another
        // header.
        for (const auto& [name, value] : request_.headers)
            if (const std::string line = name + ": " + value; line.find_first_of("\r\n") == std::string::npos)
                headers_ = curl_slist_append(headers_, line.c_str());
        set(CURLOPT_HTTPHEADER, headers_);
    }

    static std::size_t OnBody(char* data, std::size_t, std::size_t size, CurlTransfer* self) {
        // Returning less than was given makes libcurl abort, and Finished then reports a failure.
        // A body of exactly the greatest size still passes.
        if (self->incoming_.body.size() + size > self->request_.maxResponseBytes) return 0;
        // Growing by steps would copy a large body several times, and leave holes in the heap.
        if (curl_off_t total = 0; self->incoming_.body.empty() &&
                                  !curl_easy_getinfo(self->easy_, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &total) &&
                                  total > 0)
            self->incoming_.body.reserve(std::min<std::size_t>(total, self->request_.maxResponseBytes));
        self->incoming_.body.append(data, size);
        return size;
    }

    static std::size_t OnHeader(char* data, std::size_t, std::size_t size, CurlTransfer* self) {
        const auto line = Trim({data, size});
        if (line.starts_with("HTTP/")) {
            self->incoming_.statusLine = line;
            // Each answer in a chain of redirects begins with its own status line, so only the
            // last one's headers remain.
            self->incoming_.headers.clear();
        } else if (const std::size_t colon = line.find(':'); colon != std::string_view::npos) {
            self->incoming_.headers.emplace_back(line.substr(0, colon), Trim(line.substr(colon + 1)));
        }
        return size;
    }

    // Writes to response at once, without waiting for Publish, and leaves out anything gathered so
    // far.
    void End(Outcome outcome, const char* error) {
        Close();
        response.outcome = outcome;
        response.error = error;
    }

    void Close() {
        if (!easy_) return;
        // The handle leaves the multi handle before it is freed, and the header list goes last
        // because the handle uses it. A null easy_ makes further calls do nothing.
        curl_multi_remove_handle(Multi(), easy_);
        curl_easy_cleanup(std::exchange(easy_, nullptr));
        curl_slist_free_all(headers_);
    }

    HttpRequest request_;
    double earliest_, deadline_;
    HttpResponse incoming_;
    CURL* easy_ = nullptr;
    curl_slist* headers_ = nullptr;
};

std::vector<std::shared_ptr<CurlTransfer>> transfers;

void DropUnwanted() {
    std::erase_if(transfers, [](const auto& transfer) {
        // With no callback and no owner besides the list, nobody could see the answer; dropping
        // the transfer closes it. One with a callback runs on even if the caller let go of it.
        return transfer->IsDone() || (transfer.use_count() == 1 && !transfer->done);
    });
}

void Pump() {
    int count = 0;
    curl_multi_perform(Multi(), &count);
    while (const CURLMsg* message = curl_multi_info_read(Multi(), &count)) {
        CurlTransfer* transfer = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
        // The result is passed by value because Finished removes the handle, after which the
        // message is no longer valid.
        if (message->msg == CURLMSG_DONE) transfer->Finished(message->data.result);
    }
}

void Deliver() {
    DropUnwanted();
    if (transfers.empty()) return;
    Pump();
    // A copy, so that what a callback sends is not answered in this frame.
    for (const auto& transfer : std::vector(transfers)) {
        transfer->Publish();
        // Emptying done before the call means that it runs at most once. The transfer leaves the
        // list at the next DropUnwanted.
        if (transfer->IsDone()) Guarded("a reply", [&] { std::exchange(transfer->done, nullptr)(transfer->response); });
    }
}

const OnPhase deliver{Phase::Input, Deliver, -200};
const OnReset reset{[] {
    // The list is emptied first, and Cancel clears each callback, so none runs during a reset.
    for (const auto& transfer : std::exchange(transfers, {})) transfer->Cancel();
    latency = 0;
}};

}  // namespace

// Names match in any ASCII case; of several equal headers the first wins.
std::optional<std::string> HttpResponse::Header(std::string_view name) const {
    for (const auto& [key, value] : headers)
        if (EqualsIgnoreCase(key, name)) return value;
    return std::nullopt;
}

Ref<HttpTransfer> Http::Send(HttpRequest request, Callback<const HttpResponse&> done) {
    const auto transfer = transfers.emplace_back(std::make_shared<CurlTransfer>(std::move(request), std::move(done)));
    // Sending now rather than with the next frame saves a frame on every round trip.
    Pump();
    return std::shared_ptr<HttpTransfer>(transfer);
}

// Applies to transfers sent from now on, as each fixes its earliest time when it is made.
void Http::SetLatency(float seconds) { latency = seconds; }

void Http::Settle(std::chrono::milliseconds patience, const std::function<bool()>& isStalled) {
    const auto awaited = [](const auto& transfer) { return transfer->IsOnTheWire() && !transfer->stalled; };
    // Measured on the steady clock, because frame time stands still while this loop runs.
    const auto deadline = std::chrono::steady_clock::now() + patience;
    DropUnwanted();
    while (const auto left = std::ranges::count_if(transfers, awaited)) {
        // isStalled is asked only when a single transfer is left.
        if (std::chrono::steady_clock::now() >= deadline || (left == 1 && isStalled && isStalled())) {
            // Later calls no longer wait for these, but they stay in the list and can still be
            // answered.
            for (const auto& transfer : transfers) transfer->stalled = true;
            return;
        }
        // Sleeps at most 10 ms, so the deadline and isStalled are checked again soon even without
        // traffic.
        curl_multi_poll(Multi(), nullptr, 0, 10, nullptr);
        Pump();
    }
}

}  // namespace engine
