/*
 * Builds the fighters of a battle, decides who acts next and describes the state for the client.
 * Costumes become party members or sparring partners, and monster rows become ordinary enemies,
 * all sharing the `Fighter` type. `BeginWave` replaces the enemies, deals out starting gauges and
 * runs them until somebody can act. Gauges rise with speed in `Race`, which serves both the real
 * fight and, on copies, the turn order shown by `Describe`.
 */
#include "sandbox/server/fight.h"

#include "data/elements.h"

namespace sandbox {
namespace {

using orsol::battle2::SkillEffectType;
using orsol::battle2::SkillType;
using Update = R::Battle::Update;
using Rank = Update::Enemy::Type;

constexpr int kNormalAttack = 1, kMostSkills = 4, kMostEnemies = 5, kShownOrders = 5;
/// Added to a monster's id, names the model that is built for the client's enlargement of bosses.
constexpr int kLeaderModels = 100;

// clang-format off
struct ConditionRow {
    RECORD_FIELDS(
        (int, type, "type")
        (std::string, name, "name")
    )
};
// clang-format on

const DataFile<RefList<MonsterRow>> monsterFile{"monsters"};
const DataFile<RefList<ConditionRow>> conditions{"conditions"};

// Skills beyond the fourth are dropped silently, so the order of the calls decides which are kept.
void Learn(Fighter& fighter, int skillId, int level = 1) {
    if (fighter.skills.size() < kMostSkills) *fighter.skills.AddNew() = {.id = skillId, .level = level};
}

Ref<Fighter> MakeSparringPartner(int place, const EnemyRow& row) {
    const auto partner = MakeMember(place, *DescribeCostume(row.costume, row.level));
    // Only the index moves into the enemies' range; `place` stays the position within the wave.
    partner->index += Fighter::kFirstEnemy;
    partner->spars = true;
    // Only the party's fallen can be revived.
    partner->skills.RemoveIf([](const auto& slot) {
        return static_cast<SkillType>(Master::Get().Skill(slot->id).type) == SkillType::Revive;
    });
    return partner;
}

Ref<Fighter> MakeEnemy(int place, const EnemyRow& row, bool escortsBoss) {
    if (row.costume != 0) return MakeSparringPartner(place, row);
    const MonsterRow& monster = FindMonster(row.monster);
    const auto enemy = MakeRef<Fighter>();
    enemy->index = Fighter::kFirstEnemy + place;
    enemy->place = place;
    enemy->id = monster.id;
    enemy->look = row.texture;
    enemy->level = row.level;
    enemy->element = monster.element;
    // The row's `boss` decides first: a monster that is itself a boss becomes `Boss`, another is
    // promoted to `MidBoss`. In a wave with a boss row, the remaining monsters are `Bit`.
    enemy->rank = row.boss ? (monster.boss ? Rank::Boss : Rank::MidBoss) : escortsBoss ? Rank::Bit : Rank::Normal;
    const bool promoted = enemy->rank == Rank::MidBoss;
    // Level 1 gives the row's own value and each further level adds 12 percent of it. With 250 hp
    // at level 5 that is 250 * 148 / 100 = 370, or 1110 for a promoted monster.
    enemy->hp = enemy->maxHp = monster.hp * (88 + 12 * row.level) / 100 * (promoted ? 3 : 1);
    // Grows by 10 percent a level, then by 1.3 for a promoted monster: 50 at level 5 gives 70,
    // then 91. The factor is held in tenths to stay in whole numbers, and each division rounds
    // down.
    enemy->atk = monster.atk * (90 + 10 * row.level) / 100 * (promoted ? 13 : 10) / 10;
    enemy->spd = monster.spd;
    // Does not go through `Learn`, so the limit of four skills does not apply to monsters.
    for (const int skill : monster.skills) enemy->skills.AddNew()->id = skill;
    return enemy;
}

Ref<Update::Member::Skill> DescribeSkill(const SkillSlot& slot) {
    using Manual = Update::Member::Skill::ManualType;
    const SkillRow& row = Master::Get().Skill(slot.id);
    const auto type = static_cast<SkillType>(row.type);
    return MakeRef<Update::Member::Skill>(
        Update::Member::Skill{.name = row.name,
                              .type = type,
                              .description = row.text,
                              .iconId = row.icon,
                              .recast = row.recast,
                              .durationText = row.durationText,
                              .turn = slot.wait,
                              .manualType = row.target.starts_with("enem") ? Manual::Enemy : Manual::Member,
                              .isManualRevive = type == SkillType::Revive});
}

template <class Shown>
void DescribeCommon(const Fighter& fighter, Shown& shown) {
    shown.index = fighter.index;
    shown.ordinal = fighter.place;
    shown.iconId = fighter.id;
    shown.level = fighter.level;
    shown.element = fighter.element;
    shown.maxHp = fighter.maxHp;
    shown.curHp = fighter.hp;
    shown.curAction = ShownGauge(fighter);
    shown.conditions = DescribeAfflictions(fighter);
}

void DescribeAsMember(const Fighter& fighter, Update::Member& member) {
    DescribeCommon(fighter, member);
    const MemberRow& row = Master::Get().Member(fighter.id);
    member.characterId = fighter.id;
    member.costumeId = fighter.look;
    member.personality = row.personality;
    member.gacha = row.gacha;
    for (const auto& slot : fighter.skills) member.skills.push_back(DescribeSkill(*slot));
}

void DescribeAsEnemy(const Fighter& fighter, Update::Enemy& enemy) {
    DescribeCommon(fighter, enemy);
    // A sparring partner is drawn as a character, so its model is the costume and its texture the
    // character. For a monster, `id` picks the model and `look` the texture.
    if (fighter.spars) {
        const MemberRow& row = Master::Get().Member(fighter.id);
        enemy.modelType = Update::Enemy::ModelType::Chara;
        enemy.modelId = fighter.look;
        enemy.textureId = fighter.id;
        enemy.personality = row.personality;
        enemy.gacha = row.gacha;
    } else {
        enemy.modelId = fighter.id + (fighter.IsLeader() ? kLeaderModels : 0);
        enemy.textureId = fighter.look;
    }
    enemy.type = fighter.rank;
    // Needs a skill in the planned slot of each enemy, including one that has fallen, since those
    // are described too.
    enemy.nextSkillIconId = Master::Get().Skill(fighter.skills.at(fighter.plannedSlot)->id).icon;
    if (fighter.looted) enemy.items = DropKinds(fighter);
}

/// Runs the gauges until one is full; returns the fullest, the lower index on a tie.
template <class Runners>
auto Race(Runners& runners) {
    int ticks = INT32_MAX;
    // Finds the fewest ticks that fill some gauge, rounding up: 100 missing at speed 30 takes (100
    // + 29) / 30 = 4, and a full gauge takes 0. A speed of 0 would divide by zero, and an empty
    // list would leave no fighter to return, so callers must rule out both.
    for (const auto& runner : runners)
        ticks = std::min(ticks, (std::max(Fighter::kFullGauge - runner->gauge, 0) + runner->spd - 1) / runner->spd);
    for (const auto& runner : runners) runner->gauge += ticks * runner->spd;
    return *std::ranges::max_element(runners, {}, [](const auto& runner) { return runner->gauge; });
}

// Leaves out the fallen and those without speed, who would never fill a gauge. The list is new,
// but its fighters are those of the fight, so changing a gauge through it changes the fight.
std::vector<Ref<Fighter>> Runners(const Fight& fight) {
    return fight.fighters.Where([](const auto& fighter) { return fighter->IsStanding() && fighter->spd > 0; });
}

}  // namespace

// A count below 1 yields 0, yet still uses up a draw from the dice.
int Roll(Dice& dice, int count) { return static_cast<int>(dice() % static_cast<unsigned>(std::max(count, 1))); }

const RefList<MonsterRow>& Monsters() { return monsterFile(); }

// Throws `LoadError` if no monster has that id.
const MonsterRow& FindMonster(int monsterId) { return RowOf("monsters", Monsters(), monsterId); }

std::string ConditionName(int type) { return RowOf("conditions", conditions(), type, &ConditionRow::type).name; }

Ref<Fighter> MakeMember(int index, const R::UserCostume& costume) {
    const auto member = MakeRef<Fighter>();
    member->index = member->place = index;
    member->id = costume.charaId;
    member->look = costume.costumeId;
    member->level = costume.level;
    member->element = static_cast<Const::Element>(costume.elementId);
    member->hp = member->maxHp = costume.hp;
    member->atk = costume.atk;
    member->spd = costume.spd;
    // Learned first, so it always sits in slot 0 and leaves three places for the costume's skills.
    Learn(*member, kNormalAttack);
    // A costume with a limit break count of 2 learns the skills that ask for 0 to 2.
    for (const auto& skill : costume.skills)
        if (skill->learningLevel <= costume.limitbreakCount) Learn(*member, skill->id, skill->level);
    return member;
}

void BeginWave(Fight& fight, const RefList<EnemyRow>& wave, Dice& dice) {
    // Party members stay as they are, with the hp they have left; just their gauges are dealt anew
    // below.
    fight.fighters.RemoveIf([](const auto& fighter) { return fighter->IsEnemy(); });
    const bool hasBoss = std::ranges::any_of(wave, [](const auto& row) { return row->boss; });
    for (int place = 0; place < std::min(wave.size(), kMostEnemies); ++place)
        fight.fighters.push_back(MakeEnemy(place, *wave[place], hasBoss));
    // The party has a head start, so that the player opens a wave.
    constexpr int kThird = Fighter::kFullGauge / 3;
    // If a third were 100, enemies would start from 0 to 99 and the party from 100 to 199.
    // Whatever a gauge held in the last wave is overwritten.
    for (const auto& fighter : fight.fighters) fighter->gauge = Roll(dice, kThird) + (fighter->IsEnemy() ? 0 : kThird);
    RunGauges(fight);
}

Ref<Fighter> FighterAt(const Fight& fight, int index) {
    return fight.fighters.Find([=](const auto& fighter) { return fighter->index == index; });
}

// Without a boss, the first enemy stands in. The result may have fallen already, and is null when
// there are no enemies.
Ref<Fighter> LeaderOf(const Fight& fight) {
    const auto boss = fight.fighters.Find([](const auto& fighter) { return fighter->IsLeader(); });
    return boss ? boss : FighterAt(fight, Fighter::kFirstEnemy);
}

std::vector<Ref<Fighter>> Standing(const Fight& fight, bool enemies) {
    return fight.fighters.Where([=](const auto& one) { return one->IsStanding() && one->IsEnemy() == enemies; });
}

// Does nothing when nobody can act. If a gauge is already full, no time passes, so calling it
// again changes nothing.
void RunGauges(Fight& fight) {
    if (auto runners = Runners(fight); !runners.empty()) Race(runners);
}

std::vector<int> TurnOrder(const Fight& fight, int count) {
    auto runners = Runners(fight);
    // Copies, so that looking ahead leaves the real gauges alone.
    for (auto& runner : runners) runner = MakeRef<Fighter>(*runner);
    std::vector<int> order;
    while (!runners.empty() && std::ssize(order) < count) {
        const auto next = Race(runners);
        // Emptying the gauge lets the others catch up, and a quick fighter may appear more than
        // once. If a full gauge were 60, speeds 30 and 20 starting from 0 would give the order
        // first, second, first.
        next->gauge = 0;
        order.push_back(next->index);
    }
    return order;
}

int ElementRate(Const::Element attack, Const::Element defence) {
    // Should two elements beat each other, this test comes first and both directions give 150.
    if (Beats(attack, defence)) return 150;
    return Beats(defence, attack) ? 75 : 100;
}

// Capped, because the last tick can carry a gauge past full.
int ShownGauge(const Fighter& fighter) { return std::min(fighter.gauge * 100 / Fighter::kFullGauge, 100); }

Ref<Update> Describe(const Fight& fight) {
    const auto update = MakeRef<Update>();
    for (const auto& fighter : fight.fighters) {
        if (fighter->IsEnemy())
            DescribeAsEnemy(*fighter, *update->enemies.AddNew());
        else
            DescribeAsMember(*fighter, *update->members.AddNew());
    }
    update->orders = TurnOrder(fight, kShownOrders);
    return update;
}

RefList<Update::Condition> DescribeAfflictions(const Fighter& fighter) {
    RefList<Update::Condition> conditions = kEmptyList;
    for (const auto& affliction : fighter.afflictions) {
        const auto type = static_cast<SkillEffectType>(affliction->type);
        // Afflictions of one type are shown as a single condition, with the turns of the first in
        // the list.
        if (conditions.Find([=](const auto& shown) { return shown->type == type; })) continue;
        *conditions.AddNew() = {.type = type, .name = ConditionName(affliction->type), .turn = affliction->turns};
    }
    return conditions;
}

int DropKind(const RewardRow& reward) {
    constexpr int kCostumes = 2, kGold = 4;
    if (reward.type == Const::RewardType::Gold) return kGold;
    // Costumes are shifted by 2 to keep them apart from other rewards: rarity 1 gives 3 for a
    // costume and 1 for an item. Gold is 4 whatever its rarity.
    return (reward.type == Const::RewardType::Costume ? kCostumes : 0) + reward.rare;
}

List<int> DropKinds(const Fighter& enemy) {
    List<int> kinds;
    for (const auto& reward : enemy.loot) kinds.push_back(DropKind(*reward));
    return kinds;
}

}  // namespace sandbox
