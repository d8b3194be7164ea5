/*
 * Keeps the battles of a player in a `BattleBook` and carries them from wave to wave. `Enter` adds
 * a battle, `SpawnWave` sets up its enemies with their loot, and `Finish` marks its end.
 * `FindBattle` and `Unfinished` look through `BattlesOf`, which first tidies the book, whereas
 * `HasEntered` reads the book as it is. Loot hangs on the enemies until they are looted; `Drops`
 * adds it to what earlier waves left in `battle.drops`.
 */
#include "sandbox/server/battle.h"

#include "data/costume_util.h"
#include "net/network_const.h"
#include "sandbox/server/endpoint.h"
#include "sandbox/server/map_run.h"

namespace sandbox {
namespace {

// `DropKind` has to stay below `kDropKinds`, since `DropCounts` uses it as a checked index.
constexpr int kKeptResults = 20, kDropKinds = 5;
/// A raid's boss is meant for several parties.
constexpr int kRaidHpFactor = 3;

// clang-format off
struct BattleBook {
    static constexpr const char* kTopic = "battles";
    // `lastId` only rises, so the number of a removed battle is not given out again.
    RECORD_FIELDS(
        (int, lastId, "last_id")
        (RefList<SavedBattle>, battles, "battles", kEmptyList)
    )
};
// clang-format on

/// A victory is paid for when its result is taken. That of a trial gives nothing.
bool WaitsForPlayer(const SavedBattle& battle) {
    return battle.outcome == Outcome::Running ||
           (battle.outcome == Outcome::Won && !battle.resultTaken && !battle.isTrial);
}

/// Whether the data files still have all that it is fought with. One that has ended only needs to be paid and shown.
bool IsIntact(const SavedBattle& battle) {
    const Master& master = Master::Get();
    const auto stage = StageIfAny(battle.questId, battle.stageId);
    // A battle that has ended asks only for a first wave, so a stage that has since been shortened
    // does not hide a victory that is still to be paid.
    const int wave = battle.outcome == Outcome::Running ? battle.wave : 0;
    return stage && wave < stage->waves.size() && std::ranges::all_of(battle.fight.fighters, [&](const auto& fighter) {
               // An enemy that spars is a member as well, so its id must be found among the
               // members.
               const bool isMember = !fighter->IsEnemy() || fighter->spars;
               return (!isMember || ById(master.members, fighter->id)) &&
                      std::ranges::all_of(fighter->skills,
                                          [&](const auto& slot) { return bool(ById(master.skills, slot->id)); });
           });
}

/// Gold and common drops are shared out over the waves; the rare ones lie with the last.
void DealLoot(SavedBattle& battle, Dice& dice) {
    const StageRow& stage = StageOf(battle);
    // Needs the enemies of this wave in place, so `BeginWave` must have run; with nobody standing
    // there would be no one to carry the loot.
    const auto enemies = Standing(battle.fight, true);
    const auto give = [&](const RewardRow& reward) {
        enemies.at(Roll(dice, static_cast<int>(enemies.size())))->loot.push_back(MakeRef<RewardRow>(reward));
    };
    // The differences of rounded totals lose nothing: 100 gold over 3 waves has the totals 33, 66
    // and 100, and so gives 33, 33 and 34.
    const auto goldUpTo = [&](int wave) { return stage.gold * wave / stage.waves.size(); };
    if (const int gold = goldUpTo(battle.wave + 1) - goldUpTo(battle.wave); gold > 0)
        give({.type = Const::RewardType::Gold, .count = gold});
    for (int number = 0; number < stage.drops.size(); ++number) {
        // Common drops are dealt backwards from the last wave: with 3 waves, the numbers 0, 1, 2
        // and 3 fall to waves 2, 1, 0 and 2. A rare one has wave 2 whatever its number.
        const int wave = stage.waves.size() - 1 - (stage.drops[number]->rare ? 0 : number % stage.waves.size());
        if (wave == battle.wave && Roll(dice, 100) < stage.drops[number]->chance) give(*stage.drops[number]);
    }
}

}  // namespace

RefList<SavedBattle> BattlesOf(Player& player) {
    auto& battles = player.State<BattleBook>().battles;
    // The raid ends at its own deadline, not at the moment when someone happens to look.
    for (const auto& battle : battles)
        if (battle->raid && battle->outcome == Outcome::Running && player.now >= battle->raid->endsAt)
            Finish(*battle, Outcome::Lost, battle->raid->endsAt);
    auto surplus =
        std::ranges::count_if(battles, [](const auto& battle) { return battle->resultTaken; }) - kKeptResults;
    // With 23 results taken the surplus is 3, and the 3 oldest go. Only battles with a taken
    // result count it down, thanks to the order of the condition; a surplus of 0 or less removes
    // nothing.
    battles.RemoveIf([&](const auto& battle) { return battle->resultTaken && surplus-- > 0; });
    return battles.Where([](const auto& battle) { return IsIntact(*battle); });
}

bool HasEntered(Player& player, std::string_view battleId) {
    return std::ranges::any_of(player.State<BattleBook>().battles,
                               [=](const auto& battle) { return battle->id == battleId; });
}

SavedBattle& FindBattle(Player& player, std::string_view battleId) {
    const auto battle = BattlesOf(player).Find([=](const auto& candidate) { return candidate->id == battleId; });
    if (!battle) throw Refusal(kRefused, "そのバトルは見つかりません。");
    return *battle;
}

const StageRow& StageOf(const SavedBattle& battle) { return FindStage(battle.questId, battle.stageId); }

void Finish(SavedBattle& battle, Outcome outcome, std::int64_t now) {
    battle.outcome = outcome;
    battle.endedAt = now;
}

SavedBattle& Enter(Player& player, Ref<SavedBattle> battle) {
    auto& book = player.State<BattleBook>();
    // The tutorial's fight has no result, and of other battles only the latest can be asked for again.
    book.battles.RemoveIf([](const auto& old) { return old->isTutorial || (old->resultTaken && !old->raid); });
    // A battle that brings an id of its own keeps it and uses up no number.
    if (battle->id.empty()) battle->id = std::to_string(++book.lastId);
    book.battles.push_back(battle);
    return *battle;
}

void SpawnWave(SavedBattle& battle, Dice& dice) {
    // Must come before `BeginWave`, which replaces the enemies and with them the loot that `Drops`
    // still reads from them.
    battle.drops = Drops(battle);
    BeginWave(battle.fight, StageOf(battle).waves.at(battle.wave), dice);
    // Raises the maximum first and then fills up to it: 1000 becomes 3000 for both.
    if (const auto boss = LeaderOf(battle.fight); battle.raid) boss->hp = boss->maxHp *= kRaidHpFactor;
    if (!battle.isTutorial && !battle.isTrial) DealLoot(battle, dice);
}

void PayForContinue(Player& player, const StageRow& stage, int& used) {
    // Tests for equality, so a stage with 0 continues refuses the first, and a negative number,
    // which `used` never equals, sets no limit. Both checks stand before the payment, so a refusal
    // costs nothing.
    Require(used != stage.continues, "これ以上コンティニューできません。");
    if (player.AllGems() < 1)
        throw Refusal(NetworkConst::ReturnCode::CODE_BATTLE_CONTINUE_COST_SHORTAGE, "ジェムが足りません。");
    player.PayGems(1);
    ++used;
}

RefList<RewardRow> Drops(const SavedBattle& battle) {
    // A copy, because appending to the list itself would store the loot of this wave in the battle
    // at every call.
    auto drops = battle.drops.Copy();
    for (const auto& fighter : battle.fight.fighters)
        if (fighter->looted) drops.Append(fighter->loot);
    return drops;
}

List<int> DropCounts(const RefList<RewardRow>& drops) {
    std::vector<int> counts(kDropKinds);
    for (const auto& drop : drops)
        counts.at(DropKind(*drop)) += drop->type == Const::RewardType::Gold ? drop->count : 1;
    return counts;
}

Ref<R::UserCostume> GroupFighter(const Player& player, const DeckUtil::Slots& group) {
    RefList<R::UserCostume> costumes;
    for (const int id : group) costumes.push_back(player.Costume(id));
    const auto main = costumes.front();
    if (!main) return nullptr;
    // Worked out from the whole group before the main costume's values are overwritten below. An
    // empty first slot has already ended the call, even if others are filled.
    const auto options = CostumeUtil::GetOptions(costumes, main->elementId);
    const auto member = player.Member(main->charaId);
    main->hp = CostumeUtil::GetOverallHpN(member->hpSynchroRate, main->hp, options);
    main->atk = CostumeUtil::GetOverallAtkN(member->atkSynchroRate, main->atk, options);
    main->spd = CostumeUtil::GetOverallSpdN(main->spd, options);
    // Others see it too, and a padlock is only for the owner.
    main->lockFlag = 0;
    return main;
}

Ref<R::UserCostume> SupporterCostume(std::string_view supporterId, int supporterNo) {
    const auto index = RivalIndex(supporterId);
    if (!index) return nullptr;
    const Player rival = Rival(*index);
    // Elements count from 1 and groups from 0, so element 3 takes group 2. A number out of range
    // is moved to the nearest element.
    const int element = std::clamp(supporterNo, 1, static_cast<int>(Const::Element::MaxCount));
    return GroupFighter(rival, DeckUtil::GroupSlots(rival.Deck(0)->deck, element - 1));
}

float HpLeft(const SavedBattle& battle) {
    int left = 0, full = 0;
    // Fallen members still count with their full HP: 300 of 1000 beside 0 of 1000 gives 0.15.
    // Without any members the result is 0, not a division by zero.
    for (const auto& fighter : battle.fight.fighters) {
        if (fighter->IsEnemy()) continue;
        left += fighter->hp;
        full += fighter->maxHp;
    }
    return full > 0 ? static_cast<float>(left) / static_cast<float>(full) : 0;
}

Ref<R::UnfinishedBattle> Unfinished(Player& player, bool raid) {
    const auto battle = BattlesOf(player).Find([=](const auto& candidate) {
        if (!raid) return !candidate->raid && !candidate->isTutorial && WaitsForPlayer(*candidate);
        // The host is the first entrant, so a raid that the player merely joined does not count.
        return candidate->raid && candidate->outcome == Outcome::Running &&
               candidate->raid->entrants.front()->rival == RaidEntrant::kSelf;
    });
    // Only the search outside raids falls back on a map run.
    if (!battle) return raid ? nullptr : UnfinishedRun(player);
    const QuestRow& quest = FindQuest(battle->questId);
    const bool extreme = quest.type == Const::QuestType::Extream;
    return MakeRef<R::UnfinishedBattle>(R::UnfinishedBattle{.battleId = battle->id,
                                                            .questName = quest.name,
                                                            .stageName = StageOf(*battle).name,
                                                            .extremeName = extreme ? quest.name : "",
                                                            .extremeHolding = extreme,
                                                            .dropItems = DropCounts(*battle)});
}

}  // namespace sandbox
