/*
 * Shows a player's profile with two orderings of their posts, and changes whether the current
 * player follows them. ShowRoomUser fetches the record and creates the window, whose SetData fills
 * the fixed texts, makes the plates and shows the first list. The window and the running
 * ChangeFollow share one user record: the routine edits it after the server has agreed, and
 * ShowFollowState redraws buttons and count from it. Switching the order needs no request, as both
 * lists came with the record.
 */
#include "screens/room/user_info_window.h"

#include "data/const.h"
#include "data/game_data.h"
#include "engine/ui/literal.h"
#include "net/request_chain.h"
#include "net/social_endpoints.h"
#include "screens/room/visit_dialogs.h"
#include "ui/costume/costume_icon.h"
#include "ui/popups/confirm_dialog.h"

using namespace Orsol::UI;

ENGINE_COMPONENT(DioramaUserInfoWindow);

void DioramaUserInfoWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("goCostumeIconContainer", goCostumeIconContainer_);
    f("followButton", followButton_);
    f("unfollowButton", unfollowButton_);
    f("userNameText", userNameText_);
    f("likeCount", likeCount_);
    f("followerCount", followerCount_);
    f("lastUploadDate", lastUploadDate_);
    f("listTitleText", listTitleText_);
    f("scrollRect", scrollRect_);
    f("list", list_);
    f.Handler("OnClickFollowButton", this, &DioramaUserInfoWindow::OnClickFollowButton);
    f.Handler("OnClickSwitchButton", this, &DioramaUserInfoWindow::OnClickSwitchButton);
}

Handle<DioramaUserInfoWindow> DioramaUserInfoWindow::CreateWindow(std::string invitationId, User data, bool isMyself) {
    const auto popup = LoadTemplate<DioramaUserInfoWindow>("DioramaUserInfoWindow");
    popup->Create("", {ButtonArgment::Close()});
    popup->SetData(std::move(invitationId), std::move(data), isMyself);
    return popup;
}

void DioramaUserInfoWindow::SetData(std::string invitationId, User data, bool isMyself) {
    invitationId_ = std::move(invitationId);
    userData_ = data;
    isMyself_ = isMyself;
    CostumeIconA::Create(goCostumeIconContainer_)->SetData(data->iconId, data->rarity, 0, 0, 0);
    userNameText_->text = data->userName;
    likeCount_->text = Format(Const::GoldTextFormat, data->totalIine);
    lastUploadDate_->text = data->lastUploadDate;
    ShowFollowState();
    // Makes plates for the longer list, so that switching needs no new ones, and at most
    // MaxListCount: lists of 8 and 12 give 12 plates, lists of 45 and 12 give 30. They have to
    // exist before SetListData fills them.
    const int longest = std::max(data->iinetList.size(), data->latestList.size());
    list_->MakePlates(*engine::BuiltIn().Load<engine::Template>("DioramaRankingPanel"),
                      std::min(longest, MaxListCount));
    SetListData(listViewType_);
}

void DioramaUserInfoWindow::ShowFollowState() {
    // On the player's own profile both buttons are hidden; otherwise isFollow 0 shows the one and
    // 1 the other.
    followButton_->SetActive(!isMyself_ && userData_->isFollow == 0);
    unfollowButton_->SetActive(!isMyself_ && userData_->isFollow == 1);
    followerCount_->text = Format(Const::GoldTextFormat, userData_->followerCount);
}

void DioramaUserInfoWindow::SetListData(ListViewType type) {
    listViewType_ = type;
    listTitleText_->text = type == ListViewType::Popularity ? "イイネ数順" : "最新投稿順";
    const PostedRooms rooms = type == ListViewType::Popularity ? userData_->iinetList : userData_->latestList;
    // These lists do not name the owner.
    for (const auto& room : rooms) {
        // Must happen before the rooms are handed to the plates: a tap passes the room on to the
        // visit popup, which shows its userName.
        room->invitationId = invitationId_;
        room->userName = userData_->userName;
    }
    FillWithRooms(*list_, rooms, false, VisitOffer());
    list_->Show(rooms.size());
    scrollRect_->SetVerticalPosition(1);
}

void DioramaUserInfoWindow::OnClickSwitchButton() {
    // Relies on the enum having exactly two values, 0 and 1: 1 - 0 gives Newest, 1 - 1 gives
    // Popularity.
    SetListData(ListViewType(1 - int(listViewType_)));
    PlayOk();
}

void DioramaUserInfoWindow::OnClickFollowButton() {
    PlayOk();
    // Taps during a running change start no second one. The routine is hosted by the dialog root
    // rather than by this popup, so that closing the popup does not cut it off between request and
    // callback.
    if (!changing_) changing_ = engine::RoutineRunner::StartNow(GetDialogRoot(), ChangeFollow(this));
}

Routine DioramaUserInfoWindow::ChangeFollow(Handle<DioramaUserInfoWindow> popup) {
    // Everything needed later is copied before the first wait, because the popup may be gone
    // afterwards; from then on it is used only behind a check.
    const User user = popup->userData_;
    const std::string id = popup->invitationId_;
    const auto changed = popup->onFollowStatChanged;
    const bool follows = user->isFollow == 0;
    // Only unfollowing asks first; following sends its request at once.
    if (!follows) {
        const auto box = ConfirmDialog::CreateOkCancelDialog(
            "フォロー解除確認",
            Format("<color=lime>{0}</color>\nをフォロー解除しますか？", engine::Literal(user->userName)));
        const DialogResult answer = co_await box->ShowAndWait();
        if (!answer.IsPositive()) co_return;
    }
    const auto send = follows ? NetworkAPI::Follow : NetworkAPI::DeleteFollow;
    const Reply reply = co_await Request([&](auto done) { send(id, done); });
    if (!reply) co_return;
    // Reached only after a successful reply, so a failed request leaves state and count as they
    // were. Following someone with 10 followers gives 11 without fetching the profile again.
    user->isFollow = follows;
    user->followerCount += follows ? 1 : -1;
    if (popup) popup->ShowFollowState();
    changed(true);
}

Routine ShowRoomUser(std::string invitationId, Callback<bool> onFollowStatChanged) {
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::SearchDioramaUser(invitationId, done); });
    if (!reply) co_return;
    // A failed request has ended the routine above without a message here; this is a good reply
    // that contains no user.
    if (!reply->dioramaUser)
        co_return ConfirmDialog::CreateOkDialog("ユーザ検索", "指定のユーザが見つかりませんでした")->Show();
    const bool isMyself = invitationId == GameData::userData->invitationId;
    const auto popup = DioramaUserInfoWindow::CreateWindow(invitationId, reply->dioramaUser, isMyself);
    // Set before the window is shown, so that the first possible tap already finds it.
    popup->onFollowStatChanged = onFollowStatChanged;
    popup->Show();
}
