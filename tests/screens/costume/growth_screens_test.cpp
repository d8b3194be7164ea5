/*
 * Plays through the power-up, limit break, sale and warehouse screens of the costumes as a
 * logged-in veteran. Step scripts move between scenes, and the fixture's helpers bring a test to
 * the screen it needs. Tests also change the client's own state directly, in GameData and in the
 * arguments that screens hand to each other, or make a server request fail or answer differently.
 * They then compare the screen with that state, often after leaving a screen and coming back.
 */
#include "app/scene_control_helper.h"
#include "data/api.h"
#include "data/game_data.h"
#include "data/item_util.h"
#include "data/screen_arguments.h"
#include "screens/costume/costume_selection.h"
#include "screens/costume/limitbreak.h"
#include "screens/costume/warehouse.h"
#include "tests/support/game_test.h"

using CostumeUtil::Costume;
using testing::UnorderedElementsAreArray;

namespace {

// The first two are costume ids for Spare, the other two are item ids.
constexpr int kSpareN = 1010, kCappedSr = 1044, kBook = 300, kFireCrystal = 101;

class Growth : public GameTest {
protected:
    Growth() { Play("account veteran\ngive 110 1\ninclude include/login.steps"); }

    /// The veteran's spares are the newest copies of their kinds.
    static Costume Spare(int costumeId) {
        // Takes the copy with the highest possession id. The account must own at least one copy,
        // since the result of the search is dereferenced. A later call can return another copy
        // once this one has been used up, stored or given another costumeId.
        const auto copies =
            GameData::userCostumeList.Where([=](const Costume& c) { return c->costumeId == costumeId; });
        return *std::ranges::max_element(copies, {}, [](const Costume& c) { return c->possessionId; });
    }
    // Calls the list's handler directly, so the costume need not be scrolled into view.
    static void Tap(const Costume& costume) { Find<CostumeListContents>()->onTapped(nullptr, costume); }
    // Refers to the live list, which holds possession ids and not costume ids. It needs a scene
    // with a costume list.
    static const std::vector<int>& Ticked() { return Find<CostumeListContents>()->SellCostumePossessionIdList; }

    // The target has to be tapped before the power-up button, which acts on the chosen costume.
    // The kind is pasted into a quoted step, so a caller can close the quote and slip in further
    // steps.
    void OpenMaterials(const Costume& target, const char* kind) {
        Play("tap AreaCostumePowerup\nwait-scene COSTUMEPOWERUP");
        Tap(target);
        Play(Format("tap powerupButton\ntap \"{0}\"\nwait-scene COSTUMEPOWERUPMATERIALS", kind));
    }
    void OpenLimitbreak() {
        Play("tap AreaCostumePowerup\nwait-scene COSTUMEPOWERUP");
        Tap(Spare(kCappedSr));
        Play("tap limitbreakButton\nwait-scene COSTUMELIMITBREAKCONFIRM");
    }
    /// Buys the first warehouse and opens the box to store from.
    void OpenStore() {
        Play(R"(tap MenuButton
                tap "倉庫"
                wait-text "ヘルプ"
                include include/close_popups.steps
                tap purchaseButton
                tap "OK"
                wait-text "購入しました"
                tap "OK"
                tap storeButton
                tap okButton
                wait-scene WAREHOUSE)");
    }
    // Expects the store screen to be open. The wait for "0/20" sees the selection emptied again,
    // so the move is through when this returns.
    void Store(const Costume& costume) {
        Tap(costume);
        Play("tap moveButton\ntap \"決定\"\nwait-text \"0/20\"\nframes 60");
    }
};

// Runs the same costumes through both lists, first as power-up materials and then for sale, and
// through both ways of choosing: tapping every costume and the automatic pick.
TEST_F(Growth, NoSelectionTakesALockedCostumeOrOneInATeam) {
    const auto target = Spare(1033);
    std::vector<int> free;
    for (const auto& costume : GameData::userCostumeList) {
        const bool inTeam = std::ranges::any_of(
            GameData::userDeckList, [&](const auto& deck) { return deck->deck.contains(costume->possessionId); });
        const bool stayOpen = !inTeam && costume != target && free.size() < 3;
        // Costumes in a team are left unlocked on purpose, so nothing but their team can keep them
        // out. All others are locked, the target included if it is in no team, apart from the
        // three in free.
        costume->lockFlag = !inTeam && !stayOpen;
        if (stayOpen) free.push_back(costume->possessionId);
    }
    const auto tapAll = [&] {
        for (const auto& costume : GameData::userCostumeList) Tap(costume);
    };

    OpenMaterials(target, "戦衣");
    tapAll();
    EXPECT_THAT(Ticked(), UnorderedElementsAreArray(free));
    // The toggles let the automatic pick choose for itself after the reset, and it must arrive at
    // the same three.
    Play("tap resetButton\ntap recommendButton\ntap rarityToggles2\ntap levelToggles1\ntap \"OK\"\nwait-text \"3/20\"");
    EXPECT_THAT(Ticked(), UnorderedElementsAreArray(free));

    Play("tap BackButton\ntap sellButton\nwait-scene COSTUMESELL");
    tapAll();
    EXPECT_THAT(Ticked(), UnorderedElementsAreArray(free));
    Play(
        "tap resetButton\ntap multipleSellButton\ntap rarityToggles2\ntap levelToggles1\ntap \"OK\"\nwait-text "
        "\"3/20\"");
    EXPECT_THAT(Ticked(), UnorderedElementsAreArray(free));
}

// The second click must neither untick the costume nor send a second lock change, which would set
// the flag back to 0.
TEST_F(Growth, ADoubleClickTicksACostumeAndLocksItOnlyOnce) {
    Play("tap AreaCostumePowerup\ntap sellButton\nwait-scene COSTUMESELL\ntap lastButton\nframes 12");
    const auto clickTwice = [&](Node& node) {
        // The point is worked out once, so both clicks land on the same spot even if the node
        // moves or the list is rebuilt in between.
        const Vec2 point = engine::ScreenBounds(node).Center();
        driver.Press(point);
        // The first request has been answered by then.
        driver.Frames(5);
        driver.Press(point);
        driver.Frames(5);
    };
    clickTwice(engine::Scene::Find("tIconList")->Child(0));
    ASSERT_EQ(Ticked().size(), 1u);
    const auto costume = CostumeUtil::GetUserCostume(Ticked().front());
    clickTwice(*engine::Scene::Find("lockButton"));
    EXPECT_EQ(costume->lockFlag, 1);
}

// The recommended pick fills all 20 places, yet the first item added after the switch counts as
// 1/20 and not as a 21st, so changing the kind starts the selection afresh.
TEST_F(Growth, TheMaterialsAreOfOneKindAndALockChangeKeepsThePreviewTrue) {
    OpenMaterials(Spare(1033), "アイテム");
    Play("tap recommendButton\ntap \"OK\"\nwait-text \"20/20\"\ntap selectItemButton");
    Play("tap plates0/increaseButton\nwait-text \"1/20\"\ntap selectCostumeButton");
    EXPECT_TRUE(Ticked().empty());

    // A locked costume can be tapped to show it but is not ticked. Unlocking it from there must
    // leave the preview at the 1500 of the chosen item.
    const auto locked = Spare(kSpareN);
    locked->lockFlag = 1;
    Tap(locked);
    Play("tap lockButton\nframes 60");
    ASSERT_EQ(locked->lockFlag, 0);
    EXPECT_EQ(TextOf("getExpText"), "1500");

    // Now the costume is ticked and replaces the item, so the preview drops to its own 150.
    // Locking it again takes it out of the selection, and with nothing selected the power-up
    // cannot be confirmed.
    Tap(locked);
    EXPECT_EQ(TextOf("getExpText"), "150");
    Play("tap lockButton\nwait-text \"0/20\"");
    EXPECT_FALSE(engine::Scene::Find("okButton")->Get<Button>()->interactable);
}

// One costume worth 10,000 is enough for level 20 of 20. After the switch to items that experience
// must be forgotten: a single item leads to level 12, and there is still room to add more.
TEST_F(Growth, CostumesSetTheItemsNoLimitAndAPowerUpNeedsAGain) {
    const auto rich = Spare(1033);
    rich->powerupMaterialExp = 10'000;
    OpenMaterials(Spare(kSpareN), "戦衣");
    Tap(rich);
    Play("wait-text \"→ 20/20\"\ntap selectItemButton\ntap plates0/increaseButton\nwait-text \"→ 12/20\"");
    // Back from its last power-up, there is nothing left to choose materials for.
    Play(R"(tap plates0/maxButton
            wait-text "→ 20/20"
            tap okButton
            wait-scene COSTUMEPOWERUPCONFIRM
            tap okButton
            wait-scene COSTUMEPOWERUPRESULT
            tap BackButton
            wait-scene COSTUMEPOWERUP
            tap BackButton)");

    // The kind carries an extra step: it first answers a dialog with OK and then taps the costume
    // choice.
    OpenMaterials(Spare(kCappedSr), "OK\"\ntap \"戦衣");
    const auto ok = engine::Scene::Find("okButton")->Get<Button>();
    for (const auto& [kind, isGain] : {std::pair{kSpareN, false}, {kCappedSr, true}}) {
        const auto material = Spare(kSpareN);
        // The same copy plays both kinds, and for this target just a copy of its own kind is a
        // gain. kSpareN comes first so that Spare finds this copy again in the second round.
        material->costumeId = kind;
        Tap(material);
        EXPECT_EQ(ok->interactable, isGain);
        Tap(material);
    }
}

// The server has already carried out the power-up when the refetch fails, so the client must apply
// the result by itself: the material is gone, the new level shows, and later the two books are
// deducted although the player is sent to the title.
TEST_F(Growth, APowerUpStandsWhenTheListsCannotBeFetchedAgain) {
    const auto target = Spare(1033), material = Spare(kSpareN);
    OpenMaterials(target, "戦衣");
    Tap(material);
    Play(R"(tap okButton
            wait-scene COSTUMEPOWERUPCONFIRM
            fail /getCostumeList code 430
            tap okButton
            tap "決定"
            wait-text "OK"
            tap "OK"
            wait-scene COSTUMEPOWERUPRESULT
            expect-text "4/40")");
    EXPECT_FALSE(CostumeUtil::GetUserCostume(material->possessionId));

    // Sets the choice of materials directly, keyed by item id, in place of tapping through the
    // list.
    CostumePowerupArgments::powerupMaterialItems[kBook] = 2;
    const int books = ItemUtil::GetUserItemCount(kBook);
    Play(R"(goto COSTUMEPOWERUPMATERIALS
            wait-text "2/20"
            tap okButton
            wait-scene COSTUMEPOWERUPCONFIRM
            fail /getItemList 503
            tap okButton
            tap "タイトル画面へ"
            wait-scene TITLE
            frames 60)");
    EXPECT_EQ(SceneControlHelper::GetCurrentSceneID(), Kp::SceneID::TITLE);
    EXPECT_EQ(ItemUtil::GetUserItemCount(kBook), books - 2);
}

// The break costs 3 crystals and 6000 gold and raises the level cap to 45. Two presses must charge
// that once, and a failed fetch of the costume list must not undo it.
TEST_F(Growth, ALimitBreakIsPaidOnceAndStandsWithoutTheLists) {
    OpenLimitbreak();
    const int crystals = ItemUtil::GetUserItemCount(kFireCrystal), gold = GameData::userData->gold;
    Play("fail /getCostumeList code 430");
    // Calls the handler twice with no frame in between, so the second press comes before the
    // screen can react to the first.
    for (int press = 0; press < 2; ++press) engine::Scene::Find("okButton")->Get<Button>()->onClick();
    Play("tap \"OK\"\nwait-scene COSTUMELIMITBREAKRESULT\nexpect-text \"40/45\"");
    EXPECT_EQ(ItemUtil::GetUserItemCount(kFireCrystal), crystals - 3);
    EXPECT_EQ(GameData::userData->gold, gold - 6000);

    ASSERT_TRUE(engine::Scene::Find("ui_limit_break"));
    // Coming back to the result shows the same numbers but must not play the effect again.
    Play("goto ITEM\ntap BackButton\nwait-scene COSTUMELIMITBREAKRESULT\nframes 30\nexpect-text \"40/45\"");
    EXPECT_FALSE(engine::Scene::Find("ui_limit_break"));

    // There is no voice for a fifth break, and asking for one would log a missing file.
    Spare(kCappedSr)->limitbreakCount = 5;
    Play("goto COSTUMELIMITBREAKRESULT\nframes 60");
}

// The reply is amended before the screen opens, because opening it makes the request. The shortage
// must be noticed even though the last item comes into view only after a drag.
TEST_F(Growth, ALimitBreakShowsAndCountsEveryItemThatItTakes) {
    driver.Server().TheGame().AmendNext(NetworkConst::API::ConfirmLimitbreakCostume, [](OrsolResponse& reply) {
        // Repeats the first item until there are five, which needs at least one in the reply, and
        // then appends an entry with its own numbers, so that its 8 can be recognised.
        auto& items = reply.limitbreakCostumeResult->useItemList;
        while (items.size() < 5) items.push_back(items[0]);
        *items.AddNew() = {kBook, 8, 7, kBook};
    });
    OpenLimitbreak();
    Play("expect-text \"アイテムが足りません\"\ndrag limitbreakUseItems0 0 200\nwait-text \"8\"");
}

// One item takes the costume to level 12 in a single step. The fade on a name is the mark of a new
// option: the second has it, the first does not.
TEST_F(Growth, AnOptionIsMarkedAsNewWhenThePowerUpJumpsPastItsLevel) {
    OpenMaterials(Spare(1033), "アイテム");
    Play("tap plates0/increaseButton\nwait-text \"→ 12/40\"\ntap okButton\nwait-scene COSTUMEPOWERUPCONFIRM");
    const auto panel = Find<TargetCostumeInfoPanel>();
    EXPECT_FALSE(Part<Text>(panel, "optionNames0")->GetComponent<engine::TweenAlpha>());
    EXPECT_TRUE(Part<Text>(panel, "optionNames1")->GetComponent<engine::TweenAlpha>());
}

// The way back would lead to the confirmation of a costume that is now in the warehouse, so the
// player lands where a target is picked.
TEST_F(Growth, StoringTheTargetMeanwhileLeadsBackToTheTargetPick) {
    OpenLimitbreak();
    OpenStore();
    Store(Spare(kCappedSr));
    Play("tap BackButton\nwait-scene WAREHOUSETOP\ntap BackButton\nwait-scene COSTUMEPOWERUP");
    for (const char* scene :
         {"COSTUMEPOWERUPMATERIALS", "COSTUMEPOWERUPCONFIRM", "COSTUMEPOWERUPRESULT", "COSTUMELIMITBREAKRESULT"}) {
        // A blank costume that the player does not own is set anew for each scene, and each of the
        // four must turn back to the pick.
        CostumePowerupArgments::powerupCostume = MakeRef<OrsolResponse::UserCostume>();
        SceneControlHelper::PushScene(*engine::ParseEnum<Kp::SceneID>(scene));
        Play("wait-scene COSTUMEPOWERUP");
    }
}

// The confirmation in the history was made for the first target. Choosing another costume and then
// going back must still show it with the first one's name, not a preview computed for one and
// labelled with the other.
TEST_F(Growth, APreviewIsNotShownForAnotherCostume) {
    const auto target = Spare(1033);
    OpenMaterials(target, "アイテム");
    Play("tap plates0/increaseButton\ntap okButton\nwait-scene COSTUMEPOWERUPCONFIRM\ngoto COSTUMEPOWERUP");
    Tap(Spare(kSpareN));
    Play(
        "tap powerupButton\ntap \"戦衣\"\nwait-scene COSTUMEPOWERUPMATERIALS\ntap BackButton\nwait-scene "
        "COSTUMEPOWERUP");
    Play("tap BackButton\nwait-scene COSTUMEPOWERUPCONFIRM\nframes 60");
    Play(Format("expect-text \"{0}\"", target->name));
}

// After storing, the info panel shows a costume that is still in the box. Locking it must change
// the entry that a lookup by id finds there, not just the object held by the panel.
TEST_F(Growth, ALockMadeAfterStoringReachesTheBox) {
    OpenStore();
    Store(Spare(kSpareN));
    const auto shown = Find<CostumeInfoPanel2>()->Costume();
    // Copied as a plain number, since the panel may hold the very object that the lock changes.
    const int before = shown->lockFlag;
    Play("tap lockButton\nframes 60");
    EXPECT_NE(CostumeUtil::GetUserCostume(shown->possessionId)->lockFlag, before);
}

TEST_F(Growth, TheBoxIsCountedAnewOnReturnAndTakesACostumeBackWithoutTheList) {
    OpenStore();
    Play("goto MENUOTHERS");
    // Shrinks the box while the store screen lies in the history. Its count must be taken again on
    // return, or the dialog would show one costume too many.
    RemoveCostumes(GameData::userCostumeList, {Spare(kCappedSr)->possessionId});
    const int owned = GameData::userCostumeList.size();
    const auto spare = Spare(kSpareN);
    Play("tap BackButton\nwait-scene WAREHOUSE");
    Tap(spare);
    Play(Format("tap moveButton\nwait-text \"移動元：{0} → {1}\"", owned, owned - 1));
    Play("tap \"決定\"\nwait-text \"0/20\"\ntap BackButton\nwait-scene WAREHOUSETOP");
    ASSERT_FALSE(CostumeUtil::GetUserCostume(spare->possessionId));

    // Takes the costume back out while the refetch of the list fails, so it can be in the box
    // afterwards only if the client puts it there itself.
    Play(R"(tap moveButton
            tap okButton
            tap tIconList/CostumeIconA
            tap moveButton
            fail /getCostumeList code 430
            tap "決定"
            tap ErrorDialogRoot/DialogPositiveButton)");
    EXPECT_TRUE(CostumeUtil::GetUserCostume(spare->possessionId));
}

// Two store screens lie in the history, and the costume is stored from the later one. Even though
// the warehouse fetch fails on the way back, the earlier screen must show 1/100 and not its old
// count.
TEST_F(Growth, AWarehouseThatADetourHasFilledIsCountedSoOnReturn) {
    OpenStore();
    Play("tap MenuButton\ntap \"倉庫\"\ntap storeButton\ntap okButton\nwait-scene WAREHOUSE");
    Store(Spare(kSpareN));
    Play(R"(fail /getWarehouseTop code 430
            tap BackButton
            tap ErrorDialogRoot/DialogPositiveButton
            tap BackButton
            wait-scene WAREHOUSE
            wait-text "1/100")");
}

// The next answer about the warehouses is emptied, and the visit to the top screen fetches it.
// Back on the store screen the chosen warehouse can no longer be found, so the limit is 0 and the
// tap ticks nothing.
TEST_F(Growth, AWarehouseThatIsNoLongerListedTakesNothing) {
    OpenStore();
    driver.Server().TheGame().AmendNext(NetworkConst::API::GetWarehouseTop,
                                        [](OrsolResponse& reply) { reply.warehouses->list.clear(); });
    Play("tap MenuButton\ntap \"倉庫\"\nwait-scene WAREHOUSETOP\nframes 30\ntap BackButton\nwait-scene WAREHOUSE");
    Tap(Spare(kSpareN));
    EXPECT_EQ(TextOf("selectedCountText"), "0/0");
}

// The box holds two costumes more than its maximum, which makes the free room -2. The limit must
// stop at 0 and not turn negative.
TEST_F(Growth, NothingCanBeTickedForADestinationThatIsOverFull) {
    GameData::maxCostumeCount = GameData::userCostumeList.size() - 2;
    Play("goto WAREHOUSE\nwait-scene WAREHOUSE");
    Tap(Spare(kSpareN));
    EXPECT_EQ(TextOf("selectedCountText"), "0/0");
}

}  // namespace
