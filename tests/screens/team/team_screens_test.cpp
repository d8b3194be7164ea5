/*
 * Drives the team pages with a well advanced account and checks what the player sees, what the
 * client's copy of the decks holds and what the sandbox server accepts. Tests prepare the server's
 * player with EditPlayer before they open the page, or change the client's data directly for
 * states that are hard to reach by play. Server rules are also checked without a page, by sending
 * requests through Ask.
 */
#include "screens/team/team_screens.h"

#include "app/scene_control_helper.h"
#include "data/chara_util.h"
#include "data/game_data.h"
#include "data/screen_arguments.h"
#include "net/member_endpoints.h"
#include "sandbox/server/battle.h"
#include "sandbox/server/endpoint.h"
#include "screens/team/team_dialogs.h"
#include "tests/support/game_test.h"
#include "ui/costume/costume_group.h"
#include "ui/costume/other_deck_dialog.h"
#include "ui/costume/slot_windows.h"

using DeckUtil::Slots;
using engine::Scene;
using Kp::SceneID;

namespace {

class Teams : public GameTest {
protected:
    Teams() { Play("include include/veteran.steps"); }

    void Open() { Play("goto DECKMAKE2\nwait-text \"チーム1\""); }
    // Returns a copy, so a value taken before an edit can be compared with the deck afterwards.
    static Slots SlotsOf(int deckId) { return DeckUtil::GetUserDeck(deckId)->deck; }

    // The icons share one name, so the wanted one is renamed to give the tap a unique target. The
    // wait comes first because the search finds icons that already exist.
    void TapInGrid(int possessionId) {
        Play("wait-text tIconList/CostumeIconA");
        for (const auto& icon : Scene::FindComponents<CostumeIconA>())
            if (icon->UserCostumeId() == possessionId) icon->GetNode().SetName("Wanted");
        Play("tap Wanted");
    }

    void BeginBattles(const std::vector<int>& deckIds) {
        driver.EditPlayer([&](sandbox::Player& player) {
            // Seeded with the default, so the waves are the same in each run.
            std::mt19937 dice;
            for (const int deckId : deckIds) {
                const auto battle = MakeRef<sandbox::SavedBattle>();
                battle->questId = battle->stageId = 1;
                battle->deckId = deckId;
                sandbox::SpawnWave(*battle, dice);
                sandbox::Enter(player, battle);
            }
        });
    }

    // Turns a request with a callback into a plain call by running frames until the reply is in.
    // If none arrives, value() throws and the test fails.
    int Ask(const std::function<void(ResponseCallback)>& send) {
        std::optional<int> code;
        send({engine::Owner::Forever(), [&](const ResponseData& response) { code = response.ReturnCode(); }});
        driver.WaitUntil([&] { return code.has_value(); });
        return code.value();
    }
};

TEST_F(Teams, TheStageListHandsOverATeamButNeverTheSupporters) {
    // Team 2 is taken over. Deck 0 holds the supporters and 9 does not fit either, so both fall
    // back to the first team.
    for (const auto& [deckId, name] : {std::pair{2, "チーム2"}, {0, "チーム1"}, {9, "チーム1"}}) {
        DeckMakeArgments::deckId = deckId;
        // The history has to name the stage list before the page opens, since the team is handed
        // over from there.
        SceneControlHelper::SetScenes({SceneID::HOME, SceneID::QUESTSTAGESELECT});
        Play(Format("goto DECKMAKE2\nframes 30\nexpect-text \"{0}\"", name));
    }
}

TEST_F(Teams, ABoughtTeamGetsATabOnTheNextPageAndStartsWithItsMain) {
    // Seven decks are the supporters and teams 1 to 6, which fill the first page of tabs. The
    // bought one becomes team 7, alone on the second page.
    driver.EditPlayer([](sandbox::Player& player) {
        while (player.decks.size() <= 6) player.AddDeck();
    });
    Open();
    // Free and paid gems are added up, so the check holds whichever of them pays.
    const int gems = GameData::userData->freeGem + GameData::userData->paidGem;
    Play(R"(expect-no-text nextButton
            tap "チーム追加"
            tap "OK"
            wait-text "チーム枠を拡張しました"
            tap "OK"
            tap nextButton
            expect-no-text selectButtons1
            tap selectButtons0
            wait-text "チーム7"
            shot bought
            tap mainCosGroups1/Slot2
            wait-text "メイン戦衣が設定されていないため")");
    EXPECT_EQ(GameData::userData->freeGem + GameData::userData->paidGem, gems - 1);
    // The tap was on slot 1 * 4 + 2 = 6, but an assist needs a main first. The choice is therefore
    // redirected to slot 4, the main of that group.
    EXPECT_EQ(DeckMakeArgments::changeCostumeIndex, 4);
    Play("tap \"OK\"\ntap BackButton\nwait-text \"チーム7\"\nexpect-text prevButton");

    // The supporters' deck counts in the size as well, so the loop stops with the full number of
    // teams.
    driver.EditPlayer([](sandbox::Player& player) {
        while (player.decks.size() <= Const::MaxDeckCount) player.AddDeck();
    });
    Open();
    Play("tap \"チーム追加\"\nwait-text \"最大のため\"\nexpect-no-text \"キャンセル\"\nframes 15\nshot team_limit");
}

TEST_F(Teams, AGroupsMainIsRefusedAsItsOwnAssistAndACancelledChoiceLeavesNothingBehind) {
    Open();
    const Slots before = SlotsOf(1);
    Play("tap mainCosGroups1/Slot2\nwait-scene DECKMAKEMANUAL2");
    // The opened slot belongs to the second group, whose main is in slot 4. Taking that main as
    // its assist would leave the group without one.
    TapInGrid(before[4]);
    Play("wait-text \"メイン戦衣が外れるため\"\nexpect-no-text \"1枠目\"\ntap \"OK\"\nwait-no-text \"編成エラー\"");
    // After the refusal no costume is chosen, so there must be nothing to confirm.
    EXPECT_FALSE(drive::AimAt({drive::Target::Kind::Path, "okButton"}).point);

    Play("tap BackButton\ntap mainCosGroups1/Slot2");
    TapInGrid(before[1]);
    // The first confirmation is cancelled and then repeated, which shows that cancelling keeps the
    // choice without applying it.
    Play("tap \"決定\"\ntap \"キャンセル\"\ntap \"決定\"\nwait-text \"未設定\"\nframes 10\nshot exchange_empty");
    // The target slot is empty, so the window has an icon for the new costume alone.
    EXPECT_EQ(Scene::FindComponent<CostumeExchangeWindow2>()->GetNode().GetAllInChildren<CostumeIconA>().size(), 1u);
    Play("tap \"OK\"\nwait-scene DECKMAKE2\nwait-text \"チーム1\"");
    Slots after = before;
    // The costume leaves slot 1 of the first group for slot 6, and the empty place goes the other
    // way.
    std::swap(after[1], after[6]);
    EXPECT_EQ(SlotsOf(1), after);
}

TEST_F(Teams, AFailedSaveOrAnEmptyNameChangesNothing) {
    Open();
    const Slots before = SlotsOf(1);
    // The refusal is set up before the reset is confirmed. The client must not clear its own copy
    // ahead of the server's answer.
    Play("fail /setDeck code 430\ntap \"リセット\"\ntap \"OK\"\nframes 30\ntap \"OK\"\nframes 30");
    EXPECT_EQ(SlotsOf(1), before);
    Play(R"(tap goDeckNameArea
            tap inputField
            key SelectAll
            key Backspace
            tap "OK"
            wait-text "デッキ名未入力"
            frames 15
            tap "OK"
            tap "リセット"
            tap emptyOnly
            tap "OK"
            frames 30
            expect-text "チーム1")");
    // This reset spares the mains, in slots 0, 4, 8 and so on, and empties all the assist slots.
    for (int slot = 0; slot < std::ssize(before); ++slot)
        EXPECT_EQ(SlotsOf(1)[slot], DeckUtil::IsMainSlot(slot) ? before[slot] : 0);
}

TEST_F(Teams, TheAutomaticSetKeepsOneElementAndForgetsCancelledChoices) {
    Open();
    // Water is chosen and then dropped by cancelling. If it were remembered, the exact comparison
    // with Fire below would fail.
    Play("tap \"おまかせ\"\ntap \"水\"\ntap \"キャンセル\"");
    Play("tap \"おまかせ\"\ntap \"火\"\ntap \"レアリティ\"\ntap emptyOnly\ntap \"OK\"");
    const auto& kept = GameData::deckMakeAutoTeamSetArgments;
    EXPECT_EQ(kept.elements, static_cast<int>(Const::ElementFlags::Fire));
    EXPECT_EQ(kept.priority, Const::PriorityFlags::Rarity);
    EXPECT_TRUE(kept.empty);
}

TEST_F(Teams, RetiringFreesThatTeamWhileAnotherStaysInBattle) {
    // The battles have to exist before the page is opened, so that it finds both teams occupied.
    BeginBattles({1, 2});
    Open();
    Play("wait-text \"編成不可\"\nframes 10\nshot in_battle\ntap \"閉じる\"");
    // The slots are sent unchanged, so the battle is the reason for the refusal.
    EXPECT_EQ(Ask([](auto done) { NetworkAPI::SetDeck(1, SlotsOf(1), done); }), sandbox::kRefused);
    // Retiring has to clear the badge of the first team and leave that of the second. After that,
    // the same slot that led to the question opens the costume choice.
    Play(R"(tap mainCosGroups0/Slot2
            tap "リタイアする"
            tap "はい"
            tap "OK"
            wait-no-text selectButtons0/badge
            expect-text selectButtons1/badge
            tap mainCosGroups0/Slot2
            wait-scene DECKMAKEMANUAL2)");
}

TEST_F(Teams, TheRefusalResumesTheBattle) {
    // The restart leaves the battle unfinished, so the team is still bound to it after the new
    // login.
    Play("battle 1 1\nwait-text Skill0/Selected\nrestart\ninclude include/login.steps");
    Open();
    Play("tap \"再開する\"\nwait-scene BATTLE2\nwait-text Skill0/Selected");
}

TEST_F(Teams, ATeamOnAMapIsFreedByRetiringFromTheMap) {
    Open();
    // The map is entered in the client's data alone. That is why the retire request below gets a
    // prepared answer with code 0, which means success. The tap on the second tab then shows the
    // changed team.
    DeckUtil::GetUserDeck(2)->battleIds = {"0"};
    DeckUtil::GetUserDeck(2)->battleNames = {"古い地図"};
    Play(R"(fail /mapRetire code 0
            tap selectButtons1
            tap "リタイアする"
            wait-text "破棄されます"
            frames 15
            shot retire_question
            tap "はい"
            wait-text "「古い地図"
            tap "OK"
            tap mainCosGroups0/Slot2
            wait-scene DECKMAKEMANUAL2)");
}

TEST_F(Teams, TheDialogsForTeamsAToCHandBackTheirOwnRecords) {
    // The two dialogs work on separate types of settings. Each gets its starting values and hands
    // the chosen ones to the callback, which stores them here.
    DeckMakeAutoSetArgments mains;
    DeckMakeAutoSetConfigWindow::CreateWindow(mains,
                                              {engine::Owner::Forever(), [&](const auto& chosen) { mains = chosen; }})
        ->Show();
    Play("tap \"火\"\ntap \"HP\"\nshot automatic_mains\ntap \"OK\"\nwait-no-text \"OK\"");
    // In this dialog a tap on an element switches it off, whereas the automatic set in the test
    // above ends with the tapped element as the only one.
    EXPECT_FALSE(mains.GetElementFlag(Const::ElementFlags::Fire));
    // The target was not touched, so Main is what this dialog starts with.
    EXPECT_EQ(std::pair(mains.priority, mains.target), std::pair(Const::PriorityFlags::HP, Const::TargetFlags::Main));

    DeckMakeAutoTeamSetArgments team;
    DeckMakeAutoTeamSetConfigWindow::CreateWindow(
        team, {engine::Owner::Forever(), [&](const auto& chosen) { team = chosen; }})
        ->Show();
    Play("tap \"アシスト\"\nshot automatic_team\ntap \"OK\"");
    EXPECT_EQ(team.target, Const::TargetFlags::Support);
}

TEST_F(Teams, ARowCanShowItsMainsSkillsInPlaceOfTheAssists) {
    Open();
    const auto row = Scene::Find("mainCosGroups0")->Get<DeckMainCostumeGroup>();
    // Filled directly with another type than the page uses, because the row alone is under test.
    // The same four slots then show skills where the assists were.
    row->SetData(DeckMainCostumeGroup::Type::ShowMainSkills, 1, 0, DeckUtil::GroupSlots(SlotsOf(1), 0));
    Play("wait-text mainCosGroups0/skillIcons0\nexpect-no-text mainCosGroups0/Slot1\nframes 20\nshot main_skills");
}

TEST_F(Teams, TheServerRefusesTeamsThatBreakTheRules) {
    const Slots good = SlotsOf(1);
    const int member = CostumeUtil::GetUserCostume(good[0])->charaId;
    // Looks for a second costume of the member who leads the team, one that is not in the team
    // yet. The account must own such a costume for the cases below.
    const auto sameMember = GameData::userCostumeList.Find([&](const auto& costume) {
        return costume->charaId == member && std::ranges::count(good, costume->possessionId) == 0;
    });
    const auto send = [&](int deckId, int slot, int costume) {
        // Each request starts from the valid team and changes one slot, so a refusal can be traced
        // to that change.
        Slots slots = good;
        slots[slot] = costume;
        return Ask([&](auto done) { NetworkAPI::SetDeck(deckId, slots, done); });
    };
    // In order: a costume the player does not own, a group with its main removed, one costume in
    // two slots, and one member as the main of two groups.
    for (const auto& [slot, costume] : {std::pair{2, 99999}, {4, 0}, {2, good[4]}, {4, sameMember->possessionId}})
        EXPECT_EQ(send(1, slot, costume), sandbox::kRefused) << slot << " " << costume;
    // The supporters may hold a costume twice, so what was refused for team 1 passes for deck 0.
    EXPECT_EQ(send(0, 2, good[4]), 0);
    // A team of 24 empty slots has no first main.
    EXPECT_EQ(Ask([](auto done) { NetworkAPI::SetDeck(1, Slots(24), done); }), sandbox::kRefused);
    EXPECT_EQ(Ask([](auto done) { NetworkAPI::SaveDeckName(1, "ななもじのなまえ", done); }), sandbox::kRefused);

    driver.EditPlayer([](sandbox::Player& player) { player.rankExp = 0; });
    EXPECT_EQ(send(1, 2, sameMember->possessionId), sandbox::kRefused);
}

TEST_F(Teams, AnotherPlayersTeamShowsOnlyItsOwnRowsAndMembers) {
    const auto dialog = OtherDeckDialog::CreateDialog("記録", 1, 1);
    dialog->Show();
    Play("wait-text DeckBase");

    const auto entry = MakeRef<OrsolResponse::StageDeckData>();
    // Costume and member are copied, so the round numbers set here do not alter the account's own
    // records. The options are emptied to keep them out of the sum checked below.
    entry->userCostume = MakeRef<OrsolResponse::UserCostume>(*GameData::userCostumeList.front());
    entry->userCostume->hp = 1111;
    entry->userCostume->options = kEmptyList;
    entry->userChara = MakeRef<OrsolResponse::UserChara>(*CharaUtil::GetUserChara(entry->userCostume->charaId));
    entry->userChara->hpSynchroRate = 700;
    RefList<OrsolResponse::StageClearInfo> records;
    // Seven rows of two costumes would make 14 icons. The dialog shows six rows, hence 12.
    records.AddNew()->data = std::vector(7, RefList<OrsolResponse::StageDeckData>{entry, entry});
    records.AddNew()->data.push_back({entry});
    dialog->SetRecords(records);
    const auto iconCount = [&] { return dialog->GetNode().GetAllInChildren<CostumeIconA>().size(); };
    EXPECT_EQ(iconCount(), 12u);
    // Two records make two tabs. The second has one row with one costume, so a single icon must
    // remain after the switch.
    Play("expect-no-text \"チーム3\"\ntap \"チーム2\"");
    EXPECT_EQ(iconCount(), 1u);

    Play("tap panels0/Slot0\nwait-text \"メイン戦衣\"");
    const auto popup = Scene::FindComponent<DeckCosSelectConfirmWindow>();
    // A rate of 700 percent makes 1111 * 7 = 7777.
    EXPECT_EQ(popup->GetNode().FindDeep("hpText")->Get<Text>()->text, "7777");
    Play("tap \"閉じる\"");
    // Null stands for having no records: the notice appears and the tabs go away, even though
    // records were shown before.
    dialog->SetRecords(nullptr);
    Play("frames 10\nexpect-text noDataObject\nexpect-no-text DeckSelectRoot\nshot no_records");
}

}  // namespace
