/*
 * Answers the requests to begin, move through and retire from a map. Begin starts or takes up the
 * player's MapRun and sends the board with its party. Move replays the client's steps on that same
 * run, and the battle, warp or goal at their end decides the reply. A battle stays pending and
 * blocks further moves until its cell is finished; the goal judges the achievements, pays the
 * rewards and ends the run. Achievements are kept in MapProgress, apart from the run, so they
 * outlast it.
 */
#include "sandbox/server/map_endpoints.h"

#include "sandbox/server/endpoint.h"
#include "sandbox/server/map_run.h"
#include "sandbox/server/results.h"

namespace sandbox {
namespace {

using Result = R::MapMove::Result;

// clang-format off
struct MapProgress {
    static constexpr const char* kTopic = "map_progress";
    RECORD_FIELDS(
        (List<std::string>, achieved, "achieved", kEmptyList)
    )
};
// clang-format on

std::string KeyOf(const StageRow& stage, AchievementType type) {
    // Quest 12, stage 3 and type 4 give "12-3-4". These keys are the player's kept progress, so a
    // change of the format or of the type values would lose what was achieved.
    return Format("{0}-{1}-{2}", stage.questId, stage.id, int(type));
}

bool HasAchieved(Player& player, const StageRow& stage, AchievementType type) {
    return player.State<MapProgress>().achieved.contains(KeyOf(stage, type));
}

bool NeedsServer(CellType type) {
    using enum CellType;
    return type == Goal || type == Warp || type == BossBattle || type == FixedBattle || type == RandomBattle;
}

void ChangeHealth(MapRun& run, const CellRow& cell) {
    for (const auto& team : run.teams)
        for (const auto& member : team->members) {
            // Empty slots are null. A fallen member stays down except on a HighHealing cell, which
            // brings it back.
            if (!member || (member->hp == 0 && cell.type != CellType::HighHealing)) continue;
            const int change = cell.type == CellType::Damaging ? -cell.health : cell.health;
            // Damage leaves at least 1 HP and healing stops at the costume's own: 30 HP less 50
            // gives 1, and 90 of 100 plus 50 gives 100.
            member->hp = std::clamp(member->hp + change, 1, member->costume->hp);
        }
}

/// Plays the steps as the client has. The last, and no other, must enter a cell that needs the server.
CellType Replay(MapRun& run, const std::vector<int>& steps) {
    const Refusal impossible(kRefused, "その場所には移動できません。");
    for (std::size_t taken = 0; taken < steps.size(); ++taken) {
        const auto place = Step(BoardOf(run), {run.row, run.col}, MapMoveRequest::MoveType(steps[taken]));
        if (!place) throw impossible;
        run.row = place->row;
        run.col = place->col;
        // A finished cell is plain ground, even if it was a battle, so its reward and health count
        // once and it can't end the steps.
        if (IsFinished(run, run.board, *place)) continue;
        const CellRow& cell = *CellAt(MapOf(run), BoardOf(run), *place);
        if (NeedsServer(cell.type)) {
            if (taken + 1 < steps.size()) throw impossible;
            return cell.type;
        }
        if (cell.reward) run.drops.push_back(MakeRef<RewardRow>(*cell.reward));
        if (cell.health != 0) ChangeHealth(run, cell);
        FinishCell(run);
    }
    // Reached with no steps at all, or when the last one ends on a cell that doesn't need the
    // server.
    throw impossible;
}

void Warp(MapRun& run) {
    // FinishCell goes by the run's current board and place, so the warp has to be finished before
    // they change.
    FinishCell(run);
    ++run.board;
    const Place start = StartOf(MapOf(run), BoardOf(run));
    run.row = start.row;
    run.col = start.col;
    FinishCell(run);
}

/// Whether the run has been on every cell that matches, on all boards.
bool HasVisitedAll(const MapRun& run, bool (*matches)(CellType)) {
    const MapRow& map = MapOf(run);
    for (int board = 0; board < map.boards.size(); ++board)
        for (const Place place : PlacesOf(*map.boards[board]))
            if (matches(CellAt(map, *map.boards[board], place)->type) && !IsFinished(run, board, place)) return false;
    return true;
}

bool Meets(const MapRun& run, AchievementType type) {
    switch (type) {
        case AchievementType::AllReward:
            return HasVisitedAll(
                run, [](CellType cell) { return cell == CellType::Reward || cell == CellType::SpecialReward; });
        case AchievementType::AllOpened:
            return HasVisitedAll(run, [](CellType) { return true; });
        case AchievementType::NoDead:
            // Goes by the flag, not by the HP, so healing a fallen member doesn't win this back.
            return !run.anyFell;
        case AchievementType::NoContinue:
            return run.continues == 0;
        default:
            return true;
    }
}

/// Its plate as it was before the run. If this run wins it, it is recorded and its reward joins `prizes`.
Ref<Result::Achievement> Judge(Player& player, const StageRow& stage, const AchievementRow& row, bool met,
                               RefList<RewardRow>& prizes) {
    const auto reward = DescribeResultReward(*row.reward);
    const auto plate = MakeRef<Result::Achievement>();
    *plate = {.type = row.type,
              .name = row.name,
              .cleared = HasAchieved(player, stage, row.type),
              .icon = MakeRef<Result::Achievement::Icon>(
                  Result::Achievement::Icon{row.reward->type, row.reward->id, reward->rarity, row.reward->count})};
    // `cleared` was read before the key is added, so the plate shows the old state and `reward`
    // marks a win of this run. Once recorded, an achievement pays nothing more.
    if (met && !plate->cleared) {
        player.State<MapProgress>().achieved.push_back(KeyOf(stage, row.type));
        prizes.push_back(row.reward);
        plate->reward = reward;
    }
    return plate;
}

Ref<Result> ReachGoal(Player& player, MapRun& run) {
    const StageRow& stage = StageOf(run);
    // Comes before the judging, because AllOpened counts the goal's own cell too.
    FinishCell(run);
    const auto result = MakeRef<Result>();
    RefList<RewardRow> prizes;
    bool complete = true;
    for (const auto& row : MapOf(run).achievements) {
        result->mapRewards.push_back(Judge(player, stage, *row, Meets(run, row->type), prizes));
        // Asked after Judge, so it counts what this run has just won along with earlier runs: two
        // achievements from before and the third now make the map complete.
        complete = complete && HasAchieved(player, stage, row->type);
    }
    const AchievementRow completion{AchievementType::Complete, "コンプリート", stage.firstClear};
    result->mapComplete = Judge(player, stage, completion, complete, prizes);

    const auto paid = PayMapClear(player, run, prizes);
    result->questName = paid->questName;
    result->stageName = paid->stageName;
    result->getExp = paid->getExp;
    // The gold is expected as the last of the drop items, so their order in PayMapClear matters
    // here.
    result->getGold = paid->dropItems.back();
    result->before = paid->before;
    result->after = paid->after;
    result->rewards = paid->rewards;
    result->firstQuestClear = paid->firstQuestClear;
    result->eventItems = paid->eventItems;
    result->eventPoint = paid->eventPoint;
    result->getNewCharacters = paid->getNewCharacters;
    result->getNewCostumes = paid->getNewCostumes;
    result->rankUpRewards = paid->rankUpRewards;
    result->supporter = paid->supporter;
    result->redirect = paid->redirect;
    return result;
}

/// The move onto the token's cell, with its encounter if that has yet to be won.
Ref<R::MapMove> DescribeMove(const MapRun& run, CellType entered) {
    const auto move = MakeRef<R::MapMove>(R::MapMove{.type = entered, .timing = run.timing});
    if (const auto encounter = PendingEncounter(run))
        *(move->battle = MakeRef<R::MapMove::Battle>()) = {.teamIndex = NextTeam(run),
                                                           .teams = DescribeTeams(run),
                                                           .waves = DescribeWaves(*encounter),
                                                           .teamCount = TeamCount(run),
                                                           .waveGroupId = encounter->id,
                                                           .waveGroupNo = run.board};
    return move;
}

void DescribeParty(const MapRun& run, R& reply) {
    reply.mapDropItems = MakeRef<R::MapDropItems>(R::MapDropItems{DropCounts(run)});
    reply.mapTeams = MakeRef<R::MapTeams>(R::MapTeams{DescribeTeams(run), TeamCount(run)});
}

int LeaderId(const MapRun& run) {
    for (const auto& team : run.teams)
        for (const auto& member : team->members)
            if (member) return member->costume->charaId;
    return 0;
}

void Begin(Call& call) {
    // Any other type resumes: RequireRun refuses if there is no run, and the quest, stage and deck
    // of the request are not read.
    const bool isFirst = call.Int("type") == int(MapBeginRequest::RootType::Begin);
    const std::string supporterId = call.Text("supporter_id");
    const MapRun& run = isFirst ? BeginRun(call.player, FindStage(call.Int("quest_id"), call.Int("stage_id")),
                                           call.Int("deck_id"), supporterId)
                                : RequireRun(call.player);
    const MapRow& map = MapOf(run);
    const BoardRow& board = BoardOf(run);
    const Place token{run.row, run.col};
    const auto shown = call.reply.mapBegin = MakeRef<R::MapBegin>();
    *shown = {.characterId = LeaderId(run),
              .currentRow = run.row,
              .currentCol = run.col,
              .bgName = std::to_string(board.background),
              .bgmName = "BGM008",
              .battleId = run.battleId.empty() ? "0" : run.battleId,
              .isFirst = isFirst,
              .timing = run.timing};
    for (const Place place : PlacesOf(board)) {
        const auto cell = DescribeCell(map, board, place);
        cell->isFinished = IsFinished(run, run.board, place);
        // A battle cell under the token that has yet to be won is thus open but not finished.
        cell->isOpened = cell->isActivated = cell->isFinished || place == token;
        shown->cells.push_back(cell);
    }
    // Covers the encounters of the whole map, not just those of the current board.
    for (const auto& encounter : EncountersToMeet(map)) shown->infos.Append(DescribeWaves(*encounter));
    // Lets a client that comes back meet the battle it left. A run just begun has none, as its
    // start cell is finished.
    if (PendingEncounter(run)) call.reply.mapMove = DescribeMove(run, CellAt(map, board, token)->type);
    DescribeParty(run, call.reply);
}
const Endpoint begin{"/mapBegin", Begin};

void Move(Call& call) {
    MapRun& run = RequireRun(call.player);
    if (PendingEncounter(run) || call.Int("row") != run.row || call.Int("col") != run.col)
        throw Refusal(kRefused, "現在の位置が一致しません。");
    std::vector<int> steps;
    for (const auto& step : call.params["type"].AsArray()) steps.push_back(step.AsInt());
    const CellType entered = Replay(run, steps);
    ++run.timing;
    // The token jumps before the reply is described, while `entered` still tells the client of the
    // warp.
    if (entered == CellType::Warp) Warp(run);
    call.reply.mapMove = DescribeMove(run, entered);
    DescribeParty(run, call.reply);
    if (entered != CellType::Goal) return;
    call.reply.mapMove->result = ReachGoal(call.player, run);
    // Comes last, because it takes the run out of the player's book while `run` still refers to
    // it.
    EndRun(call.player);
}
const Endpoint move{"/mapMove", Move};

void Retire(Call& call) {
    // Pays nothing: the drops go with the run, and one that was set aside takes its place. Without
    // a run the request is still answered.
    EndRun(call.player);
    call.reply.mapRetire = MakeRef<R::MapRetire>();
}
const Endpoint retire{"/mapRetire", Retire};

}  // namespace

Ref<R::MapStageInfo> DescribeMapStage(Player& player, const StageRow& stage) {
    const auto info = MakeRef<R::MapStageInfo>();
    // Read from the player's progress, so what a run under way has earned doesn't show before its
    // goal.
    for (const auto& row : FindMap(stage.questId, stage.id).achievements)
        *info->achievements.AddNew() = {row->name, int(row->type), HasAchieved(player, stage, row->type)};
    return info;
}

}  // namespace sandbox
