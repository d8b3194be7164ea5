/*
 * Turns an operation's parameters into a prepared request, posts it, and applies the reply to the
 * player's record before the caller's callback runs. Send builds the request and Post hands it to
 * NetworkManager. An accepted request stays in `lastRequest`, which Retry reads, until it succeeds
 * or another accepted request takes its place. Replies go through RunSteps first, so a callback
 * finds `GameData` up to date.
 */
#include "net/endpoint.h"

#include "data/game_data.h"
#include "data/local_date_time.h"
#include "kp/device.h"
#include "kp/push_manager.h"
#include "net/network_manager.h"

namespace NetworkAPI {
namespace {

constexpr int kMaxRandom = 9999;

Ref<const PreparedRequest> lastRequest;
const engine::OnReset reset{[] { lastRequest = nullptr; }};

// A reply without data changes nothing. With an error code only the `always` step runs; on success
// the campaign flags need the extra data and `onSuccess` needs the user data, each without the
// other.
void RunSteps(const ReplySteps& steps, const ResponseData& response) {
    if (!response.Data) return;
    const OrsolResponse& reply = *response.Data;
    if (steps.always && reply.userData) steps.always(reply.userData);
    if (!response.IsOk()) return;
    if (steps.campaigns && reply.extraData) {
        GameData::IsCostumePowerupCampaign = reply.extraData->costumePowerupCampaign == 1;
        GameData::IsActiveGerillaQuest = reply.extraData->gerillaQuest == 1;
    }
    if (steps.onSuccess && reply.userData) steps.onSuccess(reply.userData);
}

}  // namespace

Params GetCommonParam() {
    return {{"ver", GameData::GetPlatformVersion()},
            {"guid", GUID},
            {"device", Kp::Device::Current().UniqueIdentifier()},
            {"user_id", UserID},
            {"session_id", SessionID},
            {"r", engine::Random::Range(1, kMaxRandom + 1)},
            {"t", LocalDateTime::Unixtime()}};
}

void Add(Params& params, const Params& more) { params.insert(params.end(), more.begin(), more.end()); }

// Items {7: 2} become [{"item_id": 7, "count": 2}]; an empty map gives an empty array.
Kp::Json UseItems(const ItemCounts& items) {
    Kp::Json::Array entries;
    for (const auto& [id, count] : items) entries.emplace_back(Params{{"item_id", id}, {"count", count}});
    return entries;
}

Params BeforeCommon(Params own) {
    Add(own, GetCommonParam());
    return own;
}

Params AfterCommon(const Params& own) {
    Params params = GetCommonParam();
    Add(params, own);
    return params;
}

void TakeAp(const UserDataRef& from) {
    auto& user = *GameData::userData;
    user.ap = from->ap;
    user.maxAp = from->maxAp;
    user.apRecoveryTime = from->apRecoveryTime;
    PushManager::SetStaminaRecoveryNotification(from->apRecoveryTime);
}

void TakeBp(const UserDataRef& from) {
    auto& user = *GameData::userData;
    user.bp = from->bp;
    user.maxBp = from->maxBp;
    user.bpRecoveryTime = from->bpRecoveryTime;
}

void Send(API api, Params params, Finished finished, ReplySteps steps) {
    // `finished` is a reference here, so the request keeps its own copy, which outlives this call.
    Post(MakeRef<PreparedRequest>(PreparedRequest{api, std::move(params), steps, finished}));
}

void Post(Ref<const PreparedRequest> request) {
    const auto answered = [request](const ResponseData& response) {
        // Retry must not repeat a purchase, and a password need not stay in memory.
        if (response.IsOk()) lastRequest = nullptr;
        RunSteps(request->steps, response);
        request->finished(response);
    };
    // A refused request must not replace the one in flight, which Retry may need.
    if (NetworkManager::Instance().HttpPost(request->api, request->params, {engine::Owner::Forever(), answered}))
        lastRequest = request;
}

Ref<const PreparedRequest> LastRequest() { return lastRequest; }

}  // namespace NetworkAPI
