#include "data/battle_arguments.h"

using BattleBeginRequest::BattleType;

bool orsol::battle2::BattleArgument::Check() const {
    const bool hasTeam = DeckId >= 0 && (SupporterId.empty() || SupporterNo >= 0);
    switch (Type) {
        case BattleType::Begin:
            return QuestId >= 0 && StageId >= 0 && hasTeam;
        case BattleType::Rescue:
            return !BattleId.empty() && hasTeam;
        case BattleType::Resume:
            return !BattleId.empty();
        case BattleType::MapBegin:
            return WaveGroupId >= 0 && WaveGroupNo >= 0;
    }
    return false;
}

bool BattleArgument::Check() const {
    const bool hasTeam = DeckId >= 0 && TeamIndex >= 0 && !SupporterId.empty();
    switch (Type) {
        case BattleType::Begin:
            return QuestId >= 0 && StageId >= 0 && hasTeam;
        case BattleType::Rescue:
            return !BattleId.empty() && hasTeam;
        case BattleType::Resume:
            return !BattleId.empty();
        case BattleType::MapBegin:
            return WaveGroupId >= 0 && WaveGroupNo >= 0 && TeamIndex >= 0;
    }
    return false;
}

bool BattleResultArgument::Check() const {
    if (Type == ResultType::Story) return QuestId >= 0 && StageId >= 0;
    return Type == ResultType::Battle && !BattleId.empty();
}

bool MapArgument::Check() const {
    if (Type == MapBeginRequest::RootType::Resume) return true;
    return Type == MapBeginRequest::RootType::Begin && QuestId >= 0 && StageId >= 0 && DeckId >= 0 && TeamIndex >= 0;
}
