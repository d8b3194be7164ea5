/*
 * Turns the text of a reply into a `ResponseData` with a verdict. `SetResponse` parses it, takes
 * the return code from the status and fills in the dialog's texts; `Failure` builds the same
 * structure when there is no reply. Parse errors are logged and do not leave `SetResponse`.
 */
#include "net/response_data.h"

#include "data/record_io.h"
#include "net/network_const.h"

namespace {

// Takes the second part between dashes: "X-12" gives 12, while "X" gives nothing.
std::optional<int> FindReturnCode(const OrsolResponse& reply) {
    if (!reply.status) return std::nullopt;
    const auto parts = engine::Split(reply.status->code, "-");
    return parts.size() < 2 ? std::nullopt : engine::ParseInt(parts[1]);
}

NetworkErrorDialogArgment Verdict(std::string code, int returnCode, std::string_view message, std::string_view shown) {
    return {std::move(code), returnCode, NetworkErrorDialogArgment::DIALOG_DEFAULT_TITLE,
            Format("{0}\n({1})", message, shown)};
}

}  // namespace

// Begins as a failure and is overwritten only after parsing and the code check succeed, so an
// early throw leaves `Data` null and the code at -1.
void ResponseData::SetResponse(int statusCode, std::string_view json) {
    using NetworkConst::ReturnCode::CODE_HTTP_ERROR;
    *this = Failure(statusCode, CODE_HTTP_ERROR, CODE_HTTP_ERROR);
    try {
        const auto reply = record::ReadReply(json);
        const auto returnCode = FindReturnCode(*reply);
        if (!returnCode) throw record::ReadError("no numbered status code");
        Data = reply;
        ErrorDialogArg = Verdict(reply->status->code, *returnCode, reply->status->message, reply->status->code);
    } catch (const record::ReadError& error) {
        Log::Warning("Unreadable reply: {0}", error.what());
    }
}

std::optional<Kp::Json::Object> ResponseData::DeserializeDictionary(std::string_view json) {
    try {
        return Kp::Json::Parse(json).AsObject();
    } catch (const Kp::DataError&) {
        return std::nullopt;
    }
}

ResponseData ResponseData::Failure(int statusCode, int returnCode, int shownNumber) {
    return {statusCode, nullptr,
            Verdict(std::to_string(returnCode), returnCode, NetworkErrorDialogArgment::DIALOG_DEFAULT_MESSAGE,
                    std::to_string(shownNumber))};
}
