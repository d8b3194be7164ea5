/*
 * Keeps a player's walk through a map and answers what other code asks about it. MapBook holds the
 * current run, which in turn holds the one it set aside; EndRun puts that back. RunOf gives out a
 * run once IsIntact has matched it with the data files, so that StageOf, MapOf, BoardOf and
 * PendingEncounter can look things up. The token's place and the list of finished cells decide
 * what is pending. The rest turns teams, drops and encounters into their reply forms.
 */
#include "sandbox/server/map_run.h"

#include "data/deck_util.h"
#include "sandbox/server/battle.h"
#include "sandbox/server/endpoint.h"
#include "sandbox/server/panel_battle.h"

namespace sandbox {
namespace {

// clang-format off
struct MapBook {
    static constexpr const char* kTopic = "map";
    RECORD_FIELDS(
        (Ref<MapRun>, run, "run")
    )
};
// clang-format on

std::string KeyOf(int board, Place place) { return Format("{0}:{1}_{2}", board, place.row, place.col); }

/// Team A is the first three groups and the supporter, B the next two, and C the last.
RefList<MapTeam> Muster(const Player& player, int deckId, const Ref<R::UserCostume>& supporter) {
    const auto& slots = player.Deck(deckId)->deck;
    const auto group = [&](int index) { return GroupFighter(player, DeckUtil::GroupSlots(slots, index)); };
    using Lineup = std::array<Ref<R::UserCostume>, MapTeam::kSlots>;
    RefList<MapTeam> teams;
    // Slots that a lineup leaves out are null, and they stay in the list so that members keep
    // their positions. Three teams come out even when the last are empty; TeamCount tells how many
    // matter.
    for (const Lineup& lineup :
         {Lineup{group(0), group(1), group(2), supporter}, Lineup{group(3), group(4)}, Lineup{group(5)}}) {
        auto& members = teams.AddNew()->members;
        for (const auto& costume : lineup)
            members.push_back(costume ? MakeRef<MapMember>(MapMember{costume, costume->hp}) : nullptr);
    }
    return teams;
}

/// Whether the data files still have its board, with a cell under the token, everybody's costume and its battle.
bool IsIntact(Player& player, const MapRun& run) {
    const auto map = StageIfAny(run.questId, run.stageId) ? MapIfAny(run.questId, run.stageId) : nullptr;
    // The board number is checked before it indexes the boards, and the cell before
    // PendingEncounter below dereferences it.
    if (!map || run.board >= map->boards.size() || !CellAt(*map, *map->boards[run.board], {run.row, run.col}))
        return false;
    for (const auto& team : run.teams)
        for (const auto& member : team->members)
            if (member && !ById(Master::Get().costumes, member->costume->costumeId)) return false;
    if (run.battleId.empty()) return true;
    const auto encounter = PendingEncounter(run);
    return encounter && IsBattleIntact(player, *encounter);
}

}  // namespace

Ref<MapRun> RunOf(Player& player) {
    const auto run = player.State<MapBook>().run;
    // A run that no longer fits the data is hidden, not deleted, so it shows again if the files
    // fit once more.
    return run && IsIntact(player, *run) ? run : nullptr;
}

MapRun& RequireRun(Player& player) {
    if (!RunOf(player)) throw Refusal(kRefused, "探索中のマップはありません。");
    return *RunOf(player);
}

MapRun& BeginRun(Player& player, const StageRow& stage, int deckId, const std::string& supporterId) {
    // Looked up before PayForEntry, so a stage without a map is refused before anything is paid.
    const MapRow& map = FindMap(stage.questId, stage.id);
    if (Unfinished(player, false)) throw Refusal(kRefused, "中断しているバトルがあります。");
    PayForEntry(player, stage);
    const Place start = StartOf(map, *map.boards.front());
    // Taken from the book and not through RunOf, so even a run that is hidden for now is kept.
    const auto setAside = player.State<MapBook>().run;
    // Only the latest battle is kept, so this one's will begin anew.
    if (setAside) setAside->battleId.clear();
    // For `timing` the clock is cut to below 1'000'000'000, which fits an int with room for the
    // moves that count it up.
    const auto run = player.State<MapBook>().run = MakeRef<MapRun>();
    *run = {.questId = stage.questId,
            .stageId = stage.id,
            .supporterId = RivalIndex(supporterId) && !stage.noSupporter ? supporterId : "",
            .row = start.row,
            .col = start.col,
            // So that no client can take its notes of an earlier run for this one's.
            .timing = static_cast<int>(player.now % 1'000'000'000),
            .setAside = setAside};
    // The request names no element for the supporter, so the stage's counts.
    run->teams = Muster(player, deckId, SupporterCostume(run->supporterId, stage.element));
    if (TeamCount(*run) == 0) throw Refusal(kRefused, "チームにメンバーがいません。");
    // The start cell counts as visited, so PendingEncounter finds nothing there and the first move
    // can be made.
    FinishCell(*run);
    return *run;
}

void EndRun(Player& player) {
    // A hidden run stays in the book. With none set aside, the book is left empty.
    if (const auto run = RunOf(player)) player.State<MapBook>().run = run->setAside;
}

Ref<R::UnfinishedBattle> UnfinishedRun(Player& player) {
    const auto run = RunOf(player);
    if (!run) return nullptr;
    // The question before retiring orders its counters as an ordinary battle does.
    return MakeRef<R::UnfinishedBattle>(R::UnfinishedBattle{.battleId = "0",
                                                            .questName = FindQuest(run->questId).name,
                                                            .stageName = StageOf(*run).name,
                                                            .dropItems = DropCounts(run->drops)});
}

const StageRow& StageOf(const MapRun& run) { return FindStage(run.questId, run.stageId); }
const MapRow& MapOf(const MapRun& run) { return FindMap(run.questId, run.stageId); }
const BoardRow& BoardOf(const MapRun& run) { return *MapOf(run).boards.at(run.board); }

// The board is part of the key: "0:2_3" is row 2, column 3 of the first board, and the same place
// on the next is "1:2_3".
bool IsFinished(const MapRun& run, int board, Place place) { return run.finished.contains(KeyOf(board, place)); }

void FinishCell(MapRun& run) { run.finished.push_back(KeyOf(run.board, {run.row, run.col})); }

Ref<EncounterRow> PendingEncounter(const MapRun& run) {
    const Place place{run.row, run.col};
    if (IsFinished(run, run.board, place)) return nullptr;
    return ById(MapOf(run).encounters, CellAt(MapOf(run), BoardOf(run), place)->encounter);
}

void WinEncounter(MapRun& run) {
    // Finishing the cell is what lets Move go on, so the token must still stand on the battle's
    // cell.
    FinishCell(run);
    run.battleId.clear();
}

bool IsStanding(const MapTeam& team) {
    return std::ranges::any_of(team.members, [](const auto& member) { return member && member->hp > 0; });
}

int TeamCount(const MapRun& run) {
    const auto present = [](const auto& member) { return static_cast<bool>(member); };
    // Counts up to the last team with a member, fallen or not: with the second empty and the third
    // manned it is 3, with both empty 1.
    int count = run.teams.size();
    while (count > 0 && std::ranges::none_of(run.teams[count - 1]->members, present)) --count;
    return count;
}

int NextTeam(const MapRun& run) {
    // The run's own team goes on while one of its members stands; after that the first standing
    // team from A on is taken. If none stands, the index stays as it was.
    if (IsStanding(*run.teams.at(run.teamIndex))) return run.teamIndex;
    for (int index = 0; index < run.teams.size(); ++index)
        if (IsStanding(*run.teams[index])) return index;
    return run.teamIndex;
}

List<int> DropCounts(const MapRun& run) {
    // One counter for each kind, at the index of its enum value. Gold of 200 and 300 and one rare
    // item give 500 for Gold and 1 for SpecialItem.
    std::vector<int> counts(engine::EnumValues<orsol::battle::DropItemType>().size());
    for (const auto& drop : run.drops) counts.at(int(MapDropKind(*drop))) += MapDropAmount(*drop);
    return counts;
}

Ref<R::BattleMember> DescribeMapMember(const Ref<MapMember>& member) {
    if (!member) return nullptr;
    const R::UserCostume& costume = *member->costume;
    const auto shown = MakeRef<R::BattleMember>(
        R::BattleMember{.charaId = costume.charaId,
                        .equippedModelCostumeId = Master::Get().Costume(costume.costumeId).modelCostume,
                        .iconId = costume.costumeId,
                        .element = orsol::battle::ElementType(costume.elementId),
                        .rarity = orsol::battle::RarityType(costume.rarity),
                        .maxHp = costume.hp,
                        .curHp = member->hp,
                        .baseAtk = costume.atk});
    DescribePanelSkills(costume, *shown);
    return shown;
}

RefList<R::BattleTeam> DescribeTeams(const MapRun& run) {
    RefList<R::BattleTeam> teams;
    for (const auto& team : run.teams) {
        auto& members = teams.AddNew()->members;
        for (const auto& member : team->members) members.push_back(DescribeMapMember(member));
    }
    return teams;
}

RefList<R::BattleWave> DescribeWaves(const EncounterRow& encounter) {
    RefList<R::BattleWave> waves;
    for (const auto& enemies : encounter.waves) {
        const auto wave = waves.AddNew();
        // The new wave is already in the list, so its number starts at 1. A single wave goes
        // without one.
        wave->title = encounter.waves.size() > 1 ? Format("{0} {1}", encounter.name, waves.size()) : encounter.name;
        for (const auto& enemy : enemies) {
            const MonsterRow& monster = FindMonster(enemy->monster);
            *wave->enemies.AddNew() = {.enemyId = monster.id,
                                       .modelId = monster.id,
                                       .textureId = enemy->texture,
                                       .name = monster.name,
                                       .element = orsol::battle::ElementType(monster.element)};
        }
    }
    return waves;
}

}  // namespace sandbox
