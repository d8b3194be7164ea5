/*
 * Builds the client's records for costumes, members and items out of the master data, and does the
 * level, experience and date arithmetic that they rest on. The functions that describe something
 * look its row up in the one shared `Master`, bring the level within its cap, and derive
 * everything else from the level so corrected. They hand out a new record on each call and know
 * nothing of any player, so what a player owns or has changed must be laid over the result by the
 * caller.
 */
#include "sandbox/server/master.h"

#include "data/local_date_time.h"

namespace sandbox {
namespace {

constexpr int kLevelGroup = 1;

// Grows in a straight line, multiplying before it divides so that little is lost to rounding. From
// 100 to 200 with a `maxLevel` of 11, level 6 gives 100 + 100 * 5 / 10 = 150, and level 13, past
// the end, gives 220. The `max` avoids a division by zero where `maxLevel` is 1.
int Grown(int first, int last, int level, int maxLevel) {
    return first + (last - first) * (level - 1) / std::max(maxLevel - 1, 1);
}

/// One option for each step of rarity above the first; which ones follows from the id.
void AddOptions(R::UserCostume& costume) {
    const auto& names = Master::Get().options;
    if (names.empty()) return;
    for (int slot = 0; slot < costume.rarity - 1; ++slot) {
        // Nothing is random here, so a costume gets the same options each time it is described.
        // With id 10 and 7 names, slots 0 to 3 take names 3, 5, 0 and 3, so a name can come twice.
        const auto& name = names.at((costume.costumeId + slot * 2 + slot / 3) % names.size());
        const auto option = costume.options.AddNew();
        option->type = name->type;
        // At rarity 4 this gives 400 for a percentage, 800 for a flat "SPD" and 6000 for any
        // other. The percentage is tested first, so it also decides for a "SPD" in percent.
        option->value = costume.rarity * (name->isPercent ? 100 : name->filterName == "SPD" ? 200 : 1500);
        // The slots open at levels 1, 10, 20 and so on; without the `max` the first would ask for
        // level 0.
        option->learningLevel = std::max(slot * 10, 1);
    }
}

}  // namespace

// The first call reads all the data files. No initializer of `Master` may call this, since the
// object would then still be under construction.
const Master& Master::Get() {
    static const Master master;
    return master;
}

int MemberRow::BirthdayNumber() const {
    const auto parts = engine::Split(engine::Replace(engine::Replace(birthday, "月", " "), "日", ""), " ");
    const auto month = engine::ParseInt(parts.front()), day = engine::ParseInt(parts.back());
    // The count matters because a text with a single number has it as both front and back.
    if (parts.size() != 2 || !month || !day)
        throw engine::LoadError(Format("the birthday of member {0} is not like 4月8日", id));
    // In this form dates sort as in the calendar, 408 before 1225, which `LastBirthday` relies on.
    return *month * 100 + *day;
}

int CostumeRow::LevelCap(int limitBreaks) const {
    return maxLevel + limitBreaks * Master::Get().rules.costumeLevelsPerBreak;
}

std::string ShownDate(std::int64_t time) { return LocalDateTime::FromUnixTime(time).ToString("yyyy/MM/dd HH:mm"); }

std::string DateText(std::int64_t time) { return LocalDateTime::FromUnixTime(time).ToString("yyyy-MM-dd HH:mm:ss"); }

// The inverse of `ExpForLevel`. With a step of 10, levels 2, 3 and 4 begin at 10, 30 and 60, so 35
// gives level 3 and exactly 60 gives level 4. Experience beyond `maxLevel` changes nothing.
int LevelForExp(int exp, int step, int maxLevel) {
    int level = 1;
    while (level < maxLevel && exp >= ExpForLevel(level + 1, step)) ++level;
    return level;
}

Ref<R::UserCostume> DescribeCostume(int costumeId, int level, int limitBreaks, int awakenings) {
    const Master& master = Master::Get();
    const CostumeRow& row = master.Costume(costumeId);
    const auto costume = MakeRef<R::UserCostume>();
    costume->costumeId = row.id;
    costume->name = row.name;
    costume->charaId = row.charaId;
    costume->charaName = master.Member(row.charaId).shortName;
    costume->elementId = row.element;
    costume->rarity = costume->optionRarity = row.rarity;
    costume->battleType = row.battleType;
    costume->maxLevel = row.LevelCap(limitBreaks);
    // The parameter is corrected too, because the experience, `hp` and `atk` below are computed
    // from it.
    costume->level = level = std::clamp(level, 1, costume->maxLevel);
    costume->levelGroupId = kLevelGroup;
    costume->exp = ExpForLevel(level, master.rules.costumeExpStep);
    // At the cap this equals `exp`, so nothing is left to gain.
    costume->nextLevelExp = ExpForLevel(std::min(level + 1, costume->maxLevel), master.rules.costumeExpStep);
    // Measured against the row's own `maxLevel` and not the raised cap, so a limit break lets the
    // values grow further without changing those of the levels below.
    costume->hp = Grown(row.hp, row.maxHp, level, row.maxLevel);
    costume->atk = Grown(row.atk, row.maxAtk, level, row.maxLevel);
    costume->spd = row.spd;
    costume->cost = row.cost;
    costume->limitbreakCount = limitBreaks;
    costume->maxLimitbreakCount = row.MaxLimitBreaks();
    costume->extendCount = awakenings;
    costume->maxExtendCount = row.MaxAwakenings();
    costume->limitbreakGroupId = row.id;
    costume->sellPrice = costume->powerupMaterialExp = 100 * row.rarity * row.rarity;
    // Rarity 5 gives 5 * 3 * 3 = 45. The `max` makes it 0 up to rarity 2; otherwise the square
    // would turn a negative difference into medals.
    costume->medal = 5 * std::max(row.rarity - 2, 0) * std::max(row.rarity - 2, 0);
    for (int slot = 0; slot < row.skills.size(); ++slot) {
        const SkillRow& skill = master.Skill(row.skills[slot]);
        *costume->skills.AddNew() = {.id = skill.id,
                                     .level = 1 + awakenings,
                                     .name = skill.name,
                                     .text = skill.text,
                                     .recast = skill.recast,
                                     .durationText = skill.durationText,
                                     .learningLevel = slot < row.skillBreaks.size() ? row.skillBreaks[slot] : 0,
                                     .icon = skill.icon};
    }
    // Comes after the fields above because it reads the id and the rarity from the record.
    AddOptions(*costume);
    return costume;
}

Ref<R::UserChara> DescribeMember(int charaId, int level, int limitBreaks) {
    const Master& master = Master::Get();
    const MemberRow& row = master.Member(charaId);
    const auto member = MakeRef<R::UserChara>();
    member->charaId = row.id;
    // Squads are counted from 1: with ten members each, ids 1 to 10 give 1 and id 11 gives 2.
    member->ordinal = (row.id - 1) / master.rules.membersPerSquad + 1;
    member->name = row.name;
    member->shortName = row.shortName;
    member->ruby = row.ruby;
    member->nickname = row.nickname;
    member->birthday = row.birthday;
    member->constellation = row.constellation;
    member->bloodType = row.bloodType;
    member->height = row.height;
    member->cv = row.cv;
    member->description = row.description;
    member->personality = row.personality;
    member->idle = row.idle;
    member->glad = row.glad;
    member->gree = row.gree;
    member->gacha = row.gacha;
    member->equippedCostumeId = row.defaultModelCostume;
    member->costumeHistory = {row.defaultModelCostume};
    member->equipedAccessoryFlag = member->possessionFlag = 1;
    member->maxLevel = master.rules.MemberLevelCap(limitBreaks);
    member->level = level = std::clamp(level, 1, member->maxLevel);
    member->exp = ExpForLevel(level, master.rules.memberExpStep);
    member->nextLevelExp = ExpForLevel(std::min(level + 1, member->maxLevel), master.rules.memberExpStep);
    member->limitbreakCount = limitBreaks;
    member->maxLimitbreakCount = master.rules.memberMaxBreaks;
    // Set only at the cap of the present breaks, and only while another break is left.
    member->limitbreakFlag = level == member->maxLevel && limitBreaks < member->maxLimitbreakCount;
    member->hpSynchroRate = member->atkSynchroRate = 99 + level;
    return member;
}

Ref<R::ResponseItem> DescribeItem(int itemId, int count) {
    const R::MstParam& row = Master::Get().Item(itemId);
    return MakeRef<R::ResponseItem>(R::ResponseItem{itemId, count, row.name, row.iconId});
}

}  // namespace sandbox
