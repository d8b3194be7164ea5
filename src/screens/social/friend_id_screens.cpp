/*
 * Runs the two screens where a player enters another's invitation id, one to ask for friendship
 * and one to name an inviter and claim a bonus for posting. `FriendIdScreen` owns the input field,
 * the length check and the guard against sending twice, and hands the typed id to the subclass's
 * `Send`. `FriendInvitation` takes its counts and bonus state from `FriendListArgments`, which
 * `FriendListScreen::GetFriendList` fills, so they are as old as that reply.
 */
#include "screens/social/friend_id_screens.h"

#include "app/asset_pack_resources.h"
#include "data/friend_util.h"
#include "data/game_data.h"
#include "kp/device.h"
#include "net/request_chain.h"
#include "net/social_endpoints.h"
#include "screens/social/friend_boxes.h"
#include "screens/social/friend_list.h"
#include "ui/costume/costume_specs_window.h"
#include "ui/popups/confirm_dialog.h"

namespace {

/// Tells the message that a reply's `invalid` selects. An unknown value gets an empty box.
Routine TellResult(const char* title, std::span<const char* const> messages, int invalid) {
    // `invalid` is the index of the message. With two messages, 0 and 1 are known, while 2 or a
    // negative number is not.
    const bool known = invalid >= 0 && invalid < std::ssize(messages);
    return FriendBoxes::Tell(known ? title : "", known ? messages[invalid] : "");
}

}  // namespace

ENGINE_COMPONENT(FriendSearch);
ENGINE_COMPONENT(FriendInvitation);

void FriendIdScreen::Bind(Fields& f) {
    f("myInvitationIDText", myInvitationIDText_);
    f("inputField", inputField_);
    f("okButton", okButton_);
    f.Handler("ValueChangedCheck", this, &FriendIdScreen::ValueChangedCheck);
    f.Handler("OnMyIDCopyButtonClicked", this, &FriendIdScreen::OnMyIDCopyButtonClicked);
    f.Handler("OnSendIDButtonClicked", this, &FriendIdScreen::OnSendIDButtonClicked);
}

void FriendIdScreen::OnCreate() {
    myInvitationIDText_->text = FriendUtil::GetIDforDisplay(GameData::userData->invitationId);
    // The handler runs on changes only, so the button has to be set once for the initial text.
    ValueChangedCheck();
}

void FriendIdScreen::ValueChangedCheck() {
    // Checks the length alone. Whether the id belongs to anyone shows in the reply.
    okButton_->interactable = engine::CharacterCount(inputField_->GetText()) == Const::InvitationIDLength;
}

void FriendIdScreen::OnMyIDCopyButtonClicked() {
    PlayOk();
    // Copies the raw id, not the display form that the label shows.
    Kp::Clipboard::Copy(GameData::userData->invitationId);
    Orsol::UI::ConfirmDialog::CreateOkDialog("IDコピー", "招待IDをコピーしました")->Show();
}

void FriendIdScreen::OnSendIDButtonClicked() {
    // Comes before the sound, so a press during a running request has no effect at all.
    if (sending_.IsRunning()) return;
    PlayOk();
    sending_ = StartRoutine(Send(inputField_->GetText()));
}

void FriendSearch::Bind(Fields& f) {
    FriendIdScreen::Bind(f);
    f("menuButtons", menuButtons_);
}

Routine FriendSearch::Send(std::string invitationId) {
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::FriendSearch(invitationId, done); });
    if (!reply) co_return;
    const auto card = CostumeSpecsWindow::CreateRequestFriendOverallStatusWindow(reply->friendSearchResult->user);
    // `Send` ends as soon as the card is up, so the request that the card triggers needs a routine
    // of its own.
    card->onRequestFriend = {
        this, [this](CostumeSpecsWindow::Friend found) { StartRoutine(FriendRequest(found->invitationId)); }};
    card->Show();
}

// The id is taken by value because the coroutine must keep its own copy while it waits for the
// reply.
Routine FriendSearch::FriendRequest(std::string invitationId) {
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::FriendRequest2(invitationId, done); });
    if (!reply) co_return;
    // Asking an applicant approves, and the request screen shows what was heard last.
    auto& applicants = FriendListArgments::requests;
    // Saves a new fetch: of five applicants including this player four remain, and the badge
    // follows. An id that is not among them changes nothing.
    applicants = applicants.Where([&](const auto& player) { return player->invitationId != invitationId; });
    menuButtons_->SetFriendRequestCount(applicants.size());
    co_await FriendBoxes::Tell("トモダチ申請完了", "トモダチ申請しました");
}

void FriendInvitation::Bind(Fields& f) {
    FriendIdScreen::Bind(f);
    f("invitationCountText", invitationCountText_);
    f("inputedIDText", inputedIDText_);
    f("goInputWindow", goInputWindow_);
    f("goInputedWindow", goInputedWindow_);
    f("goTweetedMark", goTweetedMark_);
    f("buttonSpriteSwap", buttonSpriteSwap_);
    f("banner", banner_);
    f.Handler("OnTweetButtonClicked", this, &FriendInvitation::OnTweetButtonClicked);
}

void FriendInvitation::OnCreate() {
    FriendIdScreen::OnCreate();
    ShowInviter(GameData::usedInvitationId);
    invitationCountText_->text = Format("{0}/{1}", FriendListArgments::inviteCount, FriendListArgments::maxInviteCount);
    ShowTweetBonus();
}

void FriendInvitation::OnStart() { AssetPackResources::GetBanner("banner_twitter", banner_); }

void FriendInvitation::ShowInviter(const std::string& invitationId) {
    // Exactly one of the two windows shows, the form or the inviter's id.
    goInputWindow_->SetActive(invitationId.empty());
    goInputedWindow_->SetActive(!invitationId.empty());
    inputedIDText_->text = FriendUtil::GetIDforDisplay(invitationId);
}

Routine FriendInvitation::Send(std::string invitationId) {
    // The order is fixed by the server's `invalid`: 0 is success, 1 a wrong id, 2 an id already
    // entered, 3 an inviter with no room left.
    static constexpr std::array kResults{"招待IDの入力に成功しました\n受信箱から報酬を受け取ってください",
                                         "招待IDが間違っています", "招待IDは入力済みです",
                                         "相手の招待人数がいっぱいです"};
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::FriendInvite(invitationId, done); });
    if (!reply) co_return;
    // The assignment also stores the id, so the screen opens with the inviter next time. After
    // other results the form stays up for another try.
    if (reply->invalid == 0) ShowInviter(GameData::usedInvitationId = invitationId);
    co_await TellResult("トモダチ招待", kResults, reply->invalid);
}

void FriendInvitation::ShowTweetBonus() {
    buttonSpriteSwap_->SetSwapped(FriendListArgments::getTweetBonus == 1);
    goTweetedMark_->SetActive(FriendListArgments::getTweetBonus == 1);
}

void FriendInvitation::OnTweetButtonClicked() {
    PlayOk();
    // The claim runs on its own while Twitter opens at once. With the bonus taken, or a claim
    // still running, the button only opens the post.
    if (FriendListArgments::getTweetBonus != 1 && !claiming_.IsRunning()) claiming_ = StartRoutine(GetTweetBonus());
    Kp::Utility::SocialUtility::OpenTwitter(
        Format("【ヴェルナゼルス】戦衣を装着した仲間達と一緒にバトル＆冒険を楽しもう！#ヴェルナゼルス #ヴェルゼル\n"
               "招待ID:{0}\nURL:{1}",
               GameData::userData->invitationId, NetworkConst::GetHomePage()));
}

Routine FriendInvitation::GetTweetBonus() {
    static constexpr std::array kResults{"ツイート報酬を獲得しました\n受信箱から報酬を受け取ってください",
                                         "ツイート報酬は受け取り済みです"};
    const Reply reply = co_await Request(NetworkAPI::GetTweetBonus);
    if (!reply) co_return;
    // Set for either known result, since both mean that the bonus is taken. The button changes
    // before the message appears.
    FriendListArgments::getTweetBonus = 1;
    ShowTweetBonus();
    co_await TellResult("ツイート報酬", kResults, reply->invalid);
}
