#pragma once

#include "net/network_const.h"
#include "net/response_data.h"

/// What all operations share. There is one for each endpoint, by topic in the `*_endpoints.h` beside this file. It
/// returns at once and calls back in a later frame, after what the reply says about the player has been taken into
/// `GameData`; that happens also when the callback's owner is gone. While another request is in flight, an operation
/// does nothing at all. Routines use net/request_chain.h, which waits its turn.
namespace NetworkAPI {

using Finished = const ResponseCallback&;
/// Count by item id, in the order sent.
using ItemCounts = engine::OrderedMap<int, int>;

inline constexpr int kRecoveryByGem = 3;
inline constexpr int kRecoveryByItem = 4;

// Sent with every request.
extern std::string GUID;
extern std::string UserID;
extern std::string SessionID;

/// Posts the last request again, byte for byte and to the same callback, unless it has succeeded.
void Retry();

}  // namespace NetworkAPI
