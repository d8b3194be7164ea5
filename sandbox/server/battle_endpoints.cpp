/*
 * Answers the client's battle requests: starting, joining or resuming a fight, playing turns,
 * continuing, retiring, and what only raids have, such as cheering. WithSession wraps the
 * handlers, checks the session, passes panel battles on and otherwise creates the reply's battle
 * for the handler to fill. A handler usually finds its SavedBattle by id, changes it and ends with
 * Report. The stored outcome tells whether a battle runs, while a wiped-out party is read from the
 * fighters, so such a battle keeps running until it is continued or retired.
 */
#include "data/deck_util.h"
#include "net/network_const.h"
#include "sandbox/server/battle.h"
#include "sandbox/server/game.h"
#include "sandbox/server/panel_battle.h"

namespace sandbox {
namespace {

using BattleBeginRequest::BattleType;
using Result = R::Battle::Result;
namespace ReturnCode = NetworkConst::ReturnCode;

// Having no partner is the only mark of the tutorial; once one is set, WithSession asks for a
// session and BeginStage makes no more tutorial battles.
bool InTutorial(const Player& player) { return player.partner == 0; }

/// The tutorial's fight comes before the first login, so a session is asked for only after the tutorial.
/// `ServePanel` answers for the panel battle, at the endpoints that it shares.
template <void (*Serve)(Call&), void (*ServePanel)(Call&) = nullptr>
void WithSession(Call& call) {
    if (!InTutorial(call.player) && !SameSecret(call.player.sessionId, call.Text("session_id")))
        throw Refusal(kNotLoggedIn, "接続の有効期限が切れました。\nもう一度ログインしてください。");
    // Stands before the reply's battle is created, so a panel handler starts without one.
    // Endpoints without a panel handler skip the question.
    if (auto* servePanel = ServePanel; servePanel && IsForPanelBattle(call)) return servePanel(call);
    call.reply.battle = MakeRef<R::Battle>();
    Serve(call);
}

// For a raid it also prepares the reply's raid part, so that a handler can write there before
// Report runs.
SavedBattle& BattleOf(Call& call) {
    SavedBattle& battle = FindBattle(call.player, call.Text("battle_id"));
    if (battle.raid) call.reply.battle->raid = MakeRef<R::Battle::Raid>();
    return battle;
}

// After this, both battle.raid and the reply's raid part are set, and the callers dereference them
// without a check.
SavedBattle& RaidOf(Call& call) {
    SavedBattle& battle = BattleOf(call);
    if (!battle.raid) throw Refusal(kRefused, "レイドバトルではありません。");
    return battle;
}

bool IsRunning(const SavedBattle& battle) { return battle.outcome == Outcome::Running; }
// The flag of Standing picks the side: false for the party, true for the enemies.
bool IsWipedOut(const SavedBattle& battle) { return Standing(battle.fight, false).empty(); }

/// Sends the battle as it stands, with `whileRunning` as the result unless it has ended.
void Report(Call& call, const SavedBattle& battle, Result whileRunning) {
    const StageRow& stage = StageOf(battle);
    R::Battle& shown = *call.reply.battle;
    shown.result = IsRunning(battle) ? whileRunning : battle.outcome == Outcome::Won ? Result::Win : Result::Lose;
    shown.battleId = battle.id;
    shown.next = Describe(battle.fight);
    // Waves are stored from 0 and shown from 1. A negative number of continues in the stage means
    // no limit, and the remaining count is then sent as 0; with 3 allowed and 1 used, 2 remain.
    shown.data = MakeRef<R::Battle::Data>(
        R::Battle::Data{.questName = FindQuest(battle.questId).name,
                        .stageName = stage.name,
                        .bgmName = Format("BGM{0:D3}", LeaderOf(battle.fight)->IsLeader() ? stage.bossBgm : stage.bgm),
                        .bgName = std::to_string(stage.background),
                        .isMulti = static_cast<bool>(battle.raid),
                        .waveTotal = stage.waves.size(),
                        .waveCount = battle.wave + 1,
                        .isCorridor = FindQuest(battle.questId).type == Const::QuestType::Corridor,
                        .items = DropCounts(battle),
                        .hasContinueLimit = stage.continues >= 0,
                        .remainingContinue = std::max(stage.continues - battle.continues, 0),
                        .isTutorial = battle.isTutorial,
                        .isTrial = battle.isTrial});
    if (!battle.raid) return;
    // A battle fresh from BeginStage or JoinRaid has not gone through BattleOf, so its raid part
    // is still to be made.
    if (!shown.raid) shown.raid = MakeRef<R::Battle::Raid>();
    DescribeRaid(call.player, *battle.raid, *shown.raid);
}

// Report uses this only while the battle runs; an outcome overrides it.
Result TurnResult(const SavedBattle& battle) { return IsWipedOut(battle) ? Result::Continue : Result::NextTurn; }

/// A card that shows the member as the stories do, if there is one.
int EverydayLook(const Fighter& member) {
    const int outfit = Master::Get().Member(member.id).defaultModelCostume;
    const auto card = Master::Get().costumes.Find([=](const auto& row) { return row->modelCostume == outfit; });
    return card ? card->id : member.look;
}

/// The party that the sortie confirmation showed: the team's groups, with a borrowed supporter in the fourth's place.
void Muster(Call& call, SavedBattle& battle) {
    battle.deckId = battle.isTutorial ? 1 : call.Int("deck_id");
    // SupporterCostume is given nothing but the battle, so the supporter's id and number must be
    // stored in it first.
    if (const auto id = call.Text("supporter_id"); RivalIndex(id) && !StageOf(battle).noSupporter)
        battle.supporterId = id;
    battle.supporterNo = call.Int("supporter_no");
    const auto supporter = SupporterCostume(battle);
    const auto& slots = call.player.Deck(battle.deckId)->deck;
    RefList<Fighter> party;
    for (int group = 0; group < DeckUtil::MainGroupCount; ++group) {
        const auto costume = supporter && group == DeckUtil::kSupporterGroup
                                 ? supporter
                                 : GroupFighter(call.player, DeckUtil::GroupSlots(slots, group));
        // The index is the party's size so far, so groups without a fighter leave no gap: with
        // only groups 0 and 2 filled, the members get 0 and 1.
        if (costume) party.push_back(MakeMember(party.size(), *costume));
    }
    if (party.empty()) throw Refusal(kRefused, "チームにメンバーがいません。");
    // The prologue's scenes surround this fight, so nobody changes for it.
    if (battle.isTutorial)
        for (const auto& member : party) member->look = EverydayLook(*member);
    // A raid being joined already has its enemies, and the party goes in front of them. For a new
    // stage, SpawnWave comes later.
    party.Append(battle.fight.fighters);
    battle.fight.fighters = party;
}

SavedBattle& BeginStage(Call& call) {
    Player& player = call.player;
    const auto battle = MakeRef<SavedBattle>();
    battle->questId = call.Int("quest_id");
    battle->stageId = call.Int("stage_id");
    const StageRow& stage = StageOf(*battle);
    if (stage.waves.empty()) throw Refusal(kRefused, "このステージにバトルはありません。");
    // Only stage 1 of quest 1 is the tutorial's fight; a player in the tutorial who asks for
    // another stage gets an ordinary battle and pays for it.
    battle->isTutorial = battle->fight.gentle = InTutorial(player) && stage.questId == 1 && stage.id == 1;
    // Outside quests of this type the wish for a trial is ignored and the normal entry applies.
    battle->isTrial = call.Int("trial") == 1 && FindQuest(stage.questId).type == Const::QuestType::Extream;
    if (stage.type == Const::StageType::Raid) battle->raid = NewRaid(RaidEntrant::kSelf, player.now, call.dice);

    // Unfinished battles are looked up separately for raids and other stages, so battle->raid must
    // be set by now. Standing before PayForEntry, a refusal here costs nothing.
    if (Unfinished(player, static_cast<bool>(battle->raid))) throw Refusal(kRefused, "中断しているバトルがあります。");
    if (!battle->isTutorial) PayForEntry(player, stage, battle->isTrial ? Entry::Trial : Entry::Begin);
    Muster(call, *battle);
    SpawnWave(*battle, call.dice);
    return Enter(player, battle);
}

void JoinRaid(Call& call) {
    const auto named = [id = call.Text("battle_id")](const auto& battle) { return battle->id == id; };
    const auto battle = OpenRaids(call.player).Find(named);
    if (!battle) {
        // A raid that is not open but already among the player's battles, as after a repeated
        // request, is reported as it stands, without a second payment.
        const auto joined = BattlesOf(call.player).Find(named);
        if (joined) return Report(call, *joined, TurnResult(*joined));
        call.reply.battle->result = Result::ErrorBattleFinished;
        return;
    }
    // Like a finished battle, a full raid is answered by a result instead of a Refusal, and
    // without Report.
    if (battle->raid->IsFull()) {
        call.reply.battle->result = Result::ErrorOverCapacity;
        return;
    }
    PayForEntry(call.player, StageOf(*battle), Entry::Join);
    Muster(call, *battle);
    battle->raid->entrants.AddNew();
    // Whoever joins gets a head start of half a gauge over the enemies. The gauges must be set
    // before RunGauges works on them.
    for (const auto& fighter : battle->fight.fighters)
        fighter->gauge = fighter->IsEnemy() ? 0 : Fighter::kFullGauge / 2;
    RunGauges(battle->fight);
    Report(call, Enter(call.player, battle), Result::NextTurn);
}

void Begin(Call& call) {
    const auto type = static_cast<BattleType>(call.Int("type"));
    if (type == BattleType::Rescue) return JoinRaid(call);
    // The cast accepts any number, and whatever passed here would be treated as Resume below.
    if (type != BattleType::Begin && type != BattleType::Resume)
        throw Refusal(kRefused, "そのバトルは始められません。");
    const SavedBattle& battle = type == BattleType::Begin ? BeginStage(call) : BattleOf(call);
    call.reply.battle->actions = OpeningSteps(battle.fight);
    Report(call, battle, TurnResult(battle));
}
const Endpoint begin{"/battleBegin", WithSession<Begin, BeginPanelBattle>, Endpoint::Needs::Account};

// Sums the numbers that fly up over enemies. It relies on the order of FlyTextType, where the
// types before Heal are damage: 300 and 200 with a heal of 150 make 500.
int DamageToEnemies(const Steps& steps) {
    using orsol::battle2::FlyTextType;
    int damage = 0;
    for (const auto& step : steps)
        for (const auto& target : step->targets)
            if (target->index >= Fighter::kFirstEnemy && target->flyText && target->flyText->type < FlyTextType::Heal)
                damage += target->flyText->value;
    return damage;
}

void Act(Call& call) {
    SavedBattle& battle = BattleOf(call);
    if (!IsRunning(battle) || IsWipedOut(battle)) return Report(call, battle, Result::Continue);
    R::Battle& shown = *call.reply.battle;
    // One request plays one fighter's turn, an enemy's too. The client must name the fighter that
    // is next, so a repeated or late request is refused instead of playing another turn.
    const auto actor = FighterAt(battle.fight, TurnOrder(battle.fight, 1).at(0));
    if (actor->index != call.Int("index")) throw Refusal(kRefused, "行動の順番が違います。");
    const int slot = call.Int("skill_index");
    if (!actor->IsEnemy() && !CanUse(*actor, slot))
        throw Refusal(ReturnCode::CODE_BATTLE_CANT_USE_SKILL, "そのスキルはまだ使えません。");

    // Comes after the refusals above, so a refused request leaves the raid as it was.
    if (battle.raid) OthersStrike(battle, false, *shown.raid, call.dice);
    shown.actions = PlayTurn(battle.fight, slot, call.Int("target_index"), call.dice);
    // Points come from this turn's steps alone; the strikes of the other entrants are not in them.
    if (battle.raid && !actor->IsEnemy()) shown.raid->addPoint = Credit(*battle.raid, DamageToEnemies(shown.actions));

    if (!Standing(battle.fight, true).empty()) return Report(call, battle, TurnResult(battle));
    // With 3 waves the last is wave 2, as 2 + 1 == 3. Finish must precede Report, which would
    // otherwise send NextWave instead of Win.
    if (battle.wave + 1 == StageOf(battle).waves.size()) Finish(battle, Outcome::Won, call.player.now);
    // Reports the beaten wave before the next one replaces it; the new enemies are first described
    // in the reply to a later request.
    Report(call, battle, Result::NextWave);
    if (!IsRunning(battle)) return;
    ++battle.wave;
    SpawnWave(battle, call.dice);
}
const Endpoint action{"/battleAction", WithSession<Act>, Endpoint::Needs::Account};

void Continue(Call& call) {
    SavedBattle& battle = BattleOf(call);
    // Payment is taken only while the party is down, so a repeated request finds it revived and
    // just gets the state.
    if (IsRunning(battle) && IsWipedOut(battle)) {
        PayForContinue(call.player, StageOf(battle), battle.continues);
        call.reply.battle->actions = ReviveParty(battle.fight);
    }
    Report(call, battle, Result::NextTurn);
}
const Endpoint continuation{"/battleContinue", WithSession<Continue, ContinuePanelBattle>};

void Retire(Call& call) {
    SavedBattle& battle = BattleOf(call);
    if (battle.outcome == Outcome::Won)
        throw Refusal(ReturnCode::CODE_BATTLE_ALREADY_CLEARED, "このバトルはすでに終了しています。");
    // A battle already lost passes without being finished again, so its result can still be marked
    // as taken below.
    if (IsRunning(battle)) Finish(battle, Outcome::Lost, call.player.now);
    // From a quest screen no result follows.
    if (call.Int("in_battle") == 0) battle.resultTaken = true;
    Report(call, battle, Result::Lose);
}
const Endpoint retire{"/battleRetire", WithSession<Retire, RetirePanelBattle>};

void Reload(Call& call) {
    SavedBattle& battle = RaidOf(call);
    if (IsRunning(battle)) {
        Reinforce(battle.fight, *call.reply.battle->raid);
        call.reply.battle->actions = OthersStrike(battle, true, *call.reply.battle->raid, call.dice);
        // The other entrants may beat the last enemy without a turn of the player's, so the win is
        // recorded here too.
        if (Standing(battle.fight, true).empty()) Finish(battle, Outcome::Won, call.player.now);
    }
    Report(call, battle, Result::None);
}
const Endpoint reload{"/battleReload", WithSession<Reload>};

void SendCheer(Call& call) {
    SavedBattle& battle = RaidOf(call);
    // Once the raid has ended, Cheer is not called and the client is told false.
    call.reply.battle->raid->cheered = IsRunning(battle) && Cheer(battle, call.player);
    Report(call, battle, Result::None);
}
const Endpoint cheer{"/battleCheer", WithSession<SendCheer>};

void Rescue(Call& call) {
    SavedBattle& battle = RaidOf(call);
    if (IsRunning(battle))
        CallForHelp(call.player, *battle.raid, call.Int("is_all") != 0, call.Int("is_friend") != 0, call.dice);
    Report(call, battle, Result::None);
}
const Endpoint rescue{"/battleRescue", WithSession<Rescue, RescuePanelBattle>};

void ListEntrants(Call& call) {
    const SavedBattle& battle = RaidOf(call);
    // The fields are set by position, so these five must keep the order in which the entrant type
    // declares them.
    for (const auto& entrant : DescribeEntrants(call.player, *battle.raid)->list.Copy())
        *call.reply.battle->raid->entrant.AddNew() = {entrant->rank, entrant->name, entrant->isSelf,
                                                      entrant->totalPoint, entrant->isExist};
    Report(call, battle, Result::None);
}
const Endpoint entrantList{"/battleEntrantList", WithSession<ListEntrants, ListPanelEntrants>};

}  // namespace
}  // namespace sandbox
