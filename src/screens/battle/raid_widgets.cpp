#include "screens/battle/raid_widgets.h"

namespace orsol::battle2 {
namespace {

using Orsol::UI::ButtonArgment;

constexpr float kPointSeconds = 2;

void ShowChoice(engine::Toggle& toggle, Text& resendText, bool sendable, const std::string& resend) {
    toggle.SetOnSilently(sendable);
    toggle.interactable = sendable;
    resendText.SetActive(!resend.empty());
    resendText.text = resend.empty() ? "" : Format("再送まで {0}", resend);
}

}  // namespace

ENGINE_COMPONENT_AS(Timer, "RaidTimer");
ENGINE_COMPONENT(RaidLogs);
ENGINE_COMPONENT(RaidPoint);
ENGINE_COMPONENT_AS(Entrant, "RaidEntrantCount");
ENGINE_COMPONENT(EntrantDialog);
ENGINE_COMPONENT(EntrantNode);
ENGINE_COMPONENT(RescueDialog);

void Timer::Set(const Battle::Raid& raid, Action finished) {
    countdown_.Stop();
    if (raid.seconds < 0) return finished();
    countdown_ = engine::RoutineRunner::StartNow(this, CountDown(raid.seconds));
}

Routine Timer::CountDown(int seconds) {
    const double end = engine::Time::UnscaledNow() + seconds;
    for (int left = seconds;; left = std::max(engine::ToInt(std::ceil(end - engine::Time::UnscaledNow())), 0)) {
        value_->text = Format("{0:D2}:{1:D2}:{2:D2}", left / 3600, left / 60 % 60, left % 60);
        if (left == 0) co_return;
        co_await engine::NextFrame();
    }
}

void RaidLogs::Set(const Battle::Raid& raid) { value_->text = engine::Trim(engine::Join(raid.logs.Items(), "\n")); }

void RaidPoint::Show(int point) {
    hiding_.Stop();
    point_->text = Format("+{0}pt", point);
    SetActive(true);
    hiding_ = engine::After(kPointSeconds, {this, [this] { Hide(); }});
}

void EntrantDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("scroll", scroll_);
}

Handle<EntrantDialog> EntrantDialog::Create(const Battle::Raid& raid) {
    const auto dialog = LoadTemplate(BattleCache::GetTemplate("Prefabs/EntrantDialog"))->Get<EntrantDialog>();
    dialog->BaseDialog::Create(Format("参加者一覧({0}/{1})", raid.count, raid.maxCount), {ButtonArgment::Ok()});
    int present = 0;
    for (const auto& entrant : raid.entrant)
        if (entrant) EntrantNode::Create(entrant->exist ? ++present : 0, *entrant, dialog->scroll_->content->GetNode());
    return dialog;
}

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

Handle<EntrantNode> EntrantNode::Create(int ranking, const Battle::Raid::Entrant& entrant, const Handle<Node>& parent) {
    const auto row = BattleCache::Instantiate<EntrantNode>("Prefabs/EntrantNode", parent);
    row->Init(ranking, entrant);
    return row;
}

void EntrantNode::Init(int ranking, const Battle::Raid::Entrant& entrant) {
    mvp_->SetActive(ranking == 1);
    qmvp_->SetActive(ranking == 2);
    rank_->text = Format("Rank {0}", entrant.rank);
    name_->text = entrant.name;
    name_->color = !entrant.exist ? absentColor_ : entrant.isSelf ? selfColor_ : otherColor_;
    point_->text = Format("{0}pt", entrant.point);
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

Handle<RescueDialog> RescueDialog::Create(const std::string& passphrase, const Battle::Raid::Rescue& rescue) {
    const auto dialog = LoadTemplate(BattleCache::GetTemplate("Prefabs/RescueDialog"))->Get<RescueDialog>();
    dialog->BaseDialog::Create("救援依頼", {ButtonArgment::Cancel(), ButtonArgment::Ok(nullptr, "救援依頼")});
    dialog->Init(passphrase, rescue);
    return dialog;
}

void RescueDialog::Init(const std::string& passphrase, const Battle::Raid::Rescue& rescue) {
    ShowChoice(*all_, *resendAll_, rescue.sendableAll, rescue.resendAll);
    ShowChoice(*friend_, *resendFriend_, rescue.sendableFriend, rescue.resendFriend);
    OnCheckChanged();
    passphrase_->text = Format("ID: {0}", passphrase);
}

void RescueDialog::OnCheckChanged() {
    GetButton(Orsol::UI::ButtonType::OK)->SetInteractable(IsOnAll() || IsOnFriend());
}

}  // namespace orsol::battle2
