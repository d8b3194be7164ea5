/*
 * Drives recovery, retirement, box-limit and member popups with scripted taps and checks what they
 * leave behind: callback counts, GameData, scene arguments and the scene reached. Many tests open
 * a dialog with Count(), play the taps, then wait for the callback or for the popups to go. Server
 * failures are arranged with `fail` before the tap that sends the request. The counter lives for a
 * whole test, so later expectations must either build on earlier calls or reset it.
 */
#include "ui/flows/popup_flows.h"

#include "app/scene_control_helper.h"
#include "data/item_util.h"
#include "data/local_date_time.h"
#include "data/screen_arguments.h"
#include "net/member_endpoints.h"
#include "net/request_chain.h"
#include "tests/ui/kit_test.h"
#include "ui/flows/costume_flows.h"
#include "ui/flows/shop_util.h"
#include "ui/flows/unfinished_battles.h"
#include "ui/popups/chara_select_window.h"
#include "ui/popups/confirm_dialog.h"
#include "ui/popups/gacha_gift_window.h"
#include "ui/popups/member_windows.h"
#include "ui/popups/recovery_windows.h"

using namespace Orsol::UI;
using testing::ElementsAre;

namespace {

constexpr int kApItem = int(Const::ItemID::APRecoveryItem), kBpItem = int(Const::ItemID::BPRecoveryItem);

class PopupFlows : public KitTest {
protected:
    Action Count() {
        return {screen, [this] { ++calls; }};
    }
    // Waits for the exact number, so a count that has already gone past it never matches and the
    // wait fails.
    void WaitForCalls(int count) {
        ASSERT_TRUE(driver.WaitUntil([&] { return calls == count; }));
    }

    int calls = 0;
};

TEST_F(PopupFlows, StaminaByItemsEndsWithTheCallbackAfterTheItemsAreRefreshed) {
    const int ap = UserDataUtil::GetCurrentAp(), owned = ItemUtil::GetUserItemCount(kApItem);
    ShopUtil::ShowApRecoverySelectDialog(Count());
    // The least number comes back at once, and a digit replaces it.
    Play("tap itemUseButton\ntap inputField\nkey Backspace\ntype \"2\"\ntap incButton\ntap decButton\ntap \"OK\"");
    // The field went from 1 to 2, up to 3 and back to 2. Two items at 10 each make the 20.
    Play(Format("wait-text \"回復しました\"\nexpect-text \"{0} → {1}\"", ap, ap + 20));
    // The stamina is already restored, but the caller hears of it only when the result box closes.
    EXPECT_EQ(calls, 0);
    Play("tap \"OK\"");
    WaitForCalls(1);
    EXPECT_EQ(ItemUtil::GetUserItemCount(kApItem), owned - 2);

    ShopUtil::ShowApRecoveryByItemDialog(Count());
    // The picker must be gone before the second OK, or that tap could press its button again
    // instead of the error box's. A refused request ends the flow without the callback, so the
    // count stays at 1.
    Play("fail /apRecovery code 430\ntap \"OK\"\nwait-no-text previewText\ntap \"OK\"");
    Settle();
    EXPECT_EQ(PopupCount(), 0);
    EXPECT_EQ(calls, 1);
}

TEST_F(PopupFlows, RecoveredStaminaIsReportedAsTheServerCountsIt) {
    Play("give ap -30");
    // By the client's clock some has come back meanwhile.
    LocalDateTime::SetTime(LocalDateTime::Unixtime() + 15 * 60);
    ShopUtil::ShowApRecoveryByItemDialog();
    Play("tap \"OK\"\nwait-text \"回復しました\"");
    // Keeps the test meaningful: with the clock 15 minutes ahead, the client's own estimate is
    // above the server's number, so the next check can tell which of the two is printed.
    ASSERT_LT(GameData::userData->ap, UserDataUtil::GetCurrentAp());
    Play(Format("expect-text \"→ {0}\"", GameData::userData->ap));
}

TEST_F(PopupFlows, RpByGemCostsOneGemAndNoGemsLeadToTheShortageBox) {
    const int gems = UserDataUtil::GetGemCount();
    // Lowers the server's figure; the client's copy is then set by hand to match.
    Play("give bp -3");
    auto& user = *GameData::userData;
    user.bp = user.maxBp - 3;
    ShopUtil::ShowBpRecoverySelectDialog();
    // The 2 is a maximum of 5 less 3. One gem adds 5, and the result may exceed the maximum.
    Play("tap gemUseButton\ntap \"OK\"\nwait-text \"RP：2 → 7\"\ntap \"OK\"");
    EXPECT_EQ(UserDataUtil::GetGemCount(), gems - 1);
    WaitUntilNoPopup();
    Settle();

    GameData::userData->bp = GameData::userData->freeGem = GameData::userData->paidGem = 0;
    ShopUtil::ShowBpRecoverySelectDialog();
    Play("tap gemUseButton\nwait-text \"ジェム不足\"");
}

TEST_F(PopupFlows, ItemCountStaysWithinWhatIsOwnedAndWhatFits) {
    struct Case {
        int bp, owned;
        const char* typed;
        int count;
        bool offersOk;
    };
    // One item adds 1 and the total may not pass 99: from 97 only 2 fit, from 99 or 120 none, and
    // then there is no OK. An empty field falls back to 1, and a number too big for an int is cut
    // to the 10 owned. Owning none gives 0 but keeps the OK button.
    const Case cases[] = {{97, 10, "9", 2, true},  {0, 10, "", 1, true},    {0, 10, "99999999999", 10, true},
                          {99, 10, "5", 0, false}, {120, 10, "", 0, false}, {0, 0, "3", 0, true}};
    for (const Case& c : cases) {
        ItemUtil::UpdateItem(kBpItem, c.owned);
        const auto picker = BpRecoveryItemWindow::CreateWindow(c.bp);
        const auto field = picker->GetNode().GetInChildren<engine::InputField>();
        field->SetText(c.typed);
        EXPECT_EQ(picker->UseItemCount(), c.count) << c.bp << " " << c.typed;
        // The field is rewritten with the corrected count, so the player sees the number that
        // would be used.
        EXPECT_EQ(field->GetText(), std::to_string(c.count));
        EXPECT_EQ(static_cast<bool>(picker->GetButton(ButtonType::OK)), c.offersOk);
    }
    // Stamina items add 10 up to a ceiling of 999: 989 + 10 just fits, 990 + 10 does not.
    EXPECT_TRUE(ApRecoveryItemWindow::CreateWindow(989)->GetButton(ButtonType::OK));
    EXPECT_FALSE(ApRecoveryItemWindow::CreateWindow(990)->GetButton(ButtonType::OK));
}

// Sends the purchase, suspends until the answer comes, and stores it through the pointer. The
// target must outlive the routine, which goes on across frames.
Routine BuyDeck(int owned, Reply* reply) {
    *reply = co_await Request([&](auto done) { NetworkAPI::BuyDeck(owned, done); });
}

TEST_F(PopupFlows, TeamSlotIsBoughtOnlyBelowTheMaximum) {
    // At the maximum, OK merely closes the box and the action is not run.
    ShopUtil::ShowConfirmAddDeckDialog(30, 30, Count());
    Play("tap \"OK\"");
    WaitUntilNoPopup();
    EXPECT_EQ(calls, 0);

    // The deck list is one longer than the number of slots owned, and the new slot gets the number
    // owned + 1.
    const int owned = GameData::userDeckList.size() - 1, gems = UserDataUtil::GetGemCount();
    Reply reply;
    ShopUtil::ShowConfirmAddDeckDialog(owned, 30, {screen, [&] { RunInScene(BuyDeck(owned, &reply)); }});
    Play("tap \"OK\"");
    // Waiting here also keeps reply and the captured locals alive until the routine has written
    // its result.
    ASSERT_TRUE(driver.WaitUntil([&] { return static_cast<bool>(reply); }));
    EXPECT_EQ(reply->buyDeck->deckId, owned + 1);
    EXPECT_EQ(reply->userData->freeGem + reply->userData->paidGem, gems - 1);
}

TEST_F(PopupFlows, DecliningToRetireBringsTheAlertBack) {
    EXPECT_FALSE(QuestUtil::ShowBattleResumptionAlertDialog(nullptr, Count()));
    const auto run = MakeRef<OrsolResponse::UnfinishedBattle>();
    run->battleId = "12";
    ASSERT_TRUE(QuestUtil::ShowBattleResumptionAlertDialog(run, Count()));
    // Declining reopens the alert, so its retire button can be tapped again. Code 108 then leads
    // to the box that announces the result screen, not to the callback.
    Play(R"(tap "リタイアする"
            tap "いいえ"
            tap "リタイアする"
            fail /battleRetire code 108
            tap "はい"
            wait-text "リザルトに移行します")");
    EXPECT_EQ(calls, 0);
    BaseDialog::GetDialogRoot()->DestroyChildren();

    // The battle id chooses the endpoint: "0" retires from the map, another id from a battle. Code
    // 0 takes the success path, where the callback waits for the last OK.
    for (const auto& [battleId, path] : {std::pair{"12", "/battleRetire"}, {"0", "/mapRetire"}}) {
        run->battleId = battleId;
        // WaitForCalls compares exactly, so the second round has to start from 0 again.
        calls = 0;
        QuestUtil::ShowBattleResumptionAlertDialog(run, Count());
        Play(Format("fail {0} code 0\ntap \"リタイアする\"\ntap \"はい\"\nwait-text \"をリタイアしました\"\ntap \"OK\"",
                    path));
        WaitForCalls(1);
    }
}

TEST_F(PopupFlows, ARunResumesInItsOwnSceneAndOneThatHasEndedShowsItsResult) {
    using enum Kp::SceneID;
    // Registers the targets with just dialog roots, so a scene change can finish and the next
    // popup has somewhere to open.
    for (const auto scene : {MAP, BATTLE2, BATTLERESULT}) engine::Scene::Register(int(scene), "System/DialogRoots");
    const auto run = MakeRef<OrsolResponse::UnfinishedBattle>();
    for (const auto& [battleId, scene] : {std::pair{"0", MAP}, {"12", BATTLE2}}) {
        run->battleId = battleId;
        QuestUtil::ShowBattleResumptionAlertDialog(run, Count());
        Play(Format("tap \"再開する\"\nwait-scene {0}", scene));
    }
    // Each kind of run fills its own argument object, so both can still be checked after the loop.
    EXPECT_EQ(GameData::mapArgument.Type, MapBeginRequest::RootType::Resume);
    EXPECT_EQ(GameData::battle2Argument.Type, BattleBeginRequest::BattleType::Resume);
    EXPECT_EQ(GameData::battle2Argument.BattleId, "12");

    Play("fail /battleRetire code 108");
    // Retiring from a battle that has already ended goes on to the result screen, which needs the
    // battle id in its argument. The flow leaves for another scene, so the callback is not run.
    QuestUtil::BattleRetire("12", "quest", "stage", Count());
    Play("wait-text \"リザルトに移行します\"\ntap \"OK\"\nwait-scene BATTLERESULT");
    EXPECT_TRUE(GameData::battleResultArgument.Check());
    EXPECT_EQ(GameData::battleResultArgument.BattleId, "12");
    EXPECT_EQ(calls, 0);
}

TEST_F(PopupFlows, AnOverfullBoxLeadsToAScreenThatMakesRoomAndFromThereHome) {
    // A box that is exactly full raises no alert; lowering the limit by one puts it over.
    GameData::maxCostumeCount = GameData::userCostumeList.size();
    EXPECT_FALSE(CostumeUtil::CheckAndShowCostumeOverAlertDialog());
    --GameData::maxCostumeCount;
    using enum Kp::SceneID;
    for (const auto& [button, scene] :
         {std::pair{"戦衣枠拡張", SHOPCOSTUME}, {"強化合成", COSTUMEPOWERUP}, {"売却", COSTUMESELL}}) {
        engine::Scene::Register(int(scene), "System/DialogRoots");
        ASSERT_TRUE(CostumeUtil::CheckAndShowCostumeOverAlertDialog());
        Play(Format("tap \"{0}\"\nwait-scene {1}", button, scene));
        // Home lies beneath the new screen whichever button was used, so the way back does not
        // depend on where the alert appeared.
        EXPECT_THAT(Kp::SceneControllerDesc::Instance().GetStackScene(), ElementsAre(HOME, NON_SCENE));
    }
}

TEST_F(PopupFlows, SortieRunsItsActionOnlyOnOk) {
    // The count is not reset between rounds, so cancelling has to come first: 0, then 1.
    for (const auto& [button, expected] : {std::pair{"キャンセル", 0}, {"OK", 1}}) {
        DeckUtil::ShowConfirmBattleStartTeam(Const::DeckTeamID::TeamB, Count());
        Play(Format("wait-text \"チームBで\"\ntap \"{0}\"", button));
        WaitUntilNoPopup();
        EXPECT_EQ(calls, expected);
    }
}

TEST_F(PopupFlows, RaidAlertChoosesTheUnseenResults) {
    EXPECT_FALSE(QuestUtil::ShowRaidBattleAlertDialog(2));
    ASSERT_TRUE(QuestUtil::ShowRaidBattleAlertDialog(1));
    Play("tap \"レイドバトルへ\"");
    EXPECT_TRUE(
        driver.WaitUntil([] { return RaidSelectArgments::selectedType == Orsol::RaidSelectType::Unidentified; }));
}

TEST_F(PopupFlows, MaterialKindFillsTheHandOver) {
    CostumeUtil::ShowSelectWindow(Owned(2)->possessionId);
    Play("tap \"アイテム\"");
    // The alert was given only an id; the arguments must end up with the owned costume it belongs
    // to.
    ASSERT_TRUE(driver.WaitUntil([] { return CostumePowerupArgments::powerupCostume == Owned(2); }));
    EXPECT_EQ(CostumePowerupArgments::firstViewType, CostumePowerupArgments::SelectMaterialType::Item);
}

TEST_F(PopupFlows, QueueShowsOnePopupAtATimeAndKeepsTheirCloseActions) {
    const auto& table = GameData::charaLevelTable;
    // Level 4 runs from table[3] to table[4], so the midpoint must fill half the bar once the
    // display has counted through levels 2, 3 and 4.
    const int half = (table[3] + table[4]) / 2;
    const auto exp = CharaGetExpWindow::CreateWindow(1, 2, table[1], table[2], 4, half, table[4], 50, false);
    const auto joined = GetNewMemberWindow::CreateWindow(3, "フィオナ");
    ButtonType closedBy{};
    // Set before the queue starts. The queue must notice the window closing without replacing this
    // action, or closedBy would never be filled.
    joined->onFinishedHideAction = {screen, [&](int, ButtonType type) { closedBy = type; }};
    RunInScene(CharaUtil::ShowWindow({exp, joined}, Count()));

    Play("wait-text \"2/50\"\nexpect-no-text goLevelup\nwait-text \"3/50\"\nwait-text \"4/50\"\nwait-text expText");
    EXPECT_NEAR(ImageOf(*exp, "expBar")->fillAmount, 0.5f, 0.01f);
    EXPECT_FALSE(joined->IsShowing());
    const auto root = BaseDialog::GetDialogRoot()->Get<DialogRoot>();
    // Runs after every frame while one window gives way to the next, so even a brief loss of
    // dimming is caught. It is removed before the last window closes, when the dimming may end.
    driver.afterFrame = [&] { EXPECT_TRUE(root->IsDimmed()); };
    Play("tap \"OK\"\nwait-text \"フィオナ\"");
    driver.afterFrame = nullptr;
    EXPECT_EQ(calls, 0);
    // A tap near the screen's corner closes this window too, and it still reports OK.
    Play("tap 20 20");
    WaitForCalls(1);
    EXPECT_EQ(closedBy, ButtonType::OK);
}

TEST_F(PopupFlows, PickersRefuseMembersWhoAreNotOwned) {
    const auto& members = GameData::userCharaList;
    members[0]->possessionFlag = 0;
    const auto picker = CharaQuestSelectWindow::CreateWindow();
    const float oneRow = picker->window->Size().y;
    picker->CreateCharaIcons(members);
    picker->Show();
    // Scripts count icons from 1, so this is members[0], who is not owned: nothing is chosen and
    // OK stays off. After that the third icon replaces the second, which gives members[2].
    Play("tap CharaIcon @1");
    EXPECT_FALSE(picker->GetButton(ButtonType::OK)->Interactable());
    Play("tap CharaIcon @2\ntap CharaIcon @3");
    EXPECT_EQ(picker->SelectCharaId(), members[2]->charaId);
    EXPECT_THAT(TextOf(*picker, "confirmText"), testing::HasSubstr(members[2]->name));
    Play("tap \"決定\"");
    WaitUntilNoPopup();

    const auto older = MemberSelectWindow::CreateWindow();
    // Here calls carries the chosen id instead of a count. The tap on the unowned first icon must
    // leave the earlier choice of the second in place.
    ShowThen(older, {screen, [&, older] { calls = older->SelectCharaId(); }});
    Play("tap StoryMemberIcon @2\ntap StoryMemberIcon @1\ntap \"決定\"");
    WaitForCalls(members[1]->charaId);

    // Fifty-nine unowned entries and one owned at the very end: the expected id can come only from
    // the last icon, so the list must have scrolled to it. The window grows with its rows but
    // stays below the canvas height.
    std::vector cast(60, members[0]);
    cast.back() = members[1];
    const auto crowd = CharaSelectWindow::CreateWindow(cast, "", "", "", true);
    EXPECT_GT(crowd->window->Size().y, oneRow);
    EXPECT_LT(crowd->window->Size().y, Const::CanvasHeight);
    crowd->Show();
    Play("drag CharaIcon 0 400\nframes 30\ntap CharaIcon @33\ntap \"決定\"");
    EXPECT_EQ(crowd->SelectCharaId(), members[1]->charaId);
}

TEST_F(PopupFlows, RewardRowsKeepTheirTextWhenAPictureIsMissing) {
    Play("allow-missing \"icon_item_987\"");
    const auto gifts = GachaGiftWindow::CreateWindow();
    const auto item = MakeRef<OrsolResponse::LotGiftItem>(OrsolResponse::LotGiftItem{1, 2, "石", 987});
    gifts->SetData(nullptr, {item}, nullptr, 0, 5, 0);
    // A second call adds its rows below those of the first instead of replacing them.
    gifts->SetData(nullptr, nullptr, nullptr, nullptr, nullptr, List<int>{0, 200});
    Settle();
    std::vector<std::pair<std::string, bool>> rows;
    for (const auto& row : gifts->GetNode().GetAllInChildren<FreeGiftPlate>())
        rows.emplace_back(TextOf(*row, "giftText"), ImageOf(*row, "giftIcon")->IsEnabled());
    using testing::Pair;
    // The 0 in fourth place leaves no row, and gold's zero appears once although it was passed
    // twice. Where the picture is missing, the icon is switched off while the text stays.
    EXPECT_THAT(rows, ElementsAre(Pair("石×2", false), Pair("トモダチメダル×5", true), Pair("ゴールド×0", true),
                                  Pair("ゴールド×200", true)));
    EXPECT_FALSE(gifts->GetNode().GetInChildren<CostumeIconA>());
}

}  // namespace
