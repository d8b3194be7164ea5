#pragma once

#include <string>

#include "data/battle_kinds.h"

/// What the battle, result and map scenes are told. `Check` says whether a record names something that can be started.

namespace orsol::battle2 {

struct BattleArgument {
    BattleBeginRequest::BattleType Type{};
    std::string BattleId;
    int QuestId = -1, StageId = -1, DeckId = -1;
    /// Empty for no supporter.
    std::string SupporterId;
    int SupporterNo = -1;
    int WaveGroupId = -1, WaveGroupNo = -1;
    int ExtremeId = -1;
    /// 1 for a trial of an extreme stage.
    int Trial = 0;

    /// Keeps `Type`.
    void Clear() { *this = {.Type = Type}; }
    bool Check() const;
};

}  // namespace orsol::battle2

/// For the panel battle.
struct BattleArgument {
    BattleBeginRequest::BattleType Type{};
    std::string BattleId;
    int QuestId = -1, StageId = -1, DeckId = -1, TeamIndex = -1;
    std::string SupporterId;
    int WaveGroupId = -1, WaveGroupNo = -1;

    /// Keeps `Type`.
    void Clear() { *this = {.Type = Type}; }
    bool Check() const;
};

struct BattleResultArgument {
    ENGINE_MEMBER_ENUM(ResultType, None = 0, Battle, Story)

    ResultType Type = ResultType::None;
    std::string BattleId;
    int QuestId = -1, StageId = -1;
    /// The result's OK leads back to the raid list's unseen results.
    bool RedirectToUnidentifiedRaid = false;

    void Clear() { *this = {}; }
    bool Check() const;
};

struct MapArgument {
    MapBeginRequest::RootType Type{};
    int QuestId = -1, StageId = -1, DeckId = -1, TeamIndex = -1;
    /// Empty for the player's own supporter.
    std::string SupporterId;
    bool IsFromBattle = false;

    void Clear() { *this = {}; }
    bool Check() const;
};
