#pragma once

#include "net/request_chain.h"

/// Fetches the hub's record, and keeps what the other room screens need of it: the running contest and the longest text
/// of a share. The server reports each gain of likes and slots once, so one that was not shown goes on to the next
/// reply.
Task<Reply> FetchRoomTop();
