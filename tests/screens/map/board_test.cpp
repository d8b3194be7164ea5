/*
 * Plays the board scene with taps and compares the token's place, the look of the cells and the
 * static state in Map and Field with what the rules demand. Enter opens a stage and Walk takes one
 * step; both return once the veil is gone, so the next input meets a board that is ready for it.
 * Replies are amended or made to fail before the step that triggers them. SendSteps goes around
 * the screen, which lets the server's own checks be tested with walks that the board would not
 * offer.
 */
#include "app/option_util.h"
#include "app/scene_control_helper.h"
#include "data/api.h"
#include "data/game_data.h"
#include "kp/sound_manager.h"
#include "net/quest_endpoints.h"
#include "sandbox/server/map_run.h"
#include "screens/map/cell_effects.h"
#include "screens/map/map_manager.h"
#include "screens/map/map_registries.h"
#include "screens/map/result_effect.h"
#include "tests/support/game_test.h"
#include "tools/drive/random_player.h"

namespace {

using namespace Orsol::Map;
using enum MoveType;
using Kp::SceneID;
using NetworkConst::API;
using R = OrsolResponse;
using testing::ElementsAre;

/// The second stage: from the start at 1_0, a plain cell, a damaging one and the goal lie to the right.
class Board : public GameTest {
protected:
    Board() { Play("include include/veteran.steps"); }

    void Enter(int stage = 2) { Play(Format("battle 14 {0}\nwait-no-text veil", stage)); }
    void AmendNext(API api, std::function<void(R&)> amend) { driver.Server().TheGame().AmendNext(api, amend); }
    void Walk(MoveType direction) { Play(Format("tap Arrow{0}\nwait-no-text veil", direction)); }
    static Place Token() { return PlaceOf(*Field::Instance->Current->Cell); }
    // Reads the opacity of one image of a cell, by default its grid. The fog tests take 1 as
    // visible and 0 as hidden.
    static float Alpha(int row, int col, std::string_view part = "grid") {
        return Part<Image>(Field::Instance->GetMapCell(row, col), part)->color.a;
    }

    // The amendment applies to the next move reply, so it is registered after the two steps that
    // lead next to the goal. The last step is a plain tap, because the clear display follows it
    // instead of a free board.
    void ReachGoal(std::function<void(R::MapMove::Result&)> amend) {
        Enter();
        Walk(Right);
        Walk(Right);
        AmendNext(API::MapMove, [amend](R& reply) { amend(*reply.mapMove->result); });
        Play("tap ArrowRight\nwait-text \"MAP CLEAR\"");
    }

    /// Straight to the server; returns its code.
    int SendSteps(const std::vector<MoveType>& steps, int row, int col) {
        std::optional<int> code;
        NetworkAPI::MapMove(steps, row, col,
                            {engine::Owner::Forever(), [&](const ResponseData& reply) { code = reply.ReturnCode(); }});
        // The callback writes to a local variable, so the method must stay here until the reply
        // has come in.
        driver.WaitUntil([&] { return code.has_value(); });
        return code.value();
    }
};

TEST_F(Board, ABrokenHandOverLeadsToTheTitleWithoutARequest) {
    // The scene is opened without the battle step that Enter plays, so nothing has prepared its
    // hand-over. The history then proves that the error came before any begin request.
    Play("expect-error \"cannot go on\"\ngoto MAP\nwait-text \"予期せぬエラー\"\ntap \"OK\"\nwait-scene TITLE");
    EXPECT_THAT(driver.History(), testing::Not(testing::Contains("/mapBegin")));
}

TEST_F(Board, TheFogLiftsOnlyAroundTheTokenAndFromAGoalThatItHasStoodBeside) {
    Enter();
    // The token stands at 1_0. The left passage of 1_2 already shows because it touches the
    // visible 1_1, while the cell 1_2 itself is still hidden.
    EXPECT_THAT((std::array{Alpha(1, 1), Alpha(2, 0), Alpha(1, 2, "rootLeft")}), testing::Each(1));
    EXPECT_THAT((std::array{Alpha(1, 2), Alpha(0, 1), Alpha(1, 3, "rootLeft")}), testing::Each(0));
    // A tap on a hidden cell must do nothing at all: no error and no step.
    Play("tap Cell_1_2\nframes 30\nexpect-no-text \"エラー\"");
    EXPECT_EQ(Token(), (Place{1, 0}));

    // The token goes to 1_2, beside the goal at 1_3, and back to 1_1. The goal stays visible from
    // two cells away, while 2_0, visible at the start, is fogged again.
    for (const MoveType direction : {Right, Right, Left}) Walk(direction);
    driver.Frames(10);
    EXPECT_THAT((std::array{Alpha(1, 0), Alpha(0, 1), Alpha(1, 3)}), testing::Each(1));
    EXPECT_THAT((std::array{Alpha(2, 0), Alpha(2, 1, "rootLeft")}), testing::Each(0));
}

TEST_F(Board, ACellTappedWhileTheBoardShrinksIsReachedOnceItHasGrownBack) {
    Enter();
    Play("tap zoomButton");
    // Presses the point where the cell is at this moment, without waiting for the board to settle,
    // so the press falls into the change of size.
    driver.Press(engine::ScreenBounds(Field::Instance->GetMapCell(1, 1)->GetNode()).Center());
    // These two conditions prove that the press came in time: the board is growing back and the
    // route is waiting. Without them a walk on a settled board would pass as well.
    ASSERT_EQ(Field::Instance->Scaling, Field::ScaleMode::ZoomUp);
    ASSERT_TRUE(Map::IsRouteExists());
    Play("wait-no-text veil");
    EXPECT_EQ(Token(), (Place{1, 1}));
    EXPECT_EQ(Field::Instance->Scaling, Field::ScaleMode::Default);
}

TEST_F(Board, OnlyTheOverviewCanBeDraggedAndItGrowsBackToTheCentre) {
    Enter();
    const auto& board = Field::Instance->GetRect();
    Play("drag 800 450 -200 0");
    EXPECT_EQ(board.AnchoredPosition(), Vec2(0));
    Play("tap zoomButton\nwait-text scroller");
    // The overview may have an offset of its own, so the drag is measured from there. The board
    // has to follow the 200 pixels to the left within a margin of 40.
    const float framed = board.AnchoredPosition().x;
    Play("drag 800 450 -200 0");
    EXPECT_NEAR(board.AnchoredPosition().x, framed - 200, 40);
    Play("tap zoomButton\nframes 20");
    EXPECT_EQ(board.AnchoredPosition(), Vec2(0));
}

TEST_F(Board, TheOverviewShrinksOnlyAsFarAsTheKnownCellsNeed) {
    constexpr engine::Rect kScreen{0, 0, 1136, 639};
    // Puts the last cell far out at column 12. While it is unknown it must not count, so the scale
    // has to stay above 0.6.
    AmendNext(API::MapBegin, [](R& reply) { reply.mapBegin->cells.back()->col = 12; });
    Enter();
    const auto& board = Field::Instance->GetNode();
    Play("tap zoomButton\nwait-text scroller");
    EXPECT_GT(board.LocalScale().x, 0.6f);
    Play("tap zoomButton\nframes 20");

    const auto cells = engine::Scene::FindComponents<MapCell>();
    // All flags are set before the first Apply, so no cell is drawn while another still counts as
    // unknown.
    for (const auto& cell : cells) cell->Cell->isOpened = true;
    for (const auto& cell : cells) cell->Apply();
    Play("tap zoomButton\nwait-text scroller");
    // With the far cell known, the board must shrink until both corners of each cell lie on the
    // screen.
    for (const auto& cell : cells) {
        const engine::Rect place = engine::ScreenBounds(cell->GetNode());
        EXPECT_TRUE(kScreen.Contains(place.Min()) && kScreen.Contains(place.Max()));
    }
}

TEST_F(Board, ADamageOfEitherSignShowsOneMinus) {
    // Makes the damage negative in the reply. The effect must still show a single minus, and the
    // HP must drop by 30 instead of rising.
    AmendNext(API::MapBegin, [](R& reply) {
        for (const auto& cell : reply.mapBegin->cells)
            if (cell->health) cell->health->value = -30;
    });
    Enter();
    const int before = Map::DeckHp.front();
    Walk(Right);
    // Walk would return only when the board is free again, and the effect could be over by then.
    Play("tap ArrowRight\nwait-text DamagingEffect");
    EXPECT_EQ(TextOf(*Find<DamagingEffect>(), "value"), "-30");
    EXPECT_EQ(Map::DeckHp.front(), before - 30);
}

TEST_F(Board, ARetriedStepKeepsTheProgressAndOneLeftForTheTitleForgetsIt) {
    Enter(1);
    Walk(Top);
    Walk(Bottom);
    // The way up and back has collected one drop, and neither step is confirmed by the server yet.
    // The failed third step must not join the two in MoveRoutes.
    Play("fail /mapMove code 999\ntap ArrowRight\nwait-text \"リトライ\"");
    EXPECT_EQ(Map::BeginRow, 1);
    EXPECT_THAT(Map::MoveRoutes, ElementsAre(Top, Bottom)) << "a resume would take the unconfirmed step as finished";
    EXPECT_THAT(Map::DropItems, ElementsAre(0, 0, 0, 1, 0));
    Play("tap \"リトライ\"\nwait-text TeamSelect");
    // The retry must not add the drop to the server's run twice. Ending the run there lets the
    // second half start afresh.
    driver.EditPlayer([](sandbox::Player& player) {
        EXPECT_EQ(RunOf(player)->drops.size(), 1);
        EndRun(player);
    });

    Enter(1);
    Walk(Top);
    Walk(Bottom);
    Play("fail /mapMove code 999\ntap ArrowRight\ntap \"タイトル画面へ\"\nwait-scene TITLE");
    EXPECT_TRUE(Map::MoveRoutes.empty() && Map::DropItems.empty());
}

TEST_F(Board, ARefusedRetireGivesBackTheArrowsOrTheEncountersWindow) {
    Enter(1);
    // The retire is confirmed but refused by the server with code 430, so the run goes on and the
    // screen must return to where it was asked for.
    constexpr auto kRetire = "fail /mapRetire code 430\ntap \"リタイア\"\ntap \"はい\"\ntap \"OK\"";
    Play("tap teamButton");
    Play(kRetire);
    // From the team window the way leads back to the arrows. The step to the right then meets an
    // encounter, and the second retire is asked for in its window, where a team can still be
    // chosen but the arrows stay away.
    Play("wait-no-text veil\nexpect-no-text TeamSelect\ntap ArrowRight\nwait-text TeamSelect");
    Play(kRetire);
    Play("wait-text TeamA/Choose\nexpect-no-text ArrowRight");
}

TEST_F(Board, AWalkThatNoLongerFitsAfterABattleIsDropped) {
    Enter();
    Walk(Right);
    // No passage leads down from here.
    Map::Route = {Bottom};
    // Makes the next opening of the map a return from a battle, which would go on with the rest of
    // Route. The detour through HOME makes the scene open anew.
    GameData::mapArgument.Type = MapBeginRequest::RootType::Resume;
    GameData::mapArgument.IsFromBattle = true;
    Play("goto HOME\ngoto MAP\nwait-no-text veil\nexpect-text ArrowRight");
    EXPECT_FALSE(Map::IsRouteExists());
    EXPECT_EQ(Token(), (Place{1, 1}));
}

TEST_F(Board, TheServerTakesOnlyStepsThatCanBeWalkedAndPaysTheGoalOnce) {
    Enter();
    // The steps and the start must both fit. The lone step right from 1_0 is refused too, although
    // the accepted walk below begins with it and goes on to the goal. The last row starts at 1_2,
    // where the token is not.
    const struct {
        std::vector<MoveType> steps;
        Place from;
    } refused[] = {{{}, {1, 0}},      {{Top}, {1, 0}},           {{MoveType{9}}, {1, 0}},
                   {{Right}, {1, 0}}, {{Bottom, Right}, {1, 0}}, {{Right}, {1, 2}}};
    for (const auto& [steps, from] : refused) EXPECT_NE(SendSteps(steps, from.row, from.col), 0);

    const auto gold = GameData::userData->gold;
    // From 1_0 this enters 0_1 twice and ends on the goal at 1_3. The gold may rise by 1500 + 600
    // = 2100 in all, and the repeated request must be refused without paying again.
    const std::vector twiceOverTheGold{Right, Top, Bottom, Top, Bottom, Right, Right};
    EXPECT_EQ(SendSteps(twiceOverTheGold, 1, 0), 0);
    EXPECT_NE(SendSteps(twiceOverTheGold, 1, 0), 0);
    driver.EditPlayer([&](sandbox::Player& player) { EXPECT_EQ(player.gold, gold + 1500 + 600); });

    Enter();
    // The step down to 2_0 is accepted and opens an encounter. The next steps would lead back over
    // the start to the goal, so the encounter is what stands against them.
    EXPECT_EQ(SendSteps({Bottom}, 1, 0), 0);
    EXPECT_NE(SendSteps({Top, Right, Right, Right}, 2, 0), 0) << "an encounter cannot be walked away from";
}

TEST_F(Board, PlatesWithoutAnAchievementAreHiddenAndWithoutARedirectTheGoalLeadsHome) {
    // Leaves one reward, so just the first plate may show. The rank rises although no experience
    // is gained, and in that case no rank dialog may appear.
    ReachGoal([](auto& result) {
        result.mapRewards = {result.mapRewards.front()};
        result.redirect = nullptr;
        result.firstQuestClear = nullptr;
        result.getExp = 0;
        result.after->rank = result.before->rank + 1;
    });
    Play(R"(expect-text Plate0/Prize
            expect-no-text Plate1
            expect-no-text Plate2
            wait-text "初回踏破報酬獲得"
            expect-no-text Plate0/Prize
            tap "OK"
            wait-text okButton
            expect-no-text RankUpDialog
            tap okButton
            wait-scene HOME)");
}

TEST_F(Board, AFourthAchievementIsAwardedWithoutAPlateAndARedirectWithoutAQuestLeadsToTheQuests) {
    ReachGoal([](auto& result) {
        // The copy keeps the new name off the first reward, which would otherwise be the same
        // record.
        result.mapRewards.push_back(record::DeepCopy(result.mapRewards.front()));
        result.mapRewards.back()->name = "おまけ";
        result.redirect->quest = nullptr;
    });
    Play(R"(until-text "おまけ報酬獲得" try "OK"
            until-scene QUESTMISSIONSELECT try "OK")");
    // The map must not be recorded as the scene before the quests.
    EXPECT_EQ(SceneControlHelper::GetBeforeSceneID(), SceneID::HOME);
}

TEST_F(Board, EffectsStayTheirTime) {
    Enter();
    const auto battle = MakeRef<R::MapMove::Battle>();
    const std::pair<std::function<Handle<CellEffect>()>, int> effects[] = {
        {[&] { return BossBattleEffect::Create(battle); }, 3},
        {[&] { return FixedBattleEffect::Create(battle); }, 1},
        {[&] { return RandomBattleEffect::Create(battle); }, 1},
        {[] { return GoldEffect::Create(MakeRef<CellData::Reward>()); }, 1},
        {GoalEffect::Create, 1},
        {RetireEffect::Create, 1}};
    // At 30 frames a second, the three-second effect is still running after 88 frames and has
    // ended five frames later. The callback must come exactly once, and the empty handle shows
    // that the effect has removed itself.
    for (const auto& [create, seconds] : effects) {
        const auto effect = create();
        int finished = 0;
        effect->Show({effect, [&] { ++finished; }});
        Play(Format("frames {0}\nshot {1}", 30 * seconds - 2, effect->GetNode().Name()));
        EXPECT_EQ(finished, 0);
        driver.Frames(5);
        EXPECT_EQ(finished, 1);
        EXPECT_FALSE(effect);
    }
}

TEST_F(Board, TheSoundButtonMutesAtOnceAndIsStored) {
    Enter();
    // Two presses cover both directions and return the stored setting to its first value.
    for (int press = 0; press < 2; ++press) {
        const bool wasOn = OptionUtil::SoundFlag;
        Play("tap volumeButton");
        EXPECT_EQ(Kp::SoundManager::Instance()->IsMute(), wasOn);
        // Loading replaces the flag in memory with the stored one, so a change that was not saved
        // would come to light here.
        OptionUtil::Load();
        EXPECT_NE(OptionUtil::SoundFlag, wasOn);
    }
}

TEST_F(Board, TheRandomPlayerTakesALongWalkForProgress) {
    Enter();
    // Nothing but the board can be reached, and it has no cell that leads away.
    for (const char* button : {"pauseButton", "teamButton"}) engine::Scene::Find(button)->SetActive(false);
    for (const auto& cell : Field::Instance->GetNode().GetAllInChildren<MapCell>()) cell->Cell->isFinished = true;
    // The scene stays the same for six times the driver's patience, so the player must accept
    // walking as progress or it would throw.
    EXPECT_NO_THROW(drive::RandomPlayer(driver, 1).Play(6 * drive::Driver::kPatience));
}

}  // namespace
