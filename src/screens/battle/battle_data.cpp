/*
 * Stands in for the server: it turns a battle read from JSON into the records that the scene
 * expects and works out who acts next. LocalOpening numbers the combatants first, because both the
 * converted records and the turn order carry those numbers. Turn order is computed on light copies
 * of the living combatants, whose gauges Advance fills at their speeds. GetOrders looks ahead on
 * such copies and discards them, while Next writes the new gauges back into the shared battle.
 */
#include "screens/battle/battle_data.h"

#include "data/record_io.h"
#include "screens/battle/battle_engine.h"

namespace orsol::battle2 {
namespace {

using Update = Battle::Update;

// Copies what members and enemies have in common; the callers add the rest. Index and ordinal are
// meaningful only after Initialize.
template <class Shown>
Ref<Shown> Describe(const BattleData::Combatant& combatant) {
    const auto shown = MakeRef<Shown>();
    shown->index = combatant.index;
    shown->ordinal = combatant.ordinal;
    shown->iconId = combatant.iconId;
    shown->personality = combatant.personality;
    shown->element = static_cast<Const::Element>(combatant.element);
    shown->maxHp = combatant.maxHp;
    shown->curHp = combatant.curHp;
    shown->curAction = combatant.actionGauge;
    shown->conditions = combatant.ToResponseConditions();
    return shown;
}

/// Runs all gauges to the moment at which the first is full.
void Advance(std::vector<BattleEngine::TempActor>& actors) {
    // Speeds must be above zero, which GetTempActors sees to. Gauges of 0 and 50 with speeds of 30
    // and 10 need 3.33 and 5 steps. The smaller is rounded up to 4, which leaves the gauges at 120
    // and 90. The unrounded step is kept for sorting. With no actors nothing is changed.
    int advance = INT32_MAX;
    for (auto& actor : actors) {
        actor.step = static_cast<float>(MAX_ACTION_GAUGE - actor.gauge) / static_cast<float>(actor.spd);
        advance = std::min(advance, engine::ToInt(std::ceil(actor.step)));
    }
    for (auto& actor : actors) actor.gauge += advance * actor.spd;
}

}  // namespace

Ref<BattleData> BattleData::Load(engine::AssetSource& source, std::string_view name) {
    const auto file = source.Find(name, {".json"});
    try {
        return file ? MakeRef<BattleData>(record::FromJson<BattleData>(file->bytes)) : nullptr;
    } catch (const record::ReadError& failure) {
        throw engine::LoadError(Format("{0}: {1}", file->path, failure.what()));
    }
}

void BattleData::Initialize() {
    int slot = 0, fallen = 0;
    for (auto* member : members.ToList()) {
        member->index = slot++;
        // Living members keep their slot as ordinal, while the fallen are numbered from 10 without
        // gaps: if slots 1 and 4 have no HP, they get 10 and 11. An empty slot without HP counts
        // as fallen here.
        member->ordinal = member->curHp > 0 ? member->index : kFallenOrdinal + fallen++;
        // The value becomes part of motion names, also through gacha in LocalOpening.
        member->personality = std::max(member->personality, 1);
    }
    slot = 0;
    for (auto* enemy : enemies.ToList()) {
        enemy->index = kFirstEnemyIndex + slot;
        // Unlike a member, a fallen enemy keeps its slot in the number: slot 2 gets ordinal 12,
        // which here equals its index.
        enemy->ordinal = slot++ + (enemy->curHp > 0 ? 0 : kFallenOrdinal);
    }
}

std::vector<BattleData::Combatant*> BattleData::Combatants() {
    std::vector<Combatant*> all;
    std::ranges::copy(members.ToList(), std::back_inserter(all));
    std::ranges::copy(enemies.ToList(), std::back_inserter(all));
    return all;
}

Ref<Update::Member::Skill> BattleData::Skill::ToResponse(bool isNormal) const {
    using Manual = Update::Member::Skill::ManualType;
    if (!isExists) return nullptr;
    const auto skill = MakeRef<Update::Member::Skill>();
    skill->name = name;
    skill->description = description;
    skill->iconId = iconId;
    // Shifts the number by that of Attack, so both enumerations must list their kinds in the same
    // order.
    skill->type = static_cast<SkillType>(static_cast<int>(SkillType::Attack) + static_cast<int>(type));
    skill->recast = isNormal ? 0 : recast;
    skill->turn = isNormal ? 0 : turn;
    // The first effect with a manual target decides. Automatic ones before it are passed over, and
    // later manual ones are not looked at.
    for (const Effect& effect : effects) {
        if (effect.targetType == Effect::TargetType::味方単体手動) skill->manualType = Manual::Member;
        if (effect.targetType == Effect::TargetType::敵単体手動) skill->manualType = Manual::Enemy;
        if (skill->manualType != Manual::None) break;
    }
    return skill;
}

// Empty slots stay in the list as null, so that position 0 is the normal attack and 1 to 3 are the
// skills.
RefList<Update::Member::Skill> BattleData::Members::Member::ToResponseSkills() const {
    return {normal.ToResponse(true), skill1.ToResponse(false), skill2.ToResponse(false), skill3.ToResponse(false)};
}

RefList<Update::Member> BattleData::Members::ToResponse() {
    RefList<Update::Member> list;
    for (const auto* member : ToList()) {
        const auto shown = member->isExists ? Describe<Update::Member>(*member) : nullptr;
        // Null is added too, which keeps the position in the list equal to the slot.
        list.push_back(shown);
        if (!shown) continue;
        shown->characterId = member->characterId;
        shown->costumeId = member->costumeId;
        shown->skills = member->ToResponseSkills();
    }
    return list;
}

RefList<Update::Enemy> BattleData::Enemies::ToResponse() {
    RefList<Update::Enemy> list;
    for (const auto* enemy : ToList()) {
        const auto shown = enemy->isExists ? Describe<Update::Enemy>(*enemy) : nullptr;
        list.push_back(shown);
        if (!shown) continue;
        shown->modelType = static_cast<Update::Enemy::ModelType>(enemy->modelType);
        shown->textureId = enemy->textureId;
        shown->modelId = enemy->modelId;
        shown->type = static_cast<Update::Enemy::Type>(enemy->type);
        // The icon and the items are the same for every enemy, since the battle file has no fields
        // for them.
        shown->nextSkillIconId = 1;
        shown->items = {0, 1, 2, 3, 4};
    }
    return list;
}

Ref<Battle> BattleEngine::LocalOpening() const {
    // Has to come first: the lists and the orders below copy the indices that it assigns.
    local->Initialize();
    const auto opening = MakeRef<Battle>();
    opening->data = MakeRef<Battle::Data>(Battle::Data{.questName = local->questName,
                                                       .stageName = local->stageName,
                                                       .bgmName = local->bgmName,
                                                       .bgName = local->bgName,
                                                       .waveTotal = 1,
                                                       .waveCount = 1});
    opening->next = MakeRef<Update>(Update{local->members.ToResponse(), local->enemies.ToResponse(), GetOrders()});
    // The file does not say which idle and victory motions a member has.
    for (const auto& member : opening->next->members)
        if (member) member->gacha = member->personality;
    return opening;
}

// Leaves out empty slots, the fallen and anyone without speed, who would never fill a gauge and
// would make Advance divide by zero.
std::vector<BattleEngine::TempActor> BattleEngine::GetTempActors() const {
    std::vector<TempActor> actors;
    for (const auto* one : local->Combatants())
        if (one->isExists && one->curHp > 0 && one->spd > 0) actors.push_back({one->index, one->spd, one->actionGauge});
    return actors;
}

std::vector<int> BattleEngine::GetOrders() const {
    auto actors = GetTempActors();
    std::vector<int> orders;
    // With speed 30 and gauge 0 for index 0, and speed 10 and gauge 50 for index 10, the first
    // round fills index 0 and leaves 20 and 90. One more step fills index 10, and so on: the
    // result is 0, 10, 0, 0, 0.
    while (!actors.empty() && std::ssize(orders) < MAX_ORDER_COUNT) {
        Advance(actors);
        // Several may fill up in the same round. Whoever needed the smaller fraction goes first,
        // and a tie goes to the lower index, so members come before enemies.
        std::ranges::sort(actors, {}, [](const TempActor& actor) { return std::pair(actor.step, actor.index); });
        for (auto& actor : actors) {
            if (actor.gauge < MAX_ACTION_GAUGE) continue;
            actor.gauge -= MAX_ACTION_GAUGE;
            // Checked again because one round can fill more gauges than there are entries left.
            if (std::ssize(orders) < MAX_ORDER_COUNT) orders.push_back(actor.index);
        }
    }
    return orders;
}

// Only moves time forward; nothing is taken off a full gauge here. Gauges are written back by
// index, so Initialize must have made the indices distinct.
void BattleEngine::Next() {
    auto actors = GetTempActors();
    Advance(actors);
    const auto combatants = local->Combatants();
    for (const auto& actor : actors)
        (*std::ranges::find(combatants, actor.index, &BattleData::Combatant::index))->actionGauge = actor.gauge;
}

}  // namespace orsol::battle2
