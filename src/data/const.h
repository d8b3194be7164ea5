/*
 * Gathers the limits, rates, text formats, unlock ranks and enumerations that the data code
 * shares, together with set operations on three flag enums. In those three, the bit of id n is 1
 * shifted left by n - 1, so a filter can be kept as one number. The operators combine such sets,
 * and EnabledIds turns a set back into the ids that costumes carry. The numbers, the bit order and
 * the All masks therefore have to change together.
 */
#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/core/enum.h"

/// The game's fixed numbers, formats and enumerations. Ids and kinds equal the server's.
namespace Const {

inline constexpr int MaxDeckCount = 30;
// Equals DeckTeamCount times DeckTeamCostumeCount, 3 x 16 = 48, so a change to one of the three
// needs a change to another.
inline constexpr int DeckCostumeCount = 48;
inline constexpr int DeckTeamCount = 3;
inline constexpr int DeckTeamCostumeCount = 16;
inline constexpr float AddSupportEffectRate = 10;
inline constexpr float SameElementAdditionSuportRate = 0.05f;
/// Raises the options of an assist that shares its main's element.
inline constexpr float OptionBonusValue = 1.1f;

/// Seconds for one point.
inline constexpr int ApRecoveryTime = 180;
inline constexpr int BpRecoveryTime = 1200;
// Recovering from 0 to this value takes 5 x 1200 = 6000 seconds.
inline constexpr int MaxBp = 5;
inline constexpr int LimitAp = 999;
inline constexpr int LimitBp = 99;
inline constexpr int ApItemRecoveryValue = 10;
inline constexpr int BpItemRecoveryValue = 1;

// The automatic choice of costumes to sell stops at this size.
inline constexpr int MaxSelectableCostumeCount = 20;
inline constexpr int IncreaseCostumeBox = 5;
inline constexpr float CostumePowerupElementBonusRate = 1.5f;
// Synchro rates are percentages, so 100 leaves a stat as it is, and only the part above it counts
// as additional. At 150, a stat of 1000 becomes 1500, of which 500 is additional.
inline constexpr int BaseCostumeSynchroRate = 100;
inline constexpr int MaxVariablePlayGachaCount = 100;

inline constexpr int InvitationIDLength = 9;
inline constexpr int UserNameLength = 8;
inline constexpr int LinkPassWordMinLength = 6;
inline constexpr int LinkPassWordMaxLength = 12;

/// A period that ends at or after this moment has no end.
inline constexpr int UnixtimeMaxValue = 2145884399;
inline constexpr int HelpShowingPlayerRank = 15;
inline constexpr int CorridorQuestId = 100000;
inline constexpr int ArenaExchangeScheduleId = 998;
inline constexpr int ExtreamExchangeScheduleId = 997;
/// Lottery groups that the footer's badge ignores.
inline constexpr int GACHA_NEW = 70000;
inline constexpr int GACHA_CAMEBACK = 70001;

// Width and height are in the ratio 16 to 9: 639 / 9 x 16 = 1136.
inline constexpr int CanvasWidth = 1136;
inline constexpr int CanvasHeight = 639;
inline constexpr int DioramaThumbnailWidth = 114;
// Keeps nearly the ratio of the canvas: 64 x 16 / 9 is about 113.8, against a width of 114.
inline constexpr int DioramaThumbnailHeight = 64;
inline constexpr float IconToSize80 = 0.667f;

inline constexpr const char* GoldTextFormat = "{0:#,0}";
inline constexpr const char* DateTextFormat = "yyyy/MM/dd HH:mm";
inline constexpr const char* LimitbreakLearningTextFormat = "限界突破{0}回で解放";
inline constexpr const char* LevelLearningTextFormat = "レベル{0}で解放";
/// By `Rarity` value.
inline constexpr std::array<const char*, 6> RarityNames{"", "N", "R", "SR", "SSR", "UR"};

// The player rank from which a feature is open.
inline constexpr int UnlockBattleFast = 2;
inline constexpr int UnlockQuestChara = 2;
inline constexpr int UnlockQuestEvent = 3;
inline constexpr int UnlockRaid = 3;
inline constexpr int UnlockKinema = 3;
inline constexpr int UnlockDisableArenaMainQuest = 3;
inline constexpr int UnlockFooterDiorama = 4;
inline constexpr int UnlockQuestWeek = 5;
inline constexpr int UnlockQuestCorridor = 5;
// This rank and the next open the fifth and the sixth group of a deck; the deck code lists the
// first four with rank 0.
inline constexpr int UnlockRankDeckSub1 = 6;
inline constexpr int UnlockRankDeckSub2 = 7;
inline constexpr int UnlockBattleAuto = 8;
inline constexpr int UnlockDioramaCreate = 10;
inline constexpr int UnlockRankDeckAssist = 12;
inline constexpr int UnlockQuestArena = 20;
inline constexpr int UnlockQuestRecommendedUser = 30;
inline constexpr int UnlockDisableQuestExtream = 50;
inline constexpr int UnlockQuestExtream = 60;

// Rarity values rise with rarity, and the sell conditions depend on that when they compare with R.
// Ids and flags are different numbers for the same thing: Earth is 3 as an Element but 4 in
// ElementFlags, so one must not be cast to the other. PriorityFlags is numbered in powers of two
// as well, yet the sorting code switches on it as a single choice, so combined values would match
// no case there.
ENGINE_ENUM(Rarity, N = 1, R = 2, SR = 3, SSR = 4, UR = 5)
ENGINE_ENUM(Element, None = 0, Fire = 1, Water = 2, Earth = 3, Wind = 4, Light = 5, Darkness = 6, MaxCount = 6)
ENGINE_ENUM(ItemType, All = 0, LimitbreakCos = 1, LimitbreakChara = 2, Gift = 3, Training = 4, Ticket = 5, Event = 6,
            Comp = 7, Recovery = 8, Quest = 9, SkillPowerUp = 10, Normal = 99)
ENGINE_ENUM(QuestType, None = 0, Main = 1, Event = 2, Chara = 3, Week = 4, Corridor = 5, Extream = 6, Arena = 7)
ENGINE_ENUM(EventQuestType, Nomal = 1, Daily = 2, Gerilla = 3, Ranking = 4, Kourin = 5, Raid = 6, ItemCollection = 7,
            ItemCollectionRaid = 8, ItemCollectionRaidPointBonus = 9, UniqueEvent = 10, UniqueRaidEvent = 11)
ENGINE_ENUM(StageType, Battle = 1, Raid = 2, Story = 3, Map = 4)
ENGINE_ENUM(MasterID, CostumeLevelTables = 7, Item = 11, ExchangeItem = 12, MiruMode = 45, OptionNames = 94)
ENGINE_ENUM(ItemID, TrainingItem = 300, BPRecoveryItem = 700, APRecoveryItem = 710, Gem = 1000, Gold = 1001,
            FriendPoint = 1002, RareMedal = 1600)
ENGINE_ENUM(CostumeBattleType, None = 0, Attacker = 1, Tank = 2, Healer = 3, Enchanter = 4, Unique = 5)
ENGINE_ENUM(ElementFlags, Fire = 1, Water = 2, Earth = 4, Wind = 8, Light = 16, Darkness = 32, All = 63)
ENGINE_ENUM(RarityFlags, N = 1, R = 2, SR = 4, SSR = 8, UR = 16, All = 31)
ENGINE_ENUM(PriorityFlags, TotalPower = 0, Level = 1, HP = 2, ATK = 4, SPD = 8, Rarity = 16, Elements = 32,
            Character = 64, Obtain = 128, Rank = 256, LastPlayTime = 512)
ENGINE_ENUM(LimitbreakFlags, All = 1, LimitbreakOnly = 2)
ENGINE_ENUM(PowerupFlags, All = 1, SameAsBase = 2)
ENGINE_ENUM(CostumeBattleTypeFlag, Attacker = 1, Tank = 2, Healer = 4, Enchanter = 8, Unique = 16, All = 31)
ENGINE_ENUM(OptionType, All = 0)
ENGINE_ENUM(TargetFlags, All = 0, Main = 1, Support = 2)
ENGINE_ENUM(DisplayParamFlags, HP = 0, ATK = 1, Level = 2, TeamSkill = 3)
ENGINE_ENUM(ElementConditionFlags, OnlySame = 0, Unconditional = 1)
ENGINE_ENUM(RarityConditionFlags, OnlyN = 0, UnderR = 1, Unconditional = 2)
ENGINE_ENUM(LevelConditionFlags, OnlyLevel1 = 0, Unconditional = 1)
ENGINE_ENUM(DeckTeamID, None = -1, TeamA = 0, TeamB = 1, TeamC = 2, MaxTeamCount = 3)
ENGINE_ENUM(CostumeAutoLock, SSR_AND_OVER = 0, SR_AND_OVER = 1, NONE = 2)
ENGINE_ENUM(MemberPresentCampaignType, Normal = 1, Birthday = 2)
ENGINE_ENUM(RewardType, Gold = 1, FriendPoint = 2, Gem = 3, Item = 4, Costume = 5, Model = 6, Badge = 7)
ENGINE_ENUM(DioramaItemCategory, Pose = 1, Face = 2, Room = 3, Unique = 4, Object = 5, Costume = 6)
ENGINE_ENUM(DeckCostumeRole, Main = 0, Assist = 1)

/// The display name of a `QuestType` value; empty for an unknown one.
std::string Name(int questType);

// Admits just the enums whose bits follow the ids and whose All covers each id. Another enum added
// here must keep both rules, because EnabledIds depends on them.
template <class E>
concept FlagSet =
    std::same_as<E, ElementFlags> || std::same_as<E, RarityFlags> || std::same_as<E, CostumeBattleTypeFlag>;

template <FlagSet E>
constexpr E operator|(E a, E b) {
    // The casts to int are needed because a scoped enum has no bitwise operators of its own. Fire
    // | Earth is 1 | 4 = 5.
    return E(int(a) | int(b));
}
template <FlagSet E>
constexpr E operator&(E a, E b) {
    // Tests membership: 5 & 4 gives 4, so Earth is in the set, while 5 & 2 gives 0, so Water is
    // not.
    return E(int(a) & int(b));
}
template <FlagSet E>
constexpr E operator^(E a, E b) {
    // Switches flags over, since a bit present on both sides drops out: 5 ^ 4 = 1 removes Earth,
    // and 1 ^ 4 = 5 puts it back.
    return E(int(a) ^ int(b));
}

/// The element, rarity or battle-type ids in a set, ascending: the lowest bit is id 1.
template <FlagSet E>
std::vector<int> EnabledIds(E set) {
    std::vector<int> ids;
    // The mask drops bits that have no id. It also keeps the number from being negative, since
    // shifting a negative number right never reaches 0 and the loop would not end. For 5, binary
    // 101, the loop adds id 1, passes over 2 and adds 3.
    for (int id = 1, bits = int(set & E::All); bits != 0; ++id, bits >>= 1)
        if (bits & 1) ids.push_back(id);
    // An empty set gives an empty list, which a filter built on membership reads as nothing
    // allowed.
    return ids;
}

}  // namespace Const
