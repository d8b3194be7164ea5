#pragma once

#include "sandbox/server/fight.h"
#include "sandbox/server/map_run.h"

/// The rules of one wave of a panel battle. They know nothing of accounts or requests.
namespace sandbox {

// clang-format off

struct PanelCondition {
    RECORD_FIELDS(
        (orsol::battle::ConditionType, type, "type")
        (int, power, "power")  // percent
        (int, turns, "turns")
        (std::int64_t, endsAt, "ends_at")  // in place of turns, for one that the clock ends
    )
};

struct PanelFighter {
    RECORD_FIELDS(
        (int, slot, "slot")
        (Const::Element, element, "element")
        (int, maxHp, "max_hp")
        (int, hp, "hp")
        (int, atk, "atk")
        (RefList<SkillSlot>, skills, "skills")  // an enemy has one, which a full charge sets off
        (RefList<PanelCondition>, conditions, "conditions")
        // The rest is an enemy's.
        (Ref<EnemyRow>, row, "row")
        (int, charge, "charge")
        (orsol::battle::ModeType, mode, "mode")
        (int, modeGauge, "mode_gauge")
        (int, breakTurns, "break_turns")  // after the one in which it broke
    )
};

struct PanelFight {
    static constexpr int kFullRush = 100;
    RECORD_FIELDS(
        (RefList<PanelFighter>, members, "members")  // of the team that fights; an empty slot has none
        (RefList<PanelFighter>, enemies, "enemies")
        (int, rushGauge, "rush_gauge")
        (int, turn, "turn", 1)
    )
};

// clang-format on

using PanelEvents = RefList<R::BattleCommand::Detail>;

/// Brings that team on, with every skill ready.
void FieldTeam(PanelFight& fight, const MapTeam& team);
/// The enemies are measured against the run's members, so that any party has a few turns of work with them. A third of
/// what their costumes have grown is left out, so that growth pays.
void FieldEnemies(PanelFight& fight, const RefList<EnemyRow>& wave, const MapRun& run);
bool AnyStands(const RefList<PanelFighter>& side);
/// Whether the data files still have all monsters and skills in it.
bool IsIntact(const PanelFight& fight);
/// Removes the conditions whose time is up.
void ExpireConditions(PanelFight& fight, std::int64_t now);

/// One command, and the events that it leads to. A target that does not stand is replaced by one that does.
class PanelTurn {
public:
    PanelTurn(PanelFight& fight, std::int64_t now, Dice& dice) : fight_(fight), now_(now), dice_(dice) {}

    /// The members strike, then the enemies, and the turn ends.
    void Attack(int target);
    /// These two take no turn. They are false, and change nothing, when they cannot be used.
    bool UseSkill(int member, int skill, int target);
    bool Rush();
    /// A blow of another player of a raid, on the first enemy that stands. Returns its damage.
    int StrikeFromOutside(bool mayFell);

    PanelEvents events = kEmptyList;
    /// What the members have dealt, and what the enemies have left.
    int damageDealt = 0;
    RefList<RewardRow> drops;

private:
    using EventType = R::BattleCommand::Detail::Type;

    R::BattleCommand::Detail& Begin(EventType type, const PanelFighter& actor, std::string title = "",
                                    std::string message = "");
    R::BattleCommand::Detail::Action& Note(R::BattleCommand::Detail::Action::Type type, const PanelFighter& target);
    Ref<PanelFighter> TargetAmong(const RefList<PanelFighter>& side, int wanted);
    void EnemyActs(PanelFighter& enemy);
    void Cast(PanelFighter& user, int skillId, int target);
    void Strike(const PanelFighter& attacker, PanelFighter& target, int power);
    void Hurt(PanelFighter& target, int damage, orsol::battle::DamageType type, Const::Element element);
    void ChargeRush(int gain);
    void ChangeModes();
    void EndTurn();

    PanelFight& fight_;
    std::int64_t now_;
    Dice& dice_;
};

/// Gives her the skills that she brings to a panel battle, all of them ready.
void DescribePanelSkills(const R::UserCostume& costume, R::BattleMember& shown);
RefList<R::BattleMember> DescribeMembers(const PanelFight& fight, const MapTeam& team, std::int64_t now);
RefList<R::BattleEnemy> DescribeEnemies(const PanelFight& fight, std::int64_t now);

}  // namespace sandbox
