/*
 * Reads decks and builds new line-ups for them. A deck is a flat row of slots holding possession
 * ids, 0 for empty, cut into groups of one main followed by its assists. The automatic builders
 * share one path: take the slots, clear what is to be renewed, let a Filler place the sorted
 * candidates, then empty groups that have no main. The order matters, since Filler leaves out
 * costumes that are still in a slot when it is made. The finished slots are returned to the
 * caller.
 */
#include "data/deck_util.h"

#include "data/costume_util.h"
#include "data/game_data.h"
#include "data/key_sort.h"

namespace DeckUtil {
namespace {

using Const::PriorityFlags;
using Const::TargetFlags;
using CostumeUtil::Costume;
using CostumeUtil::Costumes;

// One rank for each group, in ascending order, so the number of entries a rank reaches is also the
// number of leading groups that are open: 4 at rank 5, 5 at rank 6 and 6 at rank 7.
constexpr std::array kGroupUnlockRanks{0, 0, 0, 0, Const::UnlockRankDeckSub1, Const::UnlockRankDeckSub2};

SortKey PriorityKey(const Costume& costume, PriorityFlags priority) {
    const auto& c = *costume;
    const auto level = Descending(c.level), spd = Descending(c.spd), newest = Descending(c.possessionId);
    // HP and ATK are functions and not values because each costs a search for the wearer, which
    // only the cases that use them should pay for.
    const auto hp = [&] { return Descending(CostumeUtil::GetCostumeHp(costume)); };
    const auto atk = [&] { return Descending(CostumeUtil::GetCostumeAtk(costume)); };
    switch (priority) {
        case PriorityFlags::Level:
            return {level, atk(), hp(), spd, c.costumeId};
        case PriorityFlags::HP:
            return {hp(), level, atk(), spd, c.costumeId};
        case PriorityFlags::ATK:
            return {atk(), level, hp(), spd, c.costumeId};
        case PriorityFlags::SPD:
            return {spd, level, atk(), hp(), c.costumeId};
        case PriorityFlags::Rarity:
            return {Descending(c.rarity), level, c.elementId, newest};
        case PriorityFlags::Elements:
            return {c.elementId, level, newest};
        case PriorityFlags::Character:
            return {c.charaId, c.elementId, level, newest};
        case PriorityFlags::Obtain:
            // A higher possession id is taken to mean a later acquisition.
            return {newest};
        default:
            // Priorities without a case, TotalPower among them, give equal keys, so no costume is
            // preferred over another.
            return {};
    }
}

/// The order in which teams A, B and C are filled.
SortKey ThreeTeamKey(const Costume& costume, PriorityFlags priority) {
    // Ties go to the lower element id and then to the higher possession id.
    const auto by = [&](int value) {
        return SortKey{Descending(value), costume->elementId, Descending(costume->possessionId)};
    };
    switch (priority) {
        case PriorityFlags::TotalPower:
            return by(CostumeUtil::GetCostumePower(costume));
        case PriorityFlags::Level:
            return by(costume->level);
        case PriorityFlags::HP:
            return by(CostumeUtil::GetCostumeHp(costume));
        case PriorityFlags::ATK:
            return by(CostumeUtil::GetCostumeAtk(costume));
        case PriorityFlags::SPD:
            return {};
        default:
            return PriorityKey(costume, priority);
    }
}

Costumes Candidates(const ElementFilter& filter, PriorityFlags priority,
                    SortKey (*keyOf)(const Costume&, PriorityFlags)) {
    // With no element enabled there are no candidates at all. The key function is passed in so
    // that both sort orders can share this filter.
    const auto elements = filter.GetEnableElementID();
    const auto allowed = GameData::userCostumeList.Where(
        [&](const Costume& costume) { return std::ranges::count(elements, costume->elementId) > 0; });
    return SortedByKey(allowed, [=](const Costume& costume) { return keyOf(costume, priority); });
}

// The deck must exist, because the lookup result is used without a test.
Slots SlotsOf(int deckId) { return GetUserDeck(deckId)->deck; }

SlotRange Whole(const Slots& slots) { return {0, int(slots.size())}; }

/// The whole groups of the range that the deck has.
SlotRange Within(const Slots& slots, SlotRange range) {
    // Cuts the range at the deck's end and then drops an incomplete last group. If groups had 4
    // slots, a range of 16 from slot 16 in a deck of 30 would leave 14 slots and then 12. A range
    // that starts past the end becomes empty. The start has to be a main's slot, since callers
    // step from it group by group.
    const int length = std::max(std::min(range.End(), int(slots.size())) - range.start, 0);
    return {range.start, length - length % MainGroupCostumeCount};
}

void Clear(Slots& slots, SlotRange range, TargetFlags target) {
    // Stops at the deck's end but does not round to whole groups. The comparison serves both
    // single targets: for Main it holds on main slots, for Support on the others.
    for (int slot = range.start; slot < std::min(range.End(), int(slots.size())); ++slot)
        if (target == TargetFlags::All || IsMainSlot(slot) == (target == TargetFlags::Main)) slots[slot] = 0;
}

void ClearGroupsWithoutMain(Slots& slots, SlotRange range) {
    // Assists count only behind a main, so a group without one is emptied completely.
    range = Within(slots, range);
    for (int main = range.start; main < range.End(); main += MainGroupCostumeCount)
        if (slots[main] == 0) Clear(slots, {main, MainGroupCostumeCount}, TargetFlags::All);
}

std::vector<int> MainCharas(const Slots& slots, SlotRange range) {
    std::vector<int> charas;
    range = Within(slots, range);
    for (int main = range.start; main < range.End(); main += MainGroupCostumeCount)
        if (const Costume costume = CostumeUtil::GetUserCostume(slots[main])) charas.push_back(costume->charaId);
    return charas;
}

/// Places candidates, best first and each at most once, into the empty slots of a deck.
class Filler {
public:
    Filler(Slots& slots, Costumes candidates) : slots_(slots), candidates_(std::move(candidates)) {
        // Whatever is in the deck now is ruled out as a candidate, so slots must be cleared before
        // the Filler is made; otherwise the costumes taken out could not be placed again.
        const std::unordered_set<int> placed(slots.begin(), slots.end());
        candidates_.RemoveIf([&](const Costume& costume) { return placed.contains(costume->possessionId); });
    }

    /// No new main shares a character with another main in `rivals`.
    void FillMains(SlotRange range, SlotRange rivals) {
        // Mains that were kept count from the start, and each new one is added as it is placed.
        std::vector<int> taken = MainCharas(slots_, rivals);
        range = Within(slots_, range);
        for (int main = range.start; main < range.End(); main += MainGroupCostumeCount) {
            if (slots_[main] != 0) continue;
            const Costume next = candidates_.Find(
                [&](const Costume& costume) { return std::ranges::count(taken, costume->charaId) == 0; });
            // Later slots would find nothing either, since the taken characters only grow and the
            // candidates only shrink.
            if (!next) return;
            taken.push_back(next->charaId);
            Place(main, next);
        }
    }

    void FillAssists(SlotRange range) {
        range = Within(slots_, range);
        for (int main = range.start; main < range.End(); main += MainGroupCostumeCount) {
            // Needs the mains in place, so FillMains has to run first. Characters are not compared
            // for assists, so one may share its main's character.
            if (slots_[main] == 0) continue;
            for (int slot = main + 1; slot < main + MainGroupCostumeCount && !candidates_.empty(); ++slot)
                if (slots_[slot] == 0) Place(slot, candidates_.front());
        }
    }

private:
    // The costume is taken by value because FillAssists passes the front of the same list that the
    // erase below changes.
    void Place(int slot, Costume costume) {
        slots_[slot] = costume->possessionId;
        std::erase(candidates_.Edit(), costume);
    }

    Slots& slots_;
    Costumes candidates_;
};

// Only mains count towards the sum. The pointer's type picks the overload that takes a costume,
// and that one gives 0 for an id that is not owned.
int SumOfMains(const Slots& team, int (*stat)(const Costume&)) {
    int sum = 0;
    for (int main = 0; main < Within(team, Whole(team)).End(); main += MainGroupCostumeCount)
        if (team[main] > 0) sum += stat(CostumeUtil::GetUserCostume(team[main]));
    return sum;
}

}  // namespace

Ref<OrsolResponse::UserDeck> GetUserDeck(int deckId) {
    return GameData::userDeckList.Find([=](const auto& deck) { return deck->deckId == deckId; });
}

// The supporter deck is in the list too but is not a team.
int TeamCount() { return GameData::userDeckList.size() - 1; }

int TeamOrFirst(int deckId) { return deckId != kSupporterDeckId && GetUserDeck(deckId) ? deckId : kFirstTeamId; }

Slots GroupSlots(const Slots& deck, int groupId) {
    // The group has its full length even when the deck ends earlier; positions past the end are
    // not read.
    Slots group(MainGroupCostumeCount);
    for (int position = 0; position < MainGroupCostumeCount; ++position)
        if (const int slot = groupId * MainGroupCostumeCount + position; slot < std::ssize(deck))
            group[position] = deck.at(slot);
    return group;
}

// Throws for a group id outside 0 to 5.
int GroupUnlockRank(int groupId) { return kGroupUnlockRanks.at(groupId); }

int GetAciveMainCount(int rank) {
    return static_cast<int>(std::ranges::count_if(kGroupUnlockRanks, [=](int needed) { return rank >= needed; }));
}

bool CheckDeckTeamAMain(const Slots& deck) { return !deck.empty() && deck.front() > 0; }

std::vector<Const::DeckTeamID> CheckOverlapDeckTeamMain(const Slots& deck) {
    std::vector<Const::DeckTeamID> teams;
    for (int team = 0; team < Const::DeckTeamCount; ++team) {
        const auto charas = MainCharas(deck, DeckRange[team]);
        // A set drops repeats, so a smaller size means that a character leads twice: characters 3,
        // 5 and 3 give 2 against 3.
        if (std::set(charas.begin(), charas.end()).size() < charas.size()) teams.push_back(Const::DeckTeamID(team));
    }
    return teams;
}

int GetTeamHP(const Slots& team) { return SumOfMains(team, CostumeUtil::GetCostumeHp); }

int GetTeamATK(const Slots& team) { return SumOfMains(team, CostumeUtil::GetCostumeAtk); }

Costumes GetCostumeSortQueryByPriority(const Costumes& costumes, PriorityFlags priority) {
    return SortedByKey(costumes.Items(), [=](const Costume& costume) { return PriorityKey(costume, priority); });
}

Slots DeckMake(int deckId, const DeckMakeAutoTeamSetArgments& settings, int activeMainCount, bool isActiveAssist) {
    Slots slots = SlotsOf(deckId);
    const Costumes candidates = Candidates(settings, settings.priority, PriorityKey);
    // Returns before anything is cleared, so a filter that matches nothing does not empty the
    // deck.
    if (candidates.empty()) return slots;
    // With the empty setting on, filled slots stay and only the gaps are filled.
    if (!settings.empty) Clear(slots, Whole(slots), TargetFlags::All);

    const SlotRange active{0, activeMainCount * MainGroupCostumeCount};
    Filler filler(slots, candidates);
    // The whole deck is the rival range, so a main kept outside the active groups also blocks its
    // character.
    filler.FillMains(active, Whole(slots));
    if (isActiveAssist) filler.FillAssists(active);
    ClearGroupsWithoutMain(slots, active);
    return slots;
}

Slots ResetDeck(int deckId, bool assist, Const::DeckTeamID teamID) {
    Slots slots = SlotsOf(deckId);
    if (slots.empty()) return slots;
    // The first main is remembered because clearing the whole deck or team A would remove it; it
    // is put back at the end.
    const int firstMain = slots.front(), team = int(teamID);
    if (teamID == Const::DeckTeamID::None) Clear(slots, Whole(slots), assist ? TargetFlags::Support : TargetFlags::All);
    // The range check leaves out None, which is -1, and MaxTeamCount, which is 3. The assist
    // switch has no effect when a single team is named.
    if (team >= 0 && team < Const::DeckTeamCount) Clear(slots, DeckRange[team], TargetFlags::All);
    slots.front() = firstMain;
    return slots;
}

Slots DeckMakeManual(int deckId, int slot, int possessionId) {
    Slots slots = SlotsOf(deckId);
    // An id that is no longer owned counts as 0, so it is dropped and not moved.
    const int displaced = CostumeUtil::GetUserCostume(slots.at(slot)) ? slots[slot] : 0;
    const auto former = std::ranges::find(slots, possessionId);
    // A costume already in the deck swaps places with the one it replaces: with 11 in slot 0 and
    // 22 in slot 5, putting 22 into slot 0 moves 11 to slot 5. Id 0 is excluded, since the search
    // would find the first empty slot and the costume being taken out would land there.
    if (possessionId != 0 && former != slots.end()) *former = displaced;
    slots[slot] = possessionId;
    // Taking out a main, or moving it away without a replacement, empties its old group as well.
    ClearGroupsWithoutMain(slots, Whole(slots));
    return slots;
}

Slots DeckMakeMain(int deckId, int usableTeamCount, const DeckMakeAutoSetArgments& settings) {
    Slots slots = SlotsOf(deckId);
    if (settings.target == TargetFlags::Main) {
        Clear(slots, Whole(slots), TargetFlags::Main);
        // One Filler serves all the teams, so no costume is placed twice and earlier teams get the
        // better ones. Each team is its own rival range, so the same character may lead in
        // different teams.
        Filler filler(slots, Candidates(settings, settings.priority, ThreeTeamKey));
        for (int team = 0; team < std::min(usableTeamCount, Const::DeckTeamCount); ++team)
            filler.FillMains(DeckRange[team], DeckRange[team]);
    }
    // Assists whose group received no new main are removed here.
    ClearGroupsWithoutMain(slots, Whole(slots));
    return slots;
}

Slots DeckMakeTeam(int deckId, Const::DeckTeamID teamId, const DeckMakeAutoTeamSetArgments& settings) {
    Slots slots = SlotsOf(deckId);
    // The id must be one of the three teams, since at throws for None.
    const SlotRange team = DeckRange.at(int(teamId));
    Clear(slots, team, settings.target);
    Filler filler(slots, Candidates(settings, settings.priority, ThreeTeamKey));
    // With Support the mains stay and only assists are renewed, with Main the reverse. When both
    // are renewed, mains go first and take the best candidates.
    if (settings.target != TargetFlags::Support) filler.FillMains(team, team);
    if (settings.target != TargetFlags::Main) filler.FillAssists(team);
    ClearGroupsWithoutMain(slots, Whole(slots));
    return slots;
}

}  // namespace DeckUtil
