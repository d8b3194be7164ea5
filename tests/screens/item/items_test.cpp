/*
 * Plays the item bag and the exchange screen through scripted taps against a sandbox server, then
 * checks the texts on screen and the player's records in GameData. SetUp puts a common player in
 * place, and tests that need other stock change it before the scene is opened. Replies are amended
 * or made to fail ahead of the request they belong to, because the screens send their requests as
 * soon as they are used. The purchase window and the exchange rules are also fed directly with
 * handmade offers, which allows prices and stocks chosen to the unit.
 */
#include "app/now_loading.h"
#include "data/api.h"
#include "data/game_data.h"
#include "data/item_util.h"
#include "data/local_date_time.h"
#include "data/records.h"
#include "data/screen_arguments.h"
#include "screens/item/exchange_windows.h"
#include "screens/item/item_bag.h"
#include "tests/support/game_test.h"

namespace {

using R = OrsolResponse;

class ItemsTest : public GameTest {
protected:
    void SetUp() override { Play("include include/veteran.steps"); }
};

TEST_F(ItemsTest, ATabListsWhatIsOnDisplayById) {
    const auto now = LocalDateTime::Unixtime();
    GameData::userItemList = kEmptyList;
    // Items 3 to 6 each break one condition: 3 ended a second ago, 4 has display 1, 5 is in
    // category 3 and 6 has a count of 0. An end equal to now still counts as on display, and an
    // end of 0 sets no limit. Item 9 is added before 2, so the expected order also proves the
    // sorting by id.
    for (const auto [id, category, display, end, count] : {std::array<std::int64_t, 5>{9, 4, 0, 0, 1},
                                                           {2, 4, 0, now, 1},
                                                           {3, 4, 0, now - 1, 1},
                                                           {4, 4, 1, 0, 1},
                                                           {5, 3, 0, 0, 1},
                                                           {6, 4, 0, 0, 0}})
        *GameData::userItemList.AddNew() = {.itemId = int(id),
                                            .category = int(category),
                                            .count = int(count),
                                            .display = int(display),
                                            .displayEndInt = end};
    std::vector<int> listed;
    for (const auto& item : Item::ItemsOf(Item::Category::Other)) listed.push_back(item->itemId);
    EXPECT_EQ(listed, (std::vector{2, 9}));
}

TEST_F(ItemsTest, AKeyLeadsToMissionsThoughNoneWasChosenYet) {
    Play("goto ITEM\ntap \"その他\"\nwait-text \"遺跡の鍵\"\ntap plates3/useButton\nwait-scene QUESTMISSIONSELECT");
    // The scene change alone would also pass with an empty screen, so a text from its contents is
    // awaited too.
    Play("wait-text \"風見の草原\"");
}

TEST_F(ItemsTest, APotionLeadsToItsOwnShopAndAnItemThatNoScreenUsesHasNoButton) {
    // Two plates of one category must lead to different shops, so both are used in one run. The
    // category is tapped again after BackButton, before the second plate is looked for.
    Play(R"(
        goto ITEM
        tap "回復"
        wait-text "RP回復薬"
        tap plates1/useButton
        wait-scene SHOPAP
        tap BackButton
        tap "回復"
        tap plates0/useButton
        wait-scene SHOPBP)");
    GameData::userItemList = kEmptyList;
    *GameData::userItemList.AddNew() = {
        .itemId = 610, .type = int(Const::ItemType::Normal), .category = 6, .count = 1, .icon = 610};
    // The plate is awaited first, because a check for a missing button would also pass while the
    // list is still empty.
    Play("goto ITEM\ntap \"かけら\"\nwait-text plates0\nexpect-no-text plates0/useButton");
}

TEST_F(ItemsTest, ACrystalsCountSaysByItsColourWhetherItCanBeConverted) {
    // The player starts without crystal 110, so one is added before the scene opens to give it a
    // slot.
    ItemUtil::IncreaseItem(110, 1);
    Play("goto ITEM\nwait-text \"虹の結晶\"");
    std::vector<engine::Color> colours;
    for (const auto& slot : engine::Scene::FindComponents<LimitBreakItem>())
        colours.push_back(Part<Text>(slot, "itemCount")->color);
    // ElementsAre compares number and order too: exactly three slots, the first green, the second
    // red and the third in the default colour.
    EXPECT_THAT(colours, testing::ElementsAre(engine::Color{0, 1, 0, 1}, engine::Color{1, 0, 0, 1}, engine::Color()));
}

TEST_F(ItemsTest, TheBagHoldsAnyNumberOfCrystals) {
    // Adds 19 crystals, 9001 to 9019, to those already owned. The name of the last one must turn
    // up after the drag, which a fixed, smaller set of slots could not offer.
    for (int id = 9001; id < 9020; ++id)
        *GameData::userItemList.AddNew() = {
            .itemId = id, .name = Format("結晶{0}", id), .type = int(Const::ItemType::LimitbreakCos), .count = 1};
    Play("goto ITEM\ndrag limitBreakItems6 0 300\nwait-text \"結晶9019\"");
}

TEST_F(ItemsTest, AConversionNeedsASourceQuantityButNoOwnedDestination) {
    // Both conversions yield crystal 110. The one from 102 leaves srcQuantity at its default,
    // while the one from 101 trades 10 for 4.
    GameData::itemConvertMaster = kEmptyList;
    *GameData::itemConvertMaster.AddNew() = {.srcItemId = 102, .destItemId = 110, .destQuantity = 1};
    *GameData::itemConvertMaster.AddNew() = {.srcItemId = 101, .destItemId = 110, .srcQuantity = 10, .destQuantity = 4};
    ASSERT_FALSE(ItemUtil::GetUserItem(110));
    // Slot 1 must open nothing, and the 20 frames give a window time to appear before its absence
    // is checked. In slot 0 the trade starts at 10 for 4, and one press of plus raises the price
    // to 20.
    Play(R"(
        goto ITEM
        tap limitBreakItems1/itemIcon
        frames 20
        expect-no-text "キャンセル"
        tap limitBreakItems0/itemIcon
        wait-text "「虹の結晶」×4を交換します"
        tap plusButton
        expect-text "「火の結晶」×20と")");
    // Plus must be off at two trades, and choosing a quantity alone must not put a crystal 110
    // into the bag.
    EXPECT_FALSE(engine::Scene::Find("plusButton")->Get<Button>()->interactable);
    EXPECT_FALSE(ItemUtil::GetUserItem(110));
}

TEST_F(ItemsTest, AConversionAndAnExchangeStandWhenTheirRefreshIsGivenUp) {
    // The conversion succeeds and just the item list request after it fails. The new counts must
    // therefore come from the conversion itself, and until-text taps OK until the result is shown.
    Play(R"(
        goto ITEM
        tap limitBreakItems0/itemIcon
        fail /getItemList code 430
        until-text "1個と交換しました" try "OK"
        expect-text "21")");
    EXPECT_EQ(ItemUtil::GetUserItemCount(110), 1);

    const int potions = ItemUtil::GetUserItemCount(710);
    ExchangeItemArgments::scheduleId = 1;
    // One press of incButton asks for one exchange, which yields two potions and lowers the offer
    // from three left today to two. The window starts at zero, so without that press there would
    // be nothing to buy.
    Play(R"(
        goto EXCHANGEITEM
        tap plates0/exchangeButton
        tap incButton
        fail /getEventItemExchangeList code 430
        tap "OK"
        wait-text "2個と交換しました"
        tap ErrorDialogRoot/goButtonParent
        tap "OK"
        wait-text "本日あと2回"
        expect-text "110")");
    // The failed refresh must not leave the loading display open, and both the price paid and the
    // potions gained must already be in the bag.
    EXPECT_FALSE(NowLoading::Instance()->IsOpen());
    EXPECT_EQ(ItemUtil::GetUserItemCount(500), 110);
    EXPECT_EQ(ItemUtil::GetUserItemCount(710), potions + 2);
}

TEST_F(ItemsTest, AnExchangeTakesItsPriceAndOnlyTheFreeGemsOfItsReply) {
    using NetworkConst::API;
    auto& game = driver.Server().TheGame();
    game.AmendNext(API::GetEventItemExchangeList, [](R& reply) {
        auto& list = *reply.eventItemExchangeList;
        list.exchangeItems.front()->gem = 5;
        list.exchangeItems.front()->requireItems = kEmptyList;
        // The price is 5 of 1000, 300 of 1001 and 20 of 1002, which the final check reads as gems,
        // gold and friend points. The stock of 999 each covers one exchange.
        for (const auto& [currency, price] : {std::pair(1000, 5), {1001, 300}, {1002, 20}}) {
            *list.exchangeItems.front()->requireItems.AddNew() = {currency, price, "", currency};
            *list.eventItems.AddNew() = {currency, 999, "", currency};
        }
    });
    // The reply sets freeGem and leaves the other fields at their defaults. If the whole record
    // were copied, gold and friendPoint would miss the values expected below.
    game.AmendNext(API::ExchangeEventItem,
                   [](R& reply) { reply.userData = MakeRef<R::UserData>(R::UserData{.freeGem = 77}); });
    auto& user = *GameData::userData;
    user.freeGem = 2;
    user.paidGem = 9;
    const int gold = user.gold, friendPoint = user.friendPoint;
    ExchangeItemArgments::scheduleId = 1;
    Play("goto EXCHANGEITEM\ntap plates0/exchangeButton\ntap incButton\ntap \"OK\"\nwait-text \"交換しました\"");
    // The 2 free gems go first and the other 3 come from the 9 paid ones, which leaves 6; the free
    // count then becomes the 77 of the reply. Charging both the gem field and item 1000 would cost
    // 10 and leave 1 paid gem.
    EXPECT_THAT((std::array{user.freeGem, user.paidGem, user.gold, user.friendPoint}),
                testing::ElementsAre(77, 6, gold - 300, friendPoint - 20));
}

TEST_F(ItemsTest, ThePriceCountsInFullThoughItHasMoreItemsThanSlots) {
    const auto offer = MakeRef<R::ExchangeItemData>(R::ExchangeItemData{.gold = 1, .isUnlimited = 1});
    ExchangeRules::Stock stock;
    // Item 104, the last in the price, is the scarce one: at 4 per exchange its 10 pieces cover
    // two exchanges (8) but not three (12).
    for (const int id : {101, 102, 103, 104}) {
        *offer->requireItems.AddNew() = {id, 4, "", id};
        *stock.AddNew() = {id, id == 104 ? 10 : 99, "", id};
    }
    const auto window = MultipleExchangeItemWindow::CreateWindow();
    window->SetData(offer, stock);
    window->Show();
    // The count starts at zero. Two presses keep okButton in place, the third goes beyond the
    // stock of 104 and must hide it.
    Play(
        "tap incButton\ntap incButton\nexpect-text okButton\nshot four_prices\ntap incButton\nexpect-no-text okButton");
    EXPECT_FALSE(Part<Button>(window, "incButton")->interactable);
    Play("tap decButton\nexpect-text okButton");
    // Typing goes past the buttons, so the field has a limit of its own: 5000 becomes 999, even
    // though the stock covers just two exchanges.
    Find<InputField>()->SetText("5000");
    EXPECT_EQ(Find<InputField>()->GetText(), "999");

    // An item absent from the stock counts as none held, so one exchange falls short. Zero
    // exchanges ask for nothing and cannot fall short.
    stock.RemoveIf([](const auto& item) { return item->itemId == 104; });
    EXPECT_TRUE(ExchangeRules::IsShortage(*offer, stock, 1));
    EXPECT_FALSE(ExchangeRules::IsShortage(*offer, stock, 0));
}

TEST_F(ItemsTest, ARoomItemCanBeConfirmedOnlyWithItsPrice) {
    const auto offer = MakeRef<R::ExchangeItemData>(R::ExchangeItemData{.remainCount = 1});
    offer->dioramaItem = MakeRef<R::ExchangeItemDioramaItem>();
    *offer->requireItems.AddNew() = {101, 4, "", 101};
    // No quantity is chosen here: with 4 held okButton can be tapped at once, with 3 it must be
    // missing.
    for (const auto& [held, step] : {std::pair{3, "expect-no-text okButton"}, {4, "tap okButton"}}) {
        ExchangeRules::Stock stock;
        *stock.AddNew() = {101, held, "", 101};
        const auto window = MultipleExchangeItemWindow::CreateWindow();
        window->SetData(offer, stock);
        window->Show();
        Play(Format("frames 15\n{0}", step));
        window->Hide();
        // Gives the hidden window time to go before the next round creates its own.
        driver.Frames(15);
    }
}

TEST_F(ItemsTest, NoKindOfItemIsTakenUnseen) {
    const auto offer = MakeRef<R::ExchangeItemData>(R::ExchangeItemData{.gold = 1, .isUnlimited = 1});
    for (const int item : {101, 102, 103, 104, 105}) *offer->requireItems.AddNew() = {item, 1, "", item};
    const auto window = MultipleExchangeItemWindow::CreateWindow();
    // The price list doubles as the stock, so each of the five items is held in just the amount
    // that one exchange takes.
    window->SetData(offer, offer->requireItems);
    window->Show();
    Play("wait-text prices/priceTag2 @3\nexpect-text possessionItems/plates2 @3");
}

TEST_F(ItemsTest, AnOfferSaysHowOftenItIsLeftAndWhereARoomItemServes) {
    // 200,000 seconds are two days and about seven and a half hours. The text for reset 5 counts
    // whole days, so it says 2, and a short delay cannot change that.
    const std::string inTwoDays =
        LocalDateTime::FromUnixTime(LocalDateTime::Unixtime() + 200'000).ToString("yyyy-MM-dd HH:mm:ss");
    const std::pair<int, const char*> cases[] = {{0, "あと3回"},
                                                 {2, "<color=lime>今週</color>あと3回"},
                                                 {4, "<color=lime>今年</color>あと3回"},
                                                 {5, "<color=lime>あと2日で</color>3回"},
                                                 {6, "あと3回"}};
    for (const auto& [reset, text] : cases)
        EXPECT_EQ(ExchangeRules::RemainingText({.reset = reset, .resetDate = inTwoDays, .remainCount = 3}), text);
    // The angle brackets belong to the tags around the text, so the place names must fill the tag
    // completely: one place for 1301, both for -1.
    EXPECT_THAT(ExchangeRules::UsageText(1301), testing::HasSubstr(">【着替え画面】<"));
    EXPECT_THAT(ExchangeRules::UsageText(-1), testing::HasSubstr(">【ヴェルナリウム】【着替え画面】<"));
}

TEST_F(ItemsTest, ACostumeAndItsStoryAreAnnouncedOnlyTheFirstTime) {
    // If the player on the server still owned the costume, even the first exchange would be a
    // repeat.
    driver.EditPlayer([](sandbox::Player& player) {
        player.costumes.RemoveIf([](const auto& costume) { return costume->costumeId == 1011; });
    });
    ExchangeItemArgments::scheduleId = 2;
    // The same steps run twice, and just the first run may be followed by the announcements. The
    // 30 frames at the end let a window appear before its absence is checked.
    constexpr auto kExchange = R"(
        tap plates0/exchangeButton
        tap incButton
        tap "OK"
        wait-text "1個と交換しました"
        tap "OK"
        frames 30)";
    Play("goto EXCHANGEITEM");
    Play(kExchange);
    Play("tap GetItemWindow/goButtonParent\nwait-text \"・ロザリア・ベルク\"\ntap \"OK\"");
    Play(kExchange);
    Play("expect-no-text GetItemWindow\nexpect-no-text \"戦衣ストーリー追加\"");
}

TEST_F(ItemsTest, OnlyALimitedOfferSellsOut) {
    ExchangeItemArgments::scheduleId = 1;
    // Waiting for the text makes sure that a plate exists before Find looks for it.
    Play("goto EXCHANGEITEM\nwait-text \"本日あと3回\"");
    const auto plate = Find<ExchangeItemPlate>();
    // Each row holds the unlimited flag, the count left and whether the button is on. A count of 0
    // closes a limited offer but not an unlimited one. The plate is refilled in place, so the
    // server's offers play no part.
    for (const auto [unlimited, left, open] : {std::array{0, 0, 0}, {0, 1, 1}, {1, 0, 1}}) {
        plate->SetData(MakeRef<R::ExchangeItemData>(
            R::ExchangeItemData{.gold = 1, .remainCount = left, .isUnlimited = unlimited}));
        EXPECT_EQ(Part<Button>(plate, "exchangeButton")->interactable, open) << unlimited << left;
    }
}

}  // namespace
