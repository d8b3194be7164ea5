/*
 * Checks the battle panel's widgets one by one, without running a battle. The fixture loads the
 * catalogues into a shared root node, and most widgets are then built from a layout fragment or
 * template beneath it. Their state comes from short JSON records parsed into the server's response
 * types, so a test can feed null entries, absent fields and out-of-range values. Tests step the
 * frame driver before reading anything that moves or expires, then look at named child nodes.
 */
#include "data/record_io.h"
#include "screens/battle_panel/auto_play.h"
#include "screens/battle_panel/battle_manager.h"
#include "screens/battle_panel/dialogs.h"
#include "tests/support/game_test.h"
#include "ui/battle/team_select.h"

namespace orsol::battle {
namespace {

using R = OrsolResponse;
using testing::ElementsAre;

/// The pieces on their own, as the map board has them: with the catalogues but no battle.
class PanelWidgets : public GameTest {
protected:
    // The catalogues must be in the tree before a test builds anything, since Build instantiates
    // its fragment beneath root.
    PanelWidgets() {
        Play("include include/veteran.steps\nallow-missing \"battle_member\"\nallow-missing \"skill_\"");
        Play("allow-missing \"enemy_\"");
        root = engine::Template::Parse(
                   R"(<Layout><Screen><Include layout="BattlePanel/Parts/Catalogs"/></Screen></Layout>)", "test")
                   ->Instantiate();
    }

    // Wraps the fragment in a Layout element, instantiates it under root and returns the component
    // T of the resulting node, so the fragment's outermost element has to carry T.
    template <class T>
    Handle<T> Build(std::string_view xml) {
        return engine::Template::Parse(Format("<Layout>{0}</Layout>", xml), "test")->Instantiate(root)->Get<T>();
    }
    static MemberStatusList Members(std::string_view json) {
        return BuildMemberStatuses(record::FromJson<RefList<R::BattleMember>>(json));
    }
    // Builds a container with three enemy panels and fills them from the records, where a null
    // entry stands for an absent enemy.
    Handle<EnemyContainer> Enemies(std::string_view json) {
        const auto container = Build<EnemyContainer>(R"(<PanelEnemyContainer><Repeat count="3" var="i">
            <Include layout="BattlePanel/Parts/Enemy" slot="$i"/></Repeat></PanelEnemyContainer>)");
        const auto records = record::FromJson<RefList<R::BattleEnemy>>(json);
        // Goes by slot, not by record, so an absent enemy still gets a status object and its panel
        // is updated like the others.
        for (int slot = 0; slot < kEnemySlots; ++slot) {
            const auto status = MakeRef<EnemyStatus>();
            status->InitFromResponse(RecordAt(records, slot));
            container->Init(slot, status);
            container->UpdateStatus(slot);
        }
        // Comes after the loop because the places depend on which enemies are present: two of them
        // stand at -160 and 160.
        container->SetPosition();
        return container;
    }
    // Asks for activity in the hierarchy, so a part under a hidden parent counts as hidden. The
    // name must exist below the holder, as the result of the search is dereferenced.
    static bool Shows(const Component& holder, std::string_view name) {
        return holder.GetNode().FindDeep(name)->IsActiveInHierarchy();
    }

    Handle<Node> root;
};

// Each case pairs a team with the expected member index and skill index. The healer's skill stays
// unused beside an empty place or a fallen member, but is chosen for one at 50 of 100. The type 1
// skill shows the limit: 51 of 100 is too healthy, 50 is not. In the last team, member 0 has a
// condition that rules her out, member 1 has fallen, and member 2's first skill still has a turn
// to wait, which leaves {2, 1}.
TEST_F(PanelWidgets, AutomaticPlayUsesTheFirstSkillThatIsOfUse) {
    const std::string healer = R"({"max_hp": 100, "cur_hp": 100, "skill_2": {"type": 2}})";
    const std::pair<std::string, std::optional<SkillChoice>> cases[] = {
        {healer + ", null", std::nullopt},
        {healer + R"(, {"max_hp": 100, "cur_hp": 0})", std::nullopt},
        {healer + R"(, {"max_hp": 100, "cur_hp": 50})", SkillChoice{0, 2}},
        {R"({"max_hp": 100, "cur_hp": 51, "skill_0": {"type": 1}})", std::nullopt},
        {R"({"max_hp": 100, "cur_hp": 50, "skill_0": {"type": 1}})", SkillChoice{0, 0}},
        {R"({"cur_hp": 1, "skill_0": {}, "conditions": [{"type": 36}]}, {"cur_hp": 0, "skill_0": {}},
            {"cur_hp": 1, "skill_0": {"turn": 1}, "skill_1": {}})",
         SkillChoice{2, 1}},
    };
    for (const auto& [team, choice] : cases) EXPECT_EQ(ChooseAutoSkill(Members("[" + team + "]")), choice) << team;
}

// Covers the odd states of one row: a maximum of 0 gives an empty gauge instead of a division by
// zero, 2 of 8 fills 0.25, and -3 reads as "0". Four condition entries, with one repeated and one
// null, give two icons. A member under the cover can still be pressed, a fallen one cannot.
TEST_F(PanelWidgets, AMembersPanelShowsHerState) {
    const auto row = Build<MemberPanelList>(R"(<PanelMemberRow controls="true"/>)");
    row->Show(Members(R"([
        {"max_hp": 0, "cur_hp": 5, "skill_0": {"turn": 2}, "skill_1": {},
         "conditions": [{"type": 36}, {"type": 1}, {"type": 36}, null]},
        {"max_hp": 9, "cur_hp": -3}, null, {"max_hp": 8, "cur_hp": 2}])"),
              0);
    // Leaves the gauges time to settle, since the exact fill amounts are compared below.
    driver.Frames(120);
    MemberPanel &asleep = (*row)[0], &fallen = (*row)[1];
    EXPECT_EQ(Part<Image>(asleep, "hpGauge")->fillAmount, 0);
    EXPECT_EQ(Part<Image>((*row)[3], "hpGauge")->fillAmount, 0.25f);
    EXPECT_TRUE(Shows(asleep, "cover") && Part<Button>(asleep, "button")->interactable);
    EXPECT_TRUE(Part<Image>(asleep, "conditionIcons1")->IsEnabled());
    EXPECT_FALSE(Part<Image>(asleep, "conditionIcons2")->IsEnabled());
    EXPECT_TRUE(asleep.GetNode().FindDeep("Skill0")->Find("Turn")->IsActiveSelf());
    EXPECT_FALSE(asleep.GetNode().FindDeep("Skill1")->Find("Turn")->IsActiveSelf());
    EXPECT_EQ(TextOf(fallen, "hpValue"), "0");
    EXPECT_TRUE(Shows(fallen, "retire") && !Part<Button>(fallen, "button")->interactable);
    EXPECT_TRUE(Shows((*row)[2], "empty"));
    EXPECT_TRUE(Shows((*row)[3], "supporterIcon") && !Shows(asleep, "supporterIcon"));
}

// Members 0 and 2 are alive, 1 is null and 3 has fallen. Next therefore goes from 0 to 2, then
// past 3 and round to 0, and Prev goes back round to 2.
TEST_F(PanelWidgets, TheSheetPagesOverTheLivingAndStaysWhenNoneIsLeft) {
    const auto sheet = engine::Instantiate<MemberDetailList>("BattlePanel/Parts/MemberSheet", root);
    const auto members = Members(R"([{"cur_hp": 1}, null, {"cur_hp": 1}, {"cur_hp": 0}])");
    // Calls the given method, waits out the page change and returns the index, so the checks read
    // the page that the sheet has come to rest on.
    const auto after = [&](void (MemberDetailList::*page)()) {
        (*sheet.*page)();
        driver.Frames(20);
        return sheet->CurrentIndex();
    };
    sheet->InitStatus(members);
    sheet->Show(0);
    driver.Frames(20);
    EXPECT_EQ(after(&MemberDetailList::Next), 2);
    EXPECT_EQ(after(&MemberDetailList::Next), 0);
    EXPECT_EQ(after(&MemberDetailList::Prev), 2);
    // The sheet must read the hit points as they are now, not as they were at InitStatus:
    // otherwise Prev would still go from 2 to 0.
    members[0]->CurHp = members[2]->CurHp = 0;
    EXPECT_EQ(after(&MemberDetailList::Prev), 2);
    after(&MemberDetailList::Hide);
    EXPECT_FALSE(sheet->IsShow() || Shows(*sheet, "foreground"));
}

// With slot 0 empty, the other two are centred as a pair, yet they keep their slot numbers: target
// 1 marks the panel in slot 1, not the second one shown.
TEST_F(PanelWidgets, AnAbsentEnemyMisplacesNeitherTheOthersNorTheMarker) {
    const auto enemies = Enemies(R"([null, {"cur_hp": 1}, {"cur_hp": 1}])");
    EXPECT_EQ(enemies->Panel(1).GetNode().LocalPosition(), Vec3(-160, 220, 0));
    EXPECT_EQ(enemies->Panel(2).GetNode().LocalPosition(), Vec3(160, 220, 0));
    enemies->ChangeTarget(1);
    EXPECT_TRUE(Shows(enemies->Panel(1), "targetMarker") && !Shows(enemies->Panel(2), "targetMarker"));
    // Choosing the current target again clears it, which is held as -1.
    enemies->ChangeTarget(1);
    EXPECT_EQ(enemies->CurrentTargetIndex, -1);
}

// The first enemy has no maxima at all and an element beyond the usual range, so its gauges must
// read 0 and one charge mark remains. The second has charge 7 of 2, which counts as full and adds
// no marks. The third has 1 of 9000 hit points, a share of about 0.0001, but its gauge keeps a
// visible sliver above 0.03.
TEST_F(PanelWidgets, AnEnemysGaugesBearAnyMaximum) {
    const auto enemies = Enemies(R"([{"cur_hp": 5, "mode": 3, "cur_mode_gauge": 4, "element": 99},
                                     {"cur_hp": 1, "max_charge": 2, "cur_charge": 7},
                                     {"cur_hp": 1, "max_hp": 9000, "max_charge": 2, "cur_charge": 1}])");
    EnemyPanel &broken = enemies->Panel(0), &charged = enemies->Panel(1), &charging = enemies->Panel(2);
    EXPECT_EQ(Part<Image>(broken, "hpGauge")->fillAmount, 0);
    EXPECT_EQ(Part<Image>(broken, "modeGauge")->fillAmount, 0);
    EXPECT_TRUE(Shows(broken, "modeTypeBreak") && Shows(broken, "chargeTurns0") && !Shows(broken, "chargeTurns1"));
    EXPECT_TRUE(Shows(charged, "maxChargeTurns1") && !Shows(charged, "charge") && !Shows(charged, "mode"));
    EXPECT_NE(Part<Image>(charging, "chargeTurns0")->sprite, Part<Image>(charging, "chargeTurns1")->sprite);
    EXPECT_FALSE(Shows(charging, "chargeTurns2"));
    EXPECT_GT(Part<Image>(charging, "hpGauge")->fillAmount, 0.03f) << "it still stands";
}

// One team stands in the middle and two stand half a pitch to either side. A count of 0 is laid
// out like 3.
TEST_F(PanelWidgets, TheTeamWindowCentresOneOrTwoTeams) {
    const auto places = [](int teamCount) {
        const auto window = TeamSelect::Create({}, teamCount);
        std::vector<float> shown;
        for (const char* name : {"TeamA", "TeamB", "TeamC"})
            if (const auto block = window->GetNode().FindDeep(name); block->IsActiveSelf())
                shown.push_back(block->GetRect().AnchoredPosition().x);
        return shown;
    };
    // The distance is taken from the layout itself, as the x of the rightmost of three teams, so a
    // change of spacing does not break the test.
    const float pitch = places(3).back();
    EXPECT_THAT(places(1), ElementsAre(0));
    EXPECT_THAT(places(2), ElementsAre(-pitch / 2, pitch / 2));
    EXPECT_THAT(places(0), ElementsAre(-pitch, 0, pitch));
}

// The flag passed to Describe picks the unit: true gives seconds and false gives turns for the
// same value of 30. An empty remaining time reads as permanent, and a dialog without conditions
// says so in a line of its own.
TEST_F(PanelWidgets, OnlyAnEnemysConditionsCountInSeconds) {
    const auto conditions = record::FromJson<RefList<R::BattleCondition>>(R"([{"remaining": 30}])");
    EXPECT_EQ(BattleConditionInfoDialog::Describe(conditions, true).at(0).remaining, "30秒");
    EXPECT_EQ(BattleConditionInfoDialog::Describe(conditions, false).at(0).remaining, "30ターン");
    EXPECT_EQ(BattleConditionNode::GetRemainingString(""), "永続");
    BattleConditionInfoDialog::Create({})->Show();
    Play("wait-text \"状態変化はありません\"\nframes 10\nshot no_conditions");
}

// A normal hit without an element gets no light, so Create returns an empty handle there. The
// faces are checked before any frame runs, while the marks still exist.
TEST_F(PanelWidgets, MarksShowOneFaceAndRemoveThemselves) {
    const auto miss = Damage::Create(DamageType::Miss, ElementType::None, 0, {-300, 0});
    const auto critical = Damage::Create(DamageType::Critical, ElementType::Fire, 1234, {-100, 0});
    const auto guard = ConditionText::Create(ConditionMode::Guard, {}, false, {}, "", {100, 0});
    const auto light = LightEffect::Create(DamageType::Weak, ElementType::Dark, {300, 0});
    BattleTemplates::TargetCircle().Instantiate(root)->Get<TargetCircle>()->SetEnemyName("イワモリ");
    EXPECT_FALSE(LightEffect::Create(DamageType::Normal, ElementType::None, {0, 0}));
    EXPECT_TRUE(Shows(*miss, "miss") && !Shows(*miss, "value"));
    EXPECT_TRUE(Shows(*critical, "critical") && !Shows(*critical, "weak"));
    EXPECT_TRUE(Shows(*guard, "guard") && !Shows(*guard, "success"));
    Play("frames 6\nshot marks\nframes 30");
    // The handles turn false when their objects are destroyed. The three marks are gone after the
    // 36 frames stepped above, while the light outlasts them and goes within the next 30.
    EXPECT_FALSE(miss || critical || guard);
    EXPECT_TRUE(light);
    driver.Frames(30);
    EXPECT_FALSE(light);
}

// At frame 40 the message is only 20 frames past its second Show, so it must still be visible.
TEST_F(PanelWidgets, AMessageRestartsItsTimeAndLogLinesQueue) {
    const auto message =
        Build<SkillMessage>(R"(<SkillMessage><Text name="title"/><Text name="message"/></SkillMessage>)");
    const auto log = Build<RaidLogs>(R"(<PanelRaidLogs><Text name="logText"/></PanelRaidLogs>)");
    message->Show("a", "");
    log->AddRange({"1", "2"});
    driver.Frames(20);
    message->Show("b", "");
    log->AddRange({"3"});
    driver.Frames(20);
    EXPECT_TRUE(message->IsShow());
    // Line "1" is still up at frame 40, "2" at 100 and "3" at 160. "3" was added while "1" was
    // showing, so it has to wait its turn behind "2" and not replace either.
    for (const char* line : {"1", "2", "3"}) {
        EXPECT_EQ(TextOf(*log, "logText"), line);
        driver.Frames(60);
    }
    EXPECT_FALSE(message->IsShow() || log->GetNode().IsActiveSelf());
}

}  // namespace
}  // namespace orsol::battle
