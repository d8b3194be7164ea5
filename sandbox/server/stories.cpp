// The album: which stories a player may read, and which are still new.

#include "sandbox/server/stories.h"

#include "data/records/story.h"
#include "sandbox/server/deeds.h"
#include "sandbox/server/endpoint.h"
#include "sandbox/server/master.h"
#include "sandbox/server/stages.h"

namespace sandbox {
namespace {

// clang-format off
struct EpisodeRow {
    RECORD_FIELDS(
        (int, id, "id")
        (std::string, name, "name")
        (std::string, script, "script")
        (int, level, "level")  // of the member, or of the costume, from which it can be read
        (int, quest, "quest")
        (int, stage, "stage")  // of that quest, whose clear puts it into the album; 0 if it comes with its chapter
    )
};

// A non-zero costumeId wins over charaId: LevelFor then measures the chapter by the costume's
// copies and does not look at the member. Both RefList levels, chapter and episode, carry their
// own condition for being listed.
struct ChapterRow {
    RECORD_FIELDS(
        (std::string, title, "title")
        (int, charaId, "chara_id")
        (int, costumeId, "costume_id")
        (int, after, "after")  // the quest whose clear puts it into the album
        (RefList<EpisodeRow>, episodes, "episodes")
    )
};

// Shelves() names these five lists by hand, so a new one has to be added there too, or the load
// check, ReadScenario and Bookmark would pass over it.
struct Album {
    RECORD_FIELDS(
        (RefList<ChapterRow>, main, "main")
        (RefList<ChapterRow>, events, "events")
        (RefList<ChapterRow>, members, "members")
        (RefList<ChapterRow>, costumes, "costumes")
        (RefList<ChapterRow>, vr, "vr")
    )
};

// Holds episode ids. MarkAsRead is what adds them here and keeps each id single; Episodes derives
// the "new" flag from their absence.
struct Bookmarks {
    static constexpr const char* kTopic = "stories";
    RECORD_FIELDS(
        (List<int>, read, "read")
    )
};
// clang-format on

void CheckEpisodes();
// CheckEpisodes is declared ahead because the two need each other: the album names its check, and
// the check reads the album through Shelves().
const DataFile<Album> TheAlbum{"stories", CheckEpisodes};

// An "after" of 0 is answered first, so FindQuest is asked only for a real quest number.
bool IsListed(Player& player, const ChapterRow& chapter) {
    return chapter.after == 0 || IsCleared(player, FindQuest(chapter.after));
}

// With stage 0 the episode's quest does not matter here; the chapter's own condition decides
// alone.
bool IsListed(Player& player, const EpisodeRow& episode) {
    return episode.stage == 0 || IsCleared(player, FindStage(episode.quest, episode.stage));
}

/// The level that counts for a chapter's episodes; 0 without its member or costume.
int LevelFor(const Player& player, const ChapterRow& chapter) {
    // ById is asked first, so that Member is called only for a member whom the player has.
    if (chapter.costumeId == 0)
        return ById(player.members, chapter.charaId) ? player.Member(chapter.charaId)->level : 0;
    // The best copy counts: copies at levels 30 and 50 give 50. Without a copy the loop does not
    // run and 0 remains, which still opens episodes of level 0.
    int best = 0;
    for (const auto& owned : player.CopiesOf(chapter.costumeId)) best = std::max(best, DescribeOwned(*owned)->level);
    return best;
}

// The two conditions act differently. An episode whose stage is not cleared is left out, while one
// that only lacks the level is listed with unlocked false: at level 15, an episode of level 20 is
// shown but locked.
RefList<R::Scenario> Episodes(Player& player, const ChapterRow& chapter) {
    RefList<R::Scenario> episodes = kEmptyList;
    for (const auto& row : chapter.episodes)
        if (IsListed(player, *row))
            *episodes.AddNew() = {.id = row->id,
                                  .name = row->name,
                                  .newFlag = !player.State<Bookmarks>().read.contains(row->id),
                                  .level = row->level,
                                  .unlocked = LevelFor(player, chapter) >= row->level};
    return episodes;
}

// A template because the reply's lists differ in their chapter type, though each is filled from a
// title and its episodes. A listed chapter appears even if none of its episodes is listed yet.
template <class Chapter>
void ListChapters(Player& player, const RefList<ChapterRow>& rows, RefList<Chapter>& chapters) {
    for (const auto& row : rows)
        if (IsListed(player, *row)) *chapters.AddNew() = {row->title, Episodes(player, *row)};
}

// Finds the member's shelf or adds one, so that several chapters of one member end up together.
// Shelves therefore stand in the order in which their members first occur in the album.
template <class Shelf>
Shelf& ShelfOf(RefList<Shelf>& shelves, int charaId) {
    if (const auto shelf = shelves.Find([&](const auto& other) { return other->charaId == charaId; })) return *shelf;
    return *shelves.AddNew() = {.charaId = charaId};
}

void GetScenarios(Call& call) {
    const Album& album = TheAlbum();
    ListChapters(call.player, album.main, call.reply.mainScenarios);
    ListChapters(call.player, album.events, call.reply.eventScenarios);
    ListChapters(call.player, album.vr, call.reply.vrScenarios);
    // Episodes does not know which list it fills, so the VR mark is set afterwards on the finished
    // entries.
    for (const auto& chapter : call.reply.vrScenarios)
        for (const auto& episode : chapter->scenarios) episode->isVR = 1;

    // Here each episode becomes a chapter entry of its own under the same title: a row with three
    // listed episodes gives three entries. A row with none gives no entry and no shelf.
    for (const auto& row : album.members)
        for (const auto& episode : Episodes(call.player, *row))
            *ShelfOf(call.reply.charaScenarios, row->charaId).chapter.AddNew() = {row->title, episode};
    for (const auto& row : album.costumes) {
        // A costume row is shelved under the member whom the master data names for the costume,
        // not under the row's own charaId.
        const CostumeRow& costume = Master::Get().Costume(row->costumeId);
        *ShelfOf(call.reply.costumeScenarios, costume.charaId).chapter.AddNew() = {
            row->title, Episodes(call.player, *row), costume.modelCostume};
    }
}
const Endpoint getScenarios{"/getScenarios", GetScenarios};

// The pointers lead into the loaded album and copy nothing. Their order is also the order in which
// ReadScenario searches.
std::array<const RefList<ChapterRow>*, 5> Shelves() {
    const Album& album = TheAlbum();
    return {&album.main, &album.events, &album.members, &album.costumes, &album.vr};
}

// IsListed looks up the stage of an episode with FindStage; this check makes a wrong quest or
// stage number fail at loading instead of during a player's request. Stage 0 names no stage and is
// skipped.
void CheckEpisodes() {
    for (const auto* shelf : Shelves())
        for (const auto& chapter : *shelf)
            for (const auto& episode : chapter->episodes)
                if (episode->stage != 0 && !StageIfAny(episode->quest, episode->stage))
                    throw engine::LoadError(Format("episode {0} comes with stage {1}-{2}, which is missing",
                                                   episode->id, episode->quest, episode->stage));
}

void MarkAsRead(Player& player, const EpisodeRow& episode) {
    auto& read = player.State<Bookmarks>().read;
    if (!read.contains(episode.id)) read.push_back(episode.id);
}

// Applies the conditions of the list again and adds the level, since the id comes from the
// request.
void ReadScenario(Call& call) {
    for (const auto* shelf : Shelves()) {
        for (const auto& chapter : *shelf) {
            const auto episode = ById(chapter->episodes, call.Int("id"));
            // A failed condition moves on to the next chapter instead of refusing, so an id that
            // stands in several chapters is served by the first one that is open.
            if (!episode || !IsListed(call.player, *chapter) || !IsListed(call.player, *episode) ||
                LevelFor(call.player, *chapter) < episode->level)
                continue;
            MarkAsRead(call.player, *episode);
            // Counted on every successful call, also for an episode that was read before; only the
            // bookmark is kept single.
            CountDeed(call.player, Deed::ReadStory);
            call.reply.readScenario = MakeRef<R::ReadScenario>(R::ReadScenario{episode->script});
            return;
        }
    }
    // Reached for an unknown id as well as for a locked episode, with the same message for both.
    throw Refusal(kRefused, "このストーリーはまだ読めません。");
}
const Endpoint readScenario{"/readScenario", ReadScenario};

}  // namespace

bool HasReadVrStory(Player& player) {
    for (const auto& chapter : TheAlbum().vr)
        for (const auto& episode : chapter->episodes)
            if (player.State<Bookmarks>().read.contains(episode->id)) return true;
    return false;
}

// Matches by script and not by id, so all episodes that share the script are marked. An unknown
// script changes nothing, and no level or clear is asked for.
void Bookmark(Player& player, std::string_view script) {
    for (const auto* shelf : Shelves())
        for (const auto& chapter : *shelf)
            for (const auto& episode : chapter->episodes)
                if (episode->script == script) MarkAsRead(player, *episode);
}

int CostumeStoriesOpen(const Player& player, int costumeId) {
    int open = 0;
    // The condition adds 1 or 0. With episodes at levels 1, 30 and 60 and the best copy at 40, the
    // result is 2.
    for (const auto& chapter : TheAlbum().costumes)
        for (const auto& episode : chapter->episodes)
            open += chapter->costumeId == costumeId && LevelFor(player, *chapter) >= episode->level;
    return open;
}

bool HasCostumeStory(int costumeId) {
    return std::ranges::any_of(TheAlbum().costumes, [=](const auto& row) { return row->costumeId == costumeId; });
}

// The level must be equal: an episode of level 11 is not named for 12, so a caller that raises a
// member by several levels has to ask for each of them.
std::vector<std::string> StoriesOpenedAt(int charaId, int level) {
    std::vector<std::string> names;
    for (const auto& chapter : TheAlbum().members)
        for (const auto& episode : chapter->episodes)
            if (chapter->charaId == charaId && episode->level == level) names.push_back(episode->name);
    return names;
}

}  // namespace sandbox
