/*
 * Drives the shop, gift box and serial code screens with scripted steps and checks the texts,
 * buttons and player data that result. A test first sets the scene, by writing GameData or by
 * queueing a change to a coming server reply, and only then goes to the screen that depends on it.
 * Two tests skip navigation and call the window or text builder directly. GameData is shared
 * state, so expected balances are compared with values read before the steps run.
 */
#include "data/api.h"
#include "data/game_data.h"
#include "data/item_util.h"
#include "data/records.h"
#include "screens/shop/gift_box.h"
#include "screens/shop/menu_purchase_info.h"
#include "screens/shop/shop_costume.h"
#include "screens/shop/shop_gems.h"
#include "tests/support/game_test.h"

namespace {

using NetworkConst::API;
using R = OrsolResponse;

class ShopScreens : public GameTest {
protected:
    void SetUp() override { Play("include include/veteran.steps"); }

    // The change applies to the next reply of that API, so it must be queued before the step that
    // sends the request.
    void Amend(API api, std::function<void(R&)> amend) { driver.Server().TheGame().AmendNext(api, std::move(amend)); }
    static bool IsEnabled(std::string_view button) { return engine::Scene::Find(button)->Get<Button>()->interactable; }
};

TEST_F(ShopScreens, TheCountOfABoxPurchaseStaysWithinGemsAndCeiling) {
    // One purchase costs one gem and adds 5 places. With 3 gems a typed 9 is cut to 3, and 300 + 3
    // * 5 = 315. At 395 gems are plentiful, but one purchase reaches the ceiling of 400, so the
    // count is 1. A capacity already above the ceiling stays at 420 and is not pulled down to 400.
    const struct {
        int gems, capacity;
        const char *alert, *count, *boxAfter;
    } cases[] = {{3, 300, "", "3", "315"},
                 {50, 395, "", "1", "400"},
                 {50, 400, "戦衣枠を最大まで拡張しているため、購入できません", "0", "400"},
                 {50, 420, "戦衣枠を最大まで拡張しているため、購入できません", "0", "420"},
                 {0, 300, "ジェムが足りません", "0", "300"}};
    GameData::costumeLimitCount = 400;
    for (const auto& c : cases) {
        GameData::userData->freeGem = c.gems;
        GameData::maxCostumeCount = c.capacity;
        // Going by way of another scene makes each round arrive at the shop after its own gems and
        // capacity are set.
        Play("goto MENUOTHERS\ngoto SHOPCOSTUME\nframes 2");
        EXPECT_EQ(TextOf("alertText"), c.alert);
        EXPECT_EQ(IsEnabled("incButton"), *c.alert == 0);
        // Gems alone decide which button shows: at the ceiling with 50 gems okButton is still
        // there, despite the alert.
        Play(c.gems > 0 ? "expect-text okButton\nexpect-no-text goGemButton"
                        : "expect-text goGemButton\nexpect-no-text okButton");
        Find<InputField>()->SetText("9");
        EXPECT_EQ(Find<InputField>()->GetText(), c.count);
        EXPECT_EQ(TextOf("boxAfterCountText"), c.boxAfter);
        EXPECT_EQ(TextOf("alertText"), c.alert) << "after typing";
    }
    // Relies on the last case, with 0 gems, still being on screen, so a case without gems must
    // stay at the end.
    Play("tap goGemButton\nwait-scene SHOPGEMS");
}

TEST_F(ShopScreens, APurchaseTakesOnlyTheGemsFromItsReply) {
    const int gold = GameData::userData->gold, friendPoints = GameData::userData->friendPoint;
    // The reply carries a fresh record with only freeGem filled in. Copying the whole record into
    // the session would overwrite gold and friend points with its defaults.
    Amend(API::BuyCostumeBox, [](R& reply) { *(reply.userData = MakeRef<R::UserData>()) = {.freeGem = 77}; });
    Play(R"(goto SHOPCOSTUME
            tap incButton
            tap okButton
            tap "OK"
            wait-text "戦衣枠を拡張しました")");
    EXPECT_EQ(GameData::userData->freeGem, 77);
    EXPECT_EQ(GameData::userData->gold, gold);
    EXPECT_EQ(GameData::userData->friendPoint, friendPoints);
}

TEST_F(ShopScreens, ThePurchasePopupTellsWhatStandsInTheWay) {
    GameData::costumeLimitCount = 400;
    // Each purchase costs 2 gems for 10 places. 9 - 2 leaves 7 and 390 + 10 gives 400; with 1 gem
    // the shortfall is shown as -1 rather than 0. From 395 the full 10 no longer fit, so the box
    // stops at 400 and the gems stay at 9.
    const struct {
        int gems, boxCount;
        const char *boxAfter, *gemsAfter, *verdict;
    } cases[] = {{9, 390, "400", "7", "拡張しますか？"},
                 {1, 300, "310", "-1", "ジェムが足りません"},
                 {9, 395, "400", "9", "戦衣枠が最大のため、\n拡張できません"}};
    for (const auto& c : cases) {
        const auto popup = ConfirmCostumeBoxPurchaseWindow::CreateWindow(12, c.gems, 2, c.boxCount, 10);
        // The texts are read before Show, so CreateWindow itself has to fill them in.
        EXPECT_EQ(TextOf(*popup, "boxAfterCountText"), c.boxAfter);
        EXPECT_EQ(TextOf(*popup, "gemAfterCountText"), c.gemsAfter);
        EXPECT_EQ(TextOf(*popup, "message2"), c.verdict);
        popup->Show();
        // Waits until the popup is gone, so that the next round does not meet two of them.
        Play("frames 15\nshot box_purchase\ntap \"キャンセル\"\nwait-no-text \"キャンセル\"");
    }
}

TEST_F(ShopScreens, WithoutGemsTheOtherTabsLeadToTheGemShop) {
    GameData::userData->freeGem = 0;
    GameData::userData->bp = 0;
    Play(R"(goto SHOPDECK
            wait-text "ジェムが足りません"
            expect-no-text goOkButton
            tap goGemButton
            wait-scene SHOPGEMS
            tap ShopTab2
            tap gemUseButton
            tap "ジェム購入"
            wait-scene SHOPGEMS)");
}

TEST_F(ShopScreens, ProductsAreShownByOrdinal) {
    Amend(API::GetGems, [](R& reply) {
        reply.itemPurchases = kEmptyList;
        // Sent as 3, 1, 1. "a" and "b" share an ordinal, so the sort has to keep them in the order
        // they were sent.
        for (const auto& [ordinal, name] : {std::pair{3, "c"}, {1, "a"}, {1, "b"}})
            *reply.itemPurchases.AddNew() = {.ordinal = ordinal, .name = name, .iconId = 1000};
    });
    Play("goto SHOPGEMS\nwait-text productName");
    std::string order;
    for (const auto& panel : engine::Scene::FindComponents<ShopGemPanel>()) order += TextOf(*panel, "productName");
    EXPECT_EQ(order, "abc");
}

TEST(PurchaseInfo, EntriesAreTwoEmptyLinesApartAndLeaveOutZeros) {
    RefList<R::UserGemsInfo> entries;
    *entries.AddNew() = {.date = "A", .freeGem = 100};
    *entries.AddNew() = {.date = "B", .paidGem = 2, .freeGem = 1};
    // Entry A has no paid gems and gets no line for them. The gap stands only between entries: the
    // text ends with a single line break after the last one.
    EXPECT_EQ(MenuPurchaseInfo::Describe(entries, ""), "A\n無償：100\n\n\nB\n無償：1\n有償：2\n");
}

TEST_F(ShopScreens, AGiftWithNothingToShowCanStillBeReceived) {
    const int gems = GameData::userData->freeGem;
    Amend(API::GiftBox, [](R& reply) {
        // Cuts the list to one gift and empties its present, which leaves the detail window
        // without an icon to draw.
        reply.giftBox->gifts.Edit().resize(1);
        reply.giftBox->gifts[0]->type = 0;
        reply.giftBox->gifts[0]->present = MakeRef<R::Present>();
    });
    Play("goto GIFTBOX\ntap plateButton\nwait-text \"着任おめでとうございます\"");
    EXPECT_FALSE(IsEnabled("multipleReceiveButton"));
    Play(
        "expect-no-text GiftDetailWindow/giftIcon\ntap GiftDetailWindow/DialogPositiveButton\nwait-text "
        "\"受け取り完了\"");
    // Only the reply was altered. The server still holds the real gift, so receiving it adds its
    // 10 gems.
    EXPECT_EQ(GameData::userData->freeGem, gems + 10);
}

TEST_F(ShopScreens, AReceiptSurvivesAnErrorAndLeavesNoOverlay) {
    const int tickets = ItemUtil::GetUserItemCount(403);
    // The first failure refuses the receipt itself, so the gifts can be tried again. The second
    // hits the costume list fetched after a receipt that went through, and the result must still
    // appear. A gain of exactly 10 tickets shows that the gifts were taken once.
    Play(R"(goto GIFTBOX
            tap lastButton
            fail /getGift code 430
            tap multipleReceiveButton
            tap ErrorDialogRoot/DialogPositiveButton
            wait-no-text ErrorDialogRoot/ConfirmDialog
            fail /getCostumeList code 430
            tap multipleReceiveButton
            tap ErrorDialogRoot/DialogPositiveButton
            wait-text "受け取り完了"
            tap "OK"
            wait-text plates2
            expect-no-text plates3)");
    EXPECT_EQ(ItemUtil::GetUserItemCount(403), tickets + 10);
}

TEST_F(ShopScreens, ANewMemberIsWelcomedOnceAfterHerFirstCostume) {
    // The same costume comes twice, and her welcome follows only the first copy. Id 99 is also
    // listed as new, but no costume in the result brings a welcome for it.
    const auto costume = GameData::userCostumeList[0];
    const R::GetGiftResult result{
        .costumes = {costume, costume}, .getNewCharaIds = {costume->charaId, 99}, .newCostumeScenario = {99}};
    std::vector<std::string> names;
    for (const auto& popup : GiftBox::Result(result)) names.push_back(popup->GetNode().Name());
    EXPECT_THAT(names, testing::ElementsAre("ReceiveGiftWindow", "GetItemWindow", "GetNewMemberWindow", "GetItemWindow",
                                            "MessageWindow"));
}

TEST_F(ShopScreens, AnUnknownVerdictReadsAsAWrongCode) {
    Amend(API::SendSerialcode, [](R& reply) { reply.invalid = 7; });
    Play("goto SERIALCODE\ntap plates0\ntap \"送信\"\nwait-text \"シリアルコードが間違っています\"");
}

}  // namespace
