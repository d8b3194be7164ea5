/*
 * Holds the identity strings that GetCommonParam puts into requests, and reposts the last
 * unsuccessful one.
 */
#include "net/network_api.h"

#include "data/resettable.h"
#include "net/endpoint.h"

DEFINE_RESETTABLE(NetworkAPI::GUID);
DEFINE_RESETTABLE(NetworkAPI::UserID, "001234567890");
DEFINE_RESETTABLE(NetworkAPI::SessionID);

void NetworkAPI::Retry() {
    if (const auto last = LastRequest()) Post(last);
}
