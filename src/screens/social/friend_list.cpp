/*
 * Shows the player's friends and the applicants as two list screens over a common base.
 * `GetFriendList` copies the reply into `FriendListArgments`, updates the badge and calls the
 * virtual `ShowList`, through which each screen draws its own part. A selected row opens a card,
 * and `OfferActions` gives it the callbacks of the current screen. Those actions confirm, send,
 * report and then fetch the list again, ending early on a cancel or a failed request.
 */
#include "screens/social/friend_list.h"

#include "data/resettable.h"
#include "net/request_chain.h"
#include "net/social_endpoints.h"
#include "screens/social/friend_boxes.h"
#include "ui/costume/costume_specs_window.h"

// These statics outlive the screens, which is how the invitation screen gets its counts without a
// request of its own.
DEFINE_RESETTABLE(FriendListArgments::inviteCount);
DEFINE_RESETTABLE(FriendListArgments::maxInviteCount);
DEFINE_RESETTABLE(FriendListArgments::maxFriendCount);
DEFINE_RESETTABLE(FriendListArgments::friends, kEmptyList);
DEFINE_RESETTABLE(FriendListArgments::requests, kEmptyList);
DEFINE_RESETTABLE(FriendListArgments::getTweetBonus);

ENGINE_COMPONENT(FriendList);
ENGINE_COMPONENT(FriendRequest);

void FriendListScreen::Bind(Fields& f) {
    f("listContents", listContents_);
    f("menuButtons", menuButtons_);
}

void FriendListScreen::OnCreate() { listContents_->onFriendSelected = {this, &FriendListScreen::ShowCard}; }

Routine FriendListScreen::GetFriendList() {
    const Reply reply = co_await Request(NetworkAPI::GetFriendList);
    if (!reply) co_return;
    const OrsolResponse::FriendList& list = *reply->friendList;
    FriendListArgments::friends = list.friends;
    FriendListArgments::inviteCount = list.inviteCount;
    FriendListArgments::maxInviteCount = list.maxInviteCount;
    FriendListArgments::maxFriendCount = list.maxfriendCount;
    FriendListArgments::getTweetBonus = list.getTweetBonus;
    FriendListArgments::requests = list.requests;
    menuButtons_->SetFriendRequestCount(list.requests.size());
    // Comes last because the overrides read the values stored above. After a failed request it is
    // not reached, and the old rows stay.
    ShowList();
}

void FriendListScreen::ShowCard(Friend player) {
    PlayOk();
    const auto card = CostumeSpecsWindow::CreateFriendOverallStatusWindow(player);
    // Must precede `Show`, so that the card has its callbacks when the player can first press a
    // button.
    OfferActions(*card);
    card->Show();
}

void FriendList::OnCreate() {
    FriendListScreen::OnCreate();
    StartRoutine(GetFriendList());
}

void FriendList::ShowList() { listContents_->SetData(FriendListArgments::friends, FriendListArgments::maxFriendCount); }

void FriendList::OfferActions(CostumeSpecsWindow& card) {
    card.onRemoveFriend = {this, [this](Friend player) { StartRoutine(FriendRemove(player->invitationId)); }};
}

Routine FriendList::FriendRemove(std::string invitationId) {
    const bool confirmed = co_await FriendBoxes::Confirm("このトモダチを削除します。\nよろしいですか？");
    if (!confirmed) co_return;
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::FriendRemove(invitationId, done); });
    if (!reply) co_return;
    co_await FriendBoxes::Tell("トモダチ削除", "トモダチを削除しました");
    // Starts once the message is closed. Until then the removed friend is still in the stored
    // list.
    co_await GetFriendList();
}

void FriendRequest::Bind(Fields& f) {
    FriendListScreen::Bind(f);
    f("rejectButton", rejectButton_);
    f.Handler("OnRejectButtonClicked", this, &FriendRequest::OnRejectButtonClicked);
}

void FriendRequest::OnCreate() {
    FriendListScreen::OnCreate();
    // Set before `ShowList`, so that the first fill can already disable the button for an empty
    // list.
    listContents_->onUpdateList = {this,
                                   [this](const List<Friend>& rows) { rejectButton_->interactable = !rows.empty(); }};
    // Draws the applicants already stored, without a request. This screen fetches only after an
    // approval or a rejection.
    ShowList();
}

void FriendRequest::ShowList() {
    // Goes where the friend list passes `maxFriendCount`.
    constexpr int kMostRequests = 30;
    listContents_->SetData(FriendListArgments::requests, kMostRequests);
}

void FriendRequest::OfferActions(CostumeSpecsWindow& card) {
    card.onAcceptFriendRequest = {this, [this](Friend player) { StartRoutine(FriendApprove(player->invitationId)); }};
    card.onDenyFriendRequest = {this, [this](Friend player) { StartRoutine(FriendReject(player->invitationId)); }};
}

Routine FriendRequest::OnRejectButtonClicked() {
    PlayOk();
    // The empty id stands for all applicants.
    return FriendReject("");
}

Routine FriendRequest::FriendApprove(std::string invitationId) {
    const bool confirmed = co_await FriendBoxes::Confirm("このトモダチ申請を承認します。\nよろしいですか？");
    if (!confirmed) co_return;
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::FriendApprove(invitationId, done); });
    if (!reply) co_return;
    co_await FriendBoxes::Tell("トモダチ承認完了", "トモダチ申請承認しました");
    // One reply renews both stored lists and the badge, so the friend list is current as well.
    co_await GetFriendList();
}

Routine FriendRequest::FriendReject(std::string invitationId) {
    // Decides both the question and the endpoint. A single applicant must therefore come with an
    // id that is not empty, or everyone would be rejected.
    const bool all = invitationId.empty();
    const char* question = all ? "トモダチ申請をまとめて拒否します。\nよろしいですか？"
                               : "このトモダチ申請を拒否します。\nよろしいですか？";
    // Asked before anything is sent, so a cancel leaves the applicants untouched.
    const bool confirmed = co_await FriendBoxes::Confirm(question);
    if (!confirmed) co_return;
    const Reply reply = co_await Request(
        [&](auto done) { all ? NetworkAPI::FriendAllReject(done) : NetworkAPI::FriendReject(invitationId, done); });
    if (!reply) co_return;
    co_await FriendBoxes::Tell("トモダチ拒否完了", "トモダチ申請を拒否しました");
    co_await GetFriendList();
}
