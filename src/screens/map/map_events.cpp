/*
 * Plays out what the entered cell brings: a sound, an effect, a reward, a change of HP, a battle
 * or the end of the map. `MovedEvent` chooses by the reply's type. Reward and health cells are
 * played to their end and then reach `AfterEvent`, which finishes the cell and lets the walk go
 * on; goals, warps and battles return before it. A battle goes from `OfferEncounter` to
 * `EnterBattle`, with `encounter_` carrying its data. `ReachGoal` chains the result, the fade and
 * the scene change.
 */
#include "app/scene_control_helper.h"
#include "app/sound_helper.h"
#include "data/api.h"
#include "screens/map/cell_effects.h"
#include "screens/map/map_manager.h"
#include "screens/map/result_effect.h"
#include "ui/battle/result_rules.h"

namespace Orsol::Map {
namespace {

using Kp::SceneID;
using orsol::SoundHelper;
using Type = CellData::Type;

void PlaySoundOf(Type type) {
    using SeID = SoundHelper::SeID;
    static const std::map<Type, SeID> sounds{{Type::Goal, SeID::CostumePowerupSuccess},
                                             {Type::Reward, SeID::CostumePowerupGreatSuccess},
                                             {Type::SpecialReward, SeID::CostumePowerupGreatSuccess},
                                             {Type::Gold, SeID{36}},
                                             {Type::BossBattle, SeID{42}},
                                             {Type::FixedBattle, SeID{23}},
                                             {Type::RandomBattle, SeID{23}},
                                             {Type::HighHealing, SeID{26}},
                                             {Type::Healing, SeID::RushGaugeFull},
                                             {Type::Damaging, SeID{18}}};
    // A type without an entry, such as a warp, stays silent; without the check `at` would throw.
    if (sounds.contains(type)) SoundHelper::PlaySe(sounds.at(type));
}

// Turns an effect that reports its end through a callback into one that can be awaited.
Routine Play(Handle<CellEffect> effect) {
    const engine::Pending<> finished;
    effect->Show(finished.Signal());
    co_await finished.Get();
}

int FriendPointsOf(const OrsolResponse::MapMove::Result& result) {
    // A copy, so that adding the other sources leaves the reply's own list as it was for the
    // result display.
    auto rewards = result.rewards.Copy();
    rewards.Append(result.rankUpRewards);
    rewards.push_back(result.firstQuestClear);
    for (const auto& plate : result.mapRewards) rewards.push_back(plate->reward);
    if (result.mapComplete) rewards.push_back(result.mapComplete->reward);

    // Empty entries are skipped in the loop, so `firstQuestClear` can be added unchecked. Friend
    // points of 10 and 50 beside a reward of another kind give 60.
    int points = 0;
    for (const auto& reward : rewards)
        if (reward && reward->type == OrsolResponse::BattleResult::Reward::Type::FP) points += reward->quantity;
    return points;
}

void LeaveAfterGoal(const Ref<OrsolResponse::BattleResult::Redirect>& redirect) {
    using enum NetworkConst::API;
    using namespace orsol::battle::result;
    // Filled in before the scene change, so that the loading scene finds what to fetch and where
    // to go.
    GameData::changeSceneLoadingArgment = {.apiList = {GetCharaList, GetCostumeList, GetItemList},
                                           .nextSceneId = SceneID::HOME};
    // Without a redirect the player goes home. With one, its quest decides the depth: the stage
    // selection if there is a quest, otherwise the mission selection.
    if (redirect) {
        SelectRedirectedQuest(*redirect);
        if (redirect->quest)
            PreparePush({SceneID::HOME, SceneID::QUESTMISSIONSELECT}, SceneID::QUESTSTAGESELECT);
        else
            PreparePush({SceneID::HOME}, SceneID::QUESTMISSIONSELECT);
    }
    SceneControlHelper::SceneChange(SceneID::CHANGESCENELOADING);
}

}  // namespace

Routine MapManager::MovedEvent(Response reply) {
    // A missing reply or move counts as None, which goes straight to `AfterEvent` without sound or
    // effect.
    const Type type = reply && reply->mapMove ? reply->mapMove->type : Type::None;
    PlaySoundOf(type);
    switch (type) {
        case Type::Goal:
            co_return ReachGoal(reply->mapMove->result);
        case Type::Warp:
            co_return Reload();
        case Type::BossBattle:
        case Type::FixedBattle:
        case Type::RandomBattle:
            // Kept in a member because `StartEncounter` reads it, possibly after this routine has
            // ended.
            encounter_ = reply->mapMove->battle;
            if (type == Type::BossBattle && !saveData_->IsSkipMapEffect)
                co_await Play(BossBattleEffect::Create(encounter_));
            co_return OfferEncounter();
        case Type::Reward:
        case Type::SpecialReward:
        case Type::Gold:
            // Awaited, so that the counts are up to date and the effect is over before
            // `AfterEvent` shows them and walks on.
            co_await TakeReward(reply);
            break;
        case Type::HighHealing:
        case Type::Healing:
        case Type::Damaging:
            co_await ChangeHp(type);
            break;
        default:
            break;
    }
    AfterEvent(reply);
}

Routine MapManager::TakeReward(Response reply) {
    const auto reward = field_->Current->Cell->reward;
    // The index picks a counter below, so one outside the drop types is ignored together with its
    // effect.
    if (!reward || reward->index < orsol::battle::DropItemType{} || reward->index > orsol::battle::DropItemType::Gold)
        co_return;
    const auto index = static_cast<std::size_t>(reward->index);
    // The reply's counts feed the display, while `Map::DropItems` outlasts the scene, so both get
    // the same amount. With two counters and index 3, a list grows to four, the new ones starting
    // at 0; the maximum keeps a longer list from shrinking.
    for (auto* counts : {&reply->mapDropItems->counts.Edit(), &Map::DropItems}) {
        counts->resize(std::max(counts->size(), index + 1));
        (*counts)[index] += reward->quantity;
    }
    if (!saveData_->IsSkipMapEffect) co_await Play(RewardEffect::Create(reward));
}

Routine MapManager::ChangeHp(Type type) {
    const auto health = field_->Current->Cell->health;
    if (!health) co_return;
    // Stands before the test of the setting, which skips the effect but not the change of HP.
    Map::ChangeHp(teams_, type, health->value);
    if (saveData_->IsSkipMapEffect) co_return;
    if (type == Type::Damaging) co_await Play(DamagingEffect::Create(health));
    if (type == Type::Healing) co_await Play(HealingEffect::Create(health));
    if (type == Type::HighHealing) co_await Play(HighHealingEffect::Create(health));
}

void MapManager::AfterEvent(const Response& reply) {
    if (reply) ApplyDropItems(reply->mapDropItems);
    const auto cell = field_->Current;
    // Set before `ApplyDecorationCell`, which reads it to take the picture away.
    cell->Cell->isFinished = true;
    for (const MoveType direction : kDirections) {
        const auto next = cell->Neighbour(direction);
        // `CanMove` is tested first, for it is false without a neighbour and `next` would then be
        // empty. A goal that can be entered from here is opened ahead of the step onto it.
        if (!cell->CanMove(direction) || next->Cell->type != Type::Goal) continue;
        next->Cell->isOpened = true;
        next->Apply();
    }
    cell->ApplyDecorationCell();
    // Comes last, so that the next step starts from a cell that is finished and redrawn.
    WalkOn();
}

void MapManager::ApplyDropItems(const Ref<OrsolResponse::MapDropItems>& drops) {
    // Without drops the counters keep what they show.
    if (drops) dropItems_->SetCounts(drops->counts);
}

void MapManager::OfferEncounter() {
    const OrsolResponse::MapMove::Battle& battle = *encounter_;
    // Lifted so that the player can use the team window. With automatic selection, `EnterBattle`
    // puts it back at once.
    field_->SetVeil(false);
    if (saveData_->IsAutoMapTeamSelect) return StartEncounter(battle.teamIndex);
    ShowTeamWindow(orsol::battle::TeamSelect::Create(battle.teamIndex, battle.teams, battle.waveIndex, battle.waves,
                                                     battle.teamCount, true));
}

void MapManager::StartEncounter(int teamIndex) {
    EnterBattle({.Type = BattleBeginRequest::BattleType::MapBegin,
                 .TeamIndex = teamIndex,
                 .WaveGroupId = encounter_->waveGroupId,
                 .WaveGroupNo = encounter_->waveGroupNo});
}

void MapManager::EnterBattle(const BattleArgument& handOver) {
    field_->SetVeil(true);
    // The battle changes both, so the return takes them from the server. The walk stays armed.
    Map::DropItems.clear();
    // `Map::Reconcile` writes back as many entries as this list has, so an empty one overrides no
    // HP. `MoveRoutes` is kept, and its steps are replayed if the server still reports the
    // position they began from.
    Map::DeckHp.clear();
    GameData::battleArgument = handOver;
    SceneControlHelper::PushScene(SceneID::BATTLE2, false, true);
}

// Needs a result, which is read at once.
void MapManager::ReachGoal(const Ref<OrsolResponse::MapMove::Result>& result) {
    field_->SetVeil(false);
    // The reply's user data tells of all the rest.
    GameData::userData->friendPoint += FriendPointsOf(*result);
    // Holds the redirect itself, so it is still there when the result has been shown and the fader
    // has closed.
    const Action leave{this, [redirect = result->redirect] { LeaveAfterGoal(redirect); }};
    ResultEffect::Create(result)->Show({this, [this, leave] { fader_->Close(leave); }});
}

}  // namespace Orsol::Map
