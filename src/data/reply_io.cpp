#include "data/record_io.h"
#include "data/records.h"

Ref<OrsolResponse> record::ReadReply(std::string_view json) {
    auto reply = MakeRef<OrsolResponse>();
    Read(kTypeOf<OrsolResponse>, reply.Get(), json);
    return reply;
}

std::string record::WriteReply(const OrsolResponse& reply) { return ToJson(reply); }
