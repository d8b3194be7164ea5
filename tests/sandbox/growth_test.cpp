#include "tests/sandbox/player_test.h"

namespace sandbox {
namespace {

class SandboxGrowth : public SandboxPlayer {
protected:
    SandboxGrowth() {
        player.AddItem(300, 30);
        player.AddItem(900, 1);
        ById(player.costumes, locked)->locked = true;
    }

    Ref<R> PowerUp(const std::string& costumes, const std::string& items = "", int level = 1,
                   API api = API::PowerupCostume) {
        return Ask(api, Format(R"(,"target_costume":{0},"level":{1},"costumes":[{2}],"use_items":[{3}])", target, level,
                               costumes, items));
    }
    static std::string Item(int id, int count) { return Format(R"({{"item_id":{0},"count":{1}}})", id, count); }
    int Move(int no, int id) { return Ask(API::MoveCostumes, Format(R"(,"no":{0},"costumes":[{1}])", no, id))->returnCode; }
    int Buy(int no) { return Ask(API::CreateWarehouse, Format(R"(,"no":{0})", no))->returnCode; }

    const int target = player.AddCostume(1044)->id, spare = player.AddCostume(1010)->id;
    const int locked = player.AddCostume(1010)->id, inTeam = player.Deck(1)->deck[0];
};

TEST_F(SandboxGrowth, OnlyIdleUnlockedCostumesOfThePlayerAreUsedUpOrSoldAndEachOnce) {
    const int gold = player.gold, owned = player.costumes.size();
    for (const int second : {locked, inTeam, spare, 9999}) {
        const auto ids = Format("{0},{1}", spare, second);
        EXPECT_EQ(PowerUp(ids)->returnCode, kRefused) << second;
        EXPECT_EQ(Ask(API::SellCostumes, Format(R"(,"costumes":[{0}])", ids))->returnCode, kRefused) << second;
    }
    EXPECT_EQ(PowerUp(std::to_string(target))->returnCode, kRefused);
    // None, too many, a negative count, an orb of another rarity, a potion, and more than the gold pays for.
    for (const auto& items : {std::string(), Item(300, 21), Item(300, -1), Item(900, 1), Item(710, 1), Item(300, 16)})
        EXPECT_EQ(PowerUp("", items)->returnCode, kRefused) << items;
    EXPECT_EQ(PowerUp("", Item(300, 1), 2)->returnCode, kRefused);
    EXPECT_EQ(player.gold, gold);
    EXPECT_EQ(player.costumes.size(), owned);
}

TEST_F(SandboxGrowth, APreviewChangesNothingAndEveryThirdPowerUpIsAGreatSuccess) {
    for (const auto& [level, exp, great] : {std::tuple{1, 750, 0}, {9, 1500, 0}, {12, 2625, 1}}) {
        EXPECT_EQ(PowerUp("", Item(300, 1), level, API::ConfirmPowerupCostume)->powerupCostumeResult->greatSuccessFlag, 0);
        const auto result = PowerUp("", Item(300, 1), level)->powerupCostumeResult;
        EXPECT_EQ(result->exp, exp);
        EXPECT_EQ(result->greatSuccessFlag, great);
    }
    EXPECT_EQ(player.ItemCount(300), 27);
    EXPECT_EQ(player.gold, 3000 - 600);
}

TEST_F(SandboxGrowth, ALimitBreakNeedsTheLevelTheCrystalsAndTheGold) {
    const auto attempt = [&] { return Ask(API::LimitbreakCostume, Format(R"(,"target_costume":{0})", target))->returnCode; };
    for (const int lacking : {0, 1, 2, 3}) {
        ById(player.costumes, target)->exp = lacking == 0 ? 0 : 15'600;
        player.gold = lacking == 1 ? 5999 : 6000;
        player.AddItem(101, 3 - player.ItemCount(101));
        player.AddItem(110, (lacking == 2 ? 0 : 1) - player.ItemCount(110));
        EXPECT_EQ(attempt(), lacking < 3 ? kRefused : 0) << lacking;
    }
    EXPECT_EQ(player.Costume(target)->maxLevel, 45);
    EXPECT_EQ(player.gold + player.ItemCount(101) + player.ItemCount(110), 0);
}

TEST_F(SandboxGrowth, WarehousesAreBoughtInOrderAndOnlyThoseBoughtTakeCostumes) {
    EXPECT_EQ(Move(1, spare), kRefused);
    EXPECT_EQ(Buy(1), kRefused);
    player.gems = 500;
    EXPECT_EQ(Buy(2), kRefused);
    EXPECT_EQ(Buy(1), 0);
    EXPECT_EQ(Buy(1), kRefused);
    EXPECT_EQ(Buy(2), kRefused);
    EXPECT_EQ(player.gems, 450);
    EXPECT_EQ(Move(1, inTeam), kRefused);
    EXPECT_EQ(Move(1, spare), 0);
    EXPECT_EQ(PowerUp(std::to_string(spare))->returnCode, kRefused);
}

}  // namespace
}  // namespace sandbox
