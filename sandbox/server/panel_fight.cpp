/*
 * Plays out the commands given in one wave of a panel battle and records what happens as events.
 * Both sides are first fielded into a PanelFight, which a PanelTurn then changes in place: the
 * fight holds the lasting state, the turn object the events, damage and drops of one command.
 * Begin opens an event, while Note and ChargeRush write to the latest one, so a blow has to come
 * after its Begin. Blows only move a boss's gauge; ChangeModes turns that into a new mode once the
 * members' blows are done. Skills come from a data file, which CheckKits tests against the members
 * and the maps.
 */
#include "sandbox/server/panel_fight.h"

namespace sandbox {
namespace {

using namespace orsol::battle;
using Effect = R::BattleCommand::Detail::Action;

// Powers and rates are percentages, and the rush gains are points of a gauge that is full at
// kFullRush. Nine blows of the members alone fill it: 9 * 12 = 108, cut to 100.
constexpr int kMostEnemies = 3, kMostSkills = 2, kNormalPower = 100, kRushPower = 150;
constexpr int kRushPerBlow = 12, kRushPerWound = 4, kCriticalChance = 10, kCriticalRate = 150, kBreakRate = 150;
/// A boss's mode gauge holds this part of its HP; a break lasts so many turns.
constexpr int kModeShare = 4, kBreakTurns = 2;
/// A monster of so much HP takes one average blow, and one of so much attack would fell the frailest member.
constexpr int kHpPerBlow = 160, kFellingAttack = 1000;
constexpr RewardRow kBossDrop{.type = Const::RewardType::Gold, .count = 500};

// clang-format off
struct PanelSkillRow {
    // Cast reads a row in this order: a type other than Other heals, else a condition of None
    // strikes with `power`, else the condition is laid on the target with `power` as its strength.
    // Where both times are set, the seconds win.
    RECORD_FIELDS(
        (int, id, "id")
        (std::string, name, "name")
        (std::string, text, "text")
        (int, icon, "icon")
        (R::BattleSkill::Type, type, "type")  // the two heals restore `power` percent of the HP
        (std::string, target, "target")  // enemy, enemies, self or allies
        (int, power, "power")
        (int, recast, "recast")  // for an enemy, the pips of its charge
        (ConditionType, condition, "condition")  // in place of damage
        (int, turns, "turns")
        (int, seconds, "seconds")  // in place of turns
    )
};

/// Up to two skills of a member, who also has the strike of her costume's element, or the skill of a monster.
struct PanelKitRow {
    // FieldEnemies takes just the first skill of a monster's kit, so further ones in its list have
    // no effect in a fight.
    RECORD_FIELDS(
        (int, id, "id")
        (List<int>, skills, "skills")
    )
};

struct PanelRules {
    // Members and monsters are looked up in separate lists, so a member and a monster may have the
    // same number.
    RECORD_FIELDS(
        (RefList<PanelSkillRow>, skills, "skills")  // the strikes have the numbers of their elements
        (RefList<PanelKitRow>, members, "members")
        (RefList<PanelKitRow>, monsters, "monsters")
    )
};

struct PanelConditionRow {
    RECORD_FIELDS(
        (ConditionType, type, "type")
        (std::string, name, "name")
    )
};
// clang-format on

void CheckKits();
// The check reads this very file through SkillOf and KitOf, which need TheRules, so it is declared
// ahead and defined below them.
const DataFile<PanelRules> TheRules{"panel_skills", CheckKits};
const DataFile<RefList<PanelConditionRow>> conditions{"panel_conditions"};

const PanelSkillRow& SkillOf(int id) { return RowOf("panel_skills", TheRules().skills, id); }

std::string NameOf(ConditionType type) {
    return RowOf("panel_conditions", conditions(), type, &PanelConditionRow::type).name;
}

const PanelKitRow& KitOf(const MemberRow& member) { return RowOf("panel_skills", TheRules().members, member.id); }
const PanelKitRow& KitOf(const MonsterRow& monster) { return RowOf("panel_skills", TheRules().monsters, monster.id); }

/// A costume of the lowest rarity lacks her last skill.
RefList<SkillSlot> SkillsOf(const R::UserCostume& costume) {
    // The strike comes first, and its skill has the number of the element. With element 3 and a
    // kit of 21 and 22 the slots are 3, 21, 22, and at the lowest rarity 3, 21. UseSkill takes an
    // index into this order.
    RefList<SkillSlot> slots;
    slots.AddNew()->id = costume.elementId;
    for (const int id : KitOf(Master::Get().Member(costume.charaId)).skills) slots.AddNew()->id = id;
    if (RarityType(costume.rarity) == RarityType::N) slots.Edit().pop_back();
    return slots;
}

// Looks up everything that a fight will look up later, so that a gap in the data shows at loading
// and not in the middle of a battle. The rows found are dropped; the lookups are made for their
// failure.
void CheckKits() {
    for (int strike = 1; strike <= int(Const::Element::MaxCount); ++strike) SkillOf(strike);
    for (const auto& skill : TheRules().skills)
        if (skill->condition != ConditionType::None) (void)NameOf(skill->condition);
    // Each member needs a kit here, since SkillsOf looks hers up whatever costume she wears.
    for (const auto& member : Master::Get().members) {
        const auto& skills = KitOf(*member).skills;
        for (const int id : skills) SkillOf(id);
        // DescribeSkills has three places to fill, and the strike takes the first.
        if (skills.size() > kMostSkills)
            throw engine::LoadError(
                Format("member {0} has {1} skills; {2} fit beside her strike", member->id, skills.size(), kMostSkills));
    }
    for (const auto& kit : TheRules().monsters)
        for (const int id : kit->skills) SkillOf(id);
    // Other monsters do without.
    for (const auto& map : Maps())
        for (const auto& encounter : EncountersToMeet(*map))
            for (const auto& wave : encounter->waves)
                for (const auto& enemy : wave)
                    if (const auto kit = ById(TheRules().monsters, enemy->monster); !kit || kit->skills.empty())
                        throw engine::LoadError(Format("monster {0} fights on map {1}-{2} and has no skill here",
                                                       enemy->monster, map->questId, map->stageId));
}

// The result is a snapshot: a fighter who falls while a loop runs over it stays in it. Callers
// that need the present state ask again.
std::vector<Ref<PanelFighter>> StandingOf(const RefList<PanelFighter>& side) {
    return side.Where([](const auto& fighter) { return fighter->hp > 0; });
}

// A slot is not an index into the list, because empty slots are left out. With slots 0 and 2
// filled, the list has two fighters and slot 1 gives null.
Ref<PanelFighter> InSlot(const RefList<PanelFighter>& side, int slot) {
    return side.Find([=](const auto& fighter) { return fighter->slot == slot; });
}

// The first match is enough, since Cast removes the old condition of a type before it adds a new
// one.
Ref<PanelCondition> ConditionOf(const PanelFighter& fighter, ConditionType type) {
    return fighter.conditions.Find([=](const auto& condition) { return condition->type == type; });
}

// Zero when the fighter lacks the condition, which leaves the rates in Strike at 100.
int PowerOf(const PanelFighter& fighter, ConditionType type) {
    const auto condition = ConditionOf(fighter, type);
    return condition ? condition->power : 0;
}

bool IsAsleep(const PanelFighter& fighter) { return static_cast<bool>(ConditionOf(fighter, ConditionType::Sleep)); }
// Takes a null fighter too, so UseSkill can pass on the result of InSlot for a slot that is empty
// or does not exist.
bool CanAct(const Ref<PanelFighter>& fighter) { return fighter && fighter->hp > 0 && !IsAsleep(*fighter); }
int MaxCharge(const PanelFighter& enemy) { return SkillOf(enemy.skills.front()->id).recast; }
// A boss with 1200 HP has a gauge of 300. Zero tells that the enemy has no gauge.
int MaxModeGauge(const PanelFighter& enemy) { return enemy.row->boss ? enemy.maxHp / kModeShare : 0; }

void DescribeSkills(const RefList<SkillSlot>& slots, R::BattleMember& shown) {
    // The order of the slots decides the place, and `at` throws if there are more than three.
    const std::array places{&shown.skill0, &shown.skill1, &shown.skill2};
    for (int i = 0; i < slots.size(); ++i) {
        const PanelSkillRow& row = SkillOf(slots[i]->id);
        const std::string time = row.seconds ? Format("{0}秒", row.seconds)
                                 : row.turns ? Format("{0}ターン", row.turns)
                                             : "即時";
        *places.at(i) = MakeRef<R::BattleSkill>(
            R::BattleSkill{row.icon, row.recast, slots[i]->wait, time, row.name, row.text, row.type});
    }
}

// Remaining time is in turns or in seconds, and the turn flag tells which. One that ends at 1030
// shows 30 when it is 1000; an `endsAt` of 0 means that turns count.
RefList<R::BattleCondition> DescribeConditions(const PanelFighter& fighter, std::int64_t now) {
    RefList<R::BattleCondition> shown = kEmptyList;
    for (const auto& condition : fighter.conditions) {
        const std::string name = NameOf(condition->type);
        *shown.AddNew() = {
            .name = name,
            .type = condition->type,
            .description = condition->power ? Format("{0}（{1}%）", name, condition->power) : name,
            .remaining = condition->endsAt ? static_cast<int>(condition->endsAt - now) : condition->turns,
            .turnFlag = condition->endsAt == 0,
            .text = name};
    }
    return shown;
}

}  // namespace

// HP comes from the map's member, so wounds from earlier in the run carry over, while the maximum
// comes from the costume. One with no HP left is fielded too, but does not stand. Conditions and
// waits start empty.
void FieldTeam(PanelFight& fight, const MapTeam& team) {
    fight.members = kEmptyList;
    for (int slot = 0; slot < team.members.size(); ++slot)
        if (const auto member = team.members[slot])
            *fight.members.AddNew() = {slot,
                                       Const::Element(member->costume->elementId),
                                       member->costume->hp,
                                       member->hp,
                                       member->costume->atk,
                                       SkillsOf(*member->costume)};
}

void FieldEnemies(PanelFight& fight, const RefList<EnemyRow>& wave, const MapRun& run) {
    // Taken over all teams of the run, not just the one that fights, so changing teams does not
    // change the enemies. The run must have at least one member, as the attack is divided by their
    // count.
    std::int64_t count = 0, atk = 0, leastHp = INT32_MAX;
    for (const auto& team : run.teams)
        for (const auto& member : team->members)
            if (member) {
                // Two thirds of the growth count. A costume that went from 900 to 1200 HP is
                // measured as (900 + 2400) / 3 = 1100.
                const auto ungrown = DescribeCostume(member->costume->costumeId);
                ++count;
                leastHp = std::min<std::int64_t>(leastHp, (ungrown->hp + 2 * member->costume->hp) / 3);
                atk += (ungrown->atk + 2 * member->costume->atk) / 3;
            }

    fight.enemies = kEmptyList;
    // Rows of the wave beyond the third are left out.
    for (int slot = 0; slot < std::min(wave.size(), kMostEnemies); ++slot) {
        const EnemyRow& row = *wave[slot];
        const MonsterRow& monster = FindMonster(row.monster);
        // Level 1 gives 100 percent of the monster's HP and level 6 gives 88 + 72 = 160. The
        // doubling is for a monster that is a boss in this encounter but not by its own row.
        const int toughness = monster.hp * (88 + 12 * row.level) / 100 * (row.boss && !monster.boss ? 2 : 1);
        const int fierceness = monster.atk * (90 + 10 * row.level) / 100;
        PanelFighter& enemy = *fight.enemies.AddNew();
        enemy.slot = slot;
        enemy.element = monster.element;
        // The average attack times the number of blows wanted. Three members with 3000 attack in
        // all, against a toughness of 800, give 3000 * 800 / 160 / 3 = 5000, five blows of 1000.
        // Dividing last keeps the rounding small.
        enemy.hp = enemy.maxHp = static_cast<int>(atk * toughness / kHpPerBlow / count);
        // With the frailest at 1100 HP and a fierceness of 250 this is 275, so four such blows
        // would fell her.
        enemy.atk = static_cast<int>(leastHp * fierceness / kFellingAttack);
        enemy.skills.AddNew()->id = KitOf(monster).skills.front();
        // A fighter with a row is an enemy: Note, Cast and Strike tell the sides apart by it.
        enemy.row = MakeRef<EnemyRow>(row);
        // Having a mode is also what lets a boss shrug off sleep in Cast.
        enemy.mode = row.boss ? ModeType::Normal : ModeType::None;
    }
}

bool AnyStands(const RefList<PanelFighter>& side) { return !StandingOf(side).empty(); }

// A kept fight may be older than the data files now loaded. Its monsters and skills are tested
// with ById, which gives null, before anything looks them up as rows that must be there.
bool IsIntact(const PanelFight& fight) {
    for (const auto& side : {fight.members, fight.enemies})
        for (const auto& fighter : side) {
            if (fighter->row && !ById(Monsters(), fighter->row->monster)) return false;
            for (const auto& slot : fighter->skills)
                if (!ById(TheRules().skills, slot->id)) return false;
        }
    return true;
}

// One that ends exactly at `now` is gone. For a condition with an end time the turns are ignored,
// though EndTurn counts them down as well.
void ExpireConditions(PanelFight& fight, std::int64_t now) {
    for (const auto& side : {fight.members, fight.enemies})
        for (const auto& fighter : side)
            fighter->conditions.RemoveIf(
                [=](const auto& one) { return one->endsAt ? one->endsAt <= now : one->turns < 1; });
}

void PanelTurn::Attack(int target) {
    for (const auto& member : StandingOf(fight_.members)) {
        const auto enemy = TargetAmong(fight_.enemies, target);
        if (!enemy) break;
        // Once the chosen enemy has fallen, the first substitute becomes the target of the members
        // still to come, so they do not scatter over random enemies.
        target = enemy->slot;
        Begin(IsAsleep(*member) ? EventType::MemberSleep : EventType::MemberAttack, *member);
        // A sleeper gets her event, but neither strikes nor adds to the rush gauge.
        if (IsAsleep(*member)) continue;
        Strike(*member, *enemy, kNormalPower);
        ChargeRush(kRushPerBlow);
    }
    // Before the enemies act, so a boss that has just broken gains no charge this turn, and one
    // just gone into overdrive already gains double.
    ChangeModes();
    for (const auto& enemy : StandingOf(fight_.enemies))
        if (AnyStands(fight_.members)) EnemyActs(*enemy);
    EndTurn();
}

bool PanelTurn::UseSkill(int member, int skill, int target) {
    const auto user = InSlot(fight_.members, member);
    // All tests come before the first change, so a refused skill leaves the fight as it was.
    if (!CanAct(user) || skill < 0 || skill >= user->skills.size() || user->skills[skill]->wait > 0) return false;
    SkillSlot& slot = *user->skills[skill];
    // EndTurn takes one off, so a skill with a recast of 3 is ready again after three attacks.
    slot.wait = SkillOf(slot.id).recast;
    Cast(*user, slot.id, target);
    ChangeModes();
    return true;
}

bool PanelTurn::Rush() {
    // Sleepers take no part, and with nobody awake the gauge is kept.
    const auto ready = fight_.members.Where(CanAct);
    if (fight_.rushGauge < PanelFight::kFullRush || ready.empty()) return false;
    // The opening event carries the emptying of the gauge, and then each member has an event of
    // her own. The blows of a rush do not refill it.
    Begin(EventType::Rush, *ready.front(), "ゼルスバースト", "チーム全員で敵全体に総攻撃").addRushGauge =
        -fight_.rushGauge;
    fight_.rushGauge = 0;
    for (const auto& member : ready) {
        if (!AnyStands(fight_.enemies)) break;
        Begin(EventType::Rush, *member);
        // The standing enemies are asked for again for each member, so those felled by the one
        // before are not struck.
        for (const auto& enemy : StandingOf(fight_.enemies)) Strike(*member, *enemy, kRushPower);
    }
    ChangeModes();
    return true;
}

int PanelTurn::StrikeFromOutside(bool mayFell) {
    if (!AnyStands(fight_.enemies)) return 0;
    PanelFighter& enemy = *StandingOf(fight_.enemies).front();
    // From 1.0 to 2.9 percent of the maximum: a roll of 10 on 5000 HP gives 100. When the blow may
    // not fell, it leaves 1 HP, and on an enemy that has just 1 it comes to nothing, without an
    // event.
    const int damage = std::min(enemy.maxHp * (10 + Roll(dice_, 20)) / 1000, enemy.hp - (mayFell ? 0 : 1));
    if (damage <= 0) return 0;
    Begin(EventType::Hook, enemy);
    // Goes past Strike, so `damageDealt` stays what the members here have done.
    Hurt(enemy, damage, DamageType::Normal, {});
    ChangeModes();
    return damage;
}

// The caller may fill in further fields through the reference. From here on Note and ChargeRush
// write to this event, until the next Begin.
R::BattleCommand::Detail& PanelTurn::Begin(EventType type, const PanelFighter& actor, std::string title,
                                           std::string message) {
    return *events.AddNew() = {
               .type = type, .index = actor.slot, .messageTitle = std::move(title), .message = std::move(message)};
}

Effect& PanelTurn::Note(Effect::Type type, const PanelFighter& target) {
    return *events.back()->actions.AddNew() = {
               .type = type,
               .targetType = target.row ? Effect::TargetType::Enemy : Effect::TargetType::Member,
               .targetIndex = target.slot};
}

// A wanted slot that is empty, fallen or out of range, such as -1, leads to a random pick. The
// result is null when the whole side is down, so a caller that does not test it must know that
// somebody stands.
Ref<PanelFighter> PanelTurn::TargetAmong(const RefList<PanelFighter>& side, int wanted) {
    if (const auto chosen = InSlot(side, wanted); chosen && chosen->hp > 0) return chosen;
    const auto standing = StandingOf(side);
    return standing.empty() ? nullptr : standing[Roll(dice_, static_cast<int>(standing.size()))];
}

// A skill goes off in the turn after its charge fills. With a recast of 3 that is three attacks
// and then the skill; in overdrive the charge goes 2, 3, and the skill comes third. An enemy
// asleep keeps its charge.
void PanelTurn::EnemyActs(PanelFighter& enemy) {
    constexpr int kAnyone = -1;
    if (IsAsleep(enemy)) {
        Begin(EventType::EnemySleep, enemy);
    } else if (enemy.charge >= MaxCharge(enemy)) {
        enemy.charge = 0;
        Cast(enemy, enemy.skills.front()->id, kAnyone);
    } else {
        Begin(EventType::EnemyAttack, enemy);
        Strike(enemy, *TargetAmong(fight_.members, kAnyone), kNormalPower);
        // The members' gauge fills when they are struck too, but less than by their own blows.
        ChargeRush(kRushPerWound);
        const int gain = enemy.mode == ModeType::Break ? 0 : enemy.mode == ModeType::OverDrive ? 2 : 1;
        enemy.charge = std::min(enemy.charge + gain, MaxCharge(enemy));
    }
}

void PanelTurn::Cast(PanelFighter& user, int skillId, int target) {
    const PanelSkillRow& skill = SkillOf(skillId);
    const bool byEnemy = static_cast<bool>(user.row), hostile = skill.target.starts_with("enem");
    // An enemy's hostile skill and a member's friendly one both go to the members; the other two
    // cases go to the enemies. The prefix covers both "enemy" and "enemies".
    const auto& side = byEnemy == hostile ? fight_.members : fight_.enemies;
    const auto targets = skill.target == "enemy"  ? std::vector{TargetAmong(side, target)}
                         : skill.target == "self" ? std::vector{InSlot(side, user.slot)}
                                                  : StandingOf(side);
    Begin(byEnemy ? EventType::EnemySkill : EventType::MemberSkill, user, skill.name, skill.text).skillId = skillId;
    for (const auto& one : targets) {
        if (skill.type != R::BattleSkill::Type::Other) {
            // No more than is missing: 30 percent of 1000 at 900 HP heals 100.
            const int gain = std::min(one->maxHp * skill.power / 100, one->maxHp - one->hp);
            one->hp += gain;
            Note(Effect::Type::Heal, *one).health = MakeRef<Effect::Health>(Effect::Health{DamageType::Heal, {}, gain});
        } else if (skill.condition == ConditionType::None) {
            Strike(user, *one, skill.power);
        } else {
            // Bosses are immune to sleep. The event still shows the attempt, as guarded, and the
            // condition is not added.
            const bool shrugs = skill.condition == ConditionType::Sleep && one->mode != ModeType::None;
            Note(hostile ? Effect::Type::Debuff : Effect::Type::Buff, *one).condition = MakeRef<Effect::Condition>(
                Effect::Condition{.mode = shrugs ? ConditionMode::Guard : ConditionMode::Success,
                                  .type = skill.condition,
                                  .text = NameOf(skill.condition)});
            if (shrugs) continue;
            // A new condition replaces one of its type, so strength and time do not add up. The
            // turn of the casting counts: sleep for 2 turns, laid on a member by an enemy, costs
            // her one attack, because EndTurn takes the first turn off at once.
            one->conditions.RemoveIf([&](const auto& old) { return old->type == skill.condition; });
            *one->conditions.AddNew() = {skill.condition, skill.power, skill.turns,
                                         skill.seconds ? now_ + skill.seconds : 0};
        }
    }
}

// Rates are multiplied one after another, each step rounded down. An attack of 1000 with no
// element effect, a spread of 105, a critical, 20 percent attack up and a broken target goes 1050,
// 1575, 1890, 2835. Only members land criticals.
void PanelTurn::Strike(const PanelFighter& attacker, PanelFighter& target, int power) {
    using enum ConditionType;
    const int elementRate = ElementRate(attacker.element, target.element);
    const bool critical = !attacker.row && Roll(dice_, 100) < kCriticalChance;
    std::int64_t damage = attacker.atk;
    for (const int rate : {power, elementRate, 95 + Roll(dice_, 11), critical ? kCriticalRate : 100,
                           100 + PowerOf(attacker, AttackUp) - PowerOf(attacker, AttackDown),
                           100 - PowerOf(target, DefenseUp) + PowerOf(target, DefenseDown),
                           target.mode == ModeType::Break ? kBreakRate : 100})
        damage = damage * rate / 100;
    const int dealt = std::max(static_cast<int>(damage), 1);
    // Counts the HP really lost, so it must come before Hurt. A blow of 100 on an enemy with 40
    // left adds 40, though its event shows 100.
    if (!attacker.row) damageDealt += std::min(dealt, target.hp);
    Hurt(target, dealt,
         critical            ? DamageType::Critical
         : elementRate > 100 ? DamageType::Weak
         : elementRate < 100 ? DamageType::Resist
                             : DamageType::Normal,
         attacker.element);
}

void PanelTurn::Hurt(PanelFighter& target, int damage, DamageType type, Const::Element element) {
    Note(Effect::Type::Damage, target).health =
        MakeRef<Effect::Health>(Effect::Health{type, ElementType(element), damage});
    target.hp = std::max(target.hp - damage, 0);
    // The gauge may run past its end here; ChangeModes sets it right afterwards. Waiting until
    // then keeps the mode the same for all blows of a command.
    if (target.mode == ModeType::Normal) target.modeGauge += damage;
    if (target.mode == ModeType::OverDrive) target.modeGauge -= damage;
    if (target.hp > 0) return;

    // Emptied after the damage is noted, so nothing runs on for the fallen and a later description
    // shows them without conditions.
    target.conditions = kEmptyList;
    Effect& fall = Note(Effect::Type::Dead, target);
    if (!target.row || !target.row->boss) return;
    drops.push_back(MakeRef<RewardRow>(kBossDrop));
    // One count for each kind of drop, indexed by the kind's value, with just the boss's kind
    // filled in.
    fall.dropItems = std::vector<int>(engine::EnumValues<DropItemType>().size());
    fall.dropItems[int(MapDropKind(kBossDrop))] = MapDropAmount(kBossDrop);
}

void PanelTurn::ChargeRush(int gain) {
    // The event gets what was really added: a gain of 12 at 95 is shown as 5.
    events.back()->addRushGauge = std::min(gain, PanelFight::kFullRush - fight_.rushGauge);
    fight_.rushGauge += events.back()->addRushGauge;
}

/// Damage fills a boss's gauge up to its overdrive, and then empties it down to its break.
void PanelTurn::ChangeModes() {
    // One step at most in a call. A boss with a gauge of 300 that takes 340 goes into overdrive at
    // 300, the other 40 being lost, and needs another 300 to break.
    for (const auto& enemy : StandingOf(fight_.enemies)) {
        const std::string& name = FindMonster(enemy->row->monster).name;
        if (enemy->mode == ModeType::Normal && enemy->modeGauge >= MaxModeGauge(*enemy)) {
            enemy->mode = ModeType::OverDrive;
            enemy->modeGauge = MaxModeGauge(*enemy);
            Begin(EventType::EnemyOverdrive, *enemy, "OVERDRIVE", Format("{0}のチャージが速くなった", name));
        } else if (enemy->mode == ModeType::OverDrive && enemy->modeGauge <= 0) {
            enemy->mode = ModeType::Break;
            // A break also costs the boss the charge it had built up.
            enemy->modeGauge = enemy->charge = 0;
            enemy->breakTurns = kBreakTurns;
            Begin(EventType::EnemyBreak, *enemy, "BREAK", Format("{0}は体勢を崩した", name));
        }
    }
}

void PanelTurn::EndTurn() {
    ++fight_.turn;
    for (const auto& side : {fight_.members, fight_.enemies})
        for (const auto& fighter : StandingOf(side)) {
            for (const auto& skill : fighter->skills) skill->wait = std::max(skill->wait - 1, 0);
            for (const auto& condition : fighter->conditions) --condition->turns;
            // The count is tested before it is lowered. Starting from 2, the ends of the turn of
            // the break and of the next one pass, then 0 is found at the third, so the boss stays
            // broken for two turns after the one in which it broke. Its gauge was emptied at the
            // break and fills anew.
            if (fighter->mode != ModeType::Break || fighter->breakTurns-- > 0) continue;
            fighter->mode = ModeType::Normal;
            Begin(EventType::EnemyBreakEnd, *fighter);
        }
    // Last, so that conditions whose turns have just reached 0 go now and not a turn later.
    ExpireConditions(fight_, now_);
}

void DescribePanelSkills(const R::UserCostume& costume, R::BattleMember& shown) {
    DescribeSkills(SkillsOf(costume), shown);
}

RefList<R::BattleMember> DescribeMembers(const PanelFight& fight, const MapTeam& team, std::int64_t now) {
    RefList<R::BattleMember> members;
    // One entry for each slot, empty ones too, so that a fighter's slot is an index into the list.
    // The fight's HP then replace those of the map.
    for (const auto& member : team.members) members.push_back(DescribeMapMember(member));
    for (const auto& fighter : fight.members) {
        R::BattleMember& shown = *members.at(fighter->slot);
        shown.curHp = fighter->hp;
        shown.conditions = DescribeConditions(*fighter, now);
        DescribeSkills(fighter->skills, shown);
    }
    return members;
}

RefList<R::BattleEnemy> DescribeEnemies(const PanelFight& fight, std::int64_t now) {
    RefList<R::BattleEnemy> enemies;
    // The fallen are listed as well, with no HP, so each enemy keeps its place.
    for (const auto& enemy : fight.enemies)
        *enemies.AddNew() = {.enemyId = enemy->row->monster,
                             .modelId = enemy->row->monster,
                             .textureId = enemy->row->texture,
                             .name = FindMonster(enemy->row->monster).name,
                             .element = ElementType(enemy->element),
                             .maxHp = enemy->maxHp,
                             .curHp = enemy->hp,
                             .mode = enemy->mode,
                             .maxModeGauge = MaxModeGauge(*enemy),
                             .curModeGauge = enemy->modeGauge,
                             .maxCharge = MaxCharge(*enemy),
                             .curCharge = enemy->charge,
                             .conditions = DescribeConditions(*enemy, now)};
    return enemies;
}

}  // namespace sandbox
