/*
 * Asks the sandbox server for the story album and checks which entries it marks as new and which
 * scripts it lets the player read again. The fixture gathers the marked ids into a set; the tests
 * change the player's progress between requests and compare the next answer with what they expect.
 * The first test shrinks one expected set as it goes, so its steps depend on their order.
 */
#include <set>

#include "data/records/battle.h"
#include "data/records/story.h"
#include "sandbox/server/stages.h"
#include "tests/sandbox/player_test.h"

namespace sandbox {
namespace {

class SandboxStories : public SandboxPlayer {
protected:
    /// The ids of the main and event stories that the album marks as new.
    std::set<int> New() {
        const auto album = Ask(API::GetScenarios);
        std::set<int> ids;
        const auto add = [&](const auto& chapters) {
            for (const auto& chapter : chapters)
                for (const auto& story : chapter->scenarios)
                    if (story->newFlag) ids.insert(story->id);
        };
        add(album->mainScenarios);
        add(album->eventScenarios);
        return ids;
    }
    Ref<R> EndTutorial() { return Ask(API::TutorialEnd, R"(,"no":1)"); }
};

TEST_F(SandboxStories, AStoryPlayedElsewhereIsNoLongerNewInTheAlbum) {
    constexpr int kPrologue[]{1, 2, 3}, kRoad = 11, kFestival = 101;
    auto expected = New();
    player.partner = 0;
    // Ending the tutorial before its fight has begun must leave the set as it was; the same call
    // after BattleBegin takes out 1, 2 and 3.
    EndTutorial();
    EXPECT_EQ(New(), expected) << "the prologue was skipped";

    player.partner = 0;
    const auto fight = Ask(API::BattleBegin, R"(,"type":1,"quest_id":1,"stage_id":1,"deck_id":0)")->battle;
    for (const auto& member : fight->next->members)
        EXPECT_EQ(ById(Master::Get().costumes, member->costumeId)->modelCostume,
                  ById(Master::Get().members, member->characterId)->defaultModelCostume)
            << "she wears what she does in the scenes around the fight";
    EndTutorial();
    for (const int id : kPrologue) expected.erase(id);
    EXPECT_EQ(New(), expected);

    // Both stories are begun before the album is asked again, so one comparison shows that exactly
    // 11 and 101 have gone.
    RecordClear(player, FindStage(1, 1));
    Ask(API::ScenarioBegin, R"(,"quest_id":1,"stage_id":2)");
    Ask(API::BeginEventStory, R"(,"id":1)");
    expected.erase(kRoad);
    expected.erase(kFestival);
    EXPECT_EQ(New(), expected);
}

TEST_F(SandboxStories, WhatAQuestTellsCanBeReadAgainOnceItIsCleared) {
    constexpr int kFinale = 102;
    // Must be asked before the loop below clears anything, or the refusal would prove nothing.
    EXPECT_TRUE(IsRefused(Ask(API::ReadScenario, Format(R"(,"id":{0})", kFinale))));
    std::set<std::string> told, album;
    for (const auto& quest : Quests())
        for (const auto& stage : quest->stages) {
            RecordClear(player, *stage);
            if (stage->type == Const::StageType::Story) told.insert(stage->script);
        }
    const auto listed = Ask(API::GetScenarios);
    const auto read = [&](const auto& story) {
        album.insert(Ask(API::ReadScenario, Format(R"(,"id":{0})", story->id))->readScenario->script);
    };
    for (const auto& chapter : listed->mainScenarios) std::ranges::for_each(chapter->scenarios, read);
    for (const auto& chapter : listed->eventScenarios) std::ranges::for_each(chapter->scenarios, read);
    for (const auto& member : listed->charaScenarios)
        for (const auto& chapter : member->chapter)
            if (chapter->scenario->unlocked) read(chapter->scenario);
    // A superset, since the album may also hold scripts that no quest stage tells.
    EXPECT_THAT(album, testing::IsSupersetOf(told));
}

}  // namespace
}  // namespace sandbox
