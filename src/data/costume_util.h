#pragma once

#include "data/list_settings.h"
#include "data/records/player.h"

/// Rules over costumes. A stat is 0 for an absent costume, and HP and ATK also when the player lacks its character.
namespace CostumeUtil {

using Costume = Ref<OrsolResponse::UserCostume>;
using Costumes = RefList<OrsolResponse::UserCostume>;
/// The summed value of each option type.
using Options = std::map<int, int>;

/// An owned costume by possession id, and the first one of a kind; absent when there is none.
Costume GetUserCostume(int possessionId);
Costume GetCostume(int costumeId);

// Stats scaled by the character's synchro rates
int GetCostumeHp(const Costume& costume);
int GetCostumeAtk(const Costume& costume);
int GetCostumeSpd(const Costume& costume);
int GetCostumePower(const Costume& costume);
int GetCostumeHp(const Costumes& costumes, int possessionId);
int GetCostumeAtk(const Costumes& costumes, int possessionId);
int GetCostumeSpd(const Costumes& costumes, int possessionId);
int GetCostumePower(const Costumes& costumes, int possessionId);
int GetCostumeHp(int hp, int synchroRate);
int GetCostumeAtk(int atk, int synchroRate);
int TotalPower(int hp, int atk);

// The share that a rate above 100 adds
int GetAdditionalCostumeHp(int possessionId);
int GetAdditionalCostumeAtk(int possessionId);
int GetAdditionalCostumeHp(const Costume& costume);
int GetAdditionalCostumeAtk(const Costume& costume);
int GetAdditionalCostumeHp(int hp, int synchroRate);
int GetAdditionalCostumeAtk(int atk, int synchroRate);

// A group is its main followed by its assists; its stats are the main's under the options of all.
Options GetOptions(const std::vector<int>& possessionIds);
Options GetOptions(const Costumes& group, int mainElement);
int GetOverallHp(int possessionId, const Options& options);
int GetOverallAtk(int possessionId, const Options& options);
int GetOverallSpd(int possessionId, const Options& options);
int GetOverallHpN(int hpSynchroRate, int hp, const Options& options);
int GetOverallAtkN(int atkSynchroRate, int atk, const Options& options);
int GetOverallSpdN(int spd, const Options& options);

/// Whether no further limit break is possible; true for an absent costume.
bool IsCompleteLimitbreak(const Costume& costume);
bool IsCompleteLimitbreak(int possessionId);

// Lists
/// A new list, filtered and ordered. `baseCostumeId` is the kind of the costume being powered up.
Costumes SortCostumeList(const Costumes& costumes, const CostumeSortSettings& settings, int baseCostumeId = 0);
bool MeetsSellConditions(const OrsolResponse::UserCostume& costume, const MultipleSellSettings& settings);
/// The first expendable costumes that meet the conditions.
Costumes MultipleSellCostumeList(const Costumes& costumes, const MultipleSellSettings& settings);
bool IsCostumeBoxOver();

// Experience. A level outside the group's table needs 0.
int GetRequireExp(int levelGroupId, int level);
int GetNextLevelRequireExp(int levelGroupId, int level);
/// Not limited by the costume's highest level.
int ReachedLevel(int levelGroupId, int currentExp, int addExp);

// Option texts
std::string GetOptionName(int type, int value);
std::string GetOptionValue(int type, int value);
/// For an option whose value is not revealed yet.
std::string GetOptionNameRandomValue(int type);
std::vector<std::string> GetOptionNames(const Options& options);
std::vector<std::string> GetOptionNames(const std::vector<int>& possessionIds);
/// The filter names, each followed by a line break.
std::string GetOptionTypeNames(const std::vector<int>& types);

// Team membership
/// Stands for every team but the supporter team.
inline constexpr int kAnyRegularDeck = -1;
bool IsCostumeInDeck(int possessionId, int checkDeckId = kAnyRegularDeck);
bool IsSupporterCostume(int possessionId);
/// In no team, and not among the supporters.
bool IsIdle(const Costume& costume);
/// May be used up or sold: present, idle and unlocked.
bool IsExpendable(const Costume& costume);

struct TeamPlace {
    Const::DeckTeamID teamId = Const::DeckTeamID::None;
    bool isMainCostume = false;
};
/// Where the costume stands among teams A, B and C of a deck.
TeamPlace GetDeckTeamID(int deckId, int possessionId);

}  // namespace CostumeUtil
