/*
 * Shows the participants of a raid as rows and sends friend requests from them. The window clones
 * one row from a template for each entrant, and each row keeps its entrant, so that a press can
 * use the invitation id. The request is a coroutine that waits first for the reply and then for
 * the player to close the result box.
 */
#include "ui/popups/friend_invite_list_window.h"

#include "data/game_data.h"
#include "net/request_chain.h"
#include "net/social_endpoints.h"
#include "ui/costume/costume_icon.h"
#include "ui/costume/icons.h"
#include "ui/popups/confirm_dialog.h"

using namespace Orsol::UI;

namespace {

// Indices into badges_. Row 0 takes sprite 1 and row 1 takes sprite 2, so the layout has to supply
// the sprites in this order.
constexpr int kHostBadge = 0, kFirstRowBadge = 1, kRowsWithBadge = 2;

}  // namespace

ENGINE_COMPONENT(FriendInvitePanel);
ENGINE_COMPONENT(FriendInviteListWindow);

Routine SendFriendRequest(std::string invitationId) {
    constexpr auto kRefusal =
        "トモダチ申請ができませんでした\n※自身のトモダチ人数が上限の場合、申請は行なえません\n"
        "※相手のトモダチ承認待ち人数が上限の場合、申請は行なえません";
    // The lambda captures by reference, which holds because invitationId lives in the coroutine
    // frame while the reply is awaited. The parameter must therefore stay by value.
    const Reply reply =
        co_await Request([&](auto done) { NetworkAPI::FriendRequest2(invitationId, done); }, kAnyReturnCode);
    // A failed reply and a nonzero return code lead to the same refusal text. The reply is tested
    // before its code is read.
    const auto box = reply && reply.ReturnCode() == 0
                         ? ConfirmDialog::CreateOkDialog("トモダチ申請完了", "トモダチ申請しました")
                         : ConfirmDialog::CreateOkDialog("トモダチ申請", kRefusal);
    box->SetHeight(300);
    co_await box->ShowAndWait();
}

void FriendInvitePanel::Bind(Fields& f) {
    f("costumeIconRoot", costumeIconRoot_);
    f("userRank", userRank_);
    f("userName", userName_);
    f("contribution", contribution_);
    f("damage", damage_);
    f("badgeImages", badgeImages_);
    f("badges", badges_);
    f("inviteButton", inviteButton_);
    f.Handler("OnClickInvite", this, &FriendInvitePanel::OnClickInvite);
}

void FriendInvitePanel::SetData(Ref<OrsolResponse::EntrantList::Entrant> entrant, int rowIndex) {
    entrant_ = entrant;
    // This adds a new icon at each call, so a row is to be filled once.
    CostumeIconA::Create(costumeIconRoot_)
        ->SetData(entrant->iconId, int(entrant->rarity), int(entrant->element), entrant->optionRarity, 0);
    userRank_->text = std::to_string(entrant->rank);
    userName_->text = entrant->name;
    contribution_->text = std::to_string(entrant->totalPoint);
    damage_->text = std::to_string(entrant->totalDamage);

    // Badges take the image slots in order, without a gap. A host in row 0 has the host badge in
    // slot 0 and sprite 1 in slot 1; another player in row 1 has sprite 2 in slot 0; a host in row
    // 5 has only the host badge.
    std::size_t slot = 0;
    if (entrant->isHost) ShowSpriteAt(badgeImages_.at(slot++), badges_, kHostBadge);
    if (rowIndex < kRowsWithBadge) ShowSpriteAt(badgeImages_.at(slot), badges_, kFirstRowBadge + rowIndex);
    // The button is hidden for friends and for the player's own row, which is known by its
    // invitation id.
    inviteButton_->SetActive(!entrant->isFriend && entrant->invitationId != GameData::userData->invitationId);
}

void FriendInviteListWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("plateTemplate", plateTemplate_);
    f("goContent", goContent_);
}

Handle<FriendInviteListWindow> FriendInviteListWindow::CreateWindow(const Ref<OrsolResponse::EntrantList>& entrants) {
    const auto popup = LoadTemplate<FriendInviteListWindow>("Prefabs/Dialog/FriendInviteListWindow");
    popup->Create("", {ButtonArgment::Cancel()});
    popup->SetData(entrants);
    return popup;
}

void FriendInviteListWindow::SetData(const Ref<OrsolResponse::EntrantList>& entrants) {
    titleText->text = Format("参加者一覧({0}/{1})", entrants->count, entrants->capacity);
    // The list's own order decides who gets the row badges; nothing is sorted here.
    for (int row = 0; row < entrants->list.size(); ++row)
        plateTemplate_->Instantiate(goContent_)->Get<FriendInvitePanel>()->SetData(entrants->list[row], row);
}
