/*
 * Shows the story album as lists under five tabs and remembers the player's place in it. One
 * request fetches the album, after which tabs, chapters and members are shown from that copy. Each
 * list goes through `CreateList`, and the choice of tab also restages the model. `StoryArgments`
 * holds the tab, member, chapter and page across scenes, so that returning from a story can
 * rebuild the same list. The setters overwrite those values, so `SetData` copies what it needs
 * before calling them.
 */
#include "screens/story/story.h"

#include "app/scene_control_helper.h"
#include "app/sound_helper.h"
#include "net/quest_endpoints.h"
#include "net/request_chain.h"
#include "ui/flows/popup_flows.h"
#include "ui/popups/story_member_change_window.h"
#include "ui/widgets/paged_list.h"
#include "ui/widgets/tab_bar.h"

ENGINE_COMPONENT(StoryModelEvent);
ENGINE_COMPONENT(Story);

namespace {

/// The chapters of one member; none when she has no entry.
template <class Shelf>
auto ChaptersOf(const RefList<Shelf>& shelves, int memberId) {
    const auto shelf = shelves.Find([memberId](const auto& other) { return other->charaId == memberId; });
    return shelf ? shelf->chapter : nullptr;
}

// The first story's id serves as the chapter's key in `StoryArgments::chapter`, where 0 means that
// no chapter is open.
int FirstStory(const RefList<OrsolResponse::Scenario>& scenarios) {
    return scenarios.empty() ? 0 : scenarios.front()->id;
}

template <class Chapter>
void UnlockAll(const RefList<Chapter>& chapters) {
    // Writes into the album's own scenario objects, so every list built from them afterwards sees
    // the change.
    for (const auto& chapter : chapters)
        for (const auto& scenario : chapter->scenarios) scenario->unlocked = 1;
}

}  // namespace

void StoryModelEvent::Remove() {
    // The routine goes first: a `StageMember` still waiting for the old script must not wake up
    // and start its second one.
    StopAllRoutines();
    StopScript();
}

// Can be called again at any moment, since it drops the staging in progress. The list type's name
// is added as the last argument for both scripts.
void StoryModelEvent::Load(dvn::Arguments member, ListType listType) {
    Remove();
    member.push_back(engine::EnumName(listType));
    StartRoutine(StageMember(std::move(member)));
}

Routine StoryModelEvent::StageMember(dvn::Arguments args) {
    StartScript("IncStory/init", args);
    const bool staged = co_await WaitEnd();
    // The wait reports false when the first script did not run to its end, and then the second
    // must not start.
    if (!staged) co_return;
    ReplaceScript("IncStory/top", args);
}

void Story::Bind(Fields& f) {
    f("chapterPlate", chapterPlate_);
    f("scenarioPlate", scenarioPlate_);
    f("costumeChapterPlate", costumeChapterPlate_);
    f("memberScenarioPlate", memberScenarioPlate_);
    f("subTitle", subTitle_);
    f("tabs", tabs_);
    f("list", list_);
    f("modelEvent", modelEvent_);
    f.Handler("OnClickTab", this, &Story::OnClickTab);
}

// An empty album lets the tabs be pressed before the reply has come, or after it has failed.
void Story::OnCreate() { album_ = MakeRef<OrsolResponse>(); }

void Story::OnStart() {
    list_->onPageShown = {this, [](int page) { StoryArgments::page = page; }};
    // Only the look of the tab is set here. `SelectTab` would clear the chapter and member that
    // `SetData` still has to restore.
    ShowTab(StoryArgments::listType);
    StartRoutine(GetScenarios());
}

Routine Story::GetScenarios() {
    const Reply reply = co_await Request(NetworkAPI::GetScenarios);
    if (reply) SetData(reply.Response().Data);
}

void Story::SetData(Ref<OrsolResponse> album) {
    album_ = std::move(album);
    UnlockAll(album_->mainScenarios);
    UnlockAll(album_->eventScenarios);

    // Copied now, because the setters below reach `SelectTab`, which resets the saved chapter to
    // 0. The lambda captures `left` for the same reason.
    const auto tab = StoryArgments::listType;
    const int memberId = StoryArgments::charaId;
    int page = StoryArgments::page;
    // Opens the chapter that was left, found by its first story. If it is gone, the list of
    // chapters stays and the page falls back to 0, since the saved page belonged to the list of
    // stories. If none was open, the saved page still fits.
    const auto reopen = [this, &page, left = StoryArgments::chapter](const auto& chapters) {
        if (left == 0) return;
        const auto chapter = chapters.Find([left](const auto& other) { return FirstStory(other->scenarios) == left; });
        if (chapter)
            SetScenarioData(chapter->title, chapter->scenarios);
        else
            page = 0;
    };
    // No chapter is reopened here, as a member's stories are listed directly. With a member id of
    // 0, this tab and the costume tab fall through to the main chapters.
    if (tab == ListType::MemberScenario && memberId > 0) {
        SetMemberStoryData(memberId);
    } else if (tab == ListType::CostumeChapter && memberId > 0) {
        SetCostumeStoryData(memberId);
        reopen(ChaptersOf(album_->costumeScenarios, memberId));
    } else if (tab == ListType::EventChapter) {
        OnClickTab(tab);
        reopen(album_->eventScenarios);
    } else if (tab == ListType::VR) {
        OnClickTab(tab);
        reopen(album_->vrScenarios);
    } else {
        SetChapterData(ListType::MainChapter, album_->mainScenarios);
        reopen(album_->mainScenarios);
    }
    // Comes last, for the page applies to whichever list was built last.
    list_->ShowPage(page);
}

Routine Story::OpenScenario(int scenarioId) {
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::ReadScenario(scenarioId, done); });
    if (!reply) co_return;
    // The script has to be in place before the scene is pushed, because `Communication` reads it
    // when it starts.
    CommunicationArgments::Init(reply->readScenario->script);
    SceneControlHelper::PushScene(Kp::SceneID::COMMUNICATION);
}

// The two member tabs only open a window; the tab, the model and the list stay as they are until a
// member is chosen. The others switch at once, and before the album arrives they show an empty
// list.
void Story::OnClickTab(ListType tab) {
    PlayOk();
    switch (tab) {
        case ListType::MemberScenario:
            return ChooseMember("", {this, &Story::SetMemberStoryData});
        case ListType::CostumeChapter:
            return ChooseMember("戦衣ストーリー選択", {this, &Story::SetCostumeStoryData});
        case ListType::EventChapter:
            return SetChapterData(tab, album_->eventScenarios);
        case ListType::VR:
            return SetChapterData(tab, album_->vrScenarios);
        default:
            return SetChapterData(ListType::MainChapter, album_->mainScenarios);
    }
}

void Story::ChooseMember(const std::string& title, Callback<int> chosen) {
    const auto window = StoryMemberChangeWindow::CreateWindow();
    window->CreateList();
    // An empty title leaves the window with the one it already has.
    if (!title.empty()) window->SetTitle(title);
    ShowThen(window, {this, [window, chosen] { chosen(window->SelectCharaId()); }});
}

template <class Plate, class Entries, class Fill>
void Story::CreateList(const engine::Template& plate, Entries entries, Fill fill) {
    list_->MakePlates(plate, maxCountPerPage);
    // The entries and the fill function are captured by value, so the list can fill plates for
    // other pages after this call has returned.
    list_->FillWith<Plate>(this, [=](Plate& made, int index) { fill(made, entries[index]); });
    list_->Show(entries.size());
}

template <class Chapter>
void Story::SetChapterData(ListType tab, const RefList<Chapter>& chapters) {
    SelectTab(tab);
    modelEvent_->MainCharaLoad(tab);
    CreateList<StoryChapterPlate>(*chapterPlate_, chapters, [this](auto& plate, const auto& chapter) {
        // The 0 stands in the place of the costume icon, which these chapters do not have.
        ShowChapter(plate, chapter->title, chapter->scenarios, 0);
    });
}

void Story::SetMemberStoryData(int memberId) {
    SelectTab(ListType::MemberScenario, memberId);
    modelEvent_->CharaLoad(memberId, ListType::MemberScenario);
    const auto chapters = ChaptersOf(album_->charaScenarios, memberId);
    CreateList<StoryScenarioPlate>(*memberScenarioPlate_, chapters, [this](auto& plate, const auto& chapter) {
        // Each chapter here carries a single scenario, so its plate opens the story without a list
        // in between.
        ShowScenario(plate, chapter->title, chapter->scenario);
    });
}

void Story::SetCostumeStoryData(int memberId) {
    SelectTab(ListType::CostumeChapter, memberId);
    modelEvent_->CharaLoad(memberId, ListType::CostumeChapter);
    const auto chapters = ChaptersOf(album_->costumeScenarios, memberId);
    CreateList<StoryChapterPlate>(*costumeChapterPlate_, chapters, [this](auto& plate, const auto& chapter) {
        ShowChapter(plate, chapter->title, chapter->scenarios, chapter->costumeIcon);
    });
}

void Story::SetScenarioData(std::string chapterTitle, ScenarioList scenarios) {
    // `SelectTab` is not called, so the tab and member stay recorded and only the chapter is
    // added. Together they lead back to this list.
    StoryArgments::chapter = FirstStory(scenarios);
    CreateList<StoryScenarioPlate>(*scenarioPlate_, scenarios, [=, this](auto& plate, const auto& scenario) {
        ShowScenario(plate, chapterTitle, scenario);
    });
}

void Story::ShowChapter(StoryChapterPlate& plate, const std::string& title, ScenarioList scenarios, int costumeIcon) {
    plate.SetData(title, scenarios, costumeIcon);
    plate.onClickPlate = {this, &Story::SetScenarioData};
}

void Story::ShowScenario(StoryScenarioPlate& plate, const std::string& title, Ref<OrsolResponse::Scenario> scenario) {
    plate.SetData(title, scenario);
    plate.onClickPlate = {this, &Story::ReadScenario};
}

void Story::SelectTab(ListType tab, int memberId) {
    ShowTab(tab);
    // A story that is read leads back to the list that it was chosen from.
    StoryArgments::listType = tab;
    StoryArgments::charaId = memberId;
    // A newly chosen tab starts at its top list; `SetScenarioData` fills this in again once a
    // chapter is opened.
    StoryArgments::chapter = 0;
}

void Story::ShowTab(ListType tab) {
    // The order must follow the values of `ListType`, which index both these names and the tabs: 1
    // gives "イベントストーリー". A value outside the array makes `at` throw.
    static constexpr std::array kKinds{"メイン", "イベント", "メンバー", "戦衣", "VR"};
    subTitle_->text = Format("{0}ストーリー", kKinds.at(int(tab)));
    tabs_->Select(int(tab));
}
