#include "ui/flows/social_post.h"

#include "net/dialog_util.h"
#include "net/request_chain.h"
#include "ui/popups/confirm_dialog.h"

Task<bool> PostToSocialNetwork(std::string text, Bytes picture, int voteGroupId, int voteId, int voteCharaId) {
    constexpr int kNotLinked = 640;
    const Reply reply = co_await Request(
        [&](auto done) { NetworkAPI::TweetDiorama(text, picture, voteGroupId, voteId, voteCharaId, done); },
        kAnyReturnCode);
    if (!reply) co_return false;
    const auto& error = reply.Response().ErrorDialogArg;
    if (reply.ReturnCode() == 0)
        Orsol::UI::ConfirmDialog::CreateOkDialog("ツイート完了", "ツイートしました")->Show();
    else if (reply.ReturnCode() == kNotLinked)
        DialogUtil::ShowErrorForCode(error, false, nullptr, nullptr);
    else
        DialogUtil::ShowNetworkErrorOkDialog(error.Title, error.Message);
    co_return reply.ReturnCode() == 0;
}
