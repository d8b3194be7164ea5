/*
 * Checks whether the records handed to the battle, result and map scenes hold the ids that their
 * way in needs. An id of -1 means unset, while 0 counts as valid.
 */
#include "data/battle_arguments.h"

using BattleBeginRequest::BattleType;

namespace {

/// Both battles need the same ids for each way in; they differ in what makes a team.
template <class Argument>
bool NamesABattle(const Argument& argument, bool hasTeam) {
    switch (argument.Type) {
        case BattleType::Begin:
            return argument.QuestId >= 0 && argument.StageId >= 0 && hasTeam;
        case BattleType::Rescue:
            return !argument.BattleId.empty() && hasTeam;
        case BattleType::Resume:
            // A running battle is found by its id alone, so the team is not looked at.
            return !argument.BattleId.empty();
        case BattleType::MapBegin:
            return argument.WaveGroupId >= 0 && argument.WaveGroupNo >= 0;
    }
    // Reached by a Type that was never set: it is 0, and the named kinds start at 1.
    return false;
}

}  // namespace

bool orsol::battle2::BattleArgument::Check() const {
    // A supporter is optional, but a named one needs its number: DeckId 3 with an empty
    // SupporterId passes, and with a SupporterId and SupporterNo -1 it fails.
    return NamesABattle(*this, DeckId >= 0 && (SupporterId.empty() || SupporterNo >= 0));
}

bool BattleArgument::Check() const {
    // The shared check ignores the team for MapBegin, so the team index is tested here.
    if (Type == BattleType::MapBegin && TeamIndex < 0) return false;
    return NamesABattle(*this, DeckId >= 0 && TeamIndex >= 0 && !SupporterId.empty());
}

bool BattleResultArgument::Check() const {
    if (Type == ResultType::Story) return QuestId >= 0 && StageId >= 0;
    return Type == ResultType::Battle && !BattleId.empty();
}

bool MapArgument::Check() const {
    // Resuming needs no ids.
    if (Type == MapBeginRequest::RootType::Resume) return true;
    return Type == MapBeginRequest::RootType::Begin && QuestId >= 0 && StageId >= 0 && DeckId >= 0 && TeamIndex >= 0;
}
