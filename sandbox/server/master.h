#pragma once

#include <filesystem>

#include "data/records/item.h"
#include "data/records/player.h"
#include "engine/platform/files.h"
#include "sandbox/server/data_files.h"

namespace sandbox {

using R = OrsolResponse;

// clang-format off

struct MemberRow {
    RECORD_FIELDS(
        (int, id, "id")
        (std::string, name, "name")
        (std::string, shortName, "short_name")
        (std::string, ruby, "ruby")
        (std::string, nickname, "nickname")
        (std::string, birthday, "birthday")
        (std::string, constellation, "constellation")
        (std::string, bloodType, "blood_type")
        (std::string, height, "height")
        (std::string, cv, "cv")
        (std::string, description, "description")
        (int, element, "element")
        (int, personality, "personality")
        (int, idle, "idle")
        (int, glad, "glad")
        (int, gree, "gree")
        (int, gacha, "gacha")
        (int, defaultModelCostume, "default_model_costume")
    )

    /// 408 for 4月8日. Throws for a text of another form.
    int BirthdayNumber() const;
};

struct CostumeRow {
    RECORD_FIELDS(
        (int, id, "id")
        (int, charaId, "chara_id")
        (std::string, name, "name")
        (int, element, "element")
        (int, rarity, "rarity")
        (int, battleType, "battle_type")
        (int, modelCostume, "model_costume")
        (int, hp, "hp")  // at level 1
        (int, maxHp, "max_hp")  // at `maxLevel`; beyond it they go on growing as before
        (int, atk, "atk")
        (int, maxAtk, "max_atk")
        (int, spd, "spd")
        (int, maxLevel, "max_level")  // before any limit break
        (int, cost, "cost")
        (List<int>, skills, "skills")
        (List<int>, skillBreaks, "skill_breaks")  // the limit breaks that each skill needs; none where it ends
    )

    int MaxLimitBreaks() const { return rarity - 1; }
    int MaxAwakenings() const { return rarity - 1; }
    int LevelCap(int limitBreaks) const;
};

/// A model costume: what a member's figure wears.
struct OutfitRow {
    RECORD_FIELDS(
        (int, id, "id")
        (int, charaId, "chara_id")
        (std::string, name, "name")
        (int, type, "costume_type")
        (int, poseId, "pose_id")  // its special pose and face, if any
        (int, faceId, "face_id")
    )
};

struct SkillRow {
    RECORD_FIELDS(
        (int, id, "id")
        (std::string, name, "name")
        (std::string, text, "text")
        (int, type, "type")
        (std::string, target, "target")
        (int, element, "element")
        (int, power, "power")  // percent
        (int, recast, "recast")
        (int, effect, "effect")
        (int, turns, "turns")
        (std::string, durationText, "duration_text")
        (int, icon, "icon")
    )
};

/// What a player starts with.
struct Outfitting {
    RECORD_FIELDS(
        (int, rank, "rank")
        (int, gold, "gold")
        (int, gems, "gems")
        (int, friendPoints, "friend_points")
        (int, medals, "medals")
        (List<int>, costumes, "costumes")
        (List<int>, outfits, "outfits")
        (RefList<R::ResponseItem>, items, "items")
    )
};

struct Rules {
    RECORD_FIELDS(
        // Going from level n to the next takes n steps of experience.
        (int, costumeExpStep, "costume_exp_step")
        (int, memberExpStep, "member_exp_step")
        (int, rankExpStep, "rank_exp_step")
        (int, memberMaxLevel, "member_max_level")  // before any limit break
        (int, memberMaxBreaks, "member_max_breaks")
        (int, memberLevelsPerBreak, "member_levels_per_break")
        (int, costumeLevelsPerBreak, "costume_levels_per_break")
        (int, membersPerSquad, "members_per_squad")  // a squad is a page of the member list
        (int, maxRank, "max_rank")
        (int, baseAp, "base_ap")  // each rank adds one
        (int, costumeBox, "costume_box")
        (int, costumeBoxLimit, "costume_box_limit")
        (int, warehouseCapacity, "warehouse_capacity")
        (int, teams, "teams")
        (List<int>, partners, "partners")  // up to three, for the tutorial offers no more
        (Outfitting, start, "start")
        (Outfitting, veteran, "veteran")
        (List<std::string>, rivals, "rivals")  // names of the made-up other players
    )

    int MemberLevelCap(int limitBreaks) const { return memberMaxLevel + limitBreaks * memberLevelsPerBreak; }
};

// clang-format on

/// The master data that every topic needs. Read once and never changed.
struct Master {
    static const Master& Get();

    Rules rules = ReadDataFile<Rules>("rules");
    RefList<MemberRow> members = ReadDataFile<RefList<MemberRow>>("members");
    RefList<CostumeRow> costumes = ReadDataFile<RefList<CostumeRow>>("costumes");
    RefList<OutfitRow> outfits = ReadDataFile<RefList<OutfitRow>>("model_costumes");
    RefList<SkillRow> skills = ReadDataFile<RefList<SkillRow>>("skills");
    RefList<R::MstParam> items = ReadDataFile<RefList<R::MstParam>>("items");
    RefList<R::MstParam> itemExchanges = ReadDataFile<RefList<R::MstParam>>("item_exchanges");
    RefList<R::OptionName> options = ReadDataFile<RefList<R::OptionName>>("options");

    /// See `RowOf`. What a request names is looked up with `ById`, and refused when it is absent.
    const MemberRow& Member(int id) const { return RowOf("members", members, id); }
    const CostumeRow& Costume(int id) const { return RowOf("costumes", costumes, id); }
    const OutfitRow& Outfit(int id) const { return RowOf("model_costumes", outfits, id); }
    const SkillRow& Skill(int id) const { return RowOf("skills", skills, id); }
    const R::MstParam& Item(int id) const { return RowOf("items", items, id); }
};

inline constexpr std::int64_t kDaySeconds = 24 * 3600;
/// Unix seconds as replies write them: "yyyy-MM-dd HH:mm:ss", in Japan.
std::string DateText(std::int64_t time);
/// The same for a date that the client shows as it comes: "yyyy/MM/dd HH:mm".
std::string ShownDate(std::int64_t time);

/// The total experience at which a level is reached.
constexpr int ExpForLevel(int level, int step) { return step * level * (level - 1) / 2; }
int LevelForExp(int exp, int step, int maxLevel);
/// Adds as much as fits below the cap. One that has been lowered takes nothing back.
constexpr void GainUpTo(int cap, int& value, int gained) { value += std::min(gained, std::max(cap - value, 0)); }

/// The client's records for a costume, a member and an amount of an item. An unknown id throws.
Ref<R::UserCostume> DescribeCostume(int costumeId, int level = 1, int limitBreaks = 0, int awakenings = 0);
Ref<R::UserChara> DescribeMember(int charaId, int level = 1, int limitBreaks = 0);
Ref<R::ResponseItem> DescribeItem(int itemId, int count);

}  // namespace sandbox
