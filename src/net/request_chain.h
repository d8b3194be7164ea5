#pragma once

#include "net/network_const.h"
#include "net/response_data.h"

/// Requests as steps of a routine:
///
///     const Reply reply = co_await Request([&](auto done) { NetworkAPI::SaveDeckName(id, name, done); });
///     if (!reply) co_return;
///     const bool refreshed = co_await RefreshDecks();
///
/// A request waits until the transport is free. A non-zero return code opens the common error dialog and Retry sends
/// the same request again; when the dialog closes otherwise, the reply is empty and the routine should end.

/// Tests as false when the chain has been given up.
class Reply {
public:
    Reply() = default;
    explicit Reply(ResponseData response) : response_(std::move(response)) {}

    explicit operator bool() const { return response_.has_value(); }
    /// Non-zero only for a code that the caller said it handles.
    int ReturnCode() const { return Response().ReturnCode(); }
    const ResponseData& Response() const { return response_.value(); }
    OrsolResponse& operator*() const { return *Response().Data; }
    OrsolResponse* operator->() const { return &**this; }

private:
    std::optional<ResponseData> response_;
};

/// Among the handled codes, stands for all of them.
inline constexpr int kAnyReturnCode = INT32_MIN;

struct RequestOptions {
    /// Return codes that come back to the caller without a dialog.
    std::vector<int> handledCodes;
    bool canRetry = true;
    /// Runs if the player leaves the retry dialog for the title.
    Action preSceneChangeAction;
};

/// Calls one operation of `NetworkAPI` with the callback that it is given. A lambda must capture by reference, `[&]`:
/// g++ 12 destroys what a lambda inside a `co_await` expression holds by value twice, so that is refused.
template <class F>
concept RequestSender = std::invocable<F, ResponseCallback> && std::is_trivially_copyable_v<F>;

/// One of the functions below that fetch a list into `GameData`.
using RefreshList = Task<bool> (*)();

namespace detail {
Task<Reply> RunRequest(std::function<void(ResponseCallback)> send, RequestOptions options);
Task<bool> RunInTurn(std::vector<RefreshList> lists);
}  // namespace detail

template <RequestSender F>
Task<Reply> Request(F send, std::same_as<int> auto... handledCodes) {
    return detail::RunRequest(send, {.handledCodes = {handledCodes...}});
}

/// The options are a named variable, for the same reason.
template <RequestSender F>
Task<Reply> Request(F send, RequestOptions& options) {
    return detail::RunRequest(send, options);
}

// Each of these fetches a list into `GameData`. False means that the chain was given up and the old list stands.
Task<bool> RefreshCostumes();
/// The same in pages, for the first load of a session.
Task<bool> RefreshCostumesPaged();
Task<bool> RefreshCharas();
Task<bool> RefreshItems();
Task<bool> RefreshDecks();
Task<bool> RefreshDioramaItems();
/// Fetches what a deal has changed, up to the first that is given up. Null stands for a list that has not changed:
///
///     co_await RefreshInTurn(RefreshItems, hasCostumes ? RefreshCostumes : nullptr);
Task<bool> RefreshInTurn(std::convertible_to<RefreshList> auto... lists) { return detail::RunInTurn({lists...}); }
/// One entry of the loading scene's queue: any of the lists, a master, the level tables or the file list.
/// For another value there is nothing to do.
Task<bool> RefreshSessionData(NetworkConst::API api);
