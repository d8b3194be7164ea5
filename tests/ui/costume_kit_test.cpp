/*
 * Drives the costume icons, the grid with its sort dialog, the detail sheets and the list screen
 * through taps, and reads back what they show. Most tests work on the player's own costumes in
 * GameData. Where a record has to be bent out of shape, a copy is changed, so that the owned one
 * stays as it is. Values are often chosen so that the expected text can be worked out by hand.
 * Taps that open a popup or send a request are followed by a wait, since their effect comes some
 * frames later.
 */
#include "tests/ui/kit_test.h"
#include "ui/costume/costume_list.h"
#include "ui/costume/costume_panels.h"
#include "ui/costume/costume_specs_window.h"

using CostumeUtil::Costume;
using Flag = CostumeListContents::ShowMarkFlag;
using Param = BaseCostumeIcon::ShowParamType;
using testing::ElementsAre;

namespace {

using CostumeIcons = KitTest;

// The HP shown is the costume's own value times the member's rate in percent: 1000 * 150 / 100 =
// 1500. A parameter type outside the enum must give an empty line, not a failure.
TEST_F(CostumeIcons, ParameterLineShowsEffectiveStats) {
    const auto chara = MakeRef<OrsolResponse::UserChara>();
    const auto costume = CopyOf(Rarest());
    chara->hpSynchroRate = 150;
    costume->hp = 1000;
    costume->level = 12;
    const auto icon = CostumeIconA::GetCostumeIcon(chara, costume, screen);
    const std::pair<Param, const char*> cases[] = {
        {Param::HP, "HP 1500"}, {Param::Chara, "Lv.12"}, {Param::Rarity, "UR"}, {Param::None, ""}, {Param(11), ""}};
    for (const auto& [type, line] : cases) {
        icon->ShowParam(type);
        EXPECT_EQ(TextOf(*icon, "paramText"), line);
        // The first character of an empty string is zero, so an empty line is expected to be
        // hidden and not merely blank.
        EXPECT_EQ(IsShown(*icon, "paramText"), *line != 0);
    }
    // Without a member there is no rate to apply, and the plain 1000 is shown.
    icon->SetData(nullptr, costume, true);
    icon->ShowParam(Param::HP);
    EXPECT_EQ(TextOf(*icon, "paramText"), "HP 1000");
}

TEST_F(CostumeIcons, OnlyTheLatestFillsPictureIsShown) {
    const auto chara = GameData::userCharaList[0];
    // Loads the picture of the second costume ahead of time. Its texture is also what the refilled
    // icon is compared with at the end.
    const auto reference = CostumeIconA::GetCostumeIcon(chara, Owned(1), screen);
    Settle();
    // The first picture has to be downloaded, so it arrives after the second, which is loaded.
    const auto icon = CostumeIconA::GetCostumeIcon(chara, Owned(0), screen);
    // Refilled before any frame has run, so the request for the first picture is still open when
    // the second is asked for.
    icon->SetData(chara, Owned(1));
    // An icon may also go away right after it has asked for its picture; the late answer must then
    // find nothing to fill.
    CostumeIconA::GetCostumeIcon(chara, Owned(2), screen)->GetNode().DestroyNow();
    Settle();
    EXPECT_EQ(ImageOf(*icon, "costume")->sprite->GetTexture(), ImageOf(*reference, "costume")->sprite->GetTexture());
}

// One value below the range, one above it, and the lowest int, which overflows when it is negated
// or reduced by one. Anything that uses such a value as an index has to check it first.
TEST_F(CostumeIcons, ValuesOutOfRangeShowNothing) {
    for (const int bad : {-1, 99, INT32_MIN}) {
        const auto costume = CopyOf(Rarest());
        costume->rarity = costume->optionRarity = costume->battleType = costume->elementId = bad;
        costume->maxLimitbreakCount = costume->maxExtendCount = bad;
        // Lists can be of the wrong length as well, so both are stretched to nine entries by
        // repeating the first.
        costume->skills = std::vector(9, costume->skills[0]);
        costume->options = std::vector(9, costume->options[0]);
        const auto details = CostumeSpecsWindow::CreateSingleStatusWindow(GameData::userCharaList[0], costume, true);
        for (const char* name : {"rarity", "element", "optRarityFrame", "optRarityIcon", "battleTypeIcon"})
            EXPECT_FALSE(ImageOf(*details, name)->IsEnabled()) << name;
        const auto icon = details->GetNode().GetInChildren<CostumeIconA>();
        icon->ShowParam(Param::Rarity);
        EXPECT_EQ(TextOf(*icon, "paramText"), "");
        // Nothing is expected of the compact sheet except that it takes the same record without
        // failing.
        Build("<CompactSheet/>")->Get<CostumeSingleStatusSimplePanel>()->SetData(costume);
    }
    const auto rank = RankIcon::CreateFromTemplate(screen);
    rank->SetData(0);
    EXPECT_FALSE(ImageOf(*rank, "icon")->IsEnabled());
    EXPECT_FALSE(IsShown(*rank, "rankNo"));
}

// Holds one grid with 23 costumes to a page and a tile for taking the costume off. What the grid
// reports after a sort or filter is kept in listed and settings, so a test can compare it with
// what the icons show.
class CostumeGrid : public KitTest {
protected:
    void SetUp() override {
        KitTest::SetUp();
        grid = Build(R"(<CostumeGrid pos="180 0" removeSlot="true"/>)")->Get<CostumeListContents>();
        grid->SetCountPerPage(23);
        grid->onUpdateList = {grid, [this](CostumeUtil::Costumes list, const CostumeSortSettings& chosen) {
                                  listed = list;
                                  settings = chosen;
                              }};
    }
    std::vector<Handle<CostumeIconA>> Icons() const { return grid->GetNode().GetAllInChildren<CostumeIconA>(); }
    // The steps have to close the dialog themselves, with OK or cancel, because the wait at the
    // end is for all popups to be gone.
    void Sort(const std::string& steps) {
        Play("tap sortButton\n" + steps);
        WaitUntilNoPopup();
    }

    Handle<CostumeListContents> grid;
    // Stays null until the grid first reports a change, which lets a test tell that nothing was
    // reported.
    CostumeUtil::Costumes listed;
    CostumeSortSettings settings;
};

// 47 costumes at 23 to a page make pages of 23, 23 and 1: ids 1 to 23, 24 to 46, and 47. Pages are
// numbered from 0 and the icons in the steps from 1.
TEST_F(CostumeGrid, PagesAndReportsTheCostumeThatIsShown) {
    CostumeUtil::Costumes costumes;
    for (int id = 1; id <= 47; ++id) {
        costumes.push_back(CopyOf(Owned(0)));
        costumes.back()->possessionId = id;
        // The level falls as the id rises, so an order by highest level is also the order of the
        // ids.
        costumes.back()->level = 100 - id;
    }
    std::vector<int> taps, holds;
    grid->onTapped = {grid, [&](auto, Costume costume) { taps.push_back(costume->possessionId); }};
    grid->onLongTapped = {grid, [&](auto, Costume costume) { holds.push_back(costume->possessionId); }};
    // Id 25 lies on the second page, so no cursor is to be seen until that page is opened.
    grid->SelectCostumePossessionId = 25;
    grid->Init(costumes, 50, {});
    EXPECT_EQ(TextOf(*grid, "haveCountText"), "47");
    EXPECT_FALSE(IsShown(*grid, "goCursor"));

    // The second page begins with id 24, so its icon @2 is 25 and its icon @3 is 26. The tap on
    // the next button must not count as a tap on a costume.
    Play("tap CostumeIconA @2\ntap nextButton\ntap CostumeIconA @2\nhold CostumeIconA @3 20");
    EXPECT_THAT(taps, ElementsAre(2, 25));
    EXPECT_THAT(holds, ElementsAre(26));
    EXPECT_TRUE(IsShown(*Icons().at(1), "goCursor"));
    Play("tap lastButton");
    EXPECT_EQ(Icons().size(), 1u);
    EXPECT_FALSE(IsShown(*grid, "goCursor"));
    // Without id 47 there are 46 costumes, exactly two pages. The grid was on the third, which is
    // gone, and has to step back to the last one left.
    costumes.RemoveIf([](const Costume& costume) { return costume->possessionId == 47; });
    grid->Init(costumes, 50, {});
    EXPECT_EQ(grid->CurrentPage(), 1);

    // The tile for taking off selects 0, which no costume here carries since the ids begin at 1.
    // The cursor is shown again for it.
    Play("tap \"外す\"");
    EXPECT_EQ(grid->SelectCostumePossessionId, 0);
    EXPECT_TRUE(IsShown(*grid, "goCursor"));

    // Id 24 is the first costume of the second page, the very edge at which a page worked out
    // wrongly would show.
    grid->ShowRequestCostume = 24;
    grid->Init(costumes, 50, {});
    EXPECT_EQ(grid->CurrentPage(), 1);
    EXPECT_EQ(Icons().size(), 23u);
    // A null list counts as an empty one.
    grid->Init(nullptr, 50, {});
    EXPECT_TRUE(Icons().empty());
}

// A costume can qualify for several marks but shows one. The mark of whatever bars it from being
// chosen goes first, so that the player sees why it is grey; a costume that nothing bars gets its
// usual mark.
TEST_F(CostumeGrid, WhatBarsACostumeGreysItAndIsMarkedFirst) {
    const auto base = Rarest();
    const auto inDeck = Owned(0), locked = Owned(1), supporter = Owned(2), copy = CopyOf(base);
    // With the id cleared, the copy is another costume of the same kind as the base and not the
    // base itself.
    copy->possessionId = copy->lockFlag = 0;
    // The decks are emptied first, so that only the two filled below can put a mark on a costume.
    for (const auto& deck : GameData::userDeckList) deck->deck = kEmptyList;
    GameData::userDeckList[0]->deck = {supporter->possessionId, inDeck->possessionId};
    // The first place makes a supporter in the first deck only: inDeck also leads the second deck
    // and is still expected to get mark 2.
    GameData::userDeckList[1]->deck = {inDeck->possessionId, base->possessionId};
    base->lockFlag = 0;
    locked->lockFlag = 1;
    grid->BaseCostumeId = base->costumeId;
    grid->BaseCostumePossessionId = base->possessionId;
    grid->ShowMarkFlags = Flag::ExtendCountUp | Flag::InDeck | Flag::Supporter;
    grid->ShowUnselectFlag = Flag::InDeck | Flag::Supporter | Flag::Locked;

    // The locked costume is grey without a mark, since Locked is among the barring flags but not
    // among the marks.
    const std::tuple<Costume, std::string, bool> cases[] = {{copy, "1", false},  {base, "2", true},
                                                            {inDeck, "2", true}, {supporter, "3", true},
                                                            {locked, "", true},  {Owned(3), "", false}};
    for (const auto& [costume, label, grey] : cases) {
        grid->Init({costume}, {});
        // All the labels that are shown are collected, so two at once would give "12" and fail the
        // comparison.
        std::string shown;
        for (const std::string id : {"0", "1", "2", "3"})
            if (IsShown(*Icons().at(0), "guideLabels" + id)) shown += id;
        EXPECT_EQ(shown, label);
        EXPECT_EQ(ImageOf(*Icons().at(0), "costume")->color.r < 1, grey) << label;
    }
    // The base qualifies for marks 1 and 2. It had 2 while being in a deck barred it; now that
    // nothing does, 1 comes first.
    grid->ShowUnselectFlag = Flag::None;
    grid->Init({base}, {});
    EXPECT_TRUE(IsShown(*Icons().at(0), "guideLabels1"));
}

TEST_F(CostumeGrid, SortDialogFiltersAndKeepsOneChoiceOn) {
    grid->Init(GameData::userCostumeList, {});
    Play("tap nextButton");
    // Cancel has to drop the choice altogether: no list is reported and the page stays where it
    // was.
    Sort("tap \"SPD\"\ntap \"キャンセル\"");
    EXPECT_FALSE(listed);
    EXPECT_EQ(grid->CurrentPage(), 1);
    // All five rarities start switched on. Four taps switch four of them off; the fifth would
    // leave none, so it is refused and rarity 5 stays.
    Sort(R"(tap "SPD"
            tap tRarityToggleParent/Toggle @1
            tap tRarityToggleParent/Toggle @2
            tap tRarityToggleParent/Toggle @3
            tap tRarityToggleParent/Toggle @4
            tap tRarityToggleParent/Toggle @5
            tap "OK")");
    EXPECT_EQ(settings.priority, Const::PriorityFlags::SPD);
    EXPECT_THAT(settings.GetEnableRarityID(), ElementsAre(5));
    // A new order or filter starts again from the first page.
    EXPECT_EQ(grid->CurrentPage(), 0);
    ASSERT_EQ(std::ssize(Icons()), listed.size());
    // The count is of all the costumes owned, not of those that pass the filter.
    EXPECT_EQ(TextOf(*grid, "haveCountText"), std::to_string(GameData::userCostumeList.size()));
    EXPECT_EQ(TextOf(*Icons().at(0), "paramText"), Format("SPD {0}", listed[0]->spd));

    const int firstType = GameData::optionNamesMaster[0]->type;
    // The second tap on the same option would leave none chosen, so it changes nothing.
    Sort("tap \"オプション\"\ntap goBaseOptionToggle @2\ntap goBaseOptionToggle @2\ntap \"OK\"");
    EXPECT_THAT(settings.GetEnableOptionID(), ElementsAre(firstType));

    // A reset takes effect only with OK. After cancel the dialog is opened again and confirmed
    // untouched, which makes the grid report its settings once more: the earlier ones.
    Sort("tap \"リセット\"\ntap \"キャンセル\"");
    Sort("tap \"OK\"");
    EXPECT_THAT(settings.GetEnableOptionID(), ElementsAre(firstType));
    EXPECT_EQ(settings.priority, Const::PriorityFlags::SPD);

    Sort("tap \"オプション\"\ntap goBaseOptionToggle @1\ntap \"OK\"");
    // The first toggle has the id 0 and the option types follow it, so the first type was @2.
    EXPECT_THAT(settings.GetEnableOptionID(), ElementsAre(0));
    Sort("tap \"リセット\"\ntap \"OK\"");
    EXPECT_EQ(listed.size(), GameData::userCostumeList.size());

    // The filter for the same costume goes by this id, so it has to be set before the dialog is
    // used.
    grid->PowerupBaseCostumeId = Rarest()->costumeId;
    Sort("tap \"同じ戦衣\"\ntap \"OK\"");
    EXPECT_THAT(listed.Items(), ElementsAre(Rarest()));
}

using CostumeDetails = KitTest;

// The member is one the player does not have, and charaId is set to 99. The doubled HP, 1000 * 200
// / 100 = 2000, can therefore come only from the member that was passed in.
TEST_F(CostumeDetails, SheetUsesTheGivenMembersRatesAndHidesWhatIsNotLearned) {
    const auto stranger = MakeRef<OrsolResponse::UserChara>();
    const auto costume = CopyOf(Rarest());
    stranger->hpSynchroRate = 200;
    costume->charaId = 99;
    costume->hp = 1000;
    costume->level = 29;
    costume->exp = 1300;
    costume->nextLevelExp = 2200;
    // Level 29 begins at 1000 experience and ends at 2200. With 1300 there are 900 to go, and the
    // bar stands at (1300 - 1000) / (2200 - 1000) = 0.25.
    GameData::costumeLevelTable[costume->levelGroupId] = std::vector(29, 1000);
    // One level short of learning the option, so the sheet has to name the condition in its place.
    costume->options[3]->learningLevel = 30;
    costume->skills[0]->learningLevel = 2;
    const auto details = CostumeSpecsWindow::CreateSingleStatusWindow(stranger, costume, true);
    EXPECT_EQ(TextOf(*details, "hpText"), "2000");
    // The rate is applied for display only and must not be written back, or each opening would
    // raise the value again.
    EXPECT_EQ(costume->hp, 1000);
    EXPECT_EQ(TextOf(*details, "remainExpText"), "あと 900");
    EXPECT_FLOAT_EQ(ImageOf(*details, "expBar")->fillAmount, 0.25f);
    EXPECT_EQ(TextOf(*details, "optionNames3"), "レベル30で解放");
    EXPECT_EQ(TextOf(*details, "lockText"), "限界突破2回");
    EXPECT_FALSE(IsShown(*details, "lockCostumeButon"));

    // At the highest level the experience fields still differ by 900, but the sheet has to show
    // nothing left and a full bar.
    costume->level = costume->maxLevel;
    const auto grown = CostumeSpecsWindow::CreateSingleStatusWindow(stranger, costume, true);
    EXPECT_EQ(TextOf(*grown, "remainExpText"), "あと 0");
    EXPECT_EQ(ImageOf(*grown, "expBar")->fillAmount, 1);

    costume->isRondom = 1;
    // For a costume whose options are still to be drawn, only the first shows its range and the
    // next stays hidden.
    const auto unrevealed = CostumeSpecsWindow::CreateSingleMaxStatusWindow(stranger, costume);
    EXPECT_EQ(TextOf(*unrevealed, "optionNames0"), CostumeUtil::GetOptionNameRandomValue(costume->options[0]->type));
    EXPECT_EQ(TextOf(*unrevealed, "optionNames1"), "???");

    // The server may send a sample without its member.
    EXPECT_EQ(TextOf(*CostumeSpecsWindow::CreateSingleMaxStatusWindow(nullptr, costume), "charaLevelText"), "1");
}

// The lock is changed from two places, the panel and the specs window, that work on one record.
// The flag, the callback and the button's picture may change only after a successful answer.
TEST_F(CostumeDetails, LockChangesOnlyWhenTheServerAgrees) {
    const auto costume = Owned(0);
    const auto info = Build("<CostumeInfo/>")->Get<CostumeInfoPanel2>();
    int changes = 0;
    info->OnChangedCostumeLockStat = {info, [&] { ++changes; }};
    info->SetData(costume);
    const auto unlockedLook = ImageOf(*info, "lockButton")->sprite;
    Play("tap lockButton");
    ASSERT_TRUE(driver.WaitUntil([&] { return changes == 1; }));
    // Looks at the server's own record, so a change made only on the client would not pass.
    driver.EditPlayer([&](sandbox::Player& player) { EXPECT_TRUE(player.Costume(costume->possessionId)->lockFlag); });
    EXPECT_NE(ImageOf(*info, "lockButton")->sprite, unlockedLook);

    // The request is made to fail once. OK closes the error box, and the costume must still be
    // locked.
    Play("tap specsButton\nfail /lockCostume code 430\ntap unlockCostumeButon\ntap \"OK\"");
    EXPECT_EQ(costume->lockFlag, 1);
    Play("tap unlockCostumeButon\nwait-text lockCostumeButon");
    EXPECT_EQ(costume->lockFlag, 0);
    // One for locking and one for unlocking; the failed attempt is not reported.
    EXPECT_EQ(changes, 2);
    EXPECT_EQ(ImageOf(*info, "lockButton")->sprite, unlockedLook);
}

// The powerup preview is a copy with the same possession id. Locking it has to reach the owned
// record and leave the copy alone.
TEST_F(CostumeDetails, PreviewLocksTheOwnedRecordAndCardsAnswerOnce) {
    const auto preview = CopyOf(Owned(0));
    CostumeSpecsWindow::CreateSinglePowerupStatusWindow(preview)->Show();
    Play("tap lockCostumeButon\nwait-text unlockCostumeButon\ntap closeButton");
    EXPECT_EQ(Owned(0)->lockFlag, 1);
    EXPECT_EQ(preview->lockFlag, 0);
    WaitUntilNoPopup();

    const auto applicant = MakeRef<OrsolResponse::Friend>();
    applicant->invitationId = "123456789";
    applicant->userCostume = preview;
    applicant->userChara = GameData::userCharaList[0];
    std::vector<CostumeSpecsWindow::Friend> accepted;
    const auto card = CostumeSpecsWindow::CreateFriendOverallStatusWindow(applicant);
    card->onAcceptFriendRequest = {card, [&](auto who) { accepted.push_back(who); }};
    card->Show();
    // A card for a request offers to refuse or accept, and must not offer to end a friendship that
    // does not exist yet.
    Play("wait-text \"拒否\"\nexpect-no-text \"トモダチ解除\"\ntap \"承認\"");
    WaitUntilNoPopup();
    // Compared as a whole list, so a second answer from the same tap would fail here.
    EXPECT_THAT(accepted, ElementsAre(applicant));
}

// Makes the list's protected costumes readable and notes what its icons report: a tap as the
// possession id, a long press as its negative. One list thus holds both kinds in the order they
// came.
class SampleList : public BaseCostumeList {
public:
    std::vector<int> heard;
    using BaseCostumeList::costumeList;

private:
    void OnTapCostumeIcon(BaseCostumeIcon::Chara, CostumeUtil::Costume costume) override {
        heard.push_back(costume->possessionId);
    }
    void OnLongTapCostumeIcon(BaseCostumeIcon::Chara, CostumeUtil::Costume costume) override {
        heard.push_back(-costume->possessionId);
    }
};
// Registers the class, so that the layout in the test can name it as an element.
ENGINE_COMPONENT(SampleList);

using CostumeListScreen = KitTest;

TEST_F(CostumeListScreen, HearsItsGridAndKeepsTheFilteredList) {
    const auto list =
        Build(R"(<SampleList><CostumeGrid name="costumeListContentsScript"/></SampleList>)")->Get<SampleList>();
    list->Init(GameData::userCostumeList, {}, Rarest()->costumeId);
    // Read before the steps run, because the filter replaces the list.
    const int second = list->costumeList[1]->possessionId;
    Play("tap CostumeIconA @2\nhold CostumeIconA @2 20\ntap \"並び替え\"\ntap \"同じ戦衣\"\ntap \"OK\"");
    WaitUntilNoPopup();
    EXPECT_EQ(list->heard, (std::vector{second, -second}));
    // Without this the loop below would pass on an empty list.
    ASSERT_FALSE(list->costumeList.empty());
    for (const auto& costume : list->costumeList) EXPECT_EQ(costume->costumeId, Rarest()->costumeId);
}

}  // namespace
