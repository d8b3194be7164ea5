#include "screens/story/story.h"

#include "app/scene_control_helper.h"
#include "app/sound_helper.h"
#include "net/request_chain.h"
#include "screens/story/story_member_change_window.h"
#include "ui/button_helpers.h"
#include "ui/paging.h"

using orsol::SoundHelper;

ENGINE_COMPONENT(StoryModelEvent);
ENGINE_COMPONENT(Story);

namespace {

/// The chapters of one member; none when she has no entry.
template <class Shelf>
auto ChaptersOf(const RefList<Shelf>& shelves, int memberId) {
    const auto shelf = shelves.Find([memberId](const auto& other) { return other->charaId == memberId; });
    return shelf ? shelf->chapter : nullptr;
}

template <class Chapter>
void UnlockAll(const RefList<Chapter>& chapters) {
    for (const auto& chapter : chapters)
        for (const auto& scenario : chapter->scenarios) scenario->unlocked = 1;
}

}  // namespace

void StoryModelEvent::Remove() {
    StopAllRoutines();
    StopScript();
}

void StoryModelEvent::Load(dvn::Arguments member, ListType listType) {
    Remove();
    member.push_back(engine::EnumName(listType));
    StartRoutine(StageMember(std::move(member)));
}

Routine StoryModelEvent::StageMember(dvn::Arguments args) {
    StartScript("IncStory/init", args);
    const bool staged = co_await WaitEnd();
    if (!staged) co_return;
    sky_->Hide();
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
    f("goNoContentsText", goNoContentsText_);
    f("pageControl", pageControl_);
    f("modelEvent", modelEvent_);
    f.Handler("OnClickTab", this, &Story::OnClickTab);
}

void Story::OnCreate() { album_ = MakeRef<OrsolResponse>(); }

void Story::OnStart() {
    SelectTab(ListType::MainChapter);
    pageControl_->SetOnPageChanged({this, &Story::OnClickPagerButton});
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

    const int memberId = std::exchange(StoryArgments::charaId, 0);
    if (StoryArgments::listType == ListType::MemberScenario && memberId > 0)
        SetMemberStoryData(memberId);
    else if (StoryArgments::listType == ListType::VR)
        OnClickTab(ListType::VR);
    else
        SetChapterData(ListType::MainChapter, album_->mainScenarios);
}

Routine Story::OpenScenario(int scenarioId) {
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::ReadScenario(scenarioId, done); });
    if (!reply) co_return;
    CommunicationArgments::Init(reply->readScenario->script);
    SceneControlHelper::PushScene(Kp::SceneID::COMMUNICATION);
}

void Story::OnClickTab(ListType tab) {
    SoundHelper::PlaySe(SoundHelper::SeID::Ok);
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
    if (!title.empty()) window->SetTitle(title);
    window->memberSelectAction = std::move(chosen);
    window->Show();
}

template <class Chapter>
void Story::SetChapterData(ListType tab, const RefList<Chapter>& chapters) {
    SelectTab(tab);
    modelEvent_->MainCharaLoad(tab);
    std::vector<Entry> entries;
    for (const auto& chapter : chapters)
        entries.push_back(ChapterEntry(chapterPlate_, chapter->title, chapter->scenarios, 0));
    SetEntries(std::move(entries));
}

void Story::SetMemberStoryData(int memberId) {
    SelectTab(ListType::MemberScenario);
    modelEvent_->CharaLoad(memberId, ListType::MemberScenario);
    std::vector<Entry> entries;
    for (const auto& chapter : ChaptersOf(album_->charaScenarios, memberId))
        entries.push_back(ScenarioEntry(memberScenarioPlate_, chapter->title, chapter->scenario));
    SetEntries(std::move(entries));
}

void Story::SetCostumeStoryData(int memberId) {
    SelectTab(ListType::CostumeChapter);
    modelEvent_->CharaLoad(memberId, ListType::CostumeChapter);
    std::vector<Entry> entries;
    for (const auto& chapter : ChaptersOf(album_->costumeScenarios, memberId))
        entries.push_back(ChapterEntry(costumeChapterPlate_, chapter->title, chapter->scenarios, chapter->costumeIcon));
    SetEntries(std::move(entries));
}

void Story::SetScenarioData(std::string chapterTitle, ScenarioList scenarios) {
    std::vector<Entry> entries;
    for (const auto& scenario : scenarios) entries.push_back(ScenarioEntry(scenarioPlate_, chapterTitle, scenario));
    SetEntries(std::move(entries));
}

Story::Entry Story::ChapterEntry(Ref<engine::Template> plate, std::string title, ScenarioList scenarios,
                                 int costumeIcon) {
    return [=, this](Node& list) {
        const auto made = plate->Instantiate(list)->Get<StoryChapterPlate>();
        made->SetData(title, scenarios, costumeIcon);
        made->onClickPlate = {this, &Story::SetScenarioData};
    };
}

Story::Entry Story::ScenarioEntry(Ref<engine::Template> plate, std::string title,
                                  Ref<OrsolResponse::Scenario> scenario) {
    return [=, this](Node& list) {
        const auto made = plate->Instantiate(list)->Get<StoryScenarioPlate>();
        made->SetData(title, scenario);
        made->onClickPlate = {this, &Story::ReadScenario};
    };
}

void Story::SelectTab(ListType tab) {
    static constexpr std::array kKinds{"メイン", "イベント", "メンバー", "戦衣", "VR"};
    const auto index = static_cast<std::size_t>(tab);
    subTitle_->text = Format("{0}ストーリー", kKinds.at(index));
    for (std::size_t i = 0; i < tabs_.size(); ++i) tabs_[i]->SetSwapped(i == index);
}

void Story::SetEntries(std::vector<Entry> entries) {
    entries_ = std::move(entries);
    pageControl_->CurrentPageIndex = 0;
    pageControl_->SetItemCount(static_cast<int>(entries_.size()), maxCountPerPage);
    goNoContentsText_->SetActive(entries_.empty());
    CreateList(0);
}

void Story::OnClickPagerButton(int pageIndex) {
    CreateList(pageIndex);
    SoundHelper::PlaySe(SoundHelper::SeID::Ok);
}

void Story::CreateList(int pageIndex) {
    list_->DestroyChildren();
    const int first = pageIndex * maxCountPerPage;
    const int end = std::min(first + maxCountPerPage, static_cast<int>(entries_.size()));
    for (int i = first; i < end; ++i) entries_.at(i)(*list_);
}
