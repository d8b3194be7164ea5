#pragma once

#include "data/list_settings.h"
#include "data/records/deck.h"

/// A deck is a flat list of possession ids, 0 for an empty slot, in groups of one main and its assists.
namespace DeckUtil {

using Slots = std::vector<int>;

inline constexpr int kSupporterDeckId = 0, kFirstTeamId = 1;
inline constexpr int MainGroupCostumeCount = 4;
inline constexpr int MainGroupAssistCount = 3;
inline constexpr int MainGroupCount = 6;
/// The group of a team whose place the supporter takes.
inline constexpr int kSupporterGroup = 3;

struct SlotRange {
    int start, length;
    constexpr int End() const { return start + length; }
    constexpr bool Contains(int slot) const { return slot >= start && slot < End(); }
};
/// The groups and the slots of teams A, B and C.
inline constexpr std::array TeamMainCount{3, 4, 4};
inline constexpr std::array<SlotRange, Const::DeckTeamCount> DeckRange{{{0, 12}, {12, 16}, {28, 16}}};

constexpr bool IsMainSlot(int slot) { return slot % MainGroupCostumeCount == 0; }
constexpr Const::DeckCostumeRole RoleOfSlot(int slot) {
    return IsMainSlot(slot) ? Const::DeckCostumeRole::Main : Const::DeckCostumeRole::Assist;
}

/// Absent when the player has no such deck.
Ref<OrsolResponse::UserDeck> GetUserDeck(int deckId);
/// The supporter team does not count.
int TeamCount();
/// `deckId` if it names one of the player's teams, and otherwise the first team.
int TeamOrFirst(int deckId);

/// The four slots of a group, its main first; those that the list lacks are empty.
Slots GroupSlots(const Slots& deck, int groupId);
/// The rank from which a group of a player's team is open.
int GroupUnlockRank(int groupId);
/// How many groups are open at that rank.
int GetAciveMainCount(int rank);

bool CheckDeckTeamAMain(const Slots& deck);
/// The teams in which two mains belong to one character.
std::vector<Const::DeckTeamID> CheckOverlapDeckTeamMain(const Slots& deck);
/// Sums over the mains.
int GetTeamHP(const Slots& team);
int GetTeamATK(const Slots& team);

/// A new list in a stable order. A priority that does not apply to costumes keeps the order given.
RefList<OrsolResponse::UserCostume> GetCostumeSortQueryByPriority(const RefList<OrsolResponse::UserCostume>& costumes,
                                                                  Const::PriorityFlags priority);

// The builders return new slots for an existing deck and change nothing.
/// Fills the first `activeMainCount` groups in priority order, with no character twice among the mains.
Slots DeckMake(int deckId, const DeckMakeAutoTeamSetArgments& settings, int activeMainCount, bool isActiveAssist);
/// Empties one team, or with `None` the whole deck or only its assists. The very first main always stays.
Slots ResetDeck(int deckId, bool assist, Const::DeckTeamID teamID = Const::DeckTeamID::None);
/// Puts a costume into a slot, swapping if it is already in the deck; 0 empties the slot.
Slots DeckMakeManual(int deckId, int slot, int possessionId);
/// Chooses the mains of the first `usableTeamCount` of teams A, B and C.
Slots DeckMakeMain(int deckId, int usableTeamCount, const DeckMakeAutoSetArgments& settings);
/// Refills one of teams A, B and C, or only its mains or assists, from the costumes that the others do not use.
Slots DeckMakeTeam(int deckId, Const::DeckTeamID teamId, const DeckMakeAutoTeamSetArgments& settings);

}  // namespace DeckUtil
