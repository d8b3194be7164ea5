/*
 * Provides the steps of a result screen as coroutines, to be awaited one after another. Those with
 * popups go through Open, which ends when the popup has closed. ShowExp writes the state before
 * the battle, and RunGauge counts up from there and settles on the state after it, both using
 * ShowStatus. SkipGauge, bound as a handler, only sets a flag that RunGauge checks on each frame.
 */
#include "ui/battle/result_screen.h"

#include "app/sound_helper.h"
#include "kp/sound_manager.h"
#include "ui/popups/confirm_dialog.h"
#include "ui/popups/friend_invite_list_window.h"

namespace orsol::battle::result {
namespace {

using Orsol::UI::ConfirmDialog;
using SeID = SoundHelper::SeID;

constexpr int kFullGauge = 100;
// All in seconds. The time grows with the gain, so one and a half gauges take 3 seconds.
constexpr float kSecondsPerGauge = 2, kGaugeSoundInterval = 1, kPauseAfterGauge = 0.5f;

float GaugeFill(int percent) { return static_cast<float>(percent) / kFullGauge; }

}  // namespace

void ResultScreen::Bind(Fields& f) {
    f("rank", rank_);
    f("getExp", getExp_);
    f("remainingExp", remainingExp_);
    f("expGauge", expGauge_);
    f("rewardContents", rewardContents_);
    f("okButton", okButton);
    f("expSkip", expSkip_);
    f("newMemberInformation", newMemberInformation_);
    f.Handler("SkipGauge", this, &ResultScreen::SkipGauge);
}

// RunGauge shows the skip node while it runs, and ShowNewcomers opens the member panel. The OK
// button is left for a derived screen to show.
void ResultScreen::OnCreate() {
    okButton->SetActive(false);
    expSkip_->SetActive(false);
    newMemberInformation_->SetActive(false);
}

Routine ResultScreen::Open(Handle<Orsol::UI::BaseDialog> popup) { co_await popup->ShowAndWait(); }

// Not a coroutine itself: the popup is created during the call, while the references are valid,
// and only its handle goes into the coroutine. The same holds for OpenBox.
Routine ResultScreen::OpenReward(const std::string& title, const BattleResult::Reward& reward) {
    return Open(BattleRewardDialog::Create(title, reward));
}

Routine ResultScreen::OpenBox(const std::string& title, const std::string& message, Vec2 size) {
    const auto box = ConfirmDialog::CreateOkDialog(title, message);
    box->SetSize(size.x, size.y);
    return Open(box);
}

void ResultScreen::ShowExp(int gained, const BattleResult::Status& before) {
    getExp_->text = std::to_string(gained);
    ShowStatus(before);
}

void ResultScreen::ShowStatus(const BattleResult::Status& status) {
    rank_->text = std::to_string(status.rank);
    remainingExp_->text = std::to_string(status.remainingExp);
    // The clamp keeps the gauge within its ends, so 130 percent shows as full.
    expGauge_->fillAmount = GaugeFill(std::clamp(status.expPercent, 0, kFullGauge));
}

// Adds to the tiles already there, so several lists can be shown one after another.
void ResultScreen::AddRewards(const Rewards& rewards) {
    for (const auto& reward : rewards) RewardUnit::Create(*reward)->GetNode().SetParent(rewardContents_);
}

// The parameters are taken by value so that they live on in the coroutine while a popup is open.
Routine ResultScreen::ShowEventGains(RefList<BattleResult::EventItem> items, Ref<BattleResult::EventPoint> point) {
    constexpr Vec2 kBoxSize{416, 280};
    if (!items.empty()) co_await Open(EventItemDialog::Create(items));
    if (!point) co_return;
    // A next reward below 1 is shown as "---" instead of a number of points.
    const auto message = Format(
        "獲得貢献度ポイント:<color=lime>{0}</color>ポイント\n\n現在の貢献度ポイント:{1}ポイント\n次の報酬:{2}",
        point->getPoint, point->totalPoint, point->nextReward < 1 ? "---" : Format("{0}ポイント", point->nextReward));
    co_await OpenBox("獲得貢献度ポイント", message, kBoxSize);
}

Routine ResultScreen::ShowNewcomers(Rewards members, Rewards costumes) {
    const auto panel = newMemberInformation_;
    for (const auto& member : members) {
        // The one panel serves all members in turn. The loop waits until its node is inactive, as
        // the next Show would otherwise replace a member still on display.
        panel->Show(member->iconId, member->message, nullptr);
        while (panel->GetNode().IsActiveSelf()) co_await engine::NextFrame();
    }
    for (const auto& costume : costumes) co_await OpenReward("新戦衣獲得", *costume);
}

Routine ResultScreen::RunGauge(Status before, Status after) {
    // Measures the gain in percent of a gauge across ranks. From rank 5 at 80 to rank 6 at 30 it
    // is 100 + 30 - 80 = 50, which takes 1 second.
    const int upExp = (after->rank - before->rank) * kFullGauge + after->expPercent - before->expPercent;
    const float duration = kSecondsPerGauge * GaugeFill(upExp);

    expSkip_->SetActive(true);
    const Action tick{this, [] { SoundHelper::PlaySe(SeID::GaugeUp); }};
    tick();
    auto ticking = engine::Every(kGaugeSoundInterval, tick);
    // Without a gain the duration is 0 and the body never runs, so the division by it is never
    // reached.
    for (float elapsed = 0; !gaugeSkipped_ && elapsed < duration; elapsed += engine::Time::Delta()) {
        // Halfway through the gain of 50 from 80 percent, this is 80 + 25 = 105, shown as one rank
        // higher with the gauge at 5 percent.
        const int nowExp = before->expPercent + static_cast<int>(elapsed / duration * static_cast<float>(upExp));
        rank_->text = std::to_string(before->rank + nowExp / kFullGauge);
        expGauge_->fillAmount = GaugeFill(nowExp % kFullGauge);
        co_await engine::NextFrame();
    }
    // The loop ends short of the last value or is skipped, and it never touches the remaining
    // experience, so the exact result is written here.
    ShowStatus(*after);
    expSkip_->SetActive(false);
    // Stopping the timer prevents further ticks, but a sound already playing has to be stopped
    // separately.
    ticking.Stop();
    Kp::SoundManager::Instance()->Stop(Kp::SoundManager::Type::Se);
    co_await engine::Seconds(kPauseAfterGauge);
}

Routine ResultScreen::ShowRankUp(Status before, Status after, Rewards rewards) {
    if (before->rank >= after->rank) co_return;
    SoundHelper::PlaySe(SeID::PlayerRankUp);
    co_await Open(RankUpDialog::Create(*before, *after));
    for (const auto& reward : rewards) co_await OpenReward("ランクアップ報酬獲得", *reward);
}

// Holding the supporter by value keeps its invitation id available after the popup has closed.
Routine ResultScreen::OfferFriendship(Ref<BattleResult::Supporter> supporter) {
    const auto offer = SupporterDialog::Create(*supporter);
    const auto choice = co_await offer->ShowAndWait();
    if (choice.type == Orsol::UI::ButtonType::Other) co_await SendFriendRequest(supporter->invitationId);
}

}  // namespace orsol::battle::result
