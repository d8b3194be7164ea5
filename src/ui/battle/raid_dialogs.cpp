/*
 * Fills two raid popups from server responses: the list of entrants and the call for help. Each
 * static Create loads a template, lets BaseDialog::Create set title and buttons, and then fills in
 * the content. For a rescue the caller passes the dialog on to Ask, which waits and returns the
 * chosen audience; sending the call is left to the caller, who can then use ShowCompleted.
 */
#include "ui/battle/raid_dialogs.h"

#include "kp/device.h"
#include "net/network_const.h"
#include "ui/battle/battle_boxes.h"

namespace orsol {
namespace {

using Orsol::UI::ButtonArgment;

// A choice that can be sent starts ticked, any other is unticked and locked. The toggle is set
// silently, so the handler is not relied on here and RescueDialog::Create calls OnCheckChanged
// itself. An empty `resend` hides the waiting time.
void ShowChoice(engine::Toggle& toggle, Text& resendText, bool sendable, const std::string& resend) {
    toggle.SetOnSilently(sendable);
    toggle.interactable = sendable;
    resendText.SetActive(!resend.empty());
    resendText.text = resend.empty() ? "" : Format("再送まで {0}", resend);
}

}  // namespace

ENGINE_COMPONENT(EntrantDialog);
ENGINE_COMPONENT(EntrantNode);
ENGINE_COMPONENT(RescueDialog);

void EntrantNode::Bind(Fields& f) {
    f("mvp", mvp_);
    f("qmvp", qmvp_);
    f("rank", rank_);
    f("nameText", name_);
    f("point", point_);
    f("absentColor", absentColor_);
    f("selfColor", selfColor_);
    f("otherColor", otherColor_);
}

// The two marks go by `ranking`, the place among those still present, while the label prints the
// rank from the server. The two can differ once someone has left.
void EntrantNode::Init(int ranking, const OrsolResponse::BattleEntrantList::Player& entrant) {
    mvp_->SetActive(ranking == 1);
    qmvp_->SetActive(ranking == 2);
    rank_->text = Format("Rank {0}", entrant.rank);
    name_->text = entrant.name;
    // Having left outweighs being the player: an absent entrant gets the absent colour even when
    // it is the player's own row.
    name_->color = !entrant.exist ? absentColor_ : entrant.isSelf ? selfColor_ : otherColor_;
    point_->text = Format("{0}pt", entrant.point);
}

void EntrantDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("scroll", scroll_);
    f("row", row_);
}

Handle<EntrantDialog> EntrantDialog::Create(const OrsolResponse::BattleEntrantList& entrants) {
    const auto dialog = LoadTemplate<EntrantDialog>("Prefabs/EntrantDialog");
    dialog->BaseDialog::Create(Format("参加者一覧({0}/{1})", entrants.count, entrants.total), {ButtonArgment::Ok()});
    const Handle<Node> content = dialog->scroll_->content->GetNode();
    int present = 0;
    // Only those still present advance the counter. For present, left, present the rows get 1, 0
    // and 2, so the second mark goes to the third row. The places follow the order of the list,
    // and empty entries get no row.
    for (const auto& entrant : entrants.list)
        if (entrant)
            dialog->row_->Instantiate(content)->Get<EntrantNode>()->Init(entrant->exist ? ++present : 0, *entrant);
    return dialog;
}

void RescueDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("all", all_);
    f("resendAll", resendAll_);
    f("friend", friend_);
    f("resendFriend", resendFriend_);
    f("passphrase", passphrase_);
    f.Handler("OnCheckChanged", this, &RescueDialog::OnCheckChanged);
    f.Handler("OnTweetButtonClicked", this, &RescueDialog::OnTweetButtonClicked);
}

Handle<RescueDialog> RescueDialog::Create(Raid raid, const OrsolResponse::BattleRescue& rescue) {
    const auto dialog = LoadTemplate<RescueDialog>("Prefabs/RescueDialog");
    dialog->BaseDialog::Create("救援依頼", {ButtonArgment::Cancel(), ButtonArgment::Ok(nullptr, "救援依頼")});
    ShowChoice(*dialog->all_, *dialog->resendAll_, rescue.sendableAll, rescue.resendAll);
    ShowChoice(*dialog->friend_, *dialog->resendFriend_, rescue.sendableFriend, rescue.resendFriend);
    // Needs both toggles in their starting state and the OK button already made. If neither
    // audience can be called, OK starts out locked.
    dialog->OnCheckChanged();
    dialog->passphrase_->text = Format("ID: {0}", raid.passphrase);
    // Moved last, because the line above still reads the passphrase from `raid`.
    dialog->raid_ = std::move(raid);
    return dialog;
}

// The toggles are read after the wait, so the result holds the ticks as the player left them. As
// OnCheckChanged locks OK while both are off, an accepted dialog names at least one audience.
Task<std::optional<RescueDialog::Audience>> RescueDialog::Ask(Handle<RescueDialog> dialog) {
    const Orsol::UI::DialogResult choice = co_await dialog->ShowAndWait();
    if (!choice.IsPositive()) co_return std::nullopt;
    const Audience audience{dialog->IsOnAll(), dialog->IsOnFriend()};
    co_return audience;
}

Routine RescueDialog::ShowCompleted() {
    SoundHelper::PlaySe(SoundHelper::SeID::SendBattleRescue);
    const auto box = Sized(Orsol::UI::ConfirmDialog::CreateOkDialog("救援依頼完了", "救援依頼を送りました"));
    co_await box->ShowAndWait();
}

// Runs on each change of a tick, and once from Create. One ticked audience is enough to unlock OK.
void RescueDialog::OnCheckChanged() {
    GetButton(Orsol::UI::ButtonType::OK)->SetInteractable(IsOnAll() || IsOnFriend());
}

// Uses the `raid_` that Create stored, so the post names the same quest, stage and passphrase as
// the dialog. The dialog stays open and its answer is still pending.
void RescueDialog::OnTweetButtonClicked() {
    Kp::Utility::SocialUtility::OpenTwitter(
        Format("ヴェルゼルレイド救援募集中！\n\n【{0}】{1}\n【ルームID】{2}\n【募集対象】誰でもＯＫ\n"
               "【コメント】レイド救援募集中！\n\n#ヴェルゼルレイド募集 #ヴェルゼル\n{3}",
               raid_.questName, raid_.stageName, raid_.passphrase, NetworkConst::GetHomePage()));
}

}  // namespace orsol
