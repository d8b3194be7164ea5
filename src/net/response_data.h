#pragma once

#include "data/records/reply.h"
#include "kp/json.h"

struct NetworkErrorDialogArgment {
    static constexpr const char* DIALOG_DEFAULT_TITLE = "通信エラー";
    static constexpr const char* DIALOG_DEFAULT_MESSAGE =
        "通信エラーが発生しました。\n通信環境の良いところで再度お試しください。";

    /// The status code as the server sent it.
    std::string Code;
    /// 0 is success, -1 a failed or undecodable exchange, -2 a time-out; the rest are the server's.
    int ReturnCode = 0;
    std::string Title, Message;
};

/// What every endpoint's callback receives.
struct ResponseData {
    /// The HTTP status; 0 when no attempt succeeded.
    int StatusCode = 200;
    /// Present exactly when the server's verdict could be read, so always for return code 0.
    Ref<OrsolResponse> Data;
    NetworkErrorDialogArgment ErrorDialogArg;

    int ReturnCode() const { return ErrorDialogArg.ReturnCode; }
    bool IsOk() const { return ReturnCode() == 0; }

    /// Reads a reply's text. One that is empty, malformed or without a numbered status gives return code -1.
    void SetResponse(int statusCode, std::string_view json);
    /// A reply's members as they were sent; nothing when the text is no JSON object.
    static std::optional<Kp::Json::Object> DeserializeDictionary(std::string_view json);
    /// A failure without a reply. The message shows `shownNumber`.
    static ResponseData Failure(int statusCode, int returnCode, int shownNumber);
};

using ResponseCallback = Callback<const ResponseData&>;
