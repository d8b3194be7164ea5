#pragma once

#include "app/local_data.h"

/// The switches of the battles and the map board.
class BattleSettingData : public LocalData {
public:
    static constexpr const char* DATA_NAME = "battledata";

    BattleSettingData() { dataName = DATA_NAME; }

    bool IsAuto = false;
    bool IsAutoSkill = false;
    bool IsDouble = false;
    bool IsShowRaidLog = false;

    // The rest are not stored: they last for the run.
    bool IsAutoRush = false;
    bool IsShowElement = true;
    bool IsSkillConfirm = true;
    bool IsCameraEffect = true;
    bool IsAutoTeamSelectNextWave = false;
    bool IsAutoTeamSelectNextTeam = false;
    bool IsSkipMapEffect = false;
    bool IsAutoMapTeamSelect = false;
    bool IsAutoStartMapBattle = false;

protected:
    std::optional<Kp::Json::Object> Serialize() override;
    void Deserialize(const Kp::Json& dic) override;
};
