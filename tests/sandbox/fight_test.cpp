/*
 * Plays fights with the sandbox server's battle code and checks its rules by the steps that a turn
 * returns and by the state of the fighters afterwards. MakeFight builds the party and brings in a
 * wave; PlayAs then forces who acts, while PlayStage follows the real turn order through all the
 * waves of a stage. Dice are made from fixed seeds, and many expected numbers belong to the sample
 * data, so a change of balance there can fail these tests as well as a change of the rules.
 * Members are numbered from 0 and enemies from 10.
 */
#include <gmock/gmock.h>

#include "sandbox/server/battle.h"

namespace sandbox {
namespace {

using orsol::battle2::FlyTextType;
using orsol::battle2::SkillType;
using Step = R::Battle::Action;
using testing::ElementsAre;

// Ids of sample rows, the first two of costumes and the others of monsters.
constexpr int kRozaria = 1010, kHealer = 1056, kSlime = 1, kGolem = 4;

// Gives each member its position in the party as index. The members go in before the wave, so with
// a party of one, fighters[1] is the first enemy.
Fight MakeFight(const std::vector<int>& costumes, const RefList<EnemyRow>& wave, Dice& dice, int level = 1) {
    Fight fight;
    for (const int id : costumes)
        fight.fighters.push_back(MakeMember(fight.fighters.size(), *DescribeCostume(id, level)));
    BeginWave(fight, wave, dice);
    return fight;
}

Ref<EnemyRow> Monster(int id, bool boss = false) { return MakeRef<EnemyRow>(EnemyRow{.monster = id, .boss = boss}); }

// Fills the gauge of the chosen fighter and empties all others, so that the next turn is its own.
// Index 10 lets the first enemy act.
Steps PlayAs(Fight& fight, int index, int slot, int target, Dice& dice) {
    for (const auto& fighter : fight.fighters) fighter->gauge = fighter->index == index ? Fighter::kFullGauge : 0;
    return PlayTurn(fight, slot, target, dice);
}

std::vector<Step::Type> TypesOf(const Steps& steps) {
    std::vector<Step::Type> types;
    for (const auto& step : steps) types.push_back(step->type);
    return types;
}

/// Plays a stage with the highest ready skill each turn; true when it is won.
bool PlayStage(const std::vector<int>& costumes, int level, const StageRow& stage, Dice& dice, Steps& seen) {
    // The stage needs at least one wave, since the first is read at once; callers that go through
    // arbitrary stages check this beforehand.
    SavedBattle battle{.questId = stage.questId, .stageId = stage.id};
    battle.fight = MakeFight(costumes, stage.waves.front(), dice, level);
    for (; battle.wave < stage.waves.size(); ++battle.wave) {
        SpawnWave(battle, dice);
        // Enemies are looked at first: when the last of both sides fall in the same turn, the wave
        // still counts as won.
        while (!Standing(battle.fight, true).empty()) {
            if (Standing(battle.fight, false).empty()) return false;
            const auto actor = FighterAt(battle.fight, TurnOrder(battle.fight, 1).at(0));
            // Counts down from the highest slot and relies on slot 0 being usable at any time, as
            // nothing else ends the search. The actor may also be an enemy.
            int slot = 3;
            while (!CanUse(*actor, slot)) --slot;
            seen.Append(PlayTurn(battle.fight, slot, -1, dice));
            // Whatever a turn heals or revives, nobody may end it above full health.
            for (const auto& fighter : battle.fight.fighters) EXPECT_LE(fighter->hp, fighter->maxHp);
        }
    }
    return true;
}

TEST(Fight, ASkillWaitsForItsLimitBreak) {
    constexpr int kGuardian = 1044, kSecondSkill = 2;
    // Both members have level 40, so the limit break, 0 or 1, is the only difference between them.
    EXPECT_FALSE(CanUse(*MakeMember(0, *DescribeCostume(kGuardian, 40, 0)), kSecondSkill));
    EXPECT_TRUE(CanUse(*MakeMember(0, *DescribeCostume(kGuardian, 40, 1)), kSecondSkill));
}

TEST(Fight, TheFasterActMoreOftenAndTheForecastComesTrue) {
    Dice dice(1);
    Fight fight = MakeFight({kRozaria}, {Monster(kGolem)}, dice);
    for (const auto& fighter : fight.fighters) {
        // Enough health for everyone to outlast the five turns, as a death would change the order.
        fighter->hp = fighter->maxHp = 100'000;
        fighter->gauge = 0;
        fighter->spd = fighter->IsEnemy() ? 40 : 100;
    }
    RunGauges(fight);
    const auto forecast = TurnOrder(fight, 5);
    // At speeds 100 and 40, the enemy needs two and a half times as long to fill its gauge. The
    // member acts at 1 and 2, the enemy at 2.5, then the member at 3 and 4.
    EXPECT_THAT(forecast, ElementsAre(0, 0, 10, 0, 0));
    for (const int index : forecast) EXPECT_EQ(PlayTurn(fight, 0, -1, dice).front()->index, index);
}

TEST(Fight, ElementsFormACycleAndAPair) {
    using enum Const::Element;
    // Rates are percentages: Fire hits Wind for 150 and gets 75 back, Light and Darkness hit each
    // other for 150, and Fire on Earth is a plain 100.
    for (const auto& [attack, defence, rate] : {std::tuple(Fire, Wind, 150),
                                                {Wind, Fire, 75},
                                                {Water, Earth, 75},
                                                {Light, Darkness, 150},
                                                {Darkness, Light, 150},
                                                {Fire, Earth, 100}})
        EXPECT_EQ(ElementRate(attack, defence), rate) << Format("{0} on {1}", attack, defence);
}

TEST(Fight, ASkillRestsForItsRecastAndAConditionForItsTurns) {
    Dice dice(1);
    Fight fight = MakeFight({1020}, {Monster(kGolem, true)}, dice);
    const auto member = FighterAt(fight, 0);
    // The second time, its condition lasts anew instead of standing twice.
    for (int use = 0; use < 2; ++use) PlayAs(fight, 0, 1, -1, dice);
    // Counts the member's own turns after the second use: the condition is there for three of them
    // and the skill rests for five. The size is compared with a bool, so it must be exactly 1 and
    // then 0, which also rules out a doubled condition.
    for (int turn = 0; turn < 5; ++turn) {
        EXPECT_FALSE(CanUse(*member, 1));
        EXPECT_EQ(member->afflictions.size(), turn < 3);
        PlayAs(fight, 0, 0, -1, dice);
    }
    EXPECT_TRUE(CanUse(*member, 1));
    // Slot 2 has not been used in this fight, so it is not a recast that holds it back.
    EXPECT_FALSE(CanUse(*member, 2));
}

TEST(Fight, EachAwakeningAddsATwentiethToAnyPower) {
    constexpr int kPoisoner = 1043;
    const auto use = [](int costume, int slot, int awakenings) {
        Dice dice(1);
        Fight fight = MakeFight({costume}, {Monster(kGolem)}, dice);
        // MakeFight takes no awakenings, so its member is replaced by one that has them, under the
        // same index.
        fight.fighters[0] = MakeMember(0, *DescribeCostume(costume, 1, 0, awakenings));
        fight.fighters[0]->atk = 1000;
        fight.fighters[1]->hp = fight.fighters[1]->maxHp = 100'000;
        const Steps steps = PlayAs(fight, 0, slot, -1, dice);
        // The enemy acts once before its health is read, so that a condition left on it can take
        // its share.
        PlayAs(fight, 10, 0, 0, dice);
        // The second step carries the effect, after the motion. The pair holds the number shown
        // there and the health that the enemy has lost.
        return std::pair(steps[1]->targets[0]->flyText->value, 100'000 - fight.fighters[1]->hp);
    };
    // A twentieth for each awakening: four turn 2000 into 2000 * 1.2 = 2400, and one turns 5000
    // into 5000 * 1.05 = 5250.
    EXPECT_EQ(use(kHealer, 1, 0).first, 2000);
    EXPECT_EQ(use(kHealer, 1, 4).first, 2400);
    EXPECT_EQ(use(kPoisoner, 2, 0).second, 5000);
    EXPECT_EQ(use(kPoisoner, 2, 1).second, 5250);
}

TEST(Fight, AConditionNeitherWeakensNorProlongsAStrongerOne) {
    constexpr int kAttackUp = 101;
    for (const bool strongFirst : {true, false}) {
        Dice dice(1);
        Fight fight = MakeFight({kRozaria}, {Monster(kGolem, true)}, dice);
        // Each entry is the condition, its power and its turns. The strong one lasts a single turn
        // and the weak one three, and the result must not depend on which came first.
        std::vector<Affliction> both{{kAttackUp, 60, 1}, {kAttackUp, 25, 3}};
        if (!strongFirst) std::ranges::reverse(both);
        for (const auto& one : both) Afflict(*fight.fighters[0], one);
        std::vector<int> turns;
        for (int turn = 0; turn < 3; ++turn) {
            const auto shown = DescribeAfflictions(*fight.fighters[0]);
            // Two are held but one is shown; the test stops otherwise, as the first entry is read
            // below.
            ASSERT_EQ(shown.size(), 1);
            EXPECT_EQ(fight.fighters[0]->afflictions[0]->power, turn == 0 ? 60 : 25);
            turns.push_back(shown[0]->turn);
            PlayAs(fight, 0, 0, -1, dice);
        }
        // The weaker one runs down behind the stronger: 60 shows its 1 turn, then 25 shows the 2
        // that are left of its 3, then 1.
        EXPECT_THAT(turns, ElementsAre(1, 2, 1));
    }
}

TEST(Fight, TheReserveReplacesTheFallenAndARevivedMemberWaitsForAPlace) {
    Dice dice(1);
    Fight fight = MakeFight({kHealer, kRozaria, kRozaria, kRozaria, kRozaria}, {Monster(kGolem, true)}, dice);
    // Set directly, so no step has told of the death yet; the next turn reports it together with
    // the arrival of the reserve.
    FighterAt(fight, 2)->hp = 0;
    EXPECT_THAT(TypesOf(PlayAs(fight, 0, 0, 10, dice)),
                ElementsAre(Step::Type::Motion, Step::Type::Effect, Step::Type::Dead, Step::Type::Arrival));
    EXPECT_EQ(FighterAt(fight, 4)->place, 2);

    // The healer's slot 3 brings member 2 back with half its health. Its place has been taken by
    // member 4, so having health is not enough to stand.
    PlayAs(fight, 0, 3, 2, dice);
    EXPECT_EQ(FighterAt(fight, 2)->hp, FighterAt(fight, 2)->maxHp / 2);
    EXPECT_FALSE(FighterAt(fight, 2)->IsStanding());
}

TEST(Fight, ABossRecallsItsEscortOnceAngryAndTakesItAlongButLootFallsOnce) {
    Dice dice(1);
    Fight fight = MakeFight({kRozaria}, {Monster(kSlime), Monster(kGolem, true)}, dice);
    const auto escort = FighterAt(fight, 10), boss = LeaderOf(fight);
    // Something to drop, since the steps below depend on the loot.
    escort->loot.AddNew();
    EXPECT_THAT(TypesOf(Wound(fight, *escort, 9999)), ElementsAre(Step::Type::Dead, Step::Type::ItemDrop));
    // A third of its health is gone before the turn; after the hit that follows, the boss is in
    // Overdrive and its escort is back.
    Wound(fight, *boss, boss->maxHp / 3);
    PlayAs(fight, 0, 0, 11, dice);
    EXPECT_EQ(boss->mode, BossMode::Overdrive);
    EXPECT_TRUE(escort->IsStanding());
    EXPECT_THAT(TypesOf(OpeningSteps(fight)), ElementsAre(Step::Type::ChangeMode));

    // The escort leaves with the boss without a step of its own, and its loot, dropped at its
    // first death, does not fall again.
    EXPECT_THAT(TypesOf(Wound(fight, *boss, boss->hp)), ElementsAre(Step::Type::Dead));
    EXPECT_TRUE(Standing(fight, true).empty());
}

TEST(Fight, ANewPlayerWinsTheFirstStagesAndLosesToTheDragon) {
    const std::vector<int> party{1011, 1021, 1032};
    Steps seen;
    // One set of dice runs through all four stages of a seed, while the party starts each stage
    // afresh at level 1.
    for (int seed = 0; seed < 20; ++seed) {
        Dice dice(seed);
        for (const auto& [quest, stage] : {std::pair(1, 1), {1, 3}, {2, 2}})
            EXPECT_TRUE(PlayStage(party, 1, FindStage(quest, stage), dice, seen)) << quest << " with seed " << seed;
        EXPECT_FALSE(PlayStage(party, 1, FindStage(17, 3), dice, seen)) << seed;
    }
}

/// Of 40 tries, by the team that the player's strongest costumes make.
int Wins(Player& player, const StageRow& stage, Dice& dice) {
    player.FillDeck(*player.Deck(1));
    std::vector<int> party;
    // Takes the costume in the first slot of each group and passes over empty ones, so the party
    // can be smaller than the number of groups.
    for (int group = 0; group < DeckUtil::MainGroupCount; ++group)
        if (const auto main = player.Costume(DeckUtil::GroupSlots(player.Deck(1)->deck, group).front()))
            party.push_back(main->costumeId);
    Steps seen;
    int wins = 0;
    // A stage without waves counts as won, and checking that first keeps PlayStage from reading a
    // first wave that is not there.
    for (int i = 0; i < 40; ++i) wins += stage.waves.empty() || PlayStage(party, 1, stage, dice, seen);
    return wins;
}

// With no draw, no power-up, no supporter and no wait for stamina: the team is made of the first clears' costumes.
TEST(Fight, WhatTheChaptersGiveWinsThemAndWhatTheyOpen) {
    // 32 of 40 tries are four wins in five. Each row below names a quest, the rank to be reached
    // by its end and the side quests to be winnable from then on.
    constexpr int kFewestWins = 32;
    const struct {
        int quest, rank;
        std::vector<int> opened;
    } way[]{{1, Const::UnlockFooterDiorama},
            {2, Const::UnlockBattleAuto, {4, 9, 10, 11, 12, 13}},
            {15, Const::UnlockRankDeckAssist, {5}},
            {16, Const::UnlockQuestArena, {8}},
            {17, Const::UnlockQuestRecommendedUser, {3}},
            {7, Const::UnlockDisableQuestExtream},
            {100000, Const::UnlockQuestExtream}};
    Player player = NewPlayer("", 0);
    Dice dice(1);
    for (const auto& [questId, rank, opened] : way) {
        const QuestRow& quest = FindQuest(questId);
        for (const auto& stage : quest.stages) {
            // Entry is paid from what the player has at that moment, so this also checks that
            // stamina lasts along the whole way.
            ASSERT_NO_THROW(PayForEntry(player, *stage)) << stage->name;
            EXPECT_GE(Wins(player, *stage, dice), kFewestWins) << stage->name;
            RecordClear(player, *stage);
            // Given after the fights, so a stage has to be won with the rewards of earlier ones.
            // Every stage on the way needs a first-clear reward, while that of a quest is
            // optional.
            Give(player, *stage->firstClear);
            player.GainRankExp(stage->rankExp);
        }
        if (quest.firstClear) Give(player, *quest.firstClear);
        EXPECT_GE(player.Rank(), rank) << quest.name;
        // Side quests are fought but neither paid for nor rewarded, so the main way never depends
        // on them.
        for (const int side : opened)
            for (const auto& stage : FindQuest(side).stages)
                if (stage->type == Const::StageType::Battle) {
                    EXPECT_GE(Wins(player, *stage, dice), kFewestWins) << stage->name;
                }
    }
    EXPECT_GE(Wins(player, FindStage(6, 1), dice), kFewestWins) << "the first of the extreme trials";
}

TEST(Fight, TheSampleStagesShowEverythingThatTheClientCanPlay) {
    Dice dice(1);
    Steps seen;
    for (const auto& quest : Quests())
        for (const auto& stage : quest->stages)
            for (int round = 0; round < 5 && !stage->waves.empty(); ++round)
                PlayStage({kHealer, 1012, 1041, 1045, 1024, 1063}, 1, *stage, dice, seen);

    // The values that no step is expected to show are put in beforehand, so that the sets can be
    // compared with all values of each enum. A set is sorted, so the order counts too.
    std::set<Step::Type> types{Step::Type::None};
    std::set<SkillType> skills{SkillType::Passive};
    std::set<FlyTextType> texts{FlyTextType::None};
    for (const auto& step : seen) {
        types.insert(step->type);
        skills.insert(step->skillType);
        for (const auto& target : step->targets)
            if (target->flyText) texts.insert(target->flyText->type);
    }
    EXPECT_THAT(types, testing::ElementsAreArray(engine::EnumValues<Step::Type>()));
    EXPECT_THAT(skills, testing::ElementsAreArray(engine::EnumValues<SkillType>()));
    EXPECT_THAT(texts, testing::ElementsAreArray(engine::EnumValues<FlyTextType>()));
    EXPECT_TRUE(seen.Find([](const auto& step) { return step->effectId > 0; })) << "no whole-field effect";
}

TEST(Fight, TheSampleStagesHoldEveryKindOfEnemy) {
    using Enemy = R::Battle::Update::Enemy;
    // No turn is played: each wave is set up once and its description read, so stages that a party
    // would lose count as well.
    Dice dice(1);
    std::set<Enemy::Type> ranks;
    std::set<Enemy::ModelType> models;
    for (const auto& quest : Quests())
        for (const auto& stage : quest->stages)
            for (const auto& wave : stage->waves)
                for (const auto update = Describe(MakeFight({kRozaria}, wave, dice));
                     const auto& enemy : update->enemies) {
                    ranks.insert(enemy->type);
                    models.insert(enemy->modelType);
                }
    EXPECT_THAT(ranks, testing::ElementsAreArray(engine::EnumValues<Enemy::Type>()));
    EXPECT_THAT(models, testing::ElementsAreArray(engine::EnumValues<Enemy::ModelType>()));
}

}  // namespace
}  // namespace sandbox
