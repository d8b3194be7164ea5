/*
 * Checks the story album: its tabs, paging, closed stories and the way back after a story has been
 * read. Some tests hand a made-up album straight to the open Story screen, while others go through
 * the server and alter the fetched album. Where a test leaves STORY and returns, the list is
 * fetched again, so each visit needs its own alteration. The last test follows the sky that covers
 * the stage while no room is ready.
 */
#include "data/api.h"
#include "engine/ui/ui.h"
#include "screens/story/story.h"
#include "tests/screens/story/story_test.h"

namespace {

class Album : public StoryTest {
protected:
    /// Shows one main chapter for each count, with that many scenarios, all sent as locked.
    Ref<OrsolResponse> Show(std::initializer_list<int> scenarioCounts) {
        const auto album = MakeRef<OrsolResponse>();
        for (const int count : scenarioCounts) {
            const auto chapter = album->mainScenarios.AddNew();
            // The size is read after AddNew, so the titles count from 章1.
            chapter->title = Format("章{0}", album->mainScenarios.size());
            for (int i = 1; i <= count; ++i) *chapter->scenarios.AddNew() = {.id = i, .name = Format("話{0}", i)};
        }
        Find<Story>()->SetData(album);
        // The screen keeps working on this same album, so a caller can still change a scenario
        // after Show and see the effect when a chapter is opened.
        return album;
    }
};

TEST_F(Album, PagesByFiveAndNeverLocksTheMainStory) {
    Show({});
    Play("wait-text \"まだありません\"");
    // Six chapters put 章6 alone on the second page. It has six scenarios, so 話6 is likewise pushed
    // to a second page. Show sends them all as locked, yet no sign of a lock may appear.
    Show({1, 1, 1, 1, 1, 6});
    Play(R"(wait-text "章5"
            expect-no-text "章6"
            expect-no-text "まだありません"
            shot album_full_page
            tap pageControl/nextButton
            tap "章6"
            wait-text "話5"
            expect-no-text "話6"
            expect-no-text "解放"
            tap pageControl/lastButton
            wait-text "話6"
            expect-no-text "話5")");
}

TEST_F(Album, AStoryThatIsNotForEverybodyStaysClosed) {
    // Set after the chapters are shown but before the chapter is tapped. The story is still
    // listed, without any mark, and the tap brings a message instead of the story.
    Show({1})->mainScenarios[0]->scenarios[0]->isR18 = 1;
    Play(R"(tap "章1"
            wait-text "話1"
            expect-no-text "18"
            tap "話1"
            wait-text "この物語は公開されていません。"
            frames 10
            shot closed_story
            tap "OK"
            frames 30
            expect-text "話1")");
}

TEST_F(Album, OpensOnTheTabThatItIsGiven) {
    using enum StoryArgments::ListType;
    // Member 1 has no shelf left after the amendment and gets the empty notice, while charaId 0
    // names no member and leads to the main story. The costume tab for member 1 is untouched,
    // because only charaScenarios is trimmed.
    const struct {
        StoryArgments::ListType type;
        int charaId;
        const char *title, *entry;
    } cases[]{{MemberScenario, 2, "メンバーストーリー", "余白の文通"},
              {MemberScenario, 1, "メンバーストーリー", "まだありません"},
              {MemberScenario, 0, "メインストーリー", "序章"},
              {CostumeChapter, 1, "戦衣ストーリー", "蒼波の外套"},
              {EventChapter, 0, "イベントストーリー", "星祭りの夜"},
              {VR, 0, "VRストーリー", "星晶の洞窟"}};
    for (const auto& [type, charaId, title, entry] : cases) {
        StoryArgments::listType = type;
        StoryArgments::charaId = charaId;
        // Queued anew in each round, since it serves one reply only.
        driver.Server().TheGame().AmendNext(NetworkConst::API::GetScenarios, [](OrsolResponse& album) {
            album.charaScenarios.RemoveIf([](const auto& shelf) { return shelf->charaId == 1; });
        });
        Play(Format("goto STORY\nwait-text \"{0}\"\nexpect-text \"{1}\"", entry, title));
    }
}

TEST_F(Album, AStoryLeadsBackToItsListAndIsNoLongerNew) {
    // The album is asked for member 2, but the story is read from another tab. The way back must
    // lead to the list the player left, not to the one first requested.
    StoryArgments::listType = StoryArgments::ListType::MemberScenario;
    StoryArgments::charaId = 2;
    Play(R"(goto STORY
            wait-text "余白の文通"
            tap tabs4
            wait-text "星晶の洞窟"
            expect-text "NEW"
            tap "星晶の洞窟"
            tap "地の底の星空"
            tap "スキップ"
            tap "OK"
            wait-text "地の底の星空"
            expect-no-text "NEW"
            tap tabs0
            tap "序章"
            tap "新しい隊長"
            tap "スキップ"
            tap "OK"
            wait-text "新しい隊長"
            frames 20
            shot album_chapter_again
            tap MenuButton
            tap "アルバム"
            wait-text "第1章")");
}

TEST_F(Album, AStoryLeadsBackToItsPageAndItsOwnChapterOfThatTitle) {
    // Split in two because each arrival at STORY fetches the album: the second amendment has to be
    // waiting before the skip leads back.
    for (const char* steps : {R"(goto STORY
                                 tap "序章" @2
                                 tap pageControl/nextButton
                                 tap "六話")",
                              R"(tap "スキップ"
                                 tap "OK"
                                 wait-scene STORY
                                 wait-text "六話")"}) {
        driver.Server().TheGame().AmendNext(NetworkConst::API::GetScenarios, [](OrsolResponse& album) {
            const auto first = album.mainScenarios[0], second = album.mainScenarios[1];
            // With equal titles the chapter cannot be found again by title alone.
            second->title = first->title;
            while (second->scenarios.size() < 6) second->scenarios.push_back(second->scenarios[0]);
            *(second->scenarios[5] = MakeRef<OrsolResponse::Scenario>()) = *second->scenarios[0];
            // The sixth entry has just been given a record of its own. The filled-up entries share
            // one record, so renaming through any of those would rename them all. As the sixth it
            // lies on the second page.
            second->scenarios[5]->name = "六話";
        });
        Play(steps);
    }
}

TEST_F(Album, TheServerRefusesALockedStory) {
    constexpr int kNeedsAffection = 202;
    // Main stories are never locked on the screen, so the tap reaches the server, which judges by
    // this id and refuses.
    Show({1})->mainScenarios[0]->scenarios[0]->id = kNeedsAffection;
    Play("tap \"章1\"\ntap \"話1\"\nwait-text \"まだ読めません\"\ntap \"OK\"\nframes 30\nwait-scene STORY");
}

TEST_F(Album, TheSkyStandsInUntilThereIsARoom) {
    // 1 covers the stage completely and 0 shows it.
    const auto sky = [] { return engine::Scene::Find("sky")->Get<engine::CanvasGroup>()->alpha; };
    const auto clears = [&] { return driver.WaitUntil([&] { return sky() == 0; }); };
    EXPECT_TRUE(clears());
    // The failed fetch leaves the album without a room, so the sky has to stay.
    Play("fail /getScenarios code 430\ngoto STORY\ntap \"OK\"\nframes 30\nshot album_unstaged");
    EXPECT_EQ(sky(), 1);

    GameData::charaDetailsCharaId = 2;
    Play("goto MEMBERDETAILS\nwait-scene MEMBERDETAILS");
    EXPECT_EQ(sky(), 1);
    EXPECT_TRUE(clears());
    Play("goto MEMBERGIVEITEM\nwait-scene MEMBERGIVEITEM");
    // Checked without waiting: with the same member already on stage, the sky must not come back
    // between the two scenes.
    EXPECT_EQ(sky(), 0) << "she already stands there";
}

}  // namespace
