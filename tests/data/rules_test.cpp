/*
 * Checks the game's rules on players, costumes, decks, items, draws and friends, as plain
 * calculations without scenes. The rules read their input from the global GameData, so each test
 * first fills its box, decks and master lists there and then compares results with numbers worked
 * out by hand. Costumes are named by possession id, counted from 1 in the order they are added,
 * and 0 stands for an empty slot. The last test covers the arguments that one scene leaves for the
 * next, and how they are restored and reset.
 */
#include "data/chara_util.h"
#include "data/costume_util.h"
#include "data/deck_util.h"
#include "data/diorama_argments.h"
#include "data/friend_util.h"
#include "data/gacha_util.h"
#include "data/game_data.h"
#include "data/hand_over.h"
#include "data/item_util.h"
#include "data/local_date_time.h"
#include "data/quest_util.h"
#include "data/screen_arguments.h"
#include "data/user_data_util.h"
#include "tests/support/engine_test.h"

namespace {

using namespace CostumeUtil;
using namespace DeckUtil;
using Const::DeckTeamID;
using Const::PriorityFlags;
using testing::ElementsAre;
using testing::IsEmpty;

class Rules : public EngineTest {
protected:
    /// An owned fire costume whose possession id is its place in the box, from 1.
    static Costume Own(int charaId, int level = 1) {
        // The character is added once, however many costumes it gets. A rate of 100 leaves the
        // costume's values as they are, so tests that do not set it can ignore it.
        if (!CharaUtil::GetUserChara(charaId))
            *GameData::userCharaList.AddNew() = {.charaId = charaId, .hpSynchroRate = 100, .atkSynchroRate = 100};
        const Costume costume = GameData::userCostumeList.AddNew();
        *costume = {.possessionId = GameData::userCostumeList.size(),
                    .charaId = charaId,
                    .elementId = 1,
                    .rarity = 1,
                    .level = level,
                    .battleType = 1};
        return costume;
    }
    // Replaces the deck with this id if there is one. Missing slots are filled with 0 up to the
    // given size, and a longer list is not cut.
    static void SetDeck(int deckId, Slots slots, std::size_t size = 0) {
        slots.resize(std::max(size, slots.size()));
        GameData::userDeckList.RemoveIf([=](const auto& deck) { return deck->deckId == deckId; });
        *GameData::userDeckList.AddNew() = {.deckId = deckId, .deck = slots};
    }
    static std::vector<int> Ids(const Costumes& costumes) {
        std::vector<int> ids;
        for (const auto& costume : costumes) ids.push_back(costume->possessionId);
        return ids;
    }
};

TEST_F(Rules, TheClockRunsOnFromServerTime) {
    EXPECT_EQ(LocalDateTime::FromDateTimeFormat("2037-12-31 23:59:59"), Const::UnixtimeMaxValue);
    for (const char* none : {"", "0000-00-00 00:00:00"}) EXPECT_EQ(LocalDateTime::FromDateTimeFormat(none), 0);
    // A wrong separator, a missing time and a day that does not exist each log an error and give
    // 0. The two empty forms above give 0 without one.
    for (const char* text : {"2037/12/31 23:59:59", "2037-12-31", "2037-02-30 00:00:00"}) {
        ExpectError(text);
        EXPECT_EQ(LocalDateTime::FromDateTimeFormat(text), 0) << text;
    }

    LocalDateTime::SetTime(1000);
    // Only the largest unit is shown, rounded down: 183600 seconds are 2 days and 3 hours, and
    // 86340 are 23 hours and 59 minutes. Less than a minute, or a time already past, shows as one
    // minute.
    const std::pair<int, const char*> texts[] = {{183600, "あと2日"}, {90000, "あと1日"}, {86340, "あと23時間"},
                                                 {3599, "あと59分"},  {30, "あと1分"},    {-3600, "あと1分"}};
    for (const auto& [seconds, text] : texts) EXPECT_EQ(LocalDateTime::FormDateTimeFormatStr(1000 + seconds), text);
    // Server time runs on with the frames, so 1000 becomes 1010 with the half second dropped. That
    // is 00:16:50 in UTC and 09:16:50 in Japan.
    engine::StepFrame(10.5f);
    EXPECT_EQ(LocalDateTime::Now().ToString("yyyy-MM-dd HH:mm:ss"), "1970-01-01 09:16:50");
    // A negative server time is not taken. The device's clock is used instead, and Now still gives
    // Japanese time, nine hours ahead of UTC.
    LocalDateTime::SetTime(-5);
    EXPECT_EQ(LocalDateTime::Unixtime(), 1'800'000'010) << "the device's time, wherever it is";
    EXPECT_EQ(LocalDateTime::Now(), engine::DateTime::FromUnix(1'800'000'010, 9 * 3600));
}

TEST_F(Rules, StaminaFollowsFromTheMomentItIsFull) {
    LocalDateTime::SetTime(1000);
    const struct {
        int fullAt, current, remain;
    } cases[] = {{0, 7, 0}, {1000, 50, 0}, {1180, 49, 180}, {1181, 48, 1}, {1500, 47, 140}, {33'400, 7, 180}};
    for (const auto& expected : cases) {
        *GameData::userData = {.ap = 7, .maxAp = 50, .apRecoveryTime = expected.fullAt};
        EXPECT_EQ(UserDataUtil::GetCurrentAp(), expected.current);
        EXPECT_EQ(UserDataUtil::GetApRemainTime(), expected.remain);
        EXPECT_EQ(ShopUtil::CheckApRecoveryByGem(),
                  expected.current == 50 ? ShopUtil::RecoveryCheck::AlreadyFull : ShopUtil::RecoveryCheck::NoGems);
    }
}

TEST_F(Rules, TheSumOfGemsDoesNotOverflow) {
    GameData::userData = MakeRef<OrsolResponse::UserData>();
    // Twice INT32_MAX does not fit into an int, so the sum has to be formed in a wider type and
    // then capped.
    GameData::userData->freeGem = GameData::userData->paidGem = INT32_MAX;
    EXPECT_EQ(UserDataUtil::GetGemCount(), INT32_MAX);
}

TEST_F(Rules, ItemsTakeTotalsAndAreCompletedFromTheMaster) {
    *GameData::itemMaster.AddNew() = {.id = 5, .name = "薬", .iconId = 9, .value = 3};
    *GameData::itemConvertMaster.AddNew() = {.srcItemId = 5, .destItemId = 6, .srcQuantity = 10, .destQuantity = 1};
    RefList<OrsolResponse::UserItem> reply;
    *reply.AddNew() = {.itemId = 5, .count = 8};
    EXPECT_TRUE(ItemUtil::UpdateItems(reply));
    // A reply carries the new total, not a difference: after 8 and then 3 the player has 3.
    reply[0]->count = 3;
    EXPECT_FALSE(ItemUtil::UpdateItems(reply));
    EXPECT_EQ(ItemUtil::GetUserItemCount(5), 3);
    // Taking 5 from 3 succeeds and stops at 0, while an item the player does not have gives false.
    EXPECT_TRUE(ItemUtil::DecreaseItem(5, 5));
    EXPECT_FALSE(ItemUtil::DecreaseItem(6, 1));
    const auto item = ItemUtil::GetUserItem(5);
    // The reply held just an id and a count. The name and the rarity, here the master's value 3,
    // were filled in from the master.
    EXPECT_EQ(Format("{0} {1} {2}", item->name, item->rarity, item->count), "薬 3 0");
    const auto offer = ItemUtil::GetExchangeItems(5)[0];
    // Ten of item 5 buy one of item 6. The icon is that of item 5, the one handed in.
    EXPECT_THAT((std::array{offer->itemId, offer->itemCount, offer->requireItemCount, offer->icon}),
                ElementsAre(6, 1, 10, 9));
}

TEST_F(Rules, StatsAreTruncatedTermByTerm) {
    const auto costume = Own(1);
    costume->hp = costume->atk = 101;
    GameData::userCharaList[0]->hpSynchroRate = GameData::userCharaList[0]->atkSynchroRate = 150;
    // 101 at 150 percent is 151.5, cut to 151 for health and attack separately, which makes 302.
    // Cutting only the sum would give 303.
    EXPECT_EQ(GetCostumePower(costume), 302);
    EXPECT_EQ(GetAdditionalCostumeHp(1), 50);
    // A rate below 100 would give a negative addition, so the result stops at 0.
    EXPECT_EQ(GetAdditionalCostumeAtk(1000, 99), 0);
    EXPECT_EQ(GetCostumeHp(1234, 115), 1419);
    // Type 1 adds 5000 hundredths, so 50, and type 2 adds 10 percent of 1000, so 100. Type 3 does
    // not concern health and is ignored, which leaves 1150.
    EXPECT_EQ(GetOverallHpN(100, 1000, {{1, 5000}, {2, 1000}, {3, 900}}), 1150);
    // 101 × 1.5 doubled by a bonus of 100 percent is 303. Doubling the already truncated 151 would
    // give 302.
    EXPECT_EQ(GetOverallAtk(1, {{4, 10000}}), 303);
    EXPECT_EQ(GetOverallSpdN(10, {{7, 250}}), 12);
    // A costume whose character is unknown counts as 0 and does not fail.
    GameData::userCharaList.clear();
    EXPECT_EQ(GetCostumePower(costume), 0);
}

TEST_F(Rules, LearnedOptionsAreSummedWithABonusForAssistsOfTheMainsElement) {
    for (int i = 0; i < 4; ++i) *Own(1)->options.AddNew() = {.type = 3, .value = 1000};
    GetUserCostume(4)->elementId = 2;
    *GetUserCostume(1)->options.AddNew() = {.type = 5, .value = 1, .learningLevel = 2};
    // The main gives 1000, the two assists of its element 1100 each and the fourth, of another
    // element, 1000, so 4200. The option of type 5 needs level 2 and is not learned yet. Without a
    // main, as in the next line, there is no bonus.
    EXPECT_EQ(GetOptions({1, 2, 3, 4}), (Options{{3, 4200}}));
    EXPECT_EQ(GetOptions({0, 2, 3, 4}), (Options{{3, 3000}}));

    *GameData::optionNamesMaster.AddNew() = {.type = 3, .name = "攻撃+"};
    *GameData::optionNamesMaster.AddNew() = {.type = 4, .name = "率+", .isPercent = 1};
    // Values are stored in hundredths: 50099 shows as 500 and 555 as 5.5 percent. The names come
    // in the order of their types, not in the order given here, and an unknown type still gets a
    // text.
    EXPECT_THAT(GetOptionNames(Options{{4, 555}, {3, 50099}, {9, 1}}),
                ElementsAre("攻撃+500", "率+5.5%", "Unknown Option : Type 9"));
    EXPECT_EQ(GetOptionValue(4, 500), "5%");
    EXPECT_EQ(GetOptionNameRandomValue(4), "率+???%");
}

TEST_F(Rules, ExperiencePastTheTablesEndIsZero) {
    GameData::costumeLevelTable[1] = {0, 100, 250, 450};
    // Level n begins at entry n - 1 of the table. 90 + 10 reaches exactly 100 and so level 2, 249
    // is still level 2, and anything past the last entry stays at level 4.
    EXPECT_THAT((std::array{ReachedLevel(1, 90, 10), ReachedLevel(1, 249, 0), ReachedLevel(1, 10000, 0)}),
                ElementsAre(2, 2, 4));
    // Levels outside the table, here 0 and 5, cost 0, and so does the step beyond the last level
    // in the next line.
    EXPECT_THAT((std::array{GetRequireExp(1, 0), GetRequireExp(1, 4), GetRequireExp(1, 5)}), ElementsAre(0, 450, 0));
    EXPECT_THAT((std::array{GetNextLevelRequireExp(1, 1), GetNextLevelRequireExp(1, 4)}), ElementsAre(100, 0));
}

TEST_F(Rules, EachPriorityHasItsChain) {
    const struct {
        int chara, level, hp, atk, spd, element, rarity, kind;
    } box[] = {{2, 5, 1100, 10, 1, 2, 1, 9}, {1, 5, 1000, 10, 1, 2, 3, 9}, {2, 9, 10, 5, 1, 1, 3, 9},
               {2, 5, 1100, 10, 1, 2, 1, 8}, {2, 5, 1100, 10, 1, 2, 1, 9}, {3, 1, 10, 99, 7, 1, 2, 9}};
    for (const auto& row : box) {
        const auto c = Own(row.chara, row.level);
        std::tie(c->hp, c->atk, c->spd, c->elementId, c->rarity, c->costumeId) =
            std::tie(row.hp, row.atk, row.spd, row.element, row.rarity, row.kind);
    }
    // Raises costume 2 from 1000 to 1200 health, ahead of the 1100 of its rivals. The order by
    // health thus shows that the character's rate is included.
    CharaUtil::GetUserChara(1)->hpSynchroRate = 120;
    // By health and attack the tied costumes come as 4, 1, 5, lower kind first and then lower id.
    // By rarity and element they come as 5, 4, 1, newest first. TotalPower leaves the box in its
    // own order, although costume 2 with 1212 is stronger than costume 1 with 1110.
    const std::pair<PriorityFlags, std::vector<int>> cases[] = {
        {PriorityFlags::Level, {3, 2, 4, 1, 5, 6}},     {PriorityFlags::HP, {2, 4, 1, 5, 3, 6}},
        {PriorityFlags::ATK, {6, 2, 4, 1, 5, 3}},       {PriorityFlags::SPD, {6, 3, 2, 4, 1, 5}},
        {PriorityFlags::Rarity, {3, 2, 6, 5, 4, 1}},    {PriorityFlags::Elements, {3, 6, 5, 4, 2, 1}},
        {PriorityFlags::Character, {2, 3, 5, 4, 1, 6}}, {PriorityFlags::Obtain, {6, 5, 4, 3, 2, 1}},
        {PriorityFlags::TotalPower, {1, 2, 3, 4, 5, 6}}};
    for (const auto& [priority, order] : cases)
        EXPECT_EQ(Ids(GetCostumeSortQueryByPriority(GameData::userCostumeList, priority)), order)
            << engine::EnumName(priority);
}

TEST_F(Rules, FiltersNarrowTheListAndACopyOfThemIsItsOwn) {
    GameData::optionNamesMaster.AddNew()->type = 5;
    GameData::InitCostumeSortSettings();
    // Both costumes have the option, but it is learned at level 10, so only the first has it in
    // effect. The filter by options below finds just that one.
    for (const int level : {10, 9}) *Own(1, level)->options.AddNew() = {.type = 5, .learningLevel = 10};
    Own(1)->elementId = 3;
    GetUserCostume(2)->maxLimitbreakCount = 1;
    GetUserCostume(3)->costumeId = 7;
    // Changes a copy of the global settings and lists what passes. The 7 is the kind of the base
    // costume, which SameAsBase compares with.
    const auto shown = [](auto change) {
        CostumeSortSettings copy = GameData::costumeSortSettings;
        change(copy);
        return Ids(SortCostumeList(GameData::userCostumeList, copy, 7));
    };
    EXPECT_THAT(shown([](auto& s) { s.options = {{0, false}, {5, true}}; }), ElementsAre(1));
    EXPECT_THAT(shown([](auto& s) { s.RemoveElementFlag(Const::ElementFlags::Earth); }), ElementsAre(1, 2));
    EXPECT_THAT(shown([](auto& s) { s.RemoveRarityFlag(Const::RarityFlags::N); }), IsEmpty());
    EXPECT_THAT(shown([](auto& s) { s.powerup = Const::PowerupFlags::SameAsBase; }), ElementsAre(3));
    // Costume 2, which has a maxLimitbreakCount, is shown although its kind is not 7. With
    // LimitbreakOnly the comparison with the base no longer decides.
    EXPECT_THAT(shown([](auto& s) {
                    s.powerup = Const::PowerupFlags::SameAsBase;
                    s.limitbreak = Const::LimitbreakFlags::LimitbreakOnly;
                }),
                ElementsAre(2));
    // After all these changes to copies the global settings still let the whole box through.
    EXPECT_THAT(shown([](auto&) {}), ElementsAre(1, 2, 3));
}

TEST_F(Rules, ABulkSaleSparesLockedAndPlacedCostumes) {
    for (int i = 0; i < 30; ++i) Own(1);
    GetUserCostume(1)->lockFlag = 1;
    SetDeck(0, {2});
    SetDeck(7, {0, 3});
    GetUserCostume(4)->rarity = 2;
    GetUserCostume(5)->level = 2;
    GetUserCostume(6)->rarity = 3;
    // By default rarity 1 and level 1 are offered. Costumes 1 to 6 each fail one condition, which
    // leaves 24, and the choice stops at 20.
    const auto chosen = Ids(MultipleSellCostumeList(GameData::userCostumeList, {}));
    EXPECT_EQ(chosen.size(), 20u);
    EXPECT_EQ(chosen.front(), 7);
    const auto wider = Ids(MultipleSellCostumeList(
        GameData::userCostumeList, {Const::RarityConditionFlags::UnderR, Const::LevelConditionFlags::Unconditional}));
    // The wider conditions admit 4 and 5, but 6 has rarity 3 and stays out.
    EXPECT_THAT((std::array{wider.at(0), wider.at(1), wider.at(2)}), ElementsAre(4, 5, 7));
    // Costume 2 is in deck 0, which this function does not count, though the bulk sale above
    // spared it.
    EXPECT_FALSE(IsCostumeInDeck(2));
}

TEST_F(Rules, TheAutomaticSetGivesEachMainItsOwnCharacter) {
    for (const int chara : {1, 1, 2, 3}) Own(chara);
    SetDeck(1, {0, 0, 0, 0, 2, 0, 4, 0}, 16);
    DeckMakeAutoTeamSetArgments settings;
    // Slots come in fours, a main followed by three assists. Costume 2 belongs to the same
    // character as main 1, so it cannot lead a group and becomes an assist.
    EXPECT_THAT(DeckMake(1, settings, 4, true), ElementsAre(1, 2, 0, 0, 3, 0, 0, 0, 4, 0, 0, 0, 0, 0, 0, 0));
    EXPECT_THAT(DeckMake(1, settings, 2, false), ElementsAre(1, 0, 0, 0, 3, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0));
    settings.empty = true;
    // With empty set, the slots already filled stay and just the gaps are closed. Costume 2
    // already leads the second group, so 1, of the same character, can only assist and 3 becomes
    // the first main.
    EXPECT_THAT(DeckMake(1, settings, 6, true), ElementsAre(3, 1, 0, 0, 2, 0, 4, 0, 0, 0, 0, 0, 0, 0, 0, 0));
    settings.empty = false;
    settings.elements = int(Const::ElementFlags::Water);
    // Nobody owns a water costume yet, so the stored deck comes back unchanged instead of an empty
    // one.
    EXPECT_EQ(DeckMake(1, settings, 4, true), GetUserDeck(1)->deck.Items());

    for (int i = 0; i < 7; ++i) Own(5)->elementId = 2;
    // The seven water costumes share one character, so there is a single main with three assists,
    // and the other three stay out.
    EXPECT_THAT(DeckMake(1, settings, 3, true), ElementsAre(5, 6, 7, 8, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0));
    SetDeck(1, {0, 0, 0, 0, 0, 0, 0, 0, 5}, 16);
    settings.empty = true;
    // Costume 5 keeps its place as the third main. No other group can get a main, so their assist
    // slots stay empty too.
    EXPECT_THAT(DeckMake(1, settings, 3, true), ElementsAre(0, 0, 0, 0, 0, 0, 0, 0, 5, 6, 7, 8, 0, 0, 0, 0));
}

TEST_F(Rules, ResetsAndManualChangesLeaveNoAssistWithoutAMain) {
    for (int i = 0; i < 9; ++i) Own(1);
    SetDeck(1, {1, 2, 3, 4, 5, 6, 7, 8});
    // With true the main of each group stays and the assists go. With false just the first main
    // remains.
    EXPECT_THAT(ResetDeck(1, true), ElementsAre(1, 0, 0, 0, 5, 0, 0, 0));
    EXPECT_THAT(ResetDeck(1, false), ElementsAre(1, 0, 0, 0, 0, 0, 0, 0));
    // Costume 6 was already in the deck, so it changes places with 1. Costume 9 in the next line
    // was not, so it simply replaces 1.
    EXPECT_THAT(DeckMakeManual(1, 0, 6), ElementsAre(6, 2, 3, 4, 5, 1, 7, 8));
    EXPECT_THAT(DeckMakeManual(1, 0, 9), ElementsAre(9, 2, 3, 4, 5, 6, 7, 8));
    // Emptying a main's slot empties the three assist slots behind it as well.
    EXPECT_THAT(DeckMakeManual(1, 4, 0), ElementsAre(1, 2, 3, 4, 0, 0, 0, 0));
    // The functions return a changed copy, and the stored deck is still the one set above.
    EXPECT_EQ(GetUserDeck(1)->deck[0], 1);
}

TEST_F(Rules, TeamsABAndCAreRangesOfOneDeck) {
    for (const int chara : {1, 2, 2, 3}) Own(chara)->hp = 10;
    Slots slots(44);
    // Team A begins at slot 0 and team B at slot 12. Slots 12 and 20 are both mains of team B and
    // hold costumes 2 and 3 of the same character, which is the overlap found below.
    std::tie(slots[0], slots[12], slots[13], slots[20]) = std::tuple(1, 2, 4, 3);
    SetDeck(1, slots);
    EXPECT_THAT(CheckOverlapDeckTeamMain(slots), ElementsAre(DeckTeamID::TeamB));
    EXPECT_EQ(GetDeckTeamID(1, 4).teamId, DeckTeamID::TeamB);
    EXPECT_FALSE(GetDeckTeamID(1, 4).isMainCostume);
    // Only the mains count: three of them with 10 each, without costume 4, which is an assist.
    EXPECT_EQ(GetTeamHP(slots), 30);
    EXPECT_EQ(GetTeamHP(ResetDeck(1, false, DeckTeamID::TeamB)), 10);

    const Slots team = DeckMakeTeam(1, DeckTeamID::TeamB, {});
    // Costume 1 stays with team A. From the other three, 4 and 3 become mains as they are
    // different characters, 2 assists, and slot 20 is emptied.
    EXPECT_THAT((std::array{team[0], team[12], team[13], team[16], team[20]}), ElementsAre(1, 4, 2, 3, 0));
    const Slots mains = DeckMakeMain(1, 2, {});
    // Two mains are placed from slot 0 on, and the group at slot 12 keeps its costumes.
    EXPECT_THAT((std::array{mains[0], mains[4], mains[8], mains[12], mains[13]}), ElementsAre(3, 1, 0, 2, 4));
}

TEST_F(Rules, DrawCountsAndBadges) {
    *GameData::userData = {.gold = 2450, .freeGem = 900, .friendPoint = 100'000};
    // 2450 gold at 300 pays for 8 draws, and a limit of 10 with 5 used allows 5. 100,000 points at
    // 200 would pay for 500, capped at 100. A maxCount of 0 sets no limit, a price of 0 gives no
    // draws, and more draws used than allowed gives 0, not a negative number.
    const struct {
        int costType, price, maxCount, count, draws;
    } counts[] = {{1, 300, 0, 0, 8}, {1, 300, 10, 5, 5}, {2, 200, 0, 0, 100}, {3, 5, 0, 0, 0},
                  {6, 1, 0, 0, 0},   {1, 0, 0, 0, 0},    {1, 300, 3, 5, 0}};
    const auto option = MakeRef<OrsolResponse::LotCondition>();
    for (const auto& row : counts) {
        *option = {.maxCount = row.maxCount, .count = row.count, .cost = {1, row.price}};
        EXPECT_EQ(GachaUtil::GetPlayCount(option, row.costType, 1), row.draws);
    }
    // The index is one less than the badge, and -1 means that none is shown. Badge 2 shows with
    // one of two draws used and vanishes with one of one. 101 counts like 1 here, but 104 gives -1
    // where 4 with the same numbers gives 3.
    const struct {
        int badge, maxCount, count, cost, index;
    } badges[] = {{101, 1, 0, 5, 0},  {1, 0, 0, 5, -1}, {2, 2, 1, 5, 1}, {2, 1, 1, 5, -1}, {3, 0, 0, 1, 2},
                  {103, 0, 0, 5, -1}, {4, 0, 0, 0, 3},  {5, 0, 0, 0, 4}, {5, 0, 1, 0, -1}, {104, 0, 0, 0, -1}};
    for (const auto& row : badges) {
        *option = {.maxCount = row.maxCount, .count = row.count, .cost = {row.cost, 5}, .bonusBadge = row.badge};
        EXPECT_EQ(GachaUtil::GetBonusBadgeIndex(option), row.index) << row.badge;
    }
    EXPECT_EQ(GachaUtil::GetPossessionResourceText(6, 1, "券"), "所持券:0枚");
}

TEST_F(Rules, FriendsAreFilteredByTheirLeadCostume) {
    RefList<OrsolResponse::Friend> friends;
    for (const char* name : {"a", "b", "c", "d"})
        *friends.AddNew() = {.name = name, .rank = *name == 'c', .userCostume = Own(1)};
    GetUserCostume(4)->elementId = 2;
    FriendSortArgments settings;
    settings.RemoveElementFlag(Const::ElementFlags::Water);
    const auto names = [&] {
        std::string text;
        for (const auto& player : FriendUtil::SortFriendList(friends, settings)) text += player->name;
        return text;
    };
    // Friend d is left out because of the water costume. Friend c has the higher rank and comes
    // first, while a and b keep their order.
    EXPECT_EQ(names(), "cab");
    settings.PriorityFlag = PriorityFlags::TotalPower;
    EXPECT_EQ(names(), "cba");
    // Digits are grouped in threes from the left, and what remains forms a shorter group without a
    // trailing space.
    EXPECT_EQ(FriendUtil::GetIDforDisplay("1234567890"), "123 456 789 0");
    EXPECT_EQ(FriendUtil::GetIDforDisplay("123"), "123");
}

TEST_F(Rules, HandOversAreCheckedAndReset) {
    MapArgument map{MapBeginRequest::RootType::Begin, 1, 1, 1};
    // The team index has not been set yet, and 0 is a valid one, so unset has to differ from 0.
    EXPECT_FALSE(map.Check());
    map.TeamIndex = 0;
    EXPECT_TRUE(map.Check()) << "the player's own supporter has no id";
    orsol::battle2::BattleArgument battle{BattleBeginRequest::BattleType::Begin, "", 1, 1, 1};
    EXPECT_TRUE(battle.Check());
    battle.SupporterId = "s";
    EXPECT_FALSE(battle.Check());

    // The form of the id decides the scene to resume. Both calls also fill the global argument of
    // their scene, which is checked two lines below.
    EXPECT_EQ(QuestUtil::PrepareResume("0"), Kp::SceneID::MAP);
    EXPECT_EQ(QuestUtil::PrepareResume("b7"), Kp::SceneID::BATTLE2);
    EXPECT_TRUE(GameData::mapArgument.Check() && GameData::battle2Argument.Check());

    DioramaArgments::InitView(7, "", "a room", 0);
    const auto file = DioramaArgments::DioramaData;
    const Costume costume = Own(1);
    CostumePowerupArgments::powerupCostume = costume;
    QuestArgments::questCharaId = 2;
    // Keep notes the present arguments and returns a function that puts them back, whatever the
    // scenes in between have done to them.
    const auto goBack = HandOver::Keep();
    DioramaArgments::InitView(8, "", "another", 0);
    CostumePowerupArgments::powerupCostume = nullptr;
    QuestArgments::questCharaId = 0;
    QuestArgments::lastDeckId = 3;
    goBack();
    EXPECT_EQ(CostumePowerupArgments::powerupCostume, costume);
    EXPECT_EQ(QuestArgments::questCharaId, 2);
    EXPECT_EQ(QuestArgments::lastDeckId, 3) << "a step back does not forget the choice";
    // Compares the handle and not the contents: the step back returns the very object noted
    // earlier.
    EXPECT_EQ(DioramaArgments::DioramaData, file) << "every scene that is left notes it, so it is not copied";

    QuestArgments::Init();
    // Init clears the quest arguments but keeps the deck last chosen. Only the full reset returns
    // it to 1, and it empties the battle argument as well.
    EXPECT_EQ(QuestArgments::lastDeckId, 3);
    engine::ResetAll();
    EXPECT_EQ(QuestArgments::lastDeckId, 1);
    EXPECT_FALSE(GameData::battle2Argument.Check());
}

}  // namespace
