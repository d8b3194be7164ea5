/*
 * Computes costume stats: base values scaled by the synchro rates of the character who wears the
 * costume, the share above 100 percent, and the totals of a group under its options. The functions
 * that take an id or a costume resolve it first, then its wearer, and pass plain numbers on to
 * Scaled, Additional or Overall. For a group, GetOptions comes first, and its summed map then goes
 * into the GetOverall functions along with the main. Owned costumes and characters come from
 * GameData, which is only read here.
 */
#include "data/chara_util.h"
#include "data/costume_util.h"
#include "data/game_data.h"

namespace CostumeUtil {
namespace {

using engine::ToInt;

/// The option types that raise one stat: in hundredths of a point, and in hundredths of a percent.
struct StatOptions {
    int flat, rate;
};
// The numbers are option types, flat before rate: type 1 adds HP points and type 2 an HP
// percentage.
constexpr StatOptions kHpOptions{1, 2}, kAtkOptions{3, 4}, kSpdOptions{7, 8};

Costume Find(const Costumes& costumes, int possessionId) {
    // The null test allows for lists with absent entries.
    return costumes.Find([=](const Costume& costume) { return costume && costume->possessionId == possessionId; });
}

Ref<OrsolResponse::UserChara> Wearer(const Costume& costume) {
    // A wearer exists only if the costume does, so callers that have tested the wearer may read
    // the costume without a test of their own.
    return costume ? CharaUtil::GetUserChara(costume->charaId) : nullptr;
}

// Results are truncated, so the order of the single-precision steps shows in them.
float Scaled(int stat, int rate) { return float(stat) * (float(rate) / 100); }

int Additional(int stat, int rate) {
    // Lower rates would give a negative share, so they give 0. For a stat of 1000 at 150, the 50
    // above the base yields 500.
    return rate < Const::BaseCostumeSynchroRate ? 0 : ToInt(Scaled(stat, rate - Const::BaseCostumeSynchroRate));
}

int Overall(float stat, const Options& options, StatOptions types) {
    // Reads with contains and at, because the map is const and an option that nobody in the group
    // has must count as 0.
    const auto value = [&](int type) { return options.contains(type) ? float(options.at(type)) : 0.f; };
    // The flat points are added after the percentage and are not raised by it. With a stat of
    // 1000, a flat value of 500 and a rate value of 2500, this is 5 + 1.25 x 1000 = 1255.
    return ToInt(value(types.flat) / 100 + (value(types.rate) / 10000 + 1) * stat);
}

}  // namespace

Costume GetUserCostume(int possessionId) { return Find(GameData::userCostumeList, possessionId); }

Costume GetCostume(int costumeId) {
    return GameData::userCostumeList.Find([=](const Costume& costume) { return costume->costumeId == costumeId; });
}

int GetCostumeHp(const Costume& costume) {
    const auto wearer = Wearer(costume);
    return wearer ? GetCostumeHp(costume->hp, wearer->hpSynchroRate) : 0;
}

int GetCostumeAtk(const Costume& costume) {
    const auto wearer = Wearer(costume);
    return wearer ? GetCostumeAtk(costume->atk, wearer->atkSynchroRate) : 0;
}

// Speed has no synchro rate, so it needs no wearer and is the same whether or not the player has
// the character.
int GetCostumeSpd(const Costume& costume) { return costume ? costume->spd : 0; }
// HP and ATK are each truncated before they are added. With both at 7 and both rates at 150, each
// 10.5 becomes 10 and the power is 20, not 21.
int GetCostumePower(const Costume& costume) { return TotalPower(GetCostumeHp(costume), GetCostumeAtk(costume)); }

int GetCostumeHp(const Costumes& costumes, int possessionId) { return GetCostumeHp(Find(costumes, possessionId)); }
int GetCostumeAtk(const Costumes& costumes, int possessionId) { return GetCostumeAtk(Find(costumes, possessionId)); }
int GetCostumeSpd(const Costumes& costumes, int possessionId) { return GetCostumeSpd(Find(costumes, possessionId)); }
int GetCostumePower(const Costumes& costumes, int possessionId) {
    return GetCostumePower(Find(costumes, possessionId));
}

int GetCostumeHp(int hp, int synchroRate) { return ToInt(Scaled(hp, synchroRate)); }
int GetCostumeAtk(int atk, int synchroRate) { return ToInt(Scaled(atk, synchroRate)); }
// Added as double, so the sum of two large values does not overflow int.
int TotalPower(int hp, int atk) { return ToInt(double(hp) + atk); }

int GetAdditionalCostumeHp(int possessionId) { return GetAdditionalCostumeHp(GetUserCostume(possessionId)); }
int GetAdditionalCostumeAtk(int possessionId) { return GetAdditionalCostumeAtk(GetUserCostume(possessionId)); }

int GetAdditionalCostumeHp(const Costume& costume) {
    const auto wearer = Wearer(costume);
    return wearer ? Additional(costume->hp, wearer->hpSynchroRate) : 0;
}

int GetAdditionalCostumeAtk(const Costume& costume) {
    const auto wearer = Wearer(costume);
    return wearer ? Additional(costume->atk, wearer->atkSynchroRate) : 0;
}

int GetAdditionalCostumeHp(int hp, int synchroRate) { return Additional(hp, synchroRate); }
int GetAdditionalCostumeAtk(int atk, int synchroRate) { return Additional(atk, synchroRate); }

Options GetOptions(const std::vector<int>& possessionIds) {
    Costumes group;
    // Ids that are not owned still take a place at this point, so the front is the main's place
    // and not the first costume found.
    for (const int id : possessionIds) group.push_back(GetUserCostume(id));
    // Must be read before the removal below, or an assist could move to the front and lend its
    // element to the group. Without a main the element is 0.
    const int mainElement = !group.empty() && group.front() ? group.front()->elementId : 0;
    group.RemoveIf([](const Costume& costume) { return !costume; });
    return GetOptions(group, mainElement);
}

Options GetOptions(const Costumes& group, int mainElement) {
    Options options;
    for (int place = 0; place < group.size(); ++place) {
        const Costume& costume = group[place];
        if (!costume) continue;
        // The main at place 0 gets no bonus for matching itself. An assist's value is truncated
        // option by option before it is summed: 105 x 1.1 = 115.5 counts as 115, and two of them
        // make 230.
        const bool bonus = place > 0 && costume->elementId == mainElement;
        for (const auto& option : costume->options)
            if (costume->level >= option->learningLevel)
                options[option->type] += bonus ? ToInt(float(option->value) * Const::OptionBonusValue) : option->value;
    }
    return options;
}

int GetOverallHp(int possessionId, const Options& options) {
    const Costume costume = GetUserCostume(possessionId);
    const auto wearer = Wearer(costume);
    return wearer ? GetOverallHpN(wearer->hpSynchroRate, costume->hp, options) : 0;
}

int GetOverallAtk(int possessionId, const Options& options) {
    const Costume costume = GetUserCostume(possessionId);
    const auto wearer = Wearer(costume);
    return wearer ? GetOverallAtkN(wearer->atkSynchroRate, costume->atk, options) : 0;
}

int GetOverallSpd(int possessionId, const Options& options) {
    const Costume costume = GetUserCostume(possessionId);
    return costume ? GetOverallSpdN(costume->spd, options) : 0;
}

int GetOverallHpN(int hpSynchroRate, int hp, const Options& options) {
    // The scaled stat goes in untruncated, so only the final result is cut. A stat of 7 at 150 is
    // 10.5, and a rate value of 10000 doubles it to 21; cutting first would give 20.
    return Overall(Scaled(hp, hpSynchroRate), options, kHpOptions);
}

int GetOverallAtkN(int atkSynchroRate, int atk, const Options& options) {
    return Overall(Scaled(atk, atkSynchroRate), options, kAtkOptions);
}

int GetOverallSpdN(int spd, const Options& options) { return Overall(float(spd), options, kSpdOptions); }

bool IsCompleteLimitbreak(const Costume& costume) {
    // The null test has to come first. A costume in limit break group 0 counts as complete
    // whatever its counts say.
    return !costume || costume->limitbreakCount >= costume->maxLimitbreakCount || costume->limitbreakGroupId == 0;
}

bool IsCompleteLimitbreak(int possessionId) { return IsCompleteLimitbreak(GetUserCostume(possessionId)); }

}  // namespace CostumeUtil
