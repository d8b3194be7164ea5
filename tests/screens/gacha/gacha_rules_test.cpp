/*
 * Checks the rules of the lotteries on hand-made replies, with no screen and no server. Two small
 * builders nest an option in a cost and a cost in a lottery, the shape in which the catalogue
 * arrives. From these the tests work out what a button offers, what may be drawn again, which
 * lotteries stay in the catalogue and when a countdown ends; the last two cover the costume that
 * is staged and the text of the rates. Gold, owned costumes, login data and the last draw are
 * shared state, which a test sets before it calls the rule.
 */
#include "data/game_data.h"
#include "data/records.h"
#include "data/records/login.h"
#include "screens/gacha/gacha_anim.h"
#include "screens/gacha/gacha_catalog.h"
#include "screens/gacha/gacha_contents_base.h"
#include "screens/gacha/gacha_play.h"
#include "screens/gacha/gacha_text_windows.h"
#include "tests/support/engine_test.h"

namespace {

using R = OrsolResponse;
using GachaRules = EngineTest;
using testing::ElementsAre;
using testing::EndsWith;

// The key is the number of draws as text, and "0" stands for a number that is worked out from what
// the player can pay.
R::LotCost CostWith(const std::string& key, R::LotCondition option, int owner = 0) {
    return {.owner = owner, .lotConditionDictionary = {{key, MakeRef<R::LotCondition>(std::move(option))}}};
}

// The cost is filed under the number of its type written as text, the same key by which the rules
// look it up.
Ref<R::LotParamDictionaryValue> GachaWith(GachaCostType use, R::LotCost cost) {
    const auto gacha = MakeRef<R::LotParamDictionaryValue>();
    gacha->lotResourcesDictionary[std::to_string(int(use))] = MakeRef<R::LotCost>(std::move(cost));
    return gacha;
}

TEST_F(GachaRules, AnOfferHasTheDrawsThatCanBePaidForAndTheirPrice) {
    using enum GachaCostType;
    // A cap of 0 sets no limit of its own, yet 99999 gold still buys no more than 100 draws at
    // once. A fixed option keeps its ten draws even with no gold, and its count picks the price: 5
    // the first time, 9 the second. In the fifth row 2500 gold would pay for eight draws at 300,
    // but only 5 - 2 = 3 are left, so the price is 900.
    const struct {
        GachaCostType use;
        int gold;
        const char* key;
        R::LotCondition option;
        int cap, draws, price;
    } cases[] = {{Gold, 0, "10", {.cost = {5, 9}}, 0, 10, 5},
                 {Gold, 0, "10", {.count = 1, .cost = {5, 9}}, 0, 10, 9},
                 {Gold, 2500, "0", {.cost = {100, 300}}, 0, 8, 800},
                 {Gold, 99999, "0", {.cost = {3, 3}}, 0, 100, 300},
                 {Gold, 2500, "0", {.maxCount = 5, .count = 2, .cost = {300, 300}}, 10, 3, 900},
                 {Gold, 2500, "0", {.cost = {300, 300}}, 1, 1, 300},
                 {Gold, 200, "0", {.cost = {100, 300}}, 10, 1, 100},
                 {FreeGem, 0, "0", {.cost = {3, 3}}, 0, 1, 3}};
    for (const auto& c : cases) {
        GameData::userData->gold = c.gold;
        const auto offer = GachaOffer::Of(int(c.use), CostWith(c.key, c.option), c.key, c.cap);
        // The distance from the start of the table names the failing row.
        EXPECT_EQ(offer.playCount, c.draws) << &c - cases;
        EXPECT_EQ(offer.useCount, c.price) << &c - cases;
    }
}

TEST_F(GachaRules, AReplayIsOfferedWhileItsOptionLastsAndForAtLeastOneDraw) {
    // The last draw is remembered by its way of paying and its option. A replay needs both in the
    // new catalogue, so another option or another currency gives none.
    GachaResultArgments::use = int(GachaCostType::FreeGem);
    GachaResultArgments::variableCount = "0";
    const auto replay = [](GachaCostType use, const char* key, int count) {
        return GachaOffer::Replay(*GachaWith(use, CostWith(key, {.maxCount = 10, .count = count, .cost = {1, 3}})));
    };
    EXPECT_FALSE(replay(GachaCostType::FreeGem, "0", 10));
    EXPECT_FALSE(replay(GachaCostType::FreeGem, "1", 9));
    EXPECT_FALSE(replay(GachaCostType::Gold, "0", 9));
    // Nine of ten draws are used, so one is left. The ninth use lies beyond the two listed prices,
    // and the last of them, 3, applies. A player without gems still gets the offer, with a warning
    // in its question.
    EXPECT_THAT(replay(GachaCostType::FreeGem, "0", 9).value().Question("G"),
                EndsWith("消費ジェム:3個\nガチャ実施回数:1回\n<color=red>ジェムが足りません</color>"));
}

TEST_F(GachaRules, FilteringTakesAMemberOutWithHerGachaAndAnEmptyGroupOutOfItsTab) {
    R::LotTop top;
    const R::LotCondition endless{.cost = {1, 1}};
    // Lottery 1 is used up and lottery 4 has one draw left. Lottery 2 has no limit, as its maximum
    // is 0, while a maximum of -1 closes lottery 5 though nobody drew from it. Lottery 3 differs
    // from 2 only in its owner.
    top.lotParamDictionary = {{"1", GachaWith(GachaCostType::FreeGem, CostWith("1", {.maxCount = 1, .count = 1}))},
                              {"2", GachaWith(GachaCostType::Ticket, CostWith("1", endless))},
                              {"3", GachaWith(GachaCostType::Ticket, CostWith("1", endless, 1))},
                              {"4", GachaWith(GachaCostType::FreeGem, CostWith("1", {.maxCount = 2, .count = 1}))},
                              {"5", GachaWith(GachaCostType::FreeGem, CostWith("1", {.maxCount = -1}))}};
    *top.lotGroup.AddNew() = {.id = 10, .lotIds = {1, 2, 3, 4}, .charaIds = {21, 22, 23, 24}};
    *top.lotGroup.AddNew() = {.id = 11, .lotIds = {5, 1}};
    *top.lotTab.AddNew() = {.lotGroupId = {11, 10}};

    GachaCatalog::FilteringValidGacha(top);
    ASSERT_EQ(top.lotGroup.size(), 1);
    EXPECT_THAT(top.lotGroup[0]->lotIds.Items(), ElementsAre(2, 4));
    // Members are matched to lotteries by position, so both lists must lose the same places.
    EXPECT_THAT(top.lotGroup[0]->charaIds.Items(), ElementsAre(22, 24));
    EXPECT_THAT(top.lotTab[0]->lotGroupId.Items(), ElementsAre(10));
}

TEST_F(GachaRules, TheCountdownEndsOnceItsGachaCannotBeDrawn) {
    constexpr int kNewcomers = int(GachaContentsBase::GachaType::New);
    for (const int drawn : {0, 1}) {
        R::LotTop top;
        for (const int type : {1, kNewcomers}) {
            // Only the newcomers' lottery is ever used up. The other one stays open in both
            // rounds, which shows that it does not keep the countdown alive.
            const auto gacha =
                GachaWith(GachaCostType::FreeGem, CostWith("3", {.maxCount = 1, .count = drawn * (type != 1)}));
            gacha->type = type;
            top.lotParamDictionary[std::to_string(type)] = gacha;
        }
        // The call clears these fields, so each round starts with a record of its own.
        GameData::loginData = MakeRef<R::LoginData>();
        GameData::loginData->gachaTimeLimitType = kNewcomers;
        GameData::loginData->gachaTimeLimit = 99;
        GachaCatalog::EndTimeLimitIfDrawn(top);
        EXPECT_EQ(GameData::loginData->gachaTimeLimitType, drawn ? 0 : kNewcomers);
        EXPECT_EQ(GameData::loginData->gachaTimeLimit, drawn ? 0 : 99);
    }
}

TEST_F(GachaRules, TheRarestCostumeIsStagedAndAmongEqualsTheLastNewOne) {
    for (const auto& [id, rarity] : {std::pair{1, 3}, {2, 5}, {3, 5}, {4, 4}})
        *GameData::userCostumeList.AddNew() = {.possessionId = id, .rarity = rarity};
    const auto staged = [](std::vector<R::LotGetCostume> entries) {
        RefList<R::LotGetCostume> drawn;
        for (const auto& entry : entries) *drawn.AddNew() = entry;
        return GachaAnim::BestCostume(drawn)->possessionId;
    };
    // Rarity comes before newness: 4 wins though it is not new. Entry 99 belongs to no owned
    // costume and is passed over.
    EXPECT_EQ(staged({{1, 1}, {4, 0}, {99, 1}}), 4);
    EXPECT_EQ(staged({{2, 1}, {3, 0}}), 2);
    // Both of rarity 5 are new, so the later one wins; 4 comes later still, but is less rare.
    EXPECT_EQ(staged({{2, 1}, {3, 1}, {4, 1}}), 3);
}

TEST_F(GachaRules, TheRatesListCostumesByRarityUnderOneHeadingEach) {
    R::LotContents contents;
    for (const auto& [name, rarity, element] : {std::tuple{"a", 1, 1}, {"b", 4, 7}, {"c", 4, 3}})
        *contents.lotContentsCostumeList.AddNew() = {
            .name = name, .elementId = element, .rarity = rarity, .charaName = "M"};
    // The costumes go in with the least rare first and come out the other way round. Element 7
    // adds no bracket after the name, and the short N takes a second tab where SSR needs one.
    EXPECT_THAT(GachaContentsWindow::Describe(contents),
                EndsWith("(全 3種類)\n\n◆SSR\nSSR\t【b】 M\nSSR\t【c】 M（雷）\n\n◆N\t\nN\t\t【a】 M（火）\n"));
}

}  // namespace
