#pragma once

#include "data/user_data_util.h"
#include "kp/json.h"
#include "net/network_api.h"

/// The frame on which the operations of `NetworkAPI` are written.
namespace NetworkAPI {

using NetworkConst::API;
using Params = Kp::Json::Object;
using UserDataUtil::UserDataRef;

/// The seven parameters of every request, with a new random number and the present time.
Params GetCommonParam();
/// An endpoint's own parameters together with the common ones, in either order.
Params BeforeCommon(Params own);
Params AfterCommon(const Params& own);
void Add(Params& params, const Params& more);
Kp::Json UseItems(const ItemCounts& items);

template <class T>
Kp::Json Numbers(const std::vector<T>& values) {
    Kp::Json::Array numbers;
    for (const T value : values) numbers.emplace_back(static_cast<int>(value));
    return numbers;
}

/// Takes something from the reply's user data, which is there, into the player's record.
using UserStep = void (*)(const UserDataRef& from);
/// Also sets the reminder that stamina is full.
void TakeAp(const UserDataRef& from);
void TakeBp(const UserDataRef& from);

/// What is done with a reply ahead of the caller's callback, in this order.
struct ReplySteps {
    /// Whatever the return code.
    UserStep always = nullptr;
    /// On success, reads the campaign flags.
    bool campaigns = false;
    UserStep onSuccess = nullptr;
};
inline constexpr ReplySteps kNoSteps;
constexpr ReplySteps Shared(UserStep onSuccess = nullptr) { return {.campaigns = true, .onSuccess = onSuccess}; }
constexpr ReplySteps Always(UserStep step) { return {.always = step}; }

/// Everything needed to post a request again.
struct PreparedRequest {
    API api;
    Kp::Json params;
    ReplySteps steps;
    ResponseCallback finished;
};

void Send(API api, Params params, Finished finished, ReplySteps steps = Shared());
/// A request that the transport accepts becomes the last one.
void Post(Ref<const PreparedRequest> request);
/// Absent once it has succeeded.
Ref<const PreparedRequest> LastRequest();

}  // namespace NetworkAPI
