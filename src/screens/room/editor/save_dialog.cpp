/*
 * Saves or posts the open room under a title. The popup keeps its own copy of the title, and
 * SaveAs writes it to the room's header only when the player saves or posts. A save ends in the
 * popup. A post runs as a routine on the main object, through title, contest member and
 * confirmation, then saves, sends the request and offers to share. The popup may close during any
 * of those waits, so the routine checks its handle and copies what it needs later.
 */
#include "screens/room/editor/save_dialog.h"

#include "app/scene_control_helper.h"
#include "data/chara_util.h"
#include "data/game_data.h"
#include "data/records/room.h"
#include "kp/sound_manager.h"
#include "kp/time_utility.h"
#include "net/request_chain.h"
#include "net/social_endpoints.h"
#include "screens/room/editor/diorama_main.h"
#include "screens/room/room_top.h"
#include "screens/room/save_failure.h"
#include "screens/room/share_window.h"
#include "screens/room/slot_dialogs.h"
#include "ui/flows/popup_flows.h"
#include "ui/popups/chara_select_window.h"
#include "ui/popups/confirm_dialog.h"
#include "ui/popups/text_windows.h"

using namespace Orsol::UI;

namespace Diorama {
namespace {

constexpr auto kContest = VoteArgument::VoteType::Diorama;

// Both fields change before Save runs, and they stay changed even when it returns false.
bool SaveAs(Main& main, const std::string& title) {
    main.MainData.Title = title;
    main.MainData.ProductId = 0;
    return main.Save(false);
}

/// 0 while no contest runs; nothing when the player backs out.
Task<std::optional<int>> PickVoteMember() {
    if (GameData::voteArgment.GetVoteId(kContest) == 0) co_return 0;
    const auto picker = CharaSelectWindow::CreateWindow(GameData::userCharaList, "投票メンバー選択",
                                                        "投稿時に選んだメンバーに1票入ります", "", true);
    const DialogResult result = co_await picker->ShowAndWait();
    if (result.type != ButtonType::OK) co_return std::nullopt;
    co_return picker->SelectCharaId();
}

/// The contest may end, and a new day of posts begin, while the room is open. False when the server did not tell.
Task<bool> RefreshPosting(Handle<Main> main) {
    // The stored count changes only when a reply came, so a failed request leaves the old one in
    // place.
    const Reply reply = co_await FetchRoomTop();
    if (reply) main->MainData.SetUploadNum(reply->dioramaTop->remainingUploadCount);
    co_return bool(reply);
}

// Post calls this after its last SaveAs, so the title read here is the name that the server gave
// back, not the text that the player typed.
void OfferShare(const Handle<Main>& main, int roomId, int voteCharaId) {
    const std::string& title = main->MainData.Title;
    Handle<DioramaShareWindow> window;
    if (voteCharaId == 0) {
        window = DioramaShareWindow::CreateDialog("投稿できました。", ShareText(title, roomId));
    } else {
        Kp::SoundManager::Instance()->PlayVoice(voteCharaId, Format("member_7_{0}", engine::Random::Range(4, 6)));
        const auto text = Format(
            "ヴェルゼル人気投票イベント開催中！\n{0}を応援してるよ\n{1}\n【作品ID】{2}\n#ヴェルナリウム #ヴェルゼル",
            CharaUtil::GetUserChara(voteCharaId)->shortName, title, roomId);
        window = DioramaShareWindow::VoteCreateDialog("投稿＆投票できました。", text, voteCharaId);
    }
    main->Share(window, roomId, voteCharaId);
}

}  // namespace

RoomVote RoomVote::For(int voteCharaId) {
    if (voteCharaId == 0) return {};
    return {GameData::voteArgment.GetGroupId(), GameData::voteArgment.GetVoteId(kContest)};
}

ENGINE_COMPONENT(ConfirmDioramaSaveDialog);

void ConfirmDioramaSaveDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("panel", panel_);
    f("ownPictureNote", ownPictureNote_);
    f.Handler("OnClickSave", this, &ConfirmDioramaSaveDialog::OnClickSave);
    f.Handler("OnClickPost", this, &ConfirmDioramaSaveDialog::OnClickPost);
    f.Handler("OnClickCancel", this, &ConfirmDioramaSaveDialog::Cancel);
}

// title_ starts as a copy of the room's title. Renaming in the popup and then cancelling therefore
// leaves the room's own title alone. The panel gets AskTitle as its callback, so a rename can
// start from there too.
Handle<ConfirmDioramaSaveDialog> ConfirmDioramaSaveDialog::CreateDialog(Handle<Main> main, std::string_view thumbnail) {
    const auto popup = LoadTemplate<ConfirmDioramaSaveDialog>("ConfirmDioramaSaveDialog");
    popup->Create("保存確認");
    popup->main_ = main;
    popup->title_ = main->MainData.Title;
    popup->panel_->SetData(popup->title_, Kp::UnixTime::Now(), thumbnail,
                           {popup.Get(), &ConfirmDioramaSaveDialog::AskTitle});
    const Item background = main->BgData();
    popup->ownPictureNote_->SetActive(background && background->HasOwnPicture);
    return popup;
}

// A cancelled input keeps the former title, and an accepted one may be empty. Callers that need a
// title therefore test title_ again after waiting.
Routine ConfirmDioramaSaveDialog::AskTitle() {
    const auto input =
        TextInputWindow::CreateDialog("作品名", "作品名を入力してください", RoomHeader::kMaxTitleLength, title_);
    const DialogResult answer = co_await input->ShowAndWait();
    if (answer.IsPositive()) panel_->SetTitle(title_ = input->GetText());
}

Routine ConfirmDioramaSaveDialog::OnClickSave() {
    if (IsClosing()) co_return;
    PlayOk();
    if (title_.empty()) co_await AskTitle();
    if (title_.empty()) co_return;
    // On failure the popup stays open, so the player can try again with the same title.
    if (!SaveAs(*main_, title_)) {
        co_await TellSaveFailed();
        co_return;
    }
    Hide();
    const auto notice = ConfirmDialog::CreateOkDialog("保存完了", Format("「{0}」を保存しました", title_));
    // The title is the player's own text. With rich text on, something like <b> in it would be
    // read as markup instead of being shown.
    notice->messageText->richText = false;
    notice->Show();
}

void ConfirmDioramaSaveDialog::OnClickPost() {
    if (IsClosing()) return;
    PlayOk();
    // Started on main and not on this popup, because Post hides the popup partway and still has to
    // store the final name and offer to share.
    main_->StartRoutine(Post(main_, this));
}

// The steps that can be called off come first. Backing out of the member choice or the question,
// or leaving the title empty, ends the routine before anything is saved or sent.
Routine ConfirmDioramaSaveDialog::Post(Handle<Main> main, Handle<ConfirmDioramaSaveDialog> popup) {
    auto& header = main->MainData;
    // A count of 0 may be out of date, so the server is asked once more before going on. When it
    // does not answer, the post ends here.
    if (header.UploadNum < 1) {
        const bool refreshed = co_await RefreshPosting(main);
        if (!refreshed || !popup) co_return;
    }
    // Without a post left, nothing is worth asking.
    std::optional<int> voteCharaId = 0;
    if (header.UploadNum > 0) {
        if (popup->title_.empty()) co_await popup->AskTitle();
        if (popup->title_.empty()) co_return;
        voteCharaId = co_await PickVoteMember();
    }
    if (!voteCharaId || !popup) co_return;

    // Copied because the popup may be gone by the time the title is saved and sent.
    const std::string title = popup->title_;
    // The question gets the count before and after this post: with 3 left, 3 and 2.
    const auto question = ConfirmDioramaPostDialog::CreateDialog(popup->panel_, header.UploadNum, header.UploadNum - 1);
    const DialogResult answer = co_await question->ShowAndWait();
    if (!answer.IsPositive()) co_return;

    // Saved ahead of the request, so a refused post still leaves the room stored under this title,
    // and a failed save uses up no post.
    if (!SaveAs(*main, title)) {
        co_await TellSaveFailed();
        co_return;
    }
    // The contest's ids are read only now, after all the dialogs, and not when the member was
    // picked.
    const RoomVote vote = RoomVote::For(*voteCharaId);
    const Reply reply = co_await Request(
        [&](auto done) { NetworkAPI::SaveDiorama(title, *header.Json, vote.groupId, vote.id, *voteCharaId, done); });
    if (!reply) {
        // Or the next press would be refused for the same reason.
        if (!SceneControlHelper::IsLoading()) co_await RefreshPosting(main);
        co_return;
    }

    // The server's count replaces the local one instead of being counted down here.
    header.SetUploadNum(reply->saveDiorama->remainingUploadCount);
    if (popup) popup->Hide();
    // Saved a second time because the server may return another name than the one sent. The post
    // has already gone through, so a failure here is reported and sharing is still offered.
    if (!SaveAs(*main, reply->dioramaRoom->name)) co_await TellSaveFailed();
    OfferShare(main, reply->dioramaRoom->id, *voteCharaId);
}

}  // namespace Diorama
