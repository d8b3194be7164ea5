/*
 * Fights the encounters of a map run, from the first wave to a win or a loss. `BeginPanelBattle`
 * starts a battle or resumes one; after that each command goes through `Play`, which runs one
 * turn, lets `Settle` carry the result over to the `MapRun`, and replies. The player's state holds
 * the latest battle, while the run holds the teams, their wounds and the drops, and the two are
 * tied by the battle's id. `pending` tells what the battle waits for: until a change of team or a
 * continue clears it, commands only report the state, except that a refresh also plays while a
 * continue is awaited.
 */
#include "sandbox/server/panel_battle.h"

#include "net/network_const.h"
#include "sandbox/server/deeds.h"

namespace sandbox {
namespace {

using BattleBeginRequest::BattleType;
using Result = R::BattleCommand::End::Result;
namespace ReturnCode = NetworkConst::ReturnCode;

// Set before the number of each battle, as in "map-5", so that `IsForPanelBattle` can tell from
// the id alone whose call it is.
constexpr std::string_view kIdPrefix = "map-";

// clang-format off
struct PanelBook {
    // The battle stays here after its end, so that a late request can still be told how it ended.
    // `lastId` only goes up, so the id of an earlier battle never fits a later one.
    static constexpr const char* kTopic = "panel_battle";
    RECORD_FIELDS(
        (int, lastId, "last_id")
        (Ref<PanelBattle>, battle, "battle")
    )
};
// clang-format on

bool IsRunning(const PanelBattle& battle) { return battle.outcome == Outcome::Running; }

bool HasBoss(const PanelFight& fight) {
    return std::ranges::any_of(fight.enemies, [](const auto& enemy) { return enemy->row->boss; });
}

// The run is gone afterwards, or one that was set aside has taken its place. So the code that
// needs the run checks `IsRunning` first.
void Lose(Player& player, PanelBattle& battle) {
    battle.outcome = Outcome::Lost;
    EndRun(player);
}

/// The battle that the request names, unless it has been won.
PanelBattle& BattleOf(Call& call) {
    // A lost battle is let through on purpose: the commands answer it with the loss instead of an
    // error.
    PanelBattle& battle = FindPanelBattle(call.player, call.Text("battle_id"));
    if (battle.outcome == Outcome::Won)
        throw Refusal(ReturnCode::CODE_BATTLE_ALREADY_CLEARED, "このバトルはすでに終了しています。");
    return battle;
}

PanelBattle& RaidOf(Call& call) {
    PanelBattle& battle = BattleOf(call);
    Require(battle.raid, "レイドバトルではありません。");
    return battle;
}

void ReportRaid(Call& call, PanelBattle& battle, int points = 0) {
    if (!battle.raid) return;
    R::Battle::Raid raid;
    DescribeRaid(call.player, *battle.raid, raid);
    const auto& asked = *raid.rescue;
    const R::BattleRescue rescue{asked.sendableAll, asked.sendableFriend, asked.resendAll, asked.resendFriend};
    call.reply.battleRaid = MakeRef<R::BattleRaid>(R::BattleRaid{
        raid.count, raid.maxCount, raid.seconds, MakeRef<R::BattleRescue>(rescue), points, raid.logs.Copy()});
    // Each log is told once. Whatever adds logs must therefore happen before the report, and a
    // reply should report only once.
    battle.raid->logs.clear();
}

/// The battle as it stands. Of one that has ended, only that is told.
Ref<R::BattleCommand::End> DescribeEnd(Player& player, const PanelBattle& battle) {
    const auto end = MakeRef<R::BattleCommand::End>();
    end->rushGauge = battle.fight.rushGauge;
    end->result = IsRunning(battle) ? battle.pending : Result::Lose;
    // Must come before `RequireRun`, since a lost battle no longer has its run.
    if (!IsRunning(battle)) return end;
    const MapRun& run = RequireRun(player);
    end->members = DescribeMembers(battle.fight, *run.teams.at(run.teamIndex), player.now);
    end->enemies = DescribeEnemies(battle.fight, player.now);
    end->dropItems = DropCounts(run);
    // Not always the team in the fight: once that has fallen, this is the first that still stands.
    end->currentTeamIndex = NextTeam(run);
    end->currentWaveIndex = battle.wave;
    // The teams and waves are only sent when the battle waits for something. They need the
    // encounter to be still pending, also for a win, so `Play` calls `WinEncounter` only after
    // this.
    if (end->result == Result::None) return end;
    end->teams = DescribeTeams(run);
    end->waves = DescribeWaves(*PendingEncounter(run));
    return end;
}

void ReportState(Call& call, PanelBattle& battle) {
    call.reply.battleCommand = MakeRef<R::BattleCommand>(R::BattleCommand{.end = DescribeEnd(call.player, battle)});
    ReportRaid(call, battle);
}

void RequireStanding(const MapRun& run, int team) {
    // The range is tested first, as the index comes straight from the request.
    Require(team >= 0 && team < run.teams.size() && IsStanding(*run.teams[team]), "そのチームは出撃できません。");
}

PanelBattle& StartEncounter(Call& call) {
    MapRun& run = RequireRun(call.player);
    const auto encounter = PendingEncounter(run);
    Require(encounter && encounter->id == call.Int("wave_group_id") && run.board == call.Int("wave_group_no"),
            "そのバトルは始められません。");
    // A battle that was broken off has to be resumed by its id; starting another would overwrite
    // it in the book.
    Require(run.battleId.empty(), "中断しているバトルがあります。");
    RequireStanding(run, call.Int("team_index"));

    auto& book = call.player.State<PanelBook>();
    run.teamIndex = call.Int("team_index");
    // This ties the run to the battle. `LatestPanelBattle` takes a battle for lost as soon as the
    // run names another id or none.
    run.battleId = Format("{0}{1}", kIdPrefix, ++book.lastId);
    PanelBattle& battle = *(book.battle = MakeRef<PanelBattle>(PanelBattle{run.battleId, run.questId, run.stageId}));
    if (encounter->raid) battle.raid = NewRaid(RaidEntrant::kSelf, call.player.now, call.dice);
    FieldTeam(battle.fight, *run.teams[run.teamIndex]);
    FieldEnemies(battle.fight, encounter->waves.front(), run);
    return battle;
}

/// Carries the turn's wounds and drops over to the run, and finds what the battle waits for now.
void Settle(MapRun& run, PanelBattle& battle, const PanelTurn& turn) {
    for (const auto& member : battle.fight.members) {
        // Goes by the slot and not by the place in the fight's list, since a team can have empty
        // slots.
        run.teams.at(run.teamIndex)->members.at(member->slot)->hp = member->hp;
        // Once set it stays set, even when a continue heals everyone.
        run.anyFell |= member->hp == 0;
    }
    run.drops.Append(turn.drops);
    // The enemies are looked at first, so a turn that fells both sides still clears the wave.
    if (!AnyStands(battle.fight.enemies)) {
        // With three waves, clearing wave 0 or 1 moves on to the next, while clearing wave 2 wins.
        // The index then stays at 2, so it remains valid for the encounter.
        const bool isLast = battle.wave + 1 == PendingEncounter(run)->waves.size();
        battle.pending = isLast ? Result::Win : Result::NextWave;
        battle.wave += !isLast;
    } else if (!AnyStands(battle.fight.members)) {
        battle.pending = IsStanding(*run.teams[NextTeam(run)]) ? Result::NextTeam : Result::Continue;
    }
}

/// Plays a command, unless the battle has ended or waits for something else: then the reply only says so.
void Play(Call& call, PanelBattle& battle, const std::function<void(PanelTurn&)>& command, bool alsoWhileDown = false) {
    // `Reload` alone passes `alsoWhileDown`: in a raid the others can go on striking while all of
    // the player's teams are down.
    const bool mayPlay = battle.pending == Result::None || (alsoWhileDown && battle.pending == Result::Continue);
    if (!IsRunning(battle) || !mayPlay) return ReportState(call, battle);
    MapRun& run = RequireRun(call.player);
    // Taken before the turn, which changes the enemies.
    const auto begin = MakeRef<R::BattleCommand::Begin>(
        R::BattleCommand::Begin{.turn = battle.fight.turn, .enemies = DescribeEnemies(battle.fight, call.player.now)});
    PanelTurn turn(battle.fight, call.player.now, call.dice);
    // A command that refuses throws from here, so `Settle` is not reached and the run keeps its
    // wounds and drops as they were.
    command(turn);
    Settle(run, battle, turn);
    // Described after `Settle` but before the next wave is fielded, so the reply still shows the
    // enemies that this turn struck.
    call.reply.battleCommand =
        MakeRef<R::BattleCommand>(R::BattleCommand{begin, turn.events, DescribeEnd(call.player, battle)});
    ReportRaid(call, battle, battle.raid ? Credit(*battle.raid, turn.damageDealt) : 0);

    // `Settle` has already moved `wave` on, so this fields the new wave. The battle still waits
    // until `ChangeTeam` clears `pending`.
    if (battle.pending == Result::NextWave) FieldEnemies(battle.fight, PendingEncounter(run)->waves[battle.wave], run);
    if (battle.pending != Result::Win) return;
    battle.outcome = Outcome::Won;
    CountDeed(call.player, Deed::WinBattle);
    if (battle.raid) CountDeed(call.player, Deed::WinRaid);
    WinEncounter(run);
}

/// Each of the others strikes now and then beside the player's attacks, and always when the player refreshes.
void OthersStrike(PanelBattle& battle, PanelTurn& turn, bool refreshing, Dice& dice) {
    if (!battle.raid) return;
    for (const auto& entrant : battle.raid->entrants) {
        // Beside an attack, an entrant strikes only on a roll of 0. A refresh does not roll at
        // all.
        if (entrant->rival == RaidEntrant::kSelf || (!refreshing && Roll(dice, 3) != 0)) continue;
        if (const int damage = turn.StrikeFromOutside(refreshing)) CreditRival(*battle.raid, *entrant, damage);
    }
}

void Attack(Call& call) {
    PanelBattle& battle = BattleOf(call);
    Play(call, battle, [&](PanelTurn& turn) {
        // The others go first, so the player's attack meets the enemies as those strikes have left
        // them.
        OthersStrike(battle, turn, false, call.dice);
        turn.Attack(call.Int("target_index"));
    });
}
const Endpoint attack{"/battleCommandAttack", Attack};

void UseSkill(Call& call) {
    Play(call, BattleOf(call), [&](PanelTurn& turn) {
        if (!turn.UseSkill(call.Int("member_index"), call.Int("skill_index"), call.Int("target_index")))
            throw Refusal(ReturnCode::CODE_BATTLE_CANT_USE_SKILL, "そのスキルはまだ使えません。");
    });
}
const Endpoint useSkill{"/battleCommandUseSkill", UseSkill};

void Rush(Call& call) {
    Play(call, BattleOf(call), [](PanelTurn& turn) {
        if (!turn.Rush()) throw Refusal(ReturnCode::CODE_BATTLE_CANT_USE_RUSH, "ゼルスバーストはまだ使えません。");
    });
}
const Endpoint rush{"/battleCommandRush", Rush};

void Reload(Call& call) {
    PanelBattle& battle = BattleOf(call);
    Play(
        call, battle, [&](PanelTurn& turn) { OthersStrike(battle, turn, true, call.dice); }, true);
}
const Endpoint reload{"/battleCommandReload", Reload};

void ChangeTeam(Call& call) {
    PanelBattle& battle = BattleOf(call);
    // The resume that follows tells of the loss.
    if (!IsRunning(battle)) return;
    MapRun& run = RequireRun(call.player);
    const int team = call.Int("team_index");
    Require(battle.pending == Result::NextWave || battle.pending == Result::NextTeam, "今はチームを変更できません。");
    RequireStanding(run, team);
    // `std::exchange` stores the new team and returns the old one for the comparison. A team that
    // stays on is not fielded again and keeps its state in the fight.
    if (team != std::exchange(run.teamIndex, team)) FieldTeam(battle.fight, *run.teams[team]);
    battle.pending = Result::None;
}
const Endpoint changeTeam{"/battleTeamChange", ChangeTeam};

}  // namespace

Ref<PanelBattle> LatestPanelBattle(Player& player) {
    const auto battle = player.State<PanelBook>().battle;
    if (!battle || battle->outcome == Outcome::Won) return battle;
    const auto run = RunOf(player);
    // Judged anew at each look. A run that ends elsewhere thus loses its battle without touching
    // the book, and a run that is brought back after being set aside has its battle running again.
    battle->outcome = run && run->battleId == battle->id ? Outcome::Running : Outcome::Lost;
    // No timer ends a raid: the first look at or after `endsAt` does, and it ends the run as well.
    if (IsRunning(*battle) && battle->raid && player.now >= battle->raid->endsAt) Lose(player, *battle);
    ExpireConditions(battle->fight, player.now);
    return battle;
}

// The book must hold a battle when this is called. It is read directly, because
// `LatestPanelBattle` would ask for the run and might end it. A battle at wave 2 does not fit an
// encounter that has only two waves, 0 and 1.
bool IsBattleIntact(Player& player, const EncounterRow& encounter) {
    const auto battle = player.State<PanelBook>().battle;
    return battle->wave < encounter.waves.size() && IsIntact(battle->fight);
}

PanelBattle& FindPanelBattle(Player& player, std::string_view battleId) {
    const auto battle = LatestPanelBattle(player);
    // Only the latest battle can be found, so the id of an earlier one is refused.
    Require(battle && battle->id == battleId, "そのバトルは見つかりません。");
    return *battle;
}

bool IsForPanelBattle(const Call& call) {
    return !call.params["wave_group_id"].IsNull() || call.Text("battle_id").starts_with(kIdPrefix);
}

void BeginPanelBattle(Call& call) {
    using Begin = R::BattleBegin;
    const bool isFirst = BattleType(call.Int("type")) == BattleType::MapBegin;
    PanelBattle& battle = isFirst ? StartEncounter(call) : FindPanelBattle(call.player, call.Text("battle_id"));
    Begin& shown = *(call.reply.battleBegin = MakeRef<Begin>(Begin{.battleId = battle.id}));
    // A battle that has ended is answered with its id and status alone, since the rest would need
    // the run.
    if (!IsRunning(battle)) {
        shown.status = battle.outcome == Outcome::Won ? Begin::Status::Win : Begin::Status::Lose;
        return;
    }
    const MapRun& run = RequireRun(call.player);
    const StageRow& stage = StageOf(run);
    const auto state = DescribeEnd(call.player, battle);
    // While a choice is pending, the boss is shown without its entrance, and the state goes along
    // as `continued`.
    const bool waits = battle.pending != Result::None, hasBoss = HasBoss(battle.fight);
    // Replaces the whole record, so the id is given again. `waveCount` is counted from 1, so wave
    // 1 is shown as 2. A negative `continues` of the stage means no limit; with 3 allowed and 1
    // used, 2 remain.
    shown = {.battleId = battle.id,
             .questName = FindQuest(run.questId).name,
             .stageName = stage.name,
             .bgmName = Format("BGM{0:D3}", hasBoss ? stage.bossBgm : stage.bgm),
             .bgName = std::to_string(BoardOf(run).background),
             .isMulti = static_cast<bool>(battle.raid),
             .teamIndex = run.teamIndex,
             .waveTotal = PendingEncounter(run)->waves.size(),
             .waveCount = battle.wave + 1,
             .rushGauge = state->rushGauge,
             .isFirst = isFirst,
             .bossType = hasBoss && !waits ? Begin::BossType::WithEffect : Begin::BossType::None,
             .members = state->members,
             .enemies = state->enemies,
             .dropItems = state->dropItems,
             .teamCount = TeamCount(run),
             .hasContinueLimit = stage.continues >= 0,
             .remainingContinueCount = std::max(stage.continues - run.continues, 0),
             .continued = waits ? state : nullptr,
             .passphrase = battle.raid ? battle.raid->passphrase : ""};
    ReportRaid(call, battle);
}

void ContinuePanelBattle(Call& call) {
    PanelBattle& battle = BattleOf(call);
    // Only a battle that waits for a continue is charged, so a repeated request pays nothing and
    // just gets the state.
    if (IsRunning(battle) && battle.pending == Result::Continue) {
        MapRun& run = RequireRun(call.player);
        PayForContinue(call.player, StageOf(run), run.continues);
        for (const auto& team : run.teams)
            for (const auto& member : team->members)
                if (member) member->hp = member->costume->hp;
        // The fight holds its own `hp` values. Without fielding the team again, the next `Settle`
        // would write the old zeros over the healed members. It also lets the player choose this
        // same team, which `ChangeTeam` would not field anew.
        FieldTeam(battle.fight, *run.teams[run.teamIndex]);
        battle.pending = TeamCount(run) > 1 ? Result::NextTeam : Result::None;
    }
    // With nothing to choose, the client resumes at once.
    if (!IsRunning(battle) || battle.pending != Result::None) ReportState(call, battle);
}

void RetirePanelBattle(Call& call) {
    // A battle that is already lost is left alone: ending the run a second time could hit another
    // one that has been brought back since.
    if (PanelBattle& battle = BattleOf(call); IsRunning(battle)) Lose(call.player, battle);
}

void RescuePanelBattle(Call& call) {
    PanelBattle& battle = RaidOf(call);
    // Once the raid is lost no more help is called, but the reply still reports it.
    if (IsRunning(battle))
        CallForHelp(call.player, *battle.raid, call.Int("is_all") != 0, call.Int("is_friend") != 0, call.dice);
    ReportRaid(call, battle);
}

void ListPanelEntrants(Call& call) {
    PanelBattle& battle = RaidOf(call);
    const auto entrants = DescribeEntrants(call.player, *battle.raid);
    call.reply.battleEntrant = MakeRef<R::BattleEntrantList>(R::BattleEntrantList{entrants->count, entrants->capacity});
    for (const auto& one : entrants->list)
        *call.reply.battleEntrant->list.AddNew() = {one->rank, one->name, one->isSelf, one->totalPoint, one->isExist};
    ReportRaid(call, battle);
}

}  // namespace sandbox
