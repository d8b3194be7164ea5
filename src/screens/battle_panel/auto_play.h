#pragma once

#include "ui/battle/status.h"

/// What automatic play chooses.
namespace orsol::battle {

struct SkillChoice {
    int member = 0, skill = 0;
    bool operator==(const SkillChoice&) const = default;
};

/// Whether healing is called for: at half the HP or less.
bool CheckAutoUseSkillHp(int curHp, int maxHp);
/// The first skill, in slot and skill order, that is ready and of use.
std::optional<SkillChoice> ChooseAutoSkill(const MemberStatusList& members);

}  // namespace orsol::battle
