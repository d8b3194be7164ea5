#include "data/record_io.h"
#include "data/records.h"

namespace {

/// Some ten times the largest reply, which lists a full box of 500 costumes. A few kilobytes can inflate to millions.
constexpr std::size_t kMaxBytes = 8 << 20, kMaxContainers = 50'000, kMaxValues = 300'000;

/// Counts on the text, for parsing it would already cost the memory. Brackets and commas in strings count too.
bool IsTooLarge(std::string_view json) {
    if (json.size() <= kMaxContainers) return false;
    if (json.size() > kMaxBytes) return true;
    const auto count = [json](char wanted, std::size_t limit) {
        std::size_t found = 0;
        for (auto at = json.find(wanted); at != json.npos && found <= limit; at = json.find(wanted, at + 1)) ++found;
        return found;
    };
    return count('{', kMaxContainers) + count('[', kMaxContainers) > kMaxContainers ||
           (json.size() > 2 * kMaxValues && count(',', kMaxValues) > kMaxValues);
}

}  // namespace

Ref<OrsolResponse> record::ReadReply(std::string_view json) {
    if (IsTooLarge(json)) throw ReadError("it holds too many records");
    auto reply = MakeRef<OrsolResponse>();
    Read(kTypeOf<OrsolResponse>, reply.Get(), json);
    return reply;
}

std::string record::WriteReply(const OrsolResponse& reply) { return ToJson(reply); }
