/*
 * Plays turns of the panel fight directly on a PanelFight, without requests or a player. Field
 * sets up one member and one enemy, and the helpers then make a fresh PanelTurn for each action,
 * so whatever lasts between turns has to live in the shared fight. The tests write gauges, waiting
 * times and hit points into it to reach a rule without long play.
 */
#include "sandbox/server/panel_fight.h"

#include <gmock/gmock.h>

namespace sandbox {
namespace {

using namespace orsol::battle;
using EventType = R::BattleCommand::Detail::Type;

/// The mage alone: her skills are a strike, a debuff that the clock ends, and sleep.
class PanelRules : public testing::Test {
protected:
    void Field(const EnemyRow& enemy, int level = 1) {
        const auto costume = DescribeCostume(1023, level);
        MapRun run;
        run.teams.AddNew()->members.push_back(MakeRef<MapMember>(MapMember{costume, costume->hp}));
        FieldTeam(fight, *run.teams[0]);
        FieldEnemies(fight, {MakeRef<EnemyRow>(enemy)}, run);
        // Raised only after the enemy is set up, so that it is measured against her real strength;
        // the million points then carry her through long fights.
        fight.members[0]->hp = fight.members[0]->maxHp = 1'000'000;
    }
    std::vector<EventType> Attack() {
        PanelTurn turn(fight, 0, dice);
        turn.Attack(-1);
        std::vector<EventType> types;
        for (const auto& event : turn.events) types.push_back(event->type);
        return types;
    }
    bool Use(int skill) { return PanelTurn(fight, 0, dice).UseSkill(0, skill, 0); }

    PanelFight fight;
    Dice dice{1};
};

TEST_F(PanelRules, GrowthPaysThoughTheEnemiesAreMeasuredAgainstTheParty) {
    const auto blows = [this](int level) {
        Field({.monster = 4}, level);
        // Enemy hit points per point of attack, a rough number of blows: if level 1 needed 10,
        // level 40 would have to need fewer than 8.
        return static_cast<float>(fight.enemies[0]->maxHp) / static_cast<float>(fight.members[0]->atk);
    };
    EXPECT_LT(blows(40), 0.8f * blows(1));
}

TEST_F(PanelRules, AFullChargePutsAMemberToSleepForATurn) {
    using enum EventType;
    Field({.monster = 2, .level = 50});
    Attack();
    Attack();
    EXPECT_THAT(Attack(), testing::ElementsAre(MemberAttack, EnemySkill));
    // With a full gauge, her sleep is what has to hold back the rush.
    fight.rushGauge = PanelFight::kFullRush;
    EXPECT_FALSE(Use(0) || PanelTurn(fight, 0, dice).Rush());
    EXPECT_THAT(Attack(), testing::ElementsAre(MemberSleep, EnemyAttack));
    EXPECT_TRUE(Use(0));
    // The skill was used a moment ago and has to wait, and she has no skills numbered 3 or -1.
    EXPECT_FALSE(Use(0) || Use(3) || Use(-1));
}

TEST_F(PanelRules, ATimedConditionEndsByTheClockAlone) {
    Field({.monster = 1, .level = 99});
    for (int use = 0; use < 2; ++use) {
        ASSERT_TRUE(Use(1));
        // Clears the waiting time so that the skill can be used again at once; the second use must
        // not add a second condition.
        fight.members[0]->skills[1]->wait = 0;
    }
    EXPECT_EQ(fight.enemies[0]->conditions.size(), 1);
    for (int turn = 0; turn < 6; ++turn) Attack();
    ExpireConditions(fight, 89);
    // Six turns have not ended the condition. The clock does: 1 is left at 89, and at exactly 90
    // it is gone.
    EXPECT_EQ(DescribeEnemies(fight, 89)[0]->conditions.at(0)->remaining, 1);
    ExpireConditions(fight, 90);
    EXPECT_TRUE(fight.enemies[0]->conditions.empty());
}

TEST_F(PanelRules, AHealStopsAtTheFullMeasure) {
    constexpr int kFirstAid = 21;
    Field({.monster = 1});
    PanelFighter& member = *fight.members[0];
    member.skills[0]->id = kFirstAid;
    // With one point missing, a heal that ignored the maximum would overshoot it.
    --member.hp;
    ASSERT_TRUE(Use(0));
    EXPECT_EQ(member.hp, member.maxHp);
}

TEST_F(PanelRules, ABossShrugsOffSleepAndGoesThroughItsModes) {
    using enum ModeType;
    Field({.monster = 5, .boss = true});
    ASSERT_TRUE(Use(2));
    EXPECT_TRUE(fight.enemies[0]->conditions.empty());
    std::vector modes{Normal};
    // The mode is read once a turn. The loop also stops when the boss falls, so a fight that ends
    // early fails the check below instead of running on.
    while (AnyStands(fight.enemies) && modes.size() < 4) {
        Attack();
        if (fight.enemies[0]->mode != modes.back()) modes.push_back(fight.enemies[0]->mode);
    }
    EXPECT_THAT(modes, testing::ElementsAre(Normal, OverDrive, Break, Normal));
}

}  // namespace
}  // namespace sandbox
