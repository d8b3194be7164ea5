// The menu, and what the player can do in a raid besides fighting.
#include "kp/device.h"
#include "net/network_const.h"
#include "screens/battle/battle_manager.h"
#include "screens/battle/party_dialogs.h"
#include "screens/battle/raid_widgets.h"

namespace orsol::battle2 {
namespace {

constexpr int kFullCheer = 100;
constexpr float kCheeredRealSeconds = 1;

}  // namespace

void BattleManager::OnMenuButtonClicked() {
    if (!data_ || data_->isTutorial) return;
    SoundHelper::PlaySe(SoundHelper::SeID::OpenWindow);
    const auto menu = MenuDialog::Create();
    menu->IsCorridor = data_->isCorridor;
    menu->SetData(actors_, data_->items, static_cast<bool>(raid_));
    menu->onRetire = {this, &BattleManager::Retire};
    menu->onHome = {this, &BattleManager::Home};
    if (raid_) {
        menu->onRescue = {this, [this] { Rescue(); }};
        menu->onEntrant = {this, &BattleManager::Entrant};
    }
    menu->Show();
}

void BattleManager::RaidUpdate(const Battle& response) {
    raid_ = response.raid;
    if (!raid_) return;
    entrant_->Set(*raid_);
    timer_->Set(*raid_);
    logs_->Set(*raid_);
    if (raid_->addPoint > 0) point_->Show(raid_->addPoint);
    if (raid_->cheered) cheered_->SetActive(true);
    cheer_->SetActive(raid_->cheer >= kFullCheer);
    for (const auto& change : raid_->reload)
        if (change) StartRoutine(ApplyReload(change));
}

Routine BattleManager::ApplyReload(Ref<Battle::Raid::Reload> change) {
    using Type = Battle::Action::Type;
    const auto actor = FindActor(actors_, change->index);
    if (!actor) co_return;
    if (change->type == Type::Dead) actor->Dead(change->ordinal);
    if (change->type == Type::Arrival) {
        const auto dying = actor->Dying();
        co_await dying;
        Enter(*actor, change->ordinal);
    }
    if (change->type == Type::Arrival || change->type == Type::None) actor->UpdateHp(change->hp);
}

bool BattleManager::TakeRaidAnswer(const Ref<Battle>& response) {
    if (!response || ending_) return false;
    if (response->result == Battle::Result::Win)
        PrevWin(response);
    else if (response->result == Battle::Result::Lose)
        Lose();
    else
        RaidUpdate(*response);
    return !ending_;
}

Routine BattleManager::RefreshRaid(BattleEngine::Answer request) {
    PlayOk();
    const Ref<Battle> response = co_await request;
    TakeRaidAnswer(response);
}

void BattleManager::OnReloadButtonClicked() {
    if (!refreshing_) refreshing_ = StartRoutine(RefreshRaid(engine_->BattleReload(battleId_)));
}

void BattleManager::OnCheerButtonClicked() {
    if (!refreshing_) refreshing_ = StartRoutine(RefreshRaid(engine_->BattleCheer(battleId_)));
}

void BattleManager::OnCheeredFinished() {
    hidingCheered_.Stop();
    hidingCheered_ = StartRoutine(HideCheered());
}

Routine BattleManager::HideCheered() {
    co_await engine::RealSeconds(kCheeredRealSeconds);
    cheered_->SetActive(false);
    cheered_->Restart();
}

Routine BattleManager::RescueRoutine(Action finished) {
    if (!raid_ || !raid_->rescue) co_return finished();
    const auto dialog = RescueDialog::Create(raid_->passphrase, *raid_->rescue);
    dialog->onTweet = {this, &BattleManager::Tweet};
    const engine::Pending<std::pair<bool, bool>> audience;
    dialog->onFinishedHideAction = {dialog, [dialog, audience] {
                                        audience.Set({dialog->IsOnAll(), dialog->IsOnFriend()});
                                    }};
    const Orsol::UI::DialogResult choice = co_await dialog->ShowAndWait();

    if (choice.IsPositive() && !ending_) {
        const std::pair<bool, bool> asked = co_await audience.Get();
        const Ref<Battle> response = co_await engine_->BattleRescue(battleId_, asked.first, asked.second);
        if (TakeRaidAnswer(response)) {
            SoundHelper::PlaySe(SoundHelper::SeID::SendBattleRescue);
            const auto box = Sized(Orsol::UI::ConfirmDialog::CreateOkDialog("救援依頼完了", "救援依頼を送りました"));
            co_await box->ShowAndWait();
        }
    }
    if (!ending_) finished();
}

Routine BattleManager::EntrantRoutine() {
    const Ref<Battle> response = co_await engine_->BattleEntrantList(battleId_);
    if (response && response->raid && !ending_) EntrantDialog::Create(*response->raid)->Show();
}

void BattleManager::Tweet() const {
    if (!raid_) return;
    Kp::Utility::SocialUtility::OpenTwitter(
        Format("ヴェルゼルレイド救援募集中！\n\n【{0}】{1}\n【ルームID】{2}\n【募集対象】誰でもＯＫ\n"
               "【コメント】レイド救援募集中！\n\n#ヴェルゼルレイド募集 #ヴェルゼル\n{3}",
               data_->questName, data_->stageName, raid_->passphrase, NetworkConst::GetHomePage()));
}

}  // namespace orsol::battle2
