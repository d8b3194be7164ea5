#pragma once

#include "data/records/story.h"
#include "engine/ui/ui.h"

using ScenarioList = RefList<OrsolResponse::Scenario>;

class StoryChapterPlate : public Component {
public:
    /// Gets the chapter's title and scenarios.
    Callback<std::string, ScenarioList> onClickPlate;

    /// A `costumeIconId` of 0 shows no costume.
    void SetData(const std::string& chapterTitle, const ScenarioList& scenarios, int costumeIconId = 0);
    void OnClickPlate();

    void Bind(Fields& f) override;

private:
    Handle<engine::Text> chapterTitle_;
    Handle<Node> newBadge_;
    /// Only the plate of a costume's chapter has one.
    Handle<engine::Image> costumeIcon_;
    ScenarioList scenarios_;
};

class StoryScenarioPlate : public Component {
public:
    /// Gets the scenario's id, if it may be read.
    Callback<int> onClickPlate;

    void SetData(const std::string& chapterTitle, Ref<OrsolResponse::Scenario> scenario);
    void OnClickPlate();

    void Bind(Fields& f) override;

protected:
    virtual std::string UnlockCondition(int level) const;

private:
    Handle<engine::Text> chapterTitle_, scenarioTitle_;
    /// Its parent covers a locked plate.
    Handle<engine::Text> lockText_;
    Handle<Node> newBadge_, vrBadge_;
    Ref<OrsolResponse::Scenario> scenario_;
};

/// Its story opens with the member's affection instead of a costume's level.
class StoryMemberScenarioPlate : public StoryScenarioPlate {
protected:
    std::string UnlockCondition(int level) const override;
};
