#pragma once

#include "app/picture_slot.h"
#include "data/records/panel_battle.h"

/// The client's copy of the combatants. It holds what the server has said, and computes nothing of the battle.
namespace orsol::battle {

inline constexpr int kMemberSlots = 4, kEnemySlots = 3, kSkillSlots = 3;
/// Team A's last slot holds the borrowed supporter.
inline constexpr int kSupporterTeam = 0, kSupporterSlot = 3;

using ConditionList = std::vector<Ref<OrsolResponse::BattleCondition>>;

/// Absent where the server's list ends before that slot.
template <class T>
Ref<T> RecordAt(const RefList<T>& records, int slot) {
    return slot >= 0 && slot < records.size() ? records[slot] : nullptr;
}

/// How full a gauge of either battle is drawn, from 0 to 1. As long as anything is left, some of it can be seen.
float GaugeFill(int value, int maximum);

/// What members and enemies have in common.
class CombatantStatus {
public:
    /// False for an empty slot.
    bool IsExist = false;
    ElementType Element = ElementType::None;
    int MaxHp = 0, CurHp = 0;
    ConditionList Conditions;

    bool IsAlive() const { return IsExist && CurHp > 0; }
    void ApplyDamage(int damage) { ChangeHp(-std::int64_t{damage}); }
    void ApplyRecovery(int recovery) { ChangeHp(recovery); }
    void SetConditionFromResponse(const RefList<OrsolResponse::BattleCondition>& conditions);

private:
    void ChangeHp(std::int64_t by);
};

class MemberStatus : public CombatantStatus {
public:
    int Index = 0, CharacterId = 0, IconId = 0;
    RarityType Rarity{};
    /// Nothing where she has no skill.
    std::array<std::optional<OrsolResponse::BattleSkill>, kSkillSlots> Skills;
    int Atk = 0;
    /// While a hit is applied, her panel keeps its look.
    bool IsEffectPlaying = false;

    void InitFromResponse(int index, const Ref<OrsolResponse::BattleMember>& member);
    /// Takes HP, skill turns and conditions.
    void UpdateFromResponse(const Ref<OrsolResponse::BattleMember>& member);

    bool CanInvokeSkill(int skill) const { return Skills.at(skill) && Skills[skill]->turn < 1; }
    /// She is paralysed or asleep.
    bool IsApraxia() const;
    bool CanAct() const { return IsAlive() && !IsApraxia(); }
    /// Fetches all her pictures ahead of their use. Those that are asked for later wait behind them.
    void LoadSprite();
    bool IsLoadSpriteFinished() const { return loadSpriteCount_ == 0; }

    void GetMemberIcon(const PictureTarget& target) const;
    void GetMemberFooterIcon(const PictureTarget& target) const;
    void GetMemberLargeIcon(const PictureTarget& target) const;
    /// For a skill that she lacks, both deliver nothing at once.
    void GetSkillSmallIcon(int skill, const PictureTarget& target) const;
    void GetSkillLargeIcon(int skill, const PictureTarget& target) const;

private:
    int loadSpriteCount_ = 0;
    engine::Scope loads_;
};

using MemberStatusList = std::vector<Ref<MemberStatus>>;

/// One status for each slot, however many records there are.
MemberStatusList BuildMemberStatuses(const RefList<OrsolResponse::BattleMember>& members);

class EnemyStatus : public CombatantStatus {
public:
    std::string Name;
    int ModelId = 0, TextureId = 0;
    int MaxCharge = 0, CurCharge = 0;
    ModeType Mode = ModeType::None;
    int MaxModeGauge = 0, CurModeGauge = 0;

    void InitFromResponse(const Ref<OrsolResponse::BattleEnemy>& enemy);
    /// Takes all but its name, look, element and greatest HP.
    void UpdateFromResponse(const Ref<OrsolResponse::BattleEnemy>& enemy);
};

}  // namespace orsol::battle
