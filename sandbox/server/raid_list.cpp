/*
 * Answers a request for the raid list with one plate for each raid that belongs to the chosen tab.
 * The raids come from two sources: first the player's saved battles, in reverse order, then the
 * open raids, which are built afresh. A running raid gets a short plate, while a finished one also
 * carries its result and its entrants. Nothing is paid here.
 */
#include "data/records/battle.h"
#include "data/records/event.h"
#include "sandbox/server/battle.h"
#include "sandbox/server/endpoint.h"

namespace sandbox {
namespace {

using Plate = R::RaidSelect::PlateData;

Ref<Plate::Detail::Player> ForList(const Ref<R::BattleResult::Mvp::Player>& top) {
    if (!top) return nullptr;
    return MakeRef<Plate::Detail::Player>(
        Plate::Detail::Player{top->iconId, top->rank, top->name, top->totalPoint, top->totalDamage});
}

Ref<Plate::Detail> DescribeResult(const Player& player, const SavedBattle& battle) {
    // The player must be among the entrants. DescribePlate comes here only for a battle that is no
    // longer running.
    const auto own =
        battle.raid->entrants.Find([](const auto& entrant) { return entrant->rival == RaidEntrant::kSelf; });
    const auto top = DescribeTopPlayers(player, battle);
    const auto detail = MakeRef<Plate::Detail>();
    *detail = {.point = own->points,
               .damage = own->damage,
               .host = ForList(top->host),
               .mvp = ForList(top->mvp),
               .qmvp = ForList(top->qmvp)};
    if (battle.outcome != Outcome::Won) return detail;

    detail->exp = StageOf(battle).rankExp;
    // Gold is summed into one number, while other drops are listed one by one, without merging
    // like ones. These are the plain drops, before the event bonus that PayDrops applies.
    for (const auto& drop : Drops(battle))
        if (drop->type == Const::RewardType::Gold)
            detail->gold += drop->count;
        else
            *detail->rewards.AddNew() = {Plate::Detail::Reward::Type(int(drop->type)), drop->id, drop->count};
    return detail;
}

Ref<Plate> DescribePlate(Player& player, const SavedBattle& battle, bool joined) {
    const StageRow& stage = StageOf(battle);
    const RaidState& raid = *battle.raid;
    const Player host = PlayerOf(player, *raid.entrants.front());
    const EnemyRow& boss = Leader(stage);
    // The remaining minutes round up, so 61 seconds show as 2, and 0 shows only once the time is
    // over.
    const auto plate = MakeRef<Plate>();
    *plate = {.battleId = battle.id,
              .iconId = boss.BossIcon(),
              .isJoined = joined,
              .difficulty = Orsol::DifficultyType(stage.difficulty),
              .questId = stage.questId,
              .questName = FindQuest(stage.questId).name,
              .stageId = stage.id,
              .stageName = stage.name,
              .stageIcon = stage.icon,
              .element = stage.element,
              .bossName = FindMonster(boss.monster).name,
              .hpRatio = BossHpRatio(battle),
              .hostUserId = host.userId,
              .hostUserName = host.name,
              .number = raid.entrants.size(),
              .remainingTime = Format("残り{0}分", std::max<std::int64_t>((raid.endsAt - player.now + 59) / 60, 0)),
              .requireBp = stage.bp};
    if (battle.outcome == Outcome::Running) return plate;
    plate->cleared = battle.outcome == Outcome::Won ? 1 : 2;
    plate->closeTime = ShownDate(battle.endedAt);
    plate->detail = DescribeResult(player, battle);
    plate->entrantList = DescribeEntrants(player, raid);
    return plate;
}

void ListRaids(Call& call) {
    using enum Orsol::RaidSelectType;
    const auto tab = Orsol::RaidSelectType(call.Int("type"));
    // One test serves both saved and open raids. A finished raid whose result has not been taken
    // is in neither History nor the tabs for running raids.
    const auto belongs = [&](const SavedBattle& battle) {
        if (tab == Unidentified) return IsUnseenRaid(battle);
        if (tab == History) return battle.outcome != Outcome::Running && battle.resultTaken;
        return battle.outcome == Outcome::Running &&
               (tab != Search || engine::EqualsIgnoreCase(battle.raid->passphrase, call.Text("passphrase")));
    };

    // `select` and the reply hold the same object, so plates added below reach the reply.
    const auto select = call.reply.raidSelect = MakeRef<R::RaidSelect>(R::RaidSelect{.list = kEmptyList});
    auto own = BattlesOf(call.player).Where([](const auto& battle) { return static_cast<bool>(battle->raid); });
    std::ranges::reverse(own);
    for (const auto& battle : own) {
        // Set from the saved raids before the filter, so the mark does not depend on the chosen
        // tab.
        select->hasUnidentified |= IsUnseenRaid(*battle);
        if (belongs(*battle)) select->list.push_back(DescribePlate(call.player, *battle, true));
    }
    // Only who asks for one by its id learns that it is full.
    for (const auto& battle : OpenRaids(call.player))
        if (belongs(*battle) && (tab == Search || !battle->raid->IsFull()))
            select->list.push_back(DescribePlate(call.player, *battle, false));
}
const Endpoint raidSelect{"/raidSelect", ListRaids};

}  // namespace
}  // namespace sandbox
