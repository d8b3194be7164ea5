// The made-up companions of a raid.
#include "sandbox/server/battle.h"
#include "sandbox/server/friends.h"

namespace sandbox {
namespace {

constexpr int kRaidSeconds = 3600, kResendSeconds = 300;
/// Rivals open new raids this often, so each open one has at least half its time left.
constexpr int kOpeningPeriod = kRaidSeconds / 2, kRaidsPerStage = 2;
/// The last open raid of a stage this hard has no room left.
constexpr int kCrowdedDifficulty = 2;
constexpr int kFullCheer = 100, kCheerPerBlow = 25;
constexpr Affliction kCheerBoost{.type = 101, .power = 30, .turns = 3};
constexpr int kKeptLogs = 5, kDamagePerPoint = 10;
constexpr int kHelpersFromAll = 3, kHelpersFromFriends = 2;

int RivalCount() { return Master::Get().rules.rivals.size(); }

// A single line is added at a time, so dropping one old line is enough to keep the log at
// kKeptLogs.
void Note(RaidState& raid, std::string line) {
    raid.logs.push_back(std::move(line));
    if (raid.logs.size() > kKeptLogs) raid.logs.Edit().erase(raid.logs.Edit().begin());
}

Ref<RaidEntrant> EntrantOf(const RaidState& raid, int rival) {
    return raid.entrants.Find([=](const auto& entrant) { return entrant->rival == rival; });
}

int Score(RaidEntrant& entrant, int damage) {
    // Points round up for each blow, so 1 damage earns 1 point and 11 earns 2. Two blows of 5
    // therefore earn more than one blow of 10.
    const int points = (damage + kDamagePerPoint - 1) / kDamagePerPoint;
    entrant.damage += damage;
    entrant.points += points;
    return points;
}

List<int> Everybody() {
    List<int> rivals = kEmptyList;
    for (int rival = 0; rival < RivalCount(); ++rival) rivals.push_back(rival);
    return rivals;
}

// Walks `from` once, starting at a random place and wrapping round, until `count` have joined or
// the raid is full. With five candidates and a start of 3 the order is 3, 4, 0, 1, 2. Those
// already in are passed over without using up the count.
void Recruit(RaidState& raid, int count, Dice& dice, const List<int>& from = Everybody()) {
    if (from.empty()) return;
    const int first = Roll(dice, from.size());
    for (int step = 0; step < from.size() && count > 0 && !raid.IsFull(); ++step) {
        const int rival = from[(first + step) % from.size()];
        if (EntrantOf(raid, rival)) continue;
        raid.entrants.AddNew()->rival = rival;
        Note(raid, Format("{0}が参戦しました", RivalName(rival)));
        --count;
    }
}

/// The same id gives the same raid.
Ref<SavedBattle> HostedRaid(const StageRow& stage, std::int64_t period, int number) {
    const auto battle = MakeRef<SavedBattle>();
    battle->id = Format("raid-{0}-{1}-{2}-{3}", period, stage.questId, stage.id, number);
    // The id is the only source of chance here, so the raid can be built again for each request
    // without being saved. The rolls below share these dice: adding, dropping or reordering one
    // changes the passphrase, companions and damage of raids already on show.
    std::seed_seq seed(battle->id.begin(), battle->id.end());
    Dice dice(seed);
    battle->questId = stage.questId;
    battle->stageId = stage.id;
    battle->wave = stage.waves.size() - 1;
    // The start is the beginning of the period and not the moment of the request, so endsAt stays
    // the same each time the raid is rebuilt.
    battle->raid = NewRaid(Roll(dice, RivalCount()), period * kOpeningPeriod, dice);
    const bool crowded = stage.difficulty == kCrowdedDifficulty && number == kRaidsPerStage - 1;
    Recruit(*battle->raid, crowded ? RaidState::kCapacity : Roll(dice, 4), dice);
    SpawnWave(*battle, dice);
    R::Battle::Raid unseen;
    // One to five rounds wear the boss down beforehand. With mayFell false it keeps at least 1 hp.
    for (int round = 1 + Roll(dice, 5); round > 0; --round) OthersStrike(*battle, false, unseen, dice);
    return battle;
}

std::string ResendText(std::int64_t askedAt, std::int64_t now) {
    // Asked at 1000 and read at 1060, this leaves 240 seconds, shown as 4:00. An askedAt later
    // than now gives more than the full wait, and counts as no wait.
    const std::int64_t wait = askedAt + kResendSeconds - now;
    return wait > 0 && wait <= kResendSeconds ? Format("{0}:{1:D2}", wait / 60, wait % 60) : "";
}

std::vector<Ref<RaidEntrant>> ByPoints(const RaidState& raid) {
    // Sorts a copy, since the raid's own order matters: its first entrant is the host. The stable
    // sort leaves equals in the order they joined.
    std::vector<Ref<RaidEntrant>> entrants = raid.entrants;
    std::ranges::stable_sort(entrants, std::greater(), [](const auto& entrant) { return entrant->points; });
    return entrants;
}

}  // namespace

Ref<RaidState> NewRaid(int host, std::int64_t now, Dice& dice) {
    constexpr std::string_view kLetters = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";
    const auto raid = MakeRef<RaidState>();
    for (int i = 0; i < 4; ++i) raid->passphrase += kLetters[Roll(dice, kLetters.size())];
    raid->endsAt = now + kRaidSeconds;
    // The host has to be the first entrant, as DescribeEntrants, DescribeTopPlayers and
    // DescribePlate take entrants.front() for it.
    raid->entrants.AddNew()->rival = host;
    return raid;
}

RefList<SavedBattle> OpenRaids(Player& player) {
    RefList<SavedBattle> raids = kEmptyList;
    if (player.maxQuestId < Const::UnlockRaid) return raids;
    for (const auto& quest : Quests())
        for (const auto& stage : quest->stages)
            for (int number = 0; stage->type == Const::StageType::Raid && number < kRaidsPerStage; ++number) {
                const auto raid = HostedRaid(*stage, player.now / kOpeningPeriod, number);
                if (!HasEntered(player, raid->id)) raids.push_back(raid);
            }
    return raids;
}

int BossHpRatio(const SavedBattle& battle) {
    const auto boss = LeaderOf(battle.fight);
    // Rounds up, so that 1 hp of 5000 shows as 1 percent and 0 means the boss is down. The product
    // is made in 64 bits because hp times 100 may not fit an int.
    return static_cast<int>((std::int64_t{boss->hp} * 100 + boss->maxHp - 1) / boss->maxHp);
}

Player PlayerOf(const Player& player, const RaidEntrant& entrant) {
    return entrant.rival == RaidEntrant::kSelf ? player : Rival(entrant.rival);
}

Ref<R::EntrantList> DescribeEntrants(Player& player, const RaidState& raid) {
    const auto shown = MakeRef<R::EntrantList>(R::EntrantList{kEmptyList, raid.entrants.size(), RaidState::kCapacity});
    for (const auto& entrant : ByPoints(raid)) {
        const Player owner = PlayerOf(player, *entrant);
        auto costume = owner.Costume(owner.Deck(1)->deck.front());
        if (!costume) costume = owner.Costume(owner.costumes.front()->id);
        *shown->list.AddNew() = {.invitationId = owner.invitationId,
                                 .iconId = costume->costumeId,
                                 .rarity = static_cast<Const::Rarity>(costume->rarity),
                                 .element = static_cast<Const::Element>(costume->elementId),
                                 .optionRarity = costume->optionRarity,
                                 .rank = owner.Rank(),
                                 .name = owner.name,
                                 .isFriend = IsFriendOrAsked(player, entrant->rival),
                                 .isHost = entrant == raid.entrants.front(),
                                 .isSelf = entrant->rival == RaidEntrant::kSelf,
                                 .isExist = true,
                                 .totalPoint = entrant->points,
                                 .totalDamage = entrant->damage};
    }
    return shown;
}

Ref<R::BattleResult::Mvp> DescribeTopPlayers(const Player& player, const SavedBattle& battle) {
    using Mvp = R::BattleResult::Mvp;
    const auto describe = [&](const RaidEntrant& entrant) {
        const Player owner = PlayerOf(player, entrant);
        return MakeRef<Mvp::Player>(
            Mvp::Player{owner.partner, owner.Rank(), owner.name, entrant.points, entrant.damage});
    };
    const auto top = MakeRef<Mvp>(Mvp{.host = describe(*battle.raid->entrants.front())});
    // Until the raid is won, mvp and qmvp stay null. A lone entrant leaves qmvp null even after a
    // win.
    if (battle.outcome != Outcome::Won) return top;
    const auto ranked = ByPoints(*battle.raid);
    top->mvp = describe(*ranked[0]);
    if (ranked.size() > 1) top->qmvp = describe(*ranked[1]);
    return top;
}

// Lets the rivals strike in joining order, in one of two ways. With mayFell each aims at a random
// standing enemy, so at least one must stand on entry; without it about one in three hits the boss
// and nobody falls. Steps come back only for the blow that empties the enemy side, which also ends
// the round. Other blows are reported through shown.reload.
Steps OthersStrike(SavedBattle& battle, bool mayFell, R::Battle::Raid& shown, Dice& dice) {
    using Step = R::Battle::Action;
    const auto boss = LeaderOf(battle.fight);
    const bool lastWave = battle.wave + 1 == StageOf(battle).waves.size();
    for (const auto& entrant : battle.raid->entrants) {
        if (entrant->rival == RaidEntrant::kSelf || (!mayFell && Roll(dice, 3) != 0)) continue;
        const auto enemies = Standing(battle.fight, true);
        const auto target = mayFell ? enemies.at(Roll(dice, static_cast<int>(enemies.size()))) : boss;
        // Used as the number 1 below, so a spared target keeps 1 hp. Before the last wave this
        // covers the leader and the last enemy standing, so rivals cannot end the wave.
        const bool spared = !mayFell || (!lastWave && (target->IsLeader() || enemies.size() == 1));
        // A blow is 1.0 to 2.9 percent of the boss's full hp, whoever is hit. With maxHp 50000 and
        // a roll of 5 it is 750, but a spared target at 600 hp takes 599.
        const int damage = std::min(boss->maxHp * (10 + Roll(dice, 20)) / 1000, target->hp - spared);
        if (damage <= 0) continue;
        CreditRival(*battle.raid, *entrant, damage);
        const Steps steps = Wound(battle.fight, *target, damage);
        if (Standing(battle.fight, true).empty()) return steps;
        *shown.reload.AddNew() = {target->hp > 0 ? Step::Type::None : Step::Type::Dead, target->index, target->place,
                                  target->hp};
    }
    return kEmptyList;
}

// Brings an escort back once the leader stands alone; a lone enemy that is not the leader gets no
// help. The first escort in the fight's order is taken.
void Reinforce(Fight& fight, R::Battle::Raid& shown) {
    const auto escort = fight.fighters.Find([](const auto& one) { return one->IsEnemy() && !one->IsLeader(); });
    const auto standing = Standing(fight, true);
    if (!escort || standing.size() != 1 || !standing.front()->IsLeader()) return;
    Recall(*escort);
    *shown.reload.AddNew() = {R::Battle::Action::Type::Arrival, escort->index, escort->place, escort->hp};
}

// The player has to be an entrant by now. A blow without damage earns neither points nor cheer.
int Credit(RaidState& raid, int damage) {
    if (damage <= 0) return 0;
    raid.cheer = std::min(raid.cheer + kCheerPerBlow, kFullCheer);
    return Score(*EntrantOf(raid, RaidEntrant::kSelf), damage);
}

void CreditRival(RaidState& raid, RaidEntrant& entrant, int damage) {
    Score(entrant, damage);
    Note(raid, Format("{0}の攻撃！ {1:#,0}のダメージ", RivalName(entrant.rival), damage));
}

bool Cheer(SavedBattle& battle, const Player& player) {
    const auto party = Standing(battle.fight, false);
    // Checked before the gauge is emptied, so a cheer with nobody standing costs nothing.
    if (battle.raid->cheer < kFullCheer || party.empty()) return false;
    battle.raid->cheer = 0;
    for (const auto& member : party) Afflict(*member, kCheerBoost);
    Note(*battle.raid, Format("{0}の応援！ チームの攻撃力アップ", player.name));
    return true;
}

void CallForHelp(Player& player, RaidState& raid, bool all, bool friends, Dice& dice) {
    const auto ask = [&](std::int64_t& askedAt, int helpers, const List<int>& from) {
        if (!ResendText(askedAt, player.now).empty()) return;
        // The wait starts even if Recruit finds nobody to add. The two kinds of call have separate
        // times, passed by reference so that the new one is stored in the raid.
        askedAt = player.now;
        Recruit(raid, helpers, dice, from);
    };
    if (all) ask(raid.askedAllAt, kHelpersFromAll, Everybody());
    if (friends) ask(raid.askedFriendsAt, kHelpersFromFriends, FriendsOf(player));
}

void DescribeRaid(const Player& player, const RaidState& raid, R::Battle::Raid& shown) {
    shown.passphrase = raid.passphrase;
    shown.count = raid.entrants.size();
    shown.maxCount = RaidState::kCapacity;
    shown.seconds = static_cast<int>(std::max<std::int64_t>(raid.endsAt - player.now, 0));
    shown.cheer = raid.cheer;
    shown.logs = raid.logs;
    // An empty text means that no wait is left, so it doubles as the flag that the call may be
    // made again.
    const std::string all = ResendText(raid.askedAllAt, player.now),
                      friends = ResendText(raid.askedFriendsAt, player.now);
    shown.rescue =
        MakeRef<R::Battle::Raid::Rescue>(R::Battle::Raid::Rescue{all.empty(), friends.empty(), all, friends});
}

}  // namespace sandbox
