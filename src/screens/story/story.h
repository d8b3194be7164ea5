#pragma once

#include "data/screen_arguments.h"
#include "screens/story/story_plates.h"
#include "ui/staging/script_driver.h"

class PagedList;
class TabBar;

/// Puts a member behind the album's lists. A new request replaces the one before.
class StoryModelEvent : public ScriptDriver {
public:
    using ListType = StoryArgments::ListType;

    /// The partner.
    void MainCharaLoad(ListType listType) { Load(StagedMember::Partner(), listType); }
    void CharaLoad(int charaId, ListType listType) { Load(StagedMember::Chosen(charaId), listType); }
    void Remove();

protected:
    void OnCreate() override { StartScript(kEmptyStage); }

private:
    void Load(dvn::Arguments member, ListType listType);
    Routine StageMember(dvn::Arguments args);
};

/// The album: lists the stories by kind and opens one. `StoryArgments` chooses the first tab.
class Story : public Component {
public:
    using ListType = StoryArgments::ListType;

    static constexpr int maxCountPerPage = 5;

    /// Takes the lists of a "/getScenarios" reply and opens the first tab.
    void SetData(Ref<OrsolResponse> album);

    void Bind(Fields& f) override;

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    Routine GetScenarios();
    void ReadScenario(int scenarioId) { StartRoutine(OpenScenario(scenarioId)); }
    Routine OpenScenario(int scenarioId);

    void OnClickTab(ListType tab);
    void ChooseMember(const std::string& title, Callback<int> chosen);
    template <class Chapter>
    void SetChapterData(ListType tab, const RefList<Chapter>& chapters);
    void SetMemberStoryData(int memberId);
    void SetCostumeStoryData(int memberId);
    void SetScenarioData(std::string chapterTitle, ScenarioList scenarios);
    void ShowChapter(StoryChapterPlate& plate, const std::string& title, ScenarioList scenarios, int costumeIcon);
    void ShowScenario(StoryScenarioPlate& plate, const std::string& title, Ref<OrsolResponse::Scenario> scenario);
    /// Opens a list on plates of that template; `fill(Plate&, entry)`.
    template <class Plate, class Entries, class Fill>
    void CreateList(const engine::Template& plate, Entries entries, Fill fill);
    void SelectTab(ListType tab, int memberId = 0);
    void ShowTab(ListType tab);

    Ref<engine::Template> chapterPlate_, scenarioPlate_, costumeChapterPlate_, memberScenarioPlate_;
    Handle<engine::Text> subTitle_;
    /// By `ListType`.
    Handle<TabBar> tabs_;
    Handle<PagedList> list_;
    Handle<StoryModelEvent> modelEvent_;

    /// Its lists are empty until the server has answered.
    Ref<OrsolResponse> album_;
};
