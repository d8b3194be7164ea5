/*
 * Converts the stored battle switches to and from JSON numbers through one table, so that writing
 * and reading use the same keys.
 */
#include "app/battle_setting_data.h"

namespace {

// Renaming a key makes the value in existing records read as false.
constexpr std::pair<const char*, bool BattleSettingData::*> kStored[] = {
    {"auto_type", &BattleSettingData::IsAuto},
    {"is_auto_skill", &BattleSettingData::IsAutoSkill},
    {"is_double", &BattleSettingData::IsDouble},
    {"is_show_raid_log", &BattleSettingData::IsShowRaidLog},
};

}  // namespace

std::optional<Kp::Json::Object> BattleSettingData::Serialize() {
    Kp::Json::Object members;
    for (const auto& [key, field] : kStored) members.emplace_back(key, this->*field ? 1 : 0);
    return members;
}

void BattleSettingData::Deserialize(const Kp::Json& dic) {
    // Filled aside and assigned at the end, so a value that throws leaves every switch unchanged.
    auto read = *this;
    for (const auto& [key, field] : kStored) read.*field = dic[key].AsInt() > 0;
    *this = read;
}
