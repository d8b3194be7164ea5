// Plays a turn record back on the panels: each event briefly, and then the state that the server gives as its end.
#include "app/option_util.h"
#include "screens/battle_panel/battle_manager.h"

namespace orsol::battle {
namespace {

using Detail = OrsolResponse::BattleCommand::Detail;

/// The events of a turn share about a second, but one with a message stays until that can have been read.
constexpr float kTurnSeconds = 1, kShortestEvent = 0.12f, kLongestEvent = 0.4f, kMessageSeconds = 0.6f;
constexpr float kLastHitSeconds = 0.25f, kDropSeconds = 2;
/// So that the numbers of successive hits do not cover each other.
constexpr Vec2 kMarkOffsets[]{{-34, 34}, {36, 2}, {-30, -30}, {32, 62}};

constexpr auto kHitSound = SoundHelper::SeID{23}, kHealSound = SoundHelper::SeID{26};
constexpr auto kBuffSound = SoundHelper::SeID{36}, kDebuffSound = SoundHelper::SeID{42};

bool IsOneOf(Detail::Type type, std::initializer_list<Detail::Type> types) { return std::ranges::count(types, type); }

bool HasDrop(const Ref<Detail>& detail) {
    // Entries of the list can be empty, so each is tested before its drops are read.
    return std::ranges::any_of(detail->actions, [](const auto& action) { return action && action->dropItems; });
}

}  // namespace

// The enemies are set to their state at the start of the turn before any event is played, so that
// hits count down from the right health. Without showsTurn just the banner is left out.
Routine BattleManager::PlayTurn(Ref<Command> command, bool showsTurn) {
    if (command->begin) {
        UpdateEnemies(command->begin->enemies);
        if (showsTurn) ui_->turn->Show(command->begin->turn);
        while (ui_->turn->IsShow()) co_await engine::NextFrame();
    }
    // Empty records are dropped here because PlayDetails dereferences each one and divides the
    // time by their number.
    const Details details = command->details.Where([](const auto& detail) { return static_cast<bool>(detail); });
    co_await PlayDetails(details, command->end);
}

/// A reload's record repeats the last turn, so only the events at its head, which came from outside, are news.
Routine BattleManager::Hook(Ref<Command> command) {
    using enum Detail::Type;
    Details news;
    for (const auto& detail : command->details) {
        // The first event of another kind, or an empty record, ends the news. Of Hook, EnemyBreak,
        // MemberAttack, Hook the first two are played, and the last is left out as part of the old
        // turn. With no news at all, PlayDetails still applies the end state.
        if (!detail || !IsOneOf(detail->type, {Hook, EnemyOverdrive, EnemyBreak, EnemyBreakEnd})) break;
        news.push_back(detail);
    }
    co_await PlayDetails(news, command->end);
}

Routine BattleManager::PlayDetails(Details details, Ref<Command::End> end) {
    // Four events get 0.25 s each. A single one would get a whole second but is held to 0.4, and
    // twenty would get 0.05 but are given 0.12. The inner maximum keeps an empty list from
    // dividing by zero.
    const float pace = std::clamp(kTurnSeconds / std::max<float>(details.size(), 1), kShortestEvent, kLongestEvent);
    for (const auto& detail : details) {
        PlayDetail(*detail);
        co_await engine::Seconds(detail->messageTitle.empty() ? pace : kMessageSeconds);
    }
    // The last event stays a quarter of a second before the end state replaces it. If the turn
    // ends the wave and something was dropped, that grows to two seconds, so that the drops can be
    // seen.
    const bool endsWave = end->result == Result::NextWave || end->result == Result::Win;
    if (!details.empty())
        co_await engine::Seconds(endsWave && std::ranges::any_of(details, HasDrop) ? kDropSeconds : kLastHitSeconds);

    // The events have changed health, gauge and drops by their own sums, for show. The server's
    // figures now replace them, so any difference ends with the turn, and this must stay after the
    // playing.
    UpdateMembers(end->members);
    UpdateEnemies(end->enemies);
    ChangeRushGauge(end->rushGauge);
    dropItemContainer_->SetCounts(end->dropItems);
}

void BattleManager::PlayDetail(const Detail& detail) {
    using enum Detail::Type;
    // Events in neither list, such as Hook or EnemyBreak, have no actor. Their index is then not
    // looked up, but their message and actions are still played.
    const bool byEnemy = IsOneOf(detail.type, {EnemyAttack, EnemySkill, EnemyOverdrive, EnemyTrigger});
    const bool byMember = IsOneOf(detail.type, {Rush, MemberAttack, MemberSkill});
    if (const auto actor = byEnemy || byMember ? PanelOf(byEnemy, detail.index) : nullptr) {
        actor->PlayAction();
        if (byMember) memberContainer_->UpdateStatus(detail.index);
    }
    if (!detail.messageTitle.empty()) SetSkillMessage(detail.messageTitle, detail.message);
    for (const auto& action : detail.actions)
        if (action) PlayAction(*action);
    // Beyond full the gauge would not count as having filled.
    AddRushGauge(std::min(detail.addRushGauge, RushButton::kFull - GetRushGauge()));
}

void BattleManager::PlayAction(const Detail::Action& action) {
    using enum Detail::Action::Type;
    // Drops are counted before the panel is looked up, so they are kept even when the target's
    // slot is empty or out of range.
    AddDropItems(action.dropItems);
    const bool onEnemy = action.targetType == Detail::Action::TargetType::Enemy;
    const int index = action.targetIndex;
    const auto panel = PanelOf(onEnemy, index);
    if (!panel) return;

    // An action may carry a change of health, a condition, or both. Each part takes a mark
    // position of its own, so their texts do not cover each other.
    if (const auto health = action.health) {
        // The action's type outranks the health record's: a Heal action is a recovery whatever the
        // record says. Both Apply functions below pass a Heal on to their recovery counterparts.
        const DamageType type = action.type == Heal ? DamageType::Heal : health->type;
        const auto apply = onEnemy ? &BattleManager::ApplyEnemyDamage : &BattleManager::ApplyMemberDamage;
        (this->*apply)(index, health->value, type, health->element, NextMarkPosition(*panel));
        // A miss still shows its mark but has no sound, and neither a miss nor a heal makes the
        // panel flinch.
        if (type != DamageType::Miss) SoundHelper::PlaySe(type == DamageType::Heal ? kHealSound : kHitSound);
        if (type != DamageType::Miss && type != DamageType::Heal) panel->PlayHit();
    }
    if (const auto condition = action.condition) {
        const Vec2 position = NextMarkPosition(*panel);
        onEnemy ? ApplyEnemyCondition(*condition, action.type == Buff, position)
                : ApplyMemberCondition(index, *condition, action.type == Buff, position);
        SoundHelper::PlaySe(action.type == Buff ? kBuffSound : kDebuffSound);
    }
}

Handle<CombatantPanel> BattleManager::PanelOf(bool isEnemy, int index) const {
    // The range is tested first because the lists below are indexed without a check. They must
    // therefore hold an entry for every slot, including those where nobody stands.
    if (index < 0 || index >= (isEnemy ? kEnemySlots : kMemberSlots)) return nullptr;
    if (isEnemy) return enemyStatusList_[index]->IsExist ? &enemyContainer_->Panel(index) : nullptr;
    return memberStatusList_[index]->IsExist ? &memberContainer_->Panel(index) : nullptr;
}

Vec2 BattleManager::NextMarkPosition(const CombatantPanel& panel) {
    const Vec2 centre(BattleContainers::Popup()->InverseTransformPoint(panel.GetNode().Position()));
    // The counter is shared by all panels and runs on from turn to turn. The first four marks take
    // the four offsets in order, and the fifth takes the first again.
    return centre + kMarkOffsets[marksShown_++ % std::size(kMarkOffsets)];
}

void BattleManager::UpdateMembers(const RefList<OrsolResponse::BattleMember>& members) {
    // A shorter list leaves the remaining slots as they were.
    for (int slot = 0; slot < std::min(members.size(), kMemberSlots); ++slot) {
        memberStatusList_.at(slot)->UpdateFromResponse(members[slot]);
        memberContainer_->UpdateStatus(slot);
    }
}

void BattleManager::UpdateEnemies(const RefList<OrsolResponse::BattleEnemy>& enemies) {
    for (int slot = 0; slot < std::min(enemies.size(), kEnemySlots); ++slot) {
        enemyStatusList_.at(slot)->UpdateFromResponse(enemies[slot]);
        enemyContainer_->UpdateStatus(slot);
    }
}

void BattleManager::ChangeRushGauge(int next) {
    // This must be read before Set changes the gauge. It keeps a gauge that was full already, as
    // on entering the next wave, from sounding and bursting a second time.
    const bool wasFull = rushButton_->CanInvoke();
    rushButton_->Set(next);
    // The comparison is exact, so callers have to stop at kFull. PlayDetail does: with 10 missing
    // and a gain of 25 it adds 10, and the gauge lands on kFull.
    if (next == RushButton::kFull && !wasFull) {
        SoundHelper::PlaySe(SoundHelper::SeID::RushGaugeFull);
        comboBurst_ = ComboBurst::Create();
        // While the cover lies over the button, the burst is created but stays hidden.
        comboBurst_->SetActive(!rushCover_->IsActiveSelf());
    } else if (next < RushButton::kFull && comboBurst_) {
        // The handle is emptied in the same step, so a later drop of the gauge does not finish the
        // same burst twice.
        std::exchange(comboBurst_, nullptr)->Finish();
    }
}

void BattleManager::ApplyMemberDamage(int index, int damage, DamageType damageType, ElementType elementType,
                                      Vec2 position) {
    if (damageType == DamageType::Heal) return ApplyMemberRecovery(index, damage, position);
    // The assignment inside the call is intended: in light mode the number below also appears at
    // the member's fixed position, not at the one passed in.
    if (OptionUtil::IsLight()) LightEffect::Create(damageType, elementType, position = lightEffectPositions_.at(index));
    Damage::Create(damageType, elementType, damage, position);
    MemberStatus& member = *memberStatusList_.at(index);
    member.IsEffectPlaying = true;
    member.ApplyDamage(damage);
    memberContainer_->UpdateStatus(index);
    member.IsEffectPlaying = false;
}

void BattleManager::ApplyMemberRecovery(int index, int recovery, Vec2 position) {
    if (OptionUtil::IsLight())
        LightEffect::Create(DamageType::Heal, ElementType::None, position = lightEffectPositions_.at(index));
    Damage::Create(DamageType::Normal, ElementType::None, recovery, position);
    memberStatusList_.at(index)->ApplyRecovery(recovery);
    memberContainer_->UpdateStatus(index);
}

void BattleManager::ApplyEnemyDamage(int index, int damage, DamageType damageType, ElementType elementType,
                                     Vec2 position) {
    if (damageType == DamageType::Heal) return ApplyEnemyRecovery(index, damage, position);
    Damage::Create(damageType, elementType, damage, position);
    EnemyStatus& enemy = *enemyStatusList_.at(index);
    // Remembering this lets the fall play once. An enemy with 50 health that takes 80 and then 30
    // falls at the first hit, and the second finds it already down.
    const bool wasAlive = enemy.IsAlive();
    enemy.ApplyDamage(damage);
    enemyContainer_->UpdateStatus(index);
    if (wasAlive && !enemy.IsAlive()) enemyContainer_->Panel(index).PlayFall();
}

void BattleManager::ApplyEnemyRecovery(int index, int recovery, Vec2 position) {
    Damage::Create(DamageType::Normal, ElementType::None, recovery, position);
    enemyStatusList_.at(index)->ApplyRecovery(recovery);
    enemyContainer_->UpdateStatus(index);
}

// This shows the condition without touching the member's status, which changes when PlayDetails
// applies the end records.
void BattleManager::ApplyMemberCondition(int index, const Detail::Action::Condition& condition, bool isBuff,
                                         Vec2 position) {
    if (OptionUtil::IsLight()) LightEffect::Create(isBuff, position = lightEffectPositions_.at(index));
    ConditionText::Create(condition.mode, condition.type, isBuff, condition.element, condition.text, position);
}

void BattleManager::ApplyEnemyCondition(const Detail::Action::Condition& condition, bool isBuff, Vec2 position) {
    ConditionText::Create(condition.mode, condition.type, isBuff, condition.element, condition.text, position);
}

void BattleManager::AddDropItems(const List<int>& dropItems) {
    // The place in the list is the item's type: {0, 2, 0, 1} adds two of type 1 and one of type 3.
    // The totals are set again from the end record after the events.
    for (int type = 0; type < dropItems.size(); ++type)
        if (dropItems[type] > 0) dropItemContainer_->AddCount(static_cast<DropItemType>(type), dropItems[type]);
}

void BattleManager::SetSkillMessage(const std::string& title, const std::string& message) {
    for (const auto& banner : skillMessages_) banner->Show(title, message);
}

}  // namespace orsol::battle
