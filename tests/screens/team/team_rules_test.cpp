/*
 * Checks the rules for editing a team on plain data, with no screen. A deck is a flat list of 24
 * slots in six groups of four, the main first and its assists after it, with 0 for an empty slot.
 * SlotEdit judges and applies a change to one slot of the deck stored in GameData, and deck 0, the
 * supporters, follows other rules than a team.
 */
#include "screens/team/team_rules.h"

#include "data/game_data.h"
#include "tests/support/engine_test.h"

using DeckUtil::GroupSlots;
using DeckUtil::SlotEdit;
using DeckUtil::Slots;
using Verdict = SlotEdit::Verdict;

namespace {

constexpr int kSupporters = 0, kTeam = 1;

/// Costume n has level n and belongs to member n, except that 8 is also member 2's. 1 and 2 are water, the rest fire.
class TeamRules : public EngineTest {
protected:
    TeamRules() {
        GameData::userData = MakeRef<OrsolResponse::UserData>();
        for (int id = 1; id <= 8; ++id) {
            const auto costume = GameData::userCostumeList.AddNew();
            costume->possessionId = costume->costumeId = costume->level = id;
            costume->charaId = id == 8 ? 2 : id;
            costume->elementId = id <= 2 ? 2 : 1;
        }
        for (const int id : {kSupporters, kTeam}) {
            const auto deck = GameData::userDeckList.AddNew();
            deck->deckId = id;
            // The mains 1, 2 and 3 stand in slots 0, 4 and 8, their assists 4, 5 and 6 in slots 1,
            // 5 and 9. Both decks start alike, so different results come from the deck's kind.
            deck->deck = Padded({1, 4, 0, 0, 2, 5, 0, 0, 3, 6});
        }
    }

    static Slots Padded(Slots slots) {
        slots.resize(24);
        return slots;
    }
};

TEST_F(TeamRules, AMainCannotMoveToWhereItWouldEmptyItsOwnGroupOrTheFirst) {
    // A costume that is already in the team trades places with the slot's content. Costume 1 may
    // go to slot 5, since 5 takes its place, but not to the empty slot 2, which would leave slot 0
    // without a main. Main 3 may leave its group for another one, while main 2 may not become an
    // assist in its own group.
    const struct {
        int deck, slot, costume;
        Verdict verdict;
    } cases[] = {
        {kTeam, 1, 4, Verdict::SameCostume},
        {kTeam, 2, 1, Verdict::FirstMainWouldLeave},
        {kTeam, 12, 1, Verdict::FirstMainWouldLeave},
        {kTeam, 6, 2, Verdict::MainWouldLeave},
        {kTeam, 5, 1, Verdict::Allowed},
        {kTeam, 2, 3, Verdict::Allowed},
        {kSupporters, 2, 1, Verdict::MainWouldLeave},
        {kSupporters, 6, 1, Verdict::Allowed},
    };
    for (const auto& c : cases) EXPECT_EQ(SlotEdit(c.deck, c.slot).Judge(c.costume), c.verdict) << &c - cases;
}

TEST_F(TeamRules, TheFirstMainAndSupporterMainsCannotBeRemoved) {
    for (const auto& [deck, slot, allowed] : {std::tuple{kTeam, 0, false},
                                              {kTeam, 2, false},
                                              {kTeam, 4, true},
                                              {kSupporters, 4, false},
                                              {kSupporters, 5, true}})
        EXPECT_EQ(SlotEdit(deck, slot).CanRemove(), allowed) << deck << " " << slot;
}

TEST_F(TeamRules, ATeamSwapsThroughoutAndTheSupportersOnlyWithinAGroup) {
    EXPECT_EQ(SlotEdit(kTeam, 0).Apply(2), Padded({2, 4, 0, 0, 1, 5, 0, 0, 3, 6}));
    // Main 3 moves from slot 8 into the first group. Its old group has no main any more, so assist
    // 6 leaves as well.
    EXPECT_EQ(SlotEdit(kTeam, 2).Apply(3), Padded({1, 4, 3, 0, 2, 5}));
    // Costume 8 belongs to member 2, who is already the main in slot 4, so there is no result.
    EXPECT_EQ(SlotEdit(kTeam, 0).Apply(8), std::nullopt);
    EXPECT_EQ(SlotEdit(kSupporters, 4).Apply(5), Padded({1, 4, 0, 0, 5, 2, 0, 0, 3, 6}));
    // Supporter groups are independent: 2 replaces 1 in the first group and also stays in the
    // second.
    EXPECT_EQ(SlotEdit(kSupporters, 0).Apply(2), Padded({2, 4, 0, 0, 2, 5, 0, 0, 3, 6}));
    EXPECT_EQ(SlotEdit(kSupporters, 5).Apply(0), Padded({1, 4, 0, 0, 2, 0, 0, 0, 3, 6}));
}

TEST_F(TeamRules, SupporterGroupsTakeTheirElementFirst) {
    GameData::userData->rank = 11;
    // At rank 11 just the mains are filled. The second group takes water, so it gets 2 although 8
    // has the higher level.
    EXPECT_EQ(DeckUtil::MakeSupporterDeck(Const::PriorityFlags::Level),
              Padded({8, 0, 0, 0, 2, 0, 0, 0, 8, 0, 0, 0, 8, 0, 0, 0, 8, 0, 0, 0, 8}));
    GameData::userData->rank = 12;
    const Slots deck = DeckUtil::MakeSupporterDeck(Const::PriorityFlags::Level);
    // Both water costumes come first by level, then the best of the others fill up the group. The
    // last group goes by level alone.
    EXPECT_EQ(GroupSlots(deck, 1), Slots({2, 1, 8, 7}));
    EXPECT_EQ(GroupSlots(deck, 5), Slots({8, 7, 6, 5}));
}

TEST_F(TeamRules, TheSubGroupsOpenByRank) {
    for (const auto& [rank, groups] : {std::pair{5, 4}, {6, 5}, {7, 6}, {99, 6}})
        EXPECT_EQ(DeckUtil::GetAciveMainCount(rank), groups);
}

}  // namespace
