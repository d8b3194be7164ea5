/*
 * Checks the ready-made widgets, bars and gestures of the UI by playing scripted input against the
 * running client and comparing what they report or show. Most tests build one widget from a piece
 * of layout XML, hook a callback that appends to a shared vector, play some steps, and then
 * compare the vector as a whole, so the order of calls and any surplus call count as well. The
 * header and footer tests work on the game's global user and login data instead, which they fill
 * in before the bar is read.
 */
#include "app/local_save_data.h"
#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "data/local_date_time.h"
#include "data/records/login.h"
#include "data/screen_arguments.h"
#include "engine/render/renderer.h"
#include "stage/dvn/dvn.h"
#include "tests/ui/framework_test.h"
#include "ui/navigation/footer_button.h"
#include "ui/navigation/header_ui.h"
#include "ui/staging/stage_components.h"
#include "ui/widgets/animations.h"
#include "ui/widgets/flag_toggles.h"
#include "ui/widgets/infinite_scroll.h"
#include "ui/widgets/paged_list.h"
#include "ui/widgets/paging.h"
#include "ui/widgets/scroller.h"
#include "ui/widgets/tab_bar.h"
#include "ui/widgets/triggers.h"

using namespace Orsol::UI;
using testing::ElementsAre;

namespace {

class WidgetTest : public FrameworkTest {
protected:
    // Both overloads bind the callback to the fixture's scope and append to one vector. The first
    // records the value that the widget passes; the second ignores the pointer event and records a
    // fixed number, so that several gestures can be told apart in one list.
    Callback<int> Report() {
        return {scope, [this](int value) { reports.push_back(value); }};
    }
    Callback<const PointerEvent&> Report(int value) {
        return {scope, [this, value] { reports.push_back(value); }};
    }

    engine::Scope scope;
    std::vector<int> reports;
};

TEST_F(WidgetTest, ThePageBarStopsAtBothEnds) {
    const auto bar = Add<PageControl>("<PageBar/>");
    bar->SetOnPageChanged(Report());
    // 41 items at 10 to a page need five pages, the last holding a single item. Reports count
    // pages from 0 while the text counts from 1, so the last page is reported as 4 and shown as 5.
    // The two presses at the ends must leave no entry.
    bar->SetItemCount(41, 10);
    Play("tap nextButton\ntap lastButton\ntry nextButton\nframes 2");
    EXPECT_EQ(TextOf("currentPageNoText"), "5");
    Play("tap prevButton\ntap firstButton\ntry prevButton");
    EXPECT_THAT(reports, ElementsAre(1, 4, 3, 0));
}

class PagedListTest : public WidgetTest {
protected:
    // Three plates make a page of three. Each plate writes its own index as its text, so the
    // strings from Shown() tell which items are on view.
    void MakeList() {
        list = Add<PagedList>(R"xml(<PagedList size="600 400">
            <Repeat count="3" var="i"><Label name="plates$i" pos="0 $(i * 40)"/></Repeat>
            <EmptyNotice name="emptyNotice" text="none"/>
            <PageBar name="pageBar" anchor="bottom"/>
        </PagedList>)xml");
        list->FillWith<Text>(scope, [](Text& plate, int index) { plate.text = std::to_string(index); });
    }
    /// The plates that show, and the page that the bar names.
    std::string Shown() {
        // The frames let the list and the bar take up the last change before they are read. Hidden
        // plates add nothing, so an empty list with an empty bar gives just the slash.
        driver.Frames(2);
        std::string shown;
        for (const auto& plate : list->Plates()) shown += plate->IsActiveInHierarchy() ? plate->Get<Text>()->text : "";
        return shown + "/" + TextOf("currentPageNoText");
    }

    Handle<PagedList> list;
};

TEST_F(PagedListTest, ThePageIsAlwaysOneThatExists) {
    MakeList();
    EXPECT_EQ(Shown(), "/");
    // The second argument is an item, not a page: item 4 of 7 lies on the second page, which holds
    // 3, 4 and 5. The third page then holds item 6 alone.
    list->Show(7, 4);
    EXPECT_EQ(Shown(), "345/2");
    Play("tap nextButton");
    EXPECT_EQ(Shown(), "6/3");
    // With six items left the third page is gone, so the list falls back to the second. Showing
    // item 6 of 6, one past the end, lands there too.
    list->Refresh(6);
    EXPECT_EQ(Shown(), "345/2");
    list->Show(6, 6);
    EXPECT_EQ(Shown(), "345/2");
    // A refresh to zero items brings up the notice, whereas Clear leaves the list blank without
    // it.
    list->Refresh(0);
    EXPECT_EQ(Shown(), "/");
    Play("expect-text emptyNotice");
    list->Clear();
    Play("expect-no-text emptyNotice");
}

TEST_F(PagedListTest, AServersPageShowsOnlyOnceItHasArrived) {
    MakeList();
    list->fetchPage = Report();
    // Page 0 arrives with 5 rows out of 8 in total. There are three plates, so three rows show,
    // and 8 rows make three pages.
    list->ShowFetched(0, 5, 8);
    Play("tap lastButton");
    // The press has asked for page 2 but the old page and its number stay until ShowFetched brings
    // the new one. Its 2 rows are numbered from 0 again, because a fetched page holds its own rows
    // alone.
    EXPECT_EQ(Shown(), "012/1");
    EXPECT_THAT(reports, ElementsAre(2));
    list->ShowFetched(2, 2, 8);
    EXPECT_EQ(Shown(), "01/3");
}

TEST_F(WidgetTest, TheTabBarLightsOneTabAndReportsOnlyPresses) {
    const auto bar = Add<TabBar>(R"(<TabRow><TabButton label="A"/><TabButton label="B"/></TabRow>)");
    const auto isLit = [&](int tab) { return bar->Tab(tab)->GetComponent<Image>()->sprite == Sprite::Named("tab_on"); };
    bar->onPressed.Add(Report());
    // Selecting from code lights the tab without a report, so the list below holds just the two
    // presses. The second press on B counts although B is lit already.
    bar->Select(0);
    EXPECT_EQ(std::pair(isLit(0), isLit(1)), std::pair(true, false));
    Play("expect-no-text badge\ntap \"B\"\ntap \"B\"");
    EXPECT_EQ(std::pair(isLit(0), isLit(1)), std::pair(false, true));
    EXPECT_THAT(reports, ElementsAre(1, 1));
    bar->SetBadge(1, true);
    Play("expect-text badge");
    // Showing the first one tab hides B.
    bar->ShowFirst(1);
    Play("expect-no-text \"B\"");
}

TEST_F(WidgetTest, TheArrowPagerReturnsToPageOneWhenPagesAppear) {
    const auto pager = Add<Orsol::Util::ArrowPager>("<ArrowPageBar/>");
    pager->ValueChanged = Report();
    // This pager counts from 1 and uses 0 for having no pages. The calls report 0, then 1 when
    // three pages appear, 3 and 2 for the two taps, and 1 when a single page is left. An arrow
    // that leads nowhere is hidden.
    pager->SetMaxPage(0);
    pager->SetMaxPage(3);
    Play("expect-no-text prevArrows/Prev\ntap nextArrows/Last\nexpect-no-text nextArrows/Next\ntap prevArrows/Prev");
    pager->SetMaxPage(1);
    EXPECT_THAT(reports, ElementsAre(0, 1, 3, 2, 1));
}

TEST_F(WidgetTest, NewDotsReplaceTheOldOnes) {
    const auto dots = Add<Pager>("<PageDots/>");
    dots->CreatePages(3);
    dots->UpdateIndex(1);
    // The new dots must replace the three old ones rather than join them, and the index goes back
    // to -1, meaning that no dot is chosen yet.
    dots->CreatePages(2);
    EXPECT_EQ(dots->GetNode().ChildCount(), 2);
    EXPECT_EQ(dots->CurrentIndex(), -1);
}

TEST_F(WidgetTest, APageViewSettlesOnTheNearestPage) {
    const auto view =
        Add<PageScrollRect>(R"(<PageView size="400 200"><Repeat count="3"><Card size="400 200"/></Repeat></PageView>)");
    view->OnEndScroll = {scope, [this](int page, int) { reports.push_back(page); }};
    // Pages are 400 wide, so 150 is short of half a page and springs back, while 260 is past half
    // and moves on by one. The fourth drag starts on the last page and stays there, yet it still
    // reports. Three pages lie two steps apart in the normalized range, hence 0.5 for each page.
    for (const int distance : {-150, -260, -260, -260, 260}) {
        Play(Format("drag 568 320 {0} 0\nframes 30", distance));
        EXPECT_EQ(view->NormalizedPosition().x, 0.5f * static_cast<float>(view->hIndex));
    }
    EXPECT_THAT(reports, ElementsAre(0, 1, 2, 2, 1));
}

TEST_F(WidgetTest, AnInfiniteListRecyclesItsCopies) {
    const auto list = Add<InfiniteScroll>(R"(
        <ScrollView contentHeight="5000" movement="unrestricted">
          <Card name="itemPrototype" anchor="top" size="400 100"/>
          <InfiniteScroll anchor="fill-top" size="0 5000" itemPrototype="itemPrototype"/>
        </ScrollView>)");
    list->Initialize();
    // The callback is added after Initialize, so the first filling with rows 0 to 4 does not
    // appear in the reports. Row n must sit at -100 times n, also for a negative n.
    list->onUpdateItem.Add({scope, [this](int number, Handle<Node> item) {
                                reports.push_back(number);
                                EXPECT_EQ(item->GetRect().AnchoredPosition().y, -100.f * static_cast<float>(number));
                            }});
    for (const float scrolled : {200.f, 201.f, 401.f, -1.f}) {
        list->GetRect().SetAnchoredPosition({0, scrolled});
        driver.Frames();
    }
    // Scrolling down to 401 moves copies to rows 5, 6 and 7, which leaves the five copies on rows
    // 3 to 7. Scrolling back to -1 therefore brings 2, 1, 0 and then -1, in that order, and the
    // number of copies stays at five.
    EXPECT_THAT(reports, ElementsAre(5, 6, 7, 2, 1, 0, -1));
    EXPECT_EQ(list->GetNode().ChildCount(), 5);
}

TEST_F(WidgetTest, AFlagToggleReportsTapsAndChangesWithItsFlag) {
    const auto water = Add<ElementToggle>(R"(<Chip label="水"><Add.ElementToggle flag="Water"/></Chip>)");
    // The sign carries the state: the flag's value for on, its negative for off.
    water->onValueChanged = {
        scope, [this](Const::ElementFlags flag, bool on) { reports.push_back(on ? int(flag) : -int(flag)); }};
    Play("tap \"水\"");
    // The tap has already turned the toggle on, so setting it on again must report nothing. The
    // change to off does report, although it comes from code.
    water->SetIsOn(true);
    water->SetIsOn(false);
    EXPECT_THAT(reports, ElementsAre(2, -2));
}

TEST_F(WidgetTest, AHeldPressIsATapUntilSomebodyWantsLongPresses) {
    constexpr int kTap = 1, kLong = 2;
    const auto trigger = Add<ObservableTapTrigger>("<Card><Add.ObservableTapTrigger/></Card>");
    trigger->OnTapAsObservable().Add(Report(kTap));
    // Nobody listens for long presses yet, so holding for 20 frames still ends as a tap.
    Play("hold 568 320 20");
    trigger->OnLongPointerDownAsObservable().Add(Report(kLong));
    // With the game's time standing still, 20 frames must still count as a long press, so its
    // timing cannot hang on scaled time. The long press gives no tap on release, and the 5 frame
    // press stays a tap.
    engine::Time::SetScale(0);
    Play("hold 568 320 20\nhold 568 320 5");
    EXPECT_THAT(reports, ElementsAre(kTap, kLong, kTap));
}

TEST_F(WidgetTest, AColliderTakesPressesUnlessAGraphicIsInTheWay) {
    const auto trigger = Add<ObservableTapTrigger>(
        R"(<BoxCollider extent="100 100 10"><Add.ColliderPointer/><Add.ObservableTapTrigger/></BoxCollider>)");
    trigger->OnTapAsObservable().Add(Report(1));
    // The second tap lands 132 to the right of the first and misses the collider, so one report is
    // due.
    Play("tap 568 320\ntap 700 320\nframes 2");
    engine::Input::PostPointerMove({568, 320});
    engine::Input::PostButton(engine::MouseButton::Left, true);
    // A press that is cancelled before its release must not become a tap.
    engine::Input::PostCancel();
    driver.Frames(3);
    EXPECT_EQ(reports.size(), 1u);

    const auto cover = Add<Image>("<TouchArea/>");
    Play("tap 568 320\nframes 2");
    EXPECT_EQ(reports.size(), 1u);

    // The plain cover swallowed the tap above. Once it carries a Scroller, a tap passes through to
    // the collider, but a drag of 50 does not count as one.
    cover->GetNode().Add<Scroller>();
    Play("tap 568 320\ndrag 540 320 50 0\nframes 2");
    EXPECT_EQ(reports.size(), 2u);
}

TEST_F(WidgetTest, AHalfVisibleGroupFadesFromWhereItIs) {
    const auto fade = Add<DrawCanvasGroupAlpha>("<DrawCanvasGroupAlpha/>");
    const auto group = fade->GetComponent<CanvasGroup>();
    group->alpha = 0.5f;
    fade->Hide();
    driver.Frames();
    // The first frame takes about 0.11 from the 0.5 that was set; a fade that began at full would
    // stand near 0.89. At that pace five frames go past 0, so the value must stop at 0 exactly.
    EXPECT_NEAR(group->alpha, 0.39f, 0.01f);
    driver.Frames(4);
    EXPECT_EQ(group->alpha, 0);
}

TEST_F(WidgetTest, ACircleIsAFanOfItsShareOfTheParts) {
    const auto quarter = Add<engine::MeshRenderer>(R"(<CircleMeshRender arcAngle="90"/>)")->mesh->Data();
    // A quarter takes 25 triangles, as a full circle of 100 parts would give. They share one
    // centre and need 26 points on the rim, which makes 27. The last of these is at the top, a
    // radius of 1 above the centre.
    EXPECT_EQ(quarter.positions.size(), 27u);
    EXPECT_EQ(quarter.indices.size(), 25u * 3);
    EXPECT_NEAR(quarter.positions.back().y, 1, 1e-5f);
}

TEST_F(WidgetTest, TheSampleSequencerPlaysToItsEnd) {
    Add<PlaySampleSequencer>(R"(<PlaySampleSequencer path="Stage/Entrance" changeChara="Chara"/>)");
    // The script is registered while it plays and gone once it has ended, so it must be seen here
    // first, or the wait below would pass without anything having played.
    ASSERT_TRUE(dvn::Scripts().GetScript("test"));
    EXPECT_TRUE(driver.WaitUntil([] { return !dvn::Scripts().GetScript("test"); }));
}

TEST_F(WidgetTest, TheHeaderFollowsThePlayerAndIgnoresPressesWhileItSlides) {
    auto& user = *GameData::userData;
    user.name = "あけぼのの旅人リュミエ";
    user.rank = 120;
    user.nextRankExp = 0;
    user.gold = 98765432;
    user.freeGem = 1234000;
    user.paidGem = 567;
    user.ap = 139;
    user.maxAp = 140;
    // 125 seconds ahead reads as 02:05. After the 600 seconds that pass below, the last missing
    // point is back and the timer is hidden.
    user.apRecoveryTime = LocalDateTime::Unixtime() + 125;
    GameData::IsMemberCampaign = GameData::IsCostumePowerupCampaign = GameData::IsActiveGerillaQuest = true;
    GameData::loginData->gachaTimeLimitType = 6;
    GameData::loginData->gachaTimeLimit = LocalDateTime::Unixtime() + 600;
    const auto header = HeaderUI::GetComponent();
    header->SetData();
    header->SetSceneTitle("強化合成・限界突破選択");
    // The bar shows free and paid gems as one sum, 1234000 + 567.
    EXPECT_EQ(TextOf("gemText"), "1,234,567");
    EXPECT_EQ(TextOf("rankExpText"), "0");
    EXPECT_EQ(TextOf("staminaText"), "139/140");
    EXPECT_EQ(TextOf("apRecoveryTimeText"), "02:05");
    Play("frames 2\nshot bars\npass-time 600\nframes 2\nexpect-text \"140/140\"\nexpect-no-text apRecoveryTimeText");

    HeaderUI::Hide();
    // The handler is called directly while the header is leaving, and the scene must not change.
    // The same button works again once the header is back.
    header->OnClickBackButton();
    Settle();
    Play("wait-scene MENUPASSWORD\nexpect-no-text gemText");
    HeaderUI::Show();
    Settle();
    Play("tap BackButton\nwait-scene HOME");
}

TEST_F(WidgetTest, TheSimpleHeaderStoresTheSoundSwitchAndOpensTheMenu) {
    HeaderUI::GetComponent()->SetActive(false);
    Add<HeaderSimpleUI>(R"(<Include layout="System/HeaderSimpleUI"/>)");
    Play("tap HeaderSimpleUI/SoundButton\nframes 2");
    // Reading through the data manager, not from the button, shows that the press was stored.
    EXPECT_FALSE(LocalDataManager::Load<LocalSaveData>()->SoundFlag);
    Play("tap HeaderSimpleUI/MenuButton\nwait-text contactButton");
}

TEST_F(WidgetTest, TheFooterCountsTheLimitedGachaDownAndLocksTheRoom) {
    auto& login = *GameData::loginData;
    // The units are cut off, not rounded: 3570 seconds are 59.5 minutes and read as 59. The spare
    // minutes in the hour cases keep a passing second from changing the result, and the last text
    // stops after the 4 because 45 may already have become 44.
    const std::pair<int, const char*> kCases[] = {{25 * 3600 + 600, "あと<color=lime>25</color>時間"},
                                                  {2 * 3600 + 300, "あと<color=yellow>2</color>時間"},
                                                  {3570, "あと<color=yellow>59分"},
                                                  {45, "あと<color=yellow>4"}};
    login.gachaTimeLimitType = 5;
    for (const auto& [seconds, text] : kCases) {
        login.gachaTimeLimit = LocalDateTime::Unixtime() + seconds;
        EXPECT_THAT(FooterButton::LimitCountDown(false), testing::StartsWith(text));
    }
    // The last case has left the limit 45 seconds ahead, so 46 seconds end it. The label then goes
    // away and the type is reset to 0.
    Play("wait-text gachaTimeLimitText\npass-time 46\nwait-no-text gachaTimeLimitText");
    EXPECT_EQ(login.gachaTimeLimitType, 0);

    // Rank 3 is one short of what the room asks for, so the tap brings a message instead of the
    // scene.
    GameData::userData->rank = 3;
    Play(
        "tap AreaDiorama\nwait-text \"RANK4以上\"\nframes 10\nshot room_locked\ntap \"OK\"\ntap AreaHome\nwait-scene "
        "HOME");
}

TEST_F(WidgetTest, EachFooterButtonLeadsToItsArea) {
    using enum Kp::SceneID;
    const auto saved = LocalDataManager::Get<LocalSaveData>();
    saved->SelectedMissionTabId = static_cast<int>(Const::QuestType::Chara);
    saved->SelectedMemberMissionCharaId = 2;
    // The saved tab has to be written before the scenes below read it; the end of the test depends
    // on it.
    saved->Write();
    const std::pair<const char*, Kp::SceneID> kAreas[] = {{"Quest", QUESTSELECT},    {"Member", MEMBERTOP},
                                                          {"CostumeSet", DECKMAKE2}, {"CostumePowerup", COSTUMEPOWERUP},
                                                          {"Gacha", GACHATOP},       {"Diorama", DIORAMATOP}};
    for (const auto& [area, scene] : kAreas) {
        SCOPED_TRACE(area);
        Play(Format("goto MENUOTHERS\ngoto MENUPASSWORD\ntap Area{0}", area));
        // An area may open with popups of its own, so the way home keeps trying the usual buttons
        // until HOME is reached.
        Play(
            Format("wait-scene {0}\nuntil-scene HOME try \"閉じる\" \"次へ\" \"OK\" BackButton\nwait-text talks0/Frame",
                   scene));
    }
    // The quest top has chosen no missions.
    Play("tap AreaQuest\nwait-scene QUESTSELECT\nframes 5\ngoto QUESTMISSIONSELECT");
    // Going straight to the mission list, with nothing picked on the way, takes the choice from
    // the saved data.
    EXPECT_EQ(QuestArgments::questType, Const::QuestType::Chara);
    EXPECT_EQ(QuestArgments::questCharaId, 2);
}

}  // namespace
