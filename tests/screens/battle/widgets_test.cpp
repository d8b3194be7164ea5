/*
 * Checks single widgets of the battle screen and the rules of the local battle, without a login or
 * a server. Widgets are built from a few lines of markup or by their own Create, and most of the
 * records behind them are read from short JSON texts. What moves is stepped with Frames or
 * StepUntil before it is checked, and the rest is read as soon as it is made.
 */
#include "data/record_io.h"
#include "screens/battle/action_order.h"
#include "screens/battle/battle_data.h"
#include "screens/battle/battle_manager.h"
#include "screens/battle/input_board.h"
#include "screens/battle/raid_widgets.h"
#include "screens/battle/result/extreme_result_dialog.h"
#include "tests/support/engine_test.h"
#include "ui/battle/raid_dialogs.h"

namespace orsol::battle2 {
namespace {

using testing::ElementsAre;
using BattleWidgets = EngineTest;

// The JSON names only the fields a test depends on. The false marks a member, where
// ArrowsShowTheElementsAdvantage passes true for an enemy.
Ref<Actor> MemberOf(std::string_view json) {
    const auto member = record::FromJson<Battle::Update::Member>(json);
    return MakeRef<Actor>(Actor::Data(member), false, member.index, nullptr);
}

// Gives the raw text with its colour tags, which is how the extreme dialog's highlight can be
// checked.
std::string TextOf(const Component& widget, std::string_view name) {
    return widget.GetNode().FindDeep(name)->Get<Text>()->text;
}

TEST_F(BattleWidgets, TheLocalBattlePredictsTheOrderOfThoseWhoCanMove) {
    const auto local =
        Build(R"(<BattleEngine><BattleNowLoading name="nowLoading"/></BattleEngine>)")->Get<BattleEngine>();
    local->local = MakeRef<BattleData>(record::FromJson<BattleData>(R"({
        "members": {"member0": {"is_exists": true, "cur_hp": 1, "spd": 10},
                    "member1": {"is_exists": true, "cur_hp": 0, "spd": 90},
                    "member2": {"is_exists": true, "cur_hp": 1, "spd": 0}},
        "enemies": {"enemy0": {"is_exists": true, "cur_hp": 1, "spd": 20}}})"));
    BattleData& data = *local->local;
    data.Initialize();
    EXPECT_EQ(data.members.member1.ordinal, 10);
    // Gauges fill by spd up to 100. After five steps the enemy, listed as 10, has 5 * 20 = 100 and
    // member 0 has 50. Five steps later both are full and the member goes first, which gives 10,
    // 0, 10, 10, 0. Member 1 is down and member 2 has no speed, so neither appears.
    EXPECT_THAT(local->GetOrders(), ElementsAre(10, 0, 10, 10, 0));
    // Moves the gauges on to the first turn and leaves them there: 50 for the member and 100 for
    // the enemy that is about to act.
    local->Next();
    EXPECT_EQ(data.members.ToResponse()[0]->curAction, 50);
    EXPECT_EQ(data.enemies.ToResponse()[0]->curAction, 100);
    EXPECT_FALSE(data.enemies.ToResponse()[1]);

    // Member 2 still stands, but with a speed of 0 the gauge would never fill. The search has to
    // give up with an empty list and not go on for ever.
    data.members.member0.curHp = data.enemies.enemy0.curHp = 0;
    EXPECT_THAT(local->GetOrders(), testing::IsEmpty());
}

TEST_F(BattleWidgets, ALocalSkillKeepsItsKindAndItsFirstManualTarget) {
    auto skill = record::FromJson<BattleData::Skill>(
        R"({"is_exists": true, "recast": 3, "effects": [{"target_type": 4}, {"target_type": 2}, {"target_type": 5}]})");
    // A skill whose type is not given counts as an attack. Passing true makes the recast 0
    // although the record says 3.
    EXPECT_EQ(skill.ToResponse(true)->type, SkillType::Attack);
    EXPECT_EQ(skill.ToResponse(true)->recast, 0);
    skill.type = BattleData::Skill::Type::デバフ;
    EXPECT_EQ(skill.ToResponse(false)->type, SkillType::Debuff);
    // Three effects have different targets, but the reply holds a single manualType, so one of
    // them has to decide it.
    EXPECT_EQ(skill.ToResponse(false)->manualType, Battle::Update::Member::Skill::ManualType::Member);
}

TEST_F(BattleWidgets, AutomaticPlayTakesTheHighestSkillThatIsOfUse) {
    const ActorTable standing{{0, MemberOf(R"({"cur_hp": 1})")}}, fallen{{5, MemberOf(R"({"cur_hp": 0})")}};
    // Slot 0 is an empty skill put before each list, so the listed ones start at slot 1. Slots are
    // tried from the highest down. In the second case type 6 and the null are passed over, which
    // leaves slot 1. In the third, slot 1 still has turns to wait and type 3 is of no use while
    // all stand, so slot 0 is left. With someone fallen, type 3 in slot 2 is taken.
    const struct {
        const char* skills;
        // Held by reference, so the tables above must outlive the cases.
        const ActorTable& party;
        int slot;
    } cases[]{{R"({"type": 1}, {"type": 1, "turn": 1}, {"type": 2})", standing, 3},
              {R"({"type": 1}, null, {"type": 6})", standing, 1},
              {R"({"type": 1, "turn": 2}, {"type": 3})", standing, 0},
              {R"({"type": 1}, {"type": 3})", fallen, 2}};
    for (const auto& [skills, party, slot] : cases)
        EXPECT_EQ(BattleManager::ChooseSkill(*MemberOf(Format(R"({{"skills": [{{}}, {0}]}})", skills)), party), slot)
            << skills;
}

TEST_F(BattleWidgets, ArrowsShowTheElementsAdvantage) {
    using enum Const::Element;
    using enum Target::Type;
    // The first entry spells out std::tuple, and the bare braces after it take their type from
    // there. Pairs with no bond, such as Light against Fire, give no arrow either way, just like
    // equal elements.
    for (const auto& [attack, defence, arrow] : {std::tuple(Fire, Wind, Advantage),
                                                 {Fire, Water, Disadvantage},
                                                 {Fire, Fire, Normal},
                                                 {Darkness, Light, Advantage},
                                                 {Light, Fire, Normal}}) {
        const auto attacker = MemberOf(Format(R"({{"element": {0}}})", static_cast<int>(attack)));
        Battle::Update::Enemy enemy;
        enemy.element = defence;
        EXPECT_EQ(InputBoard::GetElementCompare(*attacker, Actor(Actor::Data(enemy), true, 10, nullptr)), arrow);
    }
}

TEST_F(BattleWidgets, TheOrderStripSlidesAndLeavesUnknownEntriesEmpty) {
    const auto strip = Build(R"(<ActionOrder size="900 50"><Repeat count="10" var="i">
        <Image name="icons$i" pos="$(i * 60) 0"/></Repeat></ActionOrder>)")
                           ->Get<ActionOrder>();
    // Looks icons up by their place among the children, so the markup must hold nothing but icons,
    // in order.
    const auto icon = [&](int slot) { return strip->GetNode().Child(slot).Get<Image>(); };
    ActorTable actors;
    for (const int index : {0, 1}) {
        actors[index] = MemberOf(R"({"cur_hp": 1})");
        actors[index]->orderIcon = Sprite::Named(index == 0 ? "star" : "gem");
    }
    strip->Init();
    // Index 7 has no actor and must leave slot 2 empty, and slot 4 lies beyond the end of the
    // list. Alpha is not negative, so a sum of 0 means both are invisible.
    strip->Next(actors, {0, 1, 7});
    ASSERT_TRUE(StepUntil([&] { return !strip->IsExecuting(); }));
    EXPECT_EQ(icon(1)->sprite, actors[1]->orderIcon);
    EXPECT_EQ(icon(2)->color.a + icon(4)->color.a, 0);

    // Two frames in, the icon that has acted shrinks and the next one slides left from 60.
    strip->Next(actors, {1, 0});
    Frames(2);
    EXPECT_LT(icon(0)->GetNode().LocalScale().x, 1);
    EXPECT_LT(icon(1)->GetNode().LocalPosition().x, 60);
    ASSERT_TRUE(StepUntil([&] { return !strip->IsExecuting(); }));
    EXPECT_EQ(strip->CurrentIndex(), 1);
    // At the end the icons are back in their places and only what they show has moved on.
    // Otherwise each turn would carry the strip further left.
    EXPECT_EQ(icon(1)->GetNode().LocalPosition().x, 60);
}

TEST_F(BattleWidgets, EachKindOfFloatingTextShowsItsOwnSlotAndThenGoes) {
    const auto layer = Build("<Screen/>");
    std::vector<std::string> shown;
    // Runs over the whole enum, so a new type makes the list below fail until it gets an entry.
    for (const auto type : engine::EnumValues<FlyTextType>()) {
        const auto text = FlyText::Create(layer);
        text->Show(type, 35, "毒");
        // Only lines visible through all their parents count. A second slot left on by mistake
        // would add an entry of its own.
        for (const auto& line : text->GetNode().GetAllInChildren<Text>())
            if (line->GetNode().IsActiveInHierarchy() && line->GetNode().Name() == "Line")
                shown.push_back(line->GetNode().Parent()->Name() + " " + line->text);
    }
    // Damage and healing show the number, buffs and debuffs show the given word, and the rest have
    // a fixed text that ignores both.
    EXPECT_THAT(shown, ElementsAre("normalDamage 35", "criticalDamage 35", "weakDamage 35", "resistDamage 35",
                                   "heal 35", "buff 毒", "debuff 毒", "miss MISS", "guard GUARD", "noEffect NO EFFECT",
                                   "modeNormal NORMAL", "modeOverdrive OVERDRIVE!", "modeBreak BREAK!"));
    EXPECT_TRUE(StepUntil([&] { return layer->ChildCount() == 0; }));
}

TEST_F(BattleWidgets, TheRaidTimerCountsRealSecondsAndStopsAtZero) {
    const auto timer = Build(R"(<RaidTimer><Text name="valueText"/></RaidTimer>)")->Get<Timer>();
    // At double speed, game time would lose two seconds in the 35 frames below. The timer has to
    // lose just one.
    engine::Time::SetScale(BattleManager::SPEED_x2);
    Battle::Raid raid;
    raid.seconds = 3661;
    timer->Set(raid);
    EXPECT_EQ(TextOf(*timer, "valueText"), "01:01:01");
    Frames(35);
    EXPECT_EQ(TextOf(*timer, "valueText"), "01:01:00");
    // Setting the raid again replaces the running count. A hundred frames go well past the last
    // second, and the text must hold at zero and not turn negative.
    raid.seconds = 1;
    timer->Set(raid);
    Frames(100);
    EXPECT_EQ(TextOf(*timer, "valueText"), "00:00:00");
}

TEST_F(BattleWidgets, HelpCanBeAskedOnlyOfThoseWhoAreChecked) {
    // Asking everyone is barred for another 3:00, so that box is off and the friends' box alone
    // keeps OK usable. Once it is unchecked, nobody is left to ask.
    const auto dialog = RescueDialog::Create({.passphrase = "AB12"}, {false, true, "3:00", ""});
    const auto ok = dialog->GetButton(Orsol::UI::ButtonType::OK);
    EXPECT_EQ(TextOf(*dialog, "resendAll"), "再送まで 3:00");
    EXPECT_FALSE(dialog->IsOnAll());
    EXPECT_TRUE(ok->Interactable());
    dialog->GetNode().FindDeep("friend")->Get<Toggle>()->SetOn(false);
    EXPECT_FALSE(ok->Interactable());
}

TEST_F(BattleWidgets, EntrantsWhoHaveLeftTakeNoPlaceInTheRanking) {
    const auto entrants =
        record::FromJson<OrsolResponse::BattleEntrantList>(R"({"list": [{"exist": true}, {}, {"exist": true}]})");
    const auto dialog = EntrantDialog::Create(entrants);
    // One character for each row: 1 for the first place, 2 for the second, a dash for none. The
    // entrant in the middle does not exist and is passed over, so the third row takes second
    // place.
    std::string marks;
    for (const auto& row : dialog->GetNode().GetAllInChildren<EntrantNode>())
        marks += row->GetNode().Find("mvp")->IsActiveSelf()    ? '1'
                 : row->GetNode().Find("qmvp")->IsActiveSelf() ? '2'
                                                               : '-';
    EXPECT_EQ(marks, "1-2");
}

TEST_F(BattleWidgets, ExtremePointsAreSummedAndOnlyGainsHighlighted) {
    // The total is 100 + 0 + 20 + 3 = 123, and the last two numbers stay out of it. A gain of 0 is
    // left plain, and so is 900, which is a standing and not a gain.
    const auto dialog = ExtremeResultDialog::Create({100, 0, 20, 3, 900, 7});
    EXPECT_EQ(TextOf(*dialog, "firstClearText"), "0");
    EXPECT_EQ(TextOf(*dialog, "totalPointText"), "<color=lime>123</color>");
    EXPECT_EQ(TextOf(*dialog, "nowPointText"), "900");
}

}  // namespace
}  // namespace orsol::battle2
