/*
 * Checks what the sandbox server's data check says about good and bad data. Each test either adds
 * a file new.json or edits the server's own lists in place, then compares the text that Mistakes
 * returns, which is empty when the check passes. A copied list still refers to the server's rows,
 * so an edit reaches the check without being stored back. For the same reason every test that
 * edits those lists must restore them before it ends, or later checks in the same process would
 * see its rows.
 */
#include "data/records/home.h"
#include "sandbox/server/fight.h"
#include "sandbox/server/lotteries.h"
#include "sandbox/server/map_boards.h"
#include "tests/support/engine_test.h"

namespace sandbox {
namespace {

class DataFiles : public EngineTest {
protected:
    /// What the server would say as it starts.
    std::string Mistakes() {
        // Turns the outcome into text; an exception other than LoadError is not caught and fails
        // the test.
        try {
            CheckDataFiles();
            return "";
        } catch (const engine::LoadError& mistakes) {
            // Cuts the test's folder out of the message, so the expected texts can begin with
            // "new.json".
            return engine::Replace(mistakes.what(), folder.native() + "/", "");
        }
    }
    /// The same with a further data file with that text.
    template <class T>
    std::string MistakesIn(std::string_view text) {
        engine::WriteFile(folder / "new.json", text);
        // CheckDataFiles takes no argument and learns of the file through this object, which
        // therefore has to live until Mistakes has returned.
        const DataFile<T> file((folder / "new").native());
        return Mistakes();
    }
};

TEST_F(DataFiles, ASlipIsNamedAsTheServerStarts) {
    // Each text is paired with its whole message, empty where the data is fine. A message leads to
    // the slip by file, row id and field, with the ids of inner rows in between, as in
    // "new.json/7/stages/2/drops". Waves have no id, so the path does not tell which wave is
    // meant.
    constexpr std::pair<std::string_view, std::string_view> kSlips[]{
        {R"([{"id": 7, "after": 1, "stages": [{"id": 1}, {"id": 2, "after": 1}]}])", ""},
        {R"([{"id": 7, "after": 99}])", "new.json/7/after: quests.json has no row 99"},
        {R"([{"id": 7, "chara_id": 99}])", "new.json/7/chara_id: members.json has no row 99"},
        {R"([{"id": 7, "first_clear": {"type": 5, "id": 99}}])", "new.json/7/first_clear: costumes.json has no row 99"},
        {R"([{"id": 7, "stages": [{"id": 2, "drops": [{"type": 4, "id": 99}]}]}])",
         "new.json/7/stages/2/drops: items.json has no row 99"},
        {R"([{"id": 7, "stages": [{"id": 2, "waves": [[{"monster": 1}, {"monster": 99}]]}]}])",
         "new.json/7/stages/2/waves/monster: monsters.json has no row 99"},
        {R"([{"id": 7, "first_clear": {"type": 99}}])",
         "new.json/7/first_clear: no item stands for a reward of type 99"},
        {R"([{"id": 7}, {"id": 7}])", "new.json/7: is there twice"},
        {R"([{"id": 7, "icon": "7"}])", R"(new.json: "icon" has the wrong type)"},
    };
    for (const auto& [text, mistake] : kSlips) EXPECT_EQ(MistakesIn<RefList<QuestRow>>(text), mistake);

    // The stray comma is on the third line of the text, which is the 3 in the message.
    EXPECT_THAT(MistakesIn<RefList<QuestRow>>("[\n  {\"id\": 7},\n  {\"id\": 8,}\n]"),
                testing::StartsWith("new.json:3: syntax error"));
    EXPECT_THAT(MistakesIn<Rules>("{}"), testing::HasSubstr("new.json/rivals: must not be empty"));
    EXPECT_THAT(MistakesIn<RefList<MemberRow>>(R"([{"id": 7, "birthday": "4/8"}])"),
                testing::HasSubstr("the birthday of member 7"));

    auto skills = Master::Get().costumes[0]->skills;  // the server's own list
    skills.push_back(99);
    // The first costume has the id 1010, hence that number in the path.
    EXPECT_EQ(Mistakes(), "costumes.json/1010/skills: skills.json has no row 99");
    skills.Edit().pop_back();
}

TEST_F(DataFiles, EachMapCountsItsOwnEncounters) {
    // Doubled braces stand for plain ones, and {0} is the second map's stage. With 2 the maps are
    // 14-1 and 14-2, and both may have an encounter 1; with 1 they are both 14-1.
    constexpr std::string_view kMaps = R"([{{"quest_id": 14, "stage_id": 1, "encounters": [{{"id": 1}}]}},
                                           {{"quest_id": 14, "stage_id": {0}, "encounters": [{{"id": 1}}]}}])";
    EXPECT_EQ(MistakesIn<RefList<MapRow>>(Format(kMaps, 2)), "");
    EXPECT_THAT(MistakesIn<RefList<MapRow>>(Format(kMaps, 1)), testing::StartsWith("new.json/14-1: is there twice"));
}

TEST_F(DataFiles, TwoBannersMayOpenTheSameAndAMonsterMayStayOffTheMaps) {
    EXPECT_EQ(MistakesIn<RefList<R::HomeBanner>>(R"([{"type": 1, "id": 3}, {"type": 1, "id": 3}])"), "");

    // The added monster differs from the first one in its id alone, so its absence from the maps
    // is all that could be reported.
    auto monsters = Monsters();  // the server's own list
    (*monsters.AddNew() = *monsters[0]).id = 99;
    EXPECT_EQ(Mistakes(), "");
    monsters.Edit().pop_back();
}

TEST_F(DataFiles, OfSeveralCorridorsAfterAQuestOnlyTheFirstIsAnnounced) {
    auto quests = Quests();  // the server's own list
    // A deep copy, because clearing the reward below would otherwise also clear it in quest
    // 100000, whose stages a plain copy shares.
    QuestRow& second = *quests.AddNew() = record::DeepCopy(FindQuest(100000));
    second.id = 100001;
    // Quest 100000 is reported when its stage lacks this reward, but a second corridor after the
    // same quest may do without.
    second.stages[0]->firstClear = nullptr;
    EXPECT_EQ(Mistakes(), "");
    quests.Edit().pop_back();
}

TEST_F(DataFiles, AnEncounterMayWaitForItsCell) {
    // The server's own lists.
    auto monsters = Monsters();
    auto encounters = FindMap(14, 1).encounters;
    (*monsters.AddNew() = *monsters[0]).id = 99;
    // Encounter 98 has no waves and 99 has an unfinished monster's place in one; neither is
    // reported while no cell refers to it.
    encounters.AddNew()->id = 98;
    *encounters.AddNew() = {.id = 99, .waves = {{MakeRef<EnemyRow>(EnemyRow{.monster = 99})}}};
    EXPECT_EQ(Mistakes(), "");

    auto& cell = *FindMap(14, 1).legend.Find("2")->Get();
    // Keeps the cell's own encounter for putting back, then points the cell at each new one in
    // turn.
    const int sample = std::exchange(cell.encounter, 98);
    EXPECT_THAT(Mistakes(), testing::HasSubstr("encounter 98 of 14-1 has no enemies"));
    cell.encounter = 99;
    EXPECT_THAT(Mistakes(), testing::HasSubstr("monster 99 fights on map 14-1"));
    cell.encounter = sample;
    // Takes off the two encounters added above, 98 and 99.
    encounters.Edit().resize(encounters.size() - 2);
    monsters.Edit().pop_back();
}

TEST_F(DataFiles, DrawsThatTheClientCannotTellApartAreNamed) {
    using enum GachaCostType;
    auto options = ById(TheLotteries().lotteries, 41)->options;  // the server's own list
    // Each option is added to lottery 41 on its own. Ten draws for 9 tickets pass while 10 to 11
    // are too dear, and a single draw clashes with one already there. Ticket 401 is refused beside
    // 400 as a Ticket option but accepted in a FreeGem option with ifHeld.
    const std::pair<DrawOptionRow, std::string_view> kOptions[]{
        {{.use = Ticket, .ticket = 400, .draws = 10, .cost = {9, 9}}, ""},
        {{.use = Ticket, .ticket = 400, .draws = 10, .cost = {10, 11}}, "10 draws cost more than by \"draws\" 0"},
        {{.use = Ticket, .ticket = 400, .draws = 1, .cost = {1, 1}}, "two options have \"draws\" 1"},
        {{.use = Ticket, .ticket = 401, .draws = 10, .cost = {1, 1}}, "there are two tickets, 400 and 401"},
        {{.use = FreeGem, .ticket = 401, .draws = 1, .cost = {5, 5}, .ifHeld = true}, ""},
    };
    for (const auto& [option, slip] : kOptions) {
        *options.AddNew() = option;
        EXPECT_EQ(Mistakes(), slip.empty() ? "" : Format("lotteries.json: lottery 41, \"use\" 6: {0}", slip));
        options.Edit().pop_back();
    }
}

TEST_F(DataFiles, AStageThatIsTakenOutIsMissed) {
    // The server's own list.
    auto stages = FindQuest(4).stages;
    // A copy of the list of rows, so that assigning it back restores both the removed stage and
    // the order.
    const auto sample = stages.Edit();
    stages.Edit().erase(stages.Edit().begin());
    const std::string mistakes = Mistakes();
    stages.Edit() = sample;
    // One removed stage breaks two references, from the next stage of its quest and from a story
    // in another file.
    EXPECT_THAT(mistakes, testing::HasSubstr("quests.json: stage 4-2 is unlocked by stage 1"));
    EXPECT_THAT(mistakes, testing::HasSubstr("stories.json: episode 212 comes with stage 4-1"));
}

TEST_F(DataFiles, ARewardThatCouldNeverBePaidIsMissed) {
    // Three separate changes are checked in one run, so each expectation looks for its own part of
    // the message.
    const auto map = StageIfAny(14, 1), corridor = StageIfAny(100000, 1);
    const auto mapReward = std::exchange(map->firstClear, nullptr);
    const auto corridorReward = std::exchange(corridor->firstClear, nullptr);
    auto outfits = Master::Get().outfits;  // the server's own list
    const auto sample = outfits.Edit();
    // Goes by the last two digits: an id ending in 02 stays and one ending in 03 goes, which
    // leaves the reward "number 3" without an outfit.
    outfits.RemoveIf([](const auto& outfit) { return outfit->id % 100 > 2; });
    const std::string mistakes = Mistakes();
    // Everything is put back before the first comparison; the message is already held as text.
    map->firstClear = mapReward;
    corridor->firstClear = corridorReward;
    outfits.Edit() = sample;

    EXPECT_THAT(mistakes, testing::HasSubstr("maps.json: the map of stage 14-1 needs a reward"));
    EXPECT_THAT(mistakes, testing::HasSubstr("quests.json: quest 100000 is announced by"));
    EXPECT_THAT(mistakes, testing::HasSubstr("affection.json: the reward of level 25 is number 3"));
}

}  // namespace
}  // namespace sandbox
