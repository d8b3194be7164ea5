#pragma once

#include "data/const.h"
#include "engine/core/ordered_map.h"

/// The player's choices for ordering, filtering and picking from lists. They are plain values: a dialog edits a copy
/// and hands it back on OK. None is kept on the device.

/// The element filter that several of the settings have, as bits of `Const::ElementFlags`.
struct ElementFilter {
    int elements = int(Const::ElementFlags::All);

    static std::vector<Const::ElementFlags> GetElementFlagArray();
    bool GetElementFlag(Const::ElementFlags flag) const { return (elements & int(flag)) != 0; }
    void SetElementFlag(Const::ElementFlags flag) { elements |= int(flag); }
    void RemoveElementFlag(Const::ElementFlags flag) { elements &= ~int(flag); }
    std::vector<Const::ElementFlags> GetEnableElementFlags() const;
    std::vector<int> GetEnableElementID() const { return Const::EnabledIds(Const::ElementFlags(elements)); }
};

struct CostumeSortSettings : ElementFilter {
    /// The key of `options` that switches the option filter off.
    static constexpr int kAllOptions = 0;

    Const::PriorityFlags priority = Const::PriorityFlags::Level;
    /// Bits of `Const::RarityFlags`.
    int rarity = int(Const::RarityFlags::All);
    Const::LimitbreakFlags limitbreak = Const::LimitbreakFlags::All;
    Const::PowerupFlags powerup = Const::PowerupFlags::All;
    /// Bits of `Const::CostumeBattleTypeFlag`.
    int battleType = int(Const::CostumeBattleTypeFlag::All);
    /// `kAllOptions`, then the types of the option-name master in its order.
    engine::OrderedMap<int, bool> options;

    CostumeSortSettings() { Initialize(); }
    void Initialize();
    void Reset() { Initialize(); }
    /// Repairs values that are out of range.
    void CheckValues();

    bool GetRarityFlag(Const::RarityFlags flag) const { return (rarity & int(flag)) != 0; }
    void SetRarityFlag(Const::RarityFlags flag) { rarity |= int(flag); }
    void RemoveRarityFlag(Const::RarityFlags flag) { rarity &= ~int(flag); }

    static std::vector<Const::RarityFlags> GetRarityFlagArray();
    static std::vector<Const::LimitbreakFlags> GetLimitbreakFlagArray();
    static std::vector<Const::PriorityFlags> GetPriorityFlagArray();

    std::vector<int> GetEnableRarityID() const { return Const::EnabledIds(Const::RarityFlags(rarity)); }
    std::vector<int> GetEnableBattleTypeID() const {
        return Const::EnabledIds(Const::CostumeBattleTypeFlag(battleType));
    }
    std::vector<int> GetEnableOptionID() const;
    std::string GetPriorityText() const;
};

struct FriendSortArgments : ElementFilter {
    Const::PriorityFlags PriorityFlag = Const::PriorityFlags::Rank;

    void Reset() { *this = {}; }
    static std::vector<Const::PriorityFlags> GetPriorityFlagArray();
    std::string GetPriorityText() const;
};

/// For the automatic fill of a team.
struct DeckMakeAutoTeamSetArgments : ElementFilter {
    Const::PriorityFlags priority = Const::PriorityFlags::Level;
    Const::TargetFlags target = Const::TargetFlags::All;
    /// Keeps the present members and fills only the empty slots.
    bool empty = false;

    DeckMakeAutoTeamSetArgments() : ElementFilter{int(Const::ElementFlags::Fire)} {}
    void Reset() { *this = {}; }
};

/// For the automatic choice of the mains of teams A, B and C.
struct DeckMakeAutoSetArgments : ElementFilter {
    Const::PriorityFlags priority = Const::PriorityFlags::TotalPower;
    Const::TargetFlags target = Const::TargetFlags::Main;

    void Reset() { *this = {}; }
};

struct MultipleSellSettings {
    Const::RarityConditionFlags rarityCondition = Const::RarityConditionFlags::OnlyN;
    Const::LevelConditionFlags levelCondition = Const::LevelConditionFlags::OnlyLevel1;
};

struct CostumePowerupRecommendMaterialArgments {
    Const::ElementConditionFlags ElementFlag = Const::ElementConditionFlags::Unconditional;
    Const::RarityConditionFlags RarityFlag = Const::RarityConditionFlags::OnlyN;
    Const::LevelConditionFlags LevelFlag = Const::LevelConditionFlags::OnlyLevel1;
};
