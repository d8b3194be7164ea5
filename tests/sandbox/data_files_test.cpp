#include "sandbox/server/stages.h"
#include "tests/support/engine_test.h"

namespace sandbox {
namespace {

class DataFiles : public EngineTest {
protected:
    /// What the server would say of a further data file with that text as it starts.
    template <class T>
    std::string MistakesIn(std::string_view text) {
        engine::WriteFile(folder / "new.json", text);
        const DataFile<T> file((folder / "new").native());
        try {
            CheckDataFiles();
            return "";
        } catch (const engine::LoadError& mistakes) {
            return engine::Replace(mistakes.what(), folder.native() + "/", "");
        }
    }
};

TEST_F(DataFiles, ASlipIsNamedAsTheServerStarts) {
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

    EXPECT_THAT(MistakesIn<RefList<QuestRow>>("[\n  {\"id\": 7},\n  {\"id\": 8,}\n]"),
                testing::StartsWith("new.json:3: syntax error"));
    EXPECT_THAT(MistakesIn<Rules>("{}"), testing::HasSubstr("new.json/rivals: must not be empty"));
    EXPECT_THAT(MistakesIn<RefList<MemberRow>>(R"([{"id": 7, "birthday": "4/8"}])"),
                testing::HasSubstr("the birthday of member 7"));
}

}  // namespace
}  // namespace sandbox
