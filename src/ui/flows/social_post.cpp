/*
 * Waits for a picture that is still being encoded, sends it with the text, and opens one popup
 * chosen by the return code. A request that brings no reply ends with false and no popup from
 * here.
 */
#include "ui/flows/social_post.h"

#include "app/now_loading.h"
#include "kp/local_save.h"
#include "net/dialog_util.h"
#include "net/request_chain.h"
#include "net/social_endpoints.h"
#include "ui/popups/confirm_dialog.h"

Task<bool> PostToSocialNetwork(std::string text, std::future<Bytes> picture, int voteGroupId, int voteId,
                               int voteCharaId) {
    // Covers the wait for the picture and is released before the request starts.
    NowLoading::Guard loading;
    const Bytes jpeg = co_await engine::ResultAfter(Kp::Utility::LocalSave::kFramesToEncode, std::move(picture));
    loading.Release();
    const Reply reply = co_await Request(
        [&](auto done) { NetworkAPI::TweetDiorama(text, jpeg, voteGroupId, voteId, voteCharaId, done); },
        kAnyReturnCode);
    if (!reply) co_return false;
    const auto& error = reply.Response().ErrorDialogArg;
    if (reply.ReturnCode() == 0)
        Orsol::UI::ConfirmDialog::CreateOkDialog("ツイート完了", "ツイートしました")->Show();
    else if (reply.ReturnCode() == DialogUtil::kSocialLinkCode)
        DialogUtil::ShowErrorForCode(error, false, nullptr, nullptr);
    else
        DialogUtil::ShowNetworkErrorOkDialog(error.Title, error.Message);
    co_return reply.ReturnCode() == 0;
}
