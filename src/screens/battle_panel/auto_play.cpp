/*
 * Picks the skill that automatic play uses next, by weighing each ready skill against the HP of
 * those it would heal.
 */
#include "screens/battle_panel/auto_play.h"

namespace orsol::battle {
namespace {

/// No skill brings a fallen member back.
bool IsHurt(const Ref<MemberStatus>& member) {
    return member->IsAlive() && CheckAutoUseSkillHp(member->CurHp, member->MaxHp);
}

bool IsOfUse(OrsolResponse::BattleSkill::Type type, const Ref<MemberStatus>& user, const MemberStatusList& members) {
    using enum OrsolResponse::BattleSkill::Type;
    if (type == SelfHeal) return IsHurt(user);
    if (type == AllHeal) return std::ranges::any_of(members, IsHurt);
    // A type other than the two heals and Other is never chosen.
    return type == Other;
}

}  // namespace

// The limit is inclusive and not rounded: of 101 HP it is 50.5, so 50 qualifies and 51 does not.
bool CheckAutoUseSkillHp(int curHp, int maxHp) { return curHp <= maxHp * 0.5; }

std::optional<SkillChoice> ChooseAutoSkill(const MemberStatusList& members) {
    for (const auto& member : members)
        for (int skill = 0; skill < kSkillSlots && member->CanAct(); ++skill)
            if (member->CanInvokeSkill(skill) && IsOfUse(member->Skills[skill]->type, member, members))
                return SkillChoice{member->Index, skill};
    return std::nullopt;
}

}  // namespace orsol::battle
