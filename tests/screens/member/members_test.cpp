/*
 * Plays the member list, gift and limit-break screens through step scripts and compares what they
 * show with what GameData holds afterwards. A test first prepares the account, the next server
 * reply or a failing script, then opens the screen with "goto" and taps through it. That order
 * counts, because the screens take up their data when they open. Tests that log in again also
 * choose member 2 again before they open her screen. Several tests refuse the request that follows
 * a successful action, to show that its result does not depend on the refresh.
 */
#include "data/api.h"
#include "data/item_util.h"
#include "kp/sound_manager.h"
#include "screens/member/affection_plates.h"
#include "screens/member/limitbreak_panels.h"
#include "screens/member/member_details.h"
#include "screens/member/member_menu_buttons.h"
#include "tests/screens/member/member_test.h"
#include "ui/navigation/header_ui.h"

namespace {

using testing::ElementsAre;

class MemberGiftTest : public MemberTest {
protected:
    /// Up to the question, with so many of the gift on that plate.
    void Offer(int plate, int count) {
        // SelectAll comes before the typing so that the count replaces the one in the field
        // instead of being added to it. Offer(0, 8) taps plates0, types "8" and presses the gift
        // button. The question is left open, so the caller has to answer it with "OK".
        Play(Format("tap giveItemList/plates{0}\ntap inputField\nkey SelectAll\ntype \"{1}\"\nkey Enter\ntap \"贈る\"",
                    plate, count));
    }
    // Sixty frames let the bars finish sliding, since the positions are compared exactly and a bar
    // still on its way would fail.
    void ExpectBarsBack() {
        driver.Frames(60);
        EXPECT_EQ(HeaderUI::GetComponent()->GetRect().AnchoredPosition().y, 0);
        EXPECT_EQ(Find<MemberMenuButtons>()->GetRect().AnchoredPosition().x, 0);
    }
};

// Levels above the current one come first, then those already reached, both in rising order. With
// level 5 the keys 10, 3, x, 8, 5 give 8, 10 and then 0, 3, 5: the current level counts as
// reached, and a key that is no number becomes 0.
TEST_F(MemberTest, TheRewardListStartsWithTheLevelsToCome) {
    R::MemberDetails details;
    for (const char* key : {"10", "3", "x", "8", "5"}) details.levelBonusList[key] = {"ジェム"};
    std::vector<int> levels;
    for (const auto& reward : MemberRules::OrderLevelRewards(details, 5)) levels.push_back(reward.level);
    EXPECT_THAT(levels, ElementsAre(8, 10, 0, 3, 5));

    const auto popup = MemberDetailsCharaLevelRewardWindow::CraeteWindow();
    popup->SetData(5, {{6, {"a", "b", "c"}}, {5, {"a"}}});
    popup->Show();
    Play("wait-text \"獲得済\"");
    const auto rows = engine::Scene::FindComponents<CharaLevelRewardWindowListPlate>();
    // Level 6 is still to come at level 5, so the first row has no mark, while the second row
    // brings the text waited for above.
    EXPECT_FALSE(rows.at(0)->GetNode().FindDeep("goIcon")->IsActiveSelf());
    // A row grows with its rewards. Three lines against one make a difference of two line heights,
    // measured on the row that has a single line.
    EXPECT_EQ(rows.at(0)->GetRect().Size().y - rows.at(1)->GetRect().Size().y,
              2 * Part<Text>(rows[1], "raward")->GetRect().Size().y);
}

// Coming back from the details must keep the second page and not bring up the birthday text, which
// gets sixty frames to appear. After a restart the list is on its first page again, with the room
// mate's plate on the first panel.
TEST_F(MemberTest, TheListIsAsItWasAfterTheDetails) {
    Play(R"(
        include include/open_members.steps
        tap NextPage
        tap 2/memberPanels0
        wait-text "5月12日生まれ"
        tap BackButton
        wait-scene MEMBERTOP
        frames 60
        expect-no-text "誕生日を迎えた"
        expect-text 2/memberPanels0
        restart
        include include/login.steps
        include include/open_members.steps
        expect-text 1/memberPanels0/goRoomMatePlate)");
}

TEST_F(MemberTest, AGroupGoesOnOnTheNextPageAndTheFavouritesPageComesFirst) {
    // One shared ordinal puts all members into a single group that is too large for one page.
    // Member 5, the only favourite, fills page 1, so the group starts on page 2 and its remainder
    // is found on page 3.
    for (const auto& chara : GameData::userCharaList) {
        chara->ordinal = 3;
        chara->favoriteFlag = chara->charaId == 5;
    }
    Play("include include/open_members.steps\nexpect-text 3/memberPanels0/goRoomMatePlate");
}

TEST_F(MemberTest, APresentReachesThePlayerBeforeItsStoryEvenIfARefreshIsGivenUp) {
    const int costumes = GameData::userCostumeList.size(), gold = GameData::userData->gold;
    Play("include include/open_members.steps\ntap 1/memberPanels0\nwait-scene COMMUNICATION");
    EXPECT_EQ(GameData::userCostumeList.size(), costumes + 1);
    EXPECT_EQ(GameData::userData->gold, gold + 3000);

    // Counted only after the first present, so that the difference below belongs to the second one
    // alone. Its two items must be there although /getItemList is refused on the way to the story.
    const int tea = ItemUtil::GetUserItemCount(201);
    Play(R"(
        until-scene MEMBERTOP try 568 320
        fail /getItemList code 430
        until-scene COMMUNICATION try "OK" 1/memberPanels2)");
    EXPECT_EQ(ItemUtil::GetUserItemCount(201), tea + 2);
}

TEST_F(MemberTest, APresentThatIsRefusedIsNoLongerOffered) {
    Play("include include/open_members.steps\nexpect-text 1/memberPanels0/presentIconImage");
    // Set once the list is open, because the amendment is meant for the list that is fetched after
    // the refusal. Set earlier, it would be used up by the opening and the icon would be missing
    // from the start.
    driver.Server().TheGame().AmendNext(NetworkConst::API::GetMemberList,
                                        [](R& reply) { reply.memberPresentCampaign.clear(); });
    Play(R"(
        fail /getMemberPresent code 430
        tap 1/memberPanels0
        tap "OK"
        wait-no-text 1/memberPanels0/presentIconImage)");
}

TEST_F(MemberGiftTest, ThePlatePreviewsTheLevelThatExperienceWouldReach) {
    Play("goto MEMBERGIVEITEM\nwait-text \"野の花束\"");
    // Each entry is the total experience at which a level begins, so level 2 runs from 100 to 250.
    // With 150 the bar stands at (150 - 100) / (250 - 100), which is one third.
    GameData::charaLevelTable = {0, 100, 250, 450};
    const auto plate = Find<ReachedLevelPlate>();
    plate->Init(2, 4, 150, 250);
    EXPECT_FLOAT_EQ(Part<Image>(plate, "expBar")->fillAmount, 1.f / 3);
    // Added experience, level text, experience still missing, reached bar, and whether the present
    // bar shows. Adding 50 gives 200, so 50 are missing and the bar is at 100 / 150. Adding 100
    // lands exactly on level 3 with an empty bar, and the present bar hides because it belongs to
    // the level left behind. 150 plus INT32_MAX does not fit an int, yet must end at the highest
    // level. The final 0 shows that AddExp counts from the values given to Init and not from the
    // call before.
    const std::tuple<int, const char*, const char*, float, bool> cases[] = {
        {50, "Lv.2 → 2/4", "あと 50", 2.f / 3, true},
        {100, "Lv.2 → 3/4", "あと 200", 0, false},
        {INT32_MAX, "Lv.2 → 4/4", "あと 0", 1, false},
        {0, "Lv.2 → 2/4", "あと 100", 1.f / 3, true}};
    for (const auto& [exp, level, remaining, bar, showsPresent] : cases) {
        plate->AddExp(exp);
        EXPECT_EQ(TextOf("levelText"), level);
        EXPECT_EQ(TextOf(*plate, "expText"), remaining);
        EXPECT_FLOAT_EQ(Part<Image>(plate, "frontReachedExpBar")->fillAmount, bar);
        EXPECT_EQ(Part<Image>(plate, "expBar")->GetNode().IsActiveSelf(), showsPresent);
    }
}

TEST_F(MemberGiftTest, TheCountStaysWithinWhatIsOwned) {
    ItemUtil::GetUserItem(205)->exp = 15;
    Play("goto MEMBERGIVEITEM\ntap giveItemList/plates5");
    const auto field = Find<InputField>();
    // Typed text, count shown, experience shown. Ten are owned, so 250 and a number too large for
    // an int both become 10; an empty field becomes 0, and "-3x" keeps only its digit. The
    // experience is 15 a piece times 1.5, rounded down after multiplying: one gives 22, three give
    // 67 and ten give 225, where rounding each piece first would give 220.
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"1", "1", "22"}, {"250", "10", "225"}, {"", "0", "0"}, {"-3x", "3", "67"}, {"99999999999", "10", "225"}};
    for (const auto& [typed, shown, exp] : cases) {
        field->SetText(typed);
        EXPECT_EQ(field->GetText(), shown);
        EXPECT_EQ(TextOf("getExpText"), exp);
        EXPECT_EQ(engine::Scene::Find("okButton")->Get<Button>()->interactable, field->GetText() != "0");
    }
}

TEST_F(MemberGiftTest, ALevelsRewardsReachThePlayerAndTheLastPageGoesWithItsGift) {
    // A copy of the player's data and not a second handle to it, so the amounts from before the
    // gift survive the update.
    const auto before = *GameData::userData;
    const int costumes = GameData::userCostumeList.size();
    Play("goto MEMBERGIVEITEM\ntap pageBar/nextButton");
    Offer(0, 8);
    Play("tap \"OK\"\nwait-text \"親愛度アップ\"");
    EXPECT_EQ(GameData::userData->freeGem, before.freeGem + 12 * 5);
    EXPECT_EQ(GameData::userData->gold, before.gold + 10'000);
    EXPECT_EQ(GameData::userData->friendPoint, before.friendPoint + 500);
    EXPECT_EQ(GameData::userCostumeList.size(), costumes + 1);
    EXPECT_EQ(ItemUtil::GetUserItemCount(150), 5);
    // The eight were all there was of the only gift on the second page. That page goes, and the
    // choice falls back to the first plate of the first page.
    Play("expect-text giveItemList/plates0/goSelectedMark\nexpect-no-text pageBar/prevButton");
    EXPECT_EQ(TextOf("itemNameText"), "野の花束");
}

TEST_F(MemberGiftTest, AGiftThatBringsNothingSaysSoFirst) {
    // The affection is raised on the server's side, so it takes a restart and a new login to bring
    // it to the client.
    Play("give affection 2 99999\nrestart\ninclude include/login.steps");
    GameData::charaDetailsCharaId = 2;
    Play("goto MEMBERGIVEITEM");
    Offer(0, 2);
    Play("wait-text \"経験値は獲得できません\"");
    EXPECT_EQ(TextOf("getExpText"), "0");
}

TEST_F(MemberGiftTest, PagingIsSilentAndChoosingIsNot) {
    constexpr auto kEffects = Kp::SoundManager::Type::Se;
    const auto sound = Kp::SoundManager::Instance();
    Play("goto MEMBERGIVEITEM\nwait-text pageBar/nextButton\nframes 30");
    // Silences what opening the screen may have started, otherwise it could be taken for the sound
    // of paging. Paging is checked before choosing for the same reason, as choosing leaves a sound
    // playing.
    sound->Stop(kEffects);
    Play("tap pageBar/nextButton");
    EXPECT_FALSE(sound->GetAudioSources(kEffects)->IsPlaying());
    Play("tap giveItemList/plates0");
    EXPECT_TRUE(sound->GetAudioSources(kEffects)->IsPlaying());
}

TEST_F(MemberGiftTest, ALevelThatOpensAStoryAnnouncesIt) {
    Play("account fresh\ngive 205 10\ninclude include/login.steps");
    GameData::charaDetailsCharaId = 2;
    Play("goto MEMBERGIVEITEM");
    Offer(0, 10);
    Play("until-text \"メンバーストーリー追加\" try \"OK\"\nexpect-text \"【百年目の返事】\"");
}

TEST_F(MemberGiftTest, AGiftStandsWhenItsRefreshIsGivenUp) {
    Play("goto MEMBERGIVEITEM\nfail /getItemList code 430");
    Offer(2, 2);
    Play("until-text \"親愛度アップ\" try \"OK\"");
    EXPECT_FALSE(IsLoading());
    // The item list was refused, so the used-up gift and the rise from level 18 to 20 have to be
    // there without it.
    EXPECT_EQ(ItemUtil::GetUserItemCount(202), 0);
    EXPECT_EQ(MemberRules::ChosenMember()->level, 20);
    EXPECT_EQ(TextOf("itemNameText"), "野の花束");
}

TEST_F(MemberGiftTest, WithoutGiftsNothingCanBePressed) {
    // Emptied before the screen opens, so that it is built without a single gift and shows page 0
    // of 0.
    GameData::userItemList = kEmptyList;
    Play("goto MEMBERGIVEITEM\nwait-text \"贈り物がありません\"\nframes 20\nshot no_gifts");
    EXPECT_EQ(TextOf("currentPageNoText") + "/" + TextOf("maxPageNoText"), "0/0");
    for (const char* control : {"inputField", "incButton", "decButton", "okButton"})
        EXPECT_FALSE(engine::Scene::Find(control)->Get<engine::Selectable>()->interactable) << control;
}

TEST_F(MemberGiftTest, TheScreenComesBackAfterAReactionThatFails) {
    // The hook looks for the script after every frame, so it can be set before the script has been
    // loaded.
    FailScript("Member/Details/giveitem");
    Play("goto MEMBERGIVEITEM");
    Offer(0, 1);
    Play("until-text \"broken\" try \"OK\"\nwait-text \"獲得経験値\"");
    ExpectBarsBack();
}

TEST_F(MemberGiftTest, ALimitBreakLeavesNoOldOfferAndNoHiddenBarsWhateverFails) {
    Play("give affection 2 99999\ngive 150 9\nrestart\ninclude include/login.steps");
    GameData::charaDetailsCharaId = 2;
    const int gold = GameData::userData->gold;
    FailScript("Member/Details/limitbreak");
    // The confirmation is made to fail only after the first one has brought "30 → 40". So it is
    // the request following the limit break that is refused, in addition to the script. The limit
    // break itself stands: the maximum is 40, the gold is paid, and the button of the old offer is
    // gone.
    Play(R"(
        goto MEMBERLIMITBREAK
        tap "覚醒する"
        wait-text "30 → 40"
        fail /confirmLimitbreakMember code 430
        tap "OK"
        wait-text "必要ゴールド")");
    ExpectBarsBack();
    Play("expect-no-text \"覚醒する\"\nexpect-text \"30/40\"");
    EXPECT_EQ(GameData::userData->gold, gold - 20'000);
    EXPECT_EQ(ItemUtil::GetUserItemCount(150), 10);
}

TEST_F(MemberGiftTest, OnlyALimitBreakThatRaisesSkillsSaysSoAndFetchesTheMembersAfterHerReaction) {
    for (const int skillsRose : {0, 1}) {
        Play("give affection 2 99999\ngive 150 9\ngive 110 3\nrestart\ninclude include/login.steps");
        GameData::charaDetailsCharaId = 2;
        const auto before = MemberRules::ChosenMember();
        // Both values are captured by copy, since the change is made later, when the reply is on
        // its way.
        driver.Server().TheGame().AmendNext(NetworkConst::API::LimitbreakMember, [=](R& reply) {
            reply.limitbreakMemberResult->levelupMemberSkill = skillsRose;
        });
        Play("goto MEMBERLIMITBREAK\ntap \"覚醒する\"\nwait-text MemberLimitbreakDialog\nframes 20\nshot skills_rose");
        Play(skillsRose ? "expect-text goMessageText" : "expect-no-text goMessageText");
        Play("tap \"OK\"\nframes 20");
        // Handles are compared, not contents. A fetched list brings new objects, so the same
        // handle means that the members have not been fetched yet while her reaction runs.
        EXPECT_EQ(MemberRules::ChosenMember(), before);
        Play("until-text \"必要ゴールド\" try 568 320\nframes 30");
        EXPECT_EQ(MemberRules::ChosenMember() != before, skillsRose);
    }
}

TEST_F(MemberTest, ALimitBreakShowsAndNeedsEveryItem) {
    Play("goto MEMBERLIMITBREAK\nwait-text \"0回→1回\"");
    const auto panel = Find<MemberLimitbreakInfomationWindow>();
    const R::UserChara chara{.level = 30, .maxLevel = 30, .maxLimitbreakCount = 2};
    const auto preview = MakeRef<R::LimitbreakCharaResult>();
    *preview = {.userChara = MakeRef<R::UserChara>(chara), .requireGold = 100};
    // Level, gold and all four items are exactly sufficient here. Then the last item drops to one
    // and the gold to 99, which must raise those two alerts, leave out the one for the level and
    // take the button away.
    for (int i = 0; i < 4; ++i) *preview->useItemList.AddNew() = {150, 2, 2, 150};
    panel->SetData(chara, 100, preview);
    Play("expect-text \"覚醒する\"\nexpect-text plates2/RequireCount @2");
    preview->useItemList[3]->haveCount = 1;
    panel->SetData(chara, 99, preview);
    Play(
        "frames 1\nexpect-text goAlertItem\nexpect-text goAlertGold\nexpect-no-text goAlertLevel\nexpect-no-text "
        "\"覚醒する\"");

    // Both of her two limit breaks are now done. The screen is left and opened again so that it
    // starts from this count.
    MemberRules::ChosenMember()->limitbreakCount = 2;
    const auto calls = [&] { return std::ranges::count(driver.History(), std::string("/confirmLimitbreakMember")); };
    const auto before = calls();
    Play("goto HOME\ngoto MEMBERLIMITBREAK\nwait-text goAlertMax\nexpect-text \"2回   (Max)\"\nshot complete");
    // Shows that opening the screen normally does send this request. Without it, the equality
    // below would also hold for a path that is never recorded.
    EXPECT_GT(before, 0);
    EXPECT_EQ(calls(), before);
}

}  // namespace
