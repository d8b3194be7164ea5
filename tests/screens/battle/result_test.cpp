/*
 * Plays the battle result screen from end to end by script, and checks ChangedLists and
 * PrepareNextScene directly, without a running game. A screen test logs in and then opens the
 * result in one of two main ways: Fought saves a battle on the sandbox server and Enter asks for
 * its id, so that the server works out the outcome, or Show plants a finished BattleResult for the
 * server to hand back. Pass then closes one popup after another, which ties the scripts to the
 * order in which the screen opens them. Saved reads the server's copy of the player and GameData
 * holds the client's, and some tests compare both.
 */
#include "app/scene_control_helper.h"
#include "data/api.h"
#include "data/chara_util.h"
#include "data/records/battle.h"
#include "data/screen_arguments.h"
#include "kp/sound_manager.h"
#include "sandbox/server/battle.h"
#include "sandbox/server/friends.h"
#include "sandbox/server/results.h"
#include "tests/support/game_test.h"
#include "ui/battle/result_dialogs.h"
#include "ui/battle/result_rules.h"
#include "ui/popups/friend_invite_list_window.h"

using namespace orsol::battle::result;
using Const::QuestType;
using Const::Rarity;
using Const::RewardType;
using Kp::SceneID;
using NetworkConst::API;
using sandbox::Outcome;
using sandbox::Player;
using sandbox::SavedBattle;
using testing::ElementsAre;
using testing::IsEmpty;
using Reward = BattleResult::Reward;
using Status = BattleResult::Status;
using Type = Reward::Type;

namespace {

// T is deduced from the argument, so a bare brace list does not compile here. Callers spell the
// type out, as in Shared(Status{...}).
template <class T>
Ref<T> Shared(T record) {
    return MakeRef<T>(std::move(record));
}

template <class T>
RefList<T> ListOf(std::initializer_list<T> records) {
    RefList<T> list = kEmptyList;
    // Each record is copied, because an initializer_list gives only const access to its elements.
    // Two lists built from kCostume therefore hold separate records.
    for (const T& record : records) list.push_back(Shared(record));
    return list;
}

const Reward kGem{.type = Type::Gem, .quantity = 7}, kBook{.type = Type::Item, .iconId = 300, .quantity = 12};
// The [[BR]] must reach the player as a line break: ThePopupsComeInOrder waits for the two halves
// parted by \n.
const Reward kCostume{.type = Type::Costume,
                      .iconId = 1024,
                      .rarity = Rarity::SSR,
                      .element = orsol::battle::ElementType(2),
                      .index = 3,
                      .message = "上の行[[BR]]下の行"};

// A plain win whose status is the same before and after, so that no rank-up gets in the way. Tests
// add just the part they are about.
BattleResult Victory() {
    return {.isExists = true,
            .isWin = true,
            .questName = "街道の灯り",
            .stageName = "草原の見回り",
            .questId = 1,
            .stageId = 1,
            .stageType = int(Const::StageType::Battle),
            .before = Shared(Status{5, 90, 40, 30, 12}),
            .after = Shared(Status{5, 90, 40, 30, 12})};
}

// Editing before in place touches no other result, since Victory makes a new Status on each call.
// The values in after are the ones the gauge tests look for: 17 experience remaining, a gauge at
// 90 percent, and a gain from 30 to 32 beside one that stays at 12.
BattleResult RankUp(int from, int to) {
    auto result = Victory();
    result.getExp = 500;
    result.before->rank = from;
    result.after = Shared(Status{to, 17, 90, 32, 12});
    return result;
}

// The node is looked up at the moment of the call and used without a check, so the script before
// it has to have waited for the widget.
template <class T>
Handle<T> Named(std::string_view name) {
    return engine::Scene::Find(name)->Get<T>();
}

class ResultTest : public GameTest {
protected:
    // The veteran is the default. Tests that depend on first clears or a low rank ask for the
    // fresh account instead.
    void LogIn(const char* account = "veteran") { Play(Format("account {0}\ninclude include/login.steps", account)); }

    void Enter(BattleResultArgument argument) {
        // The argument must be in place before the goto, because the scene takes its input from
        // GameData.
        GameData::battleResultArgument = std::move(argument);
        Play("goto BATTLERESULT");
    }
    // The braces build a BattleResultArgument, so this calls the overload above and not itself.
    void Enter(const std::string& battleId) { Enter({BattleResultArgument::ResultType::Battle, battleId}); }

    /// Has the server answer with exactly this.
    void Show(const BattleResult& result) {
        // The id stored beside the result is the one asked for on the next line, so the two must
        // stay the same.
        driver.EditPlayer([&](Player& player) { player.State<sandbox::LatestResult>() = {"made", Shared(result)}; });
        Enter("made");
    }

    /// Saves a battle on the server, and gives its id.
    std::string Fought(const SavedBattle& battle) {
        std::string id;
        // The id is written through a captured reference and returned at once, which relies on
        // EditPlayer running the callback before it returns.
        driver.EditPlayer([&](Player& player) { id = sandbox::Enter(player, Shared(battle)).id; });
        return id;
    }

    // Returns a copy of the player as of now. Take one before the play and another after it to
    // measure what was paid.
    Player Saved() {
        Player saved;
        driver.EditPlayer([&](Player& player) { saved = player; });
        return saved;
    }

    /// The next popup must show that text. It is closed with that button.
    void Pass(std::string_view text, std::string_view shot = "", std::string_view button = "OK") {
        // okButton is the screen's own way on. Its absence shows that popups are still to be dealt
        // with, so Pass cannot be used once the last one is closed.
        Play(Format("wait-text \"{0}\"\nframes 20\nexpect-no-text okButton", text));
        if (!shot.empty()) Play(Format("shot result_{0}", shot));
        // The frames after the tap give the popup time to go. This matters where the same title
        // comes twice in a row, as with two rank-up rewards.
        Play(Format("tap \"{0}\"\nframes 8", button));
    }
    void PassHelp(std::string_view shot = "") { Pass("ヘルプ", shot, "閉じる"); }
};

// After the popups of a first win, the same id is asked for twice more. While the server still
// holds the result, the first repeat shows the popups again. Once LatestResult is cleared, the
// second shows none and pays nothing.
TEST_F(ResultTest, AFirstVictoryIsPaidOnceAndReachesThePlayersLists) {
    LogIn("fresh");
    const Player before = Saved();
    const auto drops = ListOf<sandbox::RewardRow>({{.type = RewardType::Gold, .count = 100},
                                                   {.type = RewardType::Item, .id = 300, .count = 2},
                                                   {.type = RewardType::Costume, .id = 1044, .rare = true},
                                                   {.type = RewardType::Gold, .count = 50}});
    const auto id = Fought({.questId = 1,
                            .stageId = 1,
                            .supporterId = sandbox::Rival(5).userId,
                            .supporterNo = 1,
                            .drops = drops,
                            .outcome = Outcome::Won});
    // The added experience counts towards the rise from rank 1 to 2 that is awaited below.
    Play("give exp 25");
    Enter(id);
    Play("wait-text \"STAGE CLEAR\"\nframes 26\nshot result_victory");
    // The two gold drops are summed in the text, 100 + 50 = 150, but each keeps its own tile, so
    // four drops still give four children.
    EXPECT_EQ(Named<Text>("itemList4")->text, "150");
    EXPECT_EQ(engine::Scene::Find("rewardContents")->ChildCount(), 4);
    Pass("初ステージクリア報酬獲得", "first_stage");
    Pass("ドーラ", "new_member", "タップして閉じる");
    Pass("新戦衣獲得", "new_costume");
    Pass("1→2", "rank_up");
    Pass("ランクアップ報酬獲得");
    PassHelp("help");
    Pass("ユーザーランク4", "teaser");
    // The supporter's window comes after the reward popups. Its other button sends the friend
    // request that is later found under rival 5, the one who lent support in this battle.
    Play("wait-text \"最終プレイ\"\nframes 10\nshot result_supporter\ntap goButtonParent/DialogOtherButton");
    Pass("トモダチ申請しました");
    Play("wait-text okButton\nshot result_done\ntap okButton\nwait-scene QUESTSTAGESELECT");

    Player after = Saved();
    EXPECT_EQ(after.gold, before.gold + 150);
    EXPECT_EQ(after.gems, before.gems + 2);
    EXPECT_EQ(after.ItemCount(300), before.ItemCount(300) + 2);
    EXPECT_TRUE(sandbox::IsUnlocked(after, sandbox::FindStage(1, 2)));
    EXPECT_THAT(after.State<sandbox::FriendRequests>().rivals, ElementsAre(5));
    // These are the client's own lists. No login lies between the win and these lines, so the
    // result screen must have brought them up to date.
    EXPECT_EQ(GameData::userData->rank, 2);
    EXPECT_EQ(GameData::userCostumeList.size(), before.costumes.size() + 1);
    EXPECT_TRUE(CharaUtil::GetUserChara(4)->possessionFlag);

    Enter(id);
    Play("wait-text \"初ステージクリア報酬獲得\"");
    // Without LatestResult the server has no earlier answer to repeat and must judge the battle
    // anew. It was paid already, so gold and rankExp have to stay as they were.
    driver.EditPlayer([](Player& player) { player.State<sandbox::LatestResult>() = {}; });
    Play("goto HOME");
    Enter(id);
    Play("wait-text okButton\nexpect-no-text RankPanel");
    EXPECT_EQ(Saved().gold, after.gold);
    EXPECT_EQ(Saved().rankExp, after.rankExp);
}

TEST_F(ResultTest, AChaptersLastStageOpensWhatFollows) {
    LogIn("fresh");
    // Clears the last stage of a quest through a story result and passes the popups that both
    // quests share. What follows differs and is left to the caller.
    const auto finish = [&](int questId, int chapter) {
        // Stages are numbered from 1, so the number of stages is also the number of the last one.
        // It has to be unlocked, as the fresh account has not played its way there.
        const int last = sandbox::FindQuest(questId).stages.size();
        Play(Format("unlock {0} {1}", questId, last));
        Enter({.Type = BattleResultArgument::ResultType::Story, .QuestId = questId, .StageId = last});
        Pass("初ステージクリア報酬獲得");
        Pass("初ミッションクリア報酬獲得", "first_quest");
        // maxQuestId is compared with the second argument and not with the quest's own id: quest
        // 15 must give 3 and quest 17 must give 5. Client and server have to agree on it.
        EXPECT_EQ(GameData::userData->maxQuestId, chapter);
        EXPECT_EQ(Saved().maxQuestId, chapter);
        PassHelp();
    };
    finish(15, 3);
    Pass("メインミッション5章クリア", "clear_teaser");
    // The corridor's door is still locked, so nothing tells of it.
    Play("until-text \"新要素解放予告\" try \"閉じる\" \"OK\" 568 320");
    Pass("ユーザーランク6");
    Play("tap okButton\nwait-scene QUESTMISSIONSELECT");

    // The same account goes on to quest 17, and now the corridor must be announced, where quest 15
    // said nothing of it.
    finish(17, 5);
    Play("until-text \"星片の回廊出現\" try \"閉じる\" \"OK\" 568 320");
    Pass("が出現しました！", "corridor");
    Play("tap okButton\nwait-scene QUESTMISSIONSELECT");
}

TEST_F(ResultTest, ADefeatPaysNothingAndOffersAdvice) {
    LogIn();
    const int gold = Saved().gold;
    // A drop is stored although the battle is lost. Unchanged gold then shows that the defeat held
    // the reward back, and not that there was nothing to pay.
    const auto drops = ListOf<sandbox::RewardRow>({{.type = RewardType::Gold, .count = 100}});
    Enter(Fought({.questId = 1, .stageId = 3, .drops = drops, .outcome = Outcome::Lost}));
    Play("wait-text okButton\nframes 20\nshot result_defeat\nexpect-no-text \"STAGE CLEAR\"");
    EXPECT_EQ(Saved().gold, gold);
    Play("tap OtherDeckObject\nwait-text \"】クリア者チーム編成\"\ntap \"OK\"");

    const std::pair<const char*, SceneID> shortcuts[] = {
        {"ガチャ", SceneID::GACHATOP}, {"戦衣強化", SceneID::COSTUMEPOWERUP}, {"チーム編成", SceneID::DECKMAKE2}};
    // Set once, ahead of the loop. The first shortcut has to bring it back to 0, and the later
    // rounds check that it stays there.
    GachaTopArgments::gachaId = 31;
    for (const auto& [button, scene] : shortcuts) {
        Play(Format("tap {0}\nwait-scene {1}", button, engine::EnumName(scene)));
        // HOME must be the scene to go back to, so that a shortcut does not lead back into the
        // finished result.
        EXPECT_EQ(SceneControlHelper::GetBeforeSceneID(), SceneID::HOME);
        EXPECT_EQ(GachaTopArgments::gachaId, 0) << "the lottery looked at last, in place of their list";
        // Taking a shortcut leaves the result screen, so each round ends by opening a new defeat
        // whose buttons the next round can tap.
        Enter(Fought({.questId = 1, .stageId = 3, .outcome = Outcome::Lost}));
    }
}

TEST_F(ResultTest, AStoryIsPaidTheFirstTimeOnly) {
    LogIn("fresh");
    // A story has no saved battle and no id. Quest and stage alone say what was finished.
    const BattleResultArgument story{.Type = BattleResultArgument::ResultType::Story, .QuestId = 4, .StageId = 1};
    Enter(story);
    Pass("初ステージクリア報酬獲得");
    Play("until-text okButton try \"閉じる\" \"OK\"");
    Play("expect-no-text OtherDeckObject\nexpect-text noRewardObject\nshot result_story");
    // Read after the first payment, so the comparison at the end covers the second visit alone.
    const int gems = Saved().gems;
    Play("tap okButton\nwait-scene QUESTSTAGESELECT");
    EXPECT_EQ(QuestArgments::questCharaId, 1);
    Enter(story);
    Play("wait-text okButton\nframes 20\nexpect-no-text RankPanel\nshot result_none");
    EXPECT_EQ(Saved().gems, gems);
}

TEST_F(ResultTest, ARaidListsItsParticipantsAndItsEventGains) {
    LogIn();
    // The entrants stand in falling order of points, with the player second. The entrant numbered
    // 0 is the one other row that must offer no invitation.
    const auto entrants = ListOf<sandbox::RaidEntrant>(
        {{4, 1250, 1284000}, {sandbox::RaidEntrant::kSelf, 900, 90500}, {0, 400, 40100}, {7, 120, 9900}, {8, 5, 300}});
    const auto id = Fought({.questId = 5,
                            .stageId = 3,
                            .drops = ListOf<sandbox::RewardRow>({{.type = RewardType::Item, .id = 500, .count = 8}}),
                            .raid = Shared(sandbox::RaidState{.entrants = entrants}),
                            .outcome = Outcome::Won});
    Enter({.Type = BattleResultArgument::ResultType::Battle, .BattleId = id, .RedirectToUnidentifiedRaid = true});
    Play("wait-text \"参加者一覧(5/8)\"\nframes 20\nshot result_entrants");

    std::vector<std::pair<int, bool>> badgesAndButton;
    // Rows are collected in tree order, which has to match the order of the entrants above. Each
    // enabled badge image adds one, so a row counts 0, 1 or 2.
    for (const auto& row : engine::Scene::Find("goContent")->GetAllInChildren<FriendInvitePanel>()) {
        int badges = 0;
        for (const char* name : {"badgeImages0", "badgeImages1"})
            badges += row->GetNode().Find(name)->Get<Image>()->IsEnabled();
        badgesAndButton.emplace_back(badges, row->GetNode().Find("inviteButton")->IsActiveSelf());
    }
    using Row = std::pair<int, bool>;
    // The leader wears both badges and the player one. The invite button is off for the player's
    // own row and for entrant 0, and on for the other three.
    EXPECT_THAT(badgesAndButton, ElementsAre(Row{2, true}, Row{1, false}, Row{0, false}, Row{0, true}, Row{0, true}));

    // 1250 points beat the player's 900, so the player comes second and must appear there under
    // their own name.
    const auto top = Saved().State<sandbox::LatestResult>().result->mvp;
    EXPECT_EQ(top->mvp->totalPoint, 1250);
    EXPECT_EQ(top->qmvp->name, Saved().name);

    // The refusal must not be followed by the message of success, and the button has to work again
    // afterwards: the next tap on it goes through.
    Play("fail /friend code 430\ntap inviteButton\nwait-text \"できませんでした\"\nexpect-no-text \"申請完了\"");
    Pass("できませんでした", "refused");
    Play("tap inviteButton");
    Pass("トモダチ申請完了");
    Play("tap \"キャンセル\"\nuntil-text \"獲得イベントアイテム\" try \"OK\"");
    Pass("獲得イベントアイテム", "event_item");
    Pass("獲得貢献度ポイント:500ポイント", "event_point");
    Play("until-scene RAIDSELECT try \"OK\"");
    // Comes from RedirectToUnidentifiedRaid in the argument, which must survive the whole chain of
    // popups.
    EXPECT_EQ(RaidSelectArgments::selectedType, Orsol::RaidSelectType::Unidentified);
}

TEST_F(ResultTest, EnoughPartsTurnIntoTheirCostume) {
    LogIn("fresh");
    const auto parts = sandbox::FindStage(100000, 1).parts;
    // Starts one part short of the price. With a price of 3 the player holds 2, the drop adds 2,
    // the exchange takes 3, and 1 is left over.
    Play(Format("give {0} {1}", parts->item, parts->count - 1));
    const auto drops = ListOf<sandbox::RewardRow>({{.type = RewardType::Item, .id = parts->item, .count = 2}});
    Enter(Fought({.questId = 100000, .stageId = 1, .drops = drops, .outcome = Outcome::Won}));
    Pass("初ステージクリア報酬獲得");
    Pass("「騎士の星片」3個と", "parts");
    Play("until-scene CHANGESCENELOADING try expSkip \"閉じる\" \"OK\"\nframes 30");
    EXPECT_EQ(Saved().ItemCount(parts->item), 1);
    EXPECT_TRUE(GameData::userCostumeList.Find([&](const auto& owned) { return owned->costumeId == parts->costume; }));
}

// One stage is won twice on the same account. The trial goes first, since a total of 0 could no
// longer be expected after the win that scores.
TEST_F(ResultTest, AnExtremeStageScoresUnlessItWasATrial) {
    LogIn("fresh");
    Enter(Fought({.questId = 6, .stageId = 1, .isTrial = true, .outcome = Outcome::Won}));
    Play(R"(wait-text "テストバトル勝利"
            expect-no-text "STAGE CLEAR"
            frames 26
            shot result_trial
            tap okButton
            wait-scene QUESTENDSELECT
            frames 30)");
    Player player = Saved();
    EXPECT_EQ(sandbox::ExtremePoints(player), 0);

    Enter(Fought({.questId = 6, .stageId = 1, .outcome = Outcome::Won}));
    Play("wait-text ExtremeResultDialog\nframes 20\nshot result_extreme\nexpect-no-text OtherDeckObject");
    Play("expect-text \"STAGE CLEAR\"");
    player = Saved();
    EXPECT_GT(sandbox::ExtremePoints(player), 0);
}

// Loads one result with many kinds of news to pin their order: stage and quest rewards, exchanges,
// event items and points, new characters and costumes, the rank-up with its rewards, helps and
// teaser, the supporter, and the corridor last.
TEST_F(ResultTest, ThePopupsComeInOrder) {
    LogIn();
    const int maxQuestId = GameData::userData->maxQuestId;
    auto result = RankUp(5, 9);
    result.firstStageClear = Shared(kCostume);
    result.firstQuestClear = Shared(Reward{.type = Type::Model, .iconId = 102});
    result.firstClearQuestId = 4;
    result.exchangedParts =
        ListOf<BattleResult::ExchangedParts>({{150, "絆の星片", 50, 1024, "星詠みの法衣", 1, Rarity::SSR},
                                              {150, "絆の星片", 20, 1010, "旅装", 2, Rarity(9)}});
    result.eventItems = ListOf<BattleResult::EventItem>({{500, 5, 2}, {501, 5, 0}, {600, 1200, 300}});
    result.eventPoint = Shared(BattleResult::EventPoint{150, 77, 12400, 0, 1600});
    result.getNewCharacters =
        ListOf<Reward>({{.iconId = 5, .message = "エレノア"}, {.iconId = 6, .message = "シノブ"}});
    result.getNewCostumes = ListOf({kCostume});
    result.rankUpRewards = ListOf<Reward>({kGem, {.type = Type::Character, .iconId = 3}});
    result.supporter = Shared(BattleResult::Supporter{"900000005", 1024, Rarity::SSR});
    result.corridor = Shared(BattleResult::Corridor{1013, Rarity::SR, "紅の回廊"});
    Show(result);

    Pass("上の行\\n下の行");
    Pass("初ミッションクリア報酬獲得", "model");
    Pass("「絆の星片」50個と", "exchange");
    Pass("「旅装」2個を交換しました");
    // The first event item has a base of 5 and a bonus of 2, shown as 5(+2). The height checked
    // next is the one the window takes for this list of three.
    Play("wait-text \"5(+2)\"");
    EXPECT_EQ(Named<EventItemDialog>("EventItemDialog")->window->Size().y, 344);
    Pass("獲得イベントアイテム", "event_items");
    Pass("現在の貢献度ポイント:12400ポイント");
    Pass("エレノア", "", "タップして閉じる");
    Pass("シノブ", "", "タップして閉じる");
    Pass("新戦衣獲得");
    // Skipping the gauge brings up the rank window without waiting for four ranks to be filled.
    Play("tap expSkip\nwait-text \"5→9\"");
    // A value that rises, 30 to 32, is coloured, while one that stays at 12 is written plainly.
    EXPECT_EQ(Named<Text>("Gain0/LabelValue/Value")->text, "30<color=#0f0>→32</color>");
    EXPECT_EQ(Named<Text>("Gain1/LabelValue/Value")->text, "12→12");
    Pass("RANK UP!");
    // The two rank-up rewards get a popup each under the same title, so this Pass is needed twice.
    Pass("ランクアップ報酬獲得");
    Pass("ランクアップ報酬獲得", "character");
    // The climb from 5 to 9 opens three help windows. Their number does not simply follow the
    // ranks gained: the climb from 19 to 30 in a later test opens two.
    for (int rank = 6; rank <= 8; ++rank) PassHelp();
    Pass("ユーザーランク10");
    Pass("最終プレイ", "", "キャンセル");
    Pass("紅の回廊");
    Play("tap okButton\nwait-scene HOME");
    // The result names quest 4 as newly cleared, yet the veteran's maxQuestId has to come out
    // unchanged. Cancelling the supporter's window must likewise leave no friend request behind.
    EXPECT_EQ(GameData::userData->maxQuestId, maxQuestId);
    EXPECT_THAT(Saved().State<sandbox::FriendRequests>().rivals, IsEmpty());
}

TEST_F(ResultTest, TheGaugeRefillsForEachRankAndCanBeSkipped) {
    LogIn();
    Show(RankUp(40, 42));
    // Waiting for the node first makes the 60 frames count from the time the gauge is there. They
    // end at rank 41, halfway between 40 and 42.
    ASSERT_TRUE(driver.WaitUntil([] { return bool(engine::Scene::Find("expSkip")); }));
    Play("wait-text expSkip\nframes 60\nshot result_gauge");
    EXPECT_EQ(Named<Text>("rank")->text, "41");
    // The gauge is still moving, hence the wide tolerance. The remaining experience keeps the old
    // 90 during the run and changes to 17 only at the end.
    EXPECT_NEAR(Named<Image>("expGauge")->fillAmount, 0.4f, 0.1f);
    EXPECT_EQ(Named<Text>("remainingExp")->text, "90");

    // A skip must jump straight to the values of after: rank 42, 17 remaining and a gauge of 90 /
    // 100 = 0.9.
    Play("tap expSkip\nframes 2\nexpect-no-text expSkip");
    EXPECT_EQ(Named<Text>("rank")->text, "42");
    EXPECT_EQ(Named<Text>("remainingExp")->text, "17");
    EXPECT_FLOAT_EQ(Named<Image>("expGauge")->fillAmount, 0.9f);
    EXPECT_EQ(Kp::SoundManager::Instance()->NowSoundName(Kp::SoundManager::Type::Se), "");
}

TEST_F(ResultTest, AtTheTopRankTheGaugeIsFull) {
    LogIn();
    // Far more experience than the ranks can use. The rank has to stop at 99, with nothing
    // remaining and the gauge exactly full.
    Play("give exp 100000000");
    Enter(Fought({.questId = 1, .stageId = 3, .outcome = Outcome::Won}));
    Play("wait-text okButton\nshot result_top_rank");
    EXPECT_EQ(Named<Text>("rank")->text, "99");
    EXPECT_EQ(Named<Text>("remainingExp")->text, "0");
    EXPECT_EQ(Named<Image>("expGauge")->fillAmount, 1);
}

TEST_F(ResultTest, HelpsAndOffersThatDoNotApplyAreLeftOut) {
    LogIn();
    auto result = RankUp(19, 30);
    // A supporter who is a friend already gets no offer, and an empty entrant list opens no
    // window. After the two helps the screen's own button must therefore be next.
    result.supporter = Shared(BattleResult::Supporter{.isFriend = true});
    result.entrantList = MakeRef<OrsolResponse::EntrantList>();
    Show(result);
    Play("tap expSkip");
    Pass("19→30");
    PassHelp();
    PassHelp();
    Play("tap okButton\nwait-scene HOME");

    // With this flag set, the same climb shows no help windows, and the clear of quest 2 brings
    // its reward popup but no announcement after it.
    GameData::IsReview = true;
    result.firstQuestClear = Shared(kGem);
    result.firstClearQuestId = 2;
    Show(result);
    Pass("初ミッションクリア報酬獲得");
    Play("tap expSkip");
    Pass("19→30");
    Play("tap okButton\nwait-scene HOME");

    result = RankUp(1, 9);
    // The ranks differ, but no experience was gained, so no rank-up popup may hold up the way out.
    result.getExp = 0;
    Show(result);
    Play("tap okButton\nwait-scene HOME");
}

TEST_F(ResultTest, TilesShowWhatTheirTypeAllowsWhateverTheServersNumbers) {
    LogIn();
    auto result = Victory();
    result.dropItems = std::vector{1, 2, 3, 4, 128000, 6, 7};
    result.rewards = ListOf<Reward>({{.type = Type::Gold, .index = 4, .quantity = 500},
                                     {.type = Type::Gem, .index = 5, .quantity = 3},
                                     {.type = Type::Model, .iconId = 102, .index = -1},
                                     kCostume});
    // Adds eight item tiles to the four above, with icons 101 to 106 used in turn and quantities
    // from 1 to 141.
    for (int i = 0; i < 8; ++i)
        *result.rewards.AddNew() = {.type = Type::Item, .iconId = 101 + i % 6, .index = i % 2, .quantity = 1 + i * 20};
    Show(result);
    Play("wait-text okButton\nframes 10\nshot result_tiles");

    const auto tiles = engine::Scene::Find("rewardContents")->GetAllInChildren<RewardUnit>();
    // Writes one character for each part of a tile, its first letter if visible and a dash if not,
    // so "r-q" means an icon and a quantity without a container.
    const auto shown = [&](int index) {
        std::string parts;
        for (const char* name : {"rewardIcon", "containerIcon", "quantity"})
            parts += tiles.at(index)->GetNode().Find(name)->Get<Graphic>()->IsVisible() ? name[0] : '-';
        return parts;
    };
    // Gold hides its quantity although 500 was sent, a gem shows its 3, a model shows none of the
    // three parts despite its icon id, and a costume shows its container alone.
    EXPECT_THAT((std::array{shown(0), shown(1), shown(2), shown(3)}), ElementsAre("rc-", "r-q", "---", "-c-"));

    const auto player = Shared(BattleResult::Mvp::Player{2, 65, "ミナト", 1250, 1284000});
    MvpDialog::Create({player, player, player})->Show();
    Play("wait-text \"準MVP\"\nframes 20\nshot result_mvp\ntap \"OK\"\nwait-no-text MvpDialog");
    // With the last of the three left null, its caption must go while the damage stays listed. The
    // first dialog has to be gone by now, or its texts would answer these checks.
    MvpDialog::Create({player, player, nullptr})->Show();
    Play("wait-text \"総ダメージ：1284000\"\nexpect-no-text \"準MVP\"");
}

TEST_F(ResultTest, AFailedRequestCanBeRetriedAndARefusedOneLeavesAWayOut) {
    LogIn();
    // The unreadable reply must offer a retry and show nothing of a victory. The second request
    // goes through, so a single failure was armed.
    Play("fail /battleResult garbage");
    Show(Victory());
    Play(
        "wait-text \"リトライ\"\nexpect-no-text \"STAGE CLEAR\"\ntap \"リトライ\"\nwait-text \"STAGE CLEAR\"\ngoto "
        "HOME");

    // The server refuses this id. A retry would not help, so after the message the screen has to
    // offer okButton and lead home.
    Enter("unknown");
    Pass("そのバトルは見つかりません");
    Play("frames 20\nshot result_way_out\nexpect-text failureNotice\ntap okButton\nwait-scene HOME");

    // This goto hands over no argument of its own. The scene cannot know which result to ask for
    // and has to end at the title.
    Play("expect-error \"cannot go on\"\ngoto BATTLERESULT");
    Pass("予期せぬエラーが発生しました。", "error");
    Play("wait-scene TITLE");
}

TEST_F(ResultTest, AMapBattleGoesBackToTheBoardUnshown) {
    LogIn();
    auto result = Victory();
    result.isMapBattle = true;
    // Given a value beforehand, so that the -1 found below proves it was reset.
    GameData::mapArgument.QuestId = 3;
    Show(result);
    // IsFromBattle is awaited first, because the other fields are only worth reading once the
    // scene has handed over to the map.
    ASSERT_TRUE(driver.WaitUntil([] { return GameData::mapArgument.IsFromBattle; }));
    EXPECT_EQ(GameData::mapArgument.Type, MapBeginRequest::RootType::Resume);
    EXPECT_EQ(GameData::mapArgument.QuestId, -1);
    Play("expect-no-text \"街道の灯り\"");
}

TEST(ResultRules, EveryGainRefreshesItsList) {
    // GetItemList is expected for a lone gem and in the other cases here too. A corridor adds no
    // list of its own.
    EXPECT_THAT(ChangedLists({.rewards = ListOf({kGem}), .corridor = MakeRef<BattleResult::Corridor>()}),
                ElementsAre(API::GetItemList));
    EXPECT_THAT(ChangedLists({.rewards = ListOf({kBook, kCostume}), .getNewCharacters = ListOf({Reward{}})}),
                ElementsAre(API::GetCharaList, API::GetCostumeList, API::GetItemList));
    // Four further ways in which a costume can arrive. The exchange counts by its mere presence,
    // since its record is left empty. Only the first entry names its type, and the braces after it
    // take the same one.
    for (const BattleResult& result : {BattleResult{.firstStageClear = Shared(kCostume)},
                                       {.firstQuestClear = Shared(kCostume)},
                                       {.exchangedParts = ListOf({BattleResult::ExchangedParts{}})},
                                       {.rankUpRewards = ListOf({kCostume})}})
        EXPECT_THAT(ChangedLists(result), ElementsAre(API::GetCostumeList, API::GetItemList));
}

// With a quest, most paths go one step further, to its stages. The extreme type ends at the same
// scene either way, and a corridor skips the list of missions.
TEST(ResultRules, TheRedirectChoosesTheNextSceneAndItsBackStack) {
    using enum SceneID;
    const struct {
        QuestType type;
        bool hasQuest;
        std::vector<SceneID> scenes;
    } cases[] = {{QuestType::Corridor, true, {HOME, QUESTSELECT, QUESTSTAGESELECT}},
                 {QuestType::Extream, true, {HOME, QUESTSELECT, QUESTENDSELECT}},
                 {QuestType::Main, true, {HOME, QUESTSELECT, QUESTMISSIONSELECT, QUESTSTAGESELECT}},
                 {QuestType::Corridor, false, {HOME, QUESTSTAGESELECT}},
                 {QuestType::Extream, false, {HOME, QUESTSELECT, QUESTENDSELECT}},
                 {QuestType::Event, false, {HOME, QUESTMISSIONSELECT}}};
    for (const auto& [type, hasQuest, scenes] : cases) {
        const auto quest = hasQuest ? Shared(BattleResult::Redirect::Quest{8}) : nullptr;
        PrepareNextScene(Shared(BattleResult::Redirect{type, 0, quest}), false);
        // The scenes to go back through and the scene to open are stored apart. Joined, they give
        // the whole way from HOME, so one comparison covers both.
        auto path = GameData::changeSceneLoadingArgment.stackScenes;
        path.push_back(GameData::changeSceneLoadingArgment.nextSceneId);
        EXPECT_EQ(path, scenes);
        EXPECT_EQ(QuestArgments::questType, type);
        // A corridor goes to the list of stages even when no quest is named, so a quest must still
        // be selected: 8 if given, else the constant.
        if (type == QuestType::Corridor) {
            EXPECT_EQ(QuestArgments::selectQuestData->questId, hasQuest ? 8 : Const::CorridorQuestId);
        }
    }
    // The loop wrote to static data, and a plain TEST has no fixture to clear it for the tests
    // that follow.
    engine::ResetAll();
}

}  // namespace
