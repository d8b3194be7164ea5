/*
 * Checks how the sandbox server grows, sells and stores costumes, by sending requests and then
 * reading the player's state directly. The fixture prepares costumes and items, and its helpers
 * turn a test's ids into request fields and pass them to Ask. Refusals matter as much as
 * successes: a refused request has to leave the player's belongings alone, so totals are compared
 * afterwards. Some tests write exp, gold or gems straight into the player to reach a state
 * quickly.
 */
#include "data/api.h"
#include "tests/sandbox/player_test.h"

namespace sandbox {
namespace {

class SandboxGrowth : public SandboxPlayer {
protected:
    // The ids below are member initialisers and exist before this body runs, which is why locked
    // can be used here though it is declared later.
    SandboxGrowth() {
        player.AddItem(300, 30);
        player.AddItem(900, 1);
        ById(player.costumes, locked)->locked = true;
    }

    Ref<R> PowerUp(const std::string& costumes, const std::string& items = "", int level = 1,
                   API api = API::PowerupCostume) {
        // Both lists arrive as ready-made, comma-separated text, so an empty string sends an empty
        // array.
        return Ask(api, Format(R"(,"target_costume":{0},"level":{1},"costumes":[{2}],"use_items":[{3}])", target, level,
                               costumes, items));
    }
    static std::string Item(int id, int count) { return Format(R"({{"item_id":{0},"count":{1}}})", id, count); }
    bool Move(int no, int id) {
        return !IsRefused(Ask(API::MoveCostumes, Format(R"(,"no":{0},"costumes":[{1}])", no, id)));
    }
    bool Buy(int no) { return !IsRefused(Ask(API::CreateWarehouse, Format(R"(,"no":{0})", no))); }

    const int target = player.AddCostume(1044)->id, spare = player.AddCostume(1010)->id;
    const int locked = player.AddCostume(1010)->id, inTeam = player.Deck(1)->deck[0];
};

TEST_F(SandboxGrowth, OnlyIdleUnlockedCostumesOfThePlayerAreUsedUpOrSoldAndEachOnce) {
    const int gold = player.gold, owned = player.costumes.size();
    // Spare alone would be acceptable, so the refusal must come from the second id; spare itself
    // makes the pair a duplicate.
    for (const int second : {locked, inTeam, spare, 9999}) {
        const auto ids = Format("{0},{1}", spare, second);
        EXPECT_TRUE(IsRefused(PowerUp(ids))) << second;
        EXPECT_TRUE(IsRefused(Ask(API::SellCostumes, Format(R"(,"costumes":[{0}])", ids)))) << second;
    }
    EXPECT_TRUE(IsRefused(PowerUp(std::to_string(target))));
    // None, too many, a negative count, an orb of another rarity, a potion, and more than the gold pays for.
    for (const auto& items : {std::string(), Item(300, 21), Item(300, -1), Item(900, 1), Item(710, 1), Item(300, 16)})
        EXPECT_TRUE(IsRefused(PowerUp("", items))) << items;
    // The level sent has to be the target's present one: it stands at 1 and this request says 2.
    EXPECT_TRUE(IsRefused(PowerUp("", Item(300, 1), 2)));
    EXPECT_EQ(player.gold, gold);
    EXPECT_EQ(player.costumes.size(), owned);
}

TEST_F(SandboxGrowth, APowerUpThatWouldChangeNothingIsRefused) {
    // 15,600 exp is level 40, the present cap, so a costume that brings only exp has nothing to
    // add.
    ById(player.costumes, target)->exp = 15'600;
    EXPECT_TRUE(IsRefused(PowerUp(std::to_string(spare), "", 40)));
    const int most = player.Costume(target)->maxExtendCount;
    // Runs one copy past the maximum: if that were 4, copies 0 to 3 would be taken and copy 4
    // refused.
    for (int copy = 0; copy <= most; ++copy)
        EXPECT_EQ(IsRefused(PowerUp(std::to_string(player.AddCostume(1044)->id), "", 40)), copy == most) << copy;
}

TEST_F(SandboxGrowth, APowerUpTakesNothingThatIsBeyondALoweredCap) {
    ById(player.costumes, target)->exp = 1'000'000;
    EXPECT_FALSE(IsRefused(PowerUp(std::to_string(player.AddCostume(1044)->id), "", 40)));
    EXPECT_EQ(ById(player.costumes, target)->exp, 1'000'000);
}

TEST_F(SandboxGrowth, APreviewChangesNothingAndEveryThirdPowerUpIsAGreatSuccess) {
    // An orb gives 750 exp, and the third power-up half as much again: 1500 + 1125 = 2625.
    for (const auto& [level, exp, great] : {std::tuple{1, 750, 0}, {9, 1500, 0}, {12, 2625, 1}}) {
        EXPECT_EQ(PowerUp("", Item(300, 1), level, API::ConfirmPowerupCostume)->powerupCostumeResult->greatSuccessFlag,
                  0);
        const auto result = PowerUp("", Item(300, 1), level)->powerupCostumeResult;
        EXPECT_EQ(result->exp, exp);
        EXPECT_EQ(result->greatSuccessFlag, great);
    }
    EXPECT_EQ(player.ItemCount(300), 27);
    EXPECT_EQ(player.gold, 3000 - 600);
}

TEST_F(SandboxGrowth, ALimitBreakNeedsTheLevelTheCrystalsAndTheGold) {
    const auto attempt = [&] {
        return !IsRefused(Ask(API::LimitbreakCostume, Format(R"(,"target_costume":{0})", target)));
    };
    for (const int lacking : {0, 1, 2, 3}) {
        ById(player.costumes, target)->exp = lacking == 0 ? 0 : 15'600;
        player.gold = lacking == 1 ? 5999 : 6000;
        // Adding the difference sets the count to exactly what one limit break costs, so nothing
        // may be left after the one success.
        player.AddItem(101, 3 - player.ItemCount(101));
        player.AddItem(110, (lacking == 2 ? 0 : 1) - player.ItemCount(110));
        EXPECT_EQ(attempt(), lacking == 3) << lacking;
    }
    EXPECT_EQ(player.Costume(target)->maxLevel, 45);
    EXPECT_EQ(player.gold + player.ItemCount(101) + player.ItemCount(110), 0);
}

TEST_F(SandboxGrowth, WarehousesAreBoughtInOrderAndOnlyThoseBoughtTakeCostumes) {
    EXPECT_FALSE(Move(1, spare));
    EXPECT_FALSE(Buy(1));
    player.gems = 500;
    // There are gems enough now, but number 1 has not been bought yet.
    EXPECT_FALSE(Buy(2));
    EXPECT_TRUE(Buy(1));
    EXPECT_FALSE(Buy(1));
    EXPECT_FALSE(Buy(2));
    EXPECT_EQ(player.gems, 450);
    EXPECT_FALSE(Move(1, inTeam));
    EXPECT_TRUE(Move(1, spare));
    EXPECT_TRUE(IsRefused(PowerUp(std::to_string(spare))));
}

}  // namespace
}  // namespace sandbox
