#pragma once

#include "data/deck_util.h"
#include "data/records/battle_result.h"
#include "data/records/quest.h"
#include "sandbox/server/fight.h"

/// A player's battles: those that run, and those whose result or history is still wanted.
namespace sandbox {

ENGINE_ENUM(Outcome, Running, Won, Lost)

// clang-format off

struct RaidEntrant {
    static constexpr int kSelf = -1;
    RECORD_FIELDS(
        (int, rival, "rival", kSelf)  // for `Rival`
        (int, points, "points")
        (int, damage, "damage")
    )
};

struct RaidState {
    static constexpr int kCapacity = 8;

    bool IsFull() const { return entrants.size() >= kCapacity; }

    RECORD_FIELDS(
        (std::string, passphrase, "passphrase")
        (std::int64_t, endsAt, "ends_at")
        (RefList<RaidEntrant>, entrants, "entrants")  // the host first
        (int, cheer, "cheer")
        (List<std::string>, logs, "logs")
        (std::int64_t, askedAllAt, "asked_all_at")
        (std::int64_t, askedFriendsAt, "asked_friends_at")
    )
};

struct SavedBattle {
    RECORD_FIELDS(
        (std::string, id, "id")
        (int, questId, "quest_id")
        (int, stageId, "stage_id")
        (int, deckId, "deck_id")
        (std::string, supporterId, "supporter_id")  // a rival's user id, or empty
        (int, supporterNo, "supporter_no")
        (bool, isTutorial, "is_tutorial")  // neither this nor a trial gives anything
        (bool, isTrial, "is_trial")
        (int, wave, "wave")  // from 0
        (int, continues, "continues")  // used so far
        (Fight, fight, "fight")
        (RefList<RewardRow>, drops, "drops")  // of the waves before this one; see `Drops`
        (Ref<RaidState>, raid, "raid")  // absent outside raids
        (Outcome, outcome, "outcome")
        (std::int64_t, endedAt, "ended_at")
        (bool, resultTaken, "result_taken")  // for "/battleResult" to set, once it has handed out the rewards
    )
};

// clang-format on

/// Oldest first. A raid whose time is up has been marked as lost, and old battles whose result was taken are dropped.
/// Those that the data files do not bear out are left out, but stay in the account: it may only be a slip.
RefList<SavedBattle> BattlesOf(Player& player);
/// Whether the account has it, be it left out or not.
bool HasEntered(Player& player, std::string_view battleId);
/// Refuses an id that names none.
SavedBattle& FindBattle(Player& player, std::string_view battleId);
const StageRow& StageOf(const SavedBattle& battle);
void Finish(SavedBattle& battle, Outcome outcome, std::int64_t now);

/// What the fallen enemies have left, rolled from the stage's drops. The stage's gold is among it, in shares.
RefList<RewardRow> Drops(const SavedBattle& battle);
/// The five drop counters: see `DropKind`.
List<int> DropCounts(const RefList<RewardRow>& drops);
inline List<int> DropCounts(const SavedBattle& battle) { return DropCounts(Drops(battle)); }
/// A group's main costume, as strong as the team screens show it. Absent for an empty group.
Ref<R::UserCostume> GroupFighter(const Player& player, const DeckUtil::Slots& group);
/// What that rival lends for an element. Absent without a supporter.
Ref<R::UserCostume> SupporterCostume(std::string_view supporterId, int supporterNo);
inline Ref<R::UserCostume> SupporterCostume(const SavedBattle& battle) {
    return SupporterCostume(battle.supporterId, battle.supporterNo);
}
/// The share of the members' HP that remains, from 0 to 1.
float HpLeft(const SavedBattle& battle);

/// The battle that runs or whose victory is still to be paid, or else the running map; or the running raid that the
/// player began. Absent when there is none.
Ref<R::UnfinishedBattle> Unfinished(Player& player, bool raid);

/// A raid that has ended and whose result the player has yet to take.
inline bool IsUnseenRaid(const SavedBattle& battle) {
    return battle.raid && battle.outcome != Outcome::Running && !battle.resultTaken;
}

/// The raids that rivals host at present and the player has not joined; none before the chapter that opens raids.
/// They are not saved until they are joined.
RefList<SavedBattle> OpenRaids(Player& player);
/// The boss's HP in percent, rounded up.
int BossHpRatio(const SavedBattle& battle);
/// The player, or the rival that the entrant stands for.
Player PlayerOf(const Player& player, const RaidEntrant& entrant);
/// Most points first.
Ref<R::EntrantList> DescribeEntrants(Player& player, const RaidState& raid);
/// The host and, after a victory, the two with the most points.
Ref<R::BattleResult::Mvp> DescribeTopPlayers(const Player& player, const SavedBattle& battle);

// For the battle's endpoints.

/// Gives it an id, unless it has one, and saves it with the player.
SavedBattle& Enter(Player& player, Ref<SavedBattle> battle);
/// Sets up the enemies of `battle.wave` and what they carry.
void SpawnWave(SavedBattle& battle, Dice& dice);

/// Takes a gem and counts the continue in `used`. Refuses when the stage allows no more.
void PayForContinue(Player& player, const StageRow& stage, int& used);

Ref<RaidState> NewRaid(int host, std::int64_t now, Dice& dice);
/// The other entrants strike; they fell an enemy only with `mayFell`. `shown` gets the changes, and the result holds
/// the steps of the victory if they have won.
Steps OthersStrike(SavedBattle& battle, bool mayFell, R::Battle::Raid& shown, Dice& dice);
/// Credits the player with damage; returns the points for it.
int Credit(RaidState& raid, int damage);
/// Credits another entrant, and notes the blow in the log.
void CreditRival(RaidState& raid, RaidEntrant& entrant, int damage);
/// False, and the gauge keeps what it has, when it is not full or nobody stands.
bool Cheer(SavedBattle& battle, const Player& player);
/// A boss whose whole escort has fallen calls the first of it back.
void Reinforce(Fight& fight, R::Battle::Raid& shown);
void CallForHelp(Player& player, RaidState& raid, bool all, bool friends, Dice& dice);
void DescribeRaid(const Player& player, const RaidState& raid, R::Battle::Raid& shown);

}  // namespace sandbox
