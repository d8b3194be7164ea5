/*
 * Describes a whole battle as plain records that are read from JSON and turned into the server's
 * response types. Each field list gives the type, the member and its key in the file. After
 * loading, Initialize has to number the combatants before anything is converted, and the
 * ToResponse methods then go down from the two sides to their combatants and skills. Slots are
 * fixed members held by value, so an empty one is marked by its flag, and the pointers that ToList
 * and Combatants hand out live only as long as this object.
 */
#pragma once

#include "screens/battle/battle_assets.h"

namespace orsol::battle2 {

// clang-format off

/// A battle written down in a JSON file, for trying the scene without a server. `record::DeepCopy` copies any part.
class BattleData : public engine::Asset {
public:
    // Counts from 1, so a value of 0 has no name here. Describe passes the number on unchanged,
    // and it must mean the same element in Const::Element.
    enum class ElementType { 火 = 1, 水, 雷, 風, 光, 闇 };

    struct Skill {
        // Must keep the order of SkillType from Attack on, because ToResponse converts by offset:
        // the third kind here becomes the second after Attack.
        enum class Type { 攻撃, 回復, 蘇生, バフ, デバフ };

        struct Effect {
            // Has no named values, so a field of this type just carries a number.
            enum class Type {};
            enum class ValueType { 対象最大HP比率, 対象現HP比率, 対象残HP比率, 自身最大HP比率, 自身現HP比率, 自身残HP比率,
                                   効果1発揮値倍率 };
            // Only the two kinds chosen by hand, 味方単体手動 and 敵単体手動, affect the response; the others
            // leave the skill's manual type as it was.
            enum class TargetType { 自身, 味方全体, 味方単体手動, 味方単体自動, 敵全体, 敵単体手動, 敵単体自動 };
            enum class AutoTargetType { index順, ランダム, HP比率が高い, HP比率が低い, 最大HPが高い, 最大HPが低い, 現HPが高い,
                                        現HPが低い, ATKが高い, ATKが低い, DEFが高い, DEFが低い, SPDが高い, SPDが低い };
            RECORD_FIELDS(
                (Type, type, "type")
                (int, index, "index")
                (ElementType, element, "element")
                (ValueType, valueType, "value_type")
                (int, value1, "value1")
                (int, value2, "value2")
                (int, limit, "limit")
                (TargetType, targetType, "target_type")
                (AutoTargetType, autoTargetType, "auto_target_type")
                (int, duration, "duration")
                (int, success, "success")
                (int, effectId, "effect_id")
            )
        };

        // The recast and turn values reach the response only for skills. When a skill is converted
        // as the normal attack, both become 0.
        RECORD_FIELDS(
            (bool, isExists, "is_exists")
            (std::string, name, "name")
            (std::string, description, "description")
            (Type, type, "type")
            (int, iconId, "icon_id")
            (int, recast, "recast")
            (int, turn, "turn")
            (List<Effect>, effects, "effects")
        )

        /// Absent for an empty slot.
        Ref<Battle::Update::Member::Skill> ToResponse(bool isNormal) const;
    };

    struct Condition {
        RECORD_FIELDS((std::string, name, "name"))
    };

    struct Option {
        // Numbered in three runs: 1 to 36, then 101 to 104 for avoiding an ailment and 201 to 204
        // for inflicting it. A new entry in the middle of a run shifts the numbers after it, so
        // add one at the end of its run.
        enum class Type { HP固定値 = 1, HP倍率, ATK固定値, ATK倍率, DEF固定値, DEF倍率, SPD固定値, SPD倍率, クリ率, クリダメ,
                          バリア固定値, バリア倍率, HP回復, 被HP回復, リジェネ固定値, リジェネ倍率, 被毒ダメ減少固定値,
                          被毒ダメ減少倍率, 反撃率, 反撃ダメ, 再行動, ダメ上限, デバフ回避, デバフ命中, 回避, 命中,
                          初期行動ゲージ, 通常攻撃ダメ, スキルダメ, ZBダメ, 対弱体ダメ, 対暴走ダメ, 対スタンダメ, かばう,
                          ふんばり, 自動蘇生率, 毒回避 = 101, 麻痺回避, 睡眠回避, 魅了回避, 毒命中 = 201, 麻痺命中, 睡眠命中,
                          魅了命中 };
        RECORD_FIELDS(
            (Type, type, "type")
            (int, value, "value")
        )
    };

    /// What members and enemies share.
    struct Combatant {
        // Initialize overwrites index and ordinal whatever the file says and raises a member's
        // personality to at least 1. The action gauge is the starting fill, where 100 is full. A
        // combatant needs both HP and speed above zero to get a turn.
        RECORD_FIELDS(
            (bool, isExists, "is_exists")
            (int, index, "index")
            (int, ordinal, "ordinal")
            (int, iconId, "icon_id")
            (int, personality, "personality")
            (ElementType, element, "element")
            (int, maxHp, "max_hp")
            (int, curHp, "cur_hp")
            (int, atk, "atk")
            (int, def, "def")
            (int, spd, "spd")
            (int, actionGauge, "action_gauge")
            (Skill, normal, "normal")
            (List<Condition>, conditions, "conditions")
        )

        RefList<Battle::Update::Condition> ToResponseConditions() const { return kEmptyList; }
    };

    struct Members {
        struct Member : Combatant {
            DERIVED_RECORD_FIELDS(Combatant,
                (int, characterId, "character_id")
                (int, costumeId, "costume_id")
                (Skill, skill1, "skill1")
                (Skill, skill2, "skill2")
                (Skill, skill3, "skill3")
                (List<Option>, options, "options")
            )

            std::vector<Skill> GetSkills() const { return {normal, skill1, skill2, skill3}; }
            // Slot 0 is the normal attack and 1 to 3 are the skills; any other number throws
            // std::out_of_range. The result is a copy, so changing it does not change the member.
            Skill GetSkill(int slot) const { return GetSkills().at(slot); }
            RefList<Battle::Update::Member::Skill> ToResponseSkills() const;
        };

        // Six slots, though BattlePosition has places for only four members and answers with the
        // reserve for numbers 4 and 5.
        RECORD_FIELDS(
            (Member, member0, "member0")
            (Member, member1, "member1")
            (Member, member2, "member2")
            (Member, member3, "member3")
            (Member, member4, "member4")
            (Member, member5, "member5")
        )

        /// Borrowed.
        std::array<Member*, 6> ToList() { return {&member0, &member1, &member2, &member3, &member4, &member5}; }
        /// One entry for each slot, absent where it is empty.
        RefList<Battle::Update::Member> ToResponse();
    };

    struct Enemies {
        struct Enemy : Combatant {
            // This and the model type below are converted to the response by number, so their
            // order has to match the enumerations there.
            enum class Type { 通常, ビット, ボス };
            enum class ModelType { 敵, キャラ };
            DERIVED_RECORD_FIELDS(Combatant,
                (ModelType, modelType, "model_type")
                (int, textureId, "texture_id")
                (int, modelId, "model_id")
                (Type, type, "type")
                (Skill, overdrive, "overdrive")
                (List<Skill>, normalSpecialSkills, "normal_special_skills")
                (List<Skill>, overdriveSpecialSkills, "overdrive_special_skills")
            )
        };

        // As many slots as BattlePosition has enemy places. With the first index at 10, they get
        // 10 to 14.
        RECORD_FIELDS(
            (Enemy, enemy0, "enemy0")
            (Enemy, enemy1, "enemy1")
            (Enemy, enemy2, "enemy2")
            (Enemy, enemy3, "enemy3")
            (Enemy, enemy4, "enemy4")
        )

        std::array<Enemy*, 5> ToList() { return {&enemy0, &enemy1, &enemy2, &enemy3, &enemy4}; }
        // One entry for each slot, null where it is empty, as for members.
        RefList<Battle::Update::Enemy> ToResponse();
    };

    RECORD_FIELDS(
        (std::string, questName, "quest_name")
        (std::string, stageName, "stage_name")
        (std::string, bgmName, "bgm_name")
        (std::string, bgName, "bg_name")
        (Members, members, "members")
        (Enemies, enemies, "enemies")
    )

    static Ref<BattleData> Load(engine::AssetSource& source, std::string_view name);
    /// Numbers the combatants.
    void Initialize();
    /// Members, then enemies; borrowed.
    std::vector<Combatant*> Combatants();
};

// clang-format on

}  // namespace orsol::battle2
