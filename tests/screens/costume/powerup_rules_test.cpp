/*
 * Checks the arithmetic and the choices behind strengthening a costume, without opening a screen.
 * The fixture builds one target that stands outside the player's own list, then each test fills
 * the shared GameData lists with materials and asks for a preview, a list, a count or a
 * recommendation. The rules read those lists and the level table from GameData, so the records
 * must be in place before the call. The numbers can be worked out by hand: the target needs 200
 * experience for its last level and takes two awakenings.
 */
#include "screens/costume/powerup_rules.h"

#include "data/game_data.h"
#include "data/item_util.h"
#include "screens/costume/costume_selection.h"
#include "screens/costume/warehouse_top.h"
#include "tests/support/engine_test.h"

using namespace Powerup;

namespace {

constexpr int kFire = 1, kWater = 2, kExp = 7, kOrb = 10;

/// The target is a fire SR at level 1 of 3, and each level takes 100 experience.
class PowerupRules : public EngineTest {
protected:
    PowerupRules() {
        GameData::costumeLevelTable[1] = {0, 100, 200, 300};
        *target = {.possessionId = 1000, .costumeId = 7};
        target->elementId = kFire;
        target->rarity = target->maxLevel = 3;
        target->level = target->levelGroupId = 1;
        target->maxExtendCount = 2;
    }

    // The result refers to the record that the list holds, so a test can keep it while it adds
    // more items.
    static const OrsolResponse::UserItem& Hold(int id, int type, int element, int exp, int rarity = 0, int count = 30) {
        return *GameData::userItemList.AddNew() = {.itemId = id,
                                                   .type = type,
                                                   .exp = exp,
                                                   .element = element,
                                                   .count = count,
                                                   .cost = 15,
                                                   .rarity = rarity};
    }

    static Costume Own(int id, int rarity, int level = 1, int element = kWater) {
        const auto costume = GameData::userCostumeList.AddNew();
        costume->possessionId = id;
        costume->rarity = rarity;
        costume->level = level;
        costume->elementId = element;
        // One point each keeps twenty materials far below the 200 that the target needs, so the
        // limit on their number is met before the one on experience.
        costume->powerupMaterialExp = 1;
        return costume;
    }

    Costume target = MakeRef<OrsolResponse::UserCostume>();
};

TEST_F(PowerupRules, CostumesOfTheTargetsElementGiveMoreAndThoseOfItsKindAwakenIt) {
    for (const auto& [element, kind, cost] : {std::tuple{kFire, 7, 15}, {kWater, 8, 24}}) {
        const auto material = Own(kind, 1, 1, element);
        material->costumeId = kind;
        material->cost = cost;
        material->powerupMaterialExp = 45;
    }
    // The fire costume gives half as much again, 67.5, and the water one its plain 45, which makes
    // 112 without the fraction. The 3 fits a tenth of the costs, 15 + 24 = 39, also rounded down.
    EXPECT_EQ(CalcAddExoAndUseGold(target, GameData::userCostumeList), (Preview{112, 3, 2, 1, 2}));
}

TEST_F(PowerupRules, ItemsCountInFullBeyondTheCaps) {
    Hold(1, kExp, 0, 100);
    Hold(2, kExp, kWater, 100);
    Hold(3, kOrb, kWater, 0, 3);
    // Item 1 has no element and still earns the extra half: 2 x 150 + 100 = 400, twice what the
    // target can use. Six items at 15 come to 90, a tenth of which is 9. Item 99 is not held, so
    // its five are left out of the count.
    EXPECT_EQ(CalcAddExoAndUseGold(target, ItemCounts{{1, 2}, {2, 1}, {3, 3}, {99, 5}}), (Preview{400, 9, 6, 2, 3}));
}

TEST_F(PowerupRules, ItemsThatSuitTheTargetAreListedFirst) {
    // The ids are added from high to low, so the expected order cannot come from the order of
    // adding. Item 3 has run out and item 2 is of another type; neither is listed.
    Hold(9, kOrb, 0, 0, 4);
    Hold(8, kExp, 0, 1);
    Hold(7, kOrb, 0, 0, 3);
    Hold(6, kExp, kFire, 1);
    Hold(5, kExp, kFire, 1);
    Hold(4, kOrb, 0, 0, 3);
    Hold(3, kExp, kFire, 1, 0, 0);
    Hold(2, 3, kFire, 1);
    std::vector<int> ids;
    for (const auto& item : ListMaterialItems(target)) ids.push_back(item->itemId);
    EXPECT_EQ(ids, (std::vector{5, 6, 7, 8, 9}));
}

TEST_F(PowerupRules, MaxChoosesTheFewestThatReachTheCap) {
    const auto &big = Hold(1, kExp, kFire, 100), &small = Hold(2, kExp, kWater, 1), &empty = Hold(3, kExp, 0, 0);
    const auto &orb = Hold(4, kOrb, 0, 0, 3), &scarce = Hold(5, kExp, kWater, 10, 0, 4),
               &half = Hold(6, kExp, kWater, 50);
    // The item's own entry in the selection is disregarded, so nine chosen already do not matter:
    // one gives 150, two reach 200.
    EXPECT_EQ(MaxUsefulCount(target, {{1, 9}}, big), 2);
    // Here the other item's 50 counts first, and the 150 of a single one fills the rest exactly.
    EXPECT_EQ(MaxUsefulCount(target, {{6, 1}}, big), 1);
    EXPECT_EQ(MaxUsefulCount(target, {{1, 2}}, half), 0);
    // A selection holds at most twenty items. The five chosen use up places though they give
    // nothing, which leaves 15.
    EXPECT_EQ(MaxUsefulCount(target, {{3, 5}}, small), 15);
    EXPECT_EQ(MaxUsefulCount(target, {}, scarce), 4);
    EXPECT_EQ(MaxUsefulCount(target, {}, orb), 2);
    EXPECT_EQ(MaxUsefulCount(target, {}, empty), 0);
}

TEST_F(PowerupRules, TheRecommendationTakesTheTwentyCheapest) {
    Own(1, 2);
    Own(2, 1, 5);
    Own(3, 3, 1, kFire);
    for (int id = 28; id >= 10; --id) Own(id, 1);
    const auto recommended = [&] { return PossessionIds(GetRecommendCostumes(target, GameData::userCostumeList)); };
    // By default only the nineteen of rarity 1 and level 1 qualify; costumes 1, 2 and 3 each fail
    // by rarity or level.
    EXPECT_EQ(recommended().size(), 19u);

    auto& conditions = GameData::costumePowerupRecommendMaterialArgs;
    conditions.RarityFlag = Const::RarityConditionFlags::Unconditional;
    conditions.LevelFlag = Const::LevelConditionFlags::Unconditional;
    ASSERT_EQ(recommended().size(), 20u);
    EXPECT_EQ(recommended().front(), 10);
    // Rarity weighs more than level: costume 2, of rarity 1 at level 5, takes the twentieth place
    // before costume 1, of rarity 2 at level 1.
    EXPECT_EQ(recommended().back(), 2);
    conditions.ElementFlag = Const::ElementConditionFlags::OnlySame;
    EXPECT_EQ(recommended(), std::vector{3});
    conditions = {};

    // Costumes of its own kind still awaken it at its highest level, until that cap is reached too.
    for (const int id : {12, 15, 18}) CostumeUtil::GetUserCostume(id)->costumeId = target->costumeId;
    CostumeUtil::GetUserCostume(10)->powerupMaterialExp = 200;
    // Costume 10 alone fills the experience, so 11 is passed over. 12 and 15 use up the two
    // awakenings, and 18 comes too late.
    EXPECT_EQ(recommended(), (std::vector{10, 12, 15}));
    target->extendCount = 1;
    target->exp = 200;
    EXPECT_EQ(recommended(), std::vector{12});
    target->extendCount = 2;
    EXPECT_TRUE(recommended().empty());
}

TEST(WarehouseNames, HoldNoTags) {
    for (const char* name : {"<B>a</b>", "a<i>", "<COLOR>", "<size=9>a</size>"})
        EXPECT_FALSE(WarehouseTop::IsAllowedName(name)) << name;
    for (const char* name : {"宝物庫", "a<b", "<COLOR=red>a</COLOR>"})
        EXPECT_TRUE(WarehouseTop::IsAllowedName(name)) << name;
}

}  // namespace
