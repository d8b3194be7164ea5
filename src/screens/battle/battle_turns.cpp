// The turn loop and the playback of the server's actions.
#include "app/scene_control_helper.h"
#include "screens/battle/action_order.h"
#include "screens/battle/battle_manager.h"
#include "screens/battle/input_board.h"

namespace orsol::battle2 {
namespace {

using Step = Battle::Action;

/// Numbers of effect scripts; the action's element is added to the first three.
constexpr int kAttackEffects = 230, kBuffEffects = 240, kDebuffEffects = 250;
// These numbers are used as they stand, without the element.
constexpr int kHealEffect = 310, kBossAttackEffect = 320, kPalsyEffect = 420, kSleepEffect = 430, kCharmEffect = 440;
// Bases for the banks in which scripts leave their objects. A bullet adds its target's index and
// an extensive effect its own number, so target 3 uses bank 303 and effect 12 uses bank 1012.
constexpr int kBulletBanks = 300, kExtensiveBanks = 1000;

// Pauses that set the pace of the playback. kFlightSeconds is the flight time of a bullet, and
// kExtensiveSeconds the head start that an extensive effect gets before the hits show.
constexpr float kCastSeconds = 1, kLostTurnSeconds = 0.2f, kExtensiveSeconds = 0.15f, kFlightSeconds = 0.3f;
constexpr float kHitSeconds = 0.1f, kDeathSeconds = 0.2f, kDropSeconds = 0.1f;

/// The turns of enemies and of automatic play are asked for without the player, and would be so for ever.
constexpr int kMostTurnsInVain = 3;

// Keeps an actor together with what the server says happened to it.
struct Affected {
    Ref<Actor> actor;
    Ref<Step::Target> target;
};

/// Leaves out the targets that name nobody.
std::vector<Affected> TargetsOf(const Step& action, const ActorTable& actors) {
    // The order of the action's targets is kept, and FireBullets relies on it to match bullets to
    // targets.
    std::vector<Affected> found;
    for (const auto& target : action.targets)
        if (const auto actor = target ? FindActor(actors, target->index) : nullptr) found.push_back({actor, target});
    return found;
}

void ShowFlyText(Actor& actor, const Step::Target& target) {
    if (const auto text = target.flyText) actor.ShowFlyText(text->type, text->value, text->message);
}

void ShowValues(Actor& actor, const Step::Target& target) {
    // Conditions are replaced only when the target carries a list, while HP and gauge are set each
    // time.
    if (target.conditions) actor.UpdateConditions(target.conditions);
    actor.UpdateHp(target.hp);
    actor.UpdateAction(target.gauge);
}

// The new mode is read from the type of the fly text: overdrive and break have their own, and any
// other text means a return to normal. Without a text the mode stays as it is.
void ChangeMode(Actor& enemy, const Step::Target& target) {
    ShowFlyText(enemy, target);
    if (const auto text = target.flyText)
        enemy.Mode(text->type == FlyTextType::ModeOverdrive ? ModeType::Overdrive
                   : text->type == FlyTextType::ModeBreak   ? ModeType::Break
                                                            : ModeType::Normal);
    if (target.conditions) enemy.UpdateConditions(target.conditions);
}

// Hostile skills cross the field, as an extensive effect or as bullets, before their results show.
// Others go straight to the results.
bool IsHostile(SkillType type) { return type == SkillType::Attack || type == SkillType::Debuff; }

/// Starts the actor's part of a Motion action; returns the seconds that the next action waits.
float StartMotion(Actor& actor, const Step& action) {
    const int element = static_cast<int>(action.element);
    // Members turn round towards their own side for a heal or a buff; enemies are left facing as
    // they were. The pause lets the cast be seen before its effect.
    const auto faceAllies = [&] {
        if (!actor.isEnemy) actor.Invert();
        return kCastSeconds;
    };
    // A lost turn shows its cause on the actor and plays the motion of being hit, with a short
    // pause.
    const auto loseTurn = [&](int effect, const char* message) {
        actor.PlayEffect(effect);
        actor.ShowFlyText(FlyTextType::Debuff, 0, message);
        actor.Damaged();
        return kLostTurnSeconds;
    };
    // Takes back any turn left from an earlier action, so that Invert starts from the normal
    // angle.
    actor.ClearAngle();
    switch (action.skillType) {
        case SkillType::Attack:
            // A boss has one effect for all elements. Anyone else adds the element to the base, so
            // element 3 plays 233.
            actor.PlayEffect(actor.IsBoss() ? kBossAttackEffect : kAttackEffects + element);
            actor.Attack();
            // No pause: the next action starts while the motion is still playing.
            return 0;
        case SkillType::Debuff:
            actor.PlayEffect(kDebuffEffects + element);
            actor.Debuff();
            return 0;
        case SkillType::Heal:
        case SkillType::Revive:
            actor.PlayEffect(kHealEffect);
            actor.Heal();
            return faceAllies();
        case SkillType::Buff:
            actor.PlayEffect(kBuffEffects + element);
            actor.Buff();
            return faceAllies();
        case SkillType::Palsy:
            return loseTurn(kPalsyEffect, "行動不能:麻痺");
        case SkillType::Sleep:
            return loseTurn(kSleepEffect, "行動不能:睡眠");
        case SkillType::Charm:
            return loseTurn(kCharmEffect, "行動不能:魅了");
        default:
            return 0;
    }
}

bool CannotChoose(const Actor& member) {
    return std::ranges::any_of(member.data.conditions, [](const auto& condition) {
        return condition && (condition->type == SkillEffectType::Palsy || condition->type == SkillEffectType::Sleep);
    });
}

/// The template object that a script leaves in a bank. Nothing without a script.
Task<Handle<Node>> ObjectOf(Ref<dvn::DvnMain> script, int bank) {
    // Lets callers pass a null script for "no object" and still get a task to await.
    if (!script) co_return nullptr;
    // The bank is read after the script has ended, because the object is there only once the
    // script has made it.
    co_await dvn::WaitFinish(script);
    co_return dvn::Stage().GetTransform(bank, dvn::Type::Template);
}

}  // namespace

// The choice made for a member in automatic play: the highest slot that is ready, or slot 0 if
// none is. With slot 3 still at turn 2, a revival in slot 2 and nobody dead, slot 1 is taken if it
// is ready.
int BattleManager::ChooseSkill(const Actor& member, const ActorTable& actors) {
    // A revival is worth choosing only while a member has less than 1 HP.
    const bool hasDead =
        std::ranges::any_of(SideOf(actors, false), [](const auto& one) { return one->data.curHp < 1; });
    constexpr int kLastSlot = static_cast<int>(InputBoard::Result::Type::Skill3);
    // Slots beyond the last one on the input board are not considered. An empty skill list starts
    // the loop at -1, so it does not run and the result is 0.
    for (int slot = std::min(member.data.skills.size() - 1, kLastSlot); slot > 0; --slot) {
        const auto skill = member.data.skills[slot];
        // A positive turn count means that the skill is still recovering, and passive skills
        // cannot be used at all.
        if (skill && skill->turn <= 0 && skill->type != SkillType::Passive &&
            (hasDead || skill->type != SkillType::Revive))
            return slot;
    }
    return 0;
}

// Opens a turn: moves the order display on, brings the actors up to date, then hands over to the
// enemy, the automatic choice or the player. The response must carry next.
Routine BattleManager::NextTurnRoutine(Ref<Battle> response) {
    // The shift is awaited first, since CurrentIndex below names the actor whose turn has just
    // come.
    const auto shift = order_->Next(actors_, response->next->orders);
    co_await shift;
    // Must come before the choice, because CannotChoose and ChooseSkill read the conditions, HP
    // and skill turns that it sets.
    Refresh(*response->next);

    const auto actor = FindActor(actors_, order_->CurrentIndex());
    // An order that names no known actor leaves nobody to act, so the battle ends with the error
    // dialog.
    if (!actor) co_return End(BattleEngine::ShowUnexptectedErrorDialog());
    // The step forward is not awaited here, so the request can already be under way. AwaitAction
    // waits for the step before it plays the answer.
    steppingForward_ = actor->Active();
    // A member held by palsy or sleep cannot use the board, so skill 0 with target -1 is sent for
    // it and the server's answer moves the battle on.
    if (actor->isEnemy)
        EnemyAction(actor);
    else if (CannotChoose(*actor))
        MemberAction(actor, 0, -1);
    else
        Input(actor, IsAuto() ? AutomaticChoice(*actor) : InputBoard::kManual);
}

// Copies the server's state into the actors' data first and redraws afterwards.
void BattleManager::Refresh(const Battle::Update& state) {
    const auto refresh = [this](const auto& entry) {
        const auto actor = entry ? FindActor(actors_, entry->index) : nullptr;
        // Returns the null actor, so that both loops below can skip entries that name nobody.
        if (!actor) return actor;
        actor->data.curHp = entry->curHp;
        actor->data.curAction = entry->curAction;
        actor->data.conditions = entry->conditions;
        return actor;
    };
    for (const auto& member : state.members) {
        const auto actor = refresh(member);
        if (!actor) continue;
        actor->data.ordinal = member->ordinal;
        // Covers the slots that both lists have, from 1 on. Slot 0 is what ChooseSkill falls back
        // on without looking at its turn count.
        for (int slot = 1; slot < std::min(actor->data.skills.size(), member->skills.size()); ++slot)
            if (actor->data.skills[slot] && member->skills[slot])
                actor->data.skills[slot]->turn = member->skills[slot]->turn;
    }
    for (const auto& enemy : state.enemies)
        if (const auto actor = refresh(enemy)) actor->data.nextSkillIconId = enemy->nextSkillIconId;
    // The redraw runs over every actor, including those that the state did not mention.
    for (const auto& [index, actor] : actors_) {
        actor->UpdateStatus();
        actor->ChangeNextIcon();
    }
}

void BattleManager::Input(Ref<Actor> actor, int skillIndex) {
    // The reload button can be pressed only while the board waits for a manual choice. The
    // callback turns it off again before the action is sent, so the two requests do not start side
    // by side from here.
    reload_->interactable = !IsAuto();
    input_->Init(actor, actors_, skillIndex).Show({this, [this, actor](InputBoard::Result result) {
                                                       reload_->interactable = false;
                                                       MemberAction(actor, static_cast<int>(result.type),
                                                                    result.target);
                                                   }});
}

void BattleManager::MemberAction(Ref<Actor> actor, int skillIndex, int targetIndex) {
    // The request is made here, as the argument is evaluated, and AwaitAction merely waits for its
    // answer.
    Proceed(AwaitAction(actor, engine_->BattleMemberAction(battleId_, actor->data.index, skillIndex, targetIndex)));
}

void BattleManager::EnemyAction(Ref<Actor> actor) {
    Proceed(AwaitAction(actor, engine_->BattleEnemyAction(battleId_, actor->data.index)));
}

// Waits for the server's answer to one turn and passes it on to the playback, or recovers if the
// answer is of no use.
Routine BattleManager::AwaitAction(Ref<Actor> actor, BattleEngine::Answer request) {
    const Ref<Battle> response = co_await request;
    if (!response || response->result == Battle::Result::None) {
        // Refused, or with no step to follow: client and server are at odds, so the battle is fetched afresh.
        if (SceneControlHelper::IsLoading()) co_return;
        // The first and second useless answer in a row lead to a fresh start, and the third ends
        // the battle with the error dialog.
        if (++turnsInVain_ == kMostTurnsInVain) co_return End(BattleEngine::ShowUnexptectedErrorDialog());
        co_return co_await Reenter();
    }
    // One usable answer clears the count, so only failures in a row add up.
    turnsInVain_ = 0;
    // The step ends in the idle motion, which would cut short whatever a quick reply had begun.
    co_await steppingForward_;
    // Having acted, the actor's gauge is drawn empty. The actions played next may set it again
    // through their targets.
    actor->UpdateAction(0);
    EndAction(response);
}

void BattleManager::EndAction(Ref<Battle> response) {
    // The raid widgets take the new state before the playback starts, so they are ahead of the
    // actions on screen.
    RaidUpdate(*response);
    Effect(std::move(response));
}

Routine BattleManager::EffectRoutine(Ref<Battle> response) {
    // The result is acted on after every action has been shown, so a win or a loss does not cut
    // off the blow that caused it.
    co_await PlayActions(response);
    // The server's item counts replace those that CountChests added up during the playback, which
    // settles any difference.
    if (response->data) data_->items = response->data->items;
    std::vector<engine::RoutineHandle> returning;
    for (const auto& [index, actor] : actors_) {
        actor->Wait();
        actor->ClearAngle();
        // The handles are collected first and awaited together, so all actors step back at the
        // same time.
        returning.push_back(actor->Inactive());
    }
    co_await AllOf(returning);

    switch (response->result) {
        case Battle::Result::NextTurn:
            co_return NextTurn(response);
        case Battle::Result::NextWave:
            co_return NextWave();
        case Battle::Result::Win:
            co_return Win();
        case Battle::Result::Lose:
            co_return Lose();
        case Battle::Result::Continue:
            co_return Continue();
        default:
            co_return;
    }
}

Routine BattleManager::PlayActions(Ref<Battle> response) {
    // Actions play strictly one after another; each is awaited before the next begins.
    for (const auto& action : response->actions)
        if (action) co_await ActionRoutine(action);
}

// Plays one action and then waits for the pause that its type calls for. What a target's value
// means depends on that type: a place for Dead and Arrival, an effect number for Effect and React.
Routine BattleManager::ActionRoutine(Ref<Step> action) {
    // Shared by all actors and emptied for each action, so that nothing noted during the last one
    // counts in this one.
    Actor::used.clear();
    const auto targets = TargetsOf(*action, actors_);
    float pause = 0;
    switch (action->type) {
        case Step::Type::Motion:
            if (const auto actor = FindActor(actors_, action->index)) pause = StartMotion(*actor, *action);
            break;
        case Step::Type::Effect:
            // Returns once the bullets have landed and the results are shown, so the pause comes
            // after the hit.
            co_await PlayEffect(action);
            pause = kHitSeconds;
            break;
        case Step::Type::ChangeMode:
            for (const auto& [actor, target] : targets)
                if (actor->isEnemy) ChangeMode(*actor, *target);
            break;
        case Step::Type::Dead:
            for (const auto& [actor, target] : targets) actor->Dead(target->value);
            pause = kDeathSeconds;
            break;
        case Step::Type::Arrival:
            // The arrivals are awaited in full, hence no further pause.
            co_await PlayArrivals(action);
            break;
        case Step::Type::ItemDrop:
            for (const auto& [actor, target] : targets) {
                actor->DropItems(target->items);
                CountChests(target->items);
            }
            pause = kDropSeconds;
            break;
        case Step::Type::React:
            for (const auto& [actor, target] : targets) {
                actor->PlayEffect(target->value);
                ShowFlyText(*actor, *target);
                actor->UpdateAction(target->gauge);
            }
            break;
        default:
            // Leaves at once, without the wait below, so an unknown type does not hold up the
            // playback.
            co_return;
    }
    co_await engine::Seconds(pause);
}

// Each drop is the kind of a chest, and its place in data_->items is raised by one. With four
// items, drops of 0, 2 and 7 raise the first and the third, and the 7 is ignored.
void BattleManager::CountChests(const List<int>& drops) {
    constexpr int kChests = 4;
    for (const int kind : drops)
        if (kind >= 0 && kind < std::min(kChests, data_->items.size())) ++data_->items[kind];
}

// Plays the way to the targets, if the skill is hostile, and then the effect, text and new values
// on each target.
Routine BattleManager::PlayEffect(Ref<Step> action) {
    if (const auto actor = FindActor(actors_, action->index); actor && IsHostile(action->skillType)) {
        // An effect without an extensive script yields a null node, and bullets are fired in its
        // place.
        const Handle<Node> extensive = co_await CreateExtensive(action->effectId);
        if (extensive) {
            // The effect belongs on the side opposite the actor: an enemy's goes to the members.
            extensive->SetPosition(actor->isEnemy ? position_->membersEffect : position_->enemiesEffect);
            extensive->SetActive(true);
            co_await engine::Seconds(kExtensiveSeconds);
        } else {
            co_await FireBullets(action, actor);
        }
    }
    for (const auto& [actor, target] : TargetsOf(*action, actors_)) {
        // Zero or less means that the target has no effect of its own; text and values still show.
        if (target->value > 0) actor->PlayEffect(target->value);
        ShowFlyText(*actor, *target);
        ShowValues(*actor, *target);
    }
}

// Sends one bullet to each target at the same time and plays the hit when they arrive.
Routine BattleManager::FireBullets(Ref<Step> action, Ref<Actor> shooter) {
    const auto targets = TargetsOf(*action, actors_);
    // CreateBullet starts its script when it is called, so all the scripts are running before the
    // first one is awaited.
    std::vector<Task<Handle<Node>>> loading;
    for (const auto& one : targets)
        loading.push_back(CreateBullet(one.target->index, action->skillType, action->element));
    std::vector<Handle<Node>> bullets;
    // Null bullets are kept too, so that index i means the same target in both lists.
    for (auto& bullet : loading) bullets.push_back(co_await bullet);

    const Vec3 start = shooter->Center();
    // Position follows elapsed time rather than a count of frames: at 0.15 of 0.3 seconds a bullet
    // is halfway, whatever the frame rate.
    for (float elapsed = 0; elapsed < kFlightSeconds; elapsed += engine::Time::Delta()) {
        for (std::size_t i = 0; i < bullets.size(); ++i) {
            if (!bullets[i]) continue;
            // The target's centre is read again each frame, so a bullet still lands on one who
            // moves.
            const Vec3 end = targets[i].actor->Center();
            bullets[i]->SetPosition(engine::Lerp(start, end, elapsed / kFlightSeconds));
            bullets[i]->LookAt(end);
            // Shown after it has been placed, so that it is not seen for a moment where the script
            // left it.
            bullets[i]->SetActive(true);
        }
        co_await engine::NextFrame();
    }
    for (const auto& bullet : bullets)
        if (bullet) bullet->Destroy();
    // All targets react, including any whose bullet could not be made.
    for (const auto& one : targets) one.actor->Damaged();
}

Routine BattleManager::PlayArrivals(Ref<Step> action) {
    const auto targets = TargetsOf(*action, actors_);
    // The end of a death would hide one who has come back meanwhile.
    std::vector<engine::RoutineHandle> running;
    for (const auto& one : targets) running.push_back(one.actor->Dying());
    // Waits for all the deaths together before the first actor enters.
    co_await AllOf(running);
    for (const auto& [actor, target] : targets) {
        running.push_back(Enter(*actor, target->value));
        // The values are drawn as soon as the entrance has begun, not at its end.
        ShowValues(*actor, *target);
    }
    co_await AllOf(running);
}

// Gives the actor its new place and brings it in; the caller may await the returned handle. Place,
// position and angle are set before the actor becomes visible, so it does not flash up where it
// last stood.
engine::RoutineHandle BattleManager::Enter(Actor& actor, int place) {
    actor.data.ordinal = place;
    actor.home = position_->Place(actor.isEnemy, place);
    actor.ClearPosition();
    actor.ClearAngle();
    actor.SetVisible(true);
    return actor.Arrival();
}

Task<Handle<Node>> BattleManager::CreateBullet(int no, SkillType type, Const::Element element) {
    // A bank for each target keeps bullets fired together from overwriting one another.
    const int bank = kBulletBanks + no;
    if (!IsHostile(type)) return ObjectOf(nullptr, bank);
    const char* script = type == SkillType::Attack ? "Battle2/BulletAttack" : "Battle2/BulletDebuff";
    // The script is given the element plus one, so element 0 is passed as 1.
    return ObjectOf(dvn::Scripts().AddStartScript(script, dvn::Args(bank, static_cast<int>(element) + 1)), bank);
}

Task<Handle<Node>> BattleManager::CreateExtensive(int effectId) {
    const std::string name = Format("Battle2/ExtensiveEffect{0}", effectId);
    // Not every effect has a script of this kind, so the text is looked up first, and numbers
    // below 1 are not looked up at all. Effect 12 asks for "DvnScript/Battle2/ExtensiveEffect12".
    const auto text = effectId > 0 ? engine::BuiltIn().Load<engine::TextAsset>("DvnScript/" + name) : nullptr;
    // A null object tells PlayEffect to fall back on bullets.
    if (!text) return ObjectOf(nullptr, 0);
    const int bank = kExtensiveBanks + effectId;
    return ObjectOf(dvn::Scripts().AddStartScript(name, text->bytes, dvn::Args(bank), nullptr), bank);
}

}  // namespace orsol::battle2
