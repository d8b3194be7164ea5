// The menu, and what the player can do in a raid besides fighting.
#include "screens/battle/battle_manager.h"
#include "screens/battle/party_dialogs.h"
#include "screens/battle/raid_widgets.h"
#include "ui/battle/raid_dialogs.h"

namespace orsol::battle2 {
namespace {

// The value of raid_->cheer at which RaidUpdate lets the cheer button appear.
constexpr int kFullCheer = 100;
constexpr float kCheeredRealSeconds = 1;

}  // namespace

void BattleManager::OnMenuButtonClicked() {
    // A press is ignored until battle data is there, and for the whole of a tutorial.
    if (!data_ || data_->isTutorial) return;
    SoundHelper::PlaySe(SoundHelper::SeID::OpenWindow);
    const auto menu = MenuDialog::Create();
    menu->IsCorridor = data_->isCorridor;
    menu->SetData(actors_, data_->items, static_cast<bool>(raid_));
    menu->onRetire = {this, &BattleManager::Retire};
    menu->onHome = {this, &BattleManager::Home};
    // Rescue and the list of entrants are offered in a raid alone, since both routines work from
    // raid_ or a raid's answer.
    if (raid_) {
        menu->onRescue = {this, &BattleManager::Rescue};
        menu->onEntrant = {this, &BattleManager::Entrant};
    }
    menu->Show();
}

// Replaces raid_ with what the response carries, even when that is nothing, so the state of an
// earlier answer does not linger. Outside a raid it returns before touching any of the raid's
// widgets.
void BattleManager::RaidUpdate(const Battle& response) {
    raid_ = response.raid;
    if (!raid_) return;
    entrant_->Set(*raid_);
    timer_->Set(*raid_);
    logs_->Set(*raid_);
    if (raid_->addPoint > 0) point_->Show(raid_->addPoint);
    if (raid_->cheered) cheered_->SetActive(true);
    // A player counts as down both when this response says Continue and while the continue button
    // from an earlier one still shows. With cheer at 100 the button therefore stays hidden until
    // the player is back up.
    const bool isDown = response.result == Battle::Result::Continue || continueButton_->IsActiveSelf();
    cheer_->SetActive(raid_->cheer >= kFullCheer && !isDown);
    // Each change runs in a routine of its own, so one actor's wait for a death to end does not
    // hold up the others.
    for (const auto& change : raid_->reload)
        if (change) StartRoutine(ApplyReload(change));
}

Routine BattleManager::ApplyReload(Ref<Battle::Raid::Reload> change) {
    using Type = Battle::Action::Type;
    // The index may name nobody in this client's table, in which case the change is dropped.
    const auto actor = FindActor(actors_, change->index);
    if (!actor) co_return;
    if (change->type == Type::Dead) actor->Dead(change->ordinal);
    if (change->type == Type::Arrival) {
        const auto dying = actor->Dying();
        // The death has to finish before Enter makes the actor visible again, or its end would
        // hide the one who has just arrived.
        co_await dying;
        Enter(*actor, change->ordinal);
    }
    // Type None is a plain change of HP. A death passes by here without touching the HP.
    if (change->type == Type::Arrival || change->type == Type::None) actor->UpdateHp(change->hp);
}

// Routes an answer that came outside the turn loop: a win or a loss goes to the ending, anything
// else to RaidUpdate. The result is true if there was an answer and the battle is not ending once
// it has been handled, so callers can stop on false.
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

// Shared by reload and cheer. The request is already made by the caller, and this waits for its
// answer.
Routine BattleManager::RefreshRaid(BattleEngine::Answer request) {
    PlayOk();
    const Ref<Battle> response = co_await request;
    TakeRaidAnswer(response);
}

void BattleManager::OnReloadButtonClicked() {
    // The handle guards the request as well as the routine: while it is set, BattleReload is not
    // called at all.
    if (!refreshing_) refreshing_ = StartRoutine(RefreshRaid(engine_->BattleReload(battleId_)));
}

void BattleManager::OnCheerButtonClicked() {
    // Cheering has its own handle, so a reload under way does not block it.
    if (!cheering_) cheering_ = StartRoutine(RefreshRaid(engine_->BattleCheer(battleId_)));
}

void BattleManager::OnCheeredFinished() {
    // Stops an earlier countdown first, so that it cannot hide the message in the middle of a
    // newer one.
    hidingCheered_.Stop();
    hidingCheered_ = StartRoutine(HideCheered());
}

Routine BattleManager::HideCheered() {
    co_await engine::RealSeconds(kCheeredRealSeconds);
    cheered_->SetActive(false);
    // Rewinds the animation once it is hidden, so that the next SetActive in RaidUpdate shows it
    // from the start.
    cheered_->Restart();
}

void BattleManager::Rescue() {
    if (!calling_) calling_ = StartRoutine(RescueRoutine());
}

void BattleManager::Entrant() {
    if (!listing_) listing_ = StartRoutine(EntrantRoutine());
}

Routine BattleManager::RescueRoutine() {
    // Without rescue data there is nothing to offer, and the menu entry does nothing.
    if (!raid_ || !raid_->rescue) co_return;
    // If both audiences can be called now, no wait has to be shown and the extra request is
    // spared. If either cannot, the remaining times are fetched anew.
    if (!raid_->rescue->sendableAll || !raid_->rescue->sendableFriend) {
        // The wait that it names has gone on since.
        const Ref<Battle> now = co_await engine_->BattleEntrantList(battleId_);
        // Taking the answer replaces raid_, so both it and its rescue data must be checked again.
        if (!TakeRaidAnswer(now) || !raid_ || !raid_->rescue) co_return;
    }
    // Points into raid_, which another answer may replace during the next co_await. Read it before
    // that point and not after.
    const Battle::Raid::Rescue& rescue = *raid_->rescue;
    const auto dialog =
        RescueDialog::Create({data_->questName, data_->stageName, raid_->passphrase},
                             {rescue.sendableAll, rescue.sendableFriend, rescue.resendAll, rescue.resendFriend});
    const std::optional<RescueDialog::Audience> audience = co_await RescueDialog::Ask(dialog);
    // An empty audience means that no choice was made. The battle may also have ended while the
    // dialog was open.
    if (!audience || ending_) co_return;
    const Ref<Battle> response = co_await engine_->BattleRescue(battleId_, audience->all, audience->friends);
    if (TakeRaidAnswer(response)) co_await RescueDialog::ShowCompleted();
}

Routine BattleManager::EntrantRoutine() {
    const Ref<Battle> response = co_await engine_->BattleEntrantList(battleId_);
    // This answer is used for the list alone: it does not pass through TakeRaidAnswer, so raid_
    // and the widgets stay as they are.
    if (!response || !response->raid || ending_) co_return;
    OrsolResponse::BattleEntrantList entrants{response->raid->count, response->raid->maxCount};
    for (const auto& one : response->raid->entrant)
        if (one) *entrants.list.AddNew() = {one->rank, one->name, one->isSelf, one->point, one->exist};
    EntrantDialog::Create(entrants)->Show();
}

}  // namespace orsol::battle2
